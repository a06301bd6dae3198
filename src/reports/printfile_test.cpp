#include "reports/printfile.h"

#include "platform/testing.h"
#include "reports/printer/report.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/system/options.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <initializer_list>
#include <utility>

using namespace quav;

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
        const std::string text = quav::testing::content(file);
        const std::size_t title = text.rfind("Title");
        return text.find('\n', title) - text.rfind('\n', title) - 1;
    }

private:
    quav::testing::TemporaryFolder folder_;
};

} // namespace

TEST_F(PrintSettings, DirectReportsToFilesOfBothOrientations) {
    ::testing::internal::CaptureStdout();
    print();
    EXPECT_NE(::testing::internal::GetCapturedStdout().find("a line"), std::string::npos);
    EXPECT_FALSE(std::filesystem::exists("FIRST.LIS"));

    set({{"PRTALT", "DESTINATION"}, {"PRTDES", "FILE"}});
    print();
    set({{"PRTALT", "FILE"}, {"PRTPFX", ""}, {"PRTNAM", "SECOND"}});
    set({{"PRTALT", "PAGE-ORIENTATION"}, {"PRTPAG", "LANDSCAPE"}});
    print();
    close_print_file();
    EXPECT_EQ(page_width("FIRST.LIS"), 79U);
    EXPECT_EQ(page_width("SECOND.LIS"), 131U);
}

TEST_F(PrintSettings, GoOnInTheFileThatIsOpen) {
    set({{"PRTALT", "DESTINATION"}, {"PRTDES", "FILE"}});
    for (const char* name : {"DECK", "DECK", "SIDE", "DECK"}) {
        set({{"PRTALT", "FILE"}, {"PRTPFX", ""}, {"PRTNAM", name}});
        print();
    }
    close_print_file();
    const auto tables = [](const char* file) {
        const std::string text = quav::testing::content(file);
        int n = 0;
        for (std::size_t at = text.find("a line"); at != std::string::npos; at = text.find("a line", at + 1)) ++n;
        return n;
    };
    EXPECT_EQ(tables("DECK.LIS.bak"), 2);
    EXPECT_EQ(tables("SIDE.LIS"), 1);
    EXPECT_EQ(tables("DECK.LIS"), 1);
}

TEST_F(PrintSettings, MakeRoomForARowOnTheShortestPage) {
    ArgParseOne("/PRINT-PAGESIZE=1");
    set_up_printing("", "SHORT");
    ArgParseOne("/PRINT-PAGESIZE=60");
    set({{"PRTALT", "DESTINATION"}, {"PRTDES", "FILE"}});
    print();
    close_print_file();
    EXPECT_NE(quav::testing::content("SHORT.LIS").find("a line"), std::string::npos);
}

TEST_F(PrintSettings, TellWhatIsWrongWithAFile) {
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
    EXPECT_NE(quav::testing::content("SECOND.LIS").find("a line"), std::string::npos);
}
