#pragma once
#include "codecheck/hkv/member.h"

// The HKV check of a girder with its plating and the stiffeners that it supports.

namespace quav::hkv {

struct GirderInput {
    double Ly = 0;           ///< length
    double lx1 = 0, lx2 = 0; ///< spacing before and after
    double t1 = 0, t2 = 0;   ///< plate thickness before and after
    double lya = 0;          ///< average spacing of the stiffeners
    Profile stiffener;       ///< web and flange of the supported stiffeners
    Profile profile;
    double pfy = 0; ///< least yield stress of the attached plates
    bool sniped = false;
    bool fixed_ends = true; ///< end condition code 0
    double Lty = 0;         ///< distance between lateral supports
    double kg = 1;          ///< buckling length factor
    double Lx = 0;          ///< panel width in x
    Material material;
    double sigx1 = 0, sigx2 = 0, sigy = 0, tau = 0;
    double psd = 0; ///< lateral pressure
    Moments moments;
    bool method2 = false;
    Variant variant = Variant::hkv;
};

/// The values of a checked girder.
struct GirderResults {
    double UCmax, UCint, Z, IntEq, UCshr, UCshr05, UCweb, UCfla;
    double sigx1, sigx2, sigy, tauxy;
    double le1, le2, Cxg1, Cyg1, Ctau1, Cxg2, Cyg2, Ctau2;
    double Ae, zt, zp, Iz, Ie, ie, Wep, Weg;
    double fE, ks, fET, fT, lambdaT, fKp, fKg, lambdap, lambdag, fr04, fr08;
    double taucrg, taucrl, Nysd, qsdpr, qsdop, Vrd, Vsd, M1sd, M2sd;
    double Nrd, Nkgrd, Nkprd, Mg1rd, Mg2rd, Mgrd, Mprd, Ne;

    static std::span<const NamedResult<GirderResults>> list();
};

/// Checks a girder against buckling, yield, shear and lateral load. No value: it has dimensions or strengths that no
/// girder has.
std::optional<MemberCheck<GirderResults>> HKVGIRC(const GirderInput& input);

} // namespace quav::hkv
