#pragma once
#include "capacity/transfer/sections.h"
#include "services/math/points.h"

// Lays sections across members of the finite-element model, through the elements of the current scope, and keeps them
// in the database.

namespace quav {

/// Where a section crosses a member, and how much plating goes with it.
struct SectionPlace {
    MeshPoint at{};
    Vector3 d{};       ///< along the member
    Vector3 n{};       ///< normal of the plating; the member stands on the other side
    float along = 0;   ///< width of the plating on the side of n x d
    float against = 0; ///< and on the other side

    Vector3 across() const { return cross(n, d); }
};

/// A section of the table SEC as an assembly names it: superelement and geometry number, or (-n, n) for the n-th
/// section that was found in the shells.
using SectionReference = std::array<int, 2>;

/// Lays a simply refined section through a beam. The answer is its record, -1 when the results file lacks what it
/// needs.
int QVCSRS(const SectionPlace& place, int element, SectionReference& reference);

/// Whether a web of shells goes so far down at a place.
bool has_web(const SectionPlace& place, float height);

/// Lays a very refined section through a web of shells; -1 when there is no web.
/// @param create  makes a section of the table SEC from its dimensions and answers its reference
int QVCVRS(bool create, const SectionPlace& place, SectionReference& reference);

} // namespace quav
