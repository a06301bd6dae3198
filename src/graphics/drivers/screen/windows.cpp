/*
 * Keeps the table of device windows: opens, places, shows and resizes them, and puts together what
 * the desktop paints. Calls by number are checked by window() or create_window, which leave a
 * status and change nothing else when they refuse; the helpers behind them index the table
 * unchecked. Showing or moving a window, or giving it a new size, ends in changed(), which has the
 * desktop window around it repainted, and the desktop fetches the picture through composed(). The
 * functions handed to the desktop hold this, so its windows must be closed before the device goes.
 */
#include "graphics/drivers/screen/screen.h"

#include <algorithm>
#include <cstdio>
#include <utility>

namespace quav {

namespace {

enum Refusal {
    no_such_window = 1001,
    window_exists = 1011,
    no_parent = 1031,
    illegal_number = 1051,
    no_reference = 1071
};

std::string title_of(int number, const std::string& given) {
    if (!given.empty()) return given;
    std::array<char, 16> title{};
    // Number 3 becomes "VELK-F 03"; the numbers up to 30 fit well within the 16 characters.
    std::snprintf(title.data(), title.size(), "VELK-F %02d", number);
    return title.data();
}

int smaller_side(Size size) {
    // The length that per cent refer to: 199 for 400 by 200. It is 0 for a side of one pixel, and
    // every percentage of that is 0 too.
    return std::min(size.width, size.height) - 1;
}

} // namespace

Screen::Window* Screen::window(int number) {
    // Number 0 passes here but is never opened, so it ends as no_such_window and not as
    // illegal_number.
    if (number < 0 || number > most_windows) {
        status_ = illegal_number;
        return nullptr;
    }
    Window& w = windows_[static_cast<std::size_t>(number)];
    if (w.kind != none) return &w;
    status_ = no_such_window;
    return nullptr;
}

Size Screen::size_of(int number) const {
    // Number 0 is the parent of desktop windows, so placing works the same for them as for windows
    // lying in others.
    return number == 0 ? desktop().size() : windows_[static_cast<std::size_t>(number)].picture.size();
}

Screen::Place Screen::place_of(int number) const {
    Place place{0, 0, 0, true};
    // Goes up through the parents and adds their corners: a window at (5, 5) in one at (200, 0) is
    // at (205, 5). One hidden parent hides all that lies in it. The way up has an end because a
    // window can only be opened in one that exists already, under a number not yet in use.
    for (const Window* w = &windows_[static_cast<std::size_t>(number)];;
         w = &windows_[static_cast<std::size_t>(w->parent)]) {
        place.visible = place.visible && w->shown;
        if (w->kind != in_window) {
            place.desktop_window = w->desktop_window;
            return place;
        }
        place.left += w->left;
        place.top += w->top;
    }
}

void Screen::create_window(int number, int type, int reference, const OpenOptions& options) {
    constexpr int lies_in_reference = 2;
    // The range comes first because the next check indexes the table. Types up to 1 open a desktop
    // window and pay no heed to the reference.
    if (number < 1 || number > most_windows)
        status_ = illegal_number;
    else if (windows_[static_cast<std::size_t>(number)].kind != none)
        status_ = window_exists;
    else if (type > lies_in_reference)
        status_ = no_parent; // windows of other programs
    else if (type == lies_in_reference &&
             (reference < 1 || reference > most_windows || windows_[static_cast<std::size_t>(reference)].kind == none))
        status_ = no_reference;
    else
        open_window(number, type == lies_in_reference ? in_window : on_desktop,
                    type == lies_in_reference ? reference : 0, options);
}

void Screen::open_window(int number, Kind kind, int parent, const OpenOptions& options) {
    const auto option = [&](std::size_t position) { return options.integers[position - 1]; };
    const Size around = size_of(parent);
    const int part = smaller_side(around);
    int left = option(3);
    int right = option(4);
    int lower = option(5);
    int upper = option(6);
    // Held to 1000 per cent before multiplying, so that a wild option cannot make the product
    // overflow; for a side of 16384 it stays near 16 million.
    const auto of_parent = [&](int percent) { return part * std::clamp(percent, -1000, 1000) / 100; };
    if (option(7) % 10 == 0)
        for (int* edge : {&left, &right, &lower, &upper}) *edge = of_parent(*edge);
    // Edges that enclose nothing, such as all zeros, give a default place. With a smaller side of
    // 1024 a desktop window then reaches from 409 to 1227 and from 0 to 613.
    if (left >= right || lower >= upper) {
        const bool own = kind == on_desktop;
        left = of_parent(own ? 40 : 20);
        right = of_parent(own ? 120 : 80);
        lower = of_parent(own ? 0 : 25);
        upper = of_parent(own ? 60 : 75);
    }
    Window& w = windows_[static_cast<std::size_t>(number)];
    w = {};
    w.kind = kind;
    w.parent = parent;
    w.left = left;
    // The option counts from the lower edge and top from the upper one: 250 on a desktop 1024 high
    // becomes 773.
    w.top = around.height - 1 - upper;
    w.shown = option(1) == 0;
    w.background = option(2) > 255 ? 0 : option(2);
    const Size size = {std::min(right - left, 16384), std::min(upper - lower, 16384)};
    // Must be there before the desktop window opens, since from then on the desktop can ask for
    // it.
    w.picture = Image(size, colour(w.background));
    if (kind == on_desktop)
        w.desktop_window =
            desktop().open_window({.title = title_of(number, options.texts[0]),
                                   .left = left,
                                   .top = w.top,
                                   .size = size,
                                   .shown = w.shown,
                                   .picture = [this, number]() -> const Image& { return composed(number); },
                                   .resized = [this, number] { resized_by_user(number); },
                                   .closed = [this, number] { closed_by_user(number); }});
    // The newest window receives the next picture until another is selected.
    current_ = number;
}

void Screen::clear_window(int number) {
    if (window(number) != nullptr) clear_for_redraw(number);
}

void Screen::select_window(int number) {
    if (window(number) != nullptr) current_ = number;
}

void Screen::show_window(int number, bool shown) {
    Window* w = window(number);
    if (w == nullptr) return;
    w->shown = shown;
    // A window of the other kind has nothing of its own on the desktop; place_of reads its flag
    // when the window around it is composed.
    if (w->kind == on_desktop) desktop().show_window(w->desktop_window, shown);
    changed(number);
}

void Screen::move_window(int number, int x, int y, int unit, int corner) {
    Window* w = window(number);
    if (w == nullptr) return;
    constexpr int upper_left = 4;
    const Size around = size_of(w->parent);
    if (unit == 0) {
        x = x * smaller_side(around) / 100;
        y = y * smaller_side(around) / 100;
    }
    const Size size = w->picture.size();
    // Corners 1 to 4 are lower left, lower right, upper right and upper left. A window 60 high, 10
    // pixels above the lower edge of a parent 200 high, gets the top 200 - 10 - 60 = 130.
    if (corner != upper_left) {
        if (corner == 1 || corner == 2) y = around.height - y - size.height;
        if (corner == 2 || corner == 3) x = around.width - x - size.width;
    }
    w->left = x;
    w->top = y;
    if (w->kind == on_desktop) desktop().place_window(w->desktop_window, x, y, size);
    changed(number);
}

void Screen::resize_window(int number, int width, int height, int unit) {
    Window* w = window(number);
    if (w == nullptr) return;
    if (unit == 0) {
        const int part = smaller_side(size_of(w->parent));
        width = width * part / 100;
        height = height * part / 100;
    }
    // A size of 0 or less becomes one pixel, so a window always has a picture.
    const Size size = {std::clamp(width, 1, 16384), std::clamp(height, 1, 16384)};
    if (w->kind == on_desktop) desktop().place_window(w->desktop_window, w->left, w->top, size);
    change_size(number, size);
}

/// What was drawn is gone with the old size.
void Screen::change_size(int number, Size size) {
    Window& w = windows_[static_cast<std::size_t>(number)];
    // The same size keeps what was drawn. It also ends the matter if the desktop reports back a
    // size that resize_window has just set.
    if (w.picture.size() == size) return;
    w.picture = Image(size, colour(w.background));
    // The empty picture of the new size must be in place by now, as this draws into it. Without
    // such a function it stays empty.
    if (redraw_) redraw_(number);
    changed(number);
}

void Screen::changed(int number) {
    desktop().repaint_window(place_of(number).desktop_window);
}

/// A desktop window's picture with all that lies in it; later windows lie in front.
const Image& Screen::composed(int number) {
    const Window& outer = windows_[static_cast<std::size_t>(number)];
    const bool alone = std::none_of(windows_.begin(), windows_.end(), [](auto& w) { return w.kind == in_window; });
    // With nothing to lay over it the window's own picture will do, and no copy is made.
    if (alone && !band_) return outer.picture;
    // One copy serves all desktop windows, so the picture returned holds only until the next call.
    composed_ = outer.picture;
    for (int i = 1; i <= most_windows; ++i) {
        const Window& w = windows_[static_cast<std::size_t>(i)];
        if (w.kind != in_window) continue;
        const Place place = place_of(i);
        // Compares desktop windows and not parents, so windows lying deeper are painted too, at
        // the sum of their corners.
        if (place.visible && place.desktop_window == outer.desktop_window)
            composed_.put(w.picture, place.left, place.top);
    }
    if (band_ && place_of(band_->to.window).desktop_window == outer.desktop_window) put_band_into(composed_);
    return composed_;
}

/// Drawn over everything, in the opposite of the colours there.
void Screen::put_band_into(Image& picture) const {
    const Place place = place_of(band_->to.window);
    const Size size = size_of(band_->to.window);
    const auto smaller = static_cast<float>(std::max(std::min(size.width, size.height) - 1, 1));
    const auto at = [&](const Pointer& p) {
        // Rounds to the nearest pixel and turns the height round: with 200 rows, 179 / 199 gives
        // 179 and so row 20.
        return std::pair(place.left + static_cast<int>(p.x * smaller + 0.5F),
                         place.top + size.height - 1 - static_cast<int>(p.y * smaller + 0.5F));
    };
    const auto invert = [&](int x, int y) {
        // A band may reach beyond the picture; those points are left out.
        if (!picture.holds(x, y)) return;
        Pixel& p = picture.row(y)[static_cast<std::size_t>(x)];
        const auto opposite = [](std::uint8_t part) { return static_cast<std::uint8_t>(255 - part); };
        p = {opposite(p.red), opposite(p.green), opposite(p.blue)};
    };
    const auto line = [&](int x0, int y0, int x1, int y1) {
        const int steps = std::max({std::abs(x1 - x0), std::abs(y1 - y0), 1});
        // Stops short of the last point. Inverting twice restores a pixel, so a corner that
        // belonged to two sides of the box would vanish.
        for (int i = 0; i < steps; ++i) invert(x0 + (x1 - x0) * i / steps, y0 + (y1 - y0) * i / steps);
    };
    const auto [x0, y0] = at(band_->from);
    const auto [x1, y1] = at(band_->to);
    constexpr int box = 8;
    if (band_kind_ != box) return line(x0, y0, x1, y1);
    line(x0, y0, x1, y0);
    line(x1, y0, x1, y1);
    line(x1, y1, x0, y1);
    line(x0, y1, x0, y0);
}

void Screen::resized_by_user(int number) {
    // Noted even if the size turns out to be the same; it stays set until the change has been
    // told.
    windows_[static_cast<std::size_t>(number)].resized = true;
    change_size(number, desktop().window_size(windows_[static_cast<std::size_t>(number)].desktop_window));
}

/// Who asks for such events decides what happens. Else the window comes back with the next picture.
void Screen::closed_by_user(int number) {
    Window& w = windows_[static_cast<std::size_t>(number)];
    w.closed = true;
    // The window then stays as it is, with only the mark to tell of it. Otherwise it is hidden but
    // not destroyed, so pictures can still be drawn in it until clear() shows it again.
    if (asks_for_windows_) return;
    show_window(number, false);
    w.put_away = true;
}

} // namespace quav
