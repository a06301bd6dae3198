#pragma once
#include <string_view>
#include <vector>

namespace quav {

/// A character as pen strokes, in units of which a capital letter is 21 high; it stands on 0 and begins at x = 0.
struct Glyph {
    struct Stroke {
        bool draw; // or move
        float x;
        float y;
    };
    float width = 0; // from its origin to the next character's
    std::vector<Stroke> strokes;
};

/// A character of stroke font 0 to 7 by its ISO-Latin-1 code. A letter with an accent is drawn without it. Font 0 is
/// font 1 in equal cells.
const Glyph& stroke_glyph(int font, int code);
/// A character of font 1 to 7 in the middle of a cell, narrowed where it is too wide.
const Glyph& glyph_in_cell(int font, int code);
constexpr float cell_width = 14;

/// What a national character set has in place of brackets, braces and the like; other codes stay.
int national_code(int code, int language);

/// The font files, one line a character from the blank on.
extern const std::string_view font_files[7];

} // namespace quav
