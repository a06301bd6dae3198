/*
 * Carries the material of changed plates over to the stiffeners and girders beside them.
 * Neighbours are found through the numbers in the names: each changed plate gives the names of its
 * possible neighbours, and each of those that exists looks at all its plates again. The plates
 * must be written before the call, since they are read from the database.
 */
#include "capacity/assemblies/platematerials.h"

#include "capacity/assemblies/creators.h"
#include "model/capacitymodel.h"
#include "model/outdatedresults.h"
#include "model/tables/fields.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <limits>
#include <set>
#include <string>

namespace quav {
namespace {

NamedField model_name("BCM.NAME");

/// The numbers in a model's name: girder field and number in it, or number of the girder.
std::array<int, 2> numbers_of(const CapacityModel& model) {
    // Skips the assembly and one character more: a rest of "2.3" gives {2, 3}, and "4" gives {4,
    // 0}. The min keeps the start inside a shorter name.
    std::array<int, 2> numbers{};
    const std::string name = model.name.str();
    const char* end = name.data() + name.size();
    const char* first = name.data() + std::min(model.assembly.str().size() + 1, name.size());
    const char* point = std::from_chars(first, end, numbers[0]).ptr;
    if (point != end) std::from_chars(point + 1, end, numbers[1]);
    return numbers;
}

struct Least {
    float E = std::numeric_limits<float>::max();
    float fy = std::numeric_limits<float>::max();

    /// Plates of a girder field, from the first to the last one of them.
    void add_plates(TextIn assembly, int field, int first, int last = std::numeric_limits<int>::max()) {
        // The first number without a record ends the walk, which is how a call without a last
        // plate stops.
        for (int k = first; k <= last; ++k) {
            const int record = model_name.find(BCMNMG(assembly, 'P', field, k));
            if (record == -1) return;
            const ModelMaterial material = CapacityModel::read(record).material;
            // The two minima are separate and may come from different plates.
            E = std::min(E, material.E);
            fy = std::min(fy, material.fy);
        }
    }
};

Least least_beside(const CapacityModel& member) {
    const auto [f, k] = numbers_of(member);
    Least least;
    // Stiffener 3 of field 2 lies between plates 3 and 4 of it; girder 2 takes all plates of
    // fields 2 and 3.
    if (member.type == ModelType::STF) {
        least.add_plates(member.assembly, f, k, k + 1);
    } else {
        least.add_plates(member.assembly, f, 1);
        least.add_plates(member.assembly, f + 1, 1);
    }
    return least;
}

} // namespace

void update_plate_materials(std::span<const int> changed) {
    // A set, so that a member between two changed plates is handled once.
    std::set<std::string> members;
    for (const int record : changed) {
        const CapacityModel plate = CapacityModel::read(record);
        if (plate.type != ModelType::PLT) continue;
        const auto [f, k] = numbers_of(plate);
        // The reverse of least_beside: plate 3 touches stiffeners 2 and 3. At an edge one of the
        // names has no record and is passed over below.
        for (const int before : {k - 1, k}) members.insert(BCMNMG(plate.assembly, 'S', f, before));
        for (const int girder : {f - 1, f}) members.insert(BCMNMG(plate.assembly, 'G', girder));
    }
    for (const std::string& name : members) {
        const int record = model_name.find(name);
        if (record == -1) continue;
        CapacityModel model = CapacityModel::read(record);
        ModelSection& section = model.type == ModelType::STF ? model.stiffener : model.girder;
        const Least plates = least_beside(model);
        if (section.plate_E == plates.E && section.plate_fy == plates.fy) continue;
        section.plate_E = plates.E;
        section.plate_fy = plates.fy;
        model.write();
        delete_outdated_results(name, "ALL");
    }
}

} // namespace quav
