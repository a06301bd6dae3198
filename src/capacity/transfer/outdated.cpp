#include "capacity/transfer/outdated.h"

#include "capacity/assemblies/assembly.h"
#include "femodel/mesh.h"
#include "femodel/resultsfile.h"
#include "model/assemblylists.h"
#include "model/combinations.h"
#include "model/designcodes.h"
#include "model/modelload.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/output/messages.h"

#include <algorithm>
#include <functional>
#include <initializer_list>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

namespace quav {
namespace {

// CMA.LOAD where nothing was found in the model: 0, or 1 when the assembly has loads. Earlier versions kept these for
// all, and -1 when the model had been replaced.
constexpr int replaced_model = -1;
constexpr int typed_load = 1;
constexpr int unknown_load = -1; ///< 0 in databases of earlier versions

struct : AssemblyFields {
    NamedField location{"CMA.LOC"};
    NamedField corner_nodes{"CMA.LOC.NOD"};
    NamedField file{"CMA.LOAD"};
    NamedField parent{"BCM.CMA"};
    NamedField model{"BCM.NAME"};
    NamedField type{"BCM.TYP"};
    NamedField selected{"BCM.TAG"};
    NamedField plating{"BCM.CRN"};
    NamedField load_updates{"CML.UPD"};
} fields;

float height_of_members(int assembly) {
    float height = 0;
    for (MemberLists* const members : {&fields.girders, &fields.stiffeners})
        for (const MemberSection& section : members->section.read(assembly))
            height = std::max(height, section.hw + section.tf);
    return height;
}

FieldPlace place_of(int assembly) {
    return {corners_from(fields.corners.reals(assembly)), height_of_members(assembly)};
}

/// Whether members, thicknesses or materials were found in the finite-element model.
bool was_found(int assembly) {
    const auto is_known = [](const MaterialReference& reference) { return reference[0] > 0; };
    for (MemberLists* const members : {&fields.girders, &fields.stiffeners}) {
        if (std::ranges::any_of(members->moment.read(assembly), [](const auto& moment) { return moment[0] > 0; }))
            return true;
        if (std::ranges::any_of(members->material.reference.read(assembly), is_known)) return true;
    }
    return std::ranges::any_of(fields.plates.material.reference.read(assembly), is_known);
}

/// Whether the nodes that the user gave as corners lie elsewhere now.
bool have_corners_moved(int assembly) {
    if (fields.location.text<16>(assembly) != "NODES") return false;
    const Mesh& mesh = current_mesh();
    const std::vector<int> nodes = fields.corner_nodes.integers(assembly);
    const Corners corners = corners_from(fields.corners.reals(assembly));
    const float tolerance = 1e-4F * distance(corners[0], corners[2]);
    for (std::size_t i = 0; i < corners.size() && 2 * i + 1 < nodes.size(); ++i) {
        const int superelement = mesh.find_superelement(nodes[2 * i]);
        const int node = superelement == -1 ? -1 : mesh.find_node(superelement, nodes[2 * i + 1]);
        if (node == -1 || distance(mesh.node(node).at, corners[i]) > tolerance) return true;
    }
    return false;
}

bool is_outdated(int assembly) {
    if (!was_found(assembly)) return have_corners_moved(assembly);
    const int held = fields.file.integer(assembly);
    return held == replaced_model || (is_file_number(held) && held != number_of_elements(place_of(assembly)));
}

struct ComparedModel {
    int record = 0;
    Text<16> name;
    bool wanted = false;    ///< selected, and the design code checks it
    std::vector<int> now{}; ///< for each resultcase the first value of CML.UPD; 0: the model has no such load
};

/// The loads of an assembly beside those that the open results file would give.
struct ComparedAssembly {
    std::string name;
    LoadOrigins origins;
    bool found_in_mesh = false;
    std::vector<ComparedModel> models;
    bool any_old = false;      ///< some are those of another file
    bool any_computed = false; ///< some come from stresses
    bool any_typed = false;
    bool any_missing = false; ///< a selected model has none in a selected resultcase of the file
    std::set<std::string> old_elsewhere, missing_elsewhere; ///< resultcases that are not selected, with such loads
};

/// Compares loads with those that the open results file would give.
class LoadComparison {
public:
    explicit LoadComparison(std::span<const ResultCase> resultcases) : resultcases_(resultcases) {
        for (const ResultCase& r : resultcases) positions_.emplace(r.name.str(), positions_.size());
    }

    void add(int assembly, std::span<const int> models) {
        ComparedAssembly& added = assemblies_.emplace_back(fields.name.text<8>(assembly).str(), LoadOrigins(assembly),
                                                           was_found(assembly), std::vector<ComparedModel>());
        for (const int model : models)
            added.models.push_back({model, fields.model.text<16>(model),
                                    fields.selected.integer(model) == 1 && code_ != nullptr &&
                                        code_->checks(model_type(fields.type.text<3>(model)))});
    }

    /// Resultcase by resultcase, as they stand on the file; parts stand before what contains them.
    /// @param taken_over  raised when a load was unknown
    const std::vector<ComparedAssembly>& compare(bool& taken_over) {
        for (const ResultCase& resultcase : resultcases_)
            for (ComparedAssembly& assembly : assemblies_)
                for (ComparedModel& model : assembly.models)
                    model.now.push_back(compare(resultcase, assembly, model, taken_over));
        return assemblies_;
    }

private:
    /// Answers what the model's load is now.
    int compare(const ResultCase& resultcase, ComparedAssembly& loads, const ComparedModel& model, bool& taken_over) {
        int record = -1;
        FNDPAR("CML", model.name, resultcase.name, record);
        if (record == -1) {
            if (!model.wanted || !resultcase.is_on_file()) return 0;
            loads.any_missing = loads.any_missing || resultcase.selected;
            if (!resultcase.selected) loads.missing_elsewhere.insert(resultcase.name.str());
            return 0;
        }
        std::vector<int> updates = fields.load_updates.integers(record);
        updates.resize(2);
        const int held = updates[0];
        loads.any_typed = loads.any_typed || held >= typed_load;
        if (held >= typed_load) return held;
        loads.any_computed = loads.any_computed || resultcase.is_on_file();
        const int expected = resultcase.combined       ? sum_of_parts(resultcase, model.now)
                             : resultcase.is_on_file() ? loads.origins.of(model.record, resultcase.number)
                                                       : 0;
        if (expected == 0) return held == 0 ? unknown_load : held;
        if (held == expected) return expected;
        if (is_file_number(-held)) {
            loads.any_old = loads.any_old || resultcase.selected;
            if (!resultcase.selected) loads.old_elsewhere.insert(resultcase.name.str());
            return expected;
        }
        updates[0] = expected;
        fields.load_updates.put(record, updates);
        taken_over = true;
        return expected;
    }

    int sum_of_parts(const ResultCase& combination, std::span<const int> now) const {
        std::vector<NumberedPart> parts;
        for (const ResultCase::Part& part : combination.parts) {
            const auto position = positions_.find(part.name.str());
            if (position != positions_.end() && position->second < now.size() && now[position->second] != 0)
                parts.push_back({now[position->second], part.factor, part.phase});
        }
        return origin_of_combination(parts);
    }

    std::span<const ResultCase> resultcases_;
    std::map<std::string, std::size_t> positions_;
    std::vector<ComparedAssembly> assemblies_;
    const DesignCode* code_ = find_design_code(design_code());
};

struct Outdated {
    std::vector<std::string> assemblies;
    std::vector<std::string> old_loads;     ///< of these assemblies
    std::vector<std::string> missing_loads; ///< these assemblies lack some
    std::set<std::string> elsewhere;        ///< resultcases that are not selected, with old or missing loads
    bool taken_over = false; ///< some came from an earlier version, and are taken for those of the open file

    Note note_of_earlier_version() const {
        if (!taken_over) return {};
        return {"Assemblies and loads of an earlier version are taken for", "those of the open results file.",
                "If the analysis has been run since, make them again."};
    }
};
Outdated compare_with_file() {
    Outdated found;
    if (!results_file_open()) return found;
    const std::vector<ResultCase> resultcases = all_resultcases();
    std::map<std::string, std::vector<int>> models;
    for (const int record : fields.parent.records()) models[fields.parent.text<8>(record).str()].push_back(record);
    LoadComparison comparison(resultcases);
    for (const int assembly : fields.name.records()) {
        if (fields.location.text<16>(assembly) == "UNLOCATED") continue;
        const Text<8> name = fields.name.text<8>(assembly);
        const int held = fields.file.integer(assembly);
        if (was_found(assembly) && held != replaced_model && !is_file_number(held)) {
            keep_file_of_assembly(assembly);
            found.taken_over = true;
        }
        if (is_outdated(assembly)) {
            found.assemblies.push_back(name.str());
            continue;
        }
        comparison.add(assembly, models[name.str()]);
    }
    for (const ComparedAssembly& loads : comparison.compare(found.taken_over)) {
        // Without any load its models are named elsewhere. Who types members and loads may want no others.
        const bool wants_loads = loads.any_computed || (loads.any_typed && loads.found_in_mesh);
        if (loads.any_old)
            found.old_loads.push_back(loads.name);
        else if (wants_loads && loads.any_missing) // it has no verdict there
            found.missing_loads.push_back(loads.name);
        found.elsewhere.insert(loads.old_elsewhere.begin(), loads.old_elsewhere.end());
        if (wants_loads) found.elsewhere.insert(loads.missing_elsewhere.begin(), loads.missing_elsewhere.end());
    }
    return found;
}

bool has_computed_load(TextIn model, TextIn resultcase) {
    int record = -1;
    FNDPAR("CML", model, resultcase, record);
    return record != -1 && !ModelLoad::read_values(record).is_typed();
}

} // namespace

Note note_of_outdated_loads() {
    std::vector<Note> found = notes_about_results_file();
    found.push_back(note_of_former_loads());
    found.push_back(note_of_former_resultcases());
    Note all;
    for (const Note& note : found) all.insert(all.end(), note.begin(), note.end());
    return all;
}

void keep_file_of_assembly(int assembly) {
    if (was_found(assembly)) fields.file.put(assembly, number_of_elements(place_of(assembly)));
}

FileMatch match_with_file(int assembly) {
    if (!is_outdated(assembly)) return FileMatch::same;
    return was_found(assembly) ? FileMatch::other : FileMatch::moved_corners;
}

LoadOrigins::LoadOrigins(int assembly) : height_(height_of_members(assembly)) {}

int LoadOrigins::of(int model, int resultcase) const {
    return -number_of_stresses({corners_from(fields.plating.reals(model)), height_}, resultcase);
}

int origin_of_combination(std::span<const NumberedPart> parts) {
    std::vector<NumberedPart> known(parts.begin(), parts.end());
    for (NumberedPart& part : known) {
        if (part.number < typed_load && !is_file_number(-part.number)) return 0;
        part.number = std::min(part.number, typed_load); // however often it was changed
    }
    return -number_of_sum(known);
}

Note take_over_unknown() {
    return compare_with_file().note_of_earlier_version();
}

Note note_of_other_assemblies(const std::vector<std::string>& names, TextIn consequence) {
    const std::string heading = "These assemblies are not those of the open results file";
    Note note = note_about(heading + ":", lines_of_names(names),
                           {"Their part of the model changed, or its elements have other numbers.",
                            "They keep plates, members and loads of another one. Take their own",
                            "file with CHANGE VQN-DIRECT-ACCESS, or delete the assemblies and create", "them again."});
    if (note.empty() || consequence.blank()) return note;
    note.front() = heading + ",";
    note.insert(note.begin() + 1, consequence.str() + ":");
    return note;
}

std::vector<Note> notes_about_results_file(std::set<std::string>* unselected) {
    std::vector<Note> notes;
    if (!follow_results_file(false))
        notes.push_back({"The results file cannot be read. Nothing tells whether loads",
                         "and their results are those of the last analysis."});
    const Outdated found = compare_with_file();
    if (unselected != nullptr) *unselected = found.elsewhere;
    notes.push_back(found.note_of_earlier_version());
    notes.push_back(note_of_other_assemblies(found.assemblies));
    notes.push_back(
        note_about("These assemblies' loads are not those of the open results file:", lines_of_names(found.old_loads),
                   {"Make them again with CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC; those of",
                    "combinations while all their parts are selected."}));
    notes.push_back(
        note_about("These assemblies lack loads of the open results file:", lines_of_names(found.missing_loads),
                   {"CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC makes them, or tells why not."}));
    return notes;
}

Note note_of_former_loads() {
    static NamedField models("BCM.NAME");
    const std::vector<ResultCase> resultcases = all_resultcases();
    std::map<std::string, std::vector<std::string>> found; // combinations, each with its parts
    for (const ResultCase& former : resultcases) {
        if (!former.is_former()) continue;
        for (const Text<8>& combination : combinations_with(former.name, resultcases)) {
            if (!find_resultcase(combination, resultcases)->selected) continue;
            if (std::ranges::any_of(models.records(), [&](int record) {
                    const Text<16> model = models.text<16>(record);
                    return has_computed_load(model, combination) && has_computed_load(model, former.name);
                }))
                found[combination.str()].push_back(former.name.str());
        }
    }
    if (found.empty()) return {};
    Note note{"These combinations contain loads of a former results file:"};
    for (const auto& [combination, parts] : found)
        std::ranges::move(lines_of_names(parts, combination), std::back_inserter(note));
    note.emplace_back("If a new analysis replaced them, create another combination.");
    return note;
}

Note note_of_former_resultcases() {
    static NamedField models("BCM.NAME");
    std::vector<std::string> found;
    for (const ResultCase& resultcase : all_resultcases())
        if (resultcase.selected && resultcase.is_former() && std::ranges::any_of(models.records(), [&](int record) {
                return has_computed_load(models.text<16>(record), resultcase.name);
            }))
            found.push_back(resultcase.name.str());
    return note_about("These resultcases contain loads of a former results file:", lines_of_names(found),
                      {"If a new analysis replaced them, switch them off with SELECT RESULTCASE."});
}

} // namespace quav
