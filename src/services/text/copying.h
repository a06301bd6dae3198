#pragma once
#include "services/text/text.h"

// Numbers as left-justified texts, and copies of lists.

namespace quav {

/// The integer at the start of the text; "*" throughout when the text is too short for it.
void INTTXT(int value, TextOut text);
/// The same for a real in the form "Pretty"; 0 digits means 6.
void REATXT(float value, int digits, TextOut text);
/// Copies n texts into texts of another length.
void CPYCHR(TextsIn from, int n, TextsOut to);
void CPYINT(std::span<const int> from, int n, std::span<int> to);

} // namespace quav
