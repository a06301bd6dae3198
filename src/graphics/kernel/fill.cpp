/*
 * Fills polygons with the device's own hatch or pattern where it has the style, otherwise with
 * lines, spans or pixels worked out here. These fallbacks share scan, which cuts the polygon at
 * evenly spaced heights through cross and hands over pairs of crossings, the inside lying between
 * the two of a pair. Hatching first turns the polygon so that slanted lines become level cuts;
 * patterns are laid out in device pixels.
 */
#include "graphics/kernel/fill.h"

#include "graphics/kernel/frame.h"
#include "graphics/kernel/lines.h"
#include "graphics/kernel/transformations.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace quav {

namespace {

constexpr float pi = std::numbers::pi_v<float>;
constexpr float hatch_spacing = 0.01F;     // in window units
constexpr std::size_t most_crossings = 20; // on a scan line
constexpr std::size_t longest_row = 117;   // pixels that a device gets at a time

struct Pattern {
    float angle;  // of its hatch
    int size;     // width and height
    int cells[4]; // one row each from the top, the leftmost cell in the highest bit
};
constexpr int first_pattern = 3;
constexpr std::array<Pattern, 8> patterns = {{
    {3 * pi / 4, 2, {0b01, 0b10}},
    {pi / 2, 2, {0b01, 0b01}},
    {pi / 4, 2, {0b00, 0b00}},
    {0, 4, {0b1000, 0b0101, 0b0010, 0b0000}},
    {7 * pi / 8, 4, {0b1000, 0b0100, 0b0010, 0b0100}},
    {5 * pi / 8, 4, {0b0010, 0b0010, 0b1111, 0b0010}},
    {3 * pi / 8, 4, {0b1000, 0b0000, 0b0010, 0b0000}},
    {pi / 8, 4, {0b0000, 0b0100, 0b1110, 0b0100}},
}};

// Styles up to 10 name an entry directly, with lower ones than 3 raised to 3; from 11 on the eight
// entries repeat. Style 12 gives (12 - 11) % 8 + 3 = 4, the second entry, and 19 is back at the
// first.
const Pattern& pattern_of(int style) {
    const int index = style <= 10 ? std::max(style, first_pattern) : (style - 11) % 8 + first_pattern;
    return patterns[static_cast<std::size_t>(index - first_pattern)];
}

int cell(const Pattern& pattern, int column, int row_from_top) {
    return pattern.cells[row_from_top] >> (pattern.size - 1 - column) & 1;
}

// The plain remainder of a negative value is negative and would index outside the pattern; here -1
// with size 4 becomes 3.
int modulo(int value, int size) {
    return (value % size + size) % size;
}

/// The device draws the area in a style of its own.
void device_area(std::span<const Point> corners, int style) {
    device().begin_area(style);
    device().move(corners.front());
    for (const Point& corner : corners.subspan(1)) device().draw(corner);
    device().draw(corners.front());
    device().end_area();
}

/// Cuts a polygon at a height: the crossings from left to right, always in pairs.
void cross(std::span<const Point> corners, float height, std::vector<Point>& crossings) {
    crossings.clear();
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Point& a = corners[i];
        const Point& b = corners[(i + 1) % corners.size()];
        // A corner at exactly this height counts as above it. Where the outline passes through the
        // height at a corner there is thus one crossing, not two, and a level edge is skipped,
        // which keeps b.y - a.y from being zero below.
        if ((a.y >= height) == (b.y >= height)) continue;
        if (crossings.size() == most_crossings) G1ERR(error_too_complex_polygon, 0);
        const float t = (height - a.y) / (b.y - a.y);
        crossings.push_back({(1 - t) * a.x + t * b.x, height, (1 - t) * a.z + t * b.z});
    }
    if (crossings.size() % 2 != 0) G1ERR(error_odd_crossings, 0);
    std::stable_sort(crossings.begin(), crossings.end(), [](const Point& a, const Point& b) { return a.x < b.x; });
}

/// Cuts a polygon at every multiple of a spacing, from the top down, and hands over the crossings.
template <typename Take>
void scan(std::span<const Point> corners, float spacing, Take take) {
    constexpr float countable = 1e9F;
    // The limit keeps the later conversions to int in range, for x as well because pixel columns
    // are made from it. Written as a negated less-than, the test also catches values that are not
    // a number.
    for (const Point& p : corners)
        if (!(std::abs(p.x / spacing) < countable && std::abs(p.y / spacing) < countable))
            G1ERR(error_too_complex_polygon, 0);
    const auto [low, high] =
        std::minmax_element(corners.begin(), corners.end(), [](const Point& a, const Point& b) { return a.y < b.y; });
    std::vector<Point> crossings;
    // Heights are multiples counted from zero, not from the polygon, so neighbouring areas share
    // their lines. With spacing 1 and a polygon from 2 to 5 the cuts are at 5, 4, 3 and 2; the
    // last finds no crossings, since every corner counts as above it.
    for (int k = static_cast<int>(std::floor(high->y / spacing)); static_cast<float>(k) * spacing >= low->y; --k) {
        cross(corners, static_cast<float>(k) * spacing, crossings);
        take(crossings);
    }
}

/// Hatch lines, drawn to and fro as a pen does it fastest.
void hatch(std::span<const Point> corners, float angle) {
    const float c = std::cos(angle);
    const float s = std::sin(angle);
    std::vector<Point> turned;
    for (const Point& p : corners) turned.push_back({c * p.x + s * p.y, c * p.y - s * p.x, p.z});
    const auto turn_back = [&](const Point& p) { return Point{c * p.x - s * p.y, c * p.y + s * p.x, p.z}; };
    bool leftward = false;
    scan(turned, hatch_spacing, [&](std::vector<Point>& crossings) {
        // Reversing the whole list keeps the pairs together because the count is even: 1, 2, 5, 7
        // becomes 7, 5, 2, 1.
        if (leftward) std::reverse(crossings.begin(), crossings.end());
        for (std::size_t i = 0; i < crossings.size(); i += 2) {
            device().move(turn_back(crossings[i]));
            device().draw(turn_back(crossings[i + 1]));
        }
        leftward = !leftward;
    });
}

/// One line of pattern pixels.
void pixel_span(float x1, float x2, float height, const Pattern& pattern) {
    const int first = static_cast<int>(x1 + 0.5F);
    const int last = static_cast<int>(x2 - 0.5F);
    const int row = static_cast<int>(height + 0.5F);
    // From 2.3 to 6.8 first is 2, last is 6 and end is 7, so five columns. When the two ends lie
    // close together last can be first - 1; then 0.1 - 1 is cut to 0 and one pixel is still drawn.
    const int end = first + static_cast<int>(0.1F + static_cast<float>(last - first)) + 1;
    // Rows count upwards but cells from the top: with size 4, row 5 takes 4 - 1 - 1 = 2.
    const int row_from_top = pattern.size - 1 - modulo(row, pattern.size);
    std::vector<int> cells;
    for (int column = first; column < end; ++column) {
        cells.push_back(cell(pattern, modulo(column, pattern.size), row_from_top));
        // Cells go out when a batch is full or the line ends: 120 pixels from column 10 become 117
        // from column 10 and 3 from column 127.
        if (cells.size() < longest_row && column + 1 < end) continue;
        device().pixel_row(column + 1 - static_cast<int>(cells.size()), row, cells);
        cells.clear();
    }
}

/// From user coordinates to the device's pixels.
Matrix pixel_transformation() {
    std::array<float, 7> reals{};
    device_data({}, reals);
    const std::array<float, 2> pixels = {std::trunc(1 / reals[4]), std::trunc(1 / reals[6])};
    const Kernel& k = kernel();
    Matrix to_pixels = identity;
    for (std::size_t axis = 0; axis < 2; ++axis) {
        const float scale = k.viewport[axis].extent / k.window[axis].extent;
        to_pixels[5 * axis] = pixels[axis] * scale;
        // The shift, stored in places 12 and 13 of the matrix, puts the window's low limit on the
        // viewport's low edge.
        to_pixels[12 + axis] =
            pixels[axis] * (k.viewport[axis].centre - 0.5F * k.viewport[axis].extent - k.limits[axis].low * scale);
    }
    return k.model.active ? G1MMUL(to_pixels, k.model.matrix) : to_pixels;
}

std::vector<Point> window_points(std::span<const Point> corners) {
    std::vector<Point> images;
    for (const Point& p : corners) images.push_back(divide(transform({p.x, p.y, p.z, 1})));
    return images;
}

} // namespace

void G1HFIL(std::span<const Point> corners, int style) {
    const std::vector<Point> images = window_points(corners);
    const Abilities& abilities = slot().abilities;
    if ((abilities.capabilities & Abilities::hatches) != 0 && style <= abilities.highest_hatch()) {
        // The exchange sets the flag and gives its old value, so a style up to 10 is defined once,
        // before its first use. The angle goes over in hundredths of a radian, cut to an integer:
        // 157 for style 4.
        if (style <= 10 && !std::exchange(slot().hatch_defined[static_cast<std::size_t>(style)], true))
            device().define_hatch(style, static_cast<int>(100 * pattern_of(style).angle));
        device_area(images, style);
        return;
    }
    use_line_code(1);
    hatch(images, pattern_of(style).angle);
}

void G1PFIL(std::span<const Point> corners, int style) {
    const Abilities& abilities = slot().abilities;
    const Pattern& pattern = pattern_of(style);
    const bool own_style = style <= abilities.highest_pattern();
    if ((abilities.capabilities & Abilities::patterns) != 0 && own_style) {
        if (style <= 10 && !std::exchange(slot().pattern_defined[static_cast<std::size_t>(style)], true)) {
            std::vector<int> cells;
            for (int row = 0; row < pattern.size; ++row)
                for (int column = 0; column < pattern.size; ++column) cells.push_back(cell(pattern, column, row));
            device().define_pattern(style, pattern.size, pattern.size, cells);
        }
        device_area(window_points(corners), style);
        return;
    }
    const Matrix to_pixels = pixel_transformation();
    std::vector<Point> pixels;
    for (const Point& p : corners) {
        pixels.push_back(divide(G1PXFM({p.x, p.y, p.z, 1}, to_pixels)));
        // Cut to whole rows, since scan with spacing 1 looks at whole heights: 7.8 becomes 7.
        pixels.back().y = std::trunc(pixels.back().y);
    }
    // A span carries no cells, so a style beyond the device's range is written pixel by pixel
    // instead, between begin_pixels and end_pixels.
    const bool spans = (abilities.capabilities & Abilities::spans) != 0 && own_style;
    if (!spans) device().begin_pixels();
    scan(pixels, 1, [&](const std::vector<Point>& crossings) {
        for (std::size_t i = 0; i < crossings.size(); i += 2) {
            const auto& [x1, height, z] = crossings[i];
            const float x2 = crossings[i + 1].x;
            if (spans)
                device().span(static_cast<int>(x1), static_cast<int>(x2), static_cast<int>(height));
            else
                pixel_span(x1, x2, height, pattern);
        }
    });
    if (!spans) device().end_pixels();
}

} // namespace quav
