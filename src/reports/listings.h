#pragma once
#include "services/text/text.h"

#include <span>

// Reports on what the database holds, in a file each. Those that list records print them in one table and return false
// when the user wants no more or something failed.

namespace quav {

bool PRTMAT(std::span<const int> records); ///< materials
bool PRTSEC(std::span<const int> records); ///< beam sections
bool PRTSUP(std::span<const int> records); ///< superelements
bool PRTRES(std::span<const int> records); ///< resultcases, with the parts of combinations
bool PRTGRP(std::span<const int> records); ///< element scopes
bool PRTCMA(std::span<const int> records); ///< assemblies: their corners and spacings
bool PRTBCM(std::span<const int> records); ///< capacity models: the dimensions of those that are selected

/// Loads on capacity models. Each choice is "ALL", "CURRENT" (the selected ones), a pattern or a name.
void PRTCML(TextIn models, TextIn resultcases);
/// What is selected: "CAPACITY-MODEL", "RESULTCASE" or "CODE".
void PRTREF(TextIn selection);
/// The meaning of parameter names: "CODE-CHECK-RESULTS" or "CAPACITY-MODEL".
void PRTNOM(TextIn parameters);
/// What the user can define: sorting, limit-state factors, tolerances, phase angles.
void PRTDEF();

} // namespace quav
