/*
 * Checks the deletions against a small database by counting records and reading messages. The
 * fixture fills the tables before each test; run() stores the answers a user would give and calls
 * UTDELE, while two tests call DELCCR directly to see its status. The counts within a test build
 * on each other, because its steps work on the same records.
 */
#include "capacity/assemblies/deletions.h"
#include "command/testing.h"
#include "model/outdatedresults.h"
#include "model/settings/settings.h"
#include "model/tables/loadkey.h"
#include "model/testing.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

/// Two assemblies of two models each, with loads and results of two codes for two cases.
class Deletions : public ::testing::Test {
protected:
    // Two assemblies with two models each make 4 models, and two resultcases for each model make 8
    // loads and 8 results in each of the two result tables.
    Deletions() {
        int record = 0;
        int status = 0;
        for (const char* resultcase : {"LC1", "LC2"}) DEFOCR("RES.NAME", resultcase, record, status);
        for (const char* assembly : {"DECK", "SIDE"}) {
            DEFOCR("CMA.NAME", assembly, record, status);
            for (const char* number : {"P1.1", "P1.2"}) {
                const std::string model = std::string(assembly) + number;
                DEFOCR("BCM.NAME", model, record, status);
                NamedField("BCM.CMA").put(record, TextIn(assembly));
                for (const char* resultcase : {"LC1", "LC2"}) {
                    FOCPAR("CML", model, resultcase, 0, 0, record, status);
                    FOCPAR("CCH", model, resultcase, 19, 3, record, status);
                    FOCPAR("CCA", model, resultcase, 35, 3, record, status);
                }
            }
        }
    }

    // Gives the counts in the order assemblies, models, loads, then the two result tables, with a
    // space after each, so the expected texts end in a space too.
    static std::string counts() {
        std::string all;
        for (const char* table : {"CMA", "BCM", "CML", "CCH", "CCA"}) all += std::to_string(records_in(table)) + " ";
        return all;
    }
    std::string run(TextIn mode, std::initializer_list<std::pair<const char*, const char*>> answers) {
        int status = 0;
        // Clears the stored parameters first, so that answers of an earlier run in the same test
        // do not count.
        TBRSET();
        for (const auto& [key, value] : answers) XSPTXT(key, value, status);
        UTDELE(mode);
        return database.messages();
    }

    // As a member it is constructed before the body of the constructor runs, so the records made
    // there have a database to go to.
    testing::ModelDatabase database;
};

// The unknown name HULL must delete nothing: removing DECK afterwards leaves exactly half of every
// count.
TEST_F(Deletions, OfAnAssemblyTakeAllThatHangsOnIt) {
    EXPECT_EQ(counts(), "2 4 8 8 8 ");
    EXPECT_TRUE(
        testing::shows(run("CMA", {{"DELMOD", "ONE"}, {"CMANAM", "HULL"}}), "Capacity Model Assembly does not exist."));
    const std::string told = run("CMA", {{"DELMOD", "ONE"}, {"CMANAM", "DECK"}});
    for (const char* line : {"Deleted CM results for : DECKP1.1", "Deleted CM loads for   : DECKP1.2",
                             "Deleted load points for: DECKP1.1", "Deleted Capacity Model : DECKP1.2",
                             "Deleted Capacity Model Assembly : DECK", "  1 Capacity Model Assemblies deleted."})
        EXPECT_TRUE(testing::shows(told, line)) << line << " is not in\n";
    // Results of the other design code go too: a new DECKP1.1 must not find them.
    EXPECT_EQ(counts(), "1 2 4 4 4 ");

    run("CMA", {{"DELMOD", "ALL"}});
    EXPECT_EQ(counts(), "0 0 0 0 0 ");
    // With no assembly left, the message comes from phase 1 of DELCMA.
    EXPECT_TRUE(testing::shows(run("CMA", {{"DELMOD", "ALL"}}), "No Capacity Model Assemblies exist"));
}

TEST_F(Deletions, TellOfLoadPointsWhereTheLoadsCameFromStresses) {
    int typed = 0;
    FNDPAR("CML", "DECKP1.2", "LC1", typed);
    // Marks the LC1 load of DECKP1.2 as typed. With LC2 made a sum below, neither load of that
    // model counts as taken from stresses, while the LC1 load of DECKP1.1 still does.
    NamedField("CML.UPD").put(typed, std::array{1, 1});
    NamedField("RES.CNB").put(NamedField("RES.NAME").find("LC2"), 2); // a sum
    const std::string told = run("CMA", {{"DELMOD", "ONE"}, {"CMANAM", "DECK"}});
    EXPECT_TRUE(testing::shows(told, "Deleted load points for: DECKP1.1"));
    EXPECT_FALSE(testing::shows(told, "Deleted load points for: DECKP1.2"));
}

// The steps run on the same 8 results: one pair goes (7), the three other LC1 results follow (4),
// then the LC2 result of SIDEP1.2 (3). Repeating that step still gives 0 although nothing goes,
// because -2 for a name with ALL means that the table has no results whatever.
TEST_F(Deletions, OfResultsStayWithTheCurrentCode) {
    const struct {
        const char *model, *resultcase;
        int status, left;
    } steps[] = {{"DECKP1.1", "LC1", 0, 7}, {"DECKP1.1", "LC1", -2, 7}, {"ALL", "LC1", 0, 4}, {"SIDEP1.2", "ALL", 0, 3},
                 {"SIDEP1.2", "ALL", 0, 3}, {"ALL", "ALL", 0, 0},       {"ALL", "ALL", -2, 0}};
    for (const auto& step : steps) {
        // DELCCR does not set -9, so a status left unwritten would show.
        int status = -9;
        DELCCR(step.model, step.resultcase, status);
        EXPECT_EQ(status, step.status) << step.model << " " << step.resultcase;
        EXPECT_EQ(records_in("CCH"), step.left) << step.model << " " << step.resultcase;
    }
    EXPECT_EQ(records_in("CCA"), 8);
    int status = 0;
    // Under API the same request works on the other table: the LC2 results of four models go, and
    // 4 of 8 are left.
    CURCOD(Access::store, "API", status);
    run("CCR", {{"BCMNAM", "ALL"}, {"RESNAM", "LC2"}});
    EXPECT_EQ(records_in("CCA"), 4);
}

// Matching minds the case, so deck* finds nothing, and & stands for one character, so DECKP& does
// not reach DECKP1.1. Of the 3 LC1 results left after *2, SIDEP1.& takes two.
TEST_F(Deletions, OfResultsTakePatternsFromTheUserAlone) {
    const struct {
        const char *model, *resultcase;
        int status, left;
    } steps[] = {{"deck*", "ALL", -2, 8}, {"DECKP&", "ALL", -2, 8}, {"D*2", "LC1", 0, 7},
                 {"ALL", "*2", 0, 3},     {"SIDEP1.&", "L*", 0, 1}, {"*", "*", 0, 0}};
    for (const auto& step : steps) {
        int status = -9;
        DELCCR(step.model, step.resultcase, status);
        EXPECT_EQ(status, step.status) << step.model << " " << step.resultcase;
        EXPECT_EQ(records_in("CCH"), step.left) << step.model << " " << step.resultcase;
    }
    // A change of an assembly A&B must not touch those of AXB.
    int record = 0;
    int status = 0;
    // Here & belongs to the name: only the result of A&BP1.1 may go, although the same text as a
    // pattern would fit AXBP1.1 as well.
    for (const char* model : {"A&BP1.1", "AXBP1.1"}) FOCPAR("CCH", model, "LC1", 19, 3, record, status);
    delete_outdated_results("A&BP1.1", "ALL");
    EXPECT_EQ(records_in("CCH"), 1);
}

} // namespace
} // namespace quav
