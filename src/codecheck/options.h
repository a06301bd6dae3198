#pragma once
#include "model/settings/settings.h"
#include "services/text/text.h"

// What DEFINE sets for the code check, and the current design code. The actions take their arguments from the
// parameter store and leave their answers there.

namespace quav {

/// Action: "DEFGET" says whether to GET or DEFINE the option named by "DEFOPT".
void UTDFNE();

/// GET or DEFINE one of the three model tolerances.
void DEFTOL(Access access);
/// GET or DEFINE the factors of a design code's limit state.
void LSFVAL(Access access);

/// Names of all real parameters of the current code's checks, each once.
/// @param status  -1 when there is no such code
void CCTPAR(int maximum, TextsOut names, int& count, int& status);

/// Action: the current design code as "CODE".
void GETCOD();

} // namespace quav
