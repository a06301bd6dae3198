/*
 * Compares the API checks of plates, panels and stiffeners with expected numbers. The first test
 * of each kind takes a few whole cases and looks mostly at the governing usage; the later ones run
 * tables of side lengths through one fixed load to reach the different pieces of the curves.
 * Within a test one input object is often changed step by step, so a case inherits whatever the
 * lines before it have set, and the order of the cases matters.
 */
#include "codecheck/api/member.h"
#include "codecheck/api/panel.h"
#include "codecheck/api/plate.h"

#include <gtest/gtest.h>

// Everything in N and mm, with the safety factors of NORMAL.

using namespace quav;
using namespace quav::api;

namespace {

// The proportional limit follows the yield stress: 355 gives 213, and 235 gives 141.
Material steel(float fy) {
    return {.fy = fy, .fp = 0.6F * fy, .E = 210000, .ny = 0.3F};
}

PlateInput plate(float lx, float ly, float t, float fy) {
    PlateInput in;
    in.lx = lx, in.ly = ly, in.t = t, in.material = steel(fy);
    return in;
}

// Both sides get the same spacing and thickness, so the means that the member checks form are
// simply these values. Lateral support is at the full length.
template <typename Input>
Input member(float l, float spacing, float t, float fy, Profile profile, float k, float m) {
    Input in;
    in.l = in.Lt = l, in.b1 = in.b2 = spacing, in.t1 = in.t2 = t;
    in.profile = profile, in.material = steel(fy);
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
    // The mean is (258 - 230) / 2 = 14, while the edge at 258 lies above the yield stress of 235.
    in.sigx1 = -230, in.sigx2 = 258; // an edge yields, the mean is small
    const auto bent = APIPLTC(in);
    EXPECT_NEAR(bent->results.UCmax, 1.21, 0.005);
    EXPECT_EQ(bent->CCstat, "**-PY");

    // However long a plate is, its width decides. It buckles in several half-waves.
    EXPECT_NEAR(APIBIX(100, 300, 5, 2.4e6F, 0, -1).Fy, 4 * 473.7, 2);
    // The expected 473.7 is pi2 * 2.4e6 / (100 * 100 * 5), for compression across the short side.
    // Compressed along its length, the plate of 100 by 300 above forms three square half-waves and
    // bears four times that. The two calls in the loop are the same plate turned by a right angle,
    // so they must agree.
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
    // Nothing but the web height changes, so the rise from 0.24 to 0.96 comes from the weaker
    // stiffener alone.
    u.stiffener.hw = 10;
    EXPECT_NEAR(APIUSPC(u)->results.UCmax, 0.96, 0.005);

    GriddedPanelInput o;
    o.Lx = 7200, o.Ly = 11200, o.lxa = 1200, o.lya = 800, o.t = 12, o.material = steel(235);
    o.stiffener = {.hw = 100, .tw = 10}, o.girder = {.hw = 400, .tw = 12, .bf = 150, .tf = 15};
    o.sigx = -80, o.sigy = -40;
    EXPECT_NEAR(APIOSPC(o)->results.UCinplS, 2.57, 0.005);

    // The spacings, thickness and material of the case before still hold; the girder becomes as
    // weak as the stiffener.
    o.Lx = 4800, o.Ly = 14400, o.girder = o.stiffener; // buckles in four half-waves along the girders
    o.sigx = 0, o.sigy = -40;
    EXPECT_NEAR(APIOSPC(o)->results.UCinplS, 1.04, 0.005);

    o.Lx = 9600, o.Ly = 4800, o.lxa = 2400;
    o.stiffener = {.hw = 200, .tw = 10, .bf = 100, .tf = 12}, o.girder = {.hw = 800, .tw = 14, .bf = 250, .tf = 20};
    o.sigx = -20, o.sigy = -50;
    EXPECT_NEAR(APIOSPC(o)->results.UCmax, 0.59, 0.005);
    o.p = 0.05F;
    EXPECT_NEAR(APIOSPC(o)->results.UCmax, 1.03, 0.005);
    // The pressure of 0.05 stays on. The effective width of 800 equals the stiffener spacing lya,
    // and 2246.79 is about 94 percent of the girder spacing of 2400.
    o.t = 60; // all of this plating acts with the stiffeners, and most of it with the girders
    EXPECT_EQ(APIOSPC(o)->results.Sye, 800);
    EXPECT_NEAR(APIOSPC(o)->results.Sxe, 2246.79, 0.01);
    EXPECT_NEAR(APIOSPC(o)->results.UCmax, 0.5557, 0.00005);
    o.t = 12;

    o.limit_states.serviceability = false, o.sigx = -260; // beyond yield, but only the lateral load is checked
    const auto ultimate = APIOSPC(o);
    EXPECT_EQ(ultimate->results.UCmax, ultimate->results.UCulatU);
    EXPECT_EQ(ultimate->CCstat, "OK-OPBE");
}

TEST(ApiStiffener, ComparesWithKnownCases) {
    StiffenerInput in = flat_bar();
    // The pressure gives a moment of 700 * 0.002 * 5000 * 5000 / 12, about 2.92e6 Nmm.
    in.sig = -20, in.p = 0.002F;
    EXPECT_NEAR(APISTFC(in)->results.UCmax, 1.06, 0.005);
    // Pure tension is compared with the effective section. The gross area is 9840, and the plating
    // acts with 0.9636 of its width, so the effective area is about 9534. The usage is 50 * 9840 *
    // 2 / (9534 * 355) = 0.29.
    in.sig = 50, in.p = 0;
    EXPECT_NEAR(APISTFC(in)->results.UCmax, 0.29, 0.005);

    in = tee();
    in.m = 12, in.p = 0.1F;
    EXPECT_NEAR(APISTFC(in)->results.UCmax, 0.87, 0.005);
    // Tension is added to bending instead of relieving it. The moment of 38.4e6 alone uses 0.872
    // of the capacity, and the tension adds 40 * 12800 * 2 / (11371 * 235) = 0.383, together about
    // 1.256.
    in.sig = 40;
    EXPECT_NEAR(APISTFC(in)->results.UCmax, 1.26, 0.005);

    in = tee();
    in.type = 2, in.sig = -50;
    // The axial force takes the shear by its absolute value, so both directions must give the same
    // usage.
    for (const float tau : {-40.0F, 40.0F}) {
        in.tau = tau;
        EXPECT_NEAR(APISTFC(in)->results.UCmax, 1.09, 0.005);
    }
    // Type 3 sets the axial force to zero, which also skips the tension terms. Without pressure
    // there is no moment either, so all four criteria are zero although sig and tau are not.
    in.type = 3, in.sig = 50; // nothing acts along it
    EXPECT_EQ(APISTFC(in)->results.UCmax, 0);

    in = member<StiffenerInput>(2400, 466, 6.6F, 235, {.hw = 80, .tw = 7.3F, .bf = 254, .tf = 28}, 1, 8);
    // The total area is 10771.6 and the flange has 7112 of it, so the plastic neutral axis lies in
    // the flange, 21.2 from its free face.
    EXPECT_NEAR(APISTFC(in)->results.Wpl, 367394, 40); // the flange is more than half of it
    in = member<StiffenerInput>(2400, 700, 8, 235, {.hw = 600, .tw = 20, .bf = 100, .tf = 12}, 1, 8);
    // The plating has 5600 of 18800 and the flange 1200, so the axis falls in the web, at (9400 -
    // 5600) / 20 + 8 = 198 from the free face of the plate.
    EXPECT_NEAR(APISTFC(in)->results.Wpl, 3627600, 400); // its plating less than half
}

// The curves of the code have a piece for each range of the ratio of the sides. These values come from a second
// computation too.

TEST(ApiPlate, TakesThePieceOfACurveThatFitsItsSides) {
    // Most unclamped rows have a partner with the sides exchanged, where We stays and fxb and fyb
    // change places. The usages differ between partners, because the load is -40 along x but -20
    // along y. Clamping changes We, fxb and fyb in these rows but neither usage.
    const struct {
        float lx, ly;
        bool clamped;
        double We, fxb, fyb, UCinplS, UCinplU;
    } cases[] = {
        {700, 1500, false, 1.6558, 43.215, 19.736, 1.6116, 0.47024},
        {700, 1500, true, 0.37631, 34.028, 23.139, 1.6116, 0.47024},
        {700, 900, false, 1.0326, 27.986, 20.875, 0.7408, 0.24837},
        {700, 900, true, 0.27417, 31.649, 22.556, 0.7408, 0.24837},
        {700, 1050, false, 1.2748, 33.109, 21.182, 0.99188, 0.30108},
        {700, 1050, true, 0.32175, 35.712, 23.139, 0.99188, 0.30108},
        {700, 1850, false, 1.7875, 49.17, 18.545, 1.9366, 0.61435},
        {700, 1850, true, 0.37631, 34.028, 23.139, 1.9366, 0.61435},
        {700, 2050, false, 1.8628, 51.042, 17.865, 2.0747, 0.70395},
        {700, 2050, true, 0.37631, 34.028, 23.139, 2.0747, 0.70395},
        {700, 2500, false, 1.8816, 51.042, 16.333, 2.2986, 0.86195},
        {700, 2500, true, 0.37631, 34.028, 23.139, 2.2986, 0.86195},
        {700, 3500, false, 1.8816, 51.042, 15.313, 2.5592, 1.1744},
        {700, 3500, true, 0.37631, 34.028, 23.139, 2.5592, 1.1744},
        {900, 700, false, 1.0326, 20.875, 27.986, 0.53521, 0.21511},
        {900, 700, true, 0.27417, 23.139, 31.649, 0.53521, 0.21511},
        {1500, 700, false, 1.6558, 19.736, 43.215, 0.67979, 0.32255},
        {1500, 700, true, 0.37631, 23.139, 34.028, 0.67979, 0.32255},
        {1850, 700, false, 1.7875, 18.545, 49.17, 0.70274, 0.39565},
        {1850, 700, true, 0.37631, 23.139, 34.028, 0.70274, 0.39565},
        {2050, 700, false, 1.8628, 17.865, 51.042, 0.70955, 0.44328},
        {2050, 700, true, 0.37631, 23.139, 34.028, 0.70955, 0.44328},
        {2500, 700, false, 1.8816, 16.333, 51.042, 0.71762, 0.48693},
        {2500, 700, true, 0.37631, 23.139, 34.028, 0.71762, 0.48693},
        {3500, 700, false, 1.8816, 15.313, 51.042, 0.72315, 0.55959},
        {3500, 700, true, 0.37631, 23.139, 34.028, 0.72315, 0.55959},
    };
    for (const auto& c : cases) {
        PlateInput in = plate(c.lx, c.ly, 12, 355);
        in.clamped = in.clamped_deflection = c.clamped;
        in.sigx1 = in.sigx2 = -40, in.sigy1 = in.sigy2 = -20, in.tau = 10, in.p = 0.02F;
        const PlateResults r = APIPLTC(in)->results;
        const std::pair<float, double> values[] = {
            {r.We, c.We}, {r.fxb, c.fxb}, {r.fyb, c.fyb}, {r.UCinplS, c.UCinplS}, {r.UCinplU, c.UCinplU}};
        for (const auto& [value, expected] : values)
            EXPECT_NEAR(value, expected, 1e-4 * expected) << c.lx << " " << c.ly;
    }
}

TEST(ApiPanel, TakesThePieceOfACurveThatFitsItsSides) {
    const struct {
        float Lx, Ly;
        double We, fxbp, fybp, fxbs, fybs, Platu;
    } cases[] = {
        {6000, 6936, 8.9978, 26.529, 26.946, 91.046, 0, 0.082314},
        {6000, 11270, 6.8076, 25.077, 36.655, 61.674, 28.865, 0.048089},
        {7474, 6000, 1.9751, 4.4806, 17.088, 10.396, 25.697, 0.090282},
        {8720, 6000, 2.0725, 3.1575, 15.776, 6.1665, 24.09, 0.087256},
        {9343, 6000, 2.0959, 3.2566, 21.51, 4.7332, 33.237, 0.092571},
        {9758, 6000, 2.1067, 3.0301, 21.657, 3.894, 33.557, 0.088192},
        {10796, 6000, 2.121, 2.599, 21.756, 2.3525, 33.876, 0.088782},
        {12042, 6000, 2.1217, 2.2793, 21.527, 1.3035, 33.628, 0.087992},
        {13703, 6000, 2.1032, 2.0297, 21.017, 0.5869, 32.906, 0.084531},
        {15364, 6000, 2.0844, 1.8429, 20.816, -0.0054245, 32.653, 0.082046},
        {15987, 6000, 2.0778, 1.8433, 20.788, 0.0047886, 32.608, 0.0787},
        {16402, 6000, 2.0736, 1.841, 20.778, 0, 32.592, 0.076619},
        {16818, 6000, 2.0694, 1.8369, 20.732, 0, 32.52, 0.081096},
        {17233, 6000, 2.0649, 1.8296, 20.649, 0, 32.391, 0.079066},
        {17856, 6000, 2.0642, 1.8253, 20.6, 0, 32.313, 0.076202},
        {18686, 6000, 2.0634, 1.8259, 20.607, 0, 32.324, 0.078546},
        {20762, 6000, 2.0634, 1.8259, 20.607, 0, 32.324, 0.075691},
        {29067, 6000, 2.0643, 1.8259, 20.607, 0, 32.324, 0.076135},
    };
    GriddedPanelInput in;
    in.lxa = 1500, in.lya = 750, in.t = 12, in.material = steel(235), in.sigx = -10, in.sigy = -5, in.p = 0.01F;
    in.stiffener = {.hw = 200, .tw = 10, .bf = 100, .tf = 12}, in.girder = {.hw = 400, .tw = 12, .bf = 200, .tf = 20};
    for (const auto& c : cases) {
        in.Lx = c.Lx, in.Ly = c.Ly;
        const GriddedPanelResults r = APIOSPC(in)->results;
        const std::pair<float, double> values[] = {{r.We, c.We},     {r.fxbp, c.fxbp}, {r.fybp, c.fybp},
                                                   {r.fxbs, c.fxbs}, {r.fybs, c.fybs}, {r.Platu, c.Platu}};
        // Some expected values are zero and one is slightly negative, so a purely relative
        // tolerance would be zero or below. The added 2e-5 keeps it positive.
        for (const auto& [value, expected] : values)
            EXPECT_NEAR(value, expected, 1e-4 * expected + 2e-5) << c.Lx << " " << c.Ly;
    }
}
