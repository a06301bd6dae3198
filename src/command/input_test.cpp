/*
 * Feeds typed text to a Session and compares what comes out: single items, the answers of whole
 * commands, the screen and the journal. The item tests call GETPAR, TRMNAT and ITEM themselves, in
 * that order, while others leave the reading to run_commands. The last test types into a picture
 * window kept in memory, where a learned button must repeat the person's answers.
 */
#include "command/state.h"
#include "command/testing.h"
#include "graphics/drivers/drivers.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/buttons.h"
#include "graphics/picwin/picwin.h"
#include "platform/memorydesktop.h"

#include <gtest/gtest.h>

using namespace quav;
using quav::testing::Answers;
using quav::testing::Session;
using quav::testing::shows;

namespace {

/// Reads n items in a row; "|" ends an item that asks for help, "ABORT" stands for the end of the command.
std::vector<std::string> items(const std::string& typed, int n) {
    Session session(typed + "\n");
    std::vector<std::string> read;
    for (int i = 0; i < n; ++i) {
        bool help = false;
        GETPAR("Next? ", help);
        if (TRMNAT()) {
            read.push_back("ABORT");
            break;
        }
        read.push_back(ITEM().str() + (help ? "|" : ""));
        command_language().new_line = false;
    }
    return read;
}

} // namespace

TEST(Items, AreCutAsTyped) {
    const struct {
        const char* typed;
        std::vector<std::string> read;
    } cases[] = {
        {"A,,B", {"A", "", "B"}},
        {"A , B", {"A", "B"}},
        {"  A\t, B  ", {"A", "B"}},
        {", A B", {"A", "B"}},
        {",", {""}},
        {"", {""}},
        {"A,", {"A", ""}},
        {"x;", {"X", "", "", ""}},
        {"';' X", {";", "X"}},
        {"'it''s' 'A$B' '..' 'C?'", {"IT'S", "A$B", "..", "C?"}},
        {"'' X", {"", "X"}},
        {"'open text", {"OPEN TEXT"}},
        {"cr?", {"CR?|"}},
        {"?", {"?|"}},
        {"..X", {"ABORT"}},
        {"A.. B", {"A..", "B"}},
        {"CREATE MAT $", {"ABORT"}},
        {"%% nothing\n% note\nA", {"A"}},
    };
    // The expected list also sets how many items are read, so "x;" is read four times: X, then
    // three defaults from the same semicolon.
    for (const auto& c : cases) EXPECT_EQ(items(c.typed, static_cast<int>(c.read.size())), c.read) << c.typed;
}

TEST(Items, LinesOfAnyLengthAreRead) {
    const std::string name(600, 'N');
    EXPECT_EQ(items("A '" + name + "' B", 3), (std::vector<std::string>{"A", name, "B"}));
}

TEST(InputLines, CommentsAndSystemCommandsAreNoAnswers) {
    Session session("% hull girder\n!echo Ran > ran.txt\n%% silent\n!   \ndefine\n");
    EXPECT_EQ(quav::testing::run_commands(), (Answers{"DEFINE"}));
    EXPECT_EQ(quav::testing::content("ran.txt"), "Ran\n");
    EXPECT_EQ(session.journal(), " % HULL GIRDER\n DEFINE\n");
}

TEST(InputLines, TheEndOfTheInputEndsTheRun) {
    Session session("create mat\n");
    EXPECT_EQ(quav::testing::run_commands(), Answers{});
    EXPECT_TRUE(shows(session.screen(), "* TERMINATED BY END-OF-FILE OR CONTROL-Z"));
    EXPECT_TRUE(shows(session.screen(), "     * FORCED EXIT FROM PROGRAM"));
    // Words typed short are kept in full, and the two dots make a replay end the command at the
    // same question.
    EXPECT_EQ(session.journal(), " CREATE MATERIAL ..\n");
}

TEST(InputDeathTest, AReadThatNobodyCheckedStopsTheRun) {
    // No TRMNAT comes between the two reads, so the second GETPAR ends the process with status 1;
    // the empty pattern accepts whatever is printed.
    EXPECT_EXIT(
        {
            Session session("A B\n");
            bool help = false;
            GETPAR("Name", help);
            GETPAR("Name", help);
        },
        ::testing::ExitedWithCode(1), "");
}

TEST(Items, ThatAreRefusedAreNotLearnedByAButton) {
    Session session("");
    enter_drivers();
    VELK();
    MemoryDesktop& desk = use_memory_desktop();
    const auto click = [&desk](int x, int row) {
        // The odd factor aims half a row in. In whole numbers row 1 gives 764 / 70 = 10 and row 3
        // gives 3820 / 70 = 54.
        desk.move(1, x, (2 * row - 1) * 764 / 70);
        desk.type(1, "\x01"); // unlike the mouse's button it also counts when it comes before the question
    };
    const auto click_learn = [&] { click(800, 3); };
    const auto click_learned = [&] { click(880, 1); };
    LRNBUT();
    PICWIN(1);
    click_learn();
    // CREATW, HULL, 2x and 3.5 are refused, and what follows them on their lines (A, 7 and 1) is
    // dropped too; the next line answers the same question again.
    desk.type(1, "B\r"
                 "CREATW\r"
                 "CR?\r"
                 "CREATE HULL A\r"
                 "SECTION  'S 1'\r"
                 "\r" // the default has small letters
                 "2x 7\r"
                 "250 , 3.5 1\r"
                 "5\r"
                 "SELECT\r");
    click_learn();
    click_learned();
    desk.type(1, "EXIT\r");
    desk.close(1); // when the button still asks for something
    const Answers answers = quav::testing::run_commands();
    PICWIN(0);
    VELK();
    const std::string section = "CREATE:SECTION:S 1:no note:250.000000:5";
    // The first pair was typed and the second came through the button, so a refused word that it
    // had learned would show as a difference.
    EXPECT_EQ(answers, (Answers{section, "SELECT", section, "SELECT"}));
}
