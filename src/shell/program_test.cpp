/*
 * Starts the program as a child process and judges it by exit status, screen and the files it
 * leaves. run serves where all input is known beforehand; Terminal serves where a prompt, a signal
 * or a typed Control-C matters; write_database makes files that the program has to refuse. Runs
 * within a test are linked only by their folder: the database HULL.MOD and the journal HULL.JNL
 * that one run leaves are what the next one finds, so their order is part of the test. Many tests
 * replay a journal into a second database, COPY, and expect the same contents.
 */
#include "database/file.h"
#include "femodel/samples.h"
#include "model/newdatabase.h"
#include "model/tables/fields.h"
#include "shell/testing.h"

#include <array>
#include <csignal>
#include <cstdint>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <poll.h>
#include <sstream>
#include <string>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>
#include <vector>

// The whole program, as its users run it: command line and typed lines in, exit status and files out.

using quav::testing::become_program;
using quav::testing::content;
using quav::testing::exit_status;
using quav::testing::TemporaryFolder;
using quav::testing::write_file;
using Result = quav::testing::ProgramResult;

namespace {

constexpr auto run = quav::testing::run_program;

// Returns a result with a message instead of a bool, so that a failure prints the text that was
// searched. It looks at a finished text; the member of the same name in Terminal waits for one.
testing::AssertionResult shows(const std::string& text, const std::string& part) {
    if (text.find(part) != std::string::npos) return testing::AssertionSuccess();
    return testing::AssertionFailure() << "\"" << part << "\" is not in:\n" << text;
}

/// The program at a terminal of its own.
class Terminal {
public:
    // Opens the controlling side of a pseudo-terminal and forks. O_NOCTTY keeps the test process
    // from taking the terminal as its own. The parent leaves the constructor at once; everything
    // behind that runs in the child, where become_program must not return, or a second copy of the
    // tests would go on.
    explicit Terminal(const std::vector<std::string>& options) : terminal_(posix_openpt(O_RDWR | O_NOCTTY)) {
        grantpt(terminal_);
        unlockpt(terminal_);
        // Copied into a string before the fork, because ptsname returns a buffer that a later call
        // may overwrite.
        const std::string name = ptsname(terminal_);
        child_ = fork();
        if (child_ != 0) return;
        close(terminal_); // or the terminal would live as long as the program
        // Only the leader of a session without a terminal gets one by opening it. Without this
        // step a typed Control-C would not become a signal for the program, nor would closing the
        // window.
        setsid();
        const int line = open(name.c_str(), O_RDWR); // becomes the controlling terminal
        for (const int channel : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) dup2(line, channel);
        become_program(options);
    }
    // The number is negative after hang_up, which has closed the terminal already. Waiting for the
    // child is not done here; that is left to status and kill.
    ~Terminal() {
        if (terminal_ >= 0) close(terminal_);
    }

    // The bytes go in as from a keyboard, so "\003" acts as Control-C. The terminal keeps what is
    // typed before the program reads it, so typing ahead is possible.
    void type(const std::string& keys) { EXPECT_EQ(write(terminal_, keys.data(), keys.size()), std::ssize(keys)); }
    /// Waits until the screen shows a text behind what was waited for before.
    testing::AssertionResult shows(const std::string& text) {
        while (true) {
            // The search begins behind the last hit, so expected texts must be named in the order
            // in which they appear, and waiting twice for " #" needs two prompts.
            const std::size_t found = screen_.find(text, seen_);
            if (found != std::string::npos) {
                seen_ = found + text.size();
                return testing::AssertionSuccess();
            }
            pollfd ready{terminal_, POLLIN, 0};
            std::array<char, 4096> piece;
            // The limit of 20 seconds holds for each silence and not for the whole wait. A timeout
            // counts as 0 bytes, like the end of the output; a failed read gives a negative
            // number. Either ends the wait with the whole screen in the message.
            const ssize_t n = poll(&ready, 1, 20000) > 0 ? read(terminal_, piece.data(), piece.size()) : 0;
            if (n <= 0) return testing::AssertionFailure() << "no \"" << text << "\" in:\n" << screen_;
            screen_.append(piece.data(), static_cast<std::size_t>(n));
        }
    }
    // Comes back when the program has ended, so files read after it are final. The child can be
    // waited for once only; call either this or kill.
    int status() { return exit_status(child_); }
    void send(int signal) const { ::kill(child_, signal); }
    void kill() {
        send(SIGKILL);
        status();
    }
    /// The window is closed.
    void hang_up() { close(std::exchange(terminal_, -1)); }

private:
    // Is -1 once the window is closed, so that the destructor does not close the number again when
    // it may belong to another file.
    int terminal_;
    pid_t child_;
    // All output so far, the echo of typed keys included. It is kept whole so that a failure can
    // show what led up to it.
    std::string screen_;
    std::size_t seen_ = 0;
};

/// Leaves a database as another program or version does.
void write_database(const std::string& file, quav::TextIn program, int data_version) {
    constexpr int unit = 9;
    int status = 0;
    quav::DSINIT(1, sizeof(int), sizeof(float), sizeof(double), 3, 7, 8, 268435456);
    quav::DSDBFO(unit, quav::new_file, file, 1, status);
    // A complete new database is made first, so that the two administrative fields exist and can
    // be overwritten. Program name and version are then all that sets it apart from the program's
    // own.
    quav::fill_new_database(unit, {}, status);
    quav::NamedField name("ADM.APN");
    const int record = name.records().front();
    name.put(record, program);
    quav::NamedField("ADM.DBV").put(record, data_version);
    quav::DSDBFS(unit, 1, status);
}

} // namespace

// The journal holds the full words for the short ones typed, and a command file given as "hull"
// finds HULL.JNL. The value must survive both ways: in the database itself and by a replay into a
// new one.
TEST(Program, KeepsADatabaseFromRunToRun) {
    TemporaryFolder folder;
    Result first = run({"-L", "/STATUS=NEW", "/NAME=HULL"}, "#\nset graph font rel 1.5\nexit\n");
    EXPECT_EQ(first.status, 0) << first.screen;
    EXPECT_TRUE(shows(first.screen, " Scaling factor updated."));
    EXPECT_TRUE(shows(content("HULL.JNL"), "%%\n SET GRAPHIC FONT-SIZE RELATIVE 1.5\n%%\n%% CLOSED DATE: "));

    // No exit is typed here. The end of the input ends the run just as well and gives status 0;
    // the empty lines accept the values offered.
    Result second = run({"-L", "/NAME=HULL"}, "set graph font\n\n\n");
    EXPECT_EQ(second.status, 0) << second.screen;
    EXPECT_TRUE(shows(second.screen, "Relative font size scaling factor:? /1.5/ "));

    Result replay = run({"/NAME=COPY", "/STATUS=NEW", "/COMMAND-FILE=hull", "/FORCED-EXIT"}, "");
    EXPECT_EQ(replay.status, 0) << replay.screen;
    EXPECT_TRUE(shows(run({"-L", "/NAME=COPY"}, "set graph font\n\n\n").screen, "/1.5/ "));
}

// A run with /STATUS=NEW over an existing database moves the former one aside only if it may hold
// work, meaning an assembly. The copies ending in .bak are for such work, and a journal without it
// goes to .old.
TEST(Program, BeginsANewDatabaseWithoutLosingAnyWork) {
    TemporaryFolder folder;
    const std::vector<std::string> begin = {"-L", "/STATUS=NEW", "/NAME=HULL"};
    // The only database here with an assembly; its two files are what the backups must still equal
    // after the following runs.
    run(begin, "cre mat s355;\ncre ass deck unl 3 2 gir none stif none plat man .015 mat man s355\n");
    const std::string kept = content("HULL.MOD");
    const std::string journal = content("HULL.JNL");
    EXPECT_TRUE(shows(run(begin, "cre mat s235;\n").screen, "The former database is now HULL.MOD.bak"));
    // What holds no assembly takes no backup's place; nor does what a run leaves that is killed meanwhile.
    write_file("HULL.MOD.new", "half made");
    // The first turn replaces a database with only the material S235, the second an empty one.
    // Neither has an assembly, so no message comes, and the backup made before the loop stays in
    // place. Afterwards HULL holds S420 alone.
    for (const char* typed : {"", "cre mat s420;\n"}) {
        const Result again = run(begin, typed);
        EXPECT_EQ(again.status, 0);
        EXPECT_FALSE(shows(again.screen, "The former database is now"));
    }
    EXPECT_TRUE(content("HULL.MOD.bak") == kept);
    EXPECT_EQ(content("HULL.JNL.bak"), journal);
    // The half-made file that a killed run might have left was used up or removed, and did not
    // hinder the new run.
    EXPECT_FALSE(std::filesystem::exists("HULL.MOD.new"));
    EXPECT_TRUE(shows(run({"-L", "/NAME=HULL"}, "print mat;\n").screen, "S420"));
    EXPECT_FALSE(shows(content("HULL.JNL"), "S235"));

    // A journal whose database is gone, or empty, is all that there is of it.
    std::filesystem::remove("HULL.MOD");
    // The journal of S420 has no database any more and moves to .old. The next step does the same
    // for S690 with a database of zero length, which counts as none.
    run(begin, "cre mat s690;\n");
    EXPECT_TRUE(shows(content("HULL.JNL.old"), "S420"));
    write_file("HULL.MOD", "");
    EXPECT_FALSE(shows(run(begin, "").screen, "The former database is now"));
    EXPECT_TRUE(shows(content("HULL.JNL.old"), "S690"));
    EXPECT_EQ(content("HULL.JNL.bak"), journal);

    // Nobody knows what a damaged one holds.
    const std::string damaged = kept.substr(0, kept.size() / 2);
    // Half of the good file cannot be examined for assemblies, so it is treated as if it held
    // some, even at the price of the backup made before.
    write_file("HULL.MOD", damaged);
    EXPECT_TRUE(shows(run(begin, "").screen, "The former database is now HULL.MOD.bak"));
    EXPECT_TRUE(content("HULL.MOD.bak") == damaged);
}

// After a deletion the database holds no assembly, yet its journal can still create the panel.
// What a backup keeps must therefore follow from the journal too and not only from the database.
TEST(Program, KeepsTheJournalThatAloneBringsAPanelBack) {
    TemporaryFolder folder;
    const std::vector<std::string> begin = {"-L", "/STATUS=NEW", "/NAME=HULL"};
    const std::string panel = "cre mat s355;\ncre ass deck unl 3 2 gir none stif none plat man .015 mat man s355\n";
    // Three ways to give the same command: by accepted defaults, in one line, and with a comment
    // between its words. The journal writes each differently, and the deletion has to be
    // recognised in all of them.
    const std::pair<const char*, const char*> deletions[] = {
        {"delete\n\n\n", " DELETE, ASSEMBLY-OF-CAPACITY-MODELS, ALL\n"},
        {"del ass deck\n", " DELETE ASSEMBLY-OF-CAPACITY-MODELS DECK\n"},
        {"del\n% the old ones\nass all\n", " DELETE\n % THE OLD ONES\n ASSEMBLY-OF-CAPACITY-MODELS ALL\n"}};
    for (const auto& [typed, logged] : deletions) {
        run(begin, panel + typed);
        const std::string journal = content("HULL.JNL");
        EXPECT_TRUE(shows(journal, logged));
        // The first empty run moves the journal to .old. The second finds only a journal without a
        // panel, which must not push the valuable one out.
        for (int i = 0; i < 2; ++i) run(begin, "");
        EXPECT_EQ(content("HULL.JNL.old"), journal);
    }

    // A file that fails again and again leaves the last good database its journal.
    run(begin, panel);
    const std::string good = content("HULL.JNL");
    // The first of these runs backs up the good database with its journal. The later ones find
    // only failed attempts, each without an assembly, and their journals may go to .old but not
    // take the place of the good one.
    for (int i = 0; i < 3; ++i) run(begin, panel + "del ass all\ncre ass deck nonsense\n");
    EXPECT_EQ(content("HULL.JNL.bak"), good);
    EXPECT_TRUE(shows(content("HULL.JNL.old"), "DELETE"));
}

TEST(Program, KeepsItsJournalWhateverHappens) {
    TemporaryFolder folder;
    run({"-L", "/STATUS=NEW", "/NAME=HULL"}, "cre mat s355;\n");
    const std::string journal = content("HULL.JNL");

    // No room to append: the old one stays, the run goes on and fails.
    std::filesystem::remove("HULL.JNL");
    // The device opens normally but refuses every write for lack of room, so the failure comes
    // only when the program appends.
    std::filesystem::create_symlink("/dev/full", "HULL.JNL");
    const Result full = run({"-L", "/NAME=HULL"}, "cre mat s235;\n");
    EXPECT_EQ(full.status, 1);
    EXPECT_TRUE(shows(full.screen, "WARNING: COMMANDS WILL NOT BE LOGGED"));
    // The link must still be there: the program may not put a new file in the place of the journal
    // that it could not write.
    EXPECT_TRUE(std::filesystem::is_symlink("HULL.JNL"));
    EXPECT_TRUE(shows(run({"-L", "/NAME=HULL"}, "print mat;\n").screen, "S235"));
    std::filesystem::remove("HULL.JNL");

    // Killed within a line, and between a command and its answers.
    for (const char* broken : {" CREATE SECT", " CREATE SECTION L250 L\n"}) {
        // Cuts off the closing lines and adds an unfinished end: once a line without its newline,
        // once a command whose answers are lacking. The next run appends behind that, and its own
        // command must not be taken as the rest of the broken one.
        write_file("HULL.JNL", journal.substr(0, journal.rfind("%%\n%% CLOSED")) + broken);
        run({"-L", "/NAME=HULL"}, "cre mat s420;\n");
        EXPECT_EQ(run({"/STATUS=NEW", "/NAME=COPY", "/COMMAND-FILE=HULL", "/FORCED-EXIT"}, "").status, 0);
        const std::string materials = run({"-L", "/NAME=COPY"}, "print mat;\n").screen;
        EXPECT_TRUE(shows(materials, "S355"));
        EXPECT_TRUE(shows(materials, "S420"));
        // Both databases begin anew for the second broken end, or the materials found there could
        // stem from the first turn.
        std::filesystem::remove("COPY.MOD");
        run({"-L", "/STATUS=NEW", "/NAME=HULL"}, "cre mat s355;\n");
    }

    // Of another spelling it is another file.
    write_file("rh.JNL", " CREATE MATERIAL S690 ;\n");
    // Here rh.JNL exists in exactly the spelling asked for, so it is read, while the run writes
    // its own journal RH.JNL. It must be neither refused as the run's own journal nor appended to.
    EXPECT_EQ(run({"/NAME=RH", "/STATUS=NEW", "/COMMAND-FILE=rh", "/FORCED-EXIT"}, "").status, 0);
    EXPECT_TRUE(shows(content("RH.JNL"), "S690"));
    EXPECT_EQ(content("rh.JNL"), " CREATE MATERIAL S690 ;\n");
}

// The heading and the closing lines that each run adds to its journal form the frame. A limit on
// file size makes the writing fail at a chosen place.
TEST(Program, TellsWhenTheFrameOfItsJournalCannotBeWritten) {
    TemporaryFolder folder;
    run({"-L", "/STATUS=NEW", "/NAME=HULL"}, "exit\n");
    // The limit holds for every file that the program writes. With a journal of about 4 million
    // bytes, in lines of 100, it can be set so that the journal reaches it while the database
    // stays far below.
    std::string days; // longer than all other files of the run
    while (days.size() < 4000000) days += "%% " + std::string(96, '-') + "\n";
    write_file("HULL.JNL", days);
    EXPECT_EQ(run({"-L", "/NAME=HULL"}, "exit\n").status, 0);
    // An otherwise empty run adds exactly the frame, so its length is measured here instead of
    // being assumed.
    const std::size_t frame = content("HULL.JNL").size() - days.size();
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    for (const std::size_t room : {std::size_t{60}, frame - 10}) { // within the heading, and within the end
        write_file("HULL.JNL", days);
        const rlimit small{days.size() + room, usual.rlim_max};
        // The child inherits the limit of this process. It is set back directly after the run, or
        // the next write_file of the long journal would meet it as well.
        setrlimit(RLIMIT_FSIZE, &small);
        const Result failed = run({"-L", "/NAME=HULL"}, "exit\n");
        setrlimit(RLIMIT_FSIZE, &usual);
        EXPECT_EQ(failed.status, 1);
        // The message must come exactly once, though more than one write may fail after the first.
        const std::size_t told = failed.screen.find("FAILED TO WRITE ON LOG FILE");
        ASSERT_NE(told, std::string::npos) << failed.screen;
        EXPECT_EQ(failed.screen.find("FAILED TO WRITE ON LOG FILE", told + 1), std::string::npos);
    }

    // A command that is cut off is not there, and whoever replays the journal reads that it is missing.
    write_file("HULL.JNL", days);
    // There is room for the frame and 100 bytes more: enough for the first command, but not for
    // the second with its 70 letters. The journal must end the first one whole and then tell of
    // the gap, without any piece of the second.
    const rlimit small{days.size() + frame + 100, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
    run({"-L", "/NAME=HULL"}, "cre mat s355;\ncre res lc1 '" + std::string(70, 'x') + "' static none basic\n");
    setrlimit(RLIMIT_FSIZE, &usual);
    const std::string journal = content("HULL.JNL").substr(days.size());
    EXPECT_TRUE(shows(journal, "0.204E+09\n % COMMANDS ARE MISSING HERE"));
}

// SET and the comment are in the journal before it is clear that the command reads a command file,
// which a replay leaves out. The ".." ends the begun command, so that a replay reads S420 as a new
// one and does not take it for an answer.
TEST(Program, EndsInItsJournalACommandThatAReplayLeavesOut) {
    TemporaryFolder folder;
    write_file("road.JNL", "cre mat s355;\n");
    run({"-L", "/STATUS=NEW", "/NAME=HULL"}, "set\n% by the road\ncommand-input-file\n''\nroad\ncre mat s420;\n");
    EXPECT_TRUE(shows(content("HULL.JNL"), " SET\n % BY THE ROAD\n ..\n"));
    EXPECT_EQ(run({"/STATUS=NEW", "/NAME=COPY", "/COMMAND-FILE=HULL", "/FORCED-EXIT"}, "").status, 0);
    EXPECT_TRUE(shows(run({"-L", "/NAME=COPY"}, "print mat;\n").screen, "S420"));
}

TEST(Program, TakesAsManyCommandsFromAFileAsAskedFor) {
    TemporaryFolder folder;
    write_file("ROAD.JNL", "cre mat s235;\ncre mat s355;\ncre mat s420;\ncre mat s460;\n");
    // "# 2" takes S235 and S355 from the file, S390 is typed in between, and the last "#" with an
    // empty answer takes the rest. The journal must show the materials in just that order.
    const Result result = run({"-L", "/STATUS=NEW", "/NAME=HULL"}, "set com '' road\n# 2\n#\ncre mat s390;\n#\n\n");
    EXPECT_TRUE(shows(result.screen, "Number of MAIN commands? /ALL/ "));
    std::string created;
    std::istringstream journal(content("HULL.JNL"));
    // Picks the material names out of the journal: an S, three digits and the comma make five
    // characters, as in "S235,". Words such as SET are shorter.
    for (std::string word; journal >> word;)
        if (word.starts_with("S") && word.size() == 5) created += word;
    EXPECT_EQ(created, "S235,S355,S390,S420,S460,");
}

// At a terminal a refused value leads to the same question again and does not end the command. The
// journal may hold only the accepted answers, so its replay must end with status 0.
TEST(Program, AsksAPersonAgainForWhatItRefuses) {
    TemporaryFolder folder;
    Terminal terminal({"/STATUS=NEW", "/NAME=HULL"});
    terminal.type("cre mat s355;\ncre sec l250 l .25 .012 .09 .015\n");
    // Each row begins with the answer to the question that the row before left open: "3" replaces
    // the refused length -3, and "l250" comes after four unknown sections. The rows therefore
    // cannot be reordered or run singly.
    const std::pair<const char*, const char*> answers[] = {
        {"cre ass deck unl -3", "A length must be above 0."},
        {"3 2 gir none stif con 1 0", "A spacing must be above 0."},
        {"1 1 l1", "Section does not exist"},
        {"l2", "Section does not exist"},
        {"l3", "Section does not exist"},
        {"l4", "Section does not exist"},
        {"l250 plates man 12", "Plates must be thinner than wide."},
        {".012 .012 materials manual s356", "Material S356 does not exist."},
        {"s355 s355 s357", "Material S357 does not exist."},
    };
    for (const auto& [typed, refusal] : answers) {
        terminal.type(std::string(typed) + "\n");
        // Waiting here keeps typing and asking in step; without the refusal, the next row would
        // answer another question.
        ASSERT_TRUE(terminal.shows(refusal)) << typed;
    }
    terminal.type("s355\nexit\n");
    ASSERT_TRUE(terminal.shows("Created : DECKP1.2"));
    EXPECT_EQ(terminal.status(), 0);
    EXPECT_EQ(run({"/STATUS=NEW", "/NAME=COPY", "/COMMAND-FILE=HULL", "/FORCED-EXIT"}, "").status, 0);
    EXPECT_EQ(run({"-L", "/NAME=COPY"}, "print cap all\n").screen, run({"-L", "/NAME=HULL"}, "print cap all\n").screen);
}

// Covers starts that must end with status 1 and leave the files as they were: no database, a
// foreign file, an impossible name, the run's own journal as input, and a database in use.
TEST(Program, AStartThatFailsChangesNothing) {
    TemporaryFolder folder;
    ASSERT_EQ(run({"-L", "/STATUS=NEW", "/NAME=HULL"}, "").status, 0);
    write_file("OTHER.MOD", "This file belongs to somebody else.\n");

    const Result missing = run({"-L", "/NAME=TANK"}, "exit\n");
    EXPECT_EQ(missing.status, 1);
    EXPECT_TRUE(shows(missing.screen, "There is no database TANK.MOD here. The option /STATUS=NEW begins one."));
    EXPECT_TRUE(shows(missing.screen, "Error occurred during initialisation:"));
    EXPECT_FALSE(std::filesystem::exists("TANK.MOD"));

    EXPECT_EQ(run({"-L", "/NAME=OTHER"}, "exit\n").status, 1);
    EXPECT_EQ(content("OTHER.MOD"), "This file belongs to somebody else.\n");

    // 300 characters are more than the 255 bytes that usual file systems allow for a name, so the
    // database cannot be created.
    const Result long_name = run({"-L", "/STATUS=NEW", "/NAME=" + std::string(300, 'N')}, "exit\n");
    EXPECT_EQ(long_name.status, 1);
    EXPECT_TRUE(shows(long_name.screen, "Error occurred during initialisation:"));

    // A run that read its own journal would never end.
    const Result endless = run({"/NAME=HULL", "/COMMAND-FILE=hull"}, "exit\n");
    EXPECT_EQ(endless.status, 1);
    EXPECT_TRUE(shows(endless.screen, "COMMAND INPUT FILE NOT FOUND: hull.JNL"));
    EXPECT_EQ(run({"/NAME=HULL", "/COMMAND-FILE=road", "/INPUT-FILE=HULL.JNL"}, "exit\n").status, 1);
    // Makes TYPED.JNL a second name of the file typed, which the runs above have left in the
    // folder. The journal of the database TYPED is then one file with it although the names
    // differ, so comparing names would not find it out.
    std::filesystem::create_hard_link("typed", "TYPED.JNL");
    std::filesystem::copy_file("HULL.MOD", "TYPED.MOD");
    EXPECT_EQ(run({"-L", "/NAME=TYPED"}, "exit\n").status, 1);

    {
        Terminal holder({"/NAME=HULL"});
        // The prompt shows that the first program has opened the database; a second run started
        // earlier might win the race for it.
        ASSERT_TRUE(holder.shows(" #"));
        const std::string hull = content("HULL.MOD");
        EXPECT_EQ(run({"-L", "/NAME=HULL"}, "exit\n").status, 1);
        // The refused second run must not have written a byte into the database that the first
        // still has open. That one can then end normally.
        EXPECT_TRUE(content("HULL.MOD") == hull);
        holder.type("exit\n");
        EXPECT_EQ(holder.status(), 0);
    }
}

// The new database is made under the name HULL.MOD.new, so the former one must stay untouched
// until the new one is complete.
TEST(Program, WithoutRoomForANewDatabaseTheFormerOneIsKept) {
    TemporaryFolder folder;
    run({"-L", "/STATUS=NEW", "/NAME=HULL"}, "exit\n");
    const std::string former = content("HULL.MOD");
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // Two limits, so that the writing breaks off at an earlier and a later point. In both cases
    // the unfinished file has to be cleared away.
    for (const rlim_t room : {10000, 100000}) {
        const rlimit small{room, usual.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
        const Result failed = run({"-L", "/STATUS=NEW", "/NAME=HULL"}, "exit\n");
        setrlimit(RLIMIT_FSIZE, &usual);
        EXPECT_EQ(failed.status, 1);
        EXPECT_FALSE(std::filesystem::exists("HULL.MOD.new"));
        ASSERT_EQ(content("HULL.MOD"), former);
    }
}

// Three files that the program can read but must not use: one of another program, one of a former
// data version, and one with its own name and version but damaged inside.
TEST(Program, RefusesADatabaseThatIsNotItsOwn) {
    TemporaryFolder folder;
    write_database("OTHER.MOD", "OTHER", 7);
    write_database("FORMER.MOD", "QUAVERTON", 6);
    write_database("DAMAGED.MOD", "QUAVERTON", 7);
    std::string damaged = content("DAMAGED.MOD");
    std::int32_t table_page = 0;
    // Reads a page number out of the file; memcpy is used because the bytes of a string need not
    // be aligned for an integer. Pages count from 1 and are 16384 bytes long, so page 3 would give
    // 2 * 16384 + 4096 = 36864 as the place to spoil.
    std::memcpy(&table_page, &damaged[112], 4);
    // Replaces 100 bytes by 100 others. The length of the file stays the same, so only its
    // contents can give the damage away.
    damaged.replace(static_cast<std::size_t>(table_page - 1) * 16384 + 4096, 100, 100, '?');
    write_file("DAMAGED.MOD", damaged);

    const std::pair<std::string, const char*> databases[] = {
        {"OTHER", "Database was created by : OTHER\n"},
        {"FORMER", "Database version        :   6"},
        {"DAMAGED", "This file is no database, or it is damaged: DAMAGED.MOD"}};
    for (const auto& [name, reason] : databases) {
        const Result result = run({"-L", "/NAME=" + name}, "create material m1;\nexit\n");
        EXPECT_EQ(result.status, 1);
        EXPECT_TRUE(shows(result.screen, reason));
        EXPECT_TRUE(shows(result.screen, "EXECUTION STOPS, SEE MESSAGE WINDOW"));
        // A refused database must not get a journal either; the create command in the input was
        // never carried out.
        EXPECT_FALSE(std::filesystem::exists(name + ".JNL"));
    }
}

TEST(Program, ABatchJobSeesThatItsCommandFileFailed) {
    TemporaryFolder folder;
    write_file("good.JNL", "set graphic font-size relative 2\n");
    write_file("wrong.JNL", "set colour\nset graphic font-size relative 2\n");
    // Each call begins a new database, so the status of one command file does not depend on those
    // before it.
    const auto status = [](const std::string& file) {
        return run({"/STATUS=NEW", "/NAME=HULL", "/FORCED-EXIT", "/COMMAND-FILE=" + file}, "").status;
    };
    EXPECT_EQ(status("good"), 0);
    EXPECT_EQ(status("wrong"), 1);
    // No assembly exists, so there is nothing that could take the load. This error does not stop
    // the reading: the next command is carried out and logged, but the status still remembers the
    // failure.
    write_file("error.JNL", "cre mat s355;\ncre load man all lc1 fx1 1 end\nset graphic font-size relative 2\n");
    EXPECT_EQ(status("error"), 1); // though the run goes on
    EXPECT_TRUE(shows(content("HULL.JNL"), "RELATIVE 2"));
    EXPECT_EQ(status("missing"), 1);
}

// Sorts refusals into two kinds. A message with "**" means that work asked for was not done and
// gives status 1; one with " *" is only a note and leaves status 0.
TEST(Program, ABatchJobFailsWhenACommandDidNotDoItsWork) {
    TemporaryFolder folder;
    quav::testing::sample_panel().save("PANEL.VQN");
    std::filesystem::copy_file("PANEL.VQN", "OTHER.VQN");
    const std::string deck =
        "cre ass deck unl 3 2 gir none stif man 1 even l250 plat man .015 .015 mat man h355 h355 h355\n";
    // Builds the database that every row starts from: a results file, a material, a section, an
    // assembly and loads typed by hand for its stiffeners.
    write_file("base.JNL", "read vqn '' panel\ncre mat h355 lim 2.1e11 .3 3.55e8 2.13e8\n"
                           "cre sec l250 l .25 .012 .09 .015\n" +
                               deck + "cre load man decks* 1 fx1 -1e6 end\n");
    ASSERT_EQ(run({"/STATUS=NEW", "/NAME=BASE", "/FORCED-EXIT", "/COMMAND-FILE=base"}, "").status, 0);

    // Neighbouring rows show where the border lies. Creating a material again with equal values is
    // a note, with another yield stress an error; switching an unknown resultcase off is a note,
    // since nothing is lacking afterwards, but switching it on is an error. The empty text in one
    // row fits any screen, so there only the status counts.
    const struct {
        std::string commands;
        int status;
        const char* told;
    } cases[] = {
        // The same once more, and another one of that name
        {"read vqn ./ panel\n", 0, " * A VQN-file reference already exist:"},
        {"read vqn '' other\n", 1, "** A VQN-file reference already exist:"},
        {"cre mat h355 lim 2.1e11 .3 3.55e8 2.13e8\n", 0, " * Material already exists, cannot create."},
        {"cre mat h355 lim 2.1e11 .3 2.35e8 2.13e8\n", 1, "** Material already exists, cannot create."},
        {"cre sec l250 l .25 .012 .09 .015\n", 0, " * Section already exist, cannot create."},
        {"cre sec l250 l .25 .008 .09 .015\n", 1, "** Section already exist, cannot create."},
        {"cre sec l250 bar .25 .012 .012\n", 1, "** Section already exist, cannot create."},
        {"cre sec t250x90x14 bar .25 .014 .014\n", 0, " * T250X90X14 is taken as T250X90X\n"},
        {deck, 1, "** Command terminated due to above error."},
        // Names that there are not, and values that nothing can have
        {"cre sec flat bar .2 -.01 .01\n", 1, "** Section FLAT is not created"},
        {"cha cap dekcp* plate-geom t .01\n", 1, "** The specified Capacity Model, DEKCP*, does not exist."},
        {"cha cap deckp* plate-geom t 0,010\n", 1, "** Parameter t was not modified"},
        {"cha cap deckp* plate-geom t .015\n", 0, " * No change in parameter value, command ignored"},
        {"cha cap decks* mat s999\n", 1, "** Material S999     does not exist."},
        {"cha cap decks* stiffener-sec l99\n", 1, "** Section L99      does not exist"},
        {"cha cap decks* plate-geom t1 .02 t2 .02 end\n", 1, "** Input not used: T2 .02 END"},
        {"cha cap decks* mat h355 % of all\n", 0, " * Input not used: % OF ALL"},
        {"cha mat s999 yield 2.35e8\n", 1, "** Material S999 does not exist."},
        {"cha mat h355 yield 0\n", 1, "** Material H355 was not modified."},
        {"sel res lc9 on\n", 1, "** WARNING: Resultcase LC9      does not exist."},
        {"sel res lc9 off\n", 0, " * WARNING: Resultcase LC9      does not exist."},
        {"sel cap dekc* on\n", 1, "** WARNING: CM DEKC*            does not exist."},
        {"sel cap all-gir on\n", 0, " * WARNING: CM                  does not exist."},
        {"def phase const 0 90 0\n", 1, "** The phase angle step must be greater than 0."},
        {"def tol ang 1\n", 0, ""},
        {"print mat s999\n", 0, " * Material S999 not found."},
        {"del ass dekc\n", 0, " * Capacity Model Assembly does not exist."},
        {"scope el incl saved hull\n", 0, " * Group name does not exist : HULL"},
        // Loads and results that are not made
        {"cre load auto ass dekc\n", 1, "** No such CMA : DEKC"},
        {"cre load man decks* 1 fx1 -2e6 end\n", 1, "** CM load values could not be stored"},
        {"sel res all off\ncre load auto all\n", 1, "** WARNING: No resultcase is selected"},
        {"sel res all off\nrun code\n", 1, "** WARNING: No new HKV Code Check results created."},
        {"run code\nrun code\n", 0, " * WARNING: No new HKV Code Check results created."},
        {"print code summ\n", 1, "** No HKV results exist, use RUN CODE-CHECK."},
        {"disp code all ucmax\n", 1, "** No HKV results exist, use RUN CODE-CHECK."},
    };
    for (const auto& c : cases) {
        // Every row gets a copy of the base, because some of them change or delete what others
        // need.
        std::filesystem::copy_file("BASE.MOD", "HULL.MOD", std::filesystem::copy_options::overwrite_existing);
        // The last command shows by its message that the run went on after the refusal, whatever
        // the status is.
        write_file("again.JNL", c.commands + "set graphic font-size relative 2\n");
        const Result result = run({"/NAME=HULL", "/FORCED-EXIT", "/COMMAND-FILE=again"}, "");
        EXPECT_EQ(result.status, c.status) << c.commands;
        EXPECT_TRUE(shows(result.screen, c.told));
        EXPECT_TRUE(shows(result.screen, "Scaling factor updated.")) << c.commands; // the run goes on
        // What follows a refused word was not reached.
        EXPECT_TRUE(shows(c.told, "Input not used") || !shows(result.screen, "Input not used")) << result.screen;
    }
    // The whole file once more ends at the first question that it cannot answer.
    write_file("again.JNL", "cre res 1\nset graphic font-size relative 2\n");
    // Unlike the rows above, the command stops at a question to which the file has no fitting
    // answer. Reading on would take the next command for that answer, so the rest of the file is
    // given up and the font size stays as it was.
    const Result left = run({"/NAME=BASE", "/FORCED-EXIT", "/COMMAND-FILE=again"}, "");
    EXPECT_EQ(left.status, 1);
    EXPECT_TRUE(shows(left.screen, "Resultcase already exists\n       STOPPED READING FROM COMMAND INPUT FILE\n"));
    EXPECT_FALSE(shows(left.screen, "Scaling factor updated."));
    // The database still refers to PANEL.VQN. Without it no loads can be computed, and the batch
    // has to fail.
    std::filesystem::remove("PANEL.VQN");
    write_file("again.JNL", "cre load auto all\n");
    EXPECT_EQ(run({"/NAME=BASE", "/FORCED-EXIT", "/COMMAND-FILE=again"}, "").status, 1);
}

// Only the system command in the start-up file is refused. Its other commands still work, and the
// same kind of command is carried out when typed.
TEST(Program, TheStartUpFileMayNotRunSystemCommands) {
    TemporaryFolder folder;
    write_file("QUAVERTON_STARTUP", "!touch stolen\nset graphic font-size relative 2\n");
    const Result result = run({"-L", "/STATUS=NEW"}, "!touch mine\nexit\n");
    EXPECT_EQ(result.status, 0);
    EXPECT_TRUE(shows(result.screen, "Operating system command refused in this command file: touch stolen"));
    EXPECT_TRUE(shows(result.screen, " Scaling factor updated."));
    EXPECT_FALSE(std::filesystem::exists("stolen"));
    EXPECT_TRUE(std::filesystem::exists("mine"));
}

// Control-C gives up the running command and not the program: the prompt comes back and the run
// ends normally.
TEST(Program, ControlCAtATerminalEndsTheCommand) {
    TemporaryFolder folder;
    Terminal terminal({"/STATUS=NEW"});
    ASSERT_TRUE(terminal.shows(" #"));
    terminal.type("set graph\n");
    ASSERT_TRUE(terminal.shows("SET GRAPHIC? /INPUT/ "));
    // The key arrives in the middle of a word. The unfinished "fon" does not reach the journal;
    // the words accepted before it are closed there with "..", so that a replay gives the command
    // up as well.
    terminal.type("fon\003");
    ASSERT_TRUE(terminal.shows("END COMMAND"));
    ASSERT_TRUE(terminal.shows(" #"));
    terminal.type("exit\n");
    ASSERT_TRUE(terminal.shows("EXIT"));
    EXPECT_EQ(terminal.status(), 0);
    EXPECT_TRUE(shows(content("QUAVERTON.JNL"), "\n SET GRAPHIC ..\n"));
}

// The program asks the plotter how much it can take and waits for an answer that nobody gives
// here.
TEST(Program, ControlCEndsTheWaitForAPlotter) {
    TemporaryFolder folder;
    Terminal terminal({"-L", "/STATUS=NEW"});
    terminal.type("cre mat s355 lim 2.1e11 .3 3.55e8 2.13e8\n"
                  "cre ass a unl 3 2 gir none stif none plat man .01 mat man s355\n"
                  "set disp dev 80\ndisplay cap\n");
    ASSERT_TRUE(terminal.shows("\x1B.L")); // asks for the plotter's buffer
    terminal.type("\003");
    // The drawing is still sent after the wait is broken off; PD is the pen-down command of
    // plotter language. The program then goes on to take exit as usual.
    ASSERT_TRUE(terminal.shows("PD"));
    terminal.type("exit\n");
    EXPECT_EQ(terminal.status(), 0);
}

// The plot file needs its closing lines with the number of pages, and the journal its closing
// date. Both are written only at the end, so a run that is told to end must still get there.
TEST(Program, FinishesItsFilesWhenItIsToldToEnd) {
    const std::string panel = "cre mat s355 lim 2.1e11 .3 3.55e8 2.13e8\n"
                              "cre ass a unl 3 2 gir none stif none plat man .01 mat man s355\ndisplay cap\n"
                              "set plot format post\nplot\n";
    for (const int signal : {SIGTERM, SIGHUP}) {
        TemporaryFolder folder;
        Terminal terminal({"/STATUS=NEW", "/NAME=HULL"});
        terminal.type(panel + "set graph\n");
        // The prompt proves that the plot was made and that the program now waits in the middle of
        // a command when the signal comes.
        ASSERT_TRUE(terminal.shows("SET GRAPHIC? /INPUT/ "));
        // For SIGHUP the window is really closed, so the system sends the signal and the program
        // has no terminal left to write to.
        if (signal == SIGHUP)
            terminal.hang_up();
        else
            terminal.send(signal);
        // Called only to wait for the end, because the files are read next.
        terminal.status();
        EXPECT_TRUE(content("QUAVERTON.PS").ends_with("%%Pages: 1 \n")) << signal;
        EXPECT_TRUE(shows(content("HULL.JNL"), "%% CLOSED DATE:"));
    }
    // Also while it waits for a pipe, and in a command file.
    TemporaryFolder folder;
    std::array<int, 2> pipe_ends;
    ASSERT_EQ(pipe(pipe_ends.data()), 0);
    write_file("road.JNL", "set graphic font-size relative 2\n!kill -TERM $PPID\nset graphic font-size relative 3\n");
    // The writing end of the pipe stays open in this process, so the program never sees an end of
    // input there. Only the signal can end it.
    const pid_t child = fork();
    if (child == 0) {
        dup2(pipe_ends[0], STDIN_FILENO);
        dup2(open("screen", O_WRONLY | O_CREAT, 0600), STDOUT_FILENO);
        become_program({"-L", "/STATUS=NEW", "/NAME=HULL"});
    }
    // In the shell that carries out the line, $PPID is the process that started it, so the program
    // gets the signal while it is running a command of its own.
    const std::string typed = panel + "!kill -TERM $PPID\n";
    EXPECT_EQ(write(pipe_ends[1], typed.data(), typed.size()), std::ssize(typed));
    EXPECT_EQ(exit_status(child), 0);
    EXPECT_TRUE(content("QUAVERTON.PS").ends_with("%%Pages: 1 \n"));
    // With a command file the status is 1, since the file was not worked through: the size 3
    // behind the signal must not reach the journal.
    EXPECT_EQ(run({"/STATUS=NEW", "/NAME=HULL", "/COMMAND-FILE=road", "/FORCED-EXIT"}, "").status, 1);
    EXPECT_FALSE(shows(content("HULL.JNL"), "RELATIVE 3"));
}

TEST(Program, WritesNothingIntoItsFilesThatIsMeantForAClosedScreen) {
    TemporaryFolder folder;
    const pid_t child = fork();
    if (child == 0) {
        // A newly opened file gets the lowest free number. With all three channels closed, the
        // database or journal could become number 1 or 2 and receive the screen's text, unless the
        // program guards against it.
        for (const int channel : {STDIN_FILENO, STDOUT_FILENO, STDERR_FILENO}) close(channel);
        become_program({"-L", "/STATUS=NEW", "/NAME=HULL"});
    }
    EXPECT_EQ(exit_status(child), 0);
    // The database can be opened and printed from, which it could not be with messages written
    // into it.
    EXPECT_EQ(run({"-L", "/NAME=HULL"}, "print def\n").status, 0);
}

// Kills the program twice, once directly after the start and once within a command. Database and
// journal must still agree, though neither was closed.
TEST(Program, AKilledRunLeavesAJournalOfWhatItKept) {
    TemporaryFolder folder;
    {
        Terminal terminal({"/STATUS=NEW", "/NAME=HULL"});
        ASSERT_TRUE(terminal.shows(" #"));
        terminal.kill(); // the file is a database already
    }
    {
        // No /STATUS=NEW here: the database that the killed run left has to open as it is. The
        // prompt for the plates shows that the material and half of the assembly have been taken
        // before the second kill.
        Terminal terminal({"/NAME=HULL"});
        terminal.type("cre mat s355;\ncre ass deck unl 3 2 gir none stif none\n");
        ASSERT_TRUE(terminal.shows("? /PLATES/ "));
        terminal.kill();
    }
    // Uses the material S355 without creating it again, so that must have survived the kill. The
    // begun assembly of the same name must not be in the way.
    run({"-L", "/NAME=HULL"}, "cre ass deck unl 4 2 gir none stif none plat man .01 mat man s355\nexit\n");
    EXPECT_EQ(run({"/STATUS=NEW", "/NAME=COPY", "/COMMAND-FILE=hull", "/FORCED-EXIT"}, "").status, 0);
    const std::string printed = run({"-L", "/NAME=HULL"}, "print ass;\n").screen;
    EXPECT_TRUE(shows(printed, "Capacity Model Assembly: DECK"));
    // The journal holds the half command followed by the complete one. Its replay must give the
    // deck of 4 by 2 and nothing of the broken one.
    EXPECT_EQ(run({"-L", "/NAME=COPY"}, "print ass;\n").screen, printed);
}

// The journal has to carry over decisions and not keystrokes. What was typed with short words,
// defaults and mistakes must, when replayed, give a database whose reports are equal character by
// character.
TEST(Program, AReplayedJournalMakesTheSamePlateFields) {
    // An engineer's session: short words, defaults, wrong answers, commands given up, and names that look like ALL.
    const std::string session = "cre mat all\ns355\n\n\nx\n.3\n3.55e8;\n"
                                "cre sec l250 l .25 .012 .09\n.015\n"
                                "cre sec t400 i .4 .012 .2 .02,,,\n"
                                "cre res lc1\n'Hand load 1' stat,,basic\n"
                                "cre res lc1\na second,,,,\n"
                                "cre res c1 sum,,,comb lc1 1.3,,lc9\na,,,\n"
                                "def phase const 0 90 0\n30\n"
                                "def limit npd uls 1.2\n"
                                "def sort max-e 25\n"
                                "cre ass deck unl 12 4 gir man 2 even t400 t400\nstif con 2\neven\nl999\nl250,\n"
                                "plates man .015,,,,,,,,\nmat man\ns355,\ns355,,,,,,\ns355,,,,,,,,,\n"
                                "cre ass bad unl 3 2 plates\ngir none gir\nstif none\nplat man .01\nmat man\ns999\n"
                                "cre ass a arb 0 0 0 3 0 0 3 2 2 0 2 2 gir none stif none plat man .01 mat man s355\n"
                                "cre ass half unl 3 2 gir none ..\n"
                                "cre load man all-st lc1 fx1 -1e6 fy1 -2e5 end\n"
                                "cre load man deckp* lc1 fx1 -1e6 fx2 -1e6 end\n"
                                "cha load man deckp1.2 lc1 fx1 mult 1.2 end\n"
                                "cha load man deckp* lc1 fxy 3e4;\n"
                                "cha cap decks* mom shape user;\n"
                                "cha cap deckp1.1 plate-g t .012\n"
                                "cha res lc9\nlc1 'new text';\n"
                                "del ass a\n"
                                "sel res a off\n"
                                "run;\n"
                                "exit\n";
    // Covers each kind of data that the session makes or changes, so that a difference in any of
    // them shows in the comparison.
    const std::string reports = "print def\nprint ass;\nprint cap all\nprint load all all\nprint mat;\nprint sec;\n"
                                "print res all\nprint code full\nprint sel res\nexit\n";
    TemporaryFolder folder;
    const Result typed = run({"-L", "/STATUS=NEW", "/NAME=HULL"}, session);
    EXPECT_EQ(typed.status, 0);
    // The typed session ended with 0 although some of its commands were refused; the same errors
    // in a command file make the status 1.
    const Result replayed = run({"/STATUS=NEW", "/NAME=COPY", "/COMMAND-FILE=HULL", "/FORCED-EXIT"}, "");
    EXPECT_EQ(replayed.status, 1) << replayed.screen; // its errors come again
    const std::string printed = run({"-L", "/NAME=HULL"}, reports).screen;
    EXPECT_EQ(run({"-L", "/NAME=COPY"}, reports).screen, printed);
    // Guards against two reports that are equal because both lack the data. The numbers come from
    // the session: -1e6 times 1.2 gives -1.200E+06, and the shear typed as 3e4 is printed as
    // 3.000E+04.
    for (const char* part : {"Capacity Model Assembly: DECK", "Capacity Model: DECKS3.2", "SHAPE =  Userspec",
                             "t =  1.200E-02", "NEW TEXT", "LC1 * 1.3", "-1.200E+06  0.000E+00  3.000E+04"})
        EXPECT_TRUE(shows(printed, part));
    // These three must be absent: A was deleted, BAD was refused for its unknown material, and
    // HALF was given up with "..".
    for (const char* part : {"Assembly: A\n", "Assembly: BAD", "Assembly: HALF"}) EXPECT_FALSE(shows(printed, part));
}

TEST(Program, PlotsWhatWasDisplayedLast) {
    TemporaryFolder folder;
    const std::string panel = "cre mat s355 lim 2.1e11 .3 3.55e8 2.13e8\n"
                              "cre ass a unl 3 2 gir none stif none plat man .01 mat man s355\n";
    // The first plot comes before any display and gives only a note. The two later ones go to the
    // same file with a view command between them, which makes the two pages counted below. The
    // colour question offers ON at first and OFF later, as the answer given is remembered.
    const Result result =
        run({"-L", "/STATUS=NEW", "/NAME=HULL", "/PLOT-ORIENTATION=PORTRAIT"},
            panel + "plot\ndisplay cap\nset plot format\npost\nset plot colour\noff\nset plot file '' deck\nplot\n"
                    "view frame\nplot\nset plot colour\n\nset disp dev\ndummy\nset disp dev 5\nexit\n");
    EXPECT_EQ(result.status, 0);
    EXPECT_TRUE(shows(result.screen, " * Please use the DISPLAY command first.\n"));
    EXPECT_TRUE(shows(result.screen, "Select plot file format? /MIRTO-NEUTRAL/ "));
    EXPECT_TRUE(shows(result.screen, "Select plot colour option? /ON/ "));
    EXPECT_TRUE(shows(result.screen, "Select plot colour option? /OFF/ "));
    EXPECT_TRUE(shows(result.screen, "Opened new POSTSCRIPT      plotfile:\n       DECK.PS\n"));
    EXPECT_TRUE(shows(result.screen, "There is no display device 5"));
    const std::string plot = content("DECK.PS");
    EXPECT_TRUE(shows(plot, "\n%%Pages: 2 \n"));
    EXPECT_TRUE(shows(plot, "20 25 translate\n")); // not turned
    EXPECT_TRUE(shows(plot, "\n%%BoundingBox: 42 86 564 608\n"));

    // The folder does not exist, so the plot file cannot be opened. A lost plot makes the status
    // 1, unlike the unknown display device above.
    const Result failed = run({"-L", "/NAME=HULL"}, "set plot file 'nowhere/' deck\ndisplay cap\nplot\nexit\n");
    EXPECT_EQ(failed.status, 1);
    EXPECT_TRUE(shows(failed.screen, "Could not open POSTSCRIPT      plotfile:"));
}

// Compares the complete list of messages, so one too many fails as well as one missing.
TEST(Program, TellsWhatItDidWithACarelessDeckAndNothingElse) {
    TemporaryFolder folder;
    const Result result =
        run({"-L", "/STATUS=NEW", "/NAME=HULL"},
            "cre mat s355 lim 2.1e11 .3 3.55e8 2.13e8\ncre mat soft lim 2.1e11 .3 2.35e7 2.13e8\n"
            "cre sec l250 l .25 .012 .09 .015\ncre sec f100 bar .1 .01 .01\n"
            "cre ass deck unl 3.2 2.1 gir none stif man 2 .7 .8 .6 l250 f100 plat man .015 .008 .03\n"
            "mat man s355 soft s355 soft s355\ncre ass d unl 3.2 .7 gir none stif none plat man .015 mat man s355\n"
            "cre res lc1 'Sagging' stat none basic\ncre res forgotten 'No load' stat none basic\n"
            "cre res wave 'A wave' compl none basic\ncre res sum 'Turned' stat none comb lc1 1 35 wave 1 0 end\n"
            "cre load man deckp* lc1 fx1 -2.1e6 plat 2e5 end\ncre load man deckp1.1 wave fx1 -1e6 0 end\n"
            "def code-c mat 1.0\ndef phase const 0 90 45\ndef mom only-end1\nrun;\n"
            "cha cap deckp1.1 plate-g t .012\ncha cap decks1.1 mom comb scaled 1 1\ncha mat s355 yield 2.35e8\n"
            "cha res lc1 sag none\ndef code-c mat 1.15\ndef mom all-moments\nsel code api\nsel code hkv-wo-ucshr05\n"
            "sel cap deckp1.2 off\nsel res wave off\ndef sort max-e 1\nprint code summ\ndisp code all ucmax\nexit\n");
    EXPECT_EQ(result.status, 0);
    std::string told; // behind the first load; what is typed stands at the beginning of a line
    // Starts at the first load command, leaving out what was said while the model was made. If
    // that is not found, min turns the position into the length of the screen: the list is then
    // empty and the comparison fails, where substr would throw.
    std::istringstream lines(result.screen.substr(std::min(result.screen.find("#cre load"), result.screen.size())));
    // Messages are set in by five blanks, which are taken off; further indentation is kept and
    // compared.
    for (std::string line; std::getline(lines, line);)
        if (line.starts_with("     ")) told += line.substr(5) + "\n";
    // The counts follow from the input. Two stiffeners give DECK three plates, and with the single
    // plate of D that makes six models, five after DECKP1.2 is off. Four resultcases were created,
    // and three remain without WAVE. The results of DECKP1.1 and DECKS1.1 are deleted because a
    // change to the model makes them invalid.
    EXPECT_EQ(told, "  CM load values stored for 3 Basic Capacity Models\n"
                    "  CM load values stored for DECKP1.1\n"
                    "*  You have chosen a code check where ONLY-END1 moments are evaluated in\n"
                    "  the codecheck of stiffeners and girders.\n"
                    "  The moments used in the code check are defined with the command: DEFINE\n"
                    "  MOMENT-CHECK-OPTION\n"
                    "  Running HKV            code check\n"
                    "  Sorting PASS 1 of 3\n"
                    "  Sorting PASS 2 of 3\n"
                    "  Sorting PASS 3 of 3\n"
                    "  Parameter t changed for CM DECKP1.1\n"
                    "* NOTE: Stiffeners and girders keep the former thickness (T1, T2).\n"
                    "  Code Check Results deleted for DECKP1.1\n"
                    "  Moment correction COMBINATION changed to SCALED for DECKS1.1\n"
                    "  Code Check Results deleted for DECKS1.1\n"
                    "  The YIELD-STRESS value for material S355 is updated.\n"
                    "* NOTE: Capacity Models keep the former value\n"
                    "        until they are given the material again.\n"
                    "  Selected design code changed:\n"
                    "     From : HKV\n"
                    "     To   : API\n"
                    "  Selected design code changed:\n"
                    "     From : API\n"
                    "     To   : HKV-wo-UCSHR05\n"
                    "  CM DECKP1.2         selected OFF\n"
                    "  Currently selected :    5 of    6 CM(s)\n"
                    "  Resultcase WAVE selected OFF\n"
                    "  Currently selected :    3 of    4 resultcase(s)\n"
                    " Ignored:      1 Instances referenced INACTIVE CM's.\n");
}

// A report can be lost in two ways: its file cannot be opened, or it opens and cannot take the
// text. Both must show in the status of the run.
TEST(Program, ALostReportFailsTheRun) {
    TemporaryFolder folder;
    // The name typed as full becomes FULL.LIS, which leads to a device that can be opened but
    // refuses every write.
    std::filesystem::create_symlink("/dev/full", "FULL.LIS");
    const struct {
        const char* file;
        int status;
    } cases[] = {{"'' report", 0}, {"'nowhere/' report", 1}, {"'' full", 1}};
    // Each run goes on to a second print file that works. A later success must not wipe out the
    // failure of the first report.
    for (const auto& c : cases)
        EXPECT_EQ(run({"-L", "/STATUS=NEW", "/NAME=HULL"}, std::string("set print file ") + c.file +
                                                               "\nset print dest file\nprint def\n"
                                                               "set print file '' next\nprint def\nexit\n")
                      .status,
                  c.status)
            << c.file;
}
