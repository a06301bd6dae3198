#include "codecheck/api/member.h"

#include "codecheck/api/plate.h"
#include "codecheck/stresses.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <initializer_list>

namespace quav::api {

namespace {

constexpr float third = 0.33333334F;
constexpr float sixth = 0.16666667F;
constexpr float twelfth = 0.083333336F;
constexpr float no_resistance = 9999;

/// Load over resistance, also where nothing is left of the resistance.
float usage(float load, float resistance) {
    return load == 0 ? 0 : resistance == 0 ? no_resistance : std::abs(load / resistance);
}

struct EffectiveFlange {
    float beta = 0, C = 0, be = 0;
};
/// Width of the plating on one side, of the spacing b, that acts with a member.
EffectiveFlange APIEFW(const Member& in, float b, float t) {
    const auto& [fy, fp, E, ny] = in.material;
    const float c = in.l / b;
    const float beta = (c >= 1 ? b / t : in.l / ((in.t1 + in.t2) * 0.5F)) * std::sqrt(fy / E);
    float C = 0;
    if (in.sig < 0) {
        C = beta < 1 ? 1 : in.fails ? 1 / beta : 2 / beta - 1 / square(beta);
        if (c < 1) C = std::min(1.0F, (1 - c) * 0.08F * square(1 / square(beta) + 1) + c * C);
    } else {
        C = c <= 1.5F ? 0.387F * c : (-0.277F - 0.644F / c) / c + 1.015F;
    }
    return {beta, C, C * b};
}

struct GrossSection {
    float Aw = 0, Af = 0, A = 0, Wpl = 0, J = 0, Cw = 0, Is = 0, Ic = 0;
};
GrossSection APISEC(const Member& in) {
    const auto& [hw, tw, bf, tf, a, ef] = in.profile;
    const float s = (in.b1 + in.b2) * 0.5F;
    const float t = (in.t1 + in.t2) * 0.5F;
    GrossSection out;
    out.Aw = hw * tw;
    out.Af = bf * tf;
    const float& Aw = out.Aw;
    const float& Af = out.Af;
    const float As = Aw + Af;
    const float A = out.A = (in.b1 * in.t1 + in.b2 * in.t2) * 0.5F + As;

    // Plastic neutral axis, at y from the free face of the plate: in the plate, in the flange, or in the web. H and I
    // are the distances of the two halves' centres from the outer faces.
    float H = 0, I = 0;
    if (As <= s * t) {
        const float y = As / (2 * s) + 0.5F * t;
        H = (bf * square(tf) + hw * tw * (2 * tf + hw) + s * (t - y) * (2 * tf + 2 * hw + t - y)) / A;
        I = 0.5F * y;
    } else if (Af > 0.5F * A) {
        const float z = 0.5F * A / bf; // from the free face of the flange
        H = 0.5F * z;
        I = ((A - As) * t + hw * tw * (2 * t + hw) + bf * (tf - z) * (2 * t + 2 * hw + tf - z)) / A;
    } else {
        const float y = (0.5F * A - s * t) / tw + t;
        const float k = t - y + hw + tf;
        H = (bf * square(tf) + (square(k) - square(tf)) * tw) / A;
        I = (s * square(t) + (square(y) - square(t)) * tw) / A;
    }
    out.Wpl = 0.5F * A * (t - I - H + hw + tf);

    const bool tee = PRFTYP(in.profile) == ProfileKind::tee;
    out.Cw = tee ? (cube(Aw) + 0.25F * cube(Af)) / 36 + tf * square(hw) * cube(bf) / 12 : 0.25F * cube(Aw) / 36;
    out.J = (square(tw) * Aw + square(tf) * Af) * third;
    out.Is = square(hw) * (Aw * third + Af);
    const float e = (0.5F * Af * tf + (0.5F * hw + tf) * Aw) / As;
    out.Ic = (square(hw) * twelfth + square(0.5F * hw - e + tf)) * Aw + Af * square(e - 0.5F * tf);
    return out;
}

struct EffectiveSection {
    float Ae = 0, zs = 0, zp = 0, Iez = 0, re = 0, Wes = 0, Wep = 0;
};
EffectiveSection APIESP(const Member& in, float be1, float be2, float Aw, float Af) {
    const auto& [hw, tw, bf, tf, a, ef] = in.profile;
    const float t1 = in.t1, t2 = in.t2;
    const float Ap = (be1 * t1 + be2 * t2) * 0.5F;
    EffectiveSection out;
    out.Ae = Ap + Aw + Af;
    out.zs = (0.25F * (be1 * t1 * (t1 + 2 * hw + tf) + be2 * t2 * (t2 + 2 * hw + tf)) + 0.5F * Aw * (tf + hw)) / out.Ae;
    out.zp = (std::max(t1, t2) + tf) * 0.5F + hw - out.zs;
    out.Iez = Af * square(out.zs) + Aw * square(out.zs - 0.5F * (tf + hw)) +
              (Af * square(tf) + Aw * square(hw) + 0.5F * (be1 * cube(t1) + be2 * cube(t2))) * twelfth +
              Ap * square(out.zp);
    out.re = std::sqrt(out.Iez / out.Ae);
    out.Wep = out.Iez / out.zp;
    out.Wes = out.Iez / out.zs;
    return out;
}

struct AxialForce {
    float P = 0;   ///< tension positive
    float Ftw = 0; ///< force of the tension field in the plating
    float Fwi = 0; ///< assumed force in the member that holds it
};

/// Shear stress at which the plating between supports at the distance l starts to act as a tension field, with the
/// normal stress sig along it.
float tension_field_stress(float l, float s, float t, float E, float sig) {
    const float u = 2.9F * E;
    const float v = square(t / l);
    // No E before the root, so that nearly all shear makes a tension field, which is safe. With E the field's force
    // turns round where there is none, and relieves members that fail.
    return -sig < u * v ? 3.6F * (square(l / s) + 1) * v * std::sqrt(square(l / t) * sig / u + 1) : 0;
}

/// Factor on the force with which a member of the slenderness l/re holds the plating.
float holding_factor(float l, float re, float fy, float E) {
    const float h = 24 * l / re * std::sqrt(fy / E);
    const float C = h <= 15 ? 0 : (h - 15) * 0.0083F;
    const float phi = 1 + (1 + C) * 5700 / square(h);
    const float root = std::sqrt(std::max(0.0F, square(phi) - 22800 / square(h)));
    return (phi - root) * 0.5F * 0.4F * (C + 1.7546e-4F * square(h));
}

AxialForce APIAXF(const StiffenerInput& in, float A, float re) {
    const float s = (in.b1 + in.b2) * 0.5F;
    const float t = (in.t1 + in.t2) * 0.5F;
    const float sigy = (in.sigy1 + in.sigy2) * 0.5F;
    const float tau = std::abs(in.tau); // with its sign shear one way round would relieve the member
    const float taue = tension_field_stress(in.l, s, t, in.material.E, sigy);
    const float q = std::min(tau, taue) - sigy - 0.5F * std::abs(in.sigy1 - in.sigy2) * sixth;
    const float D = holding_factor(in.l, re, in.material.fy, in.material.E);
    AxialForce out;
    out.Ftw = (tau - taue) * t * std::min(in.l, s);
    // Tension across the member does not relieve it.
    out.Fwi = std::max(0.0F, square(in.l) / std::max(in.b1, in.b2) * t * D * q);
    out.P = in.type == 0   ? in.sig * A
            : in.type == 1 ? in.sig * A - out.Ftw
            : in.type == 2 ? in.sig * A - out.Fwi - out.Ftw
                           : 0;
    return out;
}

AxialForce APIGAX(const GirderInput& in, float A, float re) {
    const float s = (in.b1 + in.b2) * 0.5F;
    const float t = (in.t1 + in.t2) * 0.5F;
    const float sigx = (in.sigx1 + in.sigx2) * 0.5F;
    const float tau = std::abs(in.tau); // with its sign shear one way round would relieve the member
    const float taue = tension_field_stress(in.lya, s, t, in.material.E, sigx);
    const float Ast = in.stiffener.bf * in.stiffener.tf + in.stiffener.hw * in.stiffener.tw;
    const float spread = 1 + Ast * (1 - in.lya / in.l) / (in.lya * t);
    const float q = std::min(tau, taue) + spread * (0.5F * std::abs(in.sigx1 - in.sigx2) * sixth - sigx);
    const float D = holding_factor(in.l, re, in.material.fy, in.material.E);
    AxialForce out;
    out.Ftw = (tau - taue) * t * std::min(in.l, s);
    // Tension across the member does not relieve it.
    out.Fwi = std::max(0.0F, square(in.l) / std::max(in.b1, in.b2) * t * D * q);
    out.P = in.type == 1 ? in.sig * A - out.Ftw : in.type == 2 ? in.sig * A - out.Fwi - out.Ftw : in.sig * A;
    return out;
}

/// The bending moment: the largest of the given ones. The pressure's own counts beside them unless they replace it.
float bending_moment(const Member& in) {
    const auto smaller = [](float a, float b) { return std::abs(a) < std::abs(b); };
    const auto& [replace_pressure, rounding, end1, mid, end2, dimensioning] = in.moments;
    const float M = std::max(
        {dimensioning.least, dimensioning.most, end1.least, end1.most, mid.least, mid.most, end2.least, end2.most},
        smaller);
    const float s = (in.b1 + in.b2) * 0.5F;
    return replace_pressure ? M : std::max(s * in.p * square(in.l) / in.m, M, smaller);
}

/// Column buckling. P: compression, 0 for a member in tension.
void APICBK(const Member& in, float P, float Py, MemberResults& r) {
    const auto& [fy, fp, E, ny] = in.material;
    const float zeta = fp / fy;
    r.lambda = in.k * in.l * std::sqrt(fy / E) / (pi * r.re);
    r.PEe = Py / square(r.lambda);
    r.PFu = r.lambda <= 1 / std::sqrt(zeta)
                ? Py * (1 - Py / r.PEe * zeta * (1 - zeta)) / (0.835F + 0.165F * std::sqrt(zeta) * r.lambda)
                : r.PEe;
    r.UCcbU = usage(P, r.PFu / in.factors.FSULS);
}

/// Column buckling and bending together.
void APIBCB(const Member& in, float P, MemberResults& r) {
    // P is negative: with 1 - P / PEe compression would never make the bending worse.
    r.B1 = std::max(0.85F / std::max(1 + P / r.PEe, 0.0001F), 1.0F);
    r.UCbcbU = r.B1 * std::abs(r.Mbend) / (r.Mu / in.factors.FSULS) - P / (r.PFu / in.factors.FSULS);
}

/// Buckling with twist.
void APITFB(const Member& in, float P, float Py, MemberResults& r) {
    const auto& [fy, fp, E, ny] = in.material;
    const float zeta = fp / fy;
    const float G = E * 0.5F / (1 + ny);
    r.PTe = r.Ae / r.Is * (G * r.J + pi2 * E * r.Cw / square(in.Lt));
    const float sum = r.PEe + r.PTe;
    const float x = std::min(1.0F, 4 * (r.Ic / r.Is) * (r.PEe / sum) * (r.PTe / sum));
    const float one_less_root = x / (1 + std::sqrt(1 - x)); // 1 - sqrt(1 - x), exact for small x
    r.PTFe = 0.5F * (r.Is / r.Ic) * sum * one_less_root;
    r.PTFu = r.PTFe >= r.Ae * fp ? (1 - Py / r.PTFe * zeta * (1 - zeta)) * Py : r.PTFe;
    r.UCtfbU = usage(P, r.PTFu / in.factors.FSULS);
}

/// Plastic bending beside the axial force.
void APIPBM(const Member& in, float Aw, float Py, MemberResults& r) {
    const float Mp = in.material.fy * r.Wpl;
    const float f = std::abs(r.P) / Py;
    const float w = Aw / r.Ae;
    r.Mup = w >= f ? Mp * (1 - square(f) / (2 * w - square(w))) : Mp * (1 - f) / (1 - w / 2);
    r.UCpbU = usage(r.Mbend, r.Mup / in.factors.FSULS);
}

/// Slenderness of web and flange, and the flange's support, with their limits.
void APILBR(const Member& in, float Py, MemberResults& r) {
    const auto& [hw, tw, bf, tf, a, ef] = in.profile;
    const auto& [fy, fp, E, ny] = in.material;
    const float m = std::sqrt(E / fy);
    const float f = r.P / Py;
    r.etapdtw = -f <= 0.27F ? 2.38F * m * (1.4F * f + 1) : 1.48F * m;
    r.etacdtw = -f <= 0.16F ? 3.7F * m * (3.74F * f + 1) : 1.48F * m;
    r.Rdtw = hw / tw;
    if (PRFTYP(in.profile) == ProfileKind::tee) {
        r.etapbft = 0.56F * m, r.etacbft = 0.75F * m, r.Rbftf = bf / tf;
        r.RLb = in.Lt, r.etaL1L2 = std::min(0.44F * bf * m, 1.05F * bf * tf * E / (hw * fy));
    } else {
        r.etapbft = r.etacbft = 0.75F * m, r.Rbftf = hw / tw;
        r.RLb = 0, r.etaL1L2 = 1;
    }
    r.LBpdtw = std::abs(r.Rdtw / r.etapdtw), r.LBcdtw = std::abs(r.Rdtw / r.etacdtw);
    r.LBpbftf = std::abs(r.Rbftf / r.etapbft), r.LBcbftf = std::abs(r.Rbftf / r.etacbft);
    r.LBlasup = std::abs(r.RLb / r.etaL1L2);
}

/// The gross section, and the one with the plating that acts with the member.
GrossSection set_sections(const Member& in, MemberResults& r) {
    const EffectiveFlange side1 = APIEFW(in, in.b1, in.t1);
    const EffectiveFlange side2 = APIEFW(in, in.b2, in.t2);
    r.beta1 = side1.beta, r.C1 = side1.C, r.be1 = side1.be;
    r.beta2 = side2.beta, r.C2 = side2.C, r.be2 = side2.be;
    const GrossSection g = APISEC(in);
    r.Wpl = g.Wpl, r.J = g.J, r.Cw = g.Cw, r.Is = g.Is, r.Ic = g.Ic;
    const EffectiveSection e = APIESP(in, r.be1, r.be2, g.Aw, g.Af);
    r.Ae = e.Ae, r.zs = e.zs, r.zp = e.zp, r.Iez = e.Iez, r.re = e.re, r.Wep = e.Wep, r.Wes = e.Wes;
    r.Mu = in.material.fy * std::min(r.Wep, r.Wes);
    return g;
}

/// All that stiffener and girder share. `axial_force` answers for the gross area and the radius of gyration.
template <typename Input, typename Results>
void check_member(const Input& in, AxialForce axial_force(const Input&, float A, float re), Results& r) {
    const float FSULS = in.factors.FSULS;
    r.FSSLS = in.factors.FSSLS, r.FSULS = FSULS, r.tauxy = in.tau;
    const GrossSection g = set_sections(in, r);
    const AxialForce N = axial_force(in, g.A, r.re);
    r.P = N.P, r.Ftw = N.Ftw, r.Fwi = N.Fwi;
    r.Mbend = bending_moment(in);

    const float Py = r.Ae * in.material.fy;
    const float compression = std::min(r.P, 0.0F); // tension does not buckle, and does not relieve bending
    APICBK(in, compression, Py, r);
    APIBCB(in, compression, r);
    APITFB(in, compression, Py, r);
    APIPBM(in, g.Aw, Py, r);
    if (in.sig > 0 && r.P != 0) { // a stiffener of another type has no axial force
        const float T = in.sig * g.A * FSULS / Py;
        r.UCcbU = std::max(r.UCcbU, T);
        r.UCbcbU = std::max(r.UCbcbU, T + std::abs(r.Mbend) * FSULS / r.Mu);
    }
    APILBR(in, Py, r);
}

/// Finds the criterion that governs and names it.
template <typename Results>
void conclude(MemberCheck<Results>& check, std::initializer_list<float> local) {
    struct Criterion {
        const char* name;
        float UC;
    };
    Results& r = check.results;
    const std::array<Criterion, 4> criteria{{{"CB", r.UCcbU}, {"BCB", r.UCbcbU}, {"TFB", r.UCtfbU}, {"PLB", r.UCpbU}}};
    const Criterion& governing =
        *std::max_element(criteria.begin(), criteria.end(), [](const auto& a, const auto& b) { return a.UC < b.UC; });
    r.UCmax = governing.UC;
    check.CCstat = status_prefix(r.UCmax) + std::string(governing.name);
    if (std::max(local) >= 1) check.LBstat = "**-LB";
}

bool is_sound(const Member& in) {
    const auto& [hw, tw, bf, tf, a, ef] = in.profile;
    const auto& [fy, fp, E, ny] = in.material;
    return all_positive({in.l, in.b1, in.b2, in.t1, in.t2, in.Lt, in.k, in.m, fy, fp, E, in.factors.FSSLS,
                         in.factors.FSULS, hw, tw}) &&
           bf >= 0 && tf >= 0 && (bf == 0 || tf > 0);
}

/// Ultimate shear stress of the plating on one side.
float APIPTU(const StiffenerInput& in, float b, float t) {
    const auto& [fy, fp, E, ny] = in.material;
    const float Fte = APIFEL(APIKCF(in.l, b).ks, E, ny, in.l, b, t);
    const float Ftcr = APIINE(in.l, b, fy, fp, {fy, fy, Fte}, {}).Ft;
    return APIULT(in.l, b, t, in.fails, fy, E, Ftcr).F.Ft;
}

/// Moment of inertia that the plating asks of a stiffener.
void APIIRQ(const StiffenerInput& in, StiffenerResults& r) {
    const float s = (in.b1 + in.b2) * 0.5F;
    const float t = (in.t1 + in.t2) * 0.5F;
    const float g = in.l / s > 1 ? (2.8F * in.l / s - 2 * s / in.l) * 10 * in.tau / r.Fxyu : 8 * in.tau / r.Fxyu;
    r.RIs = 0.09F * cube(t) * s * g;
    r.RIl = in.type == 3 ? 4 * s * cube(t) : 0;
    r.etaIe = r.Iez;
    r.LBsreq = std::abs(r.RIs / r.etaIe);
    r.LBsreql = std::abs(r.RIl / r.etaIe);
}

} // namespace

float bending_capacity(const Member& member) {
    MemberResults r;
    set_sections(member, r);
    return r.Mu;
}

std::optional<MemberCheck<StiffenerResults>> APISTFC(const StiffenerInput& in) {
    if (!is_sound(in) || in.material.ny > largest_ny) return {};
    MemberCheck<StiffenerResults> check;
    StiffenerResults& r = check.results;
    r.sigx = in.sig, r.sigy1 = in.sigy1, r.sigy2 = in.sigy2, r.ks = in.k, r.ms = in.m;
    check_member(in, APIAXF, r);
    r.Fxyu = (APIPTU(in, in.b1, in.t1) + APIPTU(in, in.b2, in.t2)) * 0.5F;
    APIIRQ(in, r);
    conclude(check, {r.LBpdtw, r.LBcdtw, r.LBpbftf, r.LBcbftf, r.LBlasup, r.LBsreq, r.LBsreql});
    return check;
}

std::optional<MemberCheck<GirderResults>> APIGIRC(const GirderInput& in) {
    if (!is_sound(in) || !(in.lya > 0)) return {};
    MemberCheck<GirderResults> check;
    GirderResults& r = check.results;
    r.sigx1 = in.sigx1, r.sigx2 = in.sigx2, r.sigy = in.sig;
    check_member(in, APIGAX, r);
    conclude(check, {r.LBpdtw, r.LBcdtw, r.LBpbftf, r.LBcbftf, r.LBlasup});
    return check;
}

} // namespace quav::api
