#pragma once
#include "codecheck/hkv/member.h"

// The HKV check of a stiffener with its plating.

namespace quav::hkv {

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

/// The values of a checked stiffener.
struct StiffenerResults {
    double UCmax, UCpy1, UCpy2, UCint, z, IntEq, UCshr, UCshr05, UCweb, UCfla;
    double sigx, sigy1, sigy2, tauxy;
    double se1, se2, Cxs1, Cys1, Cxs2, Cys2;
    double Ae, zt, zp, Iz, Ie, ie, Wep, Wes;
    double fE, lk, Ctors, fET, fT, lambdaT, fKp, fKs, lambdap, lambdas;
    double taucrg, taucrl, Nsd, qsdpr, qsdop, Vrd, Vsd;
    double ksp1, ksp2, sigyrd1, sigyrd2, taurdy1, taurdy2, taurd;
    double Nrd, Nksrd, NkpRd, Ms1rd, Ms2rd, Mstrd, Mprd, Ne;

    static std::span<const NamedResult<StiffenerResults>> list();
};

/// Checks a stiffener against buckling, yield, shear and lateral load. No value: it has dimensions or strengths that no
/// stiffener has.
std::optional<MemberCheck<StiffenerResults>> HKVSTFC(const StiffenerInput& input);

} // namespace quav::hkv
