#include "capacity/transfer/sectionforces.h"

#include "capacity/transfer/resultpoint.h"
#include "capacity/transfer/sections.h"
#include "femodel/meshelements.h"
#include "services/math/points.h"
#include "services/output/messages.h"

namespace quav {
namespace {

constexpr std::size_t plating = 2; ///< lines of a refined section that come first; then the web's

/// No results file has moments of trusses: they carry none.
bool is_truss(const ResultPoint& point) {
    return point.type == 10;
}

/// Its place in the mesh; -1 when the mesh has no such element.
int element_of(const ResultPoint& point) {
    const Mesh& mesh = current_mesh();
    const int superelement = mesh.find_superelement(point.superelement);
    return superelement == -1 ? -1 : mesh.find_element(superelement, point.element);
}

/// The force along a member at a point, or the moment that bends it, real and imaginary.
using Value = std::array<float, 2>;
std::optional<Value> value_at(int record, ResultKind kind, int resultcase, bool complex) {
    const std::optional<ResultPoint>& point = kept_point(record);
    if (!point) return std::nullopt;
    std::optional<PointResults> results;
    if (is_truss(*point)) {
        if (kind == ResultKind::moments) return Value{};
        ResultPoint with_area = *point;
        const int element = element_of(*point);
        if (element != -1) with_area.area = area_of_section(element_number(current_mesh(), element, "GEONO"));
        results = STRPNT(with_area, kind, resultcase, complex);
    } else {
        results = STRPNT(*point, kind, resultcase, complex);
    }
    if (!results) return std::nullopt;
    const std::size_t component = kind == ResultKind::forces ? in_plane::xx : in_plane::xy;
    return Value{results->real[component], results->imaginary[component]};
}

/// What each element on a line gives: the stress runs straight from its first point to its last one.
struct Segment {
    MeshPoint from;
    MeshPoint to;
    Value first;
    Value last;
};
std::optional<std::vector<Segment>> segments_of(int record, int resultcase, bool complex) {
    const std::optional<SectionLine> line = read_line(record);
    if (!line || line->places.size() < 2) return std::nullopt;
    std::vector<Segment> segments;
    for (std::size_t i = 0; i + 1 < line->places.size(); i += 2) {
        const auto& [t1, point1] = line->places[i];
        const auto& [t2, point2] = line->places[i + 1];
        const std::optional<Value> first = value_at(point1, ResultKind::forces, resultcase, complex);
        const std::optional<Value> last = value_at(point2, ResultKind::forces, resultcase, complex);
        if (!first || !last) return std::nullopt;
        segments.push_back({line->at(t1), line->at(t2), *first, *last});
    }
    return segments;
}

std::optional<ComplexForces> forces_of_simple(int record, int resultcase, bool complex) {
    const std::optional<SimpleSection> section = read_simple_section(record);
    if (!section) return std::nullopt;
    Value Np{};
    for (const int line : section->lines) {
        if (line == -1) continue; // no plating on that side
        const auto segments = segments_of(line, resultcase, complex);
        if (!segments) return std::nullopt;
        for (const Segment& s : *segments)
            for (std::size_t p = 0; p < 2; ++p) Np[p] += (s.first[p] + s.last[p]) / 2 * length(s.to - s.from);
    }
    const std::optional<Value> Nb = value_at(section->beam, ResultKind::forces, resultcase, complex);
    const std::optional<Value> Mb = value_at(section->beam, ResultKind::moments, resultcase, complex);
    if (!Nb || !Mb) return std::nullopt;
    const float c = section->centroid;
    const float e = section->eccentricity;
    ComplexForces forces;
    for (std::size_t p = 0; p < 2; ++p) forces[p] = {(*Nb)[p], (*Mb)[p] - Np[p] * c + (*Nb)[p] * (e - c)};
    return forces;
}

std::optional<ComplexForces> forces_of_refined(int record, int resultcase, bool complex) {
    const std::optional<RefinedSection> section = read_refined_section(record);
    if (!section || section->lines.empty()) return std::nullopt;
    const Vector3 u = unit(section->stop - section->start);
    const MeshPoint centroid = section->start + -section->centroid * u;
    // Heights count from the centroid to the plating.
    const auto height = [&](const MeshPoint& at) { return -dot(at - centroid, u); };

    Value N{};
    Value M{};
    for (std::size_t w = 0; w < section->lines.size(); ++w) {
        if (section->lines[w] == -1) continue;
        const auto segments = segments_of(section->lines[w], resultcase, complex);
        if (!segments) return std::nullopt;
        for (const Segment& s : *segments) {
            const float K = length(s.to - s.from);
            const float z1 = height(s.from);
            const float z2 = height(s.to);
            for (std::size_t p = 0; p < 2; ++p) {
                const float s1 = s.first[p];
                const float s2 = s.last[p];
                if (w >= plating) N[p] += (s1 + s2) / 2 * K;
                M[p] += (s1 * (z1 + z2) / 2 + (s2 - s1) * (z1 + 2 * (z2 - z1) / 3) / 2) * K;
            }
        }
    }
    if (section->beam != -1) {
        const std::optional<Value> Nb = value_at(section->beam, ResultKind::forces, resultcase, complex);
        const std::optional<Value> Mb = value_at(section->beam, ResultKind::moments, resultcase, complex);
        if (!Nb || !Mb) return std::nullopt;
        for (std::size_t p = 0; p < 2; ++p) {
            N[p] += (*Nb)[p];
            M[p] += (*Nb)[p] * height(section->stop) + (*Mb)[p];
        }
    }
    return ComplexForces{SectionForces{N[0], -M[0]}, SectionForces{N[1], -M[1]}};
}

/// A result point in the element of a member that a section crosses: its beam or the top of its web.
std::optional<ResultPoint> point_in_member(int kind, int record) {
    if (has_simple_sections(kind)) {
        const std::optional<SimpleSection> section = read_simple_section(record);
        return section ? kept_point(section->beam) : std::nullopt;
    }
    const std::optional<RefinedSection> section = read_refined_section(record);
    const auto web = section && section->lines.size() > plating ? read_line(section->lines[plating]) : std::nullopt;
    return web && !web->places.empty() ? kept_point(web->places.front().point) : std::nullopt;
}

} // namespace

std::optional<ComplexForces> IFMSRS(int section, int resultcase, bool complex) {
    const std::optional<ComplexForces> forces = forces_of_simple(section, resultcase, complex);
    if (!forces) tell(2, "Warning: Error status in IFMSRS");
    return forces;
}

std::optional<ComplexForces> IFMVRS(int section, int resultcase, bool complex) {
    const std::optional<ComplexForces> forces = forces_of_refined(section, resultcase, complex);
    if (!forces) tell(2, "Warning: Error status in IFMVRS");
    return forces;
}

std::optional<std::array<std::array<float, 3>, 2>> MOMSEC(const std::array<int, 4>& sections, int resultcase,
                                                          bool complex) {
    const int kind = sections[0];
    if (!has_simple_sections(kind) && kind != member_of::shells) return std::nullopt;
    std::array<std::array<float, 3>, 2> moments{};
    for (std::size_t i = 0; i < 3; ++i) {
        const int section = sections[i + 1];
        if (section < 1) return std::nullopt;
        const auto forces =
            has_simple_sections(kind) ? IFMSRS(section, resultcase, complex) : IFMVRS(section, resultcase, complex);
        if (!forces) return std::nullopt;
        for (std::size_t p = 0; p < 2; ++p) moments[p][i] = (*forces)[p].moment;
    }
    return moments;
}

bool is_made_of_trusses(const std::array<int, 4>& sections) {
    const std::optional<ResultPoint> middle = point_in_member(sections[0], sections[2]);
    return middle && is_truss(*middle);
}

bool is_one_element_long(const std::array<int, 4>& sections) {
    const std::optional<ResultPoint> start = point_in_member(sections[0], sections[1]);
    const std::optional<ResultPoint> end = point_in_member(sections[0], sections[3]);
    if (!start || !end || start->superelement != end->superelement || start->element != end->element) return false;
    const int element = element_of(*start);
    const std::size_t corners = stressed_dimension(start->type) == 1 ? 2 : 4;
    return element != -1 && current_mesh().nodes_of(element).size() <= corners; // those with nodes between them bend
}

} // namespace quav
