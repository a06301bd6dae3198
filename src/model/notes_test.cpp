/*
 * Pins down the exact texts of the notes: when an assembly's name replaces its models, how topics
 * are joined and shortened, and where lines break or end early. The expected strings include
 * indents and blanks, so a change of layout in notes.cpp shows here.
 */
#include "model/notes.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using Lines = std::vector<std::string>;

TEST(Notes, NameAWholeAssemblyByItsOwnName) {
    NamedModels models;
    for (const char* model : {"AS1.1", "AS1.2", "AP1.1"}) models.look_at(model, "A", true);
    for (const char* model : {"BS1.1", "BS1.2"}) models.look_at(model, "B", model != std::string("BS1.2"));
    models.look_at("CS1.1", "C", false);
    // Comes after B and C but still joins A, which keeps its first place in the result.
    models.look_at("AP1.2", "A", true);
    EXPECT_EQ(models.names(), (Lines{"A", "BS1.1"}));
}

TEST(Notes, PutModelsBehindWhatTheyHaveInCommon) {
    ModelsByTopic loads;
    const auto look_at = [&](const std::string& resultcase, bool first, bool second) {
        loads.look_at(resultcase, "AP1", "A", first);
        loads.look_at(resultcase, "AP2", "A", second);
    };
    look_at("TANK", true, true);
    look_at("WIND", true, false);
    look_at("CALM", false, false);
    look_at("SLAM", true, true);
    EXPECT_EQ(loads.lines(), (Lines{"   TANK SLAM: A", "   WIND: AP1"}));
    // With TANK and SLAM this makes 42 topics for the same models; four are shown and 38 counted.
    for (int i = 1; i <= 40; ++i) look_at(std::to_string(i), true, true);
    EXPECT_EQ(loads.lines(), (Lines{"   TANK SLAM 1 2 and 38 more: A", "   WIND: AP1"}));
    EXPECT_EQ(loads.lines(1), (Lines{"   TANK SLAM 1 2 and 38 more: A", "   ..."}));
}

TEST(Notes, PutEightNamesIntoALineOrAsManyAsFit) {
    EXPECT_EQ(lines_of_names({}).size(), 0U);
    EXPECT_EQ(lines_of_names(Lines(9, "HULL")), (Lines{"   HULL HULL HULL HULL HULL HULL HULL HULL", "   HULL"}));
    EXPECT_EQ(lines_of_names({"A0", "A2"}, "TANK"), Lines{"   TANK: A0 A2"});
    EXPECT_EQ(lines_of_names(Lines(40, "HULL")).size(), 5U);
    // Five lines of eight hold 40 names, which leaves 4.
    EXPECT_EQ(lines_of_names(Lines(44, "HULL")).back(), "   and 4 more");
    // 80 - 7 = 73, the width that lines_of_names keeps to. Names of eight letters reach it after
    // seven in a line, before the limit of eight names applies.
    const std::size_t width = 80 - std::string("     * ").size();
    for (const std::string topic : {"", "UNLOCATED, their loads are typed"})
        for (const std::string& line : lines_of_names(Lines(20, "DECKS2.3"), topic))
            EXPECT_LE(line.size(), width) << line;
}

} // namespace
} // namespace quav
