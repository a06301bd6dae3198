#pragma once
#include "model/settings/settings.h"
#include "services/text/text.h"

// The database keeps the name of one results file, whose model and resultcases it has copied. Every run opens that
// file again.

namespace quav {

/// Whether a results file was read in this run: "SET" stores the flag, "INQUIRE" returns it.
void VALVQN(TextIn mode, bool& available);
bool results_file_open();
/// Tells the user that a command needs a results file.
void NOVQN();

/// Selects a superelement for all following reads of the results file; 0: the first one.
void SELSUP(int reference, int& status);

/// Fetches or stores the name of the results file. State: 0 there is none, 1 there is one, 2 stored as the first, 3
/// replaced.
void QVCVQN(Access access, TextByMode prefix, TextByMode name, int& state);
/// Opens a results file and copies what the database lacks of its model. Status 0, or -1: then none is available.
void OPNVQN(TextIn prefix, TextIn name, int& status);
/// Action: "OPEN" reads the first results file of a database, "CHANGE" takes another one. The file's name comes through
/// the parameter store.
void UTVQNF(TextIn mode);
/// Opens the results file that the database names, when a run begins with it. Tolerances that the user defined stay.
void reopen_results_file();
/// Opens it again when the file has changed since, as an analysis that is run again leaves it. False, after a message,
/// when the database names a file that cannot be read.
/// @param needed  without the file the user's command fails
bool follow_results_file(bool needed = true);
/// How often a results file was opened in this run: what was read of one is told from what is read of the next.
int results_file_openings();

} // namespace quav
