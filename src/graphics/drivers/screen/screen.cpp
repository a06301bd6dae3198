/*
 * Opens the screen device, reports its figures, and empties or closes its windows. The constructor
 * fills the colour table before it opens window 1, because a new picture is filled with a colour
 * of that table. begin_picture then points the drawing of the base class at the picture of the
 * current window and has the desktop repaint it. finish undoes all this and is run again by the
 * destructor, so it must do no harm the second time.
 */
#include "graphics/drivers/screen/screen.h"

#include "graphics/drivers/shared/tables.h"
#include "services/run/program.h"

#include <algorithm>
#include <utility>

namespace quav {

namespace {

constexpr float mm_in_inch = 25.4F;
constexpr int highest_colour = 255;
constexpr int device_colours = 235; // that the application may define

float pixels_in_mm() {
    return static_cast<float>(desktop().dots_per_inch()) / mm_in_inch;
}

/// Lines are one pixel wide for each full 96 to the inch.
float thinnest_line() {
    // Whole division: 96 to 191 dots give 1 pixel and 192 give 2; a coarser screen still gets 1.
    return static_cast<float>(std::max(desktop().dots_per_inch() / 96, 1));
}

} // namespace

float Screen::side_in_mm(int number) const {
    const Size size = size_of(number);
    // The unit of NDC runs from the first pixel to the last, hence one less than the side: 400 by
    // 200 pixels at 96 to the inch give 199 * 25.4 / 96, about 52.7 mm. A side of one pixel counts
    // as 1, not 0.
    return static_cast<float>(std::max(std::min(size.width, size.height) - 1, 1)) / pixels_in_mm();
}

std::unique_ptr<Device> open_screen(const OpenOptions& options) {
    return std::make_unique<Screen>(options);
}

PictureSetup screen_pictures(const PictureWishes& wishes) {
    const auto [left, right, bottom, top] = wishes.borders;
    PictureSetup setup{.place = std::array{0.F, 1.F, 0.F, 1.F}};
    setup.options.integers = {0, 0, left, right, bottom, top, 0, 0, 0, 15};
    setup.options.texts = {std::string(program.name), std::string(program.name)};
    return setup;
}

Screen::Screen(const OpenOptions& options) : PaintingDevice(thinnest_line()) {
    set_colours(0, first_colours);
    constexpr std::array further = {Rgb{0, 0, 0}, Rgb{192, 192, 192}, Rgb{128, 128, 128}, Rgb{255, 255, 255}};
    set_colours(static_cast<int>(first_colours.size()), further);
    std::swap(colours_[0], colours_[1]); // light on dark
    open_window(1, on_desktop, 0, options);
}

void Screen::finish() {
    for (Window& w : windows_) {
        if (w.kind == on_desktop) desktop().close_window(w.desktop_window);
        // The kind goes back to none, so a second call finds no desktop window left to close.
        w = {};
    }
    paint_on(nullptr, 1);
}

void Screen::data(std::span<int> integers, std::span<float> reals) const {
    constexpr std::array own = {0,
                                1,
                                10,
                                0,
                                1,
                                0,
                                12,
                                4,
                                1,
                                1,
                                0,
                                1,
                                33,
                                16,
                                1,
                                2,
                                0,
                                highest_colour,
                                2,
                                2,
                                0,
                                0,
                                1,
                                4095,
                                0,
                                most_windows,
                                device_colours};
    std::copy_n(own.begin(), std::min(own.size(), integers.size()), integers.begin());
    const Size size = size_of(current_);
    const auto width = static_cast<float>(size.width - 1);
    const auto height = static_cast<float>(size.height - 1);
    // At least 1, since the figures below divide by it. A window of 300 by 401 has 299 here and so
    // a height of 400 / 299.
    const float smaller = std::max(std::min(width, height), 1.F);
    const std::array real = {
        width / smaller, height / smaller, 10000.F, side_in_mm(current_) / 1000, 1 / (smaller + 0.1F), 0.1F};
    std::copy_n(real.begin(), std::min(real.size(), reals.size()), reals.begin());
}

int Screen::status() {
    // Reading clears the status, so each is told once; a later refusal replaces one that nobody
    // has read.
    return std::exchange(status_, 0);
}

void Screen::clear(int) {
    clear_for_redraw(0);
    // Who closed the window wants to see the next picture all the same.
    for (int i = 1; i <= most_windows; ++i)
        if (std::exchange(windows_[static_cast<std::size_t>(i)].put_away, false)) show_window(i, true);
}

void Screen::clear_for_redraw(int number) {
    for (int i = 1; i <= most_windows; ++i) {
        Window& w = windows_[static_cast<std::size_t>(i)];
        // Number 0 means all windows. Any other empties just that window, not those lying in it.
        if (w.kind == none || (number != 0 && number != i)) continue;
        w.picture.fill(colour(w.background));
        changed(i);
    }
}

void Screen::begin_picture(int identifier) {
    // Chosen at each beginning, so a window selected while a picture is being drawn takes effect
    // with the next one.
    paint_on(&windows_[static_cast<std::size_t>(current_)].picture, pixels_in_mm());
    PaintingDevice::begin_picture(identifier);
    changed(current_);
}

void Screen::flush() {
    desktop().handle_events();
}

} // namespace quav
