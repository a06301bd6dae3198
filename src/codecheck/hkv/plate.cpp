#include "codecheck/hkv/plate.h"

#include <algorithm>
#include <cmath>
#include <limits>

// Factors written as single-precision literals take part with exactly that value, so that results agree with the
// ones that engineers have on file.

namespace quav::hkv {

namespace {

constexpr double sqrt3 = 1.7320508F;
constexpr double no_resistance = 9999; ///< usage factor where the resistance is zero: a high pressure leaves none in y
constexpr double square(double x) {
    return x * x;
}

/// Longitudinal and transverse stress at the four corners and in the middle.
std::array<std::array<double, 2>, 5> stress_points(double sigx1, double sigx2, double sigy1, double sigy2) {
    return {
        {{sigx1, sigy1}, {sigx1, sigy2}, {sigx2, sigy2}, {sigx2, sigy1}, {(sigx1 + sigx2) / 2, (sigy1 + sigy2) / 2}}};
}

/// Stress that stands for one varying from sig1 to sig2 over the length L of a plate of the other dimension B: the
/// value a little inside the more compressed edge, but no less than three quarters of the edge's own.
double design_stress(double sig1, double sig2, double L, double B) {
    if (sig1 == sig2) return sig1;
    if (sig1 >= 0 && sig2 >= 0) return std::max(sig1, sig2);
    const double from_edge = std::min(L / 4, B / 2);
    const double sigm = std::min(sig1, sig2);
    const double e = sigm == sig1 ? from_edge : L - from_edge;
    return std::min(sig1 + (sig2 - sig1) * e / L, 0.75 * sigm);
}

} // namespace

const char* status_prefix(double UCmax) {
    return UCmax < 1 ? "OK-" : "**-";
}

double yield_usage(double fy, double sigx1, double sigx2, double sigy1, double sigy2, double tau) {
    double largest = 0;
    for (const auto& [sigx, sigy] : stress_points(sigx1, sigx2, sigy1, sigy2))
        largest = std::max(largest, square(sigx) - sigx * sigy + square(sigy) + 3 * square(tau));
    return largest / square(fy);
}

double HKVPLP(double l, double s, double t, double gammaM, double fy, double sigx1, double sigx2, double sigy1,
              double sigy2, double tau) {
    double Platrd = std::numeric_limits<double>::infinity();
    for (const auto& [sigx, sigy] : stress_points(sigx1, sigx2, sigy1, sigy2)) {
        const double D = 1 - (square(sigx) - sigx * sigy + square(sigy) + 3 * square(tau)) / square(fy);
        if (!(D > 0)) return 0;
        const double psix = D / (1 - 0.75 * square(sigx / fy) - 3 * square(tau / fy));
        const double psiy = D / (1 - 0.75 * square(sigy / fy) - 3 * square(tau / fy));
        Platrd = std::min(Platrd, 4 * (fy / gammaM) * square(t / s) * (psix * square(s / l) + psiy));
    }
    return Platrd;
}

double HKVSXD(double sig1, double sig2, double l, double s) {
    return design_stress(sig1, sig2, s, l);
}
double HKVSYD(double sig1, double sig2, double s, double l) {
    return design_stress(sig1, sig2, l, s);
}

std::optional<LongitudinalResistance> HKVSXR(double l, double s, double gammaM, double t, double E, double fy,
                                             double sigx1, double sigx2) {
    if (t == 0 || gammaM == 0) return {};
    const double lambdap = 0.525F * s / t * std::sqrt(fy / E);
    if (lambdap == 0) return {};
    const double Cx = lambdap <= 0.673F ? 1 : (lambdap - 0.22F) / square(lambdap);
    return LongitudinalResistance{HKVSXD(sigx1, sigx2, l, s), Cx * fy / gammaM, fy / square(lambdap)};
}

std::optional<TransverseResistance> HKVSYR(double s, double l, double t, double fy, double gammaM, double E,
                                           double sigy1, double sigy2, double p) {
    if (gammaM == 0 || fy == 0 || s == 0 || t == 0 || E == 0) return {};
    const double lambdac = 1.1F * (s / t) * std::sqrt(fy / E);
    if (lambdac == 0) return {};
    const double mu = 0.21F * (lambdac - 0.2F);
    double kappa = 1;
    if (lambdac >= 2) {
        kappa = 1 / (2 * square(lambdac)) + 0.07F;
    } else if (lambdac > 0.2F) {
        const double b = 1 + mu + square(lambdac);
        const double root = square(b) - 4 * square(lambdac);
        if (root < 0) return {};
        kappa = (b - std::sqrt(root)) / (2 * square(lambdac));
    }
    const double h = std::max(0.0, 0.05F * s / t - 0.75);
    const double over = std::abs(p) / fy - 2 * square(t / s);
    const double kp = over <= 0 ? 1 : std::max(0.0, 1 - h * over);
    const double c = 1.3F * (t / l) * std::sqrt(E / fy);
    const double Syr = fy * kp * (c + kappa * (1 - c));
    return TransverseResistance{HKVSYD(sigy1, sigy2, s, l), Syr, Syr / gammaM};
}

std::optional<ShearResistance> HKVTAR(double l, double s, double t, double gammaM, double fy, double E) {
    if (t == 0 || E == 0) return {};
    const double kl = l >= s ? 5.34F + 4 * square(s / l) : 4 + 5.34F * square(s / l);
    const double lambdaw = 0.795F * (s / t) * std::sqrt(fy / (E * kl));
    const double Ctau = lambdaw <= 0.8F ? 1 : lambdaw <= 1.2F ? 1 - 0.625 * (lambdaw - 0.8F) : 0.9F / lambdaw;
    return ShearResistance{lambdaw, Ctau * fy / (gammaM * sqrt3)};
}

std::optional<Interaction> HKVBIA(double l, double s, double t, double gammaM, double fy, double sigx1, double sigx2,
                                  double sigy1, double sigy2, double tau, double Sxrd, double Syrd, double Taurdw,
                                  double Lambaw) {
    if (t == 0 || gammaM == 0) return {};
    const double sigxd = HKVSXD(sigx1, sigx2, l, s);
    const double sigyd = HKVSYD(sigy1, sigy2, s, l);
    const bool both_compressed = sigxd < 0 && sigyd < 0;
    const double ci = !both_compressed ? 1 : s / t <= 120 ? 1 - s / (120 * t) : 0;
    const double Ctaue = Lambaw <= 0.8F ? 1 : Lambaw <= 1.25 ? 1 - 0.8F * (Lambaw - 0.8F) : 1 / square(Lambaw);
    const double Taurdxys = sigyd < 0 ? Ctaue * fy / (gammaM * sqrt3) : Taurdw;
    if (Sxrd == 0 || Taurdxys == 0) return {};
    const double a = sigxd / -Sxrd;
    const double c = std::abs(tau) / Taurdxys;
    if (Syrd == 0) return Interaction{sigyd == 0 ? square(a) + square(c) : no_resistance, Taurdxys};
    const double b = sigyd / -Syrd;
    return Interaction{square(a) - ci * a * b + square(b) + square(c), Taurdxys};
}

std::optional<PlateResults> HKVPLTC(const PlateInput& in) {
    const auto& [l, s, t, material, sigx1, sigx2, sigy1, sigy2, tau, p] = in;
    const auto& [fy, fp, E, ny, gammaM] = material;
    if (sigx1 == 0 && sigx2 == 0 && sigy1 == 0 && sigy2 == 0 && tau == 0) return {};

    PlateResults out{};
    out.sigx1 = sigx1, out.sigx2 = sigx2, out.sigy1 = sigy1, out.sigy2 = sigy2, out.tauxy = tau;

    out.Platrd = HKVPLP(l, s, t, gammaM, fy, sigx1, sigx2, sigy1, sigy2, tau);
    out.UClat = out.Platrd == 0 ? no_resistance : p / out.Platrd;

    if (std::min(sigx1, sigx2) >= 0 && std::max(sigx1, sigx2) > 0) {
        out.Sxrd = fy / gammaM;
        out.UCpbx = HKVSXD(sigx1, sigx2, l, s) / out.Sxrd;
    } else {
        const auto x = HKVSXR(l, s, gammaM, t, E, fy, sigx1, sigx2);
        if (!x) return {};
        out.Sxrd = x->Sxrd, out.Fcrx = x->Fcrx;
        out.UCpbx = std::abs(x->design) / out.Sxrd;
    }

    if (std::min(sigy1, sigy2) >= 0 && std::max(sigy1, sigy2) > 0) {
        out.Syrd = fy / gammaM;
        out.UCpby = HKVSYD(sigy1, sigy2, s, l) / out.Syrd;
    } else {
        const auto y = HKVSYR(s, l, t, fy, gammaM, E, sigy1, sigy2, p);
        if (!y) return {};
        out.Syr = y->Syr, out.Syrd = y->Syrd;
        out.UCpby = y->design == 0 ? 0 : out.Syrd == 0 ? no_resistance : std::abs(y->design) / out.Syrd;
    }

    const auto shear = HKVTAR(l, s, t, gammaM, fy, E);
    if (!shear) return {};
    out.Lambaw = shear->Lambaw, out.Taurdw = shear->Taurdw;
    out.UCpbt = std::abs(tau) / out.Taurdw;

    const auto xys =
        HKVBIA(l, s, t, gammaM, fy, sigx1, sigx2, sigy1, sigy2, tau, out.Sxrd, out.Syrd, out.Taurdw, out.Lambaw);
    if (!xys) return {};
    out.UCxys = xys->UCxys, out.Taurdxys = xys->Taurdxys;

    // A plate that yields is never good, whatever its buckling says.
    const double yield = yield_usage(fy, sigx1, sigx2, sigy1, sigy2, tau);
    const double UCmax = std::max({out.UCpbx, out.UCpby, out.UCpbt, out.UCxys, yield});
    out.UCmax = static_cast<float>(UCmax);
    return out;
}

} // namespace quav::hkv
