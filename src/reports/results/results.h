#pragma once
#include <string>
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

/// Names the selected loads that no such report can show, since they have no result.
void warn_of_missing_results();

/// Names the selected results that read "OK-" though something fails that their largest usage factor leaves out; no
/// lines when there is none. Each report ends with it.
std::vector<std::string> note_of_hidden_failures();
/// The same as a message, for pictures.
void warn_of_hidden_failures();

} // namespace quav
