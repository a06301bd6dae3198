#pragma once
#include "codecheck/survey.h"

namespace quav {

/// Marks the plates without a load that would fail under the pressure of a member beside them. A pressure may act on
/// members alone, and HKV checks the buckling of plates with them, but not what a pressure does to a plate itself.
void look_at_unloaded_plates(Survey& survey);

} // namespace quav
