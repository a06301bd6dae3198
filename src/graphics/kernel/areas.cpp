/*
 * Draws filled, outlined or patterned polygons given by two or three coordinates per corner. The
 * public routines check their arguments and collect the corners; G1POLY closes the polygon and
 * chooses between plain device calls for styles 1 and 2 and the fill routines for the rest. With
 * clipping on, corners are transformed and cut against the window while still homogeneous, and the
 * kernel's clipping flag stays off until the drawing is done.
 */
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
    // Corners are kept in order, each crossing going in before the corner that its edge leads to.
    // For distances 3 and -1 the crossing is at t = 3 / (3 + 1) = 0.75 of the edge.
    Corners kept;
    const auto edge = [&](const Homogeneous& a, const Homogeneous& b) {
        const float da = distance(a);
        const float db = distance(b);
        // Only a change of side gets past this, so da - db below cannot be 0. A corner exactly on
        // the plane counts as inside.
        if ((da >= 0) == (db >= 0)) return;
        const float t = da / (da - db);
        kept.push_back({a.x + t * (b.x - a.x), a.y + t * (b.y - a.y), a.z + t * (b.z - a.z), a.w + t * (b.w - a.w)});
    };
    for (std::size_t i = 0; i < corners.size(); ++i) {
        if (i > 0) edge(corners[i - 1], corners[i]);
        if (distance(corners[i]) >= 0) kept.push_back(corners[i]);
    }
    // The edge from the last corner to the first closes the polygon; when G1POLY has repeated the
    // first corner, it has no length and adds nothing.
    if (!corners.empty()) edge(corners.back(), corners.front());
    return kept;
}

/// The part of a polygon that lies in the window, in window coordinates.
std::vector<Point> G1PCLP(Corners corners) {
    const Kernel& k = kernel();
    // Compares with the limit times w, so no division is needed before the cuts. With a high limit
    // of 10 and w = 2, x = 24 has the distance 20 - 24 = -4 and is cut off.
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

/// The images of corners under the modelling transformation.
Corners images(std::span<const Point> corners) {
    Corners transformed;
    for (const Point& p : corners) transformed.push_back(transform({p.x, p.y, p.z, 1}));
    return transformed;
}

/// The device draws the part of the polygon that lies in the window, if any.
void draw_clipped(std::span<const Point> corners, int style) {
    std::vector<Point> visible = G1PCLP(images(corners));
    if (visible.size() < 3) return;
    // If the first corner was cut away, its repetition at the end went with it, and the polygon is
    // no longer closed.
    if (style == filled && visible.front() != visible.back()) // devices fill what the draws enclose
        visible.push_back(Point(visible.front()));
    device().begin_area(style);
    use_line_code(1);
    // These points are already transformed and clipped, so they go straight to the device and not
    // through G1LINE.
    device().move(visible.front());
    for (std::size_t i = 1; i < visible.size(); ++i) device().draw(visible[i]);
    device().end_area();
}

/// The device draws the polygon as it is.
void draw_whole(std::span<const Point> corners, int style) {
    device().begin_area(style);
    // The first corner only moves the pen, and each later one draws a line to it.
    for (std::size_t i = 0; i < corners.size(); ++i)
        G1LINE({corners[i].x, corners[i].y, corners[i].z, 1}, i == 0 ? 0 : 1, PointKind::absolute);
    device().end_area();
}

/// The polygon gets one of the styles from 3 on.
void fill_area(std::vector<Point> corners, int style, bool clipped) {
    if (clipped) corners = G1PCLP(images(corners));
    // Clipping can add corners, so the count is tested after it; the surplus is reported and
    // dropped.
    if (corners.size() > most_corners) {
        G1ERR(error_too_many_vertices, most_corners + 1);
        corners.resize(most_corners);
    }
    if (corners.size() < 3) return;
    if (clipped && kernel().model.active) { // the fills start from user coordinates
        Matrix back = kernel().model.matrix;
        if (!G1MINV(back)) G1ERR(error_singular_matrix, 0);
        // Clipped corners are already images under the model matrix. The inverse takes them back,
        // or the fills would apply the matrix a second time.
        for (Point& p : corners) p = divide(G1PXFM({p.x, p.y, p.z, 1}, back));
    }
    const bool device_fills = (slot().abilities.capabilities & Abilities::fills) != 0;
    (device_fills ? G1PFIL : G1HFIL)(corners, style);
}

// Needs at least one corner, as the first is copied to the end; the callers ask for three or more.
void G1POLY(std::vector<Point> corners, int style) {
    Kernel& k = kernel();
    corners.push_back(Point(corners.front()));
    if (style > outline) {
        const int capabilities = slot().abilities.capabilities;
        const bool device_fills = (capabilities & Abilities::fills) != 0;
        device().set_fill_class(device_fills ? 2 : 1, 0);
        constexpr int any_pattern = Abilities::pixels | Abilities::spans | Abilities::patterns;
        // A device that fills but has neither pixels, spans nor patterns gets the outline instead.
        // All tests below then see style 2.
        if (device_fills && (capabilities & any_pattern) == 0) style = outline;
    }
    // The first corner becomes the current point, which is also where an unclipped outline ends.
    k.user = corners.front();
    // Clipping is off while the parts are drawn, since fill_area and draw_clipped have cut the
    // polygon themselves; the last line restores it.
    const bool clipped = std::exchange(k.clipping, false);
    if (style <= outline)
        (clipped ? draw_clipped : draw_whole)(corners, style);
    else
        fill_area(std::move(corners), style, clipped);
    // Where the device's pen is now is not the current point.
    if (clipped || style > outline) k.move_pending = true;
    k.clipping = clipped;
}

} // namespace

void POLY(std::span<const float> x, std::span<const float> y, int n, int style) {
    if (!G1ENTR("POLY", Needs::picture)) return;
    // The count may not exceed the shorter of the two arrays, because the loop below reads n
    // elements from both.
    check_count(3, n, 3, most_corners, std::min(x.size(), y.size()));
    G1RNGE(4, style, 1, 127);
    std::vector<Point> corners;
    // The polygon lies at the height of the current point, read here before G1POLY replaces that
    // point.
    for (std::size_t i = 0; i < static_cast<std::size_t>(n); ++i) corners.push_back({x[i], y[i], kernel().user.z});
    G1POLY(std::move(corners), style);
}

// Differs from POLY in taking a z for each corner, which also shifts the argument numbers in the
// reports by one.
void POLY3(std::span<const float> x, std::span<const float> y, std::span<const float> z, int n, int style) {
    if (!G1ENTR("POLY3", Needs::picture)) return;
    check_count(4, n, 3, most_corners, std::min({x.size(), y.size(), z.size()}));
    G1RNGE(5, style, 1, 127);
    std::vector<Point> corners;
    for (std::size_t i = 0; i < static_cast<std::size_t>(n); ++i) corners.push_back({x[i], y[i], z[i]});
    G1POLY(std::move(corners), style);
}

} // namespace quav
