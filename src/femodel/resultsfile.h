#pragma once
#include "services/text/text.h"

namespace quav {

/// Whether a results file was read in this run: "SET" stores the flag, "INQUIRE" returns it.
void VALVQN(TextIn mode, bool& available);
/// Tells the user that a command needs a results file.
void NOVQN();

} // namespace quav
