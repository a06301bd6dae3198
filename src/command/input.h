#pragma once
#include "services/text/text.h"
#include <string>

// The input stream: every answer, from a main command to a typed real, is one item of an input line. Lines come
// from the picture window, a command file or the keyboard. What was accepted is remembered in full words, so that
// the journal can be replayed and a refused answer taken back.
//
//   ,   item separator, accept one default        !   operating-system command (whole line)
//   ;   accept all further defaults               %   comment line (%% leaves no trace)
//   ?   help                                      $   abort, anywhere in the line before a quote
//   '   text quote, doubled inside a text         ..  abort the command

namespace quav {

/// Delivers the next item, which `ITEM` then returns. A new line is asked for with `prompt` when the current one
/// is used up. `help` tells that the item ended at an unquoted "?". `TRMNAT` must follow before the next call.
void GETPAR(TextIn prompt, bool& help);

/// The item read last, quotes removed; an empty item is one blank.
TextIn ITEM();

/// Writes a blank and the text to a unit without ending the line.
void ECHPRM(int unit, TextIn text);

/// Writes one message line.
void MSGLIN(TextIn text);

/// Reads one line of any length from the picture window or the unit.
/// @param at_end  the input has ended
/// @param iostat  input error number, 0 when none
void GETLIN(int unit, std::string& line, bool& at_end, int& iostat);

/// Replaces the current item by its full word or value in what the journal will receive.
void FULLOG(TextIn text);

/// Records the first word of a text as an accepted item, as if it had been typed; reads nothing.
void PUTTXT(TextIn text);

/// Takes back the current item and the n - 1 before it, so that they are asked again; in a command file the
/// command is aborted instead. At most once for an item.
void NEWTRY(int n);

} // namespace quav
