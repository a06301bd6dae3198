/*
 * Makes the notes about results that are missing, out of date or made for something else, and
 * about failures that the selection or an OK hides. The functions read marks that the survey
 * already carries and run no check themselves. Two helpers serve the plain cases, one listing
 * resultcases and one listing capacity models. The note about what is not selected weighs each
 * pair of model and resultcase, passes its state on to one or both of them, and lists failures
 * ahead of what was not checked.
 */
#include "codecheck/notes/resultnotes.h"

#include "model/settings/settings.h"

#include <algorithm>
#include <iterator>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace quav {
namespace {

constexpr const char* to_make_results_anew = "   Hint: DELETE CODE-CHECK-RESULTS, then RUN makes them anew.";

// `is_meant` gets an index into `survey.resultcases`, the same as in `SurveyedPair::resultcase`,
// and is asked just for selected ones.
Note note_of_resultcases(const Survey& survey, const std::string& heading, const char* advice, auto is_meant) {
    std::vector<std::string> names;
    for (std::size_t r = 0; r < survey.resultcases.size(); ++r)
        if (survey.resultcases[r].selected && is_meant(r)) names.push_back(survey.resultcases[r].name.str());
    return note_about(heading, lines_of_names(names), {advice});
}

/// Names the selected capacity models with such results for selected resultcases.
Note note_of_results(const Survey& survey, bool SurveyedPair::*is_such, const char* one, const char* more) {
    // Asks whether the resultcase is selected, but not the model, so a type can get into `types`
    // through an unselected model as well.
    const auto has_such = [&](const SurveyedModel& model) {
        return std::ranges::any_of(model.pairs, [&](const SurveyedPair& pair) {
            return pair.*is_such && survey.resultcases[pair.resultcase].selected;
        });
    };
    std::set<ModelType> types; // others have none, whatever their names
    for (const SurveyedModel& model : survey.models)
        if (has_such(model)) types.insert(model.type);
    NamedModels named;
    // Models that have results, but not such ones, are handed over too, with false. Models without
    // any result stay out, as do types without a single such result.
    for (const SurveyedModel& model : survey.models)
        if (model.selected && types.contains(model.type) && std::ranges::any_of(model.pairs, &SurveyedPair::has_result))
            named.look_at(model.name, model.assembly, has_such(model));
    constexpr std::size_t few_lines = 5; // what to do is the same for all
    return note_about(counted(named.count(), one, more), lines_of_names(named.names(), "", few_lines),
                      {to_make_results_anew});
}

/// What a reader would know of something that is not selected.
enum class State { sound, unchecked, fails };

State state_of(const SurveyedModel& model, const SurveyedPair& pair) {
    // Results with one of these marks count neither as sound nor as failing. If the pair has a
    // load, it ends as unchecked, even where its result fails.
    const bool named_elsewhere = pair.other_options || pair.changes_anew || pair.other_limit_state || pair.too_small ||
                                 pair.at_one_edge || pair.less_than_sum;
    // Comes first, so it holds whatever result the pair has, and also when it has none.
    if (pair.lacks_pressure) return State::fails;
    const bool counts = pair.has_result && !named_elsewhere;
    if (counts) return pair.fails || pair.hidden_failure != nullptr ? State::fails : State::sound;
    // A plate without a result needs none while no force acts on it; other types that have a load
    // do.
    const bool needs_none =
        !pair.has_load() || (!pair.has_result && model.type == ModelType::PLT && what_acts(pair) != Acting::force);
    return needs_none ? State::sound : State::unchecked;
}

} // namespace

Note note_of_unknown_limit_states(const Survey& survey) {
    return note_of_resultcases(
        survey, "These resultcases have a limit state that " + std::string(survey.code.name) + " does not know:",
        "They are not checked. CHANGE RESULTCASE gives them another.",
        [&](std::size_t r) { return !survey.resultcases[r].known; });
}

Note note_of_other_limit_states(const Survey& survey) {
    // Filled from all models, selected or not; the resultcases are narrowed to the selected ones
    // afterwards.
    std::vector<bool> others(survey.resultcases.size());
    for (const SurveyedModel& model : survey.models)
        for (const SurveyedPair& pair : model.pairs)
            if (pair.other_limit_state) others[pair.resultcase] = true;
    return note_of_resultcases(survey, "These resultcases have results for another limit state:", to_make_results_anew,
                               [&](std::size_t r) { return others[r]; });
}

Note note_of_other_options(const Survey& survey) {
    return note_of_results(survey, &SurveyedPair::other_options,
                           "selected Capacity Model has results for other options:",
                           "selected Capacity Models have results for other options:");
}

Note note_of_older_results(const Survey& survey) {
    return note_of_results(survey, &SurveyedPair::changes_anew,
                           "selected Capacity Model has results that a new check changes:",
                           "selected Capacity Models have results that a new check changes:");
}

Note note_of_unselected(const Survey& survey, const std::set<std::string>& other_loads) {
    // Both start as sound, the first value of `State`. The `std::max` below relies on the order
    // sound, unchecked, fails.
    std::vector<State> models(survey.models.size()), resultcases(survey.resultcases.size());
    for (std::size_t r = 0; r < resultcases.size(); ++r)
        if (!survey.resultcases[r].loaded || other_loads.contains(survey.resultcases[r].name.str()))
            resultcases[r] = State::unchecked; // perhaps it was off when loads were made
    for (std::size_t m = 0; m < models.size(); ++m) {
        const SurveyedModel& model = survey.models[m];
        if (!model.checked) continue;
        for (const SurveyedPair& pair : model.pairs) {
            const SurveyedCase& resultcase = survey.resultcases[pair.resultcase];
            // Where both are selected, nothing is hidden by the selection, so the pair is no
            // matter for this note.
            if ((model.selected && resultcase.selected) || !resultcase.known) continue;
            const State state = state_of(model, pair);
            // A failure is put down to the model in any case, a missing check just when the
            // resultcase is selected, for then the model alone is left out. The resultcase is
            // treated the same way below. An unchecked pair with neither selected is thus put down
            // to neither.
            if (state == State::fails || resultcase.selected) models[m] = std::max(models[m], state);
            State& of_case = resultcases[pair.resultcase];
            if (state == State::fails || model.selected)
                of_case = std::max(of_case, pair.lacks_force ? State::unchecked : state);
        }
    }
    // Asks for the exact state, so a name with failures is not repeated among the unchecked. A
    // resultcase in use is left out of the unchecked ones, but is still named when it fails.
    const auto names = [&](State state) {
        std::vector<std::string> found;
        for (std::size_t r = 0; r < resultcases.size(); ++r) {
            const SurveyedCase& resultcase = survey.resultcases[r];
            const bool counts_as_checked = resultcase.in_use && state == State::unchecked;
            if (resultcases[r] == state && !resultcase.selected && !resultcase.given_up && resultcase.known &&
                !counts_as_checked)
                found.push_back(resultcase.name.str());
        }
        NamedModels named;
        for (std::size_t m = 0; m < models.size(); ++m)
            named.look_at(survey.models[m].name, survey.models[m].assembly,
                          !survey.models[m].selected && models[m] == state);
        std::ranges::move(named.names(), std::back_inserter(found));
        return found;
    };
    // The heading depends on failures alone, so it is chosen before the unchecked names join the
    // lines.
    std::vector<std::string> lines = lines_of_names(names(State::fails), "Failing");
    const char* heading =
        lines.empty() ? "Something that was not checked is not selected:" : "Something that fails is not selected:";
    const std::vector<std::string> unchecked = lines_of_names(names(State::unchecked), "Not checked");
    std::ranges::copy(unchecked, std::back_inserter(lines));
    std::vector<std::string> advice;
    if (!unchecked.empty()) advice.emplace_back("SELECT it, make loads where there are none, and RUN.");
    return note_about(heading, lines, advice);
}

Note note_of_hidden_failures(const Survey& survey) {
    constexpr int few = 10;
    const std::string_view value_of_members = design_code() == "HKV" ? "UCshr05" : "LBstat";
    ModelsByTopic hidden;
    std::vector<std::string> lines; // of a few
    bool buckles = false;
    for (const SurveyedModel& model : survey.models) {
        const auto is_selected = [&](const SurveyedPair& p) { return survey.resultcases[p.resultcase].selected; };
        const auto fails = [&](const SurveyedPair& p) { return is_selected(p) && p.hidden_failure != nullptr; };
        if (!model.selected ||
            std::ranges::none_of(model.pairs, [&](const auto& p) { return is_selected(p) && p.has_result; }))
            continue;
        // The first failure stands for the whole model, which gets one line however many
        // resultcases fail.
        const auto failure = std::ranges::find_if(model.pairs, fails);
        const bool found = failure != model.pairs.end();
        // A model without a failure is handed over as well, under a value that depends on its
        // type, and with false.
        const std::string value(found ? failure->hidden_failure : is_member(model.type) ? value_of_members : "UClat");
        hidden.look_at(value, model.name, model.assembly, found);
        if (!found) continue;
        buckles = buckles || value == "LBstat";
        // Lines are gathered for up to 10 failing models. With an eleventh, the list by topic
        // takes their place below.
        if (hidden.count() <= few)
            lines.push_back("   " + model.name + " under " + survey.resultcases[failure->resultcase].name.str() + ": " +
                            value);
    }
    std::vector<std::string> advice;
    if (buckles && std::string_view(survey.code.name) == "API")
        advice.emplace_back("Supports in between allow a smaller Ltx, of girders Lty.");
    return note_about(counted(hidden.count(), "selected Capacity Model reads \"OK-\" beside a failure:",
                              "selected Capacity Models read \"OK-\" beside a failure:"),
                      hidden.count() <= few ? lines : hidden.lines(), advice);
}

} // namespace quav
