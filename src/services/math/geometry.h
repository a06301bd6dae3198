#pragma once
#include <span>

// Points, lines and planes. A line is given by two points A and B, a point on it by t in A + t (B - A). A plane is its
// normal followed by the constant D: normal . X = D. All tolerances come from the caller.

namespace quav {

/// The plane through three points, with a unit normal along (p3 - p1) x (p2 - p1); all zeros when there is none.
/// @param length_tolerance  shortest edge that counts
/// @param sine_tolerance    smallest sine between two edges
void PLN3PT(std::span<const float> p1, std::span<const float> p2, std::span<const float> p3, float length_tolerance,
            float sine_tolerance, bool& found, std::span<float> plane);
void DPLN3P(std::span<const double> p1, std::span<const double> p2, std::span<const double> p3, double length_tolerance,
            double sine_tolerance, bool& found, std::span<double> plane);
/// The plane through p1 with its normal along p2 - p1.
void PLNNRM(std::span<const float> p1, std::span<const float> p2, float length_tolerance, bool& found,
            std::span<float> plane);
/// Projects a point of n coordinates onto a plane; side is -1.0 where normal . p < D, else 1.0.
void PNTPLN(std::span<const float> p, std::span<const float> plane, int n, std::span<float> foot, float& distance,
            float& side);

enum LinePlane { line_apart = 0, line_crosses = 1, line_in_plane = 2 };
/// Where the line through a and b crosses the plane: point x, parameter t; both 0 unless the code is `line_crosses`.
void LINPLN(std::span<const float> plane, std::span<const float> a, std::span<const float> b, float distance_tolerance,
            float cosine_tolerance, int& code, std::span<float> x, float& t);
/// The point of the line through a and b that is nearest to p; t may lie outside 0 to 1.
void PNTLIN(std::span<const float> p, std::span<const float> a, std::span<const float> b, int n, std::span<float> foot,
            float& distance, float& t);

/// True when two lines are parallel, also in opposite directions. Status 0, or -1, -2, -3 when the first, the second or
/// both lines are no longer than the length tolerance.
/// @param angle_tolerance  in radians
bool LINPAR(std::span<const float> a1, std::span<const float> b1, std::span<const float> a2, std::span<const float> b2,
            int n, float length_tolerance, float angle_tolerance, int& status);
/// Parameters of the closest points of two lines. Status 0; -1 parallel; -2, -3, -4 as -1, -2, -3 of `LINPAR`. The
/// parameters are set with status 0 only.
void LINLIN(std::span<const float> a1, std::span<const float> b1, std::span<const float> a2, std::span<const float> b2,
            int n, float length_tolerance, float angle_tolerance, float& t1, float& t2, int& status);
/// `LINLIN` with a length tolerance of 0.
void LINLN0(std::span<const float> a1, std::span<const float> b1, std::span<const float> a2, std::span<const float> b2,
            int n, float angle_tolerance, float& t1, float& t2, int& status);

/// The line in which two planes meet: its point nearest to the origin, and that point plus the unit direction. Status
/// 0; parallel planes: -1 a normal is too short, -2 the planes coincide, -3 they are apart; the points are then 0.
void PNTPRJ(std::span<const float> plane1, std::span<const float> plane2, float distance_tolerance,
            float sine_tolerance, std::span<float> point, std::span<float> point2, int& status);
/// Moves n points of three coordinates towards their centroid; factor 1 leaves them, 0 puts them all there.
void PLYSHR(std::span<float> points, int n, float factor);

} // namespace quav
