#include "femodel/fieldnumbers.h"

#include "femodel/import/import.h"
#include "femodel/meshelements.h"
#include "femodel/resultsfile.h"
#include "femodel/thickness.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/math/digest.h"
#include "services/math/points.h"

#include <algorithm>
#include <bit>
#include <cstdint>
#include <map>
#include <utility>
#include <vector>

namespace quav {
namespace {

// A number has its way of forming in its upper bits. Raise it when numbers are formed otherwise: those that databases
// hold then count as unknown.
constexpr int way_of_forming = 2;
constexpr int digest_bits = 27;

int number_of(const Digest& digest) {
    return (way_of_forming << digest_bits) | static_cast<int>(digest.value() >> (64 - digest_bits));
}

/// What is known of a field since the file was opened.
struct KnownField {
    std::array<std::vector<int>, 2> elements; ///< beams and shells of the mesh, by their places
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
        if (const std::optional<float> value = thickness_on_file(number)) return {*value};
        return {};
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

    std::array<Vector3, 4> inwards;
    for (std::size_t i = 0; i < P.size(); ++i) inwards[i] = unit(cross(normal, P[(i + 1) % 4] - P[i]));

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
            for (std::size_t i = 0; i < P.size(); ++i)
                inside[i] = std::max(inside[i], dot(mesh.node(n).at - P[i], inwards[i]));
        }
        return std::ranges::min(inside) < overlap;
    });
    return elements;
}

/// Adds the pressures on an element in a resultcase of its superelement, in the order of the load cases.
void add_pressures(Digest& digest, int element, int resultcase) {
    const std::optional<ResultRecord> load_cases = record_of("RBLODCMB", resultcase);
    if (!load_cases) return;
    const int count = load_cases->count(RBLODCMB::part_count, RBLODCMB::values_each).value_or(0);
    for (int i = 0; i < count; ++i) {
        const int at = RBLODCMB::parts + i * RBLODCMB::values_each;
        ResultRecord pressures;
        int status = 0;
        GRES73("BEUSLO", {load_cases->integer(at).value_or(0), element}, pressures, status);
        while (has_record(status)) {
            digest.add(std::bit_cast<std::uint64_t>(*load_cases->real(at + 1)));
            for (int k = BEUSLO::pressures; k <= pressures.size(); ++k)
                digest.add(std::bit_cast<std::uint64_t>(*pressures.real(k)));
            if (status != record_more_follow) break;
            GREC73("BEUSLO", pressures, status);
        }
    }
}

/// Beams and shells by their places: their numbers and order may be others after the next analysis.
std::array<std::vector<int>, 2> sorted_by_place(std::span<const int> elements) {
    const Mesh& mesh = current_mesh();
    std::vector<std::pair<Vector3, int>> places;
    for (const int e : elements) {
        Vector3 sum{};
        for (const int n : mesh.nodes_of(e)) sum = sum + mesh.node(n).at;
        places.emplace_back(1 / static_cast<float>(mesh.nodes_of(e).size()) * sum, e);
    }
    std::ranges::sort(places);
    std::array<std::vector<int>, 2> sorted;
    for (const auto& [at, e] : places) sorted[stressed_dimension(mesh.element(e).type) == 1 ? 0 : 1].push_back(e);
    return sorted;
}

KnownField& known_field(const FieldPlace& field) {
    if (known.opening != results_file_openings())
        known = {.opening = results_file_openings(), .fields = {}, .values = {}};
    const auto [place, is_new] = known.fields.try_emplace(field);
    if (!is_new) return place->second;
    place->second.elements = sorted_by_place(elements_in(field));
    return place->second;
}

/// Adds the stresses and pressures of an element in a resultcase; false when it has no stresses.
bool add_results(Digest& digest, int e, int resultcase) {
    const Mesh& mesh = current_mesh();
    const Mesh::Element& element = mesh.element(e);
    const int superelement = mesh.superelement(element.superelement).reference;
    const bool is_shell = stressed_dimension(element.type) == 2;
    ResultRecord results;
    int status = 0;
    SELSUP(superelement, status);
    const int number = resultcase_number(superelement, resultcase);
    status = record_none;
    if (!is_shell) GRES73("RVFORCES", {number, element.internal}, results, status);
    if (!has_record(status)) GRES73("RVSTRESS", {number, element.internal}, results, status);
    if (!has_record(status)) return false;
    for (int k = ResultValues::values; k <= results.size(); ++k)
        digest.add(std::bit_cast<std::uint64_t>(*results.real(k)));
    // Loads are forces: of the same stresses more in a thicker plate.
    if (element_number(mesh, e, "MATNO") >= 0) add_geometry(digest, element, superelement);
    if (is_shell) add_pressures(digest, element.internal, number);
    return true;
}

} // namespace

bool is_file_number(int number) {
    return number >> digest_bits == way_of_forming;
}

int number_of_elements(const FieldPlace& place) {
    KnownField& field = known_field(place);
    if (field.number) return *field.number;
    Digest digest;
    for (const std::vector<int>& elements : field.elements)
        for (const int e : elements) add_element(digest, current_mesh(), e);
    field.number = number_of(digest);
    return *field.number;
}

int number_of_stresses(const FieldPlace& place, int resultcase) {
    KnownField& field = known_field(place);
    const auto [found, is_new] = field.stresses.try_emplace(resultcase);
    if (!is_new) return found->second;
    Digest digest;
    for (const std::vector<int>& elements : field.elements) {
        if (elements.empty()) continue;
        bool any = false; // of the middle and two corners; else the next that has some
        for (const int e : {elements.front(), elements[elements.size() / 2], elements.back()})
            any = add_results(digest, e, resultcase) || any;
        for (std::size_t i = 0; i < elements.size() && !any; ++i) any = add_results(digest, elements[i], resultcase);
    }
    return found->second = number_of(digest);
}

int number_of_sum(std::span<const NumberedPart> parts) {
    Digest digest;
    for (const NumberedPart& part : parts) {
        digest.add(part.number);
        digest.add(part.factor);
        digest.add(part.phase);
    }
    return number_of(digest);
}

} // namespace quav
