/*
 * Tries the pressure of a member on the plates beside it that have none, and marks with
 * lacks_pressure those that would fail under it. Models are grouped by assembly first, and only an
 * assembly with a gap in the loads of its plates goes on to the trials. There a member's pressed
 * loads are taken in rising order of resultcase, so that a combination can build on what was found
 * for its parts. The marks go straight into the survey.
 */
#include "codecheck/notes/unloadedplates.h"

#include "capacity/assemblies/neighbours.h"
#include "codecheck/notes/trials.h"
#include "model/modelload.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace quav {
namespace {

struct Field {
    std::vector<SurveyedModel*> plates, members;

    /// Whether any plate lacks a load that a member has, or a typed one has no pressure.
    bool is_incomplete() const {
        std::vector<std::size_t> loaded;
        for (const SurveyedModel* member : members)
            for (const SurveyedPair& pair : member->pairs)
                if (pair.has_load()) loaded.push_back(pair.resultcase);
        std::ranges::sort(loaded);
        // Members share result cases, so an index may come up many times; unique needs the sort
        // before it.
        loaded.erase(std::ranges::unique(loaded).begin(), loaded.end());
        return std::ranges::any_of(plates, [&](const SurveyedModel* plate) {
            return std::ranges::any_of(loaded, [&](std::size_t r) {
                const SurveyedPair* pair = plate->find(r);
                // A summed load without pressure is no gap by itself; only a typed one, or none at
                // all, counts.
                return pair == nullptr || !pair->has_load() || (pair->typed && !pair->pressed);
            });
        });
    }
};

/// A member with its loads that have a pressure, by resultcase. A plate without a load has the same stresses.
struct PressedMember {
    LoadReader reader;
    std::map<std::size_t, PhasedLoad> loads;

    PressedMember(const SurveyedModel& surveyed, const CapacityModel& model, const CheckOptions& options)
        : reader(model, moment_option(options.moments)) {
        for (const SurveyedPair& pair : surveyed.pairs) {
            if (!pair.has_load()) continue;
            const ModelLoad held = ModelLoad::read_values(pair.load);
            if (!held.acts(plat)) continue;
            PhasedLoad load = held;
            // The 1 taken off here reaches only plates without a load of their own, as
            // with_pressure_of takes nothing but plat from this load.
            for (LoadValues& values : load.parts)
                for (const LoadComponent force : {fx1, fx2}) values[force] -= 1; // NPD checks no plate without any
            loads.emplace(pair.resultcase, std::move(load));
        }
    }
};

class PlateCheck {
public:
    explicit PlateCheck(Survey& survey) : survey_(survey), trials_(survey.code) {}

    void look_beside(const SurveyedModel& member, const std::unordered_map<int, SurveyedModel*>& plates) {
        const CapacityModel model = CapacityModel::read(member.record);
        const PressedMember pressed(member, model, trials_.options());
        if (pressed.loads.empty()) return;
        std::vector<SurveyedModel*> beside;
        // Records that belong to no surveyed plate drop out here.
        for (const int record : plates_beside(model))
            if (const auto plate = plates.find(record); plate != plates.end()) beside.push_back(plate->second);
        std::vector<bool> comes_through_any(survey_.resultcases.size()); // the pressure: the others may have none
        for (const auto& [r, load] : pressed.loads)
            comes_through_any[r] = std::ranges::any_of(beside, [&](const SurveyedModel* plate) {
                const SurveyedPair* pair = plate->find(r);
                return pair != nullptr && pair->pressed;
            });
        for (SurveyedModel* plate : beside) look_at(*plate, pressed, comes_through_any);
    }

private:
    void look_at(SurveyedModel& plate, const PressedMember& member, const std::vector<bool>& comes_through_any) {
        std::optional<CheckedModel> checked;
        std::vector<bool> lacks(survey_.resultcases.size()); // the pressure, or that of a part of the combination
        // A gap in a part passes on to its sum: if case 2 sums 0 and 1 and lacks[0] is set,
        // lacks[2] follows, provided the plate has a summed load there. This needs the rising
        // order of the map. Cases without pressure on the member stay false.
        for (const auto& [r, pressed] : member.loads) {      // parts stand before what contains them
            const SurveyedPair* own = plate.find(r);
            const bool has_load = own != nullptr && own->has_load();
            if (!has_load)
                lacks[r] = true;
            else if (own->typed) // one of 0 tells that nothing acts
                lacks[r] = !comes_through_any[r] && what_acts(*own) != Acting::nothing;
            else
                lacks[r] = std::ranges::any_of(survey_.resultcases[r].summed, [&](auto part) { return lacks[part]; });
            const bool is_named = own != nullptr && (own->lacks_sum || own->lacks_force || own->lacks_pressure);
            // Stands after lacks[r] is set: a plate that is already marked, perhaps through
            // another member, needs no second trial, but its sums must still see the gap.
            if (!lacks[r] || is_named) continue;
            // Prepared for the first trial and kept for the later ones, so a plate without gaps
            // costs no preparation.
            if (!checked) checked.emplace(trials_.prepare(plate));
            // A load borrowed from the member has to be read with the member's reader, the plate's
            // own load with one for the plate.
            checked->loads = has_load ? LoadReader(checked->model, MomentOption::all) : member.reader;
            const PhasedLoad load = has_load ? with_pressure_of(pressed, ModelLoad::read_values(own->load)) : pressed;
            const std::optional<Finding> finding = trials_.check(*checked, survey_.resultcases[r], load);
            if (finding && fails(*finding)) plate.under(r).lacks_pressure = true;
        }
    }

    // Changes the pressure alone, part by part, and leaves the plate's other loads. Both loads
    // must have the same number of parts.
    static PhasedLoad with_pressure_of(const PhasedLoad& pressed, PhasedLoad load) {
        for (std::size_t p = 0; p < load.parts.size(); ++p) load.parts[p][plat] = pressed.parts[p][plat];
        load.given[plat] = true;
        return load;
    }

    /// Buckling may be left to the check of the stiffeners.
    bool fails(const Finding& finding) const {
        const bool covered = survey_.code.stiffeners_cover_plates != nullptr;
        // UClat counts by its size, so -1.2 fails like 1.2. The buckling status decides only where
        // the code has no stiffener check to cover it.
        return std::abs(finding.UClat()) >= 1 || (!covered && !finding.CCstat.starts_with("OK"));
    }

    Survey& survey_;
    const Trials trials_;
};

} // namespace

void look_at_unloaded_plates(Survey& survey) {
    std::map<std::string, Field> fields;
    std::unordered_map<int, SurveyedModel*> plates;
    // Fields and map keep pointers into survey.models, so no model may be added or moved until the
    // checks are done.
    for (SurveyedModel& model : survey.models) {
        if (model.type == ModelType::PLT) {
            fields[model.assembly].plates.push_back(&model);
            plates.emplace(model.record, &model);
        } else if (is_member(model.type)) {
            fields[model.assembly].members.push_back(&model);
        }
    }
    PlateCheck check(survey);
    for (const auto& [assembly, field] : fields)
        if (field.is_incomplete())
            for (const SurveyedModel* member : field.members) check.look_beside(*member, plates);
}

} // namespace quav
