#pragma once
#include "services/text/text.h"

namespace quav {

/// Action: one step of creating an assembly, a flat, rectangular field of plating. "PHASE1" gives it a name, "PHASE2" a
/// place, "PHASE3" its girders, stiffeners, plates and materials, one property a call, and at last its capacity models.
/// Arguments pass through the parameter store; "IASTAT" is -1 after the user was told what is wrong,
/// else it is not there.
void CRECMA(TextIn phase);

} // namespace quav
