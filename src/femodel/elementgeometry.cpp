/*
 * Finds where points lie within a surface element and which part of a line an element covers.
 * ICO4ND and TRILOC shift the corners to their middle, project them and the points onto the plane
 * of the first three corners, and invert the mapping from xi and eta there. EDGISC instead
 * measures the corners along and beside the line and looks for sides whose ends lie on different
 * sides of it. Both ways work in double precision and narrow the results to float at the end.
 * Nothing is kept between calls.
 */
#include "femodel/elementgeometry.h"

#include "resultfile/records/elementtypes.h"
#include "services/math/geometry.h"
#include "services/math/points.h"
#include "services/math/vectors.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace quav {

namespace {

using Vector = std::array<double, 3>;

Vector operator-(const Vector& a, const Vector& b) {
    return {a[0] - b[0], a[1] - b[1], a[2] - b[2]};
}
double dot(const Vector& a, const Vector& b) {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

struct PlanePoint {
    double x;
    double y;
};

/// Coordinates in the plane through three points: x runs from the first to the second.
class PlaneAxes {
public:
    static std::optional<PlaneAxes> through(const Vector& p1, const Vector& p2, const Vector& p3,
                                            double length_tolerance, double sine_tolerance) {
        std::array<double, 4> plane;
        bool found = false;
        DPLN3P(p1, p2, p3, length_tolerance, sine_tolerance, found, plane);
        if (!found) return std::nullopt;
        PlaneAxes axes;
        // The first axis follows side 1-2 and the second is square to it and to the normal, so
        // corners 1 and 2 get the same y but for rounding. TRILOC has to allow for that when it
        // divides.
        DNORM(p2 - p1, 3, axes.x_);
        DCROSS(std::span(plane).first(3), axes.x_, axes.y_);
        DNORM(axes.y_, 3, axes.y_);
        return axes;
    }
    // A point off the plane gets the place of its foot on it; its distance from the plane is not
    // reported. No origin is subtracted, as the callers work with differences.
    PlanePoint operator()(const Vector& v) const { return {dot(v, x_), dot(v, y_)}; }

private:
    Vector x_{};
    Vector y_{};
};

/// Takes points to the middle of some corners and to their size, so that tolerances mean the same in every model.
class Scaled {
public:
    Scaled(std::span<const MeshPoint> corners, double scale_limit) {
        MeshBox box;
        for (const MeshPoint& p : corners) {
            box.widen(p);
            // The centre is the mean of the corners, not the middle of the box; the box only gives
            // the size.
            for (std::size_t i = 0; i < 3; ++i) centre_[i] += double{p[i]} / static_cast<double>(corners.size());
        }
        Vector diagonal;
        for (std::size_t i = 0; i < 3; ++i) diagonal[i] = double{box.high[i]} - box.low[i];
        const double square = dot(diagonal, diagonal);
        // The diagonal becomes 2: for a rectangle of 3 by 4 the scale is 0.4, and the corner (3,
        // 4) goes to (0.6, 0.8). With a limit of 0 or more, coinciding corners keep scale 1 and
        // nothing is divided by zero. A limit of HUGE_VAL leaves just the shift.
        if (scale_limit < square && scale_limit < std::sqrt(square)) scale_ = 2 / std::sqrt(square);
    }
    Vector operator()(const MeshPoint& p) const {
        Vector v;
        for (std::size_t i = 0; i < 3; ++i) v[i] = scale_ * (p[i] - centre_[i]);
        return v;
    }

private:
    Vector centre_{};
    double scale_ = 1;
};

// Coefficients and divisors of about this size or less are treated as zero.
constexpr double too_small = 1e-5;

/// x = x0 + x1 xi + x2 eta + x3 xi eta, and y likewise.
struct Bilinear {
    std::array<double, 4> a;
    std::array<double, 4> b;

    explicit Bilinear(const std::array<PlanePoint, 4>& p)
        : a(coefficients(p[0].x, p[1].x, p[2].x, p[3].x)), b(coefficients(p[0].y, p[1].y, p[2].y, p[3].y)) {}

    LocalPoint find(const PlanePoint& p, double tolerance) const {
        // Eliminating xi from the two equations leaves V eta² + Z eta + W = 0. Y is taken with the
        // opposite sign to X, and the signs in Z and W rely on it.
        const double X = p.x - a[0];
        const double Y = b[0] - p.y;
        const double V = a[3] * b[2] - a[2] * b[3];
        const double Z = a[3] * Y + b[3] * X + (a[1] * b[2] - a[2] * b[1]);
        const double W = a[1] * Y + b[1] * X;
        const auto xi = [&](double eta) { return (X - a[2] * eta) / (a[1] + a[3] * eta); };
        const auto at = [&](double eta) {
            const double limit = 1 + tolerance;
            const bool inside = std::abs(xi(eta)) <= limit && std::abs(eta) <= limit;
            return LocalPoint{static_cast<float>(xi(eta)), static_cast<float>(eta), inside};
        };
        // V vanishes when sides 2-3 and 4-1 are parallel, and the equation becomes linear. In a
        // square from -1 to 1, the point (0.5, 0.25) gives Z = 1 and W = -0.25, hence eta = 0.25
        // and xi = 0.5.
        if (std::abs(V) < too_small) return at(-W / Z);

        const double D = Z * Z - 4 * V * W;
        if (D < 0) return nowhere;
        // A root at which the divisor of xi vanishes has no usable xi and is dropped.
        const auto root = [&](double eta) { return std::abs(a[1] + a[3] * eta) <= too_small ? nowhere : at(eta); };
        const LocalPoint first = root(-(Z + std::sqrt(D)) / (2 * V));
        const LocalPoint second = root((std::sqrt(D) - Z) / (2 * V));
        // Both roots solve the equations, but a point of the element has its place within the
        // limits. If neither is inside, the one nearer the centre of the element is reported,
        // marked as outside.
        if (second.inside) return second;
        if (first.inside) return first;
        return std::hypot(second.xi, second.eta) < std::hypot(first.xi, first.eta) ? second : first;
    }

private:
    // Its coordinates are so large that it loses the comparison of distances to an ordinary root.
    static constexpr LocalPoint nowhere{-9999, -9999, false};
    static std::array<double, 4> coefficients(double p1, double p2, double p3, double p4) {
        // Follows from setting xi and eta to the four corners. Corners at x = -1, 1, 1, -1 give 0,
        // 1, 0, 0, so x = xi.
        return {(p1 + p2 + p3 + p4) / 4, (-p1 + p2 + p3 - p4) / 4, (-p1 - p2 + p3 + p4) / 4, (p1 - p2 + p3 - p4) / 4};
    }
};

bool is_line(int type) {
    int dimension = 0;
    int status = 0;
    ELTDIM(type, dimension, status);
    // An unknown type is no line; EDGISC then treats it as a surface, finds no corners and returns
    // none.
    return status == 0 && dimension == 1;
}

/// A corner as seen from an edge: how far along it, 0 to 1, and how far beside it, towards its inner side.
struct FromEdge {
    // A fraction of the edge's length, below 0 or above 1 past its ends, whereas the other value
    // is a signed distance in the units of the model.
    double along;
    double beside;
};

/// Corners that lie nearly on an edge are taken to lie on it, the same for all elements that share them. So elements
/// cover an edge without gap or overlap, and a row of beams crosses it once.
std::vector<FromEdge> from_edge(const MeshPoint& start, const MeshPoint& end, const MeshPoint& direction,
                                std::span<const MeshPoint> corners, double point_tolerance) {
    const auto wide = [](const MeshPoint& p) { return Vector{p[0], p[1], p[2]}; };
    const Vector origin = wide(start);
    const Vector edge = wide(end) - origin;
    const double square = dot(edge, edge);
    // An edge without length has no direction. The empty result makes both kinds of element report
    // no meeting.
    if (square == 0) return {};
    Vector inward = wide(direction);
    // Takes out the part of the direction that runs along the edge; otherwise the distance beside
    // it would change along it. For the edge (2, 0, 0) and the direction (1, 1, 0), forward is 0.5
    // and (0, 1, 0) remains.
    const double forward = dot(inward, edge) / square;
    for (std::size_t i = 0; i < 3; ++i) inward[i] -= forward * edge[i];
    DNORM(inward, 3, inward);

    std::vector<FromEdge> seen;
    seen.reserve(corners.size());
    double low = HUGE_VAL;
    double high = -HUGE_VAL;
    for (const MeshPoint& corner : corners) {
        const Vector v = wide(corner) - origin;
        seen.push_back({dot(v, edge) / square, dot(v, inward)});
        low = std::min(low, seen.back().beside);
        high = std::max(high, seen.back().beside);
    }
    // The cap keeps a large tolerance from flattening a small element: one reaching 0.35 across
    // the edge snaps corners within 0.035, even at a tolerance of 0.2.
    const double near = std::min(point_tolerance, 0.1 * (high - low));
    for (FromEdge& corner : seen)
        if (std::abs(corner.beside) <= near) corner.beside = 0;
    return seen;
}

/// Where the line between two corners meets the edge; none when both lie on the same side. The edge itself belongs to
/// its outer side, so that an element or a beam that only reaches it counts when it lies inside.
std::optional<double> meeting(const FromEdge& a, const FromEdge& b) {
    // Zero counts as outside. As the two distances then differ in sign or one is zero, the divisor
    // below cannot vanish.
    if ((a.beside > 0) == (b.beside > 0)) return std::nullopt;
    // From 0.2 along and 0.1 beside to 0.4 along and -0.3 beside, the crossing is at 0.2 + 0.2 *
    // 0.1 / 0.4 = 0.25.
    return a.along + (b.along - a.along) * a.beside / (a.beside - b.beside);
}

std::vector<float> meet_beam(const FromEdge& first, const FromEdge& last) {
    constexpr double half_window = 0.01;
    const std::optional<double> t = meeting(first, last);
    // Crossings nearer than 0.01 to an end are dropped, so the window stays within 0 to 1: 0.25
    // gives 0.24 to 0.26, 0.005 gives none.
    if (!t || *t < half_window || *t > 1 - half_window) return {};
    return {static_cast<float>(*t - half_window), static_cast<float>(*t + half_window)};
}

std::vector<float> meet_surface(std::span<const FromEdge> corners, double length_tolerance) {
    double first = HUGE_VAL;
    double last = -HUGE_VAL;
    double lowest = HUGE_VAL;
    double highest = -HUGE_VAL;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        lowest = std::min(lowest, corners[i].along);
        highest = std::max(highest, corners[i].along);
        // The remainder closes the ring from the last corner to the first.
        const std::optional<double> t = meeting(corners[i], corners[(i + 1) % corners.size()]);
        if (!t) continue;
        first = std::min(first, *t);
        last = std::max(last, *t);
    }
    // What hardly reaches over the end of the edge stands beyond it.
    const bool cut = first < 0 || last > 1;
    // For an element from -0.124 to 0.001 and a tolerance of 0.002, the limit is 0.00125, so the
    // piece of 0.001 is dropped. An uncut piece just has to be longer than a mere touch.
    const double sliver = cut ? std::min(length_tolerance, 0.01 * (highest - lowest)) : 1e-5;
    first = std::max(first, 0.0);
    last = std::min(last, 1.0);
    // Without a crossing, first is still infinite and last minus infinity, so this test also
    // covers elements that miss the edge.
    if (!(last - first > sliver)) return {};
    return {static_cast<float>(first), static_cast<float>(last)};
}

} // namespace

std::vector<std::size_t> corner_positions(int type) {
    int dimension = 0;
    int status = 0;
    ELTDIM(type, dimension, status);
    if (status != 0 || dimension != 2) return {};
    int count = 0;
    std::vector<int> ring;
    ELBNSD(type, 1, count, ring, status);
    std::vector<std::size_t> corners;
    corners.reserve(ring.size());
    // A ring of 6 or 8 has a node within each side and every second one is a corner; a shorter
    // ring consists of corners. Ring numbers start at 1, positions at 0.
    for (std::size_t i = 0; i < ring.size(); i += ring.size() < 6 ? 1 : 2) // over the nodes within the sides
        corners.push_back(static_cast<std::size_t>(ring[i] - 1));
    return corners;
}

std::vector<MeshPoint> ELECRN(int type, std::span<const MeshPoint> nodes) {
    std::vector<MeshPoint> corners;
    // The positions are used unchecked, so the nodes must be the complete list for the type.
    for (const std::size_t position : corner_positions(type)) corners.push_back(nodes[position]);
    return corners;
}

void ELENRM(int type, std::span<const MeshPoint> nodes, MeshPoint& normal, int& status) {
    const std::vector<MeshPoint> corners = ELECRN(type, nodes);
    status = corners.size() < 3 ? -1 : 0;
    // The first three corners decide; a fourth that lies off their plane has no influence. Without
    // a surface the normal is left as it was.
    if (status == 0) normal = unit(cross(corners[1] - corners[0], corners[2] - corners[1]));
}

void ICO4ND(std::span<const MeshPoint> corners, std::span<const MeshPoint> points, float scale_limit,
            float plane_tolerance, float inside_tolerance, std::span<LocalPoint> places, int& status) {
    const Scaled scaled(corners, scale_limit);
    // The inside tolerance may be negative, but as a length tolerance for the plane it has to be
    // positive.
    const auto axes = PlaneAxes::through(scaled(corners[0]), scaled(corners[1]), scaled(corners[2]),
                                         std::abs(inside_tolerance), plane_tolerance);
    status = -1;
    if (!axes) return;
    std::array<PlanePoint, 4> p;
    for (std::size_t i = 0; i < 4; ++i) p[i] = (*axes)(scaled(corners[i]));
    // Sides 1-2 and 3-4 need some extent in x, the other two some in y. On any return up to here
    // the places are left unwritten.
    if (p[0].x == p[1].x || p[2].x == p[3].x || p[0].y == p[3].y || p[1].y == p[2].y) return;
    status = 0;
    const Bilinear map(p);
    for (std::size_t i = 0; i < points.size(); ++i) places[i] = map.find((*axes)(scaled(points[i])), inside_tolerance);
}

void TRILOC(std::span<const MeshPoint> corners, std::span<const MeshPoint> points, float plane_tolerance,
            float inside_tolerance, std::span<LocalPoint> places, int& status) {
    // The triangle is not scaled, so the limit on F below is in the squared units of the model.
    const Scaled centred(corners, HUGE_VAL);
    const auto axes = PlaneAxes::through(centred(corners[0]), centred(corners[1]), centred(corners[2]),
                                         std::abs(inside_tolerance), plane_tolerance);
    // The status is set ahead of each test, so that a return leaves the reason behind.
    status = -4;
    if (!axes) return;
    std::array<PlanePoint, 3> p;
    for (std::size_t i = 0; i < 3; ++i) p[i] = (*axes)(centred(corners[i]));
    status = -1;
    if ((p[0].x == p[1].x && p[1].x == p[2].x) || (p[0].y == p[1].y && p[1].y == p[2].y)) return;
    // x = x0 + B xi + C eta, y = y0 + D xi + E eta
    const double B = (p[1].x - p[0].x) / 2;
    // The corners (-1, -1), (1, -1), (0, 1) give x0 - B - C, x0 + B - C and x0 + C; solving these
    // yields B, C and x0.
    const double C = (2 * p[2].x - p[0].x - p[1].x) / 4;
    const double x0 = (p[0].x + p[1].x) / 4 + p[2].x / 2;
    const double D = (p[1].y - p[0].y) / 2;
    const double E = (2 * p[2].y - p[0].y - p[1].y) / 4;
    const double y0 = (p[0].y + p[1].y) / 4 + p[2].y / 2;
    const double F = C * D - B * E;
    status = -2;
    // The size of F is half the area: legs of 1 give B = 0.5, C = -0.25, D = 0, E = 0.5 and F =
    // -0.25.
    if (std::abs(F) < too_small) return;
    status = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const PlanePoint q = (*axes)(centred(points[i]));
        const double eta = (D * (q.x - x0) - B * (q.y - y0)) / F;
        // D is normally about zero, because the x axis follows side 1-2; B is then half that
        // side's length and divides instead.
        const double xi = std::abs(D) > too_small ? (q.y - y0 - E * eta) / D : (q.x - x0 - C * eta) / B;
        const double L = 1.2 * inside_tolerance;
        // The three conditions are the left, right and bottom sides. At a tolerance of 0.001 the
        // slanted ones move out by 0.0012 in xi, the bottom by 0.001 in eta.
        const bool inside = eta <= 2 * (xi + L) + 1 && eta <= 1 - 2 * (xi - L) && eta >= -1 - inside_tolerance;
        places[i] = {static_cast<float>(xi), static_cast<float>(eta), inside};
    }
}

std::vector<float> EDGISC(const MeshPoint& start, const MeshPoint& end, const MeshPoint& direction, int type,
                          std::span<const MeshPoint> nodes, float point_tolerance, float length_tolerance) {
    const auto seen = [&](std::span<const MeshPoint> points) {
        return from_edge(start, end, direction, points, point_tolerance);
    };
    if (!is_line(type)) return meet_surface(seen(ELECRN(type, nodes)), length_tolerance);
    // A beam counts as the straight line between its first and last node; nodes in between are
    // ignored.
    const std::vector<FromEdge> ends = seen(std::array{nodes.front(), nodes.back()});
    return ends.empty() ? std::vector<float>() : meet_beam(ends[0], ends[1]);
}

} // namespace quav
