#pragma once
#include "graphics/kernel/device.h"

#include <string>

namespace quav {

/// A real with at most so many decimals, 1 to 3, without trailing zeros: 2.5, 3, -0.
std::string plain_real(float value, int decimals);
/// A real as pen plotters read it, with one to three decimals and no zero before the point: .2, 5.0, -.3.
std::string plotter_real(float value);

/// The direction of a vector in degrees, from 0 on and below 360.
float direction(float x, float y);

/// The plotters' instruction for an arc, in their units: AA with its centre, its angle and that of its chords. None for
/// an arc without a radius. `direction` is 1 for clockwise; a whole circle ends where it starts.
std::string arc_instruction(const Point& start, const Point& end, const Point& centre, int direction);

} // namespace quav
