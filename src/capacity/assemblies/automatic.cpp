#include "capacity/assemblies/automatic.h"

#include "capacity/transfer/refinedsections.h"
#include "femodel/meshelements.h"
#include "femodel/tolerances.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/layouts.h"
#include "services/math/points.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace quav {
namespace {

/// A field of plating, with its plane, its own coordinates and the elements near it.
class Field {
public:
    explicit Field(const Corners& corners)
        : corners_(corners), normal_(unit(cross(corners[1] - corners[0], corners[2] - corners[0]))) {
        for (const Vector3& corner : corners) box_.widen(corner);
    }

    const Vector3& normal() const { return normal_; }
    /// Positive on the side on which no members stand.
    float height(const Vector3& p) const { return dot(p - corners_[0], normal_); }
    Vector3 at(float xi, float eta) const { return CMAGEO(corners_, xi, eta); }
    Vector3 centroid() const { return 0.25F * (corners_[0] + corners_[1] + corners_[2] + corners_[3]); }
    std::optional<LocalPoint> locate(const Vector3& p) const { return local_coordinates(corners_, p); }

    /// Elements of the scope with this many dimensions that may touch the field.
    std::vector<int> elements(const Mesh& mesh, int dimension) const {
        std::vector<int> found = mesh.elements_near_box(box_, model_tolerances().coordinate);
        std::erase_if(found, [&](int e) {
            return !in_scope(mesh.element(e).record) || stressed_dimension(mesh.element(e).type) != dimension;
        });
        return found;
    }

private:
    Corners corners_;
    Vector3 normal_;
    MeshBox box_;
};

bool is_within(const LocalPoint& p, float limit) {
    return std::abs(p.xi) <= limit && std::abs(p.eta) <= limit;
}

/// Whether an element lies in the plane of a field and covers a part of it.
bool lies_in_field(const Mesh& mesh, int element, const Field& field) {
    const float tolerance = coordinate_tolerance(mesh, element);
    const float inner = 1 - model_tolerances().parameter;
    bool touches = false;
    for (const int n : mesh.nodes_of(element)) {
        const Vector3& node = mesh.node(n).at;
        if (!(std::abs(field.height(node)) <= tolerance)) return false;
        const std::optional<LocalPoint> place = field.locate(node);
        touches = touches || (place && is_within(*place, inner));
    }
    if (touches || stressed_dimension(mesh.element(element).type) != 2) return touches;
    const std::optional<LocalPoint> centre = local_coordinates(mesh, element, field.centroid());
    return centre && centre->inside;
}

std::optional<MaterialReference> material_of(const Mesh& mesh, int element) {
    const int number = element_number(mesh, element, "MATNO");
    if (number < 0) return std::nullopt;
    return MaterialReference{mesh.superelement(mesh.element(element).superelement).reference, number};
}

/// Thickness of a shell, the mean of its nodes' when each has one; 0 without a geometry, none when a record is missing.
std::optional<float> mean_thickness(const Mesh& mesh, int element) {
    std::array<int, 27> geometries{};
    int count = 0;
    int status = 0;
    if (element_number(mesh, element, "GEONO") < 0) return std::nullopt;
    VQFGF1("GEONO", 0, static_cast<int>(geometries.size()), count, geometries, status);
    if (status != 0) return std::nullopt;
    float sum = 0;
    for (int i = 0; i < count; ++i) {
        const auto thickness = record_of("GELTH", geometries[static_cast<std::size_t>(i)]);
        const std::optional<float> value = thickness ? value_of(*thickness, GELTH::thickness) : std::nullopt;
        if (!value) return std::nullopt;
        sum += *value;
    }
    return count == 0 ? 0 : sum / static_cast<float>(count);
}

/// A line of elements across a field, perhaps from edge to edge.
struct MemberLine {
    float position = 0; ///< across the member, -1 to 1
    float low = 1;      ///< along it
    float high = -1;
    int start = -1, middle = -1, end = -1; ///< elements that reach these places
};

/// Where an element that may be part of a member lies in the field's coordinates.
struct Extent {
    LocalPoint low{1E30F, 1E30F, false};
    LocalPoint high{-1E30F, -1E30F, false};
    int inside = 0; ///< nodes
};

/// Webs stand on one side of the plating.
enum class Side { of_members, other };

std::optional<Extent> extent_of(const Mesh& mesh, int element, const Field& field, Side side) {
    const float tolerance = coordinate_tolerance(mesh, element);
    const float outer = 1 + model_tolerances().parameter; // nodes on the edge are inside
    const bool beam = stressed_dimension(mesh.element(element).type) == 1;
    const std::span<const int> nodes = mesh.nodes_of(element);
    Extent extent;
    Vector3 sum{};
    for (const int n : nodes) {
        const Vector3& node = mesh.node(n).at;
        sum = sum + node;
        if (!(std::abs(field.height(node)) <= tolerance)) {
            if (beam) return std::nullopt;
            continue;
        }
        const std::optional<LocalPoint> place = field.locate(node);
        if (!place) return std::nullopt;
        extent.low = {std::min(extent.low.xi, place->xi), std::min(extent.low.eta, place->eta), false};
        extent.high = {std::max(extent.high.xi, place->xi), std::max(extent.high.eta, place->eta), false};
        extent.inside += is_within(*place, outer);
    }
    if (extent.inside == 0) return std::nullopt;
    if (beam) return extent;
    // A web stands upright on the plating.
    const float right_angle = std::numbers::pi_v<float> / 2;
    const Vector3 normal = element_normal(mesh, element);
    const float angle = std::acos(std::clamp(dot(normal, field.normal()), -1.0F, 1.0F));
    const float height = field.height(1 / static_cast<float>(nodes.size()) * sum);
    const bool web = (side == Side::of_members ? height < 0 : height > 0) &&
                     std::abs(angle - right_angle) <= model_tolerances().angle;
    return web ? std::optional(extent) : std::nullopt;
}

/// The members that go from edge to edge, in their order across the field.
std::vector<MemberLine> member_lines(const Mesh& mesh, const Field& field, bool girders, Side side) {
    const float tr = model_tolerances().parameter;
    const float lo = -1 + tr;
    const float hi = 1 - tr;
    std::vector<MemberLine> lines;
    std::vector<int> elements = field.elements(mesh, 1);
    const std::vector<int> shells = field.elements(mesh, 2);
    elements.insert(elements.end(), shells.begin(), shells.end());
    std::ranges::sort(elements);
    for (const int e : elements) {
        const std::optional<Extent> extent = extent_of(mesh, e, field, side);
        if (!extent) continue;
        std::array<float, 2> along = {extent->low.xi, extent->high.xi};
        std::array<float, 2> across = {extent->low.eta, extent->high.eta};
        if (girders) std::swap(along, across);
        if (std::atan2(across[1] - across[0], along[1] - along[0]) > model_tolerances().angle || along[0] == along[1])
            continue;
        const float position = (across[0] + across[1]) / 2;
        if (position <= lo || position >= hi) continue; // on the field's edge

        auto line =
            std::ranges::find_if(lines, [&](const MemberLine& l) { return std::abs(l.position - position) < tr; });
        if (line == lines.end()) line = lines.insert(lines.end(), MemberLine{position});
        line->low = std::min(line->low, along[0]);
        line->high = std::max(line->high, along[1]);
        const auto reaches = [&](float place) { return along[0] <= place && place <= along[1]; };
        if (reaches(lo)) line->start = e;
        if (reaches(0)) line->middle = e;
        if (reaches(hi)) line->end = e;
    }
    int cut_short = 0;
    std::erase_if(lines, [&](const MemberLine& l) {
        const bool crosses = l.start != -1 && l.middle != -1 && l.end != -1 && l.low <= lo && l.high >= hi;
        constexpr float half_the_field = 1;
        if (!crosses && l.high - l.low > half_the_field) ++cut_short;
        return !crosses;
    });
    if (cut_short > 0 && side == Side::of_members) {
        MSGPUT("WARNING:");
        MSGAIN(1, cut_short);
        MSGAPP(1, girders ? "girder(s)" : "stiffener(s)");
        MSGAPP(1, "left out: they do not go from edge to edge.");
        MSGPUT("         Do the corners lie where they end?");
        MSGUSE(1);
    }
    std::ranges::sort(lines, {}, &MemberLine::position);
    return lines;
}

/// A section across a member where it passes a place along it, looking forwards or backwards.
/// @param before, after  how far the neighbouring fields go in the field's coordinates
SectionPlace section_place(const Field& field, bool girders, float position, float along, float before, float after,
                           bool forwards) {
    const auto at = [&](float across, float lengthwise) {
        return girders ? field.at(across, lengthwise) : field.at(lengthwise, across);
    };
    SectionPlace place;
    place.at = at(position, along);
    place.n = field.normal();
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

/// Corners that run the wrong way round hide webs, and exchange tension and compression of bent members.
void warn_of_side(int members) {
    MSGPUT("WARNING:");
    MSGAIN(1, members);
    MSGAPP(1, "girder(s) or stiffener(s) stand on the other side of the plating.");
    MSGPUT("         Corners go counterclockwise as seen from the side without members.");
    MSGUSE(2);
}

} // namespace

FoundMembers AUTSEC(bool girders, const Corners& corners) {
    const Mesh& mesh = current_mesh();
    const Field field(corners);
    const std::vector<MemberLine> lines = member_lines(mesh, field, girders, Side::of_members);
    int on_other_side = 0;
    if (lines.empty()) on_other_side = static_cast<int>(member_lines(mesh, field, girders, Side::other).size());
    FoundMembers found;
    float reached = 0;
    for (const MemberLine& line : lines) {
        const float s = (line.position + 1) / 2;
        found.widths.push_back(s - reached);
        reached = s;
    }
    found.widths.push_back(1 - reached);

    const float tr = model_tolerances().parameter;
    for (std::size_t k = 0; k < lines.size(); ++k) {
        const MemberLine& line = lines[k];
        const auto place = [&](float along, bool forwards) {
            return section_place(field, girders, line.position, along, found.widths[k], found.widths[k + 1], forwards);
        };
        const int type = mesh.element(line.middle).type;
        const bool shells = stressed_dimension(type) == 2;
        FoundMember member;
        member.material = material_of(mesh, line.middle).value_or(MaterialReference{-1, -1});
        SectionReference reference{-1, -1};
        SectionReference ignored{};
        if (shells) {
            const int along = QVCVRS(true, place(0, true), reference);
            const int against = QVCVRS(false, place(0, false), ignored);
            const int start = QVCVRS(false, place(-1 + tr, false), ignored);
            const int end = QVCVRS(false, place(1 - tr, true), ignored);
            member.moment = {3, start, along, end};
            member.refined = {start, along, against, end};
        } else {
            if (rises_above(line.middle, field.normal())) ++on_other_side;
            const int middle = QVCSRS(place(0, true), line.middle, reference);
            const int end = QVCSRS(place(1 - tr, true), line.end, ignored);
            const int start = QVCSRS(place(-1 + tr, false), line.start, ignored);
            member.moment = {type == 15 || type == 23 ? 1 : 2, start, middle, end};
        }
        member.section = {reference[0], reference[1], shells ? 1 : ECCVEC(line.middle, field.normal())};
        found.members.push_back(member);
    }
    if (on_other_side > 0) warn_of_side(on_other_side);
    return found;
}

FoundPlate AUTPLT(const Corners& corners) {
    const Mesh& mesh = current_mesh();
    const Field field(corners);
    for (const int e : field.elements(mesh, 2)) {
        if (!lies_in_field(mesh, e, field)) continue;
        const std::optional<MaterialReference> material = material_of(mesh, e);
        const std::optional<float> thickness = mean_thickness(mesh, e);
        if (material && thickness) return {*thickness, *material};
    }
    return {};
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
