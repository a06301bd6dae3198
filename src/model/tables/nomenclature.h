#pragma once
#include "services/text/text.h"

namespace quav {

/// Names of the values that a basic capacity model keeps in its arrays.
/// @param type      PLT, STF, GIR, USP or OSP
/// @param field     "BCM.MAT", "BCM.PAN", "BCM.PDA", "BCM.STF", "BCM.SDA", "BCM.GIR", "BCM.GDA", "BCM.ACM" or "ALL"
/// @param capacity  elements in each of the three arrays; 41 hold everything
/// @param names     a group starts with the title entry "------"; the entry j places further is the array's value j
/// @param kinds     R real, I integer, C coded word; of a title M material, S stiffener, G girder section, H other
/// @param status    0 done, 1 nothing there, -1 unknown type, -2 unknown field, -3 the arrays are too short
void BCMNOM(TextIn type, TextIn field, int capacity, int& count, TextsOut names, TextsOut descriptions, TextsOut kinds,
            int& status);

} // namespace quav
