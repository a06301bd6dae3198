#pragma once
#include "database/file.h"

namespace quav {

/// Opens or creates the database file that "PPPREF", "PPNAME" and "PPSTAT" of the parameter store name, and sets up
/// what the commands need. Any failure is told to the user and ends the run with exit status 1.
void QVINIT();

/// Saves and closes the database file.
void DBCLOS();

/// What became of the database whose place a new one took. One that was not worth a backup is replaced.
FormerFile former_database();

/// True when the last state could not be saved, or the file not be closed as it should be.
bool database_closing_failed();

} // namespace quav
