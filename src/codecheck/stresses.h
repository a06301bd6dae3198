#pragma once
#include <array>
#include <initializer_list>

// What the checks of every code ask of stresses and usage factors. Compression is negative.

namespace quav {

/// A longitudinal and a transverse stress at the same place.
template <typename Real>
struct StressPoint {
    Real sigx, sigy;
};

/// The stresses at the four corners of a plate and in its middle.
template <typename Real>
constexpr std::array<StressPoint<Real>, 5> stress_points(Real sigx1, Real sigx2, Real sigy1, Real sigy2) {
    return {
        {{sigx1, sigy1}, {sigx1, sigy2}, {sigx2, sigy2}, {sigx2, sigy1}, {(sigx1 + sigx2) / 2, (sigy1 + sigy2) / 2}}};
}

/// A stress, or 0 when it is nothing beside another one: rounding makes a little compression of none, and compression
/// may switch a check to other formulas.
template <typename Real>
constexpr Real without_rounding(Real sig, Real beside) {
    const auto size = [](Real x) { return x < 0 ? -x : x; };
    return size(sig) < static_cast<Real>(1e-5) * size(beside) ? 0 : sig;
}

/// Usage of the yield stress: the largest equivalent stress of the corners and the middle over fy, squared.
double yield_usage(double fy, double sigx1, double sigx2, double sigy1, double sigy2, double tau);

/// "OK-" for a usage factor below 1, else "**-".
const char* status_prefix(double UCmax);

/// Whether all are numbers above 0. Dimensions and strengths must be, so that no formula has to ask.
bool all_positive(std::initializer_list<double> values);

/// The limit states that a user has checked; the usage factors of the others are 0.
struct LimitStates {
    bool serviceability = true;
    bool ultimate = true;
};

} // namespace quav
