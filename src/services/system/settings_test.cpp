/*
 * Checks the settings store, lookups in a site configuration and the sizes derived from it. A Site
 * object writes a configuration into a temporary folder, points the search there and loads it; its
 * end clears the stores and the identity again. look_up turns a whole result of SITCFG into one
 * string, fillers included. Both stores outlive a test, so each test begins by emptying them,
 * directly or through Site.
 */
#include "services/system/settings.h"

#include "platform/testing.h"
#include "services/system/identity.h"

#include <gtest/gtest.h>

#include <array>

using namespace quav;
using quav::testing::TemporaryFolder;
using quav::testing::write_file;

namespace {

/// A site whose configuration is `text`, where "HOST" stands for this computer.
class Site {
public:
    explicit Site(std::string text) {
        Text<80> computer;
        CMPNAM(computer);
        for (std::size_t at; (at = text.find("HOST")) != std::string::npos;) text.replace(at, 4, computer.str());
        write_file("mirto.cfg", text);
        // Must come before the load, which looks for mirto.cfg in this folder. The identity is
        // forgotten as well, because it can depend on the site's lines.
        setenv("XDG_CONFIG_HOME", folder_.path().c_str(), 1);
        forget_settings();
        forget_identity();
        load_site_configuration();
    }
    ~Site() {
        unsetenv("XDG_CONFIG_HOME");
        forget_settings();
        forget_identity();
    }

private:
    // As a member, the folder exists before the constructor's body writes into it and is removed
    // only after the destructor's body has run.
    TemporaryFolder folder_;
};

/// The words found, joined by "|", and their count.
std::string look_up(TextIn mode, TextIn key) {
    std::array<Text<20>, 5> lines;
    // Starts at -1 so that a count which SITCFG did not write would show in the result.
    int count = -1;
    SITCFG(mode, key, lines, 5, count);
    std::string result = std::to_string(count);
    for (const auto& line : lines) result += "|" + line.str();
    return result;
}

} // namespace

TEST(Settings, KeepsAHundredNames) {
    forget_settings();
    Text<10> value = "before";
    SETTNG("GET", "NEVER", value);
    EXPECT_TRUE(value.blank());
    // NAME0 to NAME99 fill the 100 places, and NAME100 is dropped. NAME99 can still be replaced
    // afterwards, while "put" in small letters leaves NAME98 at A.
    for (int i = 0; i < 101; ++i) SETTNG("PUT", "NAME" + std::to_string(i), "A");
    SETTNG("PUT", "NAME99", "B");
    SETTNG("put", "NAME98", "B");
    SETTNG("GET", "NAME100", value);
    EXPECT_TRUE(value.blank());
    SETTNG("GET", "NAME99   ", value);
    EXPECT_EQ(value.str(), "B");
    SETTNG("GET", "NAME98", value);
    EXPECT_EQ(value.str(), "A");
    const std::string path(300, 'p');
    SETTNG("PUT", "NAME1", path); // a file name is never cut
    Text<400> whole;
    SETTNG("GET", "NAME1", whole);
    EXPECT_EQ(whole.str(), path);
    forget_settings();
}

TEST(Settings, SiteConfiguration) {
    const Site site("INSTALLATIONS x\n"
                    "INSTALLATION  Yard of  Oslo\n"
                    "   Norway\n"
                    "LETTER-CASE UPPER\n"
                    "HELP:one two\n"
                    "HELP2: all of it\n"
                    "INSTALLATION second\n");
    // The first line merely begins like the key, and the last one comes too late: the second line
    // and its continuation supply the four words.
    EXPECT_EQ(look_up("GET", "INSTALLATION"), "4|Yard|of|Oslo|Norway|,");
    EXPECT_EQ(look_up("GET", "INSTALL"), "0|,|,|,|,|,");
    // IDENTS keeps the order of the file and repeats a key that occurs twice.
    EXPECT_EQ(look_up("IDENTS", "INSTALL"), "3|INSTALLATIONS|INSTALLATION|INSTALLATION|,|,");
    EXPECT_EQ(look_up("GET-TAIL", "HELP"), "1|one|,|,|,|,");
    EXPECT_EQ(look_up("GET-TAIL", "HELP2"), "1| all of it|,|,|,|,");
    EXPECT_TRUE(LETCAS());

    Text<50> installation;
    Text<50> processor;
    Text<50> system;
    bool capitals = false;
    Text<80> computer;
    CMPNAM(computer);
    SYSIDT(installation, processor, system, capitals);
    // The computer's name follows the site's words, and the whole is cut to the 50 characters of
    // the text.
    EXPECT_EQ(installation.str(), ("Yard of Oslo Norway " + computer.str()).substr(0, 50));
    EXPECT_FALSE(processor.blank());
    EXPECT_TRUE(system.str().starts_with("Linux ") && system.str().ends_with("]")) << system.str();
    EXPECT_TRUE(capitals);
}

TEST(Settings, BufferSizes) {
    // An entry for another computer is ignored, as is a size that is no number. In the fourth case
    // MSIZE-HULL gives 50 although MSIZE has 200 for this computer.
    const struct {
        const char* site;
        int size;
    } cases[] = {
        {"", 0},
        {"MSIZE 100 other=300", 100},
        {"MSIZE 100 HOST=200 HOST=250", 250},
        {"MSIZE 100 HOST=200\nMSIZE-HULL 50", 50},
        {"MSIZE-HULL 50\nMSIZE-HULL-BUF 0 HOST=70", 70},
        {"MSIZE-HULL x\nMSIZE 100", 100},
    };
    for (const auto& c : cases) {
        const Site site(c.site);
        // Has to follow the construction of Site, which forgets the identity and the program's
        // name with it.
        PRGNAM("PUT", "HULL");
        int size = -1;
        MEMSIZ("BUF", size);
        EXPECT_EQ(size, c.size) << c.site;
    }
}
