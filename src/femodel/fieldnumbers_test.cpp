/*
 * Checks that the numbers of a field change with what they stand for and stay the same otherwise.
 * Each test takes a sample model, changes one thing in a copy, reads both as results files and
 * compares the numbers. Expected changes and expected sameness are both tested, so a number that
 * is too sensitive fails as well as one that is too dull.
 */
#include "femodel/fieldnumbers.h"
#include "femodel/testing.h"
#include "femodel/tolerances.h"

#include <functional>
#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::sample_girder;
using testing::sample_panel;
using testing::SampleModel;

/// The numbers of the elements, and of their results in a resultcase, that a field has on a file.
struct Numbers {
    int elements, results;
};
Numbers numbers_of(const SampleModel& model, const FieldPlace& field, int resultcase) {
    // Has to live until both numbers are taken, since they are read from the model it opens.
    const testing::ReadModel database(model);
    // Tolerance and scope are moved away from their usual state, as the numbers must not depend on
    // them.
    model_tolerances().coordinate *= 2;
    scope_state() = 1; // no element is tagged
    const Numbers numbers = {number_of_elements(field), number_of_results(field, resultcase)};
    scope_state() = -1;
    EXPECT_TRUE(numbers.elements > 1 && numbers.results > 1); // 0 and 1 tell something else
    return numbers;
}

TEST(FieldNumbers, FeelWhatMembersAreMadeOfAndNothingElse) {
    struct Case {
        const char* name;
        std::function<void(SampleModel&)> change;
        bool same_elements;
        bool same_results;
    };
    // Counterclockwise seen from +z, so the members are looked for from z = 0 down to -0.265.
    const FieldPlace panel{{{{0, 0, 0}, {3.2F, 0, 0}, {3.2F, 2.8F, 0}, {0, 2.8F, 0}}}, 0.265F};
    SampleModel deck = sample_panel({.beyond = 1, .below = 0.1});
    deck.directions = {{0, 0, 1}, {0, 1, 0}};
    for (auto& element : deck.elements)
        if (element.type == 15) element.direction = 1;
    deck.loads[1].stress = deck.loads[2].stress; // another one in each element
    const auto each_beam = [](SampleModel& m, auto change) {
        for (auto& element : m.elements)
            if (element.type == 15) change(element);
    };
    // The two flags say whether the elements' and the results' number must stay. No row has false
    // and then true, because the results' number contains that of the elements.
    const Case cases[] = {
        {"nothing", [](SampleModel&) {}, true, true},
        {"other numbers for the same thickness and eccentricity",
         [&](SampleModel& m) {
             // Shells move on to geometry 2, which is again 0.015; only the number differs.
             m.thicknesses = {0.012, 0.015};
             // The new entry in front pushes the old eccentricity to number 2, which the beams
             // then take.
             m.eccentricities.insert(m.eccentricities.begin(), {0, 0, 0.3});
             for (auto& element : m.elements) element.geometry += element.type == 15 ? 0 : 1;
             each_beam(m, [](auto& beam) { beam.eccentricity = 2; });
         },
         true, true},
        {"the neighbouring field", [](SampleModel& m) { m.elements[0].mild = true; }, true, true},
        {"a load case more",
         [](SampleModel& m) {
             // The copy becomes load case 4, which has no part in the resultcase asked for.
             m.loads.push_back(m.loads[1]);
             m.loads.back().load_case = 4;
         },
         true, true},
        {"thickness", [](SampleModel& m) { m.thicknesses = {0.014}; }, false, false},
        {"one plate", [](SampleModel& m) { m.elements[11].mild = true; }, false, false},
        {"section", [](SampleModel& m) { m.sections[0].dimensions[1] = 0.011; }, false, false},
        {"eccentricity", [](SampleModel& m) { m.eccentricities[0][2] = -0.11; }, false, false},
        {"turned beams", [&](SampleModel& m) { each_beam(m, [](auto& beam) { beam.direction = 2; }); }, false, false},
        {"numbers of elements", [](SampleModel& m) { m.left_out = 5; }, false, false},
        {"a node", [](SampleModel& m) { m.nodes[15][0] += 0.01; }, false, false},
        {"a moment in the beams", [](SampleModel& m) { m.loads[1].beam_moment = 2e4; }, true, false},
        {"bending of the shells", [](SampleModel& m) { m.loads[1].bending = 2e7; }, true, false},
        {"pressures", [](SampleModel& m) { m.loads[1].pressure = 1e4; }, true, false},
        {"another resultcase", [](SampleModel& m) { m.loads[2].bending = 2e7; }, true, true},
    };
    const Numbers before = numbers_of(deck, panel, 2);
    for (const Case& c : cases) {
        // A fresh copy for each case, so that changes don't add up.
        SampleModel changed = deck;
        c.change(changed);
        const Numbers now = numbers_of(changed, panel, 2);
        EXPECT_EQ(now.elements == before.elements, c.same_elements) << c.name;
        EXPECT_EQ(now.results == before.results, c.same_results) << c.name;
    }
}

TEST(FieldNumbers, AreThoseOfThePlatingWhereCornersAreTypedBesideIt) {
    // The corners lie 0.2 below the plating. With a shortest edge of 2.8 the first tolerance of
    // 0.14 misses it and the second, 0.28, finds it.
    const FieldPlace beside{{{{0, 0, -0.2F}, {3.2F, 0, -0.2F}, {3.2F, 2.8F, -0.2F}, {0, 2.8F, -0.2F}}}, 0};
    SampleModel changed = sample_panel();
    changed.loads[1].bending = 2e7;
    // The changed bending can only show when elements were found; without any, both numbers would
    // be equal.
    EXPECT_NE(numbers_of(changed, beside, 2).results, numbers_of(sample_panel(), beside, 2).results);
}

TEST(FieldNumbers, ReachDownToTheFlangesOfShells) {
    const FieldPlace field{{{{0, 0, 0}, {4, 0, 0}, {4, 2.4F, 0}, {0, 2.4F, 0}}}, 0.52F};
    const Numbers before = numbers_of(sample_girder(), field, 1);
    // Each part is thickened alone, so a search that stops short of the web or flange fails for
    // that part.
    for (const std::size_t part : {0U, 1U, 2U}) { // plating, web, flange
        SampleModel changed = sample_girder();
        changed.thicknesses[part] += 0.001;
        EXPECT_NE(numbers_of(changed, field, 1).elements, before.elements) << part;
    }
}

} // namespace
} // namespace quav
