/*
 * Writes two table entries from fixed shares of red, green and blue, with one COTRGB call for
 * each.
 */
#include "graphics/picwin/colours.h"

#include "graphics/kernel/graphics.h"

#include <array>

namespace quav {

void DEFCLR(int blue, int green) {
    const auto define = [](int index, float r, float g, float b) {
        COTRGB(index, std::array{r}, std::array{g}, std::array{b}, 1);
    };
    define(blue, 0.048F, 0.254F, 0.603F);
    define(green, 0.273F, 0.605F, 0.137F);
}

} // namespace quav
