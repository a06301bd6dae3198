#pragma once
#include "model/counts.h"

#include <vector>

// The code-check results of the current design code, printed at five levels. What is printed, and in which order, the
// user has chosen with DEFINE SORTING and SELECT.

namespace quav {

/// Summary: one table, a line for each result.
void CCRSUM();
/// Brief: a table for each capacity model, with its usage factors.
void CCRBRF();
/// Intermediate: all values of each result, by capacity model.
void CCRMED();
/// Medium: each result with dimensions, material, loads and usage factors of its capacity model; full: also with all
/// its values.
void CCRFUL(bool full);

/// Names what no such report can show: selected capacity models and loads that have no result.
std::vector<Note> notes_of_missing_results();

/// What the user must know of the printed results, the most important last: what is not that of the open results file,
/// what has no load or no result, and failures that the results do not show as such.
std::vector<Note> notes_of_results();

} // namespace quav
