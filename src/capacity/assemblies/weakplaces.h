#pragma once
#include "capacity/transfer/refinedsections.h"
#include "model/materials.h"

#include <optional>
#include <span>

// Whether a member of the finite-element model is weaker anywhere than in its middle, whose section and steel count for
// all of it. The database keeps nothing of these looks.

namespace quav {

/// The material of an element; none when the file does not tell.
std::optional<MaterialReference> material_of(const Mesh& mesh, int element);
/// Whether a material yields before another one.
bool is_weaker(const MaterialReference& one, const MaterialReference& other);

/// What counts for a whole member.
struct MemberMiddle {
    SectionPlace place{};
    SectionReference section{-1, -1};
    MaterialReference material{-1, -1};
};

/// Whether one of a member's beams has weaker steel or, at any of its nodes, another section that is not larger.
bool has_weaker_beam(std::span<const int> beams, const MemberMiddle& middle);

/// Whether a member of shells has weaker steel, a lower or thinner web or a smaller flange anywhere. Its web is looked
/// at as far down as it goes in the middle; openings in it do not count. Where it goes on below, a bracket stands
/// there, and the flange may end.
/// @param webs     its shells on the plating
/// @param refined  the section in the middle
/// @param ends     of the member, along it
/// @param flange   false: it is the next deck, which is not compared
bool has_weaker_shell(std::span<const int> webs, const MemberMiddle& middle, const RefinedSection& refined,
                      const std::array<Vector3, 2>& ends, bool flange);

} // namespace quav
