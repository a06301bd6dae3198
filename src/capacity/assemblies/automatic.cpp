#include "capacity/assemblies/automatic.h"

#include "capacity/assemblies/memberlines.h"
#include "capacity/transfer/beamposition.h"
#include "capacity/transfer/refinedsections.h"
#include "capacity/transfer/sections.h"
#include "femodel/meshelements.h"
#include "femodel/thickness.h"
#include "femodel/tolerances.h"
#include "services/math/points.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>
#include <string>

namespace quav {
namespace {

bool is_within(const LocalPoint& p, float limit) {
    return std::abs(p.xi) <= limit && std::abs(p.eta) <= limit;
}

/// Whether an element of the plating, or a beam in it, belongs to a field: its middle is in the field, or the field's
/// middle in a shell. A node alone may be off the line between two fields.
bool lies_in_field(const Mesh& mesh, int element, const MeshField& field) {
    if (!lies_in_plating(mesh, element, field.plane())) return false;
    const std::optional<LocalPoint> place = field.locate(centre_of(mesh, element));
    if (place && is_within(*place, 1 - model_tolerances().parameter)) return true;
    if (stressed_dimension(mesh.element(element).type) != 2) return false;
    const std::optional<LocalPoint> centre = local_coordinates(mesh, element, field.centroid());
    return centre && centre->inside;
}

/// The material of an element; none when the file does not tell.
std::optional<MaterialReference> material_of(const Mesh& mesh, int element) {
    const int number = element_number(mesh, element, "MATNO");
    if (number < 0) return std::nullopt;
    return MaterialReference{mesh.superelement(mesh.element(element).superelement).reference, number};
}

/// A shell without a geometry has the thickness 0, which refuses its plate. One whose record is missing does not count.
std::optional<float> thickness_in_plate(const Mesh& mesh, int element) {
    return element_number(mesh, element, "GEONO") == 0 ? 0 : shell_thickness(mesh, element);
}

/// How many members the current scope lacks: one that was chosen by a plane has no webs.
int members_outside_scope(const Mesh& mesh, const Corners& corners, bool girders,
                          const std::vector<MemberLine>& members) {
    if (scope_state() == -1) return 0;
    const MemberLines all =
        member_lines(mesh, MeshField(corners, MeshField::Among::whole_model), girders, WebSide::of_members);
    return static_cast<int>(std::ranges::count_if(all.members, [&](const MemberLine& line) {
        return std::ranges::none_of(
            members, [&](const MemberLine& member) { return same_place(member.position, line.position); });
    }));
}

/// A section across a member where it passes a place along it, looking forwards or backwards.
/// @param n              normal of the plating; the member stands on the other side
/// @param before, after  how far the neighbouring fields go in the field's coordinates
SectionPlace section_place(const MeshField& field, bool girders, const Vector3& n, float position, float along,
                           float before, float after, bool forwards) {
    const auto at = [&](float across, float lengthwise) {
        return girders ? field.at(across, lengthwise) : field.at(lengthwise, across);
    };
    SectionPlace place;
    place.at = at(position, along);
    place.n = n;
    place.d = unit(at(position, along < 0.5F ? along + 1 : along) - at(position, along < 0.5F ? along : along - 1));
    if (!forwards) place.d = -place.d;
    const Vector3 to_next = at(position + after, along) - place.at;
    const float next = length(to_next);
    const float last = length(at(position - before, along) - place.at);
    const bool next_along = dot(place.across(), to_next) > 0;
    place.along = next_along ? next : last;
    place.against = next_along ? last : next;
    return place;
}

/// Where a section at an end of a member of shells crosses all of its web: ends may lean, and a section there would
/// miss what is below.
/// @param middle  the section in the middle
SectionPlace within_web(const SectionPlace& end, int middle) {
    const std::optional<RefinedSection> section = read_refined_section(middle);
    const float height = section ? length(section->stop - section->start) : 0;
    for (const float inwards : {0.0F, 0.02F, 0.05F, 0.1F, 0.2F, 0.3F}) {
        SectionPlace place = end;
        place.at = end.at - inwards * height * end.d;
        if (has_web(place, height)) return place;
    }
    return end; // it is lower there
}

/// Gives a member its sections, of which the one in the middle counts. `place` finds where a section crosses the
/// member, from its place along it and whether it looks forwards.
void take_shells(FoundMember& member, auto place) {
    const float near_end = 1 - model_tolerances().parameter;
    SectionReference reference{-1, -1};
    const auto lay = [](const SectionPlace& at) {
        SectionReference ignored{};
        return QVCVRS(false, at, ignored);
    };
    const int along = QVCVRS(true, place(0, true), reference);
    const int against = lay(place(0, false));
    const int start = lay(within_web(place(-near_end, false), along));
    const int end = lay(within_web(place(near_end, true), along));
    member.section = {reference[0], reference[1], 1};
    member.moment = {member_of::shells, start, along, end};
    member.refined = {start, along, against, end};
}
void take_beams(FoundMember& member, const MemberLine::Run& beams, auto place) {
    const float near_end = 1 - model_tolerances().parameter;
    SectionReference reference{-1, -1};
    SectionReference at_end{-1, -1};
    const int middle = QVCSRS(place(0, true), beams.middle, reference);
    const int end = QVCSRS(place(near_end, true), beams.end, at_end);
    const int start = QVCSRS(place(-near_end, false), beams.start, at_end);
    const int type = current_mesh().element(beams.middle).type;
    member.section = {reference[0], reference[1], ECCVEC(beams.middle, place(0, true).n)};
    member.moment = {type == 15 || type == 23 ? member_of::elements_15_or_23 : member_of::other_beams, start, middle,
                     end};
}

/// Whether a member stands for certain on the side on which webs are looked for. A beam in the plating tells nothing.
bool stands_below(const Mesh& mesh, const MemberLine& line, const MeshField& field) {
    const int middle = line.member.middle;
    return stressed_dimension(mesh.element(middle).type) == 2 || rise_of(middle, field.normal()) < 0;
}

/// Finds webs on the other side of the plating. They are members that the corners hide by running the wrong way round,
/// or walls when members of the assembly stand where they should.
void find_webs_above(const Mesh& mesh, const MeshField& field, bool girders, const std::vector<MemberLine>& members,
                     const Corners& assembly, LeftOut& left_out) {
    std::vector<MemberLine> webs = member_lines(mesh, field, girders, WebSide::other).members;
    std::erase_if(webs, [&](const MemberLine& web) { // a wall right above a member
        return std::ranges::any_of(members, [&](const MemberLine& member) {
            return same_place(member.position, web.position) && stands_below(mesh, member, field);
        });
    });
    if (webs.empty()) return;
    const auto any_below = [&](const MeshField& where, const std::vector<MemberLine>& lines) {
        return std::ranges::any_of(lines, [&](const MemberLine& line) { return stands_below(mesh, line, where); });
    };
    const MeshField whole(assembly);
    const bool walls = !members.empty() ||
                       any_below(whole, member_lines(mesh, whole, true, WebSide::of_members).members) ||
                       any_below(field, member_lines(mesh, field, false, WebSide::of_members).members);
    for (const MemberLine& web : webs) (walls ? left_out.walls : left_out.members_above).push_back(web.position);
}

/// How many members stand at these places, which several fields may name.
int count_places(std::vector<float> places) {
    std::ranges::sort(places);
    places.erase(std::ranges::unique(places, same_place).begin(), places.end());
    return static_cast<int>(places.size());
}

} // namespace

FoundMembers AUTSEC(bool girders, const Corners& corners, const Corners& assembly) {
    const Mesh& mesh = current_mesh();
    const MeshField field(corners);
    const MemberLines in_field = member_lines(mesh, field, girders, WebSide::of_members);
    const std::vector<MemberLine>& lines = in_field.members;
    FoundMembers found;
    found.left_out = {in_field.cut_short, in_field.strays, members_outside_scope(mesh, corners, girders, lines)};
    find_webs_above(mesh, field, girders, lines, assembly, found.left_out);
    float reached = 0;
    for (const MemberLine& line : lines) {
        const float s = (line.position + 1) / 2;
        found.widths.push_back(s - reached);
        reached = s;
    }
    found.widths.push_back(1 - reached);

    for (std::size_t k = 0; k < lines.size(); ++k) {
        const MemberLine::Run& run = lines[k].member;
        const bool shells = stressed_dimension(mesh.element(run.middle).type) == 2;
        const bool above = !shells && rise_of(run.middle, field.normal()) > 0;
        const Vector3 n = above ? -field.normal() : field.normal();
        const auto place = [&](float at, bool forwards) {
            return section_place(field, girders, n, lines[k].position, at, found.widths[k], found.widths[k + 1],
                                 forwards);
        };
        FoundMember member;
        member.material = material_of(mesh, run.middle).value_or(MaterialReference{-1, -1});
        if (shells)
            take_shells(member, place);
        else
            take_beams(member, run, place);
        found.members.push_back(member);
    }
    return found;
}

void LeftOut::add(const LeftOut& other) {
    cut_short += other.cut_short;
    strays += other.strays;
    outside_scope += other.outside_scope;
    walls.insert(walls.end(), other.walls.begin(), other.walls.end());
    members_above.insert(members_above.end(), other.members_above.begin(), other.members_above.end());
}

void LeftOut::tell(bool girders) const {
    const char* members = girders ? "girder(s)" : "stiffener(s)";
    const auto warn = [](int count, std::initializer_list<const char*> words, const char* hint, int severity = 1) {
        if (count == 0) return;
        MSGPUT((severity > 0 ? "WARNING: " : "") + std::to_string(count));
        for (const char* word : words) MSGAPP(1, word);
        if (*hint != '\0') MSGPUT(std::string("         ") + hint);
        MSGUSE(severity);
    };
    warn(cut_short, {members, "left out: they do not go from edge to edge."}, "Do the corners lie where they end?");
    warn(strays, {"beam(s) or web(s) along the", members, "belong to none."},
         "Greater tolerances may help, but not for members that run askew.");
    warn(outside_scope, {members, "left out: they are not in the current scope."},
         "Use SCOPE ELEMENT CONFIRM OFF, and create the assembly again.");
    warn(count_places(walls), {"wall(s) on the plating left out: only webs below it count."}, "", 0);
    warn(count_places(members_above), {"girder(s) or stiffener(s) stand on the other side of the plating."},
         "Corners go counterclockwise, seen from the side without members.", 2);
}

FoundPlate AUTPLT(const Corners& corners) {
    const Mesh& mesh = current_mesh();
    const MeshField field(corners);
    for (const int e : field.elements(mesh, 2)) {
        if (!lies_in_field(mesh, e, field)) continue;
        const std::optional<MaterialReference> material = material_of(mesh, e);
        const std::optional<float> thickness = thickness_in_plate(mesh, e);
        if (material && thickness) return {*thickness, *material};
    }
    return {};
}

Shells shells_in(const Corners& corners) {
    const Mesh& mesh = current_mesh();
    const auto any = [&](MeshField::Among among) {
        const MeshField field(corners, among);
        return std::ranges::any_of(field.elements(mesh, 2), [&](int e) { return lies_in_field(mesh, e, field); });
    };
    return any(MeshField::Among::scope)         ? Shells::present
           : any(MeshField::Among::whole_model) ? Shells::outside_scope
                                                : Shells::none;
}

std::optional<MaterialReference> AUTMAT(int dimension, const Corners& corners) {
    const Mesh& mesh = current_mesh();
    const MeshField field(corners);
    for (const int e : field.elements(mesh, dimension))
        if (lies_in_field(mesh, e, field))
            if (const auto material = material_of(mesh, e)) return material;
    return std::nullopt;
}

} // namespace quav
