#pragma once
#include "capacity/assemblies/assembly.h"
#include "services/text/text.h"

#include <string>

// One routine for each type of capacity model. Each makes the record of one model, with its place, its dimensions and
// what it needs of its neighbours. A model that exists already is told to the user and left alone.
//
// Girders and girder fields count from 1 along x, the members of a girder field from 1 along y.

namespace quav {

void BCMGIR(const Assembly& assembly, int girder);
void BCMSTF(const Assembly& assembly, int field, int stiffener);
void BCMPLT(const Assembly& assembly, int field, int plate);

/// The whole assembly as a panel with girders and stiffeners.
void BCMOSP(const Assembly& assembly);
/// The whole assembly as a panel with members in one direction: its stiffeners or, when it has none, its girders.
void BCMUSP(const Assembly& assembly);

/// The name of a model: DECKG2, DECKS1.3, DECKP2.4, DECKO or DECKU.
/// @param letter  G (number of the girder), S or P (girder field and number in it), O or U (no numbers)
std::string BCMNMG(TextIn assembly, char letter, int first = 0, int second = 0);

} // namespace quav
