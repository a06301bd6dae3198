#pragma once

namespace quav {

/// Action: checks every selected capacity model under every selected resultcase by the current design code, stores a
/// record for each pair that has none yet, tells what was left out, and sorts the results.
void RUNCCK();

} // namespace quav
