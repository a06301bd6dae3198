/*
 * Tests the name routines on a database that each test makes anew through NamedDatabase. Numbers
 * and records found by name are compared with those known from making them, and walks are recorded
 * as text so that one string shows phases, order and end. Two tests also restart the database, to
 * show that names and the administration record can be read back.
 */
#include "database/names.h"

#include "database/records.h"
#include "database/tables.h"
#include "database/testing.h"

#include <map>
#include <string>
#include <tuple>
#include <vector>

namespace quav {
namespace {

using testing::field;
using testing::NamedDatabase;
using testing::numbers_of;
using testing::table;

int count(TextIn name) {
    int NREC = 0;
    DSNREC(table(name), NREC);
    return NREC;
}

TEST(Names, LeadToNumbersInANewDatabaseAndAnOldOne) {
    const NamedDatabase database;
    // Kept to show at the end that a second DEDCID adds no record.
    const int names = count("ID");
    for (const bool old : {false, true}) {
        SCOPED_TRACE(old);
        // The second pass repeats the same checks after a restart, when the dictionary has to be
        // found and not defined.
        if (old) database.restart();
        const int BCM = table("BCM");
        EXPECT_EQ(numbers_of("BCM"), std::tuple(BCM, -1, 0));
        EXPECT_EQ(numbers_of("BCM.NUM"), std::tuple(BCM, field("BCM.NUM"), -1));
        EXPECT_EQ(numbers_of("BCM.REALS"), std::tuple(BCM, field("BCM.REALS"), 118));
        EXPECT_EQ(numbers_of("BCM.TEXTS"), std::tuple(BCM, field("BCM.TEXTS"), 128));
        // Case matters: the name in small letters is not found, and the helper answers -99.
        EXPECT_EQ(table("bcm"), -99);
        // Nine characters and seven blanks make 16; what follows is cut off.
        EXPECT_EQ(numbers_of("VAR.POINT"), numbers_of("VAR.POINT       and more than 16 characters"));
        int first = 0;
        DEIDFT(BCM, first);
        EXPECT_GT(first, 0);
    }
    int ISTAT = -1;
    DEDCID(ISTAT);
    EXPECT_EQ(count("ID"), names) << "names are entered once";
}

TEST(Names, FindAndMakeRecordsByKey) {
    const NamedDatabase database;
    // Two keys that no record gets: their walks have to be empty, whether the key lies before or
    // behind the stored ones.
    std::map<std::string, std::vector<int>> records{{"0", {}}, {"X", {}}};
    int IDTAB = 0, IAREC = 0, ISTAT = 0;
    // A comes three times with C in between, so the walk must bring equal keys together, in the
    // order of creation.
    for (const char* name : {"B", "A", "C", "A", "A"}) {
        DENREC(table("BCM"), IAREC, ISTAT);
        ASSERT_EQ(ISTAT, 0);
        DSXC(JPUT, table("BCM"), IAREC, field("BCM.NAME"), name, 1);
        records[name].push_back(IAREC);
    }
    int found = 0;
    DEFNDK("BCM.NAME", "A", IDTAB, found, ISTAT);
    EXPECT_EQ(std::tuple(found, ISTAT), std::tuple(records["A"][0], 0));
    DEFNDK("BCM.NAME", "D", IDTAB, found, ISTAT);
    EXPECT_EQ(ISTAT, -1);
    // The 7 is stored before the call, so the -1 expected below can only come from DEFNDK.
    DEFNDK("BCM.NUM", "A", IDTAB, found = 7, ISTAT);
    EXPECT_EQ(std::tuple(found, ISTAT), std::tuple(-1, -1)) << "no key";

    for (const auto& [key, expected] : records) {
        std::vector<int> all;
        int INDEX = 1;
        for (DENXTK("BCM.NAME", key, IDTAB, INDEX, found); found != -1; DENXTK("BCM.NAME", key, IDTAB, INDEX, found))
            all.push_back(found);
        EXPECT_EQ(all, expected) << key;
        // One more call after the end must not begin the walk again.
        DENXTK("BCM.NAME", key, IDTAB, INDEX, found);
        EXPECT_EQ(found, -1) << "and it stays at the end";
    }

    DEFOCR("BCM.NAME", "NEW", IAREC, ISTAT);
    EXPECT_EQ(ISTAT, 0);
    DEFOCR("BCM.NAME", "NEW", found, ISTAT);
    // The second call returns the record that the first one made.
    EXPECT_EQ(std::tuple(found, ISTAT), std::tuple(IAREC, 1));
    EXPECT_EQ(DEFNDR("BCM.NAME", 0, 0, "NEW", ISTAT), IAREC);
    EXPECT_EQ(ISTAT, 0);
    EXPECT_EQ(DEFNDR("BCM.NAME", 0, 0, "NO", ISTAT), -1);
    EXPECT_EQ(ISTAT, 1);
    // An unknown field name gives 2, unlike the key without a record above, which gives 1.
    EXPECT_EQ(DEFNDR("BCM.NO", 0, 0, "NEW", ISTAT), -1);
    EXPECT_EQ(ISTAT, 2);
}

TEST(Names, WalkThroughATable) {
    const NamedDatabase database;
    const int BCM = table("BCM");
    int IAREC = 0, ISTAT = 0;
    // IAREC keeps the last record made, C, which the check of DESETI reads further down.
    for (const char* name : {"B", "A", "C"}) DEFOCR("BCM.NAME", name, IAREC, ISTAT);

    std::string steps;
    int stop_phase = 0;
    bool deletes = false;
    // Writes the phase and, for a record, its name: "12B2A2C3" is phase 1, records B, A and C,
    // then phase 3.
    const auto routine = [&](int phase, int IDTAB, int& record, int& status) {
        steps += std::to_string(phase);
        if (phase == 2) {
            Text<1> name;
            int length = 0;
            DSXC(JGET, IDTAB, record, field("BCM.NAME"), name, length);
            steps += name.view();
            // DEDREC gets the old number, while the walk finds -1 and goes on from the first
            // record left.
            if (deletes) DEDREC(IDTAB, std::exchange(record, -1));
        }
        if (phase == 3 && status == -1) steps += "stopped";
        if (phase == stop_phase) status = -1;
    };
    const auto walk = [&](int IDFLD, int order) {
        steps.clear();
        DEITER(BCM, IDFLD, JNONE, order, routine, ISTAT);
        return steps;
    };
    EXPECT_EQ(walk(JNONE, next_record), "12B2A2C3");
    EXPECT_EQ(walk(JNONE, previous_record), "12C2A2B3");
    // By key the order is A, B, C, although B was made first.
    EXPECT_EQ(walk(field("BCM.NAME"), next_record), "12A2B2C3");
    EXPECT_EQ(walk(field("BCM.NAME"), previous_record), "12C2B2A3");
    EXPECT_EQ(ISTAT, 0);
    stop_phase = 2;
    // Stopped at the first record; the last phase still runs and sees the -1.
    EXPECT_EQ(walk(JNONE, next_record), "12B3stopped");
    stop_phase = 1;
    // A stop in phase 1 visits no record at all.
    EXPECT_EQ(walk(field("BCM.NAME"), next_record), "13stopped");
    EXPECT_EQ(ISTAT, -1);

    DESETI(BCM, field("BCM.NUM"), 7);
    int value = 0;
    DSXI(JGET, BCM, IAREC, field("BCM.NUM"), value);
    EXPECT_EQ(value, 7);

    stop_phase = 0;
    deletes = true;
    // Each record is visited once although the walk starts anew after every deletion.
    EXPECT_EQ(walk(JNONE, next_record), "12B2A2C3");
    EXPECT_EQ(count("BCM"), 0);
}

TEST(Names, TheAdministrationRecordTellsWhoWroteTheDatabase) {
    const NamedDatabase database;
    Text<16> program, version;
    Text<72> title;
    int data = 0, ISTAT = 0;
    DECADM(2, program, version, data, title, ISTAT);
    EXPECT_EQ(ISTAT, -3);
    // The mode is refused even though the table is still empty.
    DECADM(7, program, version, data, title, ISTAT);
    EXPECT_EQ(ISTAT, -4);
    // The empty title is stored with length 1 and has to come back empty.
    DECADM(21, "QUAVERTON", "1.9-00", 19, "", ISTAT);
    EXPECT_EQ(ISTAT, 0);
    // A second record is refused, and the values read after the restart are still those of the
    // first.
    DECADM(21, "OTHER", "2", 1, "x", ISTAT);
    EXPECT_EQ(ISTAT, -2);
    database.restart();
    DECADM(2, program, version, data, title, ISTAT);
    EXPECT_EQ(std::tuple(program.str(), version.str(), data, title.str(), ISTAT),
              std::tuple("QUAVERTON", "1.9-00", 19, "", 0));
}

} // namespace
} // namespace quav
