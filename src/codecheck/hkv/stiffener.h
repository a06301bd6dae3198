#pragma once
#include "codecheck/hkv/plate.h"
#include "codecheck/profiles.h"

#include <optional>
#include <span>
#include <string>

// The HKV check of a stiffener with its plating, and the steps that the girder check shares with it.

namespace quav::hkv {

/// The design code of a check: only plain HKV lets the usage of half the shear resistance enter the maximum.
enum class Variant { hkv, without_UCshr05 };

/// Bending moments of the capacity-model loads; they replace those of the line loads when `given`.
struct Moments {
    bool given = false;
    double end1 = 0, mid = 0, end2 = 0;
};

struct StiffenerInput {
    double lx = 0;           ///< length
    double ly1 = 0, ly2 = 0; ///< spacing before and after
    double t1 = 0, t2 = 0;   ///< plate thickness before and after
    Profile profile;
    double pls = 0; ///< least Young's modulus of the attached plates
    double pfy = 0; ///< least yield stress of the attached plates
    bool sniped = false;
    double Ly = 0;     ///< panel width
    double Ltx = 0;    ///< distance between lateral supports
    double ks0 = 1;    ///< buckling length factor without lateral pressure
    double ksp = 0.6F; ///< buckling length factor with lateral pressure
    Material material;
    double sigx = 0, sigy1 = 0, sigy2 = 0, tau = 0;
    double psd = 0; ///< lateral pressure
    Moments moments;
    bool method2 = false; ///< leaves out the transverse stresses
    bool tension_field = false;
    Variant variant = Variant::hkv;
};

/// The values of a checked stiffener, in the order in which its result record keeps them.
struct StiffenerResults {
    double UCmax, UCpy1, UCpy2, UCint, z, IntEq, UCshr, UCshr05, UCweb, UCfla;
    double sigx, sigy1, sigy2, tauxy;
    double se1, se2, Cxs1, Cys1, Cxs2, Cys2;
    double Ae, zt, zp, Iz, Ie, ie, Wep, Wes;
    double fE, lk, Ctors, fET, fT, lambdaT, fKp, fKs, lambdap, lambdas;
    double taucrg, taucrl, Nsd, qsdpr, qsdop, Vrd, Vsd;
    double ksp1, ksp2, sigyrd1, sigyrd2, taurdy1, taurdy2, taurd;
    double Nrd, Nksrd, NkpRd, Ms1rd, Ms2rd, Mstrd, Mprd, Ne;
};

/// What a check of a stiffener or girder answers.
template <typename Results>
struct MemberCheck {
    Results results{};
    std::string CCstat;   ///< "OK-" or "**-" and the criterion that governs
    std::string LBstat;   ///< the same for local buckling
    bool reduced = false; ///< the web carries shear alone: section modulus and effective area are without it
};

/// Checks a stiffener against buckling, yield, shear and lateral load. No value: refused.
std::optional<MemberCheck<StiffenerResults>> HKVSTFC(const StiffenerInput& input);

// Steps shared with the girder check.

/// A section with its effective plating, in double precision.
struct Section {
    double A = 0, zt = 0, zp = 0, I = 0, i = 0, Wp = 0, Wt = 0;
};
/// The section of a profile with plating; the modulus on the plate side stays finite when the neutral axis lies in
/// the plate.
Section effective_section(const Plating& plating, const Profile& profile, double Aw, double Af);

struct ColumnBuckling {
    double fE = 0, lambdap = 0, lambdat = 0, fKp = 0, fKt = 0;
};
/// Column buckling on the plate side and on the flange side, which torsion may have weakened.
std::optional<ColumnBuckling> HKVCOL(double fy, double E, double zp, double zt, double Ae, double lk, double Ie,
                                     double lambdaT, double fT);

/// Strength of the flange side for a torsional slenderness: yield as long as torsion does not govern.
double torsional_strength(double fy, double lambdaT, double fT);

/// Resistances and moments of the interaction of axial force and bending. N is compression positive.
struct MemberForces {
    bool sniped = false;
    double psd = 0;
    double N = 0, Ne = 0, u = 0;
    double Nrd = 0, Nktrd = 0, Nkprd = 0; ///< axial: yield, buckling on the flange side and plate side
    double Mt1rd = 0, Mt2rd = 0, Mtrd = 0,
           Mprd = 0;                       ///< bending: flange side at the ends, at midspan, yield; plate side
    double M1 = 0, M2 = 0, M3 = 0, M4 = 0; ///< end and midspan moment, pressure side and opposite side
    double Mq = 0, Mo = 0;                 ///< midspan moments of a member with sniped ends, on the two sides
};
/// Sets the moments of a member of length `l`: those of the line loads, or the given ones with that of q0, the part
/// of the line loads that no pressure causes.
void set_moments(MemberForces& forces, const Moments& given, double l, double qsdpr, double qsdop, double q0);

struct WorkingPoint {
    double UCint = 0, z = 0;
    int IntEq = 0;
};
/// The eight interaction equations at the working point `z`.
std::array<double, 8> HKVIEQ(const MemberForces& forces, double z);
/// Finds the working point of the axial force that gives the lowest usage. No value: a resistance is zero.
std::optional<WorkingPoint> HKVZST(const MemberForces& forces, double zt, double zp, double t1, double t2);

struct LocalBuckling {
    double UCweb = 0, UCfla = 0;
};
/// Slenderness of web and flange over their limits.
std::optional<LocalBuckling> HKVLBK(ProfileKind kind, const Profile& profile, double fy, double E);

/// "SIF1", "PIF2", "SIF3" or "PIF4": which interaction equation governs.
const char* interaction_name(int IntEq);

/// A usage factor that takes part in UCmax, with its name in the status texts.
struct Criterion {
    const char* name;
    double UC;
};
struct Verdict {
    double UCmax = 0;
    std::string CCstat, LBstat;
};
/// The largest usage factor, and the texts that name it: the first of the criteria that reaches it. Names that start
/// with "LB" stand for local buckling.
Verdict govern(std::span<const Criterion> criteria);

} // namespace quav::hkv
