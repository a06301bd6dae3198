#include "capacity/transfer/resultpoint.h"

#include "database/names.h"
#include "femodel/import/import.h"
#include "femodel/meshelements.h"
#include "femodel/resultsfile.h"
#include "model/tables/fields.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"
#include "services/math/vectors.h"
#include "services/output/messages.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>
#include <tuple>
#include <unordered_map>

namespace quav {
namespace {

/// From a point's axes to those of its element's results.
Matrix3 turn(const Axes& axes, const Mesh::Superelement& superelement, const Matrix3& results) {
    // Column j of `in_global` is result axis j in global axes.
    Matrix3 in_global{};
    for (std::size_t j = 0; j < 3; ++j)
        for (std::size_t i = 0; i < 3; ++i)
            for (std::size_t k = 0; k < 3; ++k)
                in_global[3 * j + i] += superelement.to_global[4 * k + i] * results[3 * j + k];
    Matrix3 turned{};
    for (std::size_t i = 0; i < 3; ++i)
        for (std::size_t j = 0; j < 3; ++j)
            for (std::size_t k = 0; k < 3; ++k) turned[3 * i + j] += axes[i][k] * in_global[3 * j + k];
    return turned;
}

/// How the values in the corners of a grid make the one at a place.
using Coefficients = std::array<float, ResultGrid::most>;

/// None when corners of the grid coincide.
std::optional<Coefficients> coefficients(int dimension, const ResultGrid& grid, float xi, float eta) {
    const auto list = [&](const auto& found) -> std::optional<Coefficients> {
        if (!found || found->size() != grid.count) return std::nullopt;
        Coefficients all{};
        std::ranges::copy(*found, all.begin());
        return all;
    };
    const std::array<float, 2> ends = {grid.xi.front(), grid.xi.back()};
    if (grid.count == 1) return Coefficients{1};
    if (dimension == 1) return list(EXTRP2(ends, xi));
    if (grid.count == 4) return list(EXTRP4(ends, grid.eta, xi, eta));
    if (grid.count == 3) return list(EXTRP3(grid.xi, grid.eta, xi, eta));
    return std::nullopt;
}

/// Position of a component in a tensor; -1 for one that no point uses. Forces and moments have the codes of their place
/// in two matrices, read row by row.
int position_of(int code, bool forces, ResultKind kind) {
    if (!forces) return code >= 1 && code <= 6 ? code - 1 : -1;
    constexpr std::array force_codes = {1, 5, 9, 2, 3, 6};
    constexpr std::array moment_codes = {10, 14, 18, 11, 12, 15};
    return INTPOS(code, 6, kind == ResultKind::forces ? force_codes : moment_codes) - 1;
}

/// What a type of results tells at each point.
struct Components {
    std::vector<int> positions;  ///< of each component in a tensor; -1 for one that no point uses
    std::array<bool, 6> known{}; ///< which ones of the tensor there are
};
using ResultType = std::array<Components, 2>; ///< by kind

/// An element's results in one resultcase, as the file has them.
struct ElementResults {
    ResultRecord record;
    const ResultType* type = nullptr; ///< none when the file has no results
    int set = 0;                      ///< of result points
    bool forces = false;

    const Components& components(ResultKind kind) const { return (*type)[static_cast<std::size_t>(kind)]; }
};

using ElementKey = std::pair<int, int>; ///< superelement and element
struct {
    int resultcase = 0;
    ElementKey element;
    ElementResults results;       ///< of that element in that resultcase
    std::set<ElementKey> lacking; ///< elements without results in that resultcase
    std::map<std::tuple<int, bool, int>, ResultType> types;
    std::set<ElementKey> told;
} kept;

/// A type of results by its number in a superelement; none without components.
const ResultType* result_type(int superelement, bool forces, int number) {
    ResultType& type = kept.types[{superelement, forces, number}];
    if (!type[0].positions.empty()) return &type;
    std::vector<int> codes;
    int count = 0;
    int status = 0;
    GRDCMP(forces ? "RDFORCES" : "RDSTRESS", number, codes, count, status);
    codes.resize(status == 0 ? static_cast<std::size_t>(std::max(count, 0)) : 0);
    for (const ResultKind kind : {ResultKind::forces, ResultKind::moments})
        for (const int code : codes) {
            Components& components = type[static_cast<std::size_t>(kind)];
            const int position = components.positions.emplace_back(position_of(code, forces, kind));
            if (position >= 0) components.known[static_cast<std::size_t>(position)] = true;
        }
    return codes.empty() ? nullptr : &type;
}

ElementResults read_results(const ResultPoint& point, int resultcase) {
    ElementResults results;
    int status = 0;
    SELSUP(point.superelement, status);
    if (status != 0) return results;
    const int number = resultcase_number(point.superelement, resultcase);
    status = record_none;
    if (stressed_dimension(point.type) == 1) {
        GRES73("RVFORCES", {number, point.element}, results.record, status);
        results.forces = has_record(status);
    }
    if (!results.forces && status >= 0) GRES73("RVSTRESS", {number, point.element}, results.record, status);
    const std::optional<int> set = results.record.integer(ResultValues::point_set);
    const std::optional<int> type = results.record.integer(ResultValues::type);
    if (!has_record(status) || !set || !type || *type < 1) return results;
    results.set = *set;
    results.type = result_type(point.superelement, results.forces, *type);
    return results;
}

/// Nothing when the file has none.
const ElementResults* results_of(const ResultPoint& point, int resultcase) {
    const ElementKey element(point.superelement, point.element);
    if (kept.resultcase != resultcase) {
        kept.resultcase = resultcase;
        kept.element = {};
        kept.lacking.clear();
    }
    if (kept.lacking.contains(element)) return nullptr;
    if (kept.element != element) {
        kept.element = element;
        kept.results = read_results(point, resultcase);
        if (kept.results.type == nullptr) kept.lacking.insert(element);
    }
    return kept.results.type != nullptr ? &kept.results : nullptr;
}

/// Components xx, yy, zz, xy, xz, yz.
using Tensor = std::array<float, 6>;

/// R = B' S B for a symmetric S.
InPlane turned(const Tensor& s, const Matrix3& B) {
    const auto [xx, yy, zz, xy, xz, yz] = s;
    const float S[3][3] = {{xx, xy, xz}, {xy, yy, yz}, {xz, yz, zz}};
    const auto component = [&](std::size_t i, std::size_t j) {
        float sum = 0;
        for (std::size_t k = 0; k < 3; ++k)
            for (std::size_t l = 0; l < 3; ++l) sum += B[3 * i + k] * S[k][l] * B[3 * j + l];
        return sum;
    };
    return {component(0, 0), component(1, 1), component(0, 1)};
}

/// The components of one result point, in the axes of `point`; none when the record ends before them.
/// @param first  position of its first value
/// @param step   from component to component: 2 where real and imaginary values alternate
std::optional<InPlane> values_at(const ElementResults& results, ResultKind kind, std::int64_t first, int step,
                                 const Matrix3& B) {
    const std::vector<int>& positions = results.components(kind).positions;
    Tensor tensor{};
    for (std::size_t i = 0; i < positions.size(); ++i) {
        const int position = positions[i];
        if (position < 0) continue;
        const std::int64_t place = first + step * static_cast<std::int64_t>(i);
        if (place > results.record.size()) return std::nullopt;
        const double value = results.record.real(static_cast<int>(place)).value_or(NAN);
        if (!std::isfinite(value)) return std::nullopt;
        tensor[static_cast<std::size_t>(position)] = static_cast<float>(value);
    }
    InPlane result = turned(tensor, B);
    const std::span axes(B);
    if (kind == ResultKind::moments && are_mirrored(axes.first(3), axes.subspan(3, 3), axes.last(3)))
        for (float& moment : result) moment = -moment;
    return result;
}

/// Whether the file has the components that count. An analysis may store some alone, and the others are not 0.
bool has_components(const ElementResults& results, const ResultGrid& set, int type, ResultKind kind) {
    constexpr std::size_t xx = 0, yy = 1, xy = 3, xz = 4;
    const std::array<bool, 6>& known = results.components(kind).known;
    if (stressed_dimension(type) == 2) return known[xx] && known[yy] && known[xy];
    if (kind == ResultKind::forces) return known[xx];
    // The moment in the web has a part about each axis when the beam is turned about itself.
    constexpr std::size_t from_y_to_z = 5;
    const auto upright = [](const Matrix3& turn) { return std::abs(turn[from_y_to_z]) < 0.1F; };
    return known[xy] && (known[xz] || std::ranges::all_of(set.axes, upright));
}

/// Real (part 0) or imaginary (part 1) results in one of the corners.
std::optional<InPlane> part_at_corner(const ResultGrid& set, std::size_t corner, const ElementResults& results,
                                      ResultKind kind, int part, int parts) {
    const std::size_t layers = set.layers > 1 ? 2 : 1;
    const auto width = static_cast<std::int64_t>(results.components(kind).positions.size()) * parts;
    std::array<InPlane, 2> values{};
    for (std::size_t layer = 0; layer < layers; ++layer) {
        const std::int64_t before =
            std::int64_t{layer == 0 ? 0 : set.layers - 1} * set.points + set.corners[corner] - 1;
        const auto value = values_at(results, kind, ResultValues::values + before * width + part, parts,
                                     set.axes[layer * set.count + corner]);
        if (!value) return std::nullopt;
        values[layer] = *value;
    }
    if (layers == 1) return values[0];
    InPlane middle{};
    float slope = 0;
    for (std::size_t i = 0; i < middle.size(); ++i)
        LINFIT(values[0][i], values[1][i], set.zeta[0], set.zeta[1], slope, middle[i]);
    return middle;
}

ResultCorners::Results corner_results(const ResultPoint& point, ResultKind kind, int resultcase, bool complex) {
    ResultCorners::Results found{resultcase, kind, complex, false, 0, {}, {}};
    const ElementResults* const results = results_of(point, resultcase);
    const std::vector<ResultGrid>& sets = point.corners->sets;
    if (results == nullptr || results->set < 1 || results->set > static_cast<int>(sets.size())) return found;
    const ResultGrid& set = sets[static_cast<std::size_t>(results->set - 1)];
    if (!has_components(*results, set, point.type, kind)) return found;
    const int parts = complex ? 2 : 1;
    for (std::size_t corner = 0; corner < set.count; ++corner) {
        const auto real = part_at_corner(set, corner, *results, kind, 0, parts);
        const auto imaginary = complex ? part_at_corner(set, corner, *results, kind, 1, parts) : InPlane{};
        if (!real || !imaginary) return found;
        found.real[corner] = *real;
        found.imaginary[corner] = *imaginary;
    }
    found.forces = results->forces;
    found.set = results->set;
    return found;
}

std::optional<PointResults> results_at(const ResultPoint& point, ResultKind kind, int resultcase, bool complex) {
    ResultCorners& corners = *point.corners;
    ResultCorners::Results& results = corners.results;
    if (results.resultcase != resultcase || results.kind != kind || results.complex != complex)
        results = corner_results(point, kind, resultcase, complex);
    if (results.set == 0) return std::nullopt;
    const int dimension = stressed_dimension(point.type);
    float factor = point.factor;
    if (dimension == 1 && !results.forces) {
        if (kind == ResultKind::moments || point.area <= 0) return std::nullopt;
        factor *= point.area;
    }
    const ResultGrid& grid = corners.sets[static_cast<std::size_t>(results.set - 1)];
    const std::optional<Coefficients> counting = coefficients(dimension, grid, point.xi, point.eta);
    if (!counting) return std::nullopt;
    const auto sum = [&](const std::array<InPlane, ResultGrid::most>& values) {
        InPlane all{};
        for (std::size_t i = 0; i < all.size(); ++i) {
            for (std::size_t p = 0; p < grid.count; ++p) all[i] += (*counting)[p] * values[p][i];
            all[i] *= factor;
        }
        return all;
    };
    return PointResults{sum(results.real), complex ? sum(results.imaginary) : InPlane{}};
}

/// Elements by their places in the mesh, in the axes in which they were asked for last.
struct {
    int opening = 0; ///< of the results file
    std::unordered_map<int, std::shared_ptr<ResultCorners>> elements;
} known;
constexpr std::size_t most_elements = 6000; // as many as lie at the edges of a large field's models

/// Its superelement is selected. Without sets when it has no results, or one of them cannot be read.
std::shared_ptr<ResultCorners> read_corners(const Mesh& mesh, int element, const Axes& axes) {
    const Mesh::Element& found = mesh.element(element);
    auto corners = std::make_shared<ResultCorners>();
    corners->axes = axes;
    int status = grid_read;
    for (int set = 1;; ++set) {
        ResultGrid grid;
        ELERPT(found.internal, set, grid, status);
        if (status != grid_read) break;
        for (Matrix3& results : std::span(grid.axes).first(grid.axes_count()))
            results = turn(axes, mesh.superelement(found.superelement), results);
        corners->sets.push_back(grid);
    }
    if (status != grid_no_further_set) corners->sets.clear();
    return corners;
}

const std::shared_ptr<ResultCorners>& corners_of(const Mesh& mesh, int element, const Axes& axes) {
    if (known.opening != results_file_openings() || known.elements.size() >= most_elements)
        known = {.opening = results_file_openings(), .elements = {}};
    std::shared_ptr<ResultCorners>& corners = known.elements[element];
    // What cannot be read is told to each who asks.
    if (!corners || corners->sets.empty() || corners->axes != axes) corners = read_corners(mesh, element, axes);
    return corners;
}

struct {
    NamedField element{"PNT.IDAT"}; ///< superelement and internal number
    NamedField axes{"PNT.STRN"};    ///< x, y and z
    NamedField place{"PNT.EXTR"};   ///< xi and eta
    NamedField factor{"PNT.RFAC"};
} fields;

} // namespace

std::optional<ResultPoint> result_point(const Mesh& mesh, int element, float xi, float eta, const Axes& axes) {
    const Mesh::Element& found = mesh.element(element);
    const int superelement = mesh.superelement(found.superelement).reference;
    int status = 0;
    SELSUP(superelement, status);
    if (status != 0) return std::nullopt;
    const std::shared_ptr<ResultCorners>& corners = corners_of(mesh, element, axes);
    const int dimension = stressed_dimension(found.type);
    const auto tells = [&](const ResultGrid& grid) { return coefficients(dimension, grid, xi, eta).has_value(); };
    if (corners->sets.empty() || !std::ranges::all_of(corners->sets, tells)) return std::nullopt;
    return ResultPoint{superelement, found.internal, found.type, xi, eta, 1, 0, corners};
}

std::optional<PointResults> STRPNT(const ResultPoint& point, ResultKind kind, int resultcase, bool complex) {
    std::optional<PointResults> found = results_at(point, kind, resultcase, complex);
    if (!found && kept.told.emplace(point.superelement, point.element).second) {
        const Mesh& mesh = current_mesh();
        const int s = mesh.find_superelement(point.superelement);
        const int e = s == -1 ? -1 : mesh.find_element(s, point.element);
        MSGPUT("WARNING: Element $$$$$$$$$$ of superelement $$$$$$ has no results for");
        MSGPUT("         internal resultcase $$$$$$.");
        MSGFIN(e == -1 ? point.element : mesh.element(e).external);
        MSGFIN(point.superelement);
        MSGFIN(resultcase);
        MSGUSE(2);
    }
    return found;
}

void forget_results() {
    kept = {};
    known = {};
}

int store_point(const ResultPoint& point) {
    int record = -1;
    int status = 0;
    DENREC(fields.element.table(), record, status);
    if (status != 0) return -1;
    fields.element.put(record, std::array{point.superelement, point.element});
    std::vector<float> axes;
    for (const MeshPoint& axis : point.corners->axes) axes.insert(axes.end(), axis.begin(), axis.end());
    fields.axes.put(record, axes);
    fields.place.put(record, std::array{point.xi, point.eta});
    fields.factor.put(record, point.factor);
    return record;
}

std::optional<ResultPoint> read_point(int record) {
    if (record < 1) return std::nullopt; // the element had no results there
    const std::vector<int> held = fields.element.integers(record);
    const std::vector<float> given = fields.axes.reals(record);
    const std::vector<float> place = fields.place.reals(record);
    Axes axes{};
    if (held.size() != 2 || given.size() != 9 || place.size() != 2) return std::nullopt;
    for (std::size_t i = 0; i < given.size(); ++i) axes[i / 3][i % 3] = given[i];
    const Mesh& mesh = current_mesh();
    const int superelement = mesh.find_superelement(held[0]);
    const int element = superelement == -1 ? -1 : mesh.find_element(superelement, held[1]);
    if (element == -1) return std::nullopt;
    std::optional<ResultPoint> point = result_point(mesh, element, place[0], place[1], axes);
    if (point) point->factor = fields.factor.real(record);
    return point;
}

} // namespace quav
