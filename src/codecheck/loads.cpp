#include "codecheck/loads.h"

#include "codecheck/stresses.h"

#include <algorithm>
#include <array>
#include <cmath>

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
    const float webs = p.a > 0 && !panel ? 2.0F : 1.0F;
    return webs * p.hw * p.tw + p.bf * p.tf;
}

/// The moments that an option leaves. `flags` and `values` hold the dimensioning moment and those at the first end, in
/// the middle and at the last end.
Moments counting_moments(MomentOption option, std::array<bool, 4> given, const std::array<float, 4>& values,
                         bool anywhere) {
    enum { dimensioning, end1, mid, end2 };
    const auto only = [&](std::initializer_list<int> kept) {
        for (int i = dimensioning; i <= end2; ++i)
            if (std::find(kept.begin(), kept.end(), i) == kept.end()) given[static_cast<std::size_t>(i)] = false;
    };
    switch (option) {
    case MomentOption::all:
        break;
    case MomentOption::midspan:
        only({mid});
        break;
    case MomentOption::both_ends:
        only({end1, end2});
        break;
    case MomentOption::end1:
        only({end1});
        break;
    case MomentOption::end2:
        only({end2});
        break;
    case MomentOption::dimensioning:
        only({dimensioning});
        break;
    case MomentOption::positive:
        for (std::size_t i = 0; i < 4; ++i) given[i] = given[i] && values[i] >= 0;
        break;
    case MomentOption::negative:
        for (std::size_t i = 0; i < 4; ++i) given[i] = given[i] && values[i] <= 0;
        break;
    }
    const auto value = [&](std::size_t i) { return given[i] ? values[i] : 0; };
    if (given[dimensioning] && !given[end1] && !given[mid] && !given[end2])
        return {true, values[dimensioning], values[dimensioning], values[dimensioning], values[dimensioning]};
    return {given[dimensioning], value(dimensioning), value(end1),
            value(mid),          value(end2),         anywhere && given[dimensioning]};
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

LoadReader::LoadReader(const CapacityModel& model, MomentOption option) : option_(option) {
    int status = 0;
    CCPREP(model, rx_, ry_, rt_, status);
}

Loads LoadReader::at(const PhasedLoad& loads, float angle) const {
    const LoadValues values = loads.at(angle);
    const auto value = [&](LoadComponent c) { return loads.given[c] ? std::optional(values[c]) : std::nullopt; };
    const std::array moments = {Mbend, Mbend1, Mbmid, Mbend2};
    std::array<bool, 4> flags;
    std::array<float, 4> magnitudes;
    for (std::size_t i = 0; i < 4; ++i) flags[i] = loads.given[moments[i]], magnitudes[i] = values[moments[i]];
    Loads found{
        values[fx1] * rx_, values[fx2] * rx_, values[fy1] * ry_,
        values[fy2] * ry_, values[fxy] * rt_, value(plat),
        value(pdfl),       value(pbst),       counting_moments(option_, flags, magnitudes, loads.moment_anywhere)};
    // Combinations, waves and analyses give stresses of 0 with their rounding, where some formulas jump.
    const std::array stresses = {&found.sigx1, &found.sigx2, &found.sigy1, &found.sigy2, &found.tau};
    float largest = 0;
    for (const float* stress : stresses) largest = std::max(largest, std::abs(*stress));
    for (float* stress : stresses) *stress = without_rounding(*stress, largest);
    return found;
}

} // namespace quav
