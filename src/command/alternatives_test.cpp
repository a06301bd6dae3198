/*
 * Checks how words are matched, how wrong answers, defaults and help behave, and what reaches the
 * journal. Sessions feed typed lines to the command language, and the tests compare the answers,
 * the screen and the journal.
 */
#include "command/testing.h"
#include "services/run/program.h"

#include <cstdlib>
#include <unistd.h>

#include <gtest/gtest.h>

using namespace quav;
using quav::testing::Answers;
using quav::testing::run_commands;
using quav::testing::Session;
using quav::testing::shows;

TEST(Matching, WordsAreShortenedPartByPart) {
    // The lists cover special cases: SELECT and SET share a beginning, PLOT is a whole word and
    // also the beginning of two others, and "Ie" and "ie" differ only in case.
    static const Text<20> commands[] = {"CHANGE", "CREATE", "DEFINE", "SELECT", "SET", "VIEW", "#", "EXIT"};
    static const Text<20> files[] = {"COMMAND-INPUT-FILE"};
    static const Text<20> plots[] = {"PLOT", "PLOT-FORMAT", "PLOT-COLOUR"};
    static const Text<20> results[] = {"Ie", "ie", "Iez"};
    const struct {
        const char* word;
        TextsIn words;
        int found;
    } cases[] = {
        {"cr", commands, 2},   {"se", commands, -2}, {"set", commands, 5}, {"setx", commands, 5}, {"#", commands, 7},
        {"zoom", commands, 0}, {"C-I-F", files, 1},  {"COMM", files, 1},   {"co-i", files, 1},    {"C-X", files, 0},
        {"C-I-F-X", files, 0}, {"PLOT", plots, 1},   {"PLOT-F", plots, 2}, {"p-c", plots, 3},     {"PLO", plots, -3},
        {" ", plots, 0},       {"Ie", results, 1},   {"ie", results, 2},   {"IE", results, 1},
    };
    // A negative number counts the candidates: "se" fits SELECT and SET and gives -2, while "set"
    // is exact and gives 5. "IE" equals neither spelling exactly, so the first one wins.
    for (const auto& c : cases) {
        EXPECT_EQ(MATALT(c.word, c.words, static_cast<int>(c.words.size())), c.found) << c.word;
    }
}

TEST(MainCommands, WrongWordsAreToldAndAskedAgain) {
    // Three wrong words in a row do not end the main prompt, unlike the question in the test of
    // alternatives below.
    Session session("se\nex\nzoom\nd?\n\nview what else\nexit\n");
    EXPECT_EQ(run_commands(), (Answers{"VIEW"}));
    const std::string screen = session.screen();
    EXPECT_TRUE(shows(screen, "   ?SE?  NOT UNIQUE COMMAND"));
    EXPECT_TRUE(shows(screen, "EXIT command may not be abbreviated"));
    EXPECT_TRUE(shows(screen, "   ?ZOOM?  ILLEGAL COMMAND"));
    EXPECT_TRUE(shows(screen, "     DEFINE\n      DELETE\n #"));
    EXPECT_TRUE(shows(screen, "** Input not used: WHAT ELSE"));
    EXPECT_EQ(session.journal(), " VIEW\n");
}

// The bare "help" offers SPECIAL-KEYS because that item was shown last. The answer "support" and
// the aborted "help .." leave no trace in the journal either.
TEST(MainCommands, HelpStaysOutOfTheJournal) {
    Session session("help special\nhelp\nsupport\ndefine\nhelp ..\nexit\n");
    EXPECT_EQ(run_commands(), (Answers{"DEFINE"}));
    const std::string screen = session.screen();
    EXPECT_TRUE(shows(screen, "  ..     Abort the command"));
    EXPECT_TRUE(shows(screen, "Help? /SPECIAL-KEYS/ "));
    EXPECT_TRUE(shows(screen, "PROGRAM:"));
    EXPECT_EQ(session.journal(), " DEFINE\n");
}

namespace {

/// Asks for one alternative and gives its number and what the journal holds.
std::string answer(const std::string& typed, const std::function<void()>& allow, int default_index) {
    static const Text<10> words[] = {"OLD", "NEW", "NEWEST"};
    Session session(typed);
    // No alternative has number 7, so a 7 in the result proves that NXTALT left the variable
    // unchanged.
    int chosen = 7;
    // Must come before NXTALT, which clears the allowed kinds when it is done.
    allow();
    NXTALT(chosen, default_index, "Status", words, 3);
    return std::to_string(chosen) + (TRMNAT() ? " ended" : "") + session.journal();
}

} // namespace

TEST(Alternatives, DefaultsValuesAndWrongAnswers) {
    const auto nothing = [] {};
    // The result is the number followed by the journal, whose lines begin with a blank: 2 and "
    // NEW" give "2 NEW".
    EXPECT_EQ(answer("\n", nothing, 2), "2 NEW\n");
    EXPECT_EQ(answer("o\n", nothing, 2), "1 OLD\n");
    EXPECT_EQ(answer("newe\n", nothing, 2), "3 NEWEST\n");
    // Five requests for help do not use up the tries, whereas three wrong answers in the next case
    // do.
    EXPECT_EQ(answer("?\n?\n?\n?\nne?\nold\n", nothing, 2), "1 OLD\n");
    EXPECT_EQ(answer("x\ny\nz\nold\n", nothing, 2), "7 ended");
    EXPECT_EQ(answer("\n\n\nold\n", NXTNDF, 2), "7 ended");
    EXPECT_EQ(answer("12\n", ALTINT, 1), "0 12\n");
    // Both numbers are refused, one for its fraction and one for its size, and the empty line then
    // takes the last value, 0.
    EXPECT_EQ(answer("1.5\n1000000\n\n", ALTINT, 0), "0 0\n");
    EXPECT_EQ(answer("1e3\n", ALTREA, 1), "0 1000.0\n");
    EXPECT_EQ(answer("ne x\n", ALTTXT, 1), "0 NE\n"); // ambiguous, so a text of its own
}

TEST(Alternatives, SayWhatIsWanted) {
    static const Text<10> words[] = {"ALL", "ANY"};
    // One request for help, then three refusals, which end the command.
    Session session("?\na\n1.5\n1000000\n");
    int chosen = 0;
    ALTINT();
    NXTALT(chosen, 1, "How many", words, 2);
    EXPECT_TRUE(TRMNAT());
    const std::string screen = session.screen();
    EXPECT_TRUE(shows(screen, " How many? /ALL/ ?\n    GIVE\n        <INTEGER>\n        ALL\n        ANY\n"));
    EXPECT_TRUE(shows(screen, "    ?A?  NOT UNIQUE ALTERNATIVE\n         OR ILLEGAL <INTEGER>\n"));
    EXPECT_TRUE(shows(screen, "    ?1.5?  ILLEGAL ALTERNATIVE\n           OR <REAL>, NOT <INTEGER>\n"));
    EXPECT_TRUE(shows(screen, "      END COMMAND\n"));
}

TEST(MainCommands, HelpStartsTheStatusListOfThisVersion) {
    Session session("help status\nexit\n");
    // The script writes to another name and renames the result, so "asked" is complete as soon as
    // it exists.
    quav::testing::write_file("tool", "#!/bin/sh\necho \"$@\" > asked.new && mv asked.new asked\n");
    std::filesystem::permissions("tool", std::filesystem::perms::owner_all);
    const std::string tool = std::filesystem::absolute("tool").string();
    setenv("MIRTO_STATUS_MOTIF", tool.c_str(), 1);
    // Without a version routine HLPMNU would leave STATUS-LIST out of the menu.
    CBRVER(QVPRID);
    run_commands();
    // Gives the tool up to 500 times 10 ms, which is 5 seconds.
    for (int i = 0; i < 500 && !std::filesystem::exists("asked"); ++i) usleep(10000); // it is not waited for
    EXPECT_EQ(quav::testing::content("asked"), "/program=QUAVERTON/version=1.9-00\n");
}
