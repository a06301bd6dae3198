#include "display/devices.h"

#include "femodel/view.h"
#include "graphics/drivers/devicenames.h"
#include "graphics/kernel/graphics.h"
#include "model/settings/settings.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

namespace quav {

namespace {

void set_display(int code) {
    constexpr int in_display_list = 1;
    Text<20> name;
    int count = 0;
    int index = 0;
    DEVLST("DEVICE-NAME", name, std::span(&code, 1), 1, count, index);
    if (index != in_display_list) return tell(1, {"There is no display device", std::to_string(code)});
    int ignored = 0;
    CURGRA(Access::store, name, code, ignored);
    int& display = picture_devices().display;
    if (display == code) return;
    if (display == device_type::screen) return tell(1, "Cannot reset display device in this mode");
    if (display > 0) RLSDEV(display);
    display = -code;
}

} // namespace

PictureDevices& picture_devices() {
    static PictureDevices devices;
    return devices;
}

void QVCMON(int plot_unit, int& status) {
    status = 0;
    Text<40> name;
    int code = device_type::dummy;
    int ignored = 0;
    CURGRA(Access::fetch, name, code, ignored);
    DEVCOD(2, name, code, ignored); // not always the one that the database names
    picture_devices() = {.display = -code, .plot_unit = plot_unit};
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
    if (!has_setting(setting)) return tell(2, "CURGRA: Display device has not been set");
    if (access == Access::fetch)
        name.set(text_setting(setting));
    else
        put_setting(setting, name.get());
    DEVCOD(1, name.get(), code, status);
}

void SETDSP() {
    const auto what = stored_text<40>("DISPLAY");
    if (what == "DEVICE") set_display(stored_integer("DEVICE-NUMBER"));
    if (what == "WORKSTATION-WINDOW")
        picture_devices().borders = {stored_integer("LEFT"), stored_integer("RIGHT"), stored_integer("BOTTOM"),
                                     stored_integer("TOP")};
}

} // namespace quav
