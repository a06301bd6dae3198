#pragma once
#include "graphics/kernel/errors.h"
#include "graphics/kernel/routines.h"

#include <cstddef>

// The frame of every public routine: entry check and range checks.

namespace quav {

/// What must hold when a routine is called.
enum class Needs {
    nothing,
    picture,                // one is open
    device,                 // one is current
    device_without_picture, // a picture still open is closed, with a warning
    no_picture,             // the same without a device
};

/// Entry check. False, which only a missing picture gives: the routine must return at once.
bool G1ENTR(Routine routine, Needs needs);
/// Range check of an argument, named by its position in the report. Outside, the run stops.
int G1RNGE(int argument, int value, int low, int high);
/// The same for a count of elements that must also be there.
int check_count(int argument, int count, int low, int high, std::size_t there);
/// Completes and closes every device; also done when the run stops for another reason.
void G1CLOS();

/// Ends the open picture.
void G1EPIC();

} // namespace quav
