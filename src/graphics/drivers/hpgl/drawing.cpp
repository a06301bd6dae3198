/*
 * Turns moves, lines, arcs and markers into HP-GL text that leaves out what the plotter already
 * knows. move only notes a position as pending, and the next draw or arc travels there with the
 * pen up, so moves in a row cost one step. go_to writes the steps in whole plotter units, with
 * coordinates_ telling whether the next needs PA, PR or just a comma. An instruction put between
 * steps, other than PU and PD, has to be followed by interrupt_steps or a reset of coordinates_,
 * or a comma would continue the wrong instruction.
 */
#include "graphics/drivers/hpgl/hpgl.h"
#include "graphics/drivers/shared/numbers.h"
#include "graphics/drivers/shared/tables.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {

constexpr int points_only = 2; // a line code

/// What the plotter calls a line type, by the last digit of its code from 3 to 8.
constexpr std::array<char, 6> line_patterns = {'1', '2', '5', '3', '4', '6'};

} // namespace

// Differences are taken between truncated places, so rounding does not add up along a path. After
// PA10,20 the places 30,20 and 30,25 give PR20,0 and then ,0,5.
void Hpgl::go_to(Place to, bool draw) {
    if (draw != pen_down_) put(draw ? "PD" : "PU");
    pen_down_ = draw;
    const auto pair = [](int x, int y) { return std::to_string(x) + "," + std::to_string(y); };
    if (coordinates_ == Coordinates::absolute) {
        put("PA" + pair(to.x, to.y));
        coordinates_ = Coordinates::relative;
    } else {
        put((coordinates_ == Coordinates::relative ? "PR" : ",") + pair(to.x - last_.x, to.y - last_.y));
        coordinates_ = Coordinates::continuing;
    }
    last_ = to;
}

/// Another instruction ends a list of steps.
void Hpgl::interrupt_steps() {
    if (coordinates_ == Coordinates::continuing) coordinates_ = Coordinates::relative;
}

void Hpgl::move(Point to) {
    prepare_output();
    current_ = map_(to);
    pending_ = Pending::move;
}

void Hpgl::draw(Point to) {
    prepare_output();
    const Point p = map_(to);
    const Place place = truncated(p);
    if (line_code_ != points_only && pending_ != Pending::nothing) go_to(truncated(current_), false);
    write_line_type();
    // A point is a pen-up step to its place, then a step of 0,0 with the pen down.
    if (line_code_ == points_only) go_to(place, false);
    go_to(place, true);
    pending_ = Pending::nothing;
    current_ = p;
}

/// The tens of a line code are the pattern's length; on the larger plotters those from 10 on are fitted to the line.
void Hpgl::write_line_type() {
    const int code = line_code_ == points_only ? 1 : line_code_;
    if (code == written_line_code_) return;
    written_line_code_ = code;
    interrupt_steps();
    put("LT");
    const int kind = code % 10;
    if (kind < 3 || kind > 8) return;
    written_dash_scale_ = dash_scale_;
    // Code 43 has length 4 and gives LT1,4.0; 113 on a 7550 gives LT-1,1.0; 5 has no tens and
    // takes pattern_length_, where 1.623 is doubled to 3.246.
    int given = code / 10;
    if (given >= 10 && model_ >= 7550) {
        put("-");
        given -= 10;
    }
    const char pattern = line_patterns[static_cast<std::size_t>(kind - 3)];
    float length = pattern_length_ * dash_scale_;
    if (kind == 3)
        length /= 2;
    else if (fitted_dashes_ && pattern >= '4')
        length *= 2;
    put(std::string(1, pattern) + ",");
    put(given != 0 ? static_cast<float>(given) : length);
}

void Hpgl::arc(Point centre, Point end, int direction) {
    prepare_output();
    const Point middle = map_(centre);
    const Point to = map_(end);
    if (!draws_arcs()) {
        current_ = to;
        pending_ = Pending::move;
        return;
    }
    if (pending_ != Pending::nothing) go_to(truncated(current_), false);
    write_line_type();
    if (!pen_down_) put("PD");
    pen_down_ = true;
    constexpr float farthest = 32767; // for the smaller plotters
    const std::string instruction = arc_instruction(current_, to, middle, direction);
    // With a centre too far off for the smaller plotters, a straight line to the end stands in for
    // the arc.
    if (!instruction.empty() && model_ <= 7475 && std::max(std::abs(middle.x), std::abs(middle.y)) > farthest) {
        if (coordinates_ == Coordinates::continuing) coordinates_ = Coordinates::absolute;
        go_to(truncated(to), true);
    } else {
        put(instruction);
    }
    current_ = to;
    last_ = truncated(to);
    pending_ = Pending::nothing;
    // The arc ends where the plotter reckons it, so the next point is given absolutely and not as
    // a step from last_.
    coordinates_ = Coordinates::absolute;
}

void Hpgl::marker(int type) {
    if (model_ > 7475) {
        write_symbol(type);
        return;
    }
    if (written_line_code_ != 1) {
        written_line_code_ = 1;
        interrupt_steps();
        put("LT");
    }
    // With a marker_size_ of 15, half is 7 and a grid step 3: around 1000 the grid starts at 993
    // and its position 2 is 999.
    const int half = static_cast<int>(marker_size_) / 2;
    const Place centre = truncated(current_);
    if (type <= 8)
        for (const MarkerStroke& stroke : marker_strokes(type))
            go_to({centre.x - half + stroke.x * (half / 2), centre.y - half + stroke.y * (half / 2)}, stroke.draw);
    pending_ = Pending::move;
}

void Hpgl::set_colour(int index) {
    const bool by_hand = model_ == 7470 && !alone_;
    wanted_pen_ = index > pens_ && !by_hand ? 1 : index;
    setup_due_ = pen_due_ = true;
}

void Hpgl::set_dash_scale(int tenths) {
    dash_scale_ = tenths == 0 ? 1 : static_cast<float>(tenths) / 10;
    // A plain line has no dashes to rescale; for others -1 makes the next draw send the type
    // again.
    if (dash_scale_ != written_dash_scale_ && written_line_code_ > 2) written_line_code_ = -1;
}

void Hpgl::set_marker_size(float size) {
    // A sheet that is due comes first, because take_limits may change the scale used below.
    prepare_output();
    if (model_ <= 7475) {
        marker_size_ = size * map_.scale();
        if (marker_size_ < 5) marker_size_ = 80;
    } else {
        marker_size_ = 100 * size * sheet_[3]; // in centimetres
        if (marker_size_ < 0.1F) marker_size_ = 0.3F;
    }
}

} // namespace quav
