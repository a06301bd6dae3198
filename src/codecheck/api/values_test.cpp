// Every value of a few models that together take the branches of the formulas, worked out by a second program that was
// written from the code's text alone. Units: N and mm.

#include "codecheck/api/member.h"
#include "codecheck/api/panel.h"
#include "codecheck/api/plate.h"
#include "codecheck/testing.h"

using namespace quav;
using namespace quav::api;
using quav::testing::expect_values;
using quav::testing::Row;

namespace {

// fp is 0.6 of fy in both materials, 141 / 235 here. It enters the serviceability usages, so a
// change of fp shifts expected values even if fy stays as it is.
constexpr Material S235{.fy = 235, .fp = 141, .E = 210000, .ny = 0.3F};
constexpr Material S355{.fy = 355, .fp = 213, .E = 210000, .ny = 0.3F};
// Cases that don't set these factors expect 1.67 and 2 in the rows FSSLS and FSULS. Each of the
// five tables has one column with storm, so a factor written as a fixed number in a formula would
// show up there.
constexpr SafetyFactors storm{.FSSLS = 1.25F, .FSULS = 1.5F};
// Web 235 x 12 and flange 90 x 15, 250 high in all. The first stiffener column shows it: Rdtw is
// 235 / 12 = 19.5833 and Rbftf is 90 / 15 = 6.
constexpr Profile T250{235, 12, 90, 15, 0, 0};
// The expected values run from 0.00480331 to 2.03467e+13 and are written with six significant
// digits at most. Rounding to six digits alone can move a value by up to 5e-6 of its size, a tenth
// of this number.
constexpr double precision = 5e-5;

// Column i belongs to cases[i] of the test, so the cases and the columns must be reordered
// together. UCmax is the largest of the five usages below it. UCstrsS is the larger of feqt and
// feqc, times FSSLS, over fp: in the first column 87.4015 * 1.67 / 213 = 0.68526.
constexpr Row<4> plate_values[] = {
    {"UCmax", {0.68526, 1.92707, 1.68, 1.1077}},
    {"UCinplS", {0.355996, 0.601225, 0.364592, 0.910465}},
    {"UCinplU", {0.632818, 0.816018, 0.447813, 0.736802}},
    {"UCWeWa", {0.108378, 0.516615, 1.68, 0.556901}},
    {"UCstrsS", {0.68526, 1.92707, 0.845412, 1.1077}},
    {"UCplatU", {0.0748719, 0.562926, 0.108801, 0.142608}},
    {"FSSLS", {1.67, 1.67, 1.25, 1.67}},
    {"FSULS", {2, 2, 1.5, 2}},
    {"sigx1", {-60, -10, 40, -20}},
    {"sigx2", {-80, -20, 90, -30}},
    {"sigy1", {-15, 30, -20, -90}},
    {"sigy2", {-25, 10, 60, -60}},
    {"tauxy", {30, -12, 25, 50}},
    {"fxe", {348.612, 33.3988, 134.969, 100.62}},
    {"fye", {95.6935, 75.92, 134.969, 303.68}},
    {"taue", {482.079, 126.143, 315.153, 451.34}},
    {"kx", {4, 1.75968, 4, 1.32534}},
    {"ky", {1.09799, 4, 4, 4}},
    {"ktau", {5.53141, 6.64612, 9.34, 5.94494}},
    {"feqb", {222.152, 119.936, 91.5611, 183.129}},
    {"fxs", {284.256, 59.1521, 103.212, 69.2163}},
    {"fys", {95.6935, -78.8695, 31.7574, 207.649}},
    {"fxys", {196.437, 106.193, 129.899, 195.294}},
    {"beta", {1.91872, 3.34522, 2.50891, 2.05577}},
    {"fxu", {273.61, 49.7041, 93.6661, 128.184}},
    {"fyu", {95.7303, 70.2496, 93.6661, 261.369}},
    {"fxyu", {197.872, 116.784, 132.788, 197.917}},
    {"We", {0.963364, 3.09969, 7, 2.78451}},
    {"Wa", {8.88889, 6, 4.16667, 5}},
    {"fxb", {9.8, 170.906, 33, 88.75}},
    {"fyb", {32.6667, 102, 33, 34.375}},
    {"feqt", {85.1294, 143.535, 95.3625, 125.715}},
    {"feqc", {87.4015, 162.705, 59.0254, 141.282}},
    {"platu", {0.534246, 0.106586, 0.551467, 0.701223}},
    {"Wp", {5.75616, 5.35235, 12, 5.75616}},
};

// UCmax is the largest of the four UC rows and leaves out the LB rows: the first column has
// LBlasup 3.32246 but UCmax 0.870351. Each LB value is a ratio of two rows near the end, such as
// LBlasup = RLb / etaL1L2 = 3200 / 963.143. LBsreq takes the size of RIs, so the negative RIs of
// the second column still gives a positive ratio.
constexpr Row<4> stiffener_values[] = {
    {"UCmax", {0.870351, 0.980479, 0.504046, 1.17179}},
    {"UCcbU", {0.477772, 0.747184, 0.304154, 0}},
    {"UCbcbU", {0.572932, 0.980479, 0.504046, 1.17179}},
    {"UCtfbU", {0.870351, 0.899548, 0, 0}},
    {"UCpbU", {0.0845782, 0.228284, 0.166821, 0.642761}},
    {"LBpdtw", {0.543406, 0.56507, 0.259571, 0.168666}},
    {"LBcdtw", {0.544038, 0.56507, 0.131985, 0.108494}},
    {"LBpbftf", {0.440522, 0.4978, 0.587363, 0.535235}},
    {"LBcbftf", {0.328923, 0.371691, 0.438564, 0.535235}},
    {"LBlasup", {3.32246, 0.608221, 1.16805, 0}},
    {"LBsreq", {0.0387795, 0.00480331, 0.0177724, 0.0343004}},
    {"LBsreql", {0, 0, 0, 0.246341}},
    {"FSSLS", {1.67, 1.67, 1.25, 1.67}},
    {"FSULS", {2, 2, 1.5, 2}},
    {"sigx", {-80, -25, 70, -25}},
    {"sigy1", {-20, -10, 20, -8}},
    {"sigy2", {-20, -20, -10, -4}},
    {"tauxy", {30, -15, 45, 10}},
    {"beta1", {1.91872, 2.23014, 2.46692, 2.50891}},
    {"beta2", {1.91872, 6.17579, 2.56971, 2.50891}},
    {"Cx1", {0.770732, 0.448401, 0.95896, 0.638293}},
    {"Cx2", {0.770732, 0.146388, 0.940422, 0.638293}},
    {"be1", {539.513, 358.721, 575.376, 382.976}},
    {"be2", {539.513, 439.165, 705.316, 382.976}},
    {"Ae", {12262.7, 11526.5, 13808.8, 4263.81}},
    {"zs", {193.732, 192.757, 170.946, 105.988}},
    {"zp", {56.2682, 123.243, 95.0538, 18.0121}},
    {"Iez", {1.02767e+08, 2.10955e+08, 1.80675e+08, 4.98821e+06}},
    {"re", {91.545, 135.284, 114.386, 34.2038}},
    {"Wep", {1.82638e+06, 1.7117e+06, 1.90076e+06, 276937}},
    {"Wes", {530462, 1.0944e+06, 1.05691e+06, 47064}},
    {"Wpl", {723165, 1.67011e+06, 1.32048e+06, 85800}},
    {"J", {236610, 464400, 655333, 40000}},
    {"Cw", {5.09638e+10, 4.57058e+11, 4.28085e+11, 1.2e+07}},
    {"Is", {1.26465e+08, 3.51e+08, 2.72917e+08, 5.76e+06}},
    {"Ic", {2.72427e+07, 6.6005e+07, 4.86948e+07, 1.44e+06}},
    {"P", {-1.1736e+06, -1.17803e+06, 659886, 0}},
    {"Ftw", {315000, 370497, 334114, 47997.6}},
    {"Fwi", {543873, 5034.48, 0, 40692.2}},
    {"Mbend", {8.96e+06, -3e+07, -5e+07, 6.48e+06}},
    {"ms", {16, 12, 10, 9}},
    {"lambda", {0.274487, 0.151123, 0.411895, 0.560368}},
    {"ks", {0.6, 0.8, 0.9, 1}},
    {"PEe", {5.77792e+07, 1.18606e+08, 2.88943e+07, 3.19094e+06}},
    {"PFu", {4.9128e+06, 3.15326e+06, 5.29775e+06, 1.02191e+06}},
    {"Mu", {1.88314e+08, 2.57185e+08, 3.75203e+08, 1.106e+07}},
    {"B1", {1, 1, 1, 1}},
    {"PTe", {2.8533e+06, 2.28349e+07, 1.39013e+07, 2.41429e+06}},
    {"PTFe", {2.74581e+06, 1.96623e+07, 9.78491e+06, 1.4709e+06}},
    {"PTFu", {2.69684e+06, 2.61916e+06, 4.3127e+06, 838178}},
    {"Mup", {2.11875e+08, 2.62831e+08, 4.49583e+08, 2.0163e+07}},
    {"Fxyu", {197.872, 108.643, 184.198, 124.964}},
    {"Rdtw", {19.5833, 25, 17.8571, 12}},
    {"etapdtw", {36.0381, 44.2423, 68.7949, 71.1464}},
    {"etacdtw", {35.9962, 44.2423, 135.296, 110.606}},
    {"Rbftf", {6, 8.33333, 8, 12}},
    {"etapbft", {13.6202, 16.7403, 13.6202, 22.4201}},
    {"etacbft", {18.2413, 22.4201, 18.2413, 22.4201}},
    {"RLb", {3200, 1200, 2000, 0}},
    {"etaL1L2", {963.143, 1972.97, 1712.25, 1}},
    {"RIs", {3.98527e+06, -1.01328e+06, 3.21102e+06, 171098}},
    {"RIl", {0, 0, 0, 1.2288e+06}},
    {"etaIe", {1.02767e+08, 2.10955e+08, 1.80675e+08, 4.98821e+06}},
};

// In the third column, a flat bar, LBlasup is 0 because RLb is 0, with etaL1L2 at 1 as the
// divisor. What exceeds 1 there is LBpbftf: Rbftf / etapbft = 20 / 18.2413 = 1.09641.
constexpr Row<3> girder_values[] = {
    {"UCmax", {1.60186, 1.9736, 1.28641}},
    {"UCcbU", {1.11935, 0.746945, 0.402703}},
    {"UCbcbU", {1.60186, 1.9736, 1.28641}},
    {"UCtfbU", {1.45689, 0.906957, 0}},
    {"UCpbU", {0.598702, 0.950277, 0.625212}},
    {"LBpdtw", {0.666736, 0.635704, 0.251122}},
    {"LBcdtw", {0.666736, 0.635704, 0.110897}},
    {"LBpbftf", {0.881044, 0.59736, 1.09641}},
    {"LBcbftf", {0.657846, 0.446029, 1.09641}},
    {"LBlasup", {1.30822, 0.665242, 0}},
    {"FSSLS", {1.67, 1.67, 1.25}},
    {"FSULS", {2, 2, 1.5}},
    {"sigx1", {-50, -20, 20}},
    {"sigx2", {-30, 40, 40}},
    {"sigy", {-60, -15, 80}},
    {"tauxy", {20, -25, 30}},
    {"beta1", {8.77129, 8.36304, 7.04835}},
    {"beta2", {9.59359, 11.7083, 7.04835}},
    {"Cy1", {0.215019, 0.119574, 0.80116}},
    {"Cy2", {0.197607, 0.08488, 0.80116}},
    {"Le1", {688.06, 298.934, 1922.78}},
    {"Le2", {553.3, 339.52, 1922.78}},
    {"Ae", {30980.3, 14392.3, 34919}},
    {"zs", {320.858, 220.702, 359.576}},
    {"zp", {299.142, 244.298, 47.4241}},
    {"Iez", {1.98256e+09, 5.08489e+08, 3.71364e+08}},
    {"re", {252.971, 187.965, 103.126}},
    {"Wep", {6.62751e+06, 2.08143e+06, 7.83071e+06}},
    {"Wes", {6.17893e+06, 2.30396e+06, 1.03278e+06}},
    {"Wpl", {9.43511e+06, 3.5876e+06, 1.76693e+06}},
    {"J", {4.6875e+06, 1.14773e+06, 1.06667e+06}},
    {"Cw", {2.03467e+13, 2.71081e+12, 3.55556e+09}},
    {"Is", {4.5e+09, 1.296e+09, 4.26667e+08}},
    {"Ic", {9.38281e+08, 2.63507e+08, 1.06667e+08}},
    {"P", {-6.59858e+06, -1.46798e+06, 3.328e+06}},
    {"Ftw", {809948, 812483, 1.00793e+06}},
    {"Fwi", {1.99063e+06, 0, 0}},
    {"Mbend", {5.292e+08, -3e+08, 2.16e+08}},
    {"lambda", {0.434573, 0.158619, 0.91373}},
    {"PEe", {5.82354e+07, 1.34426e+08, 1.48475e+07}},
    {"PFu", {1.179e+07, 3.93063e+06, 1.04145e+07}},
    {"Mu", {2.19352e+09, 4.89136e+08, 3.66638e+08}},
    {"B1", {1, 1, 1}},
    {"PTe", {1.90649e+07, 2.1403e+07, 7.0677e+06}},
    {"PTFe", {1.49671e+07, 1.89309e+07, 5.0831e+06}},
    {"PTFu", {9.05844e+06, 3.23716e+06, 5.0831e+06}},
    {"Mup", {1.76782e+09, 6.31395e+08, 5.18224e+08}},
    {"Rdtw", {24, 28.125, 20}},
    {"etapdtw", {35.9962, 44.2423, 79.6426}},
    {"etacdtw", {35.9962, 44.2423, 180.348}},
    {"Rbftf", {12, 10, 20}},
    {"etapbft", {13.6202, 16.7403, 18.2413}},
    {"etacbft", {18.2413, 22.4201, 18.2413}},
    {"RLb", {4200, 1750, 0}},
    {"etaL1L2", {3210.48, 2630.62, 1}},
};

// The usage takes the size of sigx, whatever its sign. In the second column sigx is +60 and the
// expected value is 60 * 1.5 / 56.0778 = 1.60491.
constexpr Row<3> stiffened_panel_values[] = {
    {"UCmax", {1.02333, 1.60491, 0.779682}},
    {"UCubucU", {1.02333, 1.60491, 0.779682}},
    {"FSSLS", {1.67, 1.25, 1.67}},
    {"FSULS", {2, 1.5, 2}},
    {"sigx", {-90, 60, -20}},
    {"lambda", {1.00912, 2.0953, 3.45984}},
    {"fu", {175.896, 56.0778, 51.303}},
};

// UCWeWa takes the size of We, which is negative in the third column because the pressure is:
// 55.3913 / 25 = 2.21565. Wa is the longer side over 360, here 9000 / 360. The -0 under fxbs is an
// integer literal, so it becomes a plain zero.
constexpr Row<3> gridded_panel_values[] = {
    {"UCmax", {0.643328, 3.64499, 2.21565}},
    {"UCinplS", {0.2502, 0.760837, 0.263862}},
    {"UCWeWa", {0.0710481, 3.64499, 2.21565}},
    {"UCpstrS", {0.643328, 0.826089, 1.72807}},
    {"UCsstrS", {0.448442, 3.49534, 0.156808}},
    {"UCgstrS", {0.270849, 0.176056, 1.80275}},
    {"UCulatU", {0.353245, 0.726823, 0.638479}},
    {"FSSLS", {1.67, 1.25, 1.67}},
    {"FSULS", {2, 1.5, 2}},
    {"sigx", {-40, -80, 20}},
    {"sigy", {-25, 30, 60}},
    {"tauxy", {30, -20, 15}},
    {"fxse", {3994.99, 127.607, 795.791}},
    {"fyse", {2721.65, 420.834, 645.864}},
    {"Kx", {4, 2.48684, 4}},
    {"Ky", {8.49735, 4, 2.72245}},
    {"eta", {0.31056, 0.224582, 0.355108}},
    {"betax", {6.69043, 4.11154, 7.40077}},
    {"betay", {1.95138, 2.74103, 3.08366}},
    {"Sxe", {663.825, 512.737, 453.572}},
    {"Sye", {533.612, 477.244, 407.562}},
    {"tx", {16.5714, 13.875, 15.8}},
    {"ty", {17.5833, 16.375, 13.25}},
    {"Ix", {6.05113e+07, 1.06801e+07, 9.36447e+07}},
    {"Iy", {1.44179e+09, 1.38209e+08, 1.8016e+08}},
    {"Ipx", {1.51035e+07, 1.6187e+06, 3.18107e+07}},
    {"Ipy", {5.57123e+08, 4.59932e+07, 6.68789e+07}},
    {"feqb", {1806.44, 192.263, 407.588}},
    {"fxs", {234.805, 156.171, 338.818}},
    {"fys", {230.13, -58.564, 308.17}},
    {"We", {1.89462, 113.4, -55.3913}},
    {"Wa", {26.6667, 31.1111, 25}},
    {"delta", {0.0133539, 0.013, 0.013}},
    {"fxbp", {2.61912, 81.6045, -40.2172}},
    {"fybp", {36.1597, 125.899, -184.256}},
    {"fxbs", {2.13749, 675.605, -0}},
    {"fybs", {47.8681, 0, -289.932}},
    {"Platu", {0.113236, 0.0206378, 0.0469867}},
    {"Rc", {18126.8, 14767.9, 36484}},
    {"pc", {271.766, 16.5102, 84.576}},
};

} // namespace

TEST(ApiValues, OfPlates) {
    PlateInput along; // compressed under pressure
    // The long side lies in x, so kx is 4 and ky is (1 + (700 / 3200)^2)^2 = 1.09799. No wa is
    // given, so Wa comes from the longer side: 3200 / 360 = 8.88889.
    along.lx = 3200, along.ly = 700, along.t = 15, along.material = S355;
    along.sigx1 = -60, along.sigx2 = -80, along.sigy1 = -15, along.sigy2 = -25, along.tau = 30, along.p = 0.02F;

    PlateInput across; // pulled across, with other edges
    across.lx = 800, across.ly = 1400, across.t = 8, across.material = S235;
    // The given wa replaces the value from the dimensions, which would be 1400 / 360 = 3.88889.
    // The expected UCWeWa is then We / wa = 3.09969 / 6 = 0.516615.
    across.clamped = across.clamped_deflection = across.stiffener_fails = true, across.wa = 6;
    // The edge stresses average -15 in x and 20 in y. Only x is compressed, and the buckling
    // stresses keep the ratio of the two: fxs 59.1521 and fys -78.8695, where the minus marks
    // tension. The negative pressure counts by its size: UCplatU is 0.03 * 2 / 0.106586 =
    // 0.562926.
    across.sigx1 = -10, across.sigx2 = -20, across.sigy1 = 30, across.sigy2 = 10, across.tau = -12, across.p = -0.03F;

    PlateInput pulled; // deflection and bending stress given
    pulled.lx = 1500, pulled.ly = 1500, pulled.t = 20, pulled.material = S235, pulled.factors = storm;
    // Given values go straight into the results: We is 7, Wp is 12, and the one bending stress of
    // 33 stands for both fxb and fyb. Without them this plate would not show that the optional
    // inputs take the place of computed ones.
    pulled.stiffener_fails = true, pulled.wp = 12, pulled.deflection = 7, pulled.bending_stress = 33;
    // The averages, 65 in x and 20 in y, are both tension. As first_to_buckle describes, such a
    // pair is treated as the same compression, so fxs and fys are both positive, 103.212 and
    // 31.7574, in the ratio 65 to 20.
    pulled.sigx1 = 40, pulled.sigx2 = 90, pulled.sigy1 = -20, pulled.sigy2 = 60, pulled.tau = 25, pulled.p = 0.04F;

    PlateInput wide;
    // Longer in y, the mirror of the first case: now ky is 4 and kx is (1 + (700 / 1800)^2)^2 =
    // 1.32534. A mix-up of the two directions would show in one of these two cases.
    wide.lx = 700, wide.ly = 1800, wide.t = 14, wide.material = S355;
    wide.sigx1 = -20, wide.sigx2 = -30, wide.sigy1 = -90, wide.sigy2 = -60, wide.tau = 50, wide.p = 0.05F;

    const PlateInput* cases[] = {&along, &across, &pulled, &wide};
    // The first part follows UCmax: 0.68526 gives "OK-", the other three lie above 1 and give
    // "**-".
    const char* texts[] = {"OK-PY", "**-PY", "**-PY", "**-PY"};
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto check = APIPLTC(*cases[i]);
        // An empty result means that the plate was refused. ASSERT leaves the test at once, so
        // check is not dereferenced without a value; the cases after it are then not run.
        ASSERT_TRUE(check);
        expect_values(plate_values, i, check->results, precision);
        EXPECT_EQ(check->CCstat, texts[i]);
    }
}

TEST(ApiValues, OfStiffeners) {
    StiffenerInput tee;
    tee.l = tee.Lt = 3200, tee.b1 = tee.b2 = 700, tee.t1 = tee.t2 = 15, tee.profile = T250;
    // k and m come back as the rows ks and ms. Mbend is p times the mean of b1 and b2 times l
    // squared over m: 0.02 * 700 * 3200^2 / 16 = 8.96e+06.
    tee.material = S355, tee.pfy = 355, tee.k = 0.6F, tee.m = 16;
    tee.sig = -80, tee.sigy1 = tee.sigy2 = -20, tee.tau = 30, tee.p = 0.02F;

    StiffenerInput uneven; // a tension field and its reaction, moments beside the pressure
    uneven.l = 2400, uneven.Lt = 1200, uneven.b1 = 800, uneven.b2 = 3000, uneven.t1 = 12, uneven.t2 = 14;
    uneven.profile = {300, 12, 150, 18, 0, 0}, uneven.material = S235, uneven.pfy = 235;
    // With type 2 the expected P holds Ftw and Fwi beside the applied stress. That stress acts on
    // the profile and half of each plate field, 25 * (6300 + 4800 + 21000) = 802500; with 370497
    // and 5034.48 added, P is -1.17803e+06.
    uneven.type = 2, uneven.fails = true, uneven.k = 0.8F, uneven.m = 12;
    uneven.sig = -25, uneven.sigy1 = -10, uneven.sigy2 = -20, uneven.tau = -15, uneven.p = -0.01F;
    // Mbend is expected to be end1, -3e7, the largest moment in size. The pressure alone would
    // give -0.01 * 1900 * 2400^2 / 12 = -9.12e6. Members that are not named keep their defaults,
    // and the named ones must follow the order of declaration.
    uneven.moments = {.end1 = -3e7F, .mid = 1e7F};

    StiffenerInput pulled; // moments in place of the pressure
    pulled.l = 4000, pulled.Lt = 2000, pulled.b1 = 600, pulled.b2 = 750, pulled.t1 = 10, pulled.t2 = 12;
    pulled.profile = {250, 14, 160, 20, 0, 0}, pulled.material = S355, pulled.pfy = 355, pulled.factors = storm;
    // With type 1 only Ftw joins the applied force. It acts as compression and so lowers the pull:
    // 70 * 14200 - 334114 = 659886, the expected P.
    pulled.type = 1, pulled.k = 0.9F, pulled.m = 10;
    pulled.sig = 70, pulled.sigy1 = 20, pulled.sigy2 = -10, pulled.tau = 45, pulled.p = 0.03F;
    // Here the pressure, which would give 3.24e7, is left out of the bending moment. Of the given
    // ones, end2 is larger in size than dimensioning, so Mbend is -5e7 with its sign kept.
    pulled.moments = {.replace_pressure = true, .dimensioning = 2e7F, .end2 = -5e7F};

    StiffenerInput bar; // without axial force
    bar.l = 1800, bar.Lt = 900, bar.b1 = bar.b2 = 600, bar.t1 = bar.t2 = 8, bar.profile = {120, 10, 0, 0, 0, 0};
    // The only case with type 3: P and UCcbU are expected to be 0 although sig is -25. UCbcbU then
    // comes from bending alone, 6.48e6 * 2 / 1.106e7 = 1.17179.
    bar.material = S235, bar.pfy = 235, bar.type = 3, bar.m = 9;
    bar.sig = -25, bar.sigy1 = -8, bar.sigy2 = -4, bar.tau = 10, bar.p = 0.03F;

    const StiffenerInput* cases[] = {&tee, &uneven, &pulled, &bar};
    // The two texts are independent. The first names the row that gave UCmax, TFB for UCtfbU and
    // BCB for UCbcbU. The second is "**-LB" where some LB row exceeds 1 and empty otherwise, so
    // the first case passes with "OK-TFB" and still has "**-LB".
    const char* texts[][2] = {{"OK-TFB", "**-LB"}, {"OK-BCB", ""}, {"OK-BCB", "**-LB"}, {"**-BCB", ""}};
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto check = APISTFC(*cases[i]);
        ASSERT_TRUE(check);
        expect_values(stiffener_values, i, check->results, precision);
        EXPECT_EQ(check->CCstat, texts[i][0]);
        EXPECT_EQ(check->LBstat, texts[i][1]);
    }
}

TEST(ApiValues, OfGirders) {
    GirderInput tee;
    // Fields of different width and thickness, so that swapping the two sides would change the
    // results. Le1 is 688.06 of 3200 and Le2 is 553.3 of 2800.
    tee.l = 8400, tee.Lt = 4200, tee.b1 = 3200, tee.b2 = 2800, tee.t1 = 15, tee.t2 = 12, tee.lya = 700;
    tee.profile = {600, 25, 300, 25, 0, 0}, tee.stiffener = T250, tee.material = S355, tee.pfy = 355;
    tee.type = 2, tee.k = 1, tee.m = 8;
    tee.sigx1 = -50, tee.sigx2 = -30, tee.sig = -60, tee.tau = 20, tee.p = 0.02F;

    GirderInput shorter; // moments beside the pressure
    shorter.l = 3500, shorter.Lt = 1750, shorter.b1 = 2500, shorter.b2 = 4000, shorter.t1 = shorter.t2 = 10;
    shorter.lya = 875, shorter.profile = {450, 16, 200, 20, 0, 0}, shorter.stiffener = {200, 10, 0, 0, 0, 0};
    shorter.material = S235, shorter.pfy = 235, shorter.type = 1, shorter.fails = true, shorter.k = 0.8F;
    shorter.m = 10;
    shorter.sigx1 = -20, shorter.sigx2 = 40, shorter.sig = -15, shorter.tau = -25, shorter.p = -0.01F;
    // mid decides this time, where end1 did for the stiffener: Mbend is -3e8, since its size
    // exceeds the 2e8 of end1 and the roughly 4e7 from the pressure.
    shorter.moments = {.end1 = 2e8F, .mid = -3e8F};

    GirderInput pulled; // a flat bar
    pulled.l = pulled.Lt = 6000, pulled.b1 = pulled.b2 = 2400, pulled.t1 = pulled.t2 = 14, pulled.lya = 600;
    pulled.profile = {400, 20, 0, 0, 0, 0}, pulled.stiffener = T250, pulled.material = S355, pulled.pfy = 355;
    // type stays at its default, so P is the applied force alone, 80 * (400 * 20 + 2400 * 14) =
    // 3.328e+06, although the row Ftw is not zero.
    pulled.k = 1.2F, pulled.m = 12, pulled.factors = storm;
    pulled.sigx1 = 20, pulled.sigx2 = 40, pulled.sig = 80, pulled.tau = 30, pulled.p = 0.03F;

    const GirderInput* cases[] = {&tee, &shorter, &pulled};
    // The two "**-LB" have different causes: LBlasup is 1.30822 in the first girder, and LBpbftf
    // is 1.09641 in the last.
    const char* texts[][2] = {{"**-BCB", "**-LB"}, {"**-BCB", ""}, {"**-BCB", "**-LB"}};
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto check = APIGIRC(*cases[i]);
        ASSERT_TRUE(check);
        expect_values(girder_values, i, check->results, precision);
        EXPECT_EQ(check->CCstat, texts[i][0]);
        EXPECT_EQ(check->LBstat, texts[i][1]);
    }
}

TEST(ApiValues, OfPanels) {
    StiffenedPanelInput u[3];
    u[0].Lx = 3200, u[0].Ly = 4200, u[0].lya = 700, u[0].t = 15, u[0].stiffener = T250, u[0].material = S355;
    u[0].sigx = -90;
    u[1].Lx = 6000, u[1].Ly = 2400, u[1].lya = 800, u[1].t = 12, u[1].stiffener = {100, 10, 0, 0, 0, 0};
    u[1].material = S235, u[1].sigx = 60, u[1].factors = storm;
    u[2].Lx = 1500, u[2].Ly = 6400, u[2].lya = 1600, u[2].t = 10, u[2].stiffener = {300, 12, 150, 18, 0, 0};
    u[2].material = S355, u[2].sigx = -20;
    for (std::size_t i = 0; i < std::size(u); ++i) {
        const auto check = APIUSPC(u[i]);
        ASSERT_TRUE(check);
        expect_values(stiffened_panel_values, i, check->results, precision);
        // The text must agree with column i of UCmax: 1.02333 and 1.60491 exceed 1, while 0.779682
        // does not.
        EXPECT_EQ(check->CCstat, i < 2 ? "**-OPBU" : "OK-OPBU");
    }

    GriddedPanelInput o[3];
    // The profiles are spread over their spacing to get tx and ty: 12 + (200 * 10 + 100 * 12) /
    // 700 = 16.5714 and 12 + (600 * 14 + 250 * 20) / 2400 = 17.5833. Swapping lxa and lya would
    // change both.
    o[0].Lx = 9600, o[0].Ly = 5600, o[0].lxa = 2400, o[0].lya = 700, o[0].t = 12, o[0].material = S235;
    o[0].stiffener = {200, 10, 100, 12, 0, 0}, o[0].girder = {600, 14, 250, 20, 0, 0};
    o[0].sigx = -40, o[0].sigy = -25, o[0].tauxy = 30, o[0].p = 0.02F;
    o[1].Lx = 7200, o[1].Ly = 11200, o[1].lxa = 1200, o[1].lya = 800, o[1].t = 12, o[1].material = S355;
    o[1].stiffener = {150, 10, 0, 0, 0, 0}, o[1].girder = {250, 12, 150, 15, 0, 0}, o[1].factors = storm;
    // Compression in x with tension in y, so fys is expected to be negative: 156.171 and -58.564
    // keep the ratio of -80 to 30.
    o[1].sigx = -80, o[1].sigy = 30, o[1].tauxy = -20, o[1].p = 0.01F;
    o[2].Lx = 9000, o[2].Ly = 9000, o[2].lxa = 1800, o[2].lya = 750, o[2].t = 10, o[2].material = S355;
    o[2].stiffener = {250, 12, 90, 15, 0, 0}, o[2].girder = {300, 12, 150, 15, 0, 0};
    o[2].sigx = 20, o[2].sigy = 60, o[2].tauxy = 15, o[2].p = -0.015F;
    for (std::size_t i = 0; i < std::size(o); ++i) {
        const auto check = APIOSPC(o[i]);
        ASSERT_TRUE(check);
        expect_values(gridded_panel_values, i, check->results, precision);
        EXPECT_EQ(check->CCstat, i == 0 ? "OK-OPBE" : "**-OPBE");
    }
}
