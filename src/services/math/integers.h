#pragma once
#include <cmath>
#include <optional>

// The one way from a real to an integer for numbers that come from outside: a file keeps its counts, lengths and
// references as reals, and any of them may be damaged.

namespace quav {

/// The number without its fraction; nothing when no integer can hold it.
inline std::optional<int> truncated_integer(double value) {
    const double whole = std::trunc(value);
    if (!(whole >= -2147483648.0 && whole <= 2147483647.0)) return std::nullopt;
    return static_cast<int>(whole);
}

/// The nearest integer, halves away from zero.
inline std::optional<int> nearest_integer(double value) {
    return truncated_integer(std::round(value));
}

} // namespace quav
