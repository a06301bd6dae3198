#include "capacity/transfer/outdated.h"

#include "capacity/assemblies/assembly.h"
#include "femodel/resultsfile.h"
#include "model/assemblylists.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <algorithm>
#include <map>
#include <utility>

namespace quav {
namespace {

// CMA.LOAD where nothing was found in the model: 0, or 1 when the assembly has loads.
constexpr int first_number = 2;

struct : AssemblyFields {
    NamedField file{"CMA.LOAD"};
    NamedField parent{"BCM.CMA"};
    NamedField model{"BCM.NAME"};
    NamedField selected{"BCM.TAG"};
} fields;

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

/// Compares the loads of models with what they would be made of now.
class LoadComparison {
public:
    explicit LoadComparison(const std::vector<ResultCase>& resultcases) : cases_(resultcases.size()) {
        for (std::size_t i = resultcases.size(); i-- > 0;) { // sums before their parts
            Case& c = cases_[i];
            c.resultcase = &resultcases[i];
            c.counts = c.counts || (c.resultcase->selected && (c.resultcase->combined || results_file_open()));
            for (const ResultCase::Part& part : c.resultcase->parts) {
                const ResultCase* const found = find_resultcase(part.name, resultcases);
                if (found == nullptr || part.factor == 0) continue;
                c.parts.emplace_back(&part, found - resultcases.data());
                Case& summed = cases_[c.parts.back().second];
                summed.counts = summed.counts || c.counts;
            }
        }
    }

    /// Looks at all models of an assembly.
    void look_at(int assembly, const std::vector<int>& models) {
        field_ = field_of(assembly);
        std::vector<std::pair<std::string, std::vector<Load>>> found;
        for (const int record : models) {
            const Text<16> model = fields.model.text<16>(record);
            std::vector<Load> loads;
            for (const Case& c : cases_) loads.push_back(c.counts ? compare(model, c, loads) : Load());
            found.emplace_back(model.str(), std::move(loads));
        }
        const std::string name = fields.name.text<8>(assembly).str();
        for (std::size_t i = 0; i < cases_.size(); ++i) {
            const ResultCase& resultcase = *cases_[i].resultcase;
            const auto is_outdated = [i](const auto& f) { return f.second[i].outdated; };
            if (!resultcase.selected || std::ranges::none_of(found, is_outdated)) continue;
            for (const auto& [model, loads] : found)
                if (loads[i].exists) outdated_.look_at(resultcase.name.str(), model, name, loads[i].outdated);
        }
    }
    std::vector<std::string> lines() const { return outdated_.lines(); }

private:
    struct Case {
        const ResultCase* resultcase = nullptr;
        bool counts = false; ///< it is selected and can be out of date, or it is part of such a sum
        std::vector<std::pair<const ResultCase::Part*, std::size_t>> parts; ///< with their places among the cases
    };
    struct Load {
        bool exists = false;
        bool outdated = false;
        std::uint64_t values = 0;
    };

    /// @param before  the model's loads in the cases that stand before
    Load compare(TextIn model, const Case& c, const std::vector<Load>& before) const {
        int record = -1;
        FNDPAR("CML", model, c.resultcase->name, record);
        if (record == -1) return {};
        const ModelLoad load = ModelLoad::read_values(record);
        Load found{true, false, digest_of(load)};
        if (load.is_typed()) return found;
        if (c.resultcase->combined) {
            std::vector<NumberedPart> parts;
            for (const auto& [part, place] : c.parts) {
                if (place >= before.size() || !before[place].exists) continue;
                parts.push_back({part, before[place].values});
                found.outdated = found.outdated || before[place].outdated;
            }
            found.outdated = found.outdated || load.updates[0] != origin_of_sum(parts);
        } else if (results_file_open()) {
            found.outdated =
                c.resultcase->is_former() || load.updates[0] != origin_of_stresses(field_, c.resultcase->number);
        }
        return found;
    }

    std::vector<Case> cases_;
    FieldPlace field_; ///< of the assembly
    ModelsByTopic outdated_;
};

} // namespace

Note note_of_outdated_loads() {
    follow_results_file(false);
    std::map<std::string, std::vector<int>> models; // selected, by assembly
    for (const int record : fields.parent.records())
        if (fields.selected.integer(record) == 1) models[fields.parent.text<8>(record).str()].push_back(record);
    const std::vector<ResultCase> resultcases = all_resultcases();
    LoadComparison loads(resultcases);
    std::vector<std::string> others;
    for (const int assembly : fields.name.records()) {
        const auto own = models.find(fields.name.text<8>(assembly).str());
        if (own == models.end()) continue;
        if (is_of_other_file(assembly))
            others.push_back(own->first);
        else
            loads.look_at(assembly, own->second);
    }
    Note note = note_about("These loads are out of date:", loads.lines(),
                           {"CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC makes them anew, typed ones too:",
                            "select the combinations alone for it to keep those."});
    const Note of_assemblies = note_of_other_assemblies(others);
    note.insert(note.end(), of_assemblies.begin(), of_assemblies.end());
    return note;
}

void keep_file_of_assembly(int assembly) {
    if (was_found(assembly)) fields.file.put(assembly, number_of_elements(field_of(assembly)));
}

bool is_of_other_file(int assembly) {
    const int held = fields.file.integer(assembly);
    return held >= first_number && results_file_open() && held != number_of_elements(field_of(assembly));
}

Note note_of_other_assemblies(const std::vector<std::string>& names) {
    return note_about("These assemblies are not those of the open results file:", lines_of_names(names),
                      {"They get no new loads. Delete the assemblies and create them again, or",
                       "take their own file with CHANGE VQN-DIRECT-ACCESS."});
}

int origin_of_stresses(const FieldPlace& field, int resultcase) {
    return -number_of_results(field, resultcase);
}

FieldPlace field_of(int assembly) {
    float height = 0;
    for (MemberLists* const members : {&fields.girders, &fields.stiffeners})
        for (const MemberSection& section : members->section.read(assembly))
            height = std::max(height, section.hw + section.tf);
    return {corners_from(fields.corners.reals(assembly)), height};
}

std::uint64_t digest_of(const ModelLoad& load) {
    Digest digest;
    digest.add(std::min(load.updates[0], 1)); // typed, however often it was changed
    for (std::size_t c = 0; c < load_component_count; ++c) {
        digest.add(load.given[c] ? 1 : 0);
        for (const ModelLoad::Part& part : load.parts) digest.add(part.values[c]);
    }
    return digest.value();
}

int origin_of_sum(std::span<const NumberedPart> parts) {
    Digest digest;
    for (const auto& [part, values] : parts) {
        digest.add(part->factor);
        digest.add(part->phase);
        digest.add(values);
    }
    return -number_of(digest);
}

} // namespace quav
