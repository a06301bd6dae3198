#pragma once
#include "services/text/text.h"

namespace quav {

/// The table of resultcases.
/// @param mode          "READ", "CREATE" or "CHANGE" (text and limit state)
/// @param complex_flag  0 static, 1 complex, 2 scan
/// @param basic_cases   above 0 for a combination
/// @param status        0 done, -1 exists already, -2 missing, -3 no room in the database
void MANRES(TextIn mode, TextIn name, TextByMode text, ByMode<int> complex_flag, TextByMode limit_state,
            ByMode<int> basic_cases, int& status);

/// Action on a resultcase: "READ", "CREATE" (with a combination's parts) or "CHANGE"; arguments and results pass
/// through the parameter store.
void CRERES(TextIn mode);

} // namespace quav
