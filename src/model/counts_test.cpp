#include "model/counts.h"
#include "model/testing.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace quav {
namespace {

TEST(Counts, NameAWholeAssemblyByItsOwnName) {
    NamedModels models;
    for (const char* model : {"AS1.1", "AS1.2", "AP1.1"}) models.look_at(model, "A", true);
    for (const char* model : {"BS1.1", "BS1.2"}) models.look_at(model, "B", model != std::string("BS1.2"));
    models.look_at("CS1.1", "C", false);
    models.look_at("AP1.2", "A", true);
    EXPECT_EQ(models.count(), 5);
    EXPECT_EQ(models.names(), (std::vector<std::string>{"A", "BS1.1"}));
}

TEST(Counts, PutEightNamesIntoALineOrAsManyAsFit) {
    EXPECT_EQ(lines_of_names({}).size(), 0U);
    const std::vector<std::string> lines = lines_of_names(std::vector<std::string>(9, "HULL"));
    EXPECT_EQ(lines, (std::vector<std::string>{"   HULL HULL HULL HULL HULL HULL HULL HULL", "   HULL"}));
    EXPECT_EQ(lines_of_names({"A0", "A2"}, "TANK"), std::vector<std::string>{"   TANK: A0 A2"});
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

} // namespace
} // namespace quav
