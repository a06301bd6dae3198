#pragma once
#include "services/text/text.h"

// Typed values. Each reader offers its default (unless `NXTNDF` was called just before), explains what it wants
// and asks up to three times. When the command was ended the output is unchanged and `TRMNAT` is true.

namespace quav {

void NXTINT(int& value, int default_value, TextIn prompt);
void NXTREA(float& value, float default_value, TextIn prompt);
/// `text` and `default_text` may be the same variable. `n` is the number of characters given, 0 for a blank default.
void NXTTXT(TextOut text, int& n, TextIn default_text, TextIn prompt);

/// Puts a typed text into a field, and tells the user when the field cuts it.
void take_typed(TextOut field, TextIn typed);

/// "UPPER" turns the lines read from now on into capitals, "INPUT" keeps them as typed.
void TXTCAS(TextIn option);

/// The number in a text. Status 0; an input error number when there is none, -3 when there is no digit at all.
double TXTNUM(TextIn text, int& status);
float TXTRVL(TextIn text, int& status);
/// Status also -1 when the number is too large, -2 when it has a fraction.
int TXTIVL(TextIn text, int& status);

/// The shortest usual form of a real with seven digits, in 24 characters: 0.5, 1.0, 0.1234568E+08.
void REASHW(TextOut result, float value);

} // namespace quav
