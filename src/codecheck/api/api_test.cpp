#include "codecheck/api/member.h"
#include "codecheck/api/panel.h"
#include "codecheck/api/plate.h"

#include <gtest/gtest.h>

// Everything in N and mm, with the safety factors of NORMAL.

using namespace quav;
using namespace quav::api;

namespace {

Material steel(float fy) {
    return {.fy = fy, .fp = 0.6F * fy, .E = 210000, .ny = 0.3F};
}

PlateInput plate(float lx, float ly, float t, float fy) {
    PlateInput in;
    in.lx = lx, in.ly = ly, in.t = t, in.material = steel(fy);
    return in;
}

template <typename Input>
Input member(float l, float spacing, float t, float fy, Profile profile, float k, float m) {
    Input in;
    in.l = in.Lt = l, in.b1 = in.b2 = spacing, in.t1 = in.t2 = t;
    in.profile = profile, in.material = steel(fy), in.pfy = fy;
    in.k = k, in.m = m;
    return in;
}

StiffenerInput flat_bar() {
    return member<StiffenerInput>(5000, 700, 12, 355, {.hw = 120, .tw = 12}, 1, 12);
}

StiffenerInput tee() {
    return member<StiffenerInput>(2400, 800, 12, 235, {.hw = 200, .tw = 10, .bf = 100, .tf = 12}, 1, 8);
}

} // namespace

TEST(ApiPlate, ComparesWithKnownCases) {
    PlateInput in = plate(2400, 800, 8, 355);
    in.sigy1 = in.sigy2 = -20;
    EXPECT_NEAR(APIPLTC(in)->results.UCinplS, 1.43, 0.005);

    in = plate(2400, 786, 15, 355);
    in.sigx1 = in.sigx2 = -60, in.sigy1 = in.sigy2 = -5;
    EXPECT_NEAR(APIPLTC(in)->results.UCinplS, 0.16, 0.005);

    in = plate(2400, 800, 12, 235);
    in.sigx1 = -230, in.sigx2 = 258; // an edge yields, the mean is small
    const auto bent = APIPLTC(in);
    EXPECT_NEAR(bent->results.UCmax, 1.21, 0.005);
    EXPECT_EQ(bent->CCstat, "**-PY");

    // However long a plate is, its width decides.
    for (const float l : {30000.0F, 300000.0F}) {
        EXPECT_NEAR(APIBIX(100, l, 5, 2.4e6F, -1, 0).Fx, 473.7, 0.5);
        EXPECT_NEAR(APIBIX(l, 100, 5, 2.4e6F, 0, -1).Fy, 473.7, 0.5);
    }
}

TEST(ApiPanel, ComparesWithKnownCases) {
    StiffenedPanelInput u;
    u.Lx = 2400, u.Ly = 4800, u.lya = 800, u.t = 12, u.material = steel(235), u.sigx = -10;
    u.stiffener = {.hw = 100, .tw = 10};
    EXPECT_NEAR(APIUSPC(u)->results.UCmax, 0.24, 0.005);
    u.stiffener.hw = 10;
    EXPECT_NEAR(APIUSPC(u)->results.UCmax, 0.96, 0.005);

    GriddedPanelInput o;
    o.Lx = 7200, o.Ly = 11200, o.lxa = 1200, o.lya = 800, o.t = 12, o.material = steel(235);
    o.stiffener = {.hw = 100, .tw = 10}, o.girder = {.hw = 400, .tw = 12, .bf = 150, .tf = 15};
    o.sigx = -80, o.sigy = -40;
    EXPECT_NEAR(APIOSPC(o)->results.UCinplS, 2.57, 0.005);

    o.Lx = 9600, o.Ly = 4800, o.lxa = 2400;
    o.stiffener = {.hw = 200, .tw = 10, .bf = 100, .tf = 12}, o.girder = {.hw = 800, .tw = 14, .bf = 250, .tf = 20};
    o.sigx = -20, o.sigy = -50;
    EXPECT_NEAR(APIOSPC(o)->results.UCmax, 0.59, 0.005);
    o.p = 0.05F;
    EXPECT_NEAR(APIOSPC(o)->results.UCmax, 1.03, 0.005);
}

TEST(ApiStiffener, ComparesWithKnownCases) {
    StiffenerInput in = flat_bar();
    in.sig = -20, in.p = 0.002F;
    EXPECT_NEAR(APISTFC(in)->results.UCmax, 1.06, 0.005);
    in.sig = 50, in.p = 0;
    EXPECT_NEAR(APISTFC(in)->results.UCmax, 0.29, 0.005);

    in = tee();
    in.m = 12, in.p = 0.1F;
    EXPECT_NEAR(APISTFC(in)->results.UCmax, 0.87, 0.005);
    in.sig = 40;
    EXPECT_NEAR(APISTFC(in)->results.UCmax, 1.26, 0.005);

    in = tee();
    in.type = 2, in.sig = -50;
    for (const float tau : {-40.0F, 40.0F}) {
        in.tau = tau;
        EXPECT_NEAR(APISTFC(in)->results.UCmax, 1.09, 0.005);
    }

    in = tee();
    in.sig = -20, in.sigy1 = in.sigy2 = 260; // the plating yields
    const auto yielding = APISTFC(in);
    EXPECT_NEAR(yielding->results.UCmax, 1.33, 0.005);
    EXPECT_EQ(yielding->CCstat, "**-PLT1");

    in = member<StiffenerInput>(2400, 466, 6.6F, 235, {.hw = 80, .tw = 7.3F, .bf = 254, .tf = 28}, 1, 8);
    EXPECT_NEAR(APISTFC(in)->results.Wpl, 367394, 40); // the flange is more than half of it
}
