/*
 * Tries directories as a caller does: several in one file, some without a named file, more data
 * than memory may hold, wrong definitions and arguments, and saving together with a callback. The
 * fixture sets up the system and a new file for each test, and its helpers create, open, fill and
 * read the current directory. A fill writes one number into all its records, so a single value
 * read back tells which fill has survived. Opening or creating changes what is current, so the
 * order of calls decides which directory the helpers work on.
 */
#include "database/directories.h"

#include "database/fields.h"
#include "database/pool.h"
#include "database/records.h"
#include "database/storage.h"
#include "database/testing.h"

#include <filesystem>
#include <functional>
#include <string>

namespace quav {
namespace {

using testing::TestDatabase;

/// A file for three directories, of which two can be open.
class Directories : public ::testing::Test {
protected:
    Directories() {
        DSINIT(2, 4, 4, 8, 5, 7, 8, 0);
        DSDBFO(10, new_file, "D.MOD", 3, ISTAT);
        EXPECT_EQ(ISTAT, 0);
    }

    void create(int IDDIR, int tables = 2, int fields = 2, int words = 1 << 16) {
        DSDIRO(10, IDDIR, 55, 0, 51, "DIR" + std::to_string(IDDIR), tables, fields, words, ISTAT);
        ASSERT_EQ(ISTAT, 0);
    }
    void open(int IDDIR) {
        DSDIRO(10, IDDIR, 56, 0, 51, name, MXTAB, MXFLD, MSDIR, ISTAT);
        ASSERT_EQ(ISTAT, 0);
    }
    /// Fills several pages of the current directory.
    static void fill(int value) {
        int IDTAB = 0, IDFLD = 0, IAREC = 0, status = 0;
        DSTAB(IDTAB, "T", table_cleared, "");
        DSFLD(IDFLD, "T.V", kind::integer_array, JNONE, JNONE, 1000, JNONE, "");
        const std::vector<int> values(1000, value);
        // 20 records of 1000 integers take 20000 words, nearly five pages of 4096 before any
        // headers.
        for (int i = 0; i < 20; ++i) {
            DSRECN(IDTAB, IAREC, status);
            DSXIA(JPUT, IDTAB, IAREC, IDFLD, values, 1000, 1000);
        }
    }
    /// The value in the last record, 0 when there is none.
    static int value() {
        int IAREC = -1, result = 0, count = 0;
        // Going backwards from -1 arrives at the last record. The address stays -1 when the table
        // has none.
        DSADAD(1, previous_record, IAREC);
        if (IAREC != -1) DSXIA(JGET, 1, IAREC, 1, result, 1, count);
        return result;
    }

    // Declared first, so it is set up before the constructor's body opens a file and is destroyed
    // after the other members.
    const TestDatabase folder;
    int ISTAT = -1;
    Text<80> name;
    int MXTAB = 0, MXFLD = 0, MSDIR = 0;
};

TEST_F(Directories, LieSideBySideInAFile) {
    create(1);
    fill(1);
    // The zeros ask for the defaults, which are compared after the directory has been opened
    // again.
    create(2, 0, 0, 0);
    fill(2);
    DSDIRS(10, 1, 1, ISTAT);
    EXPECT_EQ(value(), 2) << "the other one stays current";
    // This drops what the second fill wrote. The directory itself was saved when it was created
    // and can be opened again, with no records.
    DSDIRS(10, 2, 3, ISTAT);
    EXPECT_EQ(current_directory(), nullptr);

    open(1);
    EXPECT_EQ(value(), 1);
    open(2);
    EXPECT_EQ(std::tuple(name.str(), MXTAB, MXFLD, MSDIR), std::tuple("DIR2", 48, 144, 16777216));
    EXPECT_EQ(directory().state(1).records, 0) << "it was closed without saving";
    fill(3);
    // Directory 2 is open with unsaved records at this point; the 3 read from it after reopening
    // shows that closing the file saved them.
    DSDBFS(10, 1, ISTAT);
    ASSERT_EQ(ISTAT, 0);

    DSDBFO(10, old_file, "D.MOD", MXTAB, ISTAT);
    ASSERT_EQ(ISTAT, 0);
    EXPECT_EQ(MXTAB, 3);
    open(1);
    EXPECT_EQ(value(), 1);
    open(2);
    EXPECT_EQ(value(), 3);

    // The pages of a deleted directory are used again.
    const auto size = std::filesystem::file_size("D.MOD");
    DSDIRS(10, 2, 5, ISTAT);
    create(3);
    fill(4);
    DSSAVE(ISTAT);
    EXPECT_EQ(ISTAT, 0);
    // Directory 3 has been filled and saved, yet the file has not grown, so it was given the pages
    // that directory 2 left.
    EXPECT_EQ(std::filesystem::file_size("D.MOD"), size);
}

TEST_F(Directories, NeedNoFileOfTheirOwn) {
    DSDIRO(0, 1, 55, 0, 51, "MEMORY", 2, 2, 1 << 16, ISTAT);
    ASSERT_EQ(ISTAT, 0);
    fill(5);
    DSSAVE(ISTAT);
    EXPECT_EQ(std::pair(value(), ISTAT), std::pair(5, 0));
    DSDBFO(11, scratch_file, "", 1, ISTAT);
    ASSERT_EQ(ISTAT, 0);
    DSDIRO(11, 1, 55, 0, 51, "SCRATCH", 2, 2, 1 << 16, ISTAT);
    fill(6);
    // Mode 2 leaves the directory open, as the value can be read right after it.
    DSDBFS(11, 2, ISTAT);
    EXPECT_EQ(std::pair(value(), ISTAT), std::pair(6, 0));
    DSDBFS(0, 0, ISTAT);
    EXPECT_EQ(ISTAT, 0);
}

TEST_F(Directories, KeepNoMorePagesInMemoryThanTheyMay) {
    constexpr int pool_pages = 20;
    // Starts the system again with a limit of 20 pages for the memory of the directories.
    DSINIT(1, 4, 4, 8, 3, 7, 8, pool_pages * page_words);
    DSDBFO(10, new_file, "E.MOD", 1, ISTAT);
    create(1, 2, 2, 1 << 22);
    // 600 records of 1000 integers need more than 146 pages, so most of them must leave memory and
    // be read back later.
    for (int i = 1; i <= 30; ++i) fill(i);
    EXPECT_LE(directory().pages_in_memory(), pool_pages + 1);
    std::vector<int> values;
    int IAREC = -1;
    for (DSADAD(1, next_record, IAREC); IAREC != -1; DSADAD(1, next_record, IAREC)) {
        int count = 0;
        values.push_back(0);
        DSXIA(JGET, 1, IAREC, 1, values.back(), 1, count);
    }
    ASSERT_EQ(values.size(), 600u);
    // Every fill made 20 records in a row: record 45, counted from 0, comes from the third and
    // holds 45 / 20 + 1 = 3.
    for (std::size_t i = 0; i < values.size(); ++i) EXPECT_EQ(values[i], static_cast<int>(i / 20) + 1);
    EXPECT_LE(directory().pages_in_memory(), pool_pages + 1);

    int IDTAB = 0, IDFLD = 0;
    DSTAB(IDTAB, "LIST", table_cleared, "");
    DSFLD(IDFLD, "LIST.V", kind::integer_list, JNONE, JNONE, JNONE, JNONE, "");
    // The list alone is as large as the pool, which leaves no room for the rest of the record.
    DSRECV(IDTAB, 1, std::vector{pool_pages * page_words}, std::vector{IDFLD}, IAREC, ISTAT);
    EXPECT_EQ(std::pair(IAREC, ISTAT), std::pair(-1, -10)) << "one record larger than the pool";
    EXPECT_TRUE(std::filesystem::exists("dsdump.dmp"));
}

TEST_F(Directories, AreClosedWhenTheirDefinitionsAreWrong) {
    create(1);
    int IDTAB = 0;
    // 99 is not a code for a table here. The error is counted, not fatal, and comes to light when
    // DSDIRU ends the definitions.
    DSTAB(IDTAB, "T", 99, "");
    DSDIRU(10, 1, 0, "", ISTAT);
    EXPECT_EQ(ISTAT, -60);
    EXPECT_EQ(current_directory(), nullptr);
    EXPECT_NE(TestDatabase::messages().find("     1 TABLE and FIELD description errors"), std::string::npos);
}

TEST_F(Directories, RefuseWrongArguments) {
    create(1);
    const struct {
        const char* message;
        std::function<void()> call;
    } cases[] = {
        {"DIRECTORY is already OPEN", [&] { open(1); }},
        {"IDDIR =        4 is out of range 1 to        3", [&] { create(4); }},
        {"DIRECTORY NOT defined on DATABASE file", [&] { open(2); }},
        {"Illegal value of MSDIR =    268435457", [&] { create(2, 1, 1, (1 << 28) + 1); }},
        {"DIRECTORY is NOT OPEN", [&] { DSDIRS(10, 2, 1, ISTAT); }},
        {"Illegal value of xxSTAT =    4", [&] { DSDBFS(0, 4, ISTAT); }},
        {"DBUNI =        0 has to be positive", [&] { DSDBFS(0, 1, ISTAT); }},
        {"on DATABASE file DBUNI =       11", [&] { DSDBFS(11, 1, ISTAT); }},
        {"DBUNI =       10 is already in use", [&] { DSDBFO(10, new_file, "E.MOD", 1, ISTAT); }},
        {"DS COMMON block control table =          185", [&] { DSINIT(1, 4, 4, 8, 3, 7, 8, 100); }},
    };
    for (const auto& each : cases) {
        // The call runs in a child process that ends with code 1, so the next case finds directory
        // 1 open and nothing else changed. The empty pattern accepts any output; the message is
        // looked for separately.
        EXPECT_EXIT(each.call(), ::testing::ExitedWithCode(1), "");
        EXPECT_NE(TestDatabase::messages().find(each.message), std::string::npos) << each.message;
    }
}

TEST_F(Directories, AreSavedTogetherWithWhatAKilledRunMustLeaveBesideThem) {
    create(1);
    fill(7);
    int calls = 0;
    int writes = 0;
    watch_disk([&](std::int64_t, std::span<const std::int32_t> words) {
        // A call without words is not counted as a write.
        writes += words.empty() ? 0 : 1;
        return 0;
    });
    const auto journal = [&] {
        ++calls;
        // Counting starts again here, so that afterwards `writes` holds what was written after the
        // callback.
        writes = 0;
    };
    DSSAVE(ISTAT, journal);
    EXPECT_EQ(writes, 1) << "only the one that makes the new state count follows";
    DSSAVE(ISTAT, journal);
    // The watcher refers to variables of this test and has to be gone before they are.
    watch_disk({});
    EXPECT_EQ(calls, 1) << "nothing had changed";
}

} // namespace
} // namespace quav
