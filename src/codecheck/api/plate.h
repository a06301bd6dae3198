#pragma once
#include "codecheck/api/formulas.h"
#include "codecheck/resultlist.h"
#include "codecheck/stresses.h"

#include <algorithm>
#include <limits>
#include <optional>
#include <string>

// The API check of a plate, and the steps of it that the other API checks and the NPD checks use.

namespace quav::api {

struct PlateInput {
    float lx = 0; ///< length, in x
    float ly = 0; ///< width, in y
    float t = 0;
    bool clamped = false;            ///< plate type 1
    bool stiffener_fails = false;    ///< stiffener failure parameter
    bool clamped_deflection = false; ///< deformation parameter 1
    std::optional<float> wa;         ///< maximum allowable elastic deformation
    std::optional<float> wp;         ///< maximum allowable plastic deformation
    Material material;
    float sigx1 = 0, sigx2 = 0; ///< at the two long edges
    float sigy1 = 0, sigy2 = 0; ///< at the two ends
    float tau = 0;
    float p = 0;                         ///< lateral pressure
    std::optional<float> deflection;     ///< given with the loads
    std::optional<float> bending_stress; ///< given with the loads
    SafetyFactors factors;
    LimitStates limit_states;
};

/// The values of a checked plate, as its result record keeps them.
struct PlateResults {
    float UCmax = 0, UCinplS = 0, UCinplU = 0, UCWeWa = 0, UCstrsS = 0, UCplatU = 0;
    float FSSLS = 0, FSULS = 0, sigx1 = 0, sigx2 = 0, sigy1 = 0, sigy2 = 0, tauxy = 0;
    float fxe = 0, fye = 0, taue = 0, kx = 0, ky = 0, ktau = 0, feqb = 0;
    float fxs = 0, fys = 0, fxys = 0, beta = 0, fxu = 0, fyu = 0, fxyu = 0;
    float We = 0, Wa = 0, fxb = 0, fyb = 0, feqt = 0, feqc = 0, platu = 0, Wp = 0;

    static std::span<const NamedResult<PlateResults>> list();
};

struct PlateCheck {
    PlateResults results;
    std::string CCstat; ///< "OK-" or "**-", then "PB" for buckling or "PY" for yield
};

/// Checks a plate in both limit states. No value: it has dimensions or strengths that no plate has.
std::optional<PlateCheck> APIPLTC(const PlateInput& input);

struct BucklingCoefficients {
    float kx = 0, ky = 0, ks = 0;
};
BucklingCoefficients APIKCF(float a, float b);

/// Largest Poisson's ratio that the plate formulas take.
constexpr float largest_ny = 0.999F;

/// Elastic buckling stress of a plate a x b with the coefficient k.
float APIFEL(float k, float E, float ny, float a, float b, float t);

/// Stresses in x and y at which a plate buckles, both rising in proportion, and the equivalent stress of the two.
struct BiaxialBuckling {
    float Fx = 0, Fy = 0, Fe = 0;
};

/// The largest ratio of a panel's sides; a longer plate buckles like one of this ratio.
constexpr float most_aspect = 500;

/// One pattern of half-waves, m along x and n along y: its stiffness, and what the stresses in x and y count in it.
struct Mode {
    float stiffness, x, y;
};
/// The most half-waves along a side that is `a` times as long as the other.
constexpr int half_waves(float a) {
    return static_cast<int>(a + 1);
}
/// Tries the patterns of up to M half-waves along x and N along y; `mode` answers for m and n. Two stresses that buckle
/// nothing give the values of the same compression.
template <typename ModeOf>
BiaxialBuckling first_to_buckle(int M, int N, float sigx, float sigy, ModeOf mode) {
    if (sigx >= 0 && sigy >= 0) sigx = -sigx, sigy = -sigy;
    if (sigx == 0 && sigy == 0) sigx = sigy = -1;
    constexpr float none = std::numeric_limits<float>::max();
    float f = none; // factor on both stresses
    for (int m = 1; m <= M; ++m)
        for (int n = 1; n <= N; ++n) {
            const Mode k = mode(static_cast<float>(m), static_cast<float>(n));
            const float q = -(sigx * k.x + sigy * k.y);
            if (q > 0) f = std::min(f, k.stiffness / q);
        }
    if (f == none) f = 1e9F;
    return {0 - f * sigx, 0 - f * sigy, f * von_mises(sigx, sigy)};
}
BiaxialBuckling APIBIX(float a, float b, float t, float D, float sigx, float sigy);

/// Elastic buckling stresses: in x alone, in y alone, in shear.
struct ElasticStresses {
    float Fxe = 0, Fye = 0, Fte = 0;
};
struct Resistances {
    float Fx = 0, Fy = 0, Ft = 0;
};
/// Corrects elastic buckling stresses for yielding.
Resistances APIINE(float a, float b, float fy, float fp, const ElasticStresses& e, const BiaxialBuckling& biaxial);

struct UltimateStrengths {
    float beta = 0;
    Resistances F;
};
UltimateStrengths APIULT(float a, float b, float t, bool stiffener_fails, float fy, float E, float Ftcr);

/// Usage of the resistances in x, y and shear, serviceability limit state.
float APISLS(const Material& material, float sigx, float sigy, float tau, const Resistances& F, float Fe, float FS);

} // namespace quav::api
