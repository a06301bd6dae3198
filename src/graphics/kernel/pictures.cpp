/*
 * Opens and closes pictures on the current device. BGNPIC first prepares the store, if the slot
 * has one, then hands over viewport and window, begins the picture and resets the kernel's own
 * idea of the attributes. ENDPIC leads to G1EPIC, which closes what is still open and reports the
 * device's status.
 */
#include "graphics/kernel/frame.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/picturestore.h"
#include "graphics/kernel/state.h"

namespace quav {

namespace {

/// A device that keeps its pictures learns whether this one is to be found again.
void prepare_store(PictureStore& store, int identifier) {
    const Kernel& k = kernel();
    const bool only_keeps = slot().abilities.kind == Abilities::only_keeps;
    store.retained = k.retain || only_keeps;
    store.buffer = k.buffer;
    if (!store.retained) return;
    if (k.buffer == 0) G1ERR(error_no_facility, identifier);
    if (store.find(identifier) == nullptr) return;
    G1ERR(error_picture_exists, identifier);
    // Must precede begin_picture, which overwrites the map entry and would leave the old picture
    // out of reach.
    store.remove(identifier);
}

} // namespace

void BGNPIC(int identifier) {
    G1ENTR("BGNPIC", Needs::device_without_picture);
    Kernel& k = kernel();
    k.picture = G1RNGE(1, identifier, 1, 268435455);
    if (slot().store != nullptr) prepare_store(*slot().store, identifier);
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
    // The last column of the matrix is the image of the origin, where the current point starts.
    k.transformed = {k.model.matrix[12], k.model.matrix[13], k.model.matrix[14], k.model.matrix[15]};
    const int pen = slot().pens[1];
    if ((slot().abilities.capabilities & Abilities::colour_table) == 0 && pen != 0) device().set_pen(pen);
}

void ENDPIC() {
    if (G1ENTR("ENDPIC", Needs::picture)) G1EPIC();
}

void G1EPIC() {
    Kernel& k = kernel();
    if (k.names > 0) G1ERR(error_names, k.names);
    // Before end_picture, since a store drops calls that come after it.
    for (; k.names > 0; --k.names) device().end_name();
    device().end_picture();
    k.picture = 0;
    k.told_no_picture = false;
    if (const int status = device().status(); status != 0) G1ERR(status, 0);
}

} // namespace quav
