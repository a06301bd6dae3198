/*
 * Judges a plate against buckling and against yield under lateral pressure, and gives usage
 * factors and a status text. NPDPLTC refuses unfit input, takes the largest Von Mises stress and
 * turns the edge ratios through NPDPKC and APIFEL into elastic buckling stresses. NPDPSL reads
 * these from the half-filled results, so they must be set before it runs. Its slenderness gives
 * the resistances; NPDPLP is called only where there is a pressure.
 */
#include "codecheck/npd/plate.h"

#include "codecheck/api/plate.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace quav::npd {

namespace {

using api::APIFEL;
using api::square;
using api::von_mises;

// Usage factor of a plate with no capacity left for pressure, in place of a division by zero.
constexpr float no_resistance = 9999.9F;

struct BucklingCoefficients {
    float kx = 0, ky = 0, ktau = 0;
};

/// Coefficient of a stress along the longer sides.
float long_plate(float psi) {
    // The last two branches meet at -1, where 7.6 + 6.4 + 10 = 24. Even compression, psi 1, gives
    // 8.4 / 2.1 = 4.
    return psi >= 0 ? 8.4F / (psi + 1.1F) : psi > -1 ? 7.6F - 6.4F * psi + 10 * square(psi) : 24;
}

/// Coefficient of a stress along the shorter sides; e is the square of the ratio of the shorter to the longer.
float wide_plate(float psi, float e) {
    const float kb = e >= 1 / square(1.5F) ? 24 * e : 8 * square(e) + 16 * e + 2;
    // Between 0 and -1 the coefficient passes from the first branch's value at psi 0 to kb, the
    // value for pure bending.
    return psi >= 0   ? 2.1F * square(1 + e) / (psi + 1.1F)
           : psi > -1 ? (1 + psi) * (2.1F * square(1 + e) / 1.1F + 10 * psi * e) - psi * kb
                      : kb;
}

BucklingCoefficients NPDPKC(float lx, float ly, float psix, float psiy) {
    // Tension above the compression gives a ratio below -1; its reciprocal keeps the argument
    // within -1 to 1, so -1.5 becomes -0.667.
    const auto folded = [](float psi) { return psi < -1 ? 1 / psi : psi; };
    const float e = square(std::min(lx, ly) / std::max(lx, ly));
    const float ktau = 5.34F + 4 * e;
    if (ly <= lx) return {long_plate(folded(psix)), wide_plate(folded(psiy), e), ktau};
    return {wide_plate(folded(psix), e), long_plate(folded(psiy)), ktau};
}

/// Equivalent reduced slenderness: how much of the elastic buckling stresses the plate uses.
float NPDPSL(const PlateInput& in, const PlateResults& r) {
    // Exponent from 1 for a square plate, where the shares simply add up, towards 2 for a long
    // one.
    const float c = 2 - std::min(in.lx, in.ly) / std::max(in.lx, in.ly);
    // Only compression uses up buckling stress: edges of -60 and -80 give 80, two tensions give 0.
    const float sigxc = std::max(0.0F, -std::min(in.sigx1, in.sigx2));
    const float sigyc = std::max(0.0F, -std::min(in.sigy1, in.sigy2));
    const float used =
        std::pow(sigxc / r.sigex, c) + std::pow(sigyc / r.sigey, c) + std::pow(std::abs(in.tau) / r.taue, c);
    return std::sqrt(in.material.fy / r.VonMise * std::pow(used, 1 / c));
}

/// Lateral pressure that the plate carries beside its stresses; 0 where it yields already.
float NPDPLP(const PlateInput& in, float sigj) {
    const auto& [fy, E, ny, gammam] = in.material;
    const float s = std::min(in.lx, in.ly);
    const float l = std::max(in.lx, in.ly);
    const float Q = 1 - square(sigj / fy);
    float platd = std::numeric_limits<float>::max();
    for (const auto& [sigx, sigy] : stress_points(in.sigx1, in.sigx2, in.sigy1, in.sigy2)) {
        const float Rx = 1 - 0.75F * square(sigx / fy) - 3 * square(in.tau / fy);
        const float Ry = 1 - 0.75F * square(sigy / fy) - 3 * square(in.tau / fy);
        if (Rx <= 0 || Ry <= 0) return 0;
        platd = std::min(platd, 4 * (fy / gammam) * square(in.t / s) *
                                    (Q / std::sqrt(Rx) + square(s / l) * Q / std::sqrt(Ry)));
    }
    return std::max(0.0F, platd);
}

} // namespace

float stress_ratio(float sig1, float sig2) {
    const float m = std::min(sig1, sig2);
    // -60 and -80 give 0.75, -30 and 45 give -1.5; two tensions would give 1 or more and are cut
    // to 1.
    return std::abs(m) <= std::numeric_limits<float>::min() ? 1 : std::min(std::max(sig1, sig2) / m, 1.0F);
}

std::optional<PlateCheck> NPDPLTC(const PlateInput& in) {
    const auto& [fy, E, ny, gammam] = in.material;
    if (!all_positive({in.lx, in.ly, in.t, fy, E, gammam}) || ny > api::largest_ny) return {};
    PlateCheck check;
    PlateResults& r = check.results;
    r.gammam = gammam;
    r.sigx1 = in.sigx1, r.sigx2 = in.sigx2, r.sigy1 = in.sigy1, r.sigy2 = in.sigy2, r.tauxy = in.tau;
    for (const auto& [sigx, sigy] : stress_points(in.sigx1, in.sigx2, in.sigy1, in.sigy2))
        r.VonMise = std::max(r.VonMise, von_mises(sigx, sigy, in.tau));
    if (!(r.VonMise > 0)) return {};

    const auto k = NPDPKC(in.lx, in.ly, stress_ratio(in.sigx1, in.sigx2), stress_ratio(in.sigy1, in.sigy2));
    r.kx = k.kx, r.ky = k.ky, r.ktau = k.ktau;
    r.sigex = APIFEL(k.kx, E, ny, in.lx, in.ly, in.t);
    r.sigey = APIFEL(k.ky, E, ny, in.lx, in.ly, in.t);
    r.taue = APIFEL(k.ktau, E, ny, in.lx, in.ly, in.t);
    r.lambda = NPDPSL(in, r);
    r.sigke = fy / std::sqrt(1 + square(square(r.lambda)));
    // Both formulas give fy / 1.414 at lambda 1; above it sigku is the larger.
    r.sigku = r.lambda <= 1 ? r.sigke : fy / (1.4142135F * r.lambda);
    r.sigked = r.sigke / gammam;
    r.sigkud = r.sigku / gammam;
    if (in.limit_states.serviceability) r.UCpbs = r.VonMise / r.sigked;
    if (in.limit_states.ultimate) r.UCpbu = r.VonMise / r.sigkud;

    if (std::abs(in.p) > std::numeric_limits<float>::min()) {
        r.platd = NPDPLP(in, r.VonMise);
        r.UCplat = r.platd > 0 ? std::abs(in.p) / r.platd : no_resistance;
    }
    r.UCmax = std::max({r.UCpbs, r.UCpbu, r.UCplat});
    // The maximum is an unchanged copy of one of the three, so the test for equality is exact; a
    // tie reads PY.
    check.CCstat = status_prefix(r.UCmax) + std::string(r.UCmax == r.UCplat ? "PY" : "PB");
    return check;
}

} // namespace quav::npd
