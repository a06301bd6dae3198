#include "graphics/drivers/shared/numbers.h"

#include <algorithm>
#include <array>
#include <cmath>

// The digits come out of single-precision steps, which now and then leave the last one below its decimal rounding.
// Plot files are compared digit by digit, so the steps stay as they are.

namespace quav {

namespace {

/// The magnitude with half of the last decimal, at most a number far outside every page; also when it is none.
float rounded(float value, float half) {
    constexpr float largest = 1e9F;
    return std::min(largest, std::abs(value) + half);
}

} // namespace

std::string plain_real(float value, int decimals) {
    constexpr std::array<float, 4> half = {0.5F, 0.05F, 0.005F, 0.0005F};
    const float magnitude = rounded(value, half[static_cast<std::size_t>(decimals)]);
    const int whole = static_cast<int>(magnitude);
    float fraction = magnitude - static_cast<float>(whole);
    std::string digits = ".";
    for (int i = 0; i < decimals; ++i) {
        fraction *= 10;
        const int digit = static_cast<int>(fraction);
        fraction -= static_cast<float>(digit);
        digits += static_cast<char>('0' + digit);
    }
    digits.erase(digits.find_last_not_of(".0") + 1);
    return (value < 0 ? "-" : "") + std::to_string(whole) + digits;
}

std::string plotter_real(float value) {
    const float magnitude = rounded(value, 0.0005F);
    const int whole = static_cast<int>(magnitude);
    const int thousandths = static_cast<int>((magnitude - static_cast<float>(whole)) * 1000);
    std::string text = value < 0 ? "-" : "";
    if (whole > 0) text += std::to_string(whole);
    text += '.';
    text += static_cast<char>('0' + thousandths / 100);
    if (thousandths % 100 != 0) text += static_cast<char>('0' + thousandths % 100 / 10);
    if (thousandths % 10 != 0) text += static_cast<char>('0' + thousandths % 10);
    return text;
}

} // namespace quav
