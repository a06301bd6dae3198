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

float direction(float x, float y) {
    const float degrees = std::atan2(y, x) * 57.29578F;
    const float positive = degrees < 0 ? degrees + 360 : degrees;
    return positive > 359.995F ? 0 : positive;
}

std::string arc_instruction(const Point& start, const Point& end, const Point& centre, int direction) {
    constexpr float degrees = 57.29578F;
    Point chord = {end.x - start.x, end.y - start.y, 0};
    if (std::abs(chord.x) < 1 && std::abs(chord.y) < 1) chord = {};
    const auto visible = [](float distance) { return std::abs(distance) < 1 ? 0 : distance; };
    const Point radius = {visible(centre.x - start.x), visible(centre.y - start.y), 0};
    if (radius == Point{}) return "";
    const float along = chord.x * radius.x + chord.y * radius.y;
    const float across = chord.x * radius.y - radius.x * chord.y;
    const float angle = along == 0 ? -90 : std::atan2(across, along) * degrees;
    float sweep = (90 - angle) * 2;
    if (direction == 1 && sweep != 360) sweep -= 360;
    return "AA" + std::to_string(static_cast<int>(centre.x)) + "," + std::to_string(static_cast<int>(centre.y)) + "," +
           plotter_real(sweep) + "," + plotter_real(std::min(5.0F, 8000 / std::hypot(radius.x, radius.y)));
}

} // namespace quav
