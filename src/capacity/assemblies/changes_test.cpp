/*
 * Exercises the changes the way the dialogue does: arguments go into the parameter store, CHGBCM
 * runs, and the outcome is read from the store, the database arrays and the messages. Only the
 * first test calls models_named directly. The tests share the model that create_fields builds, two
 * fields whose names "A" and "AB" overlap, so that patterns have to tell them apart. Calls of
 * database.messages() whose result is ignored drop what was told before the step under test.
 */
#include "capacity/assemblies/changes.h"

#include "capacity/assemblies/selection.h"
#include "capacity/testing.h"
#include "command/testing.h"
#include "model/capacitymodel.h"
#include "model/modelload.h"
#include "model/tables/loadkey.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::Arguments;
using testing::shows;
using Reals = std::vector<float>;

// Joins the names in the order of the records, so a comparison checks the order as well as the
// choice.
std::string names(const std::vector<int>& models) {
    std::string text;
    for (const int record : models) text += (text.empty() ? "" : " ") + NamedField("BCM.NAME").text<16>(record).str();
    return text;
}

// Returns the whole array of a field, so the tests that pick a place such as [3] depend on the
// layout of that array. The model has to exist, as the record found is used untested.
Reals values(const char* field, TextIn model) {
    return NamedField(field).reals(NamedField("BCM.NAME").find(model));
}

// Supplies the two arguments that CHGBCM itself reads. It runs nothing: further arguments are
// chained to it, and CHGBCM has to be called afterwards.
Arguments change(const char* option, const char* models) {
    return Arguments().text("CHGOPT", option).text("BCMNAM", models);
}

/// Two girder fields with a stiffener each, in a field "A" and another one "AB".
void create_fields() {
    testing::create_material_and_section();
    int status = 0;
    MANSEC("CREATE", "FLAT", "GBARM", 5, 5, std::array{0.2F, 0.02F, 0.02F, 1.0F, 1.0F}, status);
    // "AB" is created first, which is why its models lead the expected lists.
    for (const char* name : {"AB", "A"}) {
        testing::Panel panel;
        panel.name = name;
        panel.girders = {1, 1};
        panel.stiffeners = {{1, 1}, {1, 1}};
        ASSERT_TRUE(panel.create());
    }
}

TEST(ModelChanges, ModelsAreNamedByWordNameOrPattern) {
    testing::ModelDatabase database;
    // Without models the word ALL gives an empty list, not an error.
    EXPECT_TRUE(models_named("ALL").empty());
    create_fields();
    // Takes AG1 out of CURRENT but not out of ALL, so the first two cases below expect 14 and 13
    // names.
    NamedField("BCM.TAG").put(NamedField("BCM.NAME").find("AG1"), 0);
    // The star stands for a run of characters and the ampersand for exactly one: AS&.1 finds AS1.1
    // and AS2.1, while AS& finds nothing because those names are longer. AG* must not find ABG1,
    // and the lower-case as* finds nothing.
    const struct {
        const char* selection;
        const char* models;
    } cases[] = {
        {"ALL", "ABG1 ABS1.1 ABS2.1 ABP1.1 ABP1.2 ABP2.1 ABP2.2 AG1 AS1.1 AS2.1 AP1.1 AP1.2 AP2.1 AP2.2"},
        {"CURRENT", "ABG1 ABS1.1 ABS2.1 ABP1.1 ABP1.2 ABP2.1 ABP2.2 AS1.1 AS2.1 AP1.1 AP1.2 AP2.1 AP2.2"},
        {"ALL-GIRDERS", "ABG1 AG1"},
        {"ALL-STIFFENERS", "ABS1.1 ABS2.1 AS1.1 AS2.1"},
        {"AS2.1", "AS2.1"},
        {"AS2.2", ""},
        {"AG*", "AG1"},
        {"A*1", "ABG1 ABS1.1 ABS2.1 ABP1.1 ABP2.1 AG1 AS1.1 AS2.1 AP1.1 AP2.1"},
        {"AS&.1", "AS1.1 AS2.1"},
        {"AS&", ""},
        {"as*", ""},
        {"*BS*", "ABS1.1 ABS2.1"},
    };
    for (const auto& [selection, models] : cases) EXPECT_EQ(names(models_named(selection)), models) << selection;
}

TEST(ModelChanges, ParametersAreToldByGroupAndChangedWithoutOldResults) {
    testing::ModelDatabase database;
    create_fields();
    int status = 0;
    int result = -1;
    // Gives AS1.1 a check result, which the change of t1 below has to delete.
    FOCPAR("CCH", "AS1.1", "LC1", 2, 2, result, status);
    ASSERT_EQ(status, 0);

    std::vector<Text<30>> list(20);
    int count = 0;
    change("GHEADS", "AS1.1");
    CHGBCM();
    XSGTVC("HEADS", list, 20, count, status);
    ASSERT_EQ(count, 5);
    EXPECT_EQ(list[2].str(), "STIFFENER-SECTION");
    EXPECT_EQ(list[4].str(), "MOMENT-CORRECTION");
    change("GPNAMS", "AS1.1").text("PHEAD", "PLATE-GEOMETRY");
    CHGBCM();
    XSGTVC("PNAMS", list, 20, count, status);
    ASSERT_EQ(count, 5);
    EXPECT_EQ(list[3].str(), "t1");
    change("GPVALS", "AS1.1").text("PHEAD", "PLATE-GEOMETRY").text("PNAM", "t1");
    CHGBCM();
    float value = 0;
    XSGREA("RVALUE", value, status);
    EXPECT_EQ(value, .015F);

    // Passes a real and a word together; which of them counts depends on the parameter.
    const auto put = [&](const char* models, const char* group, const char* parameter, float real, const char* word) {
        int ignored = 0;
        change("PPVALS", models).text("PHEAD", group).text("PNAM", parameter).text("CVALUE", word);
        XSPREA("RVALUE", real, ignored);
        CHGBCM();
    };
    database.messages();
    // The pattern takes the two stiffeners of field "A" but not ABS2.1, which keeps .015. Each
    // model is reported on its own, the deleted results once for the selection as it was typed.
    put("AS*", "PLATE-GEOMETRY", "t1", .012F, " ");
    EXPECT_EQ(database.messages(),
              "       Parameter t1 changed for CM AS1.1\n       Parameter t1 changed for CM AS2.1\n"
              "       Code Check Results deleted for AS*\n");
    EXPECT_EQ(values("BCM.PAN", "AS2.1")[3], .012F);
    EXPECT_EQ(values("BCM.PAN", "ABS2.1")[3], .015F);
    EXPECT_EQ(records_in("CCH"), 0);
    for (const float none : {0.0F, 12.0F}) { // 12 mm between lengths in m
        put("AS1.1", "PLATE-GEOMETRY", "t1", none, " ");
        EXPECT_TRUE(shows(database.messages(), "not accepted")) << none;
    }
    // Both refused values left the .012 of the change before them.
    EXPECT_EQ(values("BCM.PAN", "AS1.1")[3], .012F);
    // This parameter takes its value from the word, not from the real 0, and SNIPED is stored as
    // 1.
    put("ALL", "STIFFENER-PARAMETERS", "SEND", 0, "SNIPED");
    EXPECT_EQ(values("BCM.SDA", "ABS1.1")[6], 1);

    change("GPVALS", "NONE");
    CHGBCM();
    XSGINT("ISTAT", count, status);
    // The value of no_model.
    EXPECT_EQ(count, -2);
    EXPECT_TRUE(shows(database.messages(), "The specified Capacity Model, NONE, does not exist."));
}

TEST(ModelChanges, ANewSectionKeepsWhatThePlatesGave) {
    testing::ModelDatabase database;
    create_fields();
    int status = 0;
    int result = -1;
    for (const char* model : {"AS1.1", "AG1"}) FOCPAR("CCH", model, "LC1", 2, 2, result, status);
    database.messages();
    // Covers two things at once: the name is found although it is in lower case, and the plates
    // that A* also selects are refused without stopping the change for the members.
    change("PSSCT", "A*").text("NAME", "flat");
    CHGBCM();
    EXPECT_EQ(records_in("CCH"), 0);
    // The last two places are the material values of the plates beside the member. They do not
    // belong to the section and have to survive its change.
    const Reals flat = {.2F, .02F, 0, 0, 0, 0, 2.1E11F, 3.55E8F};
    EXPECT_EQ(values("BCM.STF", "AS1.1"), flat);
    // In a girder model these two places of the stiffener array are 0 and stay so.
    EXPECT_EQ(values("BCM.STF", "ABG1"), (Reals{.2F, .02F, 0, 0, 0, 0, 0, 0}));
    EXPECT_TRUE(shows(database.messages(), "Capacity Models of type STF,GIR,USP or OSP.")); // the plates among them
    change("PGSCT", "AG1").text("NAME", "FLAT");
    CHGBCM();
    EXPECT_EQ(values("BCM.GIR", "AG1"), flat);
    // An unknown section leaves the one set before, as the comparison with flat shows.
    change("PSSCT", "AS1.1").text("NAME", "L999");
    CHGBCM();
    EXPECT_TRUE(shows(database.messages(), "Section L999     does not exist"));
    EXPECT_EQ(values("BCM.STF", "AS1.1"), flat);

    MANMAT("CREATE", "S420", "PPLIMEL", 4, 4, std::array{2.1E11F, .3F, 4.2E8F, 2.52E8F}, status);
    change("PMAT", "AP1.1").text("NAME", "S420");
    CHGBCM();
    // This is the third of the values given for S420 above.
    EXPECT_EQ(values("BCM.MAT", "AP1.1")[0], 4.2E8F);
}

TEST(ModelChanges, TheDialogueHearsWhetherAllModelsHaveTheSameValue) {
    testing::ModelDatabase database;
    create_fields();
    int status = 0;
    // Returns true only for the answer 1, so an answer that was never put would read as no
    // difference.
    const auto differ = [&](const char* option, const char* models, const char* group, const char* name) {
        change(option, models).text("PHEAD", group).text("PNAM", name);
        CHGBCM();
        int answer = -1;
        XSGINT("DIFFER", answer, status);
        return answer == 1;
    };
    const char* stiffeners = "STIFFENER-PARAMETERS";
    const char* correction = "MOMENT-CORRECTION";
    EXPECT_FALSE(differ("GPVALS", "AS*", "PLATE-GEOMETRY", "t1"));
    EXPECT_FALSE(differ("GPVALS", "AS*", stiffeners, "SEND"));
    EXPECT_FALSE(differ("GACM", "AS*", correction, "SHAPE"));
    // Written directly to the database so that AS2.1 alone departs from AS1.1: a thickness of .01
    // against .015, and a sniped end.
    CapacityModel last = CapacityModel::read(NamedField("BCM.NAME").find("AS2.1"));
    last.thickness_before = .01F;
    last.end_condition = EndCondition::sniped;
    last.write();
    EXPECT_TRUE(differ("GPVALS", "AS*", "PLATE-GEOMETRY", "t1"));
    EXPECT_TRUE(differ("GPVALS", "AS*", stiffeners, "SEND"));
    // A single model has nothing to differ from, whatever its value.
    EXPECT_FALSE(differ("GPVALS", "AS2.1", stiffeners, "SEND"));

    // The word is the same, its factors are not.
    for (const char* model : {"AS1.1", "AS2.1"}) {
        int stored = 0;
        change("PACM", model).text("PHEAD", correction).text("PNAM", "SHAPE").text("CVALUE", "USERSPEC");
        XSPINT("IVALUE", 3, status);
        // The third character of the name picks the second factor: .1 for AS1.1 and .2 for AS2.1.
        XSPRVC("RVECTOR", Reals{-.025F, model[2] == '1' ? .1F : .2F, -.03F}, 3, stored, status);
        CHGBCM();
    }
    EXPECT_TRUE(differ("GACM", "AS*", correction, "SHAPE"));
}

TEST(ModelChanges, ASectionInAnotherUnitIsRefused) {
    testing::ModelDatabase database;
    create_fields();
    int status = 0;
    // The model has its lengths in m, so this section in mm counts as having a web 12 m thick,
    // which is more than its plates are wide.
    MANSEC("CREATE", "MM", "GLSEC", 8, 8, std::array{250.0F, 12.0F, 90.0F, 15.0F, 1.0F, 1.0F, 0.0F, 0.0F}, status);
    // Copies from before the attempts; the arrays have to equal them at the end.
    const Reals stiffener = values("BCM.STF", "AS1.1");
    const Reals girder = values("BCM.GIR", "AG1");
    for (const char* option : {"PSSCT", "PGSCT"}) {
        database.messages();
        change(option, "A*1").text("NAME", "MM");
        CHGBCM();
        // ABG1 is the first model that A*1 selects and has both stiffeners and girders, so it
        // leads the list of misfits for either option.
        EXPECT_TRUE(shows(database.messages(), "These Capacity Models were not changed:\n          ABG1 ")) << option;
    }
    EXPECT_EQ(values("BCM.STF", "AS1.1"), stiffener);
    EXPECT_EQ(values("BCM.GIR", "AG1"), girder);
}

TEST(ModelChanges, OfPlatesReachTheMembersBesideThem) {
    testing::ModelDatabase database;
    create_fields();
    int status = 0;
    MANMAT("CREATE", "S235", "PPLIMEL", 4, 4, std::array{2.0E11F, .3F, 2.35E8F, 1.41E8F}, status);
    int result = -1;
    // Three results, of which the change of AP1.2 has to delete two: that of the plate and that of
    // AS1.1 beside it. The one of AS2.1 stays.
    for (const char* model : {"AS1.1", "AS2.1", "AP1.2"}) FOCPAR("CCH", model, "LC1", 2, 2, result, status);

    change("PMAT", "AP1.2").text("NAME", "S235");
    CHGBCM();
    // Leaves out the six places of the section and returns the two material values that the member
    // takes from its plates.
    const auto attached = [](const char* field, const char* model) {
        const Reals all = values(field, model);
        return Reals(all.begin() + 6, all.end());
    };
    const Reals S235 = {2.0E11F, 2.35E8F};
    const Reals S355 = {2.1E11F, 3.55E8F};
    EXPECT_EQ(attached("BCM.STF", "AS1.1"), S235);
    EXPECT_EQ(attached("BCM.GIR", "AG1"), S235);
    // AS2.1 lies between other plates, and ABS1.1 belongs to the other field, so neither follows
    // AP1.2.
    EXPECT_EQ(attached("BCM.STF", "AS2.1"), S355);
    EXPECT_EQ(attached("BCM.STF", "ABS1.1"), S355);
    EXPECT_EQ(records_in("CCH"), 1) << "only the plate and the stiffener beside it were checked with another material";
    change("PMAT", "A*").text("NAME", "S355");
    CHGBCM();
    EXPECT_EQ(attached("BCM.STF", "AS1.1"), S355);
    // Repeats the check from the other side: a plate beside the second stiffener reaches that
    // stiffener and the same girder.
    change("PMAT", "AP2.1").text("NAME", "S235");
    CHGBCM();
    EXPECT_EQ(attached("BCM.STF", "AS2.1"), S235);
    EXPECT_EQ(attached("BCM.GIR", "AG1"), S235);

    database.messages();
    // Selects the two plates AP1.1 and AP1.2. The note must come once for both, and no deletion is
    // reported because neither has a result left.
    change("PPVALS", "AP1.*").text("PHEAD", "PLATE-GEOMETRY").text("PNAM", "t");
    XSPREA("RVALUE", .01F, status);
    CHGBCM();
    EXPECT_EQ(database.messages(), "       Parameter t changed for CM AP1.1\n       Parameter t changed for CM AP1.2\n"
                                   "     * NOTE: Stiffeners and girders keep the former thickness (T1, T2).\n");
    EXPECT_EQ(values("BCM.PAN", "AS1.1")[4], .015F) << "a parameter of its own";
}

TEST(ModelChanges, KeepTheMomentsThatThePressureHadInLoadsFromStresses) {
    testing::ModelDatabase database;
    create_fields();
    int status = 0;
    // The result cases get no basic cases, so their loads are not sums. A value of 1 for
    // changes_by_hand makes a load count as typed.
    const auto load = [&](const char* resultcase, std::initializer_list<LoadComponent> given, int changes_by_hand = 0) {
        MANRES("CREATE", resultcase, "Text", 0, "NONE", 0, status);
        ModelLoad values;
        values.changes = changes_by_hand;
        for (const LoadComponent c : given) values.given[c] = true;
        ASSERT_TRUE(store_load("AS1.1", resultcase, values));
    };
    const auto keeps = [&](const char* option, const char* group, const char* parameter, const char* word) {
        // Grows by 0.1 with each call, so every change brings a number not used before. A repeated
        // number could leave the moments as they were, and the message would be missing for the
        // wrong reason.
        static float value = 1;
        change(option, "AS1.1").text("PHEAD", group).text("PNAM", parameter).text("CVALUE", word);
        XSPREA("RVALUE", value += 0.1F, status);
        int stored = 0;
        XSPINT("IVALUE", 2, status);
        XSPRVC("RVECTOR", Reals{.5F, value}, 2, stored, status);
        database.messages();
        CHGBCM();
        return shows(database.messages(), "* Loads from stresses keep the former moments of their pressure.\n");
    };
    const char* correction = "MOMENT-CORRECTION";
    // Has pressure and bending like BENT below, but is typed, so it must not cause the message.
    // FORCE is from stresses but lacks the pressure.
    load("TYPED", {plat, Mbend}, 1);
    load("FORCE", {Mbend});
    EXPECT_FALSE(keeps("PACM", correction, "SHAPE", "ENVELOPE")) << "they have no pressure";
    load("BENT", {plat, Mbend});
    // The order matters, because each case starts from the model that the one before it left. With
    // the shape NONE the correction no longer acts on the pressure, so the last case expects no
    // message for lx although the first one did.
    const struct {
        const char* option;
        const char* group;
        const char* parameter;
        const char* word;
        bool keeps;
    } cases[] = {
        {"PPVALS", "PLATE-GEOMETRY", "lx", "", true},
        {"PPVALS", "PLATE-GEOMETRY", "ly1", "", true},
        {"PPVALS", "PLATE-GEOMETRY", "ly2", "", true},
        {"PPVALS", "PLATE-GEOMETRY", "t1", "", false},
        {"PPVALS", "STIFFENER-PARAMETERS", "msp", "", false},
        {"PPVALS", "STIFFENER-PARAMETERS", "SEND", "SNIPED", false},
        {"PACM", correction, "COMBINATION", "SCALED", true},
        {"PACM", correction, "SHAPE", "FIXED-FIXED", true},
        {"PACM", correction, "SHAPE", "NONE", true},
        {"PACM", correction, "COMBINATION", "SCALED", false}, // moments are those of the stresses now
        {"PPVALS", "PLATE-GEOMETRY", "lx", "", false},
    };
    for (const auto& [option, group, parameter, word, kept] : cases)
        EXPECT_EQ(keeps(option, group, parameter, word), kept) << parameter << " " << word;
    // The three loads are all still there: the message is only a warning, and none of them is a
    // sum that a moment correction would delete.
    EXPECT_EQ(records_in("CML"), 3);
}

TEST(ModelChanges, AMomentCorrectionDeletesLoadsThatWereCombinedWithTheOldOne) {
    testing::ModelDatabase database;
    create_fields();
    int status = 0;
    const auto load = [&](const char* resultcase, int basic_cases) {
        int record = -1;
        MANRES("CREATE", resultcase, "Text", 0, "NONE", basic_cases, status);
        FOCPAR("CML", "AS1.1", resultcase, 0, 0, record, status);
        return record;
    };
    load("BASIC", 0);
    load("COMBINED", 2);
    // Marks this load as typed. It has two basic cases like COMBINED, so the mark alone decides
    // that it is kept.
    NamedField("CML.UPD").put(load("TYPED", 2), std::array{1, 1});

    change("PACM", "AS1.1").text("PHEAD", "MOMENT-CORRECTION").text("PNAM", "SHAPE").text("CVALUE", "USERSPEC");
    int stored = 0;
    XSPINT("IVALUE", 3, status);
    XSPRVC("RVECTOR", Reals{-.025F, .1F, -.03F}, 3, stored, status);
    CHGBCM();
    // Places 2 to 4 hold the three factors of the shape; the last two are those of the
    // combination, still 1.
    EXPECT_EQ(values("BCM.ACM", "AS1.1"), (Reals{0, 5, -.025F, .1F, -.03F, 1, 1}));
    const auto kept = [](const char* resultcase) {
        int record = -1;
        FNDPAR("CML", "AS1.1", resultcase, record);
        return record != -1;
    };
    EXPECT_TRUE(kept("BASIC"));
    EXPECT_TRUE(kept("TYPED"));
    EXPECT_FALSE(kept("COMBINED"));
    EXPECT_TRUE(shows(database.messages(), "Capacity Model Load combinations deleted for AS1.1"));

    // Joins the word and the number of factors that the dialogue gets, as in "USERSPEC 3".
    // UNSCALED comes with 0, although two factors of 1 are stored.
    const auto told = [&](const char* parameter) {
        change("GACM", "AS1.1").text("PHEAD", "MOMENT-CORRECTION").text("PNAM", parameter);
        CHGBCM();
        Text<30> word;
        int reals = 0;
        XSGTXT("CVALUE", word, status);
        XSGINT("IVALUE", reals, status);
        return word.str() + " " + std::to_string(reals);
    };
    EXPECT_EQ(told("SHAPE"), "USERSPEC 3");
    EXPECT_EQ(told("COMBINATION"), "UNSCALED 0");
    change("PACM", "AS1.1").text("PHEAD", "MOMENT-CORRECTION").text("PNAM", "COMBINATION").text("CVALUE", "SCALED");
    XSPINT("IVALUE", 2, status);
    XSPRVC("RVECTOR", Reals{.8F, 1.2F}, 2, stored, status);
    CHGBCM();
    // The combination changes the first place and the last two, and the shape set before stays as
    // it was.
    EXPECT_EQ(values("BCM.ACM", "AS1.1"), (Reals{1, 5, -.025F, .1F, -.03F, .8F, 1.2F}));
    EXPECT_EQ(CapacityModel::read(NamedField("BCM.NAME").find("AS1.1")).correction.fe_factor, .8F);
}

} // namespace
} // namespace quav
