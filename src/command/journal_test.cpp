/*
 * Runs whole commands from typed text and command files and checks the answers, the screen and the
 * journal they leave. A test first makes its Session, then writes the files it needs, opens one on
 * unit 81 and lets CMFSTA say how many main commands to take from it; run_commands then reads
 * until the run ends. Where something must happen in the middle of a command, the test reads the
 * words itself with NXTCOM or NXTALT and checks TRMNAT after each.
 */
#include "command/testing.h"
#include "services/system/options.h"

#include <csignal>
#include <gtest/gtest.h>

using namespace quav;
using quav::testing::Answers;
using quav::testing::content;
using quav::testing::run_commands;
using quav::testing::Session;
using quav::testing::shows;
using quav::testing::write_file;

TEST(Journal, AReplayGivesTheSameAnswersAgain) {
    const std::string long_name(260, 'L');
    const std::string mixed_name(250, 'm');
    Session session("cre mat s355 'for deck, $ 2' 355 3\n"
                    "cre\nsec\n\nbulb\nHolland profile\n123456.78\n\n" // an empty name is refused, then given
                    "create mat\n%BAD\n'It''s; fine?'\n% a comment on the way\n1e-3\nx\n2.5\n7\n"
                    "create mat x ..\n"
                    "cre mat a b nonsense 1 2 3\nwrong\nwrong\n"
                    "create mat 'A B';\n"
                    "del a\ndelete 'x ''y'\n\nselect\n"
                    "del '%1'\n"
                    "cre mat " +
                    long_name + "\n'" + mixed_name + "'\n;\n" + "exit\n");
    const std::vector<std::string> first = run_commands();
    ASSERT_EQ(first.size(), 9);
    // The value is held in single precision, where numbers of this size are 1/128 apart: 123456.78
    // becomes 15802468 / 128 = 123456.78125.
    EXPECT_EQ(first[1], "CREATE:SECTION:BULB:Holland:123456.781250:4");
    const std::string journal = content("run.JNL");
    // The quotes must be written back, or a replay would cut the text at the comma and abort at
    // the dollar sign.
    EXPECT_TRUE(shows(journal, " CREATE MATERIAL S355 'FOR DECK, $ 2' 355.0 3\n"));
    EXPECT_TRUE(shows(journal, " CREATE MATERIAL X ..\n"));
    // Three refused answers in a row (nonsense, wrong, wrong) end the command. None of them is
    // kept, and the dots end the replay where the person gave up.
    EXPECT_TRUE(shows(journal, " CREATE MATERIAL A B ..\n"));

    Session replay("exit\n");
    write_file("first.JNL", journal);
    int iostat = 0;
    ASSERT_EQ(open_command_file(81, " ", "FIRST", ".jnl", true, iostat), CommandFile::opened);
    CMFSTA(81, 99999);
    EXPECT_EQ(run_commands(), first);
    // The replay keeps a journal of its own, which must equal the one it was fed, so that it can
    // be replayed in turn.
    EXPECT_EQ(content("run.JNL"), journal);
}

TEST(Journal, AFullDiskEndsTheJournalAndNotTheRun) {
    Session session("define\nview\nexit\n");
    // /dev/full can be opened, but a write to it reports a full disk. write_journal hands that
    // error to give_up_journal, which sets the journal's unit to -1, so VIEW still runs after the
    // failure.
    connect_unit(80, "/dev/full", UnitAccess::append, UnitForm::text);
    EXPECT_EQ(run_commands(), (Answers{"DEFINE", "VIEW"}));
    EXPECT_TRUE(shows(session.screen(), "     FAILED TO WRITE ON LOG FILE"));
}

TEST(CommandFiles, ACountedPartIsReadThenTheUserIsAsked) {
    // The empty line answers the question that follows the counted part, and "#" gives up the rest
    // of the file, so its last two commands are not run.
    Session session("\n#\nselect\nexit\n");
    write_file("road.JNL", "define\nview\ndefine\nview\ndefine\n");
    int iostat = 0;
    ASSERT_EQ(open_command_file(81, " ", "road", ".JNL", true, iostat), CommandFile::opened);
    CMFSTA(81, 2);
    // Two as asked for, one more on an empty answer, then the keyboard.
    EXPECT_EQ(run_commands(), (Answers{"DEFINE", "VIEW", "DEFINE", "SELECT"}));
}

TEST(CommandFiles, AWrongAnswerReturnsToTheKeyboard) {
    Session session("view\nexit\n");
    write_file("road.JNL", "define\ncreate bolt m20\nselect\n");
    int iostat = 0;
    ASSERT_EQ(open_command_file(81, " ", "road", ".JNL", true, iostat), CommandFile::opened);
    CMFSTA(81, 99999);
    // The refused BOLT ends the command and the file with it: SELECT is not read from there, and
    // VIEW is the keyboard's first line.
    EXPECT_EQ(run_commands(), (Answers{"DEFINE", "VIEW"}));
    EXPECT_TRUE(shows(session.screen(), "   ?BOLT?  ILLEGAL ALTERNATIVE"));
}

TEST(CommandFiles, NameTheQuestionThatHasNoDefault) {
    Session session("exit\n");
    write_file("road.JNL", "create material;\n");
    int iostat = 0;
    ASSERT_EQ(open_command_file(81, " ", "road", ".JNL", true, iostat), CommandFile::opened);
    CMFSTA(81, 99999);
    EXPECT_EQ(run_commands(), Answers());
    EXPECT_TRUE(shows(session.screen(), "   NO DEFAULT FOR: Name\n"));
}

TEST(CommandFiles, SystemCommandsOfAForeignFileAreRefused) {
    Session session("exit\n");
    write_file("foreign", "!echo bad > bad.txt\ndefine\n");
    write_file("next", "!echo bad > bad.txt\nview\n");
    int iostat = 0;
    ASSERT_EQ(open_command_file(81, " ", "foreign", " ", false, iostat), CommandFile::opened);
    CMFSTA(81, 99999);
    int command = 0;
    static const Text<20> commands[] = {"DEFINE", "VIEW", "EXIT"};
    // DEFINE is read by hand so that the next file is opened while the foreign one is still being
    // read; only then can the refusal pass from one to the other.
    NXTCOM(command, "#", commands, 3);
    EXPECT_FALSE(TRMNAT());
    // A file that such a file opens is trusted no more than it is.
    ASSERT_EQ(open_command_file(81, " ", "next", " ", true, iostat), CommandFile::opened);
    EXPECT_EQ(run_commands(), (Answers{"VIEW"}));
    EXPECT_EQ(content("bad.txt"), "");
    EXPECT_TRUE(shows(session.screen(), "Operating system command refused"));
}

TEST(CommandFiles, TellWhatTheyLeaveOutForAnotherOne) {
    // What follows the command that opens the other file, and whether that is missed
    const std::pair<const char*, bool> cases[] = {
        {"", false},
        {"#;\n\n % note\n%% more\n  exit\nview\n", false},
        {"#;\nexit now\n", false},
        {"#;\n%\n\tview,\n", true},
        {"EXITS\n", true},
    };
    // Blank lines, comments, "#;" and whatever stands behind an exit are not missed. EXITS is
    // another word than EXIT, so it counts as a command left out.
    for (const auto& [rest, missed] : cases) {
        Session session("exit\n");
        write_file("road", "set\n" + std::string(rest));
        write_file("part", "select\n");
        int iostat = 0;
        int command = 0;
        static const Text<20> commands[] = {"SET", "SELECT", "VIEW", "EXIT"};
        ASSERT_EQ(open_command_file(81, " ", "road", " ", true, iostat), CommandFile::opened);
        CMFSTA(81, 99999);
        NXTCOM(command, "#", commands, 4);
        EXPECT_FALSE(TRMNAT());
        const int errors = errors_told();
        ASSERT_EQ(open_command_file(81, " ", "part", " ", true, iostat), CommandFile::opened);
        EXPECT_EQ(errors_told() > errors, missed) << rest;
        // The flag is compared as a number: the message must appear exactly once when something is
        // missed and not at all otherwise.
        EXPECT_EQ(quav::testing::count(session.screen(), "The commands after this one are left out:\n          road"),
                  missed)
            << rest;
        EXPECT_EQ(run_commands(), (Answers{"SELECT"}));
    }
}

TEST(CommandFiles, TheRunsOwnJournalIsNone) {
    Session session("exit\n");
    int iostat = 0;
    // The name differs from run.JNL in its directory part and in the case of its suffix, and must
    // still be recognised as the same file.
    EXPECT_EQ(open_command_file(81, "./", "run", ".jnl", true, iostat), CommandFile::own_journal);
    EXPECT_EQ(open_command_file(81, " ", "missing", ".JNL", true, iostat), CommandFile::not_opened);
    EXPECT_NE(iostat, 0);
}

TEST(CommandFiles, NamedAtTheStartWithForcedExit) {
    const auto run = [](const std::string& file, const std::string& text) {
        // No expected result holds DEFINE, so a run that fell back to the keyboard after its file
        // would be noticed.
        Session session("define\ndefine\n"); // nobody is asked
        write_file("road.JNL", text);
        ArgParseOne("/COMMAND-FILE=" + file + " /FORCED-EXIT");
        CMFOPN(81, ".JNL");
        std::string answers;
        for (const std::string& answer : run_commands()) answers += answer + " ";
        return answers + (command_file_failed() ? "failed" : "done");
    };
    EXPECT_EQ(run("road", "view\nselect\n"), "VIEW SELECT done");
    EXPECT_EQ(run("ROAD.jnl", "view\nexit\nselect\n"), "VIEW done");
    EXPECT_EQ(run("missing", ""), "failed");
    EXPECT_EQ(run("road", "view\nzoom\nselect\n"), "VIEW failed");
    EXPECT_EQ(run("road", "view\ncreate material\n"), "VIEW failed"); // no material called EXIT
}

TEST(Interrupts, EndTheCommandAndLeaveTheLastItemOut) {
    Session session("create mat s355\nview\nexit\n");
    static const Text<20> words[] = {"CREATE", "MATERIAL"};
    int chosen = 0;
    NXTCOM(chosen, "#", words, 1);
    EXPECT_FALSE(TRMNAT());
    NXTALT(chosen, 1, "Create", words, 2);
    // The signal arrives after MATERIAL was read but before TRMNAT confirmed it. TRMNAT therefore
    // drops that item, and the journal holds CREATE and the dots only.
    std::raise(SIGINT);
    EXPECT_TRUE(TRMNAT());
    EXPECT_TRUE(shows(session.screen(), "TERMINATED BY CONTROL-C OR <SHIFT><ESC>"));
    EXPECT_EQ(run_commands(), (Answers{"VIEW"}));
    EXPECT_EQ(session.journal(), " CREATE ..\n VIEW\n");
}

TEST(InterruptsDeathTest, ASecondOneEndsTheRunAtOnce) {
    // Nothing takes the first request in between, so on_interrupt finds it still set at the second
    // signal and leaves with status 1.
    EXPECT_EXIT(
        {
            Session session("exit\n");
            std::raise(SIGINT);
            std::raise(SIGINT);
        },
        ::testing::ExitedWithCode(1), "");
}

TEST(DatabaseFile, IsSettledByOptionsOrAsked) {
    Session session("hull\nship\n\n");
    Text<80> prefix;
    Text<80> name = "QUAVERTON";
    Text<6> status = "NEW";
    bool given = true;
    int error = -1;
    DBFASK(" ", prefix, name, status, given, error);
    EXPECT_FALSE(given);
    EXPECT_EQ(prefix.str() + " " + name.str() + " " + status.str(), "HULL SHIP NEW");
    // The typed lines are used up by now. Name and status come from the options, with "o"
    // completed to OLD, while HULL stays from the first call.
    ArgParseOne("/NAME=TANK /STATUS=o");
    DBFASK(" ", prefix, name, status, given, error);
    EXPECT_TRUE(given);
    EXPECT_EQ(prefix.str() + " " + name.str() + " " + status.str(), "HULL TANK OLD");
}
