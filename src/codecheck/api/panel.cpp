/*
 * Turns a plate field with its members into usage factors, of which the largest gives the status
 * text. A panel with stiffeners alone is checked for ultimate buckling along them. A panel with
 * girders too is smeared into an orthotropic plate, whose rigidities feed first the buckling in
 * the plane, then deflection and bending stresses from interpolated curves. Its collapse load
 * comes instead from the bending capacities of single members, balanced as a grid. The helpers for
 * bending and collapse write into the result record, and the bending one also reads eta from it,
 * so eta must be set before.
 */
#include "codecheck/api/panel.h"

#include "codecheck/api/member.h"
#include "codecheck/api/plate.h"
#include "codecheck/stresses.h"

#include <algorithm>
#include <cmath>

namespace quav::api {

namespace {

constexpr float twelfth = 0.083333336F;

// Flange sizes may be zero, so a flat bar passes. Both checks divide by the other sizes, by
// strengths or by safety factors, hence they must be positive.
bool is_sound(const StiffenedPanelInput& in) {
    const auto& [fy, fp, E, ny] = in.material;
    return all_positive({in.Lx, in.Ly, in.lya, in.t, fy, fp, E, in.factors.FSSLS, in.factors.FSULS, in.stiffener.hw,
                         in.stiffener.tw}) &&
           in.stiffener.bf >= 0 && in.stiffener.tf >= 0 && ny <= largest_ny;
}

/// The value at eta of the parabola through those of eta = 0, 0.5 and 1.
float between(float eta, float c0, float c5, float c1) {
    // With c0 = 0, c5 = 3 and c1 = 4, d1 is 8 and d2 is -4, which gives (8 - 2) * 0.5 = 3 at eta =
    // 0.5 and 4 at eta = 1.
    const float d1 = 4 * (c5 - c0 - 0.25F * (c1 - c0));
    const float d2 = c1 - c0 - d1;
    return (d1 + d2 * eta) * eta + c0;
}

// The pieces of these curves do not quite meet. They are the method's.

/// Coefficient of the deflection, of the ratio r of the panel's sides.
float deflection_coefficient(float r, float eta) {
    // Outside the range of the curves the value is 0.013, about the 5/384 of a simply supported
    // strip: the panel then bends across its shorter side alone.
    const float c0 = r < 1      ? 0.013F
                     : r < 2    ? 0.53545F * std::pow(0.01492F, 1 / r) / std::pow(r, 2.14185F)
                     : r < 4.1F ? 0.02569F / r + 0.00823F - 0.02493F / square(r)
                     : r < 6    ? 2e-5F * r + 0.01288F
                                : 0.013F;
    const float c5 = r < 1   ? 0.013F
                     : r < 2 ? 0.0173F - 0.00936F / r - 0.00243F / square(r)
                     : r < 3 ? 0.0673F * std::pow(0.09347F, 1 / r) / std::pow(r, 0.77795F)
                             : 0.013F;
    const float c1 = r < 1      ? 0.013F
                     : r < 3    ? 0.01242F / std::exp(square(1.06091F - std::log(r)) / 0.98688F)
                     : r < 4.6F ? 1.7e-4F * r + 0.01268F - 0.00209F / r
                                : 0.013F;
    return between(eta, c0, c5, c1);
}

/// Coefficient of the moment along the longer side.
float long_moment_coefficient(float r, float eta) {
    // The curves end in 0 on both sides: such a panel carries the pressure across its shorter
    // side. For r = 1 and eta = 0 this gives 0.0797, close to the 0.0799 of the shorter side, as a
    // square panel should.
    const float k0 = r < 1      ? 0
                     : r < 1.6F ? 0.39729F - 0.16037F * r - 0.15727F / r
                     : r < 2.4F ? -0.00115F - 0.01404F * r + 0.10569F / r
                     : r < 3    ? 0.07229F - 0.47504F / r + 0.77549F / square(r)
                                : 0;
    const float k5 = r < 1       ? 0
                     : r < 2.4F  ? 0.73506F * std::pow(0.06722F, r) * std::pow(r, 2.55301F)
                     : r < 3.65F ? -0.00283F - 0.02427F / r + 0.13497F / square(r)
                                 : 0;
    const float k1 = r < 1      ? 0
                     : r < 2    ? 0.03659F / std::exp(square(r + 0.3958316F) / 2.53618F)
                     : r < 3    ? 0.04365F - 0.03661F * std::log(r)
                     : r < 3.9F ? (0.00357F * r - 0.02859F) * r + 0.05704F
                                : 0;
    return between(eta, k0, k5, k1);
}

/// Coefficient of the moment along the shorter side.
float short_moment_coefficient(float r, float eta) {
    const float j0 = r < 1      ? 0.0125F
                     : r < 2.3F ? 0.12425F * std::pow(0.06427F, 1 / r) / std::pow(r, 1.18087F)
                     : r < 2.8F ? 0.06198F / r + 5.7e-4F - 0.07105F / square(r)
                     : r < 3.8F ? (5.4e-4F * r - 0.00459F) * r + 0.02223F
                     : r < 4.2F ? 0.013445F - 2.25e-4F * r
                                : 0.0125F;
    const float j5 = r < 1      ? 0.0125F
                     : r < 2.8F ? 0.01262F / std::exp(square(1.03206F - std::log(r)) / 1.19669F)
                     : r < 3    ? 2.5e-4F * r + 0.01192F
                     : r < 4    ? 8e-5F * r + 0.01227F
                     : r < 4.2F ? 0.01439F - 4.5e-4F * r
                                : 0.0125F;
    const float j1 = r < 1      ? 0.0125F
                     : r < 2.2F ? 0.004022467F * r * std::pow(r, 2.00613F)
                     : r < 4.4F ? 0.01655F - 2.6e-4F * r - 0.01246F / r
                                : 0.0125F;
    // The curves hold a tenth of the coefficient. Their end value 0.0125 thus becomes 0.125, the
    // 1/8 of a simply supported strip.
    return 10 * between(eta, j0, j5, j1);
}

/// The panel as a plate whose stiffness differs between x and y. Heights are from the middle of the member's flange
/// to the neutral axis (z), and from there to the middle of the plate (zp).
struct Orthotropic {
    float beta = 0, Se = 0; ///< slenderness and effective width of the plating between the crossing members
    float thickness = 0;    ///< with the members spread out
    float z = 0, zp = 0, I = 0, Ip = 0;
    float D = 0; ///< flexural rigidity
};

/// Stiffness along members of the spacing `spacing` with plating of the width `width` between the members that cross
/// the ones of the other direction.
Orthotropic stiffness(const Profile& p, float spacing, float t, const Material& material) {
    const auto& [fy, fp, E, ny] = material;
    const float Aw = p.hw * p.tw;
    const float Af = p.bf * p.tf;
    const float A = Aw + Af;
    Orthotropic out;
    out.beta = spacing / t * std::sqrt(fy / E);
    // Both branches give the full spacing at beta = 1. At beta = 2 the factor is 1 - 0.25, so
    // three quarters of the plating act.
    out.Se = out.beta < 1 ? spacing : (2 / out.beta - 1 / square(out.beta)) * spacing; // stocky plating acts whole
    const float Se = out.Se;
    out.thickness = A / spacing + t;
    // Moments of area about the middle of the flange, which therefore adds nothing itself. The
    // web's lever is (hw + tf) / 2 and the plate's (2 hw + tf + t) / 2; the common half is taken
    // out.
    out.z = ((p.hw + p.tf) * Aw + t * Se * (2 * p.hw + p.tf + t)) * 0.5F / (A + t * Se);
    out.zp = (t + p.tf) * 0.5F + p.hw - out.z;
    out.Ip = t * Se * square(out.zp);
    // Each part's area times its squared distance from the neutral axis, plus its own inertia. Ip
    // is the share of the plating and must be set before.
    out.I = Af * square(out.z) + Aw * square(out.z - (p.hw + p.tf) * 0.5F) +
            (Af * square(p.tf) + Aw * square(p.hw) + Se * cube(t)) * twelfth + out.Ip;
    out.D = E * out.I / (spacing * (1 - square(ny)));
    return out;
}

/// Bending stresses of the pressure in the plate and in the members' flanges.
void set_bending_stresses(const GriddedPanelInput& in, const Orthotropic& x, const Orthotropic& y, float r,
                          GriddedPanelResults& out) {
    const float k = long_moment_coefficient(r, out.eta);
    const float j = short_moment_coefficient(r, out.eta);
    const bool wide = in.Ly > in.Lx;
    // Rigidity along the longer side over that along the shorter one. Swapping x and y must swap
    // this ratio too.
    const float q = std::sqrt(wide ? y.D / x.D : x.D / y.D);
    const float pL2 = in.p * square(std::min(in.Lx, in.Ly));
    const float along = k * q * pL2; // the longer side
    const float across = j * pL2;    // the shorter side
    const float plate_along = q * (0.3F * q * j + k) * pL2;
    const float plate_across = (0.3F * q * k + j) * pL2;
    // The moments are per unit of width, so the spacing turns them into the moment of one member.
    // Plate stresses take the lever zp, flange stresses z. The sign of p is kept in all four.
    out.fxbp = (wide ? plate_across : plate_along) * in.lya * x.zp / x.I;
    out.fybp = (wide ? plate_along : plate_across) * in.lxa * y.zp / y.I;
    out.fxbs = (wide ? across : along) * in.lya * x.z / x.I;
    out.fybs = (wide ? along : across) * in.lxa * y.z / y.I;
}

/// A stiffener or girder taken out of the panel.
Member member(const GriddedPanelInput& in, const Profile& profile, float length, float spacing, float sig) {
    // Pressure, shear and the remaining fields keep the defaults of Member.
    Member out;
    out.l = length, out.b1 = out.b2 = spacing, out.t1 = out.t2 = in.t;
    out.profile = profile, out.material = in.material, out.sig = sig;
    return out;
}

/// Lateral load at which stiffeners and girders collapse together.
void set_ultimate_load(const GriddedPanelInput& in, GriddedPanelResults& out) {
    const float Mu = bending_capacity(member(in, in.stiffener, in.lxa, in.lya, in.sigx));
    const float Mug = bending_capacity(member(in, in.girder, in.Ly, in.lxa, in.sigy));
    const auto crossing = [](float length, float spacing) {
        // Counts the members inside the edges. Length 10 at spacing 2 gives 4.99, hence 4: without
        // the 0.01 the one on the edge would count too. At least one is assumed, which also keeps
        // the divisions by l and m below valid.
        return std::max(1, static_cast<int>(length / spacing - 0.01F));
    };
    const int nx = crossing(in.Lx, in.lxa);
    const int ny = crossing(in.Ly, in.lya);
    const bool wide = in.Ly > in.Lx;
    const float A = std::max(in.Lx, in.Ly), B = std::min(in.Lx, in.Ly);
    // g belongs to the members along the longer side, h to those along the shorter. nl counts the
    // members spaced along the longer side, which are the ones that run along the shorter.
    const float g = wide ? Mug : Mu, h = wide ? Mu : Mug;
    const int nl = wide ? ny : nx, nm = wide ? nx : ny;
    const auto l = static_cast<float>(nl), m = static_cast<float>(nm);
    // Force at each crossing that bends a long member to g. One crossing gives 4 g / A, the load
    // at midspan; two give 3 g / A, loads at the thirds. An even count has no crossing in the
    // middle, hence the second form.
    out.Rc = nl % 2 == 1 ? 8 * g / ((1 + l) * A) : 8 * (1 + l) * g / (l * (2 + l) * A);
    // Line load on a short member at its capacity h, raised by the support Rc from the long
    // members. The last step spreads it over the spacing A / (1 + l) to get a pressure.
    out.pc =
        (nm % 2 == 1 ? 8 * h / square(B) : 8 * square(1 + m) * h / (m * (2 + m) * square(B))) + out.Rc * (1 + m) / B;
    out.Platu = (1 + l) * out.pc / A;
}

} // namespace

std::optional<PanelCheck<StiffenedPanelResults>> APIUSPC(const StiffenedPanelInput& in) {
    // The one criterion here is an ultimate one, so without that limit state there is no result.
    if (!is_sound(in) || !in.limit_states.ultimate) return {};
    const auto& [fy, fp, E, ny] = in.material;
    const auto& [hw, tw, bf, tf, a, ef] = in.stiffener;
    const float Lx = in.Lx, Ly = in.Ly, t = in.t;
    const float Aw = hw * tw;
    const float Af = bf * tf;
    // Inertia of web and flange about the foot of the web, the plating left out.
    const float Is = (Aw * 0.33333334F + Af) * square(hw);
    const float n = Ly / in.lya;
    const float gamma = 12 * (1 - square(ny)) * Is / (cube(t) * Ly);
    const float A = 1 + n * gamma;
    const float spread = 1 + n * (Aw + Af) / (Ly * t); // the stiffeners carry their share of the force
    const float alpha = Lx / Ly;
    // A short panel buckles in one half-wave, a long one in several. The forms meet where alpha is
    // the fourth root of A: for A = 16 and alpha = 2 both give 10 / spread.
    const float stiffened = root4(A) >= alpha ? (square(1 + square(alpha)) + n * gamma) / (square(alpha) * spread)
                                              : 2 * (1 + std::sqrt(A)) / spread;
    // The first bound is the plating buckling between stiffeners. k refers to the width Ly, so a
    // strip of width Ly / n with coefficient 4 counts as 4 n².
    const float k = std::min(4 * square(n), stiffened);

    PanelCheck<StiffenedPanelResults> check;
    StiffenedPanelResults& r = check.results;
    r.FSSLS = in.factors.FSSLS, r.FSULS = in.factors.FSULS, r.sigx = in.sigx;
    r.lambda = Ly / t * std::sqrt(12 * fy * (1 - square(ny)) / (pi2 * E * k));
    // The pieces join: fy at 0.5 and fy / 2 at 1. A lambda of 0.8 gives 0.7 fy, one of 2 gives fy
    // / 4.
    r.fu = r.lambda < 0.5F ? fy : r.lambda <= 1 ? fy * (1.5F - r.lambda) : fy / (2 * r.lambda);
    r.UCmax = r.UCubucU = std::abs(in.sigx) / (r.fu / r.FSULS); // tension counts like compression: the safe side
    check.CCstat = status_prefix(r.UCmax) + std::string("OPBU");
    return check;
}

std::optional<PanelCheck<GriddedPanelResults>> APIOSPC(const GriddedPanelInput& given) {
    // The checks use the adjusted stresses of this copy, while the record keeps those given.
    GriddedPanelInput in = given;
    in.sigx = without_rounding(given.sigx, given.sigy);
    in.sigy = without_rounding(given.sigy, given.sigx);
    if (!is_sound(in) || !all_positive({in.lxa, in.girder.hw, in.girder.tw})) return {};
    const auto& [fy, fp, E, ny] = in.material;
    const float Lx = in.Lx, Ly = in.Ly, sigx = in.sigx, sigy = in.sigy, p = in.p;
    PanelCheck<GriddedPanelResults> check;
    GriddedPanelResults& r = check.results;
    r.FSSLS = in.factors.FSSLS, r.FSULS = in.factors.FSULS;
    r.sigx = given.sigx, r.sigy = given.sigy, r.tauxy = in.tauxy;

    const Orthotropic x = stiffness(in.stiffener, in.lya, in.t, in.material);
    const Orthotropic y = stiffness(in.girder, in.lxa, in.t, in.material);
    // The indices cross over: plating between stiffeners has its width along y, so the stiffness
    // along x yields betay and Sye.
    r.betay = x.beta, r.Sye = x.Se, r.tx = x.thickness, r.Ix = x.I, r.Ipx = x.Ip;
    r.betax = y.beta, r.Sxe = y.Se, r.ty = y.thickness, r.Iy = y.I, r.Ipy = y.Ip;
    // Ip is a part of I, so eta lies between 0 and 1, the range over which the curves are
    // interpolated.
    r.eta = std::sqrt(x.Ip / x.I * (y.Ip / y.I));

    // Buckling in the plane
    const float a = Lx / Ly * root4(y.D / x.D);
    // Written as a negation so that a NaN is turned away as well.
    if (!(a < most_aspect && 1 / a < most_aspect)) return {};
    const float wide = 2 * r.eta + 1 / square(a) + square(a);
    r.Kx = Lx >= Ly ? 4 : wide;
    r.Ky = Lx >= Ly ? wide : 4;
    // Separate roots keep the product of two large rigidities from overflowing a float.
    const float v = pi2 * std::sqrt(x.D) * std::sqrt(y.D) / (r.tx * square(Ly));
    const float u = pi2 * std::sqrt(x.D) * std::sqrt(y.D) / (r.ty * square(Lx));
    r.fxse = r.Kx * v;
    r.fyse = r.Ky * u;
    // For sigx alone and n = 1, the first term over the second is v (a² / m² + m² / a² + 2 eta).
    // With m = 1 that is v times the coefficient `wide` above.
    const BiaxialBuckling biaxial =
        first_to_buckle(half_waves(a), half_waves(1 / a), sigx, sigy, [&](float m, float n) {
            const float m2 = square(m), n2 = square(n);
            return Mode{square(a * n2) + square(m2 / a) + 2 * r.eta * m2 * n2, m2 / v, n2 / u};
        });
    r.feqb = biaxial.Fe;
    // The elastic shear stress passed is merely fy, as the shear resistance returned is not read;
    // the service check below uses fy / sqrt3.
    const Resistances F = APIINE(Lx, Ly, fy, fp, {r.fxse, r.fyse, fy}, biaxial);
    r.fxs = F.Fx, r.fys = F.Fy;

    // Under lateral pressure
    r.Wa = std::max(Lx, Ly) / 360;
    if (p != 0) {
        // The curves want longer over shorter. As a includes the rigidities, the ratio can still
        // fall below 1: sides of 1.2 to 1 with y.D / x.D = 1/16 give 0.6, and the end values
        // apply.
        const float ratio = Lx >= Ly ? a : 1 / a;
        r.delta = deflection_coefficient(ratio, r.eta);
        r.We = r.delta * p * (Lx >= Ly ? square(square(Ly)) / y.D : square(square(Lx)) / x.D);
        set_bending_stresses(in, x, y, ratio, r);
    }
    set_ultimate_load(in, r);

    if (in.limit_states.serviceability) {
        const float fa = fp / r.FSSLS;
        r.UCinplS = APISLS(in.material, sigx, sigy, r.tauxy, {F.Fx, F.Fy, fy / sqrt3}, r.feqb, r.FSSLS);
        r.UCWeWa = std::abs(r.We / r.Wa);
        // The pressure compresses one face of the panel and pulls the other.
        r.UCpstrS = std::max(von_mises(sigx + r.fxbp, sigy + r.fybp), von_mises(sigx - r.fxbp, sigy - r.fybp)) / fa;
        r.UCsstrS = std::abs(sigx + r.fxbs) / fa;
        r.UCgstrS = std::abs(sigy + r.fybs) / fa;
    }
    if (in.limit_states.ultimate) r.UCulatU = std::abs(p / (r.Platu / r.FSULS));

    // Usages of limit states not asked for stay 0 and cannot govern. On a tie, also when nothing
    // is checked, the status reads OPBE.
    const float bending = std::max({r.UCWeWa, r.UCpstrS, r.UCsstrS, r.UCgstrS, r.UCulatU});
    r.UCmax = std::max(r.UCinplS, bending);
    check.CCstat = status_prefix(r.UCmax) + std::string(r.UCmax == bending ? "OPBE" : "OPBU");
    return check;
}

} // namespace quav::api
