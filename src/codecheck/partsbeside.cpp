/*
 * Finds parts of an assembly that pass their check only because they were given less stress than
 * the parts next to them. Surveyed models are grouped by assembly, each becomes a Part with its
 * forces turned into stresses, and plates are linked with the members and panels they belong to.
 * Comparison then goes through the pairs of each part, fills in what its neighbours agree on and
 * it lacks, and repeats the check with that load. The one thing written back to the survey is
 * `lacks_load_beside`, set where the trial no longer comes out as OK.
 */
#include "codecheck/partsbeside.h"

#include "capacity/assemblies/neighbours.h"
#include "codecheck/trials.h"
#include "model/modelload.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <numeric>
#include <optional>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

namespace quav {
namespace {

/// What side by side is the same, once a force is a stress.
struct Quantity {
    std::array<LoadComponent, 2> components; ///< at both edges
};
// The order is shared with `by_component`, whose first three factors come from CCPREP, and with
// `pressure`, the index of the last row. Shear and pressure have one component, which stands for
// both edges.
constexpr std::array<Quantity, 4> quantities = {{{{fx1, fx2}}, {{fy1, fy2}}, {{fxy, fxy}}, {{plat, plat}}}};
constexpr std::size_t pressure = 3;

/// Static, real and imaginary.
using Phased = std::array<float, 3>;

// Above 0 when both act mainly in the same sense, below 0 when one is tension and the other
// compression.
float product(const Phased& a, const Phased& b) {
    return std::inner_product(a.begin(), a.end(), b.begin(), 0.0F);
}
float size(const Phased& value) {
    return std::sqrt(product(value, value));
}

/// Of both edges.
struct Range {
    // Ordered by size and not by sign: of -100 and 50, -100 is the largest.
    Phased smallest{}, largest{};
};

struct Part {
    SurveyedModel* model;
    std::array<float, quantities.size()> by_component{0, 0, 0, 1}; ///< stress by force
    float fy;
    std::vector<const Part*> beside;
    // Has an entry even for a pair without load, so that its indices stay those of `model->pairs`;
    // `find` relies on it.
    std::vector<std::array<Range, quantities.size()>> acting; ///< by pair of the model

    Part(SurveyedModel& surveyed, const CapacityModel& values) : model(&surveyed), fy(values.material.fy) {
        int ignored = 0;
        CCPREP(values, by_component[0], by_component[1], by_component[2], ignored);
        for (const SurveyedPair& pair : surveyed.pairs) {
            auto& ranges = acting.emplace_back();
            if (!pair.has_load()) continue;
            const ModelLoad load = ModelLoad::read_values(pair.load);
            for (std::size_t q = 0; q < quantities.size(); ++q) ranges[q] = range(load, q);
        }
    }

    bool has(LoadComponent component) const { return load_components[component].belongs_to(name_of(model->type)); }
    /// Null: it has no load there.
    const Range* find(std::size_t resultcase, std::size_t quantity) const {
        // The place of the pair in `model->pairs` is its index in `acting`, so the survey's pairs
        // must not be moved or reordered while parts exist.
        const SurveyedPair* pair = model->find(resultcase);
        if (pair == nullptr || !pair->has_load()) return nullptr;
        return &acting[static_cast<std::size_t>(pair - model->pairs.data())][quantity];
    }

private:
    // Edges that the model's type does not have are skipped, and with none left the range is zero.
    // Edge stresses of -80 and -100 give -80 as the smallest and -100 as the largest.
    Range range(const ModelLoad& load, std::size_t quantity) const {
        std::optional<Range> found;
        for (const LoadComponent component : quantities[quantity].components) {
            if (!has(component)) continue;
            Phased value;
            for (std::size_t p = 0; p < value.size(); ++p)
                value[p] = load.parts[p].values[component] * by_component[quantity];
            if (!found) found = {value, value};
            if (size(value) < size(found->smallest)) found->smallest = value;
            if (size(value) > size(found->largest)) found->largest = value;
        }
        return found.value_or(Range());
    }
};

class Comparison {
public:
    explicit Comparison(const Survey& survey) : survey_(survey), trials_(survey.code) {}

    void look_at(const Part& part) const {
        SurveyedModel& model = *part.model;
        if (!model.selected || !model.checked || part.beside.empty()) return;
        std::vector<bool> typed(survey_.resultcases.size()), named(typed.size()); // with all that it adds up, or a part
        std::optional<CheckedModel> checked;
        for (SurveyedPair& pair : model.pairs) { // parts stand before what contains them
            const std::size_t r = pair.resultcase;
            const SurveyedCase& resultcase = survey_.resultcases[r];
            // A combination counts as typed when each case it sums is typed or puts no load on the
            // model. The flags of the summed cases must be set by then, which the order of the
            // pairs provides.
            typed[r] = pair.typed || (resultcase.combined && std::ranges::all_of(resultcase.summed, [&](auto summed) {
                                          return typed[summed] || !model.has_load(summed);
                                      }));
            // Passes a finding on to the combinations that contain it, so that they are not tried
            // and reported again for the same lack. A typed pair is judged by itself.
            named[r] =
                !pair.typed && std::ranges::any_of(resultcase.summed, [&](auto summed) { return named[summed]; });
            const bool reads_ok = pair.has_result && !pair.fails && pair.hidden_failure == nullptr;
            if (!pair.has_load() || !typed[r] || named[r] || !reads_ok || !resultcase.selected || pair.lacks_pressure ||
                is_left_to_stiffeners(part, pair))
                continue;
            const std::optional<ModelLoad> load = completed(part, pair);
            if (!load) continue;
            // Prepared at the first pair that needs a trial and then kept for the model's other
            // pairs.
            if (!checked) checked.emplace(trials_.prepare(model));
            const std::optional<Finding> finding = trials_.check(*checked, resultcase, *load);
            pair.lacks_load_beside = named[r] = finding && !finding->CCstat.starts_with("OK");
        }
    }

private:
    /// Some codes need no forces of plates.
    bool is_left_to_stiffeners(const Part& part, const SurveyedPair& pair) const {
        // Applies to plates alone, and only when each of the three stresses in the plane is
        // negligible against `fy`. The caller has already ruled out pairs without load, so `find`
        // has a range to give.
        if (survey_.code.stiffeners_cover_plates == nullptr || part.model->type != ModelType::PLT) return false;
        for (std::size_t q = 0; q < pressure; ++q)
            if (size(part.find(pair.resultcase, q)->largest) >= negligible_stress * part.fy) return false;
        return true;
    }

    /// The load with what it lacks; none when it lacks nothing.
    std::optional<ModelLoad> completed(const Part& part, const SurveyedPair& pair) const {
        std::optional<ModelLoad> load;
        for (std::size_t q = 0; q < quantities.size(); ++q) {
            const std::optional<Phased> missing = missing_in(part, pair, q);
            if (!missing) continue;
            if (!load) load = ModelLoad::read_values(pair.load);
            if (q == pressure && has_moments(load->given)) continue;
            for (const LoadComponent component : quantities[q].components) {
                if (!part.has(component)) continue;
                load->given[component] = true;
                // The way back from stress to force, the inverse of what `range` does. Both edges
                // get the same value.
                for (std::size_t p = 0; p < missing->size(); ++p)
                    load->parts[p].values[component] = (*missing)[p] / part.by_component[q];
            }
            if (q == pressure && load->kept_apart) { // a sum of members: this tells what bends them
                Unplaced& added = load->kept_apart->emplace_back();
                for (std::size_t p = 0; p < missing->size(); ++p) added.parts[p].pressure = (*missing)[p];
            }
        }
        return load;
    }

    /// What acts at least on all parts beside this one, when it has clearly less.
    std::optional<Phased> missing_in(const Part& part, const SurveyedPair& pair, std::size_t quantity) const {
        constexpr float too_low = 0.92F; // the share of the sections in a panel is often no more than a tenth
        const bool is_plate = part.model->type == ModelType::PLT;
        if (quantity == pressure && is_plate) return {};
        // The stress along the member: fy for a girder, fx for the others. It is passed over for a
        // pair already marked `too_small`.
        const std::size_t along = part.model->type == ModelType::GIR ? 1 : 0;
        if (pair.too_small && quantity == along) return {}; // is named
        std::optional<Phased> least;
        for (const Part* other : part.beside) {
            const Range* range = other->find(pair.resultcase, quantity);
            // One neighbour without load in this resultcase is enough to leave the comparison out.
            if (range == nullptr) return {};
            if (!least || size(range->smallest) < size(*least)) least = range->smallest;
        }
        for (const Part* other : part.beside) // between tension and compression there is none
            if (product(other->find(pair.resultcase, quantity)->smallest, *least) <= 0) return {};
        const float own = size(part.find(pair.resultcase, quantity)->largest);
        // A pressure is missing only when there is none at all; a smaller one than beside is
        // accepted.
        if (quantity == pressure) return own == 0 ? least : std::nullopt;
        // With 100 as the least stress beside, an own stress of 90 is below 92 and is replaced by
        // 100, while 95 is left as it is.
        if (size(*least) < negligible_stress * part.fy || own >= too_low * size(*least)) return {};
        return least;
    }

    const Survey& survey_;
    const Trials trials_;
};

} // namespace

void look_at_parts_beside(Survey& survey) {
    std::map<std::string, std::vector<SurveyedModel*>> fields;
    for (SurveyedModel& model : survey.models)
        if (!model.assembly.empty()) fields[model.assembly].push_back(&model);
    const Comparison comparison(survey);
    for (const auto& [assembly, models] : fields) {
        if (std::ranges::none_of(models, [](const SurveyedModel* model) {
                return std::ranges::any_of(model->pairs, &SurveyedPair::typed);
            }))
            continue;
        std::vector<Part> parts;
        parts.reserve(models.size()); // they point at each other
        std::unordered_map<int, Part*> plates;
        std::vector<std::vector<int>> carried;
        for (SurveyedModel* model : models) {
            const CapacityModel values = CapacityModel::read(model->record);
            Part& part = parts.emplace_back(*model, values);
            carried.push_back(plates_beside(values));
            if (model->type == ModelType::PLT) plates.emplace(model->record, &part);
        }
        // A second pass, because a member may stand before its plates in the list. Members and
        // their plates see each other; a panel sees all plates of the assembly, but they do not
        // see the panel.
        for (std::size_t i = 0; i < parts.size(); ++i) {
            Part& part = parts[i];
            if (is_panel(part.model->type))
                for (const auto& [record, plate] : plates) part.beside.push_back(plate);
            for (const int record : carried[i])
                if (const auto plate = plates.find(record); plate != plates.end()) {
                    part.beside.push_back(plate->second);
                    plate->second->beside.push_back(&part);
                }
        }
        for (const Part& part : parts) comparison.look_at(part);
    }
}

} // namespace quav
