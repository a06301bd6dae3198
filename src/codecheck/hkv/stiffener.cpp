/*
 * Checks a stiffener acting with the plating on its two sides and gives one usage for each way it
 * can fail. HKVSTFC drives the work: plate widths reduced for buckling give the effective section,
 * the section gives line loads, buckling stresses and resistances, and these go to HKVZST as
 * MemberForces. The steps share one StiffenerResults, which earlier helpers fill and later ones
 * read, so their order is fixed. Compression is negative in the input and turns positive where the
 * member forces are formed.
 */
#include "codecheck/hkv/stiffener.h"

#include "codecheck/hkv/formulas.h"

#include <cmath>

namespace quav::hkv {

namespace {

/// The plating on one side, of width s and thickness t.
struct PlateSide {
    // Factors on the width s for the stress along the stiffener and across it. Cys can exceed 1,
    // since compression in both directions raises it.
    double Cxs = 0, Cys = 0;
    double se = 0; ///< width that acts with the stiffener
    double ksp = 0, sigyrd = 0, taurdy = 0, UCpy = 0;
};

// Each side is worked out alone, because spacing and thickness may differ; stresses, pressure and
// material are common to both.
PlateSide plate_side(const StiffenerInput& in, double s, double t) {
    const auto& [fy, E, ny, gammaM] = in.material;
    const TransverseResistance y = HKVSYR(s, in.lx, t, fy, gammaM, E, in.sigy1, in.sigy2, in.psd);
    const double sigyd = y.design;
    PlateSide out;

    // Effective width
    const double lambdap = s / t * 0.525F * std::sqrt(fy / E);
    // Both branches give 1.000 at the limit 0.673. Plating of 700 by 15 with fy 355 and E 210000
    // has lambdap 1.007 and keeps (1.007 - 0.22) / 1.015 = 0.776 of its width.
    out.Cxs = lambdap > 0.673F ? (lambdap - 0.22F) / square(lambdap) : 1;
    // A pressure may leave no resistance, Syr 0: then no plating acts. A refusal would hide a stiffener that fails.
    if (sigyd < 0 && y.Syr > 0) {
        // Falls in a straight line with s / t and is 0 from 120 on; 700 / 15 gives 0.611.
        const double ci = s / t > 120 ? 0 : 1 - s / (120 * t);
        // Compression both ways makes the last term positive. With sigx -150, sigyd -20 and Syr
        // 107.7 this is 1 - 0.034 + 0.062 = 1.027, so Cys becomes 1.014.
        const double r = 1 - square(sigyd / y.Syr) + ci * in.sigx * sigyd / (fy * out.Cxs * y.Syr);
        out.Cys = r > 0 ? std::sqrt(r) : 0;
    } else if (sigyd >= 0) {
        const double q = sigyd / fy;
        const double h = 4 - 3 * square(q);
        // For q from 0 to 1 the cap decides: q = 0.5 would give 1.15. Beyond yield the value drops
        // below 1, and past q = 1.155 h is negative and has no root.
        out.Cys = h > 0 ? std::min((std::sqrt(h) + q) / 2, 1.0) : 0;
    }
    out.se = out.Cxs * out.Cys * s;
    if (out.se <= 0) out.se = t;

    // Buckling between the stiffeners
    const double r = 1 - 3 * square(in.tau / fy);
    out.ksp = r > 0 ? std::sqrt(r) : 1;
    out.taurdy = fy / (sqrt3 * gammaM);
    out.sigyrd = y.Syrd;
    // Compression gives a positive usage, tension a negative one. Subtracting from 0 avoids a
    // minus zero where there is no stress.
    out.UCpy = out.sigyrd > 0 ? 0 - sigyd / (out.ksp * out.sigyrd) : no_resistance;
    return out;
}

struct LineLoads {
    // The q values are loads per length of stiffener: q0 from transverse compression alone, qsdpr
    // with the pressure added, qsdop with it taken off.
    double taucrg = 0, taucrl = 0, tautf = 0, Nsd = 0, qsdpr = 0, qsdop = 0, q0 = 0;
};

/// Shear buckling stresses, axial force, and the line loads of pressure and transverse compression.
LineLoads HKVLLD(const StiffenerInput& in, double s, double t, double As, double Is, double Wes) {
    const auto& [fy, E, ny, gammaM] = in.material;
    const double lx = in.lx;
    // For the plating between two stiffeners; kg does the same for the whole panel of lx by Ly.
    // Both forms give 9.34 for a square, so nothing jumps where they switch.
    const double kl = lx >= s ? 5.34F + 4 * square(s / lx) : 4 + 5.34F * square(s / lx);
    const double kg = lx <= in.Ly ? 5.34F + 4 * square(lx / in.Ly) : 4 + 5.34F * square(lx / in.Ly);
    LineLoads out;
    out.taucrl = 0.904F * kl * E * square(t / s);
    out.taucrg = 0.904F * kg * E * square(t / lx);
    const double tau = std::abs(in.tau);
    // The field starts at the buckling stress of the plating between stiffeners, but what it
    // carries is counted from that of the panel. Transverse compression at either end rules it
    // out.
    if (in.tension_field && in.sigy1 >= 0 && in.sigy2 >= 0 && tau > out.taucrl / gammaM) out.tautf = tau - out.taucrg;
    const double Ap = (in.ly1 * in.t1 + in.ly2 * in.t2) / 2;
    // The force comes from the whole plating, not its effective width, and a tension field adds
    // compression: -30 * 15000 - 102.2 * 7200 = -1.186e6.
    out.Nsd = in.sigx * (As + Ap) - out.tautf * Ap;

    const double largest = std::max(-in.sigy1, -in.sigy2);
    const double psi = largest == 0 ? 0 : std::min(-in.sigy1, -in.sigy2) / largest;
    const double kc = 1 + 10.9F * Is / (cube(t) * s);
    const double mc = in.sniped ? 8.9F : 13.3F;
    const double C0 = Wes * fy * mc / (2 * (1 + std::sqrt(kc)) * E * square(t) * s);
    // The factor reaches 0 at psi = -1.5, so the cut-off there keeps p0 from turning negative.
    // Ends at -60 and 60 have psi -1 and the factor 0.2.
    const double p0 = largest <= 0 || psi <= -1.5 ? 0 : (0.4F * psi + 0.6F) * C0 * largest;
    const double psd = std::abs(in.psd);
    out.qsdpr = (psd + p0) * s;
    // p0 may push either way, so it also acts against the pressure: p0 0.0311 and pressure 0.02 on
    // a width of 700 leave 7.78 here, against 35.8 in qsdpr.
    out.qsdop = p0 > psd ? (p0 - psd) * s : 0;
    out.q0 = p0 * s;
    return out;
}

/// What the torsional buckling stresses for all distances of the supports have in common.
struct Torsion {
    double C = 0, G = 0, beta = 0;
};

Torsion HKVTOR(const StiffenerInput& in, double s, double t) {
    const auto& [fy, E, ny, gammaM] = in.material;
    const double tau = std::abs(in.tau);
    // The floor keeps fy / sigj finite where there is no stress at all.
    const double sigj =
        std::max<double>(fy * std::sqrt(yield_usage(fy, in.sigx, in.sigx, in.sigy1, in.sigy2, in.tau)), 1e-5F);
    const double a = std::min(in.lx, s);
    // Runs from 1 for a square field towards 2 for a long one; 3200 by 700 gives 1.78.
    const double c = 2 - a / std::max(in.lx, s);
    const double sigxc = std::max(0.0, -in.sigx);
    const double sigyc = std::max(0.0, -std::min(in.sigy1, in.sigy2));
    const double fEpx = 3.62F * in.pls * square(t / a);
    const double fEpy = 0.9F * in.pls * square(t / a);
    const double fEptau = 5 * in.pls * square(t / a);
    const double sum = std::pow(sigxc / fEpx, c) + std::pow(sigyc / fEpy, c) + std::pow(tau / fEptau, c);
    const double lambdae = std::sqrt(fy / sigj * std::pow(sum, 1 / c));
    // Capped at 1 so that the root in C stays real. Plating at the cap gives C = 0, hence beta =
    // 1: it no longer restrains the stiffener against twisting.
    const double eta = std::min(1.0, sigj * std::sqrt(square(square(lambdae)) + 1) / fy);

    Torsion out;
    out.C = in.profile.hw / s * cube(t / in.profile.tw) * std::sqrt(1 - eta);
    out.G = single(0.5 * E / (1 + ny));
    out.beta = in.lx >= s ? single((3 * out.C + 0.2F) / (out.C + 0.2F)) : 1;
    return out;
}

/// Elastic torsional buckling stress between supports at the distance Lt.
double elastic_torsion(const StiffenerInput& in, const Torsion& torsion, const ProfileAreas& areas, double Lt) {
    const auto& [hws, tws, bfs, tfs, afs, efs] = in.profile;
    const auto& [C, G, beta] = torsion;
    const double AW = areas.Aw;
    const double AF = areas.Af;
    // A flat bar has no flange to add to the stress. In both forms only the first term depends on
    // Lt, so closer supports raise the stress.
    if (PRFTYP(in.profile) == ProfileKind::flat_bar) return (2 * square(hws / Lt) + beta) * G * square(tws / hws);
    return pi2_torsion * in.material.E * areas.Iz / ((AW / 3 + AF) * square(Lt)) +
           beta * ((AF * square(tfs / tws) + AW) / (AW + 3 * AF)) * G * square(tws / hws);
}

/// The part of a stiffener's length that buckles where a lateral pressure on the length l helps to hold its ends.
double held_by_pressure(const StiffenerInput& in, double s, const Section& e, double l) {
    // With fy 355, the smaller modulus 511370, s 700, l 3200 and gammaM 1.15, pf is 0.264; a
    // pressure of 0.02 then gives 1 - 0.038 = 0.962.
    const double pf = 12 * in.material.fy * std::min(e.Wp, e.Wt) / (s * square(l) * in.material.gammaM);
    return 1 - 0.5 * std::abs(in.psd / pf);
}

/// Buckling length; a lateral pressure shortens it where the user gave no factor of his own.
double buckling_length(const StiffenerInput& in, double s, const Section& e) {
    if (in.psd == 0) return in.lx * in.ks0;
    // The default is the float 0.6F, so the comparison needs the same literal; the double 0.6
    // differs from it and counts as a factor of the user's.
    if (in.ksp != 0.6F) return in.lx * in.ksp;
    if (in.sniped) return in.lx;
    // No more than lx: lateral supports that are further apart must not make a stiffener stronger.
    const double factor = held_by_pressure(in, s, e, std::min(in.lx, in.Ltx));
    // A pressure of twice pf or more brings the factor to 0 or below; ksp, still at its default
    // here, takes over.
    return in.lx * (factor > 0 ? factor : in.ksp);
}

double euler_force(const StiffenerInput& in, double s, const Section& e) {
    // Unlike buckling_length, this takes the whole lx and ignores both Ltx and the user's factors.
    const double lk = in.sniped ? in.lx : in.lx * held_by_pressure(in, s, e, in.lx);
    return e.A * euler_stress(in.material.E, e, lk);
}

/// Buckling of the plating on both sides, and how much of it acts with the stiffener.
void check_plating(const StiffenerInput& in, StiffenerResults& r) {
    const PlateSide side1 = plate_side(in, in.ly1, in.t1);
    const PlateSide side2 = plate_side(in, in.ly2, in.t2);
    r.Cxs1 = side1.Cxs, r.Cys1 = side1.Cys, r.se1 = side1.se;
    r.Cxs2 = side2.Cxs, r.Cys2 = side2.Cys, r.se2 = side2.se;
    r.UCpy1 = side1.UCpy, r.ksp1 = side1.ksp, r.taurdy1 = side1.taurdy, r.sigyrd1 = side1.sigyrd;
    r.UCpy2 = side2.UCpy, r.ksp2 = side2.ksp, r.taurdy2 = side2.taurdy, r.sigyrd2 = side2.sigyrd;
}

/// Axial and shear resistance, and bending resistance at yield, of the stiffener with its effective plating.
void set_resistances(const StiffenerInput& in, double s, double t, double Is, const Section& e, StiffenerResults& r) {
    const auto& [fy, E, ny, gammaM] = in.material;
    const double Ip = cube(t) * s / 10.9F;
    // The least of yield in shear, buckling between the stiffeners and buckling of plate and
    // stiffener together. taucrl, fKs and fKp must be in r before this runs.
    r.taurd = std::min({fy / (sqrt3 * gammaM), r.taucrl / gammaM,
                        36 * E * std::pow(Ip * cube(Is), 0.25) / (s * t * square(in.lx) * gammaM)});
    r.Nrd = e.A * fy / gammaM;
    r.Nksrd = e.A * r.fKs / gammaM;
    r.NkpRd = e.A * r.fKp / gammaM;
    r.Mstrd = e.Wt * fy / gammaM;
    r.Mprd = e.Wp * fy / gammaM;
}

MemberForces forces_on(const StiffenerInput& in, const LineLoads& loads, const StiffenerResults& r) {
    const auto& [fy, E, ny, gammaM] = in.material;
    MemberForces f;
    f.sniped = in.sniped, f.psd = in.psd;
    // Compression is positive from here on.
    f.N = -r.Nsd, f.Ne = r.Ne, f.pull = in.sigx / fy;
    // A tension field carries the shear, but no more than the plate's yield.
    const bool carried = loads.tautf > 0 && std::abs(in.tau) <= fy / (sqrt3 * gammaM);
    f.u = carried ? 0 : square(in.tau / r.taurd);
    f.Nrd = r.Nrd, f.Nktrd = r.Nksrd, f.Nkprd = r.NkpRd;
    f.Mt1rd = r.Ms1rd, f.Mt2rd = r.Ms2rd, f.Mtrd = r.Mstrd, f.Mprd = r.Mprd;
    set_moments(f, in.moments, in.lx, r.qsdpr, r.qsdop, loads.q0);
    return f;
}

} // namespace

std::optional<MemberCheck<StiffenerResults>> HKVSTFC(const StiffenerInput& given) {
    // A copy, because yield stress and transverse stresses may change below; everything after must
    // read it and not the argument.
    StiffenerInput in = given;
    // The weaker of stiffener and plates sets the yield stress for both. Taken before the check
    // below, so that a pfy of 0 is refused too.
    in.material.fy = std::min(in.material.fy, in.pfy);
    if (in.method2) in.sigy1 = in.sigy2 = 0;
    const auto& [fy, E, ny, gammaM] = in.material;
    if (!all_positive({in.lx, in.ly1, in.ly2, in.t1, in.t2, in.Ly, in.Ltx, in.pls, fy, E, gammaM}) ||
        !is_sound(in.profile))
        return {};
    const double s = (in.ly1 + in.ly2) / 2;
    const double t = (in.t1 + in.t2) / 2;
    MemberCheck<StiffenerResults> check;
    StiffenerResults& r = check.results;
    r.sigx = in.sigx, r.sigy1 = in.sigy1, r.sigy2 = in.sigy2, r.tauxy = in.tau;
    check_plating(in, r);

    const ProfileKind kind = PRFTYP(in.profile);
    const Plating whole{single(in.ly1), single(in.ly2), single(in.t1), single(in.t2)};
    const Plating effective{single(r.se1), single(r.se2), single(in.t1), single(in.t2)};
    const ProfileAreas areas = PRFARE(kind, whole, in.profile);
    const double AW = areas.Aw;
    const double AF = areas.Af;
    // From the full plating, for the shear and line load formulas; the section e below has the
    // effective widths.
    const double Is = effective_section(whole, in.profile, AW, AF).I;

    r.Vsd = std::abs(in.psd) * in.lx * s / 2;
    r.Vrd = AW * fy / (gammaM * sqrt3);
    r.UCshr = r.Vsd / r.Vrd;
    r.UCshr05 = r.Vsd / (0.5 * r.Vrd);
    check.reduced = r.Vsd > 0.5 * r.Vrd;
    // More than half the shear resistance in use leaves the web no share in axial force and
    // bending. Nsd still counts its area.
    const Section e = effective_section(effective, in.profile, check.reduced ? 0 : AW, AF);
    r.Ae = e.A, r.zt = e.zt, r.zp = e.zp, r.Iz = areas.Iz, r.Ie = e.I, r.ie = e.i, r.Wep = e.Wp, r.Wes = e.Wt;

    const LineLoads loads = HKVLLD(in, s, t, AW + AF, Is, e.Wt);
    r.taucrg = loads.taucrg, r.taucrl = loads.taucrl;
    r.Nsd = loads.Nsd, r.qsdpr = loads.qsdpr, r.qsdop = loads.qsdop;

    const Torsion torsion = HKVTOR(in, s, t);
    const auto supported_at = [&](double Lt) {
        return torsional_buckling(fy, elastic_torsion(in, torsion, areas, Lt));
    };
    const TorsionalBuckling T = supported_at(in.Ltx);
    r.Ctors = torsion.C, r.fET = T.fET, r.fT = T.fT, r.lambdaT = T.lambdaT;

    // Needs the effective section, and its result goes into HKVCOL together with the torsional
    // stress T.fr as limit.
    r.lk = buckling_length(in, s, e);
    const auto column = HKVCOL(fy, T.fr, E, e, r.lk);
    if (!column) return {};
    r.fE = column->fE, r.fKp = column->fKp, r.fKs = column->fKt;
    r.lambdap = column->lambdap, r.lambdas = column->lambdat;

    set_resistances(in, s, t, Is, e, r);
    // Two lengths, 0.4 and 0.8 of lx, but no more than the distance of the supports. On 3200 these
    // are 1280 and 2560, and the longer one may give the lower moment.
    r.Ms1rd = e.Wt * supported_at(std::min(0.4F * in.lx, in.Ltx)).fr / gammaM;
    r.Ms2rd = e.Wt * supported_at(std::min(0.8F * in.lx, in.Ltx)).fr / gammaM;
    r.Ne = euler_force(in, s, e);

    const MemberForces f = forces_on(in, loads, r);
    const WorkingPoint point = HKVZST(f, e, in.t1, in.t2);
    r.UCint = point.UCint, r.z = point.z, r.IntEq = point.IntEq;

    const LocalBuckling local = HKVLBK(kind, in.profile, fy, E);
    r.UCweb = local.UCweb, r.UCfla = local.UCfla;

    // Outside the hkv variant SHF05 enters as 0: passing half the shear resistance then costs the
    // web's share in the section but is no failure in itself.
    conclude(check, {{"LBWB", r.UCweb},
                     {"LBFL", r.UCfla},
                     {interaction_name(point.IntEq), r.UCint},
                     {"PLT1", r.UCpy1},
                     {"PLT2", r.UCpy2},
                     {"SHF", r.UCshr},
                     {"SHF05", in.variant == Variant::hkv ? r.UCshr05 : 0}});
    return check;
}

} // namespace quav::hkv
