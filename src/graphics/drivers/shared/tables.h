#pragma once
#include "graphics/kernel/device.h"

#include <array>
#include <span>
#include <string>
#include <string_view>

namespace quav {

/// The colours that a device begins with, on white paper.
inline constexpr std::array<Rgb, 16> first_colours = {{{255, 255, 255},
                                                       {0, 0, 0},
                                                       {255, 0, 0},
                                                       {0, 255, 0},
                                                       {0, 0, 255},
                                                       {0, 255, 255},
                                                       {255, 0, 255},
                                                       {255, 255, 0},
                                                       {219, 147, 112},
                                                       {35, 107, 142},
                                                       {255, 127, 0},
                                                       {219, 112, 219},
                                                       {204, 127, 50},
                                                       {204, 50, 50},
                                                       {142, 35, 107},
                                                       {165, 42, 42}}};

/// A text in the 7 bits of the plotters' own characters.
std::string plain_text(std::string_view characters);

/// One stroke of a marker on a grid from 0 to 4, with the marker's centre at (2, 2).
struct MarkerStroke {
    bool draw; // or move
    int x;
    int y;
};
/// Markers 0 to 8: small square, triangle up, triangle down, plus, cross, square, diamond, octagon, star.
std::span<const MarkerStroke> marker_strokes(int type);

} // namespace quav
