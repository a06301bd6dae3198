#pragma once
#include "codecheck/api/formulas.h"
#include "codecheck/profiles.h"
#include "codecheck/resultlist.h"
#include "codecheck/stresses.h"

#include <optional>
#include <string>

// The API checks of whole panels: plate fields with stiffeners along x, and with girders along y too.

namespace quav::api {

struct StiffenedPanelInput {
    float Lx = 0, Ly = 0;
    float lya = 0; ///< spacing of the stiffeners
    float t = 0;
    Profile stiffener;
    Material material;
    float sigx = 0; ///< mean stress, the stiffeners spread out over the panel
    SafetyFactors factors;
    LimitStates limit_states;
};

/// The values of a checked panel with stiffeners alone, as its result record keeps them.
struct StiffenedPanelResults {
    float UCmax = 0, UCubucU = 0, FSSLS = 0, FSULS = 0, sigx = 0, lambda = 0, fu = 0;

    static std::span<const NamedResult<StiffenedPanelResults>> list();
};

struct GriddedPanelInput : StiffenedPanelInput {
    float lxa = 0; ///< spacing of the girders
    Profile girder;
    float sigy = 0, tauxy = 0;
    float p = 0; ///< lateral pressure
};

/// The values of a checked panel with stiffeners and girders, as its result record keeps them.
struct GriddedPanelResults {
    float UCmax = 0, UCinplS = 0, UCWeWa = 0, UCpstrS = 0, UCsstrS = 0, UCgstrS = 0, UCulatU = 0;
    float FSSLS = 0, FSULS = 0, sigx = 0, sigy = 0, tauxy = 0;
    float fxse = 0, fyse = 0, Kx = 0, Ky = 0, eta = 0, betax = 0, betay = 0, Sxe = 0, Sye = 0;
    float tx = 0, ty = 0, Ix = 0, Iy = 0, Ipx = 0, Ipy = 0, feqb = 0, fxs = 0, fys = 0;
    float We = 0, Wa = 0, delta = 0, fxbp = 0, fybp = 0, fxbs = 0, fybs = 0, Platu = 0, Rc = 0, pc = 0;

    static std::span<const NamedResult<GriddedPanelResults>> list();
};

template <typename Results>
struct PanelCheck {
    Results results;
    std::string CCstat; ///< "OK-" or "**-", then "OPBU" for buckling in the plane or "OPBE"
};

/// Checks a panel with stiffeners alone. No value: it has dimensions or strengths that no panel has, or nothing is to
/// be checked.
std::optional<PanelCheck<StiffenedPanelResults>> APIUSPC(const StiffenedPanelInput& input);
/// Checks a panel with stiffeners and girders.
std::optional<PanelCheck<GriddedPanelResults>> APIOSPC(const GriddedPanelInput& input);

} // namespace quav::api
