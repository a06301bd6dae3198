#pragma once
#include "services/math/integers.h"

#include <array>
#include <type_traits>
#include <utility>

// An array of the database keeps the values of a struct as reals, whole numbers and codes among them. A list of places
// tells which value stands where.

namespace quav {

/// The way to a value of a T.
template <typename T>
struct ArrayPlace {
    float (*get)(const T&);
    void (*put)(T&, float);
    bool whole; ///< the value is no real
};

constexpr auto& value_along(auto& object) {
    return object;
}
constexpr auto& value_along(auto& object, auto member, auto... further) {
    return value_along(object.*member, further...);
}

/// @param path  a member of T; or a part of T, then a member of the part
template <typename T, auto... path>
inline constexpr ArrayPlace<T> value_at = {
    [](const T& from) { return static_cast<float>(value_along(from, path...)); },
    [](T& to, float value) {
        auto& member = value_along(to, path...);
        using Value = std::remove_reference_t<decltype(member)>;
        if constexpr (std::is_floating_point_v<Value>)
            member = value;
        else
            member = static_cast<Value>(nearest_integer(value).value_or(-1));
    },
    !std::is_floating_point_v<std::remove_cvref_t<decltype(value_along(std::declval<T&>(), path...))>>};

/// The values of an array that holds these members of T.
template <typename T, auto... members>
inline constexpr std::array<ArrayPlace<T>, sizeof...(members)> values_at = {value_at<T, members>...};

} // namespace quav
