/*
 * Checks the kept program name, the search for and start of companion programs, and the registry
 * that calls routines by name. The first test forgets the name before and after itself, and the
 * second removes the environment variables it set, because such state outlives a test. Files are
 * written by relative names, and the expected full paths show that the temporary folder is the
 * working folder. In the registry tests, later steps build on the routines registered before them.
 */
#include "services/system/identity.h"

#include "platform/testing.h"
#include "services/system/registry.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <sys/stat.h>

using namespace quav;
using quav::testing::content;
using quav::testing::TemporaryFolder;
using quav::testing::write_file;

namespace {

// The execute bits matter: the same path holding plain text is expected to be passed over by
// FindProgram.
void write_program(const std::filesystem::path& file, const std::string& script) {
    write_file(file, "#!/bin/sh\n" + script + "\n");
    chmod(file.c_str(), 0755);
}

} // namespace

TEST(Identity, ProgramNameStaysUntilAnotherIsGiven) {
    forget_identity();
    PRGNAM("put", "QUAVERTON");
    // A blank name must leave the stored one alone, and the mode word counts in either case.
    PRGNAM("PUT", " ");
    Text<30> name;
    PRGNAM("GET", name);
    EXPECT_EQ(name.str(), "QUAVERTON");
    forget_identity();
}

TEST(Identity, CompanionProgramsAreFoundAndRunWithoutAShell) {
    const TemporaryFolder folder;
    const std::string here = folder.path().string();
    setenv("XDG_CONFIG_HOME", here.c_str(), 1);
    EXPECT_FALSE(HomeFolder());
    // The wrong section comes first, and the right key is indented, in small letters and quoted,
    // so the lookup has to cope with all of that.
    write_file("mirto.ini", "[Other]\nMIRTO_HOME=/no\n[MIRTO]\n mirto_home = \"" + here + "\"\n");
    EXPECT_EQ(HomeFolder(), here);
    EXPECT_EQ(HomeBinFolder(), here + "/bin/");
    write_file("orbeline.ini", "[General]\nORBELINE_HOME=notfound\n");
    EXPECT_EQ(HomeFolder(), here);

    std::filesystem::create_directory("bin");
    write_file("bin/status_motif", "not a program");
    EXPECT_FALSE(FindProgram(false, "STATUS_MOTIF"));
    write_program("bin/status_motif", "printf %s \"$1\" > \"$0.out\"; exit 3");
    const auto found = FindProgram(false, "STATUS_MOTIF");
    ASSERT_EQ(found, here + "/bin/status_motif");
    // A shell would split this text at the blanks and run parts of it. The script copies its first
    // argument to a file, so equal content shows that it arrived in one piece.
    const std::string argument = "/program=A B; $(touch escaped) `x` 'y";
    EXPECT_EQ(RunProgram("Status", *found, argument, 0, 0), 3);
    EXPECT_EQ(content("bin/status_motif.out"), argument);
    EXPECT_FALSE(std::filesystem::exists("escaped"));
    EXPECT_EQ(RunProgram("Status", here + "/missing", "", 0, 0), -1);

    write_program("own", "exit 0");
    // The variable counts only when the first argument of FindProgram is true.
    setenv("MIRTO_VIEWER", (here + "/own").c_str(), 1);
    EXPECT_EQ(FindProgram(true, "VIEWER"), here + "/own");
    EXPECT_FALSE(FindProgram(false, "VIEWER"));
    unsetenv("MIRTO_VIEWER");
    unsetenv("XDG_CONFIG_HOME");
}

TEST(Registry, ShellCommandsRunToTheirEnd) {
    const TemporaryFolder folder;
    // The pause exposes a call that returns before the command has ended, since the file is read
    // right after it.
    SHLCMD("sleep 0.05; echo \"it's done\" > out    ");
    EXPECT_EQ(content("out"), "it's done\n");
}

namespace {
void plain() {}
void shout(TextOut text) {
    text = text.str() + "!";
}
void add(TextOut, int& value) {
    ++value;
}
void versions(TextOut p, TextOut s, TextOut v, TextOut i, TextOut r, TextOut d) {
    p = "HULL";
    s = "Checks hulls";
    v = "2.1";
    i = r = "";
    d = "01-AUG-2017";
}
// Starts from -1, so that a status left unset is not mistaken for success.
int last_status() {
    int status = -1;
    CBSTAT(1, status);
    return status;
}
} // namespace

TEST(Registry, RoutinesAreCalledByNameAndSignature) {
    int status = -1;
    CBREG(&plain, " ", status);
    EXPECT_EQ(status, 1);
    CBREG(&plain, "Shout", status);
    CBREG(&shout, "SHOUT", status); // replaces the first
    EXPECT_EQ(status, 0);
    CBREG(&add, "Add", status);

    Text<10> text = "Hull";
    CBCTXT("shout", text);
    EXPECT_EQ(text.str(), "Hull!");
    EXPECT_EQ(last_status(), 0);
    CBCALL("Shout"); // takes a text
    EXPECT_EQ(last_status(), 1);
    int value = 4;
    CBCTV1("Add", text, value);
    EXPECT_EQ(value, 5);
    int other = 0;
    // The routine takes one number and the call passes two, so it must be refused with status 1.
    CBCTV2("Add", text, value, other);
    EXPECT_EQ(last_status(), 1);
    CBCTX6("nobody", text, text, text, text, text, text);
    EXPECT_TRUE(text.blank());

    // Version routines are numbered from 0 in the order they are registered, hence VERSION_1 for
    // the second.
    CBRVER(&versions);
    CBRVER(&plain);
    RegisteredRoutine routine;
    CBFIND("VERSION_1", routine, status);
    EXPECT_EQ(status, 0);
    for (const auto& [key, expected] :
         {std::pair{"Version", "2.1"}, {"P", "HULL"}, {"D", "01-AUG-2017"}, {"version", "Error in GETVRS"}}) {
        GETVRS("version_0", key, text);
        // The target holds ten characters, so the error text is compared as "Error in G".
        EXPECT_EQ(text.str(), std::string(expected).substr(0, 10)) << key;
    }
    EXPECT_EQ(CbGetVersionText("Version_0", "S"), "Checks hulls");
    EXPECT_FALSE(CbGetVersionText("VERSION_2", "S"));
}
