/*
 * Exercises the material commands from end to end on a model database: creating, reading back,
 * finding by results-file reference, changing by dialogue and handing over to a capacity model.
 * One helper fills the parameter store and runs CREMTR, the other reads back through MATPAR, so
 * what a test compares has gone through the database. Each test makes its own database and the
 * materials that it needs. Refusals are recognised by their message text or by a status.
 */
#include "command/testing.h"
#include "model/materials.h"
#include "model/testing.h"

#include <array>
#include <gtest/gtest.h>

namespace quav {
namespace {

// The statuses are not looked at, so a refused creation does not show here; tests see it in the
// messages or in the values read back.
void create(TextIn name, TextIn type, const std::array<float, 4>& parameters) {
    int status = 0;
    int stored = 0;
    TBRSET();
    XSPTXT("NAMMAT", name, status);
    XSPTXT("TYPMAT", type, status);
    XSPINT("NMPAR", 4, status);
    XSPRVC("PARMAT", parameters, 4, stored, status);
    CREMTR("CREATE");
}

/// fy, fp, E, ny of a material; nothing when there is none.
std::vector<float> values(TextIn name) {
    // Mode 1 searches by name, so the reference stays at zeros.
    std::array<int, 2> reference{};
    std::vector<float> values(4);
    Text<8> type;
    int count = 0;
    int status = 0;
    MATPAR(1, name, reference, count, values, type, status);
    return status == 0 ? values : std::vector<float>();
}

TEST(Materials, AreCreatedAndFoundAgain) {
    testing::ModelDatabase database;
    int status = 0;
    Text<8> type;
    // On an empty table the question for "ALL" is answered with -2, and after the creations below
    // with 0.
    MANMAT("READ", "ALL", type, 0, 0, {}, status);
    EXPECT_EQ(status, -2);
    database.messages();

    create("S355", "PPLIMEL", {2.1E11F, .3F, 3.55E8F, 2.13E8F});
    EXPECT_TRUE(testing::shows(database.messages(), "New material created : S355"));
    create("S420", "PPLIMEL", {2.1E11F, .3F, 4.2E8F, 2.52E8F});
    // The second S355 brings other numbers on purpose: the values read further down prove that the
    // refusal left the first ones alone.
    create("S355", "PPLIMEL", {1, 1, 1, 1});
    EXPECT_TRUE(testing::shows(database.messages(), "Material already exists, cannot create."));

    database.reopen();
    // Creation takes E, ny, fy, fp, while MATPAR answers fy, fp, E, ny; hence the changed order.
    EXPECT_EQ(values("S355"), (std::vector<float>{3.55E8F, 2.13E8F, 2.1E11F, .3F}));
    EXPECT_EQ(values("S420").size(), 4U);
    EXPECT_TRUE(values("S690").empty());
    MANMAT("READ", "ALL", type, 0, 0, {}, status);
    EXPECT_EQ(status, 0);

    std::array<float, 30> parameters{};
    // A count of 0 asks for all parameters, here with room for 30; four are found, in the order of
    // creation, so fy is at index 2.
    int count = 0;
    MANMAT("READ", "S420", type, 30, count, parameters, status);
    EXPECT_EQ(count, 4);
    EXPECT_EQ(parameters[2], 4.2E8F);
    EXPECT_EQ(NamedField("MAT.PAR.NAM").texts<20>(NamedField("MAT.NAME").find("S355"))[2].str(),
              "Yield strength,   fy");
}

// For this type fy comes from the stiffness: 2.06E11 / 617.647 is about 3.335E8, and fp is 0.6 of
// that, about 2.001E8. The 7850 in third place is not taken for fy.
TEST(Materials, OfAResultsFileAreSteelByTheirStiffness) {
    testing::ModelDatabase database;
    create("M1", "MISOSEL", {2.06E11F, .29F, 7850, 0});
    // The reference is put into the record directly, since the helper gives none.
    NamedField("MAT.REF").put(NamedField("MAT.NAME").find("M1"), std::array{4, 17});
    const std::vector<float> m = values("M1");
    EXPECT_FLOAT_EQ(m[0], 2.06E11F / 617.647F);
    EXPECT_FLOAT_EQ(m[1], .6F * m[0]);
    EXPECT_EQ(m[3], .29F);

    std::array<int, 2> reference = {4, 17};
    std::array<float, 4> by_reference{};
    Text<8> name;
    Text<8> type;
    int count = 0;
    int status = 0;
    MATPAR(2, name, reference, count, by_reference, type, status);
    EXPECT_EQ(name.str(), "M1");
    EXPECT_EQ(by_reference[0], m[0]);
    // Same superelement but another number, so nothing may be found.
    reference = {4, 18};
    MATPAR(2, name, reference, count, by_reference, type, status);
    EXPECT_EQ(status, -1);
}

TEST(Materials, AreChangedByDialogue) {
    testing::ModelDatabase database;
    create("S355", "PPLIMEL", {2.1E11F, .3F, 3.55E8F, 2.13E8F});
    create("M1", "MISOSEL", {2.1E11F, .3F, 0, 0});
    testing::Session session("PROP 2.0E8\n");
    const auto change = [&](TextIn name, const std::string& typed) {
        int status = 0;
        session.type(typed);
        XSPTXT("NAME", name, status);
        CHGMTR();
    };
    change("S355", "PROP 2.0E8\n");
    EXPECT_EQ(values("S355")[1], 2.0E8F);
    EXPECT_TRUE(testing::shows(session.screen(), "The PROPORTIONAL-LIMIT-STRESS value for material S355 is updated."));
    // A refused stress must leave the stored one in place, which the check of 3.55E8 shows.
    change("S355", "YIELD 0\n");
    EXPECT_TRUE(testing::shows(session.screen(), "Material S355 was not modified. Stress value not accepted"));
    EXPECT_EQ(values("S355")[0], 3.55E8F);
    change("S355", "YIELD 3.45E8\n");
    EXPECT_EQ(values("S355")[0], 3.45E8F);
    // The type decides here, not the value: 4E8 would be a plausible yield strength.
    change("M1", "YIELD 4E8\n");
    EXPECT_TRUE(testing::shows(session.screen(), "Material M1 can not be changed, since the type is. MISOSEL"));
}

TEST(Materials, AreGivenToACapacityModel) {
    testing::ModelDatabase database;
    create("S355", "PPLIMEL", {2.1E11F, .3F, 3.55E8F, 2.13E8F});
    int model = 0;
    int status = 0;
    DEFOCR("BCM.NAME", "PLT1", model, status);
    NamedField("BCM.TYP").put(model, TextIn("PLT"));
    BCMMAT(model, "S355");
    EXPECT_EQ(NamedField("BCM.MAT").reals(model), values("S355"));
    database.messages();
    // An unknown material must leave the model with the values it had.
    BCMMAT(model, "S690");
    EXPECT_TRUE(testing::shows(database.messages(), "Material S690     does not exist."));
    EXPECT_EQ(NamedField("BCM.MAT").reals(model), values("S355"));
}

} // namespace
} // namespace quav
