/*
 * Runs the page routines against a file on unit 21 and compares what they write character by
 * character. The fixture sets the module up anew for each test, and printed() returns the part
 * added since its last call, with date and time replaced by fixed letters so that the expected
 * texts hold on any day. Wrong calls end the process and are therefore run as death tests.
 */
#include "services/output/pages.h"

#include "platform/testing.h"
#include "services/output/fatal.h"
#include "services/system/options.h"
#include "services/system/units.h"
#include "services/text/dates.h"

#include <gtest/gtest.h>

#include <cctype>
#include <utility>

using namespace quav;

namespace {

/// Pages that are written to a file of the test's own.
class Pages : public ::testing::Test {
protected:
    // The order matters: INIPRT puts the print unit back to 6, and INIUNI stops the run when the
    // module is not set up.
    Pages() {
        connect_unit(21, "pages", UnitAccess::create, UnitForm::text);
        INIPRT();
        INIUNI(21);
    }
    // The module state outlives the test, so it must not go on naming the closed unit.
    ~Pages() override {
        close_unit(21);
        INIPRT();
    }
    /// What has been written since the last call, without the page's date and time.
    std::string printed() {
        flush_unit(21);
        std::string all = quav::testing::content("pages");
        // The old length is the start of the new part, and the new length is stored for the next
        // call.
        std::string text = all.substr(std::exchange(seen_, all.size()));
        Text<11> today;
        DATTXT(today);
        // Each replacement is as long as what it replaces, so positions stay valid. A colon after
        // the minutes tells the long time of wide headings from the short one of narrow headings.
        for (std::size_t at = 0; at < text.size(); ++at) {
            const auto digits = [&](std::size_t n) {
                return std::isdigit(text[at + n]) && std::isdigit(text[at + n + 1]);
            };
            if (text.compare(at, 11, today.view()) == 0) text.replace(at, 11, "dd-MMM-yyyy");
            if (at + 5 < text.size() && digits(0) && text[at + 2] == ':' && digits(3))
                text.replace(at, text[at + 5] == ':' ? 8 : 5, text[at + 5] == ':' ? "hh:mm:ss" : "hh:mm");
        }
        return text;
    }
    static void define(void (*heading)(TextsIn, int, bool), std::vector<Text<200>> lines, bool reset = true) {
        heading(lines, static_cast<int>(lines.size()), reset);
    }

private:
    // As a member it is built before the constructor body connects the unit, and destroyed after
    // the destructor body has closed it.
    quav::testing::TemporaryFolder folder_;
    std::size_t seen_ = 0;
};

std::string blanks(int n) {
    return std::string(static_cast<std::size_t>(n), ' ');
}

} // namespace

TEST_F(Pages, CarryTheirHeadings) {
    define(MAIHDG, {"PROGRAM", "", "HULL 12"});
    define(SUBHDG, {"SUMMARY"});
    const std::vector<Text<20>> table{"NAME  USAGE", "-----------"};
    INIPAG(60, 79, 1, false);
    define(MAIHDG, {"PROGRAM", "", "HULL 12"});
    TABHDG(table, 2);
    NEWPAG(0, 1);
    WRLINE("PLT1   0.87");
    // PROGRAM ends at column 25 and the page label begins at 68, which leaves 42 blanks. The sub
    // page label begins at 64, which leaves 38 behind SUMMARY.
    EXPECT_EQ(printed(), "\f\n"
                         " dd-MMM-yyyy hh:mm PROGRAM" +
                             blanks(42) +
                             "PAGE:     1\n"
                             " \n" +
                             (" " + blanks(18)) + "HULL 12\n \n" + (" " + blanks(18)) + "SUMMARY" + blanks(38) +
                             "SUB PAGE:     1\n"
                             " \n"
                             " NAME  USAGE\n"
                             " -----------\n"
                             " PLT1   0.87\n");
    // Three main lines, a blank, one sub line, a blank, two table lines and the text make 9; the
    // form feed line is not counted.
    EXPECT_EQ(GETLNU(), 9);

    // A wide page has labels for date and time; the sub pages may start again, the pages go on.
    INIPAG(60, 131, 1, false);
    define(SUBHDG, {std::string(90, 's')});
    NEWPAG(0, 0);
    // At width 131 the sub heading has columns 36 to 112, so 77 of the 90 letters remain.
    EXPECT_EQ(printed(), "\f\n"
                         " DATE: dd-MMM-yyyy TIME: hh:mm:ss   PROGRAM" +
                             blanks(77) +
                             "PAGE:     2\n"
                             " \n"
                             " " +
                             blanks(35) +
                             "HULL 12\n \n"
                             " " +
                             blanks(35) + std::string(77, 's') +
                             "   SUB PAGE:     1\n"
                             " \n");
}

TEST_F(Pages, BeginWhenTheNextLinesDoNotFit) {
    for (int i = 0; i < 60; ++i) WRLINE("x");
    // The first line has begun a page itself, so the search starts behind that form feed.
    EXPECT_EQ(printed().find('\f', 1), std::string::npos);
    WRLINE("y");
    EXPECT_EQ(printed(), "\f\n y\n");
    SETLNU(54);
    CHGPAG(5);
    EXPECT_EQ(printed(), "");
    SETLNU(55);
    CHGPAG(5);
    EXPECT_EQ(printed(), "\f\n");
    EXPECT_EQ(GETLNU(), 0);
    INIPAG(60, 132, 2, false);
    WRLINE("double");
    EXPECT_EQ(printed(), " double\n \n");
}

TEST_F(Pages, CutLinesThatAreTooWide) {
    SETLNU(0);
    // 132 characters do not exceed the width, so no warning comes, but the carriage-control column
    // leaves room for 131 and the b is dropped.
    WRLINE(std::string(131, 'a') + "b");
    EXPECT_EQ(printed(), " " + std::string(131, 'a') + "\n");
    WRLINE(std::string(140, 'c'));
    EXPECT_EQ(printed(), "\n\n\n  ***WARNING*** FROM PRINT MODULE. \n"
                         " NEXT LINE HAS  140 CHARACTERS - TRUNCATED TO 132\n " +
                             std::string(131, 'c') + "\n");
    SETPGM(3);
    INIPAG(60, 200, 1, false);
    const std::vector<Text<200>> head{std::string(200, 'h')};
    TABHDG(head, 1);
    NEWPAG(0, 1);
    WRLINE(std::string(200, 'd'));
    EXPECT_EQ(printed(), "\f\n " + std::string(200, 'h') + "\n " + std::string(200, 'd') + "\n");
}

TEST_F(Pages, OptionsSetLengthAndFormFeed) {
    for (const auto& [option, length] : {std::pair{"/PRINT-PAGESIZE=0", 100000},
                                         {"/PRINT-PAGESIZE=1", 2},
                                         {"/PRINT-PAGESIZE=12", 12},
                                         {"/PRINT-PAGESIZE=72", 72}}) {
        ArgParseOne(option);
        INIPRT();
        EXPECT_EQ(GETPGL(), length) << option;
    }
    ArgParseOne("/PRINT-PAGESIZE=60 /PRINT-FORMFEED=fortran");
    INIPRT();
    // INIPRT has just put the unit back to 6.
    INIUNI(21);
    WRLINE("first");
    EXPECT_EQ(printed(), "1\n first\n");
    // The destructor calls INIPRT, which reads the options again; with a word other than FORTRAN
    // the form feed character stays.
    ArgParseOne("/PRINT-FORMFEED=ASCII");
}

TEST_F(Pages, WrongCallsStopTheRun) {
    const auto stops = [](auto call, const char* message) {
        // Runs in the child process of EXPECT_EXIT, so the changed units and headings do not reach
        // the other tests. The report is sent to stderr because the expected message is looked for
        // there.
        const auto with_report_shown = [&] {
            connect_unit(22, "/dev/stderr", UnitAccess::unknown, UnitForm::text);
            WLKUNI(1, 5, 22);
            call();
        };
        EXPECT_EXIT(with_report_shown(), ::testing::ExitedWithCode(1), message);
    };
    stops([] { define(MAIHDG, std::vector<Text<200>>(6)); }, "MAIHDG\n     TOO MANY LINES IN MAIN HEADING 6");
    stops([] { define(MAIHDG, {std::string(83, 'x')}); }, "MAIN HEADING LINE TOO LONG 83");
    stops([] { INIPAG(60, 200, 1, false); }, "TOO MANY CHARACTERS PER LINE 200");
    stops([] { INIUNI(0); }, "IMPERMISSIBLE FORTRAN UNIT NO. 0");
    // A refused line would end the whole test program, so coming back from this call is the check.
    define(MAIHDG, {std::string(82, 'x')}); // just fits
}
