#pragma once

// Pointing at the picture. What an action finds it leaves in the parameter store.

namespace quav {

/// Action: a place in the picture, "XNDC" and "YNDC" in normalised device coordinates. Nothing when the user points at
/// none.
void PCKPNT();

/// Action: the node of the scope that the user points at: "IHREF", "ITYPE", "INDEX", "IINOD" and "IENOD". All are -1
/// when the user points at none.
void PCKNOD();

} // namespace quav
