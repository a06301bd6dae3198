#pragma once
#include "services/text/text.h"

namespace quav {

/// Action: carries out SET PRINT ("PRINT"): where reports go, the print file and its page width; or SET PLOT ("PLOT"):
/// format, file and colour. What the user chose comes from the parameter store.
void SETPLO(TextIn what);

/// Action at the end of the program: closes the display, the plot file and the print file.
void CLSPLO();

} // namespace quav
