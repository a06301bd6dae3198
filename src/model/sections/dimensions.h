#pragma once
#include "services/text/text.h"

#include <span>

// A stiffener or girder of a capacity model is a web with one free flange: web height and thickness, flange width and
// thickness, clear width between two webs, flange eccentricity.

namespace quav {

/// Member data from a section of the database.
/// @param lookup     1 by name, 2 by reference
/// @param member     1 stiffener (14 values), else girder (12)
/// @param reference  superelement, geometry number, flange option (1 keeps the bottom flange, 2 the top one, 3 the
///                   smaller one); the lookup by name sets it
/// @param values     the six dimensions, then the member's default data; position 7 is the spacing's place
/// @param status     -1 when there is no such section, or its record gives no web
void SECDIM(int lookup, int member, TextByMode name, std::span<int> reference, int& count, std::span<float> values,
            int& status);

/// The six dimensions from a section's kind, general properties (a leading 0, AREA, IX, IY, ...) and own dimensions.
/// @param option  flange option; any other than 1, 2 or 3 becomes 3
/// @param status  0 done, 1 an equivalent bar stands for the section, -1 the option was none
void SECKND(TextIn kind, std::span<const float> general, std::span<const float> specific, int& option,
            std::span<float> dimensions, int& count, int& status);

} // namespace quav
