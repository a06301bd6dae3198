#pragma once
#include "services/text/text.h"

// The database file: one file of pages that holds up to MXDIR directories.

namespace quav {

/// What DSDBFO does with the file (JSTAT).
inline constexpr int new_file = 53;
inline constexpr int old_file = 54;
inline constexpr int scratch_file = 58;

/// The system's parameters: version, bytes of an integer, a real and a double, longest character key, pages of the
/// pool, words of a page.
void DSPARQ(int& JDSVNO, int& JNBYIN, int& JNBYRE, int& JNBYDP, int& JMXCKY, int& NPAGES, int& JLNPAG);

/// Starts the database system. The byte counts are those that DSPARQ gave.
/// @param MCDIR   directories that can be open at a time
/// @param LEVEL   how much the routines test of their arguments, 1 to 5
/// @param IUNIT2  unit of the diagnostic dump
/// @param NWORDS  words of records kept in memory, 0 for the default
void DSINIT(int MCDIR, int NBYIN, int NBYRE, int NBYDP, int LEVEL, int IUNIT1, int IUNIT2, int NWORDS);

/// Opens a database file. Other runs cannot write it until it is closed.
/// @param MXDIR  number of directories that the file can hold: in for a new file, out for an old one
void DSDBFO(int DBUNI, int JSTAT, TextIn FILNAM, ByMode<int> MXDIR, int& ISTAT);

/// What became of the file whose name a new database took.
enum class FormerFile { none, replaced, set_aside };

/// Gives a new database file its name once everything is saved in it; until then it lies under another one, so that a
/// run that breaks off harms nothing. A file that has the name is set aside as ".bak" when it holds records of the
/// table `valued`, or when it cannot be read; else it is replaced.
void name_database(int DBUNI, TextIn FILNAM, TextIn valued, FormerFile& former, int& ISTAT);

/// Status of DSDBFS when all is saved, but the file was not closed as it should be. The user was told why.
inline constexpr int not_closed = -1;

/// Closes database files and what is open in them (JMODE). It only saves what has changed: it moves and tidies nothing,
/// so that a page that cannot be read, or a full disk, harms no work that was saved before.
/// 0: saves and closes all, DBUNI is 0; 1: saves and closes DBUNI; 2: saves DBUNI, all stays open;
/// 3: closes DBUNI without saving; 5: closes and deletes DBUNI
void DSDBFS(int DBUNI, int JMODE, int& ISTAT);

} // namespace quav
