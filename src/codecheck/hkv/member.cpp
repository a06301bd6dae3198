/*
 * Supplies the steps that lead from a beam with plating to its usage factors: section values,
 * buckling strengths, moments and the interaction of axial force with bending. The flange strength
 * fr from torsional_buckling fits the fr argument of HKVCOL, and set_moments fills the moments of
 * a MemberForces that must also hold the resistances before HKVZST is called. HKVZST looks for the
 * position of the axial force with the lowest maximum of the HKVIEQ equations, then raises the
 * result where those equations lose their meaning.
 */
#include "codecheck/hkv/member.h"

#include "codecheck/hkv/formulas.h"

#include <cmath>

namespace quav::hkv {

// A flat bar passes with a flange of 0 by 0. The offset ef is not tested, because it may have
// either sign.
bool is_sound(const Profile& p) {
    return all_positive({p.hw, p.tw}) && p.bf >= 0 && p.tf >= 0 && p.a >= 0;
}

Section effective_section(const Plating& plating, const Profile& profile, double Aw, double Af) {
    const ProfileSection p = PRFPRP(plating, profile.hw, profile.tf, single(Aw), single(Af));
    // The floor is a thousandth of the thicker plate, 1.5e-5 for 0.015. It serves the modulus
    // alone; the section keeps the signed, unlimited zp.
    const double zp = std::max<double>(std::abs(p.zp), 0.001 * std::max(plating.t1, plating.t2));
    return {p.A, p.z, p.zp, p.I, p.r, p.I / zp, p.Wf};
}

double euler_stress(double E, const Section& e, double lk) {
    return pi2 * E * square(e.i / lk);
}

TorsionalBuckling torsional_buckling(double fy, double fET) {
    // With fET = 4 * fy the slenderness is 0.5, within 0.6, and the flange side keeps fy. With fET
    // = fy it is 1, mu is 0.35 * 0.4 = 0.14, and fT governs.
    const double lambdaT = std::sqrt(fy / fET);
    const float mu = 0.35F * single(lambdaT - 0.6F);
    float fT = 0;
    if (!BCKSTR(single(fy), mu, single(lambdaT), single(lambdaT), 0.6F, fT)) return {fET, lambdaT, 0, 0};
    return {fET, lambdaT, fT, lambdaT <= 0.6F ? fy : fT};
}

std::optional<ColumnBuckling> HKVCOL(double fy, double fr, double E, const Section& e, double lk) {
    if (!all_positive({e.A, e.I, lk})) return {};
    ColumnBuckling out;
    out.fE = euler_stress(E, e, lk);
    out.lambdap = std::sqrt(fy / out.fE);
    out.lambdat = std::sqrt(fr / out.fE);
    // The farther the plate lies from the neutral axis, the larger the imperfection: zp / i = 0.5
    // at a slenderness of 1.2 gives (0.34 + 0.04) * 1.0 = 0.38.
    const double mup = (0.34F + 0.08F * e.zp / e.i) * (out.lambdap - 0.2F);
    const double mut = (0.34F + 0.08F * e.zt / e.i) * (out.lambdat - 0.2F);
    float fKp = 0;
    float fKt = 0;
    if (!BCKSTR(single(fy), single(mup), single(out.lambdap), single(out.lambdap), 0.2F, fKp)) return {};
    if (!BCKSTR(single(fr), single(mut), single(out.lambdat), single(out.lambdat), 0.2F, fKt)) return {};
    out.fKp = fKp, out.fKt = fKt;
    return out;
}

void set_moments(MemberForces& f, const Moments& given, double l, double qsdpr, double qsdop, double q0) {
    const double l2 = square(l);
    // Over the whole length: lateral supports do not carry the pressure, and close ones would leave hardly any moment.
    f.Mq = qsdpr * l2 / 8, f.Mo = qsdop * l2 / 8;
    if (!given.replace_pressure) {
        // These are the moments of a beam clamped at both ends: a line load of 14000 over 3.2
        // gives 11947 at the ends and half of that at midspan.
        f.M1 = qsdpr * l2 / 12, f.M2 = qsdpr * l2 / 24;
        f.M3 = qsdop * l2 / 12, f.M4 = qsdop * l2 / 24;
    }
    // A given moment may bend the member to either side.
    const double end = std::max(given.end1.size(), given.end2.size());
    const double mid = given.mid.size();
    // The larger end moment stands for both ends, and the maximum keeps it from lowering what the
    // pressure gives. A given moment of 0 counts as none unless it replaces the pressure.
    if (given.replace_pressure || end > 0)
        for (double* M : {&f.M1, &f.M3}) *M = std::max(*M, end + q0 * l2 / 12);
    if (given.replace_pressure || mid > 0) {
        for (double* M : {&f.M2, &f.M4}) *M = std::max(*M, mid + q0 * l2 / 24);
        for (double* M : {&f.Mq, &f.Mo}) *M = std::max(*M, mid + q0 * l2 / 8);
    }
}

std::array<double, 8> HKVIEQ(const MemberForces& f, double z) {
    std::array<double, 8> eq{};
    // Deflection under the axial force magnifies bending: at N = Ne / 2 this is 0.5 and doubles
    // the bending terms. At N = Ne it is 0, and beyond that it changes sign.
    const double g = 1 - f.N / f.Ne;
    const double A = f.N / f.Nktrd + f.u;
    const double B = f.N / f.Nkprd + f.u;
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
        // The sign of the net moment decides which side it compresses, so only one pair of
        // equations applies and the other stays 0.
        if (opposite >= Nz) {
            eq[6] = A + F / (f.Mt2rd * g);
            eq[7] = B1 + F / Up;
        } else {
            eq[4] = A1 - F / Us;
            eq[5] = B - F / Up;
        }
        return eq;
    }
    // Suction swaps the two sides, so the end and midspan moments trade places.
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

namespace {

constexpr int steps = 100; ///< in which the working point is searched

/// The steps among which is the lowest of all maxima of the equations. They are linear in the working point, so their
/// maximum falls to one place and rises behind it.
template <typename At>
std::pair<int, int> steps_near_lowest(At at) {
    const auto begin = at(0);
    const auto end = at(steps);
    const auto finite = [](double x) { return std::isfinite(x); };
    if (!std::ranges::all_of(begin, finite) || !std::ranges::all_of(end, finite))
        return {0, steps}; // a resistance is 0
    const auto estimate = [&](int k) {
        double largest = begin[0] + (end[0] - begin[0]) * k / steps;
        for (std::size_t i = 1; i < begin.size(); ++i)
            largest = std::max(largest, begin[i] + (end[i] - begin[i]) * k / steps);
        return largest;
    };
    // The halving finds the first step after which the maximum no longer falls. It relies on the
    // single valley, and on estimates drawn from the two ends alone.
    int low = 0;
    int high = steps;
    while (low < high) {
        const int middle = (low + high) / 2;
        if (estimate(middle + 1) < estimate(middle))
            low = middle + 1;
        else
            high = middle;
    }
    // Rounding may move the lowest one to a neighbour that is as good.
    const double lowest = estimate(low);
    const auto as_good = [&](int k) { return !(estimate(k) > lowest + 1e-9 * (1 + std::abs(lowest))); };
    while (low > 0 && as_good(low - 1)) --low;
    while (high < steps && as_good(high + 1)) ++high;
    return {low, high};
}

WorkingPoint best_working_point(const MemberForces& f, const Section& e, double t1, double t2) {
    if (f.sniped) {
        const auto eq = HKVIEQ(f, e.zp);
        // The first two equations are not filled for sniped ends. An unused pair among the last
        // four stays 0, so the result is not negative.
        const double UCint = *std::max_element(eq.begin() + 2, eq.end());
        return {UCint, e.zp, UCint == eq[6] ? 3 : UCint == eq[7] ? 4 : UCint == eq[4] ? 1 : 2};
    }
    const double last = e.zp + std::max(t1, t2) / 2;
    const double step = (e.zt + last) / steps;
    const auto at = [&](int k) { return HKVIEQ(f, -e.zt + k * step); };
    const auto [first_step, last_step] = steps_near_lowest(at);
    // If no point stays below 1000, as with infinite equations, this start value is returned and
    // the member counts as failed.
    WorkingPoint best{1000, 0, 0};
    for (int k = first_step; k <= last_step; ++k) {
        const auto eq = at(k);
        const auto largest = std::max_element(eq.begin(), eq.end());
        if (*largest < best.UCint) {
            const bool all_equal = *std::min_element(eq.begin(), eq.end()) == *largest;
            best = {*largest, -e.zt + k * step, all_equal ? 0 : static_cast<int>(largest - eq.begin()) + 1};
        }
    }
    return best;
}

} // namespace

WorkingPoint HKVZST(const MemberForces& f, const Section& e, double t1, double t2) {
    WorkingPoint point = best_working_point(f, e, t1, t2);
    // From the Euler force on the equations turn round, and more force would make a failed member good.
    if (f.N >= f.Ne) point.UCint = std::max(point.UCint, f.N / f.Ne);
    // Under tension they would pass slender members that yield.
    if (f.pull >= 1) point.UCint = std::max(point.UCint, f.pull);
    return point;
}

LocalBuckling HKVLBK(ProfileKind kind, const Profile& p, double fy, double E) {
    // The factor 210000 / E also turns fy into MPa: 355 MPa with E = 2.1e11 gives sqrt(235 / 355)
    // = 0.814, and a web of 0.235 by 0.012 then uses 0.573.
    const double epsilon = std::sqrt(235 / (fy * 210000 / E));
    LocalBuckling out;
    out.UCweb = p.hw / (42 * p.tw * epsilon);
    if (kind == ProfileKind::flat_bar) return out;
    // A box flange spans between its webs, so half the clear width less a counts; otherwise it is
    // the longer outstand, lengthened by the offset to either side.
    const double c = kind == ProfileKind::box ? (p.bf - 2.0 * p.tw - p.a) / 2 : (p.bf - p.tw) / 2.0 + std::abs(p.ef);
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

} // namespace quav::hkv
