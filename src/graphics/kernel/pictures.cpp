#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/state.h"

namespace quav {

void BGNPIC(int identifier) {
    G1ENTR("BGNPIC", Needs::device_without_picture);
    Kernel& k = kernel();
    k.picture = G1RNGE(1, identifier, 1, 268435455);
    if (k.viewport_dimension > 0) device().set_viewport(k.viewport);
    if (k.window_dimension > 0) device().set_window(k.window);
    device().begin_picture(identifier);

    // Every picture stands for itself: the device starts it with its own attributes, and so does the kernel.
    k.told_no_picture = false;
    k.line_code = 1;
    k.move_pending = true;
    k.marker_size_due = true;
    k.text.size_due = k.text.font_due = k.text.justification_due = true;
    k.user = {};
    k.transformed = {k.model.matrix[12], k.model.matrix[13], k.model.matrix[14], k.model.matrix[15]};
    const int pen = slot().pens[1];
    if ((slot().abilities.capabilities & Abilities::colour_table) == 0 && pen != 0) device().set_pen(pen);
}

void ENDPIC() {
    if (G1ENTR("ENDPIC", Needs::picture)) G1EPIC();
}

void G1EPIC() {
    Kernel& k = kernel();
    device().end_picture();
    k.picture = 0;
    k.told_no_picture = false;
    if (const int status = device().status(); status != 0) G1ERR(status, 0);
}

} // namespace quav
