/*
 * Holds the usage factors of plates, stiffeners and girders to reference numbers, to refusals of
 * impossible dimensions and to properties that must survive random input. The small builders
 * return sound, unloaded members; a test then sets stresses and pressure, in newtons and metres
 * with compression negative, and runs the check. Two tests with a fixed seed go further: one
 * compares the working point search with a walk over the whole grid, the other raises the loads
 * step by step and watches that a failure lasts.
 */
#include "codecheck/hkv/girder.h"
#include "codecheck/hkv/plate.h"
#include "codecheck/hkv/stiffener.h"

#include <cmath>
#include <gtest/gtest.h>
#include <random>

using namespace quav;
using namespace quav::hkv;

namespace {

PlateInput plate(double length, double width, double t, double fy) {
    return {.lx = length, .ly = width, .t = t, .material = {.fy = fy, .E = 2.1e11, .ny = 0.3, .gammaM = 1.15F}};
}

/// Stiffener L 250x90x12/15 on a 15 mm plate, steel of 355 MPa.
StiffenerInput stiffener() {
    StiffenerInput in;
    in.lx = 3.2, in.ly1 = in.ly2 = 0.7, in.t1 = in.t2 = 0.015;
    // The web height is 0.25 less the flange, and ef = (0.09 - 0.012) / 2 = 0.039 moves the flange
    // wholly to one side, so HKVLBK sees an outstand of 0.039 + 0.039 = 0.078.
    in.profile = {.hw = 0.235F, .tw = 0.012F, .bf = 0.09F, .tf = 0.015F, .a = 0, .ef = 0.039F};
    in.pls = 2.1e11, in.pfy = 3.55e8;
    in.Ly = 2.8, in.Ltx = 3.2;
    in.material = {.fy = 3.55e8, .E = 2.1e11, .ny = 0.3, .gammaM = 1.15F};
    return in;
}

GirderInput girder() {
    GirderInput in;
    in.Ly = 8.4, in.lx1 = in.lx2 = 3.2, in.t1 = in.t2 = 0.015, in.lya = 0.7;
    in.stiffener = stiffener().profile;
    in.profile = {.hw = 0.6F, .tw = 0.025F, .bf = 0.3F, .tf = 0.025F};
    in.pfy = 3.55e8, in.Lty = 3.2, in.Lx = 9.6;
    in.material = {.fy = 3.55e8, .E = 2.1e11, .ny = 0.3, .gammaM = 1.15F};
    return in;
}

} // namespace

TEST(HkvPlate, ComparesWithKnownCases) {
    PlateInput in = plate(3.2, 0.7, 0.015, 3.55e8);
    // Forces per metre of edge become stresses when divided by the thickness: -1.05e6 / 0.015 is
    // -70 MPa, -3.0e5 / 0.015 is -20 MPa and 4.5e5 / 0.015 is 30 MPa.
    in.sigx1 = in.sigx2 = -1.05e6 / 0.015, in.sigy1 = in.sigy2 = -3.0e5 / 0.015, in.tau = 4.5e5 / 0.015, in.p = 2e4;
    const auto r = HKVPLTC(in);
    ASSERT_TRUE(r);
    EXPECT_NEAR(r->UCmax, 0.292, 0.0005);

    // The more compressed edge decides, whichever it is.
    for (const auto& [edge1, edge2] : {std::pair{-185e6, -140e6}, std::pair{-140e6, -185e6}}) {
        in = plate(2.4, 0.8, 0.012, 2.35e8);
        in.sigx1 = edge1, in.sigx2 = edge2;
        EXPECT_NEAR(HKVPLTC(in)->UCmax, 1.50, 0.005);
    }

    // Girders close together hold the plating between them.
    in = plate(0.5, 2.8, 0.022, 3.55e8);
    in.sigy1 = in.sigy2 = -3.3e8;
    EXPECT_NEAR(HKVPLTC(in)->UCpby, 0.787, 0.0005);

    // An edge yields, or almost
    in = plate(3, 0.7, 0.012, 3.55e8);
    // At 350 MPa of tension the second edge is just short of yield and does not govern, which
    // leaves 0.148. Above yield the squared ratio takes over: 360 / 355 squared is 1.028.
    in.sigx1 = -4e7, in.sigx2 = 3.5e8;
    EXPECT_NEAR(HKVPLTC(in)->UCmax, 0.148, 0.0005);
    in.sigx2 = 3.6e8;
    EXPECT_NEAR(HKVPLTC(in)->UCmax, std::pow(3.6 / 3.55, 2), 1e-6);
}

TEST(HkvPlate, YieldAndMissingStressesAreNotRefused) {
    PlateInput in = plate(3.2, 0.7, 0.015, 3.55e8);
    in.p = 1e4;
    EXPECT_EQ(HKVPLTC(in)->UCmax, 0) << "pressure alone";

    // The equivalent stress is sqrt(3) * 220 = 381 MPa. The check must still answer, with at least
    // the squared yield ratio of 1.15, since an empty result would hide an overload.
    in.tau = 2.2e8; // beyond yield in shear
    auto r = HKVPLTC(in);
    ASSERT_TRUE(r);
    EXPECT_EQ(r->UClat, 9999);
    EXPECT_GE(r->UCmax, 3 * std::pow(2.2e8 / 3.55e8, 2));

    in = plate(3.2, 0.7, 0.015, 3.55e8);
    in.sigy1 = -3e7, in.sigy2 = 0; // no longitudinal stress at all
    r = HKVPLTC(in);
    ASSERT_TRUE(r);
    EXPECT_EQ(r->UCpbx, 0);
    EXPECT_GT(r->UCpby, 0);

    // Tension cannot buckle the plate, so the usage is stress over design yield, 50 / (355 / 1.15)
    // = 0.162, and the buckling values stay 0.
    in.sigx1 = 0, in.sigx2 = 5e7, in.sigy1 = in.sigy2 = 4e7; // tension, also where one edge is free
    r = HKVPLTC(in);
    ASSERT_TRUE(r);
    EXPECT_NEAR(r->UCpbx, 5e7 / (3.55e8 / 1.15), 1e-6);
    EXPECT_EQ(r->Fcrx, 0);
    EXPECT_EQ(r->Syr, 0);

    in.p = 1e9; // a pressure that leaves no transverse resistance
    in.sigy1 = in.sigy2 = -1e7;
    EXPECT_GE(HKVPLTC(in)->UCmax, 1);
}

TEST(HkvRefusals, DimensionsAndStrengthsMustBePositive) {
    PlateInput a = plate(3.2, 0.7, -0.015, 3.55e8);
    a.sigx1 = a.sigx2 = -1e8;
    EXPECT_FALSE(HKVPLTC(a));
    // The thickness is put right first, so that the negative material factor alone can cause the
    // refusal.
    a.t = 0.015, a.material.gammaM = -1.15;
    EXPECT_FALSE(HKVPLTC(a));
    StiffenerInput b = stiffener();
    b.profile.tf = -0.015F;
    EXPECT_FALSE(HKVSTFC(b));
    GirderInput c = girder();
    c.Lty = 0;
    EXPECT_FALSE(HKVGIRC(c));
}

TEST(HkvStiffener, ChecksThePanelStiffener) {
    StiffenerInput in = stiffener();
    // Plate and stiffener share the force of 3e6 per metre: the plate has 0.0105 of the whole
    // 0.01467 m2, so the stress is 3e6 / 0.015 * 0.716, about 143 MPa instead of 200.
    const double rx = 1 / 0.015 * 0.7 * 0.015 / (0.7 * 0.015 + 0.235 * 0.012 + 0.09 * 0.015);
    in.sigx = -3e6 * rx, in.sigy1 = in.sigy2 = -3e5 / 0.015, in.tau = 4.5e5 / 0.015, in.psd = 2e4;
    const auto check = HKVSTFC(in);
    ASSERT_TRUE(check);
    EXPECT_NEAR(check->results.UCmax, 0.731, 0.0005);
    EXPECT_EQ(check->CCstat, "OK-SIF1");
    EXPECT_EQ(check->LBstat, "OK-");
}

TEST(HkvStiffener, AnOverloadedMemberIsNeverGood) {
    StiffenerInput in = stiffener();
    in.lx = in.Ltx = 12; // slender: the axial force passes the Euler force well below yield
    for (const bool sniped : {false, true}) {
        in.sniped = sniped;
        in.sigx = -3e8;
        const auto check = HKVSTFC(in);
        ASSERT_TRUE(check);
        EXPECT_NEAR(check->results.UCint, sniped ? 4.12684 : 4.59638, 1e-5);
        EXPECT_EQ(check->CCstat.substr(0, 3), "**-");
    }

    in.sigx = 3.6e8; // tension above yield
    // The ratio, 1.014, is to the yield stress itself, without the material factor of 1.15.
    EXPECT_NEAR(HKVSTFC(in)->results.UCint, 3.6 / 3.55, 1e-6);
    GirderInput pulled = girder();
    // A girder runs along y, so its axial stress is sigy, where a stiffener has sigx.
    pulled.Ly = pulled.Lty = 20, pulled.sigy = 3.6e8;
    EXPECT_NEAR(HKVGIRC(pulled)->results.UCint, 3.6 / 3.55, 1e-6);
}

TEST(HkvGirder, ChecksThePanelGirder) {
    GirderInput in = girder();
    in.sigx1 = in.sigx2 = -5e7, in.sigy = -6e7, in.tau = 2e7, in.psd = 2e4;
    const auto check = HKVGIRC(in);
    ASSERT_TRUE(check);
    EXPECT_EQ(check->CCstat.substr(0, 3), "OK-");
    EXPECT_NEAR(check->results.Vsd, 2e4 * 8.4 * 3.2 / 2, 1);
}

TEST(HkvStiffener, IsNoStrongerForSupportsBeyondItsEndsOrATensionFieldInCompressedPlating) {
    StiffenerInput in = stiffener();
    in.sigx = -5e7, in.tau = 1.5e8, in.psd = 2e4, in.ly1 = in.ly2 = 0.9, in.t1 = in.t2 = 0.008;
    in.sigy1 = 1e7, in.sigy2 = -1e6;
    const StiffenerResults r = HKVSTFC(in)->results;
    // If the shear stayed below the buckling resistance of the plating, a tension field would have
    // nothing to add and the equality below would prove nothing.
    EXPECT_GT(in.tau, r.taucrl / in.material.gammaM);
    in.tension_field = true;
    EXPECT_EQ(HKVSTFC(in)->results.UCint, r.UCint);
    in.Ltx = 2 * in.lx;
    EXPECT_EQ(HKVSTFC(in)->results.lk, r.lk);
}

TEST(HkvStiffener, ShearReducesTheSectionAndTheVariantLeavesItsHalfOut) {
    StiffenerInput in = stiffener();
    in.sigx = -1e7;
    in.psd = 1e5;
    // The bisection needs the half resistance to lie between these two pressures. Sixty halvings
    // shrink the gap of 9e5 below the spacing of doubles, so low ends just within the limit and
    // high just beyond it.
    double low = 1e5;
    double high = 1e6;
    for (int i = 0; i < 60; ++i) { // the pressure at which the shear force reaches half the resistance
        in.psd = (low + high) / 2;
        const StiffenerResults r = HKVSTFC(in)->results;
        (r.Vsd > 0.5 * r.Vrd ? high : low) = in.psd;
    }
    in.psd = low;
    const auto whole = HKVSTFC(in);
    in.psd = high;
    const auto reduced = HKVSTFC(in);
    EXPECT_FALSE(whole->reduced);
    EXPECT_TRUE(reduced->reduced);
    // Past half the shear resistance the web, 0.235 by 0.012 or 0.00282 m2, drops out of the axial
    // area.
    EXPECT_NEAR(whole->results.Ae - reduced->results.Ae, 0.235 * 0.012, 1e-6);

    in = stiffener();
    in.profile.tw = 0.008F;
    in.lx = in.Ltx = 1.2, in.psd = 5.5e5, in.sigx = -1e6;
    const auto half_counts = HKVSTFC(in);
    in.variant = Variant::without_UCshr05;
    const auto half_left_out = HKVSTFC(in);
    // Both variants report the factor itself and differ only in whether it enters UCmax, so
    // leaving it out cannot raise the maximum.
    EXPECT_EQ(half_counts->results.UCshr05, half_left_out->results.UCshr05);
    EXPECT_LE(half_left_out->results.UCmax, half_counts->results.UCmax);
}

namespace {

/// Raises the loads of a member in steps; once it has failed it must not become good again.
template <typename Check>
void expect_failure_to_last(Check usage, const std::string& what) {
    double failed_at = 0;
    // Steps of 12 percent cover the range in 59 calls; what happens between two steps is not seen.
    for (double factor = 0.05; factor < 40; factor *= 1.12) {
        const std::optional<double> UCmax = usage(factor);
        if (UCmax && *UCmax >= 1 && failed_at == 0) failed_at = factor;
        if (failed_at == 0 || !UCmax) continue;
        // The assertion leaves only this function, so the calling loops ask HasFailure to stop at
        // the first bad case.
        ASSERT_GE(*UCmax, 1) << what << ": failed at factor " << failed_at << ", good again at " << factor;
    }
}

} // namespace

// The search skips most of the points, and must find to the last digit what a walk through all of them finds.
TEST(HkvProperty, TheWorkingPointIsTheBestOfAll) {
    std::mt19937 random(7);
    const auto between = [&](double low, double high) { return std::uniform_real_distribution<>(low, high)(random); };
    for (int i = 0; i < 20000 && !testing::Test::HasFailure(); ++i) {
        MemberForces f;
        f.psd = between(-1, 1), f.u = between(0, 0.3), f.Ne = between(2, 20);
        // A tenth of the cases have no axial force, and others one as small as 1e-12, where the
        // equations hardly depend on z and rounding picks the lowest point.
        f.N = between(0, 1) < 0.1 ? 0 : between(-3, 3) * std::pow(10, -between(0, 12));
        f.Nrd = between(1, 4), f.Nktrd = between(0.5, 1) * f.Nrd, f.Nkprd = between(0.5, 1) * f.Nrd;
        f.Mtrd = between(0.1, 1), f.Mprd = between(0.1, 1);
        // An end resistance of 0 makes the first equation infinite or undefined, which sends the
        // search through all steps.
        f.Mt1rd = between(0, 1) < 0.05 ? 0 : between(0.5, 1) * f.Mtrd, f.Mt2rd = between(0.5, 1) * f.Mtrd;
        f.M1 = between(0, 0.5), f.M2 = between(0, 0.5), f.M3 = between(0, 0.5), f.M4 = between(0, 0.5);
        Section e;
        e.zt = between(0.05, 0.3), e.zp = between(0.01, 0.2);
        // The grid repeats that of the search, with the same expressions in the same order,
        // because the results are compared for exact equality.
        const double t = 0.02, last = e.zp + t / 2, step = (e.zt + last) / 100;
        WorkingPoint best{1000, 0, 0};
        for (int k = 0; k <= 100; ++k) {
            const auto eq = HKVIEQ(f, -e.zt + k * step);
            const double largest = *std::max_element(eq.begin(), eq.end());
            if (largest < best.UCint) best = {largest, -e.zt + k * step, 0};
        }
        const WorkingPoint found = HKVZST(f, e, t, t);
        EXPECT_EQ(found.UCint, best.UCint) << "case " << i;
        EXPECT_EQ(found.z, best.z) << "case " << i;
    }
}

TEST(HkvProperty, RaisingTheLoadsNeverMakesAFailedMemberGood) {
    std::mt19937 random(20260101);
    const auto between = [&](double low, double high) { return std::uniform_real_distribution<>(low, high)(random); };
    const auto stress = [&] { return between(0, 1) < 0.25 ? 0.0 : between(-1.5e8, 1e8); };
    for (int i = 0; i < 1500 && !testing::Test::HasFailure(); ++i) {
        // Half the cases get equal stresses on both edges, which two independent draws would
        // hardly ever give.
        const double x1 = stress(), x2 = between(0, 1) < 0.5 ? x1 : stress(), y1 = stress();
        const double y2 = between(0, 1) < 0.5 ? y1 : stress(), tau = stress(),
                     p = between(-1, 1) < 0 ? 0 : between(-1e5, 1e5);
        const double s = between(0.4, 1.2), t = between(0.008, 0.03), fy = between(2.35e8, 4.2e8);
        const std::string what = "case " + std::to_string(i);

        PlateInput a = plate(s * between(1, 5), s, t, fy);
        expect_failure_to_last(
            [&](double k) -> std::optional<double> {
                // Each call scales the base loads afresh, so the factors do not pile up, while the
                // drawn dimensions stay.
                a.sigx1 = k * x1, a.sigx2 = k * x2, a.sigy1 = k * y1, a.sigy2 = k * y2, a.tau = k * tau, a.p = k * p;
                const auto r = HKVPLTC(a);
                return r ? std::optional(r->UCmax) : std::nullopt;
            },
            "plate " + what);

        StiffenerInput b = stiffener();
        b.ly1 = b.ly2 = s, b.t1 = b.t2 = t, b.material.fy = b.pfy = fy;
        b.lx = s * between(1, 8), b.Ltx = b.lx * between(0.3, 1), b.Ly = 5 * s;
        b.sniped = between(0, 1) < 0.3;
        b.profile.hw = static_cast<float>(between(0.1, 0.35));
        expect_failure_to_last(
            [&](double k) -> std::optional<double> {
                b.sigx = k * x1, b.sigy1 = k * y1, b.sigy2 = k * y2, b.tau = k * tau, b.psd = k * p;
                const auto r = HKVSTFC(b);
                return r ? std::optional(r->results.UCmax) : std::nullopt;
            },
            "stiffener " + what);

        GirderInput c = girder();
        c.lya = s, c.Ly = s * std::round(between(3, 12)), c.t1 = c.t2 = t, c.material.fy = c.pfy = fy;
        c.lx1 = c.lx2 = between(1.5, 4), c.profile.hw = static_cast<float>(between(0.4, 0.7));
        // A sniped end is not held against rotation, so the two flags are kept opposite.
        c.sniped = between(0, 1) < 0.3, c.fixed_ends = !c.sniped;
        expect_failure_to_last(
            [&](double k) -> std::optional<double> {
                c.sigx1 = k * x1, c.sigx2 = k * x2, c.sigy = k * y1, c.tau = k * tau, c.psd = k * p;
                const auto r = HKVGIRC(c);
                return r ? std::optional(r->results.UCmax) : std::nullopt;
            },
            "girder " + what);
    }
}
