#include "graphics/drivers/screen/screen.h"
#include "platform/interrupts.h"

#include <algorithm>
#include <utility>

// The tools of the screen:
//   3         picks: the pointer, or a fixed place, with the aperture around it
//   201, 211  the pointer and the keyboard; integer 1 is the key, for 201 as a text of four characters. With a band a
//             press and the release after it are one event with two places
//   401, 402  the buttons of the mouse, sampled
//   4         the beep
//   801       chooses the window of which 811 and 812 tell
//   802       windows that take input
//   811, 812  the desktop's number for a window; its edges in its parent and its size
//   901       the cursor of a window
//   902       nothing any more: sizes are always the present ones
//   911       whether a wait also ends when a window was resized or closed
//   912       scrolls a window
// An event is a key or button, its kind, the keys held with it, and more; then where it happened.

namespace quav {

namespace {

enum Tool { pick = 3, bell = 4, text_locator = 201, locator = 211, left_button = 401, last_button = 405 };
enum {
    asked_window = 801,
    input_windows,
    window_number = 811,
    window_place,
    cursor = 901,
    window_size,
    window_events = 911,
    scroll
};
constexpr int not_handled = 411;
constexpr int sample = -2;
enum LocatorSetting { presses = 11, moves = 31 };
constexpr int fixed_place = 31; // of the pick tool

enum EventKind { button = 1, character, function_key, other_key, moved, wheel_turned, resized = 11, exposed, closed };

constexpr int control_a = 1; // with B the left and the right button of the mouse
constexpr int control_b = 2;
constexpr int control_c = 3;

enum Band { line_band = 7, box_band, from_first_place = 10 };

Cursor cursor_shape(int number) {
    using enum Cursor;
    constexpr Cursor shapes[] = {arrow, cross,    cross, up_arrow,    cross,         busy, forbidden, diagonal_up, text,
                                 cross, question, busy,  diagonal_up, diagonal_down, move, height,    width};
    return number >= 0 && number < static_cast<int>(std::size(shapes)) ? shapes[number] : arrow;
}

} // namespace

int Screen::window_at(int desktop_window, int x, int y) const {
    int found = 0;
    for (int i = 1; i <= most_windows; ++i) {
        if (windows_[static_cast<std::size_t>(i)].kind == none) continue;
        const Place place = place_of(i);
        const Size size = size_of(i);
        if (place.visible && place.desktop_window == desktop_window && x >= place.left && y >= place.top &&
            x < place.left + size.width && y < place.top + size.height)
            found = i;
    }
    return found;
}

void Screen::show_cursor(int number) {
    constexpr int hourglass = 5;
    const int shape = windows_[static_cast<std::size_t>(number)].cursor;
    // Whoever does not take commands here does not tell either when the work is done.
    const bool for_good = shape == hourglass && !asks_for_windows_;
    desktop().set_cursor(place_of(number).desktop_window, cursor_shape(for_good ? 0 : shape));
}

Screen::Pointer Screen::pointer_in(int number, const UserInput& input) const {
    const Place place = place_of(number);
    const Size size = size_of(number);
    const auto smaller = static_cast<float>(std::max(std::min(size.width, size.height) - 1, 1));
    const int x = std::clamp(input.x - place.left, 0, std::max(size.width - 1, 0));
    const int y = std::clamp(input.y - place.top, 0, std::max(size.height - 1, 0));
    return {number, static_cast<float>(x) / smaller, static_cast<float>(size.height - 1 - y) / smaller};
}

void Screen::point_at(const UserInput& input) {
    const int number = window_at(input.window, input.x, input.y);
    if (input.kind == UserInput::Kind::press || input.kind == UserInput::Kind::release)
        pressed_[input.value == 1 ? 0 : 1] = input.kind == UserInput::Kind::press;
    pointer_ = number == 0 ? Pointer{} : pointer_in(number, input);
    if (number == 0) return;
    show_cursor(number);
}

/// Draws a band while a button is held. True when it is released, which is the event.
bool Screen::draw_band(const UserInput& input) {
    using enum UserInput::Kind;
    if (input.kind == press && !band_ && takes_input(pointer_.window)) {
        band_ = {pointer_, pointer_};
        if (band_from_place_) band_->from = {pointer_.window, place_[0], place_[1]};
    } else if (band_ && (input.kind == UserInput::Kind::move || input.kind == release)) {
        band_->to = pointer_in(band_->to.window, input); // also when the pointer has left the window
    } else {
        return false;
    }
    changed(band_->to.window);
    if (input.kind != release) return false;
    event_ = {input.value, EventKind::button, 0, 0, band_->to, band_->from};
    band_.reset();
    return true;
}

/// Whether what the user did is the event that a wait is for.
bool Screen::take(const UserInput& input) {
    using enum UserInput::Kind;
    const bool at_pointer =
        input.kind == press || input.kind == release || input.kind == UserInput::Kind::move || input.kind == wheel;
    if (at_pointer) point_at(input);
    if (at_pointer && band_kind_ != 0) return draw_band(input);
    if (band_) return false; // until it is released
    event_ = {input.value,
              0,
              (input.shift ? 1 : 0) + (input.caps_lock ? 2 : 0) + (input.control ? 4 : 0) + (input.alt ? 8 : 0),
              0,
              pointer_,
              pointer_};
    switch (input.kind) {
    case press:
        event_.kind = EventKind::button;
        event_.extra = 1;
        return reports_presses_ && takes_input(pointer_.window);
    case release:
        event_.kind = EventKind::button;
        return takes_input(pointer_.window);
    case UserInput::Kind::move:
        event_.kind = EventKind::moved;
        return reports_moves_ && takes_input(pointer_.window);
    case wheel:
        event_.kind = EventKind::wheel_turned;
        return reports_windows_;
    case UserInput::Kind::character:
        event_.kind = EventKind::character;
        return true;
    case UserInput::Kind::function_key:
        event_.kind = EventKind::function_key;
        return true;
    case UserInput::Kind::other_key:
        event_.kind = EventKind::other_key;
        event_.extra = std::exchange(event_.code, 0);
        return true;
    }
    return false;
}

bool Screen::takes_input(int number) const {
    return number > 0 && (input_windows_.empty() ? number == current_
                                                 : std::find(input_windows_.begin(), input_windows_.end(), number) !=
                                                       input_windows_.end());
}

int Screen::wait(std::span<const int> tools, float) {
    const int tool = tools.empty() ? 0 : tools.front();
    if (tool != pick && tool != text_locator && tool != locator) return 0;
    if (input_windows_.size() == 1) return 0; // none takes input
    while (true) {
        desktop().handle_events();
        if (asks_for_windows_)
            for (int i = 1; i <= most_windows; ++i) {
                Window& w = windows_[static_cast<std::size_t>(i)];
                if (w.kind == none || !(w.resized || w.closed)) continue;
                event_ = {i, w.closed ? closed : resized, 0, 0, {i, 0, 0}, {}};
                w.resized = false;
                return reports_windows_ ? 1 : -1; // who asks for a place looks what has happened
            }
        const auto is_closed = [this](const Window& w) {
            return w.kind != none && (asks_for_windows_ ? w.closed : w.put_away);
        };
        if (!reports_windows_ && std::any_of(windows_.begin(), windows_.end(), is_closed)) return -1;
        while (!desktop().input.empty()) {
            if (!take(desktop().input.take())) continue;
            if (reports_windows_ || event_.kind == EventKind::button || event_.kind == EventKind::moved) return 1;
            if (event_.kind != EventKind::character) continue; // who asks for a place
            if (event_.code == control_c) return -1;
            if ((event_.code == control_a || event_.code == control_b) && takes_input(pointer_.window)) return 1;
        }
        const Woken woken = wait_for_user(reports_windows_);
        if (woken == Woken::by_line) return -1;
        if (woken == Woken::by_interrupt) { // as Ctrl-C in the window
            event_ = {control_c, EventKind::character, 0, 0, pointer_, pointer_};
            return reports_windows_ ? 1 : -1;
        }
    }
}

void Screen::read_tool(int tool, std::span<int> integers, std::span<float> reals, int& window) {
    const bool sampled = std::exchange(sample_, false);
    if (!sampled && (tool == window_number || tool == window_place)) return tell_of_window(tool, integers, reals);
    if (tool != pick && tool != text_locator && tool != locator && (tool < left_button || tool > last_button)) {
        status_ = not_handled;
        return;
    }
    const Pointer& at = !sampled ? event_.pointer : tool == pick && fixed_ ? *fixed_ : pointer_;
    window = at.window;
    const auto answer = [&](auto values) {
        std::copy_n(values.begin(), std::min(values.size(), integers.size()), integers.begin());
    };
    if (tool == pick) {
        std::fill(integers.begin(), integers.end(), at.window > 0 ? -1 : 0);
        std::array<float, 2> aperture{};
        if (at.window > 0) aperture.fill(3 / side_in_mm(at.window)); // mm
        if (aperture_) aperture = *aperture_;
        const std::array place = {at.x, at.y, aperture[0], aperture[1]};
        std::copy_n(place.begin(), std::min(place.size(), reals.size()), reals.begin());
        return;
    }
    if (tool >= left_button) {
        const bool down = sampled && tool <= left_button + 1 && pressed_[static_cast<std::size_t>(tool - left_button)];
        answer(std::array{down ? 1 : 0, at.window});
        return;
    }
    constexpr int blanks = 0x20202000;
    answer(std::array{tool == text_locator ? event_.code + blanks : event_.code, event_.kind, event_.modifiers,
                      event_.extra});
    const Pointer& second = sampled ? pointer_ : event_.second;
    const std::array place = {at.x, at.y, second.x, second.y};
    std::copy_n(place.begin(), std::min(place.size(), reals.size()), reals.begin());
}

void Screen::tell_of_window(int tool, std::span<int> integers, std::span<float> reals) {
    const Window* w = window(asked_window_);
    if (w == nullptr) return;
    std::array<int, 4> whole = {w->desktop_window, 0, 0, 0};
    if (tool == window_place) {
        const Size around = size_of(w->parent);
        const Size size = w->picture.size();
        whole = {w->left, w->left + size.width - 1, around.height - w->top - size.height, around.height - 1 - w->top};
        const auto smaller = static_cast<float>(std::max(std::min(size.width, size.height) - 1, 1));
        const std::array real = {static_cast<float>(size.width - 1) / smaller,
                                 static_cast<float>(size.height - 1) / smaller, 10000.F,
                                 side_in_mm(asked_window_) / 1000};
        std::copy_n(real.begin(), std::min(real.size(), reals.size()), reals.begin());
    }
    std::copy_n(whole.begin(), std::min(whole.size(), integers.size()), integers.begin());
}

void Screen::write_tool(int tool, std::span<const int> integers, std::span<const float> reals) {
    const auto integer = [&](std::size_t position) { return integers.size() < position ? 0 : integers[position - 1]; };
    const bool on = integer(2) == 1;
    if (integers.size() == 1 && integer(1) == sample) {
        sample_ = true;
        return;
    }
    switch (tool) {
    case pick:
        if (integer(1) == fixed_place)
            fix_pick(on, integers.size() > 2 ? integer(3) : event_.pointer.window, reals);
        else
            set_aperture(integer(1), reals);
        break;
    case text_locator:
    case locator:
        if (integer(1) == moves) reports_moves_ = on;
        if (integer(1) == presses) reports_presses_ = on;
        if (integer(1) == moves || integer(1) == presses) break;
        if (reals.size() > 1) place_ = {reals[0], reals[1]};
        band_from_place_ = integer(1) > from_first_place;
        band_kind_ = integer(1) % from_first_place;
        if (band_kind_ != line_band && band_kind_ != box_band) band_kind_ = 0;
        break;
    case asked_window:
        asked_window_ = integer(1);
        break;
    case window_size:
        window(integer(1));
        break;
    case scroll:
        if (Window* w = window(integer(1))) {
            const Image before = w->picture;
            w->picture.fill(colour(w->background));
            w->picture.put(before, 0, integer(2)); // downwards
            changed(integer(1));
        }
        break;
    case bell:
        desktop().beep();
        break;
    case input_windows:
        set_input_window(integer(1), on);
        break;
    case cursor:
        if (integers.size() != 2) break;
        if (Window* w = window(integer(1))) {
            w->cursor = integer(2);
            if (pointer_.window == integer(1)) show_cursor(integer(1));
        }
        break;
    case window_events:
        reports_windows_ = integer(1) != 0;
        asks_for_windows_ = true;
        break;
    default:
        if (tool < left_button || tool > last_button) status_ = not_handled;
    }
}

/// Picks are made at this place from now on, wherever the pointer is; or at the pointer again.
void Screen::fix_pick(bool on, int number, std::span<const float> reals) {
    fixed_.reset();
    if (!on) return;
    fixed_ = Pointer{};
    if (number <= 0) return;
    const auto real = [&](std::size_t i) { return i < reals.size() ? reals[i] : 0; };
    fixed_ = {std::min(number, most_windows), real(0), real(1)};
}

/// A width below -10 stands for the polygon that the kernel holds, and for how much must lie in it.
void Screen::set_aperture(int echo, std::span<const float> reals) {
    constexpr int polygon = -3;
    constexpr int size = 5;
    constexpr int touched = 8;
    constexpr int whole_name = 10;
    if (echo == polygon) {
        has_polygon_ = true;
        return;
    }
    aperture_.reset();
    if (echo == size && !reals.empty()) aperture_ = {reals[0], reals.size() > 1 ? reals[1] : reals[0]};
    if (echo >= touched && echo <= whole_name && has_polygon_)
        aperture_ = {-10.5F - 10 * static_cast<float>(echo - touched), 0};
}

void Screen::set_input_window(int number, bool on) {
    constexpr int current_one = -1;
    constexpr int all = 0;
    if (number == current_one) {
        input_windows_.clear();
    } else if (number == all) {
        input_windows_ = {all}; // stands for none
        for (int i = 1; on && i <= most_windows; ++i)
            if (windows_[static_cast<std::size_t>(i)].kind != none) input_windows_.push_back(i);
    } else if (window(number) != nullptr) {
        if (input_windows_.empty()) input_windows_ = {all, current_};
        std::erase(input_windows_, number);
        if (on) input_windows_.push_back(number);
    }
}

} // namespace quav
