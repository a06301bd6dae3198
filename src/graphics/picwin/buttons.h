#pragma once
#include "services/text/text.h"

// The buttons of the picture window. Each gives command lines as if they had been typed.

namespace quav {

/// A button of the group "View:".
void ADDBUT(TextIn name, TextsIn lines, int n);
/// Another one: of the group "Misc:" until LRNBUT has ended it, then at the end of the second panel.
void ADDCMD(TextIn name, TextsIn lines, int n);
/// In the second panel: 1 a line, 2 a heading below a line, 3 a heading.
void ADDSEP(TextIn name, int kind);
/// Two buttons that take each other's place when they are clicked. `second` shows the second one first.
void ADDTGL(TextIn first_name, TextsIn first_lines, int n1, TextIn second_name, TextsIn second_lines, int n2,
            bool second);
/// Shows one of such a pair.
void show_toggle(TextIn name, bool second);
/// The group "Misc:" with the button that learns.
void LRNBUT();

} // namespace quav
