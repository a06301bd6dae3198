#pragma once
#include "model/counts.h"

#include <vector>

// What a reader must know beside the printed values. Notes stand below the tables, the most important last.

namespace quav {

/// What is not that of the open results file: assemblies, their loads, parts of combinations.
std::vector<Note> notes_of_loads();

/// Adds what has no load or no result, and the failures that the results do not show as such.
/// @param of_loads  the notes that come first
/// @param left_out  about failures that the table leaves out
std::vector<Note> notes_of_results(std::vector<Note> of_loads, Note left_out = {});

} // namespace quav
