#include "capacity/transfer/loadpoints.h"

#include "capacity/transfer/sections.h"
#include "femodel/meshelements.h"
#include "femodel/thickness.h"
#include "femodel/tolerances.h"
#include "resultfile/records/layouts.h"
#include "services/math/geometry.h"
#include "services/math/points.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>

namespace quav {
namespace {

/// The force of a beam or a section is spread over this part of an edge.
constexpr float window = 0.02F;

constexpr int surface = 2;

MeshPoint point_on(const MeshPoint& start, const MeshPoint& end, float t) {
    return start + t * (end - start);
}

MeshPlane plane_of(const ModelPlace& place) {
    const MeshPoint& first = place.corners[0];
    return {unit(cross(place.corners[1] - first, place.corners[2] - first)), first};
}

/// Whether an element of the current scope is part of the plating or of its members.
bool takes_part(const Mesh& mesh, int element, const MeshPlane& plane) {
    return stressed_dimension(mesh.element(element).type) != 0 && in_scope(mesh.element(element).record) &&
           lies_in_plating(mesh, element, plane);
}

/// Of the section of a beam; 0 when the file does not tell it.
float section_area(const Mesh& mesh, int element, SectionAreas& areas) {
    const int geometry = element_number(mesh, element, "GEONO");
    const auto [known, fresh] = areas.try_emplace({mesh.element(element).superelement, geometry}, 0.0F);
    if (fresh) known->second = area_of_section(geometry);
    return known->second;
}

/// The result point of an element at a place of an edge; none when the element has no results.
/// @param thicknesses  of the element; read when there are none
std::optional<ResultPoint> edge_point(const Mesh& mesh, int element, const MeshPoint& at, const ModelPlace& place,
                                      float edge_length, SectionAreas& areas, std::vector<float>& thicknesses) {
    const Mesh::Element& found = mesh.element(element);
    if (stressed_dimension(found.type) != surface) {
        const std::span<const int> nodes = mesh.nodes_of(element);
        MeshPoint foot{};
        float distance = 0;
        float t = 0;
        PNTLIN(at, mesh.node(nodes.front()).at, mesh.node(nodes.back()).at, 3, foot, distance, t);
        std::optional<ResultPoint> point = result_point(mesh, element, 2 * t - 1, 0, place.axes);
        if (!point) return point;
        point->factor = 1 / (window * edge_length);
        point->area = section_area(mesh, element, areas);
        return point;
    }
    const std::optional<LocalPoint> local = local_coordinates(mesh, element, at);
    if (!local) return std::nullopt;
    std::optional<ResultPoint> point = result_point(mesh, element, local->xi, local->eta, place.axes);
    int status = thickness_found;
    if (point && thicknesses.empty()) ENTHCK(found.internal, found.type, thicknesses, status);
    if (!point || status != thickness_found || thicknesses.size() < 3) return std::nullopt;
    point->factor = EPTHCK(thicknesses, local->xi, local->eta);
    return point;
}

void tell_no_results(const Mesh& mesh, int element, const CapacityModel& model) {
    const Mesh::Element& found = mesh.element(element);
    const Mesh::Superelement& superelement = mesh.superelement(found.superelement);
    MSGPUT("WARNING: No loads created for CMA: $$$$$$$$$$$$$$$$");
    MSGFTX(model.assembly);
    MSGAPP(0, ", CM:");
    MSGAPP(1, model.name);
    MSGPUT("         Element");
    MSGAIN(1, found.external);
    MSGAPP(1, "of superelement type");
    MSGAIN(1, superelement.type);
    MSGAPP(0, ", index");
    MSGAIN(1, superelement.index);
    MSGPUT("         has no result points or no thickness, or two equal nodes.");
    MSGUSE(2);
}

/// Adds the two points of each refined section that crosses an edge.
void add_sections(std::vector<EdgePoint>& points, std::span<const int> sections, const MeshPoint& start,
                  const MeshPoint& end) {
    for (const int record : sections) {
        const std::optional<RefinedSection> section = read_refined_section(record);
        if (!section) continue;
        MeshPoint foot{};
        float distance = 0;
        float t = 0;
        PNTLIN(section->start, start, end, 3, foot, distance, t);
        for (const float side : {-window / 2, window / 2})
            points.push_back({t + side, {}, record, 1 / (window * length(end - start))});
    }
}

/// The part of an edge that lies on shells.
float covered_part(const std::vector<EdgePoint>& points) {
    float covered = 0;
    for (std::size_t i = 0; i + 1 < points.size(); i += 2)
        if (points[i].section == -1 && stressed_dimension(points[i].point.type) == surface)
            covered += std::abs(points[i + 1].parameter - points[i].parameter);
    return covered;
}
constexpr float complete = 0.98F;

/// Where plating is missing an edge has no force, and the load is smaller.
void warn_of_gaps(const std::vector<EdgePoint>& points, std::size_t edge, TextIn model) {
    const float covered = covered_part(points);
    if (covered >= complete) return;
    MSGPUT("WARNING: Only");
    MSGAIN(1, static_cast<int>(std::lround(100 * covered)));
    MSGAPP(1, "% of edge");
    MSGAIN(1, static_cast<int>(edge));
    MSGAPP(1, "in");
    MSGAPP(1, model);
    MSGAPP(1, "lies on shells.");
    MSGUSE(1);
}

/// Whether a member of beams crosses an edge of its own model.
bool crosses(const CapacityModel& model, const ModelPlace& place, std::size_t edge) {
    if (!has_simple_sections(place.moment[0])) return false;
    return (model.type == ModelType::STF && edge % 2 == 1) || (model.type == ModelType::GIR && edge % 2 == 0);
}

bool has_beam(const std::vector<EdgePoint>& points) {
    return std::ranges::any_of(
        points, [](const EdgePoint& p) { return p.section == -1 && stressed_dimension(p.point.type) == 1; });
}

/// The points near the corners and in the middle at which the pressure is looked up.
void find_pressure_points(const Mesh& mesh, const CapacityModel& model, const ModelPlace& place, bool turned_over,
                          std::array<PressurePoint, 5>& points) {
    const MeshPlane plane = plane_of(place);
    MeshPoint middle{};
    for (const MeshPoint& corner : place.corners) middle = middle + 0.25F * corner;
    // A member is checked by itself as if it stood below.
    if (is_member(model.type)) turned_over = side_of_member(place) == MemberSide::above;
    for (std::size_t w = 0; w < points.size(); ++w) {
        const MeshPoint at = w < 4 ? point_on(place.corners[w], middle, 0.1F) : middle;
        for (const int e : mesh.elements_near_box({at, at}, model_tolerances().coordinate)) {
            if (stressed_dimension(mesh.element(e).type) != surface || !takes_part(mesh, e, plane)) continue;
            const std::optional<LocalPoint> local = local_coordinates(mesh, e, at);
            if (!local || !local->inside || lies_behind_shell(mesh, e, plane, at)) continue;
            const bool same_way = dot(element_normal(mesh, e), place.axes[2]) >= 0;
            points[w] = {e, local->xi, local->eta, same_way != turned_over ? -1.0F : 1.0F};
        }
        if (points[w].element != -1) continue;
        MSGPUT("Warning for Capacity Model          :");
        MSGAPP(1, model.name);
        MSGPUT("Lateral load evaluation point number:");
        MSGAIN(1, static_cast<int>(w + 1));
        MSGPUT("Illegal element reference ignored   : 0 0");
        MSGPUT("Please check assembly location.");
        MSGUSE(1);
    }
}

/// An edge of a model, from its corner to the next one.
struct Edge {
    std::size_t number; ///< from 1
    MeshPoint start;
    MeshPoint end;
    Vector3 inward;

    Edge(const std::array<MeshPoint, 4>& corners, std::size_t k)
        : number(k + 1), start(corners[k]), end(corners[(k + 1) % 4]) {
        const MeshPoint& across = corners[(k + 2) % 4];
        MeshPoint foot{};
        float distance = 0;
        float t = 0;
        PNTLIN(across, start, end, 3, foot, distance, t);
        inward = unit(across - foot);
    }
};

/// Finds where the edges of one model meet the mesh.
class EdgeSearch {
public:
    EdgeSearch(const Mesh& mesh, const CapacityModel& model, const ModelPlace& place, SectionAreas& areas,
               LoadPoints& found)
        : mesh_(mesh), model_(model), place_(place), areas_(areas), found_(found), plane_(plane_of(place)),
          longest_(std::max(length(place.corners[1] - place.corners[0]), length(place.corners[2] - place.corners[1]))) {
    }

    /// The load points of an edge; none when an element there has no results, which the user is told, or the model's
    /// own beams are missing.
    std::optional<std::vector<EdgePoint>> find(const Edge& edge) {
        std::optional<std::vector<EdgePoint>> points = points_along(edge, 0);
        if (points && (covered_part(*points) < complete || lacks_member(edge, *points))) {
            std::optional<std::vector<EdgePoint>> beside = points_along(edge, just_inside(edge));
            if (!beside || is_better(edge, *beside, *points)) points = std::move(beside);
        }
        if (!points) return points;
        if (!points->empty() && lacks_member(edge, *points)) {
            found_.lacks_beams = true;
            return std::nullopt;
        }
        add_sections(*points, place_.edges[edge.number - 1], edge.start, edge.end);
        return points;
    }

private:
    /// Where a line meets the mesh that runs at some distance inside an edge; none when an element there has no
    /// results.
    std::optional<std::vector<EdgePoint>> points_along(const Edge& edge, float inside) {
        const MeshPoint from = edge.start + inside * edge.inward;
        const MeshPoint to = edge.end + inside * edge.inward;
        const float edge_length = length(edge.end - edge.start);
        // Most elements near the line certainly lie on one side of it.
        const float on_line = 1.01F * std::max(model_tolerances().parameter, 0.001F) * std::max(longest_, edge_length);
        const auto lies_beside = [&](int e) {
            const auto all = [&](float side) {
                return std::ranges::all_of(mesh_.nodes_of(e), [&](int n) {
                    return side * dot(mesh_.node(n).at - from, edge.inward) > on_line;
                });
            };
            return all(1) || all(-1);
        };
        std::vector<EdgePoint> points;
        for (const int e : mesh_.elements_near_line(from, to, model_tolerances().coordinate)) {
            if (found_.touched && lies_beside(e)) continue;
            if (!takes_part(mesh_, e, plane_)) continue;
            found_.touched = true;
            const std::vector<float> crossed = crossings(mesh_, e, from, to, edge.inward, longest_);
            if (crossed.size() < 2) continue;
            const MeshPoint middle = point_on(from, to, (crossed[0] + crossed[1]) / 2);
            if (lies_behind_shell(mesh_, e, plane_, middle)) continue;
            std::vector<float> thicknesses;
            for (const float parameter : crossed) {
                std::optional<ResultPoint> point =
                    edge_point(mesh_, e, point_on(from, to, parameter), place_, edge_length, areas_, thicknesses);
                if (!point) {
                    tell_no_results(mesh_, e, model_);
                    return std::nullopt;
                }
                points.push_back({parameter, std::move(*point)});
            }
        }
        return points;
    }

    /// How far inside an edge to look when it runs just beside the mesh: the coordinate tolerance, but at most a
    /// quarter of a shell, since the shells behind a missing one tell nothing of it.
    float just_inside(const Edge& edge) const {
        const float tolerance = model_tolerances().coordinate;
        float inside = tolerance;
        for (const int e : mesh_.elements_near_line(edge.start, edge.end, tolerance)) {
            if (!takes_part(mesh_, e, plane_)) continue;
            const float half_side = coordinate_tolerance(mesh_, e);
            if (half_side < tolerance) inside = std::min(inside, half_side / 2);
        }
        return inside;
    }

    /// Whether the beams are missing that make up the model's own member, where it crosses an edge.
    bool lacks_member(const Edge& edge, const std::vector<EdgePoint>& points) const {
        return crosses(model_, place_, edge.number - 1) && !has_beam(points);
    }

    /// Whether points just inside an edge tell more than those on it.
    bool is_better(const Edge& edge, const std::vector<EdgePoint>& beside, const std::vector<EdgePoint>& points) const {
        return covered_part(beside) > covered_part(points) + 0.01F || (lacks_member(edge, points) && has_beam(beside));
    }

    const Mesh& mesh_;
    const CapacityModel& model_;
    const ModelPlace& place_;
    SectionAreas& areas_;
    LoadPoints& found_;
    MeshPlane plane_;
    float longest_; ///< edge
};

/// Whether all edges have points. The user is told of those that have none or lie on shells only in part.
bool check_edges(const LoadPoints& found, TextIn model) {
    bool all = true;
    for (std::size_t k = 0; k < 4; ++k) {
        if (!found.edges[k].empty()) {
            warn_of_gaps(found.edges[k], k + 1, model);
            continue;
        }
        all = false;
        if (!found.touched) continue;
        MSGPUT("WARNING: No edge points found for edge");
        MSGAIN(1, static_cast<int>(k + 1));
        MSGAPP(1, "in");
        MSGAPP(1, model);
        MSGUSE(2);
    }
    return all;
}

} // namespace

MemberSide side_of_member(const ModelPlace& place) {
    if (place.moment[0] == member_of::shells) return MemberSide::below; // webs above are not taken for members
    const auto middle = has_simple_sections(place.moment[0]) ? read_simple_section(place.moment[2]) : std::nullopt;
    if (!middle || middle->eccentricity == 0) return MemberSide::unknown;
    return dot(middle->stop - middle->start, place.axes[2]) > 0 ? MemberSide::above : MemberSide::below;
}

LoadPoints find_load_points(const Mesh& mesh, const CapacityModel& model, const ModelPlace& place, bool turned_over,
                            SectionAreas& areas) {
    LoadPoints found;
    EdgeSearch search(mesh, model, place, areas, found);
    for (std::size_t k = 0; k < 4; ++k) {
        std::optional<std::vector<EdgePoint>> points = search.find(Edge(place.corners, k));
        if (!points) return found;
        found.edges[k] = std::move(*points);
    }
    found.complete = check_edges(found, model.name);
    if (found.complete && model.type != ModelType::USP)
        find_pressure_points(mesh, model, place, turned_over, found.pressure);
    return found;
}

} // namespace quav
