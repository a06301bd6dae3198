#pragma once
#include "services/text/text.h"

namespace quav {

/// Makes the basic capacity models of an assembly: one for each girder, stiffener and plate field, and under the API
/// code one for the whole panel.
/// @param status  -1 when the members of the assembly are not complete
void BCMGEN(TextIn assembly, int& status);

} // namespace quav
