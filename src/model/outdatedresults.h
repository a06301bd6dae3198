#pragma once
#include "services/text/text.h"

namespace quav {

/// Deletes results from the table of one design code ("CCA", "CCH", "CCN").
/// @param model, resultcase  a name or "ALL"
/// @return false when the table is empty, or the one pair that is meant has none
bool delete_results(TextIn table, TextIn model, TextIn resultcase);

/// Deletes the results of every design code, for whoever changes or deletes what they were computed from: a result
/// that outlives its model would be shown as that of the next one.
/// Arguments and answer as above.
bool delete_outdated_results(TextIn model, TextIn resultcase);

} // namespace quav
