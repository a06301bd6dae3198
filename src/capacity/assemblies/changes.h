#pragma once

namespace quav {

/// Action: tells the parameters of capacity models and changes them, as "CHGOPT" says; arguments and results pass
/// through the parameter store. What was computed from the old values is deleted.
void CHGBCM();

} // namespace quav
