/*
 * Checks the print action from the outside: a choice goes into the parameter store, UTPRNT runs
 * with an option, and the messages and printed pages are compared with what is expected. The order
 * of the steps matters, because the test starts on an empty database and adds records as it goes,
 * so the same request gets another answer once its records exist. The last part runs a list of
 * requests against three capacity models and three resultcases.
 */
#include "reports/print.h"

#include "model/resultcases.h"
#include "reports/testing.h"

#include <gtest/gtest.h>

using namespace quav;
using namespace quav::testing;

namespace {

/// How many tables of capacity models or resultcases the pages have.
int tables(const std::string& pages, const char* header) {
    int count = 0;
    for (std::size_t at = pages.find(header); at != std::string::npos; at = pages.find(header, at + 1)) ++count;
    return count;
}

} // namespace

TEST(PrintAction, FindsWhatTheUserNames) {
    PrintedDatabase database;
    const auto print = [&](const char* option, const char* key, const char* choice) {
        int status = 0;
        XSPTXT(key, choice, status);
        UTPRNT(option);
        return database.messages();
    };
    EXPECT_EQ(print("CM", "CMNAM", "ALL"), "     * No Capacity Models exist.\n");
    EXPECT_EQ(print("CML", "BCMNAM", "ALL"), "     * No Capacity Model loads exist.\n");
    EXPECT_EQ(print("SUPER", "SUPER", "SINGLE"), "     * No superelements exist.\n");
    new_record("SUP.TEXT", "Hull module");
    EXPECT_EQ(print("SUPER", "SUPER", "SINGLE"), "    ** Print of single superelement not implemented\n");
    EXPECT_EQ(print("NONSENSE", "CMNAM", "ALL"), "    ** ERROR in UTPRNT: Unknown option : NONSENSE\n");
    EXPECT_EQ(print("CCR", "CCRMOD", "SHORT"), "     * Not implemented\n");

    for (const char* name : {"DECK.P1", "DECK.P2", "SIDE.P1"}) {
        const int record = new_record("BCM.NAME", name);
        NamedField("BCM.TYP").put(record, TextIn("PLT"));
        // The two DECK models are tagged and SIDE.P1 is not, which is why CURRENT must give two
        // tables below.
        NamedField("BCM.TAG").put(record, name[0] == 'D' ? 1 : 0);
    }
    int status = 0;
    for (const char* name : {"LC1", "LC2", "WAVE"}) {
        MANRES("CREATE", name, "Test", 0, "ULS", 0, status);
        // With the tags at 0 no resultcase is current, though all three exist.
        NamedField("RES.TAG").put(NamedField("RES.NAME").find(name), 0);
    }
    // Drops what the setup may have reported, since the first case compares the whole message
    // text.
    database.messages();
    struct {
        const char* option;
        const char* key;
        const char* choice;
        const char* message;
        int tables;
        const char* printed;
    } const cases[] = {
        {"CM", "CMNAM", "CURRENT", "", 2, "DECK.P2"},
        {"CM", "CMNAM", "DECK*", "", 2, "DECK.P1"},
        {"CM", "CMNAM", "DECK.P1", "", 1, "DECK.P1"},
        {"CM", "CMNAM", "HULL*", "     * No Capacity Models in current selection.\n", 0, ""},
        {"CM", "CMNAM", "HULL", "     * Capacity Model HULL not found.\n", 0, ""},
        {"RESUL", "RESNAM", "LC&", "", 1, "LC2"},
        {"RESUL", "RESNAM", "CURRENT", "     * No Resultcases in current set.\n", 0, ""},
        {"RESUL", "RESNAM", "X*", "     * No Results fit the wildcard selection given: X*\n", 0, ""},
        {"CMA", "CMANAM", "X*", "     * No Capacity Model Assemblies exist.\n", 0, ""},
    };
    // Capacity models get a table each, so DECK* gives 2; resultcases share one, so LC& gives 1
    // for LC1 and LC2.
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.option) + " " + c.choice);
        EXPECT_EQ(print(c.option, c.key, c.choice), c.message);
        const std::string pages = database.pages();
        EXPECT_EQ(tables(pages, "SUB PAGE:     1"), c.tables);
        EXPECT_TRUE((pages.find(c.printed) != std::string::npos)) << pages;
    }
}
