#include "display/devices.h"

#include "femodel/view.h"
#include "graphics/drivers/devicenames.h"
#include "graphics/kernel/graphics.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"

#include <cstdlib>

namespace quav {

namespace {

struct {
    NamedField name{"MAS.NAME"};
    NamedField text{"MAS.CHARACTER"};
} fields;

int integer(TextIn key) {
    int value = 0;
    int ignored = 0;
    XSGINT(key, value, ignored);
    return value;
}

void set_display(int code) {
    constexpr int in_display_list = 1;
    Text<20> name;
    int count = 0;
    int index = 0;
    DEVLST("DEVICE-NAME", name, std::span(&code, 1), 1, count, index);
    if (index != in_display_list) {
        MSGPUT("There is no display device");
        MSGAIN(1, code);
        MSGUSE(1);
        return;
    }
    int ignored = 0;
    CURGRA(2, name, code, ignored);
    int& display = picture_devices().display;
    if (display == code) return;
    if (display == device_type::screen) {
        MSGPUT("Cannot reset display device in this mode");
        MSGUSE(1);
        return;
    }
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
    Text<40> design_code;
    int code = device_type::dummy;
    int ignored = 0;
    CURGRA(1, name, code, ignored);
    DEVCOD(2, name, code, ignored); // not always the one that the database names
    picture_devices() = {.display = -code, .plot_unit = plot_unit};
    scope_state() = -1;
    CURCOD(1, design_code, ignored);
    MSGPUT("Default graphics device : $$$$$$$$$$$$$$$$$$$$$$$$$");
    MSGFTX(name);
    MSGPUT("Default design code     : $$$$$$$$$$$$$$$$$$$$$$$$$");
    MSGFTX(design_code);
    MSGUSE(0);
}

void CURGRA(int mode, TextByMode name, int& code, int& status) {
    status = 0;
    const int record = fields.name.find("DEVICE-NAME");
    if (record == -1) {
        MSGPUT("CURGRA: Display device has not been set");
        MSGUSE(2);
        return;
    }
    if (mode == 1)
        name.set(fields.text.text<72>(record));
    else
        fields.text.put(record, name.get());
    DEVCOD(1, name.get(), code, status);
}

void SETDSP() {
    Text<40> word;
    int ignored = 0;
    XSGTXT("DISPLAY", word, ignored);
    if (word == "DEVICE") set_display(integer("DEVICE-NUMBER"));
    if (word == "WORKSTATION-WINDOW")
        picture_devices().borders = {integer("LEFT"), integer("RIGHT"), integer("BOTTOM"), integer("TOP")};
}

} // namespace quav
