/*
 * Checks the loads that capacity models get from finite-element results, from the results file to
 * the stored load. Most tests change a sample model with known stresses, let LoadedField write and
 * read it, create a panel from its corners and make the loads, then compare these with numbers
 * that follow from stress, thickness and area. Members are found by name, such as PANELS1.1 or
 * PANELP1.1, and resultcases as "1", "2", "3" and the combination "10". Each test makes a database
 * of its own, but the steps within a test build on each other.
 */
#include "capacity/transfer/reduction.h"
#include "capacity/transfer/testing.h"
#include "command/testing.h"
#include "model/capacitymodel.h"
#include "model/modelload.h"
#include "platform/interrupts.h"

#include <csignal>
#include <gtest/gtest.h>
#include <map>

namespace quav {
namespace {

using testing::create_case;
using testing::expect_near;
using testing::girder_corners;
using testing::LoadedField;
using testing::Panel;
using testing::panel_corners;
using testing::Placement;
using testing::SampleModel;
using testing::SamplePanel;
using testing::Vector;

// Two panels on equal meshes, one in each superelement, must get equal loads although the second
// superelement lists its load cases in another order. Matching loads by position instead of load
// case would mix them up.
TEST(TransferredLoads, AreOfOneLoadCaseHoweverSuperelementsListThem) {
    SampleModel deck = testing::sample_panel();
    // A pressure of 1E4 times the number of the load case makes the cases differ, so a mixed-up
    // one shows. Combinations have parts and get no pressure of their own.
    for (SampleModel::Load& load : deck.loads)
        if (load.parts.empty()) load.pressure = 1e4 * load.load_case;
    SampleModel other = deck;
    other.in_ship.origin = {10, 0, 0};
    std::swap(other.loads[1], other.loads[3]);
    testing::ReadModel database;
    testing::save_models({deck, other}, "TWO.VQN");
    database.read("TWO");
    for (const int superelement : {2, 3}) {
        Panel panel;
        panel.name = superelement == 2 ? "A" : "B";
        // With nine nodes in a row and nine rows, 1 and 9 end the first row, 73 and 81 the last
        // one; 81 comes before 73 to go round the field.
        for (const int corner : {1, 9, 81, 73}) panel.nodes.insert(panel.nodes.end(), {superelement, corner});
        ASSERT_TRUE(panel.create()) << database.messages();
    }
    LoadedField::create_loads();
    for (const char* model : {"S1.2", "P1.1"})
        for (const char* resultcase : {"1", "2", "3", "10"}) {
            const int a = LoadedField::record(std::string("A") + model, resultcase);
            const int b = LoadedField::record(std::string("B") + model, resultcase);
            ASSERT_TRUE(a > 0 && b > 0) << model << " " << resultcase;
            const LoadValues expected = ModelLoad::read(a).parts[0].values;
            // Two loads without pressure would agree as well, so the first one must have some.
            EXPECT_NE(expected[plat], 0);
            expect_near(ModelLoad::read(b).parts[0].values, {expected.begin(), expected.end()});
        }
}

// Calls CMLRED directly, without a results file. The two edges across a direction are weighed by
// the size of their stress while the signs stay: for 50 and -100 this is 0.6 * -100 + 0.4 * 50 =
// -40.
TEST(TransferredLoads, CountTheEdgeWithTheStrongerStressMoreWhateverItsSign) {
    const struct {
        float first, second; ///< at the ends
        float load;          ///< 0.6 of the stronger and 0.4 of the other
    } cases[] = {{-320, -80, -224}, {-80, -320, -224}, {100, 50, 80}, {100, -50, 40}, {50, -100, -40}, {-50, -50, -50}};
    for (const auto& [first, second, expected] : cases) {
        SCOPED_TRACE(expected);
        ModelLoad load;
        load.parameters.fill({0, 1});
        auto& normal = load.parts[0].normal;
        // Edges 4 and 2 get the pair for x, edges 1 and 3 the same pair for y. As the stress does
        // not change along an edge, all four components must come out equal.
        normal[3] = normal[0] = {first, first}; // edges 4 and 2 lie across x, 1 and 3 across y
        normal[1] = normal[2] = {second, second};
        load.parts[0].shear.fill({0, 0});
        CMLRED(load, ModelType::PLT, {{{0, 0, 0}, {2, 0, 0}, {2, 1, 0}, {0, 1, 0}}});
        for (const LoadComponent c : {fx1, fx2, fy1, fy2}) EXPECT_NEAR(load.parts[0].values[c], expected, 1e-3) << c;
    }
}

// The same stresses must give the same loads for other meshes, shell types, result axes and
// positions in the ship. The expected numbers are thus shared by all cases, and a new case has to
// keep field size, thickness and stresses.
TEST(TransferredLoads, AreTheSameHoweverThePanelIsMeshedAndStands) {
    const double s = std::sqrt(0.5);
    struct {
        const char* what;
        SamplePanel panel{};
        double turned = 0;
        Placement within{};
        Placement in_ship{};
        bool long_ship = false;
        bool distorted = false; ///< nodes are moved along the lines of stiffeners and edges, the others anywhere
    } const cases[] = {
        {"flat"},
        {"result axes turned", {}, 30},
        {"result axes turned by a right angle", {}, 90},
        {"fine", {.columns = 16, .rows = 32}},
        {"shells of 8 nodes", {.shell = 28}},
        {"triangles", {.shell = 25}, 30},
        {"a mesh that goes on", {.beyond = 2}},
        {"beams below the plate", {.below = 0.1}},
        {"sloping", {.beyond = 2}, 30, Placement::along({1, 2, 3}, {s, 0, s}, {0, 1, 0})},
        {"a bulkhead", {}, 0, {}, Placement::along({5, 6, 7}, {1, 0, 0}, {0, 0, 1})},
        {"in a ship of 200 m", {.columns = 16, .rows = 16, .beyond = 1}, 0, {}, {}, true},
        {"one shell between stiffeners there", {.columns = 4, .rows = 4, .beyond = 1}, 0, {}, {}, true},
        {"distorted elements", {}, 30, {}, {}, false, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        SampleModel model = sample_panel(c.panel);
        model.turned = c.turned;
        model.within = c.within;
        model.in_ship = c.in_ship;
        // Columns strictly between the ends move in x, and odd rows move in y. Rows are 0.35 m
        // apart, so the even ones hold the edges and the stiffeners at 0.7, 1.4 and 2.1 m, which
        // stay straight. The division by 9 presumes the default mesh with nine nodes in a row.
        for (std::size_t n = 0; c.distorted && n < model.nodes.size(); ++n) {
            auto& [x, y, z] = model.nodes[n];
            const auto shift = 0.05 * std::sin(static_cast<double>(7 * n));
            if (x > 0.1 && x < 3.1) x += shift;
            if (n / 9 % 2 == 1) y += shift;
        }
        if (c.long_ship) {
            // One truss 200 m away stretches the model, and with its size grows the tolerance by
            // which places count as equal.
            const int far = model.node({200, 0, 0});
            model.elements.push_back({10, {far, model.node({200, 20, 0})}, 101});
        }
        LoadedField field(model);
        //                                               fx1         fx2         fy1      fy2      fxy
        expect_near(field.load("PANELS1.1", "1"), {-3.0000E6F, -3.0000E6F, -3.0E5F, -3.0E5F, 4.5E5F});
        // The stress across the plate's ends is -100E6 at y = 0 and falls by 20E6 per metre, so it
        // is -114E6 at the first stiffener. Times 0.015 + 0.00417 / 0.7 m, plating and stiffener
        // spread over 0.7 m, this makes -2.3891E6.
        expect_near(field.load("PANELS1.1", "2"), {-2.3891E6F, -2.3891E6F, -3.0E5F, -5.4E5F, 4.5E5F});
        expect_near(field.load("PANELS1.1", "3"), {-1.7604E6F, -1.7604E6F, 0, 0, 0});
        // Resultcase 10 is case 1 and half of case 2: -3.0000E6 - 0.5 * 2.3891E6 = -4.1946E6, and
        // for fy2 -3.0E5 - 0.5 * 5.4E5 = -5.7E5.
        expect_near(field.load("PANELS1.1", "10"), {-4.1946E6F, -4.1946E6F, -4.5E5F, -5.7E5F, 6.75E5F});
        expect_near(field.load("PANELP1.1", "1"), {-2.1473E6F, -2.1473E6F, -3.0E5F, -3.0E5F, 4.5E5F});
        // The plate between y = 0 and 0.7 has the stress of its own two sides, -100E6 and -114E6,
        // times 0.015 m, without a share of the stiffener.
        expect_near(field.load("PANELP1.1", "2"), {-1.5000E6F, -1.7100E6F, -3.0E5F, -5.4E5F, 4.5E5F});
        expect_near(field.load("PANELP1.1", "3"), {-1.2600E6F, -1.2600E6F, 0, 0, 0});
        expect_near(field.load("PANELP1.1", "10"), {-2.8973E6F, -3.0023E6F, -4.5E5F, -5.7E5F, 6.75E5F});
        // The stress is uniform over plating and beam, so it has no moment about their common
        // centroid and the beams' own 1E4 remains; case 10 has one and a half times as much.
        for (const char* stiffener : {"PANELS1.1", "PANELS1.2", "PANELS1.3"})
            for (const LoadComponent moment : {Mbend, Mbend1, Mbmid, Mbend2}) {
                EXPECT_NEAR(field.load(stiffener, "1")[moment], 1.0E4F, 20);
                EXPECT_NEAR(field.load(stiffener, "10")[moment], 1.5E4F, 30);
            }
    }
}

// Beams whose axis lies beside the plate add to their own moment that of the plating's force about
// the common centroid. Turning the panel over, reversing its corners or moving beams sideways must
// not change the result beyond that.
TEST(TransferredLoads, HaveTheMomentsOfBeamsBesideThePlate) {
    // The first edge now runs along y, so the beams along x cross it and are found as PANELG2
    // instead of PANELS1.2.
    const std::array<Vector, 4> clockwise = {panel_corners[0], panel_corners[3], panel_corners[2], panel_corners[1]};
    const Placement sloping = Placement::along({1, 2, 3}, {std::cos(0.3), 0.2, std::sin(0.3)}, {0.1, 1, 0});
    const struct {
        const char* what;
        Vector to_axis;
        float moment;
        float pressure;
        const char* member = "PANELS1.2";
        std::array<Vector, 4> corners = panel_corners;
        Placement within{};
        float of_beams = 1e4F;
        float of_plate = 2e4F;
    } cases[] = {
        {"below", {0, 0, -0.1}, 5.2725E4F, -2e4F},
        {"above: the same panel, turned over",
         {0, 0, 0.1},
         5.2725E4F,
         -2e4F,
         "PANELS1.2",
         panel_corners,
         {},
         -1e4F,
         -2e4F},
        {"below, with clockwise corners", {0, 0, -0.1}, 5.2725E4F, -2e4F, "PANELG2", clockwise},
        {"below and moved sideways", {0, 0.05, -0.1}, 5.2725E4F, -2e4F},
        {"moved sideways", {0, 0.02, 0}, 1.0E4F, -2e4F, "PANELS1.1", panel_corners, sloping},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        SampleModel model = testing::sample_panel({.below = 0.1});
        model.eccentricities = {c.to_axis};
        model.within = c.within;
        // Without a force in the beams the plating's force is left unbalanced about the centroid,
        // which is what makes the eccentricity show in the moment.
        for (SampleModel::Load& load : model.loads) load.beam_force = false, load.beam_moment = c.of_beams;
        model.loads[1].pressure = c.of_plate;
        LoadedField field(model, c.corners);
        const LoadValues values = field.load(c.member, "1");
        for (const LoadComponent moment : {Mbend, Mbend1, Mbmid, Mbend2}) EXPECT_NEAR(values[moment], c.moment, 3);
        EXPECT_NEAR(values[plat], c.pressure, 1);
        EXPECT_NEAR(field.load("PANELP1.1", "1")[plat], c.pressure, 1);
        EXPECT_FALSE(testing::shows(field.database.messages(), "other side"));
    }
}

// Stiffeners stay 0.1 m below the plate while a girder moves from below to above it. The sign of
// the pressure must agree between plates, whole panels and stiffeners as long as the members stand
// on one side.
TEST(TransferredLoads, HaveTheSamePressureOnPlatesAndTheirMembersWhereverTheCornersBegin) {
    SampleModel model = testing::sample_panel({.below = 0.1});
    // This is the second eccentricity, which the girder's beams name by 2; the loop below sets its
    // height anew before each file is written.
    model.eccentricities.push_back({0, 0, 0});
    for (int row = 0; row < 8; ++row) model.elements.push_back({15, {9 * row + 4, 9 * row + 13}, 101, 2}); // at x = 1.6
    model.loads[1].pressure = 2e4;
    // Seen from above these corners run clockwise, but the first edge still lies along x, so
    // stiffeners and girder keep their roles and names.
    const std::array<Vector, 4> clockwise = {panel_corners[3], panel_corners[2], panel_corners[1], panel_corners[0]};
    for (const double girder : {-0.2, 0.0, 0.2}) // how far above the plate it runs
        for (const auto& corners : {panel_corners, clockwise}) {
            SCOPED_TRACE(girder);
            model.eccentricities[1][2] = girder;
            LoadedField field(model, corners, "API");
            EXPECT_NEAR(field.load("PANELS2.1", "1")[plat], -2e4F, 1);
            // With the girder above and the stiffeners below, the members give no common side.
            // Plates and whole panels then follow the direction of the corners, whereas the
            // stiffener keeps to its own side.
            const float as_corners_run = corners == clockwise ? 2e4F : -2e4F;
            for (const char* name : {"PANELP1.2", "PANELO"})
                EXPECT_NEAR(field.load(name, "1")[plat], girder > 0 ? as_corners_run : -2e4F, 1) << name;
        }
}

// A far truss makes the tolerance grow while the field is 0.5 m wide and its stiffeners stand
// 0.125 m apart. Neighbours must not be taken for one another then.
TEST(TransferredLoads, AreTheSameInANarrowFieldOfALongShip) {
    SampleModel model = testing::sample_panel();
    for (Vector& node : model.nodes) node[1] *= 0.5 / 2.8;
    const std::array<Vector, 4> corners = {{{0, 0, 0}, {3.2, 0, 0}, {3.2, 0.5, 0}, {0, 0.5, 0}}};
    std::map<std::string, LoadValues> alone;
    for (const bool in_ship : {false, true}) {
        const int far = in_ship ? model.node({380, 0, 0}) : 0;
        if (in_ship) model.elements.push_back({10, {far, model.node({380, 20, 0})}, 101});
        LoadedField field(model, corners);
        for (const char* name : {"PANELS1.1", "PANELS1.3", "PANELP1.2", "PANELP1.4"})
            for (const char* resultcase : {"1", "2", "10"}) {
                const LoadValues values = field.load(name, resultcase);
                // The first round, without the ship, inserts its values; the second finds them
                // there, so `fresh` is false and the two are compared.
                const auto [first, fresh] = alone.try_emplace(std::string(name) + resultcase, values);
                if (!fresh) expect_near(values, {first->second.begin(), first->second.end()});
            }
    }
}

// The superelement's x axis points backwards in the ship, at 3.2 - x. Shear changes its sign and
// fy1 and fy2 of case 2 change places, while pressure and moments stay as they are.
TEST(TransferredLoads, AreThoseOfAMirrorImageInAMirroredSuperelement) {
    SampleModel model = testing::sample_panel({.below = 0.1});
    model.in_ship = {{3.2, 0, 0}, {{{-1, 0, 0}, {0, 1, 0}, {0, 0, 1}}}};
    model.loads[1].pressure = 2e4;
    // Counterclockwise from the corner that is the first one in the ship
    LoadedField field(model, {panel_corners[1], panel_corners[0], panel_corners[3], panel_corners[2]});
    expect_near(field.load("PANELS1.2", "1"), {-3.0000E6F, -3.0000E6F, -3.0E5F, -3.0E5F, -4.5E5F});
    expect_near(field.load("PANELS1.1", "2"), {-2.3891E6F, -2.3891E6F, -5.4E5F, -3.0E5F, -4.5E5F});
    EXPECT_NEAR(field.load("PANELS1.2", "1")[plat], -2.0E4F, 1);
    for (const LoadComponent moment : {Mbend, Mbend1, Mbmid, Mbend2})
        EXPECT_NEAR(field.load("PANELS1.2", "1")[moment], 1.0E4F, 20);
}

// Follows the pressure into the loads and on into the moments of a stiffener, for several shapes
// of the moment diagram. The shape is read when loads are made, so create_loads must run after
// each change to the stiffener.
TEST(TransferredLoads, HaveTheLateralPressureAndItsMoments) {
    SampleModel model = testing::sample_panel();
    model.loads[1].pressure = 2e4;
    model.loads[3].pressure = 3e4;
    // Case 3 presses on the last 0.4 m alone, yet the load must have the full pressure and no
    // average over the length.
    model.loads[3].pressed_beyond = 2.8;
    LoadedField field(model);
    for (const char* name : {"PANELP1.1", "PANELS1.1"}) {
        EXPECT_NEAR(field.load(name, "1")[plat], -2.0E4F, 1);
        EXPECT_NEAR(field.load(name, "3")[plat], -3.0E4F, 1); // the largest, at one end
        EXPECT_EQ(field.load(name, "2")[plat], 0);
        // Without pressure the value is 0 and also marked as not given, which tells it apart from
        // a pressure of 0 that somebody typed.
        EXPECT_EQ(ModelLoad::read(field.record(name, "2")).given[plat], false);
        EXPECT_EQ(ModelLoad::read(field.record(name, "10")).given[plat], true); // it consists of both
    }
    // Parts of q L^2 at the ends and in the middle
    const struct {
        // Shape 5 takes its parts from the stiffener's own record, the -0.03 and 0.1 written
        // below; the others have fixed ones.
        float shape, end, middle;
    } cases[] = {{1, -1 / 12.0F, 1 / 8.0F}, {4, 0, 1 / 8.0F}, {5, -0.03F, 0.1F}, {2, -1 / 12.0F, 1 / 24.0F}};
    const int stiffener = NamedField("BCM.NAME").find("PANELS1.1");
    NamedField("BCM.PAN").put(stiffener, std::array{3.2F, 0.6F, 0.8F, 0.015F, 0.015F, 0.0F}); // 0.7 on an average
    // This is -143360. A clamped end has -1/12 of it, +11947, which with the beams' 1E4 makes
    // 21947; 1/8 in the middle makes 1E4 - 17920 = -7920.
    const float q = -2.0E4F * 0.7F * 3.2F * 3.2F;
    // Case 1 less twice case 2 turns the beams' moment to -1E4, while the pressure of case 1
    // stays, as case 2 has none.
    create_case("LESS", {"1", "2"}, {1, -2});
    for (const auto& [shape, end, middle] : cases) {
        // The first number switches the factors at the end, 3 and 3, off: the moments below come
        // out unscaled.
        NamedField("BCM.ACM").put(stiffener, std::array{0.0F, shape, -0.03F, 0.1F, -0.03F, 3.0F, 3.0F});
        field.create_loads();
        const LoadValues values = field.load("PANELS1.1", "1");
        EXPECT_NEAR(values[Mbend1], 1.0E4F + end * q, 3) << shape;
        EXPECT_NEAR(values[Mbmid], 1.0E4F + middle * q, 3) << shape;
        EXPECT_NEAR(values[CMend2], end * q, 1) << shape;
    }
    // The loop ended with shape 2, whose ends have 21947 against 4027 in the middle, so the
    // largest moment is that of an end.
    EXPECT_EQ(field.load("PANELS1.1", "1")[Mbend], field.load("PANELS1.1", "1")[Mbend1]);
    // The middle has -1E4 - 5973 = -15973 and the ends -1E4 + 11947 = 1947, so the middle wins by
    // size and keeps its sign.
    EXPECT_NEAR(field.load("PANELS1.1", "LESS")[Mbend], -1.0E4F + q / 24, 3) << "largest in the middle now";
    // The factors count in a scaled combination.
    NamedField("BCM.ACM").put(stiffener, std::array{1.0F, 2.0F, 0.0F, 0.0F, 0.0F, 3.0F, 0.5F});
    field.create_loads();
    // The first factor, 3, multiplies the moment of the beams and the second, 0.5, that of the
    // pressure: 3E4 + 0.5 * 11947 = 35973.
    EXPECT_NEAR(field.load("PANELS1.1", "1")[Mbend1], 3.0E4F - q / 24, 3);
}

// Trusses carry no bending, so there is no moment until the stiffener is given a shape for that of
// the pressure. Then the pressure's part is the whole moment.
TEST(TransferredLoads, OfTrussesHaveTheMomentsOfThePressureAlone) {
    SampleModel model = testing::sample_panel();
    for (SampleModel::Element& e : model.elements)
        if (e.type == 15) e.type = 10;
    model.loads[1].pressure = 2e4;
    LoadedField field(model);
    EXPECT_FALSE(ModelLoad::read(field.record("PANELS1.2", "1")).given[Mbend]);
    CapacityModel stiffener = CapacityModel::read(NamedField("BCM.NAME").find("PANELS1.2"));
    // The envelope has 1/8 in the middle and -1/12 at the ends, so the largest, -17920, is that of
    // the middle.
    stiffener.correction.shape = MomentShape::envelope;
    stiffener.write();
    field.create_loads();
    EXPECT_TRUE(ModelLoad::read(field.record("PANELS1.2", "1")).given[Mbend]);
    const LoadValues values = field.load("PANELS1.2", "1");
    const float q = -2.0E4F * 0.7F * 3.2F * 3.2F;
    EXPECT_NEAR(values[Mbend], q / 8, 1);
    EXPECT_NEAR(values[Mbend1], -q / 12, 1);
    EXPECT_NEAR(values[Mbmid], q / 8, 1);
}

// Mbend follows the three moments along the member until it is typed itself; from then on it
// stays. The four changes build on each other, so their order matters.
TEST(TransferredLoads, ChangedByHandHaveTheLargestOfTheirMomentsUntilTheUserGivesAnother) {
    SampleModel model = testing::sample_panel();
    // The computed moment is far larger than any typed below, so one that was left over would show
    // up as the largest.
    model.loads[1].beam_moment = 1.5e5;
    LoadedField field(model);
    const auto change = [&](const std::vector<Text<8>>& names, const std::vector<float>& values) {
        testing::type_load("CHANGE", "PANEL*", "1", names, values);
        return field.load("PANELS1.2", "1")[Mbend];
    };
    EXPECT_EQ(change({"Mbend1", "Mbmid", "Mbend2"}, {1E3F, -3E3F, 2E3F}), -3E3F);
    // The ends keep 1E3 and 2E3 from the change before, and the middle no longer beats them, so
    // Mbend goes over to the second end.
    EXPECT_EQ(change({"Mbmid"}, {-1E3F}), 2E3F);
    // Mbend is given in the same change and wins, though the middle has the larger -6E3.
    EXPECT_EQ(change({"Mbend", "Mbmid"}, {5E3F, -6E3F}), 5E3F);
    EXPECT_EQ(change({"Mbmid"}, {-1E3F}), 5E3F);
}

TEST(TransferredLoads, HaveThePressureOfThePlaceWhereItIsLargest) {
    for (const int shell : {24, 25, 28}) {
        SampleModel model = testing::sample_panel({.shell = shell});
        model.loads[1].pressure = 1e4;
        // Multiplies the pressure at each node of an element's record by x + y of that node. The
        // record's numbers of elements begin at 1, the model's list at 0.
        model.damage = [&](const std::string& group, std::vector<double>& record) { // grows with x and y
            if (group != "BEUSLO") return;
            const std::vector<int>& nodes = model.elements[static_cast<std::size_t>(record[5]) - 1].nodes;
            for (std::size_t i = 0; i < nodes.size(); ++i) {
                const Vector& at = model.nodes[static_cast<std::size_t>(nodes[i])];
                record[9 + i] *= at[0] + at[1];
            }
        };
        LoadedField field(model);
        // The largest is found at 0.95 of both sides, x = 3.04 and y = 0.665, not on the edge
        // itself, which makes -37050 for each type of shell.
        EXPECT_NEAR(field.load("PANELP1.1", "1")[plat], -1e4F * (3.04F + 0.665F), 5) << shell; // near the third corner
    }
}

// The field is 6.4 m long and each superelement covers one half of it. Edges in different
// superelements are weighed against each other, and stress, truss area and pressure are twice as
// high in the second.
TEST(TransferredLoads, AreThoseOfAllSuperelementsInAField) {
    SampleModel first = testing::sample_panel();
    first.loads[1].pressure = 1e4;
    for (SampleModel::Element& e : first.elements) e.type = e.type == 15 ? 10 : e.type; // trusses
    SampleModel second = first;                                                         // where all is twice as high
    second.sections[0].properties[0] *= 2;
    second.loads[1].pressure = 2e4;
    second.loads[1].stress = [](const Vector&) { return std::array{-286.3e6, -40e6, 0.0, 0.0, 0.0, 0.0}; };
    second.in_ship.origin = {3.2, 0, 0};
    testing::ReadModel database;
    testing::save_models({first, second}, "TWO.VQN");
    database.read("TWO");
    Panel panel;
    // Pairs of superelement and node: the first and last corner lie in superelement 2, the second
    // and third in 3.
    panel.nodes = {2, 1, 3, 9, 3, 81, 2, 73};
    ASSERT_TRUE(panel.create()) << database.messages();
    LoadedField::create_loads();
    const LoadValues values = ModelLoad::read(LoadedField::record("PANELP1.1", "1")).parts[0].values;
    EXPECT_NEAR(values[fx1], -143.15E6F * 0.015F * (0.4F + 0.6F * 2), 60);
    // A step from 1 to 2 in the middle has the mean 1.5. The straight line with the same moment
    // departs from it by 0.75 at the ends, hence 0.75 and 2.25.
    EXPECT_NEAR(values[fy1], -3E5F * 0.75F, 20); // straight, with the mean and the moment of 1 and 2
    EXPECT_NEAR(values[fy2], -3E5F * 2.25F, 20);
    EXPECT_NEAR(values[plat], -2e4F, 1);
    const float area = 4.17E-3F / 0.7F; // in a width of 1 m
    // The stronger end has twice the stress on twice the truss area, so the factor 2 appears both
    // before the sum and within it.
    EXPECT_NEAR(ModelLoad::read(LoadedField::record("PANELS1.2", "1")).parts[0].values[fx1],
                -143.15E6F * (0.4F * (0.015F + area) + 0.6F * 2 * (0.015F + 2 * area)), 100);
}

// Loads are read from the file anew at each command. A file that cannot be read leaves the old
// loads in place, and a resultcase whose pressures cannot be read loses its load, while other
// resultcases keep theirs.
TEST(TransferredLoads, FollowAFileThatIsWrittenAnewAndNeedItsPressures) {
    SampleModel model = testing::sample_panel();
    model.loads[1].pressure = 2e4;
    LoadedField field(model);
    model.loads[1].pressure = 3e4;
    // Stands for a file that is still being written: the command must leave the earlier pressure
    // of 2E4 alone.
    testing::write_file("MODEL.VQN", "as an analysis begins it");
    field.create_loads();
    EXPECT_NEAR(field.load("PANELP1.1", "1")[plat], -2.0E4F, 1);
    model.save("MODEL.VQN");
    field.create_loads();
    EXPECT_NEAR(field.load("PANELP1.1", "1")[plat], -3.0E4F, 1);

    // Resultcase 1 loses the record of its pressures: its length, result number, 0 and two load cases, 1 and again 1
    std::string content = testing::content("MODEL.VQN");
    const std::array<float, 10> record = {10, 2, 0, 2, 1, 1.5F, 0, 1, 1, 0};
    const std::size_t at = content.find({reinterpret_cast<const char*>(record.data()), sizeof record});
    // Without this check a record that is not found would make the replacement throw and hide the
    // reason.
    ASSERT_NE(at, std::string::npos);
    // Zeroes the four bytes of the record's length and keeps the size of the file, so all later
    // records stay where they are.
    content.replace(at, 4, 4, '\0');
    testing::write_file("MODEL.VQN", content);
    field.create_loads();
    EXPECT_EQ(field.record("PANELP1.1", "1"), -1);
    EXPECT_EQ(field.load("PANELP1.1", "2")[plat], 0);
}

// Imaginary stresses are half of the real ones, and so must be each component of the load, even
// with turned result axes. A wave has nothing in the fixed part, where a static resultcase keeps
// its loads.
TEST(TransferredLoads, HaveTheImaginaryPartOfAWave) {
    SampleModel model = testing::sample_panel();
    model.turned = 30;
    for (const std::size_t wave : {1U, 2U}) {
        model.loads[wave].imaginary = 0.5;
        model.loads[wave].pressure = 2e4;
    }
    LoadedField field(model);
    const auto load = [&](const char* name, const char* resultcase) {
        return ModelLoad::read(field.record(name, resultcase)).parts;
    };
    for (const char* name : {"PANELP1.1", "PANELS1.1"}) {
        const auto [fixed, real, imaginary] = load(name, "2");
        EXPECT_EQ(fixed.values, LoadValues{});
        // The sixth letter tells plates from stiffeners, whose first edge has -100E6 * 0.015 and
        // -114E6 * 0.020957.
        const float fx = name[5] == 'P' ? -1.5000E6F : -2.3891E6F;
        EXPECT_NEAR(real.values[fx1], fx, 60);
        for (const LoadComponent c : {fx1, fx2, fy2, fxy, plat, Mbmid, Mbend})
            EXPECT_NEAR(imaginary.values[c], real.values[c] / 2, 10);
        EXPECT_NEAR(real.values[plat], -2.0E4F, 1);
    }
    // A static combination keeps the real part.
    EXPECT_NEAR(load("PANELP1.1", "10")[0].values[fx1], -2.8973E6F, 60);
}

// A girder whose web is made of shells, with a flange of shells, beams or trusses, gets its force
// from plating, web and flange together.
TEST(TransferredLoads, AreThoseOfAGirderOfShells) {
    constexpr int shells = 24, beams = 15, trusses = 10;
    for (const int flange : {shells, beams, trusses}) {
        SCOPED_TRACE(flange);
        SampleModel model = testing::sample_girder(flange != shells);
        for (SampleModel::Element& e : model.elements)
            if (e.type == beams) e.type = flange;
        LoadedField field(model, girder_corners);
        const LoadValues values = field.load("PANELG1", "1");
        // -80E6 times 0.012 m of plating and 0.009 m2 of web (0.5 by 0.01) and flange (0.004), the
        // latter spread over 2 m: 0.012 + 0.0045 = 0.0165.
        EXPECT_NEAR(values[fy1], -1.32E6F, 20);
        EXPECT_NEAR(values[fy2], -1.32E6F, 20);
        // The stress is uniform, so only a flange of beams brings a moment, the one that the beams
        // have themselves.
        for (const LoadComponent moment : {Mbend1, Mbmid, Mbend2})
            EXPECT_NEAR(values[moment], flange == beams ? 1.0E4F : 0, 10);
    }
    {
        SampleModel model = testing::sample_girder();
        model.loads[0].stress = [](const Vector& at) {
            return std::array{0.0, -80e6 + 20e6 * at[1], 0.0, 0.0, 0.0, 0.0}; // 0.4 of it at the other end
        };
        // The ends have -80E6 and -32E6; 0.6 and 0.4 of them make -60.8E6, times 0.0165 m.
        EXPECT_NEAR(LoadedField(model, girder_corners).load("PANELG1", "1")[fy1], -1.0032E6F, 1000);
        // As the stiffener of a field that begins at the next corner
        std::array<Vector, 4> next = girder_corners;
        // Beginning at the next corner turns the girder into a stiffener, so its force moves from
        // fy1 to fx1 with the same value.
        std::ranges::rotate(next, next.begin() + 1);
        EXPECT_NEAR(LoadedField(model, next).load("PANELS1.1", "1")[fx1], -1.0032E6F, 1000);
    }
    // Bent: the stress runs from -80E6 in the plating to 0 in the flange, and to twice that at the other end, in a wave
    // with half of it as imaginary part.
    SampleModel model = testing::sample_girder();
    model.loads[0].stress = [](const Vector& at) {
        return std::array{0.0, -80e6 * (1 + 2 * at[2]) * (1 + at[1] / 2.4), 0.0, 0.0, 0.0, 0.0};
    };
    model.loads[0].imaginary = 0.5;
    model.thicknesses.insert(model.thicknesses.end(), {0.008, 0.016}); // beside the girder: 0.5 and 1 m
    for (SampleModel::Element& e : model.elements)
        if (e.geometry == 1) e.geometry = model.nodes[static_cast<std::size_t>(e.nodes[0])][0] < 1.9 ? 4 : 5;
    LoadedField field(model, {{{1, 0, 0}, {4, 0, 0}, {4, 2.4, 0}, {1, 2.4, 0}}});
    const auto [fixed, real, imaginary] = ModelLoad::read(field.record("PANELG1", "1")).parts;
    // The plating has 0.5 * 0.008 + 1 * 0.016 m2 and the web counts by half, 0.0025, as its stress
    // falls to 0. The flange has none. The sum is spread over 1.5 m.
    EXPECT_NEAR(real.values[fy1], (0.4F + 0.6F * 2) * -80E6F * (0.5F * 0.008F + 0.016F + 0.0025F) / 1.5F, 500);
    // At the first end, the plating's 1.6E6 acts 0.11207 m from the centroid, a moment of 179310;
    // the web takes 10920 off, which leaves 168390. The stress grows evenly to twice that at the
    // other end.
    for (const auto& [moment, factor] : {std::pair(Mbend1, 1.0F), {Mbmid, 1.5F}, {Mbend2, 2.0F}})
        EXPECT_NEAR(real.values[moment], factor * 1.68391E5F, 200);
    for (const LoadComponent c : {LoadComponent(fy1), LoadComponent(Mbend1), LoadComponent(Mbmid)})
        EXPECT_NEAR(imaginary.values[c], real.values[c] / 2, 10);
}

// The web has no plain thickness but a layered one: a plate and stiffeners, whose area counts
// spread over their spacing. Several records have to be followed for that, from the layers to
// plate, stiffeners and spacing.
TEST(TransferredLoads, HaveTheForcesOfAllLayersOfAWeb) {
    using testing::operator+;
    using testing::operator*;
    SampleModel model = testing::sample_girder(true);
    constexpr int layered = 9; // no thickness of the file
    for (SampleModel::Element& e : model.elements) {
        if (e.geometry != 2) continue;
        std::vector<int> ring; // with nodes within the sides
        for (std::size_t i = 0; i < 4; ++i) {
            // Copies, not references: model.node adds a node when there is none at that place,
            // which may move the list.
            const Vector a = model.nodes[static_cast<std::size_t>(e.nodes[i])];
            const Vector b = model.nodes[static_cast<std::size_t>(e.nodes[(i + 1) % 4])];
            ring.insert(ring.end(), {e.nodes[i], model.node(0.5 * (a + b))});
        }
        e = {28, ring, layered};
    }
    model.damage = [](const std::string& group, std::vector<double>& record) {
        // The model writes these elements as type 28; their number is changed to 35 in both
        // groups, so that the elements and their result points agree.
        if ((group == "GELMNT1" || group == "RDPOINTS") && record[group == "GELMNT1" ? 3 : 4] == 28)
            record[group == "GELMNT1" ? 3 : 4] = 35;
    };
    testing::ResultsFileWriter file({}, model.damage);
    file.result_set(1);
    file.group("HIERARCH", 1);
    file.record({1, 1, 1, 1, 0, 0, 0});
    model.write(file);
    // A plate of 10 mm, and stiffeners of 40 cm2 every 0.4 m. Numbers of 99 belong to lists that nobody reads.
    file.group("GSLAYER", 21);
    file.record({layered, 2, 5, 6});
    file.group("GSLPLATE", 21);
    file.record({5, 0, 0, 1, 99, 99, 2});
    file.group("GSLSTIFF", 21);
    file.record({6, 0, 0, 1, 99, 2, 101, 99, 7});
    file.group("GSEPSPEC", 21);
    file.record({7, 1, 99, 99, 99, 0.4});
    testing::ReadModel database;
    file.save("LAYERS.VQN");
    database.read("LAYERS");
    Panel panel;
    for (const Vector& corner : girder_corners) panel.nodes.insert(panel.nodes.end(), {1, model.node(corner) + 1});
    ASSERT_TRUE(panel.create()) << database.messages();
    LoadedField::create_loads();
    // 0.01 m of plate and 0.004 m2 every 0.4 m, another 0.01 m.
    EXPECT_NEAR(CapacityModel::read(NamedField("BCM.NAME").find("PANELG1")).girder.tw, 0.02F, 1e-6F);
    const int load = LoadedField::record("PANELG1", "1");
    ASSERT_NE(load, -1) << database.messages();
    // The web of 0.5 m has 0.01 m2 now and the flange 0.004; over 2 m with 0.012 m of plating this
    // makes 0.019 m.
    EXPECT_NEAR(ModelLoad::read(load).parts[0].values[fy1], -80E6F * (0.012F + (0.5F * 0.02F + 0.004F) / 2), 20);
}

/// A deck of 5 by 2 m in which nothing is like its neighbour: a girder at x = 2, stiffeners at y = 0.8, four
/// thicknesses. Both run below the plate. In load case 2 they carry no force.
SampleModel uneven_deck() {
    // Thicknesses go with the quarter: 10 and 12 mm before and after the girder for y below 0.8,
    // 14 and 18 mm above. Each wrong choice of plate, end or neighbour thus changes a number.
    SampleModel m;
    m.thicknesses = {0.010, 0.012, 0.014, 0.018};
    m.sections = testing::sample_panel().sections;
    m.sections.push_back({"GIORH",
                          {0.5, 0.012, 0.2, 0.02, 0.1, 0.01, 1, 1, 0, 0, 0},
                          {0.01064, 1e-6, 4e-4, 1e-5, 0, 1e-4, 1e-3, 1e-4, 5e-3, 5e-3, 0, 0, 1e-3, 1e-4}});
    m.eccentricities = {{0, 0, -0.1}, {0, 0, -0.2}};
    m.directions = {{0, 0, -1}}; // the girder's section stands on its head: its top flange is the free one
    m.middle_points = true;
    const std::array<double, 5> x = {0, 1, 2, 3.5, 5};
    const std::array<double, 3> y = {0, 0.8, 2};
    for (std::size_t row = 0; row < 2; ++row) {
        for (std::size_t i = 0; i < 4; ++i) {
            const Vector a = {x[i], y[row], 0}, b = {x[i + 1], y[row], 0};
            const Vector c = {x[i + 1], y[row + 1], 0}, d = {x[i], y[row + 1], 0};
            m.elements.push_back(
                {24, {m.node(a), m.node(b), m.node(c), m.node(d)}, 1 + (i < 2 ? 0 : 1) + 2 * static_cast<int>(row)});
            if (row == 0) m.elements.push_back({15, {m.node(d), m.node(c)}, 101, 1});
        }
        m.elements.push_back({15, {m.node({2, y[row], 0}), m.node({2, y[row + 1], 0})}, 102, 2, false, 1});
    }
    for (SampleModel::Element& e : m.elements) // the last plate, and the stiffener in the second girder field
        e.mild = e.geometry == 4 || (e.geometry == 101 && m.nodes[static_cast<std::size_t>(e.nodes[0])][0] > 1.9);
    for (const int load_case : {1, 2})
        m.loads.push_back({.load_case = load_case,
                           .stress =
                               [](const Vector& v) {
                                   return std::array{
                                       -100e6 + 10e6 * v[0] - 20e6 * v[1], -30e6 + 4e6 * v[0], 0.0, 20e6, 0.0, 0.0};
                               },
                           .bending = 10e6,
                           .beam_moment = 1e4,
                           .beam_force = load_case == 1});
    return m;
}

// Plate 2.1 can be followed by hand: 12 mm thick, with -80E6 at x = 2 and -50E6 at x = 5 along y =
// 0. Then fx1 is (0.6 * -80E6 + 0.4 * -50E6) * 0.012 = -816000, and fy1 is -22E6 * 0.012 =
// -264000.
TEST(TransferredLoads, AreThoseOfASecondComputation) {
    LoadedField field(uneven_deck(), {{{0, 0, 0}, {5, 0, 0}, {5, 2, 0}, {0, 2, 0}}});
    struct {
        const char* model;
        const char* resultcase;
        std::vector<float> stresses; // fx1, fx2, fy1, fy2, fxy
        std::vector<float> moments;
    } const expected[] = {
        {"PANELG1", "1", {-1090752, -2053248, -390512, -390512, 277780}, {8127.5, 7816, 7816}},
        {"PANELG1", "2", {-770496, -1973184, -296880, -296880, 277780}, {42052, 44986, 44986}},
        {"PANELS1.1", "1", {-1823960, -1823960, -372000, -272800, 242670}, {10866, 10866, 10866}},
        {"PANELS2.1", "1", {-1706280, -1706280, -343200, -156000, 303000}, {10962, 10962, 10962}},
        {"PANELS2.1", "2", {-1356000, -1356000, -343200, -156000, 303000}, {42545, 37614, 32684}},
        {"PANELP1.2", "1", {-1512000, -1848000, -420000, -308000, 280000}, {}},
        {"PANELP2.1", "1", {-816000, -1008000, -264000, -120000, 240000}, {}},
    };
    for (const auto& e : expected) {
        SCOPED_TRACE(std::string(e.model) + ' ' + e.resultcase);
        const LoadValues values = field.load(e.model, e.resultcase);
        expect_near(values, e.stresses);
        for (std::size_t i = 0; i < e.moments.size(); ++i) EXPECT_NEAR(values[member_moments[i]], e.moments[i], 5);
    }
    const auto model = [](const char* name) { return CapacityModel::read(NamedField("BCM.NAME").find(name)); };
    EXPECT_NEAR(model("PANELG1").girder.bf, 0.2F, 1e-6F);
    EXPECT_EQ(model("PANELG1").girder.plate_fy, 2.35E8F); // the last plate's
    EXPECT_NEAR(model("PANELS2.1").lateral_support, 3, 1e-4F);
    const std::vector<float> sections = NamedField("CMA.STF.SEC").reals(NamedField("CMA.NAME").find("PANEL"));
    EXPECT_NEAR(sections[6], 2, 1e-4F); // the length of the first stiffener, and of the next one
    // Each stiffener takes 14 numbers in this list, and the seventh is its length.
    EXPECT_NEAR(sections[14 + 6], 3, 1e-4F);
    EXPECT_NEAR(model("PANELS2.1").thickness_after, 0.018F, 1e-6F);
    for (const char* name : {"PANELG1", "PANELS1.1", "PANELP1.2", "PANELP2.1"})
        EXPECT_EQ(model(name).material.fy, 3.55E8F) << name;
    for (const char* name : {"PANELS2.1", "PANELP2.2"}) EXPECT_EQ(model(name).material.fy, 2.35E8F) << name;
}

// Thickness is given at the nodes, from 10 mm at x = 0 to 20 mm at x = 3.2. The force must use
// that of the edge, not an average of the shell or of the plate.
TEST(TransferredLoads, TakeTheThicknessWhereTheEdgeRuns) {
    SampleModel model = testing::sample_panel();
    model.thicknesses.clear();
    for (int i = 0; i <= 8; ++i) model.thicknesses.push_back(0.01 + i * 0.01 / 8);
    for (SampleModel::Element& e : model.elements)
        if (e.type == 24)
            for (const int n : e.nodes) e.geometries.push_back(n % 9 + 1); // thicker towards +x
    model.loads[1].stress = [](const Vector&) { return std::array{-100e6, 0.0, 0.0, 0.0, 0.0, 0.0}; };
    LoadedField field(model);
    // The stress is the same at both ends, so the thicker one has the greater force, 100E6 * 0.02,
    // and gets the 0.6.
    EXPECT_NEAR(field.load("PANELP1.1", "1")[fx1], -0.6F * 2.0E6F - 0.4F * 1.0E6F, 100);
    // The mean of the first column of shells, whose nodes have 10 and 11.25 mm.
    EXPECT_NEAR(CapacityModel::read(NamedField("BCM.NAME").find("PANELP1.1")).thickness, 0.010625F,
                1e-6F); // thinnest shell
}

// The flange lies 0.15 m below the plating. Taking the one for the other would change the sum,
// which is 0.012 + (0.15 * 0.01 + 0.004) / 2 = 0.01475 m times -80E6.
TEST(TransferredLoads, TakeNoPlatingForTheFlangeOfALowGirder) {
    // In a long ship the one lies within the model's tolerance of the other.
    SampleModel low = testing::sample_girder(false, 2, 0.15);
    low.sections = {{"GBARM", {0.02, 0.2, 0.2, 1, 1, 0, 0}, {4e-3, 5e-7, 1.33333e-7, 1.33333e-5, 0}}};
    low.elements.push_back({15, {low.node({200, 0, 0}), low.node({200, 20, 0})}, 101});
    LoadedField field(low, girder_corners);
    EXPECT_NEAR(field.load("PANELG1", "1")[fy1], -1.18E6F, 20);
    for (const LoadComponent moment : {Mbend1, Mbmid, Mbend2}) EXPECT_NEAR(field.load("PANELG1", "1")[moment], 0, 10);
}

// Each case computes loads for a model as it is, then for one in a long ship with something
// misleading near the plating or with corners typed off it. Member by member the loads must agree
// to 0.2 percent.
TEST(TransferredLoads, AreThoseOfTheirOwnPlatingWhateverIsNearItInAShip) {
    const auto add_shell = [](SampleModel& m, const Vector& a, const Vector& b, const Vector& c, const Vector& d) {
        m.elements.push_back({24, {m.node(a), m.node(b), m.node(c), m.node(d)}, 1});
    };
    const SampleModel girder = testing::sample_girder(true, 2, 0.2); // its flange is made of beams
    SampleModel bent = girder;
    bent.loads[0].stress = [](const Vector& v) { return std::array{0.0, -80e6 - 1400e6 * v[2], 0.0, 0.0, 0.0, 0.0}; };
    SampleModel cambered = girder;
    // Rises by 5 cm over the girder at x = 2 and by nothing at x = 0 and 4, so the corners stay
    // where they were.
    for (Vector& node : cambered.nodes) node[2] += 0.05 * (1 - (node[0] / 2 - 1) * (node[0] / 2 - 1));

    SampleModel panel = testing::sample_panel();
    panel.loads[1].pressure = 1e4;
    SampleModel second_plating = panel; // of two shells that go on beyond the field, pressed from the other side
    for (const double x : {0.0, 1.6})
        add_shell(second_plating, {x, 5, 0.1}, {x + 1.6, 5, 0.1}, {x + 1.6, 1, 0.1}, {x, 1, 0.1});
    SampleModel hopper = testing::sample_panel({.columns = 32, .rows = 28});
    hopper.loads = panel.loads;
    for (int i = 0; i < 32; ++i) { // rises over the field by 45 degrees
        const double x = 0.1 * i;
        add_shell(hopper, {x, 2.8, 0}, {x + 0.1, 2.8, 0}, {x + 0.1, 2.73, 0.07}, {x, 2.73, 0.07});
    }
    SampleModel strakes = testing::sample_panel({.beyond = 1}); // thicker ones beside the field, in which its sides run
    strakes.thicknesses.push_back(0.03);
    for (SampleModel::Element& e : strakes.elements)
        if (const double y = strakes.nodes[static_cast<std::size_t>(e.nodes[0])][1];
            e.type == 24 && (y < -0.1 || y > 2.7))
            e.geometry = 2;
    const std::array<Vector, 4> in_strakes = {{{0, -0.02, 0}, {3.2, -0.02, 0}, {3.2, 2.82, 0}, {0, 2.82, 0}}};
    for (const Vector& corner : in_strakes) strakes.node(corner);
    SampleModel own_nodes = panel; // of the stiffeners, 5 cm below the plating
    for (SampleModel::Element& e : own_nodes.elements)
        for (int& n : e.nodes) {
            // Copied, as the new node may move the list that a reference would point into.
            const auto [x, y, z] = own_nodes.nodes[static_cast<std::size_t>(n)];
            if (e.type == 15) n = own_nodes.node({x, y, -0.05});
        }
    const struct {
        const char* what;
        const SampleModel& alone;
        const SampleModel& in_ship;
        const std::array<Vector, 4>& corners;
        std::vector<double> beside = {0}; ///< how far above the plating the corners are typed
    } cases[] = {
        {"a low girder", bent, bent, girder_corners, {0, 0.05, -0.07}},
        {"a low girder below a cambered deck", girder, cambered, girder_corners},
        {"a second plating", panel, second_plating, panel_corners, {0, -0.02, -0.14}},
        {"stiffeners with nodes of their own", panel, own_nodes, panel_corners},
        {"a hopper", panel, hopper, panel_corners, {0, 0.03}},
        {"strakes of another thickness", strakes, strakes, in_strakes},
    };
    const auto loads = [](const SampleModel& model, const std::array<Vector, 4>& corners) {
        const LoadedField field(model, corners);
        std::map<std::string, LoadValues> found;
        NamedField name("CML.REF");
        for (const int load : name.records()) found[name.text<24>(load).str()] = ModelLoad::read(load).parts[0].values;
        return found;
    };
    for (const auto& c : cases) {
        const std::map<std::string, LoadValues> expected = loads(c.alone, c.corners);
        for (const double beside : c.beside) {
            SCOPED_TRACE(std::string(c.what) + ", corners typed beside it by " + std::to_string(beside));
            SampleModel ship = c.in_ship;
            // A shell 250 m away gives the ship its length and so a wide tolerance, without
            // touching the field.
            add_shell(ship, {250, 0, 0}, {250.5, 0, 0}, {250.5, 0.5, 0}, {250, 0.5, 0});
            std::array<Vector, 4> corners = c.corners;
            // Moves the corner and gives the ship a node there in one step; LoadedField looks
            // corners up among the nodes.
            for (Vector& corner : corners) ship.node({corner[0], corner[1], corner[2] += beside});
            const std::map<std::string, LoadValues> found = loads(ship, corners);
            // Checked first, so that a member found only in the ship does not pass unseen.
            ASSERT_EQ(found.size(), expected.size());
            for (const auto& [name, values] : expected)
                for (std::size_t i = 0; i < values.size(); ++i)
                    EXPECT_NEAR(found.at(name)[i], values[i], 0.002F * std::abs(values[i]) + 20) << name << ' ' << i;
        }
    }
}

// An abort that is already asked for when the command begins must leave the stored loads
// untouched. The 7 serves as a mark that making the loads would overwrite.
TEST(TransferredLoads, StayAsTheyAreWhereCtrlCIsPressed) {
    LoadedField field(testing::sample_panel());
    NamedField("CML.CPX").put(field.record("PANELS1.1", "1"), 7);
    // Has to come before the signal, which would otherwise end the test program.
    catch_interrupts();
    std::raise(SIGINT);
    field.create_loads();
    EXPECT_TRUE(take_abort_request());
    // The mark is still there, so the record was not written again.
    EXPECT_EQ(NamedField("CML.CPX").integer(field.record("PANELS1.1", "1")), 7);
}

// The assembly's nodes belong to a mesh that is no longer there, so its members cannot be found in
// the new one. The command names the assembly, keeps its loads and reports no new ones.
TEST(TransferredLoads, StayWhenTheMeshOfTheirAssemblyIsReplaced) {
    LoadedField field(testing::sample_panel());
    const LoadValues old = field.load("PANELS1.1", "2");
    SampleModel other = testing::sample_panel({.columns = 10});
    // Case 2 gets the stresses of case 3, so a load that was computed after all would differ from
    // the old one.
    other.loads[2].stress = other.loads[3].stress;
    field.database.read(other, "CHANGE", "OTHER");
    // Empties the messages of reading, so that `told` holds those of the command.
    field.database.messages();
    field.create_loads();
    const std::string told = field.database.messages();
    EXPECT_TRUE(testing::shows(told, "open results file:\n          PANEL\n       They get no new loads.")) << told;
    EXPECT_FALSE(testing::shows(told, "Capacity Model Loads")) << told;
    EXPECT_EQ(field.load("PANELS1.1", "2"), old);
}

// Beams count at the edges which they cross, spread over the width of the member in question. A
// girder at mid-length and a short truss that reaches one edge alone tell these edges apart.
TEST(TransferredLoads, SpreadTheForceOfEachMemberOverTheEdgesThatItCrosses) {
    SampleModel model = testing::sample_panel();
    for (int row = 0; row < 8; ++row) model.elements.push_back({15, {9 * row + 4, 9 * row + 13}, 101}); // at x = 1.6
    model.elements.push_back({10, {9 * 3 + 7, 9 * 3 + 8}, 101}); // a short truss from x = 2.8 to the edge, at y = 1.05
    LoadedField field(model);
    const float area = 4.17E-3F;
    // The girder's strip is as wide as the panel, so its three stiffeners are spread over 2.8 m;
    // the girder's own area goes over 1.6 m in y.
    const float force = -143.15E6F * (0.015F + 3 * area / 2.8F); // in x, with three stiffeners in 2.8 m
    expect_near(field.load("PANELG1", "1"),
                {force, force, -20E6F * (0.015F + area / 1.6F), -20E6F * (0.015F + area / 1.6F), 4.5E5F});
    const float at_truss = -143.15E6F * (0.015F + area / 0.7F);
    // The truss reaches the edge at x = 3.2 but not the one at the girder. The edge with it has
    // -3.0000E6 and the one without -2.1473E6, so fx is about -2.659E6.
    const float fx = 0.6F * at_truss - 0.4F * 143.15E6F * 0.015F;
    expect_near(field.load("PANELP2.2", "1"), {fx, fx, -3.0E5F, -3.0E5F, 4.5E5F});
    expect_near(field.load("PANELS2.3", "1"), {-3.0000E6F, -3.0000E6F, -3.0E5F, -3.0E5F, 4.5E5F});
    expect_near(field.load("PANELP2.4", "2"), {-2.13E6F, -2.34E6F, -4.2E5F, -5.4E5F, 4.5E5F});
}

// The number that the sample file has as a moment is read as a shear force by another code. In the
// plating, twice 1E4 goes round the plate's circumference of 7.8 m and adds 2564 to fxy; upright,
// it adds nothing.
TEST(TransferredLoads, HaveTheShearForceOfBeamsInTheirPlating) {
    for (const double code : {2, 3}) { // in the plating, then upright: in place of the moments that the file has
        SampleModel model = testing::sample_panel();
        model.damage = [&](const std::string& group, std::vector<double>& record) {
            if (group == "RDFORCES") record[4] = code;
        };
        const float of_beams = code == 2 ? 2 * 1E4F / (2 * (3.2F + 0.7F)) : 0;
        EXPECT_NEAR(LoadedField(model).load("PANELS1.2", "1")[fxy], 4.5E5F + of_beams, 20);
    }
}

// Four shells are missing between x = 1.2 and 2 and y = 0.7 and 1.4, so both stiffeners have
// plating on one side alone at mid-length. Their moment there must still be found, and be the
// same.
TEST(TransferredLoads, HaveTheMomentsOfAStiffenerBesideAnOpening) {
    SampleModel model = testing::sample_panel();
    std::erase_if(model.elements, [&](const SampleModel::Element& e) { // in the middle of the second plate
        const auto [x, y, z] = model.nodes[static_cast<std::size_t>(e.nodes[0])];
        return e.type == 24 && x > 1.1 && x < 1.7 && y > 0.6 && y < 1.3;
    });
    LoadedField field(model);
    for (const char* stiffener : {"PANELS1.1", "PANELS1.2"})
        EXPECT_NEAR(field.load(stiffener, "1")[Mbmid], 1.0E4F, 20) << field.database.messages();
}

// Nodes up to 1.3 mm off the line must not draw in the plating beyond it. A neighbour's thickness
// would change the loads far more than the half percent allowed here.
TEST(TransferredLoads, AreThoseOfTheirOwnPlatingWhereNodesAreALittleOffTheLine) {
    // Plates of 15 and 10 mm in turn, and 5 mm beside the field
    SampleModel model = testing::sample_panel({.beyond = 1, .below = 0.1});
    model.thicknesses = {0.015, 0.01, 0.005};
    for (SampleModel::Element& e : model.elements) {
        const Vector& first = model.nodes[static_cast<std::size_t>(e.nodes[0])];
        const bool outside = first[0] < -0.1 || first[0] > 3.1;
        // The 0.05 in the 0.75 keeps rows that lie on a stiffener clear of rounding, and the 0.7
        // keeps the quotient positive beside the field, as the cast cuts towards 0.
        if (e.type == 24) e.geometry = outside ? 3 : 1 + static_cast<int>((first[1] + 0.75) / 0.7) % 2;
    }
    std::map<std::string, LoadValues> straight;
    for (const bool off : {false, true}) {
        for (std::size_t n = 0; off && n < model.nodes.size(); ++n) {
            auto& [x, y, z] = model.nodes[n];
            const bool on_stiffener = std::abs(std::remainder(y, 0.7)) < 1e-6 && y > 0.1 && y < 2.7;
            // Neighbouring nodes go 0.4 mm to opposite sides, so the stiffener zigzags about its
            // line. This comes before the shift of x, which the test for every other node needs
            // unmoved.
            if (on_stiffener) y += std::abs(std::remainder(x, 0.8)) < 1e-6 ? -0.0004 : 0.0004;
            // Between the corners, the edge at x = 0 now runs through the 5 mm shells beside the
            // field.
            if (std::abs(x) < 1e-6 && y > 0.1 && y < 2.7) x = 0.0013;
        }
        LoadedField field(model);
        for (const char* name : {"PANELS1.1", "PANELS1.2", "PANELP1.2", "PANELP1.3"}) {
            const LoadValues values = field.load(name, "2");
            // The first round stores its values and compares them with themselves; the second
            // meets those of the straight mesh.
            const LoadValues& expected = straight.try_emplace(name, values).first->second;
            for (std::size_t i = 0; i < values.size(); ++i)
                EXPECT_NEAR(values[i], expected[i], 0.005F * std::abs(expected[i]) + 20) << name << ' ' << i;
        }
    }
}

// An edge 1.5 mm outside the plating still finds its shells, while 1 cm is too far and the
// stiffeners are left out with a message.
TEST(TransferredLoads, AreFoundWhereAnEdgeRunsJustBesideThePlating) {
    for (const double off : {0.0015, 0.01}) {
        SampleModel model = testing::sample_panel();
        const std::array<Vector, 4> corners = {
            {{-off, -off, 0}, {3.2 + off, -off, 0}, {3.2 + off, 2.8 + off, 0}, {-off, 2.8 + off, 0}}};
        for (const Vector& corner : corners) model.node(corner); // without elements
        LoadedField field(model, corners);
        const std::string told = field.database.messages();
        const bool near = off < 0.002;
        EXPECT_EQ(testing::shows(told, "3 stiffener(s) left out"), !near) << told;
        if (!near) continue;
        EXPECT_NEAR(field.load("PANELS1.1", "1")[fx1], -3.0E6F, 2000);
    }
}

// The plating goes on beyond the field but the beams stop 1.5 mm short of its edges. They must
// count there all the same, or the force would be that of the plating alone, -2.15E6.
TEST(TransferredLoads, AreFoundWhereBeamsEndJustInsideAnEdge) {
    SampleModel model = testing::sample_panel({.beyond = 1});
    std::erase_if(model.elements, [&](const SampleModel::Element& e) {
        const double x = model.nodes[static_cast<std::size_t>(e.nodes[0])][0];
        return e.type == 15 && (x < -0.1 || x > 3.1);
    });
    const std::array<Vector, 4> corners = {{{-0.0015, 0, 0}, {3.2015, 0, 0}, {3.2015, 2.8, 0}, {-0.0015, 2.8, 0}}};
    for (const Vector& corner : corners) model.node(corner); // without elements
    LoadedField field(model, corners);
    EXPECT_NEAR(field.load("PANELS1.1", "1")[fx1], -3.0E6F, 2000);
}

/// A panel with stiffeners of shells, 0.2 m high, and perhaps a girder of beams at x = 1.6.
SampleModel panel_with_webs(const std::vector<double>& places, bool girder) {
    SampleModel model = testing::sample_panel();
    std::erase_if(model.elements, [](const SampleModel::Element& e) { return e.type == 15; });
    for (const double y : places)
        for (int i = 0; i < 8; ++i) {
            const double x = 0.4 * i;
            // From the plating down to the free edge; model.node finds the plating's nodes again,
            // so web and plate are joined.
            const Vector a = {x, y, 0}, b = {x + 0.4, y, 0}, c = {x + 0.4, y, -0.2}, d = {x, y, -0.2};
            model.elements.push_back({24, {model.node(a), model.node(b), model.node(c), model.node(d)}, 1});
        }
    for (int row = 0; girder && row < 8; ++row) model.elements.push_back({15, {9 * row + 4, 9 * row + 13}, 101});
    return model;
}

// Without beams, a whole panel has to gather its stiffeners' force from webs of shells. The edges
// have -50E6 at x = 0 and -82E6 at x = 3.2, and each must count its webs.
TEST(TransferredLoads, OfWholePanelsHaveTheForcesOfWebsAtBothEnds) {
    for (const bool girder : {false, true}) {
        SampleModel model = panel_with_webs({0.7, 1.4, 2.1}, girder);
        model.loads[1].stress = [](const Vector& at) {
            return std::array{-50e6 - 10e6 * at[0], 0.0, 0.0, 0.0, 0.0, 0.0};
        };
        LoadedField field(model, panel_corners, "API");
        const float area = 0.015F + 3 * 0.2F * 0.015F / 2.8F; // in a width of 1 m
        EXPECT_NEAR(field.load(girder ? "PANELO" : "PANELU", "1")[fx1], -(0.4F * 50E6F + 0.6F * 82E6F) * area, 100);
    }
}

// A single web off the middle of the edge loads its near end more. Its force, 0.7 m from the
// middle of 2.8, gives a straight distribution with 1 + 1.5 of its mean at one end and 1 - 1.5 at
// the other.
TEST(TransferredLoads, HaveTheForceOfAWebWhereItCrossesTheEdge) {
    SampleModel model = panel_with_webs({0.7}, true);
    model.loads[1].stress = [](const Vector&) { return std::array{-50e6, 0.0, 0.0, 0.0, 0.0, 0.0}; };
    LoadedField field(model);
    const float plate = -50E6F * 0.015F;
    const float web = plate * 0.2F / 2.8F; // acts a quarter of the way along the edge
    EXPECT_NEAR(field.load("PANELG1", "1")[fx1], plate + web * (1 + 6 * 0.25F), 20);
    EXPECT_NEAR(field.load("PANELG1", "1")[fx2], plate + web * (1 - 6 * 0.25F), 20);
}

// New results replace the loads under their old names, so the command tells of superseded ones and
// not of new ones. The results of checks made with the old loads have to go as well.
TEST(TransferredLoads, AreMadeAnewFromNewStresses) {
    SampleModel model = testing::sample_panel();
    LoadedField field(model);
    int result = -1;
    int status = 0;
    // Makes results for a resultcase of the file and for the combination, so that records_in at
    // the end shows whether both were dropped.
    FOCPAR("CCH", "PANELP1.1", "1", 2, 2, result, status);
    FOCPAR("CCH", "PANELP1.1", "10", 2, 2, result, status);

    // The analysis was done again, with other stresses and without results of one element at the first plate.
    model.loads[1].stress = [](const Vector&) { return std::array{-50e6, 0.0, 0.0, 0.0, 0.0, 0.0}; };
    field.database.read(model, "CHANGE", "AGAIN");
    field.database.messages();
    field.create_loads();
    const std::string told = field.database.messages();
    // Four plates and three stiffeners make the 7.
    EXPECT_TRUE(testing::shows(told, "7 Capacity Model Loads superseded for Resultcase 1")) << told;
    EXPECT_FALSE(testing::shows(told, "New Capacity Model Loads")) << told;
    EXPECT_NEAR(field.load("PANELP1.1", "1")[fx1], -7.5E5F, 1);
    // The combination is made anew, too: case 1 with -7.5E5 and half of case 2's unchanged -1.5E6.
    EXPECT_NEAR(field.load("PANELP1.1", "10")[fx1], -7.5E5F - 7.5E5F, 1);
    EXPECT_EQ(records_in("CCH"), 0);
}

// A load typed by the user gives way to a computed one, and the message must list which ones did.
// Where the resultcase no longer carries its tag, the typed load stays and nothing is listed.
TEST(TransferredLoads, NameThoseMadeByHandWhosePlaceTheyTake) {
    LoadedField field(testing::sample_panel());
    const auto change = [&] {
        field.database.messages();
        testing::type_load("CHANGE", "PANELS*", "1", {"fx1"}, {-4E6F});
    };
    change();
    field.create_loads();
    EXPECT_TRUE(
        testing::shows(field.database.messages(), "by computed ones:\n          1: PANELS1.1 PANELS1.2 PANELS1.3"));

    change();
    // From here on the command leaves the loads of resultcase 1 alone.
    NamedField("RES.TAG").put(NamedField("RES.NAME").find("1"), 0);
    field.create_loads();
    EXPECT_FALSE(testing::shows(field.database.messages(), "by computed ones"));
    EXPECT_EQ(field.load("PANELS1.1", "1")[fx1], -4E6F);
    EXPECT_LT(field.load("PANELS1.1", "10")[fx1], -4E6F);
}

} // namespace
} // namespace quav
