/*
 * Checks the reading of result points on a small results file written here, and the EXTRP
 * functions on a linear field. The file has a two-layer grid with four corners, a triangle's grid
 * with empty places and a single line of points. The axes of each point are turned by an angle
 * that tells its number, so the test can see from the axes in the grid which points they were
 * taken from.
 */
#include "femodel/resultpoints.h"

#include "femodel/testing.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::ResultsFileWriter;

/// Result points numbered layer by layer and row by row, each with axes that are turned by a tenth of its number.
std::vector<double> points_record(int element, int type, int coordinates, int grid, int count, bool triangle) {
    // The count stands twice, for the points and for the matrices, so that each point has axes of
    // its own.
    std::vector<double> record = {1,           1.0 * element, 1.0 * coordinates, 1.0 * type,
                                  1.0 * count, 1.0 * grid,    1.0 * count,       0};
    for (int point = 1; point <= count; ++point) {
        if (triangle && point % 3 != 1) record.push_back(0); // no point: 1 - 2 and, below, - 3 -
        // The three zeros are the values behind a number, which the reader passes over.
        record.insert(record.end(), {1.0 * point, 0, 0, 0});
        if (triangle && point % 3 == 0) record.push_back(0);
    }
    for (int point = 1; point <= count; ++point) {
        const double c = std::cos(0.1 * point);
        const double s = std::sin(0.1 * point);
        // Column by column: the first axis is (c, s, 0), from which the test gets the angle back.
        record.insert(record.end(), {c, s, 0, -s, c, 0, 0, 0, 1});
    }
    return record;
}

TEST(ResultPoints, AreTakenFromTheCornersOfTheGrid) {
    ResultsFileWriter file;
    file.result_set(1);
    file.group("RDPOINTS", 22);
    file.record(points_record(1, 28, 1, 20303, 18, false)); // two layers of 3 by 3
    file.record(points_record(2, 25, 2, 20203, 6, true));
    file.record(points_record(3, 15, 3, 10103, 3, false)); // along a beam
    file.group("RDIELCOR", 21);
    // Behind the first two values stand the coordinates of 2 layers, 3 rows and 3 columns.
    file.record({1, 0, -1, 1, -0.7, 0, 0.8, -0.5, 0.1, 0.6});
    file.record({2, 0, -1, 1, -0.6, 0.3, -0.5, 0.1, 0.4});
    file.record({3, 0, 0, 0, -0.9, 0, 0.7});
    testing::ReadModel database;
    file.save("POINTS.VQN");
    database.read("POINTS");

    struct Case {
        int element;
        std::vector<int> corners;
        std::vector<int> points; // whose axes count
        std::array<float, 2> zeta, eta;
        std::array<float, 3> xi;
    };
    // The middle xi is expected only for the triangle: the record of element 1 has 0.1 there, but
    // the grid keeps 0 for four corners.
    for (const Case& c : {Case{1, {1, 3, 7, 9}, {1, 3, 7, 9, 10, 12, 16, 18}, {-1, 1}, {-0.7F, 0.8F}, {-0.5F, 0, 0.6F}},
                          {2, {1, 2, 3}, {1, 2, 3, 4, 5, 6}, {-1, 1}, {-0.6F, 0.3F}, {-0.5F, 0.1F, 0.4F}},
                          {3, {1, 3}, {1, 3}, {0, 0}, {0, 0}, {-0.9F, 0, 0.7F}}}) {
        SCOPED_TRACE(c.element);
        ResultGrid grid;
        // Starts as a failure, so that a call that sets no status does not pass.
        int status = -1;
        ELERPT(c.element, 1, grid, status);
        ASSERT_EQ(status, grid_read);
        EXPECT_EQ(std::vector(grid.corners.begin(), grid.corners.begin() + grid.count), c.corners);
        std::vector<int> points;
        // Point 18 is turned by 1.8, still less than pi, so atan2 gives each number back without
        // ambiguity.
        for (const Matrix3& axes : std::span(grid.axes).first(grid.axes_count()))
            points.push_back(static_cast<int>(std::lround(10 * std::atan2(axes[1], axes[0]))));
        EXPECT_EQ(points, c.points);
        EXPECT_EQ(grid.zeta, c.zeta);
        EXPECT_EQ(grid.eta, c.eta);
        EXPECT_EQ(grid.xi, c.xi);
        // The file holds one set for each element, so the second one must end the count.
        ELERPT(c.element, 2, grid, status);
        EXPECT_EQ(status, grid_no_further_set);
    }
}

// Linear coefficients must reproduce a linear field exactly but for rounding. The places -1 and 1
// lie outside the points, so values beyond the grid are tested as well as those within.
TEST(ResultPoints, GiveALinearFieldEverywhere) {
    const auto field = [](float xi, float eta) { return 3 + 2 * xi - 5 * eta; };
    constexpr std::array<float, 2> xi2 = {-0.5F, 0.7F}, eta = {-0.6F, 0.4F};
    constexpr std::array<float, 3> xi3 = {-0.5F, 0, 0.6F};
    for (const float x : {-1.0F, 0.2F, 1.0F})
        for (const float y : {-1.0F, 0.3F, 1.0F}) {
            const auto along = *EXTRP2(xi2, x);
            EXPECT_NEAR(along[0] * field(xi2[0], 0) + along[1] * field(xi2[1], 0), field(x, 0), 1e-5);
            const auto four = *EXTRP4(xi2, eta, x, y);
            EXPECT_NEAR(four[0] * field(xi2[0], eta[0]) + four[1] * field(xi2[1], eta[0]) +
                            four[2] * field(xi2[0], eta[1]) + four[3] * field(xi2[1], eta[1]),
                        field(x, y), 1e-5);
            // The coefficients belong to the first and last column of the first row, then to the
            // middle column of the last row; xi3 is therefore used in the order 0, 2, 1.
            const auto three = *EXTRP3(xi3, eta, x, y);
            EXPECT_NEAR(three[0] * field(xi3[0], eta[0]) + three[1] * field(xi3[2], eta[0]) +
                            three[2] * field(xi3[1], eta[1]),
                        field(x, y), 1e-5);
        }
    EXPECT_FALSE(EXTRP2({0.5F, 0.5F}, 0)); // points that coincide
}

} // namespace
} // namespace quav
