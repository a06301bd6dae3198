/*
 * Keeps the text settings in the kernel's Lettering and reports them back. The setters store
 * values and raise flags such as font_due and size_due; none of them addresses the device
 * directly. DATCHR hands the stored settings out as numbers, and DATCBX works out from them the
 * box around lines of text.
 */
#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/state.h"

#include <algorithm>

namespace quav {

void CESCAP(char character) {
    G1ENTR("CESCAP", Needs::nothing);
    kernel().text.escape = G1RNGE(1, static_cast<unsigned char>(character), 32, 127);
}

void CSIZES(float advance, float pitch) {
    G1ENTR("CSIZES", Needs::nothing);
    kernel().text.advance = advance;
    kernel().text.pitch = pitch;
    kernel().text.size_set = true;
}

void CSIZEL(float width, float height) {
    G1ENTR("CSIZEL", Needs::nothing);
    kernel().text.width = width;
    kernel().text.height = height;
    kernel().text.size_due = true;
}

void CSHEA(float shear) {
    G1ENTR("CSHEA", Needs::nothing);
    kernel().text.shear = shear;
}

void SOFCHA(int on) {
    G1ENTR("SOFCHA", Needs::nothing);
    kernel().text.software = G1RNGE(1, on, 0, 1) == 1;
}

void CFONT(int font) {
    G1ENTR("CFONT", Needs::nothing);
    Lettering& t = kernel().text;
    t.requested_font = G1RNGE(1, font, 0, 127);
    // Font 12 is still reported by DATCHR as 12, but t.font becomes 0.
    t.font = font <= 7 ? font : 0;
    t.font_due = true;
}

void CLANG(int language) {
    G1ENTR("CLANG", Needs::nothing);
    constexpr int usual = 2;
    Lettering& t = kernel().text;
    // 0 asks for the usual language, so it stores 2 twice; 40 keeps 40 as the request, while
    // t.language falls back to 2.
    t.requested_language = G1RNGE(1, language, 0, 127) == 0 ? usual : language;
    t.language = t.requested_language <= 11 ? t.requested_language : usual;
    t.font_due = true;
}

void DATCHR(std::span<int> integers, int ni, std::span<float> reals, int nr) {
    G1ENTR("DATCHR", Needs::nothing);
    check_count(2, ni, 0, 10000, integers.size());
    check_count(4, nr, 0, 10000, reals.size());
    const Lettering& t = kernel().text;
    constexpr int three_blanks = 0x20202000; // the escape character comes as a text of four
    // The character fills the lowest byte: '@' (0x40) gives 0x20202040.
    const std::array<int, 4> whole = {t.software ? 1 : 0, t.escape + three_blanks, t.requested_language,
                                      t.requested_font};
    const std::array<float, 10> real = {t.advance, t.pitch, t.width, t.height,           0,
                                        1,         t.shear, 0,       t.justification[0], t.justification[1]};
    // Asking for fewer values gives the first ones; asking for more leaves the rest of the
    // caller's array as it was.
    std::copy_n(whole.begin(), std::min(ni, 4), integers.begin());
    std::copy_n(real.begin(), std::min(nr, 10), reals.begin());
}

void DATCBX(float x, float y, float length, int n, float& xe, float& ye, std::span<float, 4> xs,
            std::span<float, 4> ys) {
    G1ENTR("DATCBX", Needs::nothing);
    const Lettering& t = kernel().text;
    const float below = 0.25F * t.height * t.pitch; // for letters with descenders
    const float lines = static_cast<float>(n - 1);
    const float top = y + t.height * t.pitch;
    // With height 0.7, pitch 1 and n = 1 the box reaches from y - 0.175 to y + 0.7; with n = 3 its
    // bottom is y - 2.175.
    const float bottom = top - ((lines + t.height) * t.pitch + below);
    // The corners run lower left, lower right, upper right, upper left.
    xs[0] = xs[3] = x;
    xs[1] = xs[2] = x + length;
    ys[0] = ys[1] = bottom;
    ys[2] = ys[3] = top;
    xe = x + length + (1 - t.width) * t.advance;
    ye = y - lines * t.pitch;
}

} // namespace quav
