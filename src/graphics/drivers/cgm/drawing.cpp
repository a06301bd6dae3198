/*
 * Turns pen movements, areas, markers, arcs and text into metafile elements. Points pass through
 * `map_` and gather in `line_`, so that many short strokes become one polyline. `written_` holds
 * the attribute values the file already has, and a new value is written just before the element
 * that needs it. The gathered line must go out before such a change or another element, or its
 * points would take the new attributes. The methods share `pen_point_`, and `move_pending_` tells
 * `draw` to begin a new line there.
 */
#include "graphics/drivers/cgm/cgm.h"
#include "graphics/drivers/shared/tables.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {

constexpr float same_size = 1e-5F;
constexpr int points_only = 2; // a line code

} // namespace

/// Writes the line that waits.
void Cgm::write_line() {
    if (line_.size() < 2) return;
    file_->begin(cgm::polyline);
    file_->put_line(line_);
    file_->end();
    line_.clear();
    // The next `draw` then starts a new line at `pen_point_`, so a line split in two still joins
    // up.
    move_pending_ = true;
}

// Writes nothing itself: of several moves in a row only the last counts, and a gathered line waits
// for the next `draw`.
void Cgm::move(Point to) {
    pen_point_ = map_(to);
    move_pending_ = true;
    // The start is not put in `line_`. After a move to A and draws to B and C the list is B, C,
    // and `end_area` adds A.
    if (in_area_ && line_.empty()) area_start_ = pen_point_;
}

void Cgm::draw(Point to) {
    constexpr std::size_t longest_line = 128;
    const Point p = map_(to);
    if (in_area_) {
        line_.push_back(p);
        pen_point_ = p;
        return;
    }
    if (colour_ != written_.line_colour || width_ != written_.line_width) {
        write_line();
        write_changed(cgm::line_colour, colour_, written_.line_colour);
        write_changed(cgm::line_width, width_, written_.line_width, same_size);
    }
    // A dot is a line from p to p with line type 1. The line before it must go out first, as it
    // may have another type.
    if (line_code_ == points_only) {
        write_line();
        write_changed(cgm::line_type, 1, written_.line_type);
        line_ = {p, p};
        write_line();
    } else {
        // The full line is written and `move_pending_` set, so the block below opens the next one
        // with the 128th point again.
        if (line_.size() == longest_line) write_line();
        if (line_type_ != written_.line_type) {
            write_line();
            write_changed(cgm::line_type, line_type_, written_.line_type);
        }
        if (move_pending_) {
            write_line();
            line_ = {pen_point_};
        }
        line_.push_back(p);
        move_pending_ = false;
    }
    pen_point_ = p;
}

void Cgm::begin_area(int style) {
    write_line();
    line_.clear();
    const Interior interior = choose_interior(style);
    if (interior != written_.interior) {
        constexpr std::array<std::string_view, 4> names = {"HOLLOW", "SOLID", "PAT", "HATCH"};
        file_->begin(cgm::interior_style);
        // `Interior` counts from 1 here, the element and `names` from 0: solid is written as 1,
        // SOLID.
        file_->put(interior - 1, names[static_cast<std::size_t>(interior - 1)]);
        file_->end();
        written_.interior = interior;
    }
    // A pattern brings the colours of its own cells, so the fill colour does not matter to it.
    if (interior != pattern) write_changed(cgm::fill_colour, colour_, written_.fill_colour);
    in_area_ = true;
}

void Cgm::end_area() {
    // An outline that is cut at the window need not come back to its first corner.
    if (!line_.empty() && line_.back() != area_start_) line_.push_back(area_start_);
    file_->begin(cgm::polygon);
    file_->put_line(line_);
    file_->end();
    line_.clear();
    in_area_ = false;
    move_pending_ = true;
}

void Cgm::marker(int type) {
    constexpr std::array<int, 9> types = {1, -1, -2, 2, 5, -5, -6, 4, 3};
    write_line();
    // Types outside 0 to 8 become 1, which also keeps the index inside the table.
    write_changed(cgm::marker_type, type >= 0 && type <= 8 ? types[static_cast<std::size_t>(type)] : 1,
                  written_.marker_type);
    write_changed(cgm::marker_colour, colour_, written_.marker_colour);
    write_changed(cgm::marker_size, marker_size_, written_.marker_size, same_size);
    write(cgm::polymarker, pen_point_);
    move_pending_ = true;
}

void Cgm::arc(Point centre, Point end, int direction) {
    write_line();
    const Point middle = map_(centre);
    const Point to = map_(end);
    // The radius comes from the pen's position alone; the distance of `end` from the centre is not
    // used.
    const float radius = std::hypot(pen_point_.x - middle.x, pen_point_.y - middle.y);
    // An end that meets the start means a full circle. That element is a filled one, so it takes
    // the fill colour and needs a hollow interior to show just its outline.
    if (std::abs(to.x - pen_point_.x) <= same_size && std::abs(to.y - pen_point_.y) <= same_size) {
        write_changed(cgm::fill_colour, colour_, written_.fill_colour);
        if (written_.interior != hollow) {
            file_->begin(cgm::interior_style);
            file_->put(0, "HOLLOW");
            file_->end();
            written_.interior = hollow;
        }
        write(cgm::circle, middle, radius);
    } else {
        write_changed(cgm::line_type, line_type_, written_.line_type);
        write_changed(cgm::line_colour, colour_, written_.line_colour);
        write_changed(cgm::line_width, width_, written_.line_width, same_size);
        const Point from_start = {pen_point_.x - middle.x, pen_point_.y - middle.y, 0};
        const Point from_end = {to.x - middle.x, to.y - middle.y, 0};
        // The element runs one way round, from its first vector to its second. Direction 1
        // therefore exchanges them: from (1, 0) to (0, 1) is written as (0, 1), (1, 0).
        write(cgm::arc_centre, middle, direction == 1 ? from_end : from_start, direction == 1 ? from_start : from_end,
              radius);
    }
    pen_point_ = to;
    move_pending_ = true;
}

void Cgm::set_line_code(int code) {
    constexpr std::array<int, 7> types = {0, 1, 1, 3, 2, 4, 5};
    line_code_ = code;
    // Codes outside the table are negated: 3 gives 3, 4 gives 2, but 7 gives -7.
    line_type_ = code >= 0 && code <= 6 ? types[static_cast<std::size_t>(code)] : -code;
}

void Cgm::set_line_width(int index) {
    // Index 64 gives 0.5 and 128 gives 1; above that the steps are sixteenths, so 129 gives 1.125.
    width_ = index <= 128 ? static_cast<float>(index) / 128 : 1 + static_cast<float>(index - 127) / 16;
}

void Cgm::set_width_factor(int tenths) {
    width_ = std::max(0.1F * static_cast<float>(tenths), 0.1F);
}

void Cgm::set_marker_size(float size) {
    const float smallest = metric_ ? 0.3F : 0.003F;
    marker_size_ = size * map_.scale();
    // Only sizes below about a third of `smallest` are raised: in metric units 0.09 becomes 0.3,
    // while 0.1 stays.
    if (smallest / 3.1F > marker_size_) marker_size_ = smallest;
}

void Cgm::write_text_attributes(const TextBox& box, float count) {
    constexpr float capital_width = 0.7F; // of a character's cell
    constexpr float same_factor = 1e-4F;
    const auto& [base, up, length, area] = box;
    const float height = std::hypot(up.x, up.y) * height_fraction_;
    const float advance = length / count;
    write_changed(cgm::character_height, height, written_.character_height, same_size);
    // Spacing and expansion are fractions of the height and together make up advance / height.
    // With advance 2, height 2 and a width fraction of 0.35 both are 0.5. Height, length and count
    // are divisors and must not be zero.
    write_changed(cgm::character_spacing, (1 - width_fraction_ / capital_width) * advance / height,
                  written_.character_spacing, same_factor);
    write_changed(cgm::character_expansion, advance * width_fraction_ / capital_width / height,
                  written_.character_expansion, same_factor);
    const std::array<float, 4> orientation = {up.x * height_fraction_ / height, up.y * height_fraction_ / height,
                                              base.x / length, base.y / length};
    const auto same = [](float a, float b) { return std::abs(a - b) <= same_factor; };
    if (!std::equal(orientation.begin(), orientation.end(), written_.orientation.begin(), same)) {
        write(cgm::character_orientation, orientation[0], orientation[1], orientation[2], orientation[3]);
        written_.orientation = orientation;
    }
    write_changed(cgm::text_colour, colour_, written_.text_colour);
    write_changed(cgm::character_set, language_, written_.character_set);
    write_changed(cgm::text_font, font_ + 1, written_.font);
}

void Cgm::text(std::string_view characters) {
    constexpr std::size_t longest_text = 254;
    if (characters.empty()) return;
    write_line();
    const TextBox box = text_box(pen_point_);
    if (box.base != Point{} && box.up != Point{}) {
        write_text_attributes(box, static_cast<float>(characters.size()));
        file_->begin(cgm::text);
        file_->put(pen_point_);
        file_->put(1, "FINAL");
        // Longer text is cut, yet the attributes were worked out from the full count: 300
        // characters keep the advance of length / 300.
        file_->put(std::string_view(plain_text(characters.substr(0, longest_text))));
        file_->end();
    }
    pen_point_ = base_line_end_;
    move_pending_ = true;
}

} // namespace quav
