#pragma once
#include "services/system/iostatus.h"
#include "services/text/text.h"

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

// Opening files by status words, with a backup of the file that a new one replaces. Names are never cut: the
// directory carries its own trailing separator, the extension its own full stop. `iostat` is an I/O status.

namespace quav {

/// Room for any file name that the system takes.
using FileName = Text<4096>;

/// Joins the trimmed parts of a file name, cut at the length of `full_name`.
void FILNAM(TextIn directory, TextIn name, TextIn extension, TextOut full_name);
/// The same, never cut.
std::string file_name(TextIn directory, TextIn name, TextIn extension);

/// Opens a sequential file. Status "OLD", "READ", "APPEND", "NEW", "PRINT", "SCRATCH" or "UNKNOWN"; "NEW" and "PRINT"
/// first move an existing file to its name with ".bak" behind. Form "FORMATTED" or "UNFORMATTED", with "=" and a
/// record length if wanted. Lines are then read and written through units.h.
void FILOPN(int unit, TextIn directory, TextIn name, TextIn extension, TextIn status, TextIn form, int& iostat);
/// What "NEW" does with an existing file, for those that create theirs in another way: it becomes ".bak" in place of an
/// older one, but for one that this run wrote. `io_read_only` when somebody has it open. Devices stay where they are.
/// @param ending  what stands behind its name then
int set_aside(TextIn file, std::string_view ending = ".bak");
/// Closes a unit; the status also tells of a write that failed earlier.
void FILCLS(int unit, int& iostat);
/// Renames a file, replacing an existing one: 0, 1 when there is no old file, -1 failed, -2 a name too long for the
/// system.
void FILREN(TextIn old_name, TextIn new_name, int& iostat);

/// Opens a direct-access file of fixed-length records: "NEW" (as `FILOPN`), "OLD", "SCRATCH", "UNKNOWN" or "READ".
/// `record_length` is in words for the form "UNFORMATTED", else in bytes.
void DAOPEN(int unit, TextIn directory, TextIn name, TextIn extension, TextIn status, int record_length, TextIn form,
            int& iostat);
/// Reads ("R") or writes ("W") a record: -3 at the end of the file, -999 for another mode.
void DARDWR(TextIn mode, int unit, int record_number, std::span<std::int32_t> array, int word_count, int& iostat);
void DACLOS(int unit, int& iostat);

/// A name in a folder of this run's own, the same at every call, to which the caller appends. The folder goes with
/// the run. Blank when the text has no room for it: pass a `FileName`.
void TMPFNM(TextOut name);

} // namespace quav
