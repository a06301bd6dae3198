#pragma once
#include "services/system/iostatus.h"
#include "services/text/text.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// The unit table: every sequential file, and every direct-access file opened by unit number, is known here under its
// unit. From the start unit 5 reads standard input and unit 6 writes standard output. All routines with an `int`
// result return an I/O status, 0 on success (iostatus.h). Callers open files with `FILOPN` (files.h). Text is Latin-1
// in the program and UTF-8 in files; Latin-1 is read too.

namespace quav {

class BlockFile;

enum class UnitAccess { old, read_only, append, create, log, unknown, scratch };
enum class UnitForm { text, records };

/// Connects a unit to a file; a unit that is connected already is closed first, and the user told if its file is not
/// complete. `create` refuses an existing file (a device is opened as it is). `log` appends to a file or begins it, and
/// several runs may do so at the same time; what `create` and `append` open is locked for others (`io_read_only`).
/// `old` falls back to reading only when the file is write-protected. `record_length` above 0 is the most that a line
/// or record may hold.
int connect_unit(int unit, std::string_view file, UnitAccess access, UnitForm form, int record_length = 0);
/// Closes the unit. The status is that of the unit's first failed write, if any: data may be missing in the file.
/// Units 5 and 6 then stand for standard input and output again.
int close_unit(int unit);
/// Closes every unit, the last act of a run, and names to the user each file that could not be written completely,
/// standard output included. The status is the first such failure.
int close_units();

bool unit_is_open(int unit);
bool file_is_open(std::string_view file);
/// The file's name as the system knows it; empty for a scratch file, a standard channel or a unit that is not open.
std::string unit_file(int unit);

/// Writes one line, all characters of `line` (also trailing blanks) and the line end.
int write_line(int unit, TextIn line);
/// Writes characters without ending the line (a prompt); what is written next follows on the same line.
int write_text(int unit, TextIn text);
/// Reads one line without its line end; a carriage return before the line feed is dropped, and so is the mark of UTF-8
/// in front. `io_end_of_file` at the end; a last line without line feed counts. `io_record_overflow` when a terminal
/// has cut the line.
int read_line(int unit, std::string& line);

/// Reads a whole text file of the program's configuration, without a unit.
int read_lines(std::string_view file, std::vector<std::string>& lines);

/// Writes one unformatted record, framed by its length as a 4-byte integer before and after it.
int write_record(int unit, std::span<const std::byte> record);
int read_record(int unit, std::vector<std::byte>& record);

int rewind_unit(int unit);
/// Steps back one line or record; nothing happens at the start of the file.
int backspace_unit(int unit);
/// Ends the file at the present position: what follows is dropped.
int end_file(int unit);
/// Hands buffered data to the system.
int flush_unit(int unit);
/// The status of the unit's first failed write since it was connected; 0 when all is well.
int write_failure(int unit);

/// What is written to the unit also goes to standard output (a run without windows shows its log there).
void show_unit(int unit, bool shown);
/// One line for standard output alone, in order with what shown units write there.
void show_line(TextIn line);

/// Connects a unit to an open direct-access file with records of a fixed length in bytes.
int connect_blocks(int unit, BlockFile file, std::int64_t record_bytes);
/// The direct-access file behind a unit (`DAOPEN` opens one); none for any other unit.
BlockFile* unit_blocks(int unit);
/// Gives a direct-access file another name (`BlockFile::rename`).
int rename_blocks(int unit, const std::string& file);
/// The length of its records in bytes; 0 for any other unit.
std::int64_t unit_record_bytes(int unit);

} // namespace quav
