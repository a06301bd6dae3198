/*
 * Tests of the import of results files into the database, run with GoogleTest. Almost every test
 * builds a small results file, has it read through the same entry that the READ and CHANGE
 * commands use, and then checks three things: the records stored, the messages told and the mesh
 * in memory. The fixture owns the database, while the open file, the mesh and the availability
 * flag live outside it and must be put back after each test. Several tests read a second file on
 * top of the first, since what has to stay and what has to be replaced shows only then.
 */
#include "femodel/elements.h"
#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "femodel/testing.h"
#include "femodel/tolerances.h"
#include "femodel/view.h"

#include "command/testing.h"
#include "database/names.h"
#include "database/sets.h"
#include "femodel/import/import.h"
#include "model/sections/sections.h"
#include "model/settings/settings.h"
#include "model/testing.h"
#include "resultfile/pages/toolkit.h"
#include "resultfile/records/opening.h"
#include "services/output/pages.h"

#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <utility>

namespace quav {
namespace {

using testing::ResultsFileWriter;
using testing::sample_panel;
using testing::SampleModel;

// Each test gets a fresh fixture and so a database of its own. The helpers turn fields of many
// records into one string or vector, so that a single comparison also catches records that are
// missing, doubled or out of order.
class Import : public ::testing::Test {
protected:
    Import() {
        connect_unit(6, "screen", UnitAccess::unknown, UnitForm::text);
        INIPRT();
        SETRIN(true);
        int slots = 99;
        int status;
        VQFTOL(6, -1, slots, std::array{11, 12}, 1, std::array{10}, status);
        // -1 means that no scope is confirmed; a test that needs a confirmed one sets 1 itself.
        scope_state() = -1;
        // Fetching the messages also empties them, so what the set-up has told does not turn up in
        // the first run().
        database.messages();
    }
    // The body runs while the member database still exists, as members are destroyed after it.
    // Without these calls the next test in the process would start with this one's file, mesh and
    // flag.
    ~Import() override {
        close_results_file(1);
        forget_current_mesh();
        VALVQN("SET", no);
    }

    /// READ ("OPEN") or CHANGE; what the user is told.
    std::string run(TextIn mode, TextIn name) {
        // Parameters left over from an earlier command are dropped first; only then are the prefix
        // and the name set that UTVQNF works on. The name goes without its ending: PANEL stands
        // for PANEL.VQN.
        TBRSET();
        int status;
        XSPTXT("VQNPRE", "", status);
        XSPTXT("VQNNAM", name, status);
        UTVQNF(mode);
        return database.messages();
    }
    static bool available() {
        bool is = false;
        VALVQN("INQUIRE", is);
        return is;
    }
    /// A field of all records.
    static std::vector<int> column(const char* name) {
        NamedField field(name);
        std::vector<int> all;
        for (const int record : field.records()) all.push_back(field.integer(record));
        return all;
    }
    // Counts the elements whose tag is exactly 1.
    static int tagged() {
        const std::vector<int> tags = column("ELE.TAG");
        return static_cast<int>(std::count(tags.begin(), tags.end(), 1));
    }
    // One pair for each superelement in the order of the records, its type first and then its
    // index.
    static std::vector<std::vector<int>> types_and_indices() {
        NamedField field("SUP.IDX");
        std::vector<std::vector<int>> all;
        for (const int record : field.records()) all.push_back(field.integers(record));
        return all;
    }
    // One line for each resultcase: name=number, " off" unless its tag is 1, then each part as
    // +name*factor. Factors are cut to three characters, so 0.500000 shows as 0.5, and differences
    // behind the first decimal don't show.
    static std::string resultcases() {
        std::string all;
        NamedField name("RES.NAME"), number("RES.IRES"), tag("RES.TAG"), parts("RES.CNM"), factors("RES.CFC");
        for (const int record : name.records()) {
            all += name.text<8>(record).str() + "=" + std::to_string(number.integer(record)) +
                   (tag.integer(record) == 1 ? "" : " off");
            const auto names = parts.texts<8>(record);
            const auto values = factors.reals(record);
            for (std::size_t i = 0; i < names.size(); ++i)
                all += " +" + names[i].str() + "*" + std::to_string(values[i]).substr(0, 3);
            all += "\n";
        }
        return all;
    }

    testing::ModelDatabase database;
    // VALVQN writes to its second argument on INQUIRE, so SET is given a variable too and not the
    // literal false.
    bool no = false;
};

// Two passes over the same checks: the first after the import, the second after the database and
// the file have been opened anew. Counts must not grow in the second one.
TEST_F(Import, KeepsEverythingOnceAlsoAfterANewStart) {
    sample_panel().save("PANEL.VQN");
    const std::string told = run("OPEN", "PANEL");
    EXPECT_NE(told.find("Completed reading MIRTO results file"), std::string::npos) << told;
    for (const bool again : {false, true}) {
        SCOPED_TRACE(again);
        EXPECT_TRUE(available());
        EXPECT_EQ(records_in("SUP"), 1);
        EXPECT_EQ(records_in("ELE"), 88);
        EXPECT_EQ(records_in("NOD"), 81);
        // The combination stands first on the file and has number 1, so load cases 1, 2 and 3 have
        // the numbers 2, 3 and 4. Its parts are told by name, not by number.
        EXPECT_EQ(resultcases(), "10=1 +1*1.0 +2*0.5\n1=2\n2=3\n3=4\n");
        // The fourth value is derived from the third: 0.6 * 3.55E8 = 2.13E8.
        EXPECT_EQ(NamedField("MAT.PAR").first_reals<4>(NamedField("MAT.NAME").find("S355")),
                  (std::array{2.1E11F, 0.3F, 3.55E8F, 0.6F * 3.55E8F}));
        const int section = NamedField("SEC.NAME").find("SEC-1");
        EXPECT_EQ(NamedField("SEC.TYP").text<8>(section), "GLSEC");
        EXPECT_EQ(NamedField("SEC.PAR2").first_reals<4>(section), (std::array{0.25F, 0.012F, 0.09F, 0.015F}));
        // The area agrees with the dimensions above: (0.25 - 0.015) * 0.012 + 0.09 * 0.015 =
        // 0.00282 + 0.00135 = 4.17E-3.
        EXPECT_EQ(NamedField("SEC.PAR1").first_reals<3>(section), (std::array{0.0F, 4.17E-3F, 2.27521E-7F}));
        int set = -1;
        int found = 0;
        // Set names are stored right-aligned in eight characters, hence the four blanks. A hit is
        // told as -1 in found, not as 1.
        DMFIND("    DECK", NamedField("ELE.INT").table(), set, found);
        ASSERT_EQ(found, -1);
        EXPECT_EQ(objects_of_set(set).size(), 64u);
        // One of each kind was found above, so a sum of 3 leaves no room for a doubled one.
        EXPECT_EQ(records_in("SEC") + records_in("MAT") + records_in("DM"), 3);
        EXPECT_NEAR(model_tolerances().coordinate, 0.00736478F, 1e-8F);
        EXPECT_EQ(model_tolerances().angle, again ? 0.02F : 0.00392F);
        // Changed in the first pass as a user would do it; the second pass expects 0.02 again, so
        // the new start must not put back the 0.00392 of the import.
        model_tolerances().angle = 0.02F;
        EXPECT_EQ(current_mesh().elements().size(), 88u);
        const std::string messages = again ? database.messages() : told;
        // These notes must be absent after the import and present after the new start, when the
        // database already holds everything and nothing is left to transfer.
        for (const char* nothing : {"No resultcases transferred", "No materials transferred", "No Set Transferred"})
            EXPECT_EQ(messages.find(nothing) != std::string::npos, again) << messages;
        EXPECT_EQ(messages.find("beam cross section") != std::string::npos, !again) << messages;
        if (again) break;
        // Imitates the end of the program and its next start. The flag is cleared before the
        // database is reopened, so available() in the second pass can be true only because
        // reopen_results_file() set it.
        close_results_file(1);
        VALVQN("SET", no);
        database.reopen();
        reopen_results_file();
    }
}

// With number 7 left out, 88 elements reach up to internal number 89 and 81 nodes up to 82. Code
// that takes the count for the highest number would lose the last one.
TEST_F(Import, LosesNothingAtTheEndOfNumbersWithGaps) {
    SampleModel panel = sample_panel();
    panel.left_out = 7;
    panel.external_above = 1000;
    panel.save("GAPS.VQN");
    run("OPEN", "GAPS");
    EXPECT_EQ(records_in("ELE"), 88);
    EXPECT_EQ(records_in("NOD"), 81);
    const Mesh& mesh = current_mesh();
    ASSERT_EQ(mesh.elements().size(), 88u);
    // Positions in the mesh count from 0 without gaps, so 87 is the last of 88 elements. The
    // external number is the internal one plus 1000.
    EXPECT_EQ(mesh.element(87).internal, 89);
    EXPECT_EQ(mesh.element(87).external, 1089);
    EXPECT_EQ(mesh.node(80).external, 1082);
    EXPECT_EQ(mesh.node(80).at, (MeshPoint{3.2F, 2.8F, 0}));

    // A number that is missing tags no other element.
    int status;
    ELETAG(1, 7, 7, 1, status);
    EXPECT_EQ(tagged(), 0);
    // The range 6 to 8 covers three numbers but only two elements, as 7 is missing.
    ELETAG(1, 6, 8, 1, status);
    // Both walks start with the cursor at 0 and end when it comes back as -1, so it has to be set
    // to 0 again between them. The first one collects external numbers, the second internal ones.
    int cursor = 0, superelement, external, internal;
    std::vector<int> found;
    while (ELETGI(cursor, 1, superelement, external, internal, status), cursor != -1) found.push_back(external);
    cursor = 0;
    while (ELENXT(cursor, 1, superelement, internal, status), cursor != -1) found.push_back(internal);
    EXPECT_EQ(found, (std::vector{1006, 1008, 6, 8}));
    // An upper end of -1 reaches to the last element: afterwards no tag is left.
    ELETAG(1, 1, -1, 0, status);
    EXPECT_EQ(tagged(), 0);

    TBRSET();
    XSPINT("ITYPE", 1, status);
    XSPINT("INDEX", 1, status);
    XSPINT("IENOD", 1082, status);
    // Turns the external node number 1082 into the internal 82, which it leaves behind as the
    // parameter IINOD.
    NODINT();
    EXPECT_EQ(stored_integer("IINOD"), 82);
}

TEST_F(Import, PlacesTwoPanelsOfTheSameNumbers) {
    SampleModel bulkhead = sample_panel();
    // The first triple is the origin, the rows after it are the directions of the panel's own axes
    // in the ship. Its x runs along the ship's y, its y along the ship's z: the point (3.2, 2.8,
    // 0) comes to (10, 8.2, 3.8).
    bulkhead.in_ship = {{10, 5, 1}, {{{0, 1, 0}, {0, 0, 1}, {1, 0, 0}}}}; // in the plane x = 10
    testing::save_models({sample_panel(), bulkhead}, "SHIP.VQN");
    run("OPEN", "SHIP");
    EXPECT_EQ(types_and_indices(), (std::vector<std::vector<int>>{{1, 1}, {1, 2}}));
    EXPECT_EQ(records_in("ELE"), 176);
    const Mesh& mesh = current_mesh();
    ASSERT_EQ(mesh.nodes().size(), 162u);
    // The nodes of the second panel follow the 81 of the first in the same order, so n and n + 81
    // are the same point of the panel.
    for (std::size_t n = 0; n < 81; ++n) {
        const MeshPoint& deck = mesh.nodes()[n].at;
        const MeshPoint& wall = mesh.nodes()[n + 81].at;
        EXPECT_EQ(deck[2], 0);
        EXPECT_NEAR(wall[0], 10, 1e-5);
        EXPECT_NEAR(wall[1], 5 + deck[0], 1e-5);
        EXPECT_NEAR(wall[2], 1 + deck[1], 1e-5);
    }
}

// Superelements may list the same resultcases in different orders, so a number of the first one
// has to be translated for the second. The file has a top level with the two panels 2 and 3 below
// it, each with its own list.
TEST_F(Import, FindsResultcasesThatSuperelementsListOtherwise) {
    // Load cases by their numbers; -2 is a wave of load case 2, 101 the first one of run 2, and 0 a damaged record.
    const struct {
        const char* what;
        std::vector<int> first, second;
        // Example "some lack": load case 1 stands third in {7, 3, 1, 4, 5}, 2 is not there and 3
        // stands second, which gives {3, 0, 2}.
        std::vector<int> numbers; ///< of the first one's resultcases in the second one; 0: it lacks them
        // Names in rising order, not in the order of the file: 7, 4 and 5 are told as "4 5 7".
        std::string left_out{};   ///< what the first one lacks
    } cases[] = {
        {"the same order", {1, 2, 3}, {1, 2, 3}, {1, 2, 3}},
        {"another order", {10, 1, 2, 3}, {10, 3, 2, 1}, {1, 4, 3, 2}},
        {"some lack", {1, 2, 3}, {7, 3, 1, 4, 5}, {3, 0, 2}, "4 5 7"},
        {"no list", {1, 2}, {}, {1, 2}},
        {"listed twice", {1, 1, 2}, {2, 1, 1}, {2, 3, 1}},
        {"a wave", {1, 2, 3}, {3, -2, 1}, {3, 0, 1}, "2"},
        {"two runs", {1, 101, 2}, {101, 2, 1}, {3, 1, 2}},
        {"damaged", {1, 2, 3}, {3, 0, 1}, {3, 0, 1}},
        {"damaged, which may be the first of two", {1, 1, 2}, {2, 0, 1}, {0, 0, 1}},
    };
    const char* mode = "OPEN";
    for (const auto& c : cases) {
        ResultsFileWriter file;
        file.result_set(1);
        file.group("HIERARCH", 1);
        // The top level: 2 is the number of its superelements, and 2 and 3 are their references.
        // The two records after it point back to 1 and have none below them.
        file.record({1, 9, 1, 0, 0, 0, 2, 2, 3});
        for (const double set : {2, 3}) file.record({set, 1, set - 1, 1, 0, 0, 0});
        for (const int set : {2, 3}) {
            file.result_set(set);
            sample_panel().write_structure(file);
            const std::vector<int>& list = set == 2 ? c.first : c.second;
            if (!list.empty()) file.group("RDRESREF", 21);
            // The division is one of integers: 101 gives run 1.0 + 1 = 2 and load case 101 % 100 =
            // 1, while 2 gives run 1 and load case 2. A negative entry gets the same run and load
            // case as its positive one but is marked complex, so -2 must not match 2.
            for (std::size_t i = 0; i < list.size(); ++i)
                file.record({static_cast<double>(i + 1), list[i] == 0 ? NAN : 1.0 + list[i] / 100,
                             std::abs(list[i]) % 100 + 0.0, list[i] < 0 ? 2.0 : 0.0, list[i] < 0 ? 1.0 : 0.0});
        }
        file.save("LISTS.VQN");
        // The first round has no file to change and must open one; all later rounds change it.
        const std::string told = run(std::exchange(mode, "CHANGE"), "LISTS");
        const std::string heading = "lacks resultcases that others have:\n          ";
        const std::size_t place = told.find(heading);
        // Without the heading the search starts at the end of the text and yields an empty string,
        // which is what cases without left_out expect.
        const std::size_t names = place == std::string::npos ? told.size() : place + heading.size();
        EXPECT_EQ(told.substr(names, told.find('\n', names) - names), c.left_out) << c.what;
        std::vector<int> numbers;
        for (int i = 1; i <= std::ssize(c.first); ++i) {
            EXPECT_EQ(resultcase_number(2, i), i) << c.what;
            numbers.push_back(resultcase_number(3, i));
        }
        EXPECT_EQ(numbers, c.numbers) << c.what;
    }
}

// Reads a second file that differs in size, section, order of resultcases and kind of one of them.
// What comes from the file follows it; what the user has chosen stays.
TEST_F(Import, TakesOverWhatAnotherFileTellsOtherwise) {
    sample_panel().save("PANEL.VQN");
    run("OPEN", "PANEL");
    // The third and fourth values become the user's, 3.15E8 and 0.6 times that, while the last one
    // keeps the 3.55E8 of the file.
    NamedField("MAT.PAR").put(NamedField("MAT.NAME").find("S355"), // the user's own strength
                              std::vector{2.1E11F, 0.3F, 3.15E8F, 1.89E8F, 0.0F, 3.55E8F});
    scope_state() = 1;

    SampleModel other = sample_panel({.columns = 10});
    other.sections[0].dimensions[1] = 0.014;
    // The loads go from 10, 1, 2, 3 to 3, 1, 2, 10, and after the erase to 3, 2, 10. So resultcase
    // 3 gets number 1, 2 gets 2 and 10 gets 3.
    std::swap(other.loads[0], other.loads[3]);
    other.loads.erase(other.loads.begin() + 1); // load case 1, a part of the combination
    other.loads[1].imaginary = 0.5;             // load case 2 has become a wave
    other.save("OTHER.VQN");
    const std::string told = run("CHANGE", "OTHER");
    EXPECT_NE(told.find("Resultcase 1        is not on the results file"), std::string::npos) << told;
    EXPECT_NE(told.find("The confirmed scope is given up"), std::string::npos) << told;
    EXPECT_EQ(records_in("ELE"), 110);
    EXPECT_EQ(records_in("NOD"), 99);
    EXPECT_EQ(scope_state(), -1);
    // Resultcase 1 keeps its record but gets number 0 and is switched off. The combination keeps
    // the factor of the lost part, with a blank name in its place.
    EXPECT_EQ(resultcases(), "10=3 +*1.0 +2*0.5\n1=0 off\n2=2\n3=1\n");
    // In the order of the records 10, 1, 2, 3: only load case 2 is complex.
    EXPECT_EQ(column("RES.CPLX"), (std::vector{0, 0, 1, 0}));
    EXPECT_EQ(NamedField("SEC.PAR2").first_reals<2>(NamedField("SEC.NAME").find("SEC-1"))[1], 0.014F);
    EXPECT_EQ(NamedField("MAT.PAR").first_reals<4>(NamedField("MAT.NAME").find("S355")),
              (std::array{2.1E11F, 0.3F, 3.15E8F, 1.89E8F}));
    EXPECT_EQ(records_in("DM"), 1);

    // The former file again, whose resultcase 1 counts again. The user's choice stays.
    NamedField("RES.TAG").put(NamedField("RES.NAME").find("3"), 0);
    // Resultcase 1 was switched off by the import and comes back on; 3 was switched off by hand
    // and stays off, though it gets its number 4 again.
    EXPECT_NE(run("CHANGE", "PANEL").find("Completed"), std::string::npos);
    EXPECT_EQ(resultcases(), "10=1 +1*1.0 +2*0.5\n1=2\n2=3\n3=4 off\n");
    EXPECT_EQ(records_in("ELE"), 88);
}

// Two kinds of failure: a request that is refused at once leaves the open model as it is, but a
// file that turns out to be unreadable takes the former model away.
TEST_F(Import, GivesUpAFileThatItCannotRead) {
    EXPECT_NE(run("OPEN", "ABSENT").find("File name = ABSENT.VQN"), std::string::npos);
    EXPECT_FALSE(available());
    // The failed OPEN has stored no reference, so there is nothing to change yet.
    EXPECT_NE(run("CHANGE", "ABSENT").find("No VQN-file reference exist"), std::string::npos);

    sample_panel().save("PANEL.VQN");
    run("OPEN", "PANEL");
    EXPECT_NE(run("OPEN", "PANEL").find("already exist"), std::string::npos);
    EXPECT_NE(run("CHANGE", "PANEL").find("No change specified."), std::string::npos);
    // One character more than the 80 that are allowed.
    EXPECT_NE(run("CHANGE", std::string(81, 'A')).find("up to 80 characters"), std::string::npos);
    EXPECT_TRUE(available());
    testing::write_file("TEXT.VQN", "this is no results file");
    EXPECT_NE(run("CHANGE", "TEXT").find("File name = TEXT.VQN"), std::string::npos);
    EXPECT_FALSE(available());
    EXPECT_TRUE(current_mesh().elements().empty());
    // PANEL was refused above as no change. Now that no model is available, the same name is read
    // again.
    EXPECT_NE(run("CHANGE", "PANEL").find("Completed"), std::string::npos); // the stored one can be opened again
    EXPECT_TRUE(available());
}

// Either the whole model is there or it is not available at all. The loop fills the database with
// more and more sections before the import, so that the room ends at different places. It needs a
// new database in each round and therefore does without the fixture.
TEST(ImportWithoutRoom, MakesNoHalfModelAvailable) {
    // With fewer and fewer words left, it ends in each step.
    int read = 0;
    int refused = 0;
    for (int others = 0; others < 400; others += 3) {
        SCOPED_TRACE(others);
        testing::ReadModel database(32768);
        const std::array values = {.2F, .02F, .02F, 1.F, 1.F, 0.F, 0.F};
        int status = 0;
        for (int n = 0; n < others; ++n) MANSEC("CREATE", "N" + std::to_string(n), "GBARM", 30, 7, values, status);
        DSSAVE(status);
        // Drops what creating the sections has told, so that the counts below are of the import
        // alone.
        database.messages();
        database.read(sample_panel());
        bool available = false;
        VALVQN("INQUIRE", available);
        ++(available ? read : refused);
        const std::string told = database.messages();
        // A failure is told exactly once, not again by each step that it passes on its way out.
        EXPECT_EQ(testing::count(told, "Failed to ALLOCATE"), available ? 0 : 1) << told;
        EXPECT_EQ(testing::count(told, "ERROR occurred during read of VQN-file"), available ? 0 : 1);
    }
    // Both outcomes must occur, or the loop has not crossed the limit and proves nothing.
    EXPECT_GT(read, 0);
    EXPECT_GT(refused, 0);
}

// Without a hierarchy the superelement gets type 1 and index 1, and its reference is the number of
// the result set, here 4.
TEST_F(Import, ReadsAFileWithoutHierarchy) {
    ResultsFileWriter file;
    file.result_set(4);
    sample_panel().write(file);
    file.save("SINGLE.VQN");
    run("OPEN", "SINGLE");
    EXPECT_EQ(types_and_indices(), (std::vector<std::vector<int>>{{1, 1}}));
    EXPECT_EQ(column("SUP.HIE"), std::vector{4});
    EXPECT_EQ(records_in("ELE"), 88);
}

// The types and indices stand in the last result set, after the data they describe. If they were
// not applied to what was read before, the two panels would not come out as type 5 with indices 1
// and 2.
TEST_F(Import, FindsAHierarchyThatStandsBehindItsSuperelements) {
    ResultsFileWriter file;
    for (const int reference : {2, 3}) {
        file.result_set(reference);
        sample_panel().write(file);
    }
    file.result_set(1);
    file.group("HIERARCH", 1);
    file.record({1, 9, 1, 0, 0, 0, 2, 2, 3});
    file.record({2, 5, 1, 1, 0, 0, 0});
    file.record({3, 5, 2, 1, 0, 0, 0});
    file.save("BEHIND.VQN");
    run("OPEN", "BEHIND");
    EXPECT_EQ(types_and_indices(), (std::vector<std::vector<int>>{{5, 1}, {5, 2}}));
    EXPECT_EQ(records_in("ELE"), 176);
}

// No resultcases, sections, materials or sets is no error: the import completes and the model is
// available.
TEST_F(Import, ReadsAModelWithoutAnythingElse) {
    ResultsFileWriter file;
    file.result_set(1);
    sample_panel().write_structure(file);
    file.save("BARE.VQN");
    EXPECT_NE(run("OPEN", "BARE").find("Completed reading MIRTO results file"), std::string::npos);
    EXPECT_TRUE(available());
    EXPECT_EQ(records_in("ELE"), 88);
    EXPECT_EQ(records_in("RES") + records_in("SEC") + records_in("MAT") + records_in("DM"), 0);
}

// Superelements 2 and 3 have the same type and no index, so 1 and 2 are given to them in their
// order. The node counts of 12 and 10001 try the width of the descriptive text.
TEST_F(Import, DescribesSuperelementsOfEverySize) {
    ResultsFileWriter file;
    file.result_set(1);
    file.group("HIERARCH", 1);
    file.record({1, 9, 1, 0, 0, 0, 3, 2, 3, 4});
    file.record({2, 4, 0, 1, 0, 0, 0}); // without an index
    file.record({3, 4, 0, 1, 0, 0, 0});
    file.record({4, 0, 0, 1, 0, 0, 0}); // no superelement of the model, and without data
    for (const int reference : {2, 3}) {
        file.result_set(reference);
        file.group("GNODE", 31);
        for (int n = 1; n <= (reference == 2 ? 12 : 10001); ++n) file.record({n + 0.0, n + 0.0, 6, 123456});
    }
    file.save("LARGE.VQN");
    constexpr const char* note = "2 new superelement indices were imposed for s.el. type:      4";
    EXPECT_NE(run("OPEN", "LARGE").find(note), std::string::npos);
    EXPECT_EQ(types_and_indices(), (std::vector<std::vector<int>>{{4, 1}, {4, 2}}));
    NamedField text("SUP.TEXT");
    const std::vector<int> records = text.records();
    EXPECT_EQ(text.text<72>(records[0]), "Elements:    0,    Nodes:   12");
    // The count 12 stands right-aligned in five columns. 10001 would fill them, so the text grows
    // by one to keep the blank before it.
    EXPECT_EQ(text.text<72>(records[1]), "Elements:    0,    Nodes: 10001");
    reopen_results_file(); // as at the next start
    EXPECT_EQ(database.messages().find(note), std::string::npos);
}

TEST_F(Import, GivesResultcasesTheUsualLimitStateOfTheCode) {
    NamedField name("RES.NAME"), limit_state("RES.LIM");
    const char* mode = "OPEN";
    for (const auto& [code, usual] : {std::pair("API", "STORM"), std::pair("NPD", "ULS"), std::pair("HKV", "E-ULS")}) {
        int status = 0;
        CURCOD(Access::store, code, status);
        // Resultcases of the round before are deleted, so that those of this file are made anew
        // under the code just stored and don't keep the limit state of the former one.
        for (const int record : name.records()) DEDREC(name.table(), record);
        sample_panel().save(std::string(code) + ".VQN");
        const std::string told = run(mode, code);
        ASSERT_NE(name.find("1"), -1) << told;
        EXPECT_EQ(limit_state.text<6>(name.find("1")), usual);
        mode = "CHANGE";
    }
}

TEST_F(Import, KeepsThePartsOfAComplexCombination) {
    ResultsFileWriter file;
    file.result_set(1);
    sample_panel().write_structure(file);
    file.group("RDRESREF", 21);
    file.record({1, 1, 7, 102, 1}); // a combination of forced harmonic cases, complex
    file.record({2, 1, 3, 2, 1});
    file.group("RDRESCMB", 21);
    // Resultcase 1 has one part: number 2, with the factor 1.5 and a phase of pi. The part is
    // stored by its name 3, and the phase in degrees, as 180.
    file.record({1, 0, 1, 2, 1.5, 3.14159265});
    file.save("WAVES.VQN");
    run("OPEN", "WAVES");
    EXPECT_EQ(resultcases(), "7=1 +3*1.5\n3=2\n");
    const int record = NamedField("RES.NAME").find("7");
    EXPECT_NEAR(NamedField("RES.CPH").first_reals<1>(record)[0], 180, 1e-3);
    EXPECT_EQ(NamedField("RES.CALC").integer(record), 2);
    EXPECT_EQ(NamedField("RES.CPLX").integer(record), 1);
    NamedField text("RES.TEXT");
    EXPECT_EQ(text.text<72>(record), "FORCED HARMONIC (FE-resultcase)");

    // Resultcases of the same names from an analysis of another type; the user has described one.
    text.put(record, "waves from ahead");
    sample_panel().save("STILL.VQN");
    // Resultcase 3 is on both files, and its text follows the new analysis. Resultcase 7 is not on
    // this one; its record remains, with the user's words.
    run("CHANGE", "STILL");
    EXPECT_EQ(text.text<72>(NamedField("RES.NAME").find("3")), "LINEAR ANALYSIS (FE-resultcase)");
    EXPECT_EQ(text.text<72>(record), "waves from ahead");
}

// Set 1 is spread over two records that are to be joined. Element 5 stands in both and counts
// once, and 99 is dropped.
TEST_F(Import, TakesElementSetsOfSeveralRecords) {
    ResultsFileWriter file;
    file.result_set(1);
    sample_panel().write_structure(file);
    file.group("GSETMEMB", 3);
    file.record({1, 1, 2, 0, 5, 6, 99}); // there is no element 99
    file.record({1, 2, 2, 0, 7, 5});
    file.record({2, 1, 1, 0, 1, 2, 3}); // of nodes
    // The name of this set has more than eight characters, so the set is stored as S3, after its
    // number.
    file.record({3, 1, 2, 0, 8});
    file.record({4, 1, 2, 0, 9}); // without a name
    file.text_group("TDSETNAM");
    file.text_record(1, "deck");
    file.text_record(2, "edge");
    file.text_record(3, "all of the deck");
    file.save("SETS.VQN");
    EXPECT_NE(run("OPEN", "SETS").find("Missing name for set number 4, set will not be stored."), std::string::npos);
    std::string all;
    NamedField name("SET.NAM"), internal("ELE.INT");
    for (const int set : name.records()) {
        all += name.text<8>(set).view();
        for (const int element : objects_of_set(set)) all += " " + std::to_string(internal.integers(element)[1]);
        all += "\n";
    }
    EXPECT_EQ(all, "      S3 8\n    DECK 5 6 7\n");
}

// Sections with the same geometry number in two superelements must not be mixed up. The values
// tell where they come from: the area is 10 * set + geometry, and a tenth of that is the first
// dimension, so 1/6 shows 16 twice and 2/7 shows 27 twice.
TEST_F(Import, GivesEachSectionItsOwnDimensions) {
    ResultsFileWriter file;
    file.result_set(1);
    file.group("HIERARCH", 1);
    file.record({1, 4, 1, 1, 0, 0, 1, 2});
    file.record({2, 5, 1, 1, 0, 0, 0});
    for (const int set : {1, 2}) {
        if (set == 2) file.result_set(2);
        file.group("GBEAMG", 20);
        for (const int geometry : {5, 6, 7}) file.record({1.0 * geometry, 0, 10.0 * set + geometry, 0.5});
        file.record({7, 0, 99, 99}); // the first one of a number counts
        file.group("GBOX", 20);
        file.record({7, set + 0.7, 0.02, 0.02, 0.02, 0.3});
        file.record({7, 99, 99});
        // Only the first superelement gets specific dimensions for geometry 6, so SEC-2 is a
        // GIORH, while SEC-5 remains a GBEAMG with a 0 for its first dimension.
        if (set == 1) file.group("GIORH", 20);
        if (set == 1) file.record({6, 1.6, 0.01, 0.2, 0.02, 0.2, 0.02});
    }
    file.save("SECTIONS.VQN");
    run("OPEN", "SECTIONS");
    std::string all;
    NamedField name("SEC.NAME"), reference("SEC.REF"), type("SEC.TYP"), general("SEC.PAR1"), specific("SEC.PAR2");
    for (const int record : name.records())
        all += name.text<8>(record).str() + " " + std::to_string(reference.integers(record)[0]) + "/" +
               std::to_string(reference.integers(record)[1]) + " " + type.text<8>(record).str() + " " +
               std::to_string(std::lround(general.reals(record)[1])) + " " +
               std::to_string(std::lround(10 * specific.first_reals<1>(record)[0])) + "\n";
    EXPECT_EQ(all, "SEC-1 1/5 GBEAMG 15 0\nSEC-2 1/6 GIORH 16 16\nSEC-3 1/7 GBOX 17 17\n"
                   "SEC-4 2/5 GBEAMG 25 0\nSEC-5 2/6 GBEAMG 26 0\nSEC-6 2/7 GBOX 27 27\n");
    // Elements of a file without them find none, until a file has them again.
    sample_panel().save("PANEL.VQN");
    run("CHANGE", "PANEL");
    // The records stay in the database, but an element of geometry 6 must not find one that the
    // open file lacks.
    EXPECT_EQ(section_on_file(1, 6), std::vector<float>());
    run("CHANGE", "SECTIONS");
    EXPECT_EQ(section_on_file(1, 6).at(1), 16);
    // The six sections found again, plus the one of the panel.
    EXPECT_EQ(records_in("SEC"), 7);
}

// A name has room for eight characters: SEC- and four digits. For 10001 the hyphen gives way,
// SEC10001, so that no digit is lost and names stay different.
TEST_F(Import, NamesMoreSectionsAndMaterialsThanFourDigitsCount) {
    ResultsFileWriter file;
    file.result_set(1);
    sample_panel().write_structure(file);
    file.group("GBEAMG", 20);
    for (int geometry = 1; geometry <= 10001; ++geometry) file.record({1.0 * geometry, 0, 0.5});
    file.group("MISOSEL", 20);
    for (int material = 1; material <= 10001; ++material) file.record({1.0 * material, 2.1e11, 0.3});
    file.save("MANY.VQN");
    run("OPEN", "MANY");
    EXPECT_EQ(NamedField("SEC.REF").integers(NamedField("SEC.NAME").find("SEC10001"))[1], 10001);
    EXPECT_EQ(NamedField("MAT.REF").integers(NamedField("MAT.NAME").find("MAT10001"))[1], 10001);
    reopen_results_file();
    // Reopening has to recognise all the long names; otherwise records would be added.
    EXPECT_EQ(records_in("SEC") + records_in("MAT"), 2 * 10001);
}

// Numbers of materials can change from file to file, so a material is known again by its name. The
// user's strength outlasts the change, and even a file that lacks the material.
TEST_F(Import, KnowsMaterialsByTheirNames) {
    // Each: number, yield strength, name on the file
    struct Material {
        double number, yield;
        const char* name;
    };
    const auto write = [](const char* name, const std::vector<Material>& materials) {
        ResultsFileWriter file;
        file.result_set(1);
        sample_panel().write_structure(file);
        file.group("MISOSEL", 20);
        for (const Material& m : materials) {
            if (m.yield > 0)
                file.record({m.number, 2.1e11, 0.3, 7850, 0, 0, 1, m.yield});
            else
                file.record({m.number, 2.1e11, 0.3, 7850}); // too short to tell its strength
        }
        file.text_group("TDMATER");
        for (const Material& m : materials) file.text_record(static_cast<int>(m.number), m.name);
        file.save(name);
    };
    const auto strengths = [] {
        std::string all;
        NamedField name("MAT.NAME"), values("MAT.PAR"), reference("MAT.REF");
        for (const int record : name.records())
            all += name.text<8>(record).str() + " " + std::to_string(reference.integers(record)[1]) + " " +
                   std::to_string(std::lround(values.first_reals<3>(record)[2] / 1e6F)) + "\n";
        return all;
    };
    write("FIRST.VQN", {{1, 3.55e8, "s355"}, {2, 2.35e8, "s235"}, {3, 0, "s355"}, {4, 3.15e8, "much too long"}});
    run("OPEN", "FIRST");
    // Names are stored in capitals. Material 3 finds S355 taken and material 4 has too long a
    // name, so both get made-up ones, MAT-1 and MAT-2. A material without a strength gets 340.
    EXPECT_EQ(strengths(), "S355 1 355\nS235 2 235\nMAT-1 3 340\nMAT-2 4 315\n");
    // The numbers of two have changed places, and one has another strength.
    write("SECOND.VQN", {{1, 2.35e8, "s235"}, {2, 3.9e8, "s355"}, {3, 0, "s355"}, {4, 3.15e8, "much too long"}});
    const std::string told = run("CHANGE", "SECOND");
    EXPECT_EQ(told.find("greater than 8 characters"), std::string::npos) << told; // it was told when it came
    // The records keep their places while the numbers in them change: S355 now refers to 2. Its
    // strength follows the file to 390, as the user has not touched it yet.
    EXPECT_EQ(strengths(), "S355 2 390\nS235 1 235\nMAT-1 3 340\nMAT-2 4 315\n");
    // No element finds those that the next file lacks. When one has them again, they keep the user's strength.
    NamedField values("MAT.PAR");
    const int s355 = NamedField("MAT.NAME").find("S355");
    std::vector<float> changed = values.reals(s355);
    changed[2] = 3.2e8F;
    values.put(s355, changed);
    write("THIRD.VQN", {{1, 2.35e8, "s235"}});
    run("CHANGE", "THIRD");
    EXPECT_EQ(material_on_file(1, 2), std::vector<float>());
    EXPECT_EQ(material_on_file(1, 3), std::vector<float>());
    run("CHANGE", "SECOND");
    EXPECT_EQ(strengths(), "S355 2 320\nS235 1 235\nMAT-1 3 340\nMAT-2 4 315\n");
    // The database shows the user's 320, but the values of the file can still be asked for and
    // give 390.
    EXPECT_EQ(material_on_file(1, 2), (std::vector{2.1e11F, 0.3F, 3.9e8F}));
}

TEST_F(Import, NamesMaterialsThatGetAStrength) {
    SampleModel panel = sample_panel();
    panel.elements[0].mild = true;
    // The first word of a record is its length, so record[1] is the number: only material 1 is
    // changed, and any other keeps its strength.
    panel.damage = [](const std::string& group, std::vector<double>& record) {
        if (group == "MISOSEL" && record[1] == 1) record[7] = 0;
    };
    panel.save("PANEL.VQN");
    // Only the material that got the assumed 3.4E8 is named, and only when it is new, not at each
    // start.
    constexpr const char* named = "no yield strength on the results file:\n          S355\n";
    EXPECT_NE(run("OPEN", "PANEL").find(named), std::string::npos);
    EXPECT_NEAR(NamedField("MAT.PAR").reals(NamedField("MAT.NAME").find("S355"))[2], 3.4E8F, 1E3F);
    reopen_results_file(); // as at the next start
    EXPECT_EQ(database.messages().find("yield strength"), std::string::npos);
}

TEST_F(Import, LeavesOutADamagedElementAndSaysSo) {
    sample_panel().save("PANEL.VQN");
    std::ifstream in("PANEL.VQN", std::ios::binary);
    std::string content(std::istreambuf_iterator<char>(in), {});
    // The record of element 5: its length, external and internal number, type, a 0 and the first node
    const std::array<float, 5> element = {9, 5, 5, 24, 0};
    const std::string_view bytes(reinterpret_cast<const char*>(element.data()), sizeof element);
    const std::size_t at = content.find(bytes);
    ASSERT_NE(at, std::string::npos);
    // Overwrites the four bytes of the length with 0. The elements behind it must still be read,
    // so 87 of 88 remain and element 6 is found.
    content.replace(at, 4, 4, '\0');
    testing::write_file("DAMAGED.VQN", content);
    const std::string told = run("OPEN", "DAMAGED");
    EXPECT_NE(told.find("1 damaged record(s) on the results file left out: GELMNT1"), std::string::npos) << told;
    EXPECT_NE(told.find("Completed"), std::string::npos);
    EXPECT_EQ(records_in("ELE"), 87);
    EXPECT_EQ(current_mesh().find_element(0, 5), -1);
    EXPECT_NE(current_mesh().find_element(0, 6), -1);
}

TEST_F(Import, LeavesOutSectionsAndMaterialsThatLackAValue) {
    int file = 0;
    // Positions count from 1 with the length as the first word. Two positions, each tried in two
    // ways, give four files; the first is opened and the others replace it.
    for (const auto& [of_section, of_material] : {std::pair<std::size_t, std::size_t>{5, 4}, {6, 9}})
        for (const bool ends : {false, true}) { // before the value, or no number stands there
            SCOPED_TRACE(++file);
            SampleModel model = sample_panel();
            model.damage = [&](const std::string& group, std::vector<double>& record) {
                if (group != "GLSEC" && group != "MISOSEL") return;
                const std::size_t value = group == "GLSEC" ? of_section : of_material;
                record[value - 1] = NAN;
                if (!ends) return;
                record.resize(value - 1);
                // The length is set to match the shortened record, so that the record is whole and
                // merely lacks its last values, and the records behind it are still found.
                record[0] = static_cast<double>(record.size());
            };
            const std::string name = "LACKS" + std::to_string(file);
            model.save(name + ".VQN");
            const std::string told = run(file == 1 ? "OPEN" : "CHANGE", name);
            for (const char* group : {"GLSEC", "MISOSEL"})
                EXPECT_NE(told.find(std::string("1 damaged record(s) on the results file left out: ") + group),
                          std::string::npos)
                    << told;
            EXPECT_EQ(records_in("SEC"), 0);
            EXPECT_EQ(records_in("MAT"), 0);
        }
}

// The name is the load case followed by letters for the run, none for run 1. With n = run - 1, up
// to 26 gives one letter: run 27 is Z. Above that the first letter is n / 26, with 1 as A, and the
// second n % 26, with 0 as A: run 53 has n = 52, so 2 and 0, BA.
TEST_F(Import, NamesResultcasesAfterLoadCaseAndRun) {
    struct Case {
        int run, load_case, analysis;
        const char* name;
        int status;
    };
    for (const Case& c : {Case{1, 12, 0, "12", 0},
                          {2, 12, 0, "12A", 0},
                          {27, 12, 0, "12Z", 0},
                          {28, 1, 0, "1AB", 0},
                          {52, 1, 0, "1AZ", 0},
                          {53, 1, 0, "1BA", 0},
                          {676, 1, 0, "1YZ", 0},
                          {677, 1, 0, "", -3},
                          {1, 999999, 9, "999999", 0},
                          {1, 1000000, 0, "", -2},
                          {2, 100000, 0, "", -2},
                          {1, 1, 10, "", -1}}) {
        Text<8> name;
        Text<72> text;
        int status;
        RESNAM(c.run, c.load_case, c.analysis, name, text, status);
        // On a refusal the name is blank: -3 is for a run beyond 676, -2 for a load case with too
        // many digits and -1 for analysis 10. Six digits pass for run 1, but 100000 is refused for
        // run 2, which needs a letter as well.
        EXPECT_EQ(name, c.name) << c.run;
        EXPECT_EQ(status, c.status) << c.run;
    }
}

} // namespace
} // namespace quav
