#pragma once
#include "services/system/registry.h"
#include "services/text/text.h"

namespace quav {

/// Starts the command language.
/// @param max_tries  how often a question is asked
/// @param max_int    largest integer that is accepted
void CMDINI(int max_tries, int max_int, int input_unit, int output_unit);

/// Installs an item of the HELP menu; its routine is called with the item's name.
/// @param status  0 installed, 1 the name is there already, 2 the menu is full, -1 the routine was refused
void HLPADD(TextIn name, TextRoutine routine, int& status);

/// Runs the HELP menu once.
void HLPMNU();

/// Settles the database file's prefix, name and status (OLD or NEW), from the options or by asking. "_NOT_ASK_" in
/// place of a value leaves it out; the status "NO-PROMPT" asks only prefix and name.
/// @param given  an option gave at least one of them
void DBFASK(TextIn label, TextOut prefix, TextOut name, TextOut status, bool& given, int& error);

/// Starts the program family's status-list tool for this program. Status 1 when it was not found.
void StatusListLaunch(int& status);

} // namespace quav
