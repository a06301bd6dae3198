// Every value of a few models that together take the branches of the formulas, worked out by a second program that was
// written from the code's text alone. Units: N and mm.

#include "codecheck/npd/member.h"
#include "codecheck/npd/plate.h"
#include "codecheck/testing.h"

using namespace quav;
using namespace quav::npd;
using quav::testing::expect_values;
using quav::testing::Row;

namespace {

// E and ny are the same in all cases, so the steels differ in strength and material coefficient
// alone. A coefficient of 1 makes design and characteristic resistance equal: 128.519 for both
// sigke and sigked of the third plate.
constexpr Material steel(float fy, float gammam = 1.15F) {
    return {.fy = fy, .E = 210000, .ny = 0.3F, .gammam = gammam};
}
// The tables keep six significant digits, so their rounding alone can shift a value by 5e-6 of
// itself; this is ten times as much.
constexpr double precision = 5e-5;

constexpr Row<4> plate_values[] = {
    {"UCmax", {0.465491, 0.563695, 0.647221, 0.799221}},
    {"UCpbs", {0.465491, 0.563695, 0.647221, 0.799221}},
    {"UCpbu", {0.460119, 0.56175, 0.619347, 0.799221}},
    {"UCplat", {0.0352202, 0.308187, 0, 0.234919}},
    {"gammam", {1.15, 1.15, 1, 1.15}},
    {"sigx1", {-60, -30, 50, -60}},
    {"sigx2", {-80, 45, -20, 20}},
    {"sigy1", {-15, 30, -12, -20}},
    {"sigy2", {-25, -40, 9, 35}},
    {"tauxy", {30, -12, 35, 100}},
    {"sigex", {395.722, 109.688, 170.891, 175.248}},
    {"sigey", {118.21, 342.115, 47.7842, 1102.54}},
    {"taue", {482.079, 126.143, 84.0571, 424.393}},
    {"kx", {4.54054, 5.77915, 11.76, 2.30832}},
    {"ky", {1.35634, 18.025, 3.2883, 14.5224}},
    {"ktau", {5.53141, 6.64612, 5.78444, 5.59}},
    {"VonMise", {90.1388, 76.531, 83.1805, 192.159}},
    {"lambda", {1.11423, 1.06062, 1.23727, 0.897364}},
    {"sigke", {222.689, 156.132, 128.519, 276.497}},
    {"sigku", {225.289, 156.672, 134.304, 276.497}},
    {"sigked", {193.642, 135.767, 128.519, 240.432}},
    {"sigkud", {195.903, 136.237, 134.304, 240.432}},
    {"platd", {0.567856, 0.0973435, 0, 0.425679}},
};

// Local buckling has factors of its own: LBweb is Rhwtw / etaweb, 19.5833 / 32.8344 = 0.596427 in
// the first column. They do not enter UCmax: in the third column LBffla is 1.00357, yet UCmax is
// the 0.624197 of UCcomp.
constexpr Row<4> stiffener_values[] = {
    {"UCmax", {0.848324, 0.63388, 0.624197, 0.405866}},
    {"UCcomp", {0.848324, 0.63388, 0.624197, 0.405866}},
    {"UCtens", {0.522078, 0.0682159, 0.192253, 0.244489}},
    {"LBweb", {0.596427, 0.56003, 0.200713, 0.761396}},
    {"LBffla", {0.5345, 0.394023, 1.00357, 0.256971}},
    {"LBbfla", {0, 0, 0, 0.26105}},
    {"gammam", {1.15, 1.15, 1, 1.15}},
    {"sigx", {-150, -60, 25, -30}},
    {"sigy1", {-20, 60, -48, 20}},
    {"sigy2", {-20, -45, -34, 40}},
    {"tauxy", {30, 100, 10, 90}},
    {"beta1", {1.91872, 2.74103, 2.50891, 4.62548}},
    {"beta2", {1.91872, 1.90893, 2.50891, 4.62548}},
    {"Cx1", {0.720822, 0.550209, 0.59035, 0.351757}},
    {"Cx2", {0.720822, 0.723399, 0.59035, 0.351757}},
    {"Cy1", {0.980128, 0.999211, 0.776461, 1}},
    {"Cy2", {0.980128, 0.999445, 0.776461, 1}},
    {"Ctau", {0.98923, 0.872899, 0.99728, 0.898433}},
    {"be1", {635.69, 660.718, 509.465, 284.427}},
    {"be2", {635.69, 590.92, 509.465, 284.427}},
    {"Ae", {13705.3, 14400.7, 5275.72, 10075.4}},
    {"zs", {207.155, 226.23, 109.443, 131.45}},
    {"zp", {50.3453, 98.7702, 14.5572, 136.55}},
    {"Iez", {1.06881e+08, 2.45832e+08, 5.25894e+06, 1.12178e+08}},
    {"Iz", {2.29985e+06, 5.0625e+06, 10000, 9.33333e+06}},
    {"ie", {88.3091, 130.655, 31.5724, 105.517}},
    {"Wep", {2.12296e+06, 2.48892e+06, 361259, 821511}},
    {"Wes", {515949, 1.08665e+06, 48052, 853387}},
    {"fe", {1578.45, 4512.9, 996.347, 2564.01}},
    {"ks", {1, 0.7, 0.8, 1}},
    {"fTi", {354.389, 779.468, 580.84, 582.352}},
    {"lambdaT", {1.00086, 0.674862, 0.636071, 0.780767}},
    {"fkT", {250.807, 323.071, 217.846, 355}},
    {"lambda", {0.398616, 0.26756, 0.467594, 0.372095}},
    {"fk", {218.475, 297.726, 179.709, 213.848}},
    {"sigg", {16.6816, 8.01905, 14.9966, 5.39876}},
    {"taucrg", {68.4864, 34.4732, 38.0752, 28.9856}},
    {"taucrl", {188.62, 174.675, 111.405, 93.5949}},
    {"Nx", {-2.2088e+06, -1.00851e+06, 30146.1, -760417}},
    {"siga", {-161.163, -70.0315, 5.02435, -75.4726}},
    {"sigbp", {-0, 48.2136, 20.1794, -0}},
    {"sigbs", {0, -110.432, -151.711, 0}},
    {"Mbend", {0, -1.2e+08, -7.29e+06, 0}},
    {"ms", {8, 12, 8, 8}},
    {"Rhwtw", {19.5833, 25, 12, 25}},
    {"etaweb", {32.8344, 44.6405, 59.7869, 32.8344}},
    {"Rfftf", {5.2, 3.83333, 12, 2.5}},
    {"etaffla", {9.72871, 9.72871, 11.9574, 9.72871}},
    {"Rbaftf", {0, 0, 0, 8.57143}},
    {"etabfla", {1, 1, 1, 32.8344}},
};

// Pe is the given pressure with P0 added in the same direction: 0.02 + 0.0075017 = 0.0275017 in
// the first column, -0.01 - 0.0016071 = -0.0116071 in the second. The third girder has no
// pressure, so its Pe equals P0.
constexpr Row<3> girder_values[] = {
    {"UCmax", {0.934234, 0.55311, 0.17285}},
    {"UCcomp", {0.934234, 0.55311, 0.00136384}},
    {"UCtens", {0.0394726, 0.103777, 0.17285}},
    {"LBweb", {0.513008, 0.72063, 0.578185}},
    {"LBffla", {0.565337, 0.7694, 2.89093}},
    {"LBbfla", {0, 0, 0}},
    {"gammam", {1.15, 1.15, 1}},
    {"sigx1", {-50, -40, -30}},
    {"sigx2", {-30, 10, -30}},
    {"sigy", {-60, -30, 20}},
    {"tauxy", {20, -60, 30}},
    {"ae1", {839.92, 687.594, 273.975}},
    {"ae2", {780.382, 659.634, 273.975}},
    {"beta", {2.13191, 2.34165, 16.4462}},
    {"Cx", {0.668297, 0.622791, 0.10649}},
    {"Ae", {33481.7, 20336.1, 11035.7}},
    {"zp", {276.853, 264.947, 151.364}},
    {"zf", {355.647, 360.053, 305.636}},
    {"Iez", {2.1895e+09, 1.26659e+09, 2.56257e+08}},
    {"Iz", {5.625e+07, 3.72317e+07, 153600}},
    {"ie", {255.722, 249.566, 152.384}},
    {"wep", {7.90851e+06, 4.78056e+06, 1.69299e+06}},
    {"wef", {6.15639e+06, 3.5178e+06, 838439}},
    {"P0", {0.00750173, 0.00160714, 0.00368616}},
    {"Pe", {0.0275017, -0.0116071, 0.00368616}},
    {"siga", {-113.435, -55.4677, 20}},
    {"sigbp", {-92.0143, -24.8716, -20.4842}},
    {"sigbf", {118.202, 33.7995, 41.3619}},
    {"Mbend", {7.27696e+08, 1.189e+08, 3.46794e+07}},
    {"fe", {1920.87, 4116.35, 1534.69}},
    {"lambda", {0.429898, 0.238934, 0.480954}},
    {"fTi", {612.863, 2472.45, 107.383}},
    {"lambdaT", {0.761084, 0.308298, 1.81822}},
    {"fkT", {307.186, 233.946, 102.784}},
    {"fk", {211.272, 148.435, 188.528}},
    {"Rhwtw", {24, 37.5, 28.125}},
    {"etaweb", {46.7829, 52.0378, 48.6436}},
    {"Rfftf", {5.5, 9.2, 28.125}},
    {"etaffla", {9.72871, 11.9574, 9.72871}},
    {"Rbaftf", {0, 0, 0}},
    {"etabfla", {1, 1, 1}},
};

} // namespace

// Shape, signs and pressure steer the plates into different branches. Edge stresses of 50 and -20
// in the third have the ratio -2.5, which is folded to -0.4 and gives kx = 7.6 + 2.56 + 1.6 =
// 11.76. Only the fourth has a lambda below 1, so there sigke and sigku are the same 276.497.
TEST(NpdValues, OfPlates) {
    // Compressed along, under pressure; bent both ways; thin; wide, with much shear.
    const PlateInput cases[] = {
        {3200, 700, 15, steel(355), -60, -80, -15, -25, 30, 0.02F, {}},
        {800, 1400, 8, steel(235), -30, 45, 30, -40, -12, -0.03F, {}},
        {2400, 800, 7, steel(235, 1), 50, -20, -12, 9, 35, 0, {}},
        {700, 2800, 14, steel(355), -60, 20, -20, 35, 100, 0.1F, {}},
    };
    // The index picks both the case and its column in the table, so the two must stay in the same
    // order.
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto check = NPDPLTC(cases[i]);
        // Ends the test on a refused plate, before the empty optional is read.
        ASSERT_TRUE(check);
        expect_values(plate_values, i, check->results, precision);
        EXPECT_EQ(check->CCstat, "OK-PB");
    }
}

TEST(NpdValues, OfStiffeners) {
    // The flange stands out to one side, as Rfftf shows: (90 - 12) / 15 = 5.2, twice what a flange
    // centred on the web would give.
    StiffenerInput angle;
    angle.l = angle.Lt = 3200, angle.b1 = angle.b2 = 700, angle.t1 = angle.t2 = 15;
    angle.profile = {235, 12, 90, 15, 0, 39}, angle.material = steel(355), angle.pfy = 355, angle.Ly = 2800;
    angle.sigx = -150, angle.sigy1 = angle.sigy2 = -20, angle.tau = 30, angle.p = 0.02F;

    // The two plates differ in width and thickness, and so do beta1 and beta2. The table expects
    // ks 0.7 and ms 12, the values of ksp and msp rather than ks0 and ms0, and for Mbend the end
    // moment as given.
    StiffenerInput tee; // moments in place of the pressure
    tee.l = 4000, tee.Lt = 2000, tee.b1 = 800, tee.b2 = 650, tee.t1 = 12, tee.t2 = 14;
    tee.profile = {300, 12, 150, 18, 0, 0}, tee.material = steel(355), tee.pfy = 355, tee.Ly = 12000;
    tee.ks0 = 0.9F, tee.ms0 = 9, tee.ksp = 0.7F, tee.msp = 12;
    tee.sigx = -60, tee.sigy1 = 60, tee.sigy2 = -45, tee.tau = 100, tee.p = -0.03F;
    tee.moments = {.end1 = -1.2e8F, .mid = 2e7F};

    // Without a flange, Rfftf comes from the web: 120 / 10 = 12, just above the limit of 11.9574.
    // Mbend is -0.03 * 600 * 1800 * 1800 / 8 = -7.29e6.
    StiffenerInput bar;
    bar.l = 1800, bar.Lt = 900, bar.b1 = bar.b2 = 600, bar.t1 = bar.t2 = 8, bar.profile = {120, 10, 0, 0, 0, 0};
    bar.material = steel(235, 1), bar.pfy = 235, bar.Ly = 6000, bar.sniped = true;
    bar.sigx = 25, bar.sigy1 = -48, bar.sigy2 = -34, bar.tau = 10, bar.p = -0.03F;

    // The one stiffener with a box flange: Rbaftf is 120 / 14 = 8.57143, and the flange outside
    // the box is (200 - 120 - 10) / 2 = 35 wide at each side, so Rfftf is 35 / 14 = 2.5.
    StiffenerInput box;
    box.l = box.Lt = 3000, box.b1 = box.b2 = 900, box.t1 = box.t2 = 8, box.profile = {250, 10, 200, 14, 120, 0};
    box.material = steel(355), box.pfy = 355, box.Ly = 9000;
    box.sigx = -30, box.sigy1 = 20, box.sigy2 = 40, box.tau = 90;

    const StiffenerInput* cases[] = {&angle, &tee, &bar, &box};
    // CCstat and LBstat of each case; being texts, they have no row in the table. LBstat is empty
    // where no local buckling factor passes 1.
    const char* texts[][2] = {{"OK-SIF2", ""}, {"OK-SIF1", ""}, {"OK-SIF1", "**-LB1S"}, {"OK-PIF2", ""}};
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto check = NPDSTFC(*cases[i]);
        ASSERT_TRUE(check);
        expect_values(stiffener_values, i, check->results, precision);
        EXPECT_EQ(check->CCstat, texts[i][0]);
        EXPECT_EQ(check->LBstat, texts[i][1]);
    }
}

TEST(NpdValues, OfGirders) {
    // beta uses the mean of the two plate thicknesses: 700 / 13.5 * sqrt(355 / 210000) = 2.1319.
    GirderInput tee;
    tee.l = 8400, tee.Lt = 4200, tee.b1 = 3200, tee.b2 = 2800, tee.t1 = 15, tee.t2 = 12, tee.lya = 700;
    tee.profile = {600, 25, 300, 25, 0, 0}, tee.stiffener = {235, 12, 90, 15, 0, 0};
    tee.material = steel(355), tee.pfy = 355;
    tee.sigx1 = -50, tee.sigx2 = -30, tee.sigy = -60, tee.tau = 20, tee.p = 0.02F;

    // P0 adds to the given end moment: Mbend is 1e8 + 0.00160714 * 2400 * 7000 * 7000 / 10 =
    // 1.189e8, with 2400 the mean of b1 and b2, and 10 from mg.
    GirderInput angle; // moments in place of the pressure
    angle.l = 7000, angle.Lt = 2100, angle.b1 = 2500, angle.b2 = 2300, angle.t1 = angle.t2 = 10, angle.lya = 700;
    angle.profile = {600, 16, 200, 20, 0, 92}, angle.stiffener = {200, 10, 0, 0, 0, 0};
    angle.material = steel(235), angle.pfy = 235, angle.kg = 0.8F, angle.mg = 10;
    angle.sigx1 = -40, angle.sigx2 = 10, angle.sigy = -30, angle.tau = -60, angle.p = -0.01F;
    angle.moments = {.end1 = 1e8F, .mid = -2e8F};

    // lya equals the length, so beta rises to 5600 / 14 * sqrt(355 / 210000) = 16.4462 and Cx
    // falls to 0.10649. The web has no flange and its 450 / 16 = 28.125 is far past the limit of
    // 9.72871, hence the local buckling text.
    GirderInput bar; // supports no stiffeners
    bar.l = bar.lya = 5600, bar.Lt = 2800, bar.b1 = bar.b2 = 2400, bar.t1 = bar.t2 = 14;
    bar.profile = {450, 16, 0, 0, 0, 0}, bar.stiffener = {235, 12, 90, 15, 0, 0};
    bar.material = steel(355, 1), bar.pfy = 355;
    bar.sigx1 = bar.sigx2 = -30, bar.sigy = 20, bar.tau = 30;

    const GirderInput* cases[] = {&tee, &angle, &bar};
    const char* texts[][2] = {{"OK-PIF1", ""}, {"OK-PIF1", ""}, {"OK-PIF2", "**-LB2P"}};
    for (std::size_t i = 0; i < std::size(cases); ++i) {
        const auto check = NPDGIRC(*cases[i]);
        ASSERT_TRUE(check);
        expect_values(girder_values, i, check->results, precision);
        EXPECT_EQ(check->CCstat, texts[i][0]);
        EXPECT_EQ(check->LBstat, texts[i][1]);
    }
}
