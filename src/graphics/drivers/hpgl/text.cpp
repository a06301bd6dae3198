/*
 * Writes labels and character markers as HP-GL. A text passes through the choice of a character
 * set, the move to its start, its size, direction, spacing and slant, and last the label itself in
 * characters that the set can show. The labels and the markers share the record of what was last
 * sent, lettering_, and leave out what has not changed, so whatever sends one of these
 * instructions must also note it there. The end of the base line has to be set before a text,
 * since it becomes the current point afterwards.
 */
#include "graphics/drivers/hpgl/hpgl.h"
#include "graphics/drivers/shared/tables.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {

/// The plotter's character sets by the national ones, from 1 on.
constexpr std::array<int, 11> full_sets = {0, 32, 30, 33, 34, 35, 36, 37, 38, 39, 31};
// The sets for plotters that do not draw arcs. Only the values 2 to 4 here lead to replaced
// characters in own_characters; set 0 and those of full_sets do not.
constexpr std::array<int, 11> small_sets = {0, 3, 3, 2, 2, 0, 2, 4, 4, 3, 2};

/// The smaller plotters put national letters together from two characters.
constexpr std::string_view replaced = "'@[\\]^`{|}~";
using Replacements = std::array<std::string_view, 11>;
// Each row has one entry for each character of replaced, in the same order, so the two must change
// together. In the second row, for instance, '[' at place 2 becomes "A{".
constexpr std::array<Replacements, 8> replacements = {{
    {"'", "@", "\\", "[", "A|", " ", "`", "^", "]", "a~", " "},
    {"'", "@", "A{", "O{", "A|", " ", "`", "a}", "o}", "a~", " "},
    {"~", "@", "A{", "O{", "U{", " ^", " `", "a}", "o}", "u}", " "},
    {"~", "a`", " |", "\\", " ", " ^", " `", "e'", "u`", "e`", " }"},
    {"~", "@", " |", "\\", "e'", " ^", "u`", "a`", "o`", "e`", "i`"},
    {" '", "@", "\\", "N|", "#", " ^", "`", " ", "n~", "c", " ~"},
    {" '", "@", "A|", "C", "O|", " ^", "`", "a~", "c", "o~", " "},
    {"~", "E", "A{", "O{", "A|", "U{", "e'", "a}", "o}", "a|", "u}"},
}};
// Rows count from 1 here, so own_characters takes one off before it looks into replacements.
constexpr std::array<int, 11> replacement_rows = {0, 1, 2, 3, 4, 0, 5, 6, 7, 2, 8}; // by national set, 0 for none

// Gives an index from 0 to 10 for the tables above: languages below 1 count as 1 and those above
// 11 as 11.
std::size_t set_number(int language) {
    return static_cast<std::size_t>(std::clamp(language, 1, 11) - 1);
}

// Plotter units in one centimetre; lengths are divided by it because SI takes centimetres.
constexpr float units_to_cm = 400;

} // namespace

void Hpgl::set_up_point(Point tip) {
    prepare_output();
    MappedDevice::set_up_point(tip);
}

void Hpgl::set_base_line_end(Point end) {
    prepare_output();
    MappedDevice::set_base_line_end(end);
}

void Hpgl::set_text_fractions(float width, float height) {
    if (model_ >= 7550) width_fraction_ = width; // the smaller plotters have characters of one width
    height_fraction_ = height;
}

// Compares with the size last written, not last asked for, so many changes below 0.01 cannot add
// up unnoticed. Width and height go out together even if only one has changed.
void Hpgl::write_size(float width, float height) {
    const auto differs = [](float a, float b) { return std::abs(a - b) > 0.01F; };
    if (!differs(height, lettering_.height) && !differs(width, lettering_.width)) return;
    lettering_.width = width;
    lettering_.height = height;
    put("SI");
    put(width);
    put(",");
    put(height);
}

/// A marker on the larger plotters: a character of their symbols.
void Hpgl::write_symbol(int type) {
    constexpr std::string_view symbols = "OCHDEAFBLGIJKNM";
    // Any pending state, also that after a text, needs the position written, as a label leaves the
    // pen at its own end and not at the marker's place.
    if (pending_ != Pending::nothing) go_to(truncated(current_), false);
    if (!lettering_.symbols) put("SA");
    lettering_.symbols = true;
    write_size(marker_size_, 5 * marker_size_ / 3.75F);
    // A slanting or upright text direction would turn the symbol too. The new direction is noted,
    // so that the next text writes its own again if it differs.
    if (lettering_.rise != 0) {
        lettering_.run = 20;
        lettering_.rise = 0;
        put("DI20.0,.0");
    }
    if (lettering_.slant != 0) put("SL");
    lettering_.slant = 0;
    // Types outside the list get the first symbol, 'O'.
    const auto symbol = type >= 0 && type < static_cast<int>(symbols.size()) ? static_cast<std::size_t>(type) : 0;
    put("LB" + std::string(symbols.substr(symbol, 1)) + "\a");
    // The label moves the pen on, while current_ stays at the marker; the next line therefore has
    // to go back there by an absolute position.
    coordinates_ = Coordinates::absolute;
    pending_ = Pending::move;
}

/// Tells the plotter of the size, direction, spacing and slant of a text, as far as they have changed.
void Hpgl::write_lettering(const TextBox& box, float count) {
    const Point& base = box.base;
    // Each character's share of the base line, narrowed by the width fraction: 1600 units for 4
    // characters at 0.7 give 400 * 0.7 / 400 = 0.7 cm. The count must not be 0, which text ensures
    // by leaving early.
    write_size(width_fraction_ * box.length / count / units_to_cm,
               std::abs(box.height()) * height_fraction_ / units_to_cm);
    // Brings the longer component down to 127 and leaves shorter base lines as they are: (254,
    // 100) becomes (127, 50), but (40, 0) stays.
    const float scale = 127 / std::max({std::abs(base.x), std::abs(base.y), 127.0F});
    const float run = base.x * scale;
    const float rise = base.y * scale;
    if (std::abs(run - lettering_.run) > 1 || std::abs(rise - lettering_.rise) > 1) {
        lettering_.run = run;
        lettering_.rise = rise;
        put("DI");
        put(run);
        put(",");
        put(rise);
    }
    if (model_ >= 7550) {
        // Extra space as a part of the usual one: a width fraction of 2/3 or a height fraction of
        // 1/2 gives 0, and smaller fractions spread the characters or lines.
        const float space = 2 / (3 * width_fraction_) - 1;
        const float line_space = 1 / (2 * height_fraction_) - 1;
        if (space != lettering_.space || line_space != lettering_.line_space) {
            lettering_.space = space;
            lettering_.line_space = line_space;
            put("ES");
            put(space);
            put(",");
            put(line_space);
        }
    }
    const float slant = box.slant();
    if (slant != lettering_.slant) {
        lettering_.slant = slant;
        put("SL");
        // SL without a number sets the letters upright again.
        if (std::abs(slant) >= 0.01F) put(slant);
    }
}

/// The characters by which the plotter's current set shows a text.
std::string Hpgl::own_characters(std::string_view characters) const {
    std::string text = plain_text(characters);
    const int row = replacement_rows[set_number(language_)];
    // Must come after text has noted the set in lettering_, since that decides whether anything is
    // replaced.
    if (lettering_.characters < 2 || lettering_.characters > 4 || row == 0) return text;
    std::string own;
    for (const char c : text) {
        const std::size_t place = replaced.find(c);
        if (place != replaced.npos)
            own += replacements[static_cast<std::size_t>(row - 1)][place];
        else if (c == '#' && (language_ == 8 || language_ == 9))
            own += ' ';
        else
            own += c == '_' ? std::string(" _") : std::string(1, c);
    }
    return own;
}

void Hpgl::text(std::string_view characters) {
    if (characters.empty()) return;
    prepare_output();
    const int set = (draws_arcs() ? full_sets : small_sets)[set_number(language_)];
    if (set != lettering_.characters) {
        lettering_.characters = set;
        put("CS");
        put(set);
    }
    // Only a real move is written. After another text the pen is left where that label ended, so
    // that the texts run on.
    if (pending_ == Pending::move) go_to(truncated(current_), false);
    if (pen_down_) put("PU");
    pen_down_ = false;
    // A base line shorter than one unit gives no label, yet the current point still goes to its
    // end below.
    if (const TextBox box = text_box(current_); box.length >= 1) {
        if (model_ >= 7550 && lettering_.symbols) put("SS");
        lettering_.symbols = lettering_.symbols && model_ < 7550;
        // The count is of the characters passed in, before own_characters may make two out of one.
        write_lettering(box, static_cast<float>(characters.size()));
        put("LB" + own_characters(characters) + "\a");
    }
    current_ = base_line_end_;
    pending_ = Pending::after_text;
    coordinates_ = Coordinates::absolute;
}

} // namespace quav
