#include "graphics/kernel/fill.h"
#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/lines.h"
#include "graphics/kernel/transformations.h"

#include <algorithm>
#include <utility>

namespace quav {

namespace {

constexpr int most_corners = 10000;
constexpr int filled = 1;
constexpr int outline = 2;

using Corners = std::vector<Homogeneous>;

/// Cuts a closed polygon at the plane where `distance` is 0; what lies on its positive side stays.
template <typename Distance>
Corners cut(const Corners& corners, Distance distance) {
    Corners kept;
    const auto edge = [&](const Homogeneous& a, const Homogeneous& b) {
        const float da = distance(a);
        const float db = distance(b);
        if ((da >= 0) == (db >= 0)) return;
        const float t = da / (da - db);
        kept.push_back({a.x + t * (b.x - a.x), a.y + t * (b.y - a.y), a.z + t * (b.z - a.z), a.w + t * (b.w - a.w)});
    };
    for (std::size_t i = 0; i < corners.size(); ++i) {
        if (i > 0) edge(corners[i - 1], corners[i]);
        if (distance(corners[i]) >= 0) kept.push_back(corners[i]);
    }
    if (!corners.empty()) edge(corners.back(), corners.front());
    return kept;
}

/// The part of a polygon that lies in the window, in window coordinates.
std::vector<Point> G1PCLP(Corners corners) {
    const Kernel& k = kernel();
    const auto inside = [&](float Homogeneous::*axis, const Limits& limits) {
        corners = cut(corners, [&](const Homogeneous& p) { return limits.high * p.w - p.*axis; });
        corners = cut(corners, [&](const Homogeneous& p) { return p.*axis - limits.low * p.w; });
    };
    if (k.window_dimension != 2) inside(&Homogeneous::z, k.limits[2]);
    inside(&Homogeneous::y, k.limits[1]);
    inside(&Homogeneous::x, k.limits[0]);
    std::vector<Point> visible;
    for (const Homogeneous& p : corners) visible.push_back(divide(p));
    return visible;
}

void draw_clipped(const Corners& corners, int style) {
    std::vector<Point> visible = G1PCLP(corners);
    if (visible.empty()) return;
    const Point& first = visible.front();
    const Point& last = visible.back();
    const bool closed = first.x == last.x && first.y == last.y && first.z == last.z;
    if (style == filled && !closed) visible.push_back(Point(first)); // devices fill what the draws enclose
    use_line_code(1);
    device().move(visible.front());
    for (std::size_t i = 1; i < visible.size(); ++i) device().draw(visible[i]);
}

/// Draws a polygon whose last corner is its first one again.
void G1POLY(std::span<const Point> corners, int style) {
    Kernel& k = kernel();
    const int capabilities = slot().abilities.capabilities;
    const bool device_fills = (capabilities & Abilities::fills) != 0;
    if (style > outline) {
        device().set_fill_class(device_fills ? 2 : 1, 0);
        constexpr int any_pattern = 14;
        if (device_fills && (capabilities & any_pattern) == 0) style = outline;
    }
    const bool clipped = std::exchange(k.clipping, false);
    k.user = corners.front();
    if (style <= outline) device().begin_area(style);
    if (clipped) {
        Corners images;
        for (const Point& p : corners) images.push_back(transform({p.x, p.y, p.z, 1}));
        if (style <= outline) {
            draw_clipped(images, style);
        } else {
            // The fills start from user coordinates again.
            Matrix back = k.model.matrix;
            if (k.model.active && !G1MINV(back)) G1ERR(error_singular_matrix, 0);
            std::vector<Point> visible = G1PCLP(images);
            if (k.model.active)
                for (Point& p : visible) p = divide(G1PXFM({p.x, p.y, p.z, 1}, back));
            if (visible.size() >= 3) (device_fills ? G1PFIL : G1HFIL)(visible, style);
        }
    } else if (style <= outline) {
        for (std::size_t i = 0; i < corners.size(); ++i)
            G1LINE({corners[i].x, corners[i].y, corners[i].z, 1}, i == 0 ? 0 : 1, PointKind::absolute);
    } else {
        (device_fills ? G1PFIL : G1HFIL)(corners, style);
    }
    if (style <= outline) device().end_area();
    // Where the device's pen is now is not the current point.
    if (clipped || style > outline) k.move_pending = true;
    k.clipping = clipped;
}

} // namespace

void POLY(std::span<const float> x, std::span<const float> y, int n, int style) {
    if (!G1ENTR(Routine::POLY, Needs::picture)) return;
    check_count(3, n, 3, most_corners, std::min(x.size(), y.size()));
    G1RNGE(4, style, 1, 127);
    std::vector<Point> corners;
    for (std::size_t i = 0; i < static_cast<std::size_t>(n); ++i) corners.push_back({x[i], y[i], kernel().user.z});
    corners.push_back(Point(corners.front()));
    G1POLY(corners, style);
}

void POLY3(std::span<const float> x, std::span<const float> y, std::span<const float> z, int n, int style) {
    if (!G1ENTR(Routine::POLY3, Needs::picture)) return;
    check_count(4, n, 3, most_corners, std::min({x.size(), y.size(), z.size()}));
    G1RNGE(5, style, 1, 127);
    std::vector<Point> corners;
    for (std::size_t i = 0; i < static_cast<std::size_t>(n); ++i) corners.push_back({x[i], y[i], z[i]});
    corners.push_back(Point(corners.front()));
    G1POLY(corners, style);
}

} // namespace quav
