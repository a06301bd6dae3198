/*
 * Creates assemblies from small panel descriptions, each test in its own database, then reads the
 * stored capacity model fields back and searches the messages told to the user. A test changes
 * just the parts of Panel that it needs, so its expected values also rest on the defaults: a field
 * of 3.2 by 2.8 with three stiffeners and plates 0.015 thick. A material and a section have to
 * exist before a panel can be created. Fetching the messages also empties them, so a fetch whose
 * result is dropped keeps earlier output out of the next check.
 */
#include "capacity/assemblies/deletions.h"
#include "capacity/testing.h"
#include "command/testing.h"
#include "database/directories.h"
#include "femodel/tolerances.h"
#include "model/settings/settings.h"

#include <cmath>
#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::count;
using testing::Panel;
using testing::shows;
using Reals = std::vector<float>;
using Integers = std::vector<int>;

// Gives the record number of a model, or -1 when no model has that name.
int model(TextIn name) {
    return NamedField("BCM.NAME").find(name);
}

/// Whether a field of a model holds these values, to the precision of a real.
::testing::AssertionResult holds(TextIn name, const char* field, const Reals& expected) {
    const Reals values = NamedField(field).reals(model(name));
    // The margin is relative above 1 and absolute below it: 3.55E8 may be off by 710, 0.015 by
    // 0.000002. Lists of different length are never equal, so the expected values must cover the
    // whole field.
    const auto close = [](float a, float b) { return std::abs(a - b) <= 2E-6F * std::max(1.0F, std::abs(b)); };
    if (std::ranges::equal(values, expected, close)) return ::testing::AssertionSuccess();
    return ::testing::AssertionFailure() << name.str() << " " << field << ": " << ::testing::PrintToString(values);
}

// Joins the names in the order of the table, so a comparison checks the order of creation as well
// as the set of models. Without models the result is empty.
std::string model_names() {
    std::string names;
    NamedField name("BCM.NAME");
    int record = -1;
    // Starting from -1 yields the first record, and -1 comes back after the last one.
    for (DSADAD(name.table(), next_record, record); record != -1; DSADAD(name.table(), next_record, record))
        names += (names.empty() ? "" : " ") + name.text<16>(record).str();
    return names;
}

TEST(Assemblies, AFieldWithStiffenersBecomesItsStiffenersAndPlates) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    database.messages();
    ASSERT_TRUE(Panel().create());
    const std::string told = database.messages();
    EXPECT_TRUE(shows(told, " Number of stiffeners           = 3\n"));
    EXPECT_TRUE(shows(told, " Stiffener spacing 4            = 0.7\n"));
    EXPECT_TRUE(shows(told, " Created : PANELP1.4        (type PLT)\n"));

    // From here on the values come from the reopened database, which shows that the models were
    // really stored.
    database.reopen();
    EXPECT_EQ(model_names(), "PANELS1.1 PANELS1.2 PANELS1.3 PANELP1.1 PANELP1.2 PANELP1.3 PANELP1.4");
    EXPECT_TRUE(holds("PANELS1.1", "BCM.PAN", {3.2F, .7F, .7F, .015F, .015F, 0}));
    // The sixth value follows from the profile: (0.09 - 0.012) / 2 = 0.039.
    EXPECT_TRUE(holds("PANELS1.1", "BCM.STF", {.235F, .012F, .09F, .015F, 0, .039F, 2.1E11F, 3.55E8F}));
    EXPECT_TRUE(holds("PANELS1.1", "BCM.SDA", {2.8F, 3.2F, 1, 8, .6F, 16, 0, 0, 0}));
    EXPECT_TRUE(holds("PANELS1.1", "BCM.ACM", {0, 0, 0, 0, 0, 1, 1}));
    EXPECT_TRUE(holds("PANELS1.1", "BCM.MAT", {3.55E8F, 2.13E8F, 2.1E11F, .3F}));
    EXPECT_TRUE(holds("PANELS1.1", "BCM.XYZ", {0, .7F, 0, 3.2F, .7F, 0, 0, 2.8F, 0, 0, 0, 0}));
    // A stiffener model covers half a spacing to either side: the stiffener at y = 0.7 with
    // spacings of 0.7 reaches from 0.35 to 1.05. Plate models, as below, reach from one stiffener
    // or edge to the next.
    EXPECT_TRUE(holds("PANELS1.1", "BCM.CRN", {0, .35F, 0, 3.2F, .35F, 0, 3.2F, 1.05F, 0, 0, 1.05F, 0}));
    EXPECT_TRUE(holds("PANELP1.4", "BCM.PAN", {3.2F, .7F, .015F, -1, -1, -1}));
    EXPECT_TRUE(holds("PANELP1.4", "BCM.PDA", {0, 0, 0, -1, -1}));
    EXPECT_TRUE(holds("PANELP1.4", "BCM.CRN", {0, 2.1F, 0, 3.2F, 2.1F, 0, 3.2F, 2.8F, 0, 0, 2.8F, 0}));
    EXPECT_EQ(NamedField("BCM.VRS").integers(model("PANELS1.1")), (Integers{0, 1, -1, 0, 1, -1}));
    EXPECT_EQ(NamedField("BCM.MOM").integers(model("PANELS1.1")), (Integers{0, -1, -1, -1}));
    EXPECT_EQ(NamedField("BCM.TAG").integer(model("PANELP1.1")), 1);
}

// Fills databases of growing size until a creation fails, then checks that deleting the unfinished
// assembly leaves exactly the finished ones, and that the room of a deleted assembly can be used
// again.
TEST(Assemblies, WithoutRoomForAllOfThemKeepThoseThatAreComplete) {
    // With more and more room, it ends in each step of the creation.
    for (int room = 130000; room < 200000; room += 4096) {
        SCOPED_TRACE(room);
        testing::ModelDatabase database({}, room);
        testing::create_material_and_section();
        Panel panel;
        panel.stiffeners = {std::vector<float>(40, 1)};
        panel.thicknesses.assign(40, 0.015F);
        int complete = 0;
        int status = 0;
        // The counter grows by one after a success and by zero after the failure that ends the
        // loop, so it equals the number of finished assemblies, and panel.name is still that of
        // the unfinished one.
        for (bool created = true; created && complete < 30; complete += created) {
            DSSAVE(status); // as after each command
            database.messages();
            panel.name = "P" + std::to_string(complete);
            created = panel.create();
        }
        // Reaching 30 would mean that the database never became full and the checks below would
        // test nothing.
        ASSERT_LT(complete, 30);
        testing::Arguments().text("DELMOD", "SINGLE").text("CMANAM", panel.name); // by the dialogue
        UTDELE("CMA");
        const std::string told = database.messages();
        EXPECT_EQ(count(told, "The database is full"), 1) << told;
        EXPECT_EQ(count(told, "Failed to ALLOCATE"), 1);
        EXPECT_EQ(records_in("CMA"), complete);
        // 40 spacings give 39 stiffeners and 40 plates, thus 79 models an assembly.
        EXPECT_EQ(records_in("BCM"), 79 * complete);
        database.reopen();
        // Without a finished assembly there is no P0 to delete.
        if (complete == 0) continue;
        testing::Arguments().text("DELMOD", "SINGLE").text("CMANAM", "P0");
        UTDELE("CMA");
        EXPECT_TRUE(Panel().create()) << database.messages();
    }
}

TEST(Assemblies, MembersKnowTheirNeighboursOnBothSides) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    Panel deck;
    deck.name = "DECK";
    deck.lengths = {6, 4};
    // Spacings are shares of the length. 1 and 2 over a length of 6 give fields of 2 and 4, with
    // the girder at x = 2. Likewise 1, 2, 2, 2, 1 over a width of 4 become 0.5, 1, 1, 1, 0.5.
    deck.girders = {1, 2};
    deck.stiffeners = {{1, 1, 1}, {1, 2, 2, 2, 1}};
    deck.thicknesses = {.010F, .012F, .014F, .020F, .021F, .011F, .023F, .024F};
    ASSERT_TRUE(deck.create());

    EXPECT_EQ(model_names(), "DECKG1 DECKS1.1 DECKS1.2 DECKS2.1 DECKS2.2 DECKS2.3 DECKS2.4 "
                             "DECKP1.1 DECKP1.2 DECKP1.3 DECKP2.1 DECKP2.2 DECKP2.3 DECKP2.4 DECKP2.5");
    // A girder takes the thinnest plate on either side, here 0.010 and 0.011, which is why the
    // thinnest one of the second field stands in the middle of its list. The last value is the
    // mean of the average stiffener spacings of both fields, 4/3 and 4/5.
    EXPECT_TRUE(holds("DECKG1", "BCM.PAN", {4, 2, 4, .010F, .011F, 4 * (1 / 3.0F + 1 / 5.0F) / 2}));
    EXPECT_TRUE(holds("DECKG1", "BCM.GIR", {.235F, .012F, .09F, .015F, 0, .039F, 2.1E11F, 3.55E8F}));
    EXPECT_TRUE(holds("DECKG1", "BCM.STF", {.235F, .012F, .09F, .015F, 0, .039F, 0, 0}));
    EXPECT_TRUE(holds("DECKG1", "BCM.GDA", {4, 1, 8, 0, 0, 6, 0}));
    // Half of each neighbouring field belongs to the girder: from 2 - 1 = 1 to 2 + 2 = 4.
    EXPECT_TRUE(holds("DECKG1", "BCM.CRN", {1, 0, 0, 4, 0, 0, 4, 4, 0, 1, 4, 0}));
    EXPECT_TRUE(holds("DECKS2.2", "BCM.PAN", {4, 1, 1, .021F, .011F, 0}));
    // The last stiffener lies at y = 3.5 between spacings of 1 and 0.5, so its strip runs from 3
    // to 3.75.
    EXPECT_TRUE(holds("DECKS2.4", "BCM.CRN", {2, 3, 0, 6, 3, 0, 6, 3.75F, 0, 2, 3.75F, 0}));
    EXPECT_TRUE(holds("DECKP2.5", "BCM.PAN", {4, .5F, .024F, -1, -1, -1}));
    EXPECT_EQ(NamedField("BCM.VRS").integers(model("DECKG1")), (Integers{1, -1, 4, -1, -1, -1, -1, 1, -1, 2, -1, -1}));
}

TEST(Assemblies, StandInAnyPlane) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    Panel bulkhead;
    bulkhead.corners = {10, 5, 2, 14, 5, 5, 14, 8, 5, 10, 8, 2}; // 5 along (0.8, 0, 0.6), 3 along y
    bulkhead.girders = {1, 1};
    bulkhead.stiffeners = {{1, 1}, {1, 1}};
    ASSERT_TRUE(bulkhead.create());
    EXPECT_TRUE(shows(database.messages(), " Average assembly length, x-direction = 5.0\n"));
    // The rows are the x-direction, the y-direction and their cross product, the normal. Girders
    // share these axes although they run across the assembly.
    const Reals axes = {.8F, 0, .6F, 0, 1, 0, -.6F, 0, .8F};
    for (const char* name : {"PANELG1", "PANELS2.1", "PANELP1.2"}) EXPECT_TRUE(holds(name, "BCM.TRN", axes));
    EXPECT_TRUE(holds("PANELS2.1", "BCM.PAN", {2.5F, 1.5F, 1.5F, .015F, .015F, 0}));
    EXPECT_TRUE(holds("PANELP1.2", "BCM.XYZ", {10, 6.5F, 2, 12, 6.5F, 3.5F, 12, 8, 3.5F, 10, 8, 2}));
}

// With this code an assembly with stiffeners or girders gets one more model, for the panel as a
// whole: its name ends in U when members run in one direction, and in O when there are both
// girders and stiffeners. A single plate gets none.
TEST(Assemblies, ApiCodeAddsThePanelAsAWhole) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    int status = 0;
    CURCOD(Access::store, "API", status);
    const struct {
        const char* name;
        Reals girders;
        std::vector<Reals> stiffeners;
        const char* models;
    } panels[] = {
        {"A", {1}, {{1}}, "AP1.1"},
        {"B", {1}, {{1, 1}}, "BS1.1 BP1.1 BP1.2 BU"},
        {"C", {1, 1}, {{1}, {1}}, "CG1 CP1.1 CP2.1 CU"},
        {"D", {1, 1}, {{1}, {1, 1, 1, 1}}, "DG1 DS2.1 DS2.2 DS2.3 DP1.1 DP2.1 DP2.2 DP2.3 DP2.4 DO"},
    };
    // The panels stay in the same database, so the expected names accumulate.
    std::string all;
    for (const auto& [name, girders, stiffeners, models] : panels) {
        Panel panel;
        panel.name = name;
        panel.lengths = {6, 4};
        panel.girders = girders;
        panel.stiffeners = stiffeners;
        ASSERT_TRUE(panel.create()) << name;
        all += (all.empty() ? "" : " ") + std::string(models);
        EXPECT_EQ(model_names(), all);
    }
    EXPECT_TRUE(holds("AP1.1", "BCM.PDA", {2, 0, 0, -1, -1})); // a plate that stands alone
    EXPECT_TRUE(holds("BU", "BCM.PAN", {6, 4, 2, .015F, -1, -1}));
    EXPECT_TRUE(holds("BU", "BCM.STF", {.235F, .012F, .09F, .015F, -1, -1, 0, 0}));
    // Girders alone are the stiffeners of the panel, which then lies across the assembly.
    EXPECT_TRUE(holds("CU", "BCM.PAN", {4, 6, 3, .015F, -1, -1}));
    EXPECT_TRUE(holds("CU", "BCM.CRN", {6, 0, 0, 6, 4, 0, 0, 4, 0, 0, 0, 0}));
    EXPECT_TRUE(holds("CG1", "BCM.STF", {.015F, .015F, 0, 0, 0, 0, 0, 0}));
    EXPECT_TRUE(shows(database.messages(), "Warning : Dummy stiffener section data created"));
    // Girders every 3 and stiffeners every 1, though the first girder field has no stiffener at
    // all.
    EXPECT_TRUE(holds("DO", "BCM.PAN", {6, 4, 3, 1, .015F, -1}));
    EXPECT_EQ(NamedField("BCM.VRS").integers(model("DO")), (Integers{1, -1, 3, -1, -1, -1, 1, -1, 0}));
}

TEST(Assemblies, GirdersAndPanelsHaveTheFirstStiffenerAndPanelsTheSteelOfTheGirders) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    int status = 0;
    CURCOD(Access::store, "API", status);
    // Materials are given with the modulus first, while BCM.MAT holds the two strengths first, as
    // the last check of this test shows.
    MANMAT("CREATE", "S235", "PPLIMEL", 4, 4, std::array{2.1E11F, .3F, 2.35E8F, 1.41E8F}, status);
    MANSEC("CREATE", "FLAT", "GBARM", 5, 5, std::array{0.2F, 0.02F, 0.02F, 1.0F, 1.0F}, status);
    Panel panel;
    panel.name = "A";
    panel.girders = {1, 1};
    panel.stiffeners = {{1, 1}, {1, 1}};
    panel.last_stiffener_section = "FLAT";
    panel.girder_material = "S235";
    ASSERT_TRUE(panel.create());
    // The last stiffener has the other section but keeps its own steel, 3.55E8, whereas the whole
    // panel takes 2.35E8 from the girders.
    EXPECT_TRUE(holds("AS2.1", "BCM.STF", {.2F, .02F, 0, 0, 0, 0, 2.1E11F, 3.55E8F}));
    EXPECT_TRUE(holds("AG1", "BCM.STF", {.235F, .012F, .09F, .015F, 0, .039F, 0, 0}));
    EXPECT_TRUE(holds("AO", "BCM.STF", {.235F, .012F, .09F, .015F, -1, -1, 0, 0}));
    EXPECT_TRUE(holds("AO", "BCM.MAT", {2.35E8F, 1.41E8F, 2.1E11F, .3F}));
}

TEST(Assemblies, ConstantStiffenersAreRepeatedInEveryGirderField) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    Panel panel;
    panel.lengths = {6, 4};
    panel.girders = {1, 1, 4};
    panel.stiffeners = {{1, 1, 1}};
    panel.constant = true;
    ASSERT_TRUE(panel.create());
    EXPECT_TRUE(holds("PANELS3.2", "BCM.STF", {.235F, .012F, .09F, .015F, 0, .039F, 2.1E11F, 3.55E8F}));
    const Reals sections = NamedField("CMA.STF.SEC").reals(NamedField("CMA.NAME").find("PANEL"));
    // Two stiffeners in each of three girder fields make 6 entries of 14 values, though spacings
    // were given just once.
    ASSERT_EQ(sections.size(), 6U * 14);
    // Profile, length, then what it begins with; the last stiffener spans the widest field.
    EXPECT_EQ(Reals(sections.begin(), sections.begin() + 14),
              (Reals{.235F, .012F, .09F, .015F, 0, .039F, 1, 1, 8, .6F, 16, 0, 0, 0}));
    // Entry 5 is the last stiffener, and index 6, right after the six profile values, is its
    // length: the third field is 4 wide.
    EXPECT_EQ(sections[5 * 14 + 6], 4);
    const Reals girders = NamedField("CMA.GIR.SEC").reals(NamedField("CMA.NAME").find("PANEL"));
    ASSERT_EQ(girders.size(), 2U * 12);
    EXPECT_EQ(Reals(girders.begin() + 6, girders.begin() + 12), (Reals{4, 1, 8, 0, 0, 0}));
}

TEST(Assemblies, ARectangleMaySlopeWhateverItsUnitOfLength) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    // As long as no model has set the tolerances, is_rectangle takes 0.001 of the diagonal: about
    // 4.25 mm for 3.2 by 2.8 m, well above the 0.5 mm by which rounding can move a coordinate.
    model_tolerances() = {};
    for (const float unit : {1.0F, 1000.0F}) // m with three decimals, mm without any
        for (int degrees = 7; degrees < 90; degrees += 9) {
            const float c = std::cos(static_cast<float>(degrees) * 0.0174533F);
            const float s = std::sin(static_cast<float>(degrees) * 0.0174533F);
            // Both directions stay unit vectors at right angles for any angle, so the rounding
            // below is the only distortion.
            const auto corner = [&](float x, float y) -> std::array<float, 3> {
                return {x * c - y * s * s, x * s + y * s * c, y * c}; // turned about two axes
            };
            Panel panel;
            panel.name = (unit == 1 ? "M" : "MM") + std::to_string(degrees);
            panel.thicknesses = Reals(4, 0.015F * unit);
            for (const auto& point : {corner(0, 0), corner(3.2F, 0), corner(3.2F, 2.8F), corner(0, 2.8F)})
                for (const float x : point) panel.corners.push_back(std::round(x * 1000) / (unit == 1 ? 1000 : 1));
            EXPECT_TRUE(panel.create()) << panel.name << database.messages();
        }
}

TEST(Assemblies, WhatCannotBeBuiltIsRefusedWithItsReason) {
    testing::ModelDatabase database;
    // This attempt ends before the name is stored, so PANEL is still free for the skew panel at
    // the end.
    EXPECT_FALSE(Panel().create());
    EXPECT_TRUE(shows(database.messages(), "No materials exist."));
    testing::create_material_and_section();

    const auto refused = [&](const char* reason, const std::function<void(Panel&)>& change) {
        // The name is stored in the first phase, before the later ones can refuse the panel, so a
        // repeated name would be refused as existing instead of for the expected reason.
        static char letter = 'A';
        Panel panel;
        panel.name = std::string("PANEL__") + letter++;
        change(panel);
        database.messages();
        EXPECT_FALSE(panel.create()) << reason;
        EXPECT_TRUE(shows(database.messages(), reason));
    };
    // The second and third corners are swapped, so two opposite edges cross at (2, 1.5).
    refused("Rectangle edges intersect.", [](Panel& p) { p.corners = {0, 0, 0, 4, 3, 0, 4, 0, 0, 0, 3, 0}; });
    refused("Degenerated rectangle", [](Panel& p) { p.corners = {0, 0, 0, 4, 0, 0, 8, 0, 0, 0, 3, 0}; });
    refused("do not lie in the same plane", [](Panel& p) { p.corners = {0, 0, 0, 4, 0, 0, 4, 3, 0, 0, 3, .01F}; });
    // For a negative length locate_assembly sets all corners to zero, which then fails as a
    // degenerate rectangle.
    refused("Degenerated rectangle", [](Panel& p) { p.lengths = {-3.2F, 2.8F}; });
    refused("Girder spacings must be above 0", [](Panel& p) { p.girders = {1, 0, 1}; });
    refused("Stiffener spacings must not be below 0", [](Panel& p) { p.stiffeners = {{-1, -1}}; });
    refused("Stiffener spacing scale factor = 1.0", [](Panel& p) { p.stiffeners = {{0, 0}}; });
    refused("thicknesses must be above 0", [](Panel& p) { p.thicknesses = {.015F, .015F, 0, .015F}; });
    refused("must be thinner than wide", [](Panel& p) { p.thicknesses = {15, 15, 15, 15}; });
    refused("Section L999 ", [](Panel& p) { p.stiffener_section = "L999"; });
    int status = 0;
    // The same profile in millimetres: a web of 12 exceeds any plate width of a panel measured in
    // metres.
    MANSEC("CREATE", "L250MM", "GLSEC", 7, 7, std::array{250.0F, 12.0F, 90.0F, 15.0F, 1.0F, 1.0F, 0.0F}, status);
    refused("The web of section L250MM   is thicker than its plates are wide.",
            [](Panel& p) { p.stiffener_section = "L250MM"; });
    refused("The web of section L250MM   is thicker than its plates are wide.", [](Panel& p) {
        p.girders = {1, 1}, p.stiffeners = {{1}, {1}};
        p.girder_section = "L250MM";
    });
    refused("The web of section L250     is thicker than its plates are wide.", [](Panel& p) {
        // The narrow plate is 2.8 * 0.003 / 1.003 = 0.0084 wide, less than the web of 0.012.
        p.girders = {1, 1}, p.stiffeners = {{1, 1}, {1, .003F}};
    });
    refused("Material S999 ", [](Panel& p) { p.material = "S999"; });
    refused("Too many fields", [](Panel& p) { p.girders = Reals(100000, 1); });
    EXPECT_EQ(model_names(), "");

    Panel skew;
    // The first corner measures about 82.4 degrees, over 5 away from a right angle. That brings a
    // warning but does not stop the creation.
    skew.corners = {0, 0, 0, 4, 0, 0, 4, 3, 0, .4F, 3, 0};
    EXPECT_TRUE(skew.create());
    EXPECT_TRUE(shows(database.messages(), "WARNING: Rectangle corner angles are distorted."));
    EXPECT_FALSE(skew.create());
    EXPECT_TRUE(shows(database.messages(), "Capacity Model Assembly already exists."));
}

} // namespace
} // namespace quav
