#include "capacity/assemblies/formervalues.h"

#include "capacity/assemblies/neighbours.h"
#include "capacity/transfer/outdated.h"
#include "femodel/resultsfile.h"
#include "model/materials.h"
#include "model/sections/dimensions.h"
#include "model/tables/fields.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <set>
#include <string>
#include <utility>

namespace quav {
namespace {

/// The profiles that parts can have from the sections of today.
class KnownProfiles {
public:
    KnownProfiles() {
        for (const Profile& profile : all_profiles()) known_.insert({profile, profile_in_panel(profile)});
    }
    /// Also for a part that never had one: a girder without stiffeners has a small bar in their place.
    bool contains(const Profile& profile) const {
        return profile.hw == 0 || (profile.hw == profile.tw && profile.bf == 0) || known_.contains(profile);
    }

private:
    std::set<Profile> known_;
};

/// Assemblies that are named anyway, since they are not those of the open results file.
class OtherAssemblies {
public:
    bool contains(const Text<8>& name) {
        const auto [found, is_new] = known_.try_emplace(name.str());
        if (is_new) found->second = is_of_other_file(names_.find(name));
        return found->second;
    }

private:
    NamedField names_{"CMA.NAME"};
    std::map<std::string, bool> known_;
};

/// A capacity model beside the sections and materials of today.
struct Part {
    int record = -1;
    std::string name;
    std::string assembly;
    ModelType type = ModelType::unknown;
    bool counts = false; ///< it is checked, or its steel is for a member beside it
    bool other_section = false;
    bool other_material = false;
    bool other_plates = false; ///< a plate beside it has a former material, which counts for a member, too
};

std::vector<Part> compared_parts(const DesignCode& code) {
    static NamedField names("BCM.NAME");
    const KnownProfiles profiles;
    const std::set<ModelMaterial> materials = all_materials();
    OtherAssemblies others;
    std::vector<Part> parts;
    for (const int record : names.records()) {
        const CapacityModel model = CapacityModel::read(record);
        Part part{record, model.name.str(), model.assembly.str(), model.type};
        part.counts = is_selected_model(record) && code.checks(model.type);
        part.other_section = !profiles.contains(model.stiffener) || !profiles.contains(model.girder);
        part.other_material = model.material != ModelMaterial() && !materials.contains(model.material);
        if ((part.other_section || part.other_material) && others.contains(model.assembly))
            part.other_section = part.other_material = false;
        parts.push_back(std::move(part));
    }
    return parts;
}

void look_at_plates_of_members(std::vector<Part>& parts) {
    std::map<int, Part*> plates; // with a former material
    for (Part& part : parts)
        if (part.type == ModelType::PLT && part.other_material) plates.emplace(part.record, &part);
    if (plates.empty()) return;
    for (Part& part : parts) {
        if (!part.counts || !is_member(part.type)) continue;
        for (const int plate : plates_beside(CapacityModel::read(part.record)))
            if (const auto found = plates.find(plate); found != plates.end())
                part.other_plates = found->second->counts = true;
    }
}

} // namespace

std::vector<Note> notes_of_former_values(const DesignCode& code) {
    std::vector<Part> parts = compared_parts(code);
    look_at_plates_of_members(parts);
    NamedModels with_section, with_material, with_plates;
    for (const Part& part : parts) {
        if (!part.counts) continue;
        if (part.type != ModelType::PLT) with_section.look_at(part.name, part.assembly, part.other_section);
        with_material.look_at(part.name, part.assembly, part.other_material);
        if (is_member(part.type))
            with_plates.look_at(part.name, part.assembly, part.other_plates && !part.other_material);
    }
    const std::vector<std::string> advice = {"CHANGE CAPACITY-MODEL gives them the new one."};
    Note of_materials = note_about(
        "These parts keep a material that has changed since:", lines_of_names(with_material.names()), advice);
    std::ranges::move(lines_of_names(with_plates.names(), "Members that follow these plates"),
                      std::back_inserter(of_materials));
    return {
        note_about("These parts keep a section that has changed since:", lines_of_names(with_section.names()), advice),
        of_materials};
}

} // namespace quav
