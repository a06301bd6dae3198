#include "capacity/transfer/refinedsections.h"

#include "capacity/transfer/beamposition.h"
#include "capacity/transfer/resultpoint.h"
#include "database/names.h"
#include "femodel/import/records.h"
#include "femodel/meshelements.h"
#include "femodel/thickness.h"
#include "femodel/tolerances.h"
#include "model/sections/properties.h"
#include "model/tables/records.h"
#include "resultfile/records/layouts.h"
#include "services/math/geometry.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace quav {
namespace {

/// Makes a result point; -1 when the element has no results there.
int QVCPNT(const Mesh& mesh, int element, float xi, float eta, const Axes& axes) {
    std::optional<ResultPoint> point = result_point(mesh, element, xi, eta, axes);
    if (!point) return -1;
    if (stressed_dimension(point->type) == 2) point->factor = shell_factor(mesh, element);
    return point->factor > 0 ? store_point(*point) : -1;
}

/// @param reach  greatest distance of a node that may count as lying in the plane
bool lies_in(const Mesh& mesh, int element, std::span<const float, 4> plane, float reach) {
    const float tolerance = std::min(coordinate_tolerance(mesh, element), reach);
    return std::ranges::all_of(mesh.nodes_of(element), [&](int n) {
        return std::abs(dot(mesh.node(n).at, {plane[0], plane[1], plane[2]}) - plane[3]) <= tolerance;
    });
}

std::array<float, 4> plane_through(const MeshPoint& point, const Vector3& normal) {
    return {normal[0], normal[1], normal[2], dot(point, normal)};
}

struct LaidLine {
    int record = -1;
    float length = 0;
    float thickness = 0;
    MeshPoint end{};

    float area() const { return length * thickness; }
};

/// A line across a member, through the shells that contain it and the member's direction.
struct Probe {
    MeshPoint start;
    Vector3 direction;
    float longest;
    float reach; ///< how far beside the shells it may run

    MeshPoint at(float t) const { return start + t * longest * direction; }
    bool unbroken; ///< ends at the first gap: what stands behind it belongs to another member
};
/// Where it runs through a shell, 0 at its start and 1 where it is longest.
struct Crossing {
    int element;
    float from;
    float to;
};

/// Shells in the order in which a line runs through them.
std::vector<Crossing> in_turn(std::vector<Crossing> shells) {
    std::ranges::stable_sort(shells, {}, [](const Crossing& shell) { return std::pair(shell.from, shell.to); });
    return shells;
}

/// The shells that a line runs through, in the order of the mesh.
std::vector<Crossing> shells_along(const Mesh& mesh, const SectionPlace& place, const Probe& probe) {
    std::vector<Crossing> found;
    if (probe.longest <= 0) return found;
    const Vector3 normal = unit(cross(place.d, probe.direction));
    for (const int e : mesh.elements_near_line(probe.start, probe.at(1), model_tolerances().coordinate)) {
        if (!in_scope(mesh.element(e).record) || stressed_dimension(mesh.element(e).type) != 2) continue;
        const std::vector<float> crossed = crossings(mesh, e, probe.start, probe.at(1), -place.d);
        if (crossed.size() != 2) continue;
        const float near = std::min(coordinate_tolerance(mesh, e), probe.reach);
        const auto runs_through = [&](float t) {
            const std::optional<float> off = rise_of_plane(mesh, e, {normal, probe.at(t)});
            return off && std::abs(*off) <= near;
        };
        if (runs_through(crossed[0]) && runs_through(crossed[1]) && !lies_behind_shell(mesh, e, {normal, probe.start}))
            found.push_back({e, crossed[0], crossed[1]});
    }
    if (!probe.unbroken) return found;

    float reached = 0;
    for (const Crossing& next : in_turn(found)) {
        const float beside_plating = std::min(coordinate_tolerance(mesh, next.element), probe.reach);
        const float between_shells = std::min(beside_plating, 0.02F * (next.to - next.from) * probe.longest);
        if ((next.from - reached) * probe.longest > (reached == 0 ? beside_plating : between_shells)) break;
        reached = std::max(reached, next.to);
    }
    std::erase_if(found, [&](const Crossing& each) { return each.to > reached; });
    return found;
}

/// Lays a line through the shells, as far as they go.
LaidLine QVCLIN(const SectionPlace& place, const Probe& probe) {
    const Mesh& mesh = current_mesh();
    const Axes axes = {place.d, place.across(), place.n};
    const Vector3 longest = probe.longest * probe.direction;
    SectionLine line{probe.start, probe.start, 0, {}};
    const std::vector<Crossing> shells = shells_along(mesh, place, probe);
    if (shells.empty()) return {};
    const Crossing last = std::ranges::max(shells, {}, &Crossing::to);
    const float reached = last.to;
    if (reached <= 0) return {};
    // The two places of a shell stay together: where the next one begins, the stress may jump.
    for (const Crossing& shell : in_turn(shells))
        for (const float t : {shell.from, shell.to}) {
            const auto local = local_coordinates(mesh, shell.element, probe.start + t * longest);
            const int point = local ? QVCPNT(mesh, shell.element, local->xi, local->eta, axes) : -1;
            line.places.push_back({t / reached, point});
        }
    line.end = probe.at(reached);
    // What follows begins in the shells, also when these lean a little.
    const Vector3 aside = unit(cross(place.d, probe.direction));
    const MeshPoint end = line.end + rise_of_plane(mesh, last.element, {aside, line.end}).value_or(0) * aside;
    // Where nodes are a little off the member, the line begins in a sliver of the plating on its other side.
    const auto width = [](const Crossing& shell) { return shell.to - shell.from; };
    const float sliver = 0.02F * width(std::ranges::max(shells, {}, width));
    const auto counts = [&](const Crossing& shell) { return width(shell) > sliver; };
    const auto decides = std::ranges::find_if(shells.rbegin(), shells.rend(), counts); // the last one
    if (decides != shells.rend()) line.thickness = shell_factor(mesh, decides->element);
    return {store(line), length(end - probe.start), line.thickness, end};
}

/// The same place on the plating, from which a web's height counts: corners may lie beside it, and a ship's side is
/// curved.
SectionPlace on_plating(SectionPlace place) {
    place.at = place.at + rise_of_plating(current_mesh(), {place.n, place.at}) * place.n;
    return place;
}

/// How far down a web is followed. It is mostly lower than the plating beside it is wide. A higher one is followed to
/// its end, but a bulkhead is not.
float web_depth(const SectionPlace& place) {
    const float usual = place.along + place.against;
    const float highest = 2.02F * usual; // one of just twice the width ends there
    constexpr float nearly = 0.995F;
    const std::vector<Crossing> shells =
        shells_along(current_mesh(), place, {place.at, -place.n, highest, place.along, true});
    const bool goes_on = std::ranges::any_of(shells, [](const Crossing& each) { return each.to >= nearly; });
    return goes_on ? usual : highest;
}

/// Where a flange stands on one side of its web, nodes that are a little off leave a sliver on the other one.
void drop_sliver(LaidLine& one, LaidLine& other) {
    constexpr float sliver = 0.05F;
    if (one.length < sliver * other.length) one = {};
    if (other.length < sliver * one.length) other = {};
}

/// A beam along the free edge of a web, in place of a flange of shells.
struct FlangeBeam {
    int point = -1;
    float width = 0;
    float thickness = 0;
};

/// Width and thickness of a flange beam in the section's axes; false when it can be no flange.
/// @param tells  the user of what cannot be taken as it is: one section of a member does
bool flange_dimensions(const Mesh& mesh, int element, const SectionPlace& place, bool tells, FlangeBeam& beam) {
    const Mesh::Element& found = mesh.element(element);
    const Mesh::Superelement& superelement = mesh.superelement(found.superelement);
    if (element_number(mesh, element, "ECCNO") >= 1) {
        if (!tells) return false;
        MSGPUT("FNDPNT Error:");
        MSGAPP(1, "Stiffener flange beam is eccentric.");
        MSGPUT("Such eccentricity is not supported");
        MSGAPP(1, "for automatic section recognition.");
        MSGUSE(2);
        return false;
    }
    const int geometry = element_number(mesh, element, "GEONO");
    if (const auto bar = section_record("GBARM", geometry)) {
        beam.thickness = value_of(*bar, GBARM::height).value_or(0);
        const std::optional<float> top = value_of(*bar, GBARM::top_width);
        const std::optional<float> bottom = value_of(*bar, GBARM::bottom_width);
        beam.width = top && bottom ? (*top + *bottom) / 2 : 0;
        if (const auto vector = direction_of("GUNIVEC", element_number(mesh, element, "TRANSNO"))) {
            const std::span<const int> nodes = mesh.nodes_of(element);
            const Vector3 along = unit(mesh.node(nodes.back()).at - mesh.node(nodes.front()).at);
            const Vector3 z = unit(global_direction(superelement, *vector));
            const Vector3 size = beam.width * cross(z, along) + beam.thickness * z;
            beam.width = std::abs(dot(size, place.across()));
            beam.thickness = std::abs(dot(size, place.n));
        }
    } else {
        if (tells)
            tell_lines(1, {"FNDPNT Warning: Stiffener beam flange is not BAR.", "Emulating BAR via AREA & IY.",
                           "Element: IHREF IIELNO = " + std::to_string(superelement.reference) + " " +
                               std::to_string(found.internal)});
        const auto general = section_record("GBEAMG", geometry);
        const float area = general ? value_of(*general, GBEAMG::area).value_or(0) : 0;
        beam.thickness = area > 0 ? std::sqrt(12 * value_of(*general, GBEAMG::IY).value_or(0) / area) : 0;
        beam.width = beam.thickness > 0 ? area / beam.thickness : 0;
    }
    if (beam.width > 0 && beam.thickness > 0) return true;
    if (tells) MSGPUT("FNDPNT Error: Stiffener flange data not found"); // what follows completes the message
    return false;
}

/// Finds the beam that runs through a web's free edge.
FlangeBeam FNDPNT(const SectionPlace& place, const MeshPoint& edge, float reach, bool tells) {
    const Mesh& mesh = current_mesh();
    const std::array<float, 4> web = plane_through(edge, place.across());
    for (const int e : mesh.elements_near_box({edge, edge}, model_tolerances().coordinate)) {
        if (!in_scope(mesh.element(e).record) || stressed_dimension(mesh.element(e).type) != 1 ||
            !lies_in(mesh, e, web, reach))
            continue;
        const float tolerance = std::min(coordinate_tolerance(mesh, e), reach);
        const MeshPoint& first = mesh.node(mesh.nodes_of(e).front()).at;
        const Vector3 along = mesh.node(mesh.nodes_of(e).back()).at - first;
        const float step = dot(along, place.d);
        if (std::abs(step) <= tolerance) continue; // it lies in the section
        const float t = dot(edge - first, place.d) / step;
        if (t < 0 || t > 1 || length(first + t * along - edge) > tolerance) continue;

        FlangeBeam beam;
        if (flange_dimensions(mesh, e, place, tells, beam))
            beam.point = QVCPNT(mesh, e, 2 * t - 1, 0, {place.d, -place.across(), -place.n});
        if (beam.point != -1) return beam;
        if (!tells) return {};
        MSGPUT("FNDPNT Error: Could not create PNT instance");
        MSGPUT("Element: IHREF IIELNO =");
        MSGAIN(1, mesh.superelement(mesh.element(e).superelement).reference);
        MSGAIN(1, mesh.element(e).internal);
        MSGUSE(2);
        return {};
    }
    return {};
}

SectionFields section_fields;

/// Makes a section of the table SEC out of what was found in the shells.
SectionReference create_section(TextIn type, std::span<const float> dimensions,
                                void (*properties_of)(std::span<const float>, std::span<float>)) {
    std::array<float, 17> general{};
    properties_of(dimensions, std::span(general).subspan(1));
    int record = -1;
    int status = 0;
    DENREC(section_fields.name.table(), record, status);
    if (status != 0) return {-1, -1};
    int n = records_in("SEC");
    const auto name_of = [](int number) { return Text<8>(name_ending_in("VRS-", std::to_string(number))); };
    while (section_fields.name.find(name_of(n)) != -1) ++n;
    const Text<8> name = name_of(n);
    section_fields.name.put(record, name);
    section_fields.reference.put(record, std::array{-n, n});
    section_fields.type.put(record, type);
    section_fields.general.put(record, general);
    section_fields.specific.put(record, dimensions);
    MSGPUT("Created Very Refined Section : $$$$$$$$ ");
    MSGFTX(name);
    MSGUSE(0);
    return {-n, n};
}

/// A member of shells where a section crosses it: lines through its web, flange and plating. Their sides are those of
/// the place.
struct WebMember {
    LaidLine web;
    LaidLine flange_along, flange_against;
    FlangeBeam beam; ///< in place of both
    LaidLine plate_against, plate_along;

    bool has_flange_of_shells() const { return flange_along.record != -1 || flange_against.record != -1; }
    bool has_flange_on_one_side() const { return (flange_along.record != -1) != (flange_against.record != -1); }
};

/// None where there is no web.
std::optional<WebMember> lay_lines(const SectionPlace& place, float depth, bool tells) {
    const Vector3 y = place.across();
    WebMember member;
    member.web = QVCLIN(place, {place.at, -place.n, depth, place.along, true});
    const LaidLine& web = member.web;
    if (web.record == -1) return std::nullopt;
    // Whatever the tolerance, the plating is no flange of a low web, and the flange of a girder none of a stiffener.
    const float reach = web.length / 2;
    const float at_edge = web.length / 10;
    member.flange_along = QVCLIN(place, {web.end, y, place.along, at_edge, true});
    member.flange_against = QVCLIN(place, {web.end, -y, place.against, at_edge, true});
    drop_sliver(member.flange_along, member.flange_against);
    if (!member.has_flange_of_shells()) member.beam = FNDPNT(place, web.end, at_edge, tells);
    member.plate_against = QVCLIN(place, {place.at, -y, place.against, reach, false});
    member.plate_along = QVCLIN(place, {place.at, y, place.along, reach, false});
    return member;
}

RefinedSection section_of(const WebMember& member, const SectionPlace& place) {
    const auto& [web, flange_along, flange_against, beam, plate_against, plate_along] = member;
    RefinedSection section;
    section.start = place.at;
    section.stop = web.end;
    section.plate = plate_against.thickness * place.against + plate_along.thickness * place.along;
    section.web = web.area();
    section.flange = flange_along.area() + flange_against.area() + beam.width * beam.thickness;
    section.area = section.plate + section.web + section.flange;
    section.centroid = -web.length * (section.web + 2 * section.flange) / (2 * section.area);
    section.lines = {plate_against.record, plate_along.record, web.record};
    for (const LaidLine& flange : {flange_along, flange_against})
        if (flange.record != -1) section.lines.push_back(flange.record);
    section.beam = beam.point;
    return section;
}

/// Makes an L section, an I section without an upper flange, or a flat bar.
SectionReference create_section(const WebMember& member) {
    const auto& [web, flange_along, flange_against, beam, plate_against, plate_along] = member;
    const float hw = web.length;
    const float tw = web.thickness;
    const float width = flange_along.length + flange_against.length + beam.width;
    if (member.has_flange_on_one_side()) {
        const float tf = flange_along.thickness + flange_against.thickness;
        const float side = flange_against.record != -1 ? 1 : 0;
        return create_section("GLSEC", std::array{hw, tw, width, tf, 1.0F, 1.0F, side, 0.0F, 0.0F}, SPLSEC);
    }
    if (member.has_flange_of_shells() || beam.point != -1) {
        const float of_shells = std::min(flange_along.thickness, flange_against.thickness);
        const float tf = beam.point != -1 ? beam.thickness : of_shells;
        return create_section("GIORH", std::array{hw, tw, 0.0F, 0.0F, width, tf, 1.0F, 1.0F, 0.0F, 0.0F, 0.0F}, SPIORH);
    }
    return create_section("GBARM", std::array{hw, tw, tw, 1.0F, 1.0F, 0.0F, 0.0F}, SPBARM);
}

} // namespace

int QVCSRS(const SectionPlace& asked, int element, SectionReference& reference) {
    const SectionPlace place = on_plating(asked);
    const Mesh& mesh = current_mesh();
    const Mesh::Superelement& superelement = mesh.superelement(mesh.element(element).superelement);
    reference = {superelement.reference, element_number(mesh, element, "GEONO")};
    if (reference[1] < 1) return -1;
    const auto beam = section_record("GBEAMG", reference[1]);
    const std::optional<float> area = beam ? value_of(*beam, GBEAMG::area) : std::nullopt;
    if (!area) return -1;
    const float Ab = *area;

    SimpleSection section;
    section.start = place.at;
    section.stop = place.at - (place.along + place.against) * place.n;
    section.eccentricity = 0 - rise_of(element, place.n);
    const LaidLine along = QVCLIN(place, {place.at, place.across(), place.along, place.along, false});
    const LaidLine against = QVCLIN(place, {place.at, -place.across(), place.against, place.against, false});
    const float Ap = along.thickness * place.along + against.thickness * place.against;
    section.lines = {along.record, against.record};
    section.centroid = Ap + Ab > 0 ? Ab / (Ap + Ab) * section.eccentricity : 0;

    MeshPoint foot{};
    float gap = 0;
    float t = 0;
    const std::span<const int> nodes = mesh.nodes_of(element);
    PNTLIN(place.at, mesh.node(nodes.front()).at, mesh.node(nodes.back()).at, 3, foot, gap, t);
    section.beam = QVCPNT(mesh, element, 2 * t - 1, 0, {place.d, place.across(), place.n});
    return store(section);
}

bool has_web(const SectionPlace& asked, float height) {
    const SectionPlace place = on_plating(asked);
    const std::vector<Crossing> shells =
        shells_along(current_mesh(), place, {place.at, -place.n, height, place.along, true});
    return std::ranges::any_of(shells, [](const Crossing& each) { return each.to > 0.98F; });
}

int QVCVRS(bool create, const SectionPlace& asked, SectionReference& reference) {
    const SectionPlace place = on_plating(asked);
    const std::optional<WebMember> member = lay_lines(place, web_depth(place), create);
    if (!member) return -1;
    const int record = store(section_of(*member, place));
    if (create && record != -1) reference = create_section(*member);
    return record;
}

} // namespace quav
