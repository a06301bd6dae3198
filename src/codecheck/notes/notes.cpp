/*
 * Runs the functions that each look for one kind of trouble, drops empty notes and returns the
 * rest in the order of the `add` calls. The notes on loads are made first, since this may read the
 * results file again; then one survey is built, which other functions share. These first notes
 * join the list later than they are made, so the order of work and the order of display differ.
 * The set of resultcases with other loads, filled on the way, goes on to the note about what is
 * not selected.
 */
#include "codecheck/notes/notes.h"

#include "capacity/assemblies/formervalues.h"
#include "capacity/assemblies/neighbours.h"
#include "capacity/transfer/combination.h"
#include "capacity/transfer/outdated.h"
#include "codecheck/notes/changedoptions.h"
#include "codecheck/notes/loadnotes.h"
#include "codecheck/notes/resultnotes.h"
#include "femodel/import/import.h"
#include "model/designcodes.h"
#include "model/selections.h"
#include "model/settings/settings.h"

#include <set>
#include <string>
#include <utility>

namespace quav {

namespace {

class List {
public:
    void add(Note note) {
        if (!note.empty()) notes_.push_back(std::move(note));
    }
    // Hands each note to the overload above, so an empty one is dropped here too.
    void add(std::vector<Note> notes) {
        for (Note& note : notes) add(std::move(note));
    }
    std::vector<Note> take() { return std::move(notes_); }

private:
    std::vector<Note> notes_;
};

} // namespace

// Without a known design code there is no note at all, not even those about loads or the `hidden`
// one that the caller hands in.
std::vector<Note> notes_beside_verdicts(Note hidden) {
    const DesignCode* code = find_design_code(design_code());
    if (code == nullptr) return {};
    std::set<std::string> other_loads; // resultcases that are not selected, whose loads are not those of the file
    std::vector<Note> of_loads = notes_of_loads(&other_loads); // reads the file again first, when it has changed
    const Survey survey(*code);
    List list; // the worst last
    list.add(note_of_changed_options(survey));
    list.add(note_of_forces_left_out(survey));
    list.add(note_of_fields_without_panel(*code));
    list.add(note_of_assumed_strength());
    list.add(note_of_other_plates(*code));
    list.add(note_of_missed_phases(survey));
    list.add(note_of_resultcases_without_load(survey));
    list.add(note_of_missing_sums(survey));
    list.add(note_of_models_without_load(survey));
    list.add(note_of_parts_without_load(survey));
    list.add(note_of_unknown_limit_states(survey));
    list.add(note_of_missing_results(survey));
    list.add(note_of_small_sums(survey));
    list.add(note_of_forces_at_one_edge(survey));
    list.add(note_of_forgotten_sections(survey));
    list.add(note_of_other_limit_states(survey));
    list.add(note_of_other_options(survey));
    list.add(note_of_older_results(survey));
    list.add(notes_of_former_values(*code));
    list.add(std::move(of_loads));
    list.add(note_of_plates_without_pressure(survey));
    list.add(note_of_missing_bending(survey));
    list.add(note_of_moments_at_supports(survey));
    list.add(note_of_first_stiffeners(survey));
    list.add(note_of_loads_unlike_beside(survey));
    // `other_loads` was filled by `notes_of_loads` above. With an empty set, this note would not
    // take such resultcases as unchecked from the start.
    list.add(note_of_unselected(survey, other_loads));
    list.add(std::move(hidden));
    list.add(note_of_hidden_failures(survey));
    return list.take();
}

std::vector<Note> notes_of_loads(std::set<std::string>* unselected) {
    List list;
    list.add(notes_about_results_file(unselected));
    list.add(note_of_former_loads());
    list.add(note_of_former_resultcases());
    list.add(note_of_older_sums());
    return list.take();
}

} // namespace quav
