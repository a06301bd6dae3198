#pragma once
#include "services/text/text.h"

// The dialogues of the main commands. Each reads the words and values of its command, puts the answers into the
// parameter store and names an action. A dialogue whose command was ended returns at once, without an action.
// Choices and values are offered again as defaults the next time.

namespace quav {

void MCCHNG(); ///< CHANGE
void MCCREA(); ///< CREATE
void MCDEFI(); ///< DEFINE
void MCDELE(); ///< DELETE
void MCDISP(); ///< DISPLAY
void MCLABL(); ///< LABEL
void MCPRNT(); ///< PRINT
void MCRUN();  ///< RUN
void MCSCOP(); ///< SCOPE
void MCSLCT(); ///< SELECT
void MCVIEW(); ///< VIEW
/// SET. The unit of the command input file is negative while none is open.
void MCSET(int& command_unit);

/// Checks the name of a new object: status -1 when it is empty or would be taken for ALL or ASSEMBLY.
void NAMCHK(TextIn name, int& status);

/// Asks for a file's prefix and name; what the caller passes is the default. "DFLOFF" stands for no default.
void ASKFIL(TextIn kind, TextOut prefix, TextOut name);

} // namespace quav
