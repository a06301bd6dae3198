#pragma once
#include "codecheck/notes/survey.h"

namespace quav {

/// Marks what the typed loads of a survey lack. The share of a member's own section is missing where its stress is
/// clearly below the smallest compression of all plates of its field.
void look_at_typed_forces(Survey& survey);

} // namespace quav
