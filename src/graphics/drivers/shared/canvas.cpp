/*
 * Draws lines, filled areas and single pixels into an image, with y counted upwards while the
 * image's rows count downwards. A line is first cut to the picture and a margin around it; block()
 * then fills whole pixels if it runs along a row or column, and slanted() blends the others by the
 * share of a pixel that they cover. An area is filled row by row between its crossings with the
 * edges, and its outline is then drawn over it as lines.
 */
#include "graphics/drivers/shared/canvas.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace quav {

namespace {

/// The nearest pixel.
int nearest(float position) {
    // The floor rounds halves upwards on both sides of zero, -1.5 to -1 and 1.5 to 2; a bare cast
    // would cut towards zero.
    return static_cast<int>(std::floor(position + 0.5F));
}

void blend(Pixel& pixel, Pixel colour, float share) {
    // Shares are 256ths, so a full share gives exactly the new colour. Half of black over 255 is
    // 255 - 255 * 128 / 256 = 128.
    const int part = static_cast<int>(share * 256);
    const auto mix = [part](std::uint8_t there, std::uint8_t added) {
        return static_cast<std::uint8_t>(there + (added - there) * part / 256);
    };
    pixel = {mix(pixel.red, colour.red), mix(pixel.green, colour.green), mix(pixel.blue, colour.blue), 0};
}

/// Cuts a line to a range of one of its coordinates; false when nothing is left.
bool cut(Point& a, Point& b, float Point::*along, float Point::*across, float low, float high) {
    // Both ends are references: the exchange only names the lower one a, and the caller's points
    // keep their roles.
    if (a.*along > b.*along) return cut(b, a, along, across, low, high);
    // Written as a negation so that a coordinate that is not a number also counts as outside.
    if (!(a.*along <= high && b.*along >= low)) return false;
    // With equal coordinates this divides by zero, but such a line lies wholly within the range
    // here, and move() is not called.
    const float slope = (b.*across - a.*across) / (b.*along - a.*along);
    const auto move = [&](Point& p, float to) {
        p.*across += slope * (to - p.*along);
        p.*along = to;
    };
    if (b.*along > high) move(b, high);
    if (a.*along < low) move(a, low);
    return true;
}

} // namespace

void Canvas::pixel(int x, int y, Pixel colour) {
    const int row = image_.size().height - 1 - y;
    if (image_.holds(x, row)) image_.row(row)[static_cast<std::size_t>(x)] = colour;
}

void Canvas::block(int left, int right, int bottom, int top, Pixel colour) {
    const Size size = image_.size();
    left = std::max(left, 0);
    right = std::min(right, size.width - 1);
    if (left > right) return;
    for (int y = std::max(bottom, 0); y <= std::min(top, size.height - 1); ++y) {
        const auto row = image_.row(size.height - 1 - y);
        std::fill(row.begin() + left, row.begin() + right + 1, colour);
    }
}

void Canvas::line(Point from, Point to, float width, Pixel colour) {
    const Size size = image_.size();
    // The margin keeps the cut ends, with their width, out of sight: at width 3 a picture 100 wide
    // cuts to -4 and 104.
    const float beyond = width + 1;
    const auto w = static_cast<float>(size.width) + beyond;
    const auto h = static_cast<float>(size.height) + beyond;
    if (!cut(from, to, &Point::x, &Point::y, -beyond, w) || !cut(from, to, &Point::y, &Point::x, -beyond, h)) return;
    const float dx = std::abs(to.x - from.x);
    const float dy = std::abs(to.y - from.y);
    constexpr float straight = 0.01F;
    if (dx < straight || dy < straight) {
        const int thickness = std::max(nearest(width), 1);
        // An even width reaches one pixel further right or up: 4 gives 1 before and 2 behind, so x
        // = 10 fills 9 to 12.
        const int before = (thickness - 1) / 2;
        const int behind = thickness - 1 - before;
        const auto [left, right] = std::minmax({nearest(from.x), nearest(to.x)});
        const auto [bottom, top] = std::minmax({nearest(from.y), nearest(to.y)});
        return block(left - before, right + behind, bottom - before, top + behind, colour);
    }
    if (dx >= dy)
        slanted<false>(from, to, width, colour);
    else
        slanted<true>({from.y, from.x, 0}, {to.y, to.x, 0}, width, colour);
}

/// Walks along x, or along y when steep: then x and y have been exchanged. Every column gets the part of its pixels
/// that the line covers.
template <bool Steep>
void Canvas::slanted(Point from, Point to, float width, Pixel colour) {
    if (from.x > to.x) std::swap(from, to);
    const float slope = (to.y - from.y) / (to.x - from.x);
    // Half the line's extent along y, not across it: width 2 at slope 1 gives 1.41.
    const float half = 0.5F * width * std::sqrt(1 + slope * slope);
    // Lines that go on from each other leave no gap.
    const float start = from.x - 0.5F;
    const float end = to.x + 0.5F;
    const Size size = image_.size();
    const int columns = Steep ? size.height : size.width;
    const int rows = Steep ? size.width : size.height;
    for (int x = std::max(nearest(start), 0); x <= std::min(nearest(end), columns - 1); ++x) {
        const auto at = static_cast<float>(x);
        // The part of this column between the ends: a line from x = 3.25 starts at 2.75 and gives
        // column 3 a length of 0.75.
        const float length = std::min(end, at + 0.5F) - std::max(start, at - 0.5F);
        if (length <= 0) continue;
        const float middle = from.y + slope * (at - from.x);
        const float bottom = middle - half;
        const float top = middle + half;
        for (int y = std::max(nearest(bottom), 0); y <= std::min(nearest(top), rows - 1); ++y) {
            const auto here = static_cast<float>(y);
            const float covered = std::min(top, here + 0.5F) - std::max(bottom, here - 0.5F);
            if (covered <= 0) continue;
            const int column = Steep ? y : x;
            const int row = size.height - 1 - (Steep ? x : y);
            blend(image_.row(row)[static_cast<std::size_t>(column)], colour, covered * length);
        }
    }
}

void Canvas::area(std::span<const Point> corners, Pixel colour) {
    if (corners.size() < 2) return;
    const auto [lowest, highest] =
        std::minmax_element(corners.begin(), corners.end(), [](const Point& a, const Point& b) { return a.y < b.y; });
    const auto rows = static_cast<float>(image_.size().height);
    // Limited before the conversion, so that far corners fit an int; -1 and the height are rows
    // just outside, which block() drops.
    const int first = nearest(std::clamp(lowest->y, -1.0F, rows));
    const int last = nearest(std::clamp(highest->y, -1.0F, rows));
    std::vector<float> crossings;
    for (int y = first; y <= last; ++y) {
        const auto height = static_cast<float>(y);
        crossings.clear();
        for (std::size_t i = 0; i < corners.size(); ++i) {
            const Point& a = corners[i];
            const Point& b = corners[(i + 1) % corners.size()];
            // One side includes equality, so an outline passing through a corner on this row
            // crosses once there. Level edges never count, which also keeps the division from
            // zero.
            if ((a.y <= height) != (b.y <= height))
                crossings.push_back(a.x + (height - a.y) * (b.x - a.x) / (b.y - a.y));
        }
        std::sort(crossings.begin(), crossings.end());
        const auto columns = static_cast<float>(image_.size().width);
        for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
            const float left = std::clamp(crossings[i], -1.0F, columns);
            const float right = std::clamp(crossings[i + 1], -1.0F, columns);
            // Only pixels whose middle lies inside are filled: crossings at 2.3 and 5.8 give 3 to
            // 5.
            block(static_cast<int>(std::ceil(left)), static_cast<int>(std::floor(right)), y, y, colour);
        }
    }
    for (std::size_t i = 0; i < corners.size(); ++i) line(corners[i], corners[(i + 1) % corners.size()], 1, colour);
}

} // namespace quav
