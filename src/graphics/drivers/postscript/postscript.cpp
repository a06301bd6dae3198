/*
 * Drives the PostScript device: it sets up page and file, keeps the attributes and passes drawing
 * on to paths. Setters store the wanted value, compare it with the one last written, and write
 * only a difference, after finish_output has put out what waits under the old value. The
 * constructor writes the prolog and starts the first page; pictures follow, clear starts further
 * pages, and finish closes the last one. Moves and draws also widen drawn_, which the trailer
 * reports.
 */
#include "graphics/drivers/postscript/postscript.h"

#include "graphics/drivers/shared/numbers.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {

constexpr float nominal_width = 1.5F;
constexpr int highest_colour = 255;

} // namespace

std::unique_ptr<Device> open_postscript(const OpenOptions& options) {
    return std::make_unique<Postscript>(options);
}

PictureSetup postscript_pictures(const PictureWishes& wishes) {
    constexpr int in_colours = 1;
    constexpr std::array landscape = {0.13F, 1.07F, 0.01F, 0.95F};
    constexpr std::array upright = {0.04000002F, 0.04000002F + 0.94F, 0.11F, 1.05F};
    PictureSetup setup{.place = wishes.upright ? upright : landscape, .black_lines = true};
    setup.options.integers = {0, 0, in_colours, wishes.upright ? 1 : 0, 270, 185};
    // The place also goes into the options, where expected() reads it for the header's bounding
    // box.
    std::copy(setup.place->begin(), setup.place->end(), setup.options.reals.begin());
    return setup;
}

// Turns the paper options into the area inside the margins. A4 landscape with the usual margins is
// 841 - 50 = 791 by 595 - 40 = 555 points, and its side is 300 * 555 / 72 = 2312 units.
PostscriptPage::PostscriptPage(const OpenOptions& options) {
    const auto option = [&](int number) { return options.integers[static_cast<std::size_t>(number - 1)]; };
    const auto margin = [](int millimetres, int usual) {
        return millimetres > 0 ? static_cast<int>(static_cast<float>(millimetres) / 25.4F * 72 + 0.5F) : usual;
    };
    constexpr std::array<std::array<int, 2>, 4> papers = {{{297, 210}, {210, 297}, {420, 297}, {297, 420}}};
    const int code = option(4) >= 0 && option(4) <= 3 ? option(4) : 0;
    std::array<int, 2> paper = papers[static_cast<std::size_t>(code)];
    // Both sizes must be given to replace the paper; the orientation still follows the paper code.
    if (option(6) > 0 && option(7) > 0) paper = {option(6), option(7)};
    const auto points = [](int millimetres) { return static_cast<int>(72 * static_cast<float>(millimetres) / 25.4F); };

    landscape = code == 0 || code == 2;
    left_margin = margin(option(8), 20);
    bottom_margin = margin(option(9), 25);
    // On a landscape page the x axis runs along the paper's vertical, so the bottom margin narrows
    // the width. The minimum of 1 keeps data() from dividing by zero.
    width = std::max(points(paper[0]) - 2 * (landscape ? bottom_margin : left_margin), 1);
    height = std::max(points(paper[1]) - 2 * (landscape ? left_margin : bottom_margin), 1);
    side = 300 * std::min(width, height) / 72;
}

Postscript::Postscript(const OpenOptions& options)
    : page_(options), coloured_(options.integers[2] == 1), shown_(options.integers[1] != 1),
      resolution_(options.integers[4] != 0 ? 300 / static_cast<float>(options.integers[4]) : 2.0F),
      file_(std::max({options.integers[0], options.variant, 1})) {
    // The mapping comes first, because nothing() and the header's box both use its scale.
    map_ = DeviceMapping(static_cast<float>(page_.side));
    drawn_ = nothing();
    std::copy(first_colours.begin(), first_colours.end(), colours_.begin());
    write_prolog(options);
    start_page();
}

void Postscript::data(std::span<int> integers, std::span<float> reals) const {
    const std::array<int, 24> whole = {0,   0, 0, 0, 0, 0, 0, 0, 0, 1, 0, 1, 33, 20, 1, 3, coloured_ ? 0 : 1,
                                       255, 1, 2, 5, 0, 1, 0};
    const float shorter = static_cast<float>(std::min(page_.width, page_.height));
    const std::array<float, 6> real = {static_cast<float>(page_.width) / shorter,
                                       static_cast<float>(page_.height) / shorter,
                                       10000,
                                       map_.scale() * 0.0254F / 300,
                                       resolution_ / (map_.scale() + 0.1F),
                                       5};
    // Only as many values are copied as both sides hold, so a caller may ask for just the first
    // few.
    std::copy_n(whole.begin(), std::min(whole.size(), integers.size()), integers.begin());
    std::copy_n(real.begin(), std::min(real.size(), reals.size()), reals.begin());
}

// Waiting output has to be written before this, as end_picture does, since a path can't outlast
// the restore in PgEnd.
void Postscript::clear(int) {
    put("PgEnd\n");
    start_page();
}

void Postscript::flush() {
    finish_output();
    pen_ = Pen::moved;
    file_.flush();
}

void Postscript::finish() {
    // The page must end before the trailer, because its save lies inside the one that the trailer
    // restores.
    put("PgEnd\n");
    write_trailer();
    file_.flush();
}

// Returns to the default attributes but writes only those that differ; after start_page that is
// all of them.
void Postscript::begin_picture(int) {
    wanted_ = {};
    if (written_.colour != wanted_.colour) write_colour();
    if (written_.line_type != wanted_.line_type) write_dash();
    if (written_.width != wanted_.width) write_width();
    path_kind_ = Path::none;
    unstroked_ = 0;
}

void Postscript::end_picture() {
    finish_output();
    file_.flush();
}

void Postscript::move(Point to) {
    pen_point_ = map_(to);
    drawn_.widen(pen_point_);
    // Within an area a move leaves the pen state alone.
    if (fill_style_ == 0) pen_ = Pen::moved;
}

void Postscript::draw(Point to) {
    const Point p = map_(to);
    if (fill_style_ > 0)
        add_to_area(p);
    else
        add_to_lines(p);
    // Set after the path is extended, because add_to_lines starts a new path from the old pen
    // point.
    pen_point_ = p;
    drawn_.widen(p);
}

void Postscript::marker(int type) {
    finish_output();
    put(type >= 0 && type <= 8 ? type : 0);
    put(marker_size_, 1);
    put(pen_point_.x, 1);
    put(pen_point_.y, 1);
    put("Mark\n");
    pen_ = Pen::moved;
}

void Postscript::set_line_code(int code) {
    wanted_.line_type = code > 9 ? 1 : code;
    if (wanted_.line_type == written_.line_type) return;
    finish_output();
    write_dash();
}

void Postscript::set_colour(int index) {
    wanted_.colour = index > highest_colour ? 1 : index;
    if (wanted_.colour == written_.colour) return;
    finish_output();
    write_colour();
}

void Postscript::set_line_width(int index) {
    constexpr float widest = 12;
    // Two straight scales meet at 128: index 64 gives 0.75, 128 gives 1.5 and 255 gives 12. Index
    // 0 becomes a hairline of 0.01.
    wanted_.width = index < 128 ? std::max(nominal_width * static_cast<float>(index) / 128, 0.01F)
                                : nominal_width + static_cast<float>(index - 128) * (widest - nominal_width) / 127;
    // Compared with the written width, so small changes can add up: from 128, index 129 adds 0.08
    // and is left out, 130 adds 0.17 and is written.
    if (std::abs(wanted_.width - written_.width) <= 0.1F) return;
    finish_output();
    write_width();
}

void Postscript::set_width_factor(int tenths) {
    wanted_.width = tenths == 0 ? 0.01F : nominal_width * (static_cast<float>(tenths) / 10);
    if (wanted_.width == written_.width) return;
    finish_output();
    write_width();
}

void Postscript::set_dash_scale(int tenths) {
    wanted_.dash_scale = tenths == 0 ? 1 : static_cast<float>(tenths) / 10;
    // Solid and dotted lines don't use the scale; it stays in wanted_ until write_dash runs for a
    // dashed type.
    if (wanted_.dash_scale == written_.dash_scale || wanted_.line_type <= 2) return;
    finish_output();
    write_dash();
}

void Postscript::set_marker_size(float size) {
    marker_size_ = 0.5F * size * map_.scale();
    // Sizes under 3 units, zero among them, are replaced by a default.
    if (marker_size_ < 3) marker_size_ = 14.7F;
}

void Postscript::set_colours(int first, std::span<const Rgb> colours) {
    if (first > highest_colour) return;
    // Entries beyond the table are dropped: 10 colours from 250 on leave 6.
    const int count = std::min(static_cast<int>(colours.size()), highest_colour + 1 - first);
    std::copy_n(colours.begin(), count, colours_.begin() + first);
    // The file holds colour values and not indices, so the current colour must be sent again if
    // its entry changed. What waits is stroked first, in the old colour.
    if (written_.colour < first || written_.colour >= first + count) return;
    written_.colour = -1;
    finish_output();
    write_colour();
    file_.flush();
}

void Postscript::write_tool(int tool, std::span<const int> integers, std::span<const float> reals) {
    constexpr int line_caps = 931;
    constexpr int line_joins = 932;
    finish_output();
    if (tool == line_caps && !integers.empty()) {
        // Kept as well as written, because start_page repeats it and write_dash returns to it
        // after dots.
        line_cap_ = std::clamp(integers[0], 0, 2);
        put(line_cap_);
        put("SlC\n");
    }
    if (tool == line_joins && !integers.empty()) {
        line_join_ = std::clamp(integers[0], 0, 2);
        put(line_join_);
        put("SlJ\n");
    }
    if (tool == line_joins && !reals.empty()) {
        miter_limit_ = reals[0];
        put(miter_limit_, 3);
        put("SmL\n");
    }
}

void Postscript::put(int value) {
    put(std::to_string(value) + " ");
}

void Postscript::put(float value, int decimals) {
    put(plain_real(value, decimals) + " ");
}

/// Writes what waits, so that the graphics state may change.
void Postscript::finish_output() {
    // One call deals with one kind of waiting output: a path, a pending arc or an open pixel
    // block. A path of fewer than two points has no segment and is left.
    if (path_.size() >= 2) {
        write_path(true);
    } else if (stroke_pending_) {
        put("VkE\n");
        stroke_pending_ = false;
        pen_ = Pen::moved;
    } else if (pixels_open_) {
        put("PxE\n");
        pixels_open_ = false;
    }
}

Postscript::Extent Postscript::nothing() const {
    // The minima start far outside the page and the maxima at 0, so the first point on the page
    // sets the minima.
    const float far = 10 * map_.scale();
    return {far, 0, far, 0};
}

void Postscript::Extent::widen(const Point& p) {
    x_min = std::min(x_min, p.x);
    x_max = std::max(x_max, p.x);
    y_min = std::min(y_min, p.y);
    y_max = std::max(y_max, p.y);
}

Rgb Postscript::colour(int index) const {
    return colours_[static_cast<std::size_t>(index >= 0 && index <= highest_colour ? index : 1)];
}

int Postscript::grey(int index) const {
    const Rgb c = colour(index);
    // The weights add up to 100, so white gives 25500 and callers can scale without rounding
    // twice.
    return 30 * c.red + 59 * c.green + 11 * c.blue;
}

} // namespace quav
