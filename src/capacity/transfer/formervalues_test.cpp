/*
 * Checks that a part is named once its section no longer exists in the form it was created with,
 * and not before. One panel is taken from a mesh and one is typed; after a section is changed in
 * the database, only the typed one may be reported.
 */
#include "capacity/transfer/formervalues.h"

#include "capacity/testing.h"
#include "femodel/testing.h"
#include "model/settings/settings.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::SampleModel;

// Joins all lines of all notes, so that an empty text means that there is nothing to tell.
std::string notes() {
    std::string all;
    for (const Note& note : notes_of_former_values(*find_design_code("API")))
        for (const std::string& line : note) all += line + "\n";
    return all;
}

TEST(FormerValues, AreNamedWhereNoSectionAndNoMaterialHasThem) {
    // Each turn builds its model, reads it and creates the section again, so that the change at
    // the end of one turn does not disturb the next.
    for (const double up : {-1, 1}) { // either flange of the beams is the free one
        SampleModel model = testing::sample_panel();
        model.sections[0].kind = "GIORH";
        model.sections[0].dimensions = {0.3, 0.012, 0.12, 0.02, 0.09, 0.015, 1, 1, 0, 0, 0};
        model.directions = {{0, 0, up}};
        for (SampleModel::Element& e : model.elements) e.direction = e.type == 15 ? 1 : 0;
        testing::ReadModel database(model);
        testing::create_material_and_section();
        int status = 0;
        // Stores the same code that notes() asks for, as models of types that it does not check
        // are passed over.
        CURCOD(Access::store, "API", status); // with whole panels
        testing::Panel field;
        field.nodes = {1, 1, 1, 9, 1, 81, 1, 73};
        ASSERT_TRUE(field.create()) << database.messages();
        testing::Panel typed;
        typed.name = "TYPED";
        typed.girders = {1, 1};
        typed.stiffeners = {{1}, {1}}; // none
        ASSERT_TRUE(typed.create()) << database.messages();
        // Nothing has changed yet: neither panel may be named, whichever way the beams point.
        EXPECT_EQ(notes(), "");

        NamedField dimensions("SEC.PAR2");
        const int section = NamedField("SEC.NAME").find("L250");
        std::vector<float> thinner = dimensions.reals(section);
        // One altered dimension is enough, since profiles are compared as a whole with those of
        // today's sections.
        thinner[1] = 0.010F;
        dimensions.put(section, thinner);
        // The material is untouched, so its note stays empty and adds no line.
        EXPECT_EQ(notes(), "These parts keep a section that has changed since:\n   TYPED\n"
                           "CHANGE CAPACITY-MODEL gives them the new one.\n");
    }
}

} // namespace
} // namespace quav
