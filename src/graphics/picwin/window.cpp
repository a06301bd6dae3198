/*
 * Opens and closes the picture window and offers drawing services for panels. PICWIN records
 * whether the window is open in the one state that window_state hands out, and the tests on
 * buttons and prompts look at the same state. A PanelPicture brackets a drawing: its constructor
 * selects a window and begins a picture, and its destructor ends that picture and selects the
 * picture window again.
 */
#include "graphics/picwin/window.h"

#include "graphics/kernel/graphics.h"
#include "graphics/picwin/colourtable.h"
#include "graphics/picwin/deviceslots.h"
#include "graphics/picwin/picwin.h"
#include "graphics/picwin/state.h"
#include "services/system/options.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace quav {

namespace {

constexpr char escape = '@';

/// The window's edges as `place_screen` takes them.
std::array<int, 4> placement() {
    int size = 0;
    int status = 0;
    OPTINT("WINDOW-SIZE", size, status);
    if (status != 0) return {10, 125, 20, 100};
    size = std::clamp(size, 40, 100);
    const auto rounded = [](int value, int divisor) {
        return static_cast<int>(std::lround(static_cast<float>(value) / static_cast<float>(divisor)));
    };
    // A size of 75 gives left 4, right 4 + 104 = 108, and 12 and 88 for the other two edges,
    // because 25 / 2 drops its half.
    const int left = rounded(5 * size, 100);
    const int below = (100 - size) / 2;
    return {left, left + rounded(125 * size, 90), below, 100 - below};
}

/// Opens the screen, and the picture buffer beside it.
void open() {
    place_screen(placement());
    INIDEV();
    int buffer = 0;
    ALOBUF(40000, 40000, 10, buffer);
    // The current device is noted before the buffer takes its place, so that it can be requested
    // again afterwards.
    const int screen = IGDEV();
    REQDEV(picture_buffer_device);
    INIDEV();
    REQDEV(screen);
    INIDEV();
}

bool ends_request(std::span<const int> names) {
    const PictureWindow& w = window_state();
    if (names.size() < 3 || names[1] != press_button) return false;
    // The third name counts the buttons from 1, the vector from 0.
    return ends_command(w.buttons[static_cast<std::size_t>(names[2] - 1)]);
}

} // namespace

PictureWindow& window_state() {
    static PictureWindow state;
    return state;
}

bool ends_command(const Button& button) {
    return button.lines.size() == 1 && button.lines.front() == "..";
}

bool waits_for_main_prompt(const Button& button) {
    const bool gives_commands =
        button.kind == ButtonKind::view || button.kind == ButtonKind::command || button.kind == ButtonKind::toggle;
    return gives_commands && window_state().prompt != "#";
}

void PANPAR(TextIn name, TextIn version) {
    window_state().program = name.sub(1, std::min(name.length(), 10)).str();
    window_state().version = version.sub(1, std::min(version.length(), 10)).str();
}

bool picture_window_on() {
    return window_state().on;
}

void PICWIN(int mode) {
    PictureWindow& w = window_state();
    const bool on = mode == 1;
    if (on == w.on) return;
    if (on) {
        open();
        end_request_at(ends_request);
    } else {
        RLSSCR();
        for (OptionArea& area : w.options) area.created = area.shown = false;
        w.question = {};
    }
    // Set last, so that picture_window_on still answers false while open runs.
    w.on = on;
}

void TXTSIZ(float size) {
    std::array<float, 4> data{};
    DEVREA(data);
    const float s = 0.001F * size / data[3] * character_ratio();
    CSIZEL(0.7F, 0.7F);
    CSIZES(s, s / 0.7F);
}

std::string plain(std::string_view text) {
    std::string written;
    for (const char c : text) written.append(c == escape ? 2 : 1, c);
    return written;
}

void write_plain(std::string_view text) {
    // Since plain doubles each escape character, an "@." inside the text cannot pass for the
    // closing one: "x@.y" goes out as "x@@.y@.".
    CHARC(plain(text) + escape + ".");
}

void DRWBOX(float left, float right, float top, float bottom, int style) {
    // Relies on the order of BoxStyle: 3, 4 and 5 are filled, 1 and 2 are frames only.
    if (style >= raised_box) {
        SELCOL(face_colour);
        POLY(std::array{left, right, right, left}, std::array{bottom, bottom, top, top}, 4, 1);
    }
    if (style == flat_box) return;
    // The light falls in from the upper left.
    const bool raised = style == raised_frame || style == raised_box;
    LINE(left, bottom, 0);
    SELCOL(raised ? light_colour : grey_text_colour);
    LINE(left, top, 1);
    LINE(right, top, 1);
    SELCOL(raised ? grey_text_colour : light_colour);
    LINE(right, bottom, 1);
    LINE(left, bottom, 1);
}

PanelPicture::PanelPicture(int window, int identifier, bool clears) : identifier_(identifier) {
    SELDWI(window);
    if (clears) CLRDWI(window);
    float pixel_height = 0;
    DEVDIM(width, height, metres, pixel, pixel_height);
    const std::array area = {0.F, width, 0.F, height};
    // Window and viewport get the same area, so drawing coordinates run from 0 to the width and
    // height that DEVDIM gave.
    WINDW(area);
    VPORT(area);
    RETAIN(1);
    BGNPIC(identifier);
    BGNTRN();
    IDEN();
    SOFCHA(1);
}

// Ends the transformation before the picture that holds it, the reverse of the constructor's
// order.
PanelPicture::~PanelPicture() {
    ENDTRN();
    ENDPIC();
    RETAIN(0);
    PRIPIC(identifier_, 10);
    SELDWI(picture_window);
}

} // namespace quav
