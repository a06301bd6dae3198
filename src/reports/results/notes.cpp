/*
 * Gathers the notes for the printed results in two steps. notes_of_loads gives those about the
 * results file and former loads; notes_of_results takes them over and adds what is missing, what
 * the table left out and, last, the hidden failures. The missing results come from find_missing,
 * which goes through the selected models and resultcases and collects the pairs in a
 * ModelsByTopic.
 */
#include "reports/results/notes.h"

#include "capacity/loads/missing.h"
#include "capacity/transfer/outdated.h"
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

/// The selected loads that the code checks but has no result for.
ModelsByTopic find_missing(const DesignCode& code) {
    static NamedField name("BCM.NAME"), type("BCM.TYP"), mark("BCM.TAG"), assembly("BCM.CMA");
    static NamedField case_name("RES.NAME"), case_mark("RES.TAG");
    std::vector<Text<8>> resultcases;
    for (const int record : case_mark.records())
        if (case_mark.integer(record) == 1) resultcases.push_back(case_name.text<8>(record));
    ModelsByTopic missing;
    for (const int record : mark.records()) {
        if (mark.integer(record) != 1 || !code.checks(model_type(type.text<3>(record)))) continue;
        const Text<16> model = name.text<16>(record);
        const std::string parent = assembly.text<8>(record).str();
        // look_at gets each pair that has a load, also those with a result; its last argument
        // tells whether the result is missing. A pair without a load is passed over, as there is
        // nothing to check.
        for (const Text<8>& resultcase : resultcases)
            if (has_pair("CML", model, resultcase))
                missing.look_at(resultcase.str(), model.str(), parent, !has_pair(code.results, model, resultcase));
    }
    return missing;
}

std::vector<Note> notes_of_missing_results() {
    const DesignCode* code = find_design_code(design_code());
    if (code == nullptr || records_in(code->results) == 0) return {}; // the report says that there are none
    std::vector<Note> notes = notes_of_missing_loads(*code);
    const ModelsByTopic missing = find_missing(*code);
    const std::string no_result = std::string(" no ") + code->name + " result.";
    std::vector<std::string> lines = missing.lines_of_pairs();
    // The heading goes in only above other lines, so an empty list stays empty.
    if (!lines.empty()) lines.insert(lines.begin(), "New or changed since the last RUN, or refused by it:");
    notes.push_back(note_about(
        counted(missing.count(), "selected load has" + no_result, "selected loads have" + no_result), lines));
    notes.push_back(note_of_other_limit_states(*code));
    notes.push_back(note_of_other_options(*code));
    return notes;
}

} // namespace

std::vector<Note> notes_of_loads() {
    std::vector<Note> notes = notes_about_results_file();
    notes.push_back(note_of_former_loads());
    return notes;
}

std::vector<Note> notes_of_results(std::vector<Note> of_loads, Note left_out) {
    std::vector<Note> notes = std::move(of_loads);
    // The returned vector lives until the loop ends, so its notes can be moved out instead of
    // copied.
    for (Note& note : notes_of_missing_results()) notes.push_back(std::move(note));
    notes.push_back(std::move(left_out));
    notes.push_back(note_of_hidden_failures());
    return notes;
}

} // namespace quav
