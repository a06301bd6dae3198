#pragma once
#include "services/text/text.h"

#include <span>
#include <string>

// The table printer. A report describes each table once (its fields, their formats and texts), fills one row at a time
// and sends it; the printer places the columns, folds rows that are wider than the device, breaks pages and repeats
// headings. Reports do not call these routines one by one, they use `Report` (report.h).
//
// The status is 0 or a number whose text `PTMTXT` gives.

namespace quav {

// ---- devices and print files ----

enum DeviceType : int { device_file = 0, device_screen = 1, device_separated = 2 };

/// Forgets all devices, tables and headings.
void PTINIT(int dump_unit, int& status);
/// Sets the program heading of the printed pages, with up to 4 further lines, and the texts of a print file's banner.
void PTHEAD(TextIn family, TextIn program, TextIn title, TextIn version, TextIn text5, TextIn text6, TextIn date,
            int extra_count, TextsIn extra_lines, int& status);
/// Defines a device of at most 5. A name that exists gives status 95 and that device's number.
void PTDDEV(TextIn name, int unit, int type, int& number, int& status);
/// Sets a device's lines and columns, as far as they are positive.
void PTDSIZ(int number, int lines, int width, int& status);
/// Directs a file device to prefix + name + ".LIS" (or ".csv"); the file is opened by the first table printed on it.
/// One that this run wrote goes on.
void PTDFIL(TextIn device, TextIn prefix, TextIn name, int& status);
/// Makes a device the current one.
void PTSDEV(TextIn name, int& number, int& status);
/// Closes the print file of one device or of all.
void PTCLOS(bool all, int number, int& status);
/// Begins a report.
void PTPAGE();

/// Full name of the current device's print file; empty for the screen.
std::string print_file_name();
/// Writes out what is buffered for it; the I/O status of its first failed write, 0 when all is well.
int print_file_failure();
/// Whether any print file of this run could not be opened, or was closed without being complete.
bool print_file_lost();

// ---- definition of a table ----
// PTDTAB, then for a new table: PTTTXT and PTNTXT, PTDREC, PTRLIN, the fields with PTDFLD, PTFFMT and PTFPOS, PTEREC,
// PTETAB.

/// Begins a table unless it exists. Five exist at a time; a sixth takes the place of the one chosen longest ago.
/// @param mode  fields 1: at columns of the caller's; 2: beside each other; 3: centred in columns; 4: packed
void PTDTAB(TextIn name, int mode, int& table, bool& exists, int& status);
/// Deletes a table, also one whose definition is not finished.
void PTDELT(TextIn name, int& status);
/// Add a line to the table's heading, and to its nomenclature.
void PTTTXT(int table, TextIn text, int& status);
void PTNTXT(int table, TextIn text, int& status);
void PTDREC(int table, int& status);
/// Sets the number of lines of a row, 1 to 8.
void PTRLIN(int table, int lines, int& status);
/// Defines the next field of a line. Type "I", "F", "E", "A", "DF" or "DE".
void PTDFLD(int table, int line, int sequence, TextIn name, TextIn text, TextIn type, int& status);
/// Sets a field's format; what is 0 is taken from the table's default.
void PTFFMT(int table, int line, int sequence, int width, int decimals, int& status);
void PTFPOS(int table, int line, int sequence, int column, int& status);
/// Set the table's default formats: integer, real ("F" or "E") and character.
void PTDIFM(int table, int width, int& status);
void PTDRFM(int table, int width, int decimals, TextIn format, int scale, int& status);
void PTDCFM(int table, int width, int& status);
void PTEREC(int table, int& status);
void PTETAB(int table, int& status);

// ---- output ----

/// What the following activations do about pages: 0 each begins one, 1 none does, 2 only the next, 3 all but the next.
void PTSHDP(int mode);
/// Whether pages repeat the column heads.
void PTSFLG(int table, bool on, int& status);
/// What `PTPNOM` prints: the list of fields, the table's nomenclature lines.
void PTNOPT(int table, bool fields, bool texts, int& status);
/// Activates a table on the current device.
void PTACTV(TextIn name, int& table, int& status);
/// The same without a new page, with sub pages numbered from 1.
void PTACTS(TextIn name, int& table, int& status);

/// Put a value into a field of the row.
void PTPIVA(int table, int line, int sequence, int value, int& status);
void PTPRVA(int table, int line, int sequence, float value, int& status);
void PTPCVA(int table, int line, int sequence, TextIn value, int& status);
/// Puts any text at a field's place; with extent 2 it may run on to the end of the line.
void PTPFTX(int table, int line, int sequence, TextIn text, int extent, int& status);
/// Sends the row.
void PTPREC(int table, int& status);
/// Ends the row; true when the user chose to end the report.
bool PTPEND();
/// Writes one free line.
void PTPTXT(int table, TextIn text, int& status);
/// Mode 1 begins a page; 0 and 2 make room for the column heads, 2 writes them.
void PTPNEW(int table, int mode, int& status);
/// Begins a page unless so many lines fit, with column heads when `heads` is 1. 0 lines always begin one.
void PTPLNS(int table, int lines, int heads, int& status);
/// Writes the nomenclature; on the screen nothing.
void PTPNOM(int table, int& status);

// ---- parameter blocks: "name = value" pairs, as many beside each other as fit ----

void PTBINI();
/// Begins a block; the fields of the pairs are defined along with its parameters.
void PTBDEF(int table, TextIn title, int& block, int& status);
void PTBPAR(int block, TextIn name, TextIn text, TextIn type, int& status);
/// Keeps so many lines and the blocks on one page.
void PTBFIT(int lines, int blocks, std::span<const int> parameter_counts, int& status);
void PTBRVA(int block, int count, std::span<const float> values, int& status);
void PTBCVA(int block, int count, TextsIn values, int& status);

// ---- errors ----

/// The text of a status, up to 60 characters.
void PTMTXT(int number, TextOut text);
/// Writes the printer's state to the file "PTDUMP.DMP".
void PTDUMP();

} // namespace quav
