#pragma once
#include "model/counts.h"
#include "model/designcodes.h"

namespace quav {

/// Names what is not as in a new database of all that the checks of a code read.
Note note_of_changed_options(const DesignCode& code);

} // namespace quav
