#pragma once
#include "services/run/banner.h"
#include "services/run/blockletters.h"
#include "services/text/text.h"

#include <string_view>

namespace quav {

/// Who this program is; the one place that says so.
struct ProgramIdentity {
    std::string_view name = "QUAVERTON";
    std::string_view title = "Plate Structure Design & Code Checking";
    std::string_view version = "1.9-00";
    std::string_view release_date = "01-AUG-2017";
};
inline constexpr ProgramIdentity program;

/// The program's version routine: name, title, version, two blank texts, release date.
void QVPRID(TextOut name, TextOut title, TextOut version, TextOut text4, TextOut text5, TextOut date);

/// Opens a run: site configuration, log file, command input file, banner. `go` is true on return; a log or input file
/// that cannot be opened ends the run.
void PRGSTA(TextIn name, TextIn title, TextIn program_id, TextIn implementation_update, TextIn special_notes,
            TextIn release_date, TextIn header, bool& go);
/// Closes a run: its output unit and its command input file. A log that could not be written ends it with status 1.
void PRGEND(TextIn name);

/// The lines of the terminal's screen; 0 when unknown.
void SCRNLN(int& lines);
/// Called when the command reader has enlarged its input buffer; does nothing.
void NOPCMD();
/// Called before the table printer opens its dump file; does nothing.
void NOPDMP();

} // namespace quav
