/*
 * Draws texts in the picture and keeps them within its edges. move_into_picture turns a model
 * point into fractions of the window, has place_for_text shift them until the text fits, and
 * converts back.
 */
#include "display/texts.h"

#include "graphics/kernel/graphics.h"

#include <algorithm>
#include <array>

namespace quav {

namespace {

std::string without_blanks_at_line_ends(TextIn text) {
    std::string shown = text.str();
    // Removes one blank each time and searches again, so several blanks before a *N all go and do
    // not add to the measured width.
    for (std::size_t at = shown.find(" *N"); at != std::string::npos; at = shown.find(" *N")) shown.erase(at, 1);
    return shown;
}

} // namespace

void PLTTXT(TextIn text) {
    std::array<float, 16> now{};
    SAVTRN(now);
    // Entries 12 to 14 hold the shift of the current transformation. Only that is kept, so the
    // text stands at the current origin without its rotation or scale.
    const float x = now[12];
    const float y = now[13];
    const float z = now[14];
    BGNTRN();
    IDEN();
    XLAT3(x, y, z);
    CHARC(text);
    XLAT3(-x, -y, -z);
    ENDTRN();
}

std::string as_written(TextIn text) {
    std::string written;
    for (const char c : text.view()) written.append(c == '*' ? 2 : 1, c);
    return written;
}

PicturePlace place_for_text(TextIn text, PicturePlace wanted) {
    constexpr float gap = 0.01F; // to the edges
    float width = 0;
    int lines = 0;
    std::array<float, 4> sizes{}; // from letter to letter, from line to line, and the parts that a letter takes
    DATCXC(without_blanks_at_line_ends(text), width, lines);
    DATCHR({}, 0, sizes, 4);
    std::array<float, 6> window{};
    DATWIN(window);
    const float side = window[1] - window[0];
    const float pitch = sizes[1] / side;
    const float letter = pitch * sizes[3];
    // Room under the first line: with 3 lines, a pitch of 0.04 and letters of 0.02 it is 0.085, so
    // y is at least 0.095.
    const float below = static_cast<float>(lines - 1) * pitch + letter / 4;
    // The outer max and min decide when a text is too large: it then starts at the left edge and
    // keeps its first line in view.
    return {std::max(std::min(wanted.x, 1 - gap - width / side), gap),
            std::min(std::max(wanted.y, gap + below), 1 - gap - letter)};
}

bool move_into_picture(TextIn text, std::array<float, 3>& point) {
    std::array<float, 6> window{};
    DATWIN(window);
    const float side = window[1] - window[0];
    auto& [x, y, z] = point;
    std::array<float, 3> shown{};
    USRWIN(x, y, z, shown[0], shown[1], shown[2]);
    const PicturePlace wanted = {(shown[0] - window[0]) / side, (shown[1] - window[2]) / side};
    const auto in_picture = [](float part) {
        constexpr float rounding = 0.0001F; // a corner of the model may touch the edge
        return part > -rounding && part < 1 + rounding;
    };
    if (!in_picture(wanted.x) || !in_picture(wanted.y)) return false;
    const PicturePlace place = place_for_text(text, wanted);
    // Converts back only after a shift, so an unmoved point keeps its exact values. The depth is
    // kept, and x, y and z write straight into point.
    if (place != wanted) WINUSR(1, window[0] + place.x * side, window[2] + place.y * side, shown[2], x, y, z);
    return true;
}

} // namespace quav
