#include "graphics/drivers/shared/tables.h"

namespace quav {

std::span<const MarkerStroke> marker_strokes(int type) {
    constexpr bool m = false;
    constexpr bool d = true;
    static constexpr MarkerStroke strokes[] = {
        {m, 1, 1}, {d, 1, 3}, {d, 3, 3}, {d, 3, 1}, {d, 1, 1},                                             // 0
        {m, 0, 0}, {d, 4, 0}, {d, 2, 4}, {d, 0, 0},                                                        // 5
        {m, 2, 0}, {d, 4, 4}, {d, 0, 4}, {d, 2, 0},                                                        // 9
        {m, 0, 0}, {d, 4, 0}, {d, 4, 4}, {d, 0, 4}, {d, 0, 0},                                             // 13
        {m, 2, 0}, {d, 4, 2}, {d, 2, 4}, {d, 0, 2}, {d, 2, 0},                                             // 18
        {m, 1, 0}, {d, 3, 0}, {d, 4, 1}, {d, 4, 3}, {d, 3, 4}, {d, 1, 4}, {d, 0, 3}, {d, 0, 1}, {d, 1, 0}, // 23
        {m, 2, 0}, {d, 2, 4}, {m, 0, 2}, {d, 4, 2}, {m, 0, 0}, {d, 4, 4}, {m, 0, 4}, {d, 4, 0},            // 32
    };
    constexpr struct {
        std::size_t first, count;
    } markers[] = {{0, 5}, {5, 4}, {9, 4}, {32, 4}, {36, 4}, {13, 5}, {18, 5}, {23, 9}, {32, 8}};
    const auto& marker = markers[type >= 0 && type <= 8 ? type : 0];
    return std::span(strokes).subspan(marker.first, marker.count);
}

} // namespace quav
