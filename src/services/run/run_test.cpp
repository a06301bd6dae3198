/*
 * Runs the start, the output and the end of a program run against real files and compares what
 * they leave behind. Each test that starts a run or draws a banner holds a FreshRun, which
 * supplies the site configuration and options and clears the process-wide settings before and
 * after. Text with dates, users or machines in it is checked line by line with regular
 * expressions, the rest literally. Cases that must end the program run in a child process, where
 * exit status and error text are the result.
 */
#include "services/run/program.h"

#include "platform/testing.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/output/pages.h"
#include "services/run/journals.h"
#include "services/system/identity.h"
#include "services/system/options.h"
#include "services/system/settings.h"
#include "services/system/units.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <regex.h>
#include <sstream>
#include <sys/stat.h>
#include <unistd.h>

using namespace quav;
using quav::testing::content;
using quav::testing::TemporaryFolder;
using quav::testing::write_file;

namespace {

/// A folder in which a run can begin as if nothing had been done before.
class FreshRun {
public:
    // The stored state is forgotten before ArgParse, so that the options given here are the ones
    // that remain. The configuration is written and its folder announced first, ready for
    // load_site_configuration.
    explicit FreshRun(const std::string& options = "", const std::string& site = "") {
        write_file("mirto.cfg", site);
        setenv("XDG_CONFIG_HOME", folder_.path().c_str(), 1);
        forget();
        ArgParse("QUAVERTON", std::vector<std::string>{"QUAVERTON", options});
    }
    // Unit 6 is closed while folder_ still exists, since members are destroyed after this body.
    // Other units that a test opens are its own to close.
    ~FreshRun() {
        unsetenv("XDG_CONFIG_HOME");
        close_unit(6);
        show_unit(6, false);
        forget();
    }
    // Passes the identity as the program itself has it, with implementation update and notes
    // empty; these leave "Impl. update" blank in the expected log.
    static void start(TextIn header) {
        bool go = false;
        PRGSTA(program.name, program.title, program.version, "", "", program.release_date, header, go);
        EXPECT_TRUE(go);
    }

private:
    // These stores outlive a single test, so they are cleared at both ends of a FreshRun.
    static void forget() {
        forget_options();
        forget_settings();
        forget_identity();
    }
    TemporaryFolder folder_;
};

// The group inside the anchors makes the pattern cover the whole line even if it contains
// alternatives. A pattern that does not compile counts as no match and so fails the test.
bool matches(const std::string& line, const std::string& pattern) {
    regex_t compiled;
    if (regcomp(&compiled, ("^(" + pattern + ")$").c_str(), REG_EXTENDED | REG_NOSUB) != 0) return false;
    const bool found = regexec(&compiled, line.c_str(), 0, nullptr, 0) == 0;
    regfree(&compiled);
    return found;
}

/// Compares a text with lines given as regular expressions.
void expect_lines(const std::string& text, const std::vector<std::string>& patterns) {
    std::istringstream in(text);
    std::string line;
    std::size_t i = 0;
    // The line is read before the index is tested, which is what reveals surplus lines. With two
    // patterns and three lines the third read succeeds, the stream stays good and the final check
    // fails; with exactly two lines the third read fails, as that check requires.
    for (; std::getline(in, line) && i < patterns.size(); ++i)
        EXPECT_TRUE(matches(line, patterns[i])) << "line " << i + 1 << ": " << line;
    EXPECT_TRUE(i == patterns.size() && !in) << text;
}

const std::string date = "[0-9]{2}-[A-Z]{3}-20[0-9]{2}";
// Two blanks stand between date and time, as the journal's frame writes them.
const std::string date_and_time = date + "  [0-9]{2}:[0-9]{2}:[0-9]{2}";

// Writes one banner to a file of its own and returns its text. The unit is closed before the file
// is read, and the file is removed so that the next call starts anew.
std::string banner(TextIn title, TextIn notes, TextIn header) {
    EXPECT_EQ(connect_unit(41, "banner", UnitAccess::create, UnitForm::text), 0);
    BANNER(41, program.name, title, program.version, "", notes, program.release_date, header);
    close_unit(41);
    std::string text = content("banner");
    std::filesystem::remove("banner");
    return text;
}

} // namespace

TEST(Run, AReaderSeesLogJournalAndPages) {
    // Both site entries come back later: the installation in the log, the journal and the
    // settings, the address as a line of its own under the banner.
    const FreshRun run("", "INSTALLATION Yard\nLOCAL-ADDRESSES Quay-4\n");
    ::testing::internal::CaptureStdout();
    FreshRun::start("SHORT/SMALL");
    int stars = 5;
    int severities = 2;
    MESSAG(6, stars, severities);

    // Each run of "$" is a field that a later call fills to its width: 12 in four places gives "
    // 12", 14.5 in "$$$.$$" gives " 14.50", and HULL goes into the last one.
    MSGPUT("Read $$$$ plates, thickness $$$.$$ in $$$$$$");
    MSGFIN(12);
    MSGFRE(14.5F);
    MSGFTX("HULL");
    MSGUSE(0);
    MSGPUT("No loads for");
    MSGAPP(1, "P1");
    MSGPUT("Skipped");
    MSGUSE(2);

    // Starts at a value other than 0, so that the success checked below must come from the call.
    int iostat = -1;
    JNLOPN(80, "", program.name, ".JNL", "NEW", iostat);
    ASSERT_EQ(iostat, 0);
    JNLHDR(80, program.name, program.version, program.release_date, iostat);
    EXPECT_EQ(iostat, 0);
    write_line(80, " CREATE MATERIAL S355");
    // Asks for the closing frame; the 0 expected afterwards is the status that replaces it.
    int flag = -1;
    JNLCLS(80, flag);
    EXPECT_EQ(flag, 0);

    PRTOPN(90, "", "hull", ".LIS", "NEW", iostat);
    ASSERT_EQ(iostat, 0);
    INIPRT();
    INIUNI(90);
    const std::vector<Text<20>> heading = {"Plates"};
    MAIHDG(heading, 1, true);
    WRLINE("P1   14.5");
    PRTCLS(90, iostat);
    EXPECT_EQ(iostat, 0);
    PRGEND(program.name);

    // Read after PRGEND, which closes the output unit.
    const std::string log = content("QUAVERTON.MLG");
    EXPECT_EQ(::testing::internal::GetCapturedStdout(), log); // a run without windows shows it all on the terminal
    expect_lines(log, {
                          " *",
                          " *",
                          "                \\*{49}",
                          "                \\* {47}\\*",
                          "                \\*                M  I  R  T  O                  \\*",
                          "                \\* {47}\\*",
                          "                \\*              Q U A V E R T O N                \\*",
                          "                \\* {47}\\*",
                          "                \\*    Plate Structure Design & Code Checking     \\*",
                          "                \\* {47}\\*",
                          "                \\*{49}",
                          " *",
                          " *",
                          " *",
                          "   Program id   : 1.9-00                   Computer         : .+",
                          "   Release date : 01-AUG-2017              Impl. update     :",
                          "   Access time  : " + date + " [0-9:]{8}     Operating system : Linux .+",
                          "   User id      : .+",
                          "                                           Installation     : Yard .+",
                          " *",
                          " *",
                          "      Quay-4",
                          " *",
                          " *",
                          "       Read   12 plates, thickness  14.50 in HULL",
                          "    \\*\\* No loads for P1",
                          "       Skipped",
                      });
    // IDBLCK puts its lines in capitals, hence YARD here although the log shows Yard. Its date
    // line is missing because JNLHDR leaves it out.
    expect_lines(content("QUAVERTON.JNL"), {
                                               "%%",
                                               "%% OPENED DATE: " + date_and_time,
                                               "%%",
                                               "%% PROGRAM:  MIRTO QUAVERTON     VERSION:      1.9-00 01-AUG-2017",
                                               "%% COMPUTER: [A-Z0-9_]+ LINUX [0-9.]+.* *INSTALLATION: YARD.*",
                                               "%% USER:     .+",
                                               "%%",
                                               " CREATE MATERIAL S355",
                                               "%%",
                                               "%% CLOSED DATE: " + date_and_time,
                                               "%%",
                                           });
    expect_lines(content("hull.LIS"), {
                                          "\f",
                                          " DATE: " + date + " TIME: [0-9:]{8}   Plates {79}PAGE:     1 *",
                                          " P1   14.5",
                                      });
    // PRGSTA copies the site's installation into the settings with its case unchanged.
    Text<80> installation;
    SETTNG("GET", "INSTALLATION", installation);
    EXPECT_EQ(installation.str(), "Yard");
}

TEST(Run, FilesOfAnEarlierRunAreKept) {
    const FreshRun run("/RUN-MODE=BATCH");
    write_file("QUAVERTON.MLG", "earlier log");
    // This journal ends with a whole "%%" line, so appending must not add a " .." line.
    write_file("HULL.JNL", "%%\n");
    ::testing::internal::CaptureStdout();
    FreshRun::start("NONE");
    PRGEND(program.name);
    EXPECT_EQ(::testing::internal::GetCapturedStdout(), "");
    EXPECT_EQ(content("QUAVERTON.MLG.bak"), "earlier log");
    // "APPEND" adds the three lines of the opening frame and "OLD" adds none. With the flag at 0
    // no closing frame follows, so one old line and three new ones are expected at the end.
    for (const char* status : {"APPEND", "OLD"}) {
        int iostat = -1;
        JNLOPN(80, "", "HULL", ".JNL", status, iostat);
        EXPECT_EQ(iostat, 0);
        int flag = 0;
        JNLCLS(80, flag);
        EXPECT_EQ(flag, 0);
    }
    expect_lines(content("HULL.JNL"), {"%%", "%%", "%% OPENED DATE: .*", "%%"});
}

TEST(Run, TwoWriteOneLog) {
    const FreshRun run("/RUN-MODE=BATCH");
    write_file("QUAVERTON.MLG", "earlier log");
    ::testing::internal::CaptureStdout();
    LOGOPN(program.name, 41);
    // The first LOGOPN has already moved the earlier log to the .bak file. The second must join
    // the new log; if it set that aside too, the .bak file would no longer hold the earlier text.
    LOGOPN(program.name, 42); // as another run does
    // Alternating the units shows that each line lands behind the other unit's last one instead of
    // overwriting it.
    for (const int unit : {41, 42, 41, 42}) EXPECT_EQ(write_line(unit, std::to_string(unit)), 0);
    for (const int unit : {41, 42}) {
        show_unit(unit, false);
        EXPECT_EQ(close_unit(unit), 0);
    }
    ::testing::internal::GetCapturedStdout();
    EXPECT_EQ(content("QUAVERTON.MLG"), "41\n42\n41\n42\n");
    EXPECT_EQ(content("QUAVERTON.MLG.bak"), "earlier log");
}

TEST(Run, FilesThatCannotBeOpenedOrWrittenEndTheRunWithAMessage) {
    const FreshRun run;
    // Longer than the 255 bytes that Linux file systems commonly allow for a name, so opening
    // fails, and the message must still show all 300 characters.
    const std::string long_name(300, 'n');
    const struct {
        const char* setting;
        std::string file;
        const char* message;
    } cases[] = {
        {"OUTNAME", "no/log", "Error opening no/log\n.*602:FILE NOT FOUND"},
        {"OUTNAME", long_name, "Error opening n{300}\n"},
        {"INPNAME", "missing.jnl", "Error opening missing.jnl\n.*602:FILE NOT FOUND"},
        {"OUTNAME", "/dev/full", "Not completely written: /dev/full.*608:NO SPACE LEFT ON DEVICE"},
    };
    for (const auto& c : cases) {
        // Both names are reset before one is set, because settings made here carry over to the
        // next case. With NOOPEN and a blank name neither file is opened, so a failure belongs to
        // the file under test.
        SETTNG("PUT", "OUTNAME", "NOOPEN");
        SETTNG("PUT", "INPNAME", " ");
        SETTNG("PUT", c.setting, c.file);
        EXPECT_EXIT(
            {
                FreshRun::start("SHORT");
                PRGEND(program.name);
                std::exit(0);
            },
            ::testing::ExitedWithCode(1), c.message)
            << c.file;
    }

    // /dev/full can be opened but refuses every write. The run asks for status 0 and must still
    // end with 1, since a unit lost its text.
    EXPECT_EXIT(
        {
            connect_unit(90, "/dev/full", UnitAccess::create, UnitForm::text);
            write_line(90, "a table");
            EXITST(0);
        },
        ::testing::ExitedWithCode(1), "Not completely written: /dev/full");

    const auto without_reader = [] {
        int ends[2];
        ASSERT_EQ(pipe(ends), 0);
        dup2(ends[1], STDOUT_FILENO);
        // Once the reading end is closed, writing to standard output raises SIGPIPE, which would
        // kill the process without the handler that PRGSTA installs.
        close(ends[0]);
        FreshRun::start("NONE");
        write_line(6, "a message");
        // The child leaves this file as proof that it survived the failed write; the parent reads
        // it below.
        write_file("end", "reached"); // the run goes on
        EXITST(0);
    };
    EXPECT_EXIT(without_reader(), ::testing::ExitedWithCode(1),
                "Not completely written: standard output, .*1032:BROKEN PIPE");
    EXPECT_EQ(content("end"), "reached");

    // No child process is needed here: a journal that cannot take its frame returns a status and
    // does not end the run.
    int iostat = 0;
    JNLOPN(80, "", "/dev/full", "", "NEW", iostat);
    EXPECT_EQ(iostat, io_disk_full);
    EXPECT_FALSE(unit_is_open(80));
}

TEST(Run, BannerFormats) {
    const FreshRun run("", "LETTER-CASE UPPER\n");
    // No PRGSTA runs in this test, so the site configuration is loaded by hand. LETTER-CASE UPPER
    // is why "PROGRAM ID" is sought in capitals.
    load_site_configuration();
    EXPECT_EQ(banner("Title", "", "NONE"), "");
    // The two samples differ in the gap after the first letter: three blanks in the wide form, two
    // in the narrower one.
    const std::string big = "**         **   ******   ***********";
    const std::string less = "**         **  ******   ***********";
    const auto lines = [](const std::string& text) { return std::count(text.begin(), text.end(), '\n'); };
    const struct {
        const char* header;
        std::string part;
        long lines;
        bool page_control;
    } cases[] = {
        {"SHORT", less, 32, false}, {"NARROW", less, 40, true},
        {"NARR", less, 40, true},   {"NARROW/SMALL", "M  I  R  T  O", 29, true},
        {"LONG", big, 50, true},    {"FOO", less, 32, false},
    };
    // An unknown header such as FOO must give the same result as SHORT, and NARR the same as
    // NARROW. Page control shows as a "1" in the first column of the first line.
    for (const auto& c : cases) {
        const std::string text = banner("Title", "", c.header);
        EXPECT_NE(text.find(c.part), std::string::npos) << c.header;
        EXPECT_NE(text.find("PROGRAM ID   : 1.9-00"), std::string::npos) << c.header;
        EXPECT_EQ(lines(text), c.lines) << c.header;
        EXPECT_EQ(text.starts_with('1'), c.page_control) << c.header;
    }

    // 51 characters of notes take two lines; the page grows with them.
    const std::string title = std::string(80, 'A') + "SECOND LINE" + std::string(69, ' ') + "THIRD LINE";
    // The title is three pieces of 80 characters. The second, 11 characters long, is centred
    // behind (80 - 11) / 2 = 34 blanks. At 50 characters a line the 5001 notes leave a single N
    // for the last line, and the third title line follows it after a blank one.
    const std::string text = banner(title, std::string(5001, 'N'), "SHORT/SMALL");
    EXPECT_NE(text.find("\n" + std::string(34, ' ') + "SECOND LINE\n"), std::string::npos);
    EXPECT_NE(text.find("\n" + std::string(5, ' ') + "N\n \n  THIRD LINE\n"), std::string::npos) << text;
}

TEST(Run, BlockLetters) {
    std::array<Text<20>, 7> lines;
    int width = -1;
    BLKLET("a-1x", '*', lines, width, 20);
    // The A takes 7 columns, the gap 2 and the 1 another 5. After a further gap only 4 of the 20
    // columns would be left for the X.
    EXPECT_EQ(width, 14); // no room for the X, none taken by the dash
    const char* expected[] = {" *****     *", "*     *   **", "*     *  * *",  "*******    *",
                              "*     *    *", "*     *    *", "*     *  *****"};
    for (std::size_t i = 0; i < lines.size(); ++i) EXPECT_EQ(lines[i].trimmed(), expected[i]);
    // The width still holds 14 from the call before, so 0 shows that it is set even when nothing
    // is painted.
    BLKLET("-", '*', lines, width, 20);
    EXPECT_EQ(width, 0);
}

TEST(Run, IdentificationBlockNeedsRoom) {
    std::array<Text<72>, 4> lines;
    // Old content makes the blanking visible: three lines are too few for the block, yet they must
    // be cleared.
    lines[0] = "old";
    IDBLCK("HULL", "1", "2", 3, lines, 72);
    EXPECT_TRUE(lines[0].blank());
    IDBLCK("HULL", "1", "2", 4, lines, 71);
    EXPECT_TRUE(lines[1].blank());
    // The program field ends after 20 columns, so VERSION: follows the cut name without a blank.
    IDBLCK("A-VERY-LONG-PROGRAM", "1", "2", 4, lines, 72);
    EXPECT_EQ(lines[1].sub(9, 53).view(), "PROGRAM:  MIRTO A-VERY-LONG-PRVERSION:      1");
}
