/*
 * Defines colours from red, green and blue or from hue, lightness and saturation, and selects the
 * current colour by its index. Both definitions share one body that checks, converts and scales
 * the components to 0 to 255. A device with a colour table receives the entries in batches; for
 * others the first eight indices are translated to pens kept in the slot, where COTIND looks them
 * up.
 */
#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/state.h"

#include <algorithm>

namespace quav {

namespace {

constexpr int highest_index = 32767;
constexpr std::size_t pens = 8;
constexpr std::size_t most_entries = 39; // that a device gets at a time

using Colour = std::array<float, 3>; // red, green and blue, or hue, lightness and saturation

// Each component reads the same curve of the hue, shifted by 120 degrees. Hue 30 with lightness
// 0.5 and saturation 1 gives high 1 and low 0; red at 150 is 1, green at 30 is 0.5 and blue at
// -90, wrapped to 270, is 0: orange.
Colour from_hls(const Colour& hls) {
    const auto [hue, lightness, saturation] = hls;
    // Without saturation the hue has no effect and the result is grey.
    if (saturation < 1e-8F) return {lightness, lightness, lightness};
    const float high =
        lightness <= 0.5F ? lightness * (1 + saturation) : lightness + saturation - lightness * saturation;
    const float low = 2 * lightness - high;
    const auto component = [&](float angle) {
        // With hues from 0 to 360 the shifted angles lie between -120 and 480, so one turn is
        // enough.
        if (angle > 360)
            angle -= 360;
        else if (angle < 0)
            angle += 360;
        if (angle < 60) return low + (high - low) * angle / 60;
        if (angle < 180) return high;
        if (angle < 240) return low + (high - low) * (240 - angle) / 60;
        return low;
    };
    return {component(hue + 120), component(hue), component(hue - 120)};
}

/// The pen nearest to a colour; 0, white, when there is none.
int pen_of(const Rgb& colour) {
    struct Pen {
        int red, green, blue, code;
    };
    constexpr std::array<Pen, 9> table = {{{0, 0, 0, 100},
                                           {255, 255, 255, 0},
                                           {255, 0, 255, 10},
                                           {0, 0, 255, 20},
                                           {0, 255, 0, 30},
                                           {255, 255, 0, 40},
                                           {255, 127, 0, 50},
                                           {255, 0, 0, 60},
                                           {0, 255, 255, 70}}};
    // Rounds to the levels that the table uses. Green has a middle one for the sake of orange:
    // (200, 100, 30) becomes (255, 127, 0), pen 50. Other mixtures with middle green, such as (0,
    // 100, 0), match no row and get 0.
    const int red = colour.red < 128 ? 0 : 255;
    const int green = colour.green < 64 ? 0 : colour.green < 192 ? 127 : 255;
    const int blue = colour.blue < 128 ? 0 : 255;
    for (const Pen& pen : table)
        if (pen.red == red && pen.green == green && pen.blue == blue) return pen.code;
    return 0;
}

/// The common body of COTRGB and COTHLS; `first_limit` bounds the first component.
void define_colours(Routine routine, int first, const std::array<std::span<const float>, 3>& components, int n,
                    float first_limit, Colour (*convert)(const Colour&)) {
    G1ENTR(routine, Needs::device);
    G1RNGE(1, first, 0, highest_index);
    check_count(5, n, 1, highest_index - first,
                std::min({components[0].size(), components[1].size(), components[2].size()}));
    std::vector<Rgb> entries;
    for (std::size_t k = 0; k < static_cast<std::size_t>(n); ++k) {
        Colour colour;
        for (const std::size_t c : {1, 2, 0}) { // the order of the reports
            colour[c] = components[c][k];
            // The components are arguments 2 to 4 of both public routines, and an error report
            // takes the number from here.
            kernel().call.argument = static_cast<int>(c) + 2;
            // Written as a negated range so that a NaN, which fails every comparison, is reported
            // too.
            if (!(colour[c] >= 0 && colour[c] <= (c == 0 ? first_limit : 1.0F))) G1ERR(error_illegal_argument, -9999);
        }
        // Conversion waits until all three components of the entry have been checked.
        if (convert != nullptr) colour = convert(colour);
        // The cast cuts off the fraction: 0.5 * 255 = 127.5 becomes 127, and only a full 1 gives
        // 255.
        entries.push_back(
            {static_cast<int>(colour[0] * 255), static_cast<int>(colour[1] * 255), static_cast<int>(colour[2] * 255)});
    }
    if ((slot().abilities.capabilities & Abilities::colour_table) == 0) {
        // Indices from 8 on have no pen and are passed over: with first 6 and four entries, two go
        // to pens 6 and 7. The device hears nothing yet, so a changed pen takes effect at the next
        // COTIND.
        for (std::size_t k = 0; k < entries.size() && static_cast<std::size_t>(first) + k < pens; ++k)
            slot().pens[static_cast<std::size_t>(first) + k] = pen_of(entries[k]);
        return;
    }
    // A hundred entries go out as 39, 39 and 22, starting at first, first + 39 and first + 78; the
    // minimum keeps the last batch inside the vector.
    for (std::size_t sent = 0; sent < entries.size(); sent += most_entries)
        device().set_colours(first + static_cast<int>(sent), std::span<const Rgb>(entries).subspan(
                                                                 sent, std::min(most_entries, entries.size() - sent)));
}

} // namespace

void COTIND(int index) {
    if (!G1ENTR("COTIND", Needs::picture)) return;
    G1RNGE(1, index, 0, highest_index);
    if ((slot().abilities.capabilities & Abilities::colour_table) != 0)
        device().set_colour(index);
    else
        device().set_pen(slot().pens[index < static_cast<int>(pens) ? static_cast<std::size_t>(index) : 1]);
}

void COTRGB(int first, std::span<const float> red, std::span<const float> green, std::span<const float> blue, int n) {
    define_colours("COTRGB", first, {red, green, blue}, n, 1, nullptr);
}

void COTHLS(int first, std::span<const float> hue, std::span<const float> lightness, std::span<const float> saturation,
            int n) {
    // Only the hue has a range up to 360; lightness and saturation stay within 0 to 1, like the
    // components of COTRGB.
    define_colours("COTHLS", first, {hue, lightness, saturation}, n, 360, from_hls);
}

} // namespace quav
