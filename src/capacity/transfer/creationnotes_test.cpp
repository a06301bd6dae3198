/*
 * Checks the wording, grouping and order of the notes by feeding made and failed loads to one
 * CreationNotes object and reading the messages that tell prints. The second part goes on with the
 * same object, so its totals include the loads of the first.
 */
#include "capacity/transfer/creationnotes.h"
#include "model/testing.h"

#include <gtest/gtest.h>

#include <array>

namespace quav {
namespace {

TEST(CreationNotes, AreToldOnceForAllAssembliesWithTheMostImportantLast) {
    testing::ModelDatabase database;
    // SUM has kind 0 and a part of kind 1, which is what the note on phase angles looks for.
    const std::vector<ResultCase> resultcases = {
        {.name = "WAVE", .number = 1, .kind = 1, .selected = true, .parts = {}},
        {.name = "SUM", .selected = true, .combined = true, .parts = {{"WAVE", 1, 0}}}};
    const ResultCase& sum = resultcases.back();
    const std::string reason = "Resultcase LC1 has no load there:";
    const auto fails = [&](const char* model) { return CombinationResult{model, false, {reason}, {}}; };
    const auto made = [](const char* model) { return CombinationResult{model, true, {}, {"TANK"}}; };
    CreationNotes notes;
    notes.add(sum, "DECK", std::array{fails("DECKP1"), fails("DECKP2")});
    // Takes the messages printed so far, so that the comparison below sees those of tell alone.
    database.messages();
    notes.tell(resultcases);
    EXPECT_EQ(database.messages(),
              "    ** WARNING: 2 combined loads COULD NOT BE CREATED.\n       " + reason + "\n          SUM: DECK\n")
        << "what could not be made misses no phase";

    notes.unlocated = {"HAND"};
    notes.of_other_file = {"OLD"};
    // One model of three fails, so SIDES1 is named by itself, while DECK failed as a whole. The
    // count becomes 2 + 1 = 3.
    notes.add(sum, "SIDE", std::array{made("SIDEP1"), made("SIDEP2"), fails("SIDES1")});
    notes.tell(resultcases);
    const std::string told = database.messages();
    std::size_t at = 0;
    for (const char* part :
         {"UNLOCATED, their loads are typed: HAND\n", "miss the worst phase angle", ":\n          SUM\n",
          "Combinations lack a part", "TANK: SIDE\n", "and get no loads:\n          OLD\n",
          "3 combined loads COULD NOT", "SUM: DECK SIDES1\n"}) {
        // Each search starts where the last text was found, which makes the order part of the
        // test.
        at = told.find(part, at);
        ASSERT_NE(at, std::string::npos) << part << told;
    }
}

} // namespace
} // namespace quav
