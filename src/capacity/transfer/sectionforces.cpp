#include "capacity/transfer/sectionforces.h"

#include "capacity/transfer/resultpoint.h"
#include "capacity/transfer/sections.h"
#include "femodel/meshelements.h"
#include "services/math/points.h"
#include "services/output/messages.h"

#include <unordered_map>
#include <vector>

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

/// A result point of a section. Trusses may have stresses in place of forces.
std::optional<ResultPoint> point_of_section(int record) {
    std::optional<ResultPoint> point = read_point(record);
    const int truss = point && is_truss(*point) ? element_of(*point) : -1;
    if (truss != -1) point->area = area_of_section(element_number(current_mesh(), truss, "GEONO"));
    return point;
}

/// What a line crosses in one element: the stress runs straight from the first point to the last one.
struct Segment {
    MeshPoint from;
    MeshPoint to;
    std::optional<ResultPoint> first;
    std::optional<ResultPoint> last;
};
std::vector<Segment> segments_of(int record) {
    const std::optional<SectionLine> line = read_line(record);
    std::vector<Segment> segments;
    for (std::size_t i = 0; line && i + 1 < line->places.size(); i += 2) {
        const auto& [t1, point1] = line->places[i];
        const auto& [t2, point2] = line->places[i + 1];
        segments.push_back({line->at(t1), line->at(t2), point_of_section(point1), point_of_section(point2)});
    }
    return segments;
}

/// A section with all that it names.
template <typename Section>
struct KnownSection {
    explicit KnownSection(const Section& read) : section(read), beam(point_of_section(read.beam)) {
        for (const int line : read.lines) lines.push_back(segments_of(line));
    }

    Section section;
    std::vector<std::vector<Segment>> lines; ///< in the section's order; a missing one has no segments
    std::optional<ResultPoint> beam;
    int resultcase = 0; ///< whose forces were asked for last
    bool complex = false;
    std::optional<ComplexForces> forces;
};
template <typename Section>
using KnownSections = std::unordered_map<int, KnownSection<Section>>; ///< by their records

/// Sections are read once for all resultcases.
struct {
    KnownSections<SimpleSection> simple;
    KnownSections<RefinedSection> refined;
} kept;
constexpr std::size_t most_sections = 1000; // of each kind, more than a large field has

/// Nothing when the database has no such section.
template <typename Section, typename Read>
KnownSection<Section>* known_section(KnownSections<Section>& sections, int record, Read read) {
    const auto place = sections.find(record);
    if (place != sections.end()) return &place->second;
    const std::optional<Section> section = read(record);
    if (!section) return nullptr;
    if (sections.size() >= most_sections) sections.clear();
    return &sections.emplace(record, *section).first->second;
}
KnownSection<SimpleSection>* simple_section(int record) {
    return known_section(kept.simple, record, read_simple_section);
}
KnownSection<RefinedSection>* refined_section(int record) {
    return known_section(kept.refined, record, read_refined_section);
}

/// The force along a member at a point, or the moment that bends it, real and imaginary.
using Value = std::array<float, 2>;
std::optional<Value> value_at(const std::optional<ResultPoint>& point, ResultKind kind, int resultcase, bool complex) {
    if (!point) return std::nullopt;
    if (is_truss(*point) && kind == ResultKind::moments) return Value{};
    const std::optional<PointResults> results = STRPNT(*point, kind, resultcase, complex);
    if (!results) return std::nullopt;
    const std::size_t component = kind == ResultKind::forces ? in_plane::xx : in_plane::xy;
    return Value{results->real[component], results->imaginary[component]};
}

/// Adds up a line; false when a point has no results.
/// @param add  gets each segment with the values at its ends
template <typename Add>
bool add_line(const std::vector<Segment>& line, int resultcase, bool complex, Add add) {
    for (const Segment& s : line) {
        const std::optional<Value> first = value_at(s.first, ResultKind::forces, resultcase, complex);
        const std::optional<Value> last = value_at(s.last, ResultKind::forces, resultcase, complex);
        if (!first || !last) return false;
        add(s, *first, *last);
    }
    return !line.empty();
}

std::optional<ComplexForces> forces_of(const KnownSection<SimpleSection>& known, int resultcase, bool complex) {
    const SimpleSection& section = known.section;
    Value Np{};
    for (std::size_t w = 0; w < known.lines.size(); ++w) {
        if (section.lines[w] == -1) continue; // no plating on that side
        const auto add = [&](const Segment& s, const Value& first, const Value& last) {
            for (std::size_t p = 0; p < 2; ++p) Np[p] += (first[p] + last[p]) / 2 * length(s.to - s.from);
        };
        if (!add_line(known.lines[w], resultcase, complex, add)) return std::nullopt;
    }
    const std::optional<Value> Nb = value_at(known.beam, ResultKind::forces, resultcase, complex);
    const std::optional<Value> Mb = value_at(known.beam, ResultKind::moments, resultcase, complex);
    if (!Nb || !Mb) return std::nullopt;
    const float c = section.centroid;
    const float e = section.eccentricity;
    ComplexForces forces;
    for (std::size_t p = 0; p < 2; ++p) forces[p] = {(*Nb)[p], (*Mb)[p] - Np[p] * c + (*Nb)[p] * (e - c)};
    return forces;
}

std::optional<ComplexForces> forces_of(const KnownSection<RefinedSection>& known, int resultcase, bool complex) {
    const RefinedSection& section = known.section;
    if (section.lines.empty()) return std::nullopt;
    const Vector3 u = unit(section.stop - section.start);
    const MeshPoint centroid = section.start + -section.centroid * u;
    // Heights count from the centroid to the plating.
    const auto height = [&](const MeshPoint& at) { return -dot(at - centroid, u); };

    Value N{};
    Value M{};
    for (std::size_t w = 0; w < known.lines.size(); ++w) {
        if (section.lines[w] == -1) continue;
        const auto add = [&](const Segment& s, const Value& first, const Value& last) {
            const float K = length(s.to - s.from);
            const float z1 = height(s.from);
            const float z2 = height(s.to);
            for (std::size_t p = 0; p < 2; ++p) {
                const float s1 = first[p];
                const float s2 = last[p];
                if (w >= plating) N[p] += (s1 + s2) / 2 * K;
                M[p] += (s1 * (z1 + z2) / 2 + (s2 - s1) * (z1 + 2 * (z2 - z1) / 3) / 2) * K;
            }
        };
        if (!add_line(known.lines[w], resultcase, complex, add)) return std::nullopt;
    }
    if (section.beam != -1) {
        const std::optional<Value> Nb = value_at(known.beam, ResultKind::forces, resultcase, complex);
        const std::optional<Value> Mb = value_at(known.beam, ResultKind::moments, resultcase, complex);
        if (!Nb || !Mb) return std::nullopt;
        for (std::size_t p = 0; p < 2; ++p) {
            N[p] += (*Nb)[p];
            M[p] += (*Nb)[p] * height(section.stop) + (*Mb)[p];
        }
    }
    return ComplexForces{SectionForces{N[0], -M[0]}, SectionForces{N[1], -M[1]}};
}

/// Models that share a section ask for its forces one after the other.
template <typename Section>
std::optional<ComplexForces> kept_forces(KnownSection<Section>* known, int resultcase, bool complex) {
    if (known == nullptr) return std::nullopt;
    if (known->resultcase != resultcase || known->complex != complex) {
        known->forces = forces_of(*known, resultcase, complex);
        known->resultcase = resultcase;
        known->complex = complex;
    }
    return known->forces;
}

/// A result point in the element of a member that a section crosses: its beam or the top of its web.
std::optional<ResultPoint> point_in_member(int kind, int record) {
    if (has_simple_sections(kind)) {
        const KnownSection<SimpleSection>* const section = simple_section(record);
        return section != nullptr ? section->beam : std::nullopt;
    }
    const KnownSection<RefinedSection>* const section = refined_section(record);
    const bool has_web = section != nullptr && section->lines.size() > plating && !section->lines[plating].empty();
    return has_web ? section->lines[plating].front().first : std::nullopt;
}

} // namespace

std::optional<ComplexForces> IFMSRS(int section, int resultcase, bool complex) {
    const std::optional<ComplexForces> forces = kept_forces(simple_section(section), resultcase, complex);
    if (!forces) tell(2, "Warning: Error status in IFMSRS");
    return forces;
}

std::optional<ComplexForces> IFMVRS(int section, int resultcase, bool complex) {
    const std::optional<ComplexForces> forces = kept_forces(refined_section(section), resultcase, complex);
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

void forget_sections() {
    kept = {};
}

} // namespace quav
