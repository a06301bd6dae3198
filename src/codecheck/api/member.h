#pragma once
#include "codecheck/api/formulas.h"
#include "codecheck/loads.h"
#include "codecheck/profiles.h"
#include "codecheck/resultlist.h"

#include <optional>
#include <string>

// The API checks of a stiffener and of a girder. Both are beams with plating on one side, called members here, and
// share their formulas but for the axial force. The symbols are those of the stiffener: its spacing b, its length l.

namespace quav::api {

/// What stiffener and girder have in common.
struct Member {
    float l = 0;          ///< length
    float b1 = 0, b2 = 0; ///< spacing before and after
    float t1 = 0, t2 = 0; ///< plate thickness before and after
    Profile profile;      ///< web and flange; the code knows neither second webs nor eccentric flanges
    int type = 0;         ///< how shear in the plating loads it: 0 not, 1 tension field, 2 its reaction too
    bool fails = false;   ///< failure parameter
    float Lt = 0;         ///< distance between lateral supports
    float k = 1;          ///< buckling length factor
    float m = 12;         ///< bending moment factor
    Material material;
    float sig = 0; ///< axial stress
    float tau = 0; ///< shear stress of the plating
    float p = 0;   ///< lateral pressure
    Moments moments;
    SafetyFactors factors;
};

struct StiffenerInput : Member {
    float sigy1 = 0, sigy2 = 0; ///< transverse stresses
};

struct GirderInput : Member {
    float sigx1 = 0, sigx2 = 0; ///< stresses along the supported stiffeners
    float lya = 0;              ///< average spacing of the supported stiffeners
    Profile stiffener;
};

/// The values of a checked member, as its result record keeps them.
struct MemberResults {
    float UCmax = 0, UCcbU = 0, UCbcbU = 0, UCtfbU = 0, UCpbU = 0;
    float LBpdtw = 0, LBcdtw = 0, LBpbftf = 0, LBcbftf = 0, LBlasup = 0;
    float FSSLS = 0, FSULS = 0, tauxy = 0;
    float beta1 = 0, beta2 = 0, C1 = 0, C2 = 0, be1 = 0, be2 = 0; ///< plating that acts with the member
    float Ae = 0, zs = 0, zp = 0, Iez = 0, re = 0, Wep = 0, Wes = 0;
    float Wpl = 0, J = 0, Cw = 0, Is = 0, Ic = 0;
    float P = 0, Ftw = 0, Fwi = 0, Mbend = 0;
    float lambda = 0, PEe = 0, PFu = 0, Mu = 0, B1 = 0, PTe = 0, PTFe = 0, PTFu = 0, Mup = 0;
    float Rdtw = 0, etapdtw = 0, etacdtw = 0, Rbftf = 0, etapbft = 0, etacbft = 0, RLb = 0, etaL1L2 = 0;
};

struct StiffenerResults : MemberResults {
    float LBsreq = 0, LBsreql = 0;
    float sigx = 0, sigy1 = 0, sigy2 = 0;
    float ms = 0, ks = 0;
    float Fxyu = 0, RIs = 0, RIl = 0, etaIe = 0;

    static std::span<const NamedResult<StiffenerResults>> list();
};

struct GirderResults : MemberResults {
    float sigx1 = 0, sigx2 = 0, sigy = 0;

    static std::span<const NamedResult<GirderResults>> list();
};

template <typename Results>
struct MemberCheck {
    Results results;
    std::string CCstat; ///< "OK-" or "**-" and the criterion that governs
    std::string LBstat; ///< "**-LB" when a part of the profile buckles locally, else blank
};

/// Checks a stiffener. No value: it has dimensions or strengths that no stiffener has.
std::optional<MemberCheck<StiffenerResults>> APISTFC(const StiffenerInput& input);
/// The same for a girder.
std::optional<MemberCheck<GirderResults>> APIGIRC(const GirderInput& input);

/// Bending moment at which a member yields with the plating that acts with it under its axial stress.
float bending_capacity(const Member& member);

} // namespace quav::api
