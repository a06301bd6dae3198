#pragma once
#include "model/counts.h"
#include "model/designcodes.h"

#include <vector>

// What is selected but has no load, so that no check can tell anything of it.

namespace quav {

/// Names what is selected for a code's check but has no load: the loads of combinations that were not made, or deleted
/// when one of their parts changed, and the capacity models that lack all others.
std::vector<Note> notes_of_missing_loads(const DesignCode& code);

/// Names resultcases that load no capacity model at all. A selected combination needs no name of its own: its parts
/// or its missing loads are named.
Note note_of_resultcases_without_load();

} // namespace quav
