#pragma once
#include "reports/printer/report.h"

#include <cstddef>
#include <span>
#include <string>

namespace quav {

/// Puts a corner into six fields of the row, "X1 =" and its value and the same for Y and Z.
/// @param corner  from 1
/// @param points  x, y and z of each corner
inline void put_corner(Report& report, int first_field, const std::string& indent, std::size_t corner,
                       std::span<const float> points) {
    for (std::size_t i = 0; i < 3; ++i) {
        const int field = first_field + 2 * static_cast<int>(i);
        report.put(field, indent + "XYZ"[i] + std::to_string(corner) + " =");
        report.put(field + 1, points[3 * (corner - 1) + i]);
    }
}

} // namespace quav
