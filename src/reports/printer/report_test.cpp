/*
 * Prints tables through Report and compares what reaches the print file, the data file, the screen
 * or the message output with the expected text. A test chooses its device first, lets a Report
 * live in an inner block, and judges the output after that block, because the end of a Report
 * belongs to what is tested. The fixture supplies folder and printer, and pages() takes out what
 * changes from day to day. The expected page and row counts follow from the page size and the
 * number of heading lines.
 */
#include "reports/printer/report.h"

#include "platform/interrupts.h"
#include "reports/testing.h"
#include "services/output/messages.h"
#include "services/text/dates.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cctype>
#include <csignal>
#include <cstdlib>
#include <fcntl.h>
#include <unistd.h>

using namespace quav;
using quav::testing::content;

namespace {

/// The printer as the program sets it up: a print file and the screen.
class Printing : public ::testing::Test {
protected:
    // Members are initialised in the order of their declaration: folder_ exists before
    // set_up_printer() runs, and screen_ has its 0 before the body passes it to PTSDEV. Keep
    // folder_ declared first.
    Printing() : file_(quav::testing::set_up_printer()) {
        int status = 0;
        PTSDEV("PPSCRE", screen_, status);
        MESSAG(6, 5, 2);
    }
    ~Printing() override {
        int status = 0;
        PTCLOS(true, 0, status);
        PTINIT(8, status);
    }
    void print_on_file(int width, int lines = 0) {
        int status = 0;
        PTDSIZ(file_, lines, width, status);
        PTSDEV("PPFILE", file_, status);
    }
    void print_on_screen() {
        int status = 0;
        PTSDEV("PPSCRE", screen_, status);
    }
    /// The pages behind the banner page, with today's date and time made the same every day.
    static std::string pages(const char* file = "TEST.LIS") {
        flush_unit(quav::testing::print_file_unit);
        std::string text = content(file);
        // Without any form feed find() gives npos and the whole text is erased, so a comparison
        // then meets an empty string.
        text.erase(0, text.find('\f'));
        Text<11> today;
        DATTXT(today);
        for (std::size_t at = text.find(today.str()); at != std::string::npos; at = text.find(today.str(), at + 1)) {
            text.replace(at, 11, "dd-MMM-yyyy");
            // These 21 characters hold the time in both forms of the heading, " nn:nn" and " TIME:
            // nn:nn:nn". In the narrow form they end just behind "MIRTO", so the digits of the
            // version and the page number stay as printed.
            for (std::size_t i = at + 11; i < at + 32; ++i)
                if (std::isdigit(text[i])) text[i] = 'n';
        }
        return text;
    }

private:
    quav::testing::TemporaryFolder folder_;
    int file_;
    int screen_ = 0;
};

// In mode 1 fields stand where their column says: Status takes 1 to 8, UCmax 10 to 15, Phas 21 to
// 24. Width 0 leaves sigx to the default format of reals, 10 characters with 3 decimals, so it
// ends in column 36.
const TableForm summary{.routine = "CCRTBS",
                        .name = "SUMMRY",
                        .mode = 1,
                        .headers = {"HKV Code Check Results", "Summary Table"},
                        .fields = {{"Status", "Check status", "A", 8, 0, 1},
                                   {"UCmax", "Largest usage factor", "F", 6, 2, 10},
                                   {"Phas", "Phase angle", "I", 4, 0, 21},
                                   {"sigx", "Stress", "E", 0, 0, 27}}};

} // namespace

// A page has 60 lines here. The first spends 18 on headings, nomenclature and column heads, which
// leaves rows 1 to 42; rows 43 and 44 go to page 2, where titles and column heads come again but
// the nomenclature does not.
TEST_F(Printing, PutsRowsBelowHeadsOnPages) {
    print_on_file(79);
    {
        Report report;
        report.open(summary);
        report.nomenclature();
        report.line();
        report.heads();
        for (int i = 1; i <= 44; ++i) {
            report.put(1, i == 2 ? "**-PB" : "OK-PB");
            report.put(2, i == 2 ? 1.26F : 0.25F);
            // From the third row on Phas gets no value and must be blank instead of repeating the
            // 60 of row 2.
            if (i < 3) report.put(3, 30 * i);
            report.put(4, i == 1 ? -1234.0F : 0.0F);
            report.row();
        }
    }
    std::string rows;
    for (int i = 3; i <= 42; ++i) rows += " OK-PB      0.25            0.000E+00\n";
    EXPECT_EQ(pages(), "\f\n"
                       " dd-MMM-yyyy nn:nn PROGRAM: MIRTO    QUAVERTON 1.9-00  01-AUG-2017  PAGE:     1\n"
                       " \n"
                       " \n"
                       "                   HKV Code Check Results\n"
                       "                   Summary Table                                SUB PAGE:     1\n"
                       " \n"
                       " \n"
                       " \n"
                       " NOMENCLATURE:\n"
                       " \n"
                       " Status    Check status\n"
                       " UCmax     Largest usage factor\n"
                       " Phas      Phase angle\n"
                       " sigx      Stress\n"
                       " \n"
                       " Status   UCmax      Phas     sigx\n"
                       " ------------------------------------\n"
                       " OK-PB      0.25       30  -1.234E+03\n"
                       " **-PB      1.26       60   0.000E+00\n" +
                           rows +
                           "\f\n"
                           " dd-MMM-yyyy nn:nn PROGRAM: MIRTO    QUAVERTON 1.9-00  01-AUG-2017  PAGE:     2\n"
                           " \n"
                           " \n"
                           "                   HKV Code Check Results\n"
                           "                   Summary Table                                SUB PAGE:     2\n"
                           " \n"
                           " Status   UCmax      Phas     sigx\n"
                           " ------------------------------------\n"
                           " OK-PB      0.25            0.000E+00\n"
                           " OK-PB      0.25            0.000E+00\n");
    EXPECT_NE(content("TEST.LIS").find("Q U A V E R T O N"), std::string::npos); // the banner page comes first
}

// Headings and column heads take 6 of the 12 lines, so rows 1 to 6 fill page 1. The empty row
// behind them begins no page by itself; it waits and is printed above row 7. Rows 7 to 11 fill
// page 2, and the empty lines at the end vanish because nothing follows them.
TEST_F(Printing, FreeLinesBeginPagesOnlyWithWhatFollows) {
    print_on_file(79, 12);
    {
        Report report;
        report.open({.name = "ROWS", .fields = {{"Name", "", "A", 4}}});
        for (const char* name : {"1", "2", "3", "4", "5", "6", "", "7", "8", "9", "10", "11", ""}) {
            report.put(1, name);
            report.row();
        }
        report.line();
    }
    const std::string top = "\f\n"
                            " dd-MMM-yyyy nn:nn PROGRAM: MIRTO    QUAVERTON 1.9-00  01-AUG-2017  PAGE:     ";
    const std::string heads = "\n \n \n Name\n ----\n";
    EXPECT_EQ(pages(),
              top + "1" + heads + " 1\n 2\n 3\n 4\n 5\n 6\n" + top + "2" + heads + " \n 7\n 8\n 9\n 10\n 11\n");
}

TEST_F(Printing, PutsTablesBelowEachOtherWithBlocksAndFoldedRows) {
    print_on_file(79);
    {
        Report report;
        TableForm form{.routine = "PRTTBB",
                       .name = "BCMDIM",
                       .mode = 1,
                       .headers = {"Basic Capacity Model Dimensions"},
                       .blocks = {{"Material parameters", "E", {"fy", "fp", "E", "ny"}},
                                  {"Plate parameters", "A", {"SHAPE", "COMBI"}}},
                       .repeat_heads = false};
        report.open(form);
        report.keep_with_blocks(7);
        report.line("Capacity Model: PLT1");
        // Three pairs fit beside each other in the width of 79, so ny, the fourth, begins a second
        // line.
        const std::vector<float> material{355.0F, 320.0F, 2.1e5F, 0.3F};
        report.block(1, material);
        const std::vector<Text<10>> options{"Pin-Pin", "YES"};
        report.block(2, options);

        // The assignment replaces the whole form: members not named go back to their defaults, so
        // mode is 3 again and the titles and blocks are gone.
        form = {.routine = "CCRTBB", .name = "BRIEF"};
        form.fields = {{"Status", "Check status", "A", 8}, {"Res-Name", "Resultcase name", "A", 8}};
        for (const char* name : {"UCmax", "UCint", "UCshr05", "UCbend", "UCaxial", "UCx", "UCy", "UCxy", "UCvm"})
            form.fields.push_back({name, "Unity Criterion Factor", "F", 6, 2});
        report.open(form);
        report.heads();
        for (int row = 0; row < 2; ++row) {
            report.put(1, "OK-INT");
            report.put(2, "LC1");
            // Fields 3 to 11 take 0.00 to 0.80. The last one has no room in the width of 79 and is
            // folded onto a line below, yet it is still reached by its number, with the line left
            // at 1.
            for (int i = 0; i < 9; ++i) report.put(3 + i, 0.1F * static_cast<float>(i));
            report.row();
        }
    }
    EXPECT_EQ(pages(), "\f\n"
                       " dd-MMM-yyyy nn:nn PROGRAM: MIRTO    QUAVERTON 1.9-00  01-AUG-2017  PAGE:     1\n"
                       " \n"
                       " \n"
                       "                   Basic Capacity Model Dimensions              SUB PAGE:     1\n"
                       " \n"
                       " Capacity Model: PLT1\n"
                       " Material parameters\n"
                       "      fy =  3.550E+02      fp =  3.200E+02       E =  2.100E+05\n"
                       "      ny =  3.000E-01\n"
                       " \n"
                       " Plate parameters\n"
                       "   SHAPE = Pin-Pin      COMBI = YES\n"
                       " \n"
                       " Status   Res-Name UCmax  UCint  UCshr05 UCbend UCaxial  UCx    UCy    UCxy\n"
                       "                                                                       UCvm\n"
                       " ---------------------------------------------------------------------------\n"
                       " OK-INT   LC1        0.00   0.10   0.20    0.30   0.40    0.50   0.60   0.70\n"
                       "                                                                        0.80\n"
                       " OK-INT   LC1        0.00   0.10   0.20    0.30   0.40    0.50   0.60   0.70\n"
                       "                                                                        0.80\n");
}

TEST_F(Printing, ValuesThatDoNotFitAreStars) {
    print_on_file(131);
    {
        Report report;
        report.open({.name = "VALUES",
                     .fields = {{"I", "", "I", 4}, {"F", "", "F", 10, 3}, {"E", "", "E"}, {"A", "", "A", 5}}});
        const struct {
            int whole;
            float fixed, exponent;
            const char* text;
        } rows[] = {
            {-999, -99999.99F, 1234.0F, "ABCDEFG"}, {-1000, -100000.0F, -0.00012F, ""}, {12345, 1e6F, 0.0F, " B"}};
        for (const auto& row : rows) {
            report.put(1, row.whole);
            report.put(2, row.fixed);
            report.put(3, row.exponent);
            report.put(4, row.text);
            report.row();
        }
    }
    EXPECT_EQ(pages(), "\f\n"
                       " DATE: dd-MMM-yyyy TIME: nn:nn:nn   PROGRAM: MIRTO    QUAVERTON 1.9-00  01-AUG-2017" +
                           std::string(37, ' ') +
                           "PAGE:     1\n"
                           " \n"
                           " \n"
                           "    I     F          E      A\n"
                           " --------------------------------\n"
                           " -999 -99999.992  1.234E+03 ABCDE\n"
                           " **** ********** -1.200E-04\n"
                           " **** **********  0.000E+00  B\n");
}

// The ';' stands in the gap between fields. Phas is not put, but its 4 blanks are still printed
// between two separators, so UC stays the third value of the line.
TEST_F(Printing, SeparatesTheFieldsOfADataFile) {
    int status = 0;
    int device = 0;
    PTDDEV("PPDATA", 14, device_separated, device, status);
    PTDFIL("PPDATA", "", "HULL", status);
    PTSDEV("PPDATA", device, status);
    {
        Report report;
        report.open({.name = "DATA", .fields = {{"Name", "", "A", 8}, {"Phas", "", "I", 4}, {"UC", "", "F", 6, 2}}});
        report.put(1, "LC1");
        report.put(3, 0.5F);
        report.row();
    }
    EXPECT_TRUE(content("HULL.csv")
                    .ends_with(" Name    ;Phas;  UC\n"
                               " --------------------\n"
                               " LC1     ;    ;  0.50\n"));
}

TEST_F(Printing, AsksAtTheEndOfAScreen) {
    // A person who answers from a terminal.
    const int terminal = posix_openpt(O_RDWR | O_NOCTTY);
    ASSERT_TRUE(terminal >= 0 && grantpt(terminal) == 0 && unlockpt(terminal) == 0);
    const int keyboard = open(ptsname(terminal), O_RDWR | O_NOCTTY);
    // Keeps the real standard input so that it can be put back below; later tests in the same
    // process would otherwise be left with the closed terminal.
    const int before = dup(STDIN_FILENO);
    dup2(keyboard, STDIN_FILENO);
    const std::string answers = "CONTINUE\nEND\n";
    ASSERT_EQ(write(terminal, answers.data(), answers.size()), static_cast<ssize_t>(answers.size()));

    print_on_screen();
    ::testing::internal::CaptureStdout();
    int rows = 0;
    {
        Report report;
        report.open(summary);
        report.heads();
        // Heads take 2 of the 23 lines, rows 21. Row 22 finds the screen full and reads CONTINUE,
        // row 43 finds the second one full and reads END, so the loop stops with rows at 43. The
        // limit of 100 only stops it when no end is noticed.
        for (; rows < 100 && !report.ended(); ++rows) {
            report.put(1, "ROW");
            report.row();
        }
        // Nothing follows, no block of parameters either.
        FormBlock block{.title = " ", .type = "E"};
        block.names = {"fy"};
        report.open({.routine = "CCRTBI", .name = "MEDIUM", .mode = 1, .blocks = {block}});
        report.block(1, std::vector{3.55E8F});
    }
    const std::string shown = ::testing::internal::GetCapturedStdout();
    dup2(before, STDIN_FILENO);
    for (const int file : {before, keyboard, terminal}) close(file);
    // Two screens of 23 lines, each with its heads; the row for which there was no room is not shown.
    EXPECT_EQ(rows, 2 * 21 + 1);
    std::size_t heads = 0;
    for (std::size_t at = shown.find("Status"); at != std::string::npos; at = shown.find("Status", at + 1)) ++heads;
    EXPECT_EQ(heads, 2U);
}

// An empty note must print nothing, not even "NOTE!!". A real one gets a blank line above it, and
// its second line keeps its own leading blanks.
TEST_F(Printing, ANoteStandsBelowTheTable) {
    print_on_file(79);
    {
        Report report;
        report.open(summary);
        report.line("Text");
        report.note({});
        report.note({"Two models fail:", "   A B"});
    }
    EXPECT_TRUE(pages().ends_with(" Text\n \n NOTE!!  Two models fail:\n    A B\n")) << pages();
}

// Headings and column heads leave 51 of 60 lines for rows. The signal comes before row 71, on page
// 2, and that page is still filled up to row 102. Row 103 would need page 3 and ends the report
// instead, hence 2 * 51 + 1 rows and two form feeds.
TEST_F(Printing, EndsAtThePageWhereTheUserPressedControlC) {
    print_on_file(79);
    catch_interrupts();
    {
        Report report;
        report.open(summary);
        int rows = 0;
        for (; rows < 200 && !report.ended(); ++rows) {
            // raise() returns only after a handler has run, so the request is there before row 71
            // is put and the count does not depend on timing.
            if (rows == 70) std::raise(SIGINT);
            report.put(2, 0.5F);
            report.row();
        }
        EXPECT_EQ(rows, 103);
    }
    const std::string printed = pages();
    EXPECT_EQ(std::ranges::count(printed, '\f'), 2);
    EXPECT_TRUE(take_abort_request()); // the command's end tells it
}

TEST_F(Printing, TellsWhenAPrintFileCannotBeWritten) {
    int status = 0;
    // The capture spans the whole life of the Report, since its destructor can be what tells the
    // error.
    const auto messages = [&] {
        ::testing::internal::CaptureStdout();
        {
            Report report;
            report.open(summary);
            report.line("Text");
            // Only the file that cannot be opened ends the report at once. With FULL.LIS the line
            // is accepted and the failure is told when the report ends.
            EXPECT_EQ(report.ended(), print_file_name() == "missing/TEST.LIS");
        }
        return ::testing::internal::GetCapturedStdout();
    };
    print_on_file(79);
    PTDFIL("PPFILE", "missing/", "TEST", status);
    EXPECT_EQ(messages(), "    **    602:FILE NOT FOUND\n       Error during open of print file missing/TEST.LIS\n");
    // /dev/full can be opened but refuses every write for lack of space, which reaches the failure
    // of writing and not that of opening.
    std::filesystem::create_symlink("/dev/full", "FULL.LIS");
    PTDFIL("PPFILE", "", "FULL", status);
    EXPECT_EQ(messages(), "    ** The print file is not complete: FULL.LIS\n"
                          "          608:NO SPACE LEFT ON DEVICE\n");
}

TEST_F(Printing, RefusesWrongDefinitions) {
    print_on_file(79);
    // The forms go just past a limit: a name of 11 characters where 10 are allowed, a title of
    // 1311 where 1310 are, 9 decimals in a width of 10 where 8 would fit, and a field at column 5
    // straight behind one that ends in column 4.
    struct {
        TableForm form;
        const char* text;
    } const cases[] = {
        {{.routine = "PRTTBX", .name = "ELEVENCHARS"}, "Table name length is out of range"},
        {{.routine = "PRTTBX", .name = "T", .headers = {std::string(1311, 'x')}},
         "Text line is too long for text buffer"},
        {{.routine = "PRTTBX", .name = "T", .fields = {{"N", "", "F", 10, 9}}}, "Too many decimals for field width"},
        {{.routine = "PRTTBX", .name = "T", .mode = 1, .fields = {{"A", "", "A", 4, 0, 1}, {"B", "", "A", 4, 0, 5}}},
         "Fields are overlapping each other for mode 1 table"},
    };
    for (const auto& c : cases) {
        ::testing::internal::CaptureStdout();
        {
            Report report;
            report.open(c.form);
            EXPECT_TRUE(report.ended());
            report.put(1, "nothing happens");
            report.row();
        }
        EXPECT_EQ(::testing::internal::GetCapturedStdout(),
                  "    ** Programming error detected in PRTTBX, Message from LUDRAX:\n       " + std::string(c.text) +
                      "\n       Please contact your MIRTO representative\n");
    }
    // A sixth table takes the place of the first one.
    int status = 0;
    // A to E take the five places, which the reports above have left free. F finds none and goes
    // on behind place 5, at place 1, so A is deleted. Once B is deleted too, C to F are the 4
    // tables in the dump.
    for (const char* name : {"A", "B", "C", "D", "E", "F"}) {
        int table = 0;
        bool exists = false;
        PTDTAB(name, 3, table, exists, status);
        EXPECT_FALSE(exists);
        PTDREC(table, status);
        PTDFLD(table, 1, 1, "NAME", "", "A", status);
        PTEREC(table, status);
        PTETAB(table, status);
        EXPECT_EQ(status, 0);
    }
    PTDELT("A", status);
    EXPECT_EQ(status, 121);
    PTDELT("B", status);
    EXPECT_EQ(status, 0);

    PTDUMP();
    EXPECT_NE(content("PTDUMP.DMP").find(" Number of tables                         : 4\n"), std::string::npos);
}
