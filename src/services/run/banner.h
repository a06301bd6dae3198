#pragma once
#include "services/text/text.h"

namespace quav {

/// Writes the framed identification of program, run and site. `header` is "SHORT", "NARROW" (or "NARR"), "LONG" or
/// "WIDE", the first two also with "/SMALL" behind, or "NONE".
void BANNER(int unit, TextIn name, TextIn title, TextIn program_id, TextIn implementation_update, TextIn special_notes,
            TextIn release_date, TextIn header);

} // namespace quav
