#include "codecheck/api/plate.h"

#include "codecheck/stresses.h"

#include <algorithm>
#include <cmath>

namespace quav::api {

namespace {

/// Ratio of the longer to the shorter side.
float aspect(float a, float b) {
    return std::max(a, b) / std::min(a, b);
}

/// The usage of stresses that are not both compressive: those in tension against the yield stress R0, the others
/// against buckling. No value for two compressive stresses.
std::optional<float> usage_beside_tension(float sigx, float sigy, const Resistances& R, float R0) {
    if (sigx >= 0 && sigy >= 0) return von_mises(sigx, sigy) / R0;
    if (sigx >= 0) return sigx / R0 - sigy / R.Fy;
    if (sigy >= 0) return sigy / R0 - sigx / R.Fx;
    return {};
}

/// Usage of the ultimate strengths in x, y and shear.
float APIUTS(float a, float b, float beta, float fy, float sigx, float sigy, float tau, const Resistances& F,
             float FS) {
    const Resistances U{F.Fx / FS, F.Fy / FS, F.Ft / FS};
    const float T = square(tau / U.Ft);
    if (const auto usage = usage_beside_tension(sigx, sigy, U, fy / FS)) return T + *usage;

    const float eta = 3.2F / std::exp(0.35F * beta) - 2;
    const float alpha = aspect(a, b);
    const float n = alpha < 3 ? (5 - alpha) / 2 : 1;
    const float c = alpha < 3 ? (eta * (3 - alpha) + 0.25F * (alpha - 1)) / 2 : 0.25F;
    const float sx = sigx / U.Fx;
    const float sy = sigy / U.Fy;
    const float U1 = a >= b ? std::pow(std::abs(sx), n) + square(sy) - c * sx * sy
                            : std::pow(std::abs(sy), n) + square(sx) - c * sx * sy;
    const float U2 = square(sx) + square(sy) + T;
    return std::max(std::abs(U1), U2);
}

/// Elastic deflection under the lateral pressure p.
float APIDEF(float a, float b, bool clamped, float D, float p) {
    const float r = aspect(a, b);
    const float supported = r <= 2 ? (1.52F - 0.33F * r) * r - 0.86F : r <= 3 ? 0.14F * r + 0.58F : 1;
    // Without its first 0.2 a clamped plate would bend more than a supported one, and at r = 2 drop to a fifth.
    const float fixed = r <= 2 ? 0.2F * ((1.76F - 0.42F * r) * r - 0.84F) : 0.2F;
    const float L = std::min(a, b);
    return (clamped ? fixed : supported) * 5 * std::abs(p) * square(square(L)) / (384 * D);
}

struct PlateBending {
    float mx = 0, my = 0;
};
/// Bending stresses in the plate from the lateral pressure p.
PlateBending APISTR(float a, float b, float t, bool clamped, float p) {
    const float r = aspect(a, b);
    float along = 0;  // coefficient of the stress along the longer side
    float across = 0; // and of that along the shorter one
    if (clamped) {
        const float f = b / a;
        along = f >= 1 && f <= 1.4F ? 0.075F * f + 0.235F : 0.34F;
        across = r <= 2 ? (0.872F - 0.213F * r) * r - 0.304F : 0.5F;
    } else {
        along = r <= 2 ? (0.23F - 0.075F * r) * r + 0.135F : r <= 4 ? 0.365F - 0.035F * r : 0.225F;
        across = r <= 2 ? (0.758F - 0.146F * r) * r - 0.322F : r <= 2.8F ? 0.175F * r + 0.26F : 0.75F;
    }
    const float h = std::abs(p) * square(std::min(a, b) / t);
    return a >= b ? PlateBending{along * h, across * h} : PlateBending{across * h, along * h};
}

/// Ultimate lateral pressure of a plate that may keep the deflection d.
float APIPCP(float a, float b, float t, float fy, float d) {
    const float s = std::min(a, b);
    const float l = std::max(a, b);
    return 6 * fy * square(t / s) * std::sqrt(s / l) * (1 + 2 * s * d / (l * t));
}

/// fy - e/F, the resistance of the wide direction; below the proportional limit it is elastic.
float wide_resistance(float fy, float fp, float F) {
    return F < fp ? F : fy - fp * (fy - fp) / F;
}

} // namespace

BucklingCoefficients APIKCF(float a, float b) {
    if (a >= b) return {4, square(1 + square(b / a)), 5.34F + 4 * square(b / a)};
    return {square(1 + square(a / b)), 4, 5.34F + 4 * square(a / b)};
}

float APIFEL(float k, float E, float ny, float a, float b, float t) {
    return k * pi2 * E / (12 - 12 * square(ny)) * square(t / std::min(a, b));
}

BiaxialBuckling APIBIX(float length, float width, float t, float D, float sigx, float sigy) {
    const float a = std::min(length, width * most_aspect);
    const float b = std::min(width, length * most_aspect);
    const float alpha = a / b;
    const float F0 = pi2 * D / (t * square(a));
    // Several half-waves are along the longer side alone.
    const int M = a >= b ? half_waves(alpha) : 1;
    const int N = a >= b ? 1 : half_waves(b / a);
    return first_to_buckle(M, N, sigx, sigy, [&](float m, float n) {
        const float m2 = square(m);
        const float n2 = square(alpha * n);
        return Mode{F0 * square(m2 + n2), m2, n2};
    });
}

Resistances APIINE(float a, float b, float fy, float fp, const ElasticStresses& elastic,
                   const BiaxialBuckling& biaxial) {
    const auto& [Fxe, Fye, Fte] = elastic;
    const float e = (fy - fp) * fp;
    Resistances out{biaxial.Fx, biaxial.Fy, Fte};
    if (biaxial.Fe >= fp && b <= a)
        out.Fx = fy * square(Fxe) / (square(Fxe) + e), out.Fy = wide_resistance(fy, fp, Fye);
    else if (biaxial.Fe >= fp)
        out.Fx = wide_resistance(fy, fp, Fxe), out.Fy = fy * square(Fye) / (square(Fye) + e);
    if (Fte >= fp / sqrt3) out.Ft = sqrt3 * fy * square(Fte) / (3 * square(Fte) + e);
    return out;
}

UltimateStrengths APIULT(float a, float b, float t, bool stiffener_fails, float fy, float E, float Ftcr) {
    const float beta = std::min(a, b) / t * std::sqrt(fy / E);
    const float C = beta < 1 ? 1 : stiffener_fails ? 1 / beta : 2 / beta - 1 / square(beta);
    const float r = aspect(a, b);
    const float wide = std::min(1.0F, 0.08F * (1 - 1 / r) * square(1 + 1 / square(beta)) + C / r);
    const float Ft = Ftcr + sqrt3 / (2 * std::sqrt(1 + r + square(r))) * (fy / sqrt3 - Ftcr);
    return {beta, {(b <= a ? C : wide) * fy, (b <= a ? wide : C) * fy, Ft}};
}

float APISLS(const Material& material, float sigx, float sigy, float tau, const Resistances& F, float Fe, float FS) {
    const Resistances R{F.Fx / FS, F.Fy / FS, F.Ft / FS};
    const float T = square(tau / R.Ft);
    if (const auto usage = usage_beside_tension(sigx, sigy, R, material.fy / FS)) return T + *usage;
    // Below fp these are the stresses at which x and y buckle together, so buckling counts twice: the safe side.
    const float both = square(sigx / R.Fx) + square(sigy / R.Fy);
    return Fe < material.fp ? std::max(std::abs(sigx) / R.Fx, both + T) : both + T;
}

std::optional<PlateCheck> APIPLTC(const PlateInput& in) {
    const auto& [fy, fp, E, ny] = in.material;
    const auto& [FSSLS, FSULS] = in.factors;
    const float a = in.lx, b = in.ly, t = in.t, tau = in.tau, p = in.p;
    if (!all_positive({a, b, t, fy, fp, E, FSSLS, FSULS}) || ny > largest_ny) return {};

    PlateCheck check;
    PlateResults& r = check.results;
    r.FSSLS = FSSLS, r.FSULS = FSULS;
    r.sigx1 = in.sigx1, r.sigx2 = in.sigx2, r.sigy1 = in.sigy1, r.sigy2 = in.sigy2, r.tauxy = tau;
    const float D = cube(t) * E / ((1 - square(ny)) * 12);
    const float mean_x = (in.sigx1 + in.sigx2) / 2;
    const float mean_y = (in.sigy1 + in.sigy2) / 2;
    const float sigx = without_rounding(mean_x, mean_y);
    const float sigy = without_rounding(mean_y, mean_x);

    const BucklingCoefficients k = APIKCF(a, b);
    const ElasticStresses e{APIFEL(k.kx, E, ny, a, b, t), APIFEL(k.ky, E, ny, a, b, t), APIFEL(k.ks, E, ny, a, b, t)};
    const BiaxialBuckling biaxial = APIBIX(a, b, t, D, sigx, sigy);
    const Resistances cr = APIINE(a, b, fy, fp, e, biaxial);
    const UltimateStrengths u = APIULT(a, b, t, in.stiffener_fails, fy, E, cr.Ft);
    r.kx = k.kx, r.ky = k.ky, r.ktau = k.ks;
    r.fxe = e.Fxe, r.fye = e.Fye, r.taue = e.Fte, r.feqb = biaxial.Fe;
    r.fxs = cr.Fx, r.fys = cr.Fy, r.fxys = cr.Ft;
    r.beta = u.beta, r.fxu = u.F.Fx, r.fyu = u.F.Fy, r.fxyu = u.F.Ft;

    r.We = in.deflection.value_or(APIDEF(a, b, in.clamped_deflection, D, p));
    r.Wa = in.wa ? std::max(*in.wa, 1e-5F) : std::min(std::max(a, b) / 360, t);

    const PlateBending m =
        in.bending_stress ? PlateBending{*in.bending_stress, *in.bending_stress} : APISTR(a, b, t, in.clamped, p);
    r.fxb = m.mx, r.fyb = m.my;
    r.feqt = von_mises(sigx + m.mx, sigy + m.my, tau);
    r.feqc = von_mises(sigx - m.mx, sigy - m.my, tau);

    r.Wp = in.wp.value_or(std::min(a, b) * 0.2F * std::sqrt(fy / E));
    r.platu = APIPCP(a, b, t, fy, in.clamped_deflection ? 0 : r.Wp);

    if (in.limit_states.serviceability) {
        r.UCinplS = APISLS(in.material, sigx, sigy, tau, cr, biaxial.Fe, FSSLS);
        r.UCWeWa = std::abs(r.We / r.Wa);
        r.UCstrsS = std::max(r.feqt, r.feqc) / (fp / FSSLS);
    }
    if (in.limit_states.ultimate) {
        r.UCinplU = APIUTS(a, b, u.beta, fy, sigx, sigy, tau, u.F, FSULS);
        r.UCplatU = std::abs(p) / std::abs(r.platu / FSULS);
    }
    r.UCmax = std::max({r.UCinplS, r.UCinplU, r.UCWeWa, r.UCstrsS, r.UCplatU});
    const bool buckles = r.UCmax == r.UCinplS || r.UCmax == r.UCinplU;

    // The other criteria know the mean stresses only; bending in the plane makes an edge yield before them.
    const double yield = yield_usage(fy, in.sigx1, in.sigx2, in.sigy1, in.sigy2, tau);
    const bool yields = yield >= 1 && yield > r.UCmax;
    if (yields) r.UCmax = static_cast<float>(yield);
    check.CCstat = status_prefix(r.UCmax) + std::string(buckles && !yields ? "PB" : "PY");
    return check;
}

} // namespace quav::api
