#pragma once
#include "services/math/points.h"
#include "services/text/text.h"

#include <optional>

// How a beam of the finite-element model stands on the plating, whose normal is n.

namespace quav {

/// Which flange of a beam's section is the free one, for SECDIM: 1 the lower or only one, 2 the upper one.
int ECCVEC(int element, const Vector3& n);

/// How far a beam's axis lies from its nodes along the plating's normal; 0 for one that is moved sideways only.
float rise_of(int element, const Vector3& n);

/// A direction that a record of the selected superelement gives: the height of a section ("GUNIVEC"), or the way from a
/// node to the beam's axis ("GECCEN").
std::optional<Vector3> direction_of(TextIn group, int number);

} // namespace quav
