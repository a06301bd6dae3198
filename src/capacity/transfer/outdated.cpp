/*
 * Judges whether stored loads still match the results or the other loads they were made from.
 * note_of_outdated_loads gathers the selected models by assembly, sets aside assemblies of another
 * results file, and lets one ComparedLoads per model look at the selected resultcases. A sum there
 * asks for its parts first, and their digests go into the number compared with its stored origin.
 * Stored and recomputed numbers must therefore come from the same calculation.
 */
#include "capacity/transfer/outdated.h"

#include "capacity/assemblies/assembly.h"
#include "capacity/transfer/combination.h"
#include "femodel/resultsfile.h"
#include "model/assemblylists.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <set>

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

/// The loads of a model beside what they would be made of now.
class ComparedLoads {
public:
    struct Load {
        bool exists = false;
        bool outdated = false;
        std::uint64_t values = 0;
    };

    /// @param lacked  gets the resultcases that the open file lacks, of which there are loads or sums out of date
    ComparedLoads(TextIn model, const FieldPlace& field, std::span<const ResultCase> resultcases,
                  std::set<const ResultCase*>& lacked)
        : model_(model), field_(field), resultcases_(resultcases), lacked_(lacked) {}

    // Works out each resultcase once per object. The entry is in the map before the parts are
    // visited, so a sum that leads back to itself meets the empty entry and the recursion ends.
    // Later insertions into a std::map leave the reference valid.
    const Load& in(const ResultCase& resultcase) {
        const auto [place, is_new] = loads_.try_emplace(&resultcase);
        Load& found = place->second;
        int record = -1;
        if (is_new) FNDPAR("CML", model_, resultcase.name, record);
        // Also -1 for a resultcase visited before, as FNDPAR is then not called, so this returns
        // the kept answer.
        if (record == -1) return found;
        const ModelLoad load = ModelLoad::read_values(record);
        found = {true, false, digest_of(load)};
        // Typed loads are not compared with an origin, but sums still need their digest.
        if (load.is_typed()) return found;
        found.outdated = keep_if_lacked(resultcase);
        if (!resultcase.combined) {
            if (results_file_open() && load.origin != origin_of_stresses(field_, resultcase.number))
                found.outdated = true;
            return found;
        }
        std::vector<NumberedPart> parts;
        for (const ResultCase::Part& part : resultcase.parts) {
            // A part with factor 0 adds nothing, so neither its state nor its values count.
            if (part.factor == 0) continue;
            const ResultCase* const summed = find_resultcase(part.name, resultcases_);
            const Load in_sum = summed != nullptr ? in(*summed) : Load();
            if (in_sum.exists) parts.push_back({&part, in_sum.values});
            // A missing load matters only when the part acts on the model.
            if (in_sum.outdated || (!in_sum.exists && acts(part, summed))) found.outdated = true;
            if (!in_sum.exists && summed != nullptr) keep_if_lacked(*summed);
        }
        // Catches changes while the parts themselves are current, such as a factor raised from 1.0
        // to 1.2.
        found.outdated = found.outdated || load.origin != origin_of_sum(parts);
        return found;
    }

private:
    /// Whether a part of a sum acts on the model: that takes a walk through all that the part consists of.
    bool acts(const ResultCase::Part& part, const ResultCase* resultcase) {
        const auto [place, is_new] = acting_.try_emplace(resultcase);
        if (is_new) place->second = acts_on(model_, part, resultcases_);
        return place->second;
    }
    /// Whether the open file lacks a resultcase: its loads cannot be made anew, nor sums with them.
    bool keep_if_lacked(const ResultCase& resultcase) {
        const bool lacked = results_file_open() && resultcase.is_former();
        if (lacked) lacked_.insert(&resultcase);
        return lacked;
    }

    Text<16> model_;
    const FieldPlace& field_;
    std::span<const ResultCase> resultcases_;
    std::set<const ResultCase*>& lacked_;
    std::map<const ResultCase*, Load> loads_;
    std::map<const ResultCase*, bool> acting_;
};

} // namespace

Note note_of_outdated_loads() {
    // Comes first because the checks below compare with whichever file is open.
    follow_results_file(false);
    std::map<std::string, std::vector<int>> models; // selected, by assembly
    for (const int record : fields.parent.records())
        if (fields.selected.integer(record) == 1) models[fields.parent.text<8>(record).str()].push_back(record);
    const std::vector<ResultCase> resultcases = all_resultcases();
    ModelsByTopic outdated;
    // The pointers lead into resultcases, which must stay unchanged while this set is in use.
    std::set<const ResultCase*> lacked; // in the order of all
    std::vector<std::string> others;
    for (const int assembly : fields.name.records()) {
        const std::string name = fields.name.text<8>(assembly).str();
        if (!models.contains(name)) continue;
        if (is_of_other_file(assembly)) {
            others.push_back(name);
            continue;
        }
        const FieldPlace field = field_of(assembly);
        for (const int record : models[name]) {
            const Text<16> model = fields.model.text<16>(record);
            ComparedLoads loads(model, field, resultcases, lacked);
            // Only selected resultcases are reported, though in() also visits unselected ones as
            // parts of sums. Its second call just looks up the kept answer.
            for (const ResultCase& r : resultcases)
                if (r.selected && loads.in(r).exists)
                    outdated.look_at(r.name.str(), model.str(), name, loads.in(r).outdated);
        }
    }
    std::vector<std::string> lines = outdated.lines();
    std::vector<std::string> names;
    for (const ResultCase* const r : lacked) names.push_back(r->name.str());
    std::ranges::move(lines_of_names(names, "Not on the open file, deselect them and their sums", 1),
                      std::back_inserter(lines));
    Note note = note_about("These loads are out of date:", lines,
                           {"CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC makes them anew, typed ones too:",
                            "select the combinations alone for it to keep those."});
    const Note of_assemblies = note_of_other_assemblies(others);
    note.insert(note.end(), of_assemblies.begin(), of_assemblies.end());
    return note;
}

void keep_file_of_assembly(int assembly) {
    fields.file.put(assembly, number_of_elements(field_of(assembly)));
}

// False while no results file is open, and for a stored 0 or 1, which lie below first_number. With
// 1200 stored, a field that now gives 1250 makes it true.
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
    return number_of_results(field, resultcase);
}

// The height is the largest hw + tf among the sections of girders and stiffeners: 300 + 20 and 400
// + 15 give 415. Without sections it stays 0.
FieldPlace field_of(int assembly) {
    float height = 0;
    for (MemberLists* const members : {&fields.girders, &fields.stiffeners})
        for (const MemberSection& section : members->section.read(assembly))
            height = std::max(height, section.hw + section.tf);
    return {corners_from(fields.corners.reals(assembly)), height};
}

// The order of the added items is part of the result. Changing it would alter the digests, and
// sums whose stored origin was built on the old ones would count as outdated.
std::uint64_t digest_of(const ModelLoad& load) {
    Digest digest;
    digest.add(load.is_typed() ? 1 : -load.origin); // as databases count on it
    for (std::size_t c = 0; c < load_component_count; ++c) {
        digest.add(load.given[c] ? 1 : 0);
        for (const ModelLoad::Part& part : load.parts) digest.add(part.values[c]);
    }
    return digest.value();
}

// Takes the factor, phase and digest of each part but not its name, so renaming a part alone
// leaves the number as it was.
int origin_of_sum(std::span<const NumberedPart> parts) {
    Digest digest;
    for (const auto& [part, values] : parts) {
        digest.add(part->factor);
        digest.add(part->phase);
        digest.add(values);
    }
    return number_of(digest);
}

} // namespace quav
