#pragma once
#include "services/text/text.h"

namespace quav {

/// The main program: opens the database, reads main commands until EXIT or the end of the input, saves and closes.
/// The result is the run's exit status.
int QVMAIN(TextIn name, TextIn version, TextIn release_date);

} // namespace quav
