#include "codecheck/hkv/plate.h"

#include "codecheck/hkv/formulas.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace quav::hkv {

namespace {

/// Stress that stands for one varying from sig1 to sig2 over the length L of a plate of the other dimension B: the
/// value a little inside the more compressed edge, but no less than three quarters of the edge's own.
double design_stress(double sig1, double sig2, double L, double B) {
    if (sig1 == sig2) return sig1;
    if (sig1 >= 0 && sig2 >= 0) return std::max(sig1, sig2);
    const double from_edge = std::min(L / 4, B / 2);
    const double sigm = std::min(sig1, sig2);
    const double e = sigm == sig1 ? from_edge : L - from_edge;
    // The more compressive of the two, along the plate as across it: the other one would pass plates that fail.
    return std::min(sig1 + (sig2 - sig1) * e / L, 0.75 * sigm);
}

/// Tension, on one edge at least and nowhere compression: nothing buckles.
bool pulled(double sig1, double sig2) {
    return std::min(sig1, sig2) >= 0 && std::max(sig1, sig2) > 0;
}

/// Lateral pressure that the plate carries beside its other stresses; 0 where it yields already.
double HKVPLP(double l, double s, double t, double gammaM, double fy, double sigx1, double sigx2, double sigy1,
              double sigy2, double tau) {
    double Platrd = std::numeric_limits<double>::infinity();
    for (const auto& [sigx, sigy] : stress_points(sigx1, sigx2, sigy1, sigy2)) {
        const double D = 1 - (square(sigx) - sigx * sigy + square(sigy) + 3 * square(tau)) / square(fy);
        if (D <= 0) return 0;
        const double psix = D / (1 - 0.75 * square(sigx / fy) - 3 * square(tau / fy));
        const double psiy = D / (1 - 0.75 * square(sigy / fy) - 3 * square(tau / fy));
        Platrd = std::min(Platrd, 4 * (fy / gammaM) * square(t / s) * (psix * square(s / l) + psiy));
    }
    return Platrd;
}

} // namespace

double HKVSXD(double sig1, double sig2, double l, double s) {
    return design_stress(sig1, sig2, s, l);
}

TransverseResistance HKVSYR(double s, double l, double t, double fy, double gammaM, double E, double sigy1,
                            double sigy2, double p) {
    const double lambdac = 1.1F * (s / t) * std::sqrt(fy / E);
    const double mu = 0.21F * (lambdac - 0.2F);
    const double b = 1 + mu + square(lambdac);
    const double kappa = lambdac <= 0.2F ? 1
                         : lambdac < 2   ? (b - std::sqrt(square(b) - 4 * square(lambdac))) / (2 * square(lambdac))
                                         : 1 / (2 * square(lambdac)) + 0.07F;
    const double h = std::max(0.0, 0.05F * s / t - 0.75);
    const double over = std::abs(p) / fy - 2 * square(t / s);
    const double kp = over <= 0 ? 1 : std::max(0.0, 1 - h * over);
    const double c = 1.3F * (t / l) * std::sqrt(E / fy);
    const double Syr = fy * kp * (c + kappa * (1 - c));
    return {design_stress(sigy1, sigy2, l, s), Syr, Syr / gammaM};
}

std::optional<PlateResults> HKVPLTC(const PlateInput& in) {
    const auto& [l, s, t, material, sigx1, sigx2, sigy1, sigy2, tau, p] = in;
    const auto& [fy, E, ny, gammaM] = material;
    if (!all_positive({l, s, t, fy, E, gammaM})) return {};
    const double yield = yield_usage(fy, sigx1, sigx2, sigy1, sigy2, tau);

    PlateResults out{};
    out.sigx1 = sigx1, out.sigx2 = sigx2, out.sigy1 = sigy1, out.sigy2 = sigy2, out.tauxy = tau;

    out.Platrd = HKVPLP(l, s, t, gammaM, fy, sigx1, sigx2, sigy1, sigy2, tau);
    out.UClat = out.Platrd == 0 ? no_resistance : p / out.Platrd;

    // Along the plate
    const double sigxd = HKVSXD(sigx1, sigx2, l, s);
    double Cx = 1;
    if (!pulled(sigx1, sigx2)) {
        const double lambdap = 0.525F * s / t * std::sqrt(fy / E);
        Cx = lambdap <= 0.673F ? 1 : (lambdap - 0.22F) / square(lambdap);
        out.Fcrx = fy / square(lambdap);
    }
    out.Sxrd = Cx * fy / gammaM;
    out.UCpbx = std::abs(sigxd) / out.Sxrd;

    // Across it
    const TransverseResistance y = HKVSYR(s, l, t, fy, gammaM, E, sigy1, sigy2, p);
    const double sigyd = without_rounding(y.design, std::max(std::abs(sigxd), std::abs(tau)));
    out.Syr = pulled(sigy1, sigy2) ? 0 : y.Syr;
    out.Syrd = pulled(sigy1, sigy2) ? fy / gammaM : y.Syrd;
    const bool crushed = out.Syrd == 0 && sigyd != 0; // the pressure leaves no resistance
    const double b = sigyd == 0 ? 0 : sigyd / -out.Syrd;
    out.UCpby = crushed ? no_resistance : std::abs(b);

    // Shear
    const double kl = l >= s ? 5.34F + 4 * square(s / l) : 4 + 5.34F * square(s / l);
    const double lambdaw = 0.795F * (s / t) * std::sqrt(fy / (E * kl));
    const double Ctau = lambdaw <= 0.8F ? 1 : lambdaw <= 1.2F ? 1 - 0.625 * (lambdaw - 0.8F) : 0.9F / lambdaw;
    out.Lambaw = lambdaw;
    out.Taurdw = Ctau * fy / (gammaM * sqrt3);
    out.UCpbt = std::abs(tau) / out.Taurdw;

    // All together
    const double ci = sigxd >= 0 || sigyd >= 0 ? 1 : s / t <= 120 ? 1 - s / (120 * t) : 0;
    const double Ctaue = lambdaw <= 0.8F ? 1 : lambdaw <= 1.25 ? 1 - 0.8F * (lambdaw - 0.8F) : 1 / square(lambdaw);
    out.Taurdxys = sigyd < 0 ? Ctaue * fy / (gammaM * sqrt3) : out.Taurdw;
    const double a = sigxd / -out.Sxrd;
    const double c = std::abs(tau) / out.Taurdxys;
    out.UCxys = crushed ? no_resistance : square(a) - ci * a * b + square(b) + square(c);

    // A plate that yields is never good, whatever its buckling says. UClat stays out, as in all results on file.
    out.UCmax = static_cast<float>(std::max({out.UCpbx, out.UCpby, out.UCpbt, out.UCxys, yield >= 1 ? yield : 0}));
    return out;
}

} // namespace quav::hkv
