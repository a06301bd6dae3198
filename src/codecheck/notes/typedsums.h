#pragma once
#include "codecheck/notes/survey.h"

namespace quav {

/// Marks the typed loads of combinations that have a clearly smaller usage factor than the sum of the parts has now:
/// they stay when a part changes. Who types an envelope is on the safe side.
void look_at_typed_sums(Survey& survey);

} // namespace quav
