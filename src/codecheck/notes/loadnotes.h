#pragma once
#include "codecheck/notes/survey.h"
#include "model/counts.h"

// Loads that are not there, or too small: no verdict tells of them, or one that is too good.

namespace quav {

/// Names selected stiffeners whose type leaves a force along them out of the API check.
Note note_of_forces_left_out(const Survey& survey);

/// Names resultcases that load no capacity model at all. A selected combination needs no name of its own: its parts
/// or its missing loads are named.
Note note_of_resultcases_without_load(const Survey& survey);

/// Names the loads of combinations that were not made, or deleted when one of their parts changed.
Note note_of_missing_sums(const Survey& survey);

/// Names the selected capacity models that have no load at all. Where their loads are of resultcases that are not
/// selected, what fails or was not checked there is named as such.
Note note_of_models_without_load(const Survey& survey);

/// Names those that lack a load where a force was typed for the rest of their field.
Note note_of_parts_without_load(const Survey& survey);

/// Names plates that lack the pressure of a member beside them and would fail under it.
Note note_of_plates_without_pressure(const Survey& survey);

/// Names typed loads that lack what acts on the parts beside them, where these fail with it.
Note note_of_loads_unlike_beside(const Survey& survey);

/// Names selected combinations from stresses that may miss the worst phase angle of waves.
Note note_of_missed_phases(const Survey& survey);

/// Names loads typed for combinations that are less than the sum of their parts.
Note note_of_small_sums(const Survey& survey);

/// Names members that would fail under a pressure whose bending the analysis leaves out.
Note note_of_missing_bending(const Survey& survey);

/// Names members under a pressure alone that would fail at their supports, where the code does not look.
Note note_of_moments_at_supports(const Survey& survey);

/// Names girders that would fail with a smaller stiffener beside them than the first one, which counts.
Note note_of_first_stiffeners(const Survey& survey);

/// Names typed forces that are 0 at one of two edges.
Note note_of_forces_at_one_edge(const Survey& survey);

/// Names members whose typed forces lack the share of their own section.
Note note_of_forgotten_sections(const Survey& survey);

/// Names the selected loads that the code checks but has no result for.
Note note_of_missing_results(const Survey& survey);

} // namespace quav
