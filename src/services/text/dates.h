#pragma once
#include "services/text/text.h"

// Today's date and time as text, and dates between their forms 20170805, 170805, 05-AUG-2017 and 05-AUG-17.

namespace quav {

/// Today as 20170805.
void DATTIM(TextOut date);
void DATTM2(TextOut date);
/// Today as 05-AUG-2017; blank when the text has fewer than 11 characters.
void DATTXT(TextOut date);
/// The time of day as 14:05:09.
void TIMTXT(TextOut time);
/// Converts the first word of `from` between the numeric and the month-name form of the same year length. Only the
/// characters of the new form are written; nothing when `from` is no date or `to` is too short.
void DATCNV(TextIn from, TextOut to);
/// Date calculator. Mode JULIAN: the day number of date1; DIF: days from date2 to date1; FORMAT: 1 for 20170805, 2 for
/// 05-AUG-2017; LONG and SHORT: date2 becomes date1 in the long or the short form. The result is -1 on failure.
void DATCAL(TextIn mode, TextIn date1, TextByMode date2, int& result);
/// The time now as one character code an integer. Mode 3: "Sat Aug  5 2017"; 4: "14:05:09"; 5: both; others: none.
void CTMTXT(int mode, std::span<int> codes, int& count);

} // namespace quav
