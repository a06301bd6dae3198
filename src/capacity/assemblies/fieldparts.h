#pragma once
#include "capacity/assemblies/assembly.h"

#include <vector>

// What all steps share that give an assembly its members (fields.h).

namespace quav {

/// The part of an assembly between two girders and two stiffeners.
struct PlatePlace {
    int girder_field = 0; ///< from 1
    int number = 0;       ///< in that, from 1
    Corners corners{};
};

Corners corners_of(int assembly);
/// The parts of an assembly between its girders.
std::vector<Corners> girder_fields(int assembly);
/// All plate fields in their order.
std::vector<PlatePlace> plate_fields(int assembly);

int assembly_record(TextIn assembly, TextIn routine);
/// The reals under a key; another key tells how many there are.
std::vector<float> stored_reals(TextIn count_key, TextIn key);
bool is_length(float value);
/// False when members shall be taken from the FE model and there is none; the user is told.
bool method_possible(TextIn method);

constexpr int refused = -1;
/// Tells why the members cannot be as the user asked.
/// @param name  of what the reason speaks of in a field "$$$$$$$$"
int refuse(TextIn reason, TextIn name = {});
int refuse_member(TextIn kind, std::size_t number, TextIn reason);
/// The same for a plate or member of which the shells in its place tell nothing, or which has none.
/// @param lacking  what it has not, when there are some
int refuse_without(TextIn lacking, TextIn kind, std::size_t number, const Corners& place);

} // namespace quav
