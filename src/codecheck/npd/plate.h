#pragma once
#include "codecheck/resultlist.h"
#include "codecheck/stresses.h"

#include <optional>
#include <string>

// The NPD check of a plate. All NPD formulas are in single precision. Compression is negative.

namespace quav::npd {

struct Material {
    float fy = 0, E = 0, ny = 0;
    float gammam = 1; ///< material coefficient of the resultcase's limit state
};

struct PlateInput {
    float lx = 0; ///< length, in x
    float ly = 0; ///< width, in y
    float t = 0;
    Material material;
    float sigx1 = 0, sigx2 = 0; ///< at the two long edges
    float sigy1 = 0, sigy2 = 0; ///< at the two ends
    float tau = 0;
    float p = 0; ///< lateral pressure
    LimitStates limit_states;
};

/// The values of a checked plate, as its result record keeps them.
struct PlateResults {
    float UCmax = 0, UCpbs = 0, UCpbu = 0, UCplat = 0, gammam = 0;
    float sigx1 = 0, sigx2 = 0, sigy1 = 0, sigy2 = 0, tauxy = 0;
    float sigex = 0, sigey = 0, taue = 0, kx = 0, ky = 0, ktau = 0;
    float VonMise = 0, lambda = 0, sigke = 0, sigku = 0, sigked = 0, sigkud = 0, platd = 0;

    static std::span<const NamedResult<PlateResults>> list();
};

struct PlateCheck {
    PlateResults results;
    std::string CCstat; ///< "OK-" or "**-", then "PB" for buckling or "PY" for yield under pressure
};

/// Checks a plate. No value: it has no stress in its plane, or dimensions or strengths that no plate has.
std::optional<PlateCheck> NPDPLTC(const PlateInput& input);

/// Ratio of the smaller to the larger compression of two edges; 1 where neither is compressed.
float stress_ratio(float sig1, float sig2);

} // namespace quav::npd
