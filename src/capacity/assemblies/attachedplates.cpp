/*
 * Finds the stiffeners, girders and panels beside changed plates and compares the plate data they
 * keep with the plates as they are now. The link between them is the name: members_beside takes
 * field and number from a plate's name, builds the names of its neighbours and collects the least
 * values on each side of them. One caller writes the least E and fy into stiffeners and girders
 * and deletes outdated results; the other only reports thicknesses that differ. Both read the
 * plates from the database, so the changes must be stored there before the call.
 */
#include "capacity/assemblies/attachedplates.h"

#include "capacity/assemblies/creators.h"
#include "capacity/assemblies/deletions.h"
#include "model/tables/fields.h"
#include "services/output/messages.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <map>
#include <ranges>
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

// As the last plate this means no limit: least_of stops at the first number that has no plate.
constexpr int all = std::numeric_limits<int>::max();

/// Plates of a girder field, from the first to the last one of them.
struct Plates {
    int field;
    int first;
    int last;
};

/// What a member keeps of the plates on one side of it.
struct Least {
    // The largest float is neutral for a minimum, so a side without plates does not affect the
    // least of both sides.
    float t = std::numeric_limits<float>::max();
    float E = std::numeric_limits<float>::max();
    float fy = std::numeric_limits<float>::max();
};

// Each value is taken on its own, so t, E and fy of the result may come from different plates.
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
        // Plates are numbered without gaps as far as this loop is concerned: it does not look
        // behind a missing number.
        if (record == -1) break;
        const std::vector<float> material = fields.material.reals(record);
        least = least & Least{fields.panel.reals(record)[2], material[2], material[0]};
    }
    return least;
}

/// Field and number of the plate DECKP2.4 of assembly DECK.
bool place_of(TextIn assembly, const std::string& name, int& field, int& number) {
    const char* end = name.data() + name.size();
    // For DECKP2.4 the start skips DECK and the P. The first number ends at the point, which gives
    // field 2, and the second starts one character later, which gives number 4. A name that ends
    // after the first number is refused.
    const auto [point, error] = std::from_chars(name.data() + assembly.trimmed().size() + 1, end, field);
    return error == std::errc() && point != end && std::from_chars(point + 1, end, number).ec == std::errc();
}

/// The stiffeners, girders and panels that some of these models are attached to, each once, by name.
std::map<std::string, Member> members_beside(std::span<const int> models) {
    std::map<std::string, Member> members;
    for (const int model : models) {
        // Callers may pass models of other types; those are passed over here.
        if (fields.type.text<3>(model) != "PLT") continue;
        const Text<8> assembly = fields.assembly.text<8>(model);
        int f = 0;
        int k = 0;
        if (!place_of(assembly, fields.name.text<16>(model).str(), f, k)) continue;
        const auto add = [&](const std::string& name, const Plates& before, const Plates& after) {
            // Two changed plates may share a neighbour. Its plates follow from its own place and
            // not from the plate that led to it, so the first entry is as good as a later one.
            if (members.contains(name)) return;
            const int record = fields.name.find(name);
            if (record != -1) members[name] = {record, least_of(assembly, before), least_of(assembly, after)};
        };
        // Stiffener k stands between plates k and k + 1. Plate 2.4 therefore touches S 2.3 and S
        // 2.4, and as the last plate of its field it has no S 2.4, which add then does not find.
        if (k > 1) add(BCMNMG(assembly, 'S', f, k - 1), {f, k - 1, k - 1}, {f, k, k});
        add(BCMNMG(assembly, 'S', f, k), {f, k, k}, {f, k + 1, k + 1});
        // Girder f stands between fields f and f + 1 and touches all their plates, so each side
        // takes the least of a whole field.
        if (f > 1) add(BCMNMG(assembly, 'G', f - 1), {f - 1, 1, all}, {f, 1, all});
        add(BCMNMG(assembly, 'G', f), {f, 1, all}, {f + 1, 1, all});
        for (const char panel : {'O', 'U'}) {
            const std::string name = BCMNMG(assembly, panel);
            // A panel that is already in the map is treated as not found, which saves going
            // through the whole assembly again for each changed plate.
            const int record = members.contains(name) ? -1 : fields.name.find(name);
            if (record == -1) continue;
            Least least;
            // The fields end at the first one without a plate number 1.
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
    const std::vector<float> panel = fields.panel.reals(member.record);
    if (type == "USP") return panel[3] == member.before.t;
    if (type == "OSP") return panel[4] == member.before.t;
    // Stiffeners and girders keep one thickness for each side, so between plates of 10 and 12 both
    // values must fit, each on its own side.
    return panel[3] == member.before.t && panel[4] == member.after.t;
}

} // namespace

void update_attached_materials(std::span<const int> changed) {
    for (const auto& [name, member] : members_beside(changed)) {
        const Text<3> type = fields.type.text<3>(member.record);
        if (type != "STF" && type != "GIR") continue;
        NamedField& section = type == "STF" ? fields.stiffener : fields.girder;
        // These members keep a single E and a single fy for both sides: with fy of 355 before and
        // 235 after, they get 235.
        const Least plates = member.before & member.after;
        std::vector<float> values = section.reals(member.record);
        // Members whose values already fit are left alone, so their results stay and no message
        // appears.
        if (values[6] == plates.E && values[7] == plates.fy) continue;
        values[6] = plates.E;
        values[7] = plates.fy;
        section.put(member.record, values);
        MSGPUT("Material of attached plates has been changed for CM");
        MSGAPP(1, name);
        MSGUSE(0);
        int status = 0;
        // The results were found with the old material, so they go as soon as the new values are
        // stored.
        delete_outdated_results(name, "ALL", status);
    }
}

void warn_of_attached_thickness(std::span<const int> changed) {
    std::vector<std::string> others;
    for (const auto& [name, member] : members_beside(changed))
        if (!has_thickness_of_plates(member)) others.push_back(name);
    if (others.empty()) return;
    constexpr std::size_t most_named = 10;
    MSGPUT("WARNING: The plates beside these Capacity Models");
    MSGPUT("         have another thickness now:");
    // With 13 members the first ten are named, in the order of the map's keys, and the line after
    // them says "and 3 more".
    for (const std::string& name : others | std::views::take(most_named)) MSGPUT("         " + name);
    if (others.size() > most_named) MSGPUT("         and " + std::to_string(others.size() - most_named) + " more");
    MSGPUT("         Change it for them, too.");
    MSGUSE(1);
}

} // namespace quav
