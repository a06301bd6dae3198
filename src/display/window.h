#pragma once
#include "services/text/text.h"

// The picture window as the program uses it: its buttons, and the model's picture between them.

namespace quav {

/// Defines the program's buttons: those of the view, then, after LRNBUT, all others.
void BTNVEW();
void BTNDSP();

/// Switches between the window's own drawing and the model's picture, which both have their settings: "SWAP-TO-PICT"
/// for the prompts, "SWAP-TO-GRAPH" before the model is drawn, "CLEAR-GRAPH", and "ROTATE-GRAPH" for the first view.
/// "SET-PICT" opens the picture window, "CLOSE-PICT" closes it. Status true when there is one afterwards.
void PGSWAP(TextIn command, bool& status);

} // namespace quav
