#include "capacity/assemblies/automatic.h"

#include "capacity/assemblies/weakplaces.h"
#include "capacity/transfer/refinedsections.h"
#include "capacity/transfer/sections.h"
#include "femodel/import/import.h"
#include "femodel/meshelements.h"
#include "femodel/thickness.h"
#include "femodel/tolerances.h"
#include "services/math/points.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <string>

namespace quav {
namespace {

enum class Among { scope, whole_model };

/// A field of plating, with its plane, its own coordinates and the elements near it.
class Field {
public:
    explicit Field(const Corners& corners, Among among = Among::scope)
        : corners_(corners), plane_{unit(cross(corners[1] - corners[0], corners[2] - corners[0])), corners[0]},
          among_(among) {
        for (const Vector3& corner : corners) box_.widen(corner);
    }

    const MeshPlane& plane() const { return plane_; }
    const Vector3& normal() const { return plane_.normal; }
    /// Positive on the side on which no members stand.
    float height(const Vector3& p) const { return plane_.height(p); }
    Vector3 at(float xi, float eta) const { return CMAGEO(corners_, xi, eta); }
    Vector3 centroid() const { return 0.25F * (corners_[0] + corners_[1] + corners_[2] + corners_[3]); }
    std::optional<LocalPoint> locate(const Vector3& p) const { return local_coordinates(corners_, p); }

    /// Elements with this many dimensions that may touch the field.
    std::vector<int> elements(const Mesh& mesh, int dimension) const {
        std::vector<int> found = mesh.elements_near_box(box_, model_tolerances().coordinate);
        std::erase_if(found, [&](int e) {
            return (among_ == Among::scope && !in_scope(mesh.element(e).record)) ||
                   stressed_dimension(mesh.element(e).type) != dimension;
        });
        return found;
    }

private:
    Corners corners_;
    MeshPlane plane_;
    Among among_;
    MeshBox box_;
};

bool is_within(const LocalPoint& p, float limit) {
    return std::abs(p.xi) <= limit && std::abs(p.eta) <= limit;
}

Vector3 centre_of(const Mesh& mesh, int element) {
    const std::span<const int> nodes = mesh.nodes_of(element);
    Vector3 sum{};
    for (const int n : nodes) sum = sum + mesh.node(n).at;
    return 1 / static_cast<float>(nodes.size()) * sum;
}

/// Whether an element of the plating, or a beam in it, belongs to a field: its middle is in the field, or the field's
/// middle in a shell. A node alone may be off the line between two fields.
bool lies_in_field(const Mesh& mesh, int element, const Field& field) {
    if (!lies_in_plating(mesh, element, field.plane())) return false;
    const std::optional<LocalPoint> place = field.locate(centre_of(mesh, element));
    if (place && is_within(*place, 1 - model_tolerances().parameter)) return true;
    if (stressed_dimension(mesh.element(element).type) != 2) return false;
    const std::optional<LocalPoint> centre = local_coordinates(mesh, element, field.centroid());
    return centre && centre->inside;
}

/// A shell without a geometry has the thickness 0, which refuses its plate. One whose record is missing does not count.
std::optional<ShellThickness> thickness_in_plate(const Mesh& mesh, int element) {
    if (element_number(mesh, element, "GEONO") == 0) return ShellThickness{};
    return shell_thickness(mesh, element);
}

/// The elements at those places of a line where a member's sections are laid; -1 where there is none.
struct Run {
    int start = -1, middle = -1, end = -1;

    bool complete() const { return start != -1 && middle != -1 && end != -1; }
};
/// A beam or a web that runs along the members, in the field's coordinates.
struct Piece {
    int element;
    bool web;
    std::array<float, 2> across; ///< the members, -1 to 1
    float low;                   ///< along them
    float high;

    float position() const { return (across[0] + across[1]) / 2; }

    float length_inside() const { return std::min(high, 1.0F) - std::max(low, -1.0F); }
    bool is_inside() const { return length_inside() > model_tolerances().parameter; }
    bool reaches(float place, float beyond = 0) const { return low - beyond <= place && place <= high + beyond; }
};
/// A line of elements across a field, perhaps from edge to edge.
struct MemberLine {
    float position = 0; ///< across the member, -1 to 1
    float low = 1;      ///< along it
    float high = -1;
    Run beams{};
    Run webs{};
    float length_inside = 0;     ///< of these together; the field is 2 long
    float web_length = 0;        ///< of the webs among them
    Run member{};                ///< what it is made of
    std::vector<Piece> pieces{}; ///< inside the field

    void add(const Piece& piece) {
        const float near = model_tolerances().parameter;
        low = std::min(low, piece.low);
        high = std::max(high, piece.high);
        if (piece.is_inside()) {
            length_inside += piece.length_inside();
            if (piece.web) web_length += piece.length_inside();
            pieces.push_back(piece);
        }
        Run& run = piece.web ? webs : beams;
        if (piece.reaches(near - 1)) run.start = piece.element;
        if (piece.reaches(1 - near)) run.end = piece.element;
        // Two may meet in the middle, but for rounding.
        if (piece.reaches(0) || (run.middle == -1 && piece.reaches(0, near))) run.middle = piece.element;
    }
    bool goes_from_edge_to_edge() const {
        const float edge = 1 - model_tolerances().parameter;
        return member.complete() && low <= -edge && high >= edge;
    }
    /// Whether there is a piece of the same kind where another one stands.
    bool has_piece_beside(const Piece& other) const {
        const float middle = (other.low + other.high) / 2;
        return std::ranges::any_of(pieces,
                                   [&](const Piece& piece) { return piece.web == other.web && piece.reaches(middle); });
    }
};
/// What runs along the members of a field.
struct MemberLines {
    std::vector<MemberLine> members; ///< from edge to edge, in their order across the field
    int cut_short = 0;               ///< lines that end within the field, though they are long
    int strays = 0;                  ///< elements that belong to neither, but for flanges of frames
};

/// Where an element that may be part of a member lies in the field's coordinates.
struct Extent {
    LocalPoint low{1E30F, 1E30F, false};
    LocalPoint high{-1E30F, -1E30F, false};
    float lean = 0; ///< of a web, in radians

    /// Whether it reaches the field, which goes from -limit to limit. One long element may have both ends beyond it.
    bool touches_field(float limit) const {
        return low.xi <= limit && high.xi >= -limit && low.eta <= limit && high.eta >= -limit;
    }
};

/// Webs stand on one side of the plating.
enum class Side { of_members, other };

/// Webs that lean by more are other walls, beams that are turned by more other members. In radians.
constexpr float nearly = 0.35F;

/// By how much a shell leans against a field; none for one that is no web.
std::optional<float> lean_of_web(const Mesh& mesh, int element, const Field& field) {
    const float sine = std::abs(dot(element_normal(mesh, element), field.normal()));
    const float lean = std::asin(std::min(sine, 1.0F));
    return lean < nearly ? std::optional(lean) : std::nullopt;
}

/// The plane of a field, moved to the plating at an element: corners may lie beside it, and a ship's side is curved.
MeshPlane plating_at(const Mesh& mesh, int element, const Field& field) {
    const Vector3 centre = centre_of(mesh, element);
    const Vector3 foot = centre - field.height(centre) * field.normal();
    return {field.normal(), foot + rise_of_plating(mesh, {field.normal(), foot}) * field.normal()};
}

/// Whether the plating lies in the plane of a field, here and there.
bool is_level(const Mesh& mesh, const Field& field) {
    constexpr std::array<std::array<float, 2>, 5> places = {
        {{0, 0}, {-0.7F, -0.6F}, {0.6F, -0.7F}, {0.7F, 0.6F}, {-0.6F, 0.7F}}};
    return std::ranges::all_of(places, [&](const auto& at) {
        const float rise = rise_of_plating(mesh, {field.normal(), field.at(at[0], at[1])});
        return std::abs(rise) < 0.001F * model_tolerances().coordinate;
    });
}

/// Where a beam in the plating or a web on it lies; none for another element.
/// @param level  the field is_level, which spares a search
std::optional<Extent> extent_of(const Mesh& mesh, int element, const Field& field, Side side, bool level) {
    const float tolerance = coordinate_tolerance(mesh, element);
    const float outer = 1 + model_tolerances().parameter; // nodes on the edge are inside
    const bool beam = stressed_dimension(mesh.element(element).type) == 1;
    const std::optional<float> lean = beam ? 0 : lean_of_web(mesh, element, field);
    if (!lean) return std::nullopt;
    const MeshPlane plating = level ? field.plane() : plating_at(mesh, element, field);
    const float height = plating.height(centre_of(mesh, element));
    if (!beam && (side == Side::of_members ? height >= 0 : height <= 0)) return std::nullopt;
    Extent extent{.lean = *lean};
    for (const int n : mesh.nodes_of(element)) {
        const Vector3& node = mesh.node(n).at;
        if (!(std::abs(plating.height(node)) <= tolerance)) {
            if (beam) return std::nullopt;
            continue;
        }
        const std::optional<LocalPoint> place = field.locate(node);
        if (!place) return std::nullopt;
        extent.low = {std::min(extent.low.xi, place->xi), std::min(extent.low.eta, place->eta), false};
        extent.high = {std::max(extent.high.xi, place->xi), std::max(extent.high.eta, place->eta), false};
    }
    return extent.touches_field(outer) && !lies_behind_shell(mesh, element, field.plane()) ? std::optional(extent)
                                                                                           : std::nullopt;
}

/// What a member is made of. Brackets below the ends of beams are no web, nor is a wall below beams that stand out of
/// the plating.
Run member_in(const MemberLine& line, const Field& field) {
    constexpr float whole = 0.99F * 2;
    const auto in_plating = [&](int beam) { return rise_of(beam, field.normal()) == 0; };
    if (line.webs.complete() && (!line.beams.complete() || (line.web_length > whole && in_plating(line.beams.middle))))
        return line.webs;
    const auto either = [](int beam, int web) { return beam != -1 ? beam : web; };
    return {either(line.beams.start, line.webs.start), either(line.beams.middle, line.webs.middle),
            either(line.beams.end, line.webs.end)};
}

/// Whether two places across a field are one.
bool same_place(float a, float b) {
    return std::abs(a - b) < model_tolerances().parameter;
}

/// The line at a place across the members, made when there is none.
MemberLine& line_at(std::vector<MemberLine>& lines, float position) {
    const auto found =
        std::ranges::find_if(lines, [&](const MemberLine& line) { return same_place(line.position, position); });
    return found != lines.end() ? *found : lines.emplace_back(MemberLine{position});
}

/// Gives a line a piece that it lacks, whose nodes are a little beside it.
bool take_into_gap(std::vector<MemberLine>& lines, const Piece& piece) {
    constexpr float beside = 0.005F; // the tolerance that finds members with more such nodes
    const auto found = std::ranges::find_if(lines, [&](const MemberLine& line) {
        return piece.across[0] - beside < line.position && line.position < piece.across[1] + beside &&
               !line.has_piece_beside(piece);
    });
    if (found == lines.end()) return false;
    found->pieces.push_back(piece);
    return true;
}

/// Pieces that share nodes, one after the other.
struct Chain {
    float low;
    float high;
    std::vector<int> elements{};
};
std::vector<Chain> chains_of(const Mesh& mesh, std::vector<Piece> pieces) {
    std::vector<Chain> chains;
    std::map<int, std::size_t> chain_at; // a node
    std::ranges::sort(pieces, {}, &Piece::low);
    for (const Piece& piece : pieces) {
        std::size_t chain = chains.size();
        for (const int n : mesh.nodes_of(piece.element))
            if (const auto found = chain_at.find(n); found != chain_at.end()) chain = found->second;
        if (chain == chains.size()) chains.push_back({piece.low, piece.high});
        chains[chain].high = std::max(chains[chain].high, piece.high);
        chains[chain].elements.push_back(piece.element);
        for (const int n : mesh.nodes_of(piece.element)) chain_at[n] = chain;
    }
    return chains;
}

/// Whether webs are the flange of a frame on a ship's side, which stands on the deck: short, and they end there. What
/// goes on within the field is part of a member that the tolerance lost.
bool is_flange_of_frame(const Mesh& mesh, const Chain& chain, const Field& field, bool girders) {
    constexpr float tenth_of_field = 0.2F;
    if (chain.high - chain.low > tenth_of_field) return false;
    return std::ranges::all_of(chain.elements, [&](int web) {
        if (stressed_dimension(mesh.element(web).type) != 2) return false;
        const std::span<const int> nodes = mesh.nodes_of(web);
        const Vector3 normal = element_normal(mesh, web);
        MeshBox box;
        for (const int n : nodes) box.widen(mesh.node(n).at);
        return std::ranges::none_of(mesh.elements_near_box(box, 0), [&](int next) {
            if (stressed_dimension(mesh.element(next).type) != 2 ||
                std::abs(dot(element_normal(mesh, next), normal)) < std::cos(nearly) ||
                std::ranges::find_first_of(nodes, mesh.nodes_of(next)) == nodes.end())
                return false;
            const std::optional<LocalPoint> place = field.locate(centre_of(mesh, next));
            const float along = !place ? 0 : girders ? place->eta : place->xi;
            return std::abs(along) < 1 && (along < chain.low || along > chain.high);
        });
    });
}

/// Looks for members among beams in the plating and webs on one side of it; on the other side for webs alone.
MemberLines member_lines(const Mesh& mesh, const Field& field, bool girders, Side side) {
    const float beside_edge = std::min(0.99F, 1 - model_tolerances().parameter); // what is nearer belongs to the edge
    MemberLines found;
    std::vector<int> elements = field.elements(mesh, 2);
    if (side == Side::of_members) {
        const std::vector<int> beams = field.elements(mesh, 1);
        elements.insert(elements.end(), beams.begin(), beams.end());
        std::ranges::sort(elements);
    }
    const bool level = is_level(mesh, field);
    std::array<float, 2> sizes = {length(field.at(1, 0) - field.at(0, 0)), length(field.at(0, 1) - field.at(0, 0))};
    if (girders) std::swap(sizes[0], sizes[1]);
    std::vector<Piece> loose;
    for (const int e : elements) {
        const std::optional<Extent> extent = extent_of(mesh, e, field, side, level);
        if (!extent) continue;
        std::array<float, 2> along = {extent->low.xi, extent->high.xi};
        std::array<float, 2> across = {extent->low.eta, extent->high.eta};
        if (girders) std::swap(along, across);
        const bool web = stressed_dimension(mesh.element(e).type) == 2;
        const Piece piece = {e, web, across, along[0], along[1]};
        if (piece.low == piece.high || std::abs(piece.position()) >= beside_edge) continue;
        const float aside = across[1] - across[0];
        const float ahead = along[1] - along[0];
        if (std::max(std::atan2(aside, ahead), extent->lean) <= model_tolerances().angle)
            line_at(found.members, piece.position()).add(piece);
        else if (piece.is_inside() && std::atan2(sizes[1] * aside, sizes[0] * ahead) < nearly)
            loose.push_back(piece);
    }
    std::erase_if(found.members, [&](MemberLine& line) {
        line.member = member_in(line, field);
        if (line.goes_from_edge_to_edge()) return false;
        constexpr float half_the_field = 1;
        if (line.length_inside > half_the_field)
            ++found.cut_short;
        else
            loose.insert(loose.end(), line.pieces.begin(), line.pieces.end());
        return true;
    });
    std::erase_if(loose, [&](const Piece& piece) { return take_into_gap(found.members, piece); });
    for (const Chain& chain : chains_of(mesh, std::move(loose)))
        if (!is_flange_of_frame(mesh, chain, field, girders)) found.strays += static_cast<int>(chain.elements.size());
    std::ranges::sort(found.members, {}, &MemberLine::position);
    return found;
}

/// How many members the current scope lacks: one that was chosen by a plane has no webs.
int members_outside_scope(const Mesh& mesh, const Corners& corners, bool girders,
                          const std::vector<MemberLine>& members) {
    if (scope_state() == -1) return 0;
    const MemberLines all = member_lines(mesh, Field(corners, Among::whole_model), girders, Side::of_members);
    return static_cast<int>(std::ranges::count_if(all.members, [&](const MemberLine& line) {
        return std::ranges::none_of(
            members, [&](const MemberLine& member) { return same_place(member.position, line.position); });
    }));
}

/// A section across a member where it passes a place along it, looking forwards or backwards.
/// @param n              normal of the plating; the member stands on the other side
/// @param before, after  how far the neighbouring fields go in the field's coordinates
SectionPlace section_place(const Field& field, bool girders, const Vector3& n, float position, float along,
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
SectionDoubts take_shells(FoundMember& member, auto place) {
    const float near_end = 1 - model_tolerances().parameter;
    SectionReference reference{-1, -1};
    SectionDoubts doubts;
    const auto lay = [](const SectionPlace& at) {
        SectionReference ignored{};
        SectionDoubts as_in_middle;
        return QVCVRS(false, at, ignored, as_in_middle);
    };
    const int along = QVCVRS(true, place(0, true), reference, doubts);
    const int against = lay(place(0, false));
    const int start = lay(within_web(place(-near_end, false), along));
    const int end = lay(within_web(place(near_end, true), along));
    member.section = {reference[0], reference[1], 1};
    member.moment = {member_of::shells, start, along, end};
    member.refined = {start, along, against, end};
    return doubts;
}
void take_beams(FoundMember& member, const Run& beams, auto place) {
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

/// Whether a member is weaker anywhere than in its middle: what is there counts for all of it.
/// @param next_deck  its flange is that
bool is_weaker_in_places(const MemberLine& line, const FoundMember& member, bool shells, auto place, bool next_deck) {
    std::vector<Piece> pieces = line.pieces;
    std::erase_if(pieces, [&](const Piece& piece) { return piece.web != shells; });
    std::ranges::sort(pieces, {}, &Piece::low);
    std::vector<int> elements;
    constexpr float gap = 0.01F * 2;
    float reached = -1;
    bool has_gap = false;
    for (const Piece& piece : pieces) {
        has_gap = has_gap || piece.low > reached + gap;
        reached = std::max(reached, piece.high);
        elements.push_back(piece.element);
    }
    has_gap = has_gap || reached < 1 - gap;
    const MemberMiddle middle = {place(0, true), {member.section[0], member.section[1]}, member.material};
    if (!shells) return has_gap || has_weaker_beam(elements, middle);
    const std::optional<RefinedSection> section = read_refined_section(member.refined[1]);
    return section && has_weaker_shell(elements, middle, *section, {place(-1, true).at, place(1, true).at}, !next_deck);
}

/// Whether a member stands for certain on the side on which webs are looked for. A beam in the plating tells nothing.
bool stands_below(const Mesh& mesh, const MemberLine& line, const Field& field) {
    const int middle = line.member.middle;
    return stressed_dimension(mesh.element(middle).type) == 2 || rise_of(middle, field.normal()) < 0;
}

/// Finds webs on the other side of the plating. They are members that the corners hide by running the wrong way round,
/// or walls when members of the assembly stand where they should.
void find_webs_above(const Mesh& mesh, const Field& field, bool girders, const std::vector<MemberLine>& members,
                     const Corners& assembly, LeftOut& left_out) {
    std::vector<MemberLine> webs = member_lines(mesh, field, girders, Side::other).members;
    std::erase_if(webs, [&](const MemberLine& web) { // a wall right above a member
        return std::ranges::any_of(members, [&](const MemberLine& member) {
            return same_place(member.position, web.position) && stands_below(mesh, member, field);
        });
    });
    if (webs.empty()) return;
    const auto any_below = [&](const Field& where, const std::vector<MemberLine>& lines) {
        return std::ranges::any_of(lines, [&](const MemberLine& line) { return stands_below(mesh, line, where); });
    };
    const Field whole(assembly);
    const bool walls = !members.empty() ||
                       any_below(whole, member_lines(mesh, whole, true, Side::of_members).members) ||
                       any_below(field, member_lines(mesh, field, false, Side::of_members).members);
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
    const Field field(corners);
    const MemberLines in_field = member_lines(mesh, field, girders, Side::of_members);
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
        const Run& run = lines[k].member;
        const bool shells = stressed_dimension(mesh.element(run.middle).type) == 2;
        const bool above = !shells && rise_of(run.middle, field.normal()) > 0;
        const Vector3 n = above ? -field.normal() : field.normal();
        const auto place = [&](float at, bool forwards) {
            return section_place(field, girders, n, lines[k].position, at, found.widths[k], found.widths[k + 1],
                                 forwards);
        };
        FoundMember member;
        member.material = material_of(mesh, run.middle).value_or(MaterialReference{-1, -1});
        SectionDoubts doubts;
        if (shells)
            doubts = take_shells(member, place);
        else
            take_beams(member, run, place);
        LeftOut& left_out = found.left_out;
        left_out.deep_webs += doubts.web_goes_on;
        left_out.wide_flanges += doubts.wide_flange;
        left_out.weaker += is_weaker_in_places(lines[k], member, shells, place, doubts.wide_flange);
        left_out.lying += !shells && lies_on_side(run.middle, n);
        found.members.push_back(member);
    }
    return found;
}

bool has_members(bool girders, const Corners& corners, float from, float to) {
    const Field field(corners, Among::whole_model);
    return std::ranges::any_of(member_lines(current_mesh(), field, girders, Side::of_members).members,
                               [&](const MemberLine& line) { return from <= line.position && line.position <= to; });
}

void LeftOut::add(const LeftOut& other) {
    cut_short += other.cut_short;
    strays += other.strays;
    outside_scope += other.outside_scope;
    weaker += other.weaker;
    lying += other.lying;
    deep_webs += other.deep_webs;
    wide_flanges += other.wide_flanges;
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
         "Are their nodes off the line? Greater tolerances may help.");
    warn(outside_scope, {members, "left out: they are not in the current scope."},
         "Use SCOPE ELEMENT CONFIRM OFF, and create the assembly again.");
    warn(weaker, {members, "are smaller in places, or of weaker steel."},
         "They are checked as if they were everywhere as in their middle.");
    warn(lying, {members, "lie on their side."}, "They are checked as if they stood upright.");
    warn(deep_webs, {members, "go on below the height of their section."},
         "Is it a bulkhead? What is below does not count.");
    warn(wide_flanges, {members, "have a flange as wide as the plating."},
         "Is it the next deck? They seem stronger than they are.", 0);
    warn(count_places(walls), {"wall(s) on the plating left out: only webs below it count."}, "", 0);
    warn(count_places(members_above), {"girder(s) or stiffener(s) stand on the other side of the plating."},
         "Corners go counterclockwise, seen from the side without members.", 2);
}

FoundPlate AUTPLT(const Corners& corners) {
    const Mesh& mesh = current_mesh();
    const Field field(corners);
    std::optional<FoundPlate> plate; // as its first shell
    for (const int e : field.elements(mesh, 2)) {
        if (!lies_in_field(mesh, e, field)) continue;
        const std::optional<MaterialReference> material = material_of(mesh, e);
        const std::optional<ShellThickness> thickness = thickness_in_plate(mesh, e);
        if (!material || !thickness) continue;
        if (!plate) plate = FoundPlate{thickness->mean, *material, thickness->least, *material};
        if (is_weaker(*material, plate->weakest)) plate->weakest = *material;
        plate->thinnest = std::min(plate->thinnest, thickness->least);
    }
    return plate.value_or(FoundPlate{});
}

int count_doubled(const Corners& corners) {
    const Mesh& mesh = current_mesh();
    const Field field(corners);
    int doubled = 0;
    for (const int dimension : {1, 2})
        for (const int e : field.elements(mesh, dimension)) {
            const float near = 0.02F * shortest_side(mesh, e);
            const Vector3 centre = centre_of(mesh, e);
            const auto has_node_at = [&](int other, const Vector3& at) {
                return std::ranges::any_of(mesh.nodes_of(other),
                                           [&](int n) { return length(mesh.node(n).at - at) <= near; });
            };
            doubled += std::ranges::any_of(mesh.elements_near_box({centre, centre}, near), [&](int other) {
                return other < e && in_scope(mesh.element(other).record) &&
                       stressed_dimension(mesh.element(other).type) == dimension &&
                       std::ranges::all_of(mesh.nodes_of(e),
                                           [&](int n) { return has_node_at(other, mesh.node(n).at); });
            });
        }
    return doubled;
}

Shells shells_in(const Corners& corners) {
    const Mesh& mesh = current_mesh();
    const auto any = [&](Among among) {
        const Field field(corners, among);
        return std::ranges::any_of(field.elements(mesh, 2), [&](int e) { return lies_in_field(mesh, e, field); });
    };
    return any(Among::scope) ? Shells::present : any(Among::whole_model) ? Shells::outside_scope : Shells::none;
}

std::optional<MaterialReference> AUTMAT(int dimension, const Corners& corners) {
    const Mesh& mesh = current_mesh();
    const Field field(corners);
    for (const int e : field.elements(mesh, dimension))
        if (lies_in_field(mesh, e, field))
            if (const auto material = material_of(mesh, e)) return material;
    return std::nullopt;
}

} // namespace quav
