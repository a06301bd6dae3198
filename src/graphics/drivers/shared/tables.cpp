/*
 * Holds the marker shapes as pen strokes on a small grid, picks one by its type, and turns a text
 * into plain characters.
 */
#include "graphics/drivers/shared/tables.h"

#include "services/text/helpers.h"

#include <algorithm>

namespace quav {

namespace {

constexpr bool m = false; // moves
constexpr bool d = true;  // draws
// Every marker begins with a move, so that no stroke runs in from the pen's last place.
constexpr MarkerStroke small_square[] = {{m, 1, 1}, {d, 1, 3}, {d, 3, 3}, {d, 3, 1}, {d, 1, 1}};
constexpr MarkerStroke triangle_up[] = {{m, 0, 0}, {d, 4, 0}, {d, 2, 4}, {d, 0, 0}};
constexpr MarkerStroke triangle_down[] = {{m, 2, 0}, {d, 4, 4}, {d, 0, 4}, {d, 2, 0}};
constexpr MarkerStroke square[] = {{m, 0, 0}, {d, 4, 0}, {d, 4, 4}, {d, 0, 4}, {d, 0, 0}};
constexpr MarkerStroke diamond[] = {{m, 2, 0}, {d, 4, 2}, {d, 2, 4}, {d, 0, 2}, {d, 2, 0}};
constexpr MarkerStroke octagon[] = {{m, 1, 0}, {d, 3, 0}, {d, 4, 1}, {d, 4, 3}, {d, 3, 4},
                                    {d, 1, 4}, {d, 0, 3}, {d, 0, 1}, {d, 1, 0}};
// The order matters: marker_strokes() takes the first four strokes as the plus and the last four
// as the cross.
constexpr MarkerStroke star[] = {{m, 2, 0}, {d, 2, 4}, {m, 0, 2}, {d, 4, 2},
                                 {m, 0, 0}, {d, 4, 4}, {m, 0, 4}, {d, 4, 0}};

} // namespace

std::string plain_text(std::string_view characters) {
    std::string text(characters);
    // Codes below the blank become blanks, so the text keeps its length.
    for (char& c : text) c = static_cast<char>(std::max(plain_code(static_cast<unsigned char>(c)), int{' '}));
    return text;
}

std::span<const MarkerStroke> marker_strokes(int type) {
    constexpr auto plus = std::span(star).first<4>();
    constexpr auto cross = std::span(star).last<4>();
    constexpr std::span<const MarkerStroke> markers[] = {small_square, triangle_up, triangle_down, plus, cross,
                                                         square,       diamond,     octagon,       star};
    // Types outside 0 to 8 give the small square. The spans point to constants of the whole
    // program, so they stay valid after the return.
    return markers[type >= 0 && type <= 8 ? type : 0];
}

} // namespace quav
