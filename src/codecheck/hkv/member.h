#pragma once
#include "codecheck/hkv/plate.h"
#include "codecheck/loads.h"
#include "codecheck/profiles.h"

#include <algorithm>
#include <array>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>

// What the HKV checks of stiffeners and girders share: both are beams with plating on one side, called members here.

namespace quav::hkv {

constexpr double pi2 = 9.869604950382893; ///< square of the single-precision pi
constexpr double pi2_torsion = 9.869605F; ///< the same, rounded to single precision

/// The design code of a check: only plain HKV lets the usage of half the shear resistance enter the maximum.
enum class Variant { hkv, without_UCshr05 };

/// What a check of a stiffener or girder answers.
template <typename Results>
struct MemberCheck {
    Results results{};
    std::string CCstat;   ///< "OK-" or "**-" and the criterion that governs
    std::string LBstat;   ///< the same for local buckling
    bool reduced = false; ///< the web carries shear alone: section modulus and effective area are without it
};

/// Whether a profile has a web, and no dimension below 0.
bool is_sound(const Profile& profile);

/// A section with its effective plating, in double precision.
struct Section {
    double A = 0, zt = 0, zp = 0, I = 0, i = 0, Wp = 0, Wt = 0;
};
/// The section of a profile with plating; the modulus on the plate side stays finite when the neutral axis lies in
/// the plate.
Section effective_section(const Plating& plating, const Profile& profile, double Aw, double Af);

/// Euler stress of a section for the buckling length `lk`.
double euler_stress(double E, const Section& section, double lk);

struct TorsionalBuckling {
    double fET = 0, lambdaT = 0, fT = 0;
    double fr = 0; ///< strength of the flange side: yield as long as torsion does not govern
};
/// Torsional buckling of a profile with the elastic buckling stress `fET`.
TorsionalBuckling torsional_buckling(double fy, double fET);

struct ColumnBuckling {
    double fE = 0, lambdap = 0, lambdat = 0, fKp = 0, fKt = 0;
};
/// Column buckling on the plate side, of strength fy, and on the flange side, of strength fr. No value: the buckling
/// length is not above 0, or the section is none that can buckle.
std::optional<ColumnBuckling> HKVCOL(double fy, double fr, double E, const Section& section, double lk);

/// Resistances and moments of the interaction of axial force and bending. N is compression positive.
struct MemberForces {
    bool sniped = false;
    double psd = 0;
    double N = 0, Ne = 0, u = 0;
    double pull = 0;                       ///< tension along the member over its yield stress
    double Nrd = 0, Nktrd = 0, Nkprd = 0;  ///< axial: yield, buckling on the flange side and plate side
    double Mt1rd = 0, Mt2rd = 0, Mtrd = 0; ///< bending, flange side: at the ends, at midspan, yield
    double Mprd = 0;                       ///< bending, plate side
    double M1 = 0, M2 = 0, M3 = 0, M4 = 0; ///< end and midspan moment, pressure side and opposite side
    double Mq = 0, Mo = 0;                 ///< midspan moments of a member with sniped ends, on the two sides
};
/// Sets the moments of a member of length `l`: those of the line loads, and in their place or beside them the given
/// ones with that of q0, the part of the line loads that no pressure causes.
void set_moments(MemberForces& forces, const Moments& given, double l, double qsdpr, double qsdop, double q0);

struct WorkingPoint {
    double UCint = 0, z = 0;
    int IntEq = 0;
};
/// The eight interaction equations at the working point `z`.
std::array<double, 8> HKVIEQ(const MemberForces& forces, double z);
/// Finds the working point of the axial force that gives the lowest usage.
WorkingPoint HKVZST(const MemberForces& forces, const Section& section, double t1, double t2);

struct LocalBuckling {
    double UCweb = 0, UCfla = 0;
};
/// Slenderness of web and flange over their limits.
LocalBuckling HKVLBK(ProfileKind kind, const Profile& profile, double fy, double E);

/// "SIF1", "PIF2", "SIF3" or "PIF4": which interaction equation governs.
const char* interaction_name(int IntEq);

/// A usage factor that takes part in UCmax, with its name in the status texts.
struct Criterion {
    const char* name;
    double UC;
};
/// Sets UCmax, the largest usage factor, and the texts that name it: the first of the criteria that reaches it. Names
/// that start with "LB" stand for local buckling.
template <typename Results>
void conclude(MemberCheck<Results>& check, std::initializer_list<Criterion> criteria) {
    const Criterion& governing =
        *std::max_element(criteria.begin(), criteria.end(), [](const auto& a, const auto& b) { return a.UC < b.UC; });
    check.results.UCmax = governing.UC;
    const std::string prefix = status_prefix(static_cast<float>(governing.UC)); // as the record keeps it
    check.CCstat = prefix + governing.name;
    check.LBstat = std::string_view(governing.name).starts_with("LB") ? check.CCstat : prefix;
}

} // namespace quav::hkv
