#pragma once
#include "services/text/text.h"

#include <array>
#include <span>
#include <vector>

namespace quav {

using Point = std::array<float, 3>;
/// Corners in their order round a field: x runs from the first to the second, y from the first to the last.
using Corners = std::array<Point, 4>;

/// The corners as the database keeps them.
Corners corners_from(std::span<const float> coordinates);
std::vector<float> coordinates_of(std::span<const Point> points);

/// The point of a field at the natural coordinates xi along x and eta along y: -1 and 1 are the edges, values beyond
/// them lie outside.
Point CMAGEO(const Corners& corners, float xi, float eta);

} // namespace quav
