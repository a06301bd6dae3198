/*
 * Checks the command line's parser and its queries by what they print, count as errors and store.
 * The tests share the one store of options behind these calls, so parse empties it first and puts
 * the same defaults ahead of what a case types. text_of then asks the store and shows a missing or
 * ambiguous option as a status in brackets. The batch test also depends on an answer remembered
 * with the program's identity, which it has to drop separately.
 */
#include "services/system/options.h"

#include "platform/testing.h"
#include "services/system/identity.h"

#include <gtest/gtest.h>

#include <vector>

using namespace quav;
using quav::testing::TemporaryFolder;
using quav::testing::write_file;

namespace {

// /PREFIX comes without a value and therefore reads as "(1)"; /NOHEADER and /NOFORCED read as NONE
// and OFF.
constexpr const char* defaults = "/NOHEADER /PREFIX /INTERFACE=PICK /NOFORCED /STATUS=OLD /NAME=QUAVERTON";

/// The text of an option, or its status in brackets.
std::string text_of(std::string_view name) {
    // An option found with an empty value gives "", while one without a value gives "(1)", so the
    // two stay apart in the comparisons.
    int status = -1;
    const auto text = option_text(name, status);
    return text ? *text : "(" + std::to_string(status) + ")";
}

/// Parses a command line into an empty store; what is printed is returned.
std::string parse(const std::vector<std::string>& arguments, int errors = 0) {
    forget_options();
    // The first value is taken as the program's name, which is read back as EXECUTABLE. The
    // defaults must precede the arguments, because later options replace earlier ones.
    std::vector<std::string> values = {"QUAVERTON", defaults};
    values.insert(values.end(), arguments.begin(), arguments.end());
    ::testing::internal::CaptureStdout();
    EXPECT_EQ(ArgParse("QUAVERTON", values), errors);
    return ::testing::internal::GetCapturedStdout();
}

} // namespace

TEST(Options, LaterValuesAndAbbreviations) {
    parse({});
    const std::pair<const char*, const char*> at_start[] = {
        {"EXECUTABLE", "QUAVERTON"}, {"HEADER", "NONE"}, {"PREFIX", "(1)"},     {"INTERFACE", "PICK"},
        {"FORCED-EXIT", "OFF"},      {"STATUS", "OLD"},  {"NAME", "QUAVERTON"}, {"COMMAND", "(1)"},
    };
    for (const auto& [name, text] : at_start) EXPECT_EQ(text_of(name), text) << name;

    // COM-F needs its second part, since COMMAND-FILE and COMPANY-NAME both begin with COM; the
    // query COMMAND then finds COMMAND-FILE. A keyword is completed, so p becomes PICK, but WIDE,
    // which is no word of HEADER, is kept as typed. A slash ends a value that is not in quotes.
    const struct {
        const char* typed;
        const char* name;
        const char* text;
    } cases[] = {
        {"/NAME='MY MODEL' /STATUS=NEW", "NAME", "MY MODEL"}, {"/interface=p", "INTERFACE", "PICK"},
        {"/INTERFACE=PICK -l", "INTERFACE", "LINE"},          {"/COM-F=run1", "COMMAND", "run1"},
        {"/WINDOW-SIZE=12.0", "WINDOW-SIZE", "12.0"},         {"/HEADER=WIDE", "HEADER", "WIDE"},
        {"/RUN-MODE = batch/FORCED", "RUN-MODE", "batch"},    {"/NAME=''", "NAME", ""},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(parse({c.typed}), "") << c.typed;
        EXPECT_EQ(text_of(c.name), c.text) << c.typed;
    }
}

TEST(Options, WrongOptionsGiveOneMessageAndAreSkipped) {
    // Each text holds one error, so one message and a count of 1 are expected. HEADER keeps its
    // default NONE even where the wrong option is /HEADER itself.
    const struct {
        const char* typed;
        const char* message;
    } cases[] = {
        {"/P=x", "Ambiguous match: /P has been ignored."},
        {"/WINDOW-SIZE=12.5", "/WINDOW-SIZE(=12.5) must have an integer value."},
        {"/EYEDIR-X=left", "/EYEDIR-X(=left) must have a numerical value."},
        {"/WINDOW-SIZE", "/WINDOW-SIZE must have an integer value."},
        {"/HEADER", "/HEADER must have a value."},
        {"-LX", "-L must stand by itself."},
        {"/ /NAME=B", "Missing command line argument after / "},
        {"/NAME=", "Missing value after /NAME= "},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(parse({c.typed}, 1),
                  std::string("Cmd.Line: ") + c.message + "\n1 error in parsing of command line arguments.\n");
        EXPECT_EQ(text_of("HEADER"), "NONE");
    }
    // ARGINFO=NONE silences the message and the summary, but the error still counts in the result.
    EXPECT_EQ(parse({"/ARGINFO=NONE /P=x"}, 1), "");

    std::string many;
    for (int i = 0; i < 100; ++i) many += "/X" + std::to_string(i) + "=1 ";
    // The store takes 100 options: with 8 in it, X0 to X91 fill the other 92 places, and X92 to
    // X99 are the 8 errors.
    parse({"/ARGINFO=NONE", many}, 8); // 8 options are there by default
    EXPECT_EQ(text_of("X91"), "1");
    EXPECT_EQ(text_of("X92"), "(1)");
}

TEST(Options, OfWhatChangesNothingOnlyUnknownNamesAreTold) {
    // None of these counts as an error. A lone /NAM still takes the default value away from NAME,
    // FORCED goes ON even with =OFF behind it, and -Q is kept under ARG1.
    const struct {
        const char* typed;
        const char* unknown;
        const char* name;
        const char* text;
    } cases[] = {
        {"/STATSU=NEW", "STATSU", "STATUS", "OLD"},
        {"/NOSTATUS", "NOSTATUS", "NOSTATUS", "(1)"},
        {"/NAM", "", "NAME", "(1)"},
        {"/FORCED=OFF", "", "FORCED", "ON"},
        {"/PLOT-FORMAT=HPGL", "", "PLOT-FORMAT", "(1)"}, // three formats begin so
        {"/STATUS=MAYBE", "", "STATUS", "MAYBE"},
        {"hull/FORCED", "", "FORCED", "ON"},
        {"-Q", "", "ARG1", "-Q"},
    };
    for (const auto& c : cases) {
        const std::string told =
            *c.unknown == 0 ? "" : std::string("Cmd.Line: Unknown option /") + c.unknown + " has no effect.\n";
        EXPECT_EQ(parse({c.typed}), told) << c.typed;
        EXPECT_EQ(text_of(c.name), c.text) << c.typed;
    }
    parse({"/NAME= /STATUS=NEW"}, 1); // a missing value ends the text
    EXPECT_EQ(text_of("STATUS"), "OLD");
}

TEST(Options, ArgumentFileFillsGaps) {
    const TemporaryFolder folder;
    // parse passes QUAVERTON as the section. MODE ends as C from that section, not as A from the
    // lines above the headings, and PLOT-FORMAT comes from [Mirto], completed to POSTSCRIPT. NAME
    // keeps its value because the defaults have given it already.
    write_file("options",
               "/MODE=A\n[OTHER]\nMODE=B\n[Mirto]\n  PLOT-FORMAT=POST\n/NAME=FILE\n[QUAVERTON]\nMODE=C\n/P=1\n");
    EXPECT_EQ(parse({"/ARGFILE=options /STATUS=NEW"}),
              "Cmd.Line: Ambiguous match: /P has been ignored.\nCannot interpret: /P=1\n");
    EXPECT_EQ(text_of("MODE"), "C");
    EXPECT_EQ(text_of("PLOT-FORMAT"), "POSTSCRIPT");
    EXPECT_EQ(text_of("NAME"), "QUAVERTON");
    // An argument file that does not exist is no error and is passed over silently here;
    // ARGINFO=ALL reports it.
    EXPECT_EQ(parse({"/ARGFILE=missing"}), "");
    EXPECT_TRUE(parse({"/ARGINFO=ALL /ARGFILE=missing"}).ends_with("Arg. file : missing not found\n"));
}

TEST(Options, QueriesByTheProgram) {
    parse({"/WINDOW-SIZE=80 /PRINT-PAGESIZE=72 /MODE=fast"});
    // HWND is put in directly, past the parser, and must answer OPTINT like an option that was
    // typed. PR is ambiguous below because PREFIX and PRINT-PAGESIZE both begin with it.
    store_option("HWND", 17);
    const std::tuple<const char*, int, int> integers[] = {
        {"WINDOW-SIZE", 80, 0}, {"PRINT-PAGESIZE", 72, 0}, {"HWND", 17, 0},
        {"MODE", 0, -1},        {"PREFIX", 0, 1},          {"PR", 0, 2},
    };
    for (const auto& [name, expected, expected_status] : integers) {
        int value = -1;
        int status = -1;
        OPTINT(name, value, status);
        EXPECT_EQ(value, expected) << name;
        EXPECT_EQ(status, expected_status) << name;
    }
    Text<4> text = "old";
    int status = 0;
    // Four characters of QUAVERTON fit, and the status tells of the cut. The next query must also
    // blank what this one left in the text, as PREFIX has no value.
    OPTTXT("NAME", text, status);
    EXPECT_EQ(text.view(), "QUAV");
    EXPECT_EQ(status, option_cut);
    OPTTXT("PREFIX", text, status);
    EXPECT_TRUE(text.blank());
    EXPECT_EQ(status, option_missing);
}

TEST(Options, ArgumentsOfTheShellKeepSlashesAndBlanks) {
    const std::string path = "/PREFIX=/data/my hulls/" + std::string(200, 'd') + "/";
    parse({quoted_argument(path), quoted_argument("/NAME='A B'"), quoted_argument("/FORCED"),
           quoted_argument("/MODE=say \"x\"")});
    // Without the 8 characters of "/PREFIX=", 216 remain, and they must come back whole with their
    // blank and slashes.
    EXPECT_EQ(text_of("PREFIX"), path.substr(8));
    EXPECT_EQ(text_of("NAME"), "A B");
    EXPECT_EQ(text_of("FORCED"), "ON");
    EXPECT_EQ(text_of("MODE"), "say \"x\"");
}

TEST(Options, BatchRuns) {
    // RUN-MODE has no row in the table of known options, so BAT is not completed to batch as the
    // word of a keyword would be.
    const std::pair<const char*, bool> cases[] = {
        {"", false},
        {"-L", true},
        {"/INTERFACE=COMMAND", true},
        {"/INTERFACE=WINDOWS", false},
        {"/RUN-MODE=batch", true},
        {"/RUN-MODE=BAT", false},
        {"/BATCH=on", true},
    };
    for (const auto& [typed, batch] : cases) {
        parse({typed});
        // BATCHM keeps its first answer, so that answer must be forgotten before the question is
        // put for a new command line. The second parse then types the opposite, and the answer has
        // to stand.
        forget_identity();
        EXPECT_EQ(BATCHM(), batch) << typed;
        parse({batch ? "" : "-L"});
        EXPECT_EQ(BATCHM(), batch) << "decided once";
    }
    forget_options();
    forget_identity();
}
