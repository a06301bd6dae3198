#pragma once
#include <cmath>
#include <optional>

// The one way from a real to an integer for numbers that come from outside: a file keeps its counts, lengths and
// references as reals, and any of them may be damaged.

namespace quav {

/// The number without its fraction; nothing when no integer can hold it.
inline std::optional<int> truncated_integer(double value) {
    if (!(value > -2147483649.0 && value < 2147483648.0)) return std::nullopt;
    return static_cast<int>(value);
}

/// The nearest integer, halves away from zero.
inline std::optional<int> nearest_integer(double value) {
    if (!(value > -2147483648.5 && value < 2147483647.5)) return std::nullopt;
    int whole = static_cast<int>(value);
    if (const double rest = value - whole; rest >= 0.5)
        ++whole;
    else if (rest <= -0.5)
        --whole;
    return whole;
}

/// The integer that was stored as a real; nothing when the value is further from any than rounding explains.
inline std::optional<int> stored_integer(double value) {
    const auto whole = nearest_integer(value);
    return whole && std::abs(value - *whole) < 0.01 ? whole : std::nullopt;
}

} // namespace quav
