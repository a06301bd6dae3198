#pragma once
#include <algorithm>
#include <array>
#include <cstddef>
#include <span>
#include <vector>

namespace quav {

using MeshPoint = std::array<float, 3>;

/// A box along the axes. A new one holds nothing.
struct MeshBox {
    MeshPoint low{1e38F, 1e38F, 1e38F};
    MeshPoint high{-1e38F, -1e38F, -1e38F};

    void widen(const MeshPoint& p) {
        for (std::size_t i = 0; i < 3; ++i) {
            low[i] = std::min(low[i], p[i]);
            high[i] = std::max(high[i], p[i]);
        }
    }
    void widen(const MeshBox& b) {
        widen(b.low);
        widen(b.high);
    }
};

// Whether a box comes within a distance of something. All err on the side of true by the corners of the box grown by
// the distance.
bool near_box(const MeshBox& box, const MeshBox& other, float distance);
/// @param plane  unit normal and constant, as PLN3PT gives them
bool near_plane(const MeshBox& box, std::span<const float> plane, float distance);
/// The line from a to b, not beyond its ends.
bool near_line(const MeshBox& box, const MeshPoint& a, const MeshPoint& b, float distance);

/// Finds boxes by their place without looking at each: a balanced tree of boxes around boxes.
class BoxTree {
public:
    explicit BoxTree(std::span<const MeshBox> boxes);

    /// Positions (from 0, ascending) of the boxes for which `is_near` holds; it must hold also for every box around one
    /// of them.
    template <typename Near>
    std::vector<int> find(Near is_near) const {
        std::vector<int> found;
        if (!order_.empty()) search(1, 0, order_.size(), is_near, found);
        std::sort(found.begin(), found.end());
        return found;
    }

private:
    static constexpr std::size_t leaf = 4;

    void build(std::size_t branch, std::size_t first, std::size_t last);
    template <typename Near>
    void search(std::size_t branch, std::size_t first, std::size_t last, Near& is_near, std::vector<int>& found) const {
        if (!is_near(around_[branch])) return;
        if (last - first <= leaf) {
            for (std::size_t i = first; i < last; ++i)
                if (is_near(boxes_[i])) found.push_back(order_[i]);
            return;
        }
        const std::size_t middle = first + (last - first) / 2;
        search(2 * branch, first, middle, is_near, found);
        search(2 * branch + 1, middle, last, is_near, found);
    }

    std::vector<int> order_;      // positions of the boxes, neighbours in space side by side
    std::vector<MeshBox> boxes_;  // in that order
    std::vector<MeshBox> around_; // of branch k; its halves are 2 k and 2 k + 1
};

} // namespace quav
