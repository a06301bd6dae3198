#pragma once
#include "services/text/text.h"

// Numbers to text and back for messages and labels, and texts edited in place.

namespace quav {

/// Edits a text by the first letters of the mode word: Upper, LOwer, Initial (capitals), LEft, Right, Centre, +Hyphen,
/// -Hyphen, -Tab, or "X:" followed by the characters to remove. Any other word changes nothing.
void TXTCNV(TextOut text, TextIn mode);
/// Writes an integer: mode Centre, Right, Zeros in front or Left in the width.
/// @param length  the width; for Left the number's own length
void INTFMT(int value, TextIn mode, TextOut text, int width, int& length);
/// Appends an integer after the text's last character and that many blanks, cut at the text's end.
void APPINT(TextOut text, int blanks, int value);
/// Writes a real in the form "Pretty" ("12.5", "100.0", "1.0E-05") or by a format in parentheses.
/// @param justification  Left, Right or Centre in the width
/// @param digits         significant digits of "Pretty"; 0 means 6
/// @param length         the width; for Left the number's own length. A number that does not fit is `width` "*"
void REAFMT(float value, TextIn justification, TextIn form, int digits, TextOut text, int width, int& length);
void DBLFMT(double value, TextIn justification, TextIn form, int digits, TextOut text, int width, int& length);

/// Status of `TXTINT` and `TXTDBL`; a positive status is that of a number that cannot be read.
enum TextNumberStatus {
    text_number_ok = 0,
    text_number_too_large = -1,
    text_number_has_fraction = -2,
    text_number_without_digits = -3
};
/// The text as an integer: cut to plus or minus 2147483647, a fraction cut off, each told by the status.
int TXTINT(TextIn text, int& status);
/// The text as a number; a blank text is 0.
double TXTDBL(TextIn text, int& status);

/// Position of the word in the list, whatever its case; each part between hyphens may be shortened. An exact match
/// wins; otherwise the only candidate, or minus the number of candidates.
int ABBMAT(TextIn word, TextsIn list, int n);
/// The text in apostrophes when it holds a blank, inner ones doubled; a quoted text and a single word stay.
void QUOTXT(TextIn text, TextOut quoted);
/// An integer as four characters, the most significant byte first, and back.
void INTCH4(int value, TextOut characters);
int CH4INT(TextIn characters);
/// Shortens a text to `maximum` characters by cutting its longest words, none below four characters.
void SPLWRD(TextOut text, int maximum);

} // namespace quav
