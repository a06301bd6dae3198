/*
 * Calculates area, second moments, torsion, section moduli, shear areas and shear centre of four
 * beam shapes. Each routine unpacks its dimensions by position with given, works out the centroid
 * first because the second moments and the first moments SY and SZ refer to it, and hands 16
 * results to put in a fixed order. The shear areas come from thickness times second moment over
 * first moment, scaled by SFY and SFZ. The routines share no state, so they may be called in any
 * order.
 */
#include "model/sections/properties.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>

// Thin-walled and Saint-Venant formulas in single precision. y runs along the flanges, z up the web; zc and yc are the
// centroid's distances from the section's lower and outer face.

namespace quav {
namespace {

/// The section's dimensions; what is not given is 0.
template <std::size_t N>
std::array<float, N> given(std::span<const float> dimensions) {
    // The braces set every element to 0 before copying, so a short list is allowed and values past
    // N are ignored.
    std::array<float, N> d{};
    std::copy_n(dimensions.begin(), std::min(N, dimensions.size()), d.begin());
    return d;
}

// Callers index the results by position, so the order of p has to stay the same in all four
// routines. A shorter span receives just the first results.
void put(std::span<float> properties, const std::array<float, 16>& p) {
    std::copy_n(p.begin(), std::min(p.size(), properties.size()), properties.begin());
}

float squared(float x) {
    return x * x;
}
float cubed(float x) {
    return x * x * x;
}

} // namespace

// The section is split into a web of height h above the flange and a flange of full width BY, so
// the corner counts once. For 250x90x12/16, h = 234, AREA = 2808 + 1440 = 4248 and zc = (2808 *
// 133 + 1440 * 8) / 4248 = 90.63.
void SPLSEC(std::span<const float> dimensions, std::span<float> properties) {
    const auto [HZ, TY, BY, TZ, SFY, SFZ, K, R] = given<8>(dimensions);
    const float h = HZ - TZ;
    const float Af = BY * TZ;
    const float AREA = TY * h + Af + 0.21460181F * squared(R); // 1 - pi/4 of the root fillet's square
    const float yc = (h * squared(TY) + TZ * squared(BY)) / (2 * AREA);
    const float zc = (h * TY * (TZ + h / 2) + Af * TZ / 2) / AREA;

    // Diameter of the largest circle inside the junction.
    const float D = 2 * (3 * R + TY + TZ - std::sqrt(4 * R * (2 * R + TY + TZ) + 2 * TY * TZ));
    // The thicker part takes its full length and the other one ends at its face, so the corner is
    // not counted twice. With TY = 12 and TZ = 16 the flange is 90 long and the web 234; equal
    // thicknesses give the web the full height.
    const bool flange_is_thick = TZ > TY;
    const float t1 = flange_is_thick ? TZ : TY;
    const float b1 = flange_is_thick ? BY : HZ;
    const float t2 = flange_is_thick ? TY : TZ;
    const float b2 = flange_is_thick ? h : BY - TY;
    const float alpha = (0.076F * R / t1 + 0.07F) * t2 / t1;
    const float IX = cubed(t1) * (b1 - 0.63F * t1 * (1 - squared(squared(t1 / b1)) / 12)) / 3 +
                     cubed(t2) * (b2 - 0.315F * t2 * (1 - squared(squared(t2 / b2)) / 192)) / 3 +
                     alpha * squared(squared(D));
    const float WXMIN = IX / D;

    const float IY =
        (cubed(h) * TY + cubed(TZ) * BY) / 12 + squared(TZ + h / 2 - zc) * TY * h + squared(zc - TZ / 2) * Af;
    const float IZ = (h * cubed(TY) + TZ * cubed(BY)) / 12 + TY * h * squared(yc - TY / 2) + Af * squared(BY / 2 - yc);
    const float WYMIN = IY / std::max(zc, HZ - zc);
    const float WZMIN = IZ / std::max(yc, BY - yc);
    // First moment of the web above the centroid alone; SZ does the same with the flange beyond
    // yc.
    const float SY = squared(HZ - zc) * TY / 2;
    const float SZ = squared(BY - yc) * TZ / 2;
    const float SHARY = TZ * IZ / SZ * SFY;
    const float SHARZ = TY * IY / SY * SFZ;
    // Product of inertia of both parts about the centroid. It is negative for the usual L, because
    // web and flange lie in opposite quadrants.
    const float IYZ = (TZ * (zc - TZ / 2) * (squared(yc) - squared(BY - yc)) -
                       TY * (yc - TY / 2) * (squared(HZ - zc) - squared(zc - TZ))) /
                      2;

    // K is a flag held as a float, hence the comparison with a half. Turning changes the signs of
    // IYZ and SHCENY and measures yc from the other face, BY - yc; all other results stay the
    // same.
    const bool turned = K >= 0.5F; // the flange points the other way
    const float SHCENY = turned ? yc - TY / 2 : -(yc - TY / 2);
    put(properties, {AREA, IX, IY, IZ, turned ? -IYZ : IYZ, WXMIN, WYMIN, WZMIN, SHARY, SHARZ, SHCENY, -(zc - TZ / 2),
                     SY, SZ, turned ? BY - yc : yc, zc});
}

// Web and two flanges are summed as rectangles. A flange given as 0 by 0 simply drops out, which
// makes a T section.
void SPIORH(std::span<const float> dimensions, std::span<float> properties) {
    const auto [HZ, TY, BT, TT, BB, TB, SFY, SFZ] = given<8>(dimensions);
    const float hw = HZ - TT - TB;
    const float At = BT * TT;
    const float Ab = BB * TB;
    const float Aw = TY * hw;
    const float AREA = Aw + At + Ab;
    const float zc = (At * (HZ - TT / 2) + Aw * (TB + hw / 2) + Ab * TB / 2) / AREA;

    const float IY = BT * cubed(TT) / 12 + At * squared(HZ - TT / 2 - zc) + BB * cubed(TB) / 12 +
                     Ab * squared(zc - TB / 2) + TY * cubed(hw) / 12 + Aw * squared(TB + hw / 2 - zc);
    const float IZ = (hw * cubed(TY) + TB * cubed(BB) + TT * cubed(BT)) / 12;
    const float WYMIN = std::min(IY / zc, IY / (HZ - zc));
    const float WZMIN = 2 * IZ / std::max(BB, BT);

    // Exact equality chooses the formula, so the slightest difference in thickness changes IX by a
    // step. For 300x150 with 10 throughout it is 1.89e-7 in metres, but about 2.51e-7 once one
    // flange is a trace thicker.
    const bool one_thickness = TT == TY && TY == TB;
    const float IX = one_thickness ? cubed(TY) * (BT + hw + BB - 1.2F * TY) / 3
                                   : 1.3F * (BT * cubed(TT) + hw * cubed(TY) + BB * cubed(TB)) / 3;
    const float WXMIN = IX / std::max({TT, TY, TB});

    const float SZ = (squared(BT) * TT + squared(BB) * TB + squared(TY) * hw) / 8;
    // The mean of the first moments of the parts below and above the centroid.
    const float SY =
        (TY * (squared(zc - TB) + squared(hw + TB - zc)) / 2 + Ab * (zc - TB / 2) + At * (HZ - TT / 2 - zc)) / 2;
    const float SHARY = (TB + TT) * IZ / SZ * SFY;
    const float SHARZ = TY * IY / SY * SFZ;
    // Each flange's mid-height is weighted by its sideways stiffness, thickness times width cubed.
    // Without any flange this is 0 / 0, a result that is not finite.
    const float SHCENZ =
        (TT * cubed(BT) * (HZ - TT / 2) + TB * cubed(BB) * TB / 2) / (TT * cubed(BT) + TB * cubed(BB)) - zc;
    put(properties, {AREA, IX, IY, IZ, 0, WXMIN, WYMIN, WZMIN, SHARY, SHARZ, 0, SHCENZ, SY, SZ, BB / 2, zc});
}

// Treats the bar as a rectangle BT wide with a triangle of base f on either side. When BB is
// smaller than BT, f is negative and the same terms take the triangles away.
void SPBARM(std::span<const float> dimensions, std::span<float> properties) {
    const auto [HZ, BT, BB, SFY, SFZ] = given<5>(dimensions);
    const float f = (BB - BT) / 2;
    const float AREA = HZ * (BT + BB) / 2;
    // Measured from the face that is BT wide. For HZ = 200, BT = 30 and BB = 50 it is 200 * 130 /
    // 240 = 108.33.
    const float zt = HZ * (2 * BB + BT) / (3 * (BT + BB));
    const float zb = HZ - zt;
    const float bc = BB / 2 - zb * f / HZ; // half width at the centroid

    const float IY =
        HZ * (BT * squared(HZ / 2 - zt) + f * squared(2 * HZ / 3 - zt)) + BT * cubed(HZ) / 12 + 2 * f * cubed(HZ) / 36;
    const float IZ = cubed(BT) * HZ / 12 + cubed(f) * HZ / 18 + HZ * f * squared(f / 3 + BT / 2);
    const float WYMIN = IY / std::max(zt, zb);
    const float WZMIN = 2 * IZ / std::max(BB, BT);
    const float SZ = (squared(BT) / 8 + f * (BT / 4 + f / 6)) * HZ;
    const float SY = BT * squared(zt) / 2 + squared(zt) * (bc - BT / 2) / 3;
    const float SHARY = HZ * IZ * SFY / SZ;
    const float SHARZ = 2 * IY * bc * SFZ / SY;

    // Torsion of the rectangle that stands for the bar.
    const float we = 2 * bc * (squared(HZ) / (squared(HZ) + squared(f))); // exactly the width of a rectangle
    // Values for a square; they stand when height and width are equal, otherwise the series in the
    // side ratio replaces them.
    float IX = 0.141F * squared(squared(HZ));
    float WXMIN = 0.208F * cubed(HZ);
    if (HZ != we) {
        // The series needs the longer side on top so that r is above 1. A 200x20 bar gives r = 10
        // and beta = 0.3123.
        const float a = std::max(HZ, we);
        const float b = std::min(HZ, we);
        const float r = a / b;
        const float beta = (1 - 0.63F / r + 0.052F / (squared(squared(r)) * r)) / 3;
        const float alpha = beta / (1 - 0.63F / (cubed(r) + 1));
        IX = beta * a * cubed(b);
        WXMIN = alpha * a * squared(b);
    }
    const float SHCENZ = 0.354F * HZ * (BB - BT) / (BT + BB) + HZ / 2 - zt;
    put(properties, {AREA, IX, IY, IZ, 0, WXMIN, WYMIN, WZMIN, SHARY, SHARZ, 0, SHCENZ, SY, SZ, BT / 2, zt});
}

// The flanges run over the full width BY and the two webs, each TY thick, stand between them, with
// their middle planes bm apart.
void SPBOX(std::span<const float> dimensions, std::span<float> properties) {
    const auto [HZ, TY, TB, TT, BY, SFY, SFZ] = given<7>(dimensions);
    const float hw = HZ - TB - TT;
    const float Ab = TB * BY;
    const float At = TT * BY;
    const float Aw = TY * hw; // of one web
    const float AREA = Ab + At + 2 * Aw;
    const float zc = (Ab * TB / 2 + At * (HZ - TT / 2) + 2 * Aw * (TB + HZ - TT) / 2) / AREA;

    // Bredt's formula on the cell inside the mean lines of the walls.
    const float am = HZ - (TB + TT) / 2;
    const float bm = BY - TY;
    const float IX = 4 * squared(am * bm) / (bm / TB + bm / TT + 2 * am / TY);
    // With one wall thickness t this comes down to 2 * t * am * bm, Bredt's value for a closed
    // cell.
    const float WXMIN = IX * (am + bm) / (am * bm);

    const float IY = ((cubed(TB) + cubed(TT)) * BY + 2 * TY * cubed(hw)) / 12 + Ab * squared(zc - TB / 2) +
                     At * squared(HZ - TT / 2 - zc) + 2 * Aw * squared((TB + HZ - TT) / 2 - zc);
    const float IZ = (cubed(BY) * (TB + TT) + 2 * hw * cubed(TY)) / 12 + Aw * squared(bm) / 2;
    const float WYMIN = std::min(IY / (HZ - zc), IY / zc);
    const float WZMIN = 2 * IZ / BY;
    const float SY = Ab * (zc - TB / 2) + TY * squared(zc - TB);
    const float SZ = squared(BY) * (TB + TT) / 8 + Aw * bm / 2;
    const float SHARY = IZ / SZ * (TB + TT) * SFY;
    const float SHARZ = IY / SY * 2 * TY * SFZ;
    // The thicker flange draws the shear centre towards itself; equal flanges put it halfway
    // between their mean lines.
    const float SHCENZ = (HZ - TT / 2) - zc - TB * am / (TB + TT);
    put(properties, {AREA, IX, IY, IZ, 0, WXMIN, WYMIN, WZMIN, SHARY, SHARZ, 0, SHCENZ, SY, SZ, BY / 2, zc});
}

} // namespace quav
