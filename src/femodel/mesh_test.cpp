/*
 * Checks the mesh and the questions asked of its elements on small plates whose numbers can be
 * worked out by hand. add_plate lays shells in the superelement begun last, and stood_up turns a
 * plate upright and moves it, so that two superelements with equal numbers lie apart. Tests that
 * change the shared model tolerances put the defaults back at their end, because later tests in
 * the same run would see them.
 */
#include "femodel/mesh.h"

#include "femodel/meshelements.h"
#include "femodel/tolerances.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using Positions = std::vector<int>;

constexpr int shell = 24;

/// Shells of 1 x 1 m in rows along x, with internal numbers from 1 in steps of `step`; external ones are 1000 above.
void add_plate(Mesh& mesh, int columns, int rows, int step = 1) {
    // With 3 columns and step 1, column 2 of row 1 is node 1 + (1 * 4 + 2) = 7; a row has one node
    // more than it has shells.
    const auto node = [&](int column, int row) { return 1 + step * (row * (columns + 1) + column); };
    for (int row = 0; row <= rows; ++row)
        for (int column = 0; column <= columns; ++column) {
            const int number = node(column, row);
            mesh.add_node(number, number + 1000, {static_cast<float>(column), static_cast<float>(row), 0});
        }
    for (int row = 0; row < rows; ++row)
        for (int column = 0; column < columns; ++column) {
            const int number = 1 + step * (row * columns + column);
            // Round the shell counter-clockwise, seen from positive z.
            const std::array corners = {node(column, row), node(column + 1, row), node(column + 1, row + 1),
                                        node(column, row + 1)};
            // The record counts on over all superelements, while the internal number starts again
            // at 1 in each.
            EXPECT_TRUE(
                mesh.add_element(static_cast<int>(mesh.elements().size()) + 1, number, number + 1000, shell, corners));
        }
}

Positions nodes_of(const Mesh& mesh, int element) {
    const std::span<const int> nodes = mesh.nodes_of(element);
    return {nodes.begin(), nodes.end()};
}

constexpr std::array<float, 16> stood_up = {1, 0, 0, 0, 0, 0, 1, 0, 0, -1, 0, 0, 10, 20, 30, 1}; // y to z, then moved

TEST(Mesh, KeepsSuperelementsWithTheSameNumbersApart) {
    Mesh mesh;
    mesh.add({.reference = 5, .type = 1, .index = 1});
    // Gives 12 nodes numbered 1, 4, ... 34 and 6 elements, so the second superelement starts at
    // node position 12 and element position 6.
    add_plate(mesh, 3, 2, 3);
    mesh.add({.reference = 9, .type = 1, .index = 2, .to_global = stood_up});
    add_plate(mesh, 3, 2);

    EXPECT_EQ(mesh.find_superelement(9), 1);
    EXPECT_EQ(mesh.find_superelement(1), -1);
    EXPECT_EQ(mesh.find_node(0, 4), 1); // with gaps
    // The guess for 5 is position 4, which holds 13; the search then stops at 7, so there is no
    // such node.
    EXPECT_EQ(mesh.find_node(0, 5), -1);
    // One above the last number, 34: the search runs to the end of the run and must not go on into
    // the next superelement.
    EXPECT_EQ(mesh.find_node(0, 35), -1);
    EXPECT_EQ(mesh.find_node(1, 12), 23);
    EXPECT_EQ(mesh.find_node(1, 13), -1);
    EXPECT_EQ(mesh.find_element(0, 16), 5);
    EXPECT_EQ(mesh.find_element(1, 6), 11);
    EXPECT_EQ(mesh.find_element(1, 0), -1);

    EXPECT_EQ(mesh.element(11).external, 1006);
    // Element 11 has number 6, in column 2 of row 1. Its first corner is node 7, at position 12 +
    // 6 = 18.
    EXPECT_EQ(nodes_of(mesh, 11), (Positions{18, 19, 23, 22}));
    // The first corner (2, 1, 0) is turned to (2, 0, 1) and moved by (10, 20, 30) to (12, 20, 31).
    EXPECT_EQ(points_of(mesh, 11), (std::vector<MeshPoint>{{12, 20, 31}, {13, 20, 31}, {13, 20, 32}, {12, 20, 32}}));
}

TEST(Mesh, TurnsADirectionWithItsSuperelement) {
    // A direction is turned but not moved, so 10, 20 and 30 do not appear.
    EXPECT_EQ(global_direction({.to_global = stood_up}, {1, 2, 3}), (MeshPoint{1, -3, 2}));
}

TEST(Mesh, LeavesOutAnElementWithoutItsNodes) {
    Mesh mesh;
    mesh.add({.reference = 1});
    for (int n = 1; n <= 4; ++n) mesh.add_node(n, n, {static_cast<float>(n), 0, 0});
    // Nodes 1 and 2 are found before 5 fails. The next element must not inherit them, which the
    // last check shows.
    EXPECT_FALSE(mesh.add_element(1, 1, 1, 15, std::array{1, 2, 5}));
    EXPECT_TRUE(mesh.add_element(2, 2, 2, 15, std::array{3, 4}));
    ASSERT_EQ(mesh.elements().size(), 1U);
    EXPECT_EQ(nodes_of(mesh, 0), (Positions{2, 3}));
}

TEST(Mesh, FindsTheElementsNearAPlaneALineOrABox) {
    Mesh mesh;
    EXPECT_EQ(mesh.elements_near_line({0, 0, 0}, {1, 0, 0}, 1), Positions{});
    mesh.add({.reference = 1});
    add_plate(mesh, 40, 30);
    mesh.add({.reference = 2, .to_global = stood_up}); // in y = 20, from x = 10 and z = 30
    add_plate(mesh, 40, 30);

    const MeshBox box = {{2.5F, 1.5F, 0}, {3.5F, 1.5F, 0}};
    // The flat box crosses columns 2 and 3 of row 1, and that row starts at position 40.
    EXPECT_EQ(mesh.elements_near_box(box, 0.1F), (Positions{42, 43}));
    // The distance counts along each axis: x from 1.9 to 4.1 and y from 0.9 to 2.1 meet 4 columns
    // in 3 rows.
    EXPECT_EQ(mesh.elements_near_box(box, 0.6F).size(), 12U);
    EXPECT_EQ(mesh.elements_near_line({0.5F, -1, 0}, {0.5F, 1.5F, 0}, 0.1F), (Positions{0, 40}));
    EXPECT_EQ(mesh.elements_near_line({5, 5, 1}, {9, 5, 1}, 0.1F), Positions{});
    // a sloping line meets the elements along it only
    EXPECT_EQ(mesh.elements_near_line({0.5F, 0.4F, 0}, {29.5F, 29.4F, 0}, 0.01F).size(), 59U);

    const Positions level = mesh.elements_near_plane(std::array{0.F, 0.F, 1.F, 0.F}, 0.1F);
    ASSERT_EQ(level.size(), 1200U);
    EXPECT_EQ(level.back(), 1199);
    // This is the plane y = 20: the whole upright plate, and the 40 shells of the flat one on
    // either side of that line.
    EXPECT_EQ(mesh.elements_near_plane(std::array{0.F, -1.F, 0.F, -20.F}, 0.1F).size(), 1200U + 80U);
    // Height 30.5 cuts only the lowest row of the upright plate, which begins at z = 30.
    EXPECT_EQ(mesh.elements_near_plane(std::array{0.F, 0.F, 1.F, 30.5F}, 0.1F).size(), 40U);
}

TEST(Mesh, TellsWhatLiesBehindAShell) {
    const struct {
        const char* what;
        std::vector<MeshPoint> nodes;
        // Height of the plane that is looked at; the plating of the plate lies at 0.
        float plane = 0;
        bool behind = true;
    } cases[] = {
        {"a second plating", {{0, 0, 0.2F}, {2, 0, 0.2F}, {2, 2, 0.2F}, {0, 2, 0.2F}}},
        {"one over two shells, and a plane between both", {{0, 0, 0.2F}, {2, 0, 0.2F}, {2, 1, 0.2F}}, 0.06F},
        {"one that comes nearer", {{0, 0, 0}, {1, 0, 0}, {1, 1, 0.2F}, {0, 1, 0.2F}}},
        {"one beside the first", {{4, 0, 0.2F}, {5, 0, 0.2F}, {5, 1, 0.2F}, {4, 1, 0.2F}}, 0, false},
        {"one hardly farther off", {{0, 0, 0.2F}, {1, 0, 0.2F}, {1, 1, 0.2F}, {0, 1, 0.2F}}, -0.24F},
        {"a flange beam", {{1, 0, -0.2F}, {1, 1, -0.2F}}},
        {"the same, the plane is a little above the plating", {{1, 0, -0.2F}, {1, 1, -0.2F}}, 0.05F},
        {"a web on the plating", {{1, 0, 0}, {1, 1, 0}, {1, 1, -0.2F}, {1, 0, -0.2F}}, 0.05F, false},
        {"a web on a flange", {{1, 0, -0.2F}, {1, 1, -0.2F}, {1, 1, -0.3F}, {1, 0, -0.3F}}},
        {"a flange beam of a low web, and a plane between both", {{1, 0, -0.1F}, {1, 1, -0.1F}}, -0.06F},
        {"a beam below the plating, with nodes of its own", {{2, 0, -0.1F}, {2, 1, -0.1F}}, 0, false},
        {"a slope that crosses the plane", {{1, 0, 0}, {2, 0, 0}, {2, 0.1F, 0.1F}, {1, 0.1F, 0.1F}}, 0.05F},
        {"behind a slope", {{6, 0, 0.22F}, {6.2F, 0, 0.22F}, {6.2F, 1, 0.22F}, {6, 1, 0.22F}}, 0, false},
    };
    model_tolerances().coordinate = 0.25F; // of a ship
    for (const auto& c : cases) {
        Mesh mesh;
        mesh.add({.reference = 1});
        add_plate(mesh, 4, 4);
        // Every element gets nodes of its own, even where they coincide with those of the plate,
        // so contact must be found by place and not by shared nodes.
        const auto add = [&](const std::vector<MeshPoint>& nodes) {
            std::vector<int> numbers;
            for (const MeshPoint& node : nodes) {
                numbers.push_back(mesh.nodes().back().internal + 1);
                mesh.add_node(numbers.back(), numbers.back(), node);
            }
            // The number of nodes picks the type: 2 a beam, 3 a triangle, 4 a quadrilateral.
            constexpr std::array types = {0, 0, 15, 25, shell};
            const int number = mesh.elements().back().internal + 1;
            EXPECT_TRUE(mesh.add_element(number, number, number, types[nodes.size()], numbers));
            // Numbers run from 1 without gaps here, so the position is one less.
            return number - 1;
        };
        // At 45 degrees this shell is leaning, not level, and so never counts as plating for what
        // is behind it.
        add({{6, 0, 0}, {7, 0, 1}, {7, 1, 1}, {6, 1, 0}}); // a slope
        // Its lower edge, at x = 1 and z = -0.2, carries the flange beams of several cases.
        const int web = add({{1, 0, 0}, {1, 1, 0}, {1, 1, -0.2F}, {1, 0, -0.2F}});
        const int element = add(c.nodes);
        EXPECT_EQ(lies_behind_shell(mesh, element, {{0, 0, 1}, {1, 1, c.plane}}), c.behind) << c.what;
        EXPECT_FALSE(lies_behind_shell(mesh, 0, {{0, 0, 1}, {1, 1, c.plane}})) << "the plating itself, " << c.what;
        // The web reaches 0.1 to both sides of this plane, but stands upright to it.
        EXPECT_FALSE(lies_in_plating(mesh, web, {{0, 0, 1}, {1, 1, -0.1F}}));
    }
    model_tolerances() = {};
}

TEST(Mesh, HasStressesInBeamsAndShellsAlone) {
    // 57 is a contact surface and 40 is neither beam nor shell, so both give 0.
    for (const auto& [type, dimension] : {std::pair(10, 1), {15, 1}, {23, 1}, {24, 2}, {28, 2}, {40, 0}, {57, 0}})
        EXPECT_EQ(stressed_dimension(type), dimension) << type;
}

TEST(Mesh, FindsThePlatingNextToAPlace) {
    Mesh mesh;
    mesh.add({.reference = 1});
    add_plate(mesh, 2, 2);
    const auto add = [&](float x, float z, float side) {
        const int first = mesh.nodes().back().internal + 1;
        for (const auto& [u, v] : std::array<std::array<float, 2>, 4>{{{0, 0}, {1, 0}, {1, 1}, {0, 1}}})
            mesh.add_node(mesh.nodes().back().internal + 1, 0, {x + u * side, v * side, z});
        const int number = mesh.elements().back().internal + 1;
        EXPECT_TRUE(
            mesh.add_element(number, number, number, shell, std::array{first, first + 1, first + 2, first + 3}));
    };
    // A shell of 1 m lies 0.2 above the plate; the next one, of 0.1 m, lies alone at x = 5.
    add(0, 0.2F, 1);
    add(5, 0, 0.1F);
    model_tolerances().coordinate = 0.25F; // of a ship
    const auto rise = [&](float x, float z) { return rise_of_plating(mesh, {{0, 0, 1}, {x, 0.05F, z}}); };
    // From 0.08 the plate is 0.08 below and the other shell 0.12 above; from 0.14 they are 0.14
    // and 0.06 away, so the answer changes sides.
    EXPECT_NEAR(rise(0.5F, 0.08F), -0.08F, 1e-6F);
    EXPECT_NEAR(rise(0.5F, 0.14F), 0.06F, 1e-6F);
    EXPECT_NEAR(rise(5.05F, 0.04F), -0.04F, 1e-6F);
    EXPECT_EQ(rise(5.05F, 0.06F), 0); // a shell as small is near to less
    EXPECT_EQ(rise(9, 0.04F), 0);
    // A tolerance set by the user is not reduced for a small shell, so the same place now finds
    // it.
    model_tolerances().source = ModelTolerances::Source::user;
    EXPECT_NEAR(rise(5.05F, 0.06F), -0.06F, 1e-6F);
    model_tolerances() = {};
}

} // namespace
} // namespace quav
