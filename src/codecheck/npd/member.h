#pragma once
#include "codecheck/loads.h"
#include "codecheck/npd/plate.h"
#include "codecheck/profiles.h"
#include "codecheck/resultlist.h"

#include <optional>
#include <string>

// The NPD checks of a stiffener and of a girder, beams with plating on one side, called members here. Each is checked
// as a column that fails on its plate side and on its flange side, with the lateral load and without it.

namespace quav::npd {

/// What stiffener and girder have in common.
struct Member {
    float l = 0;          ///< length
    float b1 = 0, b2 = 0; ///< spacing before and after
    float t1 = 0, t2 = 0; ///< plate thickness before and after
    Profile profile;
    Material material;
    float Lt = 0; ///< distance between lateral supports
    float tau = 0;
    float p = 0; ///< lateral pressure
    Moments moments;
};

struct StiffenerInput : Member {
    bool sniped = false;        ///< end condition 1
    float Ly = 0;               ///< panel width
    float ks0 = 1, ms0 = 8;     ///< factors of buckling length and bending moment without lateral load
    float ksp = 0.6F, msp = 16; ///< and with it
    float sigx = 0, sigy1 = 0, sigy2 = 0;
};

struct GirderInput : Member {
    float lya = 0;        ///< average spacing of the supported stiffeners
    Profile stiffener;    ///< one of them
    float kg = 1, mg = 8; ///< factors of buckling length and bending moment
    float sigx1 = 0, sigx2 = 0, sigy = 0;
};

/// The values that both members have, as their result records keep them; `t` stands for the flange side.
struct MemberResults {
    float UCmax = 0, UCcomp = 0, UCtens = 0, LBweb = 0, LBffla = 0, LBbfla = 0, gammam = 0, tauxy = 0;
    float be1 = 0, be2 = 0, Ae = 0, zt = 0, zp = 0, Iez = 0, Iz = 0, ie = 0, Wep = 0, Wet = 0;
    float fe = 0, fTi = 0, lambdaT = 0, fkT = 0, lambda = 0, fk = 0;
    float siga = 0, sigbp = 0, sigbt = 0, Mbend = 0;
    float Rhwtw = 0, etaweb = 0, Rfftf = 0, etaffla = 0, Rbaftf = 0, etabfla = 0;
};

struct StiffenerResults : MemberResults {
    float sigx = 0, sigy1 = 0, sigy2 = 0;
    float beta1 = 0, beta2 = 0, Cx1 = 0, Cx2 = 0, Cy1 = 0, Cy2 = 0, Ctau = 0;
    float ks = 0, ms = 0, sigg = 0, taucrg = 0, taucrl = 0, Nx = 0;

    static std::span<const NamedResult<StiffenerResults>> list();
};

struct GirderResults : MemberResults {
    float sigx1 = 0, sigx2 = 0, sigy = 0;
    float beta = 0, Cx = 0, P0 = 0, Pe = 0;

    static std::span<const NamedResult<GirderResults>> list();
};

template <typename Results>
struct MemberCheck {
    Results results;
    std::string CCstat; ///< "OK-" or "**-" and the failure that governs
    std::string LBstat; ///< "**-" and the side, when a part of the profile buckles locally, else blank
};

/// Checks a stiffener. No value: it has dimensions or strengths that no stiffener has.
std::optional<MemberCheck<StiffenerResults>> NPDSTFC(const StiffenerInput& input);
/// The same for a girder.
std::optional<MemberCheck<GirderResults>> NPDGIRC(const GirderInput& input);

} // namespace quav::npd
