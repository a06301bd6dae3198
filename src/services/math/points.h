#pragma once
#include <array>
#include <cmath>

// Points and vectors in space as values. Lines and planes are in geometry.h.

namespace quav {

using Vector3 = std::array<float, 3>;

constexpr Vector3 operator+(const Vector3& a, const Vector3& b) {
    return {a[0] + b[0], a[1] + b[1], a[2] + b[2]};
}
constexpr Vector3 operator-(const Vector3& a, const Vector3& b) {
    return {a[0] - b[0], a[1] - b[1], a[2] - b[2]};
}
constexpr Vector3 operator-(const Vector3& a) {
    return {-a[0], -a[1], -a[2]};
}
constexpr Vector3 operator*(float s, const Vector3& a) {
    return {s * a[0], s * a[1], s * a[2]};
}
constexpr float dot(const Vector3& a, const Vector3& b) {
    return a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
}
constexpr Vector3 cross(const Vector3& a, const Vector3& b) {
    return {a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
}
inline float length(const Vector3& a) {
    return std::sqrt(dot(a, a));
}
/// A vector of length 1 in the same direction; zeros stay zeros.
inline Vector3 unit(const Vector3& a) {
    const float l = length(a);
    return l > 0 ? (1 / l) * a : a;
}

} // namespace quav
