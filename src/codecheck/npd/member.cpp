#include "codecheck/npd/member.h"

#include "codecheck/api/plate.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace quav::npd {

namespace {

using api::APIFEL;
using api::cube;
using api::pi2;
using api::square;

constexpr float sqrt3 = 1.7320508F;
constexpr float sqrt6 = 2.4494898F;

/// Root of a factor that has none left to give below 0.
float root(float x) {
    return x > 0 ? std::sqrt(x) : 0;
}

/// One way in which a member may fail.
struct Failure {
    bool plate_side = true;
    bool lateral = false;   ///< with the lateral load
    float p = 0;            ///< lateral pressure
    std::optional<float> M; ///< given moment, in place of that of the pressure
};

/// The failures to check, one side after the other. Lateral load compresses one side; that side is checked with it, and
/// apart for the given moments and for the pressure.
std::vector<Failure> failures(const Member& in) {
    const float most = in.moments.most();
    const float least = in.moments.least();
    // Moments of 0 that an analysis gives with their rounding must not take the place of the pressure.
    const float rounding = in.moments.rounding * std::abs(in.p) * (in.b1 + in.b2) / 2 * square(in.l);
    const bool replaced = in.moments.replace_pressure && (rounding == 0 || most > rounding || least < -rounding);
    std::vector<Failure> out;
    if (most > rounding) out.push_back({true, true, in.p, most});
    if (in.p > 0 && !replaced) out.push_back({true, true, in.p, {}});
    if (least < -rounding) out.push_back({false, true, in.p, least});
    if (in.p < 0 && !replaced) out.push_back({false, true, in.p, {}});
    out.push_back({true, false, 0, {}});
    out.push_back({false, false, 0, {}});
    return out;
}

bool is_sound(const Member& in) {
    const auto& [hw, tw, bf, tf, a, ef] = in.profile;
    const auto& [fy, E, ny, gammam] = in.material;
    return all_positive({in.l, in.b1, in.b2, in.t1, in.t2, in.Lt, fy, E, gammam, hw, tw}) && bf >= 0 && tf >= 0 &&
           (bf == 0 || tf > 0) && ny <= api::largest_ny;
}

/// The profile with the plating that acts with it, and its gross areas.
ProfileAreas set_section(const Member& in, float be1, float be2, MemberResults& r) {
    const ProfileKind kind = PRFTYP(in.profile);
    const ProfileAreas gross = PRFARE(kind, {in.b1, in.b2, in.t1, in.t2}, in.profile);
    const ProfileSection e = PRFPRP({be1, be2, in.t1, in.t2}, in.profile.hw, in.profile.tf, gross.Aw, gross.Af);
    r.be1 = be1, r.be2 = be2, r.Iz = gross.Iz;
    r.Ae = e.A, r.zt = e.z, r.zp = e.zp, r.Iez = e.I, r.ie = e.r, r.Wep = e.Wp, r.Wet = e.Wf;
    return gross;
}

/// Torsional buckling of the profile.
void NPDTOR(const Member& in, const ProfileAreas& gross, MemberResults& r) {
    constexpr float n = 2;
    const auto& [hw, tw, bf, tf, a, ef] = in.profile;
    const auto& [fy, E, ny, gammam] = in.material;
    const ProfileKind kind = PRFTYP(in.profile);
    const float G = 0.5F * E / (1 + ny);
    const auto& [Aw, Af, A, Iz] = gross;
    r.fTi = kind == ProfileKind::flat_bar ? G * square(tw / hw) * (1 + 2 * square(hw / in.Lt))
                                          : G * square(tw / hw) * (Aw + square(tf / tw) * Af) / (Aw + 3 * Af) +
                                                pi2 * E * Iz / ((Aw / 3 + Af) * square(in.Lt));
    r.lambdaT = std::sqrt(fy / r.fTi);
    r.fkT = kind == ProfileKind::box ? fy : fy / std::pow(1 + std::pow(r.lambdaT, 2 * n), 1 / n);
}

/// Slenderness of web and flange, with their limits.
void NPDLBR(const Member& in, MemberResults& r) {
    const auto& [hw, tw, bf, tf, a, ef] = in.profile;
    const float m = std::sqrt(in.material.E / in.material.fy);
    const float sig1 = (1 - std::max(in.t1, in.t2) / (2 * r.zp)) * r.sigbp + r.siga;
    const float sig2 = (1 - tf / r.zt) * r.sigbt + r.siga;
    const float least = std::min(sig1, sig2);
    const float psiw = least < 0 ? std::max(std::max(sig1, sig2) / least, -1.0F) : -0.09F;
    r.Rhwtw = hw / tw;
    r.etaweb = std::min((3.35F - std::sqrt(2 * (psiw + 1))) * m, 2 * m);
    const ProfileKind kind = PRFTYP(in.profile);
    r.Rfftf = kind == ProfileKind::flat_bar ? hw / tw
              : kind == ProfileKind::box    ? (bf - tw - a) / 2 / tf
                                            : ((bf - tw) / 2 + std::abs(ef)) / tf;
    r.etaffla = 0.4F * m;
    r.Rbaftf = kind == ProfileKind::box ? a / tf : 0;
    r.etabfla = kind == ProfileKind::box ? 1.35F * m : 1;
    r.LBweb = std::abs(r.Rhwtw / r.etaweb);
    r.LBffla = std::abs(r.Rfftf / r.etaffla);
    r.LBbfla = std::abs(r.Rbaftf / r.etabfla);
}

/// Checks a member against all failures and answers with the one that governs. `flange` is the letter of its flange
/// side; `check_one` answers for one failure, or refuses.
template <typename Results, typename CheckOne>
std::optional<MemberCheck<Results>> govern(const Member& in, char flange, CheckOne check_one) {
    struct Checked {
        Failure failure;
        Results results;
    };
    std::vector<Checked> all; // one for each side and load
    for (const Failure& failure : failures(in)) {
        Results r;
        r.gammam = in.material.gammam, r.tauxy = in.tau;
        if (!check_one(failure, r)) return {};
        NPDLBR(in, r);
        r.UCmax = std::max(r.UCcomp, r.UCtens);
        // Of two lateral loads on one side the worse one stands for it.
        const bool same = !all.empty() && all.back().failure.lateral == failure.lateral &&
                          all.back().failure.plate_side == failure.plate_side;
        if (!same)
            all.push_back({failure, r});
        else if (r.UCmax > all.back().results.UCmax)
            all.back() = {failure, r};
    }
    const auto governing = std::max_element(
        all.begin(), all.end(), [](const auto& a, const auto& b) { return a.results.UCmax < b.results.UCmax; });
    // Local buckling is that of the last failure with lateral load, or else that of the one that governs.
    const auto lateral = std::find_if(all.rbegin(), all.rend(), [](const auto& a) { return a.failure.lateral; });
    const Checked& local = lateral != all.rend() ? *lateral : *governing;

    const auto side = [&](const Failure& f) { return f.plate_side ? 'P' : flange; };
    const auto load = [](const Failure& f) { return f.lateral ? '1' : '2'; };
    MemberCheck<Results> out{governing->results, {side(governing->failure), 'I', 'F', load(governing->failure)}, ""};
    if (std::max({local.results.LBweb, local.results.LBffla, local.results.LBbfla}) >= 1)
        out.LBstat = {'*', '*', '-', 'L', 'B', load(local.failure), side(local.failure)};
    out.CCstat = status_prefix(out.results.UCmax) + out.CCstat;
    return out;
}

// Stiffener

struct AttachedPlating {
    float beta = 0, Cx = 0, Cy = 0, Ctau = 0, be = 0;
};
/// The plating on one side, of the spacing s, that acts with a stiffener.
AttachedPlating NPDSTP(const StiffenerInput& in, float s, float t, float sigyd, bool plate_side) {
    const auto& [fy, E, ny, gammam] = in.material;
    AttachedPlating out;
    const float beta = out.beta = s / t * std::sqrt(fy / E);
    const float Cx = out.Cx = beta > 1 ? 1.8F / beta - 0.8F / square(beta) : 1;
    const float sigyR = std::min(fy, fy * (0.1F * (1 - s / in.l) * square(1 + 1 / square(beta)) + Cx * s / in.l));
    const float r = sigyd / fy;
    // Under tension r itself stands below the root, not beside it: it is the method's.
    out.Cy = sigyd < 0 ? root(1 - square(sigyd / sigyR)) : std::min(root(4 - 3 * square(r) - r) / (2 * Cx), 1.0F);
    out.Ctau = root(1 - 3 * square(in.tau / fy));
    out.be = plate_side ? Cx * out.Cy * out.Ctau * s : beta > 1 ? std::max(0.0F, s * (1.1F - 0.1F * beta)) : s;
    return out;
}

/// Characteristic shear buckling stress of a plate of thickness t.
float shear_resistance(const Material& material, float a, float b, float t) {
    const auto& [fy, E, ny, gammam] = material;
    const float ktau = 5.34F + 4 * square(std::min(a, b) / std::max(a, b));
    const float lambda = std::sqrt(fy / sqrt3 / APIFEL(ktau, E, ny, a, b, t));
    return lambda <= 1 ? fy / sqrt3 / std::sqrt(1 + square(square(lambda))) : fy / (sqrt6 * std::min(lambda, 5.0F));
}

/// What transverse compression and shear beyond buckling take from the axial force.
float NPDSHR(const StiffenerInput& in, float psi, StiffenerResults& r) {
    const float s = (in.b1 + in.b2) / 2;
    const float t = (in.t1 + in.t2) / 2;
    const float tau = std::abs(in.tau);
    r.sigg = APIFEL(4, in.material.E, in.material.ny, in.l, in.l, t); // without the stiffeners
    r.taucrg = shear_resistance(in.material, in.l, in.Ly, t);
    r.taucrl = shear_resistance(in.material, s, in.l, t);
    const float c = std::clamp(r.lambda - 0.2F, 0.0F, 1.0F);
    const float sigy = std::min(in.sigy1, in.sigy2);
    const float f = sigy > 0 || psi <= -1.5F ? 0 : 0.4F * psi + 0.6F;
    const float R = std::abs(sigy) > r.sigg ? (std::abs(sigy) / r.sigg - 1) * c : 0;
    // Short stiffeners with wide plating would be relieved by it.
    const float share = std::max(0.0F, 7 - 5 * square(s / in.l));
    const float V = tau > r.taucrg ? share * c * square((tau - r.taucrg) / r.taucrl) : 0;
    return 0.5F * (in.b1 * in.t1 + in.b2 * in.t2) * (R * f * sigy - V * tau);
}

struct Usage {
    float comp = 0, tens = 0; ///< on the side that is compressed, and on the other
};
/// sig1: bending stress on the side that is compressed.
Usage NPDUCS(const Material& material, const StiffenerResults& r, float siga, float sig1, float sig2) {
    const float fkd = r.fk / material.gammam;
    const float fyd = material.fy / material.gammam;
    if (siga + r.fe <= 0) return {99.99F, 0};
    if (siga >= 0) return {std::abs(sig1 + siga) / fyd, std::abs(siga + sig2) / fyd};
    const float a = (1 + siga / r.fe) * fyd;
    return {std::abs(siga / fkd + sig1 / a), std::abs(siga / fyd + sig2 / a)};
}

bool check_stiffener(const StiffenerInput& in, const Failure& failure, StiffenerResults& r) {
    const auto& [fy, E, ny, gammam] = in.material;
    const bool plate_side = failure.plate_side;
    r.sigx = in.sigx, r.sigy1 = in.sigy1, r.sigy2 = in.sigy2;
    r.ks = in.sniped ? 0.8F : failure.lateral ? in.ksp : in.ks0;
    r.ms = failure.lateral && !in.sniped ? in.msp : in.ms0;

    const float psi = stress_ratio(in.sigy1, in.sigy2);
    const float sigyd = std::min(in.sigy1, in.sigy2) * (psi >= -1.5F ? 0.6F + 0.4F * psi : 0.4F + 0.6F * psi);
    const AttachedPlating side1 = NPDSTP(in, in.b1, in.t1, sigyd, plate_side);
    const AttachedPlating side2 = NPDSTP(in, in.b2, in.t2, sigyd, plate_side);
    r.beta1 = side1.beta, r.Cx1 = side1.Cx, r.Cy1 = side1.Cy, r.Ctau = side1.Ctau;
    r.beta2 = side2.beta, r.Cx2 = side2.Cx, r.Cy2 = side2.Cy;
    const ProfileAreas gross = set_section(in, side1.be, side2.be, r);

    r.fe = pi2 * E * square(r.ie / (r.ks * in.l));
    NPDTOR(in, gross, r);
    const float f = plate_side ? fy : r.fkT;
    r.lambda = std::sqrt(f / r.fe);
    const float mu = in.sniped    ? 0.65F * (r.lambda - 0.2F)
                     : plate_side ? ((1 - r.Ae / gross.A) * r.zp + 0.0015F * in.l) * r.zp / square(r.ie)
                                  : 0.0015F * in.l * r.zt / square(r.ie);
    if (!BCKSTR(f, mu, r.lambda, r.lambda, in.sniped ? 0.2F : 0, r.fk)) return false;

    const float s = (in.b1 + in.b2) / 2;
    r.Mbend = failure.M.value_or(failure.p * s * square(in.l) / r.ms);
    r.sigbp = -r.Mbend / r.Wep;
    r.sigbt = r.Mbend / r.Wet;
    const auto usage = [&](float Nx) {
        const float siga = Nx / (Nx < 0 ? r.Ae : gross.A);
        return NPDUCS(in.material, r, siga, plate_side ? r.sigbp : r.sigbt, plate_side ? r.sigbt : r.sigbp);
    };
    r.Nx = in.sigx * gross.A + NPDSHR(in, psi, r);
    r.siga = r.Nx / (r.Nx < 0 ? r.Ae : gross.A);
    const Usage with = usage(r.Nx);
    // Shear and transverse compression do not relieve a stiffener of tension.
    const Usage without = in.sigx > 0 ? usage(in.sigx * gross.A) : with;
    r.UCcomp = std::max(with.comp, without.comp);
    r.UCtens = std::max(with.tens, without.tens);
    return true;
}

// Girder

struct GirderPlating {
    float beta = 0, Cx = 0, ae = 0;
};
/// The plating on one side, of the spacing lx, that acts with a girder.
GirderPlating NPDGIP(const GirderInput& in, float lx, bool plate_side) {
    const float t = (in.t1 + in.t2) / 2;
    const float beta = in.lya / t * std::sqrt(in.material.fy / in.material.E);
    const float Cx = beta > 1 ? 1.8F / beta - 0.8F / square(beta) : 1;
    // Of stocky plating this is more than there is, or below 0 where girders stand closer than stiffeners.
    const float plate = in.lya * (Cx + 0.1F * (lx / in.lya - 1) * square(1 + 1 / square(beta)));
    const float flange = in.l / std::sqrt(4 + square(in.l / lx));
    return {beta, Cx, plate_side ? std::clamp(plate, 0.0F, lx) : flange};
}

/// Lateral load that stands for the longitudinal compression of the plating.
float NPDGLL(const GirderInput& in) {
    const auto& [fy, E, ny, gammam] = in.material;
    const float Ly = in.l, lya = in.lya, lx = (in.b1 + in.b2) / 2, t = (in.t1 + in.t2) / 2;
    const float sigx = (in.sigx1 + in.sigx2) / 2;
    if (sigx >= 0) return 0;
    const float c = std::abs(sigx);
    const float teq = (in.stiffener.hw * in.stiffener.tw + in.stiffener.bf * in.stiffener.tf) / lya + t;
    const bool one_bay = std::abs(lya - Ly) <= 0.01F * Ly || lya * lx <= 0.001F * Ly;
    const float k = one_bay ? 1 : 1 - lya / Ly;
    return std::max(0.4F * teq * (fy / E) * square(Ly / lx) * c / (k * in.profile.hw), 0.02F * teq * c / lx);
}

void NPDGUC(const Material& material, bool plate_side, GirderResults& r) {
    const float sig1 = plate_side ? r.sigbp : r.sigbt; // on the side that is compressed
    const float sig2 = plate_side ? r.sigbt : r.sigbp;
    const bool deflects = r.siga < 0 && r.lambda > 0.2F;
    if (deflects && r.siga + r.fe <= 0) {
        r.UCcomp = r.UCtens = 999.999F;
        return;
    }
    const float fyd = material.fy / material.gammam;
    const float fkd = r.siga < 0 ? r.fk / material.gammam : fyd; // also of a stocky girder, whose flange may tip
    const float a = deflects ? (1 + r.siga / r.fe) * fyd : fyd;
    r.UCcomp = std::abs(r.siga / fkd + sig1 / a);
    r.UCtens = std::abs(r.siga / fyd + sig2 / a);
}

bool check_girder(const GirderInput& in, const Failure& failure, GirderResults& r) {
    const auto& [fy, E, ny, gammam] = in.material;
    const bool plate_side = failure.plate_side;
    r.sigx1 = in.sigx1, r.sigx2 = in.sigx2, r.sigy = in.sigy;
    const GirderPlating side1 = NPDGIP(in, in.b1, plate_side);
    const GirderPlating side2 = NPDGIP(in, in.b2, plate_side);
    r.beta = side1.beta, r.Cx = side1.Cx;
    const ProfileAreas gross = set_section(in, side1.ae, side2.ae, r);

    r.P0 = NPDGLL(in);
    const bool positive = failure.p != 0 ? failure.p > 0 : plate_side;
    r.Pe = failure.p + (positive ? r.P0 : -r.P0);
    const float lx = (in.b1 + in.b2) / 2;
    const float to_moment = lx * square(in.l) / in.mg;
    r.Mbend = failure.M ? *failure.M + std::copysign(r.P0, *failure.M) * to_moment : r.Pe * to_moment;
    r.siga = in.sigy < 0 ? gross.A / r.Ae * in.sigy : in.sigy;
    r.sigbp = -r.Mbend / r.Wep;
    r.sigbt = r.Mbend / r.Wet;

    r.fe = pi2 * E * square(r.ie / (in.kg * in.l));
    NPDTOR(in, gross, r);
    const float f = plate_side ? fy : r.fkT;
    r.lambda = std::sqrt(f / r.fe);
    const float mu = plate_side ? (0.0015F * in.l + (1 - r.Ae / gross.A) * r.zp) * r.zp / square(r.ie)
                                : 0.0015F * in.l * r.zt / square(r.ie);
    if (!BCKSTR(f, mu, r.lambda, r.lambda, 0.2F, r.fk)) return false;
    NPDGUC(in.material, plate_side, r);
    return true;
}

} // namespace

std::optional<MemberCheck<StiffenerResults>> NPDSTFC(const StiffenerInput& in) {
    if (!is_sound(in) || !all_positive({in.Ly, in.ks0, in.ms0, in.ksp, in.msp})) return {};
    return govern<StiffenerResults>(
        in, 'S', [&](const Failure& failure, StiffenerResults& r) { return check_stiffener(in, failure, r); });
}

std::optional<MemberCheck<GirderResults>> NPDGIRC(const GirderInput& in) {
    if (!is_sound(in) || !all_positive({in.lya, in.kg, in.mg})) return {};
    return govern<GirderResults>(
        in, 'F', [&](const Failure& failure, GirderResults& r) { return check_girder(in, failure, r); });
}

} // namespace quav::npd
