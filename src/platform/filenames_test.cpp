/*
 * Checks the name lookup against real files in a temporary folder, and the conversions between
 * Latin-1 and UTF-8 on which it depends. Files are written under relative names, and some results
 * are expected under the folder's full path, so both must mean the same place.
 */
#include "platform/filenames.h"

#include "platform/characters.h"
#include "platform/testing.h"

#include <gtest/gtest.h>

using namespace quav;
using quav::testing::TemporaryFolder;
using quav::testing::write_file;

TEST(FileNames, TypedNamesFindFilesOfAnotherCase) {
    const TemporaryFolder folder;
    std::filesystem::create_directories("Hull/frames");
    write_file("Hull/frames/Deck.jnl", "");
    write_file("Hull/same", "");
    // Two names that differ just in case make the lookup of a third spelling ambiguous. This needs
    // a file system that tells case apart.
    write_file("Hull/SAME", "");

    const struct {
        const char* typed;
        const char* found;
    } cases[] = {
        {"HULL\\FRAMES\\DECK.JNL   ", "Hull/frames/Deck.jnl"},
        {"./HULL/FRAMES/NEW.JNL", "./Hull/frames/NEW.JNL"}, // a new file in a folder that exists
        {"HULL/SAME", "Hull/SAME"},                         // the exact spelling first
        {"HULL/Same", "Hull/Same"},                         // two candidates: as spelled
        {"NOWHERE/DECK.JNL", "NOWHERE/DECK.JNL"},
        {"HULL/", "Hull/"},
        {"", ""},
    };
    for (const auto& c : cases) EXPECT_EQ(real_name(c.typed), c.found) << c.typed;
    // An absolute name begins with an empty part, and the folders above are found as spelled.
    EXPECT_EQ(real_name(folder.path().string() + "/HULL"), folder.path().string() + "/Hull");
}

TEST(FileNames, LettersOutsideAsciiFindTheirFiles) {
    const TemporaryFolder folder;
    write_file("sk\xC3\xA5nsen", "");
    // The typed name is Latin-1: 0xE5 becomes the two bytes C3 A5, and then the ASCII letters
    // around it are matched without regard to case.
    EXPECT_EQ(real_name("SK\xE5NSEN"), "sk\xC3\xA5nsen");
    EXPECT_EQ(real_name("sk\xC3\xA5nsen"), "sk\xC3\xA5nsen");
}

TEST(FileNames, ConfigurationLiesAtHomeOrInEtc) {
    const TemporaryFolder folder;
    std::filesystem::create_directories("home/.config");
    std::filesystem::create_directories("xdg");
    write_file("home/.config/mirto.cfg", "");
    write_file("xdg/mirto.cfg", "");
    const std::string here = folder.path().string();
    setenv("HOME", (here + "/home").c_str(), 1);
    // A value inherited from the environment would otherwise be searched in place of `~/.config`.
    unsetenv("XDG_CONFIG_HOME");
    EXPECT_EQ(configuration_file("mirto.cfg"), here + "/home/.config/mirto.cfg");
    setenv("XDG_CONFIG_HOME", (here + "/xdg").c_str(), 1);
    EXPECT_EQ(configuration_file("mirto.cfg"), here + "/xdg/mirto.cfg");
    // Absent from the home folder, so the search goes on to the system's own file.
    EXPECT_EQ(configuration_file("passwd"), "/etc/passwd");
    EXPECT_EQ(configuration_file("no-such.cfg"), "");
}

TEST(Characters, Latin1AndUtf8) {
    EXPECT_EQ(to_utf8("Gj\xF8vik"), "Gj\xC3\xB8vik");
    EXPECT_EQ(to_utf8("Gj\xC3\xB8vik"), "Gj\xC3\xB8vik"); // UTF-8 already
    EXPECT_EQ(to_latin1("Gj\xC3\xB8vik"), "Gj\xF8vik");
    EXPECT_EQ(to_latin1("Gj\xF8vik"), "Gj\xF8vik");             // Latin-1 already
    EXPECT_EQ(to_latin1("10 \xE2\x82\xAC"), "10 \xE2\x82\xAC"); // no euro in Latin-1
    EXPECT_EQ(to_latin1("\xC0\xAF"), "\xC0\xAF");               // overlong
    EXPECT_EQ(to_latin1("\xC3"), "\xC3");                       // cut short
}
