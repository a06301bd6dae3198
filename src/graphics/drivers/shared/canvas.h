#pragma once
#include "graphics/kernel/device.h"
#include "platform/image.h"

#include <span>

namespace quav {

/// Draws smooth lines and areas into a picture. Positions are in pixels from its lower left one, y upwards; a whole
/// number is the middle of a pixel.
class Canvas {
public:
    explicit Canvas(Image& image) : image_(image) {}

    /// A line of a width of at least 1. One along a row or column fills whole pixels.
    void line(Point from, Point to, float width, Pixel colour);
    /// Fills what lies inside by the even-odd rule, and the pixels on the edges.
    void area(std::span<const Point> corners, Pixel colour);
    void pixel(int x, int y, Pixel colour);

private:
    void block(int left, int right, int bottom, int top, Pixel colour);
    template <bool Steep>
    void slanted(Point from, Point to, float width, Pixel colour);

    Image& image_;
};

} // namespace quav
