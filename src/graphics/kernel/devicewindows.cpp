#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/state.h"

// A device may show its pictures in several windows. The kernel only hands the commands on; what the device refuses
// is reported, and the run goes on.

namespace quav {

namespace {

constexpr int no_parent = 103;
constexpr int no_reference = 107;

/// Reports what the device has refused, with the argument that is to blame.
void G1DWCM(int window, int second, int third = 0) {
    const int status = device().status();
    if (status == 0) return;
    const int error = status / 10;
    kernel().call.argument = error == no_parent ? 2 : error == no_reference ? 3 : 1;
    G1ERR(status, error == no_parent ? second : error == no_reference ? third : window);
}

} // namespace

void NITDWI(int window, int type, int reference) {
    G1ENTR("NITDWI", Needs::device_without_picture);
    G1RNGE(2, type, 1, 4);
    device().create_window(window, type, reference, kernel().options);
    kernel().options = {};
    G1DWCM(window, type, reference);
}

void CLRDWI(int window) {
    G1ENTR("CLRDWI", Needs::device_without_picture);
    device().clear_window(window);
    G1DWCM(window, 0);
}

void SELDWI(int window) {
    G1ENTR("SELDWI", Needs::device_without_picture);
    device().select_window(window);
    G1DWCM(window, 0);
}

void VISDWI(int window, int visible) {
    G1ENTR("VISDWI", Needs::device_without_picture);
    device().show_window(window, G1RNGE(2, visible, 0, 1) == 1);
    G1DWCM(window, 0);
}

void RDRDWI(int window) {
    G1ENTR("RDRDWI", Needs::device_without_picture);
    device().redraw_window(window);
    device().flush();
}

void MOVDWI(int window, int x, int y, int unit, int corner) {
    G1ENTR("MOVDWI", Needs::device_without_picture);
    device().move_window(window, x, y, G1RNGE(4, unit, 0, 1), G1RNGE(5, corner, 1, 4));
    G1DWCM(window, x, y);
}

void RSZDWI(int window, int width, int height, int unit) {
    G1ENTR("RSZDWI", Needs::device_without_picture);
    device().resize_window(window, width, height, G1RNGE(4, unit, 0, 1));
    G1DWCM(window, width, height);
}

} // namespace quav
