/*
 * Boils a field of the structure down to whole numbers, one for its elements and one for its
 * results in each resultcase asked for. The elements are first found by geometry, then digested,
 * and a sample of them is kept to read results from. The results' number starts from the elements'
 * number, so it also reflects what the elements are made of. All answers are kept until the
 * results file is opened anew. Superelements are selected before their records are read, as the
 * reading routines work on the selected one.
 */
#include "femodel/fieldnumbers.h"

#include "femodel/import/import.h"
#include "femodel/meshelements.h"
#include "femodel/resultsfile.h"
#include "femodel/thickness.h"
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

/// What is known of a field since the file was opened.
struct KnownField {
    int number = 0;             ///< of the elements
    std::vector<int> some;      ///< of them, whose results are looked at
    std::map<int, int> results; ///< by resultcase
};
struct {
    int opening = 0; ///< of the results file
    // Callers hold references into these maps while further entries come in; a std::map leaves its
    // entries where they are.
    std::map<FieldPlace, KnownField> fields;
    std::map<std::array<int, 4>, std::vector<float>> values; ///< see `values_behind`
} known;

/// The numbers of an element that lead to values of other records.
constexpr std::array options = {"MATNO", "GEONO", "ECCNO", "TRANSNO"};

// `option` is a place in `options`, so the order there and the cases here belong together. A
// geometry number leads to a section for beams and to a thickness for other elements, where a
// missing thickness counts as 0.
std::vector<float> read_values(std::size_t option, bool is_beam, int superelement, int number) {
    if (option == 0) return material_on_file(superelement, number);
    if (option == 1 && is_beam) return section_on_file(superelement, number);
    if (option == 1) return {thickness_on_file(number).value_or(0)};
    std::vector<float> vector;
    const std::optional<ResultRecord> record = record_of(option == 2 ? "GECCEN" : "GUNIVEC", number);
    static_assert(GECCEN::vector == GUNIVEC::vector);
    // Record values count from 1, hence `size() + 1` as the end. A short record gives fewer than
    // three components, a missing one none.
    for (int k = GECCEN::vector; record && k < std::min(GECCEN::vector + 3, record->size() + 1); ++k)
        vector.push_back(static_cast<float>(*record->real(k)));
    return vector;
}

/// The values of the selected superelement to which a number leads.
const std::vector<float>& values_behind(std::size_t option, bool is_beam, int superelement, int number) {
    // The beam flag is in the key because the same geometry number can mean a section or a
    // thickness, and the superelement because each has its own numbering.
    const auto [place, is_new] =
        known.values.try_emplace({static_cast<int>(option), is_beam ? 1 : 0, superelement, number});
    // A number of 0 or less leads nowhere and keeps an empty list.
    if (is_new && number > 0) place->second = read_values(option, is_beam, superelement, number);
    return place->second;
}

void add_element(Digest& digest, const Mesh& mesh, int e) {
    const Mesh::Element& element = mesh.element(e);
    const int superelement = mesh.superelement(element.superelement).reference;
    const bool is_beam = stressed_dimension(element.type) == 1;
    digest.add(superelement);
    digest.add(element.internal);
    digest.add(element.type);
    for (const int n : mesh.nodes_of(e)) digest.add(mesh.node(n).at);
    int status = 0;
    // When the superelement can't be selected, the loop below is skipped and only numbers, type
    // and places count.
    SELSUP(superelement, status);
    for (std::size_t option = 0; option < options.size() && status == 0; ++option) {
        std::array<int, 27> numbers{}; // one, or one for each node
        int count = 0;
        int read = 0;
        VQFGF1(options[option], element.internal, static_cast<int>(numbers.size()), count, numbers, read);
        // The count keeps one number for the whole element apart from the same number given for
        // each node.
        digest.add(count);
        for (const int number : std::span(numbers).first(static_cast<std::size_t>(count)))
            digest.add(values_behind(option, is_beam, superelement, number));
    }
}

/// The elements that carry stresses within the field's edges, from the plating to the height of the members.
std::vector<int> elements_in(const FieldPlace& field) {
    const Mesh& mesh = current_mesh();
    const std::array<Vector3, 4>& P = field.corners;
    // The cross product of the diagonals points to the side without members, given corners in
    // counterclockwise order. For corners (0, 0), (3.2, 0), (3.2, 2.8), (0, 2.8) it is +z, so
    // members have heights from 0 down to `-field.height`.
    const Vector3 normal = unit(cross(P[2] - P[0], P[3] - P[1]));
    float shortest = length(P[3] - P[0]);
    for (std::size_t i = 0; i < 3; ++i) shortest = std::min(shortest, length(P[i + 1] - P[i]));
    const float overlap = 0.01F * shortest; // less than that belongs to the neighbour

    std::array<Vector3, 4> inwards;
    // Normal times edge points into the field: +z and an edge along +x give +y.
    for (std::size_t i = 0; i < P.size(); ++i) inwards[i] = unit(cross(normal, P[(i + 1) % 4] - P[i]));

    MeshBox box;
    for (const Vector3& corner : P) {
        box.widen(corner);
        box.widen(corner - field.height * normal);
    }
    const auto lies_outside = [&](int e, float unevenness) {
        if (stressed_dimension(mesh.element(e).type) == 0) return true;
        // For each edge, how far the element's innermost node lies inside it. The low start leaves
        // an element without nodes outside.
        std::array<float, 4> inside;
        inside.fill(-1E30F);
        for (const int n : mesh.nodes_of(e)) {
            const Vector3 from_corner = mesh.node(n).at - P[0];
            const float height = dot(from_corner, normal);
            // Written as a negated test so that a height that is not a number also counts as
            // outside.
            if (!(height <= unevenness && height >= -field.height - unevenness)) return true;
            for (std::size_t i = 0; i < P.size(); ++i)
                inside[i] = std::max(inside[i], dot(mesh.node(n).at - P[i], inwards[i]));
        }
        // An element must reach past every edge by the overlap. With a shortest edge of 2.8 that
        // is 0.028, so a neighbour that only touches the edge, at 0, is left out.
        return std::ranges::min(inside) < overlap;
    };
    // Corners may be typed beside the plating.
    std::vector<int> elements;
    // The tolerance doubles only while nothing is found: 5, 10, 20, 40 and 80 % of the shortest
    // edge, then the list stays empty.
    for (float unevenness = 0.05F * shortest; elements.empty() && unevenness < shortest; unevenness *= 2) {
        elements = mesh.elements_near_box(box, unevenness);
        std::erase_if(elements, [&](int e) { return lies_outside(e, unevenness); });
    }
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
        // A load case can have several records for the element, read on as long as the status says
        // that more follow. One without a record adds nothing, not even its factor.
        while (has_record(status)) {
            digest.add(std::bit_cast<std::uint64_t>(*load_cases->real(at + 1)));
            for (int k = BEUSLO::pressures; k <= pressures.size(); ++k)
                digest.add(std::bit_cast<std::uint64_t>(*pressures.real(k)));
            if (status != record_more_follow) break;
            GREC73("BEUSLO", pressures, status);
        }
    }
}

/// Adds the stresses and pressures of an element in a resultcase.
void add_results(Digest& digest, const Mesh& mesh, int e, int resultcase) {
    const Mesh::Element& element = mesh.element(e);
    const int superelement = mesh.superelement(element.superelement).reference;
    ResultRecord results;
    int status = 0;
    SELSUP(superelement, status);
    // The file numbers resultcases for each superelement on its own, so the database's number
    // can't be used for reading.
    const int number = resultcase_number(superelement, resultcase);
    GRES73("RVFORCES", {number, element.internal}, results, status);
    // Stresses are read only where the element has no forces.
    if (!has_record(status)) GRES73("RVSTRESS", {number, element.internal}, results, status);
    for (int k = ResultValues::values; has_record(status) && k <= results.size(); ++k)
        digest.add(std::bit_cast<std::uint64_t>(*results.real(k)));
    add_pressures(digest, element.internal, number);
}

/// Up to 16 elements from all over a field: of its beams and of its shells some from the first to the last.
std::vector<int> some_of(std::vector<int> elements) {
    constexpr std::size_t most = 8;
    const auto is_beam = [](int e) { return stressed_dimension(current_mesh().element(e).type) == 1; };
    const auto shells = std::ranges::stable_partition(elements, is_beam);
    std::vector<int> some;
    for (const std::span<const int> all : {std::span(elements.begin(), shells.begin()), std::span(shells)}) {
        const std::size_t count = std::min(most, all.size());
        // Spreads the picks evenly with both ends included: of 100 elements 0, 14, 28, 42, 56, 70,
        // 84 and 99. The lower bound of 1 keeps a single element from dividing by zero.
        for (std::size_t i = 0; i < count; ++i)
            some.push_back(all[i * (all.size() - 1) / std::max<std::size_t>(count - 1, 1)]);
    }
    return some;
}

// Gives the entry of a field and fills it on first use. A field without elements gets an entry
// too, with the number of an empty digest.
KnownField& known_field(const FieldPlace& place) {
    // Everything kept belongs to one opening of the file, so all of it goes at once.
    if (known.opening != results_file_openings())
        known = {.opening = results_file_openings(), .fields = {}, .values = {}};
    const auto [found, is_new] = known.fields.try_emplace(place);
    if (!is_new) return found->second;
    const std::vector<int> elements = elements_in(place);
    Digest digest;
    for (const int e : elements) add_element(digest, current_mesh(), e);
    return found->second = {number_of(digest), some_of(elements), {}};
}

} // namespace

int number_of(const Digest& digest) {
    // The shift leaves 31 bits, which can't turn negative as an int. Setting bit 2 lifts 0 to 2
    // and 1 to 3, at the price that numbers differing in that bit alone become the same.
    return static_cast<int>(digest.value() >> 33) | 2;
}

int number_of_elements(const FieldPlace& field) {
    return known_field(field).number;
}

int number_of_results(const FieldPlace& place, int resultcase) {
    KnownField& field = known_field(place);
    const auto [found, is_new] = field.results.try_emplace(resultcase);
    if (!is_new) return found->second;
    Digest digest;
    digest.add(field.number);
    for (const int e : field.some) add_results(digest, current_mesh(), e, resultcase);
    return found->second = number_of(digest);
}

} // namespace quav
