#include "capacity/transfer/combination.h"

#include "capacity/transfer/outdated.h"
#include "database/names.h"
#include "model/counts.h"
#include "model/outdatedresults.h"
#include "model/tables/loadkey.h"
#include "model/tables/records.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <functional>
#include <numbers>
#include <set>
#include <string>

namespace quav {
namespace {

ResultcaseFields fields;
NamedField load_key{"CML.REF"};

struct {
    NamedField name{"BCM.NAME"};
    NamedField type{"BCM.TYP"};
    NamedField selected{"BCM.TAG"};
    NamedField assembly{"BCM.CMA"};
    NamedField assembly_name{"CMA.NAME"};
    NamedField location{"CMA.LOC"};
} models;

ResultCase read_resultcase(int record) {
    ResultCase found{fields.name.text<8>(record),
                     fields.number.integer(record),
                     fields.complex_flag.integer(record),
                     fields.selected.integer(record) == 1,
                     fields.basic_cases.integer(record) > 0,
                     {}};
    if (!found.combined) return found;
    const std::vector<Text<8>> names = fields.basic_names.texts<8>(record);
    const std::vector<float> factors = fields.factors.reals(record);
    const std::vector<float> phases = fields.phases.reals(record);
    for (std::size_t i = 0; i < std::min({names.size(), factors.size(), phases.size()}); ++i)
        found.parts.push_back({names[i], factors[i], phases[i]});
    return found;
}

const ResultCase* find_resultcase(TextIn name, std::span<const ResultCase> resultcases) {
    const auto found = std::ranges::find_if(resultcases, [&](const ResultCase& r) { return r.name == name; });
    return found == resultcases.end() ? nullptr : &*found;
}

/// Adds f e^(i phase) times a part's values to a combination's. A part without imaginary values has them as 0.
class Addition {
public:
    Addition(const ModelLoad& part, ModelLoad& sum, float factor, float phase)
        : complex_(part.kind != 0), part_(part), sum_(sum),
          turned_(std::polar(double{std::abs(factor)}, phase * std::numbers::pi / 180) * (factor < 0 ? -1.0 : 1.0)) {}

    /// @param value, target  the value in one of a load's parts
    template <typename Value, typename Target>
    void operator()(Value value, Target target) const {
        const std::complex<double> x(value(part_.parts[complex_ ? 1 : 0]), complex_ ? value(part_.parts[2]) : 0);
        const std::complex<double> y = turned_ * x;
        const bool into_static = sum_.kind == 0 || (sum_.kind == 2 && !complex_);
        if (into_static) {
            target(sum_.parts[0]) += static_cast<float>(y.real());
            return;
        }
        target(sum_.parts[1]) += static_cast<float>(y.real());
        target(sum_.parts[2]) += static_cast<float>(y.imag());
    }

private:
    bool complex_;
    const ModelLoad& part_;
    ModelLoad& sum_;
    std::complex<double> turned_;
};

void add_edges(const Addition& add, const EdgeValues& parameters) {
    for (std::size_t k = 0; k < parameters.size(); ++k)
        for (std::size_t i = 0; i < parameters[k].size(); ++i) {
            add([&](const ModelLoad::Part& p) { return p.normal[k][i]; },
                [&](ModelLoad::Part& p) -> float& { return p.normal[k][i]; });
            add([&](const ModelLoad::Part& p) { return p.shear[k][i]; },
                [&](ModelLoad::Part& p) -> float& { return p.shear[k][i]; });
        }
}

void add_values(const Addition& add, std::size_t first, std::size_t last) {
    for (std::size_t i = first; i < last; ++i)
        add([&](const ModelLoad::Part& p) { return p.values[i]; },
            [&](ModelLoad::Part& p) -> float& { return p.values[i]; });
}

/// What a user leaves out because it follows from what was typed.
void complete_typed_load(ModelLoad& load, ModelType type) {
    for (ModelLoad::Part& part : load.parts) {
        LoadValues& v = part.values;
        if (type == ModelType::OSP) v[fy2] = v[fy1];
        if (v[Mbend1] == 0 && v[Mbmid] == 0 && v[Mbend2] == 0) v[Mbend1] = v[Mbmid] = v[Mbend2] = v[Mbend];
    }
    for (const LoadComponent moment : member_moments) load.given[moment] = load.given[moment] || load.given[Mbend];
}

void resize_edges(ModelLoad& load) {
    for (ModelLoad::Part& part : load.parts)
        for (std::size_t k = 0; k < load.parameters.size(); ++k) {
            part.normal[k].resize(load.parameters[k].size());
            part.shear[k].resize(load.parameters[k].size());
        }
}

/// Adds two points to each edge, with the stresses that belong to the values of another load.
void add_straight_stresses(ModelLoad& load, const ModelLoad& straight) {
    for (std::size_t k = 0; k < load.parameters.size(); ++k) {
        load.parameters[k].insert(load.parameters[k].end(), {0, 1});
        for (std::size_t p = 0; p < load.parts.size(); ++p) {
            const LoadValues& values = straight.parts[p].values;
            const auto [first, last] = stresses_at_ends(values, k);
            load.parts[p].normal[k].insert(load.parts[p].normal[k].end(), {first, last});
            load.parts[p].shear[k].insert(load.parts[p].shear[k].end(), {values[fxy], values[fxy]});
        }
    }
}

/// A part of a combination with the load that the model has in it.
struct PartLoad {
    const ResultCase::Part* part;
    ModelLoad load;
};

void tell_no_resultcase(TextIn part, TextIn combination) {
    MSGPUT(" The resultcase called");
    MSGAPP(1, part);
    MSGPUT("referred in the combination");
    MSGAPP(1, combination);
    MSGPUT("does not exist,");
    MSGPUT("hence it will be skipped!");
    MSGUSE(2);
}

void tell_no_load(const ResultCase& part, TextIn model, TextIn combination) {
    MSGPUT(" Nonexistent resultcase called");
    MSGAPP(1, part.name);
    MSGPUT("will be skipped for the BCM:");
    MSGAPP(1, model);
    MSGPUT("in CML combination:");
    MSGAPP(1, combination);
    MSGPUT("It has no load for this model.");
    MSGUSE(part.number > 0 ? 2 : 1); // without a load from stresses the sum lacks something
}

/// The loads of all parts that the model has. Those that are missing are told, unless it has none at all.
std::vector<PartLoad> part_loads(const CapacityModel& model, const ResultCase& combination,
                                 std::span<const ResultCase> resultcases) {
    std::vector<PartLoad> loads;
    std::vector<const ResultCase::Part*> missing;
    for (const ResultCase::Part& part : combination.parts) {
        int record = -1;
        if (find_resultcase(part.name, resultcases) != nullptr) FNDPAR("CML", model.name, part.name, record);
        if (record != -1)
            loads.push_back({&part, ModelLoad::read(record)});
        else
            missing.push_back(&part);
    }
    for (const ResultCase::Part* part : missing) {
        if (loads.empty()) break;
        const ResultCase* resultcase = find_resultcase(part->name, resultcases);
        if (resultcase == nullptr)
            tell_no_resultcase(part->name, combination.name);
        else
            tell_no_load(*resultcase, model.name, combination.name);
    }
    return loads;
}

/// Whether a model has loads that a combination adds up, also through another one.
/// @param before  the resultcases that stand before the combination
bool has_loads_of_parts(TextIn model, const ResultCase& combination, std::span<const ResultCase> before) {
    return std::ranges::any_of(combination.parts, [&](const ResultCase::Part& part) {
        if (has_pair("CML", model, part.name)) return true;
        const ResultCase* inner = find_resultcase(part.name, before);
        return inner != nullptr &&
               has_loads_of_parts(model, *inner, before.first(static_cast<std::size_t>(inner - before.data())));
    });
}

} // namespace

std::vector<ResultCase> all_resultcases() {
    std::vector<ResultCase> basic;
    std::vector<ResultCase> waiting;
    for (const int record : fields.name.records()) {
        ResultCase found = read_resultcase(record);
        (found.combined ? waiting : basic).push_back(std::move(found));
    }
    // A combination can be taken when none of its parts still waits. In a ring of combinations the first one is.
    while (!waiting.empty()) {
        const auto waits = [&](const ResultCase::Part& p) { return find_resultcase(p.name, waiting) != nullptr; };
        auto next =
            std::ranges::find_if(waiting, [&](const ResultCase& r) { return std::ranges::none_of(r.parts, waits); });
        if (next == waiting.end()) next = waiting.begin();
        basic.push_back(std::move(*next));
        waiting.erase(next);
    }
    return basic;
}

std::vector<Text<8>> combinations_with(TextIn resultcase, std::span<const ResultCase> resultcases) {
    std::vector<Text<8>> found;
    const auto contained = [&](const ResultCase::Part& p) {
        return p.name == resultcase || std::ranges::find(found, p.name) != found.end();
    };
    for (const ResultCase& r : resultcases) // parts stand before what contains them
        if (std::ranges::any_of(r.parts, contained)) found.push_back(r.name);
    return found;
}

int delete_computed_loads(TextIn model, std::span<const Text<8>> resultcases) {
    int deleted = 0;
    for (const Text<8>& resultcase : resultcases) {
        int record = -1;
        FNDPAR("CML", model, resultcase, record);
        if (record == -1 || ModelLoad::read_values(record).is_typed()) continue;
        DEDREC(load_key.table(), record);
        delete_outdated_results(model, resultcase);
        ++deleted;
    }
    return deleted;
}

void warn_of_missing_loads(const DesignCode& code) {
    const std::vector<ResultCase> resultcases = all_resultcases();
    const bool any_selected = std::ranges::any_of(resultcases, &ResultCase::selected);
    NamedCount unloaded;
    NamedCount combined;
    bool some_typed = false; // those of UNLOCATED assemblies
    bool some_made = false;
    for (const int record : models.selected.records()) {
        if (models.selected.integer(record) != 1 || !code.checks(model_type(models.type.text<3>(record)))) continue;
        const Text<16> model = models.name.text<16>(record);
        bool told = !any_selected;
        for (std::size_t i = 0; i < resultcases.size(); ++i) {
            const ResultCase& resultcase = resultcases[i];
            if (!resultcase.selected) continue;
            const bool loaded = has_pair("CML", model, resultcase.name);
            const bool lacks_sum = !loaded && resultcase.combined &&
                                   has_loads_of_parts(model, resultcase, std::span(resultcases).first(i));
            told = told || loaded || lacks_sum;
            if (!lacks_sum) continue;
            combined.add(model.str() + " under " + resultcase.name.str());
            const int assembly = models.assembly_name.find(models.assembly.text<8>(record));
            const bool typed = assembly != -1 && models.location.text<16>(assembly) == "UNLOCATED";
            some_typed = some_typed || typed;
            some_made = some_made || !typed;
        }
        if (!told) unloaded.add(model.str());
    }
    if (combined.count() > 0) {
        MSGPUT("WARNING: " + std::to_string(combined.count()) +
               (combined.count() == 1 ? " combined load is missing:" : " combined loads are missing:"));
        combined.put_names();
        if (some_made) MSGPUT("   Hint: use CREATE LOAD-ON-CAPACITY-MODEL AUTOMATIC.");
        if (some_typed) MSGPUT("   Hint: type those of UNLOCATED assemblies.");
        MSGUSE(1);
    }
    unloaded.warn("selected Capacity Model has no load:", "selected Capacity Models have no load:");
}

std::optional<ModelLoad> CMLCBN(const CapacityModel& model, const ResultCase& combination,
                                std::span<const ResultCase> resultcases) {
    for (const ResultCase::Part& part : combination.parts) {
        const ResultCase* resultcase = find_resultcase(part.name, resultcases);
        if (resultcase == nullptr || resultcase->kind <= 1) continue;
        tell(1, "CMLCBN: Basic resultcase must not be static+complex.");
        return std::nullopt;
    }
    std::vector<PartLoad> loads = part_loads(model, combination, resultcases);
    if (loads.empty()) {
        tell(1, "CMLCBN: Some or all basic loads not found.");
        return std::nullopt;
    }

    // Loads from the stresses of one mesh have the same points and are added there. All others are known by their
    // values alone, which belong to straight distributions.
    ModelLoad sum;
    sum.kind = combination.kind;
    ModelLoad straight = sum;
    const auto reference = std::ranges::find_if(loads, [](const PartLoad& p) { return p.load.has_edges(); });
    if (reference != loads.end()) sum.parameters = reference->load.parameters;
    resize_edges(sum);
    bool any_straight = false;
    std::vector<NumberedPart> origins;
    for (auto& [part, load] : loads) {
        origins.push_back({load.updates[0], part->factor, part->phase});
        if (load.is_typed()) complete_typed_load(load, model.type);
        const Addition add(load, sum, part->factor, part->phase);
        if (load.has_edges() && load.parameters == sum.parameters) {
            add_edges(add, sum.parameters);
        } else {
            any_straight = true;
            add_values(Addition(load, straight, part->factor, part->phase), 0, load_stress_count);
        }
        add_values(add, load_stress_count, load_component_count);
        std::ranges::transform(sum.given, load.given, sum.given.begin(), std::logical_or());
    }
    sum.updates[0] = origin_of_combination(origins);
    if (any_straight) add_straight_stresses(sum, straight);
    select_largest_moment(sum);
    return sum;
}

} // namespace quav
