#pragma once

// What all formulas of the HKV checks use. They are in double precision, but factors written as single-precision
// literals take part with exactly that value, so that results agree with the ones that engineers have on file.

namespace quav::hkv {

constexpr double sqrt3 = 1.7320508F;
constexpr double no_resistance = 9999; ///< usage factor where the resistance is zero

constexpr double square(double x) {
    return x * x;
}

constexpr double cube(double x) {
    return x * x * x;
}

constexpr float single(double x) {
    return static_cast<float>(x);
}

} // namespace quav::hkv
