/*
 * Builds small panels in a sample model, writes and reads their results, and checks both the loads
 * that come out and the messages told about loads that lack something. Each test alters the model
 * first, by removing elements, silencing them or setting a hook that edits the records of the
 * results file. The panel is then created and its loads are made, so the order is model, file,
 * panel, loads, messages. The fixtures share the current mesh, the named fields and the scope
 * state, so what a test sets there has to suit the checks that follow it.
 */
#include "capacity/transfer/testing.h"
#include "command/testing.h"
#include "femodel/mesh.h"
#include "model/capacitymodel.h"
#include "model/modelload.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

// Loads that cannot be made, and what the user is told of those that lack something.

namespace quav {
namespace {

using testing::expect_near;
using testing::LoadedField;
using testing::Panel;
using testing::panel_corners;
using testing::SampleModel;
using testing::type_load;
using testing::Vector;

TEST(TransferredLoads, FailWhereAShellHasNoResultsOrNoThickness) {
    for (const bool silent : {true, false}) {
        SCOPED_TRACE(silent ? "no results" : "no thickness");
        SampleModel model = testing::sample_panel();
        model.elements.push_back({40, {0, 9}, 0, 0, true}); // a spring at the edge takes no part
        // The reference is taken after the spring is appended, since adding an element may move
        // the others. Index 7 is the element that the message below calls 8: numbers start at 1.
        SampleModel::Element& shell = model.elements[7];    // the last one of the first row
        shell.silent = silent;
        // In the second round the shell keeps its results and refers to geometry 50 instead, which
        // gives it no thickness. Both rounds must end in the same messages and the same gap.
        if (!silent) shell.geometry = 50;
        LoadedField field(model);
        const std::string told = field.database.messages();
        EXPECT_TRUE(testing::shows(told, "CM: PANELP1.1       , Resultcase 1       , LOAD COULD NOT BE CREATED."))
            << told;
        EXPECT_TRUE(testing::shows(told, "WARNING: No loads created for CMA: PANEL, CM: PANELP1.1\n"
                                         "                Element 8 of superelement type 1, index 1"))
            << told;
        // A record of -1 means that there is no load. One bad shell takes the load from its own
        // plate in both resultcases, while the neighbouring plate still gets its full force.
        EXPECT_EQ(field.record("PANELP1.1", "1"), -1);
        EXPECT_EQ(field.record("PANELP1.1", "10"), -1);
        EXPECT_NEAR(field.load("PANELP1.2", "1")[fx1], -2.1473E6F, 60);

        // A typed load gives way to one from stresses only.
        type_load("CREATE", "PANELP1.1", "1", {"fx1"}, {-7});
        type_load("CHANGE", "PANELP1.2", "1", {"fx1"}, {-7});
        // The file is not read anew, so PANELP1.1 fails again because of the same shell and
        // nothing replaces its typed -7. PANELP1.2 can be made, and its -7 has to give way to the
        // former value.
        field.create_loads();
        EXPECT_EQ(field.load("PANELP1.1", "1")[fx1], -7);
        EXPECT_NEAR(field.load("PANELP1.2", "1")[fx1], -2.1473E6F, 60);
    }
}

TEST(TransferredLoads, AreToldToLackTheMomentsOfBeamsWithoutResults) {
    SampleModel model = testing::sample_panel();
    // Eight rows of eight shells come first, so the beams start at index 64 and 67 and 68 are the
    // fourth and fifth of the first stiffener's eight.
    for (const std::size_t beam : {67U, 68U}) model.elements[beam].silent = true; // in the middle of a stiffener
    LoadedField field(model);
    const std::string told = field.database.messages();
    EXPECT_TRUE(testing::shows(told, "Capacity Model PANELS1.1       , Resultcase 1")) << told;
    EXPECT_FALSE(testing::shows(told, "Capacity Model PANELS1.2")) << told;
    expect_near(field.load("PANELS1.1", "1"), {-3.0000E6F, -3.0000E6F, -3.0E5F, -3.0E5F, 4.5E5F});
    // The load is still made, with its axial forces and a bending moment of zero. The message is
    // what tells such a zero from a calculated one, so both are checked, and the next stiffener
    // must not be named.
    EXPECT_EQ(field.load("PANELS1.1", "1")[Mbend], 0);
}

TEST(TransferredLoads, AreNotMadeOfComponentsThatTheFileLacks) {
    constexpr int beam = 15;
    // Makes a hook that overwrites the code of one component in the type record numbered 1. Codes
    // start at position 2, so component 3 is changed in record[5]. The values in the file stay,
    // but are declared to be something else.
    const auto other_code = [](const char* types, std::size_t component, double code) {
        return [=](const std::string& group, std::vector<double>& record) {
            if (group == types && record[1] == 1) record[2 + component] = code;
        };
    };
    const auto rolled = [](const std::string& group, std::vector<double>& record) {
        if (group != "RDPOINTS" || record[4] != beam) return;
        // Turns the beams by a quarter about their own axis: y becomes the global z, and z becomes
        // the negative global y. With x along the beam the three still form a right-handed system,
        // so the axes are valid and just the moment is about the wrong one.
        constexpr std::array across = {0.0, 0.0, 1.0, 0.0, -1.0, 0.0}; // y and z of beams along x
        std::ranges::copy(across, record.end() - across.size());
    };
    const struct {
        const char* what;
        testing::ResultsFileDamage damage;
        bool plates;
        bool stiffeners;
    } cases[] = {{"no shear", other_code("RDSTRESS", 3, 3), false, false},
                 {"no moment", other_code("RDFORCES", 2, 13), true, true},
                 {"only the moment about the other axis", rolled, true, true}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        SampleModel model = testing::sample_panel();
        model.damage = c.damage;
        LoadedField field(model);
        const std::string told = field.database.messages();
        EXPECT_EQ(field.record("PANELP1.1", "1") != -1, c.plates) << told;
        EXPECT_EQ(field.record("PANELS1.1", "1") != -1, c.stiffeners) << told;
        // The message is expected where stiffeners got a load without moments. Without shear no
        // load is made at all, so there is nothing whose moments could be reported missing.
        EXPECT_EQ(testing::shows(told, "has no bending moments: the results file lacks them."), c.stiffeners) << told;
    }
}

TEST(TransferredLoads, AreToldToMissWhatAnOpeningDoesNotCarry) {
    SampleModel model = testing::sample_panel();
    model.elements.erase(model.elements.begin()); // at the first corner
    LoadedField field(model);
    const std::string told = field.database.messages();
    // Edge 1 runs along the first row of eight shells. With one gone, 7 / 8 = 87.5 % is left,
    // which is told as 88 %. Edge 3 on the opposite side is whole and must not be mentioned.
    EXPECT_TRUE(testing::shows(told, "Only 88 % of edge 1 in PANELP1.1 lies on shells.")) << told;
    EXPECT_FALSE(testing::shows(told, "edge 3 in PANELP1.1")) << told;
    EXPECT_TRUE(testing::shows(told, "Illegal element reference ignored   : 0 0")) << told;
}

TEST(TransferredLoads, MissAnOpeningAtTheEdgeOfALongShipToo) {
    // The tolerance is nearly a shell there. What lies behind the opening does not stand in for it.
    SampleModel model = testing::sample_panel();
    // Takes the fourth shell of the first row, so the gap lies within the edge and not at a
    // corner. Again 7 of 8 shells are left.
    model.elements.erase(model.elements.begin() + 3);
    // Two new nodes at x = 300 stretch the mesh to about a hundred times the panel's length of
    // 3.2, and a tolerance that follows the size of the mesh grows with it.
    model.elements.push_back({10, {model.node({300, 0, 0}), model.node({300, 20, 0})}, 101});
    LoadedField field(model);
    const std::string told = field.database.messages();
    EXPECT_TRUE(testing::shows(told, "Only 88 % of edge 1 in PANELP1.1 lies on shells.")) << told;
}

TEST(TransferredLoads, AreMissedWithoutPlateFieldsOrSelectedResultcases) {
    {
        testing::ReadModel database(testing::sample_panel());
        // The result is dropped on purpose: what reading the model told must not be mixed up with
        // the messages of making loads.
        database.messages();
        LoadedField::create_loads();
        EXPECT_TRUE(testing::shows(database.messages(), "No Basic Capacity Models exist."));
    }
    LoadedField field(testing::sample_panel());
    // Every resultcase is deselected after the loads were made once, so the panel exists and the
    // missing selection is the one reason left for the message.
    for (const int resultcase : NamedField("RES.TAG").records()) NamedField("RES.TAG").put(resultcase, 0);
    field.database.messages();
    field.create_loads();
    EXPECT_TRUE(testing::shows(field.database.messages(), "No resultcase is selected"));
}

TEST(TransferredLoads, StayWhereTheScopeLacksBeamsThatArePartOfThem) {
    SampleModel model = testing::sample_panel();
    // Element numbers start at 1, so the next element to be appended gets the current size plus
    // one. It has to be taken before the loop adds the girder's beams, as it later divides them
    // from those of the stiffeners.
    const auto first_girder = static_cast<int>(model.elements.size()) + 1;
    for (int row = 0; row < 8; ++row) model.elements.push_back({15, {9 * row + 4, 9 * row + 13}, 101}); // at x = 1.6
    // Copied after the girder was added, so both analyses have the same mesh and differ in one
    // stress field alone.
    SampleModel higher = model;
    higher.loads[1].stress = [](const Vector&) { return std::array{-50e6, 0.0, 0.0, 0.0, 0.0, 0.0}; };
    const struct {
        const char* lacking;
        const char* names;
        // The first list names models that get no new loads, the second those whose parts are all
        // in the scope. Without stiffeners the girder and the whole panel are lacking too; without
        // girders the stiffeners can still be made.
        std::vector<const char*> kept, made;
        // The number of names listed above: 1 girder, 6 stiffeners and the whole panel make 8, the
        // girder and the whole panel make 2.
        const char* counted;
    } cases[] = {{"stiffeners",
                  "          PANELG1 PANELS1.1 PANELS1.2 PANELS1.3 PANELS2.1 PANELS2.2 PANELS2.3\n          PANELO\n",
                  {"PANELS1.1", "PANELG1", "PANELO"},
                  {"PANELP1.1"},
                  "8"},
                 {"girders", "          PANELG1 PANELO\n", {"PANELG1", "PANELO"}, {"PANELP1.1", "PANELS1.1"}, "2"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.lacking);
        LoadedField field(model, panel_corners, "API");
        const auto create_without_beams = [&] {
            for (const Mesh::Element& element : current_mesh().elements()) {
                const bool girder = element.internal >= first_girder;
                // The first letter of the case chooses the group that is left out. For "girders"
                // the comparison holds for beams from first_girder on, for "stiffeners" for the
                // beams before it. Shells always stay in the scope.
                const bool lacks = element.type == 15 && girder == (*c.lacking == 'g');
                NamedField("ELE.TAG").put(element.record, lacks ? 0 : 1);
            }
            scope_state() = 1;
            field.database.messages();
            field.create_loads();
            // The state is put back before anything else is read, so the scope without beams
            // applies to the making of loads alone.
            scope_state() = -1;
            return field.database.messages();
        };
        const auto counted = [&](const char* what, const char* resultcase) {
            return std::string(c.counted) + " " + what + " for Resultcase " + resultcase + "\n";
        };
        // Taken while all beams were still there. The load must come through the incomplete scope
        // with exactly the same values, hence the comparison without a tolerance below.
        const LoadValues former = field.load("PANELG1", "1");
        std::string told = create_without_beams();
        EXPECT_EQ(testing::count(told, "Beams of these Capacity Models are missing at their edges:\n" +
                                           std::string(c.names) +
                                           "       They get no new loads from stresses. Are the beams"),
                  1)
            << told;
        EXPECT_FALSE(testing::shows(told, "COULD NOT")) << told;
        EXPECT_TRUE(testing::shows(told, counted("Capacity Model Loads kept as they were", "1"))) << told;
        EXPECT_EQ(field.load("PANELG1", "1"), former);

        // Of another analysis those alone stay that were changed by hand, and sums that can be made of all their parts.
        testing::type_load("CHANGE", "PANELO", "1", {"fx1"}, {-1});
        field.database.read(higher, "CHANGE", "AGAIN");
        told = create_without_beams();
        // The line break and the blanks before the 1 are part of the text, so that a count such as
        // 11 does not pass. The one load kept is that of PANELO, which was just changed by hand.
        EXPECT_TRUE(testing::shows(told, "\n       1 Capacity Model Loads kept as they were for Resultcase 1\n"))
            << told;
        for (const char* name : c.kept) {
            const bool by_hand = std::string(name) == "PANELO";
            EXPECT_EQ(field.record(name, "1") != -1, by_hand) << name;
            // The change was typed for resultcase 1, yet the load of resultcase 10 has to stay
            // with it. The other models lose both.
            EXPECT_EQ(field.record(name, "10") != -1, by_hand) << name;
            EXPECT_NE(field.record(name, "2"), -1) << name;
        }
        for (const char* name : c.made) EXPECT_NE(field.record(name, "10"), -1) << name;
        EXPECT_TRUE(testing::shows(told, "outdated Capacity Model Loads deleted for Resultcase 1\n")) << told;
        EXPECT_TRUE(testing::shows(told, "outdated Capacity Model Loads deleted for Resultcase 10\n")) << told;
    }
}

/// A small panel whose members fail when a part of their load is missing: a moment in case 1, the beam's share in case
/// 2, the pressure in case 3.
SampleModel small_panel() {
    // Three columns and two rows give shells 1 to 6, and the stiffener's beams are 7 to 9. The
    // tests below rely on these numbers.
    SampleModel model = testing::sample_panel({.columns = 3, .rows = 2, .stiffeners = 1, .below = 0.1});
    model.loads.clear();
    for (const int load_case : {1, 2, 3})
        model.loads.push_back({.load_case = load_case, .stress = [load_case](const Vector&) {
                                   return std::array{load_case == 2 ? -200e6 : -60e6, -2e6, 0.0, 3e6, 0.0, 0.0};
                               }});
    // Loads are indexed from 0, so each index is one less than its load case.
    model.loads[0].beam_moment = 1.5e5;
    model.loads[1].beam_force = false;
    model.loads[2].pressure = 2e5;
    model.loads[2].beam_moment = 1e4;
    return model;
}

/// What an engineer gets from a file that may be damaged.
struct Outcome {
    std::map<std::string, std::vector<float>> loads; ///< by resultcase and model
    std::string told;

    // Reads the model, creates a panel on it and makes the loads, then keeps the values and the
    // messages for comparison. If the panel is refused twice, no loads are made and the map stays
    // empty, while the messages still tell why.
    explicit Outcome(const SampleModel& model) {
        testing::ReadModel database(model);
        Panel panel;
        for (const Vector& corner : panel_corners) {
            panel.nodes.push_back(1);
            // Each corner adds a 1 and the number of its node, which is its index plus one. The
            // node is looked up in a copy, since node() can add one and the model given must not
            // change.
            panel.nodes.push_back(SampleModel(model).node(corner) + 1);
        }
        bool created = panel.create();
        if (!created) {
            panel.name = "AGAIN"; // is refused, too
            created = panel.create();
        }
        if (created) LoadedField::create_loads();
        NamedField name("CML.REF");
        for (const int record : name.records())
            for (const ModelLoad::Part& part : ModelLoad::read(record).parts) {
                // The parts of a load are appended one after the other under its name, so
                // comparing two maps compares all values in order. A load without parts leaves no
                // entry.
                std::vector<float>& values = loads[name.text<24>(record).str()];
                values.insert(values.end(), part.values.begin(), part.values.end());
            }
        told = database.messages();
    }
    /// Stars stand before warnings and errors.
    bool warns() const { return told.find('*') != std::string::npos; }
};

// Damages one value of one record at a time and reads the file again. Each time there must be
// either a warning or exactly the loads of the sound file; a load that differs without a word is
// the failure looked for.
TEST(TransferredLoads, OfADamagedFileAreSoundOrTold) {
    struct Record {
        std::string group;
        std::vector<double> values;
    };
    std::vector<Record> records;
    SampleModel model = small_panel();
    // This first hook changes nothing. It takes down each record in the order of writing, and that
    // order is how the runs below find the record to damage.
    model.damage = [&](const std::string& group, std::vector<double>& values) { records.push_back({group, values}); };
    const Outcome sound(model);
    EXPECT_FALSE(sound.warns()) << sound.told;
    // Two plates and one stiffener in three load cases make nine.
    EXPECT_EQ(sound.loads.size(), 9U);

    constexpr double beam = 8; // in the middle of the stiffener
    std::set<std::string> met;
    for (std::size_t r = 0; r < records.size(); ++r) {
        const auto& [group, values] = records[r];
        const std::size_t element = group == "GELREF1" ? 1 : 2; // where the records of elements name theirs
        const bool of_beam = (group == "GELMNT1" || group == "GELREF1" || group == "RDPOINTS" || group == "RVFORCES") &&
                             values[element] == beam;
        // Of each group the first record is tried, and besides it all those of the middle beam,
        // which keeps the number of runs bearable. The insertion comes first in the condition, so
        // a group counts as met even if its first record belongs to that beam.
        if (!met.insert(group).second && !of_beam) continue;
        // Positions 0 to 14 are tried one by one, then 19, 24 and so on.
        for (std::size_t k = 0; k < values.size(); k += k < 14 ? 1 : 5) // behind them stand lists of the same
            for (const bool ends : {false, true}) {
                // Shortening is tried at positions 1, 4, 7 and so on. Position 0 must stay
                // excluded: the record would become empty, and the hook could not write its length
                // into the first value.
                if (ends && k % 3 != 1) continue;
                std::size_t written = 0;
                model.damage = [&](const std::string&, std::vector<double>& record) {
                    // Counts the records written in this run and lets all but number r pass. The
                    // counter starts anew for each run, and it works as long as each run writes
                    // its records in the same order.
                    if (written++ != r) return;
                    record[k] = NAN;
                    if (!ends) return;
                    record.resize(k);
                    // The first value holds the length of the record. It is set to the new one, so
                    // that the file stays readable and the record merely ends early.
                    record[0] = static_cast<double>(k);
                };
                const Outcome damaged(model);
                // A load that is itself not a number equals nothing, not even itself, so it fails
                // here too unless there is a warning.
                EXPECT_TRUE(damaged.warns() || damaged.loads == sound.loads)
                    << group << ' ' << values[1] << (ends ? " ends before value " : " has no number in value ")
                    << k + 1;
            }
    }
}

TEST(TransferredLoads, AreNotMadeOfNumbersThatCannotBeRight) {
    // The small panel has six shells, so higher element numbers belong to beams. In this group the
    // number stands at position 1, in the others used here at position 2.
    const auto is_beam = [](const std::vector<double>& gelref1) { return gelref1[1] > 6; };
    const struct {
        const char* what;
        const char* group;
        std::function<void(std::vector<double>& record)> damage;
        const char* told;
    } cases[] = {
        {"the length of a stiffener's result points", "RDPOINTS",
         [](std::vector<double>& record) {
             if (record[2] == 8) record[0] = 1e9;
         },
         "STIFFENERS need records"},
        {"axes of a shell's result points that are no unit vectors", "RDPOINTS",
         [](std::vector<double>& record) {
             if (record[2] == 1) record[41] = 0.3;
         },
         "STIFFENERS need records"},
        {"an eccentricity that does not exist", "GELREF1",
         [&](std::vector<double>& record) {
             if (is_beam(record)) record[11] = 99;
         },
         "STIFFENERS need records"},
        {"eccentricities of each node that are missing", "GELREF1",
         [&](std::vector<double>& record) {
             if (is_beam(record)) record[11] = -1;
         },
         "STIFFENERS need records"},
        {"an element of an undefined type", "GELMNT1",
         [](std::vector<double>& record) {
             if (record[2] == 8) record[3] = 4;
         },
         "1 damaged record(s) on the results file left out: elements"},
        {"a superelement that stands askew", "RSUPTRAN",
         [](std::vector<double>& record) { record[6] = -0.75, record[7] = 1.25; }, "left out: RSUPTRAN"},
        {"pressures that are no numbers", "BEUSLO", [](std::vector<double>& record) { record[10] = NAN; },
         "The pressures on element 1 cannot be read."},
        {"no load cases", "RBLODCMB", [](std::vector<double>& record) { record[3] = 0; }, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        SampleModel model = small_panel();
        model.damage = [&](const std::string& group, std::vector<double>& record) {
            if (group == c.group) c.damage(record);
        };
        const Outcome damaged(model);
        // A case without an expected text stands for a file that has to be accepted without any
        // warning.
        const bool sound = *c.told == '\0';
        EXPECT_EQ(damaged.warns(), !sound);
        EXPECT_TRUE(testing::shows(damaged.told, c.told)) << damaged.told;
        const bool refused = damaged.told.find("need records") != std::string::npos;
        // Once the panel is refused there must be no loads at all. Cases that damage something
        // else are not bound by this.
        EXPECT_TRUE(!refused || damaged.loads.empty());
    }

    // Only the shells that tell the thickness of the two plates have one.
    SampleModel model = testing::sample_panel({.columns = 4, .rows = 4, .stiffeners = 1});
    // The stiffener parts four rows of four shells, so the plates have shells 0 to 7 and 8 to 15.
    // Shells 0 and 8 are the first of each. The panel can thus be created, but loads need the
    // thickness of the other shells, too.
    for (std::size_t e = 0; e < 16; ++e)
        if (e != 0 && e != 8) model.elements[e].geometries = {0, 0, 0, 0};
    const Outcome thin(model);
    EXPECT_TRUE(thin.loads.empty());
    EXPECT_TRUE(testing::shows(thin.told, "has no result points or no thickness, or two equal nodes.")) << thin.told;

    // An edge leaves a shell that is folded into itself where the shell has no places.
    SampleModel folded = testing::sample_panel({.columns = 4, .rows = 4, .stiffeners = 1});
    // Rows have five nodes, so node 11 is the second one of the middle row. It moves past its
    // neighbour at x = 0, on the line of the stiffener where both plates have an edge, and
    // therefore neither gets a load.
    folded.nodes[11][0] = -0.1;
    const Outcome none(folded);
    EXPECT_TRUE(none.loads.empty());
    EXPECT_TRUE(testing::shows(none.told, "has no result points or no thickness, or two equal nodes.")) << none.told;
}

} // namespace
} // namespace quav
