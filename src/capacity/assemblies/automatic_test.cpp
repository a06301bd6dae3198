/*
 * Tests how a plate field's stiffeners, girders, plates, thicknesses and materials are found in a
 * finite-element model. Most tests take a small sample model, bend or extend it, have it read into
 * the database and let a Panel create its capacity models between four corners. The results are
 * then read back by name from that database or looked for in the messages. Database, tolerances
 * and scope are reached through free functions rather than handles, so a test that alters scope or
 * tolerances affects whatever runs next until it sets them back. Corner nodes must be made before
 * the model is read, and tolerances must be set before create().
 */
#include "capacity/assemblies/automatic.h"

#include "capacity/assemblies/deletions.h"
#include "capacity/testing.h"
#include "capacity/transfer/sections.h"
#include "command/testing.h"
#include "database/names.h"
#include "femodel/testing.h"
#include "femodel/tolerances.h"
#include "model/capacitymodel.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::Panel;
using testing::SampleModel;
using testing::SamplePanel;
using testing::operator+;
using testing::operator*;
using Vector = testing::Vector;

/// Reads a model as an engineer does, and lets the program find a plate field's parts between four corner nodes.
struct FoundField {
    FoundField(SampleModel model, const std::array<Vector, 4>& corners, const ModelTolerances& tolerances = {}) {
        for (const Vector& corner : corners) {
            panel.nodes.push_back(1);
            // Each corner is a pair: the number of the superelement, then that of the node. Node
            // numbers count from 1 while SampleModel::node gives an index from 0, hence the
            // addition. A node made here must be in the model before it is read below, or the
            // panel would name one that the database lacks.
            panel.nodes.push_back(model.node(corner) + 1); // made when there is none
        }
        database.read(model);
        // Set between reading and creating, because create() is what searches for members. Without
        // an argument the default values of ModelTolerances are written, so angle and parameter do
        // not carry over from an earlier field.
        model_tolerances().angle = tolerances.angle;
        model_tolerances().parameter = tolerances.parameter;
        EXPECT_TRUE(panel.create()) << database.messages();
    }
    // Static, since it looks in the current database and needs no field; tests that build their
    // Panel by hand use it too. Names are the panel's name, then S, G or P with numbers: PANELS1.2
    // is a stiffener, PANELG1 a girder, PANELP1.4 a plate.
    static CapacityModel model(const char* name) {
        const int record = NamedField("BCM.NAME").find(name);
        EXPECT_NE(record, -1) << name;
        // A name that is not found has already failed the expectation; the empty model lets the
        // test go on to its other checks instead of reading record -1.
        return record == -1 ? CapacityModel{} : CapacityModel::read(record);
    }

    testing::ReadModel database;
    Panel panel;
};

// Counterclockwise as seen from above, so webs and beams are expected below. The first side, 3.2 m
// along x, is the direction of the stiffeners; the 2.8 m along y are divided by three stiffeners
// into plates of 0.7 m.
constexpr std::array<Vector, 4> panel_corners = {{{0, 0, 0}, {3.2, 0, 0}, {3.2, 2.8, 0}, {0, 2.8, 0}}};

// Runs one panel through different meshes, element types and placements and expects the same
// numbers each time. What is found must depend on the geometry alone, not on the division into
// elements or on the axes of the model.
TEST(FoundField, HasTheMembersOfTheModelHoweverItIsMeshedAndStands) {
    const double s = std::sqrt(0.5);
    const testing::Placement sloping = testing::Placement::along({1, 2, 3}, {s, 0, s}, {0, 1, 0});
    const testing::Placement upright = testing::Placement::along({5, 6, 7}, {1, 0, 0}, {0, 0, 1});
    struct {
        const char* what;
        SamplePanel panel{};
        testing::Placement within{};
        testing::Placement in_ship{};
    } const cases[] = {
        {"flat"},
        {"fine", {.columns = 32, .rows = 32}},
        {"shells of 8 nodes", {.shell = 28}},
        {"triangles", {.shell = 25}},
        {"a mesh that goes on", {.beyond = 2}},
        {"beams below the plate", {.below = 0.1}},
        {"sloping", {.beyond = 1}, sloping},
        {"a bulkhead of its superelement", {}, {}, upright},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        SampleModel model = sample_panel(c.panel);
        // The first placement moves the panel inside its superelement, the second moves the
        // superelement in the ship. The corners are given in the panel's own coordinates in either
        // case.
        model.within = c.within;
        model.in_ship = c.in_ship;
        const FoundField field(model, panel_corners);

        const CapacityModel stiffener = field.model("PANELS1.1");
        EXPECT_NEAR(stiffener.length, 3.2F, 1e-4);
        EXPECT_NEAR(stiffener.spacing_before, 0.7F, 1e-4);
        EXPECT_NEAR(stiffener.spacing_after, 0.7F, 1e-4);
        EXPECT_NEAR(stiffener.thickness_before, 0.015F, 1e-6);
        EXPECT_NEAR(stiffener.stiffener.hw, 0.235F, 1e-5);
        EXPECT_NEAR(stiffener.stiffener.tw, 0.012F, 1e-6);
        EXPECT_NEAR(stiffener.stiffener.bf, 0.09F, 1e-6);
        EXPECT_NEAR(stiffener.stiffener.tf, 0.015F, 1e-6);
        EXPECT_FLOAT_EQ(stiffener.material.fy, 3.55E8F);
        EXPECT_EQ(records_in("BCM"), 7); // 4 plates and 3 stiffeners
        const CapacityModel plate = field.model("PANELP1.4");
        EXPECT_NEAR(plate.width, 0.7F, 1e-4);
        EXPECT_NEAR(plate.thickness, 0.015F, 1e-6);
    }
}

// The field runs from the middle of one superelement to the middle of the next: from 70.6 + 1.6 =
// 72.2 to 73.8 + 1.6 = 75.4. Its middle, 73.8, is just where the first model ends and the second
// begins, so the section at mid-length has to be found at the seam.
TEST(FoundField, HasMembersWhoseMiddleLiesBetweenTwoSuperelements) {
    SampleModel first = testing::sample_panel();
    SampleModel second = first;
    first.in_ship.origin = {70.6, 0, 0};
    second.in_ship.origin = {73.8, 0, 0};
    testing::ReadModel database;
    testing::save_models({first, second}, "SHIP.VQN");
    database.read("SHIP");
    Panel panel;
    const int low = first.node({1.6, 0, 0}) + 1;
    const int high = first.node({1.6, 2.8, 0}) + 1;
    // Superelements 2 and 3 are the two saved models. The same node numbers serve for both,
    // because the second is a copy of the first and both nodes looked up are points of the common
    // mesh.
    panel.nodes = {2, low, 3, low, 3, high, 2, high};
    EXPECT_TRUE(panel.create()) << database.messages();
    EXPECT_TRUE(testing::shows(database.messages(), "Number of stiffeners           = 3"));
}

// The members are given by the panel's input here and only the material comes from the model.
// Beams are made mild and shells are not, so a stiffener that took its material from the plating
// would show 355 instead of 235 MPa.
TEST(FoundField, GivesTypedMembersTheMaterialOfTheBeamsThere) {
    SampleModel model = testing::sample_panel();
    for (SampleModel::Element& e : model.elements) e.mild = e.type == 15;
    const testing::ReadModel database(model);
    testing::create_material_and_section();
    Panel panel;
    panel.corners = {0, 0, 0, 3.2F, 0, 0, 3.2F, 2.8F, 0, 0, 2.8F, 0};
    // The empty material is what leaves the choice to the model; the corners are coordinates this
    // time, not nodes.
    panel.material = "";
    ASSERT_TRUE(panel.create());
    EXPECT_EQ(FoundField::model("PANELS1.2").material.fy, 2.35E8F);
    EXPECT_EQ(FoundField::model("PANELP1.2").material.fy, 3.55E8F);
}

// A web of shells with three kinds of flange: shells on both sides, beams, or shells on one side.
// The one-sided flange is half as wide, 0.1 m, and makes the section an angle (GLSEC) instead of
// GIORH.
TEST(FoundField, HasAGirderOfShells) {
    const std::array<Vector, 4> corners = {{{0, 0, 0}, {4, 0, 0}, {4, 2.4, 0}, {0, 2.4, 0}}};
    struct {
        const char* what;
        bool beams;
        int flanges;
        const char* type;
        float width;
    } const cases[] = {{"flange of shells", false, 2, "GIORH", 0.2F},
                       {"flange of beams", true, 0, "GIORH", 0.2F},
                       {"flange on one side", false, 1, "GLSEC", 0.1F}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const FoundField field(testing::sample_girder(c.beams, c.flanges), corners);
        // The number in the name equals the count of SEC records, so this looks for the section
        // that was made last.
        const int section = NamedField("SEC.NAME").find("VRS-" + std::to_string(records_in("SEC")));
        ASSERT_NE(section, -1);
        EXPECT_EQ(NamedField("SEC.TYP").text<8>(section), c.type);
        if (c.flanges == 1) { // it stands to the right of who looks along the girder from above
            EXPECT_EQ(NamedField("SEC.PAR2").reals(section)[6], 1);
        }
        const CapacityModel girder = field.model("PANELG1");
        EXPECT_NEAR(girder.length, 2.4F, 1e-4);
        EXPECT_NEAR(girder.spacing_before, 2.0F, 1e-4);
        EXPECT_NEAR(girder.spacing_after, 2.0F, 1e-4);
        EXPECT_NEAR(girder.girder.hw, 0.48F, 1e-4);
        EXPECT_NEAR(girder.girder.tw, 0.01F, 1e-6);
        EXPECT_NEAR(girder.girder.bf, c.width, 1e-4);
        EXPECT_NEAR(girder.girder.tf, 0.02F, 1e-6);
        const ModelPlace place = ModelPlace::read(girder.record);
        const std::optional<RefinedSection> middle = read_refined_section(place.moment[2]);
        ASSERT_TRUE(middle);
        // Two lines of plating, one of the web and one for each side of a flange of shells: 5 with
        // both sides, 4 with one. A flange of beams adds no line; it is kept as the section's
        // beam, which is -1 otherwise.
        EXPECT_EQ(middle->lines.size(), c.beams ? 3U : static_cast<unsigned>(3 + c.flanges));
        EXPECT_EQ(middle->beam != -1, c.beams);
        // The section keeps half the web's thickness, 0.01 / 2, but twice that of the plating, 2 *
        // 0.012.
        EXPECT_NEAR(middle->web, 0.005F, 1e-6);
        EXPECT_NEAR(middle->plate, 2.0F * 0.012F, 1e-6);
    }
}

constexpr std::array<Vector, 4> girder_corners = {{{0, 0, 0}, {4, 0, 0}, {4, 2.4, 0}, {0, 2.4, 0}}};

// Names of found sections hold a running number. With VRS-1 to VRS-9999 taken, the next one has
// five digits and would need nine characters with its hyphen; the hyphen gives way, and VRS10000
// fills the eight.
TEST(FoundField, HasAGirderOfShellsBesideAnyNumberOfSections) {
    SampleModel model = testing::sample_girder();
    Panel panel;
    // Done before the model is read on the next line, since node() may add to it.
    for (const Vector& corner : girder_corners) panel.nodes.insert(panel.nodes.end(), {1, model.node(corner) + 1});
    testing::ReadModel database(model);
    for (int n = 1; n <= 9999; ++n) {
        int record = -1;
        int status = 0;
        DEFOCR("SEC.NAME", "VRS-" + std::to_string(n), record, status);
    }
    EXPECT_TRUE(panel.create()) << database.messages();
    EXPECT_NE(NamedField("SEC.NAME").find("VRS10000"), -1);
}

/// The sections across members, and their lines and points.
std::array<std::vector<int>, 4> sections_and_parts() {
    // Record numbers, not counts, are compared, so a deletion that removed the right number of the
    // wrong records would still be noticed.
    return {NamedField("SRS.STR").records(), NamedField("VRS.STR").records(), NamedField("LIN.NAME").records(),
            NamedField("PNT.RFAC").records()};
}

// Creates the same field twice under two names and deletes the copies one after the other. The
// second deletion must not take anything of the first assembly, and after both are gone no
// section, line or point may be left.
TEST(FoundField, TakesWhatWasLaidAcrossItsMembersWithIt) {
    // Deletes one assembly by way of the command's arguments, as if they had been typed.
    const auto remove = [](const char* assembly) {
        testing::Arguments().text("DELMOD", "SINGLE").text("CMANAM", assembly);
        UTDELE("CMA");
    };
    struct {
        const char* what;
        SampleModel model;
        std::array<Vector, 4> corners;
    } const cases[] = {{"beams", testing::sample_panel(), panel_corners},
                       {"shells", testing::sample_girder(), girder_corners},
                       {"shells and beams", testing::sample_girder(true, 0), girder_corners}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        FoundField field(c.model, c.corners);
        const auto own = sections_and_parts();
        EXPECT_FALSE(own[2].empty() || own[3].empty());
        Panel second = field.panel;
        second.name = "SECOND";
        EXPECT_TRUE(second.create()) << field.database.messages();
        // The second assembly lays points of its own; if it shared those of the first, the
        // comparison after its deletion would prove nothing.
        EXPECT_GT(sections_and_parts()[3].size(), own[3].size());
        remove("SECOND");
        EXPECT_EQ(sections_and_parts(), own);
        remove("PANEL");
        EXPECT_EQ(sections_and_parts(), decltype(own)());
    }
}

/// In a large model half an element is near.
SampleModel in_ship(SampleModel model, double x = 200) {
    // The added element touches nothing of the panel and only widens the extent of the model.
    // Tests use it where distances that are large in a small model, such as 0.05 m, have to pass
    // as near.
    const int far = model.node({x, 0, 0});
    model.elements.push_back({10, {far, model.node({x, 20, 0})}, 101});
    return model;
}

SampleModel stretched(SampleModel model, double y) {
    // Only y is scaled, so a girder grows longer while its section stays as it was. By 1.25, rows
    // of 0.4 m become 0.5 m.
    for (Vector& node : model.nodes) node[1] *= y;
    return model;
}

/// Adds a wall of shells, 0.5 m high, on the plating or below it.
SampleModel with_wall(SampleModel model, const Vector& from, const Vector& step, int shells, double top = 0.5) {
    // The wall starts at `from` and goes on by `step` for each shell. Nodes that exist at a place
    // are used again, which is how the wall hangs together with the plating. A negative top puts
    // it below.
    for (int i = 0; i < shells; ++i) {
        const Vector a = from + i * step;
        const Vector b = a + step;
        const Vector up = {0, 0, top};
        model.elements.push_back({24, {model.node(a), model.node(b), model.node(b + up), model.node(a + up)}, 1});
    }
    return model;
}

/// A panel in a ship, with a thinner deck 0.15 m below it, which has a stiffener more.
SampleModel with_deck_below(const SampleModel& panel) {
    SampleModel model = in_ship(panel, 250);
    model.thicknesses.push_back(0.01);
    std::vector<SampleModel::Element> below;
    for (const SampleModel::Element& e : panel.elements) {
        // Copies each element of the panel 0.15 m lower. The loop reads the given panel, not the
        // model being built, because node() adds to the latter's nodes as it goes.
        below.push_back(e);
        if (e.type == 24) below.back().geometry = 2;
        for (int& n : below.back().nodes)
            n = model.node(panel.nodes[static_cast<std::size_t>(n)] + Vector{0, 0, -0.15});
    }
    // The additional stiffener, at y = 1.05, midway between those at 0.7 and 1.4. If the lower
    // deck were mistaken for the field's own, there would be 5 plates and 4 stiffeners instead of
    // 4 and 3.
    for (int i = 0; i < 8; ++i)
        below.push_back({15, {model.node({0.4 * i, 1.05, -0.15}), model.node({0.4 * i + 0.4, 1.05, -0.15})}, 101});
    // The lower deck comes first, so a search that took the first shell or beam within reach would
    // take the wrong one.
    model.elements.insert(model.elements.begin(), below.begin(), below.end());
    return model;
}

// The beams reach down 0.1 m and the deck lies at 0.15 m, with the ship's size making both seem
// near. The thickness must be 15 mm, not the deck's 10.
TEST(FoundField, HasNothingOfADeckBehindItsPlating) {
    const FoundField field(with_deck_below(testing::sample_panel({.below = 0.1})), panel_corners);
    EXPECT_EQ(records_in("BCM"), 7);
    EXPECT_NEAR(field.model("PANELP1.1").thickness, 0.015F, 1e-6);
    const auto middle = read_simple_section(ModelPlace::read(field.model("PANELS1.2").record).moment[2]);
    ASSERT_TRUE(middle);
    const std::optional<SectionLine> plating = read_line(middle->lines[0]);
    ASSERT_TRUE(plating);
    EXPECT_EQ(plating->places.size(), 2U); // of one shell
}

TEST(FoundField, HasTheSameMemberWhereWebsStandUnderBeamsInWhateverOrder) {
    // Webs at eight places cover the whole 3.2 m; at three places they cover 1.2 m and are only
    // brackets. Continuous webs 0.5 m high win over beams that lie in the plating, but not over
    // beams that stand 0.1 m out of it, whose height is 0.235 m.
    const struct {
        double below; ///< beams that stand out of the plating are the member, others are no stiffener
        std::vector<double> webs;
        double height;
    } cases[] = {{0, {0, 0.4, 0.8, 1.2, 1.6, 2, 2.4, 2.8}, 0.5},
                 {0.1, {0, 0.4, 0.8, 1.2, 1.6, 2, 2.4, 2.8}, 0.235},
                 {0, {0, 1.6, 2.8}, 0.235}}; // brackets
    for (const auto& [below, webs, height] : cases)
        for (const bool webs_first : {false, true}) {
            SampleModel model = testing::sample_panel({.below = below});
            for (const double x : webs) model = with_wall(model, {x, 1.4, 0}, {0.4, 0, 0}, 1, -0.5);
            // Reversing puts the webs ahead of the beams; the answer may not depend on which are
            // met first.
            if (webs_first) std::ranges::reverse(model.elements);
            const FoundField field(model, panel_corners);
            EXPECT_NEAR(field.model("PANELS1.2").stiffener.hw, height, 1e-4) << below << webs_first;
        }
}

TEST(FoundField, HasMembersOfOneElementWhoseEndsLieBeyondIt) {
    const SampleModel beams = testing::sample_panel({.columns = 1});
    SampleModel webs = beams;
    std::erase_if(webs.elements, [](const SampleModel::Element& e) { return e.type == 15; });
    for (const double y : {0.7, 1.4, 2.1}) webs = with_wall(webs, {0, y, 0}, {3.2, 0, 0}, 1, -0.2);
    for (const SampleModel& model : {beams, webs})
        for (const double inside : {0.05, 0.8}) {
            const double end = 3.2 - inside;
            FoundField field(model, {{{inside, 0, 0}, {end, 0, 0}, {end, 2.8, 0}, {inside, 2.8, 0}}});
            EXPECT_EQ(records_in("BCM"), 7) << field.database.messages(); // 4 plates and 3 stiffeners
        }
}

// A web may consist of several rows of shells, one below the other, and its height is their sum:
// 0.7 + 0.3 = 1 m, or 4 * 0.03 = 0.12 m.
TEST(FoundField, HasWebsHoweverTheyAreDividedIntoShells) {
    const struct {
        const char* what;
        std::vector<double> shells; ///< their heights
        double above;               ///< by how much the corners lie beside the plating
    } cases[] = {
        {"the first shell ends as far down as the webs are apart", {0.7, 0.3}, 0},
        {"low shells in a ship", {0.03, 0.03, 0.03, 0.03}, 0.03},
        {"the same, seen from above", {0.03, 0.03, 0.03, 0.03}, -0.03},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        SampleModel model = testing::sample_panel();
        std::erase_if(model.elements, [](const SampleModel::Element& e) { return e.type == 15; });
        double height = 0;
        for (const double shell : c.shells) {
            // Each row hangs from the lower edge of the one before, at -height, so the rows share
            // their nodes.
            for (const double y : {0.7, 1.4, 2.1}) model = with_wall(model, {0, y, -height}, {0.4, 0, 0}, 8, -shell);
            height += shell;
        }
        std::array<Vector, 4> corners = panel_corners;
        for (Vector& corner : corners) corner[2] = c.above;
        // Corners 0.03 m off the plating are tried only in a large model. At -0.03 they are level
        // with the lower edge of the first row of web shells, which must not be taken for the
        // plating.
        const FoundField field(c.above != 0 ? in_ship(model) : model, corners);
        for (const char* name : {"PANELS1.1", "PANELS1.2", "PANELS1.3"})
            EXPECT_NEAR(field.model(name).stiffener.hw, height, 1e-4) << name;
    }
}

// Each model below disturbs the sample girder in one way: a web of 0.5 m and 10 mm at x = 2, with
// a flange 0.2 m wide and 20 mm thick. The undisturbed web height is 0.5 - 0.02 = 0.48 m, as the
// flange's thickness is taken off.
TEST(FoundField, HasGirdersOfShellsFromThePlatingToTheirFlange) {
    SampleModel beside = testing::sample_girder(); // openings in the plating, and shells on the flange's level
    // Takes away the plating from 1.5 to 2.5 m, on both sides of the web. The strips added next
    // lie level with the flange but end 0.4 m from it, so the flange must remain 0.2 m wide.
    std::erase_if(beside.elements, [&](const SampleModel::Element& e) {
        const double x = beside.nodes[static_cast<std::size_t>(e.nodes[0])][0];
        return e.geometry == 1 && (x == 1.5 || x == 2.0);
    });
    for (int row = 0; row < 6; ++row)
        for (const double x : {1.3, 2.5}) {
            const Vector a = {x, 0.4 * row, -0.5}, b = a + Vector{0.2, 0, 0}, up = {0, 0.4, 0};
            beside.elements.push_back(
                {24, {beside.node(a), beside.node(b), beside.node(b + up), beside.node(a + up)}, 3});
        }
    // The flange is part of a deck that goes from 0 to 4 m, with the gap of 0.2 m between the
    // strips filled by the girder's own flange. The deck's first row has another thickness than
    // the rest; 20 mm is expected, and a width of 2 m out of the 4.
    SampleModel on_next_deck = testing::sample_girder(false, 2, 1.2);
    for (int row = 0; row < 6; ++row)
        for (const double x : {0.0, 2.1}) {
            const Vector a = {x, 0.4 * row, -1.2}, b = a + Vector{1.9, 0, 0}, up = {0, 0.4, 0};
            on_next_deck.elements.push_back(
                {24,
                 {on_next_deck.node(a), on_next_deck.node(b), on_next_deck.node(b + up), on_next_deck.node(a + up)},
                 row == 0 ? 1 : 3});
        }
    // The strip lies at -0.62, 0.12 m below the edge of the web at -0.5. Even with the ship's size
    // it must not count as this girder's flange, so the height stays 0.5 m and the flange is zero.
    SampleModel flat_bar = in_ship(testing::sample_girder()); // with the flange of a higher girder right below it
    std::erase_if(flat_bar.elements, [](const SampleModel::Element& e) { return e.geometry == 3; });
    for (int row = 0; row < 6; ++row)
        for (const double x : {1.7, 2.0}) {
            const Vector a = {x, 0.4 * row, -0.62}, b = a + Vector{0.3, 0, 0}, up = {0, 0.4, 0};
            flat_bar.elements.push_back(
                {24, {flat_bar.node(a), flat_bar.node(b), flat_bar.node(b + up), flat_bar.node(a + up)}, 3});
        }
    SampleModel stiffened = in_ship(testing::sample_girder(true)); // a beam on the web, and no flange
    for (SampleModel::Element& e : stiffened.elements)
        for (int& n : e.nodes) {
            // A copy, not references: node() may add a node and so move the vector that the
            // coordinates come from. The beams go to -0.38, which is 0.12 m above the free edge.
            const auto [x, y, z] = stiffened.nodes[static_cast<std::size_t>(n)];
            if (e.type == 15) n = stiffened.node({x, y, -0.38});
        }
    // The web is replaced by two rows 0.25 m high, of 6 mm above and 10 mm below. The expected
    // thickness is 10 mm, not the mean of 8.
    SampleModel thin_strake = testing::sample_girder(); // the upper half of the web
    std::erase_if(thin_strake.elements, [](const SampleModel::Element& e) { return e.geometry == 2; });
    thin_strake.thicknesses.push_back(0.006);
    for (int row = 0; row < 6; ++row)
        for (const double z : {0.0, -0.25}) {
            const Vector a = {2, 0.4 * row, z}, b = a + Vector{0, 0.4, 0}, down = {0, 0, -0.25};
            thin_strake.elements.push_back(
                {24,
                 {thin_strake.node(a), thin_strake.node(b), thin_strake.node(b + down), thin_strake.node(a + down)},
                 z == 0 ? 4 : 2});
        }
    SampleModel tapered = testing::sample_girder(); // 12 mm at the plating, 8 mm at the flange
    tapered.thicknesses.push_back(0.008);
    // One thickness for each node: two of 12 mm and two of 8 mm, whose mean is the 10 mm expected.
    for (SampleModel::Element& e : tapered.elements)
        if (e.geometry == 2) e.geometries = {1, 1, 4, 4};
    SampleModel with_knee = testing::sample_girder(); // in place of the flange
    std::erase_if(with_knee.elements, [&](const SampleModel::Element& e) {
        return e.geometry == 3 && with_knee.nodes[static_cast<std::size_t>(e.nodes[0])][1] == 0;
    });
    // The triangle reaches from the web's edge at -0.5 down to -1 at the girder's start. The
    // flange's first row is gone there as well, yet the girder must keep the height and flange of
    // its middle.
    with_knee.elements.push_back(
        {25, {with_knee.node({2, 0, -0.5}), with_knee.node({2, 0.4, -0.5}), with_knee.node({2, 0, -1})}, 4});
    with_knee.thicknesses.push_back(0.008);
    SampleModel unequal = testing::sample_girder(); // one side of the flange is 40 mm wide and 8 mm thick
    unequal.thicknesses.push_back(0.008);
    // This has to come before the nodes are moved: it knows the side by its first node at 1.9, and
    // 1.96 would no longer be below 1.95. Afterwards that side is 0.04 m wide, so bf = 0.04 + 0.1
    // = 0.14, tf is the lesser 8 mm and hw = 0.5 - 0.008 = 0.492.
    for (SampleModel::Element& e : unequal.elements)
        if (e.geometry == 3 && unequal.nodes[static_cast<std::size_t>(e.nodes[0])][0] < 1.95) e.geometry = 4;
    for (Vector& node : unequal.nodes)
        if (std::abs(node[0] - 1.9) < 1e-6) node[0] = 1.96;
    SampleModel tapered_bars = testing::sample_girder(true); // towards their edges
    // The bar is 0.25 m wide on one face and 0.15 m on the other; the expected 0.2 m is the mean.
    tapered_bars.sections[0].dimensions = {0.02, 0.25, 0.15, 1, 1, 0, 0};
    SampleModel bars_on_edge = testing::sample_girder(true);
    // Turned by a quarter, the bar is 0.02 m wide and 0.2 m high. The web loses that height: 0.5 -
    // 0.2 = 0.3.
    bars_on_edge.directions = {{1, 0, 0}};
    for (SampleModel::Element& e : bars_on_edge.elements) e.direction = e.type == 15 ? 1 : 0;
    // A beam of another kind than a bar still gives the flange 0.2 m by 20 mm, but a message must
    // tell of it.
    SampleModel no_bars = testing::sample_girder(true);
    no_bars.sections[0].kind = "GTONP";
    SampleModel leaning = in_ship(testing::sample_girder(false, 1)); // a little towards its flange
    // At the flange, z = -0.5, the shift is 1.5 mm towards lower x. That is little enough for the
    // web to be found, unlike the webs that lean by 0.01 in 0.2 m in a later test.
    for (Vector& node : leaning.nodes) node[0] += 0.003 * node[2];
    SampleModel two_decks = testing::sample_girder();
    // Goes through a second, fresh girder, since adding elements to the one being walked would
    // invalidate the loop. Node indices agree because the lower nodes are appended after the
    // common ones.
    for (const SampleModel::Element& e : testing::sample_girder().elements) {
        SampleModel::Element below = e;
        for (int& n : below.nodes) {
            const Vector at = two_decks.nodes[static_cast<std::size_t>(n)];
            n = two_decks.node(at + Vector{0, 0, -1.2});
        }
        two_decks.elements.push_back(below);
    }
    // The length is that of the field, not of the model. Stretched by 1.25, the first case ends at
    // 2.5, on the fifth row, so its middle at 1.25 falls inside an element. The bulkhead, 6 m
    // high, is expected to count with 2 m and no flange, whereas the girder of 2.2 m keeps its
    // whole height.
    struct {
        const char* what;
        SampleModel model;
        std::array<float, 4> section; ///< hw, tw, bf, tf
        double length = 2.4;
        double above = 0; ///< by how much the corners lie beside the plating
    } const cases[] = {
        {"a flange of beams in a ship",
         stretched(in_ship(testing::sample_girder(true)), 1.25),
         {0.48F, 0.01F, 0.2F, 0.02F},
         2.5},
        {"an opening and other shells beside it", beside, {0.48F, 0.01F, 0.2F, 0.02F}},
        {"a flat bar above another flange in a ship", flat_bar, {0.5F, 0.01F, 0, 0}},
        {"a flat bar with a beam above its edge", stiffened, {0.5F, 0.01F, 0, 0}},
        {"a web with a thin strake", thin_strake, {0.48F, 0.01F, 0.2F, 0.02F}},
        {"a knee bracket", with_knee, {0.48F, 0.01F, 0.2F, 0.02F}},
        {"flanges of different size", unequal, {0.492F, 0.01F, 0.14F, 0.008F}},
        {"a flange of bars that taper", tapered_bars, {0.48F, 0.01F, 0.2F, 0.02F}},
        {"a flange of bars on edge", bars_on_edge, {0.3F, 0.01F, 0.02F, 0.2F}},
        {"a flange of other beams", no_bars, {0.48F, 0.01F, 0.2F, 0.02F}},
        {"a leaning web", leaning, {0.48F, 0.01F, 0.1F, 0.02F}},
        {"a web whose nodes have different thicknesses", tapered, {0.48F, 0.01F, 0.2F, 0.02F}},
        {"the girder of the next deck below", two_decks, {0.48F, 0.01F, 0.2F, 0.02F}},
        {"higher than its plating is wide", testing::sample_girder(false, 2, 2.2), {2.18F, 0.01F, 0.2F, 0.02F}},
        {"corners above the plating of a ship",
         in_ship(testing::sample_girder()),
         {0.48F, 0.01F, 0.2F, 0.02F},
         2.4,
         0.05},
        {"corners below it", in_ship(testing::sample_girder()), {0.48F, 0.01F, 0.2F, 0.02F}, 2.4, -0.05},
        {"a bulkhead", testing::sample_girder(false, 2, 6.0), {2, 0.01F, 0, 0}},
        {"a bulkhead that ends on the next deck", on_next_deck, {1.18F, 0.01F, 2, 0.02F}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const double z = c.above;
        FoundField field(c.model, {{{0, 0, z}, {4, 0, z}, {4, c.length, z}, {0, c.length, z}}});
        const CapacityModel girder = field.model("PANELG1");
        const auto& [hw, tw, bf, tf] = c.section;
        EXPECT_NEAR(girder.girder.hw, hw, 1e-4);
        EXPECT_NEAR(girder.girder.tw, tw, 1e-6);
        EXPECT_NEAR(girder.girder.bf, bf, 1e-4);
        EXPECT_NEAR(girder.girder.tf, tf, 1e-6);
        const std::string told = field.database.messages();
        // The warning must come exactly once in the case of other beams, and nowhere else.
        EXPECT_EQ(testing::count(told, "flange is not BAR"), c.what == std::string("a flange of other beams") ? 1 : 0);
        const std::optional<RefinedSection> middle = read_refined_section(ModelPlace::read(girder.record).moment[2]);
        ASSERT_TRUE(middle);
        // The first two lines of a refined section are the plating on either side of the web. Each
        // must be 1 m long, half of the 2 m to the field's edge, also where an opening interrupts
        // the shells.
        for (const std::size_t plating : {0U, 1U}) {
            const std::optional<SectionLine> line = read_line(middle->lines[plating]);
            ASSERT_TRUE(line);
            EXPECT_NEAR(distance(line->end, line->begin), 1, 1e-4);
        }
    }
}

// The web's lower edge is shifted by 0.02 * -0.5 = -0.01 m along the girder, so at y = 2.4 it ends
// at 2.39. A cut straight down at that end would leave the web before its edge; the section must
// still be 0.5 m high with all 5 lines.
TEST(FoundField, HasSectionsThroughAllOfAWebWhoseEndsLean) {
    SampleModel model = testing::sample_girder();
    for (Vector& node : model.nodes) node[1] += 0.02 * node[2];
    FoundField field(model, girder_corners);
    const std::array<int, 4> moment = ModelPlace::read(field.model("PANELG1").record).moment;
    // Place 0 holds the kind of element; the sections at start, middle and end follow.
    for (const std::size_t place : {1U, 2U, 3U}) {
        const std::optional<RefinedSection> section = read_refined_section(moment[place]);
        ASSERT_TRUE(section);
        EXPECT_NEAR(distance(section->start, section->stop), 0.5, 1e-4) << place;
        EXPECT_EQ(section->lines.size(), 5U);
    }
}

TEST(FoundField, HasTheThicknessOfItsOwnShells) {
    SampleModel model = testing::sample_panel();
    model.thicknesses.push_back(0.01);
    // Shells are sorted by their first node. Rows beginning at y = 0 and 0.35 make up the first
    // plate and keep 15 mm; those from 0.7 upward get 10 mm and mild steel.
    for (SampleModel::Element& e : model.elements)
        if (e.type == 24 && model.nodes[static_cast<std::size_t>(e.nodes[0])][1] > 0.6) e.geometry = 2, e.mild = true;
    // Node 22 is the fifth of the third row, at x = 1.6 and y = 0.7. Moved by half a millimetre,
    // it lets a thick shell reach a little into the second plate, which must still get its own 10
    // mm.
    model.nodes[22][1] += 0.0005; // on the line between the first two plates
    {
        const FoundField field(model, panel_corners);
        EXPECT_NEAR(field.model("PANELP1.1").thickness, 0.015F, 1e-6);
        EXPECT_NEAR(field.model("PANELP1.2").thickness, 0.01F, 1e-6);
        EXPECT_EQ(field.model("PANELP1.1").material.fy, 3.55E8F);
        EXPECT_EQ(field.model("PANELP1.2").material.fy, 2.35E8F);
    }
    SampleModel coarse = testing::sample_panel({.columns = 1, .rows = 4});
    SampleModel tapered = coarse; // from 15 to 8 mm
    tapered.thicknesses.push_back(0.008);
    // Two nodes have 15 mm and two 8 mm; the plate gets their mean, 0.0115 m.
    for (SampleModel::Element& e : tapered.elements)
        if (e.type == 24) e.geometries = {1, 2, 2, 1};
    EXPECT_NEAR(FoundField(tapered, panel_corners).model("PANELP1.1").thickness, 0.0115F, 1e-6);
    // A stiffener runs through the first shell.
    coarse.elements.push_back({15, {coarse.node({0, 0.35, 0}), coarse.node({3.2, 0.35, 0})}, 101});
    // The stiffener at 0.35 halves a shell that reaches from 0 to 0.7. The second plate has no
    // shell edge where it starts, and must find the thickness of the shell it lies in.
    const FoundField divided(coarse, panel_corners);
    EXPECT_NEAR(divided.model("PANELP1.2").thickness, 0.015F, 1e-6);
}

TEST(FoundField, IsRefusedWithoutAThicknessInItsFirstShell) {
    SampleModel model = testing::sample_panel();
    model.elements[0].geometry = 0;
    testing::ReadModel database(model);
    Panel panel;
    // The corners of a mesh with 9 nodes in a row: 1 and 9 at the ends of the first row, 73 and 81
    // at those of the last.
    panel.nodes = {1, 1, 1, 9, 1, 81, 1, 73};
    EXPECT_FALSE(panel.create());
    EXPECT_TRUE(testing::shows(database.messages(), "ERROR: Plate 1 has no thickness in the finite-element model."));
}

TEST(FoundField, IsRefusedBesideItsShells) {
    SampleModel cambered = testing::sample_panel();
    // A parabola over the width, 0 at both edges and 0.02 m in the middle. The corners therefore
    // lie on the shells but the flat field between them does not: at y = 0.35 the shells are
    // already 0.00875 m above it.
    for (Vector& node : cambered.nodes) node[2] = 0.02 * (1 - (node[1] / 1.4 - 1) * (node[1] / 1.4 - 1));
    testing::ReadModel database(cambered);
    Panel panel;
    panel.nodes = {1, 1, 1, 9, 1, 81, 1, 73};
    EXPECT_FALSE(panel.create());
    EXPECT_TRUE(
        testing::shows(database.messages(), "ERROR: Plate 1 lies on no shell. See DEFINE TOLERANCE COORDINATE."));

    // 0.03 m covers the highest point of the camber, so the same model is now accepted. Each
    // attempt has its own name, so that the later ones do not meet records of the earlier.
    model_tolerances().coordinate = 0.03F;
    model_tolerances().source = ModelTolerances::Source::user;
    panel.name = "WIDER";
    EXPECT_TRUE(panel.create());
    EXPECT_TRUE(testing::shows(database.messages(), "Number of stiffeners           = 3"));

    // The plating is still there but out of scope, and the message must say so instead of blaming
    // the tolerance. The scope is put back to -1 before the message is checked.
    scope_state() = 1; // no element has its tag
    panel.name = "NOSCOPE";
    EXPECT_FALSE(panel.create());
    scope_state() = -1;
    EXPECT_TRUE(testing::shows(database.messages(), "ERROR: Plate 1 lies on no shell of the current scope."));
}

// Each case states how many stiffeners are found and which one kind of message, if any, tells of
// the rest. Elements outside the field, or explained by a member that was found, must be passed
// over in silence.
TEST(FoundField, TellsWhatRunsAlongItsMembersAndIsNone) {
    const SampleModel panel = testing::sample_panel();
    const SampleModel below = testing::sample_panel({.below = 0.1});
    const SampleModel above = testing::sample_panel({.below = -0.1});
    SampleModel next_field = panel;
    for (const double y : {1.05, 1.75})
        next_field.elements.push_back({15, {next_field.node({3.2, y, 0}), next_field.node({6.4, y, 0})}, 101});
    SampleModel between = testing::sample_panel({.stiffeners = 1, .beyond = 2}); // on one line with those beside it
    // Removes the beams that begin inside the field and leaves those on either side. The one
    // beginning at x = 3.2 is past the limit of 3.1 and stays; beams in line with the field may
    // not make a stiffener of nothing.
    std::erase_if(between.elements, [&](const SampleModel::Element& e) {
        const double x = between.nodes[static_cast<std::size_t>(e.nodes[0])][0];
        return e.type == 15 && x > -0.1 && x < 3.1;
    });
    SampleModel off_the_line = panel;
    // The nodes from x = 2.0 to the far edge move by 2 mm, so the line ends beside where it began.
    // Moving only inner nodes, as beam_aside does by 3 mm, leaves the stiffener accepted.
    for (const std::size_t node : {23U, 24U, 25U, 26U}) off_the_line.nodes[node][1] += 0.002;
    SampleModel short_beams = panel; // at y = 1.05, from x = 0.8 to 1.6
    for (const int node : {29, 30}) short_beams.elements.push_back({15, {node, node + 1}, 101});
    // Makes one run of five beams, 2 m of the field's 3.2. That is told as a stiffener left out,
    // whereas the two beams before it are counted singly as strays.
    SampleModel cut_short = short_beams; // to x = 2.8
    for (const int node : {31, 32, 33}) cut_short.elements.push_back({15, {node, node + 1}, 101});
    SampleModel with_brackets = panel; // below both ends of each beam
    for (const double y : {0.7, 1.4, 2.1})
        for (const auto& [end, inner] : {std::pair{0.0, 0.4}, std::pair{3.2, 2.8}})
            with_brackets.elements.push_back({25,
                                              {with_brackets.node({end, y, 0}), with_brackets.node({inner, y, 0}),
                                               with_brackets.node({end, y, -0.4})},
                                              1});
    SampleModel uneven = panel; // nodes off the plane by less than the coordinate tolerance
    // The remainder runs through 0, 2, 4, 1, 3, so neighbouring nodes differ by up to 0.4 mm in
    // height.
    for (std::size_t n = 0; n < uneven.nodes.size(); ++n) uneven.nodes[n][2] = 1e-4 * static_cast<double>(n * 7 % 5);
    SampleModel leaning = with_wall(panel, {0, 1.05, 0}, {0.4, 0, 0}, 8, -0.2); // as below a cambered deck
    // Only the web's lower nodes lie below -0.1; they move by 0.01 over a height of 0.2, a slope
    // of 1 in 20.
    for (Vector& node : leaning.nodes)
        if (node[2] < -0.1) node[1] += 0.01;
    SampleModel with_gap = panel;
    // Index 66 comes after the 64 shells of the 8 by 8 mesh and is one of the beams. A gap of one
    // element does not end the stiffener.
    with_gap.elements.erase(with_gap.elements.begin() + 66);
    SampleModel askew = panel; // by 10 degrees
    // 0.176 is the tangent of 10 degrees. The nodes 36 to 44 are the row at y = 1.4, turned about
    // its middle at x = 1.6.
    for (std::size_t node = 36; node <= 44; ++node) askew.nodes[node][1] += 0.176 * (askew.nodes[node][0] - 1.6);
    SampleModel diagonal = testing::sample_panel({.stiffeners = 1});
    // With 9 nodes in a row, a step of 10 goes one to the right and one up: from node 0 to node
    // 80, the opposite corner.
    for (int k = 0; k < 8; ++k) diagonal.elements.push_back({15, {10 * k, 10 * k + 10}, 101});
    SampleModel node_aside = testing::sample_girder();
    node_aside.nodes[static_cast<std::size_t>(node_aside.node({2, 0.8, 0}))][0] += 0.003;
    SampleModel beam_aside = panel;
    for (const std::size_t node : {23U, 24U}) beam_aside.nodes[node][1] += 0.003;
    SampleModel pieces = with_wall(panel, {0.8, 1.05, 0}, {0.4, 0, 0}, 1, -0.2); // a web, and a beam from a stiffener
    pieces.elements.push_back({15, {pieces.node({1.2, 0.7, 0}), pieces.node({1.6, 0.8, 0})}, 101});
    SampleModel slot = testing::sample_girder(); // for a stiffener
    // The web's shell between y = 0.4 and 0.8. One model loses it altogether; the other has its
    // upper edge lowered by 0.2 m, which leaves a slot at the plating.
    const auto web = std::ranges::find_if(slot.elements, [&](const SampleModel::Element& e) {
        return e.geometry == 2 && slot.nodes[static_cast<std::size_t>(e.nodes[0])][1] == 0.4;
    });
    SampleModel no_web = slot;
    // The iterator belongs to slot, so its offset is used to find the same element in the copy.
    no_web.elements.erase(no_web.elements.begin() + (web - slot.elements.begin()));
    web->nodes[0] = slot.node({2, 0.4, -0.2});
    web->nodes[1] = slot.node({2, 0.8, -0.2});
    SampleModel cambered = testing::sample_panel({.columns = 32, .stiffeners = 0}); // by more than the tolerance
    cambered = with_wall(cambered, {0, 1.4, 0}, {0.1, 0, 0}, 32, -0.2);
    // Plating and web are raised together, by 0.02 m at mid-length and nothing at the ends. The
    // web leaves the plane of the corners, and only 6 of its 32 shells are told of.
    for (Vector& node : cambered.nodes) node[2] += 0.02 * (1 - (node[0] / 1.6 - 1) * (node[0] / 1.6 - 1));
    std::array<Vector, 4> beside_stiffener = panel_corners; // 5 mm off the first one
    // The stiffener at 0.7 then counts as the field's edge, which leaves two.
    beside_stiffener[0][1] = beside_stiffener[1][1] = 0.695;
    std::array<Vector, 4> clockwise = panel_corners;
    // Keeps the first corner and swaps the second with the last. The field then sees the plating
    // from its other side, and its x runs along the model's y, so the model's stiffeners are no
    // longer along it.
    std::ranges::reverse(clockwise.begin() + 1, clockwise.end());
    std::array<Vector, 4> round_girder = girder_corners;
    std::ranges::reverse(round_girder.begin() + 1, round_girder.end());
    const Vector along_x = {0.5, 0, 0};
    const Vector along_y = {0, 0.35, 0};
    // The side on which members stand decides which message a wall above gets. Beams in the
    // plating do not show a side, so the corners are doubted; beams that stand out below confirm
    // it, and the wall is merely left out.
    const char* const wrong_way = "1 girder(s) or stiffener(s) stand on the other side";
    const char* const wall = "1 wall(s) on the plating left out";
    const struct {
        const char* what;
        SampleModel model;
        std::array<Vector, 4> corners;
        const char* told; ///< the only warning; none when empty
        int stiffeners = 3;
    } cases[] = {
        {"stiffeners of the next field", next_field, panel_corners, ""},
        {"a field without stiffeners between two that have some", between, panel_corners, "", 0},
        {"a stiffener with a kink", off_the_line, panel_corners, "8 beam(s) or web(s) along the stiffener(s)", 2},
        {"short beams", short_beams, panel_corners, "2 beam(s) or web(s) along the stiffener(s)"},
        {"a stiffener that ends in the field", cut_short, panel_corners, "1 stiffener(s) left out"},
        {"brackets below the ends of beams", with_brackets, panel_corners, ""},
        {"an uneven plating", uneven, panel_corners, ""},
        {"webs that lean against the plating", leaning, panel_corners, "8 beam(s) or web(s) along the stiffener(s)"},
        {"a missing beam", with_gap, panel_corners, ""},
        {"a stiffener askew", askew, panel_corners, "8 beam(s) or web(s) along the stiffener(s)", 2},
        {"a stiffener from corner to corner", diagonal, panel_corners, "8 beam(s) or web(s) along the", 1},
        {"a girder with a node beside its line", node_aside, girder_corners, "", 0},
        {"a beam beside the line of its stiffener", beam_aside, panel_corners, ""},
        {"a bracket and an oblique beam", pieces, panel_corners, "2 beam(s) or web(s) along the stiffener(s)"},
        {"a slot in a girder's web", slot, girder_corners, "", 0},
        {"a girder without a web in a place", no_web, girder_corners, "", 0},
        {"a stiffener that leaves the plane", cambered, panel_corners, "6 beam(s) or web(s) along the", 0},
        {"the flange of a frame", with_wall(panel, {1.5, 0.35, 0}, {0.1, 0, 0}, 2, -2), panel_corners, ""},
        {"corners beside a stiffener", panel, beside_stiffener, "", 2},
        {"beams below", below, panel_corners, ""},
        {"beams above", above, panel_corners, ""},
        {"beams, clockwise corners", below, clockwise, "", 0},
        {"webs, clockwise corners", testing::sample_girder(), round_girder, wrong_way, 0},
        {"a wall above beams in the plating", with_wall(panel, {1.6, 0, 0}, along_y, 8), panel_corners, wrong_way},
        {"a wall above beams below", with_wall(below, {1.6, 0, 0}, along_y, 8), panel_corners, wall},
        {"a wall right above a stiffener", with_wall(below, {0, 1.4, 0}, {0.4, 0, 0}, 8), panel_corners, ""},
        {"a wall above a girder", with_wall(testing::sample_girder(), {0, 1.2, 0}, along_x, 8), girder_corners, wall,
         0},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        FoundField field(c.model, c.corners);
        const std::string told = field.database.messages();
        EXPECT_TRUE(testing::shows(told, c.told));
        // Counts the kinds of message, so that a case also fails when a second, unexpected kind
        // appears beside the right one.
        int kinds = 0;
        for (const char* warning : {"belong to none", "left out", "stand on the other side"})
            kinds += testing::shows(told, warning) ? 1 : 0;
        EXPECT_EQ(kinds, *c.told == '\0' ? 0 : 1) << told;
        // A wall that is left out is told without being a warning. Comparing pointers is enough,
        // since such cases took their text from this very variable.
        EXPECT_FALSE(c.told == wall && testing::shows(told, "WARNING: 1")) << told;
        EXPECT_TRUE(testing::shows(told, "Number of stiffeners           = " + std::to_string(c.stiffeners)));
    }
    // The kink of 2 mm that cost a stiffener above is accepted with wider tolerances, so all three
    // are found.
    FoundField field(off_the_line, panel_corners, {.angle = 0.02F, .parameter = 0.005F});
    EXPECT_TRUE(testing::shows(field.database.messages(), "Number of stiffeners           = 3"));
    // The tolerances outlive the field and would otherwise apply to tests that follow.
    model_tolerances() = {};
}

// The girder at x = 1.6 divides the panel into two fields, and the wall at y = 1.05 crosses both.
// It must be told once for the panel, not once for each field.
TEST(FoundField, TellsOnceWhatItsGirderFieldsLeaveOutAndWhatTheScopeLacks) {
    SampleModel model = with_wall(testing::sample_panel(), {1.6, 0, 0}, {0, 0.35, 0}, 8, -0.5); // a girder
    model = with_wall(model, {0, 1.05, 0}, {0.4, 0, 0}, 8);
    FoundField field(model, panel_corners);
    const std::string whole = field.database.messages();
    const std::size_t wall = whole.find("1 wall(s) on the plating left out");
    ASSERT_NE(wall, std::string::npos) << whole;
    // The phrase found begins with "1 wall(s)", nine characters, so a search from ten further on
    // can meet only another mention.
    EXPECT_EQ(whole.find("wall(s)", wall + 10), std::string::npos) << whole;
    EXPECT_TRUE(testing::shows(whole, "Number of girders              = 1"));
    EXPECT_FALSE(testing::shows(whole, "current scope")) << whole;

    const Mesh& mesh = current_mesh();
    // Tags with 1 what lies wholly in the plane z = 0 and with 0 the rest, so the girder's web and
    // the wall are the elements that fall out of scope 1.
    for (int e = 0; e < static_cast<int>(mesh.elements().size()); ++e) { // the plating and its beams
        const bool flat = std::ranges::all_of(mesh.nodes_of(e), [&](int n) { return mesh.node(n).at[2] == 0; });
        NamedField("ELE.TAG").put(mesh.element(e).record, flat ? 1 : 0);
    }
    scope_state() = 1;
    field.panel.name = "PLANE";
    EXPECT_TRUE(field.panel.create());
    scope_state() = -1;
    const std::string plane = field.database.messages();
    EXPECT_TRUE(testing::shows(plane, "1 girder(s) left out: they are not in the current scope."));
    // The stiffeners lie in the plane and remain in scope, so the lack may be told of the girder
    // alone.
    EXPECT_FALSE(testing::shows(plane, "stiffener(s) left out")) << plane;
}

} // namespace
} // namespace quav
