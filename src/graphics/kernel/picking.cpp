/*
 * Finds what lies under an aperture by drawing a stored picture again on a device that judges
 * instead of showing. Finger follows pen, area and text state through the device calls and hands
 * each primitive to Judge, whose Verdict says whether it touches the aperture or lies inside.
 * Finger then adds a hit for the open names, at once or, for whole_name, when a name ends. The
 * hits therefore depend on the picture's calls arriving in their drawing order.
 */
#include "graphics/kernel/picking.h"

#include "graphics/kernel/nulldevice.h"
#include "graphics/kernel/picturestore.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <utility>

namespace quav {

namespace {

using Corners = std::span<const Point>;

/// Calls `edge(a, b)` for the sides of a closed polygon until it answers true.
template <typename Edge>
bool any_side(Corners corners, Edge edge) {
    // The remainder joins the last corner to the first. Callers that want to see every side let
    // the edge answer false.
    for (std::size_t i = 0; i < corners.size(); ++i)
        if (edge(corners[i], corners[(i + 1) % corners.size()])) return true;
    return false;
}

/// By the even-odd rule.
bool contains(Corners corners, Point p) {
    bool inside = false;
    any_side(corners, [&](const Point& a, const Point& b) {
        // Counting `<=` on one side only makes a corner at the height of p count once, and skips
        // level sides, which would divide by 0. For a square from 0 to 2 and p = (1, 1), only the
        // side at x = 0 lies to the left, so p is inside.
        if ((a.y <= p.y) != (b.y <= p.y) && a.x + (p.y - a.y) * (b.x - a.x) / (b.y - a.y) <= p.x) inside = !inside;
        return false;
    });
    return inside;
}

float side_of(const Point& a, const Point& b, const Point& p) {
    // Positive when p lies to the left of the way from a to b, 0 on the line: a = (0, 0), b = (2,
    // 0), p = (1, 1) gives 2.
    return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x);
}

bool cross(const Point& a, const Point& b, const Point& c, const Point& d) {
    // Each segment must have the ends of the other on different sides; 0 counts with the negative
    // side.
    return (side_of(a, b, c) > 0) != (side_of(a, b, d) > 0) && (side_of(c, d, a) > 0) != (side_of(c, d, b) > 0);
}

/// How a primitive lies to the aperture.
struct Verdict {
    // The starting values are neutral for `or` and `and`: one touching part is enough, but all
    // parts must be inside.
    bool touched = false;
    bool inside = true;
    void add(Verdict part) {
        touched |= part.touched;
        inside &= part.inside;
    }
};

class Judge {
public:
    // Holds a view of the corners, not a copy, so the aperture must outlive the Judge.
    explicit Judge(const Aperture& aperture) : corners_(aperture.corners) {
        for (const Point& p : corners_) {
            low_ = {std::min(low_.x, p.x), std::min(low_.y, p.y), 0};
            high_ = {std::max(high_.x, p.x), std::max(high_.y, p.y), 0};
        }
    }

    Verdict line(const Point& a, const Point& b) const {
        // A line wholly beyond one side of the bounding box can't meet the polygon, which spares
        // the tests of its sides.
        if (std::max(a.x, b.x) < low_.x || std::min(a.x, b.x) > high_.x || std::max(a.y, b.y) < low_.y ||
            std::min(a.y, b.y) > high_.y)
            return {false, false};
        const bool begins = contains(corners_, a);
        const bool ends = contains(corners_, b);
        const bool crosses = any_side(corners_, [&](auto& c, auto& d) { return cross(a, b, c, d); });
        // Both ends inside aren't enough: in a polygon with a notch the line may leave and come
        // back, which shows as a crossing.
        return {begins || ends || crosses, begins && ends && !crosses};
    }
    Verdict point(const Point& p) const {
        const bool in = contains(corners_, p);
        return {in, in};
    }
    Verdict area(Corners area, bool filled) const {
        Verdict verdict;
        any_side(area, [&](auto& a, auto& b) {
            verdict.add(line(a, b));
            return false;
        });
        // A filled area can surround the whole aperture without its outline coming near; then any
        // one corner of the aperture lies in it.
        if (filled && !verdict.touched) verdict.touched = contains(area, corners_.front());
        return verdict;
    }

private:
    Corners corners_;
    Point low_{1e9F, 1e9F, 0};
    Point high_{-1e9F, -1e9F, 0};
};

std::vector<Point> arc_points(const Point& from, const Point& centre, const Point& to, int direction) {
    constexpr float turn = 2 * std::numbers::pi_v<float>;
    constexpr int parts = 64;
    const float start = std::atan2(from.y - centre.y, from.x - centre.x);
    float sweep = std::atan2(to.y - centre.y, to.x - centre.x) - start;
    // From 90 to 0 degrees the difference is -90: direction 0 makes it +270, other directions keep
    // it. Equal angles give a full circle.
    if (direction == 0 && sweep <= 0) sweep += turn;
    if (direction != 0 && sweep >= 0) sweep -= turn;
    const float radius = std::hypot(from.x - centre.x, from.y - centre.y);
    std::vector<Point> points;
    for (int i = 0; i <= parts; ++i) {
        const float angle = start + sweep * static_cast<float>(i) / parts;
        points.push_back({centre.x + radius * std::cos(angle), centre.y + radius * std::sin(angle), 0});
    }
    return points;
}

/// A device on which a picture is drawn again, to see what of it lies under the user's finger.
class Finger final : public NullDevice {
public:
    Finger(int picture, const Aperture& aperture, Point pixel)
        : picture_(picture), mode_(aperture.mode), judge_(aperture), pixel_(pixel) {}

    std::vector<Hit> hits;

    void set_line_code(int code) override { line_code_ = code; }
    void move(Point p) override {
        pen_ = p;
        // The first move gives the area its first corner; lines() appends the others.
        if (area_style_ != 0 && area_.empty()) area_.push_back(p);
    }
    void draw(Point p) override { lines(std::array{std::exchange(pen_, p), p}); }
    void arc(Point centre, Point end, int direction) override {
        lines(arc_points(std::exchange(pen_, end), centre, end, direction));
    }
    void marker(int) override { drawn(judge_.point(pen_)); }
    void begin_area(int style) override {
        area_style_ = style;
        area_.clear();
    }
    void end_area() override {
        constexpr int outline = 2;
        // Going back to 0 ends the gathering of corners, so later lines are judged by themselves
        // again.
        const bool filled = std::exchange(area_style_, 0) != outline;
        if (!area_.empty()) drawn(judge_.area(area_, filled));
    }
    void pixel_row(int column, int row, std::span<const int> colours) override {
        // Three colours from column 5 cover columns 5 to 7; the colours themselves don't matter.
        span(column, column + static_cast<int>(colours.size()) - 1, row);
    }
    void span(int first, int last, int row) override {
        const float y = static_cast<float>(row) * pixel_.y;
        drawn(judge_.line({static_cast<float>(first) * pixel_.x, y, 0}, {static_cast<float>(last) * pixel_.x, y, 0}));
    }
    // Kept as an offset from the pen, so that text() can add it at both ends of the base line.
    void set_up_point(Point p) override { up_ = {p.x - pen_.x, p.y - pen_.y, 0}; }
    void set_base_line_end(Point p) override { base_end_ = p; }
    void text(std::string_view) override {
        // The text is judged as a filled parallelogram over its base line, and the pen goes on to
        // the end of that line. Both text points must have been set before.
        const Point start = std::exchange(pen_, base_end_);
        drawn(judge_.area(std::array{start, pen_, Point{pen_.x + up_.x, pen_.y + up_.y, 0},
                                     Point{start.x + up_.x, start.y + up_.y, 0}},
                          true));
    }

    void set_sensitive(bool on) override { sensitive_ = on; }
    void begin_name(int name) override {
        names_.push_back({name});
        found_ = false;
    }
    void end_name() override {
        // Whether a name lies wholly inside is known only when it ends. `any` keeps out a name in
        // which nothing was drawn, and the hit must be added before the name is popped to contain
        // it.
        if (mode_ == Aperture::Mode::whole_name && names_.back().whole && names_.back().any) add_hit();
        names_.pop_back();
        found_ = false;
    }

private:
    struct Name {
        int number;
        bool any = false;  // of it lies inside
        bool whole = true; // nothing of it lies outside
    };

    /// Lines from point to point: something drawn, or the next sides of an area.
    void lines(std::span<const Point> points) {
        constexpr int dot = 2;
        if (area_style_ != 0) {
            // Leaves out the first point, which is the corner added last.
            area_.insert(area_.end(), points.begin() + 1, points.end());
            return;
        }
        Verdict verdict;
        // With the dot code only the end point shows, so the way to it must not count.
        for (std::size_t i = 1; i < points.size(); ++i)
            verdict.add(line_code_ == dot ? judge_.point(points[i]) : judge_.line(points[i - 1], points[i]));
        drawn(verdict);
    }

    void drawn(Verdict verdict) {
        if (found_ || !sensitive_ || names_.empty()) return;
        if (mode_ == Aperture::Mode::whole_name) {
            // What is drawn counts for every open name, so a part outside also spoils the names
            // around the innermost one.
            for (Name& name : names_) {
                name.any |= verdict.inside;
                name.whole &= verdict.inside;
            }
        } else if (mode_ == Aperture::Mode::inside ? verdict.inside : verdict.touched) {
            add_hit();
            found_ = true;
        }
    }

    void add_hit() {
        constexpr std::size_t most_names = 9;
        Hit& hit = hits.emplace_back(Hit{picture_});
        for (const Name& name : names_) {
            // The innermost name must stay: with names 1 to 10 open, the hit holds the picture, 1
            // to 8, and 10.
            if (hit.size() > most_names) hit.pop_back();
            hit.push_back(name.number);
        }
    }

    int picture_;
    Aperture::Mode mode_;
    Judge judge_;
    Point pixel_;
    Point pen_;
    Point up_;
    Point base_end_;
    std::vector<Point> area_;
    int area_style_ = 0;
    int line_code_ = 1;
    std::vector<Name> names_; // that are open
    bool sensitive_ = true;
    bool found_ = false; // since a name began or ended: one hit is enough
};

} // namespace

Aperture Aperture::rectangle(Point middle, float width, float height) {
    const float x = width / 2;
    const float y = height / 2;
    return {{{middle.x - x, middle.y - y, 0},
             {middle.x + x, middle.y - y, 0},
             {middle.x + x, middle.y + y, 0},
             {middle.x - x, middle.y + y, 0}},
            Mode::touched};
}

Aperture Aperture::polygon(std::span<const Point> corners, Point origin, Mode mode) {
    Aperture aperture{{}, mode};
    for (const Point& p : corners) aperture.corners.push_back({origin.x + p.x, origin.y + p.y, 0});
    return aperture;
}

std::vector<Hit> hits(const StoredPicture& picture, const Aperture& aperture, Point pixel) {
    Finger finger(picture.identifier, aperture, pixel);
    picture.draw_on(finger);
    // A member isn't moved by a plain return; without std::move the hits would be copied.
    return std::move(finger.hits);
}

} // namespace quav
