#pragma once
#include "services/text/text.h"

namespace quav {

/// The run has met a state that cannot occur: writes the system error, the buffered message lines and the walkback,
/// and stops with exit status 1.
[[noreturn]] void MSGSYS(TextIn routine);

/// Stops the run: does the work entered by `finish_at_stop`, closes every open unit and ends the process.
[[noreturn]] void EXITST(int status);
/// Ends the process at once.
[[noreturn]] void SYSXIT(int status);

using StopWork = void (*)();
/// Enters work that EXITST must do before the units are closed, the last entered first. It is done once, also when it
/// stops the run itself. Work entered twice counts once.
void finish_at_stop(StopWork work);
/// Withdraws it: for a module that stops the run because its own state is broken.
void forget_at_stop(StopWork work);

/// Records on the output unit that come before a fatal end: the clean-up and the walkback.
void WINDUP();
void WALK();

/// The program's input and output unit, 5 and 6 at first. Mode 1 sets them, mode 2 gets them.
void WLKUNI(int mode, ByMode<int> input_unit, ByMode<int> output_unit);

} // namespace quav
