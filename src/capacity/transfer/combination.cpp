#include "capacity/transfer/combination.h"

#include "capacity/transfer/outdated.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <algorithm>
#include <cmath>
#include <complex>
#include <functional>
#include <map>
#include <numbers>
#include <string>

namespace quav {
namespace {

/// Adds f e^(i phase) times a part's values to a combination's. A part without imaginary values has them as 0.
class Addition {
public:
    Addition(const ModelLoad& part, const ModelLoad& sum, float factor, float phase)
        : complex_(part.kind != 0), into_static_(sum.kind == 0 || (sum.kind == 2 && !complex_)),
          turned_(std::polar(double{std::abs(factor)}, phase * std::numbers::pi / 180) * (factor < 0 ? -1.0 : 1.0)) {}

    /// @param from, to  static, real and imaginary part
    /// @param value     which of a part's values
    template <typename Parts, typename Value>
    void operator()(const Parts& from, Parts& to, Value value) const {
        const std::complex<double> x(value(from[complex_ ? 1 : 0]), complex_ ? value(from[2]) : 0);
        const std::complex<double> y = turned_ * x;
        if (into_static_) {
            value(to[0]) += static_cast<float>(y.real());
            return;
        }
        value(to[1]) += static_cast<float>(y.real());
        value(to[2]) += static_cast<float>(y.imag());
    }

private:
    bool complex_;
    bool into_static_;
    std::complex<double> turned_;
};

/// @param load  has its points where the sum has them, which may have others behind them
void add_edges(const Addition& add, const ModelLoad& load, ModelLoad& sum) {
    for (std::size_t k = 0; k < load.parameters.size(); ++k)
        for (std::size_t i = 0; i < load.parameters[k].size(); ++i) {
            const auto normal = [&](auto& part) -> auto& {
                return part.normal[k][i];
            };
            const auto shear = [&](auto& part) -> auto& {
                return part.shear[k][i];
            };
            add(load.parts, sum.parts, normal);
            add(load.parts, sum.parts, shear);
        }
}

void add_values(const Addition& add, const ModelLoad& load, ModelLoad& sum, std::size_t first, std::size_t last) {
    for (std::size_t i = first; i < last; ++i) {
        const auto value = [&](auto& part) -> auto& {
            return part.values[i];
        };
        add(load.parts, sum.parts, value);
    }
}

/// Keeps apart in a sum what of a load has no place.
void add_unplaced(const Addition& add, const ModelLoad& load, ModelLoad& sum) {
    for (const Unplaced& one : load.unplaced()) {
        Unplaced& to = sum.kept_apart->emplace_back();
        add(one.parts, to.parts, std::mem_fn(&Unplaced::Part::pressure));
        add(one.parts, to.parts, std::mem_fn(&Unplaced::Part::moment));
        for (std::size_t i = 0; i < member_moments.size(); ++i) {
            const auto given = [&](auto& part) -> auto& {
                return part.given[i];
            };
            add(one.parts, to.parts, given);
        }
    }
}

/// Whole panels have one value for both ends, which the user gave for the first one.
void complete_typed_load(ModelLoad& load, ModelType type) {
    if (load.has_edges() || type != ModelType::OSP) return;
    for (ModelLoad::Part& part : load.parts) part.values[fy2] = part.values[fy1];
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

/// Whether the points along each edge are the first ones of others.
bool begins_with(const EdgeValues& points, const EdgeValues& first) {
    for (std::size_t k = 0; k < points.size(); ++k)
        if (first[k].size() > points[k].size() || !std::equal(first[k].begin(), first[k].end(), points[k].begin()))
            return false;
    return true;
}

std::size_t number_of_points(const ModelLoad& load) {
    std::size_t points = 0;
    for (const std::vector<float>& edge : load.parameters) points += edge.size();
    return points;
}

/// A part of a combination with the load that the model has in it.
struct PartLoad {
    const ResultCase::Part* part;
    ModelLoad load;
};

/// Why there is no load of a part that acts on a model.
std::string reason_of_absence(TextIn part, const ResultCase* resultcase) {
    if (resultcase == nullptr) return "There is no resultcase " + part.str() + ":";
    const std::string lacks = "Resultcase " + part.str() + " has no load there";
    if (resultcase->is_former()) return lacks + ". The open results file lacks it:";
    return lacks + (resultcase->selected ? ":" : ". SELECT it as well:");
}

/// The loads that a model has in the parts of a combination. Those that are missing stand against a sum, where they
/// act.
std::vector<PartLoad> part_loads(const CapacityModel& model, const ResultCase& combination,
                                 std::span<const ResultCase> resultcases, CombinedLoad& found) {
    std::vector<PartLoad> loads;
    for (const ResultCase::Part& part : combination.parts) {
        const ResultCase* resultcase = find_resultcase(part.name, resultcases);
        int record = -1;
        if (resultcase != nullptr) FNDPAR("CML", model.name, part.name, record);
        if (record != -1) {
            loads.push_back({&part, ModelLoad::read(record)});
            if (part.factor != 0 && resultcase->kind > 1)
                found.obstacles.push_back("Resultcase " + part.name.str() + " is of type SCAN, and can be no part:");
            continue;
        }
        if (acts_on(model.name, part, resultcases)) found.obstacles.push_back(reason_of_absence(part.name, resultcase));
    }
    return loads;
}

/// What the pressure alone does to a plate is computed from the whole pressure, unless it is given. So it is given for
/// all of the pressure or for none.
void compare_plate_values(std::span<const PartLoad> loads, std::vector<std::string>& obstacles) {
    std::map<std::pair<std::string, std::string>, std::string> lacking; // values, by who has them and who does not
    for (const LoadComponent c : {pbst, pdfl}) {
        const auto with = std::ranges::find_if(loads, [&](const PartLoad& p) { return p.load.given[c]; });
        const auto without =
            std::ranges::find_if(loads, [&](const PartLoad& p) { return p.load.given[plat] && !p.load.given[c]; });
        if (with == loads.end() || without == loads.end()) continue;
        std::string& values = lacking[{with->part->name.str(), without->part->name.str()}];
        values += (values.empty() ? "" : " and ") + std::string(load_components[c].name);
    }
    for (const auto& [who, values] : lacking)
        obstacles.push_back(who.first + " has " + values + ", but the pressure of " + who.second + " has none:");
}

/// Whether nothing but rounding is left of the pressures in a sum.
bool pressures_cancel(std::span<const PartLoad> loads, const ModelLoad& sum) {
    constexpr float rounding = 1e-5F;
    float added = 0;
    float left = 0;
    for (std::size_t p = 0; p < sum.parts.size(); ++p) {
        left = std::max(left, std::abs(sum.parts[p].values[plat]));
        for (const auto& [part, load] : loads) added += std::abs(part->factor * load.parts[p].values[plat]);
    }
    return added > 0 && left <= rounding * added;
}

ModelLoad sum_of(std::span<const PartLoad> loads, int kind, bool member) {
    // Loads from the stresses of one mesh have the same points and are added there, and so are their sums, which may
    // have others behind them. All others are known by their values alone, which belong to straight distributions.
    ModelLoad sum;
    sum.kind = kind;
    ModelLoad straight = sum;
    if (member) sum.kept_apart.emplace();
    for (const auto& [part, load] : loads)
        if (load.has_edges() && number_of_points(load) > number_of_points(sum)) sum.parameters = load.parameters;
    resize_edges(sum);
    bool any_straight = false;
    for (const auto& [part, load] : loads) {
        const Addition add(load, sum, part->factor, part->phase);
        if (load.has_edges() && begins_with(sum.parameters, load.parameters)) {
            add_edges(add, load, sum);
        } else {
            any_straight = true;
            add_values(add, load, straight, 0, load_stress_count);
        }
        add_values(add, load, sum, load_stress_count, load_component_count);
        if (member) add_unplaced(add, load, sum);
        std::ranges::transform(sum.given, load.given, sum.given.begin(), std::logical_or());
    }
    if (any_straight) add_straight_stresses(sum, straight);
    // By some codes a stiffener carries more as soon as it has a pressure, however small.
    if (pressures_cancel(loads, sum)) sum.given[plat] = false;
    const bool any_unplaced = sum.kept_apart && std::ranges::any_of(*sum.kept_apart, &Unplaced::is_moment);
    if (sum.given[Mbend] && !any_unplaced) select_largest_moment(sum);
    return sum;
}

} // namespace

bool acts_on(TextIn model, const ResultCase::Part& part, std::span<const ResultCase> resultcases) {
    if (part.factor == 0) return false;
    const ResultCase* const resultcase = find_resultcase(part.name, resultcases);
    if (resultcase == nullptr || resultcase->number >= 0 || has_pair("CML", model, part.name)) return true;
    return std::ranges::any_of(resultcase->parts, [&](const ResultCase::Part& inner) {
        return acts_on(model, inner, those_before(*resultcase, resultcases));
    });
}

CombinedLoad CMLCBN(const CapacityModel& model, const ResultCase& combination,
                    std::span<const ResultCase> resultcases) {
    CombinedLoad found;
    std::vector<PartLoad> loads = part_loads(model, combination, resultcases, found);
    std::erase_if(loads, [](const PartLoad& p) { return p.part->factor == 0; });
    compare_plate_values(loads, found.obstacles);
    if (loads.empty() || !found.obstacles.empty()) return found;

    std::vector<NumberedPart> parts;
    for (auto& [part, load] : loads) {
        parts.push_back({part, digest_of(load)});
        complete_typed_load(load, model.type);
    }
    found.sum = sum_of(loads, combination.kind, is_member(model.type));
    found.sum->origin = origin_of_sum(parts);
    return found;
}

} // namespace quav
