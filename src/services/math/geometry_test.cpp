/*
 * Runs the plane, line and polygon routines on small cases whose results can be worked by hand.
 * Several tests walk a table with one row per outcome, including rows where no plane, crossing or
 * closest point exists. Outputs are often preset to 9 or to the opposite of the expected value, so
 * a routine that fails to write them, or writes them when it should not, is noticed. The tests
 * share no state with one another, but within a test a variable may carry over from one call to
 * the next.
 */
#include "services/math/geometry.h"

#include <array>
#include <cmath>
#include <gtest/gtest.h>

using namespace quav;

namespace {

using Point = std::array<float, 3>;
using Plane = std::array<float, 4>;

} // namespace

TEST(Planes, ThroughThreePoints) {
    // Row order of the points fixes the sign of the normal: the first row gives (0,1,0) x (1,0,0)
    // = (0,0,-1), and the second, with the roles swapped, (0,0,1). In the last row the sine at p3
    // is only about 0.5 / 100 = 0.005, below the tolerance of 0.01, while the sine at p1 is 1.
    const struct {
        Point p1, p2, p3;
        bool found;
        Plane plane;
    } cases[] = {
        {{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, true, {0, 0, -1, 0}},
        {{0, 0, 2}, {0, 1, 2}, {1, 0, 2}, true, {0, 0, 1, 2}},
        {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, false, {}},
        {{1, 1, 1}, {1, 1, 1}, {0, 1, 0}, false, {}},
        // p3 lies nearly on the edges to p1 and p2, yet the triangle has a corner at p1
        {{0, 0, 0}, {0, 0.5F, 0}, {100, 0, 0}, true, {0, 0, 1, 0}},
    };
    for (const auto& c : cases) {
        bool found = !c.found;
        Plane plane;
        plane.fill(9);
        PLN3PT(c.p1, c.p2, c.p3, 0.01F, 0.01F, found, plane);
        EXPECT_EQ(found, c.found);
        for (std::size_t i = 0; i < 4; ++i) EXPECT_FLOAT_EQ(plane[i], c.plane[i]) << i;
    }
    bool found = false;
    std::array<double, 4> plane{};
    // Here (-1,0,1) x (-1,1,0) = (-1,-1,-1), which is divided by the square root of 3; D is that
    // normal times p1.
    DPLN3P(std::array<double, 3>{1, 0, 0}, std::array<double, 3>{0, 1, 0}, std::array<double, 3>{0, 0, 1}, 0.0, 0.0,
           found, plane);
    EXPECT_TRUE(found);
    EXPECT_DOUBLE_EQ(plane[0], -1 / std::sqrt(3.0));
    EXPECT_DOUBLE_EQ(plane[3], -1 / std::sqrt(3.0));

    Plane normal;
    PLNNRM(Point{1, 2, 3}, Point{1, 2, 5}, 0.1F, found, normal);
    EXPECT_TRUE(found);
    EXPECT_EQ(normal, (Plane{0, 0, 1, 3}));
    PLNNRM(Point{1, 2, 3}, Point{1, 2, 3}, 0.1F, found, normal);
    EXPECT_FALSE(found);
    EXPECT_EQ(normal, Plane{});
}

TEST(Planes, PointsAndLines) {
    Point foot;
    float distance = 0;
    float side = 0;
    // The normal has length 2, so 2z = 4 means z = 2 and the distance is (2 * 5 - 4) / 2 = 3.
    PNTPLN(Point{0, 0, 5}, Plane{0, 0, 2, 4}, 3, foot, distance, side);
    EXPECT_EQ(foot, (Point{0, 0, 2}));
    EXPECT_EQ(distance, 3);
    EXPECT_EQ(side, 1);
    PNTPLN(Point{0, 0, 1}, Plane{0, 0, 2, 4}, 3, foot, distance, side);
    EXPECT_EQ(distance, 1);
    EXPECT_EQ(side, -1);

    // The lines start at the origin and run through b. In the last row z = 1 is reached halfway to
    // z = 2, hence t = 0.5.
    const struct {
        Plane plane;
        Point b;
        int code;
        float t;
        Point x;
    } cases[] = {
        {{0, 0, 1, 0}, {1, 0, 0}, line_in_plane, 0, {}},
        {{0, 0, 1, 1}, {1, 0, 0}, line_apart, 0, {}},
        {{0, 0, 1, 1}, {0, 0, 2}, line_crosses, 0.5F, {0, 0, 1}},
    };
    for (const auto& c : cases) {
        int code = 9;
        float t = 9;
        // Before the first row foot still holds (0,0,2) from the projection above, so the zeros
        // expected there must really be written.
        LINPLN(c.plane, Point{}, c.b, 0.01F, 0.01F, code, foot, t);
        EXPECT_EQ(code, c.code);
        EXPECT_EQ(t, c.t);
        EXPECT_EQ(foot, c.x);
    }
}

TEST(Planes, MeetInALine) {
    // Planes z = 1 and x = 2 meet along (0,0,1) x (1,0,0) = (0,1,0), so point2 lies one unit in y
    // from point.
    const struct {
        Plane plane1, plane2;
        int status;
        Point point, point2;
    } cases[] = {
        {{0, 0, 1, 1}, {1, 0, 0, 2}, 0, {2, 0, 1}, {2, 1, 1}},
        {{0, 0, 4, 4}, {2, 0, 0, 4}, 0, {2, 0, 1}, {2, 1, 1}}, // the same planes
        {{0, 0, 0, 1}, {1, 0, 0, 2}, -1, {}, {}},
        {{0, 0, 1, 1}, {0, 0, 2, 2}, -2, {}, {}},
        {{0, 0, 1, 1}, {0, 0, 1, 2}, -3, {}, {}},
    };
    for (const auto& c : cases) {
        Point point;
        Point point2;
        int status = 9;
        PNTPRJ(c.plane1, c.plane2, 0.01F, 0.01F, point, point2, status);
        EXPECT_EQ(status, c.status);
        EXPECT_EQ(point, c.point);
        EXPECT_EQ(point2, c.point2);
    }
}

TEST(Lines, NearestPointsAndParallels) {
    Point foot;
    float distance = 0;
    float t = 9;
    // The parameter is (3 * 2) / (2 * 2) = 1.5, beyond b.
    PNTLIN(Point{3, 4, 0}, Point{0, 0, 0}, Point{2, 0, 0}, 3, foot, distance, t);
    EXPECT_EQ(t, 1.5F);
    EXPECT_EQ(foot, (Point{3, 0, 0}));
    EXPECT_EQ(distance, 4);
    // When a and b coincide there is no direction; a itself is the foot.
    PNTLIN(Point{3, 4, 0}, Point{3, 0, 0}, Point{3, 0, 0}, 3, foot, distance, t);
    EXPECT_EQ(t, 0);
    EXPECT_EQ(foot, (Point{3, 0, 0}));

    const Point o = {0, 0, 0};
    const Point x = {1, 0, 0};
    int status = 9;
    EXPECT_TRUE(LINPAR(o, x, o, Point{-3, 0, 0}, 3, 0, 0, status));
    EXPECT_FALSE(LINPAR(o, o, x, x, 3, 0.001F, 0, status));
    EXPECT_EQ(status, -3);

    // The first line is the x axis. Row one passes it at a distance of 1, nearest at (0,0,1),
    // which is t2 = -1; row two cuts it at x = 5.
    const struct {
        Point a2, b2;
        int status;
        float t1, t2;
    } cases[] = {
        {{0, 1, 1}, {0, 2, 1}, 0, 0, -1},
        {{5, -1, 0}, {5, 1, 0}, 0, 5, 0.5F},
        {{0, 1, 0}, {5, 1, 0}, -1, 9, 9},
        {{0, 1, 0}, {0, 1, 0}, -3, 9, 9},
    };
    for (const auto& c : cases) {
        // The failing rows expect this 9 back, which proves that the parameters stay unset.
        float t1 = 9;
        float t2 = 9;
        LINLIN(o, x, c.a2, c.b2, 3, 0.001F, 0.001F, t1, t2, status);
        EXPECT_EQ(status, c.status);
        EXPECT_EQ(t1, c.t1);
        EXPECT_EQ(t2, c.t2);
    }
    float t1 = 9;
    float t2 = 9;
    // A line of length 1e-6 still counts with tolerance 0, and x = 1 lies 1e6 such lengths away.
    LINLN0(std::array<float, 2>{0, 0}, std::array<float, 2>{1e-6F, 0}, std::array<float, 2>{1, 1},
           std::array<float, 2>{1, 2}, 2, 0, t1, t2, status);
    EXPECT_EQ(status, 0);
    EXPECT_FLOAT_EQ(t1, 1e6F);
}

TEST(Polygons, ShrinkTowardsTheirCentre) {
    // The centroid is (0.5, 0.5, 2), so a coordinate 0 moves to 0.5 - 0.9 * 0.5 = 0.05.
    std::array<float, 12> square = {0, 0, 2, 1, 0, 2, 1, 1, 2, 0, 1, 2};
    PLYSHR(square, 4, 0.9F);
    const std::array<float, 12> expected = {0.05F, 0.05F, 2, 0.95F, 0.05F, 2, 0.95F, 0.95F, 2, 0.05F, 0.95F, 2};
    for (std::size_t i = 0; i < 12; ++i) EXPECT_NEAR(square[i], expected[i], 1e-6) << i;
    PLYSHR(square, 0, 0.5F);
}
