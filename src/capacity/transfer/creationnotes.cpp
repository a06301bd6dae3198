/*
 * Collects what became of the loads of many assemblies and prints it once as notes. Results come
 * in through add, one call for the models of one assembly in one combination; it sorts them by
 * obstacle and by part that nothing was typed for, while the caller fills the public lists itself.
 * The call of tell changes nothing in the object and belongs after the last add, since it prints
 * the totals gathered until then.
 */
#include "capacity/transfer/creationnotes.h"

#include "capacity/transfer/outdated.h"
#include "services/output/messages.h"

#include <algorithm>
#include <set>
#include <utility>

namespace quav {

// A combination of kind 0 is named as soon as one part is of a kind other than 0; one of kind 1
// needs a part of kind 0 beside it. Parts that are not among the resultcases count for neither.
Note note_of_missed_phases(std::span<const ResultCase> resultcases) {
    const auto has_part = [&](const ResultCase& combination, bool wave) {
        return std::ranges::any_of(combination.parts, [&](const ResultCase::Part& part) {
            const ResultCase* found = find_resultcase(part.name, resultcases);
            return found != nullptr && (found->kind != 0) == wave;
        });
    };
    NamedCount missed;
    for (const ResultCase& r : resultcases)
        if (r.selected && r.combined && r.kind < 2 && has_part(r, true) && (r.kind == 0 || has_part(r, false)))
            missed.add(r.name.str());
    return note_about("These combinations may miss the worst phase angle of waves:", missed.lines(),
                      {"   Hint: create them as resultcases of type SCAN."});
}

void CreationNotes::add(const ResultCase& combination, TextIn assembly, std::span<const CombinationResult> results) {
    // Both sets must be complete before the second loop, which holds each model against every
    // reason and lacking part of the whole assembly.
    std::set<std::string> reasons;
    std::set<std::string> untyped;
    for (const CombinationResult& result : results) {
        reasons.insert(result.obstacles.begin(), result.obstacles.end());
        // Counts models, not reasons: a load with two obstacles adds one.
        if (!result.obstacles.empty()) ++failed_;
        if (!result.made) continue;
        any_made_ = true;
        for (const Text<8>& resultcase : result.untyped) untyped.insert(resultcase.str());
    }
    for (const CombinationResult& result : results) {
        const auto look = [&](ModelsByTopic& models, const std::string& topic, bool meant) {
            models.look_at(topic, result.model, assembly.str(), meant);
        };
        // A model that was neither made nor hindered had nothing to sum, and is left out of the
        // comparison.
        if (!result.made && result.obstacles.empty()) continue;
        // Models without the reason are shown too, with false, so that an assembly is named as a
        // whole only where it applies throughout.
        for (const std::string& reason : reasons)
            look(failures_[reason], combination.name.str(), std::ranges::count(result.obstacles, reason) > 0);
        // What a sum lacks matters only where there is a sum.
        if (!result.made) continue;
        for (const std::string& lacking : untyped)
            look(untyped_, lacking, std::ranges::count(result.untyped, lacking) > 0);
    }
}

void CreationNotes::tell(std::span<const ResultCase> resultcases) const {
    // A ship has hundreds of assemblies. Who mends the first ones is told of the others.
    constexpr std::size_t few_lines = 5;
    const auto lines_of_some = [](const std::vector<std::string>& assemblies) {
        return lines_of_names(assemblies, "", few_lines);
    };
    inform(lines_of_names(unlocated, "UNLOCATED, their loads are typed", 1));
    inform(lines_of_names(plating_alone, "Typed members, with the force of the plating alone", 1));
    // Each reason is followed by its own lines of names; the map keeps the reasons in alphabetical
    // order.
    std::vector<std::string> failures;
    for (const auto& [reason, models] : failures_) {
        failures.push_back(reason);
        std::ranges::move(models.lines(few_lines), std::back_inserter(failures));
    }
    const bool needs_file =
        std::ranges::any_of(resultcases, [](const ResultCase& r) { return r.selected && r.is_on_file(); });
    // An unreadable file weighs more when a selected resultcase has its stresses there.
    warn(about_file, needs_file ? severity_refused + 1 : 1);
    // Notes on the quality of loads are pointless when no load was made.
    if (any_made_) warn(note_of_missed_phases(resultcases));
    warn(note_about("Corner nodes of these assemblies lie elsewhere in the results file:", lines_of_some(moved_corners),
                    {"They get the loads of the place where they were made."}));
    warn(note_about("Combinations lack a part where nothing is typed for it:", untyped_.lines(few_lines),
                    {"Type PLAT 0 where it does not act."}));
    if (any_made_) warn(note_of_former_loads());
    if (any_made_) warn(note_of_former_resultcases());
    warn(note_about("Typed members stand where the mesh has some:", lines_of_some(typed_members),
                    {"Their loads lack its bending moments, and the forces of webs of shells."}));
    warn(note_about("Members of these assemblies have a flange as wide as the plating:", lines_of_some(on_next_deck),
                    {"Is it the next deck? Their usage factors say nothing then."}));
    warn(note_about("Members do not bend in the analysis under the pressure on them:", lines_of_some(too_coarse),
                    {"A correction adds its moments, as for the first of them:",
                     "CHANGE CAPACITY-MODEL " + coarse_members + " MOMENT-CORRECTION SHAPE ENVELOPE"}));
    warn(note_about("Loads made by hand were replaced by computed ones:", made_by_hand.lines(few_lines),
                    {"Give them again, and select the combinations alone before the next CREATE LOAD."}));
    warn(note_about("No elements of the current scope lie at the edges of these assemblies:",
                    lines_of_some(beside_mesh), {"They get no loads from stresses."}),
         2);
    warn(note_of_other_assemblies(of_other_file, "and get no loads"), 2);
    // Stays last, so that the failures end the output.
    warn(note_about(counted(failed_, "combined load", "combined loads") + " COULD NOT BE CREATED.", failures), 2);
}

} // namespace quav
