#pragma once
#include "capacity/transfer/loadpoints.h"

#include <array>
#include <optional>

namespace quav {

/// A value with its imaginary part, which is 0 in a static resultcase.
using ComplexValue = std::array<float, 2>;
/// Values at a member's first end, in its middle and at its last end: real, then imaginary.
using ThreeMoments = std::array<std::array<float, 3>, 2>;

enum PressureStatus { pressure_known = 0, pressure_unreadable = -1 };
/// The lateral pressure on a model in a resultcase: the largest one at its pressure points, positive where it acts on
/// the side without members. None when the results file has none; when it has one that cannot be read, the status
/// tells.
std::optional<ComplexValue> LATPRS(const Mesh& mesh, TextIn model, const std::array<PressurePoint, 5>& points,
                                   int resultcase, int& status);

/// Whether the moments of a member are corrected by those that its lateral pressure causes.
bool has_lateral_moments(const MomentCorrection& correction);
/// The moments of the lateral pressure in a stiffener or girder. They are added to the moments of its sections.
ThreeMoments LATMOM(const CapacityModel& model, const ComplexValue& pressure, ThreeMoments& section_moments);

} // namespace quav
