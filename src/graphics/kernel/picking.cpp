#include "graphics/kernel/picking.h"

#include "graphics/kernel/picturestore.h"

#include <algorithm>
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
    constexpr std::size_t most_names = 9;
    constexpr int dot = 2;
    constexpr int outline = 2;
    const Judge judge(aperture_);
    const bool whole = aperture_.mode == Aperture::Mode::whole_name;

    struct Name {
        int number;
        bool any_inside = false;
        bool can_be_hit = true;
    };
    std::vector<Name> names;
    Point pen;
    Point centre;
    Point up;
    Point base_end;
    std::vector<Point> area;
    int area_style = 0;
    int line_code = 1;
    bool sensitive = true;
    bool waiting = step_ > 0; // for the next name after the last hit

    for (std::size_t i = 0; i < picture.steps.size(); ++i) {
        const auto& [what, value, x, y] = picture.steps[i];
        const Point p = {x, y, 0};
        const auto hit = [&] {
            std::vector<int> found = {picture.identifier};
            for (const Name& name : names) {
                if (found.size() > most_names) found.pop_back();
                found.push_back(name.number);
            }
            step_ = i + 1;
            return found;
        };
        const bool judged = !waiting && sensitive && !names.empty() && names.back().can_be_hit;
        std::optional<Verdict> verdict;
        const auto judge_line = [&](const Point& a, const Point& b) {
            return line_code == dot ? judge.point(b) : judge.line(a, b);
        };
        switch (what) {
        case Do::begin_name:
            names.push_back({value});
            if (i >= step_) waiting = false;
            break;
        case Do::end_name:
            if (names.empty()) break;
            if (whole && !waiting && names.back().can_be_hit && names.back().any_inside) {
                std::vector<int> found = hit();
                return found;
            }
            names.pop_back();
            if (i >= step_) waiting = false;
            break;
        case Do::sensitive:
            sensitive = value != 0;
            break;
        case Do::line_code:
            line_code = value;
            break;
        case Do::move:
            pen = p;
            if (area_style != 0 && area.empty()) area.push_back(p);
            break;
        case Do::draw:
            if (area_style != 0)
                area.push_back(p);
            else if (judged)
                verdict = judge_line(pen, p);
            pen = p;
            break;
        case Do::begin_area:
            area_style = value;
            area.clear();
            break;
        case Do::end_area:
            if (judged && !area.empty()) verdict = judge.area(area, area_style != outline);
            area_style = 0;
            break;
        case Do::marker:
            if (judged) verdict = judge.point(pen);
            break;
        case Do::arc_centre:
            centre = p;
            break;
        case Do::arc: {
            const std::vector<Point> points = arc_points(pen, centre, p, value);
            if (area_style != 0) area.insert(area.end(), points.begin(), points.end());
            if (judged && area_style == 0) {
                verdict = Verdict{};
                for (std::size_t j = 1; j < points.size(); ++j) {
                    const Verdict part = judge_line(points[j - 1], points[j]);
                    verdict = Verdict{verdict->touched || part.touched, verdict->inside && part.inside};
                }
            }
            pen = p;
            break;
        }
        case Do::up_point:
            up = {x - pen.x, y - pen.y, 0};
            break;
        case Do::base_line_end:
            base_end = p;
            break;
        case Do::text: {
            const std::array box = {pen, base_end, Point{base_end.x + up.x, base_end.y + up.y, 0},
                                    Point{pen.x + up.x, pen.y + up.y, 0}};
            if (judged) verdict = judge.area(box, true);
            pen = base_end;
            break;
        }
        case Do::pixel_row:
        case Do::span: {
            if (!judged) break;
            const std::vector<int>& n = picture.numbers[static_cast<std::size_t>(value)];
            const int last = what == Do::span ? n[1] : n[0] + static_cast<int>(n.size()) - 3;
            const float height = static_cast<float>(what == Do::span ? n[2] : n[1]) * pixel_.y;
            verdict = judge.line({static_cast<float>(n[0]) * pixel_.x, height, 0},
                                 {static_cast<float>(last) * pixel_.x, height, 0});
            break;
        }
        default:
            break;
        }
        if (!verdict) continue;
        if (whole) {
            for (Name& name : names) {
                name.any_inside |= verdict->inside;
                name.can_be_hit &= verdict->inside;
            }
        } else if (aperture_.mode == Aperture::Mode::inside ? verdict->inside : verdict->touched) {
            return hit();
        }
    }
    return {};
}

} // namespace quav
