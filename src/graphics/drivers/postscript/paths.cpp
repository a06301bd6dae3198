/*
 * Collects points into paths, writes them as relative steps, and writes the attributes and arcs
 * that go with them. Draws append to path_, and write_path empties it when it is full, when a new
 * polyline begins, or when finish_output asks. A path written without a stroke stays current in
 * PostScript, so path_kind_ records how the next piece joins it. Attributes apply when the path is
 * stroked, so callers finish the output before they change one.
 */
#include "graphics/drivers/postscript/postscript.h"
#include "graphics/drivers/shared/numbers.h"

#include <cmath>
#include <utility>

namespace quav {

namespace {

constexpr std::size_t longest_path = 100;
constexpr int most_unstroked = 500;
constexpr int dots = 2; // the line type that draws a dot at every point

// Points are rounded before steps are taken between them, so that steps written with one decimal
// add up without drift. 12.36 becomes 12.4.
float tenth(float value) {
    return std::trunc(10 * value + 0.5F) / 10;
}

Point rounded(const Point& p) {
    return {tenth(p.x), tenth(p.y), 0};
}

} // namespace

void Postscript::add_to_area(const Point& to) {
    if (path_.size() == longest_path) {
        // write_path clears path_, so the last point is copied first; it starts the next piece,
        // which keeps the polygon connected.
        const Point last = path_.back();
        write_path(false);
        path_ = {last};
        path_kind_ = Path::area_rest;
    }
    path_.push_back(rounded(to));
    if (fill_style_ > 2) area_.widen(to);
}

void Postscript::add_to_lines(const Point& to) {
    // Long unstroked paths are cut here to limit what PostScript has to hold; dots are stroked
    // with every piece.
    const bool stroke = unstroked_ > most_unstroked || written_.line_type == dots;
    if (pen_ != Pen::continuing) {
        if (path_.size() >= 2) {
            write_path(stroke);
            // Without a stroke the new polyline joins the same PostScript path, reached by a
            // relative move from path_end_.
            path_kind_ = stroke ? Path::fresh : Path::moved;
        } else {
            finish_output();
            path_kind_ = Path::fresh;
        }
        path_ = {rounded(pen_point_)};
        pen_ = Pen::continuing;
    } else if (stroke_pending_) {
        stroke_pending_ = false;
        // The arc just written left its end as the current point, so the lines go on from there
        // without a start of their own.
        path_kind_ = Path::continued;
        path_ = {rounded(pen_point_)};
    } else if (path_.size() == longest_path) {
        const Point last = path_.back();
        write_path(stroke);
        path_ = {last};
        path_kind_ = stroke ? Path::fresh : Path::continued;
    }
    path_.push_back(rounded(to));
}

/// A solid line without caps must be as long as it is wide to be seen.
void Postscript::widen_short_segment() {
    Point& a = path_[0];
    Point& b = path_[1];
    const float dx = b.x - a.x;
    const float dy = b.y - a.y;
    const float width = written_.width;
    if (std::abs(dx) < 0.09F && std::abs(dy) < 0.09F) {
        // A segment without length becomes a horizontal one around its point: width 1.5 gives x -
        // 0.7 to x + 0.8.
        a.x -= std::trunc(5 * width) / 10;
        b = {a.x + std::trunc(10 * width) / 10, a.y, 0};
    } else if (const float length = std::sqrt(dx * dx + dy * dy); width > length) {
        // Each end moves out by half of what is lacking: width 12 and length 4 give part 1, so
        // both ends move by 4 and the length becomes 12.
        const float part = (width / length - 1) / 2;
        const float x = std::trunc(10 * part * dx) / 10;
        const float y = std::trunc(10 * part * dy) / 10;
        a = {a.x - x, a.y - y, 0};
        b = {b.x + x, b.y + y, 0};
    }
}

/// Writes the waiting path; without `stroke` PostScript keeps it for more to come.
void Postscript::write_path(bool stroke) {
    const bool area = path_kind_ == Path::area || path_kind_ == Path::area_rest;
    const bool dotted = written_.line_type == dots && !area;
    if (written_.line_type == 1 && path_.size() == 2 && line_cap_ == 0 &&
        (path_kind_ == Path::fresh || path_kind_ == Path::moved))
        widen_short_segment();
    const Point& first = path_.front();
    if (path_kind_ == Path::fresh || path_kind_ == Path::area) {
        put(first.x, 1);
        put(first.y, 1);
        put("VkS\n");
    }
    if (!dotted) put(stroke ? 1 : 0);
    // The steps go onto the operand stack from last to first, which leaves the first step on top,
    // just below the count.
    for (std::size_t k = path_.size() - 1; k > 0; --k) {
        put(path_[k].x - path_[k - 1].x, 1);
        put(path_[k].y - path_[k - 1].y, 1);
        if (file_.column() > 63) put("\n");
    }
    put(static_cast<int>(path_.size()) - 1);
    if (path_kind_ == Path::moved) {
        if (file_.column() > 60) put("\n");
        put(first.x - path_end_.x, 1);
        put(first.y - path_end_.y, 1);
        put("VkR\n");
    } else {
        put(area ? "VkP\n" : dotted ? "Vk2\n" : "VkV\n");
    }
    path_end_ = path_.back();
    if (stroke) {
        path_kind_ = Path::none;
        unstroked_ = 0;
        pen_ = Pen::moved;
    } else {
        unstroked_ += static_cast<int>(path_.size());
    }
    path_.clear();
}

void Postscript::write_colour() {
    written_.colour = wanted_.colour;
    if (coloured_) {
        const Rgb c = colour(wanted_.colour);
        for (const int part : {c.red, c.green, c.blue}) put(static_cast<float>(part) / 255, 2);
        put("RGB\n");
    } else {
        put(static_cast<float>(grey(wanted_.colour)) / 25500, 3);
        put("Gv\n");
    }
}

void Postscript::write_dash() {
    const int type = wanted_.line_type;
    // Dots borrow the round cap, so the chosen cap is sent again when the line type leaves them.
    if (line_cap_ != 1) { // round caps make the dots
        if (written_.line_type == dots) {
            put(line_cap_);
            put("SlC\n");
        } else if (type == dots) {
            put("1 SlC\n");
        }
    }
    if (type > dots) {
        // Type 6 is type 4 at half the length: with a dash scale of 2 it gives 4 and 30.
        const bool half = type == 6;
        put(half ? 4 : type);
        put(static_cast<int>((half ? 15.0F : 30.0F) * wanted_.dash_scale + 0.5F));
        put("Ldef\n");
    } else if (written_.line_type > dots) {
        put("Lt1\n");
    }
    written_.line_type = type;
    written_.dash_scale = wanted_.dash_scale;
}

void Postscript::write_width() {
    written_.width = wanted_.width;
    put(wanted_.width, 2);
    put("SlW\n");
}

// The arc starts at the pen. If the pen has just moved, waiting output is stroked and a new path
// begins; otherwise the arc joins the current path. Its stroke stays pending, so that lines or
// another arc can follow.
void Postscript::arc(Point centre, Point end, int direction_code) {
    up_point_ = map_(centre);
    base_line_end_ = map_(end);
    const Point& c = up_point_;
    const Point& e = base_line_end_;
    const Point s = pen_point_;
    const bool moved = pen_ != Pen::continuing;
    bool new_path = true;
    if (path_.size() >= 2) {
        write_path(moved);
        new_path = moved;
    } else if (stroke_pending_) {
        if (moved) put("VkE\n");
        new_path = moved;
    } else {
        finish_output();
    }
    const float radius = std::sqrt((s.x - c.x) * (s.x - c.x) + (s.y - c.y) * (s.y - c.y));
    if (std::abs(s.x - c.x) >= 1 || std::abs(s.y - c.y) >= 1) {
        float from = direction(s.x - c.x, s.y - c.y);
        // An end within 2 units of the start in x and y means a full turn, since equal angles
        // would give an arc of no length.
        const bool circle = std::abs(s.x - e.x) < 2 && std::abs(s.y - e.y) < 2;
        float to = circle ? from + 360 : direction(e.x - c.x, e.y - c.y);
        for (const float value : {c.x, c.y, radius, from, to}) put(value, 1);
        put(direction_code != 0 ? 1 : 0);
        put(new_path ? 1 : 0);
        put("GcA\n");
        // Five degrees count as one point, so a circle adds 72 towards the limit in add_to_lines.
        unstroked_ += static_cast<int>(std::abs(to - from) / 5);
        drawn_.widen(s);
        drawn_.widen(e);
        if (direction_code != 0 && !circle) std::swap(from, to);
        // An arc can bulge beyond its ends where it crosses an axis direction, so those points
        // widen the extent too. From 30 to 200 degrees it crosses quadrants 1 and 2; from 300 to
        // 45 the added 4 makes it cross quadrant 4, which is direction 0.
        const int first = static_cast<int>(from / 90);
        const int last = static_cast<int>(to / 90) + (to < from ? 4 : 0);
        for (int quadrant = circle ? 1 : first + 1; quadrant <= (circle ? 4 : last); ++quadrant) {
            constexpr std::array<std::array<float, 2>, 4> axes = {{{1, 0}, {0, 1}, {-1, 0}, {0, -1}}};
            const auto& [x, y] = axes[static_cast<std::size_t>(quadrant % 4)];
            drawn_.widen({c.x + x * radius, c.y + y * radius, 0});
        }
    }
    pen_point_ = e;
    pen_ = Pen::continuing;
    stroke_pending_ = true;
}

} // namespace quav
