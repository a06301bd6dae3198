/*
 * Computes planes, distances, feet and crossings for points and lines kept in flat spans of
 * coordinates. A plane is its normal followed by a constant, and holds the points whose dot
 * product with the normal equals that constant. Results go out through spans and references, with
 * a flag, code or status where the geometry may have no answer. The routines build on one another:
 * LINLIN first asks LINPAR, and PNTPRJ chains PNTPLN, LINPLN and PNTLIN.
 */
#include "services/math/geometry.h"

#include "services/text/counted.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace quav {

namespace {

template <typename T>
using Vector3 = std::array<T, 3>;
using Point = Vector3<float>;

template <typename T>
Vector3<T> difference(std::span<const T> a, std::span<const T> b) {
    const auto from = counted(a, 3, "PLN3PT");
    const auto other = counted(b, 3, "PLN3PT");
    return {from[0] - other[0], from[1] - other[1], from[2] - other[2]};
}

// Uses only the first n numbers of each span, so a plane's constant stays out when n is the number
// of dimensions.
template <typename T>
T dot(std::span<const T> a, std::span<const T> b, int n) {
    T sum = 0;
    const auto other = counted(b, n, "VDOT");
    std::size_t i = 0;
    for (const T x : counted(a, n, "VDOT")) sum += x * other[i++];
    return sum;
}

template <typename T>
T dot(const Vector3<T>& a, const Vector3<T>& b) {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}

template <typename T>
T length(const Vector3<T>& a) {
    return std::sqrt(dot(a, a));
}

template <typename T>
Vector3<T> cross(const Vector3<T>& a, const Vector3<T>& b) {
    return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}

// The divisor must not be 0; callers test the length, put 1 in its place or discard the NaN that
// results.
template <typename T>
Vector3<T> scaled(const Vector3<T>& a, T divisor) {
    return {a[0] / divisor, a[1] / divisor, a[2] / divisor};
}

// The order of the points decides which way the normal looks: (0,0,2), (1,0,2), (0,1,2) give the
// plane 0, 0, -1, -2. When no pair of edges serves, found is false and the plane stays all zeros.
template <typename T>
void plane_of_three(std::span<const T> p1, std::span<const T> p2, std::span<const T> p3, T length_tolerance,
                    T sine_tolerance, bool& found, std::span<T> plane) {
    const auto result = counted(plane, 4, "PLN3PT");
    std::fill(result.begin(), result.end(), T(0));
    found = false;
    const Vector3<T> edges[] = {difference(p3, p2), difference(p3, p1), difference(p2, p1)};
    bool long_enough[3];
    std::transform(std::begin(edges), std::end(edges), long_enough,
                   [&](const Vector3<T>& edge) { return length(edge) >= length_tolerance; });
    // Each pair gives a normal to the same side; the next one is tried when two edges are nearly parallel.
    constexpr std::array<int, 2> pairs[] = {{0, 1}, {0, 2}, {1, 2}};
    for (const auto& [a, b] : pairs) {
        if (!long_enough[a] || !long_enough[b]) continue;
        // The edges are brought to length 1 first, so the length of their cross product is the
        // sine of the angle between them, whatever the size of the triangle.
        const Vector3<T> normal = cross(scaled(edges[a], length(edges[a])), scaled(edges[b], length(edges[b])));
        const T sine = length(normal);
        // Written as a negation so that a NaN, which an edge of length 0 gives when the tolerance
        // is 0, is skipped as well.
        if (!(sine >= sine_tolerance && sine > 0)) continue;
        const Vector3<T> unit = scaled(normal, sine);
        std::copy(unit.begin(), unit.end(), result.begin());
        result[3] = dot<T>(unit, p1, 3);
        found = true;
        return;
    }
}

/// How two lines lie to each other, in double precision; differences of coordinates are single, as they are stored.
struct TwoLines {
    double length1 = 0;
    double length2 = 0;
    double cosine = 0;
    double along1 = 0; ///< the way from a1 to a2 along each direction
    double along2 = 0;

    // Takes two passes because the unit directions need the finished lengths. If a line's two
    // points coincide, its length is 0 and the cosine is NaN, so the lengths must be checked
    // before the other values are used.
    TwoLines(std::span<const float> a1, std::span<const float> b1, std::span<const float> a2, std::span<const float> b2,
             int n) {
        const auto from1 = counted(a1, n, "LINPAR");
        const auto to1 = counted(b1, n, "LINPAR");
        const auto from2 = counted(a2, n, "LINPAR");
        const auto to2 = counted(b2, n, "LINPAR");
        const auto direction = [](std::span<const float> from, std::span<const float> to, std::size_t i) -> double {
            return to[i] - from[i];
        };
        for (std::size_t i = 0; i < from1.size(); ++i) {
            length1 += std::pow(direction(from1, to1, i), 2);
            length2 += std::pow(direction(from2, to2, i), 2);
        }
        length1 = std::sqrt(length1);
        length2 = std::sqrt(length2);
        for (std::size_t i = 0; i < from1.size(); ++i) {
            const double u1 = direction(from1, to1, i) / length1;
            const double u2 = direction(from2, to2, i) / length2;
            const double w = direction(from1, from2, i);
            cosine += u1 * u2;
            along1 += w * u1;
            along2 += w * u2;
        }
    }
};

} // namespace

void PLN3PT(std::span<const float> p1, std::span<const float> p2, std::span<const float> p3, float length_tolerance,
            float sine_tolerance, bool& found, std::span<float> plane) {
    plane_of_three(p1, p2, p3, length_tolerance, sine_tolerance, found, plane);
}

void DPLN3P(std::span<const double> p1, std::span<const double> p2, std::span<const double> p3, double length_tolerance,
            double sine_tolerance, bool& found, std::span<double> plane) {
    plane_of_three(p1, p2, p3, length_tolerance, sine_tolerance, found, plane);
}

// The plane passes through p1 and its normal points towards p2: (1,0,0) and (3,0,0) give 1, 0, 0,
// 1. A tolerance above 0 keeps equal points away from the division by the length.
void PLNNRM(std::span<const float> p1, std::span<const float> p2, float length_tolerance, bool& found,
            std::span<float> plane) {
    const auto result = counted(plane, 4, "PLNNRM");
    std::fill(result.begin(), result.end(), 0.0F);
    const Point edge = difference(p2, p1);
    found = length(edge) >= length_tolerance;
    if (!found) return;
    const Point normal = scaled(edge, length(edge));
    std::copy(normal.begin(), normal.end(), result.begin());
    result[3] = dot<float>(normal, p1, 3);
}

// The normal may have any length but 0, since t is divided by its square. For the plane 0, 0, 2, 4
// and the point (0,0,5), t = (4 - 10)/4 = -1.5, the foot is (0,0,2), the distance 2*1.5 = 3 and
// the side 1. A point on the plane also gets side 1.
void PNTPLN(std::span<const float> p, std::span<const float> plane, int n, std::span<float> foot, float& distance,
            float& side) {
    const auto normal = counted(plane, n + 1, "PNTPLN").first(static_cast<std::size_t>(n));
    const float constant = plane[normal.size()];
    const float square = dot<float>(normal, normal, n);
    const float t = (constant - dot<float>(normal, p, n)) / square;
    const auto result = counted(foot, n, "PNTPLN");
    for (std::size_t i = 0; i < normal.size(); ++i) result[i] = p[i] + t * normal[i];
    distance = std::sqrt(square) * std::abs(t);
    side = t > 0 ? -1.0F : 1.0F;
}

// t runs from 0 at a to 1 at b and may lie outside: with the plane 0, 0, 1, 2, a line from (0,0,0)
// to (0,0,4) has t = 2/4 = 0.5. The points must differ and the normal must not be 0, as both
// lengths are divisors.
void LINPLN(std::span<const float> plane, std::span<const float> a, std::span<const float> b, float distance_tolerance,
            float cosine_tolerance, int& code, std::span<float> x, float& t) {
    const auto values = counted(plane, 4, "LINPLN");
    const Point normal = {values[0], values[1], values[2]};
    const Point direction = difference(b, a);
    const auto crossing = counted(x, 3, "LINPLN");
    const float advance = dot(normal, direction);
    const float gap = values[3] - dot<float>(normal, a, 3);
    // The cosine between line and normal is near 0 when the line runs along the plane. The gap
    // scales with the normal, so distance_tolerance is a true distance only for a unit normal.
    if (std::abs(advance / (length(direction) * length(normal))) <= cosine_tolerance) {
        code = std::abs(gap) <= distance_tolerance ? line_in_plane : line_apart;
        std::fill(crossing.begin(), crossing.end(), 0.0F);
        t = 0;
        return;
    }
    code = line_crosses;
    t = gap / advance;
    for (std::size_t i = 0; i < 3; ++i) crossing[i] = a[i] + t * direction[i];
}

// The line has no ends, so t is not held between 0 and 1. For p = (1,3) and the line from (0,0) to
// (4,0), t = 4/16 = 0.25, the foot is (1,0) and the distance 3.
void PNTLIN(std::span<const float> p, std::span<const float> a, std::span<const float> b, int n, std::span<float> foot,
            float& distance, float& t) {
    const auto point = counted(p, n, "PNTLIN");
    const auto from = counted(a, n, "PNTLIN");
    const auto to = counted(b, n, "PNTLIN");
    const auto result = counted(foot, n, "PNTLIN");
    float advance = 0;
    float square = 0;
    for (std::size_t i = 0; i < point.size(); ++i) {
        const float v = to[i] - from[i];
        advance += v * (point[i] - from[i]);
        square += v * v;
    }
    // When a and b coincide, t = 0 makes a itself the foot.
    t = square > 0 ? advance / square : 0;
    float gap = 0;
    for (std::size_t i = 0; i < point.size(); ++i) {
        const float nearest = (1 - t) * from[i] + t * to[i];
        gap += (nearest - point[i]) * (nearest - point[i]);
        result[i] = nearest;
    }
    distance = std::sqrt(gap);
}

bool LINPAR(std::span<const float> a1, std::span<const float> b1, std::span<const float> a2, std::span<const float> b2,
            int n, float length_tolerance, float angle_tolerance, int& status) {
    const TwoLines lines(a1, b1, a2, b2, n);
    // The two parts add up: -1 for a short first line, -2 for a short second, -3 for both.
    status = (lines.length1 <= length_tolerance ? -1 : 0) + (lines.length2 <= length_tolerance ? -2 : 0);
    // Opposite directions count as parallel through the absolute value. Rounding can lift the
    // cosine just above 1, where acos would give NaN, hence the limit. The angle is in radians.
    return status == 0 && std::acos(std::min(1.0, std::abs(lines.cosine))) <= angle_tolerance;
}

// Finds where the lines come nearest each other, as fractions of the way from a to b on each.
// Unless the status is 0, t1 and t2 are left untouched.
void LINLIN(std::span<const float> a1, std::span<const float> b1, std::span<const float> a2, std::span<const float> b2,
            int n, float length_tolerance, float angle_tolerance, float& t1, float& t2, int& status) {
    if (LINPAR(a1, b1, a2, b2, n, length_tolerance, angle_tolerance, status)) {
        status = -1;
        return;
    }
    if (status < 0) {
        // Makes room for -1, which here means parallel: LINPAR's -1, -2, -3 become -2, -3, -4.
        --status;
        return;
    }
    const TwoLines lines(a1, b1, a2, b2, n);
    const double p = lines.along1;
    const double q = lines.along2;
    const double c = lines.cosine;
    // This is the square of the sine between the lines. For (0,0)-(2,0) and (1,-1)-(1,1) the
    // cosine is 0, along1 is 1 and along2 is -1, so t1 = 1/2 and t2 = 1/2, meeting at (1,0).
    const double den = 1 - c * c;
    if (den == 0) {
        status = -1;
        return;
    }
    t1 = static_cast<float>((p - c * q) / (lines.length1 * den));
    t2 = static_cast<float>((c * p - q) / (lines.length2 * den));
}

void LINLN0(std::span<const float> a1, std::span<const float> b1, std::span<const float> a2, std::span<const float> b2,
            int n, float angle_tolerance, float& t1, float& t2, int& status) {
    // A length tolerance of 0 refuses only lines whose two points coincide.
    LINLIN(a1, b1, a2, b2, n, 0, angle_tolerance, t1, t2, status);
}

// Gives the line in which two planes meet: point is its place nearest the origin and point2 lies
// one unit further along. Both stay zero when the status is not 0.
void PNTPRJ(std::span<const float> plane1, std::span<const float> plane2, float distance_tolerance,
            float sine_tolerance, std::span<float> point, std::span<float> point2, int& status) {
    const auto first = counted(plane1, 4, "PNTPRJ");
    const auto second = counted(plane2, 4, "PNTPRJ");
    const auto nearest = counted(point, 3, "PNTPRJ");
    const auto next = counted(point2, 3, "PNTPRJ");
    std::fill(nearest.begin(), nearest.end(), 0.0F);
    std::fill(next.begin(), next.end(), 0.0F);

    const float l1 = length(Point{first[0], first[1], first[2]});
    const float l2 = length(Point{second[0], second[1], second[2]});
    // With a unit normal the constant is the plane's distance from the origin.
    const auto with_unit_normal = [](std::span<const float> plane, float l) {
        // A zero normal stays zero instead of becoming NaN, so the sine is 0 and the status can
        // become -1 below.
        const float divisor = l > 0 ? l : 1;
        return std::array{plane[0] / divisor, plane[1] / divisor, plane[2] / divisor, plane[3] / divisor};
    };
    const auto unit1 = with_unit_normal(first, l1);
    const auto unit2 = with_unit_normal(second, l2);
    const Point e1 = {unit1[0], unit1[1], unit1[2]};
    const Point e2 = {unit2[0], unit2[1], unit2[2]};
    const Point both = cross(e1, e2);
    const float sine = length(both);
    if (sine <= sine_tolerance) {
        status = std::abs(unit1[3] - unit2[3]) <= distance_tolerance ? -2 : -3;
        // Comes last, since a normal without length makes the comparison of the constants
        // meaningless.
        if (l1 <= distance_tolerance || l2 <= distance_tolerance) status = -1;
        return;
    }
    status = 0;
    const Point direction = scaled(both, sine);
    // Lies in the first plane, square to the common line, so walking along it from the origin's
    // foot reaches the second plane. For the planes 1, 0, 0, 2 and 0, 1, 0, 3 the foot is (2,0,0),
    // the crossing (2,3,0), and the results are (2,3,0) and (2,3,1).
    const Point across = cross(direction, e1);
    const Point origin = {};
    Point foot;
    Point crossing;
    float distance = 0;
    float value = 0;
    int code = 0;
    const auto sum = [](const Point& a, const Point& b) { return Point{a[0] + b[0], a[1] + b[1], a[2] + b[2]}; };
    PNTPLN(origin, unit1, 3, foot, distance, value);
    LINPLN(unit2, foot, sum(foot, across), distance_tolerance, sine_tolerance, code, crossing, value);
    PNTLIN(origin, crossing, sum(crossing, direction), 3, nearest, distance, value);
    const Point end = sum({nearest[0], nearest[1], nearest[2]}, direction);
    std::copy(end.begin(), end.end(), next.begin());
}

// Moves the points towards their mean, one axis at a time; coordinates are stored as x, y, z in
// turn. Factor 1 keeps them and 0 puts them all on the mean: x values 0 and 4 with factor 0.5 have
// the centre 2 and become 1 and 3.
void PLYSHR(std::span<float> points, int n, float factor) {
    const auto values = counted(points, 3 * static_cast<std::ptrdiff_t>(n), "PLYSHR");
    for (std::size_t axis = 0; axis < 3; ++axis) {
        float centre = 0;
        // The mean must be complete before the next loop overwrites the values it comes from.
        for (std::size_t i = axis; i < values.size(); i += 3) centre += values[i];
        centre /= static_cast<float>(n);
        for (std::size_t i = axis; i < values.size(); i += 3) values[i] = factor * values[i] + (1 - factor) * centre;
    }
}

} // namespace quav
