/*
 * Paints the filled areas of a document. begin_area settles the paint, which is a plain colour, a
 * hatch or a gradient, and leaves a path element open without its outline. While fill_ is above 0,
 * draw collects corners instead of lines, and end_area writes those that wait through write_path
 * and sets fill_ back to 0. Hatches and gradients are defined just before the path that first uses
 * them, and defined_ lets later areas of the same document refer to them by name.
 */
#include "graphics/drivers/svg/svg.h"

#include <algorithm>

namespace quav {

namespace {

constexpr int first_hatch = 128; // fill styles: 12 shapes in each pair of colours
constexpr int first_gradient = 1024;
constexpr int shapes_of_a_pair = 12;
constexpr std::array<std::string_view, shapes_of_a_pair> shapes = {
    "M1 1l5 5M1 6l5 -5",
    "M0 4h8m-4 -4v8",
    "M0 0l8 8m-8 0l8 -8",
    "M1 1h5v5h-5z",
    "M1 4l3 3l3 -3l-3 -3z",
    "M0 8h8l-4 -8z",
    "M0 0 v8l8 -4z",
    "M-1 1l5 5l5 -5",
    "M1 -1l5 5l-5 5",
    "M0 4h2v2h4v-4h-4v2m4 0h2m-4 2v2m0 -6v-2",
    "M0 2h2v-2M0 5h2v3M5 0v2h3M5 8v-3h3M2 2l3 3M2 5l3 -3",
    "M1 4l3 3v2v-2l3 -3h2h-2l-3 -3v-2v2l-3 3h-2",
};

} // namespace

void Svg::begin_area(int style) {
    if (style < 1 || (style > 1 && style < first_hatch)) return; // its outline is drawn
    close_element();
    // The bank moves the style on by 128 a step: style 274 with bank 24 becomes 274 + 3072 = 3346,
    // a gradient, while with bank 0 it stays a hatch.
    fill_ = style == 1 ? 1 : style + first_hatch * fill_bank_;
    const std::string colour = colour_text(written_.colour);
    // hatch and gradient may write a definition into the document, so the paint must be complete
    // before the path's first characters are put.
    const std::string paint = fill_ == 1               ? colour + " stroke=" + colour
                              : fill_ < first_gradient ? hatch(fill_)
                                                       : gradient(fill_);
    put("<path fill=" + paint);
    path_ = Path::area;
    points_.clear();
}

void Svg::end_area() {
    if (fill_ == 0) return;
    // Without two corners there is no outline, but begin_area has already begun the element, so it
    // still has to be closed.
    if (points_.size() >= 2)
        write_path(true);
    else
        put(path_ == Path::area ? " />\n" : "\" />\n");
    points_.clear();
    path_ = Path::none;
    fill_ = 0;
    pending_ = Pending::move;
}

/// The name of a gradient between two colours, which is defined first if the document does not have it yet.
std::string Svg::gradient(int style) {
    // Style 3346 is 3 * 1024 + 256 + 16 + 2: kind 3, a middle stop, second colour 1, first colour
    // 2. Bit 9 is not read, so 3858 comes to the same definition and gets the name lg3346.
    const int first = style % 16;
    const int second = style / 16 % 16;
    const bool middle = (style >> 8 & 1) != 0;
    const int kind = std::min(style >> 10 & 7, 5);
    const bool radial = kind == 5;
    const std::string name = (radial ? "rg" : "lg") + std::to_string(style);
    const auto stop = [&](const char* offset, int colour) {
        put(std::string("<stop offset=\"") + offset + "%\" stop-color=" + colour_text(colour) + " />\n");
    };
    // The style's number can say the same in several ways.
    const std::string definition = std::to_string(first) + "," + std::to_string(second) + "," +
                                   std::to_string(middle ? 1 : 0) + "," + std::to_string(kind);
    if (const auto [known, is_new] = defined_.try_emplace(definition, name); !is_new)
        return "\"url(#" + known->second + ")\"";
    if (radial) {
        put("<defs><radialGradient id=\"" + name + "\" cx=\"50%\" cy=\"50%\" r=\"60%\">\n");
    } else {
        // An entry first closes the quote of the id and leaves its own last quote open. SVG's
        // defaults run from left to right, which kinds 0 and 1 keep; kind 2 runs upwards, and 3
        // and 4 run diagonally because x2 stays at 100%.
        constexpr std::array<const char*, 5> directions = {"", "", "\" x2=\"0%\" y1=\"100%\" y2 = \"0%", "\" y2=\"100%",
                                                           "\" y1=\"100%\" y2 = \"0%"};
        put("<defs><linearGradient id=\"" + name + directions[static_cast<std::size_t>(kind)] + "\">\n");
    }
    stop(radial ? "0" : "5", second);
    if (middle) stop("50", first);
    stop(radial ? "100" : "95", middle ? second : first);
    put(radial ? "</radialGradient></defs>\n" : "</linearGradient></defs>\n");
    return "\"url(#" + name + ")\"";
}

/// The same for a hatch.
std::string Svg::hatch(int style) {
    const int number = style - first_hatch;
    const int shape = number % shapes_of_a_pair;
    int foreground = 1; // the pairs are (1, 0), then (2, 0), (2, 1), (3, 0) ...
    // Style 143 has number 15: shape 3 and pair 1. One pass of the loop takes 1 away and leaves
    // foreground 2 on background 0.
    int background = number / shapes_of_a_pair;
    while (background >= foreground) background -= foreground++;
    const std::string name = "p" + std::to_string(style);
    const std::string reference = "\"url(#" + name + ")\"";
    if (!defined_.try_emplace(name, name).second) return reference;
    const std::string size = std::to_string(static_cast<int>(hatch_size_ + 0.5F));
    const bool filled = shape >= 3 && shape <= 6;
    put("<defs><pattern id=\"" + name +
        "\" patternUnits=\"userSpaceOnUse\" stroke-width=\"1\"\nx=\"0\" y=\"0\" width=\"" + size + "\" height=\"" +
        size + "\" viewBox=\"0 0 8 8\" >\n<path fill=" + colour_text(background) +
        " d=\"M0 0h8v8h-8z\" />\n<path fill=" + (filled ? "" : "\"none\" stroke=") + colour_text(foreground) + " d=\"" +
        std::string(shapes[static_cast<std::size_t>(shape)]) + "\" />\n</pattern></defs>\n");
    return reference;
}

} // namespace quav
