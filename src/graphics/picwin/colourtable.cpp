#include "graphics/picwin/colourtable.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/colours.h"

#include <array>

namespace quav {

namespace {

struct NamedColour {
    float hue; // in degrees
    float lightness;
    float saturation;
};

// Logical colours from 1 on: three shades each of violet, blue, green, yellow, orange and red, then white, middle grey,
// black, and three greys.
constexpr std::array<NamedColour, 24> colours = {{
    {310, 0.3F, 1}, {310, 0.5F, 1},  {310, 0.7F, 1}, {200, 0.3F, 1}, {200, 0.5F, 1}, {200, 0.7F, 1},
    {120, 0.3F, 1}, {120, 0.5F, 1},  {120, 0.7F, 1}, {60, 0.3F, 1},  {60, 0.5F, 1},  {60, 0.7F, 1},
    {30, 0.3F, 1},  {30, 0.5F, 1},   {30, 0.7F, 1},  {0, 0.3F, 1},   {0, 0.5F, 1},   {0, 0.7F, 1},
    {0, 1, 0},      {0, 0.4F, 0.5F}, {0, 0, 0},      {0, 0.5F, 0},   {0, 0.75F, 0},  {0, 0.94F, 0},
}};

constexpr int white = 19;
constexpr int black = 21;
// The first entries are the device's own, and then come the program's blue and green.
constexpr int program_blue = 16;
constexpr int program_green = 17;

} // namespace

int COLIDX(int colour) {
    if (colour == white) return 1;
    if (colour == black) return 0;
    return colour == 20 ? 36 : colour + program_green;
}

void SELCOL(int colour) {
    COTIND(COLIDX(colour));
}

void ICLTAB() {
    for (int colour = 1; colour <= static_cast<int>(colours.size()); ++colour) {
        if (colour == white || colour == black) continue;
        const auto& [hue, lightness, saturation] = colours[static_cast<std::size_t>(colour - 1)];
        COTHLS(COLIDX(colour), std::array{hue}, std::array{lightness}, std::array{saturation}, 1);
    }
    DEFCLR(program_blue, program_green);
}

} // namespace quav
