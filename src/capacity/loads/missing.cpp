/*
 * Compares the selected capacity models and resultcases with the pairs stored in table CML and
 * turns the gaps into notes. One note function walks the selected models of a code and sorts what
 * it finds into missing sums and models without any load, so that a model with a missing sum is
 * not reported twice. The other starts from the resultcases and searches all models, whether
 * selected or not. Both only read the tables, through the two groups of named fields, and can be
 * called in either order.
 */
#include "capacity/loads/missing.h"

#include "model/combinations.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <algorithm>
#include <span>
#include <string>

namespace quav {
namespace {

struct {
    NamedField name{"BCM.NAME"};
    NamedField type{"BCM.TYP"};
    NamedField selected{"BCM.TAG"};
    NamedField assembly{"BCM.CMA"};
    NamedField assembly_name{"CMA.NAME"};
    NamedField location{"CMA.LOC"};
} models;

struct {
    NamedField name{"RES.NAME"};
    NamedField selected{"RES.TAG"};
    NamedField basic_cases{"RES.CNB"};
    NamedField basic_names{"RES.CNM"};
} cases;

/// Whether a model has loads that a combination adds up, also through another one.
/// @param before  the resultcases that stand before the combination
bool has_loads_of_parts(TextIn model, const ResultCase& combination, std::span<const ResultCase> before) {
    // Answers at the first part that brings a load. A part without a load of its own may be a
    // combination itself, so the search goes on into its parts. Each level looks only among the
    // resultcases before the one it is in, which keeps a combination from reaching itself.
    return std::ranges::any_of(combination.parts, [&](const ResultCase::Part& part) {
        if (part.factor == 0) return false;
        if (has_pair("CML", model, part.name)) return true;
        const ResultCase* inner = find_resultcase(part.name, before);
        return inner != nullptr && has_loads_of_parts(model, *inner, those_before(*inner, before));
    });
}

/// The selected resultcases and those that selected combinations take up, each once.
std::vector<Text<8>> resultcases_in_use() {
    // The names keep the order in which they are first met. Parts are taken one level deep: a
    // combination inside a selected combination is added by name, but its own parts only if it is
    // selected too.
    std::vector<Text<8>> names;
    const auto add = [&names](const Text<8>& name) {
        if (std::ranges::find(names, name) == names.end()) names.push_back(name);
    };
    for (const int record : cases.name.records()) {
        if (cases.selected.integer(record) != 1) continue;
        add(cases.name.text<8>(record));
        // A number of basic cases above 0 is what marks a combination; other resultcases have no
        // parts to add.
        if (cases.basic_cases.integer(record) > 0) std::ranges::for_each(cases.basic_names.texts<8>(record), add);
    }
    return names;
}

} // namespace

std::vector<Note> notes_of_missing_loads(const DesignCode& code) {
    const std::vector<ResultCase> resultcases = all_resultcases();
    const bool any_selected = std::ranges::any_of(resultcases, &ResultCase::selected);
    NamedModels unloaded;
    ModelsByTopic combined;
    bool some_typed = false; // those of UNLOCATED assemblies
    bool some_made = false;
    for (const int record : models.selected.records()) {
        if (models.selected.integer(record) != 1 || !code.checks(model_type(models.type.text<3>(record)))) continue;
        const Text<16> model = models.name.text<16>(record);
        const Text<8> assembly = models.assembly.text<8>(record);
        // With no resultcase selected, every model would seem unloaded. Starting from true keeps
        // them all out of that note.
        bool told = !any_selected;
        for (const ResultCase& resultcase : resultcases) {
            if (!resultcase.selected) continue;
            const bool loaded = has_pair("CML", model, resultcase.name);
            // The parts are searched only when the model has no load in the combination itself. If
            // the parts have none either, there is nothing to add up and no sum is missing.
            const bool lacks_sum = !loaded && resultcase.combined &&
                                   has_loads_of_parts(model, resultcase, those_before(resultcase, resultcases));
            // One load or one missing sum in any selected resultcase is enough to keep the model
            // out of the second note.
            told = told || loaded || lacks_sum;
            // Pairs that have their load are passed on too, with false as the last argument, so
            // the collection sees complete pairs beside the missing ones.
            if (resultcase.combined && (loaded || lacks_sum))
                combined.look_at(resultcase.name.str(), model.str(), assembly.str(), lacks_sum);
            if (!lacks_sum) continue;
            const int assembly_record = models.assembly_name.find(assembly);
            // An assembly that is not found counts as one whose loads can be made, so it leads to
            // the CREATE hint. The test for -1 must come first, as the location is read from that
            // record.
            const bool typed = assembly_record != -1 && models.location.text<16>(assembly_record) == "UNLOCATED";
            some_typed = some_typed || typed;
            some_made = some_made || !typed;
        }
        unloaded.look_at(model.str(), assembly.str(), !told);
    }
    std::vector<std::string> hints;
    if (some_made) hints.emplace_back("CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC makes them, or tells why not.");
    if (some_typed) hints.emplace_back("Type those of UNLOCATED assemblies.");
    return {note_about(counted(combined.count(), "combined load is missing:", "combined loads are missing:"),
                       combined.lines_of_pairs(), hints),
            note_about(counted(unloaded.count(),
                               "selected Capacity Model has no load:", "selected Capacity Models have no load:"),
                       lines_of_names(unloaded.names()))};
}

Note note_of_resultcases_without_load() {
    const std::vector<Text<8>> in_use = resultcases_in_use();
    const std::vector<int> all_models = models.name.records();
    // These are left out of the note though they are in use. A name taken from a combination's
    // list may have no record of its own, hence the test for -1 before the fields are read.
    const auto is_selected_combination = [](const Text<8>& resultcase) {
        const int record = cases.name.find(resultcase);
        return record != -1 && cases.selected.integer(record) == 1 && cases.basic_cases.integer(record) > 0;
    };
    NamedCount missing;
    for (const Text<8>& resultcase : in_use)
        if (!is_selected_combination(resultcase) && std::ranges::none_of(all_models, [&](int record) {
                return has_pair("CML", models.name.text<16>(record), resultcase);
            }))
            missing.add(resultcase.str());
    return missing.note("resultcase in use has no load:", "resultcases in use have no load:");
}

} // namespace quav
