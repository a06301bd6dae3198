/*
 * Runs the whole program against a sample results file, puts a changed one in its place, and
 * compares what the next runs print with a database made straight from the changed file. The text
 * constants are pieces of command input; run joins them with EXIT and names the database, while
 * count and has search the captured screen. State passes from run to run only through the files in
 * a test's folder, so a results file must be saved before the run that reads it, and a NEW run
 * must come before the OLD runs that continue its database.
 */
#include "femodel/samples.h"
#include "shell/testing.h"

#include <filesystem>
#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <string>

// An engineer runs the analysis again and goes on with the same database. Either the usage factors are those of a new
// database, or the program says which assembly is not of the results file, and what to do.

using quav::testing::printed_usage_factors;
using quav::testing::run_program;
using quav::testing::sample_panel;
using quav::testing::SampleModel;
using quav::testing::SamplePanel;

namespace {

// The node corners are given in threes whose last number is the node: 1, 9, 81 and 73 go round the
// field. The text ends with a newline, as all command pieces must, because the next piece is
// simply appended and would otherwise continue the last line.
const std::string create = R"(CREATE ASSEMBLY-OF-CAPACITY-MODELS DECK NODES 1 1 1 1 1 9 1 1 81 1 1 73
GIRDERS AUTOMATIC STIFFENERS AUTOMATIC PLATES AUTOMATIC MATERIALS AUTOMATIC
)";
const std::string make_loads = "CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC ALL\n";
const std::string check = "RUN CODE-CHECK-ANALYSIS\nPRINT CODE-CHECK-RESULTS SUMMARY\n";

// Expected wording of the two different troubles. An assembly that no longer fits the file has to
// be deleted and created again; loads that are out of date only need the load command.
const std::string other_assembly = "These assemblies are not those of the open results file";
const std::string old_loads = "These loads are out of date";

// The defaults continue the database HULL, so a call with commands alone is the engineer's next
// run. EXIT is put directly behind the commands, which therefore have to end with a newline.
quav::testing::ProgramResult run(const std::string& commands, const std::string& status = "OLD",
                                 const std::string& name = "HULL") {
    return run_program({"-L", "/STATUS=" + status, "/NAME=" + name}, commands + "EXIT\n");
}
// Gives the reference values. It reads PANEL.VQN as it is at the moment of the call, so call it
// after the changed model is saved; the name FRESH keeps the database HULL out of it.
std::map<std::string, std::string> of_new_database() {
    const auto result = run("READ VQN-DIRECT-ACCESS '' PANEL\n" + create + make_loads + check, "NEW", "FRESH");
    return printed_usage_factors(result.screen);
}
// The search goes on one character behind each hit, so overlapping hits count too: "aa" is found
// twice in "aaa". An empty part would count size + 1 times, and the loop still ends there.
int count(const std::string& text, const std::string& part) {
    int found = 0;
    for (std::size_t at = text.find(part); at != std::string::npos; at = text.find(part, at + 1)) ++found;
    return found;
}
bool has(const std::string& text, const std::string& part) {
    return text.find(part) != std::string::npos;
}

} // namespace

// Every row changes one thing in the sample model and goes through the same steps: old database
// with the new file, then the cure the program advises, then a last run that must be silent.
TEST(NewAnalysis, IsNeverCheckedWithWhatTheFormerOneHad) {
    struct Case {
        const char* name;
        std::function<void(SampleModel&)> change;
        const char* part;
        // Typed as a literal so that the reference itself is checked. If the change did not reach
        // the results at all, the old and the new database would agree and the comparison alone
        // would notice nothing.
        const char* factor;          ///< of a new database
        // Resultcases and assembly as the warning lists them. Null selects the other branch below,
        // where the assembly itself has to be made again.
        const char* loads = nullptr; ///< that are out of date; none: it is another assembly
    };
    const Case cases[] = {
        {"thinner plates", [](SampleModel& m) { m.thicknesses[0] = 0.010; }, "DECKP1.1 10", "1.44"},
        {"weaker steel",
         [](SampleModel& m) {
             for (auto& element : m.elements) element.mild = true;
         },
         "DECKP1.1 10", "1.23"},
        {"smaller stiffeners",
         [](SampleModel& m) {
             m.sections[0].dimensions[0] = 0.15;
             m.sections[0].dimensions[1] = 0.008;
         },
         "DECKS1.1 1", "1.11"},
        {"a longer field",
         [](SampleModel& m) {
             // Only the first coordinate is stretched. The corner nodes keep their numbers, so the
             // same create command is accepted for the longer field.
             for (auto& node : m.nodes) node[0] *= 1.25;
         },
         "DECKS1.1 1", "0.85"},
        {"another combination",
         [](SampleModel& m) {
             // Only the factors of the combination change, so the warning names resultcase 10
             // alone. The rows that change loads[1] get "1 10", because the combination contains
             // resultcase 1 and goes out of date with it.
             m.loads[0].parts = {{1, 1.5}, {2, 1.0}};
         },
         "DECKP1.1 10", "1.92", "10: DECK"},
        {"higher stresses",
         [](SampleModel& m) {
             m.loads[1].stress = [](const auto&) { return std::array{-190e6, -20e6, 0.0, 30e6, 0.0, 0.0}; };
         },
         "DECKS1.1 1", "0.97", "1 10: DECK"},
        {"higher stresses in one plate",
         [](SampleModel& m) {
             // Only points whose second coordinate lies between 0.71 and 1.04 get the higher
             // stress: 0.8 gives -250e6, 0.5 gives -143.15e6. A change in one strip must be enough
             // to report the loads of the whole assembly.
             m.loads[1].stress = [](const auto& at) {
                 return std::array{at[1] > 0.71 && at[1] < 1.04 ? -250e6 : -143.15e6, -20e6, 0.0, 30e6, 0.0, 0.0};
             };
         },
         "DECKP1.2 1", "0.99", "1 10: DECK"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const quav::testing::TemporaryFolder folder;
        sample_panel().save("PANEL.VQN");
        // HULL has to be finished with the former PANEL.VQN before the changed model is saved over
        // it.
        EXPECT_EQ(run("READ VQN-DIRECT-ACCESS '' PANEL\n" + create + make_loads + check, "NEW").status, 0);
        // A new sample for each row, so that changes do not add up from one row to the next.
        SampleModel changed = sample_panel();
        c.change(changed);
        changed.save("PANEL.VQN");
        const auto fresh = of_new_database();
        EXPECT_EQ(fresh.at(c.part), c.factor);

        // Told at each start, to whoever checks, and below the tables.
        const std::string& heading = c.loads != nullptr ? old_loads : other_assembly;
        // The names stand on a line of their own, indented by ten places in the warning and by
        // three in the note, so the two texts cannot be counted for each other.
        const std::string names = c.loads != nullptr ? c.loads : "DECK";
        const std::string warning = "WARNING: " + heading + ":\n          " + names + "\n";
        const std::string note = "NOTE!!  " + heading + ":\n   " + names + "\n";
        // Checks without making new loads. The run still ends with status 0: relying on old loads
        // is reported but is no failure.
        const auto relied = run(check);
        EXPECT_EQ(count(relied.screen, warning), 2) << relied.screen;
        EXPECT_EQ(count(relied.screen, note), 1) << relied.screen;
        EXPECT_EQ(relied.status, 0);

        // The same check with the load command before it. For loads out of date that is the whole
        // cure, and all the printed factors must equal those of the new database.
        const auto loaded = run(make_loads + check);
        if (c.loads != nullptr) {
            EXPECT_EQ(printed_usage_factors(loaded.screen), fresh);
        } else {
            // The load command is one more place that has to warn, and each of the three warnings
            // must be followed directly by the line that no new loads are made.
            EXPECT_EQ(count(loaded.screen, warning + "       They get no new loads."), 3) << loaded.screen;
            // The assembly is deleted first because it is created again under the same name, this
            // time from the changed file.
            const auto mended = run("DELETE ASSEMBLY-OF-CAPACITY-MODELS DECK\n" + create + make_loads + check);
            EXPECT_EQ(printed_usage_factors(mended.screen), fresh) << mended.screen;
        }
        // A run of its own, so it also proves that the cure was stored in the database and not
        // merely known to the run that applied it.
        EXPECT_EQ(count(run(check).screen, heading), 0);
    }
}

// Here file and assembly change while the program is running. What it remembers of the former
// stresses, fields or axes must not show in the loads it makes afterwards, which have to equal
// those of a database that never saw the former state.
TEST(NewAnalysis, OfTheSameRunLeavesNothingOfTheFormerOne) {
    // Takes four corners of three coordinates each. The field is found by place and not by node
    // number, which lets the half field take the place of the whole one under the same name.
    const auto create_at = [](const std::string& corners) {
        return "CREATE ASSEMBLY-OF-CAPACITY-MODELS DECK ARBITRARY " + corners +
               "\nGIRDERS AUTOMATIC STIFFENERS AUTOMATIC PLATES AUTOMATIC MATERIALS AUTOMATIC\n";
    };
    const std::string whole = create_at("0 0 0 4 0 0 4 2.4 0 0 2.4 0");
    const std::string half = create_at("1 0 0 3 0 0 3 2.4 0 1 2.4 0");
    const std::string delete_it = "DELETE ASSEMBLY-OF-CAPACITY-MODELS DECK\n";
    // Replaces the results file behind the running program's back, by a system command between two
    // of its own commands.
    const std::string write_anew = "!cp NEW.VQN PANEL.VQN\n";
    const auto load = [](SampleModel& m) {
        m.loads[0].stress = [](const auto& at) { return std::array{-30e6, -120e6 - 1e8 * at[2], 0.0, 0.0, 0.0, 0.0}; };
    };
    const auto turn = [](SampleModel& m) { m.turned = 60; };
    struct Case {
        const char* name;
        std::string between; ///< the loads and the next ones
        std::string created; ///< in a new database
        std::function<void(SampleModel&)> change = [](SampleModel&) {};
    };
    // In the last row the whole field is created again on the former file, deleted, and created a
    // third time after the copy. Leftovers of two former assemblies are then there to be mistaken
    // for the new one.
    const Case cases[] = {
        {"higher stresses", write_anew, whole, load},
        {"the same field again", delete_it + whole, whole},
        {"another field in its place", delete_it + half, half},
        {"results in other axes", write_anew, whole, turn},
        {"results at other points, too", write_anew, whole, [](SampleModel& m) { m.middle_points = true; }},
        {"the same field with results in other axes", delete_it + whole + delete_it + write_anew + whole, whole, turn},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        const quav::testing::TemporaryFolder folder;
        SampleModel girder = quav::testing::sample_girder();
        // The product of the first two coordinates makes the stress differ over the field: at (2,
        // 1, 0) it is -80e6 - 4e7 = -120e6, at the origin -80e6. With an even stress, loads taken
        // from the wrong place would look right.
        girder.loads[0].stress = [](const auto& at) { // in each place another one
            return std::array{-30e6, -80e6 - 2e7 * at[0] * at[1] - 1e8 * at[2], 0.0, 0.0, 0.0, 0.0};
        };
        // PANEL.VQN is saved before the change and NEW.VQN after it. In rows without a change both
        // hold the same model and only the commands differ.
        girder.save("PANEL.VQN");
        c.change(girder);
        girder.save("NEW.VQN");
        // Returns the report from the last heading of DECKG1 on, so that commands and messages
        // before the final print do not take part in the comparison. Without that heading it
        // returns "none" and the screen, which shows the cause when the test fails.
        const auto loads_of = [&](const char* file, const std::string& commands, const char* database) {
            const std::string screen = run("READ VQN-DIRECT-ACCESS '' " + std::string(file) + "\n" + commands +
                                               make_loads + "PRINT LOAD-ON-CAPACITY-MODEL ALL ALL\n",
                                           "NEW", database)
                                           .screen;
            const std::size_t begin = screen.rfind("Capacity Model: DECKG1\n");
            return begin == std::string::npos ? "none\n" + screen : screen.substr(begin);
        };
        // This must run first and from NEW.VQN, because the run on HULL may copy over PANEL.VQN.
        const std::string fresh = loads_of("NEW", c.created, "FRESH");
        // Makes sure that the reference holds loads of resultcase 1; two reports without loads
        // would be equal as well.
        EXPECT_TRUE(has(fresh, "\n1        S ")) << fresh;
        EXPECT_EQ(loads_of("PANEL", whole + make_loads + c.between, "HULL"), fresh);
    }
}

// One starting database meets many results files. Each row tells which texts must appear and which
// must be absent from the last check, so both a missing warning and a needless one fail.
TEST(NewAnalysis, TellsOfTheFileInUseAndOfNothingElse) {
    const quav::testing::TemporaryFolder folder;
    const std::string by_coordinates = "ARBITRARY 0 0 0 3.2 0 0 3.2 2.8 0 0 2.8 0\n";
    const std::string found = "GIRDERS AUTOMATIC STIFFENERS AUTOMATIC PLATES AUTOMATIC MATERIALS AUTOMATIC\n";
    const std::string typed = "GIRDERS NONE STIFFENERS NONE PLATES MANUAL 0.015 MATERIALS MANUAL S355\n";
    SampleModel ship = sample_panel({.beyond = 2}); // the deck is a part of it
    ship.thicknesses.push_back(0.012);
    ship.save("SHIP.VQN");
    SampleModel more = ship;
    // A copy of loads[1] under the new number 7 adds a resultcase and leaves the others alone, so
    // it must cause no warning.
    more.loads.push_back(more.loads[1]);
    more.loads.back().load_case = 7;
    more.save("MORE.VQN");
    SampleModel pressed = ship;
    pressed.loads[1].pressure = 2e4;
    pressed.save("PRESSED.VQN");
    SampleModel fewer = ship;
    // Takes away the last load case, number 3. The next file loses the first entry instead, which
    // is the combination 10.
    fewer.loads.pop_back();
    fewer.save("FEWER.VQN");
    SampleModel uncombined = ship;
    uncombined.loads.erase(uncombined.loads.begin());
    uncombined.save("UNCOMB.VQN");
    SampleModel extended = ship;
    // The combination gets 0.5 times load case 3 in addition, so loads made while that case was
    // lacking are out of date.
    extended.loads[0].parts.emplace_back(3, 0.5);
    extended.save("EXTENDED.VQN");
    SampleModel small = ship;
    small.sections[0].dimensions[0] = 0.2;
    small.save("SMALL.VQN");
    // From here on ship itself is changed and each save keeps the changes before it: THIN.VQN also
    // has the geometry of CORNER.VQN and the bending of LOADED.VQN. A change put in between
    // reaches all the files saved after it. Element 0 must lie outside both assemblies, since its
    // change is expected to cause no warning.
    ship.elements[0].geometry = 2;
    ship.save("CORNER.VQN");
    ship.loads[1].bending = 2e7;
    ship.save("LOADED.VQN");
    ship.thicknesses = {0.010, 0.012};
    ship.save("THIN.VQN");
    ship.loads[2].bending = 2e7;
    ship.save("BENT.VQN");
    // Made from a new sample and not from ship, so it has none of the changes collected above.
    sample_panel({.columns = 10}).save("OTHER.VQN");
    ship.yield = 3.15e8;
    ship.save("WEAK.VQN");
    // Node 0 ends half a unit lower and all the others half a unit higher, so the move is not the
    // same for the whole model. The assembly TYPED is given by node numbers and must still get its
    // loads.
    ship.nodes[0][0] -= 1;
    for (auto& node : ship.nodes) node[0] += 0.5;
    ship.save("MOVED.VQN");
    // SHIP.VQN was saved before ship itself was changed, so this copy keeps the first state. Rows
    // overwrite SHIP.VQN and get it back from here.
    std::filesystem::copy("SHIP.VQN", "FIRST.VQN");
    // DECK takes its properties from the file, TYPED has them typed. The rows need both: a new
    // file can make DECK another assembly, while typed members keep what they were given and only
    // their loads grow old.
    const auto begin =
        run("READ VQN-DIRECT-ACCESS '' SHIP\nCREATE ASSEMBLY-OF-CAPACITY-MODELS DECK " + by_coordinates + found +
                "CREATE ASSEMBLY-OF-CAPACITY-MODELS TYPED NODES 1 1 29 1 1 37 1 1 141 1 1 133\n" + typed + make_loads +
                check,
            "NEW");
    ASSERT_TRUE(has(begin.screen, "OK-")) << begin.screen;
    // Taken after the run has ended and closed the database, so that every row can start from it.
    std::filesystem::copy("HULL.MOD", "BEGIN.MOD");

    // The texts in told may stand anywhere on the screen. Those in not_told are looked for only
    // from the last check on, because many rows expect a warning first and silence after the cure.
    struct Case {
        const char* name;
        std::string commands;
        std::vector<std::string> told;
        std::vector<std::string> not_told{}; ///< by the last check
    };
    const std::string lacked = "          Not on the open file, deselect them and their sums: ";
    // TWO adds resultcases 1 and 3 and has its loads made at once. With FEWER.VQN it loses a part,
    // while 1 and 10 stay complete.
    const std::string sum = "CREATE RESULTCASE TWO 'Two' STATIC NONE COMBINATION 1 1 0 3 1 0 END\n" + make_loads;
    const std::string by_hand = "CHANGE LOAD-ON-CAPACITY-MODEL MANUAL DECKP1.1 10 FX1 -9E6 END\n";
    // Leaves only the first 30000 bytes in SHIP.VQN, like a file that an analysis is still
    // writing.
    const std::string cut = "!head -c 30000 FIRST.VQN > SHIP.VQN\n";
    // Rows often come in pairs that mark a border. With resultcases 1 and 10 both off, the last
    // check is silent; with only 1 off, 10 is still reported because it contains 1. Likewise a
    // lost resultcase 3 matters through TWO, and no longer once TWO is off, and loads typed by
    // hand for it are not called old.
    const Case cases[] = {
        {"the same", check, {}, {old_loads, other_assembly}},
        {"a copy, another scope and tolerance, a change elsewhere in the ship, a resultcase more",
         "CHANGE VQN-DIRECT-ACCESS '' FIRST\nSCOPE ELEMENT INCLUDE SUPERELEMENT 1 1\nSCOPE ELEMENT CONFIRM DEFINED\n"
         "DEFINE TOLERANCE COORDINATE 0.05\nCHANGE VQN-DIRECT-ACCESS '' CORNER\nCHANGE VQN-DIRECT-ACCESS '' MORE\n" +
             check,
         {},
         {old_loads, other_assembly}},
        {"loads of deselected resultcases",
         "CHANGE VQN-DIRECT-ACCESS '' LOADED\nSELECT RESULTCASE 1 OFF\nSELECT RESULTCASE 10 OFF\n" + check,
         {old_loads + ":\n          1 10: DECK TYPEDP1.1\n       CREATE LOAD"},
         {old_loads}},
        {"but not when a combination contains them",
         "SELECT RESULTCASE 1 OFF\nCHANGE VQN-DIRECT-ACCESS '' LOADED\n" + check,
         {old_loads + ":\n          10: DECK TYPEDP1.1\n"}},
        {"loads of deselected models",
         "SELECT CAPACITY-MODEL DECK* OFF\nCHANGE VQN-DIRECT-ACCESS '' LOADED\n" + check,
         {old_loads + ":\n          1 10: TYPEDP1.1\n"}},
        {"loads that were changed by hand",
         "CHANGE LOAD-ON-CAPACITY-MODEL MANUAL DECK* 1 FX1 -1E6 END\nCHANGE VQN-DIRECT-ACCESS '' LOADED\n" + check,
         {old_loads + ":\n          1 10: DECK TYPEDP1.1\n"}},
        {"pressures alone",
         "CHANGE VQN-DIRECT-ACCESS '' PRESSED\n" + check,
         {old_loads + ":\n          1 10: DECK TYPEDP1.1\n"}},
        {"a moment correction, whose loads from stresses the command names",
         "CHANGE VQN-DIRECT-ACCESS '' PRESSED\n" + make_loads +
             "CHANGE CAPACITY-MODEL DECKS* MOMENT-CORRECTION SHAPE FIXED-FIXED\n" + check,
         {"keep the former moments of their pressure"},
         {old_loads}},
        {"a resultcase that is gone, in a combination",
         sum + "CHANGE VQN-DIRECT-ACCESS '' FEWER\n" + check,
         {"3        is not on the results file: deselected",
          old_loads + ":\n          TWO: DECK TYPEDP1.1\n" + lacked + "3\n       CREATE LOAD"}},
        {"and selected again",
         sum + "CHANGE VQN-DIRECT-ACCESS '' FEWER\nSELECT RESULTCASE 3 ON\n" + check,
         {old_loads + ":\n          3 TWO: DECK TYPEDP1.1\n" + lacked + "3\n"}},
        {"but not while an analysis writes the file",
         sum + "!cp FEWER.VQN SHIP.VQN\n" + check + cut + check,
         {lacked + "3\n"},
         {old_loads}},
        {"a combination that is gone, and selected again",
         "CHANGE VQN-DIRECT-ACCESS '' UNCOMB\nSELECT RESULTCASE 10 ON\n" + make_loads + check,
         {"10       is not on the results file: deselected",
          old_loads + ":\n          10: DECK TYPEDP1.1\n" + lacked + "10\n"}},
        {"a combination that has a new load case more",
         "DELETE ASSEMBLY-OF-CAPACITY-MODELS ALL\nCHANGE VQN-DIRECT-ACCESS '' FEWER\n"
         "CREATE ASSEMBLY-OF-CAPACITY-MODELS DECK " +
             by_coordinates + found + make_loads + "CHANGE VQN-DIRECT-ACCESS '' EXTENDED\n" + check,
         {old_loads + ":\n          10: DECK\n       CREATE LOAD"}},
        {"and in one that is switched off",
         sum + "CHANGE VQN-DIRECT-ACCESS '' FEWER\nSELECT RESULTCASE TWO OFF\n" + check,
         {"OK-"},
         {old_loads}},
        {"loads that were typed for it",
         "DELETE ASSEMBLY-OF-CAPACITY-MODELS ALL\nCREATE ASSEMBLY-OF-CAPACITY-MODELS HAND " + by_coordinates + typed +
             "CREATE LOAD-ON-CAPACITY-MODEL MANUAL HANDP* 3 FX1 -1E6 FX2 -1E6 END\n"
             "CHANGE VQN-DIRECT-ACCESS '' FEWER\nSELECT RESULTCASE 3 ON\n" +
             check,
         {"HANDP1.1"},
         {old_loads}},
        {"a sum changed by hand, replaced, and kept by what the command advises",
         by_hand + make_loads + by_hand + "SELECT RESULTCASE 10 OFF\n" + make_loads +
             "SELECT RESULTCASE 10 ON\nPRINT LOAD-ON-CAPACITY-MODEL DECKP1.1 10\n",
         {"replaced by computed ones:\n          10: DECKP1.1\n       Give them again, and deselect their resultcases",
          "10       S   -9.000E+06"}},
        {"typed parts whose section and steel have changed",
         "CREATE MATERIAL S420 LIMITED-ELASTIC 2.1E11 0.3 4.2E8 2.52E8\n"
         "CREATE ASSEMBLY-OF-CAPACITY-MODELS HAND " +
             by_coordinates +
             "GIRDERS NONE STIFFENERS MANUAL 1 EVEN SEC-1 PLATES MANUAL 0.015 0.015\n"
             "MATERIALS MANUAL S355 S420 S355\n" +
             make_loads + check + "CHANGE MATERIAL-DATA S420 YIELD-STRESS 2.35E8\n!cp SMALL.VQN SHIP.VQN\n" + check,
         {"to those of the results file:\n          SEC-1\n"},
         {"SEC-1 SEC-2"}},
        {"a wrong file and back",
         "CHANGE VQN-DIRECT-ACCESS '' OTHER\nCHANGE VQN-DIRECT-ACCESS '' SHIP\n" + make_loads + check,
         {"Loads superseded for Resultcase 1"},
         {old_loads, other_assembly}},
        {"a file that is not there",
         "CHANGE VQN-DIRECT-ACCESS '' NOWHERE\n" + check,
         {"The results file is opened again."},
         {"has changed since"}},
        {"written again during the run",
         "!cp BENT.VQN SHIP.VQN\nRUN CODE-CHECK-ANALYSIS\n",
         {"has changed since it was opened", other_assembly}},
        {"members that were typed get their loads",
         "CHANGE VQN-DIRECT-ACCESS '' MOVED\nCREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC ASSEMBLY TYPED\n",
         {"Loads superseded for Resultcase 1"}},
        {"members that were typed keep the strength of their steel",
         "!cp WEAK.VQN SHIP.VQN\nRUN CODE-CHECK-ANALYSIS\n",
         {"Material S355     has changed on the results file", "Capacity Models keep the former value"}},
        {"CHANGE to the same name reads what was written again",
         "CHANGE VQN-DIRECT-ACCESS '' SHIP\n!cp THIN.VQN SHIP.VQN\nCHANGE VQN-DIRECT-ACCESS '' SHIP\nCREATE "
         "ASSEMBLY-OF-CAPACITY-MODELS NEW " +
             by_coordinates + found,
         {"No change specified.", "Plate Thickness : 1.0E-02"},
         {"has changed since"}},
        {"a new assembly has the thicknesses of the new file",
         "!cp THIN.VQN SHIP.VQN\nCREATE ASSEMBLY-OF-CAPACITY-MODELS NEW " + by_coordinates + found,
         {"Plate Thickness : 1.0E-02"},
         {"Plate Thickness : 1.5E-02"}},
        {"but not the stiffeners of one file and the plates of another",
         "CREATE ASSEMBLY-OF-CAPACITY-MODELS NEW " + by_coordinates +
             "GIRDERS AUTOMATIC STIFFENERS AUTOMATIC\n!cp THIN.VQN SHIP.VQN\nPLATES AUTOMATIC\n",
         {"The results file was written again after this assembly was begun.", "Assemblies deleted"},
         {"Plate Thickness"}},
        {"a tolerance of the user's stays",
         "DEFINE TOLERANCE COORDINATE 0.05\n!cp THIN.VQN SHIP.VQN\n" + check + "DEFINE TOLERANCE COORDINATE\n\n",
         {"Enter new tolerance value? /0.5E-01/"}},
        {"a confirmed scope is given up",
         "SCOPE ELEMENT INCLUDE SUPERELEMENT 1 1\nSCOPE ELEMENT CONFIRM DEFINED\n!cp OTHER.VQN SHIP.VQN\n" + check,
         {"The confirmed scope is given up"}},
        {"checks go on while an analysis writes the file", cut + check, {"OK-"}, {old_loads}},
        {"combinations alone, of the loads that there are",
         cut + make_loads,
         {"** WARNING: The results file is not available. Only combinations are made.\n",
          "Loads superseded for Resultcase 10\n"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        constexpr auto over = std::filesystem::copy_options::overwrite_existing;
        // Database and results file are both put back, since the row before may have changed
        // either of them.
        std::filesystem::copy("BEGIN.MOD", "HULL.MOD", over);
        std::filesystem::copy("FIRST.VQN", "SHIP.VQN", over);
        const std::string screen = run(c.commands).screen;
        for (const std::string& text : c.told) EXPECT_TRUE(has(screen, text)) << text << "\n" << screen;
        // The last code check announces itself with "Running ". If none ran, the whole screen is
        // searched, which makes the test stricter and not weaker.
        const std::size_t last = screen.rfind("Running ");
        const std::string checked = screen.substr(last == std::string::npos ? 0 : last);
        for (const std::string& text : c.not_told) EXPECT_FALSE(has(checked, text)) << text << "\n" << screen;
    }
    // A batch that only checks and prints does not fail because the analysis is just writing.
    quav::testing::write_file("batch.JNL", cut + check);
    // The file is whole when the program starts and is cut by the first command of the batch, so
    // the failing read happens during the run.
    std::filesystem::copy("FIRST.VQN", "SHIP.VQN", std::filesystem::copy_options::overwrite_existing);
    const auto batch = run_program({"/STATUS=OLD", "/NAME=HULL", "/FORCED-EXIT", "/COMMAND-FILE=batch"}, "");
    EXPECT_TRUE(has(batch.screen, "ERROR occurred during read of VQN-file")) << batch.screen;
    EXPECT_EQ(batch.status, 0);

    // With the results file gone, a command that needs it must name the command that points the
    // database to another place.
    std::filesystem::remove("SHIP.VQN");
    const std::string moved = run("DISPLAY MESH\n").screen;
    EXPECT_TRUE(has(moved, "Use CHANGE VQN-DIRECT-ACCESS")) << moved;
}

// The same four corners as in create, each number raised by 2000000: 73 becomes 2000073. The
// fourth plate shows that the whole field was found and not only its first part.
TEST(NewAnalysis, MayNumberNodesAsHighAsItLikes) {
    const quav::testing::TemporaryFolder folder;
    SampleModel panel = sample_panel();
    panel.external_above = 2000000;
    panel.save("PANEL.VQN");
    const std::string nodes = "NODES 1 1 2000001 1 1 2000009 1 1 2000081 1 1 2000073\n";
    const auto created = run("READ VQN-DIRECT-ACCESS '' PANEL\nCREATE ASSEMBLY-OF-CAPACITY-MODELS DECK " + nodes +
                                 "GIRDERS AUTOMATIC STIFFENERS AUTOMATIC PLATES AUTOMATIC MATERIALS AUTOMATIC\n",
                             "NEW");
    EXPECT_TRUE(has(created.screen, "Created : DECKP1.4")) << created.screen;
}
