/*
 * Runs the print settings against real files and reads the pages back. Each test starts with the
 * screen as destination, changes settings through the parameter store as SET PRINT does, and
 * prints a report of one line. The file names are relative, so the tests depend on the fixture's
 * temporary folder.
 */
#include "reports/printfile.h"

#include "platform/testing.h"
#include "reports/printer/report.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/system/options.h"

#include <gtest/gtest.h>

#include <csignal>
#include <filesystem>
#include <initializer_list>
#include <sstream>
#include <string>
#include <sys/resource.h>
#include <utility>

using namespace quav;
using quav::testing::content;
using quav::testing::write_file;

namespace {

/// The printer as the program sets it up at its start: reports go to the screen.
class PrintSettings : public ::testing::Test {
protected:
    PrintSettings() {
        MESSAG(6, 5, 2);
        set_up_printing("", "FIRST");
    }
    static void set(std::initializer_list<std::pair<const char*, const char*>> choices) {
        int status = 0;
        // Emptied first, so that a choice from an earlier call is not taken for one of this call.
        TBRSET();
        for (const auto& [key, value] : choices) XSPTXT(key, value, status);
        set_print();
    }
    static void print() {
        Report report;
        report.open({.name = "T", .headers = {"Title"}, .fields = {{"F", "", "A", 8}}});
        report.line("a line");
    }
    /// Columns of the page: the sub page number ends with the line.
    static std::size_t page_width(const char* file) {
        const std::string text = content(file);
        // The last title counts, so the width is that of the page printed last. With line ends at
        // 100 and 180 the line between them has 180 - 100 - 1 = 79 columns.
        const std::size_t title = text.rfind("Title");
        return text.find('\n', title) - text.rfind('\n', title) - 1;
    }

private:
    // As a member it is made before the constructor's body runs, so the set-up already finds the
    // folder.
    quav::testing::TemporaryFolder folder_;
};

} // namespace

TEST_F(PrintSettings, DirectReportsToFilesOfBothOrientations) {
    ::testing::internal::CaptureStdout();
    print();
    EXPECT_NE(::testing::internal::GetCapturedStdout().find("a line"), std::string::npos);
    // Naming a file at set-up must not create it while reports go to the screen.
    EXPECT_FALSE(std::filesystem::exists("FIRST.LIS"));

    set({{"PRTALT", "DESTINATION"}, {"PRTDES", "FILE"}});
    print();
    set({{"PRTALT", "FILE"}, {"PRTPFX", ""}, {"PRTNAM", "SECOND"}});
    set({{"PRTALT", "PAGE-ORIENTATION"}, {"PRTPAG", "LANDSCAPE"}});
    // Landscape was chosen after the switch to SECOND, so FIRST keeps its 79 columns.
    print();
    close_print_file();
    EXPECT_EQ(page_width("FIRST.LIS"), 79U);
    EXPECT_EQ(page_width("SECOND.LIS"), 131U);
}

TEST_F(PrintSettings, GoOnInTheFilesOfThisRun) {
    write_file("DECK.LIS", "of a former run");
    // The link leads to a name, so it reaches the new DECK.LIS once the former one has been moved
    // aside.
    std::filesystem::create_symlink("DECK.LIS", "LINK.LIS");
    set({{"PRTALT", "DESTINATION"}, {"PRTDES", "FILE"}});
    const auto print_to = [](const char* name) {
        set({{"PRTALT", "FILE"}, {"PRTPFX", ""}, {"PRTNAM", name}});
        print();
    };
    /// "B" for each first page, the number of each page with a table; a blank for each new page.
    const auto pages = [](const char* file) {
        std::istringstream lines(content(file));
        std::string found;
        for (std::string line; std::getline(lines, line);) {
            if (line == "\f") found += ' ';
            if (line.find("Program id") != std::string::npos) found += 'B';
            if (line.find(" PROGRAM: MIRTO ") != std::string::npos) found += line.back();
        }
        return found;
    };
    for (const char* name : {"DECK", "DECK", "SIDE", "./DECK", "SIDE", "LINK"}) print_to(name);
    // SIDE stays the print file, which the report under the size limit below relies on.
    print_to("SIDE");
    // DECK twice in a row gives "B 1 2", as the file was not left in between. Each return from
    // SIDE, by "./DECK" or by the link, adds a first page and counts from 1 again.
    EXPECT_EQ(pages("DECK.LIS"), "B 1 2 B 1 B 1");
    EXPECT_EQ(pages("SIDE.LIS"), "B 1 B 1 B 1");
    EXPECT_EQ(content("DECK.LIS.bak"), "of a former run");
    EXPECT_FALSE(std::filesystem::exists("SIDE.LIS.bak"));

    // What others put there meanwhile is theirs, and what a full disk broke off begins anew.
    write_file("OTHER.LIS", "of another run");
    std::filesystem::rename("OTHER.LIS", "DECK.LIS");
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // Leaves 100 bytes for the next report. The hard limit is kept, so the usual soft limit can be
    // restored.
    const rlimit small{std::filesystem::file_size("SIDE.LIS") + 100, usual.rlim_max};
    // The signal for a file beyond its limit would end the test program; when it is ignored, the
    // write fails with an error instead.
    const auto former = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &small);
    print();
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, former);
    for (const char* name : {"DECK", "SIDE"}) print_to(name);
    close_print_file();
    EXPECT_EQ(content("DECK.LIS.bak"), "of another run");
    EXPECT_EQ(pages("DECK.LIS"), "B 1");
    // A piece of the broken report may follow the three whole ones, so only the beginning is
    // compared.
    EXPECT_TRUE(pages("SIDE.LIS.bak").starts_with("B 1 B 1 B 1"));
    EXPECT_EQ(pages("SIDE.LIS"), "B 1");
}

TEST_F(PrintSettings, MakeRoomForARowOnTheShortestPage) {
    ArgParseOne("/PRINT-PAGESIZE=1");
    set_up_printing("", "SHORT");
    // Set back before anything is printed: the size of 1 reaches the report only through the
    // set-up above.
    ArgParseOne("/PRINT-PAGESIZE=60");
    set({{"PRTALT", "DESTINATION"}, {"PRTDES", "FILE"}});
    print();
    close_print_file();
    EXPECT_NE(content("SHORT.LIS").find("a line"), std::string::npos);
}

TEST_F(PrintSettings, TellWhatIsWrongWithAFile) {
    // This device can be opened, but each write to it fails for want of space.
    std::filesystem::create_symlink("/dev/full", "FIRST.LIS");
    set({{"PRTALT", "DESTINATION"}, {"PRTDES", "FILE"}});
    ::testing::internal::CaptureStdout();
    print();
    set({{"PRTALT", "FILE"}, {"PRTNAM", " "}});
    set({{"PRTALT", "FILE"}, {"PRTNAM", "SECOND"}});
    print();
    close_print_file();
    EXPECT_EQ(::testing::internal::GetCapturedStdout(), "    ** The print file is not complete: FIRST.LIS\n"
                                                        "          608:NO SPACE LEFT ON DEVICE\n"
                                                        "    ** Device file name length is equal to zero\n"
                                                        "    ** Error during close of old print file FIRST.LIS\n");
    // The failed close of FIRST.LIS must not keep the new file from being opened.
    EXPECT_NE(content("SECOND.LIS").find("a line"), std::string::npos);
}
