#include "capacity/transfer/formervalues.h"

#include "capacity/transfer/outdated.h"
#include "femodel/resultsfile.h"
#include "model/materials.h"
#include "model/sections/dimensions.h"
#include "model/tables/fields.h"

#include <algorithm>
#include <map>
#include <set>
#include <string>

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
        if (is_new) found->second = results_file_open() && match_with_file(names_.find(name)) != FileMatch::same;
        return found->second;
    }

private:
    NamedField names_{"CMA.NAME"};
    std::map<std::string, bool> known_;
};

} // namespace

std::vector<Note> notes_of_former_values(const DesignCode& code) {
    static NamedField names("BCM.NAME");
    follow_results_file(false); // sections and materials are those of today
    const KnownProfiles profiles;
    const std::set<ModelMaterial> materials = all_materials();
    OtherAssemblies others;
    NamedModels with_section;
    NamedModels with_material;
    for (const int record : names.records()) {
        const ModelType type = type_of_model(record);
        if (!is_selected_model(record) || !code.checks(type)) continue;
        const CapacityModel model = CapacityModel::read(record);
        const bool other_section = !profiles.contains(model.stiffener) || !profiles.contains(model.girder);
        const bool other_material = model.material != ModelMaterial() && !materials.contains(model.material);
        const bool is_named = (other_section || other_material) && others.contains(model.assembly);
        const std::string name = model.name.str();
        const std::string assembly = model.assembly.str();
        if (type != ModelType::PLT) with_section.look_at(name, assembly, other_section && !is_named);
        with_material.look_at(name, assembly, other_material && !is_named);
    }
    const std::vector<std::string> advice = {"CHANGE CAPACITY-MODEL gives them the new one."};
    return {
        note_about("These parts keep a section that has changed since:", lines_of_names(with_section.names()), advice),
        note_about("These parts keep a material that has changed since:", lines_of_names(with_material.names()),
                   advice)};
}

} // namespace quav
