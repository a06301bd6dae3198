/*
 * Writes a string as an HP-GL/2 label, preceded by just those font and lettering commands whose
 * values have changed. `text` first settles attributes, open steps and a pending move, then
 * `write_font` and `write_lettering` compare what is wanted with `written_font_` and `lettering_`,
 * which hold what was last sent. These two must be updated with every command sent, or later texts
 * would come out in the wrong lettering. Afterwards the current point is the end of the base line,
 * whether or not a label was written.
 */
#include "graphics/drivers/hpgl2/hpgl2.h"
#include "graphics/drivers/shared/tables.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {

/// The printer's symbol sets, by the national character set.
constexpr std::array<int, 12> symbol_sets = {0, 21, 4, 19, 39, 38, 37, 9, 83, 21, 4, 19};

struct Face {
    int typeface;
    int weight = 0;  // 3 is bold
    int posture = 0; // 1 is italic
    int spacing = 1; // 0 is fixed
};
constexpr std::array<Face, 8> faces = {{{48}, {52}, {5}, {5, 0, 1}, {52, 3}, {101}, {5, 3}, {3, 0, 0, 0}}};

constexpr float units_to_cm = 400;

bool differs(float a, float b, float by) {
    return std::abs(a - b) > by;
}

} // namespace

void Hpgl2::set_font(int font) {
    font_ = font >= 0 && font < static_cast<int>(faces.size()) ? font : 0;
}

void Hpgl2::write_font() {
    const Face& face = faces[static_cast<std::size_t>(font_)];
    const int set = std::clamp(language_, 0, static_cast<int>(symbol_sets.size()) - 1);
    const Font font = {symbol_sets[static_cast<std::size_t>(set)], face.typeface, face.weight, face.posture};
    // Spacing is left out of this comparison. It can be, because the one face with fixed spacing
    // also has a typeface that no other face uses.
    if (font == written_font_) return;
    written_font_ = font;
    put("SD1," + std::to_string(font.symbols) + ",2," + std::to_string(face.spacing) + ",5," +
        std::to_string(font.posture) + ",6," + std::to_string(font.weight) + ",7," + std::to_string(font.typeface) +
        "SS");
}

/// Tells the printer of the size, direction, spacing and slant of a text, as far as they have changed.
void Hpgl2::write_lettering(const TextBox& box, float count) {
    const Point& base = box.base;
    // A base line of 4000 units for 10 characters gives cells of 400 units, or 1 cm; a width
    // fraction of 0.5 makes the letters 0.5 cm wide.
    const float width = width_fraction_ * (box.length / count) / units_to_cm;
    const float height = std::abs(box.area) / box.length * height_fraction_ / units_to_cm;
    if (differs(width, lettering_.width, 0.0005F) || differs(height, lettering_.height, 0.0005F)) {
        put("SI");
        put(width);
        put(",");
        put(height);
        lettering_.width = width;
        lettering_.height = height;
    }
    // Long base lines are scaled down until the larger part is 127, short ones are left alone:
    // (1270, 635) becomes (127, 63.5).
    const float scale = 127 / std::max({std::abs(base.x), std::abs(base.y), 127.0F});
    const float run = base.x * scale;
    const float rise = base.y * scale;
    if (differs(run, lettering_.run, 1) || differs(rise, lettering_.rise, 1)) {
        put("DI");
        put(run);
        put(",");
        put(rise);
        lettering_.run = run;
        lettering_.rise = rise;
    }
    // Extra space relative to the letter's width: none at a fraction of 0.7, and 0.4 at 0.5.
    const float spacing = (0.7F - width_fraction_) / width_fraction_;
    if (differs(spacing, lettering_.spacing, 0.0005F)) {
        put("ES");
        put(spacing);
        lettering_.spacing = spacing;
    }
    const float slant = box.slant();
    if (slant != lettering_.slant) {
        put("SL");
        if (std::abs(slant) >= 0.01F) put(slant);
        lettering_.slant = slant;
    }
}

void Hpgl2::text(std::string_view characters) {
    if (characters.empty()) return;
    write_attributes();
    end_steps();
    if (pending_ == Pending::move) {
        absolute_ = true;
        go_to(truncated(current_), false);
    }
    write_font();
    // A base line shorter than one unit gets no label, and the divisions by its length are never
    // reached.
    if (const TextBox box = text_box(current_); box.length >= 1) {
        write_lettering(box, static_cast<float>(characters.size()));
        put("LB" + plain_text(characters) + "\a");
    }
    current_ = base_line_end_;
    pending_ = Pending::after_text;
    absolute_ = true;
}

} // namespace quav
