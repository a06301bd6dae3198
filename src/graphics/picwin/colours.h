#pragma once

namespace quav {

/// Gives the program's own blue and green to two entries of the current device's colour table.
void DEFCLR(int blue, int green);

} // namespace quav
