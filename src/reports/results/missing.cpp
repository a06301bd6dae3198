/*
 * Builds the notes that go with the results. notes_of_results joins those about the results file,
 * about loads or results that are missing, and about hidden failures, in that order. find_missing
 * pairs each selected model that the code checks with each selected resultcase and looks the pair
 * up among the loads and the results.
 */
#include "capacity/loads/missing.h"
#include "capacity/transfer/outdated.h"
#include "codecheck/hiddenfailures.h"
#include "model/counts.h"
#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "reports/results/results.h"

#include <string>
#include <utility>
#include <vector>

namespace quav {

namespace {

/// The selected loads that the code checks but has no result for.
NamedCount find_missing(const DesignCode& code) {
    static NamedField model_name("BCM.NAME"), model_type_name("BCM.TYP"), model_mark("BCM.TAG");
    static NamedField case_name("RES.NAME"), case_mark("RES.TAG");
    // Collected once, so that the resultcases are not scanned again for each model.
    std::vector<Text<8>> resultcases;
    for (const int record : case_mark.records())
        if (case_mark.integer(record) == 1) resultcases.push_back(case_name.text<8>(record));
    NamedCount missing;
    for (const int record : model_mark.records()) {
        if (model_mark.integer(record) != 1 || !code.checks(model_type(model_type_name.text<3>(record)))) continue;
        const Text<16> model = model_name.text<16>(record);
        // A pair counts when it has a load but no result. With loads for LC1 and WAVE and a result
        // for LC1 alone, one is added, for WAVE; a pair without a load is not counted here.
        for (const Text<8>& resultcase : resultcases)
            if (has_pair("CML", model, resultcase) && !has_pair(code.results, model, resultcase))
                missing.add(model.str() + " under " + resultcase.str());
    }
    return missing;
}

} // namespace

std::vector<Note> notes_of_missing_results() {
    const DesignCode* code = find_design_code(design_code());
    // The null test comes first, as the second operand reads through the pointer.
    if (code == nullptr || records_in(code->results) == 0) return {}; // the report says that there are none
    std::vector<Note> notes = notes_of_missing_loads(*code);
    const std::string no_result = std::string(" no ") + code->name + " result.";
    notes.push_back(find_missing(*code).note("selected load has" + no_result, "selected loads have" + no_result,
                                             {"New or changed since the last RUN, or refused by it:"}));
    return notes;
}

std::vector<Note> notes_of_results() {
    std::vector<Note> notes = notes_about_results_file();
    for (Note& note : notes_of_missing_results()) notes.push_back(std::move(note));
    notes.push_back(note_of_hidden_failures());
    return notes;
}

} // namespace quav
