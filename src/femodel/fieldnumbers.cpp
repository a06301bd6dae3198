#include "femodel/fieldnumbers.h"

#include "femodel/import/import.h"
#include "femodel/meshelements.h"
#include "femodel/resultsfile.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/math/points.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <map>
#include <vector>

namespace quav {
namespace {

// A number has its way of forming in its upper bits. Raise it when numbers are formed otherwise: those that databases
// hold then count as unknown.
constexpr int way_of_forming = 1;
constexpr int digest_bits = 27;

class Digest {
public:
    void add(std::uint64_t value) {
        state_ = (state_ ^ value) * 0x9E3779B97F4A7C15U;
        state_ ^= state_ >> 32;
    }
    void add(int value) { add(static_cast<std::uint64_t>(static_cast<std::uint32_t>(value))); }
    void add(float value) { add(std::uint64_t{std::bit_cast<std::uint32_t>(value + 0.0F)}); } // -0 is 0
    void add(std::span<const float> values) {
        add(static_cast<int>(values.size()));
        for (const float value : values) add(value);
    }
    std::uint64_t value() const { return state_; }
    int number() const { return (way_of_forming << digest_bits) | static_cast<int>(state_ >> (64 - digest_bits)); }

private:
    std::uint64_t state_ = 14695981039346656037U;
};

/// What is known of a field since the file was opened.
struct KnownField {
    std::vector<int> elements; ///< of the mesh, in its order
    std::vector<int> outwards; ///< the same from the field's middle on, once they are asked for
    std::optional<int> number;
    std::map<int, int> stresses; ///< by resultcase
};
struct {
    int opening = 0; ///< of the results file
    std::map<FieldPlace, KnownField> fields;
    std::map<std::array<int, 3>, std::vector<float>> values; ///< by kind, superelement and number
} known;

enum Kind { thickness, section, material, eccentricity, unit_vector };

std::vector<float> read_values(Kind kind, int superelement, int number) {
    const auto of_record = [number](TextIn group, int first, int count) {
        std::vector<float> values;
        const std::optional<ResultRecord> record = record_of(group, number);
        for (int k = first; record && k < std::min(first + count, record->size() + 1); ++k)
            values.push_back(static_cast<float>(*record->real(k)));
        return values;
    };
    switch (kind) {
    case thickness:
        return of_record("GELTH", GELTH::thickness, 1);
    case eccentricity:
        return of_record("GECCEN", GECCEN::vector, 3);
    case unit_vector:
        return of_record("GUNIVEC", GUNIVEC::vector, 3);
    case section:
        return section_on_file(superelement, number);
    case material:
        return material_on_file(superelement, number);
    }
    return {};
}

/// Adds the values to which an element's numbers of a kind lead. Its superelement is selected.
void add_values(Digest& digest, Kind kind, TextIn option, int superelement) {
    std::array<int, 27> numbers{};
    int count = 0;
    int status = 0;
    VQFGF1(option, 0, static_cast<int>(numbers.size()), count, numbers, status); // of the element read last
    digest.add(count);
    for (const int number : std::span(numbers).first(static_cast<std::size_t>(count))) {
        const auto [place, is_new] = known.values.try_emplace({kind, superelement, number});
        if (is_new && number > 0) place->second = read_values(kind, superelement, number);
        digest.add(place->second);
    }
}

/// Adds the thickness or the section of the element read last.
void add_geometry(Digest& digest, const Mesh::Element& element, int superelement) {
    add_values(digest, stressed_dimension(element.type) == 1 ? section : thickness, "GEONO", superelement);
}

void add_element(Digest& digest, const Mesh& mesh, int e) {
    const Mesh::Element& element = mesh.element(e);
    const int superelement = mesh.superelement(element.superelement).reference;
    digest.add(superelement);
    digest.add(element.internal);
    digest.add(element.type);
    for (const int n : mesh.nodes_of(e)) digest.add(mesh.node(n).at);
    if (element_number(mesh, e, "MATNO") < 0) return;
    add_values(digest, material, "MATNO", superelement);
    add_geometry(digest, element, superelement);
    if (stressed_dimension(element.type) != 1) return;
    add_values(digest, eccentricity, "ECCNO", superelement);
    add_values(digest, unit_vector, "TRANSNO", superelement);
}

/// The elements that carry stresses within the field's edges, from the plating to the height of the members.
std::vector<int> elements_in(const FieldPlace& field) {
    const Mesh& mesh = current_mesh();
    const std::array<Vector3, 4>& P = field.corners;
    const Vector3 normal = unit(cross(P[2] - P[0], P[3] - P[1]));
    float shortest = length(P[3] - P[0]);
    for (std::size_t i = 0; i < 3; ++i) shortest = std::min(shortest, length(P[i + 1] - P[i]));
    const float unevenness = 0.05F * shortest;
    const float overlap = 0.01F * shortest; // less than that belongs to the neighbour

    MeshBox box;
    for (const Vector3& corner : P) {
        box.widen(corner);
        box.widen(corner - field.height * normal);
    }
    std::vector<int> elements = mesh.elements_near_box(box, unevenness);
    std::erase_if(elements, [&](int e) {
        if (stressed_dimension(mesh.element(e).type) == 0) return true;
        std::array<float, 4> inside;
        inside.fill(-1E30F);
        for (const int n : mesh.nodes_of(e)) {
            const Vector3 from_corner = mesh.node(n).at - P[0];
            const float height = dot(from_corner, normal);
            if (!(height <= unevenness && height >= -field.height - unevenness)) return true;
            for (std::size_t i = 0; i < P.size(); ++i) {
                const Vector3 inwards = unit(cross(normal, P[(i + 1) % 4] - P[i]));
                inside[i] = std::max(inside[i], dot(mesh.node(n).at - P[i], inwards));
            }
        }
        return std::ranges::min(inside) < overlap;
    });
    return elements;
}

KnownField& known_field(const FieldPlace& field) {
    if (known.opening != results_file_openings())
        known = {.opening = results_file_openings(), .fields = {}, .values = {}};
    const auto [place, is_new] = known.fields.try_emplace(field);
    if (!is_new) return place->second;
    place->second.elements = elements_in(field);
    return place->second;
}

/// Elements from the middle of the field outwards.
std::vector<int> from_middle(const FieldPlace& field, std::vector<int> elements) {
    const Mesh& mesh = current_mesh();
    const auto& P = field.corners;
    const Vector3 middle = 0.25F * (P[0] + P[1] + P[2] + P[3]);
    std::vector<std::pair<float, int>> distances;
    for (const int e : elements) {
        Vector3 sum{};
        const std::span<const int> nodes = mesh.nodes_of(e);
        for (const int n : nodes) sum = sum + mesh.node(n).at;
        distances.emplace_back(length(1 / static_cast<float>(nodes.size()) * sum - middle), e);
    }
    std::ranges::sort(distances);
    for (std::size_t i = 0; i < elements.size(); ++i) elements[i] = distances[i].second;
    return elements;
}

} // namespace

bool is_file_number(int number) {
    return number >> digest_bits == way_of_forming;
}

int number_of_elements(const FieldPlace& place) {
    KnownField& field = known_field(place);
    if (field.number) return *field.number;
    Digest digest;
    for (const int e : field.elements) add_element(digest, current_mesh(), e);
    field.number = digest.number();
    return *field.number;
}

int number_of_stresses(const FieldPlace& place, int resultcase) {
    KnownField& field = known_field(place);
    const auto [found, is_new] = field.stresses.try_emplace(resultcase);
    if (!is_new) return found->second;
    if (field.outwards.empty()) field.outwards = from_middle(place, field.elements);
    const Mesh& mesh = current_mesh();
    Digest digest;
    ResultRecord results;
    for (const int dimension : {1, 2}) { // a change of the bending in the shells may leave the beams as they were
        for (const int e : field.outwards) {
            const Mesh::Element& element = mesh.element(e);
            if (stressed_dimension(element.type) != dimension) continue;
            int status = 0;
            SELSUP(mesh.superelement(element.superelement).reference, status);
            GRES73("RVFORCES", {resultcase, element.internal}, results, status);
            if (!has_record(status)) GRES73("RVSTRESS", {resultcase, element.internal}, results, status);
            if (!has_record(status)) continue;
            for (int k = ResultValues::values; k <= results.size(); ++k)
                digest.add(std::bit_cast<std::uint64_t>(*results.real(k)));
            // Loads are forces: of the same stresses more in a thicker plate.
            if (element_number(mesh, e, "MATNO") >= 0)
                add_geometry(digest, element, mesh.superelement(element.superelement).reference);
            break;
        }
    }
    return found->second = digest.number();
}

int number_of_sum(std::span<const NumberedPart> parts) {
    Digest digest;
    for (const NumberedPart& part : parts) {
        digest.add(part.number);
        digest.add(part.factor);
        digest.add(part.phase);
    }
    return digest.number();
}

} // namespace quav
