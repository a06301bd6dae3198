/*
 * Finds the models that lie beside changed ones in an assembly and compares what they keep of each
 * other. Neighbours are worked out from names: a name is split into girder field and number, the
 * names beside it are built from these, and a lookup that gives -1 means there is no such model.
 * Plates lead through members_beside to the comparisons, whose texts of differing parameters end
 * in a warning or note. Only the material of attached plates is written back. Values are read from
 * the database, so changed models must be written there first.
 */
#include "capacity/assemblies/neighbours.h"

#include "capacity/assemblies/assembly.h"
#include "capacity/assemblies/creators.h"
#include "database/names.h"
#include "model/assemblylists.h"
#include "model/capacitymodel.h"
#include "model/counts.h"
#include "model/outdatedresults.h"
#include "model/tables/fields.h"
#include "services/output/messages.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <limits>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace quav {
namespace {

NamedField model_name("BCM.NAME");

// As the last plate of a range it means no limit: the first number without a record ends the
// search.
constexpr int all = std::numeric_limits<int>::max();

/// Plates of a girder field, from the first to the last one of them.
struct Plates {
    int field;
    // Both ends belong to the range, and plates are numbered from 1.
    int first;
    int last;
};

/// What a member keeps of the plates on one side of it.
struct Least {
    // The least values start at the largest float and the sizes at 0, so a side without plates
    // changes nothing when it is combined with another.
    float t = std::numeric_limits<float>::max();
    float E = std::numeric_limits<float>::max();
    float fy = std::numeric_limits<float>::max();
    float length = 0; ///< the largest
    float width = 0;  ///< the largest
};

// Joins two sets of plates: thicknesses 12 and 10 give 10, lengths 2400 and 2500 give 2500. Each
// value is chosen by itself, so the result may mix those of several plates.
Least operator&(const Least& a, const Least& b) {
    return {std::min(a.t, b.t), std::min(a.E, b.E), std::min(a.fy, b.fy), std::max(a.length, b.length),
            std::max(a.width, b.width)};
}

/// A model with the plates before and after it; for a panel all plates are before it.
struct Member {
    CapacityModel model;
    Least before;
    Least after;
};

int plate(TextIn assembly, int field, int number) {
    return model_name.find(BCMNMG(assembly, 'P', field, number));
}

std::vector<int> records_of(TextIn assembly, const Plates& plates) {
    std::vector<int> records;
    for (int k = plates.first; k <= plates.last; ++k) {
        const int record = plate(assembly, plates.field, k);
        // Numbers must follow each other without a gap, as plates after a missing one are not
        // seen. This is also what ends a range up to "all".
        if (record == -1) break;
        records.push_back(record);
    }
    return records;
}

/// Thicknesses that plates ought to have, by record.
using Thicknesses = std::map<int, float>;

Least least_of(TextIn assembly, const Plates& plates, const Thicknesses& wanted) {
    Least least;
    for (const int record : records_of(assembly, plates)) {
        const CapacityModel model = CapacityModel::read(record);
        const auto other = wanted.find(record);
        // Only the thickness can be replaced by a wanted one; material and size are those in the
        // database.
        least = least & Least{other == wanted.end() ? model.thickness : other->second, model.material.E,
                              model.material.fy, model.length, model.width};
    }
    return least;
}

/// A model by its type and its numbers, as the name tells them: girder field and number in it, or number of the girder.
struct Place {
    ModelType type;
    Text<8> assembly;
    int f = 0;
    int k = 0;
};

// Skips the assembly and one character after it, then reads digits, one more character and digits:
// "2.3" there gives f = 2 and k = 3, "4" alone f = 4 and k = 0. Where no digits follow, as for a
// panel, both stay 0.
Place place_of(const CapacityModel& model) {
    Place place{model.type, model.assembly};
    const std::string name = model.name.str();
    const char* end = name.data() + name.size();
    const char* numbers = name.data() + std::min(place.assembly.str().size() + 1, name.size());
    const char* point = std::from_chars(numbers, end, place.f).ptr;
    if (point != end) std::from_chars(point + 1, end, place.k);
    return place;
}

/// The plates on one side of a stiffener or girder.
Plates plates_beside(const CapacityModel& member, bool before) {
    const auto [type, assembly, f, k] = place_of(member);
    // Girder f stands between the girder fields f and f + 1 and touches all their plates, while
    // stiffener k stands between plates k and k + 1 of one field.
    if (type == ModelType::GIR) return {before ? f : f + 1, 1, all};
    const int number = before ? k : k + 1;
    return {f, number, number};
}

/// The stiffeners, girders and panels that some of these models are attached to, each once, by name.
/// @param wanted  counts in place of the thicknesses that plates have
std::map<std::string, Member> members_beside(std::span<const int> models, const Thicknesses& wanted = {}) {
    std::map<std::string, Member> members;
    const auto least = [&](TextIn assembly, const Plates& plates) { return least_of(assembly, plates, wanted); };
    for (const int model : models) {
        const auto [type, assembly, f, k] = place_of(CapacityModel::read(model));
        // Only plates lead to members here, so callers may pass records of mixed types; the others
        // are passed over.
        if (type != ModelType::PLT) continue;
        const auto add = [&](const std::string& name, const Plates& before, const Plates& after) {
            // Neighbouring plates share members. The test comes before the lookup, so that a
            // member and the plates on its sides are read once.
            if (members.contains(name)) return;
            const int record = model_name.find(name);
            if (record != -1)
                members[name] = {CapacityModel::read(record), least(assembly, before), least(assembly, after)};
        };
        // Plate 3 of field 2 has stiffeners 2 and 3 of that field and girders 1 and 2 beside it.
        // The last plate or field has none after it, which the lookup in add finds out.
        if (k > 1) add(BCMNMG(assembly, 'S', f, k - 1), {f, k - 1, k - 1}, {f, k, k});
        add(BCMNMG(assembly, 'S', f, k), {f, k, k}, {f, k + 1, k + 1});
        if (f > 1) add(BCMNMG(assembly, 'G', f - 1), {f - 1, 1, all}, {f, 1, all});
        add(BCMNMG(assembly, 'G', f), {f, 1, all}, {f + 1, 1, all});
        for (const char panel : {'O', 'U'}) {
            const std::string name = BCMNMG(assembly, panel);
            const int record = members.contains(name) ? -1 : model_name.find(name);
            if (record == -1) continue;
            Least of_all;
            // A field without a first plate ends the assembly, so girder fields must be numbered
            // without gaps, too.
            for (int field = 1; plate(assembly, field, 1) != -1; ++field)
                of_all = of_all & least(assembly, {field, 1, all});
            // The side after a panel stays at its start values, which do not count when both sides
            // are joined.
            members[name] = {CapacityModel::read(record), of_all, {}};
        }
    }
    return members;
}

/// The first stiffener of the girder fields from one to another.
std::optional<CapacityModel> first_stiffener(TextIn assembly, int from, int to) {
    // Fields without stiffeners are skipped, but one without plates ends the search, also when it
    // has no upper limit.
    for (int f = from; f <= to && plate(assembly, f, 1) != -1; ++f) {
        const int record = model_name.find(BCMNMG(assembly, 'S', f, 1));
        if (record != -1) return CapacityModel::read(record);
    }
    return {};
}

/// The sections of the stiffeners in a girder field.
std::vector<Profile> stiffeners_in(TextIn assembly, int field) {
    std::vector<Profile> sections;
    for (int k = 1, record; (record = model_name.find(BCMNMG(assembly, 'S', field, k))) != -1; ++k)
        sections.push_back(CapacityModel::read(record).stiffener);
    return sections;
}

// Compares the four dimensions exactly, without a tolerance, and leaves out whatever else a
// section holds, such as the material of its plates.
bool is_like(const Profile& a, const Profile& b) {
    return a.hw == b.hw && a.tw == b.tw && a.bf == b.bf && a.tf == b.tf;
}

/// The sections that a girder or panel does not have from the stiffener and the girder any more that it was made with.
std::string other_sections(const CapacityModel& model) {
    const auto [type, assembly, f, k] = place_of(model);
    const bool of_girder = type == ModelType::GIR;
    // A girder is compared with the fields on its two sides, a panel with the whole assembly,
    // whose first girder stands for all of them.
    const auto stiffener = first_stiffener(assembly, of_girder ? f : 1, of_girder ? f + 1 : all);
    const int girder_record = of_girder ? -1 : model_name.find(BCMNMG(assembly, 'G', 1));
    const auto girder = girder_record == -1 ? std::nullopt : std::optional(CapacityModel::read(girder_record));
    std::string others;
    // Without stiffeners, such a panel is expected to have the section of the girder in place of a
    // stiffener's.
    if (type == ModelType::USP && !stiffener) {
        if (girder && !is_like(model.stiffener, girder->girder)) others += " STIFFENER-SECTION";
        return others;
    }
    const auto is_own = [&](const Profile& section) { return is_like(model.stiffener, section); };
    const bool has_another = // a girder may have the smallest one beside it
        of_girder && !smaller_stiffeners(model) &&
        (std::ranges::any_of(stiffeners_in(assembly, f), is_own) ||
         std::ranges::any_of(stiffeners_in(assembly, f + 1), is_own));
    if (stiffener && !is_own(stiffener->stiffener) && !has_another) others += " STIFFENER-SECTION";
    if (girder && type == ModelType::OSP && !is_like(model.girder, girder->girder)) others += " GIRDER-SECTION";
    return others;
}

/// The parameters in which a member or panel does not have the thickness of its plates, or their size: " t1 t2".
std::string other_thicknesses(const Member& member) {
    const auto& [model, before, after] = member;
    // A panel has one thickness, the least of all plates in its assembly. Each text starts with a
    // blank, since it is appended directly to the name of the model.
    if (!is_member(model.type)) return model.thickness != before.t ? " t" : "";
    std::string parameters;
    if (model.thickness_before != before.t) parameters = " t1";
    if (model.thickness_after != after.t) parameters += " t2";
    return parameters;
}

/// By which part of themselves lengths along x and y can differ in a field: not at all in a rectangle. In a trapezoid
/// plates have their own ones, members the mean ones.
Lengths spread_of_lengths(TextIn assembly) {
    static AssemblyFields fields;
    const int record = fields.name.find(assembly);
    if (record == -1) return {};
    const Corners P = corners_from(fields.corners.reals(record));
    Position skew{};
    // This is the difference between two opposite edges as vectors, so their lengths cannot differ
    // by more than its size. Corners (0,0), (4,0), (3,2), (0,2) give (-1,0), hence 1, just as
    // edges of 4 and 3 differ. It vanishes in any parallelogram.
    for (std::size_t i = 0; i < skew.size(); ++i) skew[i] = P[0][i] - P[1][i] + P[2][i] - P[3][i];
    const float most = distance(skew, {});
    const Lengths mean = mean_lengths(P);
    return {most / mean.x, most / mean.y};
}

std::string other_sizes(const Member& member) {
    const auto& [model, before, after] = member;
    if (!is_member(model.type)) return {};
    const Lengths spread = spread_of_lengths(model.assembly);
    // The tolerance is a part of the plate's size: with no spread, 2402 passes for 2400, as 2 is
    // less than 2.4, but 2403 does not. A spread of 0.1 would allow about 242.
    const auto differ_x = [&](float a, float b) { return std::abs(a - b) > (1e-3F + spread.x) * b; };
    const auto differ_y = [&](float a, float b) { return std::abs(a - b) > (1e-3F + spread.y) * b; };
    std::string parameters;
    if (model.type == ModelType::STF) {
        // A stiffener runs along x, so its length is that of the longer plate beside it and its
        // spacings are plate widths. For a girder the spacings are plate lengths, and its own
        // length is not compared.
        if (differ_x(model.length, std::max(before.length, after.length))) parameters = " lx";
        if (differ_y(model.spacing_before, before.width)) parameters += " ly1";
        if (differ_y(model.spacing_after, after.width)) parameters += " ly2";
    } else {
        if (differ_x(model.spacing_before, before.length)) parameters = " lx1";
        if (differ_x(model.spacing_after, after.length)) parameters += " lx2";
    }
    return parameters;
}

/// Tells the models that differ, each with the parameters to set; of many the first ones for the same parameters.
void warn_of_others(const std::string& what, std::span<const std::string> models) {
    if (models.empty()) return;
    Note note = {"These Capacity Models have another", "         " + what + " than their neighbours now:"};
    constexpr std::size_t few = 24, few_lines = 3;
    std::map<std::string, std::vector<std::string>> by_parameters;
    for (const std::string& model : models) {
        // The first blank divides name and parameters: "X t1 t2" is listed as X under "t1 t2".
        // Every entry must therefore have a blank after the name.
        const std::size_t blank = model.find(' ');
        if (models.size() <= few)
            note.push_back("           " + model);
        else
            by_parameters[model.substr(blank + 1)].push_back(model.substr(0, blank));
    }
    // With few models the map is empty and this adds nothing, as each has its own line already.
    for (const auto& [parameters, names] : by_parameters)
        std::ranges::move(lines_of_names(names, parameters, few_lines), std::back_inserter(note));
    note.emplace_back("         Change it for them, too.");
    warn(note);
}

} // namespace

// Gives stiffeners and girders beside changed plates the least E and the least yield stress of the
// plates on both sides together. Panels are left as they are.
void update_plate_materials(std::span<const int> changed) {
    for (const auto& [name, member] : members_beside(changed)) {
        CapacityModel model = member.model;
        if (!is_member(model.type)) continue;
        ModelSection& section = model.type == ModelType::STF ? model.stiffener : model.girder;
        const Least plates = member.before & member.after;
        // Members that already have these values are neither written nor do they lose their
        // results.
        if (section.plate_E == plates.E && section.plate_fy == plates.fy) continue;
        section.plate_E = plates.E;
        section.plate_fy = plates.fy;
        model.write();
        tell(0, {"Material of attached plates has been changed for CM", name});
        delete_outdated_results(name, "ALL");
    }
}

// Gives the records of the plates before a stiffener or girder, then those after it; for other
// models the list is empty.
std::vector<int> plates_beside(const CapacityModel& member) {
    std::vector<int> plates;
    if (!is_member(member.type)) return plates;
    for (const bool before : {true, false})
        std::ranges::copy(records_of(member.assembly, plates_beside(member, before)), std::back_inserter(plates));
    return plates;
}

// Searches the girder fields on both sides for a section smaller than the one the girder has for
// its stiffeners. The result is empty if that one remains the smallest, and the mean areas are
// then dropped, too. The model must be a girder, as the number in its name is used as that of a
// field.
std::optional<StiffenersBeside> smaller_stiffeners(const CapacityModel& girder) {
    const Place place = place_of(girder);
    StiffenersBeside beside{girder.stiffener};
    for (std::size_t side = 0; side < beside.areas.size(); ++side) {
        const std::vector<Profile> stiffeners = stiffeners_in(place.assembly, place.f + static_cast<int>(side));
        for (const Profile& section : stiffeners) {
            // Adds up to the mean area on this side: sections of 10 and 20 give 5 + 10 = 15.
            // Without stiffeners the loop does not run, so nothing is divided by zero.
            beside.areas[side] += section.area() / static_cast<float>(stiffeners.size());
            if (is_smaller(section, beside.smallest)) beside.smallest = section;
        }
    }
    return beside.smallest == girder.stiffener ? std::nullopt : std::optional(beside);
}

// For "t" the changed models are plates, and their members are compared with them. Otherwise they
// are members with a new thickness on one side, "t1" before and anything else after; then the
// plates there are told first, and all members beside these plates are compared as if the plates
// had been changed already.
void warn_of_plate_thickness(std::span<const int> changed, TextIn parameter) {
    std::vector<std::string> others;
    std::vector<int> plates;
    Thicknesses wanted;
    if (parameter == "t")
        plates.assign(changed.begin(), changed.end());
    else
        for (const int record : changed) {
            const CapacityModel member = CapacityModel::read(record);
            if (!is_member(member.type)) continue;
            const bool before = parameter == "t1";
            const Plates side = plates_beside(member, before);
            const float given = before ? member.thickness_before : member.thickness_after;
            const float least = least_of(member.assembly, side, {}).t;
            for (const int plate : records_of(member.assembly, side)) {
                plates.push_back(plate);
                // Only the thinnest plates decide what the member has. With plates of 10 and 12
                // and 11 given, the plate of 10 is told and counts as 11 from here on, while that
                // of 12 may stay.
                if (least == given || CapacityModel::read(plate).thickness != least) continue;
                // A plate between two changed members is told once and keeps the thickness wanted
                // by the first.
                if (wanted.emplace(plate, given).second) others.push_back(model_name.text<16>(plate).str() + " t");
            }
        }
    for (const auto& [name, member] : members_beside(plates, wanted)) {
        const std::string parameters = other_thicknesses(member);
        if (!parameters.empty()) others.push_back(name + parameters);
    }
    warn_of_others("plate thickness", others);
}

// Compares the lengths and spacings of stiffeners and girders beside changed plates; panels have
// none that are looked at.
void warn_of_plate_size(std::span<const int> changed) {
    std::vector<std::string> others;
    for (const auto& [name, member] : members_beside(changed)) {
        const std::string parameters = other_sizes(member);
        if (!parameters.empty()) others.push_back(name + parameters);
    }
    warn_of_others("plate size", others);
}

// Compares every member and panel that has plates, but keeps those that are selected and that the
// code checks. Models are grouped by the whole text of their differences, so " t1" and " t1 ly1"
// are two topics.
Note note_of_other_plates(const DesignCode& code) {
    std::map<std::string, std::string> parameters; // of each model, by its name
    std::set<std::string> found;
    const auto members = members_beside(model_name.records());
    for (const auto& [name, member] : members) {
        if (!is_selected_model(member.model.record) || !code.checks(member.model.type)) continue;
        parameters[name] = other_thicknesses(member) + other_sizes(member);
        if (!parameters[name].empty()) found.insert(parameters[name]);
    }
    ModelsByTopic others;
    for (const std::string& topic : found)
        for (const auto& [name, own] : parameters)
            others.look_at(topic.substr(1), name, members.at(name).model.assembly.str(), own == topic);
    return note_about(counted(others.count(), "Capacity Model has other dimensions than its plates:",
                              "Capacity Models have other dimensions than their plates:"),
                      others.lines(), {"CHANGE CAPACITY-MODEL gives them the values of the plates."});
}

// Gathers the names of panels and girders that take sections from changed stiffeners and girders,
// each once, and compares those that exist. A changed girder concerns the panels only.
void warn_of_sections(std::span<const int> changed) {
    std::set<std::string> beside;
    for (const int record : changed) {
        const auto [type, assembly, f, k] = place_of(CapacityModel::read(record));
        if (!is_member(type)) continue;
        beside.insert({BCMNMG(assembly, 'O'), BCMNMG(assembly, 'U')});
        // A stiffener in field f lies between girders f - 1 and f. For the first field or the last
        // one of them may not exist, and it is passed over below.
        if (type == ModelType::STF) beside.insert({BCMNMG(assembly, 'G', f - 1), BCMNMG(assembly, 'G', f)});
    }
    std::vector<std::string> others;
    for (const std::string& name : beside) {
        const int record = model_name.find(name);
        const std::string parameters = record == -1 ? "" : other_sections(CapacityModel::read(record));
        if (!parameters.empty()) others.push_back(name + parameters);
    }
    warn_of_others("section", others);
}

// Tells the panels whose yield stress is above the least one among the other models of their
// assembly. With plates of 355 and stiffeners of 235, a panel of 355 is told and one of 235 is
// not.
void warn_of_stronger_panels(std::span<const int> changed) {
    std::set<std::string> assemblies;
    for (const int record : changed) assemblies.insert(CapacityModel::read(record).assembly.str());
    std::vector<std::string> stronger;
    for (const std::string& assembly : assemblies) {
        std::vector<CapacityModel> panels;
        float least = std::numeric_limits<float>::max(); // yield stress
        // These hold the place in the table from one call to the next and must start anew for each
        // assembly.
        int table = 0, index = 1, record = -1;
        for (DENXTK("BCM.CMA", assembly, table, index, record); record != -1;
             DENXTK("BCM.CMA", assembly, table, index, record)) {
            const CapacityModel model = CapacityModel::read(record);
            if (model.type == ModelType::OSP || model.type == ModelType::USP)
                panels.push_back(model);
            else
                least = std::min(least, model.material.fy);
        }
        // The panels wait until here because the least yield stress is known only after the last
        // model. If there are panels alone, it stays at the largest float and none is told.
        for (const CapacityModel& panel : panels)
            if (panel.material.fy > least) stronger.push_back(panel.name.str() + " MATERIAL");
    }
    warn_of_others("material", stronger);
}

} // namespace quav
