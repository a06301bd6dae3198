/*
 * Turns moves and lines in user coordinates into device calls, clipped at the window. Every line
 * entry ends in G1LINE, which transforms the point, clips the segment from the last transformed
 * point and then draws. Two positions are kept: user, in the caller's coordinates, and
 * transformed, the homogeneous point where the next segment starts. Moves don't go to the device
 * at once: move_pending records that its pen is elsewhere, and the next visible line or marker
 * makes up for it.
 */
#include "graphics/kernel/lines.h"

#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/transformations.h"

#include <utility>

namespace quav {

namespace {

struct Segment {
    Point start;
    Point end;
    // A moved start needs a device move before drawing; a moved end leaves the pen short of the
    // real point, so the next line needs one.
    bool start_moved = false;
    bool end_moved = false;
    bool visible = true;
};

/// Where the line between two points meets the far side of the window, for a point behind the eye.
Point cut_behind_eye(const Homogeneous& from, const Homogeneous& to) {
    const float far = kernel().limits[2].high;
    // Solves z = far * w along the line, with t = 0 at `to` and t = 1 at `from`. For far = 1, from
    // z = 0, w = 1 and to z = 2, w = 0, t is 2/3, where z and w are both 2/3.
    const float to_far = to.w * far - to.z;
    const float t = to_far / (from.z + to_far - far * from.w);
    const float w = to.w + (from.w - to.w) * t;
    return {(to.x + t * (from.x - to.x)) / w, (to.y + t * (from.y - to.y)) / w, far};
}

/// Moves a point toward another one onto the boundary that the highest bit of its outcode names.
void move_onto_boundary(Point& a, const Point& b, int outcode) {
    const auto& limits = kernel().limits;
    const auto cut = [&](float Point::*axis, float limit, float Point::*second, float Point::*third) {
        const float t = (a.*axis - limit) / (a.*axis - b.*axis);
        // Set exactly, not interpolated, so that rounding can't leave the point just outside this
        // boundary.
        a.*axis = limit;
        a.*second += (b.*second - a.*second) * t;
        a.*third += (b.*third - a.*third) * t;
    };
    // Outcode 10 (8 + 2) is cut at the upper y limit first; the x limit follows in the next pass
    // if it still applies.
    if (outcode >= 16)
        cut(&Point::z, outcode >= 32 ? limits[2].high : limits[2].low, &Point::x, &Point::y);
    else if (outcode >= 4)
        cut(&Point::y, outcode >= 8 ? limits[1].high : limits[1].low, &Point::x, &Point::z);
    else
        cut(&Point::x, outcode >= 2 ? limits[0].high : limits[0].low, &Point::y, &Point::z);
}

/// Cuts the segment between two transformed points at the window.
void G1CLIP(Segment& s, const Homogeneous& from, const Homogeneous& to) {
    constexpr float behind_eye = 1e-6F;
    constexpr int boundaries = 6;
    // A point with w near or below 0 has no usable quotient, so its end must be replaced before
    // outcodes are taken from it.
    if (kernel().window_dimension != 2) {
        const float far = kernel().limits[2].high;
        if (from.w >= behind_eye && to.w < behind_eye) {
            s.visible = s.start.z <= far;
            s.end = cut_behind_eye(from, to);
            s.end_moved = true;
        } else if (from.w < behind_eye) {
            s.visible = to.w >= behind_eye && s.end.z <= far;
            s.start = cut_behind_eye(from, to);
            s.start_moved = true;
        }
        if (!s.visible) return;
    }
    int start = G1OUTC(s.start);
    int end = G1OUTC(s.end);
    // A bit set in both outcodes means that both ends lie beyond the same boundary. Cutting at one
    // boundary can show that the line misses the window, hence the test in each pass.
    for (int pass = 0; start != 0; ++pass) {
        if ((start & end) != 0 || pass == boundaries) {
            s.visible = false;
            return;
        }
        move_onto_boundary(s.start, s.end, start);
        s.start_moved = true;
        start = G1OUTC(s.start);
    }
    // The start now lies inside, so something is visible and the end has only to be pulled in.
    for (int pass = 0; end != 0 && pass < boundaries; ++pass) {
        move_onto_boundary(s.end, s.start, end);
        s.end_moved = true;
        end = G1OUTC(s.end);
    }
}

void line(Routine routine, int argument, Point point, int code) {
    // Stored before the check, so the user's point follows even when nothing can be drawn.
    kernel().user = point;
    if (!G1ENTR(routine, Needs::picture)) return;
    G1LINE({point.x, point.y, point.z, 1}, G1RNGE(argument, code, 0, 255), PointKind::absolute);
}

} // namespace

void use_line_code(int code) {
    if (code == kernel().line_code) return;
    device().set_line_code(code);
    kernel().line_code = code;
}

void G1LINE(const Homogeneous& point, int code, PointKind kind) {
    Kernel& k = kernel();
    // A relative vector has w = 0 and is added to the current point with its w: under a unit
    // matrix (1, 2, 0, 0) from (5, 5, 0, 1) gives (6, 7, 0, 1).
    Homogeneous p = transform(point);
    if (kind != PointKind::absolute) {
        const Homogeneous& c = k.transformed;
        p = {p.x + c.x, p.y + c.y, p.z + c.z, p.w + c.w};
    }
    Segment segment;
    if (code != 0) {
        segment.end = divide(p);
        segment.start = divide(k.transformed);
        if (k.clipping) G1CLIP(segment, k.transformed, p);
        if (segment.visible) {
            // Connected lines need no move, since the pen is already at the start.
            if (k.move_pending || segment.start_moved) device().move(segment.start);
            use_line_code(code);
            if (kind == PointKind::base_line_end)
                device().set_base_line_end(segment.end);
            else if (kind == PointKind::up_point)
                device().set_up_point(segment.end);
            else
                device().draw(segment.end);
            k.move_pending = false;
            // An up point that was passed on is no pen position; returning here keeps the current
            // point.
            if (kind == PointKind::up_point) return;
        }
    }
    // The unclipped point is kept, so that the next segment has its true direction even if this
    // one was cut.
    k.transformed = p;
    if (code == 0 || !segment.visible || segment.end_moved) k.move_pending = true;
}

void G1VECT(float dx, float dy, int code, PointKind kind) {
    G1LINE({dx, dy, 0, 0}, code, kind);
}

void G1PLOT(float dx, float dy, int code, PointKind kind) {
    kernel().user.x += dx;
    kernel().user.y += dy;
    G1VECT(dx, dy, code, kind);
}

void LINE(float x, float y, int code) {
    line("LINE", 3, {x, y, kernel().user.z}, code);
}

void LINE3(float x, float y, float z, int code) {
    line("LINE3", 4, {x, y, z}, code);
}

void CLICTL(int on) {
    G1ENTR("CLICTL", Needs::nothing);
    kernel().clipping = G1RNGE(1, on, 0, 1) == 1;
}

void MARKER(int type) {
    if (!G1ENTR("MARKER", Needs::picture)) return;
    G1RNGE(1, type, 0, 255);
    Kernel& k = kernel();
    const Point position = divide(k.transformed);
    // Returning before the exchanges below leaves the size and the move due for the next visible
    // marker or line.
    if (k.clipping && ((k.window_dimension != 2 && k.transformed.w < 1e-6F) || G1OUTC(position) != 0)) return;
    if (std::exchange(k.marker_size_due, false)) device().set_marker_size(0);
    if (std::exchange(k.move_pending, false)) device().move(position);
    device().marker(type);
}

} // namespace quav
