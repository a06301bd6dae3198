#pragma once
#include "codecheck/notes/survey.h"
#include "model/counts.h"

namespace quav {

/// Names what is not as in a new database of all that the checks read; phase angles where waves are selected.
Note note_of_changed_options(const Survey& survey);

} // namespace quav
