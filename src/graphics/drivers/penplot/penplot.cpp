/*
 * Breaks lines, dash patterns, markers and characters into move and draw steps and hands them to a
 * plot file writer shared by the whole run. Page and pen changes, and the move to a line's start,
 * are held back until something is drawn or moved, so that repeated changes leave one step.
 * Positions pass through `map_` into centimetres and are clamped to the plot when they are
 * written. Markers, texts and arcs leave a move pending, because the pen is then not at the
 * current point.
 */
#include "graphics/drivers/penplot/penplot.h"

#include "graphics/drivers/shared/tables.h"
#include "graphics/kernel/glyphs.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace quav {

namespace {

constexpr float side = 80; // of the plot, in centimetres

/// A piece of a line pattern, its length before the scale.
struct Dash {
    // In centimetres at scale 1. `code` says whether the pen draws or moves over this length, and
    // `next` is the element that follows.
    float length;
    int code;
    int next;
};
// Each pattern is a closed ring of elements, starting at 2 * (line code - 3): dotted runs 0, 1,
// dashed 2, 3 and dash-dot 4 to 7. Element 6 has no length: it draws to where the pen already is,
// which makes the dot.
constexpr std::array<Dash, 8> dash_table = {{{0.02F, PenPlotFile::draw, 1},
                                             {0.25F, PenPlotFile::move, 0},
                                             {0.25F, PenPlotFile::draw, 3},
                                             {0.25F, PenPlotFile::move, 2},
                                             {0.25F, PenPlotFile::draw, 5},
                                             {0.125F, PenPlotFile::move, 6},
                                             {0, PenPlotFile::draw, 7},
                                             {0.125F, PenPlotFile::move, 4}}};
constexpr int points_only = 2;
constexpr int dotted = 3; // then dashed and dash-dot
constexpr int dash_dot = 5;

const Dash& dash(int element) {
    return dash_table[static_cast<std::size_t>(element)];
}

// The right side is left open here, since `right_limit_` depends on the viewport and is applied in
// `move` and `draw`.
Point in_plot(const Point& p) {
    return {std::max(p.x, 0.0F), std::clamp(p.y, 0.0F, side), 0};
}

/// The writer stays for the whole run: it knows whether a file goes on.
PenPlotFile& plot_file() {
    static PenPlotFile file;
    return file;
}

} // namespace

std::unique_ptr<Device> open_penplot(const OpenOptions& options) {
    return std::make_unique<PenPlot>(options);
}

PenPlot::PenPlot(const OpenOptions& options) : MappedDevice(side), file_(plot_file()), right_limit_(2 * side) {
    constexpr int usual_unit = 13;
    // The larger of the two options wins. Without either the result is 1, which stands for unit
    // 13.
    const int unit = std::max({options.variant, options.integers[0], 1});
    file_.open(unit == 1 ? usual_unit : unit);
}

// Shorter spans get the first values, and longer ones keep what they hold beyond the tables.
void PenPlot::data(std::span<int> integers, std::span<float> reals) const {
    constexpr std::array<int, 24> whole = {0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 33, 1, 0, 1, 0, 7};
    constexpr std::array<float, 6> real = {45, 1, 10000, side / 100, 6.25e-5F, 1};
    std::copy_n(whole.begin(), std::min(whole.size(), integers.size()), integers.begin());
    std::copy_n(real.begin(), std::min(real.size(), reals.size()), reals.begin());
}

void PenPlot::clear(int) {
    page_due_ = true;
}

void PenPlot::finish() {
    file_.put(0, 0, PenPlotFile::end);
}

void PenPlot::set_viewport(const Box& viewport) {
    MappedDevice::set_viewport(viewport);
    // This is twice the viewport's right edge, but at least 160 cm. An extent of 1 centred at 1.5
    // ends at 2, so the limit is (1 + 3) * 80 = 320 cm.
    right_limit_ = std::max(2 * side, (viewport[0].extent + 2 * viewport[0].centre) * side);
}

void PenPlot::begin_picture(int) {
    line_code_ = 1;
    set_colour(1);
}

void PenPlot::put(const Point& p, int code) {
    const Point inside = in_plot(p);
    file_.put(inside.x, inside.y, code);
}

// The page comes before the pen. The pen's number travels in the place of x, so it goes straight
// to the file and is not clamped as a position.
void PenPlot::put_waiting() {
    if (std::exchange(page_due_, false)) file_.put(0, 0, PenPlotFile::new_page);
    if (std::exchange(pen_due_, false)) file_.put(static_cast<float>(pen_), 0, PenPlotFile::take_pen);
}

void PenPlot::move(Point to) {
    put_waiting();
    current_ = map_(to);
    current_.x = std::min(current_.x, right_limit_);
    move_pending_ = true;
    // The line code of -1 in a fresh `Dashes` matches no dashed line, which makes the next one
    // start its pattern anew.
    dashes_ = {};
}

void PenPlot::draw(Point to) {
    put_waiting();
    Point p = map_(to);
    p.x = std::min(p.x, right_limit_);
    bool dashed = false;
    // Moving to the point and drawing to the same place leaves a dot; the line's start is not
    // written at all.
    if (line_code_ == points_only) {
        put(p, PenPlotFile::move);
        put(p, PenPlotFile::draw);
    } else {
        if (move_pending_) {
            current_ = in_plot(current_);
            put(current_, PenPlotFile::move);
        }
        const float length = std::hypot(p.x - current_.x, p.y - current_.y);
        // Dashes that nobody could count lie outside the plot or are too short to be seen.
        dashed = line_code_ >= dotted && line_code_ <= dash_dot && length < 10000 * dash_scale_;
        // Without a length there is no direction to divide out, and the pattern stays where it
        // stands.
        if (dashed && length == 0) return;
        if (dashed)
            draw_dashes(p);
        else
            put(p, PenPlotFile::draw);
    }
    move_pending_ = false;
    dashes_.line_code = line_code_;
    // A dashed line keeps its end as mapped, even outside the plot, so that the next piece has its
    // true direction and length. A solid one goes on from the clamped point.
    current_ = dashed ? p : in_plot(p);
}

/// The pattern goes on from one draw to the next and begins anew after a move.
void PenPlot::draw_dashes(const Point& to) {
    float left = std::hypot(to.x - current_.x, to.y - current_.y);
    const Point direction = {(to.x - current_.x) / left, (to.y - current_.y) / left, 0};
    Point at = current_;
    // Dashed from x = 10 to 10.4: the 0.25 dash ends at 10.25, the gap of 0.25 exceeds the 0.15
    // left, so the pen moves to 10.4 and `rest` keeps 0.1. The next draw moves on by that 0.1
    // before its dash begins.
    float piece = dashes_.rest;
    if (dashes_.line_code != line_code_) {
        dashes_.element = 2 * (line_code_ - dotted);
        piece = dash_scale_ * dash(dashes_.element).length;
    }
    while (piece <= left) {
        at = {at.x + piece * direction.x, at.y + piece * direction.y, 0};
        put(at, dash(dashes_.element).code);
        left -= piece;
        dashes_.element = dash(dashes_.element).next;
        piece = dash_scale_ * dash(dashes_.element).length;
    }
    put(to, dash(dashes_.element).code);
    dashes_.rest = piece - left;
}

void PenPlot::marker(int type) {
    // Stroke coordinates count in quarters of the full marker, so (2, 2) is the current point and
    // (0, 0) the lower left corner.
    const float quarter = marker_size_ / 2;
    for (const MarkerStroke& stroke : marker_strokes(type))
        put({current_.x - marker_size_ + static_cast<float>(stroke.x) * quarter,
             current_.y - marker_size_ + static_cast<float>(stroke.y) * quarter, 0},
            stroke.draw ? PenPlotFile::draw : PenPlotFile::move);
    move_pending_ = true;
}

/// Arcs are not drawn.
void PenPlot::arc(Point, Point end, int) {
    current_ = map_(end);
    move_pending_ = true;
}

void PenPlot::set_colour(int index) {
    constexpr int pens = 7;
    const int pen = index > pens ? 1 : index;
    // Going back to the earlier pen does not withdraw the change; that pen is then merely taken
    // once more.
    if (pen != pen_) pen_due_ = true;
    pen_ = pen;
}

void PenPlot::set_marker_size(float size) {
    // The size is a fraction of the plot's side: 0.05 is 4 cm across, kept as its half, 2. Sizes
    // near zero become 0.1.
    marker_size_ = 0.5F * size * side;
    if (marker_size_ <= 1e-5F) marker_size_ = 0.1F;
}

void PenPlot::write_tool(int tool, std::span<const int>, std::span<const float> reals) {
    constexpr int pattern_scale = 913;
    if (tool == pattern_scale && !reals.empty()) dash_scale_ = reals[0];
}

void PenPlot::text(std::string_view characters) {
    const Point start = current_;
    const TextBox box = text_box(start);
    const auto& [base, up, length, area] = box;
    current_ = base_line_end_;
    move_pending_ = true;
    // The current point has already moved on, so an empty or tiny text still ends at its base
    // line's end.
    if (characters.empty() || length < 0.01F || std::abs(area) < 1e-4F) return;

    constexpr float capital = 21; // its height in a glyph's units
    const float count = static_cast<float>(characters.size());
    // With a base line of 4 cm for two characters and a width fraction of 0.7, a cell's width of
    // glyph units becomes 1.4 cm. The area keeps its sign in `y_unit`, so an up direction on the
    // other side of the base line turns the letters over.
    const float x_unit = length / count * width_fraction_ / cell_width;
    const float y_unit = area / length * height_fraction_ / capital;
    const float slant = box.slant();
    const Point along = {base.x / length, base.y / length, 0};
    Point origin = start;
    for (const char character : characters) {
        // Scales and slants in the letter's own axes first, then turns the result along the base
        // line.
        const auto place = [&](const Glyph::Stroke& stroke) {
            const float y = stroke.y * y_unit;
            const float x = stroke.x * x_unit + slant * y;
            return Point{origin.x + along.x * x - along.y * y, origin.y + along.y * x + along.x * y, 0};
        };
        Point from = origin;
        bool pen_down = false;
        for (const Glyph::Stroke& stroke :
             stroke_glyph(0, national_code(static_cast<unsigned char>(character), language_)).strokes) {
            // The move is written only when a drawn stroke follows an undrawn one, so a run of
            // undrawn strokes costs a single step.
            if (stroke.draw && !pen_down) put(from, PenPlotFile::move);
            from = place(stroke);
            if (stroke.draw) put(from, PenPlotFile::draw);
            pen_down = stroke.draw;
        }
        origin = {origin.x + base.x / count, origin.y + base.y / count, 0};
    }
}

} // namespace quav
