#include "capacity/assemblies/neighbours.h"

#include "capacity/assemblies/creators.h"
#include "capacity/assemblies/deletions.h"
#include "model/tables/fields.h"
#include "services/output/messages.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace quav {
namespace {

struct {
    NamedField name{"BCM.NAME"};
    NamedField assembly{"BCM.CMA"};
    NamedField type{"BCM.TYP"};
    NamedField panel{"BCM.PAN"};
    NamedField material{"BCM.MAT"};
    NamedField stiffener{"BCM.STF"};
    NamedField girder{"BCM.GIR"};
} fields;

constexpr int all = std::numeric_limits<int>::max();

/// Plates of a girder field, from the first to the last one of them.
struct Plates {
    int field;
    int first;
    int last;
};

/// What a member keeps of the plates on one side of it.
struct Least {
    float t = std::numeric_limits<float>::max();
    float E = std::numeric_limits<float>::max();
    float fy = std::numeric_limits<float>::max();
};

Least operator&(const Least& a, const Least& b) {
    return {std::min(a.t, b.t), std::min(a.E, b.E), std::min(a.fy, b.fy)};
}

/// A model with the plates before and after it; for a panel all plates are before it.
struct Member {
    int record;
    Least before;
    Least after;
};

int plate(TextIn assembly, int field, int number) {
    return fields.name.find(BCMNMG(assembly, 'P', field, number));
}

Least least_of(TextIn assembly, const Plates& plates) {
    Least least;
    for (int k = plates.first; k <= plates.last; ++k) {
        const int record = plate(assembly, plates.field, k);
        if (record == -1) break;
        const auto [fy, fp, E, ny] = fields.material.first_reals<4>(record);
        least = least & Least{fields.panel.first_reals<3>(record)[2], E, fy};
    }
    return least;
}

/// A model by its type and its numbers, as the name tells them: girder field and number in it, or number of the girder.
struct Place {
    Text<3> type;
    Text<8> assembly;
    int f = 0;
    int k = 0;
};

Place place_of(int model) {
    Place place{fields.type.text<3>(model), fields.assembly.text<8>(model)};
    const std::string name = fields.name.text<16>(model).str();
    const char* end = name.data() + name.size();
    const char* numbers = name.data() + std::min(place.assembly.str().size() + 1, name.size());
    const char* point = std::from_chars(numbers, end, place.f).ptr;
    if (point != end) std::from_chars(point + 1, end, place.k);
    return place;
}

/// The stiffeners, girders and panels that some of these models are attached to, each once, by name.
std::map<std::string, Member> members_beside(std::span<const int> models) {
    std::map<std::string, Member> members;
    for (const int model : models) {
        const auto [type, assembly, f, k] = place_of(model);
        if (type != "PLT") continue;
        const auto add = [&](const std::string& name, const Plates& before, const Plates& after) {
            if (members.contains(name)) return;
            const int record = fields.name.find(name);
            if (record != -1) members[name] = {record, least_of(assembly, before), least_of(assembly, after)};
        };
        if (k > 1) add(BCMNMG(assembly, 'S', f, k - 1), {f, k - 1, k - 1}, {f, k, k});
        add(BCMNMG(assembly, 'S', f, k), {f, k, k}, {f, k + 1, k + 1});
        if (f > 1) add(BCMNMG(assembly, 'G', f - 1), {f - 1, 1, all}, {f, 1, all});
        add(BCMNMG(assembly, 'G', f), {f, 1, all}, {f + 1, 1, all});
        for (const char panel : {'O', 'U'}) {
            const std::string name = BCMNMG(assembly, panel);
            const int record = members.contains(name) ? -1 : fields.name.find(name);
            if (record == -1) continue;
            Least least;
            for (int field = 1; plate(assembly, field, 1) != -1; ++field)
                least = least & least_of(assembly, {field, 1, all});
            members[name] = {record, least, {}};
        }
    }
    return members;
}

/// Whether a member has the thickness of the plates beside it.
bool has_thickness_of_plates(const Member& member) {
    const Text<3> type = fields.type.text<3>(member.record);
    const auto panel = fields.panel.first_reals<5>(member.record);
    if (type == "USP") return panel[3] == member.before.t;
    if (type == "OSP") return panel[4] == member.before.t;
    return panel[3] == member.before.t && panel[4] == member.after.t;
}

/// The first stiffener of the girder fields from one to another; -1 when they have none.
int first_stiffener(TextIn assembly, int from, int to) {
    for (int f = from; f <= to && plate(assembly, f, 1) != -1; ++f) {
        const int record = fields.name.find(BCMNMG(assembly, 'S', f, 1));
        if (record != -1) return record;
    }
    return -1;
}

/// Whether a girder or panel has the sections of the stiffener and the girder that it was made with.
bool has_sections_of_members(int model) {
    const auto [type, assembly, f, k] = place_of(model);
    const bool of_girder = type == "GIR";
    const int stiffener = first_stiffener(assembly, of_girder ? f : 1, of_girder ? f + 1 : all);
    const int girder = of_girder ? -1 : fields.name.find(BCMNMG(assembly, 'G', 1));
    const auto same = [&](NamedField& own, NamedField& of_member, int member) {
        return member == -1 || own.first_reals<4>(model) == of_member.first_reals<4>(member);
    };
    if (type == "USP" && stiffener == -1) return same(fields.stiffener, fields.girder, girder);
    return same(fields.stiffener, fields.stiffener, stiffener) && same(fields.girder, fields.girder, girder);
}

void warn(TextIn what, std::span<const std::string> models) {
    if (models.empty()) return;
    constexpr std::size_t most_named = 10;
    MSGPUT("WARNING: These Capacity Models have another");
    MSGPUT("         " + what.str() + " than their neighbours now:");
    for (const std::string& name : models.first(std::min(models.size(), most_named))) MSGPUT("           " + name);
    if (models.size() > most_named) MSGPUT("           and " + std::to_string(models.size() - most_named) + " more");
    MSGPUT("         Change it for them, too.");
    MSGUSE(1);
}

} // namespace

void update_plate_materials(std::span<const int> changed) {
    for (const auto& [name, member] : members_beside(changed)) {
        const Text<3> type = fields.type.text<3>(member.record);
        if (type != "STF" && type != "GIR") continue;
        NamedField& section = type == "STF" ? fields.stiffener : fields.girder;
        const Least plates = member.before & member.after;
        auto values = section.first_reals<8>(member.record);
        if (values[6] == plates.E && values[7] == plates.fy) continue;
        values[6] = plates.E;
        values[7] = plates.fy;
        section.put(member.record, values);
        tell(0, {"Material of attached plates has been changed for CM", name});
        int status = 0;
        delete_outdated_results(name, "ALL", status);
    }
}

void warn_of_plate_thickness(std::span<const int> changed) {
    std::vector<std::string> others;
    for (const auto& [name, member] : members_beside(changed))
        if (!has_thickness_of_plates(member)) others.push_back(name);
    warn("plate thickness", others);
}

void warn_of_sections(std::span<const int> changed) {
    std::set<std::string> beside;
    for (const int model : changed) {
        const auto [type, assembly, f, k] = place_of(model);
        if (type != "STF" && type != "GIR") continue;
        beside.insert({BCMNMG(assembly, 'O'), BCMNMG(assembly, 'U')});
        if (type == "STF") beside.insert({BCMNMG(assembly, 'G', f - 1), BCMNMG(assembly, 'G', f)});
    }
    std::vector<std::string> others;
    for (const std::string& name : beside) {
        const int record = fields.name.find(name);
        if (record != -1 && !has_sections_of_members(record)) others.push_back(name);
    }
    warn("section", others);
}

} // namespace quav
