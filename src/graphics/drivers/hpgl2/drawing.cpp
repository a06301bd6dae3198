/*
 * Turns moves, lines, areas, markers and arcs into HP-GL/2. Moves are mostly only noted, and a
 * later line or arc writes the position it starts from. Lines go through go_to, which writes
 * either an absolute position or a step in an open list, while attributes are set as wanted and
 * reach the file when something is drawn. An open list has to be closed by end_steps before
 * another instruction, because its digits are letters and signs too. An area is begun by
 * begin_area, takes its corners from move and draw, and is filled by end_area.
 */
#include "graphics/drivers/hpgl2/hpgl2.h"
#include "graphics/drivers/shared/numbers.h"
#include "graphics/drivers/shared/tables.h"

#include <algorithm>

namespace quav {

namespace {

// Also the width at factor 0, and the one which the factors multiply.
constexpr float usual_width = 0.2F; // in mm
constexpr float widest = 5;

/// What the printer calls a line type, by the last digit of its code from 3 on.
constexpr std::array<char, 7> line_patterns = {'1', '2', '5', '3', '4', '6', '8'};

/// Codes whose last digit is 2 or 3 are dots, which need round line ends and a pen wide enough to be seen.
bool is_dotted(int line_code) {
    return line_code % 10 == 2 || line_code % 10 == 3;
}

} // namespace

// Without the semicolon the printer would read the next instruction as further digits of the list.
void Hpgl2::end_steps() {
    if (in_steps_) put(";");
    in_steps_ = false;
}

// After absolute_ has been set the pen only moves, whatever draw says, and the following steps
// count from there. Otherwise a step is written relative to last_, and none at all if the place is
// the same.
void Hpgl2::go_to(Place to, bool draw) {
    if (absolute_) {
        end_steps();
        if (pen_down_) put("PU");
        pen_down_ = false;
        put("PA" + std::to_string(to.x) + "," + std::to_string(to.y));
        absolute_ = false;
    } else if (to != last_) {
        if (!in_steps_) put("PE7");
        in_steps_ = true;
        // The sign lifts the pen for the next step alone; a step without it draws.
        if (!draw) put("<");
        put_step(to.x - last_.x);
        put_step(to.y - last_.y);
        if (!draw) put("__"); // a dot where the pen comes down
        pen_down_ = true;
    }
    // Steps are taken between truncated places, not between exact points, so rounding errors do
    // not add up along a line.
    last_ = to;
}

void Hpgl2::move(Point to) {
    current_ = map_(to);
    // Outside an area nothing is written yet, so of several moves in a row only the last counts.
    if (fill_ == Fill::none) {
        pending_ = Pending::move;
        return;
    }
    // PM must come after the first corner's position, because the polygon begins where the pen is.
    // An absolute position also closes an open list of steps first.
    absolute_ = true;
    go_to(truncated(current_), false);
    put("PM"); // the corners of the area follow
    pending_ = Pending::nothing;
}

void Hpgl2::draw(Point to) {
    write_attributes();
    // With line code 2 the start of the line is left out, and its end is reached with the pen up.
    const bool points_only = wanted_.line_code == 2;
    if (pending_ != Pending::nothing && !points_only) go_to(truncated(current_), false);
    current_ = map_(to);
    go_to(truncated(current_), !points_only);
    pending_ = Pending::nothing;
}

void Hpgl2::begin_area(int style) {
    constexpr int first_shading = 128; // seven levels of each pen
    constexpr std::array<int, 7> levels = {2, 5, 15, 30, 40, 60, 90};
    const int shadings = has_colours() ? 49 : 7;
    // Forgets the pen saved for an earlier area, or end_area would bring it back after an area
    // that saved none.
    line_pen_ = -1;
    if (colours_ == Colours::eight_pens || style == 2) return;
    int level = 0;
    // With greys there is one pen for all lines, so the colour shows in areas as a percentage of
    // black instead.
    if (style == 1 && colours_ == Colours::greys && wanted_.pen > 0) {
        fill_ = Fill::shading;
        level = greys_[static_cast<std::size_t>(fill_colour_)];
    } else if (style == 1) {
        fill_ = Fill::solid;
    } else if (style >= 3 && style <= 10) {
        fill_ = Fill::pattern;
        // Styles 3 to 10 are the patterns 1 to 8, numbered as in define_pattern.
        level = style - 2;
    } else if (style >= first_shading && style < first_shading + shadings) {
        const int shading = style - first_shading;
        fill_ = Fill::shading;
        // Style 141 is shading 13: 13 % 7 = 6 gives 90 percent, and 13 / 7 + 1 gives pen 2. With
        // greys only the first seven are allowed, which keeps the pen at 1.
        level = levels[static_cast<std::size_t>(shading % 7)];
        line_pen_ = wanted_.pen;
        wanted_.pen = shading / 7 + 1;
    } else {
        return;
    }
    wanted_.line_code = 1;
    write_attributes();
    end_steps();
    // One number for kind and level. Levels reach at most 100 and patterns start at 1, so solid is
    // 100, shadings lie from 1000 to 1100 and patterns from 1101 on, without overlap.
    const int code = static_cast<int>(fill_) * 100 + level;
    if (code == written_fill_) return;
    written_fill_ = code;
    put("FT");
    put(static_cast<int>(fill_));
    if (fill_ == Fill::solid) return;
    put(",");
    put(level);
}

void Hpgl2::end_area() {
    if (fill_ == Fill::none) return;
    // The leading semicolon ends the corners' list, so end_steps is not needed.
    put(";PM2FP");
    in_steps_ = false;
    // Only the wanted pen changes back; SP follows when something is next drawn.
    if (line_pen_ != -1) wanted_.pen = line_pen_;
    fill_ = Fill::none;
    pending_ = Pending::move;
    absolute_ = true;
}

void Hpgl2::marker(int type) {
    const int line_code = wanted_.line_code;
    wanted_.line_code = 1;
    write_attributes();
    const int half = static_cast<int>(marker_size_) / 2;
    const Place centre = truncated(current_);
    // Strokes lie on a grid with steps of a quarter of the marker size, cut to whole units: size
    // 7.8 gives half 3 and steps of 1. Type numbers and shapes come from marker_strokes.
    for (const MarkerStroke& stroke : marker_strokes(type))
        go_to({centre.x - half + stroke.x * (half / 2), centre.y - half + stroke.y * (half / 2)}, stroke.draw);
    wanted_.line_code = line_code;
    pending_ = Pending::move;
}

void Hpgl2::arc(Point centre, Point end, int direction) {
    write_attributes();
    end_steps();
    // An arc has no relative start here, so a pending move is written as an absolute position.
    if (pending_ != Pending::nothing) {
        absolute_ = true;
        go_to(truncated(current_), false);
    }
    if (!pen_down_) put("PD");
    pen_down_ = true;
    const Point middle = map_(centre);
    const Point to = map_(end);
    if (const std::string instruction = arc_instruction(current_, to, middle, direction); !instruction.empty())
        put(instruction + ";");
    // Changed only now, since the instruction above needs the arc's start. Steps after the arc
    // count from its end.
    current_ = to;
    last_ = truncated(to);
    pending_ = Pending::nothing;
}

void Hpgl2::set_line_code(int code) {
    const int kind = code % 10;
    wanted_.line_code = kind <= 2 ? kind : code;
    // Makes the line type differ from the written one, so it is sent again even if it was already
    // 2.
    if (kind == 2) written_.line_code = -1;
}

void Hpgl2::set_colour(int index) {
    // The pen and the fill colour have limits of their own: with greys, colour 2 draws with pen 1
    // but fills with the grey of entry 2.
    wanted_.pen = index > highest_pen_ ? 1 : index;
    fill_colour_ = index >= static_cast<int>(greys_.size()) ? 1 : index;
}

void Hpgl2::set_width_factor(int tenths) {
    // Factor 50 gives 0.2 * 5 = 1 mm; from 250 on the width stays at 5 mm.
    wanted_.width = tenths == 0 ? usual_width : std::min(usual_width * (static_cast<float>(tenths) / 10), widest);
}

void Hpgl2::set_dash_scale(int tenths) {
    wanted_.dash_scale = tenths == 0 ? 1 : static_cast<float>(tenths) / 10;
}

void Hpgl2::set_marker_size(float size) {
    marker_size_ = size * map_.scale();
    // Sizes under 5 units become 80, which is 2 mm.
    if (marker_size_ < 5) marker_size_ = 80;
}

/// Tells the printer what has changed.
void Hpgl2::write_attributes() {
    constexpr float dot_width = 0.36F;
    if (wanted_.pen != written_.pen) {
        end_steps();
        put("SP");
        put(wanted_.pen);
        written_.pen = wanted_.pen;
    }
    if (wanted_.line_code != written_.line_code || wanted_.dash_scale != written_.dash_scale) write_line_type();
    const float width = is_dotted(wanted_.line_code) ? std::max(wanted_.width, dot_width) : wanted_.width;
    if (width != written_.width) {
        end_steps();
        put("PW");
        put(width);
        written_.width = width;
    }
}

/// The tens of a line code are the pattern's length in percent of the page, from 10 on fitted to the line.
void Hpgl2::write_line_type() {
    end_steps();
    const int kind = wanted_.line_code % 10;
    int percent = wanted_.line_code / 10;
    // Line ends come before the type: round ones for dots, and LA alone takes them back when the
    // type before was dotted.
    if (is_dotted(wanted_.line_code))
        put("LA1,4");
    else if (is_dotted(written_.line_code))
        put("LA");
    put("LT");
    if (kind >= 3) {
        if (percent >= 10) {
            percent -= 10;
            put("-");
        }
        const char pattern = line_patterns[static_cast<std::size_t>(kind - 3)];
        // Code 28 has kind 8 and 2 percent, doubled for its pattern: LT6,4.0,0. Code 105 has 10 in
        // front, which leaves 0 after the sign, so the length is 5 mm times the dash scale:
        // LT-5,5.0,1.
        float length = percent != 0 ? static_cast<float>(percent) : 5 * wanted_.dash_scale;
        if (kind == 3) length /= 2;
        if (pattern == '6' || pattern == '8') length *= 2;
        put(std::string(1, pattern) + ",");
        put(length);
        // The last number tells whether the length is in percent, 0, or in millimetres, 1.
        put(percent != 0 ? ",0" : ",1");
    }
    written_.line_code = wanted_.line_code;
    written_.dash_scale = wanted_.dash_scale;
}

} // namespace quav
