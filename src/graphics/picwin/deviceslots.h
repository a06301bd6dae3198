#pragma once
#include <array>
#include <span>

// The devices that the picture window works with, in a table of four places: the screen, and the picture buffer, which
// shows nothing. One is asked for with REQDEV and opened or made current by the next INIDEV.

namespace quav {

constexpr int picture_buffer_device = 0;
constexpr int screen_device = 72;

/// Where the screen's window lies, in per cent of the desktop's smaller side: left, right, lower and upper edge. The
/// next INIDEV opens the window there, or moves it.
void place_screen(const std::array<int, 4>& edges);

void REQDEV(int code);
void INIDEV();
/// The code of the device asked for or current. There must be one.
int IGDEV();
/// Closes them. The next INIDEV opens the screen again.
void RLSSCR();

/// Width and height of the current device window in NDC, the length of an NDC unit in metres, and width and height of a
/// pixel in NDC.
void DEVDIM(float& width, float& height, float& metres, float& pixel_width, float& pixel_height);
/// Of the current device: width, height, 0 (a device says nothing of use there) and the length of an NDC unit in
/// metres.
void DEVREA(std::span<float, 4> data);
/// How many times larger the current device shows a text than the screen.
float character_ratio();

/// Why there is no display: 0, or `display_not_opened` until the user has been told.
constexpr int display_not_opened = 23;
void SETDST(int status);
void GETDST(int& status);
void CLRDST();
/// Tells the user when the display was not opened, once. True then: pictures go to the device that shows nothing.
bool tell_display_failure();

} // namespace quav
