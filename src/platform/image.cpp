/*
 * Copies one picture into another, row by row, clipped to the part where they overlap.
 */
#include "platform/image.h"

namespace quav {

void Image::put(const Image& other, int left, int top) {
    // A picture 5 wide put at -2 starts from its column 2, leaving 3 columns.
    const int first = std::max(0, -left);
    const int count = std::min(other.size_.width, size_.width - left) - first;
    if (count <= 0) return;
    for (int y = std::max(0, -top); y < std::min(other.size_.height, size_.height - top); ++y) {
        const auto from = other.row(y).subspan(static_cast<std::size_t>(first), static_cast<std::size_t>(count));
        std::copy(from.begin(), from.end(), row(top + y).begin() + left + first);
    }
}

} // namespace quav
