#pragma once
#include <array>
#include <optional>

// The HKV check of a plate, and the steps that the stiffener and girder checks share with it. Compression is
// negative. A step that cannot be formed (a dimension of zero, no real root) is refused: it has no value.

namespace quav::hkv {

struct Material {
    double fy = 0;
    double fp = 0; ///< not read by any check of this code
    double E = 0;
    double ny = 0;
    double gammaM = 1.15F;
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

/// The values of a checked plate, in the order in which its result record keeps them.
struct PlateResults {
    double UCmax, UClat, UCpbx, UCpby, UCpbt, UCxys;
    double sigx1, sigx2, sigy1, sigy2, tauxy;
    double Platrd, Sxrd, Fcrx, Syr, Syrd, Lambaw, Taurdw, Taurdxys;
};

/// Checks a plate against buckling, yield and lateral pressure. No value: refused.
std::optional<PlateResults> HKVPLTC(const PlateInput& input);

/// "OK-" for a usage factor below 1, else "**-".
const char* status_prefix(double UCmax);

/// Usage of the yield stress: the largest equivalent stress of the corners and the middle over fy, squared.
double yield_usage(double fy, double sigx1, double sigx2, double sigy1, double sigy2, double tau);

/// Lateral pressure that the plate carries beside its other stresses; 0 where it yields already.
double HKVPLP(double l, double s, double t, double gammaM, double fy, double sigx1, double sigx2, double sigy1,
              double sigy2, double tau);

/// Design stress of a longitudinal stress that varies across the width `s` of a plate of length `l`.
double HKVSXD(double sig1, double sig2, double l, double s);
/// Design stress of a transverse stress that varies along the length `l` of a plate of width `s`.
double HKVSYD(double sig1, double sig2, double s, double l);

struct LongitudinalResistance {
    double design = 0, Sxrd = 0, Fcrx = 0;
};
/// Longitudinal buckling of a plate with a compressed edge.
std::optional<LongitudinalResistance> HKVSXR(double l, double s, double gammaM, double t, double E, double fy,
                                             double sigx1, double sigx2);

struct TransverseResistance {
    double design = 0, Syr = 0, Syrd = 0;
};
/// Transverse buckling of a plate under the lateral pressure `p`.
std::optional<TransverseResistance> HKVSYR(double s, double l, double t, double fy, double gammaM, double E,
                                           double sigy1, double sigy2, double p);

struct ShearResistance {
    double Lambaw = 0, Taurdw = 0;
};
/// Shear buckling of a plate.
std::optional<ShearResistance> HKVTAR(double l, double s, double t, double gammaM, double fy, double E);

struct Interaction {
    double UCxys = 0, Taurdxys = 0;
};
/// Longitudinal, transverse and shear stress acting together.
std::optional<Interaction> HKVBIA(double l, double s, double t, double gammaM, double fy, double sigx1, double sigx2,
                                  double sigy1, double sigy2, double tau, double Sxrd, double Syrd, double Taurdw,
                                  double Lambaw);

} // namespace quav::hkv
