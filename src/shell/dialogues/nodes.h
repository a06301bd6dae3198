#pragma once
#include <span>

// Questions for parts of the finite-element model. A caller tests with `TRMNAT` whether the command was ended.

namespace quav {

/// Asks for n nodes, typed by superelement type, index and number or picked in the picture.
/// @param IHREF  reference of the node's superelement; -1, as all others, for a node that was not answered
/// @param IINOD  the node's internal number
/// @param IENOD  the number that users know
void GETNOD(int n, std::span<int> IHREF, std::span<int> ITYPE, std::span<int> INDEX, std::span<int> IINOD,
            std::span<int> IENOD);

/// Asks for a superelement.
void ASKSUP(int& type, int& index);

/// Asks for a range of element numbers.
void ASKELR(int& first, int& last, int& step);

/// Records a number that the program found for the user, so that the journal holds it as an answer.
void SHWREA(float value);
void PUTINT(int value);

} // namespace quav
