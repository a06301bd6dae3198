#include "graphics/kernel/picking.h"

#include "graphics/kernel/picturestore.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <optional>

namespace quav {

namespace {

using Corners = std::span<const Point>;

/// Calls `edge(a, b)` for the sides of a closed polygon until it answers true.
template <typename Edge>
bool any_side(Corners corners, Edge edge) {
    for (std::size_t i = 0; i < corners.size(); ++i)
        if (edge(corners[i], corners[(i + 1) % corners.size()])) return true;
    return false;
}

/// By the even-odd rule.
bool contains(Corners corners, Point p) {
    bool inside = false;
    any_side(corners, [&](const Point& a, const Point& b) {
        if ((a.y <= p.y) != (b.y <= p.y) && a.x + (p.y - a.y) * (b.x - a.x) / (b.y - a.y) <= p.x) inside = !inside;
        return false;
    });
    return inside;
}

float side_of(const Point& a, const Point& b, const Point& p) {
    return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x);
}

bool cross(const Point& a, const Point& b, const Point& c, const Point& d) {
    return (side_of(a, b, c) > 0) != (side_of(a, b, d) > 0) && (side_of(c, d, a) > 0) != (side_of(c, d, b) > 0);
}

/// How a primitive lies to the aperture.
struct Verdict {
    bool touched = false;
    bool inside = true;
};

class Judge {
public:
    explicit Judge(const Aperture& aperture) : corners_(aperture.corners) {
        for (const Point& p : corners_) {
            low_ = {std::min(low_.x, p.x), std::min(low_.y, p.y), 0};
            high_ = {std::max(high_.x, p.x), std::max(high_.y, p.y), 0};
        }
    }

    Verdict line(const Point& a, const Point& b) const {
        if (std::max(a.x, b.x) < low_.x || std::min(a.x, b.x) > high_.x || std::max(a.y, b.y) < low_.y ||
            std::min(a.y, b.y) > high_.y)
            return {false, false};
        const bool begins = contains(corners_, a);
        const bool ends = contains(corners_, b);
        const bool crosses = any_side(corners_, [&](auto& c, auto& d) { return cross(a, b, c, d); });
        return {begins || ends || crosses, begins && ends && !crosses};
    }
    Verdict point(const Point& p) const {
        const bool in = contains(corners_, p);
        return {in, in};
    }
    Verdict area(Corners area, bool filled) const {
        Verdict verdict;
        any_side(area, [&](auto& a, auto& b) {
            const Verdict side = line(a, b);
            verdict = {verdict.touched || side.touched, verdict.inside && side.inside};
            return false;
        });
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

/// Follows the pen through a picture and judges what it draws.
class PenTrace {
public:
    PenTrace(const StoredPicture& picture, const Aperture& aperture, Point pixel)
        : picture_(picture), judge_(aperture), pixel_(pixel) {}

    /// Takes the next step; no verdict when it draws nothing.
    std::optional<Verdict> follow(const StoredPicture::Step& step) {
        using Do = StoredPicture::Do;
        const Point from = pen_;
        const Point to = {step.x, step.y, 0};
        switch (step.what) {
        case Do::line_code:
            line_code_ = step.value;
            return {};
        case Do::move:
            pen_ = to;
            if (area_style_ != 0 && area_.empty()) area_.push_back(to);
            return {};
        case Do::draw:
            pen_ = to;
            return lines(std::array{from, to});
        case Do::begin_area:
            area_style_ = step.value;
            area_.clear();
            return {};
        case Do::end_area:
            return end_area();
        case Do::marker:
            return judge_.point(pen_);
        case Do::arc_centre:
            centre_ = to;
            return {};
        case Do::arc:
            pen_ = to;
            return lines(arc_points(from, centre_, to, step.value));
        case Do::up_point:
            up_ = {to.x - pen_.x, to.y - pen_.y, 0};
            return {};
        case Do::base_line_end:
            base_end_ = to;
            return {};
        case Do::text:
            pen_ = base_end_;
            return judge_.area(std::array{from, base_end_, Point{base_end_.x + up_.x, base_end_.y + up_.y, 0},
                                          Point{from.x + up_.x, from.y + up_.y, 0}},
                               true);
        case Do::pixel_row: {
            const std::vector<int>& row = numbers(step);
            return pixels(row[0], row[0] + static_cast<int>(row.size()) - 3, row[1]);
        }
        case Do::span:
            return pixels(numbers(step)[0], numbers(step)[1], numbers(step)[2]);
        default:
            return {};
        }
    }

private:
    const std::vector<int>& numbers(const StoredPicture::Step& step) const {
        return picture_.numbers[static_cast<std::size_t>(step.value)];
    }

    /// Lines from point to point: judged, or the next sides of an area.
    std::optional<Verdict> lines(std::span<const Point> points) {
        constexpr int dot = 2;
        if (area_style_ != 0) {
            area_.insert(area_.end(), points.begin() + 1, points.end());
            return {};
        }
        Verdict verdict;
        for (std::size_t i = 1; i < points.size(); ++i) {
            const Verdict part = line_code_ == dot ? judge_.point(points[i]) : judge_.line(points[i - 1], points[i]);
            verdict = {verdict.touched || part.touched, verdict.inside && part.inside};
        }
        return verdict;
    }

    std::optional<Verdict> end_area() {
        constexpr int outline = 2;
        const bool filled = area_style_ != outline;
        area_style_ = 0;
        return area_.empty() ? std::nullopt : std::optional(judge_.area(area_, filled));
    }

    Verdict pixels(int first, int last, int row) const {
        const auto at = [&](int column) {
            return Point{static_cast<float>(column) * pixel_.x, static_cast<float>(row) * pixel_.y, 0};
        };
        return judge_.line(at(first), at(last));
    }

    const StoredPicture& picture_;
    Judge judge_;
    Point pixel_;
    Point pen_;
    Point centre_;
    Point up_;
    Point base_end_;
    std::vector<Point> area_;
    int area_style_ = 0;
    int line_code_ = 1;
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

PickSearch::PickSearch(const std::list<StoredPicture>& pictures, int window, Aperture aperture, Point pixel)
    : aperture_(std::move(aperture)), pixel_(pixel) {
    for (const StoredPicture& picture : pictures)
        if (picture.visible && picture.sensitive && picture.named && (window == -1 || picture.window == window))
            pictures_.push_back(&picture);
    std::stable_sort(pictures_.begin(), pictures_.end(), [](auto* a, auto* b) {
        return a->priority != b->priority ? a->priority > b->priority : a->identifier < b->identifier;
    });
}

std::vector<int> PickSearch::next() {
    can_go_on_ = false;
    for (; at_ < pictures_.size(); ++at_, step_ = 0)
        if (std::vector<int> hit = search(*pictures_[at_]); !hit.empty()) {
            can_go_on_ = true;
            return hit;
        }
    return {};
}

/// Goes through a picture from its beginning, for the names that are open, and judges from `step_` on.
std::vector<int> PickSearch::search(const StoredPicture& picture) {
    using Do = StoredPicture::Do;
    const bool whole = aperture_.mode == Aperture::Mode::whole_name;
    struct Name {
        int number;
        bool any_inside = false;
        bool can_be_hit = true;
    };
    std::vector<Name> names;
    const auto hit = [&](std::size_t step) {
        constexpr std::size_t most_names = 9;
        std::vector<int> found = {picture.identifier};
        for (const Name& name : names) {
            if (found.size() > most_names) found.pop_back();
            found.push_back(name.number);
        }
        step_ = step + 1;
        return found;
    };
    PenTrace pen(picture, aperture_, pixel_);
    bool sensitive = true;
    bool waiting = step_ > 0; // for the next name after the last hit

    for (std::size_t i = 0; i < picture.steps.size(); ++i) {
        const StoredPicture::Step& step = picture.steps[i];
        if (const std::optional<Verdict> verdict = pen.follow(step)) {
            if (waiting || !sensitive || names.empty() || !names.back().can_be_hit) continue;
            if (whole) {
                for (Name& name : names) {
                    name.any_inside |= verdict->inside;
                    name.can_be_hit &= verdict->inside;
                }
            } else if (aperture_.mode == Aperture::Mode::inside ? verdict->inside : verdict->touched) {
                return hit(i);
            }
        } else if (step.what == Do::sensitive) {
            sensitive = step.value != 0;
        } else if (step.what == Do::begin_name) {
            names.push_back({step.value});
            waiting = waiting && i < step_;
        } else if (step.what == Do::end_name && !names.empty()) {
            if (whole && !waiting && names.back().can_be_hit && names.back().any_inside) return hit(i);
            names.pop_back();
            waiting = waiting && i < step_;
        }
    }
    return {};
}

} // namespace quav
