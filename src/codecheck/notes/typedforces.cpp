#include "codecheck/notes/typedforces.h"

#include "codecheck/api/member.h"
#include "codecheck/drivers.h"
#include "model/modelload.h"
#include "model/settings/settings.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace quav {
namespace {

/// A direction, the members that run along it, and the forces there.
struct Direction {
    ModelType members;
    std::array<LoadComponent, 2> forces;
};
constexpr Direction directions[] = {{ModelType::STF, {fx1, fx2}}, {ModelType::GIR, {fy1, fy2}}};

/// A plate or member of a field.
struct Part {
    SurveyedModel* model;
    std::array<float, 3> stress_by_force{}; ///< along x, along y, shear
    float fy = 0;
    bool takes_force = true; ///< API's stiffeners of some types do not

    Part(SurveyedModel& surveyed, std::string_view code) : model(&surveyed) {
        const CapacityModel values = CapacityModel::read(surveyed.record);
        int ignored = 0;
        CCPREP(values, stress_by_force[0], stress_by_force[1], stress_by_force[2], ignored);
        fy = values.material.fy;
        takes_force = code != "API" || values.type != ModelType::STF || api::takes_force_along(values.member_type);
    }
    bool is_plate() const { return model->type == ModelType::PLT; }
};

/// A part of a field under one resultcase.
struct LoadedPart {
    const Part* part;
    SurveyedPair* pair;
    ModelLoad load;

    /// Whether any force in the plane gives a stress that counts, or any of those along x.
    bool has_force(bool along_x_alone) const {
        static constexpr std::pair<LoadComponent, std::size_t> forces[] = {
            {fx1, 0}, {fx2, 0}, {fy1, 1}, {fy2, 1}, {fxy, 2}};
        return std::ranges::any_of(load.parts, [&](const ModelLoad::Part& values) {
            return std::ranges::any_of(std::span(forces).first(along_x_alone ? 2 : 5), [&](const auto& force) {
                return std::abs(values.values[force.first]) * part->stress_by_force[force.second] >
                       negligible_stress * part->fy;
            });
        });
    }

    /// The smaller one of both edges.
    float compression(std::size_t direction, const AtPhase& at) const {
        const auto& [fixed, real, imaginary] = load.parts;
        float least = std::numeric_limits<float>::max();
        for (const LoadComponent force : directions[direction].forces)
            least = std::min(least, -at(fixed.values[force], real.values[force], imaginary.values[force]));
        return least * part->stress_by_force[direction];
    }
};

/// The parts of a field that have a load in a resultcase.
class LoadedField {
public:
    LoadedField(std::vector<Part>& parts, std::size_t resultcase) : all_(parts), resultcase_(resultcase) {
        for (Part& part : parts) {
            if (!part.model->has_load(resultcase)) continue;
            SurveyedPair& pair = part.model->under(resultcase);
            parts_.push_back({&part, &pair, ModelLoad::read_values(pair.load)});
        }
    }

    void look_at_values() {
        for (const auto& [part, pair, load] : parts_) {
            pair->at_one_edge = pair->typed && load.acts_at_one_edge(name_of(part->model->type));
            pair->pressed = pair->typed && load.acts(plat);
        }
    }

    /// Marks the members whose stress is too low beside that of the plates, at the angle where these have most of it.
    void look_at_members(int kind, std::span<const float> angles) {
        constexpr float too_low = 0.85F; // of the plates' stress
        const auto plates = std::ranges::count_if(parts_, [](const LoadedPart& p) { return p.part->is_plate(); });
        if (plates == 0 || plates != std::ranges::count_if(all_, &Part::is_plate)) return;
        for (std::size_t direction = 0; direction < std::size(directions); ++direction) {
            AtPhase worst(kind, angles.front());
            for (const float angle : angles)
                if (const AtPhase at(kind, angle); of_plates(direction, at) > of_plates(direction, worst)) worst = at;
            const float least = of_plates(direction, worst);
            for (LoadedPart& member : parts_)
                if (member.part->model->type == directions[direction].members && member.pair->typed &&
                    member.part->takes_force && least >= negligible_stress * member.part->fy)
                    member.pair->too_small = member.compression(direction, worst) < too_low * least;
        }
    }

    /// Marks the other parts when a force in the plane was typed for one of these. A pressure may act on one alone.
    /// @param stiffeners_cover_plates  a loaded stiffener is enough for all plates
    void look_at_others(bool stiffeners_cover_plates) {
        const auto any_force = [&](bool along_x_alone) {
            return std::ranges::any_of(
                parts_, [&](const LoadedPart& p) { return p.pair->typed && p.has_force(along_x_alone); });
        };
        const bool any = any_force(false);
        const bool any_along_x = any_force(true); // stiffened panels take no others
        const bool covered = stiffeners_cover_plates && std::ranges::any_of(parts_, [](const LoadedPart& p) {
                                 return p.part->model->type == ModelType::STF;
                             });
        for (Part& part : all_) {
            if (part.model->has_load(resultcase_) || (covered && part.is_plate())) continue;
            const bool stiffened_panel = part.model->type == ModelType::USP;
            if (!stiffened_panel && !any) continue;
            SurveyedPair& pair = part.model->under(resultcase_); // moves the others of the model
            pair.lacks_force = !pair.lacks_sum && (!stiffened_panel || any_along_x);
            pair.needs_no_load = stiffened_panel && !any_along_x;
        }
    }

private:
    float of_plates(std::size_t direction, const AtPhase& at) const {
        float least = std::numeric_limits<float>::max();
        for (const LoadedPart& part : parts_)
            if (part.part->is_plate()) least = std::min(least, part.compression(direction, at));
        return least;
    }

    std::vector<Part>& all_;
    std::size_t resultcase_;
    std::vector<LoadedPart> parts_;
};

} // namespace

void look_at_typed_forces(Survey& survey) {
    static constexpr float at_rest = 0;
    const std::vector<float> angles = CheckOptions::current(design_code()).angles;
    std::map<std::string, std::vector<SurveyedModel*>> fields;
    std::map<std::string, std::set<std::size_t>> typed; // resultcases
    for (SurveyedModel& model : survey.models) {
        if (model.assembly.empty()) continue;
        fields[model.assembly].push_back(&model);
        for (const SurveyedPair& pair : model.pairs)
            if (pair.typed) typed[model.assembly].insert(pair.resultcase);
    }
    for (const auto& [assembly, resultcases] : typed) {
        std::vector<Part> parts;
        for (SurveyedModel* model : fields[assembly]) parts.emplace_back(*model, survey.code.name);
        for (const std::size_t resultcase : resultcases) {
            LoadedField field(parts, resultcase);
            field.look_at_values();
            const int kind = survey.resultcases[resultcase].kind;
            if (kind == 0)
                field.look_at_members(kind, std::span(&at_rest, 1));
            else if (!angles.empty())
                field.look_at_members(kind, angles);
            field.look_at_others(survey.code.stiffeners_cover_plates != nullptr);
        }
    }
}

} // namespace quav
