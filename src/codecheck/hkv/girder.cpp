/*
 * Checks a girder together with its plating: `HKVGIRC` works out how much plating acts on each
 * side, the section this makes, its torsional and column buckling stresses, then resistances, line
 * loads and forces, and ends with usage factors. Intermediate values gather in one
 * `GirderResults`, from which later steps read them, so the order of the steps matters: the line
 * loads need the Euler stress, and the forces need resistances and line loads. Tensile stresses
 * are positive.
 */
#include "codecheck/hkv/girder.h"

#include "codecheck/hkv/formulas.h"

#include <cmath>

namespace quav::hkv {

namespace {

/// Root of a factor that has none left to give below 0.
double root(double x) {
    return x > 0 ? std::sqrt(x) : 0;
}

struct EffectiveWidth {
    double Cxg = 0, Cyg = 0, Ctau = 0, le = 0;
};

/// Width of the plating on one side, of girder spacing `s`, that acts with the girder.
EffectiveWidth HKVGEW(const GirderInput& in, double s, double t) {
    const auto& [fy, E, ny, gammaM] = in.material;
    const double sigxd = HKVSXD(in.sigx1, in.sigx2, in.lya, in.Ly); // it varies along the girder
    const double width = in.method2 ? s : in.lya;
    const double lambda = width / t * 0.525F * std::sqrt(fy / E);
    // The branches meet at the limit, where 0.453 / 0.4529 is about 1; a lambda of 1 gives 0.78.
    const double Cx = lambda > 0.673F ? (lambda - 0.22F) / square(lambda) : 1;
    EffectiveWidth out;
    if (in.method2) {
        out.Cxg = root(1 - square(sigxd / fy));
        out.Cyg = Cx;
    } else {
        out.Cxg = root(1 - square(sigxd / (Cx * fy)));
        const double Syr = HKVSYR(in.lya, s, t, fy, gammaM, E, in.sigy, in.sigy, in.psd).Syr;
        // Falls to 0 as lya / t reaches 120, with 0.5 at 60; beyond that the formula would turn
        // negative.
        const double ci = in.lya / t > 120 ? 0 : 1 - in.lya / (120 * t);
        out.Cyg = in.sigy > 0 ? 1
                  : Syr > 0   ? root(1 - square(in.sigy / Syr) + ci * sigxd * in.sigy / (Cx * fy * Syr))
                              : 0; // no plating acts; a refusal would hide a girder that fails
    }
    out.Ctau = root(1 - 3 * square(in.tau / fy));
    out.le = out.Cxg * out.Cyg * out.Ctau * s;
    // A width of one plate thickness keeps the section from losing its plating altogether.
    if (out.le <= 0) out.le = t;
    return out;
}

struct LineLoads {
    double taucrg = 0, taucrl = 0, Nysd = 0, qsdpr = 0, qsdop = 0, q0 = 0;
};

/// Shear buckling stresses, axial force, and the line loads of pressure, longitudinal compression and shear.
/// @param fE  Euler stress of the girder
/// @param A   its area without plating
/// @param Is  second moment of area of a stiffener with its plating
LineLoads HKVGLL(const GirderInput& in, double fE, double A, double Is) {
    const auto& [fy, E, ny, gammaM] = in.material;
    const double lx = (in.lx1 + in.lx2) / 2;
    const double t = (in.t1 + in.t2) / 2;
    const double tau = std::abs(in.tau);
    LineLoads out;
    // The force keeps the sign of sigy and counts half of each neighbouring plate field in full,
    // not its effective width.
    out.Nysd = (0.5 * (in.lx1 * in.t1 + in.lx2 * in.t2) + A) * in.sigy;

    const double tauy = 0.6F * fy;
    const double local = 18 * E / (t * square(lx)) * std::pow(Is * t / in.lya, 0.75);
    const double global = local * square(lx) / square(in.Lx);
    out.taucrl = std::min(local, tauy);
    // With 0 here, shear of any size counts in full below.
    out.taucrg = in.fixed_ends ? std::min(global, tauy) : 0;
    // The factor is 0 up to fy / fE = 0.04, 0.8 at 1, and stays 1 from 1.44.
    const double w = std::clamp(std::sqrt(fy / fE) - 0.2F, 0.0, 1.0);
    const double taut =
        tau <= out.taucrg ? 0 : w * (7 - 5 * square(in.lya / lx)) * square((tau - out.taucrg) / out.taucrl);

    // The plating that bulges between the girders loads them like a pressure.
    const double sigxd = std::min(in.sigx1, in.sigx2) + 0.75 * std::abs(in.sigx2 - in.sigx1);
    // The bracket in `taut` turns negative once lya exceeds about 1.18 lx, hence the lower limit
    // of 0. Of sigxd only compression adds: stresses of -100 and -60 give -70 and so add 70.
    const double c = std::max(0.0, taut) * tau + std::max(0.0, -sigxd);
    const double teq = (in.stiffener.hw * in.stiffener.tw + in.stiffener.bf * in.stiffener.tf) / in.lya + t;
    const bool one_bay = std::abs(in.lya - in.Ly) <= 0.01 * in.Ly || in.lya * lx <= 0.001 * in.Ly;
    // In one bay lya is about Ly, and the divisor of p0 would come near 0. With lya a quarter of
    // Ly it is 0.75.
    const double k = one_bay ? 1 : 1 - in.lya / in.Ly;
    const double p0 =
        std::max(0.4F * teq * (fy / E) * square(in.Ly / lx) * c / (k * in.profile.hw), 0.02F * teq * c / lx);
    const double psd = std::abs(in.psd);
    out.qsdpr = (psd + p0) * lx;
    // A pressure of 0.02 with p0 = 0.03 and lx = 3000 gives qsdpr = 150, qsdop = 30 and q0 = 90.
    out.qsdop = p0 > psd ? (p0 - psd) * lx : 0;
    out.q0 = p0 * lx;
    return out;
}

void set_effective_widths(const GirderInput& in, GirderResults& r) {
    const EffectiveWidth width1 = HKVGEW(in, in.lx1, in.t1);
    const EffectiveWidth width2 = HKVGEW(in, in.lx2, in.t2);
    r.Cxg1 = width1.Cxg, r.Cyg1 = width1.Cyg, r.Ctau1 = width1.Ctau, r.le1 = width1.le;
    r.Cxg2 = width2.Cxg, r.Cyg2 = width2.Cyg, r.Ctau2 = width2.Ctau, r.le2 = width2.le;
}

/// What the girder with its effective plating carries; Ag is their area.
void set_resistances(const GirderInput& in, const Section& e, double Ag, GirderResults& r) {
    const auto& [fy, E, ny, gammaM] = in.material;
    r.Nrd = fy * Ag / gammaM;
    r.Nkgrd = r.fKg * Ag / gammaM;
    r.Nkprd = r.fKp * Ag / gammaM;
    r.Mg1rd = r.Weg * r.fr04 / gammaM;
    r.Mg2rd = r.Weg * r.fr08 / gammaM;
    r.Mgrd = r.Weg * fy / gammaM;
    r.Mprd = r.Wep * fy / gammaM;
    // Takes the section's own area, while the axial resistances above take Ag.
    r.Ne = e.A * r.fE;
}

MemberForces forces_on(const GirderInput& in, const LineLoads& loads, const GirderResults& r) {
    MemberForces f;
    f.sniped = in.sniped, f.psd = in.psd;
    // N counts compression as positive, while `pull` keeps tension positive.
    f.N = -r.Nysd, f.Ne = r.Ne, f.pull = in.sigy / in.material.fy;
    f.Nrd = r.Nrd, f.Nktrd = r.Nkgrd, f.Nkprd = r.Nkprd;
    f.Mt1rd = r.Mg1rd, f.Mt2rd = r.Mg2rd, f.Mtrd = r.Mgrd, f.Mprd = r.Mprd;
    set_moments(f, in.moments, in.Ly, r.qsdpr, r.qsdop, loads.q0);
    return f;
}

} // namespace

std::optional<MemberCheck<GirderResults>> HKVGIRC(const GirderInput& given) {
    GirderInput in = given;
    // The lower yield stress governs all that follows: 355 and 235 give 235. A pfy of 0 is thereby
    // refused below.
    in.material.fy = std::min(in.material.fy, in.pfy);
    const auto& [fy, E, ny, gammaM] = in.material;
    if (!all_positive({in.Ly, in.lx1, in.lx2, in.t1, in.t2, in.lya, in.Lty, in.Lx, fy, E, gammaM}) ||
        !is_sound(in.stiffener) || !is_sound(in.profile))
        return {};
    const double lx = (in.lx1 + in.lx2) / 2;
    const double t = (in.t1 + in.t2) / 2;
    MemberCheck<GirderResults> check;
    GirderResults& r = check.results;
    r.sigx1 = in.sigx1, r.sigx2 = in.sigx2, r.sigy = in.sigy, r.tauxy = in.tau;
    set_effective_widths(in, r);

    const ProfileKind kind = PRFTYP(in.profile);
    const Plating whole{single(in.lx1), single(in.lx2), single(in.t1), single(in.t2)};
    const ProfileAreas areas = PRFARE(kind, whole, in.profile);
    const double AF = areas.Af;

    r.Vsd = in.psd * in.Ly * lx / 2;
    r.Vrd = areas.Aw * fy / (gammaM * sqrt3);
    r.UCshr = std::abs(r.Vsd) / r.Vrd;
    // Twice UCshr: a force of 300 against 500 gives 0.6 and 1.2, and a value above 1 is also what
    // reduces the section.
    r.UCshr05 = std::abs(r.Vsd) / (0.5 * r.Vrd);
    check.reduced = std::abs(r.Vsd) > 0.5 * r.Vrd;

    // A web busy with shear drops out of the section, but still counts for torsion and for the
    // axial force.
    const double AW = check.reduced ? 0 : areas.Aw; // of the effective section
    const Plating effective{single(r.le1), single(r.le2), single(in.t1), single(in.t2)};
    const Section e = effective_section(effective, in.profile, AW, AF);
    // Bending may use less plating than axial force: with Ly = 8000 at most 2400 a side for fixed
    // ends, 3200 otherwise.
    const double widest = (in.fixed_ends ? 0.3F : 0.4F) * in.Ly;
    const Plating limited{single(std::min(r.le1, widest)), single(std::min(r.le2, widest)), effective.t1, effective.t2};
    const Section bending = effective_section(limited, in.profile, AW, AF);
    r.Ae = e.A, r.zt = e.zt, r.zp = e.zp, r.Iz = areas.Iz, r.Ie = e.I, r.ie = e.i;
    r.Wep = bending.Wp, r.Weg = bending.Wt;

    const ProfileAreas stiffener = PRFARE(PRFTYP(in.stiffener), whole, in.stiffener);
    const Plating between{single(in.lya), single(in.lya), single(t), single(t)};
    const double Is = effective_section(between, in.stiffener, stiffener.Aw, stiffener.Af).I;

    const auto supported_at = [&](double Lt) {
        return torsional_buckling(fy, pi2_torsion * E * areas.Iz / ((areas.Aw / 3.0 + AF) * square(Lt)));
    };
    const TorsionalBuckling T = supported_at(in.Lty);
    r.fET = T.fET, r.fT = T.fT, r.lambdaT = T.lambdaT;
    // With Ly = 10000 and Lty = 5000 the two lengths are 4000 and 5000; the lateral support caps
    // both.
    r.fr04 = supported_at(std::min(0.4F * in.Ly, in.Lty)).fr;
    r.fr08 = supported_at(std::min(0.8F * in.Ly, in.Lty)).fr;

    r.ks = in.Ly * in.kg;
    const auto column = HKVCOL(fy, T.fr, E, e, r.ks);
    if (!column) return {};
    r.fE = column->fE, r.fKp = column->fKp, r.fKg = column->fKt;
    r.lambdap = column->lambdap, r.lambdag = column->lambdat;

    set_resistances(in, e, (r.le1 + r.le2) / 2 * t + AW + AF, r);

    const LineLoads loads = HKVGLL(in, r.fE, areas.Aw + AF, Is);
    r.taucrg = loads.taucrg, r.taucrl = loads.taucrl;
    // `forces_on` reads these from the results, so they must be stored before it is called.
    r.Nysd = loads.Nysd, r.qsdpr = loads.qsdpr, r.qsdop = loads.qsdop;

    const MemberForces f = forces_on(in, loads, r);
    r.M1sd = f.M1, r.M2sd = f.M2;
    const WorkingPoint point = HKVZST(f, e, in.t1, in.t2);
    r.UCint = point.UCint, r.Z = point.z, r.IntEq = point.IntEq;

    const LocalBuckling local = HKVLBK(kind, in.profile, fy, E);
    r.UCweb = local.UCweb, r.UCfla = local.UCfla;

    // Without the half shear rule UCshr05 stays among the results but enters the conclusion as 0.
    conclude(check, {{"LBWB", r.UCweb},
                     {"LBFL", r.UCfla},
                     {interaction_name(point.IntEq), r.UCint},
                     {"SHF", r.UCshr},
                     {"SHF05", in.variant == Variant::hkv ? r.UCshr05 : 0}});
    return check;
}

} // namespace quav::hkv
