#pragma once
#include "services/text/text.h"

#include <span>

// Users choose output devices by name. Only those are offered whose driver the program has.

namespace quav {

/// The devices by their lists and defaults. Keywords:
/// - "DISPLAY-LIST", "HARDCOPY-LIST": at most `capacity` names and codes; `index` is the default's position, -1 when
///   some are missing.
/// - "DISPLAY-DEFAULT", "HARDCOPY-DEFAULT": the default's name and code; a code above 0 makes that device the default
///   first. `index` 0, or -2 when the list does not have it.
/// - "DEVICE-NAME": the name of the first code; `index` 1 for a display, 2 for a hard copy, -3 for neither.
/// A device that is not found has the name "UNKNOWN". `index` -99: another keyword.
void DEVLST(TextIn keyword, TextsOut names, std::span<int> codes, int capacity, int& count, int& index);

/// The code of a device's name (mode 1) or the name of a code. Nothing changes with status -1: `name` is too short for
/// the device's name; and -2: no such device.
void DEVCOD(int mode, TextByMode name, ByMode<int> code, int& status);

} // namespace quav
