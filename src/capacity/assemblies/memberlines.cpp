#include "capacity/assemblies/memberlines.h"

#include "capacity/transfer/beamposition.h"
#include "femodel/tolerances.h"
#include "services/math/points.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <span>

namespace quav {
namespace {

using Run = MemberLine::Run;
using Piece = MemberLine::Piece;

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

/// Webs that lean by more are other walls, beams that are turned by more other members. In radians.
constexpr float nearly = 0.35F;

/// By how much a shell leans against a field; none for one that is no web.
std::optional<float> lean_of_web(const Mesh& mesh, int element, const MeshField& field) {
    const float sine = std::abs(dot(element_normal(mesh, element), field.normal()));
    const float lean = std::asin(std::min(sine, 1.0F));
    return lean < nearly ? std::optional(lean) : std::nullopt;
}

/// The plane of a field, moved to the plating at an element: corners may lie beside it, and a ship's side is curved.
MeshPlane plating_at(const Mesh& mesh, int element, const MeshField& field) {
    const Vector3 centre = centre_of(mesh, element);
    const Vector3 foot = centre - field.height(centre) * field.normal();
    return {field.normal(), foot + rise_of_plating(mesh, {field.normal(), foot}) * field.normal()};
}

/// Whether the plating lies in the plane of a field, here and there.
bool is_level(const Mesh& mesh, const MeshField& field) {
    constexpr std::array<std::array<float, 2>, 5> places = {
        {{0, 0}, {-0.7F, -0.6F}, {0.6F, -0.7F}, {0.7F, 0.6F}, {-0.6F, 0.7F}}};
    return std::ranges::all_of(places, [&](const auto& at) {
        const float rise = rise_of_plating(mesh, {field.normal(), field.at(at[0], at[1])});
        return std::abs(rise) < 0.001F * model_tolerances().coordinate;
    });
}

/// Where a beam in the plating or a web on it lies; none for another element.
/// @param level  the field is_level, which spares a search
std::optional<Extent> extent_of(const Mesh& mesh, int element, const MeshField& field, WebSide side, bool level) {
    const float tolerance = coordinate_tolerance(mesh, element);
    const float outer = 1 + model_tolerances().parameter; // nodes on the edge are inside
    const bool beam = stressed_dimension(mesh.element(element).type) == 1;
    const std::optional<float> lean = beam ? 0 : lean_of_web(mesh, element, field);
    if (!lean) return std::nullopt;
    const MeshPlane plating = level ? field.plane() : plating_at(mesh, element, field);
    const float height = plating.height(centre_of(mesh, element));
    if (!beam && (side == WebSide::of_members ? height >= 0 : height <= 0)) return std::nullopt;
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
Run member_in(const MemberLine& line, const MeshField& field) {
    constexpr float whole = 0.99F * 2;
    const auto in_plating = [&](int beam) { return rise_of(beam, field.normal()) == 0; };
    if (line.webs.complete() && (!line.beams.complete() || (line.web_length > whole && in_plating(line.beams.middle))))
        return line.webs;
    const auto either = [](int beam, int web) { return beam != -1 ? beam : web; };
    return {either(line.beams.start, line.webs.start), either(line.beams.middle, line.webs.middle),
            either(line.beams.end, line.webs.end)};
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
bool is_flange_of_frame(const Mesh& mesh, const Chain& chain, const MeshField& field, bool girders) {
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

} // namespace

MeshField::MeshField(const Corners& corners, Among among)
    : corners_(corners), plane_{unit(cross(corners[1] - corners[0], corners[2] - corners[0])), corners[0]},
      among_(among) {
    for (const Vector3& corner : corners) box_.widen(corner);
}

std::vector<int> MeshField::elements(const Mesh& mesh, int dimension) const {
    std::vector<int> found = mesh.elements_near_box(box_, model_tolerances().coordinate);
    std::erase_if(found, [&](int e) {
        return (among_ == Among::scope && !in_scope(mesh.element(e).record)) ||
               stressed_dimension(mesh.element(e).type) != dimension;
    });
    return found;
}

bool same_place(float a, float b) {
    return std::abs(a - b) < model_tolerances().parameter;
}

float MemberLine::Piece::length_inside() const {
    return std::min(high, 1.0F) - std::max(low, -1.0F);
}

bool MemberLine::Piece::is_inside() const {
    return length_inside() > model_tolerances().parameter;
}

void MemberLine::add(const Piece& piece) {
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

bool MemberLine::goes_from_edge_to_edge() const {
    const float edge = 1 - model_tolerances().parameter;
    return member.complete() && low <= -edge && high >= edge;
}

bool MemberLine::has_piece_beside(const Piece& other) const {
    const float middle = (other.low + other.high) / 2;
    return std::ranges::any_of(pieces,
                               [&](const Piece& piece) { return piece.web == other.web && piece.reaches(middle); });
}

MemberLines member_lines(const Mesh& mesh, const MeshField& field, bool girders, WebSide side) {
    const float beside_edge = std::min(0.99F, 1 - model_tolerances().parameter); // what is nearer belongs to the edge
    MemberLines found;
    std::vector<int> elements = field.elements(mesh, 2);
    if (side == WebSide::of_members) {
        const std::vector<int> beams = field.elements(mesh, 1);
        elements.insert(elements.end(), beams.begin(), beams.end());
        std::ranges::sort(elements);
    }
    const bool level = is_level(mesh, field);
    std::array<float, 2> sizes = {length(field.at(1, 0) - field.at(0, 0)), length(field.at(0, 1) - field.at(0, 0))};
    if (girders) std::swap(sizes[0], sizes[1]);
    std::vector<Piece> loose;
    std::vector<Piece> askew; // by more, but nearer to these members than to the others
    const auto runs_along = [&](float ahead, float aside) {
        return girders ? ahead > 1.001F * aside : 1.001F * ahead > aside; // a diagonal does along stiffeners
    };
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
        else if (piece.is_inside() && runs_along(ahead, aside))
            askew.push_back(piece);
    }
    constexpr float half_the_field = 1;
    std::erase_if(found.members, [&](MemberLine& line) {
        line.member = member_in(line, field);
        if (line.goes_from_edge_to_edge()) return false;
        if (line.length_inside > half_the_field)
            ++found.cut_short;
        else
            loose.insert(loose.end(), line.pieces.begin(), line.pieces.end());
        return true;
    });
    std::erase_if(loose, [&](const Piece& piece) { return take_into_gap(found.members, piece); });
    for (const Chain& chain : chains_of(mesh, std::move(loose)))
        if (!is_flange_of_frame(mesh, chain, field, girders)) found.strays += static_cast<int>(chain.elements.size());
    for (const Chain& chain : chains_of(mesh, std::move(askew))) // short ones are brackets
        if (chain.high - chain.low > half_the_field) found.strays += static_cast<int>(chain.elements.size());
    std::ranges::sort(found.members, {}, &MemberLine::position);
    return found;
}

} // namespace quav
