#pragma once
#include <span>

namespace quav {

/// The point of a plane that the user sees at a place of the picture.
/// @param x, y    in normalised device coordinates
/// @param plane   unit normal and distance
/// @param status  0; -1 when the plane is seen from its edge, the point is then 0, 0, 0
void PCKELE(float x, float y, std::span<const float> plane, float& xp, float& yp, float& zp, int& status);

} // namespace quav
