#pragma once
#include "codecheck/resultlist.h"
#include "codecheck/stresses.h"

#include <optional>

// The HKV check of a plate, and what the stiffener and girder checks share with it. Compression is negative.

namespace quav::hkv {

struct Material {
    double fy = 0;
    double E = 0;
    double ny = 0;
    double gammaM = 0;
};

struct PlateInput {
    double lx = 0; ///< length, in x
    double ly = 0; ///< width, in y
    double t = 0;
    Material material;
    double sigx1 = 0, sigx2 = 0; ///< at the two long edges
    double sigy1 = 0, sigy2 = 0; ///< at the two ends
    double tau = 0;
    double p = 0; ///< lateral pressure
};

/// The values of a checked plate.
struct PlateResults {
    double UCmax, UClat, UCpbx, UCpby, UCpbt, UCxys;
    double sigx1, sigx2, sigy1, sigy2, tauxy;
    double Platrd, Sxrd, Fcrx, Syr, Syrd, Lambaw, Taurdw, Taurdxys;

    static std::span<const NamedResult<PlateResults>> list();
};

/// Checks a plate against buckling, yield and lateral pressure. No value: it has dimensions or strengths that no plate
/// has.
std::optional<PlateResults> HKVPLTC(const PlateInput& input);

/// Design stress of a longitudinal stress that varies across the width `s` of a plate of length `l`.
double HKVSXD(double sig1, double sig2, double l, double s);

struct TransverseResistance {
    double design = 0; ///< design stress
    double Syr = 0, Syrd = 0;
};
/// Transverse buckling of a plate of width `s` and length `l` under the lateral pressure `p`, which may leave it no
/// resistance.
TransverseResistance HKVSYR(double s, double l, double t, double fy, double gammaM, double E, double sigy1,
                            double sigy2, double p);

} // namespace quav::hkv
