#pragma once

namespace quav {

/// Writes the state of the database system as text, for diagnosis. ISECT 0: all; 1 to 8: one section.
/// @param IUNIT  positive: the dump goes to the file "dsdump.dmp", opened on this unit; otherwise to unit -IUNIT
void DSDMPO(int IUNIT, int ISECT);

} // namespace quav
