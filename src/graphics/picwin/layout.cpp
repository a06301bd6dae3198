/*
 * Creates the parts of the picture window and divides the space among them: the status line along
 * the bottom, and above it the picture, two button panels and the questions side by side. After
 * create_device_windows, QVDSIZ measures the whole window and places each part. It keeps the
 * measured size in laid_out, by which has_new_size tells when the layout is out of date. Both
 * select the picture window at the end, because measuring selects another one. SHWOPA and HIDOPA
 * switch the option areas, which lie over the lower part of the question window.
 */
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/colourtable.h"
#include "graphics/picwin/deviceslots.h"
#include "graphics/picwin/picwin.h"
#include "graphics/picwin/state.h"

#include <algorithm>
#include <array>

namespace quav {

namespace {

struct Dimensions {
    float width; // of a device window, in pixels
    float height;
    float pixels_in_mm;
    float pixels_in_wide_mm; // more in a wide window, whose panels are wider
};

Dimensions laid_out; // the whole window

// DEVDIM measures the selected window, so this one is selected and stays so. With a width of 1.5,
// a height of 1, pixels of 0.001 and metres of 0.25, this gives 1500 by 1000 pixels, 4 pixels in a
// mm and 1500 / 250 = 6 in a wide mm.
Dimensions dimensions(int window) {
    SELDWI(window);
    float width = 0, height = 0, metres = 0, pixel_width = 0, pixel_height = 0;
    DEVDIM(width, height, metres, pixel_width, pixel_height);
    const float pixels = width / pixel_width;
    const float smaller_side = 1000 * metres; // mm
    return {pixels, height / pixel_height, 1 / pixel_width / smaller_side, pixels / (smaller_side / height)};
}

/// Places a window by its lower left corner in its parent.
void place(int window, int left, int bottom, int width, int height) {
    constexpr int least = 2; // one pixel is a point, on which nothing can be drawn
    RSZDWI(window, std::max(width, least), std::max(height, least), 1);
    MOVDWI(window, left, bottom, 1, 1);
    INPDWI(window, 1);
    VISDWI(window, 1);
}

} // namespace

void create_device_windows() {
    const auto create = [](int window, int parent, int colour) {
        constexpr int hidden = 1;
        DEVOPT(std::array{hidden, COLIDX(colour), 10, 23, 6, 36, 10, 0, 0, 0, 0, 0}, 12, {}, 0, {}, 0);
        NITDWI(window, 2, parent);
    };
    create(status_window, whole_window, face_colour);
    create(picture_window, whole_window, text_colour); // black
    create(panel_window, whole_window, face_colour);
    create(question_window, whole_window, face_colour);
    create(first_panel, panel_window, face_colour);
    create(second_panel, panel_window, face_colour);
}

// Stays true until QVDSIZ has recorded the new size.
bool has_new_size() {
    const Dimensions now = dimensions(whole_window);
    SELDWI(picture_window);
    return now.width != laid_out.width || now.height != laid_out.height;
}

void QVDSIZ() {
    constexpr float status_height = 10; // mm
    constexpr float panel_width = 30;
    constexpr float label_width = 22;  // of the longest button in each half of the panel
    constexpr float answer_width = 46; // 18 letters
    const Dimensions whole = laid_out = dimensions(whole_window);
    const int width = static_cast<int>(whole.width);
    const int strip = static_cast<int>(status_height * whole.pixels_in_wide_mm);
    const int panel =
        static_cast<int>(std::max(panel_width * whole.pixels_in_wide_mm, 2 * label_width * whole.pixels_in_mm));
    const int height = static_cast<int>(whole.height) - strip;
    // The picture is a square that leaves room for what can be clicked.
    const int room = width - panel - static_cast<int>(answer_width * whole.pixels_in_mm);
    // For 1500 by 1000 pixels, with 4 and 6 pixels in the two kinds of mm, strip is 60, panel 180,
    // height 940 and room 1136. So side is 940, and the questions get the remaining 380. The lower
    // bound cannot exceed the upper one, as std::clamp requires, even if height is negative.
    const int side = std::clamp(room, std::min(width / 4, height), std::max(height, 1));
    place(status_window, 0, 0, width, strip);
    place(picture_window, 0, strip + height - side, side, side);
    place(panel_window, side, strip, panel, height);
    place(question_window, side + panel, strip, width - side - panel, height);
    place(first_panel, 0, 0, panel / 2, height);
    // The second panel takes an odd pixel: 181 is split into 90 and 91.
    place(second_panel, panel / 2, 0, panel - panel / 2, height);
    // The question window must have its new size by now, since place_option_area measures it.
    for (std::size_t i = 0; i < window_state().options.size(); ++i)
        if (window_state().options[i].created) place_option_area(first_option_window + static_cast<int>(i));
    INPDWI(whole_window, 1);
    SELDWI(picture_window);
}

// Leaves the question window selected, so the caller has to select the one it draws in next.
void place_option_area(int window) {
    const Dimensions answers = dimensions(question_window);
    const float height = std::min(1.6F * answers.width, 0.5F * answers.height); // the answers stand above it
    RSZDWI(window, static_cast<int>(answers.width), static_cast<int>(height), 1);
    MOVDWI(window, 0, 0, 1, 1);
}

void SHWOPA(int identifier) {
    for (std::size_t i = 0; i < window_state().options.size(); ++i) {
        OptionArea& area = window_state().options[i];
        if (!area.created || area.shown || (area.identifier != identifier && area.identifier != -1)) continue;
        // DRWOPT draws only areas that are marked as shown, so the mark has to be set before that
        // call.
        area.shown = true;
        VISDWI(first_option_window + static_cast<int>(i), 1);
        INPDWI(first_option_window + static_cast<int>(i), 1);
        DRWOPT(static_cast<int>(i) + 1);
    }
    SELDWI(picture_window);
}

void HIDOPA() {
    for (std::size_t i = 0; i < window_state().options.size(); ++i) {
        OptionArea& area = window_state().options[i];
        if (!area.shown) continue;
        area.shown = false;
        VISDWI(first_option_window + static_cast<int>(i), 0);
        INPDWI(first_option_window + static_cast<int>(i), 0);
    }
    SELDWI(picture_window);
}

} // namespace quav
