#pragma once
#include <cmath>

// What all formulas of the API checks use. They are in single precision throughout. Compression is negative.

namespace quav::api {

constexpr float pi = 3.1415927F;
constexpr float pi2 = 9.869605F;
constexpr float sqrt3 = 1.7320508F;

constexpr float square(float x) {
    return x * x;
}
constexpr float cube(float x) {
    return x * x * x;
}
inline float root4(float x) {
    return std::sqrt(std::sqrt(x));
}

inline float von_mises(float sigx, float sigy, float tau = 0) {
    return std::sqrt(square(sigx) - sigx * sigy + square(sigy) + 3 * square(tau));
}

struct Material {
    float fy = 0;
    float fp = 0; ///< proportional limit
    float E = 0;
    float ny = 0;
};

/// The safety factors of the resultcase's limit state.
struct SafetyFactors {
    float FSSLS = 1.67F; ///< serviceability checks
    float FSULS = 2;     ///< ultimate checks
};

} // namespace quav::api
