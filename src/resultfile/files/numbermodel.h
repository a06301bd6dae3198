#pragma once

namespace quav {

/// For other programs: writes on a unit what numbers the machine holds, a line for each inquiry and kind: reals x and
/// double-precision reals d, integers i of 2, j of 4 and k of 8 bytes.
void NUMMOD(int UNIT);

} // namespace quav
