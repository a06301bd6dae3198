#include "codecheck/hkv/stiffener.h"

#include <algorithm>
#include <cmath>
#include <limits>

// Factors written as single-precision literals take part with exactly that value, as in the plate check.

namespace quav::hkv {

namespace {

constexpr double sqrt3 = 1.7320508F;
constexpr double pi2 = 9.869604950382893; // square of the single-precision pi
constexpr double pi2_torsion = 9.869605F;
constexpr double no_resistance = 9999;
constexpr double beyond_any_limit = 9999;
constexpr double tiny = std::numeric_limits<float>::min();
constexpr double square(double x) {
    return x * x;
}
constexpr double cube(double x) {
    return x * x * x;
}
constexpr float single(double x) {
    return static_cast<float>(x);
}

struct EffectiveWidth {
    double Cxs = 0, Cys = 0, se = 0;
};

/// Width of the plating on one side that acts with the stiffener.
std::optional<EffectiveWidth> HKVEFW(const StiffenerInput& in, double fy, double s, double t) {
    if (s == 0 || t == 0) return {};
    const double lambdap = s / t * 0.525F * std::sqrt(fy / in.material.E);
    if (lambdap == 0) return {};
    EffectiveWidth out;
    out.Cxs = lambdap > 0.673F ? (lambdap - 0.22F) / square(lambdap) : 1;
    const double ci = s / t > 120 ? 0 : 1 - s / (120 * t);
    const auto y = HKVSYR(s, in.lx, t, fy, in.material.gammaM, in.material.E, in.sigy1, in.sigy2, in.psd);
    if (!y) return {};
    if (y->design < 0) {
        const double r = y->Syr == 0 || out.Cxs == 0
                             ? 0
                             : 1 - square(y->design / y->Syr) + ci * in.sigx * y->design / (fy * out.Cxs * y->Syr);
        out.Cys = r <= 0 ? 0 : std::sqrt(r);
    } else {
        // Yield: plating that is pulled across the stiffener carries less compression along it.
        const double q = in.sigx > 0 ? y->design / fy : -y->design / fy;
        const double h = 4 - 3 * square(q);
        out.Cys = h <= 0 ? 0 : std::clamp((std::sqrt(h) + q) / 2, 0.0, 1.0);
    }
    out.se = out.Cxs * out.Cys * s;
    if (!(out.se > 0)) out.se = t;
    return out;
}

struct LineLoads {
    double taucrg = 0, taucrl = 0, tautf = 0, Nsd = 0, qsdpr = 0, qsdop = 0, q0 = 0;
};

/// Shear buckling stresses, axial force, and the line loads of pressure and transverse compression.
std::optional<LineLoads> HKVLLD(const StiffenerInput& in, double fy, double s, double t, double As, double Is,
                                double Wes) {
    const double E = in.material.E;
    const double lx = in.lx;
    if (lx == 0 || in.Ly == 0 || in.material.gammaM == 0 || E == 0 || s == 0 || t == 0) return {};
    const double kl = lx >= s ? 5.34F + 4 * square(s / lx) : 4 + 5.34F * square(s / lx);
    const double kg = lx <= in.Ly ? 5.34F + 4 * square(lx / in.Ly) : 4 + 5.34F * square(lx / in.Ly);
    LineLoads out;
    out.taucrl = 0.904F * kl * E * square(t / s);
    out.taucrg = 0.904F * kg * E * square(t / lx);
    const double tau = std::abs(in.tau);
    if (in.tension_field && in.sigy1 >= 0 && in.sigy2 >= 0 && tau > out.taucrl / in.material.gammaM)
        out.tautf = std::max(0.0, tau - out.taucrg);
    const double Ap = (in.ly1 * in.t1 + in.ly2 * in.t2) / 2;
    out.Nsd = in.sigx * (As + Ap) - out.tautf * Ap;

    const double largest = std::max(-in.sigy1, -in.sigy2);
    const double psi = largest == 0 ? 0 : std::min(-in.sigy1, -in.sigy2) / largest;
    const double kc = 1 + 10.9F * Is / (cube(t) * s);
    if (kc < 0) return {};
    const double mc = in.sniped ? 8.9F : 13.3F;
    const double C0 = Wes * fy * mc / (2 * (1 + std::sqrt(kc)) * E * square(t) * s);
    const double p0 = largest <= 0 || psi <= -1.5 ? 0 : (0.4F * psi + 0.6F) * C0 * largest;
    const double psd = std::abs(in.psd);
    out.qsdpr = (psd + p0) * s;
    out.qsdop = p0 > psd ? (p0 - psd) * s : 0;
    out.q0 = p0 * s;
    return out;
}

struct PlateSide {
    double ksp = 0, taurdy = 0, sigyrd = 0, UCpy = 0;
};

/// The plate between the stiffeners on one side.
std::optional<PlateSide> HKVPYR(const StiffenerInput& in, double fy, double s, double t) {
    const double gammaM = in.material.gammaM;
    if (fy <= tiny || gammaM <= tiny) return {};
    PlateSide out;
    out.taurdy = fy / (sqrt3 * gammaM);
    const double r = 1 - 3 * square(in.tau / fy);
    out.ksp = r > 0 ? std::sqrt(r) : 1;
    const auto y = HKVSYR(s, in.lx, t, fy, gammaM, in.material.E, in.sigy1, in.sigy2, in.psd);
    if (!y) return {};
    out.sigyrd = y->Syrd;
    out.UCpy = out.ksp * out.sigyrd == 0 ? no_resistance : 0.0 - y->design / (out.ksp * out.sigyrd);
    return out;
}

struct EquivalentStress {
    double sigj = 0, lambdae = 0;
};

/// Largest equivalent stress of the plating, and its slenderness for torsion.
EquivalentStress HKVLME(const StiffenerInput& in, double fy, double s, double t) {
    const double a = std::min(in.lx, s);
    const double c = 2 - a / std::max(in.lx, s);
    double sigj = 0;
    for (const double sigy : {in.sigy1, in.sigy2, (in.sigy1 + in.sigy2) / 2}) {
        const double r = square(in.sigx) + square(sigy) - in.sigx * sigy + 3 * square(in.tau);
        sigj = std::max(sigj, r > 0 ? std::sqrt(r) : 0);
    }
    if (sigj <= 0) sigj = 1e-5F;
    const double sigxc = std::max(0.0, -in.sigx);
    const double sigyc = std::max(0.0, -std::min(in.sigy1, in.sigy2));
    const double fEpx = 3.62F * in.pls * square(t / a);
    const double fEpy = 0.9F * in.pls * square(t / a);
    const double fEptau = 5 * in.pls * square(t / a);
    const double sum = std::pow(sigxc / fEpx, c) + std::pow(sigyc / fEpy, c) + std::pow(std::abs(in.tau) / fEptau, c);
    return {sigj, std::sqrt(fy / sigj * std::pow(sum, 1 / c))};
}

struct Torsion {
    double Ctors = 0, lambdaT = 0, fET = 0, fT = 0;
};

/// Torsional buckling between supports at the distance Lt.
std::optional<Torsion> HKVTOR(const StiffenerInput& in, ProfileKind kind, const ProfileAreas& areas, double fy,
                              double s, double t, const EquivalentStress& stress, double Lt) {
    const double hws = in.profile.hw;
    const double tws = in.profile.tw;
    const double eta = std::min(1.0, stress.sigj * std::sqrt(square(square(stress.lambdae)) + 1) / fy);
    Torsion out;
    out.Ctors = hws / s * cube(t / tws) * std::sqrt(1 - eta);
    const double G = single(0.5 * in.material.E / (1 + in.material.ny));
    const double beta = in.lx >= s ? single((3 * out.Ctors + 0.2F) / (out.Ctors + 0.2F)) : 1;
    const double AW = areas.Aw;
    const double AF = areas.Af;
    if (kind == ProfileKind::flat_bar) {
        out.fET = (2 * square(hws / Lt) + beta) * G * square(tws / hws);
    } else {
        out.fET = pi2_torsion * in.material.E * areas.Iz / ((AW / 3 + AF) * square(Lt)) +
                  beta * ((AF * square(in.profile.tf / tws) + AW) / (AW + 3 * AF)) * G * square(tws / hws);
    }
    out.lambdaT = std::sqrt(fy / out.fET);
    const float mu = 0.35F * single(out.lambdaT - 0.6F);
    float fT = 0;
    if (!BCKSTR(single(fy), mu, single(out.lambdaT), single(out.lambdaT), 0.6F, fT)) return {};
    out.fT = fT;
    return out;
}

/// Shear resistance of the stiffened panel.
std::optional<double> HKVTRD(double fy, double gammaM, double E, double taucrl, double s, double t, double lx,
                             double Is) {
    if (gammaM <= tiny || s <= tiny || t <= tiny || lx <= tiny) return {};
    const double Ip = cube(t) * s / 10.9F;
    return std::min({fy / (sqrt3 * gammaM), taucrl / gammaM,
                     36 * E * std::pow(Ip * cube(Is), 0.25) / (s * t * square(lx) * gammaM)});
}

/// Euler force of a stiffener whose ends a lateral pressure helps to hold.
std::optional<double> euler_force(const StiffenerInput& in, double fy, double s, const Section& e) {
    const double pf = 12 * std::min(e.Wp, e.Wt) * fy / (square(in.lx) * s * in.material.gammaM);
    if (in.lx == 0 || s == 0 || pf == 0 || e.A == 0 || e.I / e.A <= 0) return {};
    const double lk = in.sniped ? in.lx : in.lx * (1 - 0.5 * std::abs(in.psd / pf));
    if (lk == 0) return {};
    return pi2 * in.material.E * e.A / square(lk / std::sqrt(e.I / e.A));
}

/// Buckling length; a lateral pressure shortens it where the user gave no factor of his own.
double buckling_length(const StiffenerInput& in, double fy, double s, const Section& e) {
    if (in.psd == 0) return in.lx * in.ks0;
    if (in.ksp != 0.6F) return in.lx * in.ksp;
    if (in.sniped) return in.lx;
    const double numerator = 12 * fy * std::min(e.Wp, e.Wt);
    const double denominator = s * square(in.Ltx) * in.material.gammaM;
    if (numerator == 0 || denominator == 0) return in.lx * in.ksp;
    const double factor = 1 - 0.5 * std::abs(in.psd / (numerator / denominator));
    return in.lx * (factor > 0 ? factor : in.ksp);
}

} // namespace

Section effective_section(const Plating& plating, const Profile& profile, double Aw, double Af) {
    const ProfileSection p = PRFPRP(plating, profile.hw, profile.tf, single(Aw), single(Af));
    Section out{p.A, p.z, p.zp, p.I, p.r, 0, p.Wf};
    out.Wp = out.I / std::max(std::abs(out.zp), 0.001 * std::max(plating.t1, plating.t2));
    return out;
}

double torsional_strength(double fy, double lambdaT, double fT) {
    return lambdaT <= 0.6F ? fy : fT;
}

std::optional<ColumnBuckling> HKVCOL(double fy, double E, double zp, double zt, double Ae, double lk, double Ie,
                                     double lambdaT, double fT) {
    if (Ae <= 0 || lk <= 0) return {};
    const double ie = std::sqrt(Ie / Ae);
    const double fr = torsional_strength(fy, lambdaT, fT);
    ColumnBuckling out;
    out.fE = pi2 * E * square(ie / lk);
    out.lambdap = std::sqrt(fy / out.fE);
    out.lambdat = std::sqrt(fr / out.fE);
    const double mup = (0.34F + 0.08F * zp / ie) * (out.lambdap - 0.2F);
    const double mut = (0.34F + 0.08F * zt / ie) * (out.lambdat - 0.2F);
    float fKp = 0;
    float fKt = 0;
    if (!BCKSTR(single(fy), single(mup), single(out.lambdap), single(out.lambdap), 0.2F, fKp)) return {};
    if (!BCKSTR(single(fr), single(mut), single(out.lambdat), single(out.lambdat), 0.2F, fKt)) return {};
    out.fKp = fKp, out.fKt = fKt;
    return out;
}

void set_moments(MemberForces& f, const Moments& given, double l, double qsdpr, double qsdop, double q0) {
    const double l2 = square(l);
    f.Mq = qsdpr * l2 / 8, f.Mo = qsdop * l2 / 8;
    if (!given.given) {
        f.M1 = qsdpr * l2 / 12, f.M2 = qsdpr * l2 / 24;
        f.M3 = qsdop * l2 / 12, f.M4 = qsdop * l2 / 24;
        return;
    }
    // A given moment may bend the member to either side.
    f.M1 = f.M3 = std::max(std::abs(given.end1), std::abs(given.end2)) + q0 * l2 / 12;
    f.M2 = f.M4 = std::abs(given.mid) + q0 * l2 / 24;
    const double sniped = std::abs(given.mid) + q0 * l2 / 8;
    f.Mq = std::max(f.Mq, sniped), f.Mo = std::max(f.Mo, sniped);
}

std::array<double, 8> HKVIEQ(const MemberForces& f, double z) {
    std::array<double, 8> eq{};
    // Beyond the Euler force the deflections grow without end.
    if (f.N >= f.Ne) {
        eq.fill(beyond_any_limit);
        return eq;
    }
    const bool tension = f.N < 0; // nothing buckles
    const double g = tension ? 1 : 1 - f.N / f.Ne;
    const double A = f.N / (tension ? f.Nrd : f.Nktrd) + f.u;
    const double B = f.N / (tension ? f.Nrd : f.Nkprd) + f.u;
    const double T = 2 * f.N / f.Nrd;
    const double A1 = A - T; // where the bending acts against the compression
    const double B1 = B - T;
    const double Us = f.Mtrd * g;
    const double Up = f.Mprd * g;
    const double Nz = f.N * z;
    if (f.sniped) {
        const double on_pressure_side = f.psd >= 0 ? f.Mq : f.Mo;
        const double opposite = f.psd >= 0 ? f.Mo : f.Mq;
        eq[2] = (Nz + on_pressure_side) / Us + A1;
        eq[3] = (Nz + on_pressure_side) / Up + B;
        const double F = opposite - Nz;
        if (opposite >= Nz) {
            eq[6] = A + F / (f.Mt2rd * g);
            eq[7] = B1 + F / Up;
        } else {
            eq[4] = A1 - F / Us;
            eq[5] = B - F / Up;
        }
        return eq;
    }
    const auto [Ma, Mb, Mc, Md] = f.psd < 0 ? std::array{f.M3, f.M4, f.M2, f.M1} : std::array{f.M1, f.M2, f.M4, f.M3};
    eq[0] = (Ma - Nz) / (f.Mt1rd * g) + A;
    eq[1] = (Ma - Nz) / Up + B1;
    eq[2] = (Mb + Nz) / Us + A1;
    eq[3] = (Mb + Nz) / Up + B;
    eq[4] = (Md + Nz) / Us + A1;
    eq[5] = (Md + Nz) / Up + B;
    eq[6] = (Mc - Nz) / (f.Mt2rd * g) + A;
    eq[7] = (Mc - Nz) / Up + B1;
    return eq;
}

std::optional<WorkingPoint> HKVZST(const MemberForces& f, double zt, double zp, double t1, double t2) {
    for (const double resistance : {f.Ne, f.Nktrd, f.Mt1rd, f.Nkprd, f.Nrd, f.Mprd, f.Mtrd, f.Mt2rd})
        if (resistance == 0) return {};

    if (f.sniped) {
        const auto eq = HKVIEQ(f, zp);
        const double UCint = *std::max_element(eq.begin() + 2, eq.end());
        return WorkingPoint{UCint, zp, UCint == eq[6] ? 3 : UCint == eq[7] ? 4 : UCint == eq[4] ? 1 : 2};
    }
    constexpr int steps = 100;
    const double last = zp + std::max(t1, t2) / 2;
    const double step = (std::abs(zt) + last) / steps;
    WorkingPoint best{1000, 0, 0};
    for (int k = 0; k <= steps; ++k) {
        const double z = -zt + k * step;
        const auto eq = HKVIEQ(f, z);
        const auto largest = std::max_element(eq.begin(), eq.end());
        if (*largest < best.UCint) {
            const bool all_equal = *std::min_element(eq.begin(), eq.end()) == *largest;
            best = {*largest, z, all_equal ? 0 : static_cast<int>(largest - eq.begin()) + 1};
        }
    }
    return best;
}

std::optional<LocalBuckling> HKVLBK(ProfileKind kind, const Profile& p, double fy, double E) {
    const double fy_steel = fy * 210000 / E;
    if (!(fy_steel > 0)) return {};
    const double epsilon = std::sqrt(235 / fy_steel);
    LocalBuckling out;
    if (p.tw * epsilon == 0) return {};
    out.UCweb = p.hw / (42 * p.tw * epsilon);
    if (kind == ProfileKind::flat_bar) return out;
    const double c = kind == ProfileKind::box ? (p.bf - 2.0 * p.tw - p.a) / 2 : (p.bf - p.tw) / 2.0 + std::abs(p.ef);
    if (p.tf * epsilon == 0) return {};
    out.UCfla = c / (14 * p.tf * epsilon);
    return out;
}

const char* interaction_name(int IntEq) {
    switch (IntEq) {
    case 1:
        return "SIF1";
    case 2:
        return "PIF2";
    case 3:
        return "SIF3";
    default:
        return "PIF4";
    }
}

Verdict govern(std::span<const Criterion> criteria) {
    const auto largest =
        std::max_element(criteria.begin(), criteria.end(), [](const auto& a, const auto& b) { return a.UC < b.UC; });
    const std::string text = status_prefix(single(largest->UC)) + std::string(largest->name);
    const bool local = text.find("LB") != std::string::npos;
    return {largest->UC, text, local ? text : text.substr(0, 3)};
}

std::optional<MemberCheck<StiffenerResults>> HKVSTFC(const StiffenerInput& given) {
    StiffenerInput in = given;
    if (in.method2) in.sigy1 = in.sigy2 = 0;
    const double E = in.material.E;
    const double gammaM = in.material.gammaM;
    const double fy = std::min(in.material.fy, in.pfy);
    const double s = (in.ly1 + in.ly2) / 2;
    const double t = (in.t1 + in.t2) / 2;
    MemberCheck<StiffenerResults> check;
    StiffenerResults& r = check.results;
    r.sigx = in.sigx, r.sigy1 = in.sigy1, r.sigy2 = in.sigy2, r.tauxy = in.tau;

    const auto width1 = HKVEFW(in, fy, in.ly1, in.t1);
    const auto width2 = HKVEFW(in, fy, in.ly2, in.t2);
    if (!width1 || !width2) return {};
    r.Cxs1 = width1->Cxs, r.Cys1 = width1->Cys, r.se1 = width1->se;
    r.Cxs2 = width2->Cxs, r.Cys2 = width2->Cys, r.se2 = width2->se;

    const ProfileKind kind = PRFTYP(in.profile);
    const Plating whole{single(in.ly1), single(in.ly2), single(in.t1), single(in.t2)};
    const Plating effective{single(r.se1), single(r.se2), single(in.t1), single(in.t2)};
    const ProfileAreas areas = PRFARE(kind, whole, in.profile);
    const double AW = areas.Aw;
    const double AF = areas.Af;
    const double Is = effective_section(whole, in.profile, AW, AF).I;
    Section e = effective_section(effective, in.profile, AW, AF);

    if (gammaM == 0) return {};
    r.Vsd = std::abs(in.psd) * in.lx * s / 2;
    r.Vrd = AW * fy / (gammaM * sqrt3);
    r.UCshr = r.Vrd == 0 ? no_resistance : r.Vsd / r.Vrd;
    r.UCshr05 = r.Vrd == 0 ? no_resistance : r.Vsd / (0.5 * r.Vrd);
    check.reduced = r.Vsd > 0.5 * r.Vrd;
    if (check.reduced) e = effective_section(effective, in.profile, 0, AF);
    r.Ae = e.A, r.zt = e.zt, r.zp = e.zp, r.Iz = areas.Iz, r.Ie = e.I, r.ie = e.i, r.Wep = e.Wp, r.Wes = e.Wt;

    const auto loads = HKVLLD(in, fy, s, t, AW + AF, Is, e.Wt);
    const auto side1 = HKVPYR(in, fy, in.ly1, in.t1);
    const auto side2 = HKVPYR(in, fy, in.ly2, in.t2);
    if (!loads || !side1 || !side2) return {};
    r.taucrg = loads->taucrg, r.taucrl = loads->taucrl;
    r.Nsd = loads->Nsd, r.qsdpr = loads->qsdpr, r.qsdop = loads->qsdop;
    r.UCpy1 = side1->UCpy, r.ksp1 = side1->ksp, r.taurdy1 = side1->taurdy, r.sigyrd1 = side1->sigyrd;
    r.UCpy2 = side2->UCpy, r.ksp2 = side2->ksp, r.taurdy2 = side2->taurdy, r.sigyrd2 = side2->sigyrd;

    const EquivalentStress stress = HKVLME(in, fy, s, t);
    r.lk = buckling_length(in, fy, s, e);
    const auto torsion = HKVTOR(in, kind, areas, fy, s, t, stress, in.Ltx);
    const auto torsion1 = HKVTOR(in, kind, areas, fy, s, t, stress, std::min(0.4F * in.lx, in.Ltx));
    const auto torsion2 = HKVTOR(in, kind, areas, fy, s, t, stress, std::min(0.8F * in.lx, in.Ltx));
    if (!torsion || !torsion1 || !torsion2) return {};
    r.Ctors = torsion->Ctors, r.fET = torsion->fET, r.fT = torsion->fT, r.lambdaT = torsion->lambdaT;
    const double fr1 = torsional_strength(fy, torsion1->lambdaT, torsion1->fT);
    const double fr2 = torsional_strength(fy, torsion2->lambdaT, torsion2->fT);

    const auto column = HKVCOL(fy, E, e.zp, e.zt, e.A, r.lk, e.I, r.lambdaT, r.fT);
    const auto taurd = HKVTRD(fy, gammaM, E, r.taucrl, s, t, in.lx, Is);
    const auto Ne = euler_force(in, fy, s, e);
    if (!column || !taurd || *taurd == 0 || !Ne) return {};
    r.fE = column->fE, r.fKp = column->fKp, r.fKs = column->fKt;
    r.lambdap = column->lambdap, r.lambdas = column->lambdat, r.taurd = *taurd, r.Ne = *Ne;
    r.Nrd = e.A * fy / gammaM, r.Nksrd = e.A * r.fKs / gammaM, r.NkpRd = e.A * r.fKp / gammaM;
    r.Ms1rd = e.Wt * fr1 / gammaM, r.Ms2rd = e.Wt * fr2 / gammaM;
    r.Mstrd = e.Wt * fy / gammaM, r.Mprd = e.Wp * fy / gammaM;

    MemberForces f;
    f.sniped = in.sniped, f.psd = in.psd;
    f.N = -r.Nsd, f.Ne = r.Ne;
    // A tension field carries the shear, but no more than the plate's yield.
    const bool carried = loads->tautf > 0 && std::abs(in.tau) <= fy / (sqrt3 * gammaM);
    f.u = carried ? 0 : square(std::abs(in.tau) / r.taurd);
    f.Nrd = r.Nrd, f.Nktrd = r.Nksrd, f.Nkprd = r.NkpRd;
    f.Mt1rd = r.Ms1rd, f.Mt2rd = r.Ms2rd, f.Mtrd = r.Mstrd, f.Mprd = r.Mprd;
    set_moments(f, in.moments, in.lx, r.qsdpr, r.qsdop, loads->q0);
    const auto point = HKVZST(f, e.zt, e.zp, in.t1, in.t2);
    const auto local = HKVLBK(kind, in.profile, fy, E);
    if (!point || !local) return {};
    r.UCint = point->UCint, r.z = point->z, r.IntEq = point->IntEq;
    r.UCweb = local->UCweb, r.UCfla = local->UCfla;

    const double yield = yield_usage(fy, in.sigx, in.sigx, in.sigy1, in.sigy2, in.tau);
    const bool with05 = in.variant == Variant::hkv;
    Verdict verdict = govern(std::array<Criterion, 8>{{{"LBWB", r.UCweb},
                                                       {"LBFL", r.UCfla},
                                                       {interaction_name(point->IntEq), r.UCint},
                                                       {"PLT1", r.UCpy1},
                                                       {"PLT1", yield},
                                                       {"PLT2", r.UCpy2},
                                                       {"SHF", r.UCshr},
                                                       {"SHF05", with05 ? r.UCshr05 : 0}}});
    r.UCmax = verdict.UCmax;
    check.CCstat = std::move(verdict.CCstat), check.LBstat = std::move(verdict.LBstat);
    return check;
}

} // namespace quav::hkv
