/*
 * Checks how findings are shortened and told, mostly by meeting a limit of counts.cpp exactly and
 * then passing it: ten pairs and eleven, ten names and eleven, two full lines of names and more.
 * The first tests compare returned lines; the last two open a test database and read back the
 * messages sent.
 */
#include "model/counts.h"
#include "model/testing.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace quav {
namespace {

TEST(Counts, NameAWholeAssemblyByItsOwnName) {
    NamedModels models;
    for (const char* model : {"AS1.1", "AS1.2", "AP1.1"}) models.look_at(model, "A", true);
    // BS1.2 is looked at but not meant, so B is not whole and BS1.1 stands under its own name. The
    // comparison needs a std::string, as two char pointers would compare addresses.
    for (const char* model : {"BS1.1", "BS1.2"}) models.look_at(model, "B", model != std::string("BS1.2"));
    models.look_at("CS1.1", "C", false);
    // A comes back after B and C and still stands first; its four models and one of B make the 5.
    models.look_at("AP1.2", "A", true);
    EXPECT_EQ(models.count(), 5);
    EXPECT_EQ(models.names(), (std::vector<std::string>{"A", "BS1.1"}));
}

TEST(Counts, PutModelsBehindWhatTheyHaveInCommon) {
    ModelsByTopic loads;
    const auto look_at = [&](const char* resultcase, bool first, bool second) {
        loads.look_at(resultcase, "AP1", "A", first);
        loads.look_at(resultcase, "AP2", "A", second);
        // If repeated models were not filtered out, TANK would count AP2 twice and the sum below
        // would be 4.
        loads.look_at(resultcase, "AP2", "A", second); // again
    };
    look_at("TANK", true, true);
    look_at("WIND", true, false);
    EXPECT_EQ(loads.count(), 3);
    EXPECT_EQ(loads.lines_of_pairs(), (std::vector<std::string>{"   A under TANK", "   AP1 under WIND"}));
    // TANK, WIND and these eight give one pair each, ten in all, which still get a line each.
    for (const char* resultcase : {"LC1", "LC2", "LC3", "LC4", "LC5", "LC6", "LC7", "LC8"})
        look_at(resultcase, true, true);
    EXPECT_EQ(loads.lines_of_pairs().back(), "   A under LC8") << "ten pairs";
    look_at("LC9", true, true);
    EXPECT_EQ(loads.lines_of_pairs(),
              (std::vector<std::string>{"   TANK LC1 LC2 LC3 LC4 LC5 LC6 LC7", "   LC8 LC9: A", "   WIND: AP1"}));
    EXPECT_EQ(loads.lines(1), (std::vector<std::string>{"   TANK LC1 LC2 LC3 LC4 LC5 LC6 LC7", "   ..."}));
}

TEST(Counts, NameTheFirstTen) {
    NamedCount plates;
    for (int i = 1; i <= 10; ++i) plates.add("P" + std::to_string(i));
    EXPECT_EQ(plates.lines().back(), "   P10");
    plates.add("P11");
    const Note note = plates.note("plate", "plates");
    // The heading, ten names and the dots.
    EXPECT_EQ(note.size(), 12U);
    EXPECT_EQ(note.front(), "11 plates");
    EXPECT_EQ(note.back(), "   ...");
}

TEST(Counts, PutEightNamesIntoALineOrAsManyAsFit) {
    EXPECT_EQ(lines_of_names({}).size(), 0U);
    const std::vector<std::string> lines = lines_of_names(std::vector<std::string>(9, "HULL"));
    EXPECT_EQ(lines, (std::vector<std::string>{"   HULL HULL HULL HULL HULL HULL HULL HULL", "   HULL"}));
    EXPECT_EQ(lines_of_names({"A0", "A2"}, "TANK"), std::vector<std::string>{"   TANK: A0 A2"});
    // Sixteen names fill two lines exactly, so no line about a rest follows.
    EXPECT_EQ(lines_of_names(std::vector<std::string>(16, "HULL"), "", 2).size(), 2U);
    EXPECT_EQ(lines_of_names(std::vector<std::string>(20, "HULL"), "", 2).back(), "   and 4 more");
    // The prefix takes 7 of 80 columns and leaves 73, the width in lines_of_names. Behind the long
    // topic only four names fit into the first line: 36 + 4 * 9 = 72.
    const std::size_t width = 80 - std::string("     * ").size();
    for (const std::string topic : {"", "UNLOCATED, their loads are typed"})
        for (const std::string& line : lines_of_names(std::vector<std::string>(20, "DECKS2.3"), topic))
            EXPECT_LE(line.size(), width) << line;
}

TEST(Counts, TellALongNoteInSeveralMessages) {
    testing::ModelDatabase database;
    Note note{"60 plates changed:"};
    for (int i = 1; i <= 60; ++i) note.push_back("   plate " + std::to_string(i));
    warn(note);
    warn({});
    const std::string told = database.messages();
    EXPECT_EQ(told.find("WARNING: 60 plates changed:\n"), told.find("WARNING")) << told;
    EXPECT_EQ(std::ranges::count(told, '\n'), 61);
    EXPECT_EQ(std::ranges::count(told, '*'), 1);
    EXPECT_NE(told.find("plate 24\n"), std::string::npos);
    EXPECT_NE(told.find("plate 60\n"), std::string::npos);
}

TEST(Counts, TellNotesInShortThatAreLongAndStandElsewhere) {
    testing::ModelDatabase database;
    const auto missing = [](std::size_t count) {
        return note_about("Loads are missing:", lines_of_names(std::vector<std::string>(count, "HULL")),
                          {"Make them."});
    };
    warn_of_each({missing(300), missing(1), {}}, "PRINT names them.");
    EXPECT_EQ(database.messages(), "     * WARNING: Loads are missing.\n       Make them.\n       PRINT names them.\n"
                                   "     * WARNING: Loads are missing:\n          HULL\n       Make them.\n")
        << "in their order: the worst stands last";
    warn_of_each({missing(300)});
    // 300 names make 38 lines, with heading and advice 40. No place to point to is given, so all
    // are told.
    EXPECT_EQ(std::ranges::count(database.messages(), '\n'), 40);
}

} // namespace
} // namespace quav
