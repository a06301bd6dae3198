#pragma once
#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace quav {

struct Pixel {
    std::uint8_t red = 0;
    std::uint8_t green = 0;
    std::uint8_t blue = 0;
    std::uint8_t unused = 0;
    bool operator==(const Pixel&) const = default;
};

struct Size { // in pixels
    int width = 0;
    int height = 0;
    bool operator==(const Size&) const = default;
};

/// A picture in memory. Columns and rows count from 0 at the upper left corner.
class Image {
public:
    Image() = default;
    Image(Size size, Pixel colour)
        : size_{std::max(size.width, 0), std::max(size.height, 0)},
          pixels_(static_cast<std::size_t>(size_.width) * static_cast<std::size_t>(size_.height), colour) {}

    Size size() const { return size_; }
    bool holds(int x, int y) const { return x >= 0 && y >= 0 && x < size_.width && y < size_.height; }
    std::span<Pixel> row(int y) { return std::span(pixels_).subspan(start(y), width()); }
    std::span<const Pixel> row(int y) const { return std::span(pixels_).subspan(start(y), width()); }
    Pixel at(int x, int y) const { return row(y)[static_cast<std::size_t>(x)]; }
    void fill(Pixel colour) { std::fill(pixels_.begin(), pixels_.end(), colour); }
    /// Copies another picture to a place in this one; what reaches beyond the edges is left out.
    void put(const Image& other, int left, int top);

private:
    std::size_t width() const { return static_cast<std::size_t>(size_.width); }
    std::size_t start(int y) const { return static_cast<std::size_t>(y) * width(); }

    Size size_;
    std::vector<Pixel> pixels_;
};

} // namespace quav
