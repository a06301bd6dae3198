/*
 * Holds the kernel's single state and the checks that public routines begin with. G1ENTR notes the
 * call and the range checks note the argument, so that G1ERR can name the place; G1CLOS finishes
 * the devices and empties their slots.
 */
#include "graphics/kernel/frame.h"

#include "graphics/kernel/graphics.h"
#include "graphics/kernel/state.h"
#include "services/output/fatal.h"

namespace quav {

Kernel& kernel() {
    static Kernel state;
    return state;
}

bool G1ENTR(Routine routine, Needs needs) {
    Kernel& k = kernel();
    if (!k.initialised) {
        k = {};
        k.initialised = true;
        finish_at_stop(G1CLOS);
    }
    // The argument stays 0 until a range check sets it.
    k.call = {k.call.number + 1, routine.number, 0};
    switch (needs) {
    case Needs::nothing:
        return true;
    case Needs::picture:
        if (k.picture > 0) return true;
        if (!k.told_no_picture) G1ERR(error_no_picture, 0);
        k.told_no_picture = true;
        return false;
    case Needs::device:
    case Needs::device_without_picture:
        // Severity 3 does not come back, so a device is current from here on.
        if (k.current < 0) G1ERR(error_no_device, 0);
        if (needs == Needs::device) return true;
        break;
    case Needs::no_picture:
        break;
    }
    if (k.picture > 0) {
        // Severity 2 comes back, and the open picture is closed for the caller.
        G1ERR(error_picture_open, k.picture);
        G1EPIC();
    }
    return true;
}

int G1RNGE(int argument, int value, int low, int high) {
    kernel().call.argument = argument;
    if (value < low || value > high) G1ERR(error_illegal_argument, value);
    return value;
}

int check_count(int argument, int count, int low, int high, std::size_t there) {
    G1RNGE(argument, count, low, high);
    if (count > 0 && static_cast<std::size_t>(count) > there) G1ERR(error_too_large_array, count);
    return count;
}

void G1CLOS() {
    Kernel& k = kernel();
    if (!k.initialised) return;
    k.initialised = false; // a device that fails now must not come back here
    if (k.picture > 0 && k.current >= 0) device().end_picture();
    k.picture = 0;
    for (Slot& slot : k.slots) {
        if (slot.device) slot.device->finish();
        slot = {};
    }
    k.current = -1;
}

void VELK() {
    // With the flag down G1ENTR replaces the whole state; G1CLOS is not called, so no device is
    // finished.
    kernel().initialised = false;
    G1ENTR("VELK", Needs::nothing);
}

} // namespace quav
