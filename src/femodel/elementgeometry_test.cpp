/*
 * Checks the places, corners, normals and edge crossings of single elements against values known
 * beforehand. For the places, the tests build points from chosen local coordinates and expect the
 * same coordinates back. For the edges, meet() runs EDGISC over all elements of a sample panel and
 * gathers the pieces, which together must cover the edge once. Sloping and distant placements
 * repeat some checks where rounding weighs more.
 */
#include "femodel/elementgeometry.h"

#include "femodel/testing.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::Placement;
using testing::SampleModel;
using testing::SamplePanel;
using testing::Vector;
using testing::operator+;
using testing::operator*;

MeshPoint point(const Vector& v) {
    // Narrowing to float brings in the rounding of real mesh coordinates, which the tolerances of
    // the tests have to allow for.
    return {static_cast<float>(v[0]), static_cast<float>(v[1]), static_cast<float>(v[2])};
}

TEST(ElementGeometry, FindsPlacesInAQuadrilateral) {
    // Shape, size and place: a square, a trapezium, a general shape; small and large; sloping and far away.
    const std::array<Vector, 4> shapes[] = {
        {{{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}}},
        {{{0, 0, 0}, {3, 0, 0}, {2, 1, 0}, {1, 1, 0}}},
        {{{0, 0, 0}, {2, 0.5, 0}, {2.5, 2, 0}, {-0.5, 1, 0}}},
    };
    const Placement places[] = {{}, Placement::along({100, -40, 20}, {1, 2, 3}, {-3, 1, 0})};
    for (const auto& shape : shapes)
        for (const double size : {0.05, 1.0, 20.0})
            for (const Placement& place : places) {
                // Weighs the four corners by the bilinear shape functions, the inverse of what
                // ICO4ND computes. At (1, -1) the second corner has weight 2 * 2 / 4 = 1 and the
                // others 0.
                const auto at = [&](double xi, double eta) {
                    Vector v{};
                    for (std::size_t i = 0; i < 4; ++i) {
                        const double sx = i == 1 || i == 2 ? 1 : -1;
                        const double sy = i >= 2 ? 1 : -1;
                        v = v + (1 + sx * xi) * (1 + sy * eta) / 4 * shape[i];
                    }
                    return point(place.point(size * v));
                };
                const std::array corners = {at(-1, -1), at(1, -1), at(1, 1), at(-1, 1)};
                // Two corners and two inner points come first, then two points 0.05 and 0.1 beyond
                // a side, well over the tolerance of 0.001. The check of inside relies on this
                // order.
                const std::array points = {at(-1, -1),    at(1, 1),    at(0.3, -0.6),
                                           at(-0.9, 0.8), at(1.05, 0), at(0, -1.1)};
                std::array<LocalPoint, 6> found;
                int status = 1;
                ICO4ND(corners, points, 0.001F, 0.00392F, 0.001F, found, status);
                ASSERT_EQ(status, 0);
                const std::array<std::array<float, 2>, 6> expected = {
                    {{-1, -1}, {1, 1}, {0.3F, -0.6F}, {-0.9F, 0.8F}, {1.05F, 0}, {0, -1.1F}}};
                for (std::size_t i = 0; i < 6; ++i) {
                    // Near 100, floats are about 8e-6 apart. In an element of 0.05, whose half
                    // side is 0.025, that is already 3e-4 in xi.
                    const float rounding = size < 1 ? 2e-3F : 1e-4F; // of coordinates far from the origin
                    EXPECT_NEAR(found[i].xi, expected[i][0], rounding);
                    EXPECT_NEAR(found[i].eta, expected[i][1], rounding);
                    EXPECT_EQ(found[i].inside, i < 4);
                }
            }
    // corners in one line
    std::array<LocalPoint, 1> none;
    // Starts at 0, so that the -1 has to come from the call.
    int status = 0;
    ICO4ND(std::array<MeshPoint, 4>{{{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}}}, std::array<MeshPoint, 1>{}, 0.001F,
           0.00392F, 0.001F, none, status);
    EXPECT_EQ(status, -1);
}

TEST(ElementGeometry, FindsPlacesInATriangle) {
    const Placement place = Placement::along({10, -4, 2}, {1, 2, 3}, {-3, 1, 0});
    const std::array<Vector, 3> shape = {{{0, 0, 0}, {2, 0.5, 0}, {0.5, 1.5, 0}}};
    // The arguments are the weights of the three corners. They correspond to xi = b - a and eta =
    // c - a - b, so (-0.1, 0.6, 0.5) is the place (0.7, 0).
    const auto at = [&](double a, double b, double c) {
        return point(place.point(a * shape[0] + b * shape[1] + c * shape[2]));
    };
    const std::array corners = {at(1, 0, 0), at(0, 1, 0), at(0, 0, 1)};
    // The first five have no negative weight and count as inside, corners and the middle of a side
    // included. The last two have a weight of -0.1 and lie outside.
    const std::array points = {corners[0],      corners[1],         corners[2],        at(1.0 / 3, 1.0 / 3, 1.0 / 3),
                               at(0, 0.5, 0.5), at(-0.1, 0.6, 0.5), at(0.6, 0.5, -0.1)};
    std::array<LocalPoint, 7> found;
    int status = 1;
    TRILOC(corners, points, 0.00392F, 0.001F, found, status);
    ASSERT_EQ(status, 0);
    const std::array<std::array<float, 2>, 7> expected = {
        {{-1, -1}, {1, -1}, {0, 1}, {0, -1.0F / 3}, {0.5F, 0}, {0.7F, 0}, {-0.1F, -1.2F}}};
    for (std::size_t i = 0; i < found.size(); ++i) {
        EXPECT_NEAR(found[i].xi, expected[i][0], 1e-5F);
        EXPECT_NEAR(found[i].eta, expected[i][1], 1e-5F);
        EXPECT_EQ(found[i].inside, i < 5) << i;
    }
}

TEST(ElementGeometry, KnowsCornersAndNormalOfASurface) {
    const std::vector<MeshPoint> eight = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {2, 1, 0},
                                          {2, 2, 0}, {1, 2, 0}, {0, 2, 0}, {0, 1, 0}}; // round the side
    // Here the nodes within the sides follow after the corners, so the corners are the first three
    // nodes and not every second one.
    const std::vector<MeshPoint> corners_first = {{0, 0, 0}, {2, 0, 0}, {0, 2, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}};
    EXPECT_EQ(ELECRN(28, eight), (std::vector<MeshPoint>{{0, 0, 0}, {2, 0, 0}, {2, 2, 0}, {0, 2, 0}}));
    EXPECT_EQ(ELECRN(26, corners_first), (std::vector<MeshPoint>{{0, 0, 0}, {2, 0, 0}, {0, 2, 0}}));
    EXPECT_TRUE(ELECRN(15, eight).empty());
    for (const int type : {28, 26, 15}) {
        // Starts at zero to show that a type without a surface leaves the normal alone.
        MeshPoint normal{};
        int status = 0;
        ELENRM(type, type == 26 ? corners_first : eight, normal, status);
        EXPECT_EQ(status, type == 15 ? -1 : 0);
        EXPECT_EQ(normal, (type == 15 ? MeshPoint{} : MeshPoint{0, 0, 1}));
    }
}

/// How the elements of a panel meet one of its edges.
struct Meeting {
    // Start and end as parts of the edge, smaller one first, in rising order of the start.
    std::vector<std::array<float, 2>> shells;
    // The middle of the window that EDGISC returns, which is the crossing itself.
    std::vector<float> beams;
};
/// @param shift  moves the edge across itself
Meeting meet(const SampleModel& model, int edge, double shift = 0, float tolerance = 0.00736F) {
    // Edge k runs from corner k to the next one, counterclockwise: 0 and 2 along x with a length
    // of 3.2, 1 and 3 along y with 2.8.
    std::array<Vector, 4> corners = {{{0, 0, 0}, {3.2, 0, 0}, {3.2, 2.8, 0}, {0, 2.8, 0}}};
    // All four corners move alike, so the edge keeps its length. A positive shift takes edges 0
    // and 3 into the panel, and edges 1 and 2 out of it.
    for (Vector& corner : corners) corner[edge % 2 == 0 ? 1 : 0] += shift;
    const std::array<Vector, 4> inward = {{{0, 1, 0}, {-1, 0, 0}, {0, -1, 0}, {1, 0, 0}}};
    const auto k = static_cast<std::size_t>(edge);
    Meeting meeting;
    for (const SampleModel::Element& e : model.elements) {
        std::vector<MeshPoint> nodes;
        for (const int n : e.nodes)
            nodes.push_back(point(model.within.point(model.nodes[static_cast<std::size_t>(n)])));
        const std::vector<float> met =
            EDGISC(point(model.within.point(corners[k])), point(model.within.point(corners[(k + 1) % 4])),
                   point(model.within.direction(inward[k])), e.type, nodes, tolerance, 0.001F);
        // Elements that do not meet the edge give an empty result.
        if (met.size() < 2) continue;
        if (e.type == 15) {
            meeting.beams.push_back((met[0] + met[1]) / 2);
        } else {
            meeting.shells.push_back({std::min(met[0], met[1]), std::max(met[0], met[1])});
        }
    }
    // Elements come in the order of the model; the tests walk along the edge and need them in
    // order of position.
    std::sort(meeting.shells.begin(), meeting.shells.end());
    std::sort(meeting.beams.begin(), meeting.beams.end());
    return meeting;
}

TEST(ElementGeometry, CoversAnEdgeWithoutGapAndMeetsEachBeamOnce) {
    const Placement slope = Placement::along({12.3, -7.1, 5.7}, {3, 1, 2}, {-1, 2, 0.5});
    for (const int shell : {24, 25, 28})
        for (const int columns : {8, 64})
            for (const int beyond : {0, 2})
                for (const bool slopes : {false, true}) {
                    SampleModel model =
                        testing::sample_panel({.columns = columns, .rows = 8, .shell = shell, .beyond = beyond});
                    if (slopes) model.within = slope;
                    for (int edge = 0; edge < 4; ++edge) {
                        SCOPED_TRACE(::testing::Message()
                                     << shell << ' ' << columns << ' ' << beyond << ' ' << slopes << ' ' << edge);
                        const Meeting met = meet(model, edge);
                        // Shells that share the edge from its outer side must not count, or there
                        // would be more pieces than columns or rows.
                        ASSERT_EQ(met.shells.size(), edge % 2 == 0 ? static_cast<std::size_t>(columns) : 8U);
                        float covered = 0;
                        for (const auto& [first, last] : met.shells) {
                            // Each piece has to begin where the one before ended, so a gap fails
                            // as well as an overlap.
                            EXPECT_NEAR(first, covered, 1e-5F);
                            covered = last;
                        }
                        EXPECT_NEAR(covered, 1, 1e-5F);
                        if (edge % 2 == 0) {
                            EXPECT_TRUE(met.beams.empty());
                            continue;
                        }
                        // The beams cross edges 1 and 3 at a quarter, half and three quarters. If
                        // the beams on both sides of a shared node counted, there would be more
                        // than three.
                        ASSERT_EQ(met.beams.size(), 3U);
                        for (std::size_t i = 0; i < 3; ++i)
                            EXPECT_NEAR(met.beams[i], 0.25F * static_cast<float>(i + 1), 1e-5F);
                    }
                }
}

TEST(ElementGeometry, CoversAnEdgeThatPassesCloseToNodes) {
    // The small shifts are close to the 0.004 by which nodes are moved below; the large ones take
    // the edge through the elements. At a tolerance of 0.2, nodes 0.15 away would be drawn onto
    // the edge if from_edge did not cap the distance at a tenth of the element.
    for (const int shell : {24, 25, 28})
        for (const double shift : {0.0005, 0.002, 0.003, 0.005, 0.15, 0.2, 0.3, 0.398})
            for (const float tolerance : {0.001F, 0.2F}) // the latter in a ship of 200 m: half a shell and more
                for (int edge = 0; edge < 4; ++edge) {
                    SCOPED_TRACE(::testing::Message() << shell << ' ' << shift << ' ' << tolerance << ' ' << edge);
                    SampleModel model = testing::sample_panel({.shell = shell, .beyond = 2});
                    // Moving every third node puts neighbouring nodes on different sides of an
                    // edge shifted by less than 0.004.
                    for (std::size_t n = 0; n < model.nodes.size(); n += 3) // a mesh that is not quite regular
                        model.nodes[n] = model.nodes[n] + Vector{0.004, 0.004, 0};
                    const Meeting met = meet(model, edge, shift, tolerance);
                    // Adds up the lengths instead of comparing neighbours, and leaves 0.0025 of
                    // the edge to spare.
                    float covered = 0;
                    for (const auto& [first, last] : met.shells) covered += last - first;
                    EXPECT_NEAR(covered, 1, 0.0025F);
                    EXPECT_EQ(met.beams.size(), edge % 2 == 0 ? 0U : 3U);
                }
}

TEST(ElementGeometry, MeetsAnEdgeThatCutsThroughElements) {
    const std::vector<MeshPoint> square = {{0, 0, 0}, {1, 0, 0}, {1, 1, 0}, {0, 1, 0}};
    const auto met = [&](MeshPoint start, MeshPoint end) {
        // EDGISC takes out the part of the direction along the line, so the same slanting
        // direction serves the level lines and the diagonal.
        std::vector<float> t = EDGISC(start, end, {-1, 1, 0}, 24, square, 0.001F, 0.001F);
        std::sort(t.begin(), t.end());
        return t;
    };
    // The line is 4 long and starts at x = -1, so the sides at x = 0 and x = 1 are met at 1/4 and
    // 2/4.
    EXPECT_EQ(met({-1, 0.5F, 0}, {3, 0.5F, 0}), (std::vector<float>{0.25F, 0.5F}));
    // The entry would be at -0.25 and is cut to 0; the exit is 0.5 along a length of 2.
    EXPECT_EQ(met({0.5F, 0.5F, 0}, {2.5F, 0.5F, 0}), (std::vector<float>{0, 0.25F})); // begins inside
    // The crossings at -0.5 and 1.5 are both cut to the ends of the line.
    EXPECT_EQ(met({0.25F, 0.5F, 0}, {0.75F, 0.5F, 0}), (std::vector<float>{0, 1}));   // lies inside
    // The two corners on the line count as outside, so they are met just by the sides that lead to
    // (0, 1).
    EXPECT_EQ(met({-1, -1, 0}, {3, 3, 0}), (std::vector<float>{0.25F, 0.5F}));        // through two corners
    EXPECT_LT(met({0, 2, 0}, {2, 0, 0}).size(), 2U);                                  // touches one
    EXPECT_TRUE(met({-1, 1.5F, 0}, {3, 1.5F, 0}).empty());
}

} // namespace
} // namespace quav
