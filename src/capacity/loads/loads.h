#pragma once
#include "services/text/text.h"

namespace quav {

/// Action on capacity-model loads: "CREATE" makes them from the FE stresses, "READ" and "WRITE" serve the dialogue for
/// loads typed by hand. Arguments and results pass through the parameter store.
void CRECML(TextIn action);

} // namespace quav
