/*
 * Holds the NPD checks of stiffeners, girders and plates to expected numbers, within narrow
 * tolerances. The member tests start from a beam with equal plating on both sides, add loads, and
 * compare usage factors and the status texts that name the governing failure. Others test the
 * column strength alone and the buckling factors of a plate.
 */
#include "codecheck/npd/member.h"
#include "codecheck/npd/plate.h"

#include <gtest/gtest.h>

// Everything in N and mm, with the material coefficient of ULS.

using namespace quav;
using namespace quav::npd;

namespace {

Material steel(float fy) {
    return {.fy = fy, .E = 210000, .ny = 0.3F, .gammam = 1.15F};
}

template <typename Input>
Input member(float l, float spacing, float t, float fy, Profile profile) {
    // Loads stay at 0 and the length and moment factors at their defaults, so a test names only
    // what it changes.
    Input in;
    in.l = in.Lt = l, in.b1 = in.b2 = spacing, in.t1 = in.t2 = t;
    in.profile = profile, in.material = steel(fy);
    return in;
}

} // namespace

TEST(NpdMembers, CompareWithKnownCases) {
    auto stiffener = member<StiffenerInput>(4800, 800, 10, 355, {.hw = 150, .tw = 12});
    // Under tension the usage is also taken without the transverse stress, and the larger one
    // counts.
    stiffener.Ly = 4000, stiffener.sigx = 320, stiffener.sigy1 = stiffener.sigy2 = -35;
    EXPECT_NEAR(NPDSTFC(stiffener)->results.UCmax, 1.04, 0.005);

    // Shear does not relieve a short one with wide plating.
    stiffener = member<StiffenerInput>(1000, 2000, 10, 355, {.hw = 120, .tw = 12});
    // The share of shear is 7 - 5 * (2000 / 1000)^2 = -13, which is cut off at 0. Uncut, it would
    // turn the shear into a tension that relieves the stiffener.
    stiffener.Ly = 4000, stiffener.sigx = -80, stiffener.tau = 120;
    EXPECT_NEAR(NPDSTFC(stiffener)->results.UCmax, 1.49, 0.005);

    auto girder = member<GirderInput>(9600, 2400, 30, 235, {.hw = 600, .tw = 20, .bf = 200, .tf = 25});
    girder.lya = 400, girder.stiffener = {.hw = 150, .tw = 12}, girder.sigy = -50;
    EXPECT_NEAR(NPDGIRC(girder)->results.UCmax, 0.80, 0.005);

    // A narrow flange that tips under a third of the yield stress
    girder = member<GirderInput>(4000, 7500, 15, 355, {.hw = 580, .tw = 20, .bf = 120, .tf = 20});
    girder.lya = 2000, girder.stiffener = {.hw = 138, .tw = 10, .bf = 80, .tf = 12}, girder.sigy = -47.43F;
    const auto tipping = NPDGIRC(girder);
    // Below 0.2 the bending stress is not magnified for deflection, but the compression is still
    // measured against fk, which torsion of the flange lowers.
    EXPECT_LT(tipping->results.lambda, 0.2);
    EXPECT_NEAR(tipping->results.UCmax, 1.306, 0.0005);
    EXPECT_EQ(tipping->CCstat, "**-FIF2");

    // Girders without stiffeners between them: none of the plating is left to them, which is no reason to refuse.
    girder = member<GirderInput>(7000, 700, 10, 355, {.hw = 300, .tw = 12, .bf = 120, .tf = 15});
    // With lya equal to the length, beta is about 28.8 and Cx about 0.062. The width on the plate
    // side comes to 7000 * (0.062 - 0.090), about -200, and is cut off at 0, hence be1 below.
    girder.lya = 7000, girder.sigy = -50, girder.p = 0.01F;
    const auto alone = NPDGIRC(girder);
    ASSERT_TRUE(alone);
    EXPECT_NEAR(alone->results.UCmax, 2.22, 0.005);
    EXPECT_EQ(alone->results.be1, 0);
}

TEST(NpdMembers, TellTheLocalBucklingUnderTheirLateralLoadAlone) {
    auto in = member<StiffenerInput>(3000, 700, 12, 355, {.hw = 220, .tw = 6.5F, .bf = 80, .tf = 12});
    in.Ly = 2800, in.sigx = -60;
    const auto compressed = NPDSTFC(in);
    EXPECT_EQ(compressed->CCstat, "OK-SIF2");
    // The web has 220 / 6.5 = 33.85. Under even compression its limit is 1.35 * sqrt(210000 / 355)
    // = 32.83, and the ratio of the two is 1.031.
    EXPECT_NEAR(compressed->results.LBweb, 1.031, 0.0005);
    EXPECT_EQ(compressed->LBstat, "**-LB2S");
    in.moments.mid = 4e6F; // relieves the web's compression
    const auto bent = NPDSTFC(in);
    // The results are those of the governing failure without lateral load, while LBstat now comes
    // from the one with the moment. So LBweb stays above 1 although LBstat is blank.
    EXPECT_EQ(bent->results.LBweb, compressed->results.LBweb);
    EXPECT_EQ(bent->CCstat, "OK-SIF2");
    EXPECT_EQ(bent->LBstat, "");

    // Transverse compression takes from the tension side of a compressed one.
    in = member<StiffenerInput>(3000, 700, 12, 355, {.hw = 250, .tw = 12, .bf = 90, .tf = 15});
    in.Ly = 2800, in.sigx = -20, in.sigy1 = in.sigy2 = -60, in.moments.mid = 1e8F;
    EXPECT_NEAR(NPDSTFC(in)->results.UCtens, 0.515, 0.0005);
}

TEST(NpdMembers, AreBentByThePressureOrByTheGivenMomentsWhicheverIsWorse) {
    auto in = member<StiffenerInput>(2200, 733, 18, 355, {.hw = 92, .tw = 6, .bf = 30, .tf = 8, .ef = 12});
    in.Ly = 2200, in.sigx = -28;
    // About 2.2e7; the 16 is the default msp, which holds with lateral load.
    const float M = 0.1F * 733 * 2200 * 2200 / 16; // that of the pressure
    // Pressure and moments are checked apart unless replace_pressure drops the pressure. That
    // happens when rounding is 0 or a moment exceeds the rounding threshold. With rounding 1e-5
    // the threshold is 1e-5 * 16 * M = 1.6e-4 * M, so a moment of 1e-7 * M counts as 0 and the
    // pressure stays.
    const struct {
        float p;
        Moments given;
        float Mbend;
        const char* CCstat;
    } cases[] = {
        {0.1F, {}, M, "**-PIF1"},
        {0.1F, {.mid = M / 2}, M, "**-PIF1"},
        {0.1F, {.mid = 2 * M}, 2 * M, "**-PIF1"},
        {0.1F, {.end1 = -M / 100}, M, "**-PIF1"},
        {-0.1F, {.end1 = -M / 100, .mid = M / 100}, -M, "**-SIF1"},
        {0.1F, {.replace_pressure = true, .mid = M / 100}, 0, "OK-SIF2"},
        {0.1F, {.replace_pressure = true, .mid = 1e-7F * M}, 0, "OK-SIF2"},
        {0.1F, {.replace_pressure = true}, 0, "OK-SIF2"}, // a wave's at this moment
        {0.1F, {.replace_pressure = true, .rounding = 1e-5F, .mid = 1e-7F * M}, M, "**-PIF1"}, // 0 but for rounding
        {0.1F, {.replace_pressure = true, .rounding = 1, .mid = M / 100}, M, "**-PIF1"},
    };
    for (const auto& c : cases) {
        in.p = c.p, in.moments = c.given;
        const auto check = NPDSTFC(in);
        // The number printed on failure is the index of the row.
        EXPECT_NEAR(check->results.Mbend, c.Mbend, 1e-5F * M) << &c - cases;
        EXPECT_EQ(check->CCstat, c.CCstat);
    }
}

TEST(ColumnBuckling, KeepsTheStrengthOfStockyMembers) {
    float fk = 0;
    // At almost no slenderness only the 0.001 of eccentricity is left to lower the strength: 355 /
    // 1.001 = 354.645.
    ASSERT_TRUE(BCKSTR(355, 0.001F, 0.0005F, 0.0005F, 0, fk));
    EXPECT_NEAR(fk, 354.645, 0.01);
}

TEST(NpdPlate, BucklesByTheRatioOfItsEdgeStressesAndSides) {
    // For even stress on 1000 x 900, ky is (1 + 0.9^2)^2 = 3.2761. The rows of 900 x 2000 repeat
    // those of 2000 x 900 with kx and ky exchanged.
    const struct {
        float lx, ly;
        float sig2; ///< beside -10 at the other edge
        double kx, ky;
    } cases[] = {
        {1000, 900, -10, 4, 3.2761},    {1000, 900, -4, 5.6, 4.5865},   {1000, 900, 5, 13.3, 10.822},
        {1000, 900, 10, 24, 19.44},     {1000, 900, 25, 11.76, 9.5846}, {1440, 900, -10, 4, 1.9338},
        {1440, 900, -4, 5.6, 2.7074},   {1440, 900, 5, 13.3, 5.6047},   {1440, 900, 10, 24, 9.4707},
        {1440, 900, 25, 11.76, 5.0659}, {2000, 900, -10, 4, 1.446},     {2000, 900, -4, 5.6, 2.0244},
        {2000, 900, 5, 13.3, 3.6581},   {2000, 900, 10, 24, 5.5681},    {2000, 900, 25, 11.76, 3.3976},
        {900, 2000, -10, 1.446, 4},     {900, 2000, -4, 2.0244, 5.6},   {900, 2000, 5, 3.6581, 13.3},
        {900, 2000, 10, 5.5681, 24},    {900, 2000, 25, 3.3976, 11.76},
    };
    for (const auto& c : cases) {
        PlateInput in;
        in.lx = c.lx, in.ly = c.ly, in.t = 12, in.material = steel(355);
        // The -10 stands at edge 1 in x but at edge 2 in y, so the result must not depend on which
        // edge comes first.
        in.sigx1 = in.sigy2 = -10, in.sigx2 = in.sigy1 = c.sig2;
        const PlateResults r = NPDPLTC(in)->results;
        EXPECT_NEAR(r.kx, c.kx, 1e-4 * c.kx) << c.lx << " " << c.sig2;
        EXPECT_NEAR(r.ky, c.ky, 1e-4 * c.ky) << c.lx << " " << c.sig2;
    }
}
