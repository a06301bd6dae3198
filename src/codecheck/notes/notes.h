#pragma once
#include "model/counts.h"

#include <set>
#include <string>
#include <vector>

// All that a reader must know beside the verdicts is one list: RUN warns with it, every table of results ends with it,
// pictures give the first line of each note.
//
// To add a note, write a function that returns it, empty when all is well, and call it in `notes_beside_verdicts`. Its
// place there tells how bad it is: the worst stands last. A sound model has no note at all.

namespace quav {

/// For the results of the current design code.
/// @param hidden  failures that a table leaves out
std::vector<Note> notes_beside_verdicts(Note hidden = {});

/// Those of them that loads have without any verdict: what is not that of the open results file.
/// @param unselected  gets resultcases that are not selected, for which this holds
std::vector<Note> notes_of_loads(std::set<std::string>* unselected = nullptr);

} // namespace quav
