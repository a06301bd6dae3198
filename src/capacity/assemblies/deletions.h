#pragma once
#include "services/text/text.h"

namespace quav {

/// Action: "CMA" deletes assemblies with everything derived from them, "CCR" deletes code-check results.
void UTDELE(TextIn mode);

/// Deletes one assembly and its models, loads, load points and results; a routine for the table walk DEITER.
/// @param phase   1 start, 2 the assembly at `record`, which becomes -1, 3 end: the sections across its members go
/// @param status  -1 for any other phase
void DELCMA(int phase, int table, int& record, int& status);

/// Deletes results of the current design code, as a user asks for it.
/// @param model, resultcase  a name, a pattern or "ALL"
/// @param status             0 done, -1 no result table, -2 no results at all, or none for this pair or pattern
void DELCCR(TextIn model, TextIn resultcase, int& status);

} // namespace quav
