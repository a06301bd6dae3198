#pragma once
#include "codecheck/notes/survey.h"
#include "model/counts.h"

#include <set>
#include <string>

// Results that say less than they seem to.

namespace quav {

/// Names selected resultcases that are not checked, since the code does not know their limit state.
Note note_of_unknown_limit_states(const Survey& survey);

/// Names the selected resultcases with results that were made for another limit state than they have now.
Note note_of_other_limit_states(const Survey& survey);

/// Names the selected capacity models with results that were made with other options than those of now, for selected
/// resultcases. What older versions of the program made says nothing of its options and counts as right.
Note note_of_other_options(const Survey& survey);

/// Names those with results of an earlier version that saw another bending in their typed loads.
Note note_of_older_results(const Survey& survey);

/// Names capacity models and resultcases that fail or were not checked, and are not selected: nothing else tells of
/// them. A result that another note would name counts as none.
/// @param other_loads  resultcases whose loads are not those of the open results file, or not all
Note note_of_unselected(const Survey& survey, const std::set<std::string>& other_loads);

/// Names the selected capacity models that read "OK-" though something fails that their largest usage factor leaves
/// out: local buckling by API and NPD ("LBstat"), the pressure on a plate by HKV ("UClat"), shear in results of HKV's
/// variant when HKV itself is selected ("UCshr05").
Note note_of_hidden_failures(const Survey& survey);

} // namespace quav
