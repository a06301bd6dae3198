#pragma once
#include "services/text/text.h"

#include <initializer_list>
#include <string_view>

// Messages to the user. A routine builds a message in a buffer of up to 24 lines of 80 characters: MSGPUT starts a
// line, MSGAPP and its like add to the last one, MSGFTX and its like fill the "$"-fields that the lines carry. MSGUSE
// issues the message with a severity, which shows as stars before the first line, and empties the buffer.
//
// A "$"-field is a run of "$" (an integer or a text), or such a run around one of ".", "E", "F", "G" (a real).

namespace quav {

// Severities with a meaning of their own; all others are 0 (information) up to MSTARU.
constexpr int severity_plain = -100;   ///< never logged, no class
constexpr int severity_with_box = 100; ///< added to a severity: an error also shows a message box

/// Starts the module afresh. NSTARS: width of the field of stars; MSTARU: highest severity, at most 10. Both are
/// corrected in the caller's variables when they do not suit.
void MESSAG(int unit, ByMode<int> NSTARS, ByMode<int> MSTARU);
/// Switches the application log (0: off) and sets the lowest severity that goes there; -1: every severity.
void MSGLOG(int log_switch, int threshold);
/// Sets the severities from which a message is an error and a warning; IWAR must be below IERR.
void MSGSEV(int IERR, int IWAR);
/// "OFF" suppresses the severities 0 to `level` once more, "ON" once less, "RESET" shows them all.
void MSGLVL(TextIn option, int level);

/// Starts a new line; a text longer than 80 characters goes on in further lines.
void MSGPUT(TextIn text);
/// Adds to the last line after so many blanks (a negative number is 0), going on in a new line at a blank.
void MSGAPP(int blanks, TextIn text);
void MSGAIN(int blanks, int value);
/// Adds a number as REAFMT and DBLFMT write it; the form is "Pretty", 0 decimals are 6 significant digits.
void MSGARE(int blanks, float value, TextIn form, int decimals);
void MSGADB(int blanks, double value, TextIn form, int decimals);
/// Starts a new line with the text of an input/output status number.
void MSGOPR(int iostat);

/// Fill the next "$"-field of the buffered lines; without one the value is added after a blank.
void MSGFTX(TextIn text);
void MSGFIN(int value);
void MSGFRE(float value);
void MSGFDB(double value);

/// Issues the buffered lines and empties the buffer; nothing happens when it is empty.
void MSGUSE(int severity);
void MSGCLR();

/// How many messages of severity 2 and more were issued in this run: what the user wanted was not done.
int errors_told();

/// Issues a message of one line; its parts follow each other with a blank between them.
void tell(int severity, TextIn line);
void tell(int severity, std::initializer_list<TextIn> parts);
/// Issues a message of several lines; `value` fills the first "$"-field that they have.
void tell_lines(int severity, std::initializer_list<TextIn> lines, TextIn value = {});
/// Takes the first line out of the buffer; `length` is its trimmed length, -1 when the buffer was empty.
void MSGGET(TextOut text, int& length);

/// Mode 0 notes that the module is in use; any other mode stops the run unless it is.
void MSGICK(int mode);
/// Writes one line (kind -1) or ends a message (kind: its class 0 to 2, 100 more when it asked for a box; 110: plain).
/// @param log_kind  indent of the line in the application log; -1: not logged
void MSGOUT(int kind, int log_kind, TextIn text);
/// Writes a text to the message unit, one record for each line of it.
void WRMLIN(TextIn text);

void MsgPutText(std::string_view text);
void MsgAppendText(int blanks, std::string_view text);
void MsgAppendInt(int blanks, int value);

/// What the fatal stop needs to know of a message.
struct MessageLayout {
    int nstars;   ///< width of the field of stars
    int log_kind; ///< for MSGOUT, at severity NSTARS
    int ierr;     ///< lowest severity of an error
    int iwar;     ///< lowest severity of a warning
};
MessageLayout message_layout();

} // namespace quav
