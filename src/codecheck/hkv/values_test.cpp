// Every value of a few members that together take the branches of the formulas, worked out by a second program that was
// written from the code's text alone. Units: N and mm.

#include "codecheck/hkv/girder.h"
#include "codecheck/hkv/stiffener.h"

#include <gtest/gtest.h>

using namespace quav;
using namespace quav::hkv;

namespace {

/// One value of the results, for each case.
template <std::size_t cases>
struct Row {
    // Must equal the name in the results' own list, in the same place.
    const char* name;
    // In the order in which the test lists its cases.
    double expected[cases];
};

// Compares one case, the column `which`, with all values of its results. The array reference lets
// the compiler deduce the number of rows and cases, so a table with a row too many or too few is
// noticed.
template <std::size_t cases, std::size_t n, typename Results>
void expect_values(const Row<cases> (&rows)[n], std::size_t which, const Results& results) {
    // A result added to the list without a row here stops the comparison, and the loop below
    // cannot run past either end.
    ASSERT_EQ(Results::list().size(), n);
    for (std::size_t i = 0; i < n; ++i) {
        // Rows and results are paired by position; the name check then shows a changed order as
        // such, and not just as a wrong number.
        const auto& [name, value, text] = Results::list()[i];
        const double expected = rows[i].expected[which];
        EXPECT_STREQ(name, rows[i].name);
        // Expected values have six digits, so their rounding alone can be off by 5e-6 of the
        // value; the relative part leaves room for that. The absolute part serves expected zeros,
        // such as Fcrx of a pulled plate, where a relative tolerance would be 0. Cases count from
        // 1 in the message.
        EXPECT_NEAR(results.*value, expected, 2e-5 * std::abs(expected) + 1e-4) << name << ", case " << which + 1;
    }
}

// The F suffix gives ny and gammaM the value of the nearest float, as the constants in the checked
// formulas have. Digits beyond the seventh therefore differ from those of a plain 1.15.
constexpr Material S235{.fy = 235, .E = 210000, .ny = 0.3F, .gammaM = 1.15F};
constexpr Material S355{.fy = 355, .E = 210000, .ny = 0.3F, .gammaM = 1.15F};
// Web 235 by 12 under a flange of 90 by 15, which makes 250 in height. The last value sets the
// flange off by 90 / 2 - 12 / 2 = 39, so that it ends flush with the web.
constexpr Profile L250{235, 12, 90, 15, 0, 39};

// Compressed under pressure; bent both ways, thin; short and pulled; yielding.
constexpr Row<4> plate_values[] = {
    {"UCmax", {0.292249, 1.05003, 0.50856, 2.33881}},
    {"UClat", {0.0346332, -0.864404, 0.275538, 9999}},
    {"UCpbx", {0.292249, 0.74461, 0.0978723, 1.20031}},
    {"UCpby", {0.213511, 0.46799, 0.440426, 0.485915}},
    {"UCpbt", {0.168326, 0.476059, 0.50856, 0.280543}},
    {"UCxys", {0.121198, 1.05003, 0.419081, 2.33881}},
    {"sigx1", {-70, 60, 20, -300}},
    {"sigx2", {-70, -90, 0, -250}},
    {"sigy1", {-20, -25, 45, 120}},
    {"sigy2", {-20, 10, 90, 150}},
    {"tauxy", {30, -40, 60, 50}},
    {"Platrd", {0.577481, 0.0578433, 0.362927, 0}},
    {"Sxrd", {239.522, 90.6515, 204.348, 239.522}},
    {"Fcrx", {349.854, 58.3333, 0, 349.854}},
    {"Syr", {107.723, 47.0986, 0, 0}},
    {"Syrd", {93.6719, 40.9553, 204.348, 308.696}},
    {"Lambaw", {0.648576, 1.26372, 0.518594, 0.648576}},
    {"Taurdw", {178.226, 84.0232, 117.98, 178.226}},
    {"Taurdxys", {178.226, 73.8762, 117.98, 178.226}},
};

// Angle; tee with given moments; flat bar with sniped ends; box with a tension field, half its shear resistance used.
constexpr Row<4> stiffener_values[] = {
    {"UCmax", {0.761857, 0.689147, 1.0454, 1.5837}},
    {"UCpy1", {0.215836, 0.193215, 0.126289, -0.928305}},
    {"UCpy2", {0.215836, 0.133197, 0.126289, -0.928305}},
    {"UCint", {0.761857, 0.584407, 1.0454, 1.5837}},
    {"z*", {15.3214, 6.82282, 18.1656, 60.8014}},
    {"IntEq", {4, 1, 2, 4}},
    {"UCshr", {0.0445686, 0.0764073, 0.114426, 0.530227}},
    {"UCshr05", {0.0891372, 0.152815, 0.228852, 1.06045}},
    {"UCweb", {0.573083, 0.689147, 0.285714, 0.731595}},
    {"UCfla", {0.456516, 0.317008, 0, 0.188125}},
    {"sigx", {-150, -90, -25, -30}},
    {"sigy1", {-20, 60, -8, 20}},
    {"sigy2", {-20, -15, -4, 40}},
    {"tauxy", {30, 45, 10, 110}},
    {"se1", {550.509, 496.102, 378.47, 337.041}},
    {"se2", {550.509, 531.129, 378.47, 337.041}},
    {"Cxs1", {0.775915, 0.617983, 0.632394, 0.37449}},
    {"Cys1", {1.01357, 1.00347, 0.997454, 1}},
    {"Cxs2", {0.775915, 0.812422, 0.632394, 0.37449}},
    {"Cys2", {1.01357, 1.00578, 0.997454, 1}},
    {"Ae", {12427.6, 12994.5, 4227.76, 5496.33}},
    {"zt", {201.979, 215.617, 105.834, 135.039}},
    {"zp", {55.5214, 109.383, 18.1656, 132.961}},
    {"Iz", {2.29985e+06, 5.0625e+06, 10000, 9.33333e+06}},
    {"Ie", {1.03286e+08, 2.30694e+08, 4.97623e+06, 9.36307e+07}},
    {"ie", {91.1645, 133.241, 34.3079, 130.519}},
    {"Wep", {1.86029e+06, 2.10905e+06, 273936, 704195}},
    {"Wes", {511370, 1.06992e+06, 47019, 693363}},
    {"fE", {1817.09, 2357.69, 752.946, 19536.6}},
    {"lk", {3078.91, 3950.52, 1800, 1344.34}},
    {"Ctors", {0.380258, 0.295943, 0.0822945, 0}},
    {"fET", {552.449, 907.005, 907.866, 582.352}},
    {"fT", {306.439, 315, 235, 312.371}},
    {"lambdaT", {0.801619, 0.589319, 0.508772, 0.780767}},
    {"fKp", {318.649, 292.571, 198.126, 355}},
    {"fKs", {271.638, 289.369, 183.818, 312.371}},
    {"lambdap", {0.442004, 0.365521, 0.558666, 0.1348}},
    {"lambdas", {0.410661, 0.365521, 0.558666, 0.126448}},
    {"taucrg", {45.7786, 11.5989, 21.3746, 7.80885}},
    {"taucrl", {482.181, 333.962, 195.221, 85.4983}},
    {"Nsd", {-2.2005e+06, -1.4085e+06, -150000, -1.18578e+06}},
    {"qsdpr", {35.7753, 21.75, 19.574, 315}},
    {"qsdop", {7.77528, 0, 0, 0}},
    {"Vrd", {502596, 569318, 141576, 891128}},
    {"Vsd", {22400, 43500, 16200, 472500}},
    {"ksp1", {0.98923, 0.968904, 0.99728, 0.843778}},
    {"ksp2", {0.98923, 0.968904, 0.99728, 0.843778}},
    {"sigyrd1", {93.6719, 60.094, 58.226, 51.0671}},
    {"sigyrd2", {93.6719, 87.1718, 58.226, 51.0671}},
    {"taurdy1", {178.226, 158.144, 117.98, 178.226}},
    {"taurdy2", {178.226, 158.144, 117.98, 178.226}},
    {"taurd", {178.226, 158.144, 117.98, 74.3464}},
    {"Nrd", {3.83636e+06, 3.55937e+06, 863934, 1.69669e+06}},
    {"Nksrd", {2.9355e+06, 3.26974e+06, 675775, 1.49295e+06}},
    {"NkpRd", {3.44353e+06, 3.30593e+06, 728375, 1.69669e+06}},
    {"Ms1rd", {1.57858e+08, 2.93066e+08, 9.60823e+06, 2.14038e+08}},
    {"Ms2rd", {1.44983e+08, 2.93066e+08, 9.60823e+06, 2.08502e+08}},
    {"Mstrd", {1.57858e+08, 2.93066e+08, 9.60823e+06, 2.14038e+08}},
    {"Mprd", {5.74262e+08, 5.77697e+08, 5.59783e+07, 2.17382e+08}},
    {"Ne", {2.25821e+07, 3.30758e+07, 3.18328e+06, 1.0738e+08}},
};

// Tee; angle with sniped ends and given moments; short and pulled, half its shear resistance used, without the
// transverse stresses.
constexpr Row<3> girder_values[] = {
    {"UCmax", {0.702332, 0.892857, 1.44012}},
    {"UCint", {0.346059, 0.486152, 1.38355}},
    {"Z*", {77.3762, 178.202, -55.7789}},
    {"IntEq", {1, 2, 2}},
    {"UCshr", {0.0942626, 0.0772551, 0.720061}},
    {"UCshr05", {0.188525, 0.15451, 1.44012}},
    {"UCweb", {0.702332, 0.892857, 0.823045}},
    {"UCfla", {0.482853, 0.657143, 0.294101}},
    {"sigx1", {-50, -40, -120}},
    {"sigx2", {-30, 60, 20}},
    {"sigy", {-60, -30, 80}},
    {"tauxy", {20, -90, -40}},
    {"le1", {2714.71, 1663.54, 580.051}},
    {"le2", {2182.99, 1663.54, 580.051}},
    {"Cxg1", {0.983941, 0.974817, 0.95741}},
    {"Cyg1", {0.866327, 0.912186, 0.205911}},
    {"Ctau1", {0.995228, 0.748319, 0.980771}},
    {"Cxg2", {0.977419, 0.974817, 0.95741}},
    {"Cyg2", {0.801477, 0.912186, 0.205911}},
    {"Ctau2", {0.995228, 0.748319, 0.980771}},
    {"Ae", {55958.3, 30235.4, 11120.7}},
    {"zt", {466.624, 446.798, 351.019}},
    {"zp", {165.876, 178.202, 125.981}},
    {"Iz", {5.625e+07, 3.72317e+07, 5.625e+06}},
    {"Ie", {3.2191e+09, 1.73406e+09, 4.78e+08}},
    {"ie", {239.848, 239.483, 207.323}},
    {"Wep", {1.86588e+07, 9.7309e+06, 3.79422e+06}},
    {"Weg", {6.87611e+06, 3.88108e+06, 1.36175e+06}},
    {"fE", {1689.78, 3790.46, 11363.1}},
    {"ks", {8400, 5600, 2800}},
    {"fET", {910.818, 2430.3, 275.38}},
    {"fT", {350.16, 235, 204.92}},
    {"lambdaT", {0.624307, 0.310959, 1.1354}},
    {"fKp", {315.395, 230.203, 355}},
    {"fKg", {303.386, 229.154, 204.92}},
    {"lambdap", {0.458351, 0.248994, 0.176752}},
    {"lambdag", {0.455216, 0.248994, 0.13429}},
    {"fr0.4", {350.16, 235, 355}},
    {"fr0.8", {350.16, 235, 273.776}},
    {"taucrg", {164.154, 0, 213}},
    {"taucrl", {213, 141, 213}},
    {"Nysd", {-3.798e+06, -1.158e+06, 4.176e+06}},
    {"qsdpr", {79.692, 28.0526, 665.987}},
    {"qsdop", {0, 0, 0}},
    {"Vrd", {2.67338e+06, 1.13261e+06, 1.28322e+06}},
    {"Vsd", {252000, -87500, 924000}},
    {"M1sd", {4.68589e+08, 2.12465e+08, 4.35112e+08}},
    {"M2sd", {2.34295e+08, 3.06232e+08, 2.17556e+08}},
    {"Nrd", {1.7151e+07, 6.17854e+06, 3.43292e+06}},
    {"Nkgrd", {1.46573e+07, 6.02483e+06, 1.98162e+06}},
    {"Nkprd", {1.52376e+07, 6.05241e+06, 3.43292e+06}},
    {"Mg1rd", {2.09369e+09, 7.93091e+08, 4.20366e+08}},
    {"Mg2rd", {2.09369e+09, 7.93091e+08, 3.24186e+08}},
    {"Mgrd", {2.12263e+09, 7.93091e+08, 4.20366e+08}},
    {"Mprd", {5.75991e+09, 1.98849e+09, 1.17126e+09}},
    {"Ne", {9.45574e+07, 1.14606e+08, 1.26366e+08}},
};

/// With plating of 700 by 15, on 3200.
StiffenerInput compressed_angle() {
    // There is no pressure unless the caller sets it. pfy equals the material's fy, so the cap by
    // the plates changes nothing, and Ltx equals lx: no lateral support in between.
    StiffenerInput angle;
    angle.lx = 3200, angle.ly1 = 700, angle.ly2 = 700, angle.t1 = 15, angle.t2 = 15, angle.profile = L250;
    angle.pls = 210000, angle.pfy = 355, angle.Ly = 2800, angle.Ltx = 3200, angle.material = S355;
    angle.sigx = -150, angle.sigy1 = angle.sigy2 = -20, angle.tau = 30;
    return angle;
}

/// On 8400, with stiffeners between it and the next girders.
GirderInput wide_tee() {
    // Stresses and pressure are left to the caller, since the tests load the same girder
    // differently.
    GirderInput tee;
    tee.Ly = 8400, tee.lx1 = 3200, tee.lx2 = 2800, tee.t1 = 15, tee.t2 = 12, tee.lya = 700, tee.stiffener = L250;
    tee.profile = {600, 25, 300, 25, 0, 0}, tee.pfy = 355, tee.Lty = 3200, tee.Lx = 9600, tee.material = S355;
    return tee;
}

} // namespace

// Runs each plate through HKVPLTC and compares all its values with a column of plate_values.
TEST(HkvValues, OfPlates) {
    // The fields are length, width, thickness, material, the two sigx, the two sigy, tau and
    // pressure. In the second plate the design stresses take both ways: along, 0.75 * -90 = -67.5
    // is worse than -52.5 from inside the edge; across, -25 + 35 * 400 / 2400 = -19.2 is worse
    // than -18.75. The third is wider than long, for the other shear coefficient. The fourth
    // yields, so its pressure resistance is 0 and UClat is 9999, which stays out of UCmax.
    const PlateInput cases[] = {
        {3200, 700, 15, S355, -70, -70, -20, -20, 30, 0.02},
        {2400, 800, 7, S235, 60, -90, -25, 10, -40, -0.05},
        {500, 900, 10, S235, 20, 0, 45, 90, 60, 0.1},
        {3200, 700, 15, S355, -300, -250, 120, 150, 50, 0.02},
    };
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto results = HKVPLTC(cases[i]);
        // The results are only there to read if the plate was accepted, so a refusal ends the test
        // here.
        ASSERT_TRUE(results);
        expect_values(plate_values, i, *results);
    }
}

// Compares all values of four stiffeners, and also the status texts and the flag for a section
// without its web.
TEST(HkvValues, OfStiffeners) {
    StiffenerInput angle = compressed_angle();
    // With the compression across of 20 this loads both sides: the pressure side takes 35.8 per
    // length and the other still 7.78.
    angle.psd = 0.02;

    StiffenerInput tee;
    // Unequal spacing and thickness give each side its own effective width. Supports at 2000, half
    // the length, also cut the 0.8 * 4000 = 3200 used for the second bending resistance.
    tee.lx = 4000, tee.ly1 = 800, tee.ly2 = 650, tee.t1 = 12, tee.t2 = 14, tee.profile = {300, 12, 150, 18, 0, 0};
    // pfy lies below the material's 355 and becomes the yield stress, as the expected fT of 315
    // shows.
    tee.pls = 210000, tee.pfy = 315, tee.Ly = 12000, tee.Ltx = 2000, tee.material = S355;
    // Ends at 60 and -15 have psi = -60 / 15 = -4, so the compression across adds no line load,
    // and qsdpr is 0.03 * 725 = 21.75 from the pressure alone.
    tee.sigx = -90, tee.sigy1 = 60, tee.sigy2 = -15, tee.tau = 45, tee.psd = -0.03;
    tee.moments = {.replace_pressure = true, .end1 = -3e7, .mid = 2e7, .end2 = 1e7};

    StiffenerInput bar;
    bar.lx = 1800, bar.ly1 = 600, bar.ly2 = 600, bar.t1 = 8, bar.t2 = 8, bar.profile = {120, 10, 0, 0, 0, 0};
    // Sniped ends keep the buckling length at the full 1800 in spite of the pressure.
    bar.pls = 210000, bar.pfy = 235, bar.Ly = 6000, bar.Ltx = 900, bar.material = S235, bar.sniped = true;
    bar.sigx = -25, bar.sigy1 = -8, bar.sigy2 = -4, bar.tau = 10, bar.psd = 0.03;

    StiffenerInput box;
    // Two webs of 250 by 10 count here: the shear area is 5000, and with the flange of 200 by 14
    // the profile has 7800.
    box.lx = 3000, box.ly1 = 900, box.ly2 = 900, box.t1 = 8, box.t2 = 8, box.profile = {250, 10, 200, 14, 120, 0};
    box.pls = 210000, box.pfy = 355, box.Ly = 9000, box.Ltx = 3000, box.material = S355, box.tension_field = true;
    // Tension across and a tau above 85.5 / 1.15 = 74.3 let the tension field form. The pressure
    // gives Vsd = 0.35 * 3000 * 900 / 2 = 472500, which is 53 % of Vrd, so the web drops out.
    box.sigx = -30, box.sigy1 = 20, box.sigy2 = 40, box.tau = 110, box.psd = 0.35;

    // Pointers, so that a case can be told by its address below. The order must be that of the
    // columns in stiffener_values.
    const StiffenerInput* cases[] = {&angle, &tee, &bar, &box};
    // CCstat, then LBstat. The first names the governing check, with the number of the interaction
    // equation after PIF; the second names one only where local buckling governs, as for the tee,
    // whose web at 0.689 exceeds the interaction at 0.584. The stars mark a usage above 1.
    const char* texts[][2] = {{"OK-PIF4", "OK-"}, {"OK-LBWB", "OK-LBWB"}, {"**-PIF2", "**-"}, {"**-PIF4", "**-"}};
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto check = HKVSTFC(*cases[i]);
        ASSERT_TRUE(check);
        expect_values(stiffener_values, i, check->results);
        EXPECT_EQ(check->CCstat, texts[i][0]);
        EXPECT_EQ(check->LBstat, texts[i][1]);
        // Only the box uses more than half its shear resistance.
        EXPECT_EQ(check->reduced, cases[i] == &box);
    }
}

TEST(HkvValues, OfGirders) {
    GirderInput tee = wide_tee();
    // The force takes the mean of both plates: -60 * (22500 + (3200 * 15 + 2800 * 12) / 2) =
    // -3.798e6.
    tee.sigx1 = -50, tee.sigx2 = -30, tee.sigy = -60, tee.tau = 20, tee.psd = 0.02;

    GirderInput angle;
    angle.Ly = 7000, angle.lx1 = 2500, angle.lx2 = 2500, angle.t1 = 10, angle.t2 = 10, angle.lya = 700;
    // The offset follows the rule of L250: 200 / 2 - 16 / 2 = 92 puts the flange flush with the
    // web.
    angle.stiffener = {200, 10, 0, 0, 0, 0}, angle.profile = {600, 16, 200, 20, 0, 92}, angle.pfy = 235;
    angle.Lty = 2100, angle.kg = 0.8F, angle.Lx = 7500, angle.material = S355;
    angle.sniped = true, angle.fixed_ends = false;
    // The negative pressure keeps its sign in Vsd, -0.01 * 2500 * 7000 / 2 = -87500, while the
    // shear usage is positive.
    angle.sigx1 = -40, angle.sigx2 = 60, angle.sigy = -30, angle.tau = -90, angle.psd = -0.01;
    angle.moments = {.replace_pressure = true, .end1 = 0, .mid = -3e8, .end2 = 2e8};

    GirderInput pulled;
    pulled.Ly = 2800, pulled.lx1 = 3000, pulled.lx2 = 3000, pulled.t1 = 14, pulled.t2 = 14, pulled.lya = 700,
    pulled.stiffener = L250;
    pulled.profile = {450, 16, 150, 20, 0, 0}, pulled.pfy = 355, pulled.Lty = 2800, pulled.Lx = 6000;
    pulled.material = S355, pulled.method2 = true;
    // The force counts the web, 80 * (42000 + 7200 + 3000) = 4.176e6, although the effective area
    // leaves it out: Vsd is 924000, or 72 % of Vrd. Twice that share, 1.44, exceeds the
    // interaction at 1.38 and governs.
    pulled.sigx1 = -120, pulled.sigx2 = 20, pulled.sigy = 80, pulled.tau = -40, pulled.psd = 0.22;

    const GirderInput* cases[] = {&tee, &angle, &pulled};
    const char* texts[][2] = {{"OK-LBWB", "OK-LBWB"}, {"OK-LBWB", "OK-LBWB"}, {"**-SHF05", "**-"}};
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto check = HKVGIRC(*cases[i]);
        ASSERT_TRUE(check);
        expect_values(girder_values, i, check->results);
        EXPECT_EQ(check->CCstat, texts[i][0]);
        EXPECT_EQ(check->LBstat, texts[i][1]);
        EXPECT_EQ(check->reduced, cases[i] == &pulled);
    }
}

// Looks at members with little or no pressure, where the load from transverse compression can act
// to either side and the one away from the pressure may decide.
TEST(HkvValues, WhereTheSideOppositeToThePressureGoverns) {
    StiffenerInput angle = compressed_angle();
    EXPECT_NEAR(HKVSTFC(angle)->results.UCint, 0.761036, 1e-5);
    // The factor on the larger stress falls to 0.2, so 12 instead of 20 goes into the line load,
    // but the design stress across grows from 20 to 46.9 and takes effective width away. The usage
    // rises all the same.
    angle.sigy1 = -60, angle.sigy2 = 60;
    EXPECT_NEAR(HKVSTFC(angle)->results.UCint, 0.789969, 1e-5);

    // Thin plating on one side alone, and the flange turned to the other
    angle.t2 = 8, angle.sigx = -50, angle.sigy1 = angle.sigy2 = -40;
    // The second side is now 700 by 8, and its own buckling across the stiffener governs instead
    // of the interaction.
    const auto thin = HKVSTFC(angle);
    EXPECT_NEAR(thin->results.UCmax, 0.757525, 1e-5);
    EXPECT_EQ(thin->CCstat, "OK-PLT2");
    // Turning the flange over must leave its usage exactly as it was: the distance counts, not the
    // direction.
    angle.profile.ef = -angle.profile.ef;
    EXPECT_EQ(HKVSTFC(angle)->results.UCfla, thin->results.UCfla);

    GirderInput tee = wide_tee();
    tee.sigx1 = -150, tee.sigx2 = -130, tee.sigy = -60, tee.tau = 20;
    EXPECT_NEAR(HKVGIRC(tee)->results.UCint, 0.391798, 1e-5);
    // A small pressure relieves the governing side, so the usage falls. The drop of 0.00005 is
    // five times the tolerance, which keeps the two expectations apart.
    tee.psd = 0.005;
    EXPECT_NEAR(HKVGIRC(tee)->results.UCint, 0.391748, 1e-5);
}
