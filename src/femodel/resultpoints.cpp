#include "femodel/resultpoints.h"

#include "resultfile/records/elementdata.h"
#include "resultfile/records/elementtypes.h"
#include "resultfile/records/reading.h"

#include <algorithm>
#include <cstddef>

namespace quav {
namespace {

/// The numbers in a grid of result points; 0 where it has none. Layers run fastest, then rows, then columns.
struct PointNumbers {
    int nz = 0, ny = 0, nx = 0;
    std::vector<int> numbers;
    int behind = 0; ///< position in the record behind the grid

    std::size_t place(int layer, int row, int column) const {
        return static_cast<std::size_t>(layer + nz * (row + ny * column));
    }
    /// How many points the last layer has; the layers before it have as many.
    int in_a_layer() const {
        int count = 0;
        for (int row = 0; row < ny; ++row)
            for (int column = 0; column < nx; ++column) count += numbers[place(nz - 1, row, column)] > 0;
        return count;
    }
};

/// Layer by layer, row by row, column fastest: a number, which three further values follow when it is positive.
std::optional<PointNumbers> read_numbers(const ResultRecord& record, int code) {
    PointNumbers grid{code / 10000, code % 10000 / 100, code % 100, {}, 10};
    if (grid.nz < 1 || grid.ny < 1 || grid.nx < 1) return std::nullopt;
    if (std::int64_t{grid.nz} * grid.ny * grid.nx > record.size()) return std::nullopt;
    grid.numbers.resize(static_cast<std::size_t>(grid.nz * grid.ny * grid.nx));
    for (int layer = 0; layer < grid.nz; ++layer)
        for (int row = 0; row < grid.ny; ++row)
            for (int column = 0; column < grid.nx; ++column) {
                const std::optional<int> number = record.integer(grid.behind);
                if (!number) return std::nullopt;
                grid.numbers[grid.place(layer, row, column)] = *number;
                grid.behind += *number > 0 ? 4 : 1;
            }
    return grid;
}

/// The numbers of the points in a layer's corners, in the order of the element's type.
std::vector<int> corner_numbers(int type, const PointNumbers& grid, int layer) {
    std::vector<int> of_layer;
    for (int column = 0; column < grid.nx; ++column)
        for (int row = 0; row < grid.ny; ++row) of_layer.push_back(grid.numbers[grid.place(layer, row, column)]);
    if (of_layer.size() == 1) return of_layer;
    std::array<int, 8> corners{};
    int count = 0;
    CRNRPT(type, of_layer, grid.ny, 1, grid.nx, grid.ny, 1, corners, count);
    return {corners.begin(), corners.begin() + std::clamp(count, 0, 8)};
}

std::optional<Matrix3> read_axes(const ResultRecord& record, int first) {
    Matrix3 axes{};
    for (int i = 0; i < 9; ++i) {
        const std::optional<double> value = record.real(first + i);
        if (!value) return std::nullopt;
        axes[static_cast<std::size_t>(i)] = static_cast<float>(*value);
    }
    return axes;
}

/// The coordinates of layers, rows and columns.
bool read_coordinates(int reference, int type, const PointNumbers& points, ResultGrid& grid) {
    ResultRecord record;
    int status = 0;
    GRES73("RDIELCOR", reference, record, status);
    if (!has_record(status)) return false;
    bool complete = true;
    const auto value = [&](int k) {
        const std::optional<double> read = record.real(k);
        complete = complete && read.has_value();
        return static_cast<float>(read.value_or(0));
    };
    const int rows = 4 + points.nz;
    const int columns = rows + points.ny;
    grid.zeta = {value(4), value(rows - 1)};
    grid.eta = {value(rows), value(columns - 1)};
    int nodes = 0;
    int dimension = 0;
    ELTNND(type, nodes, status);
    ELTDIM(type, dimension, status);
    grid.xi = {value(columns)};
    if (dimension == 2 && (nodes == 3 || nodes == 6)) grid.xi.push_back(value(columns + points.nx / 2));
    grid.xi.push_back(value(columns + points.nx - 1));
    return complete;
}

} // namespace

void ELERPT(int element, int set, ResultGrid& grid, int& status) {
    ResultRecord record;
    GRES73("RDPOINTS", {set, element}, record, status);
    if (status == record_outside || status == record_none) {
        status = grid_no_further_set;
        return;
    }
    const bool found = has_record(status);
    status = grid_failed;
    if (!found) return;
    const std::optional<int> coordinates = record.integer(4);
    const std::optional<int> type = record.integer(5);
    const std::optional<int> count = record.count(6);
    const std::optional<int> code = record.integer(7);
    const std::optional<int> matrices = record.integer(8);
    if (!coordinates || !type || !count || *count < 1 || !code || !matrices) return;
    if (*matrices != 0 && *matrices != 1 && *matrices != *count) return;
    const std::optional<PointNumbers> points = read_numbers(record, *code);
    if (!points) return;

    grid = {};
    grid.layers = points->nz;
    grid.points = points->in_a_layer();
    const int first_matrix = points->nz * points->ny * points->nx + 3 * *count + 10;
    for (const int layer : {0, points->nz - 1}) {
        const std::vector<int> corners = corner_numbers(*type, *points, layer);
        if (corners.empty()) return;
        for (const int corner : corners) {
            if (corner < 1 || corner > *count) return;
            std::optional<Matrix3> axes = Matrix3{1, 0, 0, 0, 1, 0, 0, 0, 1};
            if (*matrices != 0) axes = read_axes(record, first_matrix + (*matrices == 1 ? 0 : 9 * (corner - 1)));
            if (!axes) return;
            grid.axes.push_back(*axes);
        }
        if (layer == 0) grid.corners = corners;
        if (points->nz == 1) break;
    }
    if (read_coordinates(*coordinates, *type, *points, grid)) status = grid_read;
}

std::optional<std::array<float, 2>> EXTRP2(const std::array<float, 2>& xi, float at_xi) {
    if (xi[0] == xi[1]) return std::nullopt;
    const float second = (at_xi - xi[0]) / (xi[1] - xi[0]);
    return std::array{1 - second, second};
}

std::optional<std::array<float, 4>> EXTRP4(const std::array<float, 2>& xi, const std::array<float, 2>& eta, float at_xi,
                                           float at_eta) {
    const auto along = EXTRP2(xi, at_xi);
    const auto across = EXTRP2(eta, at_eta);
    if (!along || !across) return std::nullopt;
    const auto [x1, x2] = *along;
    const auto [y1, y2] = *across;
    return std::array{x1 * y1, x2 * y1, x1 * y2, x2 * y2};
}

std::optional<std::array<float, 3>> EXTRP3(const std::array<float, 3>& xi, const std::array<float, 2>& eta, float at_xi,
                                           float at_eta) {
    const auto across = EXTRP2(eta, at_eta);
    if (!across) return std::nullopt;
    const float third = (*across)[1];
    // What the third point leaves is shared by the two in the first row.
    const auto along = EXTRP2({xi[0], xi[2]}, at_xi + third * (xi[0] - xi[1]));
    if (!along) return std::nullopt;
    return std::array{(*along)[0] - third, (*along)[1], third};
}

} // namespace quav
