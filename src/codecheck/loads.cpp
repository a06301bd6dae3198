#include "codecheck/loads.h"

#include "codecheck/stresses.h"
#include "model/sections/dimensions.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

namespace quav {

namespace {

using M = CapacityModel;

/// What the plating and the members spread out over it carry, for each unit of width.
struct Spread {
    float L1 = 0, L2 = 0; ///< extent along x and y
    float t = 0;
    float ns = 0, ng = 0; ///< stiffeners and girders in it
};

Spread spread(const M& m) {
    const auto members = [](float length, float spacing) { return std::round(length / spacing) - 1; };
    const float between = (m.spacing_before + m.spacing_after) * 0.5F;
    const float t = is_member(m.type) ? (m.thickness_before + m.thickness_after) * 0.5F : m.thickness;
    switch (m.type) {
    case ModelType::STF:
        return {m.length, between, t, 1, 0};
    case ModelType::GIR:
        return {between, m.length, t, members(m.length, m.stiffener_spacing), 1};
    case ModelType::USP:
        return {m.length, m.width, t, members(m.width, m.stiffener_spacing), 0};
    case ModelType::OSP:
        return {m.length, m.width, t, members(m.width, m.stiffener_spacing), members(m.length, m.girder_spacing)};
    default:
        return {m.length, m.width, t, 0, 0};
    }
}

/// Panels count with one web only.
float area(const Profile& p, bool panel) {
    return panel ? profile_in_panel(p).area() : p.area();
}

/// The moments at a member's ends and in its middle that a pressure of 1 gives it: the largest that a check would
/// compute from it.
std::array<float, 3> moments_of_pressure(const M& m) {
    if (!is_member(m.type)) return {};
    const bool sniped = m.end_condition == EndCondition::sniped;
    const float most = sniped ? 8 : 24; // by what HKV divides; the other codes take the model's own factor
    const float own = m.type == ModelType::STF && !sniped ? m.moment_factor_p : m.moment_factor;
    const float q = m.moment_of_pressure();
    return {-q / 12, q / (own > 0 ? std::min(own, most) : most), -q / 12};
}

/// What of one moment stands in another one already: no more than all of it, in either direction.
float part_of(float moment, float given) {
    return std::clamp(given, -std::abs(moment), std::abs(moment));
}

/// The moments without a place, as they act at one. They come on top of what stands there, but do not relieve it, nor
/// each other, and are not relieved.
class UnplacedMoments {
public:
    /// @param given     with it for this place
    /// @param relieved  what is known to act against it
    void add(float moment, float given, float relieved = 0) {
        (moment < 0 ? on_top_.least : on_top_.most) += moment - part_of(moment, given);
        (moment < 0 ? alone_.least : alone_.most) += moment + relieved;
    }
    MomentRange with(float placed) const {
        return {std::min(alone_.least, placed + on_top_.least), std::max(alone_.most, placed + on_top_.most)};
    }

private:
    MomentRange alone_, on_top_;
};

/// Whether an option leaves the moment at a place: 0 the first end, 1 the middle, 2 the last end.
bool counts_at(MomentOption option, std::size_t place) {
    switch (option) {
    case MomentOption::midspan:
        return place == 1;
    case MomentOption::both_ends:
        return place != 1;
    case MomentOption::end1:
        return place == 0;
    case MomentOption::end2:
        return place == 2;
    default:
        return true;
    }
}

/// Whether it leaves the dimensioning moment, which has no place.
bool counts_anywhere(MomentOption option, float moment) {
    switch (option) {
    case MomentOption::all:
    case MomentOption::dimensioning:
        return true;
    case MomentOption::positive:
        return moment >= 0;
    case MomentOption::negative:
        return moment <= 0;
    default:
        return false;
    }
}

/// A load whose dimensioning moment alone counts, at all places: what was given with an Mbend does not.
PhasedLoad dimensioning_alone(PhasedLoad load) {
    const bool any_unplaced = std::ranges::any_of(load.unplaced, &Unplaced::is_moment);
    for (std::size_t i = 0; i < member_moments.size(); ++i) {
        const LoadComponent moment = member_moments[i];
        load.given[moment] = load.given[Mbend];
        for (std::size_t p = 0; p < load.parts.size(); ++p) {
            if (!any_unplaced) load.parts[p][moment] = load.parts[p][Mbend];
            for (Unplaced& one : load.unplaced) {
                const float given = std::exchange(one.parts[p].given[i], 0.0F);
                if (one.is_moment()) load.parts[p][moment] -= given;
            }
        }
    }
    return load;
}

} // namespace

MomentOption moment_option(TextIn word) {
    for (const auto& each : moment_options)
        if (word == each.word) return each.option;
    return MomentOption::all;
}

void CCPREP(const CapacityModel& model, float& rx, float& ry, float& rt, int& status) {
    status = model.type == ModelType::unknown ? -1 : 0;
    if (status != 0) return;
    const auto [L1, L2, t, ns, ng] = spread(model);
    const bool panel = is_panel(model.type);
    rx = L2 / (t * L2 + area(model.stiffener, panel) * ns);
    ry = L1 / (t * L1 + area(model.girder, panel) * ng);
    rt = 1 / t;
}

LoadReader::LoadReader(const CapacityModel& model, MomentOption option)
    : option_(option), of_pressure_(moments_of_pressure(model)) {
    int status = 0;
    CCPREP(model, rx_, ry_, rt_, status);
}

MomentRange LoadReader::moment_at(std::size_t place, const PhasedLoad& loads, const LoadValues& values,
                                  const AtPhase& at_phase) const {
    const float placed = values[member_moments[place]];
    float computed = placed; // from stresses
    UnplacedMoments unplaced;
    float of_pressure = 0; // all pressures are one
    float given_with_pressure = 0;
    for (const Unplaced& one : loads.unplaced) {
        const auto& [fixed, real, imaginary] = one.parts;
        const float pressure = at_phase(fixed.pressure, real.pressure, imaginary.pressure) * of_pressure_[place];
        const float moment = at_phase(fixed.moment, real.moment, imaginary.moment);
        const float given = at_phase(fixed.given[place], real.given[place], imaginary.given[place]);
        computed -= given;
        of_pressure += pressure;
        given_with_pressure += part_of(pressure, given);
        if (counts_anywhere(option_, moment)) unplaced.add(moment, given);
    }
    // A dimensioning moment has no place where it could relieve the pressure.
    const bool relieves = option_ != MomentOption::dimensioning && (computed < 0) != (of_pressure < 0);
    unplaced.add(of_pressure, given_with_pressure, relieves ? part_of(of_pressure, computed) : 0);
    const auto [least, most] = unplaced.with(placed);
    return {option_ == MomentOption::positive ? 0 : least, option_ == MomentOption::negative ? 0 : most};
}

Moments LoadReader::moments(const PhasedLoad& loads, const AtPhase& at_phase) const {
    const LoadValues values = loads.at(at_phase);
    Moments out;
    out.replace_pressure = loads.given[Mbend] && counts_anywhere(option_, values[Mbend]);
    if (!loads.typed) out.rounding = is_bent(loads, -12 * of_pressure_[0]) ? 1E-5F : 1;
    if (!has_moments(loads.given)) return out; // what a pressure alone does is the code's own
    const std::array places = {&out.end1, &out.mid, &out.end2};
    for (std::size_t i = 0; i < places.size(); ++i)
        if (counts_at(option_, i)) *places[i] = moment_at(i, loads, values, at_phase);
    const auto& [fixed, real, imaginary] = loads.largest_moments;
    const float largest = at_phase(fixed, real, imaginary);
    if (loads.given[Mbend] && counts_anywhere(option_, largest)) out.dimensioning = largest;
    if (option_ == MomentOption::dimensioning) out.end1 = out.mid = out.end2 = {out.least(), out.most()};
    return out;
}

Loads LoadReader::at(const PhasedLoad& loads, float angle) const {
    const AtPhase at_phase(loads.kind, angle);
    const LoadValues values = loads.at(at_phase);
    const auto value = [&](LoadComponent c) { return loads.given[c] ? std::optional(values[c]) : std::nullopt; };
    const bool alone = option_ == MomentOption::dimensioning;
    Loads found{values[fx1] * rx_,
                values[fx2] * rx_,
                values[fy1] * ry_,
                values[fy2] * ry_,
                values[fxy] * rt_,
                value(plat),
                value(pdfl),
                value(pbst),
                alone ? moments(dimensioning_alone(loads), at_phase) : moments(loads, at_phase)};
    // Combinations, waves and analyses give stresses of 0 with their rounding, where some formulas jump.
    const std::array stresses = {&found.sigx1, &found.sigx2, &found.sigy1, &found.sigy2, &found.tau};
    float largest = 0;
    for (const float* stress : stresses) largest = std::max(largest, std::abs(*stress));
    for (float* stress : stresses) *stress = without_rounding(*stress, largest);
    return found;
}

} // namespace quav
