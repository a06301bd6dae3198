#pragma once

namespace quav {

/// Draws the load of a capacity model, given by its record: the panel with its members, and outside each edge the
/// stresses as the FE model has them against those that the code check takes; beside a stiffener or girder its bending
/// moments, too.
/// @param component  1 normal stresses, 2 shear
/// @param angle      phase angle of a complex load, in degrees
void PLOCML(int record, int component, float angle);

} // namespace quav
