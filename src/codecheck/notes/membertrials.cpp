#include "codecheck/notes/membertrials.h"

#include "capacity/assemblies/neighbours.h"
#include "capacity/transfer/pressure.h"
#include "codecheck/loads.h"
#include "model/modelload.h"

#include <cmath>

namespace quav {

void MemberTrials::look_at(const SurveyedModel& model, const SurveyedCase& resultcase, SurveyedPair& pair) {
    if (!pair.has_load() || !is_member(model.type) || !model.selected || !resultcase.selected) return;
    const ModelLoad load = ModelLoad::read_values(pair.load);
    pair.lacks_bending = !pair.typed && fails_when_bent(model, resultcase, load);
    pair.fails_at_supports = code_.leaves_supports_out && fails_at_supports(model, resultcase, load);
    pair.needs_first_stiffener = model.type == ModelType::GIR && fails_with_smaller_stiffener(model, resultcase, load);
}

bool MemberTrials::fails(const CheckedModel& model, const SurveyedCase& resultcase, const ModelLoad& load) const {
    const std::optional<Finding> finding = trials_.check(model, resultcase, load);
    return finding && !finding->CCstat.starts_with("OK");
}

const CheckedModel& MemberTrials::prepared(const SurveyedModel& model) {
    if (!last_ || last_->first != model.record) last_.emplace(model.record, trials_.prepare(model));
    return last_->second;
}

/// Whether the analysis does not bend a member between its ends as the pressure on it does, and it would fail then:
/// stiffeners are often one element long. A correction of its moments adds that.
bool MemberTrials::fails_when_bent(const SurveyedModel& model, const SurveyedCase& resultcase, ModelLoad load) {
    if (!load.given[Mbend] || !load.acts(plat) || !load.unplaced().empty()) return false; // or typed in its parts
    const CheckedModel& member = prepared(model);
    if (has_lateral_moments(member.model.correction)) return false;
    constexpr float least = 0.25F; // of the bending under the largest pressure, which may not act everywhere
    const float q = member.model.moment_of_pressure();
    for (ModelLoad::Part& part : load.parts) {
        LoadValues& v = part.values;
        const float of_pressure = q * v[plat];
        if (std::abs(v[Mbmid] - (v[Mbend1] + v[Mbend2]) / 2) > least * std::abs(of_pressure / 8)) return false;
        v[Mbend1] -= of_pressure / 12;
        v[Mbmid] += of_pressure / 24;
        v[Mbend2] -= of_pressure / 12;
    }
    select_largest_moment(load);
    return fails(member, resultcase, load);
}

/// Whether a pressure alone makes a member fail where the code does not look.
bool MemberTrials::fails_at_supports(const SurveyedModel& model, const SurveyedCase& resultcase, ModelLoad load) {
    if (!load.acts(plat) || has_moments(load.given)) return false;
    load.given[Mbend1] = true; // beside a moment, be it 0, the pressure counts at all places
    return fails(prepared(model), resultcase, load);
}

/// Girders are checked with the first stiffener beside them, though the others may be smaller.
bool MemberTrials::fails_with_smaller_stiffener(const SurveyedModel& model, const SurveyedCase& resultcase,
                                                ModelLoad load) {
    const auto [place, fresh] = girders_.try_emplace(model.record);
    if (fresh) place->second = with_smaller_stiffener(CapacityModel::read(model.record));
    if (!place->second) return false;
    const auto& [girder, factors] = *place->second;
    for (ModelLoad::Part& part : load.parts) part.values[fx1] *= factors[0], part.values[fx2] *= factors[1];
    return fails(girder, resultcase, load);
}

std::optional<MemberTrials::Girder> MemberTrials::with_smaller_stiffener(CapacityModel girder) const {
    const std::optional<StiffenersBeside> beside = smaller_stiffeners(girder);
    if (!beside) return {};
    const auto stress_by_force = [&](float area) {
        girder.stiffener = {Profile{.hw = area, .tw = 1}};
        float across = 0, ignored = 0;
        int status = 0;
        CCPREP(girder, across, ignored, ignored, status);
        return across;
    };
    std::array<float, 2> factors{};
    for (std::size_t side = 0; side < factors.size(); ++side)
        factors[side] = stress_by_force(beside->areas[side]) / stress_by_force(beside->smallest.area());
    girder.stiffener = {beside->smallest};
    return Girder{trials_.prepare(girder), factors};
}

} // namespace quav
