#include "capacity/assemblies/automatic.h"

#include "capacity/testing.h"
#include "capacity/transfer/sections.h"
#include "command/testing.h"
#include "femodel/testing.h"
#include "model/capacitymodel.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::Panel;
using testing::SampleModel;
using testing::SamplePanel;
using Vector = testing::Vector;

/// Reads a model as an engineer does, and lets the program find a plate field's parts between four corner nodes.
struct FoundField {
    FoundField(const SampleModel& model, const std::array<Vector, 4>& corners) : database(model) {
        Panel panel;
        for (const Vector& corner : corners) {
            panel.nodes.push_back(1);
            panel.nodes.push_back(SampleModel(model).node(corner) + 1);
        }
        EXPECT_TRUE(panel.create()) << database.messages();
    }
    static CapacityModel model(const char* name) {
        const int record = NamedField("BCM.NAME").find(name);
        EXPECT_NE(record, -1) << name;
        return record == -1 ? CapacityModel{} : CapacityModel::read(record);
    }

    testing::ReadModel database;
};

constexpr std::array<Vector, 4> panel_corners = {{{0, 0, 0}, {3.2, 0, 0}, {3.2, 2.8, 0}, {0, 2.8, 0}}};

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
        const int section = NamedField("SEC.NAME").find("VRS-" + std::to_string(records_in("SEC")));
        ASSERT_NE(section, -1);
        EXPECT_EQ(NamedField("SEC.TYP").text<8>(section), c.type);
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
        EXPECT_EQ(middle->lines.size(), c.beams ? 3U : static_cast<unsigned>(3 + c.flanges));
        EXPECT_EQ(middle->beam != -1, c.beams);
        EXPECT_NEAR(middle->web, 0.005F, 1e-6);
        EXPECT_NEAR(middle->plate, 2.0F * 0.012F, 1e-6);
    }
}

TEST(FoundField, IsToldWhenItsCornersRunTheWrongWayRound) {
    const std::array<Vector, 4> clockwise = {{{0, 0, 0}, {0, 2.8, 0}, {3.2, 2.8, 0}, {3.2, 0, 0}}};
    for (const double below : {-0.1, 0.1}) {
        FoundField field(testing::sample_panel({.below = below}), clockwise);
        EXPECT_EQ(testing::shows(field.database.messages(), "3 girder(s) or stiffener(s) stand on the other side"),
                  below > 0);
    }
    const std::array<Vector, 4> round_girder = {{{0, 0, 0}, {0, 2.4, 0}, {4, 2.4, 0}, {4, 0, 0}}};
    FoundField field(testing::sample_girder(), round_girder);
    EXPECT_TRUE(testing::shows(field.database.messages(), "1 girder(s) or stiffener(s) stand on the other side"));
}

} // namespace
} // namespace quav
