#pragma once
#include "services/text/text.h"

namespace quav {

/// Draws every selected capacity model that has results, each with the value of one parameter.
/// @param code        design code
/// @param resultcase  a name; or "ALL", "CURRENT" or "WORST-R...": the largest value under the selected resultcases
/// @param status      -1: no such design code; -2: it has no results, which the user is told
void PLOCCR(TextIn code, TextIn resultcase, TextIn parameter, int& status);

} // namespace quav
