#pragma once

namespace quav {

/// Opens or creates the database file that "PPPREF", "PPNAME" and "PPSTAT" of the parameter store name, and sets up
/// what the commands need. Any failure is told to the user and ends the run with exit status 1.
void QVINIT();

/// Saves and closes the database file.
void DBCLOS();

/// True when a new database took the place of one that was not worth a backup. Nor is its journal.
bool former_database_replaced();

/// True when the last state could not be saved, or the file not be closed as it should be.
bool database_closing_failed();

} // namespace quav
