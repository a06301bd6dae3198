/*
 * Takes beam sections through their life in a model database: creation by action or by direct
 * call, reading after the database is reopened, use as a capacity model's profile, and refusal of
 * values that give none. Two helpers wrap MANSEC so that the tests can work with plain vectors.
 * SECDIM is the other end of the path, as it turns a stored section back into web and flange.
 */
#include "command/testing.h"
#include "model/sections/dimensions.h"
#include "model/sections/sections.h"
#include "model/testing.h"

#include <array>
#include <cmath>
#include <gtest/gtest.h>

namespace quav {
namespace {

// Returns MANSEC's status, 0 for a section that was made.
int create(TextIn name, TextIn kind, std::vector<float> values) {
    int status = 0;
    MANSEC("CREATE", name, kind, 30, static_cast<int>(values.size()), values, status);
    return status;
}

std::vector<float> read(TextIn mode, TextIn name) {
    Text<8> kind;
    std::vector<float> values(30);
    // Zero asks for all values. It also remains 0 when the section is missing, so the helper then
    // returns an empty vector.
    int count = 0;
    int status = 0;
    MANSEC(mode, name, kind, 30, count, values, status);
    values.resize(static_cast<std::size_t>(count));
    return values;
}

TEST(Sections, AreCreatedThroughTheirActionAndFoundAgain) {
    testing::ModelDatabase database;
    int status = 0;
    int stored = 0;
    // Seven values for the L's shape, shear factors and direction; the last two are numbers of
    // integration points and must not be taken for a root radius.
    const std::vector<float> l250 = {.25F, .012F, .09F, .016F, 1, 1, 0, 0, 0};
    XSPTXT("NAMSEC", "L250", status);
    XSPTXT("TYPSEC", "GLSEC", status);
    XSPINT("NSPAR", 9, status);
    XSPRVC("PARSEC", l250, 9, stored, status);
    UTSECT("CREATE");
    EXPECT_TRUE(testing::shows(database.messages(), "New user-defined section created : L250"));

    EXPECT_EQ(create("FB200", "GBARM", {.2F, .02F, .02F, 1, 1, 0, 0}), 0);
    EXPECT_EQ(create("BOX", "GBOX", {.4F, .012F, .02F, .016F, .3F, 1, 1, 0, 0}), 0);
    EXPECT_EQ(create("T300", "GIORH", {.3F, .01F, .15F, .015F, 0, 0, 1, 1, 0, 0, 0}), 0);
    EXPECT_EQ(create("GEN", "GBEAMG", {0, .004F, 1E-6F, 1.333333E-5F, 1E-7F}), 0);
    // The name alone decides: GEN is taken, so another kind under that name is refused too.
    EXPECT_EQ(create("GEN", "GBARM", {.2F, .02F, .02F, 1, 1}), -1);

    // From here on the values have to come from the stored database.
    database.reopen();
    EXPECT_EQ(read("READ", "L250"), l250);
    const std::vector<float> general = read("READ-G", "L250");
    ASSERT_EQ(general.size(), 17U);
    EXPECT_EQ(general[0], 0);
    EXPECT_NEAR(general[1], 4.248E-3, 1E-9);
    // Five values were given, yet the record holds all 17, the rest being 0.
    EXPECT_EQ(read("READ", "GEN").size(), 17U);

    // What a capacity model makes of them: web, flange, then the default data of the member.
    std::array<int, 3> reference{};
    MemberSection member;
    SECDIM(SectionLookup::by_name, "L250", reference, member, status);
    const Profile& profile = member;
    EXPECT_EQ(profile, (Profile{.25F - .016F, .012F, .09F, .016F, 0, (.09F - .012F) / 2}));
    EXPECT_EQ(member.buckling_factor, 1);
    EXPECT_EQ(member.moment_factor, 8);
    EXPECT_EQ(member.buckling_factor_p, .6F);
    EXPECT_EQ(member.moment_factor_p, 16);
    SECDIM(SectionLookup::by_name, "GEN", reference, member, status);
    // The bar with the same area and IY has the height sqrt(12 * 1.333333E-5 / .004) = .2.
    EXPECT_NEAR(member.hw, .2, 1E-6);
    EXPECT_TRUE(testing::shows(database.messages(), "NOTE: Section GEN     , equivalent BAR calculated"));
    SECDIM(SectionLookup::by_name, "NONE", reference, member, status);
    EXPECT_EQ(status, -1);
}

TEST(Sections, FromAResultsFileAreFoundByReference) {
    testing::ModelDatabase database;
    create("I500", "GIORH", {500, 10, 200, 16, 150, 12, 1, 1, 0, 0, 0});
    // A created section has the reference 0, 0, so the test writes one to make it findable that
    // way.
    NamedField("SEC.REF").put(NamedField("SEC.NAME").find("I500"), std::array{2, 31});
    // The first two numbers identify the section and the third is the flange option, here 2 for
    // the top flange.
    std::array<int, 3> reference = {2, 31, 2};
    MemberSection member;
    Text<8> name;
    int status = 0;
    SECDIM(SectionLookup::by_reference, name, reference, member, status);
    EXPECT_EQ(name.str(), "I500");
    EXPECT_EQ(member.bf, 200) << "the top flange";
    // An unknown option is reported, but the section is still delivered with status 0.
    reference[2] = 7;
    database.messages();
    SECDIM(SectionLookup::by_reference, name, reference, member, status);
    EXPECT_EQ(status, 0);
    EXPECT_TRUE(testing::shows(database.messages(), "Unknown flange option = 7"));

    // A damaged record of a section that only its general properties describe.
    const int record = NamedField("SEC.NAME").find("I500");
    // MANSEC does not create a GPIPE, so kind and properties are written straight into the record.
    // With area and second moment 0 no equivalent bar can be found.
    NamedField("SEC.TYP").put(record, TextIn("GPIPE"));
    NamedField("SEC.PAR1").put(record, std::array<float, 17>{});
    SECDIM(SectionLookup::by_reference, name, reference, member, status);
    EXPECT_EQ(status, -1);
    EXPECT_TRUE(testing::shows(database.messages(), "Section I500 gives no web and cannot be used."));
}

// Each case fails for its own reason: a dimension below 0, a division 0 / 0 in the centroid, an
// overflow of single precision, and a NaN that runs through the formulas.
TEST(Sections, ThatAreNoneAreRefused) {
    testing::ModelDatabase database;
    const struct {
        const char* why;
        const char* kind;
        std::vector<float> values;
    } cases[] = {
        {"negative width", "GIORH", {300, 10, -140, 15, 150, 15, 1, 1}},
        {"bar without width", "GBARM", {200, 0, 0, 1, 1}},
        {"too large to compute", "GBARM", {1E20F, 1E20F, 1E20F, 1, 1}},
        {"not a number", "GBARM", {NAN, 20, 20, 1, 1}},
    };
    for (const auto& c : cases) {
        // The same name serves every case. Had one of them been stored, the next would return -1
        // instead of -4.
        EXPECT_EQ(create("S1", c.kind, c.values), -4) << c.why;
        EXPECT_TRUE(testing::shows(database.messages(), "Section S1")) << c.why;
    }
    // A channel can be reduced to web and flange by SECKND, but there is no routine for its
    // general properties.
    EXPECT_EQ(create("S1", "GCHAN", {200, 10, 80, 12}), -3);
    EXPECT_TRUE(testing::shows(database.messages(), "ERROR: Cannot store section type GCHAN"));
    EXPECT_EQ(records_in("SEC"), 0);
}

} // namespace
} // namespace quav
