#pragma once
#include "codecheck/notes/survey.h"

namespace quav {

/// Marks the typed loads that lack a stress or pressure of the parts beside them, where their "OK" does not hold with
/// it. Stiffeners and girders are compared with the plates that they carry, plates with these, panels with all plates.
/// Reads the results: call it behind them. What plates lack of a pressure is not looked at here.
void look_at_parts_beside(Survey& survey);

} // namespace quav
