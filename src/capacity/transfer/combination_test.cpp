/*
 * Checks how the loads of a combination's parts become the combination's own load on each capacity
 * model, and when such a sum counts as out of date. Some tests lay out a small panel and type its
 * loads by hand, others start from a sample panel that already has resultcases 1, 2 and 3.
 * LoadedField::create_loads then makes the sums, which are read back through ModelLoad, and
 * note_of_outdated_loads tells which of them no longer fit their parts. All steps of a test share
 * one database and one store of messages, so their order matters: messages are emptied before the
 * step whose output is examined.
 */
#include "capacity/loads/loads.h"
#include "capacity/transfer/outdated.h"
#include "capacity/transfer/testing.h"
#include "command/testing.h"
#include "database/directories.h"
#include "model/capacitymodel.h"
#include "model/modelload.h"

#include <complex>
#include <gtest/gtest.h>
#include <numbers>

namespace quav {
namespace {

using testing::Arguments;
using testing::create_case;
using testing::expect_near;
using testing::LoadedField;
using testing::Panel;
using testing::SampleModel;
using testing::type_load;

TEST(CombinedLoads, AreMadeOfTypedOnesWithoutAResultsFile) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_case("BOTH", {"LC1", "LC2"}, {1, 0.5F}); // stands before its parts
    // Takes the sum BOTH as its only part, so BOTH must be worked out first, whatever the order of
    // the records.
    create_case("TWICE", {"BOTH"}, {2});
    create_case("LC1");
    create_case("LC2");
    Panel panel;
    // Four corners of x, y and z each: a rectangle of 3.2 by 2.8 in the plane z = 0.
    panel.corners = {0, 0, 0, 3.2F, 0, 0, 3.2F, 2.8F, 0, 0, 2.8F, 0};
    ASSERT_TRUE(panel.create());
    type_load("CREATE", "PANELS*", "LC1", {"fx1", "fy1", "fy2", "fxy"}, {-3.0E6F, -3.0E5F, -3.0E5F, 4.5E5F});
    type_load("CREATE", "PANELS*", "LC2", {"fx1", "fy1", "fy2", "Mbend"}, {-1.0E6F, -1.0E5F, -2.0E5F, 1.0E4F});
    type_load("CREATE", "PANELS1.3", "BOTH", {"fx1"}, {-1.0E6F}); // in place of what its parts come to
    LoadedField::create_loads();

    const auto load = [](const char* resultcase, const char* model = "PANELS1.2") {
        // Without a record there is nothing to read, so a missing load gives empty values, and the
        // comparison fails instead of the reading.
        const int record = LoadedField::record(model, resultcase);
        return record == -1 ? LoadValues{} : ModelLoad::read(record).parts[0].values;
    };
    //                           fx1      fx2      fy1      fy2      fxy     plat Mbend pdfl pbst moments
    expect_near(load("BOTH"), {-3.5E6F, -3.5E6F, -3.5E5F, -4.0E5F, 4.5E5F, 0, 5.0E3F, 0, 0, 0, 0, 0});
    // For fy2, BOTH has -3.0E5 + 0.5 * -2.0E5 = -4.0E5, and TWICE doubles that to -8.0E5. Only fx1
    // was typed, yet fx2 has to follow it.
    expect_near(load("TWICE"), {-7.0E6F, -7.0E6F, -7.0E5F, -8.0E5F, 9.0E5F, 0, 1.0E4F, 0, 0, 0, 0, 0});
    // Only LC2 gives Mbend, which is enough for the sum to count it as given.
    EXPECT_TRUE(ModelLoad::read(LoadedField::record("PANELS1.2", "BOTH")).given[Mbend]);
    EXPECT_EQ(load("BOTH", "PANELS1.3")[fx1], -1.0E6F);

    // Sums with a changed part stay with their results, and are out of date.
    EXPECT_EQ(note_of_outdated_loads(), Note());
    // Leaves a result for TWICE in CCH. It is still counted there after the change of LC1, as the
    // old sum must stay together with what was worked out from it.
    int result = -1;
    int status = 0;
    FOCPAR("CCH", "PANELS1.2", "TWICE", 2, 2, result, status);
    database.messages();
    type_load("CHANGE", "PANELS1.2", "LC1", {"fx1"}, {-2.0E6F});
    expect_near(load("TWICE"), {-7.0E6F, -7.0E6F, -7.0E5F, -8.0E5F, 9.0E5F});
    EXPECT_EQ(records_in("CCH"), 1);
    const Note outdated = note_of_outdated_loads();
    ASSERT_GT(outdated.size(), 1U);
    // Both levels are told: BOTH contains LC1 itself, TWICE only through BOTH. Just the model
    // whose part was changed is named.
    EXPECT_EQ(outdated[1], "   BOTH TWICE: PANELS1.2");
    LoadedField::create_loads();
    EXPECT_TRUE(testing::shows(database.messages(), "1 Capacity Model Loads kept as they were for Resultcase BOTH"));
    // The new fx1 is 2 * (-2.0E6 + 0.5 * -1.0E6) = -5.0E6. The one load that the message counts as
    // kept is the BOTH typed for PANELS1.3.
    expect_near(load("TWICE"), {-5.0E6F, -5.0E6F, -7.0E5F, -8.0E5F, 9.0E5F});
    EXPECT_EQ(note_of_outdated_loads(), Note());

    // So are those whose phases changed, or whose part has another moment or is no typed load any more.
    const auto changed = [](const char* field, int record, auto former, auto now) {
        // The former value is put back before returning, so every call starts from sums that are
        // up to date and shows the effect of one change alone.
        NamedField(field).put(record, now);
        const Note note = note_of_outdated_loads();
        NamedField(field).put(record, former);
        return note.size() > 1 ? note[1] : "";
    };
    using Pair = std::array<int, 2>;
    // PANELS1.3 is not among them: its BOTH was typed, and so does not depend on the phases of the
    // parts.
    EXPECT_EQ(changed("RES.CPH", NamedField("RES.NAME").find("BOTH"), std::array{0.F, 0.F}, std::array{0.F, 90.F}),
              "   BOTH TWICE: PANELS1.1 PANELS1.2");
    const int part = LoadedField::record("PANELS1.1", "LC2");
    const std::vector<float> moments = NamedField("CML.AUX.VAL").reals(part);
    std::vector<float> others = moments;
    // The field's values begin with plat, so the place of Mbend in it is counted from there.
    others[Mbend - plat] += 1.0E4F;
    EXPECT_EQ(changed("CML.AUX.VAL", part, moments, others), "   BOTH TWICE: PANELS1.1");
    EXPECT_EQ(changed("CML.UPD", part, Pair{1, 1}, Pair{-5, 0}), "   BOTH TWICE: PANELS1.1");
}

/// Whether each load of a database is whole; their number.
int whole_loads() {
    // Loads are found by their stresses, and each must have eight values in both fields. A load
    // written only in part fails an expectation here, while the number is still returned.
    NamedField stresses("CML.UNR.SIG"), shear("CML.UNR.TAU");
    const std::vector<int> loads = stresses.records();
    for (const int load : loads) {
        EXPECT_EQ(stresses.reals(load).size(), 8U);
        EXPECT_EQ(shear.reals(load).size(), 8U);
    }
    return static_cast<int>(loads.size());
}

TEST(ModelLoads, WithoutRoomForAllOfThemAreWhole) {
    // Eight sizes, from 130000 to 158672, so that the room runs out at different points of writing
    // a load.
    for (int room = 130000; room < 160000; room += 4096) {
        SCOPED_TRACE(room);
        testing::ModelDatabase database({}, room);
        testing::create_material_and_section();
        int cases = 0;
        const auto next_case = [&] {
            const std::string name = "LC" + std::to_string(++cases);
            create_case(name.c_str());
            return name;
        };
        Panel panel;
        panel.corners = {0, 0, 0, 3.2F, 0, 0, 3.2F, 2.8F, 0, 0, 2.8F, 0};
        ASSERT_TRUE(panel.create());
        // Its parts do not exist yet. The loop below creates them as its first two cases.
        create_case("BOTH", {"LC1", "LC2"}, {1, 1});
        // What can be combined leaves no room for the combination of all.
        int status = 0;
        std::string told;
        while (!testing::count(told, "The database is full")) {
            // Ends the test if the message never comes, where the loop would otherwise go on for
            // ever.
            ASSERT_LT(cases, 999);
            const std::string name = next_case();
            DSSAVE(status);
            // Drops what was said so far, so that told holds only the messages of typing this one
            // case.
            database.messages();
            type_load("CREATE", "PANEL*", name.c_str(), {"fx1"}, {-3});
            told = database.messages();
        }
        // One message for the whole command, however many of the models were left without a load.
        EXPECT_EQ(testing::count(told, "The database is full"), 1) << told;
        EXPECT_EQ(testing::count(told, "Failed to ALLOCATE"), 1) << told;
        EXPECT_EQ(testing::count(told, "could not be stored"), 0) << told;
        const int loads = whole_loads();
        // The panel has 7 models, and only the last case ran out of room. With 12 cases there
        // would be 77 to 83 loads: 11 whole sets and less than a set of the twelfth.
        EXPECT_GE(loads, 7 * (cases - 1));
        EXPECT_LT(loads, 7 * cases);

        DSSAVE(status);
        database.messages();
        LoadedField::create_loads();
        const std::string automatic = database.messages();
        EXPECT_EQ(testing::count(automatic, "The database is full"), 1) << automatic;
        EXPECT_EQ(testing::count(automatic, "COULD NOT BE CREATED"), 0) << automatic;
        // BOTH would need 7 new loads. At least one of them finds no room, and those that do must
        // still be whole.
        EXPECT_LT(whole_loads(), loads + 7);

        // A load that is there can always be changed.
        DSSAVE(status);
        type_load("CHANGE", "PANEL*", "LC1", {"fx1"}, {-4});
        EXPECT_EQ(ModelLoad::read(LoadedField::record("PANELP1.4", "LC1")).parts[0].values[fx1], -4);
        EXPECT_EQ(testing::count(database.messages(), "The database is full"), 0);
        // Only the expectations inside matter here, the number is not needed.
        whole_loads();
    }
}

TEST(CombinedLoads, TurnTheirPartsByThePhase) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_case("STILL");
    create_case("WAVE", {}, {}, "COMPLEX");
    // A part that stands still, turned by 90 degrees, must end up wholly in the imaginary part.
    create_case("TURNED", {"STILL"}, {2}, "COMPLEX", {90});
    // Takes a wave at one moment: for a STATIC sum only the real part of the turned wave counts.
    create_case("MOMENT", {"WAVE"}, {2}, "STATIC", {30});
    create_case("UNSTILL", {"STILL", "WAVE"}, {2, 2}, "COMPLEX");
    create_case("BOTH", {"STILL", "WAVE"}, {2, 2}, "SCAN");
    create_case("BENDING", {}, {}, "COMPLEX");
    create_case("WAVES", {"BENDING", "WAVE"}, {1, 1}, "COMPLEX");
    // 1E35 * -1E6 = -1E41 is beyond the largest float of about 3.4E38.
    create_case("ENDLESS", {"STILL"}, {1E35F});
    Panel panel;
    panel.corners = {0, 0, 0, 3.2F, 0, 0, 3.2F, 2.8F, 0, 0, 2.8F, 0};
    ASSERT_TRUE(panel.create());
    type_load("CREATE", "PANELP1.1", "STILL", {"fx1", "fx2"}, {-1E6F, -1E6F});
    type_load("CREATE", "PANELS1.1", "STILL", {"Mbend"}, {1E3F});
    // The second list holds the imaginary parts, so fx1 is 3E5 + 4E5i, and plat is purely
    // imaginary.
    type_load("CREATE", "PANEL&1.1", "WAVE", {"fx1", "fx2", "plat"}, {3E5F, 3E5F, 0}, {4E5F, 4E5F, 2E4F});
    type_load("CREATE", "PANELS1.1", "BENDING", {"Mbend"}, {1E3F}, {2E3F});
    database.messages();
    LoadedField::create_loads();

    // Gives the three parts of one component: first what stands still, then the real and the
    // imaginary part of the wave.
    const auto parts = [](const char* resultcase, LoadComponent c, const char* model = "PANELP1.1") {
        const auto load = ModelLoad::read(LoadedField::record(model, resultcase));
        return std::array{load.parts[0].values[c], load.parts[1].values[c], load.parts[2].values[c]};
    };
    const auto expect = [](const std::array<float, 3>& found, const std::array<float, 3>& wanted) {
        for (std::size_t p = 0; p < 3; ++p) EXPECT_NEAR(found[p], wanted[p], 1) << "part " << p;
    };
    // 2 * -1E6 * (cos 90 + i sin 90) leaves only -2E6 in the imaginary part.
    expect(parts("TURNED", fx1), {0, 0, -2E6F});
    const float c = std::sqrt(0.75F); // 2 (3 cos 30 - 4 sin 30)
    expect(parts("MOMENT", fx1), {2 * (3E5F * c - 4E5F / 2), 0, 0});
    // The real part of the pressure is 0, so what is left is 2 * (0 - 2E4 * sin 30) = -2E4.
    expect(parts("MOMENT", plat), {-2E4F, 0, 0});
    EXPECT_TRUE(ModelLoad::read(LoadedField::record("PANELP1.1", "MOMENT")).given[plat]);
    // A SCAN sum keeps still and moving loads side by side: 2 * -1E6 stands still, 2 * (3E5 +
    // 4E5i) moves.
    expect(parts("BOTH", fx1), {-2E6F, 6E5F, 8E5F});
    expect(parts("BOTH", Mbend, "PANELS1.1"), {2E3F, 0, 0});
    expect(parts("WAVES", Mbend, "PANELS1.1"), {0, 1E3F, 2E3F});
    const auto both = *ModelLoad::read(LoadedField::record("PANELS1.1", "BOTH")).kept_apart;
    // One entry for each part, in the order of the combination: the moment of STILL, then the
    // pressure of WAVE, whose imaginary part is 2 * 2E4.
    ASSERT_EQ(both.size(), 2U);
    EXPECT_EQ(both[0], (Unplaced{{{{0, 2E3F}}}}));
    EXPECT_FLOAT_EQ(both[1].parts[2].pressure, 4E4F);
    EXPECT_EQ(LoadedField::record("PANELP1.1", "ENDLESS"), -1); // no number can hold it
}

TEST(CombinedLoads, OfAWaveTurnWithItsPhase) {
    LoadedField field(testing::sample_panel());
    const struct {
        const char* name;
        float factor, phase;
    } cases[] = {{"NOW", 1, 0}, {"SOON", 1, 45}, {"LATER", 1, 180}, {"AGAINST", -1, 0}};
    // Resultcase 3 runs 90 degrees ahead of 2, so the two make up one wave, and the phase of a
    // case turns them together.
    for (const auto& [name, factor, phase] : cases)
        create_case(name, {"2", "3"}, {factor, factor}, "COMPLEX", {phase, phase + 90});
    field.create_loads();
    const auto value = [&](const char* name, std::size_t i) {
        const auto parts = ModelLoad::read(field.record("PANELP1.1", name)).parts;
        return std::complex(parts[1].values[i], parts[2].values[i]);
    };
    for (const auto& [name, factor, phase] : cases)
        for (std::size_t i = 0; i < load_stress_count; ++i) {
            // The wanted value is NOW multiplied by the factor and by a unit number at the phase,
            // in radians. LATER and AGAINST must therefore agree, as half a turn is a change of
            // sign. The difference is taken as a complex number, so errors in size and in angle
            // both show.
            const auto turned = factor * std::polar(1.0F, phase / 180 * std::numbers::pi_v<float>);
            EXPECT_NEAR(std::abs(value(name, i) - turned * value("NOW", i)), 0, 5) << name << ", component " << i;
        }
}

TEST(CombinedLoads, EqualTheLoadThatTheyConsistOf) {
    LoadedField field(testing::sample_panel());
    create_case("HAND");
    create_case("SAME", {"HAND"}, {1});
    create_case("SAME2", {"2"}, {1});
    create_case("MIXED", {"HAND", "2"}, {1, 1});
    for (const char* type : {"PLT", "STF", "GIR", "OSP", "USP"}) {
        SCOPED_TRACE(type);
        // The same model is given each type in turn, so the sums of all types can be compared on
        // the same stresses and the same typed load.
        NamedField("BCM.TYP").put(NamedField("BCM.NAME").find("PANELP1.1"), type);
        const bool plate = std::string(type) == "PLT";
        const bool one_end = !plate && std::string(type) != "GIR";
        const std::vector<float> given = {-4E6F, one_end ? -4E6F : -2E6F, -3E5F, -1E5F, 2E5F};
        // Which components are typed depends on the type: a plate takes all five, USP only fx1,
        // and the others lack fx2, fy2 or both.
        std::vector<Text<8>> names = {"fx1", "fx2", "fy1", "fy2", "fxy"};
        if (std::string(type) == "USP") names = {"fx1"};
        if (std::string(type) == "OSP") names = {"fx1", "fy1", "fxy"};
        if (std::string(type) == "STF") names = {"fx1", "fy1", "fy2", "fxy"};
        if (std::string(type) == "GIR") names = {"fx1", "fx2", "fy1", "fxy"};
        std::vector<float> values;
        for (const Text<8>& name : names)
            values.push_back(name == "fx1"   ? given[0]
                             : name == "fx2" ? given[1]
                             : name == "fy1" ? given[2]
                             : name == "fy2" ? given[3]
                                             : given[4]);
        // The first round creates the load, the later ones change the same record, which may still
        // hold components typed for an earlier type.
        const int old = field.record("PANELP1.1", "HAND");
        type_load(old == -1 ? "CREATE" : "CHANGE", "PANELP1.1", "HAND", names, values);
        field.create_loads();
        LoadValues hand = field.load("PANELP1.1", "HAND");
        // Brings the typed load to the form in which a sum takes it: for OSP fy1 counts at both
        // ends, for USP only fx1 counts. Without this the comparisons below would fail for these
        // two types.
        if (std::string(type) == "OSP") hand[fy2] = hand[fy1];
        if (std::string(type) == "USP") hand[fy1] = hand[fy2] = hand[fxy] = 0;
        const LoadValues second = field.load("PANELP1.1", "2");
        const LoadValues same = field.load("PANELP1.1", "SAME");
        const LoadValues same2 = field.load("PANELP1.1", "SAME2");
        const LoadValues mixed = field.load("PANELP1.1", "MIXED");
        for (std::size_t i = 0; i < load_stress_count; ++i) {
            EXPECT_NEAR(same[i], hand[i], 5) << i;
            // A single part from the file, taken once, must come through without any rounding,
            // while sums with the typed load are allowed a difference of 5.
            EXPECT_EQ(same2[i], second[i]) << i;
            EXPECT_NEAR(mixed[i], hand[i] + second[i], 5) << i;
        }
    }
}

TEST(CombinedLoads, HaveTheSameOriginInEveryVersionOfTheProgram) {
    // Else all sums in databases would be out of date. The numbers were worked out apart from the program.
    const ResultCase::Part part{"LC1", 2, 90};
    // Both loads are left at their defaults but for one member, and share the same part, so the
    // two numbers differ only through the digest.
    ModelLoad typed;
    typed.changes = 3;
    ModelLoad from_stresses;
    from_stresses.origin = 6;
    EXPECT_EQ(origin_of_sum(std::array{NumberedPart{&part, digest_of(typed)}}), 2092520659);
    EXPECT_EQ(origin_of_sum(std::array{NumberedPart{&part, digest_of(from_stresses)}}), 2008965439);
}

TEST(CombinedLoads, AreOutOfDateWhenTheFileLacksAPartUnlessThatIsTyped) {
    LoadedField field(testing::sample_panel());
    // The factor of 3 is 0, so its absence below must not be told as something that the sum lacks.
    create_case("SUM", {"1", "2", "3"}, {1, 1, 0});
    field.create_loads();
    EXPECT_EQ(note_of_outdated_loads(), Note());
    for (const char* gone : {"2", "3"}) {
        const int resultcase = NamedField("RES.NAME").find(gone);
        NamedField("RES.IRES").put(resultcase, 0);
        NamedField("RES.TAG").put(resultcase, 0);
    }
    const auto told = [] {
        Note note = note_of_outdated_loads();
        // Makes sure that both lines can be read, even where the note is shorter.
        note.resize(3);
        return std::pair(note[1], note[2]);
    };
    const std::string sums = "   10 SUM: PANEL";
    const std::string lacked = "   Not on the open file, deselect them and their sums: 2";
    EXPECT_EQ(told(), std::pair(sums, lacked));
    // Removes the loads of 2 from every model. The note must stay the same, whether old loads are
    // left or not.
    for (const int model : NamedField("BCM.NAME").records())
        DEDREC(NamedField("CML.REF").table(), field.record(NamedField("BCM.NAME").text<16>(model), "2"));
    EXPECT_EQ(told(), std::pair(sums, lacked)) << "without its loads, too";
    type_load("CREATE", "PANEL*", "2", {"fx1"}, {-1E6F});
    // The sums remain out of date, since the typed loads are not those that they were made of, but
    // creating them again is now enough.
    EXPECT_EQ(told().first, sums);
    EXPECT_NE(told().second, lacked) << "there are new ones, which can be summed";
    field.create_loads();
    EXPECT_EQ(note_of_outdated_loads(), Note());
}

TEST(CombinedLoads, AreOutOfDateWhereASumAmongTheirPartsBeginsToAct) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    for (const char* name : {"LC1", "LC2", "LC3"}) create_case(name);
    create_case("SUM2", {"LC2"}, {1});
    create_case("SUM3", {"LC3"}, {1});
    // Neither SUM2 nor SUM3 acts at first, as their parts have no loads. ALL and HALF are then
    // made of LC1 alone, without complaint.
    create_case("ALL", {"LC1", "SUM2", "SUM3"}, {1, 1, 1});
    create_case("HALF", {"LC1", "SUM2", "SUM3"}, {0.5F, 0.5F, 0.5F});
    Panel panel;
    panel.corners = {0, 0, 0, 3.2F, 0, 0, 3.2F, 2.8F, 0, 0, 2.8F, 0};
    ASSERT_TRUE(panel.create());
    type_load("CREATE", "PANELS*", "LC1", {"fx1"}, {-1E6F});
    LoadedField::create_loads();
    EXPECT_EQ(note_of_outdated_loads(), Note());
    type_load("CREATE", "PANELS1.2", "LC3", {"fx1"}, {-1E6F});
    const Note note = note_of_outdated_loads();
    ASSERT_GT(note.size(), 1U);
    // The load of LC3 makes SUM3 act on this model, so a part is now missing from both sums. SUM3
    // itself has no load yet that could be out of date, and is not named.
    EXPECT_EQ(note[1], "   ALL HALF: PANELS1.2");
}

TEST(CombinedLoads, ThatLackManyPartsAreToldInOneMessage) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    std::vector<Text<8>> parts;
    // None of these 30 resultcases is created, so each of them stands against the sum on all 7
    // models.
    for (int i = 10; i < 40; ++i) parts.emplace_back("LC" + std::to_string(i));
    create_case("ALL", parts, std::vector<float>(parts.size(), 1));
    Panel panel;
    panel.corners = {0, 0, 0, 3.2F, 0, 0, 3.2F, 2.8F, 0, 0, 2.8F, 0};
    ASSERT_TRUE(panel.create());
    database.messages();
    LoadedField::create_loads();
    const std::string told = database.messages();
    EXPECT_TRUE(testing::shows(told, "WARNING: 7 combined loads COULD NOT BE CREATED.\n"
                                     "       There is no resultcase LC10:\n          ALL: PANEL\n"));
    // Eight reasons are written out, LC10 to LC17, and dots stand for the other 22.
    EXPECT_TRUE(testing::shows(told, "       There is no resultcase LC17:\n          ALL: PANEL\n       ...\n"));
}

TEST(CombinedLoads, OfWholePanelsHaveTheForceOfOneEndAtBoth) {
    SampleModel model = testing::sample_panel();
    // A chain of eight elements from node 4 to node 76. The nodes of neighbouring rows are 9
    // apart.
    for (int row = 0; row < 8; ++row) model.elements.push_back({15, {9 * row + 4, 9 * row + 13}, 101}); // at x = 1.6
    LoadedField field(model, testing::panel_corners, "API");
    create_case("HAND");
    create_case("SUM", {"HAND", "2"}, {1, 1});
    type_load("CREATE", "PANELO", "HAND", {"fy1"}, {-3E5F});
    type_load("CHANGE", "PANELO", "2", {"fy1"}, {-1E5F});
    // The typed load keeps 0 where nothing was given, so the equal ends expected below can only
    // come from the summing.
    EXPECT_EQ(field.load("PANELO", "HAND")[fy2], 0);
    // Deselected resultcases still count as parts as long as they have loads: SUM is made with the
    // load of 2 that was typed over above.
    for (const char* resultcase : {"1", "2", "3"})
        NamedField("RES.TAG").put(NamedField("RES.NAME").find(resultcase), 0);
    field.create_loads();
    EXPECT_NEAR(field.load("PANELO", "SUM")[fy1], -4E5F, 1);
    EXPECT_NEAR(field.load("PANELO", "SUM")[fy2], -4E5F, 1);
}

TEST(CombinedLoads, OfCombinationsAreThoseOfAllTheirParts) {
    LoadedField field(testing::sample_panel());
    create_case("T");
    create_case("T+0", {"T"}, {1});
    // The product for resultcase 1 is taken here and not in NESTED2, so the two ways of summing
    // differ in their order and may differ in rounding.
    create_case("T+1", {"T", "1"}, {1, 2.06F});
    create_case("FLAT", {"T", "1", "3"}, {1, 2.06F, -1.7F});
    create_case("NESTED", {"T+0", "1", "3"}, {1, 2.06F, -1.7F});
    create_case("NESTED2", {"3", "T+1"}, {-1.7F, 1});
    type_load("CREATE", "PANEL*", "T", {"fx1", "fy1", "plat"}, {-1E5F, -2E5F, 2E5F});
    field.create_loads();
    for (const char* model : {"PANELS1.1", "PANELP1.2"}) {
        const LoadValues flat = field.load(model, "FLAT");
        for (const char* nested : {"NESTED", "NESTED2"}) {
            const LoadValues values = field.load(model, nested);
            for (std::size_t i = 0; i < load_component_count; ++i)
                EXPECT_NEAR(values[i], flat[i], 2e-6F * std::abs(flat[i]) + 1) << model << ' ' << nested << ' ' << i;
        }
    }
}

TEST(CombinedLoads, AreTheSumOfAllPartsOrNone) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    for (const char* name : {"FORCE", "PRESS", "MOMENT", "END", "LARGE", "PLATES", "BENT", "SUNK", "NOTHING", "HELD",
                             "SUCTION", "WHOLE", "FORMER"})
        create_case(name);
    NamedField("RES.IRES").put(NamedField("RES.NAME").find("FORMER"), 0); // the open results file lacks it
    create_case("SCAN", {"FORCE"}, {1}, "SCAN");
    create_case("INNER", {"PRESS", "MOMENT"}, {1, 1});
    // NOTHING has no load and FORCE counts 0 times, so VOID acts nowhere, and a sum that contains
    // it needs nothing from it.
    create_case("VOID", {"NOTHING", "FORCE"}, {1, 0});
    create_case("RING", {"RING"}, {1}); // as only a damaged database has it
    create_case("OFF", {"FORCE"}, {1});
    // It would act wherever FORCE does, but no load is made for it while it is deselected, which
    // stands against any sum with it.
    NamedField("RES.TAG").put(NamedField("RES.NAME").find("OFF"), 0);
    Panel panel;
    panel.corners = {0, 0, 0, 3.2F, 0, 0, 3.2F, 2.8F, 0, 0, 2.8F, 0};
    ASSERT_TRUE(panel.create());
    type_load("CREATE", "PANELS*", "FORCE", {"fx1"}, {-1E6F});
    type_load("CREATE", "PANELS*", "PRESS", {"plat"}, {1E4F});
    type_load("CREATE", "PANELS*", "MOMENT", {"Mbend"}, {-1E3F});
    type_load("CREATE", "PANELS*", "END", {"Mbend1"}, {-1E3F});
    type_load("CREATE", "PANELS*", "LARGE", {"Mbend", "Mbend1"}, {5E4F, 1E3F});
    type_load("CREATE", "PANELS*", "HELD", {"plat", "Mbend1"}, {1E4F, -9E3F});
    type_load("CREATE", "PANELS*", "SUCTION", {"plat", "Mbend1"}, {-2E4F, -9E3F});
    type_load("CREATE", "PANELS*", "WHOLE", {"Mbend", "Mbend1", "Mbmid"}, {3E3F, 3E3F, 1E3F});
    type_load("CREATE", "PANELP*", "PLATES", {"fx1", "plat"}, {-1E6F, 1E4F});
    type_load("CREATE", "PANELP*", "BENT", {"plat", "pbst"}, {1E4F, 1E3F});
    type_load("CREATE", "PANELP*", "SUNK", {"plat", "pdfl"}, {1E4F, 1E-3F});

    struct Case {
        std::vector<Text<8>> parts;
        std::vector<float> factors;
        const char* model;
        std::array<float, 4> sum{}; ///< Mbend and the moments at the three places
        // What each part brings to the first part of the load, unsummed: pressure, moment, then
        // the moments at the places.
        std::vector<Unplaced::Part> apart{};
        const char* told = ""; ///< why there is no sum
        bool missing = false;  ///< there is none, and need be none
    };
    const char* const lacked = "Resultcase FORMER has no load there. The open results file lacks it:";
    // The place in this list gives the name, C1 to C21, which the checks at the end rely on. In
    // C4, INNER by -1 brings -1E4 and 1E3 as two entries, because a nested sum hands on its own
    // entries. With 3 * -1E3 from MOMENT, Mbend comes to 1E3 - 3E3 = -2E3, while all four entries
    // stay apart.
    const Case cases[] = {
        {{"PRESS", "FORCE"}, {1, 1}, "PANELS1.1", {}, {{1E4F}}},
        {{"PRESS", "MOMENT"}, {1, 2}, "PANELS1.1", {-2E3F}, {{1E4F}, {0, -2E3F}}},
        {{"MOMENT", "PRESS"}, {1, -1}, "PANELS1.2", {-1E3F}, {{0, -1E3F}, {-1E4F}}},
        {{"INNER", "PRESS", "MOMENT"}, {-1, 1, 3}, "PANELS1.3", {-2E3F}, {{-1E4F}, {0, 1E3F}, {1E4F}, {0, -3E3F}}},
        {{"PRESS", "MOMENT"}, {1, 0}, "PANELS1.1", {}, {{1E4F}}},
        {{"PRESS", "END"}, {1, 1}, "PANELS1.1", {0, -1E3F}, {{1E4F}, {0, 0, {-1E3F}}}},
        {{"HELD", "END"}, {1, 1}, "PANELS1.1", {0, -1E4F}, {{1E4F, 0, {-9E3F}}, {0, 0, {-1E3F}}}},
        {{"HELD", "SUCTION"}, {1, 1}, "PANELS1.1", {0, -1.8E4F}, {{1E4F, 0, {-9E3F}}, {-2E4F, 0, {-9E3F}}}},
        {{"WHOLE", "MOMENT"}, {2, 1}, "PANELS1.1", {5E3F, 6E3F, 2E3F}, {{0, 0, {6E3F, 2E3F}}, {0, -1E3F}}},
        {{"LARGE", "END"}, {1, 1}, "PANELS1.1", {5E4F}, {{0, 5E4F, {1E3F}}, {0, 0, {-1E3F}}}},
        {{"FORCE", "NOTHING", "VOID"}, {1, 1, 1}, "PANELS1.1"},
        {{"FORCE", "NOWHERE"}, {1, 1}, "PANELS1.1", {}, {}, "There is no resultcase NOWHERE:"},
        {{"FORCE", "NOWHERE"}, {1, 0}, "PANELS1.1"},
        {{"FORCE", "FORMER"}, {1, 1}, "PANELS1.1", {}, {}, lacked},
        {{"FORCE", "SCAN"}, {1, 1}, "PANELS1.1", {}, {}, "Resultcase SCAN is of type SCAN, and can be no part:"},
        {{"PLATES", "BENT"}, {1, 1}, "PANELP1.1", {}, {}, "BENT has pbst, but the pressure of PLATES has none:"},
        {{"PLATES", "SUNK"}, {1, 1}, "PANELP1.1", {}, {}, "SUNK has pdfl, but the pressure of PLATES has none:"},
        {{"BENT", "BENT"}, {1, 1}, "PANELP1.1"},
        {{"FORCE", "MOMENT"}, {1, 1}, "PANELP1.1", {}, {}, "", true},
        {{"MOMENT", "MOMENT"}, {-1, 1}, "PANELS1.1", {}, {{0, 1E3F}, {0, -1E3F}}},
        {{"FORCE", "OFF"}, {1, 1}, "PANELS1.1", {}, {}, "Resultcase OFF has no load there. SELECT it as well:"},
    };
    int number = 0;
    for (const Case& c : cases) {
        // Counted in the same way in the loop that checks them, so both must run through the list
        // in the same order.
        const std::string name = "C" + std::to_string(++number);
        create_case(name.c_str(), c.parts, c.factors);
    }
    database.messages();
    LoadedField::create_loads();
    // Kept for all cases, as one run makes every sum. Its warning counts loads and not
    // combinations: C16 adds 4, one for each plate.
    const std::string told = database.messages();
    EXPECT_EQ(note_of_outdated_loads(), Note());
    number = 0;
    for (const Case& c : cases) {
        const std::string name = "C" + std::to_string(++number);
        SCOPED_TRACE(name);
        const int record = LoadedField::record(c.model, name);
        // There must be no load just where a reason is expected or where none of the parts acts on
        // the model.
        ASSERT_EQ(record == -1, c.missing || *c.told != '\0') << told;
        if (*c.told != '\0') {
            EXPECT_TRUE(testing::shows(told, std::string(c.told) + "\n          " + name + ": PANEL\n")) << told;
        }
        if (record == -1) continue;
        const ModelLoad load = ModelLoad::read(record);
        const LoadValues& values = load.parts[0].values;
        EXPECT_EQ((std::array{values[Mbend], values[Mbend1], values[Mbmid], values[Mbend2]}), c.sum);
        // The sixth letter tells stiffeners (PANELS) from plates (PANELP). Only stiffeners keep
        // the entries of their parts.
        ASSERT_EQ(load.kept_apart.has_value(), c.model[5] == 'S');
        if (!load.kept_apart) continue;
        std::vector<Unplaced::Part> apart;
        for (const Unplaced& one : *load.kept_apart) apart.push_back(one.parts[0]);
        EXPECT_EQ(apart, c.apart);
    }
    // A resultcase of the user without a load simply does not act, so it is no obstacle to C11 and
    // must not be mentioned.
    EXPECT_FALSE(testing::shows(told, "NOTHING")) << told;
    // All 7 models in three combinations, 3 stiffeners in two, 4 plates in two
    EXPECT_TRUE(testing::shows(told, "WARNING: 35 combined loads COULD NOT BE CREATED.")) << told;

    // What is changed by hand in a sum changes in what it keeps apart.
    const auto changed = [](const char* sum, std::vector<Text<8>> names, const std::vector<float>& terms,
                            const std::vector<float>& factors = {}) {
        // A component becomes its old value times the factor plus the term. Without factors they
        // are all 0, so the term replaces what was there. Each call writes to the stored sum, so
        // the calls for C2 below build on one another.
        int stored = 0, status = 0;
        testing::Arguments()
            .text("WMODE", "CHANGE")
            .text("BCMNAM", "PANELS1.1")
            .text("RESNAM", sum)
            .integer("CMLCPX", 0)
            .reals("CMLSVA", terms)
            .reals("CMLSFA", factors.empty() ? std::vector<float>(terms.size()) : factors);
        XSPTVC("CMLCMP", names, static_cast<int>(names.size()), stored, status);
        CRECML("WRITE");
        std::vector<Unplaced::Part> apart;
        for (const Unplaced& one : ModelLoad::read(LoadedField::record("PANELS1.1", sum)).unplaced())
            apart.push_back(one.parts[0]);
        return apart;
    };
    using Apart = std::vector<Unplaced::Part>;
    // Neither fx1 nor a moment at one place alters what the parts brought, so both entries stay.
    EXPECT_EQ(changed("C2", {"fx1", "Mbend1"}, {-1, 5}), (Apart{{1E4F}, {0, -2E3F}}));
    // The old pressure is set to 0 but its entry remains, and the new one follows in an entry of
    // its own.
    EXPECT_EQ(changed("C2", {"plat"}, {3E4F}), (Apart{{0}, {0, -2E3F}, {3E4F}}));
    EXPECT_EQ(changed("C2", {"Mbend"}, {4E3F}), (Apart{{0, 4E3F, {5}}})) << "given for all of it";
    // The factor 1 keeps the former entry with its 4E3, and the term 1 is added as a second one.
    EXPECT_EQ(changed("C2", {"Mbend"}, {1}, {1}), (Apart{{0, 4E3F, {5}}, {0, 1}}));
    // Mbend was 6E3 - 1E3 = 5E3. The moment of -1E3 is doubled in place. The first entry, whose
    // moments are given at places, stays as it is, so its missing second 6E3 gets an entry of its
    // own: 6E3 - 2E3 + 6E3 = 1E4.
    EXPECT_EQ(changed("C9", {"Mbend"}, {0}, {2}), (Apart{{0, 0, {6E3F, 2E3F}}, {0, -2E3F}, {0, 6E3F}}));
    EXPECT_EQ(changed("C20", {"fx1"}, {-1}), (Apart{{0, 1E3F}, {0, -1E3F}})) << "which come to 0";
    // Mbend counts as given although its value is 0, as the two parts cancel out but are both
    // there.
    EXPECT_TRUE(ModelLoad::read(LoadedField::record("PANELS1.1", "C20")).given[Mbend]);
}

} // namespace
} // namespace quav
