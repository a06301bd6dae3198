#pragma once

#include <array>
#include <optional>

// Forces in the cross-sections of members, added up from the FE stresses.

namespace quav {

struct SectionForces {
    float force = 0;  ///< along the member, of web, flange and beam
    float moment = 0; ///< about the section's centroid; a positive one pulls the member's free edge
};
/// Real and imaginary part; the latter is 0 in a static resultcase.
using ComplexForces = std::array<SectionForces, 2>;

/// The forces in a simply refined section (a beam and its plating), and in a very refined one (shells). None, after a
/// warning, when a point of it has no results.
std::optional<ComplexForces> IFMSRS(int section, int resultcase, bool complex);
std::optional<ComplexForces> IFMVRS(int section, int resultcase, bool complex);

/// Moments at a member's first end, in its middle and at its last end, real and imaginary; none when it has no sections
/// there or one of them fails.
std::optional<std::array<std::array<float, 3>, 2>> MOMSEC(const std::array<int, 4>& sections, int resultcase,
                                                          bool complex);

/// Whether trusses make a member, which has no moments then.
/// @param sections  as for MOMSEC
bool is_made_of_trusses(const std::array<int, 4>& sections);

/// Forgets the sections that were read, with their forces: those of the next assembly follow, or another command.
void forget_sections();

} // namespace quav
