#pragma once
#include "services/text/text.h"

// Texts of I/O status numbers, and texts packed into integers: four characters a word, the first one in the most
// significant byte, seven bits each, padded with blanks. Letters with accents lose them.

namespace quav {

/// The text of an I/O status number, "    29:FILE NOT FOUND"; for others the number and the system's own words.
void IOSTXT(int iostat, TextOut text);
/// Writes an integer right-justified into the characters first to last, or "*" when it does not fit.
void INTWPS(TextOut text, int first, int last, int value);
/// Packs the text's first 4 x n characters into n words.
void TXPACK(std::span<int> words, TextIn text, int n);
/// Unpacks n words into the text, as far as it has room; the rest is blank.
void TXUNPK(TextOut text, std::span<const int> words, int n);

} // namespace quav
