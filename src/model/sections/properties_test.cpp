/*
 * Checks the four section routines against reference values, against mirror images and against
 * torsion formulas worked out by hand. All tests go through one helper that passes a list of
 * dimensions to a routine and returns its 16 results, which are then picked out by the names of an
 * enum.
 */
#include "model/sections/properties.h"

#include <array>
#include <gtest/gtest.h>
#include <vector>

namespace quav {
namespace {

// Positions in the result array. The order must match the one in which the routines fill it.
enum { AREA, IX, IY, IZ, IYZ, WXMIN, WYMIN, WZMIN, SHARY, SHARZ, SHCENY, SHCENZ, SY, SZ, outer_y, centroid };

using Routine = void (*)(std::span<const float>, std::span<float>);

// Results start at 0, so one that a routine leaves out shows up as 0.
std::array<float, 16> properties(Routine routine, const std::vector<float>& dimensions) {
    std::array<float, 16> p{};
    routine(dimensions, p);
    return p;
}

// Ratios are compared with 1, so the tolerance is relative and serves areas near 1e-2 as well as
// second moments near 1e-7.
TEST(SectionProperties, AgreeWithTheHandbookToSixDigits) {
    // Area, centroid height and second moments of the plain shapes, in metres.
    const struct {
        const char* section;
        Routine routine;
        std::vector<float> dimensions;
        double area, zc, Iy, Iz;
    } cases[] = {
        {"L 250x90x12/16",
         SPLSEC,
         {.25F, .012F, .09F, .016F, 1, 1, 0, 0},
         4.248e-3,
         .09062712,
         2.771651e-5,
         2.453482e-6},
        {"I 300x150x7.1/10.7",
         SPIORH,
         {.3F, .0071F, .15F, .0107F, .15F, .0107F, 1, 1},
         5.188060e-3,
         .15,
         7.998987e-5,
         6.02706e-6},
        {"I with unequal flanges",
         SPIORH,
         {.5F, .01F, .2F, .016F, .15F, .012F, 1, 1},
         9.72e-3,
         .2835144,
         3.713891e-4,
         1.4081e-5},
        {"flat bar 200x20", SPBARM, {.2F, .02F, .02F, 1, 1}, 4e-3, .1, 1.333333e-5, 1.333333e-7},
        {"bar with sloping sides", SPBARM, {.2F, .03F, .05F, 1, 1}, 8e-3, .1083333, 2.611111e-5, 1.133333e-6},
        {"box 400x300", SPBOX, {.4F, .012F, .02F, .016F, .3F, 1, 1}, 1.9536e-2, .189715, 4.882751e-4, 2.622545e-4},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.section);
        const auto p = properties(c.routine, c.dimensions);
        EXPECT_NEAR(p[AREA] / c.area, 1, 1e-6);
        EXPECT_NEAR(p[centroid] / c.zc, 1, 1e-6);
        EXPECT_NEAR(p[IY] / c.Iy, 1, 1e-6);
        EXPECT_NEAR(p[IZ] / c.Iz, 1, 1e-6);
    }
}

// The dimension lists end with K, so the root radius that would follow counts as 0. Exact equality
// is right here because turning only switches signs or picks BY - yc, and the rest is the same
// arithmetic.
TEST(SectionProperties, AnLTurnedRoundIsItsMirrorImage) {
    const auto left = properties(SPLSEC, {.25F, .012F, .09F, .016F, 1, 1, 0});
    const auto right = properties(SPLSEC, {.25F, .012F, .09F, .016F, 1, 1, 1});
    EXPECT_NEAR(left[IYZ], -4.640339e-6, 1e-11);
    EXPECT_EQ(right[IYZ], -left[IYZ]);
    EXPECT_EQ(right[SHCENY], -left[SHCENY]);
    EXPECT_FLOAT_EQ(left[outer_y], .01922034F);
    EXPECT_FLOAT_EQ(right[outer_y], .09F - .01922034F);
    for (const int same : {AREA, IX, IY, IZ, SHCENZ}) EXPECT_EQ(right[same], left[same]);
}

TEST(SectionProperties, TorsionFollowsTheShape) {
    // Equal sides reach the branch for squares; the general series would give about 0.1407 instead
    // of 0.141.
    const auto square = properties(SPBARM, {.1F, .1F, .1F, 1, 1});
    EXPECT_FLOAT_EQ(square[IX], .141F * 1e-4F);
    EXPECT_FLOAT_EQ(square[WXMIN], .208F * 1e-3F);

    const auto even = properties(SPIORH, {.3F, .01F, .15F, .01F, .15F, .01F, 1, 1});
    EXPECT_FLOAT_EQ(even[IX], 1e-6F * (.15F + .28F + .15F - .012F) / 3);
    // A bottom flange thicker by 1e-7 is enough to leave the formula for one thickness, and with
    // it the deduction of 1.2 thicknesses disappears.
    const auto uneven = properties(SPIORH, {.3F, .01F, .15F, .01F, .15F, .0100001F, 1, 1});
    EXPECT_NEAR(uneven[IX], 1.3e-6 * .58 / 3, 1e-11);

    // Bredt: 4 A^2 over the sum of length by thickness.
    const auto box = properties(SPBOX, {.21F, .01F, .01F, .01F, .11F, 1, 1});
    EXPECT_NEAR(box[IX], 4 * .02 * .02 / 60, 1e-10);
    // Equal flanges put shear centre and centroid at the same height.
    EXPECT_NEAR(box[SHCENZ], 0, 1e-7);
}

} // namespace
} // namespace quav
