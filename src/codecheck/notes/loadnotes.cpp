/*
 * Turns a finished survey into notes, one function for each kind of doubt about the loads. The
 * survey holds models, each with its pairs of model and resultcase, and a pair finds its case by
 * an index into survey.resultcases. Most functions give find_pairs two conditions, one for the
 * pairs to consider and one for those to name, and mostly read flags that the survey has already
 * set. The others go through models or cases themselves. Text for one and for many, the names
 * found and sometimes advice then make up the note.
 */
#include "codecheck/notes/loadnotes.h"

#include "capacity/transfer/creationnotes.h"
#include "codecheck/api/member.h"
#include "codecheck/loads.h"
#include "model/modelload.h"
#include "model/tables/fields.h"

#include <algorithm>
#include <cmath>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace quav {
namespace {

/// Names pairs in use.
/// @param could_be, is  whether a pair could be meant, and whether it is
ModelsByTopic find_pairs(const Survey& survey, auto could_be, auto is) {
    // One flag for each resultcase, at the same index as in the survey: whether any of its pairs
    // is to be named.
    std::vector<bool> any(survey.resultcases.size());
    // Both passes below share these conditions, so they see the same pairs in the same order.
    const auto for_each = [&](auto visit) {
        for (const SurveyedModel& model : survey.models) {
            if (!model.selected || !model.checked) continue;
            for (const SurveyedPair& pair : model.pairs)
                if (survey.resultcases[pair.resultcase].in_use && could_be(model, pair)) visit(model, pair);
        }
    };
    // The first pass only marks the cases with a hit. Here "is" runs for each considered pair, and
    // in the second pass again for those of marked cases. It must therefore give the same answer
    // twice, and whatever it changes outside must bear repeating.
    for_each([&](const SurveyedModel& model, const SurveyedPair& pair) {
        if (is(model, pair)) any[pair.resultcase] = true;
    });
    ModelsByTopic found;
    // The second pass hands over the pairs of marked cases, misses included. If one of 5
    // considered models is hit in a case, look_at is called 5 times for it, once with true; a case
    // without a hit does not appear.
    for_each([&](const SurveyedModel& model, const SurveyedPair& pair) {
        if (any[pair.resultcase])
            found.look_at(survey.resultcases[pair.resultcase].name.str(), model.name, model.assembly, is(model, pair));
    });
    return found;
}

/// Names members by what speaks against their "OK".
/// @param heading, headings  behind the number of one or many
Note note_of_members(const Survey& survey, bool SurveyedPair::*found_out, const char* heading, const char* headings,
                     const std::vector<std::string>& advice) {
    // All members are considered, not just those with the flag, so that find_pairs can hand on the
    // misses beside the hits.
    const ModelsByTopic found = find_pairs(
        survey, [](const SurveyedModel& model, const SurveyedPair&) { return is_member(model.type); },
        [&](const SurveyedModel&, const SurveyedPair& pair) { return pair.*found_out; });
    return note_about(counted(found.count(), heading, headings), found.lines_of_pairs(), advice);
}

bool is_typed(const SurveyedModel&, const SurveyedPair& pair) {
    return pair.typed;
}

// Looks at all pairs of the model, whatever their resultcase and whether or not it is selected.
bool has_any_load(const SurveyedModel& model) {
    return std::ranges::any_of(model.pairs, &SurveyedPair::has_load);
}

/// Whether a load has a force along a stiffener that gives a stress which counts.
bool has_force_along(const CapacityModel& stiffener, int load) {
    // CCPREP spreads the section over the plating that the stiffener carries. With 0.8 m of
    // plating 0.01 m thick and a section of 0.002 m², the factor is 0.8 / (0.008 + 0.002) = 80 per
    // metre, so 100 kN/m give 8000 kN/m². The caller passes stiffeners only, for which the status
    // is 0 and the factors are set.
    float stress_by_force = 0, across = 0, shear = 0;
    int status = 0;
    CCPREP(stiffener, stress_by_force, across, shear, status);
    // Each part of the load is held against the limit by itself, not their sum at a phase angle.
    // One part above it is enough.
    return std::ranges::any_of(ModelLoad::read_values(load).parts, [&](const ModelLoad::Part& part) {
        return std::abs(part.values[fx1]) * stress_by_force > negligible_stress * stiffener.material.fy;
    });
}

// The names are compared with the assembly names of the surveyed models, so both must be written
// alike.
std::set<std::string> unlocated_assemblies() {
    NamedField name("CMA.NAME"), location("CMA.LOC");
    std::set<std::string> names;
    for (const int record : name.records())
        if (location.text<16>(record) == "UNLOCATED") names.insert(name.text<8>(record).str());
    return names;
}

} // namespace

Note note_of_forces_left_out(const Survey& survey) {
    // Other codes get no such note.
    if (survey.code.name != std::string_view("API")) return {};
    NamedModels found;
    for (const SurveyedModel& model : survey.models) {
        if (!model.selected || model.type != ModelType::STF) continue;
        // The member type, spacings and section that decide here are read from the model's own
        // record.
        const CapacityModel values = CapacityModel::read(model.record);
        found.look_at(model.name, model.assembly,
                      !api::takes_force_along(values.member_type) &&
                          std::ranges::any_of(model.pairs, [&](const SurveyedPair& pair) {
                              // The member type is tested before this, so loads are read only for
                              // stiffeners whose force is left out. Of these, a load counts if its
                              // case is both selected and known.
                              const SurveyedCase& resultcase = survey.resultcases[pair.resultcase];
                              return resultcase.selected && resultcase.known && pair.has_load() &&
                                     has_force_along(values, pair.load);
                          }));
    }
    return note_about(counted(found.count(), "stiffener is checked without the force along it:",
                              "stiffeners are checked without the force along them:"),
                      lines_of_names(found.names()), {"STYP 0 to 2 take it."});
}

// Selected combinations are passed over here, since note_of_missing_sums looks at those. A
// combination that is in use but not selected is still named.
Note note_of_resultcases_without_load(const Survey& survey) {
    std::vector<std::string> names;
    for (const SurveyedCase& resultcase : survey.resultcases)
        if (resultcase.in_use && !resultcase.loaded && !(resultcase.selected && resultcase.combined))
            names.push_back(resultcase.name.str());
    return note_about(
        counted(static_cast<int>(names.size()), "resultcase in use has no load:", "resultcases in use have no load:"),
        lines_of_names(names));
}

Note note_of_missing_sums(const Survey& survey) {
    const std::set<std::string> unlocated = unlocated_assemblies();
    // Set from within the second condition, hence valid only after find_pairs has returned. They
    // are only ever switched on, so its second pass does no harm.
    bool typed = false, made = false; // where some are missing
    const ModelsByTopic missing = find_pairs(
        survey,
        [&](const SurveyedModel&, const SurveyedPair& pair) {
            // A pair is considered if it has its sum or lacks it. One that has no load and needs
            // none is neither, and stays out.
            const SurveyedCase& resultcase = survey.resultcases[pair.resultcase];
            return resultcase.selected && resultcase.combined && (pair.has_load() || pair.lacks_sum);
        },
        [&](const SurveyedModel& model, const SurveyedPair& pair) {
            (unlocated.contains(model.assembly) ? typed : made) |= pair.lacks_sum;
            return pair.lacks_sum;
        });
    std::vector<std::string> advice;
    // Both lines can appear together, when sums are missing in UNLOCATED assemblies and in others.
    if (made) advice.emplace_back("CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC makes them, or tells why not.");
    if (typed) advice.emplace_back("Type those of UNLOCATED assemblies.");
    return note_about(counted(missing.count(), "combined load is missing:", "combined loads are missing:"),
                      missing.lines_of_pairs(), advice);
}

Note note_of_models_without_load(const Survey& survey) {
    // With no resultcase selected there is no note, whatever loads the models have.
    if (std::ranges::none_of(survey.resultcases, &SurveyedCase::selected)) return {};
    const auto has_any = [&](const SurveyedPair& pair) {
        const SurveyedCase& resultcase = survey.resultcases[pair.resultcase];
        if (resultcase.selected && (pair.lacks_sum || pair.needs_no_load)) return true; // the former is named
        // A load under a known case counts even if that case is not selected, so a model loaded
        // only there is not named. A load in which nothing acts counts only if it has a result.
        return (resultcase.selected || resultcase.known) && pair.has_load() &&
               (pair.has_result || what_acts(pair) != Acting::nothing);
    };
    // A model without any pairs is named as well, because none_of is true for an empty list.
    NamedModels found;
    for (const SurveyedModel& model : survey.models)
        if (model.selected && model.checked)
            found.look_at(model.name, model.assembly, std::ranges::none_of(model.pairs, has_any));
    return note_about(
        counted(found.count(), "selected Capacity Model has no load:", "selected Capacity Models have no load:"),
        lines_of_names(found.names()));
}

Note note_of_parts_without_load(const Survey& survey) {
    // Models without any load are not considered here; note_of_models_without_load deals with
    // them. A model with a load in one case can be named for another case in which it has none.
    const ModelsByTopic found = find_pairs(
        survey, [](const SurveyedModel& model, const SurveyedPair&) { return has_any_load(model); },
        [](const SurveyedModel&, const SurveyedPair& pair) { return pair.lacks_force; });
    return note_about(counted(found.count(), "load is missing where its field has a typed force:",
                              "loads are missing where their field has a typed force:"),
                      found.lines_of_pairs(), {"Type it, or PLAT 0 where none acts."});
}

Note note_of_plates_without_pressure(const Survey& survey) {
    // The first condition asks for a selected case and not for a type of model: which models can
    // lack a pressure is settled by the flag in the survey.
    const ModelsByTopic found = find_pairs(
        survey,
        [&](const SurveyedModel&, const SurveyedPair& pair) { return survey.resultcases[pair.resultcase].selected; },
        [](const SurveyedModel&, const SurveyedPair& pair) { return pair.lacks_pressure; });
    return note_about(counted(found.count(), "plate would fail under a pressure that it lacks:",
                              "plates would fail under a pressure that they lack:"),
                      found.lines_of_pairs(), {"Give it to them, too; for combinations, in their parts."});
}

Note note_of_missing_bending(const Survey& survey) {
    // The flag is handed over as a pointer to member, so note_of_members serves this note and the
    // next two with the same search.
    return note_of_members(
        survey, &SurveyedPair::lacks_bending, "load lacks the bending of its pressure, and would fail with it:",
        "loads lack the bending of their pressure, and would fail with it:",
        {"Add it by CHANGE CAPACITY-MODEL ... MOMENT-CORRECTION SHAPE ENVELOPE,", "then make the loads again."});
}

Note note_of_moments_at_supports(const Survey& survey) {
    // Like the other notes on members, this covers pairs of any case in use, without asking
    // whether the case is selected.
    return note_of_members(
        survey, &SurveyedPair::fails_at_supports, "member under a pressure alone would fail at its supports:",
        "members under a pressure alone would fail at their supports:",
        {"Type the moments of the pressure, too (MBEND1, MBMID and MBEND2); for", "combinations, in their parts."});
}

Note note_of_first_stiffeners(const Survey& survey) {
    return note_of_members(
        survey, &SurveyedPair::needs_first_stiffener, "girder would fail with the smallest stiffener beside it:",
        "girders would fail with the smallest stiffener beside them:",
        {"The first one counts. CHANGE CAPACITY-MODEL gives a girder another", "STIFFENER-SECTION."});
}

Note note_of_loads_unlike_beside(const Survey& survey) {
    // A pair that has no load at all can still lack what acts beside it. Without the second half
    // of the first condition, find_pairs would drop it before asking whether to name it.
    const ModelsByTopic found = find_pairs(
        survey,
        [](const SurveyedModel&, const SurveyedPair& pair) { return pair.has_load() || pair.lacks_load_beside; },
        [](const SurveyedModel&, const SurveyedPair& pair) { return pair.lacks_load_beside; });
    return note_about(counted(found.count(), "load lacks what acts beside it, and would fail with it:",
                              "loads lack what acts beside them, and would fail with it:"),
                      found.lines_of_pairs(),
                      {"Parts side by side have the same stresses and pressure: type what is",
                       "missing; for combinations, in their parts."});
}

Note note_of_missed_phases(const Survey& survey) {
    // The copies keep the order of the survey, so the index in a pair fits both lists. The survey
    // itself stays as it is.
    std::vector<ResultCase> resultcases(survey.resultcases.begin(), survey.resultcases.end());
    // All selections are cleared, then given back to cases in which a selected model has a load
    // that was not typed. A selected case with typed loads only thus stays cleared. The survey's
    // own value is put back, not true, so a case that was not selected does not become so.
    for (ResultCase& resultcase : resultcases) resultcase.selected = false;
    for (const SurveyedModel& model : survey.models)
        for (const SurveyedPair& pair : model.pairs)
            if (model.selected && pair.has_load() && !pair.typed)
                resultcases[pair.resultcase].selected = survey.resultcases[pair.resultcase].selected;
    // Calls the function of the same name that takes a list of resultcases, not this one again.
    return note_of_missed_phases(resultcases);
}

Note note_of_small_sums(const Survey& survey) {
    // Only typed loads are considered, so those made from their parts are not handed on even as
    // misses.
    const ModelsByTopic found =
        find_pairs(survey, is_typed, [](const SurveyedModel&, const SurveyedPair& pair) { return pair.less_than_sum; });
    return note_about(counted(found.count(), "typed load is less than the sum that it stands for:",
                              "typed loads are less than the sums that they stand for:"),
                      found.lines_of_pairs(),
                      {"Loads typed for combinations do not follow their parts: type them anew."});
}

Note note_of_forces_at_one_edge(const Survey& survey) {
    const ModelsByTopic found =
        find_pairs(survey, is_typed, [](const SurveyedModel&, const SurveyedPair& pair) { return pair.at_one_edge; });
    return note_about(counted(found.count(), "typed load has a force at one of two edges alone:",
                              "typed loads have a force at one of two edges alone:"),
                      found.lines_of_pairs(), {both_edges_have_forces});
}

Note note_of_forgotten_sections(const Survey& survey) {
    // Plates and panels are left out even when their loads are typed, as the advice is about the
    // section of a single member.
    const ModelsByTopic found = find_pairs(
        survey,
        [](const SurveyedModel& model, const SurveyedPair& pair) { return pair.typed && is_member(model.type); },
        [](const SurveyedModel&, const SurveyedPair& pair) { return pair.too_small; });
    // The advice is the inverse of the factor in CCPREP. With t = 10 mm, A = 2000 mm² and s = 800
    // mm, t + A / s is 12.5 mm: a stress of 100 N/mm² needs 1250 N/mm, while the plate alone would
    // give 1000.
    return note_about(
        counted(found.count(), "typed force along a member lacks the share of its section:",
                "typed forces along members lack the share of their section:"),
        found.lines_of_pairs(),
        {"Type the stress of the plates times (t + A / s), with the area of", "the section and its spacing."});
}

Note note_of_missing_results(const Survey& survey) {
    // Set while the pairs are searched, so it can be read only after find_pairs has returned.
    bool pressure_alone = false; // on a plate
    const ModelsByTopic missing = find_pairs(
        survey,
        [&](const SurveyedModel&, const SurveyedPair& pair) {
            // Pairs with a result are considered as well; the second condition tells them apart.
            const SurveyedCase& resultcase = survey.resultcases[pair.resultcase];
            return resultcase.selected && resultcase.known && pair.has_load();
        },
        [&](const SurveyedModel& model, const SurveyedPair& pair) {
            // This settles two cases at once: a pair with a result is not missing, and a model
            // other than a plate without one is. Only plates without a result go on.
            if (pair.has_result || model.type != ModelType::PLT) return !pair.has_result;
            const Acting most = what_acts(pair);
            pressure_alone = pressure_alone || most == Acting::pressure;
            // A plate on which nothing acts is not reported. One under pressure alone is, and has
            // also set the flag for the advice.
            return most != Acting::nothing;
        });
    const std::string no_result = std::string(" no ") + survey.code.name + " result.";
    std::vector<std::string> lines = missing.lines_of_pairs();
    // The heading would otherwise turn an empty list into one with a line.
    if (!lines.empty()) lines.insert(lines.begin(), "New or changed since the last RUN, or refused by it:");
    std::vector<std::string> advice;
    // The flag is set under any code, but the advice is given for NPD only.
    if (pressure_alone && std::string_view(survey.code.name) == "NPD")
        advice = {"NPD does not check plates under pressure alone:", "type FX1 -1 FX2 -1 with it."};
    return note_about(counted(missing.count(), "selected load has" + no_result, "selected loads have" + no_result),
                      lines, advice);
}

} // namespace quav
