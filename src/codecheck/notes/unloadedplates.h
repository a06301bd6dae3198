#pragma once
#include "codecheck/notes/survey.h"

namespace quav {

/// Marks the plates that lack the pressure of a member beside them and would fail under it. HKV checks the buckling of
/// plates with the members, but not what a pressure does to a plate itself. Where one of the plates beside the member
/// has a pressure, those with other loads need none.
void look_at_unloaded_plates(Survey& survey);

} // namespace quav
