#include "capacity/assemblies/creators.h"

#include "database/names.h"
#include "model/tables/fields.h"
#include "services/math/vectors.h"
#include "services/output/messages.h"

#include <algorithm>
#include <ranges>

namespace quav {
namespace {

struct {
    NamedField assembly{"BCM.CMA"};
    NamedField type{"BCM.TYP"};
    NamedField selected{"BCM.TAG"};
    NamedField worst_result{"BCM.RST"};
    NamedField location{"BCM.XYZ"};
    NamedField corners{"BCM.CRN"};
    NamedField axes{"BCM.TRN"};
    NamedField material{"BCM.MAT"};
    NamedField panel{"BCM.PAN"};
    NamedField plate_data{"BCM.PDA"};
    NamedField stiffener{"BCM.STF"};
    NamedField stiffener_data{"BCM.SDA"};
    NamedField girder{"BCM.GIR"};
    NamedField girder_data{"BCM.GDA"};
    NamedField moment{"BCM.MOM"};
    NamedField refined{"BCM.VRS"};
    NamedField correction_moment{"BCM.ACM"};
} fields;

/// Positions in `Member::refined`.
enum { at_start, along_middle, against_middle, at_end };
/// Positions in `MaterialValues`.
enum { fy, fp, E, ny };

Point difference(const Point& a, const Point& b) {
    return {a[0] - b[0], a[1] - b[1], a[2] - b[2]};
}

Point cross(const Point& a, const Point& b) {
    Point c{};
    VCROSS(a, b, c);
    return c;
}

std::array<Point, 3> unit_vectors(std::array<Point, 3> axes) {
    for (Point& axis : axes) VNORM(axis, 3, axis);
    return axes;
}

/// The axes of a model whose x runs from the origin to a point; the third point is on the side of y.
std::array<Point, 3> axes_along_x(const Point& origin, const Point& x, const Point& y_side) {
    const Point e1 = difference(x, origin);
    const Point e3 = cross(e1, difference(y_side, origin));
    return unit_vectors({e1, cross(e3, e1), e3});
}

/// The same for a girder, which runs along y.
std::array<Point, 3> axes_along_y(const Point& origin, const Point& y, const Point& x_side) {
    const Point e2 = difference(y, origin);
    const Point e3 = cross(difference(x_side, origin), e2);
    return unit_vectors({cross(e2, e3), e2, e3});
}

Corners rectangle(const Assembly& assembly, float x1, float x2, float y1, float y2) {
    return {assembly.at(x1, y1), assembly.at(x2, y1), assembly.at(x2, y2), assembly.at(x1, y2)};
}

float least_thickness(const GirderField& field) {
    return std::ranges::min(field.plates, {}, &PlateField::thickness).thickness;
}

float least_thickness(const Assembly& assembly) {
    float least = least_thickness(assembly.fields.front());
    for (const GirderField& field : assembly.fields) least = std::min(least, least_thickness(field));
    return least;
}

/// The least E or fy of the plates of a field.
float least(const GirderField& field, std::size_t value) {
    float result = field.plates.front().material[value];
    for (const PlateField& plate : field.plates) result = std::min(result, plate.material[value]);
    return result;
}

/// Plate fields of the girder field that has most.
std::size_t most_plates(const Assembly& assembly) {
    std::size_t most = 0;
    for (const GirderField& field : assembly.fields) most = std::max(most, field.plates.size());
    return most;
}

constexpr std::array no_correction = {0.0F, 0.0F, 0.0F, 0.0F, 0.0F, 1.0F, 1.0F};

/// Section values G1 to Gn or S1 to Sn, then what else the model keeps with them.
std::vector<float> section(const Member& member, std::size_t n, std::initializer_list<float> more) {
    std::vector<float> values(member.section.begin(), member.section.begin() + static_cast<std::ptrdiff_t>(n));
    values.insert(values.end(), more);
    return values;
}

/// Makes the record of a model with what all types have; -1 when there is one of that name.
int new_model(const Assembly& assembly, const std::string& name, TextIn type, TextIn type_name) {
    int record = -1;
    int status = 0;
    DEFOCR("BCM.NAME", name, record, status);
    if (status != 0) {
        tell(2, {type_name, "Capacity Model:", name, status == 1 ? "already exists." : "could not be created."});
        return -1;
    }
    fields.assembly.put(record, assembly.name);
    fields.type.put(record, type);
    fields.selected.put(record, 1);
    fields.worst_result.put(record, 1);
    return record;
}

void put_place(int record, std::span<const Point> location, const Corners& corners, const std::array<Point, 3>& axes) {
    fields.location.put(record, coordinates_of(location));
    fields.corners.put(record, coordinates_of(corners));
    fields.axes.put(record, coordinates_of(axes));
}

void put_plate_place(int record, const Corners& corners) {
    put_place(record, corners, corners, axes_along_x(corners[0], corners[1], corners[3]));
}

/// Adds a group of sections that the FE stresses along one edge come from: their number, then their references.
template <typename Members>
void add_edge(std::vector<int>& edges, const Members& members, int place) {
    edges.push_back(static_cast<int>(std::ranges::distance(members)));
    for (const Member& member : members) edges.push_back(member.refined[static_cast<std::size_t>(place)]);
}

void tell_created(const std::string& name, TextIn type) {
    MSGPUT("Created : $$$$$$$$$$$$$$$$ (type $$$)");
    MSGFTX(name);
    MSGFTX(type);
    MSGUSE(0);
}

} // namespace

std::string BCMNMG(TextIn assembly, char letter, int first, int second) {
    std::string name = assembly.str() + letter;
    if (first > 0) name += std::to_string(first);
    if (second > 0) name += '.' + std::to_string(second);
    return name;
}

void BCMGIR(const Assembly& assembly, int girder) {
    const std::string name = BCMNMG(assembly.name, 'G', girder);
    const int record = new_model(assembly, name, "GIR", "Girder");
    if (record == -1) return;
    const auto g = static_cast<std::size_t>(girder);
    const GirderField& left = assembly.fields[g - 1];
    const GirderField& right = assembly.fields[g];
    const Member& member = assembly.girders[g - 1];
    const float xi = left.end;
    const std::array Q = {assembly.at(xi, -1), assembly.at(xi, 1), assembly.at(2, -1)};
    const float L = distance(Q[1], Q[0]);
    const float t_left = least_thickness(left);
    const float t_right = least_thickness(right);

    put_place(record, Q, rectangle(assembly, xi - left.width / assembly.Lx, xi + right.width / assembly.Lx, -1, 1),
              axes_along_y(Q[0], Q[1], Q[2]));
    fields.material.put(record, member.material);
    const auto G = [&](std::size_t position) { return member.section[position - 1]; };
    fields.girder.put(
        record,
        section(member, 6, {std::min(least(left, E), least(right, E)), std::min(least(left, fy), least(right, fy))}));
    fields.girder_data.put(record, std::array{L, G(8), G(9), G(10), G(11), mean_lengths(assembly.corners).x, G(12)});
    fields.panel.put(
        record,
        std::array{L, left.width, right.width, t_left, t_right,
                   L * (1 / static_cast<float>(left.plates.size()) + 1 / static_cast<float>(right.plates.size())) / 2});
    const auto& stiffeners = left.stiffeners.empty() ? right.stiffeners : left.stiffeners;
    if (!stiffeners.empty()) {
        fields.stiffener.put(record, section(stiffeners.front(), 6, {0, 0}));
    } else {
        const float t = (t_left + t_right) / 2;
        fields.stiffener.put(record, std::array{t, t, 0.0F, 0.0F, 0.0F, 0.0F, 0.0F, 0.0F});
        tell(1, "Warning : Dummy stiffener section data created");
    }
    fields.moment.put(record, member.moment);
    fields.correction_moment.put(record, no_correction);

    const std::span own(&member, 1);
    std::vector<int> edges;
    add_edge(edges, own, at_start);
    add_edge(edges, right.stiffeners, along_middle);
    add_edge(edges, own, at_end);
    add_edge(edges, left.stiffeners | std::views::reverse, against_middle);
    fields.refined.put(record, edges);
    tell_created(name, "GIR");
}

void BCMSTF(const Assembly& assembly, int girder_field, int stiffener) {
    const std::string name = BCMNMG(assembly.name, 'S', girder_field, stiffener);
    const int record = new_model(assembly, name, "STF", "Stiffener");
    if (record == -1) return;
    const GirderField& field = assembly.fields[static_cast<std::size_t>(girder_field) - 1];
    const auto k = static_cast<std::size_t>(stiffener);
    const PlateField& before = field.plates[k - 1];
    const PlateField& after = field.plates[k];
    const Member& member = field.stiffeners[k - 1];
    const float eta = before.end;
    const std::array Q = {assembly.at(field.start, eta), assembly.at(field.end, eta), assembly.at(field.start, 1)};
    const float L = distance(Q[1], Q[0]);
    const float middle = (field.start + field.end) / 2;
    const float across = distance(assembly.at(middle, 1), assembly.at(middle, -1));

    put_place(
        record, Q,
        rectangle(assembly, field.start, field.end, eta - before.width / assembly.Ly, eta + after.width / assembly.Ly),
        axes_along_x(Q[0], Q[1], Q[2]));
    fields.material.put(record, member.material);
    const auto S = [&](std::size_t position) { return member.section[position - 1]; };
    fields.stiffener.put(record, section(member, 6,
                                         {std::min(before.material[E], after.material[E]),
                                          std::min(before.material[fy], after.material[fy])}));
    fields.stiffener_data.put(record, std::array{across, L, S(8), S(9), S(10), S(11), S(12), S(13), S(14)});
    fields.panel.put(record, std::array{L, before.width, after.width, before.thickness, after.thickness, 0.0F});
    fields.moment.put(record, member.moment);
    fields.correction_moment.put(record, no_correction);

    const std::span own(&member, 1);
    const std::span<const Member> none;
    std::vector<int> edges;
    add_edge(edges, none, at_start);
    add_edge(edges, own, at_end);
    add_edge(edges, none, at_start);
    add_edge(edges, own, at_start);
    fields.refined.put(record, edges);
    tell_created(name, "STF");
}

void BCMPLT(const Assembly& assembly, int girder_field, int plate) {
    const std::string name = BCMNMG(assembly.name, 'P', girder_field, plate);
    const int record = new_model(assembly, name, "PLT", "Plate");
    if (record == -1) return;
    const GirderField& field = assembly.fields[static_cast<std::size_t>(girder_field) - 1];
    const PlateField& own = field.plates[static_cast<std::size_t>(plate) - 1];
    const Corners C = rectangle(assembly, field.start, field.end, own.start, own.end);
    const Lengths lengths = mean_lengths(C);
    put_plate_place(record, C);
    fields.material.put(record, own.material);
    fields.panel.put(record, std::array{lengths.x, lengths.y, own.thickness, -1.0F, -1.0F, -1.0F});
    fields.plate_data.put(record, own.data);
    fields.refined.put(record, std::array{0, 0, 0, 0});
    tell_created(name, "PLT");
}

void BCMOSP(const Assembly& assembly) {
    const std::string name = BCMNMG(assembly.name, 'O');
    const int record = new_model(assembly, name, "OSP", "OSP");
    if (record == -1) return;
    const GirderField& first = assembly.fields.front();
    const GirderField& last = assembly.fields.back();
    const auto stiffened =
        std::ranges::find_if(assembly.fields, [](const GirderField& field) { return !field.stiffeners.empty(); });
    const Lengths lengths = mean_lengths(assembly.corners);
    const auto girder_spacings = static_cast<float>(assembly.fields.size());
    const auto stiffener_spacings = static_cast<float>(most_plates(assembly));

    put_plate_place(record, assembly.corners);
    fields.material.put(record, assembly.girders.front().material);
    fields.girder.put(record, section(assembly.girders.front(), 4, {-1, -1, 0, 0}));
    fields.stiffener.put(record, section(stiffened->stiffeners.front(), 4, {-1, -1, 0, 0}));
    fields.panel.put(record, std::array{lengths.x, lengths.y, lengths.x / girder_spacings,
                                        lengths.y / stiffener_spacings, least_thickness(assembly), -1.0F});
    std::vector<int> edges;
    add_edge(edges, assembly.girders, at_start);
    add_edge(edges, last.stiffeners, at_end);
    add_edge(edges, assembly.girders | std::views::reverse, at_end);
    add_edge(edges, first.stiffeners | std::views::reverse, at_start);
    fields.refined.put(record, edges);
    tell_created(name, "OSP");
}

void BCMUSP(const Assembly& assembly) {
    const std::string name = BCMNMG(assembly.name, 'U');
    const int record = new_model(assembly, name, "USP", "USP");
    if (record == -1) return;
    // The members run along the panel's x. Girders do when the panel begins at the second corner.
    const bool stiffened = assembly.girders.empty();
    std::vector<Member> members = stiffened ? assembly.fields.front().stiffeners : assembly.girders;
    Corners C = assembly.corners;
    if (!stiffened) {
        std::ranges::rotate(C, C.begin() + 1);
        std::ranges::reverse(members);
    }
    const Member& first = stiffened ? members.front() : members.back();
    const Lengths lengths = mean_lengths(C);
    put_plate_place(record, C);
    fields.material.put(record, first.material);
    fields.stiffener.put(record, section(first, 4, {-1, -1, 0, 0}));
    fields.panel.put(record, std::array{lengths.x, lengths.y, lengths.y / static_cast<float>(members.size() + 1),
                                        least_thickness(assembly), -1.0F, -1.0F});
    const std::span<const Member> none;
    std::vector<int> edges;
    add_edge(edges, none, at_start);
    add_edge(edges, members, at_end);
    add_edge(edges, none, at_start);
    add_edge(edges, members | std::views::reverse, at_start);
    fields.refined.put(record, edges);
    tell_created(name, "USP");
}

} // namespace quav
