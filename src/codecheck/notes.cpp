/*
 * Gathers the notes that go beside the verdicts of the current design code. One of them is made
 * here from the tables, the others come from functions called in turn. A List takes them up,
 * leaves out empty ones and keeps the order of the calls, so moving a call moves its note. The
 * notes about loads can also be had by themselves.
 */
#include "codecheck/notes.h"

#include "capacity/loads/missing.h"
#include "capacity/transfer/outdated.h"
#include "codecheck/changedoptions.h"
#include "codecheck/hiddenfailures.h"
#include "codecheck/optionnumbers.h"
#include "model/designcodes.h"
#include "model/keptresults.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <string>
#include <utility>

namespace quav {

namespace {

/// Names the selected loads that the code checks but has no result for.
Note note_of_missing_results(const DesignCode& code) {
    static NamedField name("BCM.NAME"), type("BCM.TYP"), mark("BCM.TAG"), assembly("BCM.CMA");
    static NamedField case_name("RES.NAME"), case_mark("RES.TAG");
    if (records_in(code.results) == 0) return {}; // whoever has results to show says that there are none
    // Cases and models count as selected where their TAG is 1. The cases are collected first
    // because they are gone through again for each model.
    std::vector<Text<8>> resultcases;
    for (const int record : case_mark.records())
        if (case_mark.integer(record) == 1) resultcases.push_back(case_name.text<8>(record));
    ModelsByTopic missing;
    for (const int record : mark.records()) {
        if (mark.integer(record) != 1 || !code.checks(model_type(type.text<3>(record)))) continue;
        const Text<16> model = name.text<16>(record);
        const std::string parent = assembly.text<8>(record).str();
        // A model and a case without a pair in CML are passed over, so a load that does not exist
        // is not reported as a missing result. Pairs that do have a result are handed on too, with
        // false.
        for (const Text<8>& resultcase : resultcases)
            if (has_pair("CML", model, resultcase))
                missing.look_at(resultcase.str(), model.str(), parent, !has_pair(code.results, model, resultcase));
    }
    const std::string no_result = std::string(" no ") + code.name + " result.";
    std::vector<std::string> lines = missing.lines_of_pairs();
    // The heading goes in only above other lines; an empty list stays empty.
    if (!lines.empty()) lines.insert(lines.begin(), "New or changed since the last RUN, or refused by it:");
    return note_about(counted(missing.count(), "selected load has" + no_result, "selected loads have" + no_result),
                      lines);
}

class List {
public:
    void add(Note note) {
        if (!note.empty()) notes_.push_back(std::move(note));
    }
    // Each note goes through the other add, so empty ones among them are dropped as well.
    void add(std::vector<Note> notes) {
        for (Note& note : notes) add(std::move(note));
    }
    std::vector<Note> take() { return std::move(notes_); }

private:
    std::vector<Note> notes_;
};

} // namespace

std::vector<Note> notes_beside_verdicts(Note hidden) {
    const DesignCode* code = find_design_code(design_code());
    // Without a known design code there are no notes at all: what came in as hidden is dropped
    // too.
    if (code == nullptr) return {};
    List list; // the worst last
    list.add(note_of_changed_options(*code));
    list.add(note_of_resultcases_without_load());
    list.add(notes_of_missing_loads(*code));
    list.add(note_of_missing_results(*code));
    list.add(note_of_other_limit_states(*code));
    list.add(note_of_other_options(*code));
    list.add(notes_of_loads());
    list.add(std::move(hidden));
    list.add(note_of_hidden_failures());
    return list.take();
}

std::vector<Note> notes_of_loads() {
    List list;
    list.add(notes_about_results_file());
    list.add(note_of_former_loads());
    return list.take();
}

} // namespace quav
