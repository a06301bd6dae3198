/*
 * Checks that error numbers and their parameters become the right message lines, and that a stop
 * leaves the right data on file. The first test calls DSERRO in this process and compares only the
 * text that the call added. The second lets a child process stop, then opens the database again
 * and counts the records that were saved.
 */
#include "database/errors.h"

#include "database/pool.h"
#include "database/records.h"
#include "database/testing.h"

#include <string>
#include <vector>

namespace quav {
namespace {

using testing::content;
using testing::TestDatabase;

/// Lines as the message module writes them, without the room that it leaves for stars.
std::vector<std::string> lines_since(std::size_t before) {
    std::vector<std::string> lines;
    const std::string text = TestDatabase::messages().substr(before);
    for (std::size_t begin = 0; begin < text.size();) {
        const std::size_t end = text.find('\n', begin);
        // Drops seven characters at the front: a line from 0 to a newline at 20 gives the 13
        // characters from 7 on.
        lines.push_back(text.substr(begin + 7, end - begin - 7));
        begin = end + 1;
    }
    return lines;
}

TEST(DatabaseErrors, FillTheirTexts) {
    const TestDatabase database;
    const std::string indent(18, ' ');
    const std::string long_name(80, 'x');
    // The long name is expected cut to 61 characters, and 123456789, too wide for its eight
    // places, as stars.
    struct {
        int error;
        std::initializer_list<int> parameters;
        std::string text;
        std::vector<std::string> lines;
    } const cases[] = {
        {-19,
         {3, 2},
         "A$$.MOD",
         {"%DS--------INFO:  DATABASE file", indent + "A$$.MOD", indent + "has previously NOT BEEN CLOSED properly",
          indent + "DATABASE file may be incorrect or incomplete",
          indent + "No. times opened =      3 and closed =      2"}},
        {-60,
         {2, 9, 1},
         "",
         {"%DS--------INFO:       2 TABLE and FIELD description errors detected",
          indent + "DIRECTORY DBUNI =        9 and IDDIR =        1 CLOSED"}},
        {-14,
         {608},
         long_name,
         {"%DS--------INFO:  Failed to WRITE to DATABASE file", indent + long_name.substr(0, 61),
          indent + "   608:NO SPACE LEFT ON DEVICE"}},
        {-13,
         {-1},
         "B.MOD",
         {"%DS--------INFO:  Failed to READ from DATABASE file", indent + "B.MOD",
          indent + "DATABASE file is empty or incomplete"}},
        {-54,
         {7, 8, 123456789},
         "LAFLD",
         {"%DS--------ERROR: FIELD description ERROR detected in DSFLD", indent + "Illegal value of LAFLD",
          indent + "New value        7 =/        8 Old value", indent + "IDFLD = ********"}},
    };
    for (const auto& each : cases) {
        // Remembered before the call, so that messages of earlier cases do not enter the
        // comparison.
        const std::size_t before = TestDatabase::messages().size();
        DSERRO(each.error, "DSFLD", each.parameters, each.text);
        EXPECT_EQ(lines_since(before), each.lines);
    }
}

TEST(DatabaseErrors, StopTheRunWithoutLosingWhatWasSaved) {
    const TestDatabase database;
    int IDTAB = 0, ISTAT = 0, IAREC = 0;
    DSTAB(IDTAB, "T", table_cleared, "");
    // Saves the table while it has no record, so a later count of 0 means that the stop wrote
    // nothing.
    DSSAVE(ISTAT);
    const auto records = [&] { return database.open() == 0 ? directory().state(IDTAB).records : -1; };
    // Runs in the child of EXPECT_EXIT. The record is added first and not saved here; whether it
    // is found afterwards depends on the stop alone.
    const auto stop = [&](int error) {
        DSRECN(IDTAB, IAREC, ISTAT);
        DSERRO(error, "DSTEST");
    };
    // What the program did wrong does not spoil the data; when memory or file are wrong, nothing more is written.
    EXPECT_EXIT(stop(-3), ::testing::ExitedWithCode(1), "FATAL SYSTEM ERROR FROM DSERRO");
    EXPECT_EQ(records(), 0);
    EXPECT_EXIT(stop(-5), ::testing::ExitedWithCode(1), "");
    EXPECT_NE(TestDatabase::messages().find("Illegal error number =   -5"), std::string::npos);
    EXPECT_EQ(records(), 0);
    EXPECT_EXIT(stop(-101), ::testing::ExitedWithCode(1), "");
    // Here the child's record did reach the file, unlike after -3 and -5.
    EXPECT_EQ(records(), 1);

    const std::string dump = content("dsdump.dmp");
    for (const char* part :
         {"DATA STRUCTURE SYSTEM (DS)\n##########################\n", "MCDIR = 1     NODIR = 1     CCDIR = 1",
          "TABLES TABLE\n============\n", "VIRTUAL DATA ARRAY"})
        EXPECT_NE(dump.find(part), std::string::npos) << part;
}

} // namespace
} // namespace quav
