#pragma once
#include "services/text/text.h"

// The files that frame a run: its log, its command input, print files, and the journal that holds the commands of the
// run, one a line, between lines that begin with "%%". `iostat` is an I/O status.

namespace quav {

/// Opens the log file on a unit, program name and ".MLG" unless the setting OUTNAME names another. On failure the run
/// ends.
void LOGOPN(TextIn program_name, int unit);
/// Opens the command input file on a unit when the setting INPNAME names one. On failure the run ends.
void INPOPN(TextIn program_name, int unit);

/// Opens a print file, as `FILOPN` with text lines.
void PRTOPN(int unit, TextIn directory, TextIn name, TextIn extension, TextIn status, int& iostat);
void PRTCLS(int unit, int& iostat);

/// Opens a journal as `FILOPN` does; with status "NEW" or "APPEND" it receives its opening lines. When the run before
/// broke off, the command that it may have left without its answers is ended first.
void JNLOPN(int unit, TextIn directory, TextIn name, TextIn extension, TextIn status, int& iostat);
/// Writes the identification of program, machine and user into an open journal.
void JNLHDR(int unit, TextIn program_name, TextIn version, TextIn release_date, int& iostat);
/// Closes a journal, after its closing lines when `flag` is -1; `flag` receives the I/O status.
void JNLCLS(int unit, int& flag);

/// Fills at least 4 lines of at least 72 characters with the identification of the run; other sizes stay blank.
void IDBLCK(TextIn program_name, TextIn version, TextIn release_date, int line_count, TextsOut lines, int line_length);

} // namespace quav
