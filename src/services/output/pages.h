#pragma once
#include "services/text/text.h"

// Printed pages. Lines go to the print unit; a new page begins when the next ones do not fit, with up to three blocks
// of headings: the main heading (date, time, page number), the sub heading (sub page number) and the table heading.
// The screen form of a routine (WRSCR, CHGSCR, NEWSCR) sends the lines to the print window instead. A wrong call stops
// the run.

namespace quav {

/// Sets the module up: unit 6, 60 lines of 132 characters, and the options PRINT-PAGESIZE and PRINT-FORMFEED.
void INIPRT();
void INIUNI(int unit);
/// Sets lines a page, characters a line and line feeds a line. The flag is not used: a written text stays as it is.
void INIPAG(int length, int width, int spacing, bool blank_after_write);

/// Define a heading by its first `n` texts; `reset` numbers its pages from 1 again. A sub heading is cut to its room.
void MAIHDG(TextsIn texts, int n, bool reset);
void SUBHDG(TextsIn texts, int n, bool reset);
void TABHDG(TextsIn texts, int n);

/// Lines a page; lines used on the current page.
int GETPGL();
int GETLNU();
/// Set the count of lines used, and the width class: 3 for pages wider than 132 columns, 1 above 80, else 2.
void SETLNU(int lines);
void SETPGM(int width_class);

/// Write one line, after a page change when the page is full. The trimmed text counts.
void WRLINE(TextIn text);
void WRSCR(TextIn text);
/// Start a new page unless `n` more lines fit; 0 always starts one.
void CHGPAG(int n);
void CHGSCR(int n);
/// The same for the table printer. Table mode 0: without table heading, 1: with it on a new page, 2: on any page.
void NEWPAG(int n, int table_mode);
void NEWSCR(int n, int table_mode);

/// Reports a wrong call of a page routine and stops the run.
[[noreturn]] void PAGERR(TextIn routine, TextIn message, int value);

} // namespace quav
