#pragma once
#include "graphics/kernel/device.h"

#include <vector>

namespace quav {

struct StoredPicture;

/// What lies under the user's finger: a polygon in NDC, and how much of a primitive must lie in it.
struct Aperture {
    enum class Mode { touched, inside, whole_name };
    std::vector<Point> corners;
    Mode mode = Mode::touched;

    static Aperture rectangle(Point middle, float width, float height);
    static Aperture polygon(std::span<const Point> corners, Point origin, Mode mode);
};

/// The identifier of the picture that was hit, and up to 9 of the names that were open there, outermost first.
using Hit = std::vector<int>;

/// All that lies under an aperture, in the order in which it was drawn. Only what was drawn within pick names is found.
/// @param pixel  its width and height
std::vector<Hit> hits(const StoredPicture& picture, const Aperture& aperture, Point pixel);

} // namespace quav
