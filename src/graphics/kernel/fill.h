#pragma once
#include "graphics/kernel/state.h"

#include <span>

// Areas whose style the kernel draws itself: hatch lines for pen plotters, small bit patterns for devices with pixels.

namespace quav {

/// Fills a polygon in user coordinates on a device that cannot fill: with the device's hatch or with lines.
void G1HFIL(std::span<const Point> corners, int style);
/// The same on a device that can: with the device's pattern or with pixels.
void G1PFIL(std::span<const Point> corners, int style);

} // namespace quav
