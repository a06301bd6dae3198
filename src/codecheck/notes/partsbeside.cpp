/*
 * Finds loads that lack a stress or pressure of the parts next to them and would fail with it.
 * Models are grouped by assembly, and a group without a typed load is passed over. For the others,
 * each model becomes a part that holds stresses instead of forces, the parts are linked to their
 * neighbours, and then each is compared, resultcase by resultcase. Where it has clearly less, its
 * load is filled up and checked again, and a result that is not OK marks the pair in the survey.
 */
#include "codecheck/notes/partsbeside.h"

#include "capacity/assemblies/neighbours.h"
#include "codecheck/notes/trials.h"
#include "model/modelload.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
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
// `fxy` and `plat` stand twice as they have one value for both edges. `by_component` has the same
// order, and `pressure` and `along` are indices into it, so entries cannot be swapped here alone.
constexpr std::array<Quantity, 4> quantities = {{{{fx1, fx2}}, {{fy1, fy2}}, {{fxy, fxy}}, {{plat, plat}}}};
constexpr std::size_t pressure = 3;

/// Static, real and imaginary.
using Phased = std::array<float, 3>;

float product(const Phased& a, const Phased& b) {
    return std::inner_product(a.begin(), a.end(), b.begin(), 0.0F);
}
// The size of the three phases taken together, without a sign: static 3, real 4 and imaginary 0
// give 5. Where the sign matters, `product` tells it.
float size(const Phased& value) {
    return std::sqrt(product(value, value));
}

/// Of both edges.
struct Range {
    Phased smallest{}, largest{};
};

struct Part {
    SurveyedModel* model;
    // CCPREP overwrites the first three in the constructor; the 1 leaves a pressure as it is,
    // since it is no force.
    std::array<float, quantities.size()> by_component{0, 0, 0, 1}; ///< stress by force
    float fy;
    std::vector<const Part*> beside;
    std::vector<const Part*> carried;                                   ///< by a girder: the stiffeners
    std::map<std::size_t, std::array<Range, quantities.size()>> acting; ///< by resultcase where it has a load

    Part(SurveyedModel& surveyed, const CapacityModel& values) : model(&surveyed), fy(values.material.fy) {
        int ignored = 0;
        CCPREP(values, by_component[0], by_component[1], by_component[2], ignored);
        for (const SurveyedPair& pair : surveyed.pairs) {
            if (!pair.has_load()) continue;
            auto& ranges = acting[pair.resultcase];
            const ModelLoad load = ModelLoad::read_values(pair.load);
            for (std::size_t q = 0; q < quantities.size(); ++q) ranges[q] = range(load, q);
        }
    }

    bool has(LoadComponent component) const { return load_components[component].belongs_to(name_of(model->type)); }
    /// Null: it has no load there.
    const Range* find(std::size_t resultcase, std::size_t quantity) const {
        const auto ranges = acting.find(resultcase);
        return ranges == acting.end() ? nullptr : &ranges->second[quantity];
    }

private:
    // Compares by size, not by sign: with a factor of 0.5, fx1 = -100 and fx2 = 40 become -50 and
    // 20, so the smallest is 20 and the largest is -50. A type that has none of the components
    // gets zeros, which differs from the null of `find`.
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
        if (!model.selected || !model.checked || part.acting.empty()) return; // without any load it is named as such
        std::vector<bool> typed(survey_.resultcases.size());                  // with all that it adds up
        std::vector<bool> named(typed.size());                                // or a part of it
        std::optional<CheckedModel> checked;
        for (std::size_t r = 0; r < typed.size(); ++r) { // parts stand before what contains them
            const SurveyedCase& resultcase = survey_.resultcases[r];
            const SurveyedPair pair = model.find(r) == nullptr ? SurveyedPair{.resultcase = r} : *model.find(r);
            // A combination counts as typed when each of its parts that has a load is typed; a
            // single loaded part that is not breaks this.
            typed[r] = pair.typed || (resultcase.combined && std::ranges::all_of(resultcase.summed, [&](auto summed) {
                                          return typed[summed] || !model.has_load(summed);
                                      }));
            // An untyped sum with a named part is skipped below, as it lacks what the part lacks.
            // A sum with a typed load of its own is looked at for itself.
            named[r] =
                !pair.typed && std::ranges::any_of(resultcase.summed, [&](auto summed) { return named[summed]; });
            if (!resultcase.selected || named[r]) continue;
            std::optional<ModelLoad> load;
            // Without a load, a pair is tried with a pressure alone. With one, it is filled up
            // just where the load was typed and its result shows no failure yet, for otherwise
            // there is no OK to put in doubt.
            if (!pair.has_load())
                load = pressure_alone(part, pair);
            else if (typed[r] && reads_ok(pair) && !is_left_to_stiffeners(part, r))
                load = completed(part, pair);
            if (!load) continue;
            if (!checked) checked.emplace(trials_.prepare(model));
            const std::optional<Finding> finding = trials_.check(*checked, resultcase, *load);
            if (!finding || finding->CCstat.starts_with("OK")) continue;
            model.under(r).lacks_load_beside = named[r] = true;
        }
    }

private:
    static bool reads_ok(const SurveyedPair& pair) {
        return pair.has_result && !pair.fails && pair.hidden_failure == nullptr && !pair.lacks_pressure;
    }

    /// Some codes need no forces of plates.
    bool is_left_to_stiffeners(const Part& part, std::size_t resultcase) const {
        // `find` gives no null here: this is called for pairs with a load, and the constructor of
        // `Part` stores ranges for each of these.
        if (survey_.code.stiffeners_cover_plates == nullptr || part.model->type != ModelType::PLT) return false;
        for (std::size_t q = 0; q < pressure; ++q)
            if (size(part.find(resultcase, q)->largest) >= negligible_stress * part.fy) return false;
        return true;
    }

    /// What presses plates presses the members that carry them. None when nothing does, or the load is missed
    /// elsewhere.
    std::optional<ModelLoad> pressure_alone(const Part& part, const SurveyedPair& pair) const {
        if (!is_member(part.model->type) || pair.lacks_sum || pair.lacks_force) return {};
        const std::optional<Phased> missing = missing_in(part, pair, pressure);
        if (!missing) return {};
        ModelLoad load;
        load.kind = survey_.resultcases[pair.resultcase].kind;
        load.updates = {1, 0};
        load.given[plat] = true;
        for (std::size_t p = 0; p < missing->size(); ++p) load.parts[p].values[plat] = (*missing)[p];
        return load;
    }

    /// The load with what it lacks; none when it lacks nothing.
    std::optional<ModelLoad> completed(const Part& part, const SurveyedPair& pair) const {
        // Stays empty until something is missing. The missing stress is then turned back into a
        // force and replaces what was typed at both edges: a stress of 120 with a factor of 0.5
        // gives 240, whatever stood there.
        std::optional<ModelLoad> load;
        for (std::size_t q = 0; q < quantities.size(); ++q) {
            const std::optional<Phased> missing = missing_in(part, pair, q);
            if (!missing) continue;
            if (!load) load = ModelLoad::read_values(pair.load);
            if (q == pressure && has_moments(load->given)) continue;
            for (const LoadComponent component : quantities[q].components) {
                if (!part.has(component)) continue;
                load->given[component] = true;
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

    /// What the parts beside this one have, when it has clearly less.
    std::optional<Phased> missing_in(const Part& part, const SurveyedPair& pair, std::size_t quantity) const {
        // If the parts beside have at least 100, a part with 91 lacks it and one with 93 does not.
        constexpr float too_low = 0.92F; // the share of the sections in a panel is often no more than a tenth
        if (quantity == pressure && part.model->type == ModelType::PLT) return {};
        const std::size_t along = part.model->type == ModelType::GIR ? 1 : 0;
        if (pair.too_small && quantity == along) return {}; // is named
        const Range* range = part.find(pair.resultcase, quantity);
        // No load counts as 0, so a member without one can still be found to lack a pressure.
        const float own = range == nullptr ? 0 : size(range->largest);
        for (const auto* others : {&part.beside, &part.carried}) {
            const std::optional<Phased> least = least_on(*others, pair.resultcase, quantity);
            if (!least) continue;
            // A pressure is missing just where the part has none, so a small one of its own is
            // accepted. A stress must also reach a share of `fy`, or tiny differences would be
            // tried as well.
            if (quantity == pressure ? own == 0
                                     : size(*least) >= negligible_stress * part.fy && own < too_low * size(*least))
                return least;
        }
        return {};
    }

    /// What acts on all of these parts; none when one has no load, or between tension and compression.
    static std::optional<Phased> least_on(const std::vector<const Part*>& parts, std::size_t resultcase,
                                          std::size_t quantity) {
        std::optional<Phased> least;
        for (const Part* part : parts) {
            const Range* range = part->find(resultcase, quantity);
            if (range == nullptr) return {};
            if (!least || size(range->smallest) < size(*least)) least = range->smallest;
        }
        // Each part has a range here, or the loop above would have returned. By size alone, 50 and
        // -60 would look alike; their product of -3000 is not above 0, so nothing is taken to act
        // on all of them. A part with 0 ends it the same way.
        for (const Part* part : parts)
            if (product(part->find(resultcase, quantity)->smallest, *least) <= 0) return {};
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
        // If the vector grew beyond this, it would move its elements, and the pointers in
        // `plates`, `beside` and `carried` would dangle.
        parts.reserve(models.size()); // they point at each other
        std::unordered_map<int, Part*> plates;
        std::vector<std::vector<int>> records_beside;
        for (SurveyedModel* model : models) {
            const CapacityModel values = CapacityModel::read(model->record);
            Part& part = parts.emplace_back(*model, values);
            records_beside.push_back(plates_beside(values));
            if (model->type == ModelType::PLT) plates.emplace(model->record, &part);
        }
        for (std::size_t i = 0; i < parts.size(); ++i) {
            Part& part = parts[i];
            // This link goes one way: the panel is compared with the plates, but no plate is
            // compared with the panel.
            if (is_panel(part.model->type))
                for (const auto& [record, plate] : plates) part.beside.push_back(plate);
            for (const int record : records_beside[i])
                if (const auto plate = plates.find(record); plate != plates.end()) {
                    // This link goes both ways, so that plates are compared with their members
                    // too. A plate of another field is not in the map and drops out.
                    part.beside.push_back(plate->second);
                    plate->second->beside.push_back(&part);
                }
        }
        // Needs a loop of its own, after the one that tells plates their members. A stiffener
        // between two plates of a girder is added twice, which does not change the least value
        // sought later.
        for (Part& part : parts)
            if (part.model->type == ModelType::GIR)
                for (const Part* plate : part.beside)
                    std::ranges::copy_if(plate->beside, std::back_inserter(part.carried),
                                         [](const Part* member) { return member->model->type == ModelType::STF; });
        for (const Part& part : parts) comparison.look_at(part);
    }
}

} // namespace quav
