/*
 * Turns the girders, stiffeners and plate fields of an Assembly into records of capacity models.
 * Each creator composes a name with BCMNMG, asks new_model for a record and stops when that is -1,
 * then fills in the dimensions and hands model and ModelPlace to finish, which writes both under
 * one record. Places inside the panel are told in coordinates from -1 to 1 along x and y, so a
 * width w along x measures 2w/Lx. Corners run round the rectangle from its low x and y, and the
 * sections of the edges must follow the same round.
 */
#include "capacity/assemblies/creators.h"

#include "database/names.h"
#include "database/records.h"
#include "model/capacitymodel.h"
#include "model/tables/fields.h"
#include "services/math/points.h"
#include "services/output/messages.h"

#include <algorithm>
#include <ranges>

namespace quav {
namespace {

/// Positions in `Member::refined`.
enum { at_start, along_middle, against_middle, at_end };

/// The axes of a model whose x runs from the origin to a point; the third point is on the side of y.
std::array<Position, 3> axes_along_x(const Position& origin, const Position& x, const Position& y_side) {
    // The point on the y side need not be square to x: x cross that side gives the normal, and the
    // normal cross x gives the second axis, so the set is right-handed. The three points must not
    // lie on one line, or the normal is zero.
    const Position e1 = x - origin;
    const Position e3 = cross(e1, y_side - origin);
    return {unit(e1), unit(cross(e3, e1)), unit(e3)};
}

/// The same for a girder, which runs along y.
std::array<Position, 3> axes_along_y(const Position& origin, const Position& y, const Position& x_side) {
    // Here y is exact and the x side only picks a side, so the factors swap. With x side (1,1,0)
    // and y (0,1,0) the normal is (0,0,1), and y cross normal gives x as (1,0,0).
    const Position e2 = y - origin;
    const Position e3 = cross(x_side - origin, e2);
    return {unit(cross(e2, e3)), unit(e2), unit(e3)};
}

// The second corner lies along x from the first and the fourth along y, which place_of relies on
// for its axes.
Corners rectangle(const Assembly& assembly, float x1, float x2, float y1, float y2) {
    return {assembly.at(x1, y1), assembly.at(x2, y1), assembly.at(x2, y2), assembly.at(x1, y2)};
}

// The field must have at least one plate, since the least of an empty range is undefined.
float least_thickness(const GirderField& field) {
    return std::ranges::min(field.plates, {}, &PlateField::thickness).thickness;
}

// Starts from the first field, so the assembly must have one.
float least_thickness(const Assembly& assembly) {
    float least = least_thickness(assembly.fields.front());
    for (const GirderField& field : assembly.fields) least = std::min(least, least_thickness(field));
    return least;
}

/// The least E or fy of the plates of a field.
float least(const GirderField& field, float ModelMaterial::*value) {
    float result = field.plates.front().material.*value;
    for (const PlateField& plate : field.plates) result = std::min(result, plate.material.*value);
    return result;
}

/// Plate fields of the girder field that has most.
std::size_t most_plates(const Assembly& assembly) {
    std::size_t most = 0;
    for (const GirderField& field : assembly.fields) most = std::max(most, field.plates.size());
    return most;
}

// E and fy stay 0 here, whereas BCMGIR and BCMSTF fill these two from the adjoining plates.
ModelSection panel_section(const Profile& profile) {
    return {profile_in_panel(profile), 0, 0};
}

/// A new model with its record; the record is -1 when there is a model of that name, or no room.
CapacityModel new_model(const Assembly& assembly, const std::string& name, ModelType type, TextIn type_name) {
    static NamedField selected{"BCM.TAG"}, worst_result{"BCM.RST"};
    CapacityModel model;
    int status = 0;
    model.type = type;
    model.assembly = assembly.name;
    DEFOCR("BCM.NAME", name, model.record, status);
    // Status 1 means that the name is taken. The record is forced to -1 on any failure, because
    // the creators test that value alone and would otherwise go on to write a model.
    if (status != 0) {
        if (status == 1) tell(2, {type_name, "Capacity Model:", name, "already exists."});
        model.record = -1;
        return model;
    }
    selected.put(model.record, 1);
    worst_result.put(model.record, 1);
    return model;
}

// The edges start empty: BCMOSP and BCMUSP add theirs afterwards, and BCMPLT leaves them so.
ModelPlace place_of(const Corners& corners) {
    return {
        .location = corners, .corners = corners, .axes = axes_along_x(corners[0], corners[1], corners[3]), .edges = {}};
}

/// The sections that the FE stresses along one edge come from.
template <typename Members>
std::vector<int> edge(const Members& members, int place) {
    // The references keep the order of the members, so a caller reverses the range where the round
    // of the edges runs against the numbering.
    std::vector<int> references;
    for (const Member& member : members) references.push_back(member.refined[static_cast<std::size_t>(place)]);
    return references;
}

void finish(const CapacityModel& model, const ModelPlace& place, const std::string& name) {
    model.write();
    place.write(model.record);
    if (database_full()) return; // the model is not complete
    // The two fields of the text are filled in order by the MSGFTX calls: first the name, then the
    // type.
    MSGPUT("Created : $$$$$$$$$$$$$$$$ (type $$$)");
    MSGFTX(name);
    MSGFTX(name_of(model.type));
    MSGUSE(0);
}

} // namespace

// A number of 0 is left out, and the dot goes with the second one: DECK, S, 1, 3 gives DECKS1.3,
// while DECK, O gives DECKO.
std::string BCMNMG(TextIn assembly, char letter, int first, int second) {
    std::string name = assembly.str() + letter;
    if (first > 0) name += std::to_string(first);
    if (second > 0) name += '.' + std::to_string(second);
    return name;
}

// Girder g lies between girder fields g and g + 1, so the assembly must have one more field than
// girders.
void BCMGIR(const Assembly& assembly, int girder) {
    const std::string name = BCMNMG(assembly.name, 'G', girder);
    CapacityModel model = new_model(assembly, name, ModelType::GIR, "Girder");
    if (model.record == -1) return;
    const auto g = static_cast<std::size_t>(girder);
    const GirderField& left = assembly.fields[g - 1];
    const GirderField& right = assembly.fields[g];
    const Member& member = assembly.girders[g - 1];
    const float xi = left.end;
    // The third point only fixes the side of x. At x = 2 it is beyond the panel's end at 1, so it
    // is off the line of the girder wherever that lies.
    const std::array Q = {assembly.at(xi, -1), assembly.at(xi, 1), assembly.at(2, -1)};
    const float L = distance(Q[1], Q[0]);

    model.material = member.material;
    // Copies only the DesignParameters part of the section and leaves the members outside that
    // base as they were.
    static_cast<DesignParameters&>(model) = member.section;
    model.length = L;
    model.spacing_before = left.width, model.spacing_after = right.width;
    model.thickness_before = least_thickness(left), model.thickness_after = least_thickness(right);
    // The mean of the average spacings on both sides: a girder of length 6 with 3 plates before it
    // and 2 after it gets (2 + 3) / 2 = 2.5.
    model.stiffener_spacing =
        L * (1 / static_cast<float>(left.plates.size()) + 1 / static_cast<float>(right.plates.size())) / 2;
    using Material = ModelMaterial;
    // E and fy are the least of the plates on both sides; the girder's own material is kept in
    // model.material.
    model.girder = {member.section, std::min(least(left, &Material::E), least(right, &Material::E)),
                    std::min(least(left, &Material::fy), least(right, &Material::fy))};
    // The left field is preferred, and the right one serves only when the left has no stiffeners.
    // The first stiffener stands for the others.
    const auto& stiffeners = left.stiffeners.empty() ? right.stiffeners : left.stiffeners;
    if (!stiffeners.empty()) {
        model.stiffener = {stiffeners.front().section, 0, 0};
    } else {
        // The dummy has equal height and thickness: plates of 10 and 14 give 12 by 12.
        model.stiffener.hw = model.stiffener.tw = (model.thickness_before + model.thickness_after) / 2;
        tell(1, "Warning : Dummy stiffener section data created");
    }
    model.lateral_support = L, model.panel_width = mean_lengths(assembly.corners).x;

    // edge() takes a range, so the single girder is wrapped in a span.
    const std::span own(&member, 1);
    // The rectangle reaches halfway into both neighbours: half of a width 3 in a panel of 12 is 3
    // / 12 = 0.25 in coordinates. Its edges are the girder's start, the right stiffeners with
    // growing y, the girder's end, and the left stiffeners with falling y, hence the reversal and
    // the opposite middle position.
    finish(model,
           {.location = {Q[0], Q[1], Q[2]},
            .corners = rectangle(assembly, xi - left.width / assembly.Lx, xi + right.width / assembly.Lx, -1, 1),
            .axes = axes_along_y(Q[0], Q[1], Q[2]),
            .moment = member.moment,
            .edges = {edge(own, at_start), edge(right.stiffeners, along_middle), edge(own, at_end),
                      edge(left.stiffeners | std::views::reverse, against_middle)}},
           name);
}

// Stiffener k lies between plates k and k + 1 of its field, so the field must have one more plate
// than stiffeners. Both numbers must be at least 1, since they lose 1 to become indices.
void BCMSTF(const Assembly& assembly, int girder_field, int stiffener) {
    const std::string name = BCMNMG(assembly.name, 'S', girder_field, stiffener);
    CapacityModel model = new_model(assembly, name, ModelType::STF, "Stiffener");
    if (model.record == -1) return;
    const GirderField& field = assembly.fields[static_cast<std::size_t>(girder_field) - 1];
    const auto k = static_cast<std::size_t>(stiffener);
    const PlateField& before = field.plates[k - 1];
    const PlateField& after = field.plates[k];
    const Member& member = field.stiffeners[k - 1];
    const float eta = before.end;
    const std::array Q = {assembly.at(field.start, eta), assembly.at(field.end, eta), assembly.at(field.start, 1)};
    const float L = distance(Q[1], Q[0]);
    const float middle = (field.start + field.end) / 2;

    model.material = member.material;
    static_cast<DesignParameters&>(model) = member.section;
    model.length = L;
    model.spacing_before = before.width, model.spacing_after = after.width;
    model.thickness_before = before.thickness, model.thickness_after = after.thickness;
    model.stiffener = {member.section, std::min(before.material.E, after.material.E),
                       std::min(before.material.fy, after.material.fy)};
    // The width is measured across the whole panel at mid-length of the field, so a panel with
    // sides that are not parallel gives its local width.
    model.lateral_support = L, model.panel_width = distance(assembly.at(middle, 1), assembly.at(middle, -1));

    const std::span own(&member, 1);
    // Only the two ends carry sections. The edges parallel to the stiffener stay empty but keep
    // their positions in the round.
    finish(model,
           {.location = {Q[0], Q[1], Q[2]},
            .corners = rectangle(assembly, field.start, field.end, eta - before.width / assembly.Ly,
                                 eta + after.width / assembly.Ly),
            .axes = axes_along_x(Q[0], Q[1], Q[2]),
            .moment = member.moment,
            .edges = {{{}, edge(own, at_end), {}, edge(own, at_start)}}},
           name);
}

void BCMPLT(const Assembly& assembly, int girder_field, int plate) {
    const std::string name = BCMNMG(assembly.name, 'P', girder_field, plate);
    CapacityModel model = new_model(assembly, name, ModelType::PLT, "Plate");
    if (model.record == -1) return;
    const GirderField& field = assembly.fields[static_cast<std::size_t>(girder_field) - 1];
    const PlateField& own = field.plates[static_cast<std::size_t>(plate) - 1];
    const Corners C = rectangle(assembly, field.start, field.end, own.start, own.end);
    const Lengths lengths = mean_lengths(C);
    model.material = own.material;
    static_cast<DesignParameters&>(model) = own.parameters;
    model.length = lengths.x, model.width = lengths.y, model.thickness = own.thickness;
    finish(model, place_of(C), name);
}

void BCMOSP(const Assembly& assembly) {
    const std::string name = BCMNMG(assembly.name, 'O');
    CapacityModel model = new_model(assembly, name, ModelType::OSP, "OSP");
    if (model.record == -1) return;
    const GirderField& first = assembly.fields.front();
    const GirderField& last = assembly.fields.back();
    // The first fields may have no stiffeners, so the first one that has some is sought. The
    // result is used without a test for the end: callers must ensure a stiffener and a girder, as
    // BCMGEN does.
    const auto stiffened =
        std::ranges::find_if(assembly.fields, [](const GirderField& field) { return !field.stiffeners.empty(); });
    const Lengths lengths = mean_lengths(assembly.corners);
    const Member& first_girder = assembly.girders.front();
    const Member& first_stiffener = stiffened->stiffeners.front();
    model.material = first_girder.material;
    model.girder = panel_section(first_girder.section);
    model.stiffener = panel_section(first_stiffener.section);
    model.length = lengths.x, model.width = lengths.y, model.thickness = least_thickness(assembly);
    model.girder_spacing = lengths.x / static_cast<float>(assembly.fields.size());
    // The field with most plates decides: a width of 9 with fields of 2 and 3 plates gives 3, not
    // 4.5.
    model.stiffener_spacing = lengths.y / static_cast<float>(most_plates(assembly));

    ModelPlace place = place_of(assembly.corners);
    // The lists follow the corners: girder starts, stiffener ends of the last field, girder ends
    // backwards, stiffener starts of the first field backwards.
    place.edges = {edge(assembly.girders, at_start), edge(last.stiffeners, at_end),
                   edge(assembly.girders | std::views::reverse, at_end),
                   edge(first.stiffeners | std::views::reverse, at_start)};
    finish(model, place, name);
}

void BCMUSP(const Assembly& assembly) {
    const std::string name = BCMNMG(assembly.name, 'U');
    CapacityModel model = new_model(assembly, name, ModelType::USP, "USP");
    if (model.record == -1) return;
    // The members run along the panel's x. Girders do when the panel begins at the second corner.
    const bool stiffened = assembly.girders.empty();
    // A copy, because girders may have to be reversed while the assembly stays as it is.
    std::vector<Member> members = stiffened ? assembly.fields.front().stiffeners : assembly.girders;
    Corners C = assembly.corners;
    if (!stiffened) {
        // Corners 1, 2, 3, 4 become 2, 3, 4, 1, so the new x follows the old y and the new y runs
        // against the old x. Girders 1, 2, 3 must then become 3, 2, 1 to stay in the order of
        // growing y.
        std::ranges::rotate(C, C.begin() + 1);
        std::ranges::reverse(members);
    }
    // After the reversal girder 1 is at the back, so material and section come from member number
    // 1 in both cases.
    const Member& first = stiffened ? members.front() : members.back();
    const Lengths lengths = mean_lengths(C);
    model.material = first.material;
    model.stiffener = panel_section(first.section);
    model.length = lengths.x, model.width = lengths.y, model.thickness = least_thickness(assembly);
    // Members divide the width into one strip more than their number: 3 members in 12 give 3.
    model.stiffener_spacing = lengths.y / static_cast<float>(members.size() + 1);

    ModelPlace place = place_of(C);
    place.edges = {{{}, edge(members, at_end), {}, edge(members | std::views::reverse, at_start)}};
    finish(model, place, name);
}

} // namespace quav
