#pragma once
#include "graphics/kernel/device.h"
#include "model/settings/settings.h"
#include "services/text/text.h"

#include <array>

namespace quav {

/// Types of devices, the last two digits of their codes.
namespace device_type {
constexpr int dummy = 1; // shows nothing
constexpr int screen = 72;
} // namespace device_type

/// The devices that pictures go to, by their codes: the type and 100 times the variant. A negative one is chosen, but
/// not open; 0 is none.
struct PictureDevices {
    int display = -device_type::dummy;
    std::array<int, 4> borders = {60, 120, 40, 100}; // of the screen's window: left, right, bottom, top
    int hard_copy = 0;
    bool plotting = false; // the next picture goes to the hard copy
    int plot_unit = 14;    // for plot files that are written record by record
};
PictureDevices& picture_devices();

/// How pictures go to a device, open or not.
PictureSetup picture_setup(int code);
/// Tells the graphics kernel how it opens the next device.
/// @param file  that the program has opened for it, 0 for none
void set_open_options(const PictureSetup& setup, int file);

/// Chooses the display that the database names, resets the scope and tells which display and design code are in use.
void QVCMON(int plot_unit, int& status);

/// Fetches the display that the database names, or stores another one for it, and its code. The code stays as it is
/// when the program has no such display.
/// @param status  of DEVCOD
void CURGRA(Access access, TextByMode name, int& code, int& status);

/// Action: carries out SET DISPLAY. What the user chose comes from the parameter store.
void SETDSP();

} // namespace quav
