#pragma once

// The picture window draws with logical colours, 1 to 24.

namespace quav {

/// Loads them into the current device's colour table.
void ICLTAB();
/// The entry of the device's table that shows a logical colour.
int COLIDX(int colour);
/// Draws with it from now on.
void SELCOL(int colour);

} // namespace quav
