/*
 * Checks how SECKND reduces a beam section to the web and one flange that a capacity model works
 * with. The first test runs a table of section kinds and flange options through it and compares
 * the whole Profile exactly. The second covers what SECKND puts in place of an unknown option and
 * of a kind that has only general properties.
 */
#include "model/sections/dimensions.h"

#include <array>
#include <gtest/gtest.h>
#include <vector>

namespace quav {
namespace {

// The web height is the total height less the flange taken, or both flanges for GTONP: 315 - 12 -
// 15 = 288. The last Profile value is the flange's offset from the web, for GLSEC (90 - 12) / 2 =
// 39. Option 3 takes the smaller flange where the two differ.
TEST(MemberDimensions, OfEachSectionKindAndFlangeOption) {
    const struct {
        const char* kind;
        int option;
        std::vector<float> section;
        Profile member;
    } cases[] = {
        {"GBARM", 2, {200, 30, 50}, {200, 40}},
        {"GBOX", 1, {400, 12, 20, 16, 300}, {380, 12, 300, 20, 276}},
        {"GBOX", 2, {400, 12, 20, 16, 300}, {384, 12, 300, 16, 276}},
        {"GBOX", 3, {400, 12, 20, 16, 300}, {384, 12, 300, 16, 276}},
        {"GCHAN", 1, {200, 10, 80, 12}, {188, 10, 80, 12}},
        {"GDOBO", 1, {900, 14, 700, 15, 18}, {882, 14, 700, 18}},
        {"GDOBO", 3, {900, 14, 700, 15, 18}, {885, 14, 700, 15}},
        {"GIORH", 1, {500, 10, 200, 16, 150, 12}, {488, 10, 150, 12}},
        {"GIORH", 2, {500, 10, 200, 16, 150, 12}, {484, 10, 200, 16}},
        {"GIORH", 3, {500, 10, 200, 16, 150, 12}, {488, 10, 150, 12}},
        {"GIORH", 3, {500, 10, 200, 16, 200, 16}, {484, 10, 200, 16}},
        {"GLSEC", 1, {250, 12, 90, 16}, {234, 12, 90, 16, 0, 39}},
        {"GLSEC", 2, {250, 12, 90, 16}, {250, 12}},
        {"GLSEC", 3, {250, 12, 90, 16}, {234, 12, 90, 16, 0, 39}},
        {"GTONP", 1, {315, 10, 100, 15, 700, 12}, {288, 10, 100, 15}},
        {"GUSYI", 1, {500, 10, 200, 120, 16, 150, 80, 12}, {488, 10, 150, 12, 0, 5}},
        {"GUSYI", 2, {500, 10, 200, 120, 16, 150, 80, 12}, {484, 10, 200, 16, 0, 20}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.kind) + ", option " + std::to_string(c.option));
        Profile member;
        int option = c.option;
        // Starts at a value SECKND does not return here, so the check for 0 proves that it was
        // set.
        int status = 9;
        SECKND(c.kind, {}, c.section, option, member, status);
        EXPECT_EQ(status, 0);
        EXPECT_EQ(member, c.member);
    }
}

TEST(MemberDimensions, StandInForWhatIsNotKnown) {
    Profile member;
    int option = 7;
    int status = 0;
    SECKND("GIORH", {}, std::array{500.F, 10.F, 200.F, 16.F, 150.F, 12.F}, option, member, status);
    EXPECT_EQ(status, -1);
    EXPECT_EQ(option, 3) << "an unknown option is the automatic one";
    EXPECT_EQ(member.bf, 150);

    // A pipe becomes a bar of the same area and moment of inertia: 200 x 20.
    option = 1;
    // Area 4000 stands at index 1 and IY at index 3, so the height is sqrt(12 * 13333333 / 4000) =
    // 200 and the width 4000 / 200 = 20.
    SECKND("GPIPE", std::array{0.F, 4000.F, 0.F, 13333333.F}, {}, option, member, status);
    EXPECT_EQ(status, 1);
    EXPECT_NEAR(member.hw, 200, 1e-4);
    EXPECT_NEAR(member.tw, 20, 1e-4);
    EXPECT_EQ(member.bf, 0);
}

} // namespace
} // namespace quav
