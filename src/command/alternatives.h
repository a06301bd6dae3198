#pragma once
#include "services/text/text.h"

// Words chosen from fixed lists: the main command, and one alternative inside a dialogue. Every hyphen-separated
// part of a word may be abbreviated, upper and lower case are the same, an exact word wins.

namespace quav {

/// Reads a main command.
/// @param icom  number of the chosen word; -1 when the input has ended and the run must stop; of no meaning when
///              `TRMNAT` then tells that no command was chosen
void NXTCOM(int& icom, TextIn prompt, TextsIn commands, int n);

/// Reads one alternative. Unchanged when the command was ended, which `TRMNAT` tells.
/// @param ialt  number of the chosen word; 0 when a value that `ALTINT`, `ALTREA` or `ALTTXT` allows was typed
/// @param idef  number of the default; 0 for the value typed last
void NXTALT(int& ialt, int idef, TextIn prompt, TextsIn alternatives, int n);

/// The next `NXTALT` also takes an integer, a real or a text.
void ALTINT();
void ALTREA();
void ALTTXT();

/// The value given to `NXTALT` instead of an alternative.
int ALTGTI();
float ALTGTR();
/// @param n  its length; -1 when the last answer was a number
void ALTGTT(TextOut text, int& n);

/// Sets the real that the next `NXTALT` offers when reals are allowed and its default is 0.
void ALTDFR(float value);

/// The next read offers no default; or offers it again.
void NXTNDF();
void NXTSDF();

/// The alternative that a word selects; 0 when none does, minus the number of candidates when several do.
int MATALT(TextIn word, TextsIn alternatives, int n);

/// True when the word would be a candidate for the alternative.
bool ABBCHK(TextIn word, TextIn alternative);

/// Builds the text shown at a prompt: "Name? /default/ " or "Name? ".
void PRMTXT(TextOut out, int& length, TextIn prompt, TextIn default_text, bool default_on);

} // namespace quav
