/*
 * Tests whether boxes come near a box, a plane or a line, and builds the tree that spares most of
 * these tests. The constructor sorts positions so that neighbours in space lie side by side, and
 * `build` halves them, branch by branch, down to leaves. `find` in the header descends by the same
 * halves, so both must split alike.
 */
#include "femodel/boxtree.h"

#include <cmath>
#include <numeric>

namespace quav {

bool near_box(const MeshBox& box, const MeshBox& other, float distance) {
    for (std::size_t i = 0; i < 3; ++i)
        if (box.low[i] > other.high[i] + distance || box.high[i] < other.low[i] - distance) return false;
    return true;
}

// Compares the distance of the box's middle from the plane with half the box's extent along the
// normal. For a cube from 0 to 2, the plane z = 3 and distance 1, that is 2 against 1 + 1, which
// is near.
bool near_plane(const MeshBox& box, std::span<const float> plane, float distance) {
    double middle = -plane[3];
    double reach = distance;
    for (std::size_t i = 0; i < 3; ++i) {
        middle += plane[i] * (double{box.low[i]} + box.high[i]) / 2;
        reach += std::abs(plane[i]) * (double{box.high[i]} - box.low[i]) / 2;
    }
    return std::abs(middle) <= reach;
}

bool near_line(const MeshBox& box, const MeshPoint& a, const MeshPoint& b, float distance) {
    double first = 0;
    double last = 1;
    for (std::size_t i = 0; i < 3; ++i) {
        const double low = double{box.low[i]} - distance - a[i];
        const double high = double{box.high[i]} + distance - a[i];
        const double step = double{b[i]} - a[i];
        // The line runs along this pair of faces, so no share of it can be cut off: it lies
        // between them or misses the box.
        if (step == 0) {
            if (low > 0 || high < 0) return false;
            continue;
        }
        // Shares of the way from a to b. From x = -1 to 3, a box from 0 to 1 is met between 0.25
        // and 0.5.
        first = std::max(first, std::min(low / step, high / step));
        last = std::min(last, std::max(low / step, high / step));
    }
    return first <= last;
}

BoxTree::BoxTree(std::span<const MeshBox> boxes) : order_(boxes.size()), boxes_(boxes.begin(), boxes.end()) {
    std::iota(order_.begin(), order_.end(), 0);
    std::size_t branches = 2;
    // Follows the larger half, as `build` leaves it: 10 boxes become 5, then 3, which takes
    // branches 1 to 7 and so 8 places.
    for (std::size_t size = boxes.size(); size > leaf; size = size - size / 2) branches *= 2;
    around_.resize(branches);
    if (!order_.empty()) build(1, 0, order_.size());
    // Comes last, because `build` looks boxes up by their old positions.
    std::transform(order_.begin(), order_.end(), boxes_.begin(),
                   [&](int position) { return boxes[static_cast<std::size_t>(position)]; });
}

void BoxTree::build(std::size_t branch, std::size_t first, std::size_t last) {
    const auto box = [&](int position) -> const MeshBox& { return boxes_[static_cast<std::size_t>(position)]; };
    MeshBox& around = around_[branch];
    for (std::size_t i = first; i < last; ++i) around.widen(box(order_[i]));
    if (last - first <= leaf) return;

    std::size_t longest = 0;
    for (std::size_t i = 1; i < 3; ++i)
        if (around.high[i] - around.low[i] > around.high[longest] - around.low[longest]) longest = i;
    // Twice the middle, which sorts just as well.
    const auto middle_of = [&](int position) { return box(position).low[longest] + box(position).high[longest]; };
    const std::size_t middle = first + (last - first) / 2;
    const auto at = [&](std::size_t i) { return order_.begin() + static_cast<std::ptrdiff_t>(i); };
    std::nth_element(at(first), at(middle), at(last), [&](int a, int b) { return middle_of(a) < middle_of(b); });
    build(2 * branch, first, middle);
    build(2 * branch + 1, middle, last);
}

} // namespace quav
