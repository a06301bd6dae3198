#pragma once
#include "services/text/text.h"

#include <span>

// Checks, loads, prints and plots work on the capacity models and resultcases that are marked as selected.

namespace quav {

/// Action: marks capacity models or resultcases, or makes a design code current.
void SLCMAI();

/// Marks capacity models ("ON") or takes the mark away.
/// @param mode  "ALL", "ALL-STIFFENERS", "ALL-GIRDERS", "ALL-PLATES", "ASSEMBLY" or "SINGLE"; a single name may hold
///              "*" and "&"
void SLCBCM(TextIn mode, TextIn name, TextIn on_off, int& status);

/// Marks resultcases ("ON") or takes the mark away.
/// @param mode   "ALL", "ALL-COMB...", "GROUP" or "SINGLE"
/// @param range  for "GROUP": first, last and step of the numbers that are the names
void SLCRES(TextIn mode, TextIn name, std::span<const int> range, TextIn on_off, int& status);

} // namespace quav
