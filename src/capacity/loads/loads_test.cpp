/*
 * Tests loads typed by hand, from the answers of the dialogue to the stored records. Most tests
 * create a panel and the resultcases in a fresh database, type a load for a pattern of model names
 * and compare the CML fields or the messages. The READ and WRITE actions of CRECML are also driven
 * directly through the parameter store, and EDTCML is fed with typed input. CML.RED is compared in
 * the order fx1, fx2, fy1, fy2, fxy.
 */
#include "capacity/loads/loads.h"

#include "capacity/loads/editor.h"
#include "capacity/testing.h"
#include "command/testing.h"
#include "model/settings/settings.h"
#include "model/tables/loadkey.h"

#include <gtest/gtest.h>

namespace quav {
namespace {

using testing::Arguments;
using testing::shows;
using testing::type_load;
using Reals = std::vector<float>;

// Finds the load of a model under LC1 only; the result stays -1 when there is none, which tests
// use to check that a load exists.
int load_of(TextIn model) {
    int record = -1;
    FNDPAR("CML", model, "LC1", record);
    return record;
}

// LC1 is static (kind 0) and WAVE complex (kind 1), so that a static load typed for WAVE is
// refused for its kind.
void create_cases() {
    int status = 0;
    MANRES("CREATE", "LC1", "HAND LOAD 1", 0, "NONE", 0, status);
    MANRES("CREATE", "WAVE", "Complex", 1, "NONE", 0, status);
}

TEST(ModelLoads, TypedLoadsReachEveryModelOfAPattern) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    ASSERT_TRUE(testing::Panel().create());
    // Reading the messages also empties them, so the comparison below sees only those of
    // type_load.
    database.messages();
    const std::vector<Text<8>> names = {"fx1", "fy1", "fy2", "fxy", "plat"};
    type_load("CREATE", "PANELS*", "LC1", names, {-3E6F, -3E5F, -3E5F, 4.5E5F, 2E4F});
    EXPECT_EQ(database.messages(), "       CM load values stored for 3 Basic Capacity Models\n");

    // After reopening, the values below come from what was stored in the database.
    database.reopen();
    const int load = load_of("PANELS1.1");
    ASSERT_NE(load, -1);
    EXPECT_EQ(NamedField("CML.REF").text<24>(load).str(), "LC1;PANELS1.1");
    // A stiffener is not asked for fx2, so it repeats fx1.
    EXPECT_EQ(NamedField("CML.RED").reals(load), (Reals{-3E6F, -3E6F, -3E5F, -3E5F, 4.5E5F}));
    EXPECT_EQ(NamedField("CML.AUX.VAL").reals(load)[0], 2E4F);
    EXPECT_EQ(NamedField("CML.AUX.FLG").integers(load)[0], 1);
    EXPECT_EQ(NamedField("CML.AUX.FLG").integers(load)[1], 0);
    EXPECT_EQ(NamedField("CML.UNR.SIG").reals(load), (Reals{-3E5F, -3E5F, -3E6F, -3E6F, -3E5F, -3E5F, -3E6F, -3E6F}));
    EXPECT_EQ(NamedField("CML.UNR.TAU").reals(load), Reals(8, 4.5E5F));

    int result = -1;
    int status = 0;
    // Puts a result in place that the first change has to delete, as it belongs to the load as it
    // was.
    FOCPAR("CCH", "PANELS1.1", "LC1", 2, 2, result, status);
    // Each new force replaces the old one, so -1E6 remains, while the components not named keep
    // their values.
    for (const float force : {-2E6F, -1E6F}) type_load("CHANGE", "PANELS1.1", "LC1", {"fx1"}, {force});
    EXPECT_EQ(records_in("CCH"), 0);
    EXPECT_EQ(NamedField("CML.RED").reals(load), (Reals{-1E6F, -1E6F, -3E5F, -3E5F, 4.5E5F}));
    // The first number counts the changes: 1 from CREATE and one more for each of the two CHANGE
    // runs.
    EXPECT_EQ(NamedField("CML.UPD").integers(load), (std::vector<int>{3, 1}));
}

TEST(ModelLoads, AModelOfAnotherTypeGetsTheStressOnBothItsSides) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    int status = 0;
    CURCOD(Access::store, "API", status); // checks whole panels too
    testing::Panel panel;
    panel.girders = {1, 1};
    panel.stiffeners = {{1, 1}, {1, 1}};
    ASSERT_TRUE(panel.create());
    // What a girder is asked for: two values along x, one along y.
    type_load("CREATE", "PANEL*", "LC1", {"fx1", "fx2", "fy1", "fxy"}, {-3, -2, -5, 1});
    const auto reduced = [](TextIn model) { return NamedField("CML.RED").reals(load_of(model)); };
    // A girder has no fy2 of its own and repeats fy1.
    EXPECT_EQ(reduced("PANELG1"), (Reals{-3, -2, -5, -5, 1}));
    // The typed fx2 of -2 gives way to fx1, as a stiffener has one value along x; its fy2 was not
    // given and follows fy1.
    EXPECT_EQ(reduced("PANELS1.1"), (Reals{-3, -3, -5, -5, 1}));
    EXPECT_EQ(reduced("PANELP1.1"), (Reals{-3, -2, -5, -5, 1}));
    // The whole panel repeats fx1 as well, but its fy2 is neither asked for nor copied and stays
    // 0.
    EXPECT_EQ(reduced("PANELO"), (Reals{-3, -3, -5, 0, 1}));
}

TEST(ModelLoads, APanelOfGirdersAloneTakesTheForceAlongThem) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    int status = 0;
    CURCOD(Access::store, "API", status);
    testing::Panel panel;
    ASSERT_TRUE(panel.create()); // PANELU has stiffeners
    panel.name = "FRAME";
    panel.girders = {1, 1};
    panel.stiffeners = {{1}, {1}};
    ASSERT_TRUE(panel.create());
    const auto fx1_of = [](TextIn model) { return NamedField("CML.RED").reals(load_of(model))[0]; };
    type_load("CREATE", "*", "LC1", {"fx1", "fx2", "fy1", "fxy"}, {-3, -2, -5, 1});
    // With both fx1 and fy1 given, they are swapped for FRAMEU, so its fx1 is the typed fy1.
    // PANELU and the girder FRAMEG1 take fx1 as typed.
    EXPECT_EQ(fx1_of("FRAMEU"), -5);
    EXPECT_EQ(fx1_of("PANELU"), -3);
    EXPECT_EQ(fx1_of("FRAMEG1"), -3);
    type_load("CHANGE", "*", "LC1", {"fx1", "fy1"}, {-7, -8});
    EXPECT_EQ(fx1_of("FRAMEU"), -8);
    EXPECT_EQ(fx1_of("PANELU"), -7);
    // With fx1 alone there is nothing to swap: the -4 stays along x.
    type_load("CHANGE", "FRAMEU", "LC1", {"fx1"}, {-4});
    EXPECT_EQ(fx1_of("FRAMEU"), -4);
}

TEST(ModelLoads, OfZerosAreKept) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    ASSERT_TRUE(testing::Panel().create());
    database.messages();
    type_load("CREATE", "PANEL*", "LC1", {"fx1", "Mbend"}, {0, 5}); // plates have no moment
    EXPECT_EQ(database.messages(), "       CM load values stored for 7 Basic Capacity Models\n");
    // A plate needs its record even with a force of 0, since a later CHANGE fails with
    // load_missing when it finds none.
    EXPECT_NE(load_of("PANELP1.1"), -1);
}

TEST(ModelLoads, WhatIsNotStoredIsTold) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    ASSERT_TRUE(testing::Panel().create());
    const auto told = [&](const char* mode, const char* models, const char* resultcase) {
        database.messages();
        type_load(mode, models, resultcase, {"fx1"}, {-3});
        return database.messages();
    };
    const std::string not_stored = "    ** CM load values could not be stored\n       Error flag :";
    // No model has this name, so nothing is stored and nothing fails either: the flag keeps its
    // initial 0.
    EXPECT_EQ(told("CREATE", "NONE", "LC1"), not_stored + "     0\n");
    EXPECT_EQ(told("CHANGE", "PANELS1.1", "LC1"),
              not_stored + "    -3\n       There is no load yet. CREATE LOAD-ON-CAPACITY-MODEL makes one.\n");
    // LC9 does not exist, which gives -4; WAVE below exists but is complex, which gives -5 for a
    // static load.
    EXPECT_EQ(told("CREATE", "PANELS1.1", "LC9"), not_stored + "    -4\n");
    EXPECT_EQ(told("CREATE", "PANELS1.1", "WAVE"), not_stored + "    -5\n");
    EXPECT_EQ(told("CREATE", "PANELS1.1", "LC1"), "       CM load values stored for PANELS1.1\n");
    // The load made just above is in the way for PANELS1.1 only. The other two stiffeners still
    // get theirs, as a failure other than a full database does not end the loop.
    EXPECT_EQ(told("CREATE", "PANELS*", "LC1"),
              "       CM load values stored for 2 Basic Capacity Models\n"
              "    ** CM load values could not be stored for PANELS1.1\n"
              "       Error flag :    -1\n"
              "       There is a load already. CHANGE LOAD-ON-CAPACITY-MODEL alters it.\n");
}

TEST(ModelLoads, TheDialogueGetsTheComponentsOfTheFirstModel) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    ASSERT_TRUE(testing::Panel().create());
    type_load("CREATE", "PANELP1.1", "LC1", {"fx1", "fx2", "pdfl"}, {-3, -2, 7});
    const auto read = [&](const char* mode, const char* model, const char* resultcase) {
        Arguments().text("RMODE", mode).text("BCMNAM", model).text("RESNAM", resultcase);
        database.messages();
        CRECML("READ");
        std::vector<Text<8>> names(20);
        Reals values(20);
        int kind = 0, n = 0, status = 0;
        XSGINT("CMLCPX", kind, status);
        // READ returns before it stores CMLCPX when something is wrong, so a missing value means
        // that the messages hold the answer.
        if (status != 0) return database.messages();
        XSGTVC("CMLCMP", names, 20, n, status);
        XSGRVC("CMLSVA", values, 20, n, status);
        std::string text = std::to_string(kind);
        for (std::size_t i = 0; i < static_cast<std::size_t>(n); ++i)
            text += " " + names[i].str() + "=" + std::to_string(static_cast<int>(values[i]));
        return text;
    };
    EXPECT_EQ(read("CHANGE", "PANELP1.1", "LC1"), "0 fx1=-3 fx2=-2 fy1=0 fy2=0 fxy=0 plat=0 pdfl=7 pbst=0");
    // A new load takes its kind from the resultcase and its components from the type of the first
    // model, all with value 0.
    EXPECT_EQ(read("CREATE", "PANELS*", "WAVE"), "1 fx1=0 fy1=0 fy2=0 fxy=0 plat=0 Mbend=0 Mbend1=0 Mbmid=0 Mbend2=0");
    const auto differs = [&](const char* models) {
        read("CHANGE", models, "LC1");
        std::vector<int> flags(20);
        int n = 0, status = 0;
        XSGIVC("CMLDIF", flags, 20, n, status);
        flags.resize(static_cast<std::size_t>(n));
        return flags;
    };
    type_load("CREATE", "PANELP1.2", "LC1", {"fx1", "fx2", "pdfl"}, {-3, -2, 8});
    type_load("CREATE", "PANELS1.2", "LC1", {"fx1", "plat"}, {-3, 1});
    // A single model is compared with itself, so nothing differs.
    EXPECT_EQ(differs("PANELP1.2"), (std::vector<int>{0, 0, 0, 0, 0, 0, 0, 0}));
    // Only pdfl, the seventh component, differs: 7 against 8. Models without a load under LC1 are
    // passed over.
    EXPECT_EQ(differs("PANELP*"), (std::vector<int>{0, 0, 0, 0, 0, 0, 1, 0}));
    // A plate's other side differs, which a stiffener is not asked for: fx1 changes both.
    EXPECT_EQ(differs("PANEL&1.2"), (std::vector<int>{1, 0, 0, 0, 1, 0, 0, 0, 0}));
    EXPECT_TRUE(shows(read("CREATE", "NONE", "LC1"), "BCM does not exist"));
    EXPECT_TRUE(shows(read("CREATE", "PANELS1.1", "LC9"), "Resultcase does not exist"));
    EXPECT_TRUE(shows(read("CHANGE", "PANELS1.1", "LC1"), "CM load does not exist"));
}

TEST(ModelLoads, AChangeKeepsWhatTheUserDidNotName) {
    testing::ModelDatabase database;
    testing::create_material_and_section();
    create_cases();
    testing::Panel panel;
    panel.girders = {1, 1};
    panel.stiffeners = {{1, 1}, {1, 1}};
    ASSERT_TRUE(panel.create());
    type_load("CREATE", "PANELS1.1", "LC1", {"fx1", "fxy", "plat"}, {-3, 1, 5});
    type_load("CREATE", "PANELS2.1", "LC1", {"fx1", "fxy", "plat"}, {-8, 2, 6});
    type_load("CREATE", "PANELP1.1", "LC1", {"fx1", "fx2", "fxy"}, {-4, -2, 3});
    // As the dialogue does for the first stiffener: fx1 times 2, fxy as it is, plat 7.
    int stored = 0;
    int status = 0;
    // Each component has a factor and a term at the same position: {2, 0} doubles fx1, {1, 0}
    // keeps fxy and {0, 7} sets plat to 7 whatever it was.
    Arguments()
        .text("WMODE", "CHANGE")
        .text("RESNAM", "LC1")
        .integer("CMLCPX", 0)
        .reals("CMLSVA", {0, 0, 7})
        .reals("CMLSFA", {2, 1, 0});
    XSPTVC("CMLCMP", std::vector<Text<8>>{"fx1", "fxy", "plat"}, 3, stored, status);
    // The parameters stay in the store between the runs, so only the name of the models is
    // replaced.
    for (const char* models : {"PANELS*", "PANELP1.1"}) {
        XSPTXT("BCMNAM", models, status);
        CRECML("WRITE");
    }
    const auto reduced = [](TextIn model) { return NamedField("CML.RED").reals(load_of(model)); };
    EXPECT_EQ(reduced("PANELS1.1"), (Reals{-6, -6, 0, 0, 1}));
    EXPECT_EQ(reduced("PANELS2.1"), (Reals{-16, -16, 0, 0, 2}));
    // The plate has an fx2 that was not named. It changes as fx1 does, from its own value: 2 * -2
    // = -4.
    EXPECT_EQ(reduced("PANELP1.1"), (Reals{-8, -4, 0, 0, 3}));
    EXPECT_EQ(NamedField("CML.AUX.VAL").reals(load_of("PANELS2.1"))[0], 7);
}

TEST(ModelLoads, ComponentsAreEditedOneAfterTheOther) {
    const std::vector<Text<8>> names = {"fx1", "Mbend", "Mbend1"};
    const Reals fixed = {10, 20, 30};
    const Reals real = {1, 2, 3};
    const Reals imaginary = {4, 5, 6};
    {
        // The empty line accepts the component offered next, Mbend, which then gets the 5.
        testing::Session session("fx1 -3.0E6\n\n5 mbend1 7\nend\n");
        const LoadChange change = EDTCML("CREATE", 0, names, {fixed, real, imaginary}, std::array{0, 0, 0});
        EXPECT_EQ(change.terms[0], (Reals{-3E6F, 5, 7}));
        EXPECT_EQ(change.factors[0], (Reals{0, 0, 0}));
        EXPECT_TRUE(shows(session.screen(), "Enter value of Mbend (STATIC part)"));
        EXPECT_TRUE(shows(session.screen(), "Select load component or END? /END/"));
    }
    // The first fx1 takes ADD 2 for its real part and MULTIPLY 3 for its imaginary part. The
    // second goes on from there: MULTIPLY 4 makes factor 4 and term 8, and the plain 9 replaces
    // the imaginary part.
    testing::Session session("fx1 add 2 multiply 3 fx1 multiply 4 9 mbend 8 pick 9 end\n");
    const LoadChange change = EDTCML("CHANGE", 1, names, {fixed, real, imaginary}, std::array{0, 0, 0});
    EXPECT_EQ(change.factors[1], (Reals{4, 0, 1}));
    EXPECT_EQ(change.terms[1], (Reals{8, 8, 0}));
    EXPECT_EQ(change.factors[2], (Reals{0, 0, 1}));
    EXPECT_EQ(change.terms[2], (Reals{9, 9, 0}));
    // A complex load has no static part, so that one is never asked for.
    EXPECT_EQ(change.factors[0], (Reals{1, 1, 1}));

    // What is only accepted stays: the models may have other values than the first one.
    testing::Session accepting("fx1 10 mbend;\n");
    // For Mbend, which differs, the offer is to add 0: accepting it leaves factor 1 and term 0
    // instead of giving all models the 20 of the first.
    const LoadChange accepted = EDTCML("CHANGE", 0, names, {fixed, real, imaginary}, std::array{1, 1, 0});
    EXPECT_EQ(accepted.factors[0], (Reals{0, 1, 1}));
    EXPECT_EQ(accepted.terms[0], (Reals{10, 0, 0}));
    // PICK offers no value where the models differ, so there is nothing to accept and fx1 stays
    // unchanged.
    testing::Session picking("fx1 pick;\n");
    EXPECT_EQ(EDTCML("CHANGE", 0, names, {fixed, real, imaginary}, std::array{1, 0, 0}).factors[0], (Reals{1, 1, 1}));
}

} // namespace
} // namespace quav
