/*
 * Fills a fresh database with five capacity models and five resultcases, runs SLCBCM, SLCRES and
 * SLCMAI on them, and compares the marks and the messages with what is expected. The marks are
 * read back from the tables BCM and RES, so the tests see what was stored and not just what was
 * told. Within a table of steps the marks carry over from row to row: a row can't be moved, added
 * or dropped without working out the expected names of the rows after it.
 */
#include "command/testing.h"
#include "database/records.h"
#include "model/selections.h"
#include "model/testing.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

constexpr std::array no_range = {0, 0, 0};

struct Model {
    const char *name, *assembly, *type;
};
constexpr Model models[] = {{"DECKP1.1", "DECK", "PLT"},
                            {"DECKP1.2", "DECK", "PLT"},
                            {"DECKS1.1", "DECK", "STF"},
                            {"SIDEP1.1", "SIDE", "PLT"},
                            {"SIDEG1", "SIDE", "GIR"}};
// The number goes into RES.CNB; COMB alone has one above 0, and it is the case that
// "ALL-COMBINATIONS" marks. "05" is there to tell a name from a number: it is not the name "5".
constexpr std::pair<const char*, int> cases[] = {{"1", 0}, {"2", 0}, {"3", 0}, {"05", 0}, {"COMB", 2}};

class Selections : public ::testing::Test {
protected:
    Selections() {
        int record = 0;
        int status = 0;
        // DEFOCR hands back the record of the name, and the other fields must go to that same
        // record.
        for (const Model& model : models) {
            DEFOCR("BCM.NAME", model.name, record, status);
            NamedField("BCM.CMA").put(record, TextIn(model.assembly));
            NamedField("BCM.TYP").put(record, TextIn(model.type));
        }
        for (const auto& [name, basic_cases] : cases) {
            DEFOCR("RES.NAME", name, record, status);
            NamedField("RES.CNB").put(record, basic_cases);
        }
    }

    // Gives the names whose mark is 1 in record order, each followed by a blank, so two marked
    // cases read "1 3 " and none gives an empty text.
    static std::string marks(const char* name_field, const char* mark_field) {
        NamedField name(name_field);
        NamedField mark(mark_field);
        std::string marked;
        int record = -1;
        // A record of -1 both starts the walk and ends it, so it must be -1 before the first call.
        for (DSADAD(name.table(), 11, record); record != -1; DSADAD(name.table(), 11, record))
            if (mark.integer(record) == 1) marked += name.text<16>(record).str() + " ";
        return marked;
    }

    testing::ModelDatabase database;
};

// The pattern "*1.&" hits four names although two of them are marked already: the message counts
// the hits, not the changes. Switching DECK off then takes three away and leaves SIDEP1.1. Unknown
// assemblies, patterns without a hit and unknown modes warn and leave the marks alone, and a
// longer name that merely begins with SIDEP1.1 must not hit it.
TEST_F(Selections, OfCapacityModelsAddUp) {
    const struct {
        const char *mode, *name, *on_off, *selected, *told;
    } steps[] = {
        {"ALL-PLATES", "", "ON", "DECKP1.1 DECKP1.2 SIDEP1.1 ", "All the 3 PLATE Capacity Models selected ON"},
        {"SINGLE", "DECKP1.2", "OFF", "DECKP1.1 SIDEP1.1 ", "CM DECKP1.2         selected OFF"},
        {"SINGLE", "*1.&", "ON", "DECKP1.1 DECKP1.2 DECKS1.1 SIDEP1.1 ", "4 Capacity Models selected ON"},
        {"ASSEMBLY", "DECK", "OFF", "SIDEP1.1 ", "All the 3 Capacity Models in assembly DECK selected OFF"},
        {"ASSEMBLY", "HULL", "ON", "SIDEP1.1 ", "WARNING: CM Assembly HULL     does not exist."},
        {"SINGLE", "SIDEX*", "ON", "SIDEP1.1 ", "WARNING: CM SIDEX*           does not exist."},
        {"SINGLE", "SIDEP1.1000000000", "OFF", "SIDEP1.1 ", "WARNING: CM SIDEP1.1000000000 does not exist."},
        {"ALL-GIRDERS", "", "ON", "SIDEP1.1 SIDEG1 ", "Currently selected :    2 of    5 CM(s)"},
        {"ALL", "", "OFF", "", "ALL (   5 ) CM(s) selected OFF"},
        {"SOME", "", "ON", "", "WARNING: Selection mode not implemented :"},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(std::string(step.mode) + " " + step.name);
        int status = -9;
        SLCBCM(step.mode, step.name, step.on_off, status);
        EXPECT_EQ(marks("BCM.NAME", "BCM.TAG"), step.selected);
        const std::string told = database.messages();
        EXPECT_TRUE(testing::shows(told, step.told));
    }
}

// The range 1 to 5 in steps of 2 asks for 1, 3 and 5, but marks two cases because "05" is not "5".
// The second row ends at the largest int, where a counter that steps past the end would overflow;
// it also counts case 2, which was not marked. A step of 0 is refused and changes nothing.
// COMBINATION must not be cut to COMB and hit that case.
TEST_F(Selections, OfResultcasesTakeNamesNumbersAndKinds) {
    const struct {
        const char *mode, *name;
        std::array<int, 3> range;
        const char *on_off, *selected, *told;
    } steps[] = {
        {"GROUP", "", {1, 5, 2}, "ON", "1 3 ", "2  Resultcases selected ON"},
        {"GROUP", "", {1, 2147483647, 1}, "OFF", "", "3  Resultcases selected OFF"},
        {"GROUP", "", {1, 5, 0}, "ON", "", "Step must be above 0"},
        {"ALL-COMBINATIONS", "", no_range, "ON", "COMB ", "1 Combination Resultcase(s) selected ON"},
        {"SINGLE", "0&", no_range, "ON", "05 COMB ", "1 Result cases selected ON"},
        {"SINGLE", "COMB", no_range, "OFF", "05 ", "Resultcase COMB selected OFF"},
        {"SINGLE", "COMBINATION", no_range, "ON", "05 ", "WARNING: Resultcase COMBINATION does not exist."},
        {"ALL", "", no_range, "ON", "1 2 3 05 COMB ", "ALL (   5 ) Resultcase(s) selected ON"},
    };
    for (const auto& step : steps) {
        SCOPED_TRACE(std::string(step.mode) + " " + step.name);
        int status = -9;
        SLCRES(step.mode, step.name, step.range, step.on_off, status);
        EXPECT_EQ(marks("RES.NAME", "RES.TAG"), step.selected);
        const std::string told = database.messages();
        EXPECT_TRUE(testing::shows(told, step.told));
    }
}

// With 10000 more models the counts need five digits, one more than the width to which the small
// counts above are padded.
TEST_F(Selections, OfLargeModelsAreCounted) {
    int record = 0;
    int status = 0;
    for (int i = 0; i < 10000; ++i) {
        // The new records get a name but no type or assembly; "ALL" has to count them all the
        // same.
        DENREC(NamedField("BCM.NAME").table(), record, status);
        NamedField("BCM.NAME").put(record, TextIn("HULLP" + std::to_string(i)));
    }
    SLCBCM("ALL", " ", "ON", status);
    EXPECT_TRUE(testing::shows(database.messages(), "ALL ( 10005 ) CM(s) selected ON"));
    SLCBCM("SINGLE", "SIDEG1", "OFF", status);
    EXPECT_TRUE(testing::shows(database.messages(), "Currently selected : 10004 of 10005 CM(s)"));
}

TEST_F(Selections, ComeFromTheCommand) {
    // SLCMAI takes no arguments, so the answers are laid down under their keywords before it runs.
    const auto select = [&](std::initializer_list<std::pair<const char*, const char*>> answers) {
        int status = 0;
        TBRSET();
        for (const auto& [key, value] : answers) XSPTXT(key, value, status);
        SLCMAI();
        return database.messages();
    };
    select({{"SELTYP", "CAPACITY-MODEL"}, {"SELMOD", "ASSEMBLY"}, {"NAME", "SIDE"}, {"ON-OFF", "ON"}});
    EXPECT_EQ(marks("BCM.NAME", "BCM.TAG"), "SIDEP1.1 SIDEG1 ");
    select({{"SELTYP", "RESULTCASE"}, {"SELMOD", "SINGLE"}, {"NAME", "2"}, {"ON-OFF", "ON"}});
    EXPECT_EQ(marks("RES.NAME", "RES.TAG"), "2 ");
    EXPECT_TRUE(testing::shows(select({{"SELTYP", "CODE"}, {"CODE", "API"}}), "   To   : API"));
    EXPECT_TRUE(testing::shows(select({{"SELTYP", "COLOUR"}}), "       > COLOUR <"));

    // Marks of capacity models are kept in the database and outlive a reopening, unlike the
    // element tags that RSTTAG clears.
    database.reopen();
    EXPECT_EQ(marks("BCM.NAME", "BCM.TAG"), "SIDEP1.1 SIDEG1 ");
}

} // namespace
} // namespace quav
