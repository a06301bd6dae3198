#pragma once
#include "femodel/boxtree.h"

#include <array>
#include <compare>
#include <span>

// Whole numbers that stand for what the open results file tells of a field of plating with its members. Stored with
// what was made of it, they tell later whether the file still says the same. Neither the scope nor tolerances nor the
// rest of the ship have a part in them, and values count, not the numbers that the file gives to thicknesses, sections
// and materials.

namespace quav {

struct FieldPlace {
    std::array<MeshPoint, 4> corners{}; ///< counterclockwise as seen from the side without members
    float height = 0;                   ///< of the members
    auto operator<=>(const FieldPlace&) const = default;
};

/// Whether a stored number was formed as they are now. Others tell nothing.
bool is_file_number(int number);

/// Of the elements in a field: their own numbers, places, thicknesses, sections, eccentricities and materials.
int number_of_elements(const FieldPlace& field);
/// Of the stresses and pressures in a resultcase, in the middle and at two ends of the field.
int number_of_stresses(const FieldPlace& field, int resultcase);

struct NumberedPart {
    int number = 0;
    float factor = 0;
    float phase = 0;
};
/// Of a sum of stresses.
int number_of_sum(std::span<const NumberedPart> parts);

} // namespace quav
