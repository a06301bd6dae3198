/*
 * Begins a picture on the display or the hard copy. NEWPIC opens or clears the device first, then
 * sets view, window and viewport, and last draws frame, title and axes. The square that the
 * picture fills is kept in `box`; MOVPIC counts parts of the picture by it, so NEWPIC has to run
 * before. Places on the page are given in NDC and turned into user coordinates just before
 * drawing, as the kernel's lines take those.
 */
#include "display/frame.h"

#include "display/devices.h"
#include "display/hardcopy.h"
#include "display/texts.h"
#include "display/view.h"
#include "display/window.h"
#include "femodel/view.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/deviceslots.h"
#include "graphics/picwin/picwin.h"
#include "model/settings/settings.h"
#include "services/output/messages.h"
#include "services/run/program.h"
#include "services/text/dates.h"

#include <algorithm>
#include <cmath>

namespace quav {

namespace {

using Box = std::array<float, 4>;

Box box; // of the current picture
PictureKind kind_on_display = PictureKind::sketch;

struct Vector {
    float x, y, z;
};

float distance(const Vector& a, const Vector& b) {
    const float dx = b.x - a.x;
    const float dy = b.y - a.y;
    const float dz = b.z - a.z;
    return std::sqrt(dx * dx + dy * dy + dz * dz);
}

/// The user's point at a place in NDC, half-way into the picture.
Vector user_point(float x, float y) {
    Vector p{};
    NDCWIN(x, y, 0.5F, p.x, p.y, p.z);
    WINUSR(1, p.x, p.y, p.z, p.x, p.y, p.z);
    return p;
}

void line_to(const Vector& p, int code) {
    LINE3(p.x, p.y, p.z, code);
}

/// Opens the device that the picture goes to, or clears it.
void choose_device() {
    PictureDevices& devices = picture_devices();
    if (devices.plotting) OPNPLO(1); // not earlier: without a picture there shall be no file
    // OPNPLO may have turned plotting off again because there can be no hard copy, so the device
    // is picked after it.
    int& device = devices.plotting ? devices.hard_copy : devices.display;
    bool in_window = false;
    if (!devices.plotting) PGSWAP("SWAP-TO-GRAPH", in_window);
    if (in_window) {
        PGSWAP("ROTATE-GRAPH", in_window);
        PGSWAP("CLEAR-GRAPH", in_window);
        return;
    }
    // `device` is a reference, so turning the code positive also records that the device is open:
    // -72 becomes 72, or 1 when the screen fails.
    if (device < 0) {
        if (device == -device_type::screen && tell_display_failure()) device = -device_type::dummy;
        device = -device;
        const PictureSetup setup = picture_setup(device);
        // For a hard copy, open_hard_copy has already set the options with its file's number,
        // which a 0 would replace.
        if (!devices.plotting) set_open_options(setup, 0);
        NITDEV(device);
        if (!setup.file.empty()) tell(0, {"Opened new display file:", setup.file});
        if (!devices.plotting && setup.file.empty()) set_first_view(); // a file shows what the last display did
        return;
    }
    SELDEV(device);
    CLRDEV(device, 0);
}

/// The square on the device that shows the window.
Box viewport() {
    const PictureDevices& devices = picture_devices();
    if (!devices.plotting && picture_window_on()) return {0, 1, 0, 1};
    if (const auto place = picture_setup(devices.plotting ? devices.hard_copy : devices.display).place) return *place;
    std::array<float, 4> data{};
    DATDEV({}, 0, data, 4);
    if (!devices.plotting) {
        const bool upright_paper = data[3] < 1 && data[0] < 1.25F; // what shows nothing says that it is a metre wide
        return upright_paper ? Box{0, 1, 0, 1} : Box{0.25F, 1.25F, 0, 1};
    }
    constexpr float paper_side = 0.1947F;                     // metres
    // With 0.2 m to the NDC unit the scale is 0.1947 / 0.2 = 0.9735; with 0.1 m the quotient 1.947
    // is held at 1.
    const float scale = std::min(1.0F, paper_side / data[3]); // a smaller sheet shows the whole picture too
    return {0, scale, 0, scale};
}

/// The window with a depth that cuts nothing of the model away, however it is zoomed. The middle stays in the middle.
std::array<float, 6> deep_enough(std::array<float, 6> window) {
    const float middle = (window[4] + window[5]) / 2;
    float half = (window[5] - window[4]) / 2;
    // The bits of `corner` choose the ends of x, y and z: 5 is binary 101, so x max, y min, z max.
    for (std::size_t corner = 0; corner < 8; ++corner) {
        Vector p{};
        USRWIN(window[corner & 1], window[2 + (corner >> 1 & 1)], window[4 + (corner >> 2)], p.x, p.y, p.z);
        half = std::max(half, std::abs(p.z - middle));
    }
    window[4] = middle - half;
    window[5] = middle + half;
    return window;
}

void draw_frame(float width, float height) {
    // In a box from 0 to 1 the lines run at 0.003 and 0.997, just inside the viewport's edge.
    const float dx = 0.003F * width;
    const float dy = 0.003F * height;
    const auto [x0, x1, y0, y1] = box;
    const Vector first = user_point(x0 + dx, y0 + dy);
    line_to(first, 0);
    line_to(user_point(x1 - dx, y0 + dy), 1);
    line_to(user_point(x1 - dx, y1 - dy), 1);
    line_to(user_point(x0 + dx, y1 - dy), 1);
    line_to(first, 1);
}

void draw_axes(float x, float y, float length) {
    const Vector origin = user_point(x, y);
    // The length on the page is measured in user units, so the axes turn and shorten with the
    // model.
    const float l = distance(origin, user_point(x + length, y));
    const auto draw = [&](const Vector& end, const char* name) {
        line_to(origin, 0);
        line_to(end, 1);
        PLTTXT(name);
    };
    draw({origin.x + l, origin.y, origin.z}, "X");
    draw({origin.x, origin.y + l, origin.z}, "Y");
    draw({origin.x, origin.y, origin.z + l}, "Z");
}

std::string title() {
    Text<20> date;
    DATTXT(date);
    return "MIRTO " + std::string(program.name) + " " + std::string(program.version) + " " + date.str();
}

void draw_frame_segment(PictureKind kind) {
    const auto [x0, x1, y0, y1] = box;
    const float width = x1 - x0;
    const float height = y1 - y0;
    BGNPIC(1);
    draw_frame(width, height);

    // The frame has room for 40 lines of 80 characters.
    BGNTRN();
    IDEN();
    const Vector corner = user_point(x1, y0);
    const float advance = 0.8F * distance(user_point(x0, y0), corner) / 80;
    const float pitch = 0.8F * distance(corner, user_point(x1, y1)) / 40;
    ENDTRN();
    CSIZES(advance, pitch);

    line_to(user_point(x0 + 0.01F * width, y1 - 0.02F * height), 0);
    PLTTXT(title());
    if (kind == PictureKind::model) draw_axes(x0 + 0.05F * width, y0 + 0.05F * height, 0.03F * width);
    // The title keeps its usual size; the factor counts for the texts that follow.
    const float factor = font_factor();
    CSIZES(advance * factor, pitch * factor);
    ENDPIC();
}

} // namespace

std::array<float, 4>& picture_box() {
    return box;
}

float font_factor() {
    constexpr const char* setting = "REL-FONT-SIZE";
    const float factor = has_setting(setting) ? real_setting(setting) : 1;
    // A zero gives 0.1 and 25 gives 10, but a negative factor counts as none given.
    return factor >= 0 ? std::clamp(factor, 0.1F, 10.0F) : 1;
}

void NEWPIC(PictureKind kind) {
    choose_device();
    // Asked after choose_device, which may have sent a failed plot to the display.
    if (!picture_devices().plotting) kind_on_display = kind;
    look_at_window();
    const std::array<float, 6>& window = display_window().box;
    // An empty window leaves `box` and the viewport as the last picture had them.
    if (window[1] > window[0]) {
        WINDW3(deep_enough(window));
        box = viewport();
        VPORT(box);
    }
    draw_frame_segment(kind);
}

bool display_shows_model() {
    return (picture_window_on() || picture_devices().display > 0) && kind_on_display == PictureKind::model;
}

void MOVPIC(int mode, float x, float y, int code) {
    if (mode == 2) {
        // In a box from 0.25 to 1.25, x = 0.5 becomes 0.25 + 1 * 0.5 = 0.75.
        x = box[0] + (box[1] - box[0]) * x;
        y = box[2] + (box[3] - box[2]) * y;
    }
    line_to(user_point(x, y), code);
}

} // namespace quav
