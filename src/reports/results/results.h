#pragma once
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

} // namespace quav
