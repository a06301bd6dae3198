/*
 * Checks backups, locks, status words and direct access on real files, mostly in a temporary
 * folder for each test. The sequential tests open unit 31 through the helpers; a second unit of
 * the same run plays the other party, since the locks also hold within one run. What was written
 * is then compared with the content on disk. Units are shared by the whole program, so a unit left
 * open would reach into the next test.
 */
#include "services/system/files.h"

#include "platform/testing.h"
#include "services/system/blockfile.h"
#include "services/system/locks.h"
#include "services/system/lowfiles.h"
#include "services/system/units.h"

#include <gtest/gtest.h>

#include <array>
#include <cerrno>
#include <filesystem>
#include <sys/stat.h>
#include <unistd.h>

using namespace quav;
using quav::testing::content;
using quav::testing::TemporaryFolder;
using quav::testing::write_file;

namespace {

int opened(TextIn name, TextIn status, TextIn form = "FORMATTED") {
    // Starts as a failure, so that a call which sets nothing does not pass for a success.
    int iostat = -1;
    FILOPN(31, "", name, "", status, form, iostat);
    return iostat;
}

int closed() {
    int iostat = -1;
    FILCLS(31, iostat);
    return iostat;
}

} // namespace

TEST(Files, NewFilesNeverOverwrite) {
    const TemporaryFolder folder;
    write_file("hull.lis", "first");
    write_file("hull.lis.bak", "older");
    // Write protection must not save the older backup: replacing a name asks for rights on the
    // folder, not on the file.
    chmod("hull.lis.bak", 0444);
    ASSERT_EQ(opened("HULL.LIS", "NEW"), 0); // typed in capitals, it means the file that is there
    EXPECT_EQ(write_line(31, "second"), 0);
    EXPECT_EQ(closed(), 0);
    EXPECT_EQ(content("hull.lis"), "second\n");
    EXPECT_EQ(content("hull.lis.bak"), "first");

    // What this run wrote stays, an older backup does not.
    for (const char* line : {"third", "fourth"}) {
        // In the first round the backup holds "first", which this run did not write, and "second"
        // replaces it. In the second round "second" is this run's own work, so it moves on to
        // ".bak.bak" before "third" takes its place.
        ASSERT_EQ(opened("hull.lis", "PRINT"), 0);
        write_line(31, line);
        closed();
    }
    EXPECT_EQ(content("hull.lis"), "fourth\n");
    EXPECT_EQ(content("hull.lis.bak"), "third\n");
    EXPECT_EQ(content("hull.lis.bak.bak"), "second\n");

    // The existing file cannot be moved: it stays, and nothing is opened.
    write_file("a", "kept");
    // A file cannot be renamed onto a folder, so setting "a" aside has to fail.
    std::filesystem::create_directory("a.bak");
    EXPECT_NE(opened("a", "NEW"), 0);
    EXPECT_FALSE(unit_is_open(31));
    EXPECT_EQ(content("a"), "kept");

    // One without content, which another run may just have begun, takes no backup's place.
    write_file("b", "");
    write_file("b.bak", "work");
    EXPECT_EQ(opened("b", "NEW"), 0);
    EXPECT_EQ(closed(), 0);
    EXPECT_EQ(content("b.bak"), "work");

    // A device is opened as it is, also through a link.
    std::filesystem::create_symlink("/dev/full", "printer");
    EXPECT_EQ(opened("printer", "NEW"), 0);
    EXPECT_EQ(write_line(31, "x"), io_disk_full);
    // /dev/full refuses what is written to it as if the disk were full. Closing reports the
    // failure again, so a caller who checks only there still learns of it.
    EXPECT_EQ(closed(), io_disk_full);
    EXPECT_TRUE(std::filesystem::is_symlink("printer"));
}

TEST(Files, HaveOneWriterWhoKeepsTheirName) {
    const TemporaryFolder folder;
    write_file("journal", "days\n");
    const auto other = [](TextIn name, TextIn status) {
        int iostat = -1;
        FILOPN(32, "", name, "", status, "FORMATTED", iostat);
        return iostat;
    };
    for (const auto& [name, status] : {std::pair{"tables", "NEW"}, {"tables", "PRINT"}, {"journal", "APPEND"}}) {
        ASSERT_EQ(opened(name, status), 0);
        write_line(31, "mine");
        for (const char* way : {"NEW", "PRINT", "APPEND"}) EXPECT_EQ(other(name, way), io_read_only) << name << way;
        EXPECT_EQ(FDOPEN(name, 7), -1);
        EXPECT_EQ(io_status(errno), io_read_only);
        // A sequential file keeps out other writers, not readers. Unit 32 still has "tables" open
        // for reading when the next round sets it aside, and that must work too.
        EXPECT_EQ(other(name, "READ"), 0);
        EXPECT_EQ(closed(), 0);
    }
    EXPECT_EQ(content("tables"), "mine\n");
    EXPECT_EQ(content("journal"), "days\nmine\n");
    // The refused attempts with "NEW" must not have moved the file before they found it in use.
    EXPECT_FALSE(std::filesystem::exists("journal.bak"));

    const int plot = FDOPEN("plot", 4);
    ASSERT_EQ(FDWRIT(plot, "picture"), 7);
    // Files opened with FDOPEN are locked in the same way, against units and against a second
    // FDOPEN.
    EXPECT_EQ(other("plot", "NEW"), io_read_only);
    EXPECT_EQ(FDOPEN("plot", 4), -1);
    EXPECT_EQ(FDCLOS(plot), 0);
    EXPECT_EQ(content("plot"), "picture");
    // Now that it is closed, the file can be set aside; this makes the "plot.bak" that is opened
    // below.
    EXPECT_EQ(other("plot", "NEW"), 0);
    close_unit(32);

    // Set aside by another run between opening and locking.
    BlockFile late;
    ASSERT_EQ(late.open("plot.bak", BlockFile::Mode::read_only), 0);
    // The descriptor belongs to the file now called "plot.bak", while "plot" is a new one. Locking
    // must notice that name and descriptor no longer lead to the same file.
    EXPECT_FALSE(lock_file(late.descriptor(), "plot", false));
    EXPECT_TRUE(lock_file(late.descriptor(), "plot.bak", false));
}

TEST(Files, ADatabaseThatSomebodyElseHasOpenKeepsItsName) {
    const TemporaryFolder folder;
    // Any user may now rename files in the folder, so a refusal can only come from the file's lock
    // or mode.
    chmod(".", 0777);
    int iostat = -1;
    DAOPEN(31, "", "HULL.MOD", "", "NEW", 4096, "UNFORMATTED", iostat);
    ASSERT_EQ(iostat, 0);
    // Permissions do not hold back root, so under root the second opening is made as an ordinary
    // user.
    const bool all_powerful = geteuid() == 0;
    const auto refusal = [&](mode_t mode) {
        chmod("HULL.MOD", mode);
        constexpr uid_t nobody = 65534;
        const int left = all_powerful ? seteuid(nobody) : 0;
        DAOPEN(32, "", "HULL.MOD", "", "NEW", 4096, "UNFORMATTED", iostat);
        const int back = all_powerful ? seteuid(0) : 0;
        // When the change of user fails, -1 stands in place of the status, which would then prove
        // nothing.
        return left == 0 && back == 0 ? iostat : -1;
    };
    // With 0444 the attempt to write is refused, but the one to read gets as far as the lock. With
    // 0 both fail for want of permission, and that is reported.
    EXPECT_EQ(refusal(0444), io_read_only);
    EXPECT_EQ(refusal(0), io_no_access);
    EXPECT_FALSE(std::filesystem::exists("HULL.MOD.bak"));
    DACLOS(31, iostat);
}

TEST(Files, StatusAndFormWords) {
    const TemporaryFolder folder;
    write_file("there", "text\n");
    const struct {
        const char* name;
        const char* status;
        const char* form;
        int iostat;
    } cases[] = {
        {"there", "OLD", "FORMATTED", 0},
        {"there", "READ", "FORMATTED", 0},
        {"there", "APPEND", "FORMATTED", 0},
        {"there", "UNKNOWN", "IEEE-UNFORMATTED", 0},
        {"", "SCRATCH", "UNFORMATTED=512", 0},
        {"missing", "OLD", "FORMATTED", io_not_found},
        {"missing", "APPEND", "FORMATTED", io_not_found},
        {"there", "old", "FORMATTED", io_bad_keyword},
        {"there", "NEW", "PRINTED", io_bad_keyword},
        {"there", "NEW", "FORMATTED=x", io_bad_keyword},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(opened(c.name, c.status, c.form), c.iostat) << c.name << " " << c.status << " " << c.form;
        closed();
    }
    // The cases with "NEW" and a bad form fail before anything is set aside, so the file is still
    // there with its text.
    EXPECT_EQ(content("there"), "text\n");

    // The record length limits the characters of a line, without its end: 4 takes "four" and
    // refuses "fives".
    ASSERT_EQ(opened("short", "NEW", "FORMATTED=4"), 0);
    EXPECT_EQ(write_line(31, "four"), 0);
    EXPECT_EQ(write_line(31, "fives"), io_record_overflow);
    closed();
}

TEST(Files, LongPathsWorkEverywhere) {
    const TemporaryFolder folder;
    // The folder's 200 characters and the name's 104 make a path of more than 300, while each part
    // stays below 255, the usual limit for a single name.
    const std::string directory = folder.path().string() + "/" + std::string(200, 'd') + "/";
    std::filesystem::create_directory(directory);
    const std::string name(100, 'n');
    int iostat = -1;
    FILOPN(31, directory, name, ".JNL", "NEW", "FORMATTED", iostat);
    EXPECT_EQ(iostat, 0);
    EXPECT_TRUE(file_is_open(directory + name + ".JNL"));
    EXPECT_EQ(closed(), 0);
    FileName full;
    FILNAM(directory, name, ".JNL", full);
    EXPECT_EQ(full.str(), directory + name + ".JNL");
    Text<6> cut;
    FILNAM("", "JOURNAL", ".JNL", cut);
    EXPECT_EQ(cut.view(), "JOURNA");

    FILREN(full, directory + "short", iostat);
    EXPECT_EQ(iostat, 0);
    // The call before took the old name away, so there is nothing left to rename.
    FILREN(full, directory + "other", iostat);
    EXPECT_EQ(iostat, 1);
    // No such file exists either: the length has to be checked first, or the answer would be 1.
    FILREN(std::string(5000, 'x'), "y", iostat);
    EXPECT_EQ(iostat, -2);
}

TEST(Files, DirectAccessRecords) {
    const TemporaryFolder folder;
    write_file("base.mod", "old database");
    int iostat = -1;
    DAOPEN(32, "", "BASE", ".MOD", "NEW", 4, "UNFORMATTED", iostat);
    ASSERT_EQ(iostat, 0);
    EXPECT_EQ(content("base.mod.bak"), "old database");
    std::array<std::int32_t, 4> words = {1, 2, 3, 4};
    // Four words are 16 bytes, so record 3 fills bytes 32 to 47. The file grows to 48 bytes
    // although records 1 and 2 were never written.
    DARDWR("W", 32, 3, words, 4, iostat);
    EXPECT_EQ(iostat, 0);
    words = {};
    // Asks for half of the record; the other two words of the array must stay 0.
    DARDWR("R", 32, 3, words, 2, iostat);
    EXPECT_EQ(iostat, 0);
    EXPECT_EQ(words, (std::array<std::int32_t, 4>{1, 2, 0, 0}));
    // Record 4 would begin at byte 48, the end of the file. Five words are 20 bytes, more than a
    // record of 16 holds.
    for (const auto& [mode, record, count, expected] :
         {std::tuple{"R", 4, 4, -3}, std::tuple{"X", 3, 4, -999}, std::tuple{"R", 0, 4, io_bad_record_number},
          std::tuple{"W", 1, 5, io_record_overflow}}) {
        DARDWR(mode, 32, record, words, count, iostat);
        EXPECT_EQ(iostat, expected) << mode << record;
    }

    // Another run must not take an open database away.
    DAOPEN(33, "", "base", ".mod", "NEW", 4, "UNFORMATTED", iostat);
    EXPECT_EQ(iostat, io_read_only);
    EXPECT_EQ(content("base.mod").size(), 48U);
    DACLOS(32, iostat);
    EXPECT_EQ(iostat, 0);
    DARDWR("R", 32, 1, words, 4, iostat);
    EXPECT_EQ(iostat, io_not_open);
}

TEST(Files, TemporaryNameLeadsIntoAFolderOfTheRunsOwn) {
    FileName first;
    TMPFNM(first);
    const std::filesystem::path path = first.str();
    struct stat status;
    ASSERT_EQ(stat(path.parent_path().c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0700U);
    // The environment changes between the two calls, but the name must not: a caller may already
    // have made files under it.
    setenv("TMPDIR", "/elsewhere", 1);
    FileName second;
    TMPFNM(second);
    unsetenv("TMPDIR");
    EXPECT_EQ(first.str(), second.str());
}
