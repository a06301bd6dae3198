#pragma once
#include "femodel/boxtree.h"
#include "services/math/digest.h"

#include <array>
#include <compare>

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

/// Of the elements in a field: their own numbers, places, thicknesses, sections, eccentricities and materials.
int number_of_elements(const FieldPlace& field);
/// Of these, and of the stresses and pressures that some of them have in a resultcase.
int number_of_results(const FieldPlace& field, int resultcase);

/// A digest as databases keep it: 2 or more.
int number_of(const Digest& digest);

} // namespace quav
