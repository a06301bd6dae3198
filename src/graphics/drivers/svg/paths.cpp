/*
 * Turns moves, draws, markers and arcs into SVG elements, with as many lines as possible sharing
 * one path. move just notes the pen and a pending start; draw collects rounded places in points_,
 * and write_path puts them out when a new line starts, when 100 wait, or when close_element asks
 * for it. path_ tells write_path whether to open an element, begin another line in it or simply go
 * on. Places are kept with y upwards and turned over as they are written, so relative steps change
 * the sign of y.
 */
#include "graphics/drivers/shared/numbers.h"
#include "graphics/drivers/svg/svg.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {

constexpr std::size_t most_waiting = 100; // points
constexpr int points_of_full_path = 500;
constexpr int dotted = 2; // a line type

} // namespace

int Svg::dot_length() const {
    // A round or square cap adds the line's width to a dash by itself, so one unit is enough
    // there; without caps the dash must be as long as the line is wide to look like a dot.
    return line_cap_ > 0 ? 1 : std::max(1, static_cast<int>(written_.width));
}

/// A path takes lines of the same attributes up to a length that readers like; a dotted line has one of its own.
bool Svg::element_is_full() const {
    return points_in_path_ > points_of_full_path || written_.line_type == dotted;
}

void Svg::move(Point to) {
    pen_point_ = map_(to);
    // Nothing is written yet, so several moves in a row leave no trace. Inside an area the pending
    // start is not noted, and the place moved to does not become a corner.
    if (fill_ == 0) pending_ = Pending::move;
}

void Svg::draw(Point to) {
    const Point p = map_(to);
    if (fill_ > 0) {
        if (points_.size() == most_waiting) {
            // The last corner is copied before write_path empties points_. It then starts the next
            // batch, because segments are differences between neighbouring places.
            const Place last = points_.back();
            write_path(false);
            path_ = Path::area_corners;
            points_ = {last};
        }
        points_.push_back(rounded(p));
        pen_point_ = p;
        return;
    }
    if (pending_ != Pending::nothing) {
        if (points_.size() >= 2) {
            // Asked before writing, so the waiting points do not count yet. One unbroken line is
            // written 100 points at a time, and the element closes with the seventh batch, when
            // 600 are already in it.
            const bool full = element_is_full();
            write_path(full);
            path_ = full ? Path::none : Path::new_line;
        } else {
            end_arc_or_text();
            path_ = Path::none;
        }
        points_ = {rounded(pen_point_)};
    } else if (points_.size() == most_waiting) {
        const Place last = points_.back();
        const bool full = element_is_full();
        write_path(full);
        path_ = full ? Path::none : Path::open;
        points_ = {last};
    }
    points_.push_back(rounded(p));
    // From here the waiting points decide how the element ends: write_path closes it, and
    // end_arc_or_text must not close it a second time.
    arc_open_ = text_open_ = false;
    pending_ = Pending::nothing;
    pen_point_ = p;
}

/// Begins the element with its attributes. Each leaves the quote that closes it to what follows.
void Svg::open_path(int dot) {
    // This is the stroke width that begin_picture gives to the group, so a path of that width
    // inherits it and needs no attribute.
    const float nominal = 0.2F * millimetre_;
    put("<path fill=\"none\" stroke=");
    std::string colour = colour_text(written_.colour);
    if (written_.width != nominal) {
        put(colour + " stroke-width=\"");
        put(written_.width, 1);
    } else {
        // The quote taken off here is written with the next attribute. Counting it already keeps
        // the line breaks where they would be with the quote in place.
        colour.pop_back();
        put(colour);
        ++uncounted_;
    }
    if (written_.line_type > dotted) {
        // With scale 1 on 150 mm paper the length is 109. Line type 5 with a dot of 1 then gives
        // 109,54,1,53: the dash, and a dot between two gaps that together fill about another
        // length.
        const int length = static_cast<int>(written_.dash_scale * 2 * millimetre_);
        break_line();
        put("\" stroke-dasharray=\"");
        if (written_.line_type == 3)
            put_list({dot, length - dot});
        else if (written_.line_type == 4)
            put_list({length, length});
        else
            put_list({length, length / 2 - dot / 2, dot, length / 2 - dot + dot / 2});
    }
    if (line_cap_ > 0) {
        put("\"");
        break_line();
        put(line_cap_ == 1 ? " stroke-linecap=\"round" : " stroke-linecap=\"square");
    }
    put("\"");
    break_line();
    if (line_join_ > 0) {
        put(line_join_ == 1 ? " stroke-linejoin=\"round\"" : " stroke-linejoin=\"bevel\"");
    } else if (miter_limit_ != 4) {
        // SVG takes 4 when the attribute is absent.
        put(" stroke-miterlimit=\"");
        put(miter_limit_, 2);
        put("\"");
    }
}

/// Writes the points that wait, into the open element or a new one.
void Svg::write_path(bool close) {
    const int dot = dot_length();
    const bool begins = path_ == Path::none || path_ == Path::new_line;
    if (written_.line_type == 1 && points_.size() == 2 && points_[0] == points_[1] && begins) {
        // With a width of 10.9 the dot is 10, so a point at x = 10 becomes a line from 5 to 15.
        points_[0].x -= dot / 2; // a point is a line as long as it is wide
        points_[1].x = points_[0].x + dot;
    }
    const Place first = points_.front();
    if (path_ == Path::none) open_path(dot);
    if (path_ == Path::none || path_ == Path::area) {
        break_line();
        put(" d=\"M");
        // A dotted line has its dots at the points after the first, so write_segments supplies the
        // first pair of numbers itself.
        if (written_.line_type != dotted) put_pair(first.x, upside(first.y));
    } else if (path_ == Path::new_line) {
        break_line();
        put(arc_open_ ? "M" : "m");
        if (arc_open_)
            put_pair(first.x, upside(first.y));
        else
            put_pair(first.x - last_written_.x, last_written_.y - first.y);
    }
    write_segments(dot);
    points_in_path_ += static_cast<int>(points_.size());
    last_written_ = points_.back();
    points_.clear();
    // path_ keeps its old value here. The caller has to set it to what the next points are, or the
    // next call would begin the element or the line again.
    if (!close) return;
    put("\" />\n");
    path_ = Path::none;
    points_in_path_ = 0;
    pending_ = Pending::move;
}

void Svg::write_segments(int dot) {
    for (std::size_t i = 1; i < points_.size(); ++i) {
        Place& p = points_[i];
        const int dx = p.x - points_[i - 1].x;
        const int dy = p.y - points_[i - 1].y;
        if (written_.line_type == dotted) {
            const int half = dot / 2;
            if (i == 1) {
                put_pair(p.x - half, upside(p.y));
            } else {
                put("m");
                put_pair(dx - half, -dy);
            }
            put("h" + std::to_string(dot));
            // The place moves to the end of the dot, where the pen now is, so that the next
            // difference is right. With a dot of 10, a point at 200 is drawn from 195 to 205.
            p.x += dot - half;
        } else if (dx == 0) {
            put("v" + std::to_string(-dy));
        } else if (dy == 0) {
            put("h" + std::to_string(dx));
        } else {
            put("l");
            put_pair(dx, -dy);
        }
        break_line(63);
    }
}

void Svg::marker(int type) {
    constexpr std::array<std::string_view, 8> shapes = {"m0 -2l2 4h-4z",
                                                        "m0 2l2 -4h -4z",
                                                        "m-2 0h4m-2 2v-4",
                                                        "m-2 -2l4 4m-4 0l4 -4",
                                                        "m-2 -2h4v4h-4z",
                                                        "m-2 0l2 2 2 -2 -2 -2z",
                                                        "m-1 -2h2l1 1v2l-1 1h-2l-1 -1v-2z",
                                                        "m-2 0h4m-2 2v-4m2 0l-4 4m4 0l-4 -4"};
    close_element();
    const Place at = rounded(pen_point_);
    if (type < 1 || type > 8) {
        put("<circle cx=\"" + std::to_string(at.x) + "\" cy=\"" + std::to_string(upside(at.y)) + "\" r=\"");
        put(millimetre_, 1);
        put("\" stroke=\"none\" fill=" + colour_text(written_.colour) + " />\n");
    } else {
        // The shapes reach 2 units to either side, so a quarter of the size is their scale. The
        // stroke width is divided by it below, because the transform enlarges that too.
        const float quarter = marker_size_ > 0 ? marker_size_ / 4 : 0.75F * millimetre_;
        put("<g transform=\"translate(" + std::to_string(at.x) + "," + std::to_string(upside(at.y)) + ") scale(");
        put(quarter, 1);
        put(")\" >\n<path fill=\"none\" stroke=" + colour_text(written_.colour) + " stroke-width=\"");
        put(0.2F * millimetre_ / quarter, 1);
        put("\" d=\"");
        put(shapes[static_cast<std::size_t>(type - 1)]);
        put("\" />\n</g>\n");
    }
    pending_ = Pending::move;
}

void Svg::arc(Point centre, Point end, int turn) {
    const Point middle = map_(centre);
    const Point to = map_(end);
    if (text_open_) {
        close_element();
        path_ = Path::none;
    } else if (pending_ == Pending::move) {
        if (points_.size() >= 2 && !arc_open_) {
            write_path(false);
            path_ = Path::new_line;
        } else if (path_ == Path::open) {
            path_ = Path::new_line;
        }
    }
    // After a move or a closed element the arc starts at the pen. Otherwise points_ already ends
    // there, and writing it brings the path to the arc's start.
    if (pending_ != Pending::nothing || points_.empty()) points_ = {rounded(pen_point_)};
    write_path(false);

    const Point radius = {pen_point_.x - middle.x, pen_point_.y - middle.y, 0};
    if (std::abs(radius.x) >= 1 || std::abs(radius.y) >= 1) {
        const int length = static_cast<int>(std::hypot(radius.x, radius.y) + 0.5F);
        const float from = direction(radius.x, radius.y);
        bool halved = true;
        bool large = true;
        // An end less than 2 units from the start in both directions means a whole circle, which
        // keeps halved and large true.
        if (std::abs(to.x - pen_point_.x) >= 2 || std::abs(to.y - pen_point_.y) >= 2) {
            float until = direction(to.x - middle.x, to.y - middle.y);
            // Angles grow with turn 0 and shrink with turn 1. From 270 to 0 with turn 0, the end
            // becomes 360 and the arc has 90 degrees.
            if (turn == 0 && from > until) until += 360;
            if (turn == 1 && until > from) until -= 360;
            const float angle = std::abs(until - from);
            halved = angle >= 179 && angle <= 181;
            large = angle > 181;
        }
        const auto put_arc = [&](bool long_way, const Place& place) {
            put("A" + std::to_string(length) + " " + std::to_string(length) + " ");
            put(from, 1);
            put(" " + std::to_string(long_way ? 1 : 0) + " " + std::to_string(turn) + " ");
            put_pair(place.x, upside(place.y));
        };
        last_written_ = rounded(to);
        break_line();
        put(" ");
        if (halved) // a reader cannot see which half is meant, nor where a whole circle goes
            put_arc(false, rounded(turn == 0 ? Point{middle.x - radius.y, middle.y + radius.x, 0}
                                             : Point{middle.x + radius.y, middle.y - radius.x, 0}));
        put_arc(large, last_written_);
    }
    points_ = {last_written_};
    pen_point_ = to;
    path_ = Path::open;
    pending_ = Pending::nothing;
    arc_open_ = true;
}

} // namespace quav
