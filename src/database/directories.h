#pragma once
#include "services/text/text.h"

#include <functional>

// Directories: the named databases in a database file. One is current, the last one opened; all table, field and
// record routines work on it.

namespace quav {

/// Opens directory IDDIR of the file on DBUNI and makes it current.
/// @param JSTAT  55 creates it; 56 and 57 open an existing one and return NAME, MXTAB, MXFLD, MSDIR
/// @param PARAM  51: tables and fields are numbered by their names, 52: by the caller
/// @param MXTAB  most tables, 0 for the default, as MXFLD, most fields, and MSDIR, most words
void DSDIRO(int DBUNI, int IDDIR, int JSTAT, int IUNIT, int PARAM, TextByMode NAME, ByMode<int> MXTAB,
            ByMode<int> MXFLD, ByMode<int> MSDIR, int& ISTAT);

/// Saves or lets go of an open directory (JMODE). 0, 1: save and close; 2: save; 3: close without saving;
/// 5: close and delete it from the file
void DSDIRS(int DBUNI, int IDDIR, int JMODE, int& ISTAT);

/// Ends the definition of tables and fields: when errors were found in them, tells so and closes the directory without
/// saving. JMODE is 0.
void DSDIRU(int DBUNI, int IDDIR, int JMODE, TextIn TITLE, int& ISTAT);

/// Saves every open directory that has changed since it was last saved; costs next to nothing when none has. For the
/// main loop, after each command. A failure has been told to the user when ISTAT is not 0; the last saved state is
/// kept.
/// @param before_it_counts  what a killed run must leave together with the new state: done when all but the last write
///                          is made, and not at all when nothing has changed
void DSSAVE(int& ISTAT, const std::function<void()>& before_it_counts = {});

} // namespace quav
