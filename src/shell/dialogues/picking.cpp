/*
 * Finds the point of a plane under a place in the picture. The place is taken back to model
 * coordinates at two depths, and the line through these points is cut with the plane.
 */
#include "shell/dialogues/picking.h"

#include "femodel/tolerances.h"
#include "graphics/kernel/graphics.h"
#include "services/math/geometry.h"

#include <array>

namespace quav {

void PCKELE(float x, float y, std::span<const float> plane, float& xp, float& yp, float& zp, int& status) {
    // Two points of the picture, one behind the other, lie on one line of sight.
    const auto model_point = [x, y](float depth) {
        std::array<float, 3> window{};
        std::array<float, 3> point{};
        NDCWIN(x, y, depth, window[0], window[1], window[2]);
        WINUSR(1, window[0], window[1], window[2], point[0], point[1], point[2]);
        return point;
    };
    const auto near = model_point(1);
    const auto far = model_point(0);
    float length_tolerance = 0;
    float angle_tolerance = 0;
    float parameter_tolerance = 0;
    GETTOL(length_tolerance, angle_tolerance, parameter_tolerance);
    std::array<float, 3> crossing{};
    int code = line_apart;
    float ignored = 0;
    LINPLN(plane, near, far, length_tolerance, angle_tolerance, code, crossing, ignored);
    // Any result other than a crossing gives -1, including a line parallel to the plane. The
    // caller must test this before using the point.
    status = code == line_crosses ? 0 : -1;
    xp = crossing[0];
    yp = crossing[1];
    zp = crossing[2];
}

} // namespace quav
