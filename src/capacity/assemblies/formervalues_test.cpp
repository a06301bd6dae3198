/*
 * Tests which parts notes_of_former_values names once a section or material has changed after the
 * assemblies were created. Each test first expects no note, then writes new values straight into
 * the stored fields and compares the full text of the notes. The design code and the selection of
 * models decide which parts count.
 */
#include "capacity/assemblies/formervalues.h"

#include "capacity/testing.h"
#include "femodel/testing.h"
#include "model/selections.h"
#include "model/settings/settings.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::SampleModel;

// Joins the lines of all notes, sections before materials, so one comparison also shows that there
// is no further note. The code must be a known name, as the result of the search is dereferenced.
std::string notes(const char* code = "API") {
    std::string all;
    for (const Note& note : notes_of_former_values(*find_design_code(code)))
        for (const std::string& line : note) all += line + "\n";
    return all;
}

TEST(FormerValues, AreNamedWhereNoSectionAndNoMaterialHasThem) {
    for (const double up : {-1, 1}) { // either flange of the beams is the free one
        SampleModel model = testing::sample_panel();
        model.sections[0].kind = "GIORH";
        model.sections[0].dimensions = {0.3, 0.012, 0.12, 0.02, 0.09, 0.015, 1, 1, 0, 0, 0};
        model.directions = {{0, 0, up}};
        // Only the elements of type 15 refer to the direction that changes between the two runs.
        for (SampleModel::Element& e : model.elements) e.direction = e.type == 15 ? 1 : 0;
        testing::ReadModel database(model);
        testing::create_material_and_section();
        int status = 0;
        CURCOD(Access::store, "API", status); // with whole panels
        testing::Panel field;
        field.nodes = {1, 1, 1, 9, 1, 81, 1, 73};
        ASSERT_TRUE(field.create()) << database.messages();
        testing::Panel typed;
        typed.name = "TYPED";
        typed.girders = {1, 1};
        typed.stiffeners = {{1}, {1}}; // none
        ASSERT_TRUE(typed.create()) << database.messages();
        // No part has a former value yet, although the girder of TYPED has no stiffeners and so no
        // ordinary profile for them.
        EXPECT_EQ(notes(), "");

        NamedField dimensions("SEC.PAR2");
        const int section = NamedField("SEC.NAME").find("L250");
        std::vector<float> thinner = dimensions.reals(section);
        thinner[1] = 0.010F;
        // Changes the section itself; the parts keep the profile that they were created with.
        dimensions.put(section, thinner);
        EXPECT_EQ(notes(), "These parts keep a section that has changed since:\n   TYPED\n"
                           "CHANGE CAPACITY-MODEL gives them the new one.\n");
        EXPECT_EQ(notes("HKV"), "These parts keep a section that has changed since:\n   TYPEDG1\n"
                                "CHANGE CAPACITY-MODEL gives them the new one.\n")
            << "it checks no whole panels";
    }
}

TEST(FormerValues, AreFoundBesideASectionWithoutArea) {
    testing::ModelDatabase database;
    int status = 0;
    MANSEC("CREATE", "SPRING", "GBEAMG", 17, 17, std::vector<float>(17), status);
    testing::create_material_and_section();
    ASSERT_TRUE(testing::Panel().create()) << database.messages();
    CapacityModel plate = CapacityModel::read(NamedField("BCM.NAME").find("PANELP1.1"));
    // compared_parts passes over an empty material, so this plate must not be reported.
    plate.material = {}; // it never had one
    plate.write();
    EXPECT_EQ(notes("HKV"), "");
    NamedField("SEC.PAR2").put(NamedField("SEC.NAME").find("L250"), std::vector<float>{0.2F, 0.012F, 0.09F, 0.015F});
    EXPECT_EQ(notes("HKV"), "These parts keep a section that has changed since:\n   PANEL\n"
                            "CHANGE CAPACITY-MODEL gives them the new one.\n");
}

TEST(FormerValues, OfPlatesCountForTheMembersBesideThem) {
    testing::ModelDatabase database;
    int status = 0;
    MANMAT("CREATE", "S420", "PPLIMEL", 4, 4, std::array{2.1E11F, 0.3F, 4.2E8F, 2.52E8F}, status);
    testing::create_material_and_section();
    testing::Panel panel;
    panel.girders = {1, 1};
    panel.stiffeners = {{1, 1, 1}, {1, 1, 1}};
    ASSERT_TRUE(panel.create()) << database.messages();
    // S420 still has these values, so a plate with another material than its panel gives no note
    // yet.
    BCMMAT(NamedField("BCM.NAME").find("PANELP1.2"), "S420");
    EXPECT_EQ(notes("HKV"), "");
    NamedField("MAT.PAR").put(NamedField("MAT.NAME").find("S420"), std::vector<float>{2.1E11F, 0.3F, 2.35E8F, 1.41E8F});
    const std::string former = "These parts keep a material that has changed since:\n   PANELP1.2\n"
                               "CHANGE CAPACITY-MODEL gives them the new one.\n";
    const std::string beside = "   Members that follow these plates: ";
    // The plate lies between the two stiffeners of the first girder field and beside the girder,
    // so these three follow it.
    EXPECT_EQ(notes("HKV"), former + beside + "PANELG1 PANELS1.1 PANELS1.2\n");
    const auto select = [](const char* models, const char* on) {
        int selected = 0;
        SLCBCM(models, " ", on, selected);
    };
    select("ALL-PLATES", "OFF");
    // A plate that is not selected still counts while a selected member lies beside it.
    EXPECT_EQ(notes("HKV"), former + beside + "PANELG1 PANELS1.1 PANELS1.2\n");
    select("ALL-STIFFENERS", "OFF");
    EXPECT_EQ(notes("HKV"), former + beside + "PANELG1\n");
    select("ALL-GIRDERS", "OFF");
    // Neither the plate nor a member beside it is selected now, so nothing is left to name.
    EXPECT_EQ(notes("HKV"), "");
}

} // namespace
} // namespace quav
