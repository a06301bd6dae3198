#pragma once
#include "services/text/text.h"

#include <cstdint>
#include <span>

// The toolkit over the results file library: its one start in a run, and its table of 99 slots in which parts of the
// program register what they hold.

namespace quav {

/// Gives the library room in memory for one resultcase of a whole ship, unless the settings have a size for `DHSBUF`.
/// It counts when the library starts.
void take_default_room();
/// Starts the library; later calls do nothing. `IERR` 0, -1 for too many MD-files, or the library's own status.
/// @param IOUT   the program's output unit
/// @param ILIB   the library's print unit, -1: it prints nothing but errors
/// @param NSLOT  slots to make usable
/// @param IUSC   the two units of the CD areas
/// @param IUMD   units of the `NMD` MD-files
void VQFTOL(int IOUT, int ILIB, int& NSLOT, std::span<const int> IUSC, int NMD, std::span<const int> IUMD, int& IERR);
/// MD-files of this run, and the unit of each.
int md_file_count();
int md_file_unit(int IFIL);

/// Registers something of a kind (6 characters) with a description (50 characters); -1 when all slots are taken.
void VQFSLT(TextIn KIND, TextIn TEXT, int& ISLOT, int& IERR);
/// Releases a slot, -1 all registered ones: 0, 1 when it was not registered, -1 no such slot, -2 one of the library's.
void VQFREL(int ISLOT, int& IERR);
/// Finds a registered slot whose description begins with `TEXT` and gives the description: 0, or 1 when there is none.
/// `ISLOT` 0 goes on behind the slot found last.
void VQFFND(TextIn KIND, TextOut TEXT, int& ISLOT, int& IERR);
/// What the toolkit is called.
void VQFIDT(TextOut NAME, TextOut TITLE, TextOut VERSION, TextOut RELEASE, TextOut FORMAT, TextOut DATE);

/// How often the toolkit was started, and whether it may be started again.
void INCINI();
std::int64_t NUMINI();
void SETRIN(bool VALUE);
bool GETRIN();

} // namespace quav
