/*
 * Keeps track of the device that shows pictures and gathers what its driver needs to open. QVCMON
 * sets the state at the start from the stored device name; SETDSP later changes the display or the
 * borders from stored parameters. Both work on the one object behind picture_devices(). A newly
 * chosen display is kept there as a negative code, and a positive one is released before it is
 * replaced.
 */
#include "display/devices.h"

#include "display/hardcopy.h"
#include "femodel/mesh.h"
#include "graphics/drivers/devicenames.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/picwin.h"
#include "model/settings/settings.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/system/options.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <cstdlib>

namespace quav {

namespace {

// The result points into the table of drivers; it is null for an unknown code, which callers have
// to test.
const Driver* find_device(int code) {
    const auto device =
        std::find_if(drivers().begin(), drivers().end(), [&](const Driver& d) { return d.code == code; });
    return device == drivers().end() ? nullptr : &*device;
}

/// Whether pictures can be shown on a device for which the program opens no file: in a window, in files of its own, on
/// the terminal's line or on paper. The variants of a device are for files.
bool can_display(int code) {
    const Driver* device = code > 0 && code < 100 ? find_device(code) : nullptr;
    return device != nullptr && device->open != nullptr && device->form.empty();
}

/// The code of a device as the display. Hard copies have one of their own for it.
int display_code(int code) {
    const Driver* device = find_device(code);
    // Looks for an entry outside the device lists that opens with the same function. For an
    // unknown device nothing matches, and the code comes back unchanged.
    const auto own = std::find_if(drivers().begin(), drivers().end(), [&](const Driver& d) {
        return device != nullptr && d.list == DeviceList::none && d.open == device->open;
    });
    return own == drivers().end() ? code : own->code;
}

void set_display(int code) {
    if (!can_display(code)) return tell(1, {"There is no display device", std::to_string(code)});
    Text<72> name;
    int status = 0;
    DEVCOD(2, name, code, status);
    if (status == 0) CURGRA(Access::store, name, code, status); // others are for this run
    int& display = picture_devices().display;
    const int chosen = display_code(code);
    // The sign is left out of the comparison, so choosing the present display again neither
    // releases nor resets it.
    if (std::abs(display) == chosen) return;
    const bool window_shows_pictures = picture_window_on() || display == device_type::screen;
    if (window_shows_pictures && code != device_type::screen)
        return tell(1, "Cannot reset display device in this mode");
    // A negative code has nothing to release.
    if (display > 0) RLSDEV(display);
    display = -chosen;
}

} // namespace

PictureDevices& picture_devices() {
    // Made at the first call and shared for the rest of the run.
    static PictureDevices devices;
    return devices;
}

PictureSetup picture_setup(int code) {
    // Callers may pass the display code as it is kept, with its sign.
    const Driver* device = find_device(std::abs(code));
    if (device == nullptr) return {};
    int status = 0;
    const auto paper = option_text("PLOT-ORIENTATION", status);
    // Upright needs the option to be given and to differ from LANDSCAPE in any case of letters;
    // without the option the picture lies across.
    return device->setup({.upright = paper && !StrEqualNoCase(*paper, "LANDSCAPE"),
                          .borders = picture_devices().borders,
                          .plot_file = plot_file_name(device->suffix)});
}

void set_open_options(const PictureSetup& setup, int file) {
    auto [variant, integers, reals, texts] = setup.options;
    integers[0] = file;
    DEVOPT(integers, static_cast<int>(integers.size()), reals, static_cast<int>(reals.size()), {}, 0);
    // Texts go one a call, told apart by a negative number: -1 for the first, -2 for the second.
    for (std::size_t i = 0; i < texts.size(); ++i)
        DEVOPT({}, 0, {}, 0, TextsIn(texts[i].data(), 1, texts[i].size()), -static_cast<int>(i) - 1);
}

void QVCMON(int plot_unit, int& status) {
    status = 0;
    Text<40> name;
    // Stays in force if no device name is stored, because CURGRA then returns without touching the
    // code.
    int code = device_type::dummy;
    int ignored = 0;
    CURGRA(Access::fetch, name, code, ignored);
    DEVCOD(2, name, code, ignored); // not always the one that the database names
    // Replaces the whole object, so borders set earlier fall back to their defaults.
    picture_devices() = {.display = -display_code(code), .plot_unit = plot_unit};
    scope_state() = -1;
    MSGPUT("Default graphics device : $$$$$$$$$$$$$$$$$$$$$$$$$");
    MSGFTX(name);
    MSGPUT("Default design code     : $$$$$$$$$$$$$$$$$$$$$$$$$");
    MSGFTX(design_code());
    MSGUSE(0);
}

void CURGRA(Access access, TextByMode name, int& code, int& status) {
    status = 0;
    constexpr const char* setting = "DEVICE-NAME";
    // Storing needs an existing setting too; this call does not create one.
    if (!has_setting(setting)) return tell(2, "CURGRA: Display device has not been set");
    if (access == Access::fetch)
        name.set(text_setting(setting));
    else
        put_setting(setting, name.get());
    // In both directions the code is derived from the name, so a code passed in for storing does
    // not decide anything.
    DEVCOD(1, name.get(), code, status);
}

// Another value of DISPLAY changes nothing. Borders are taken over as they are, in the order left,
// right, bottom, top.
void SETDSP() {
    const auto what = stored_text<40>("DISPLAY");
    if (what == "DEVICE") set_display(stored_integer("DEVICE-NUMBER"));
    if (what == "WORKSTATION-WINDOW")
        picture_devices().borders = {stored_integer("LEFT"), stored_integer("RIGHT"), stored_integer("BOTTOM"),
                                     stored_integer("TOP")};
}

} // namespace quav
