/*
 * Turns the RDPOINTS record of an element into the few corner points from which a result elsewhere
 * in the element can be worked out, and supplies the coefficients for doing so. ELERPT finds the
 * record; read_points then decodes the grid of numbers, picks the corners of the first and last
 * layer with their axes, and takes the grid's coordinates from the RDIELCOR record that is named
 * there. The EXTRP functions read no record: a caller gives them coordinates from the grid and
 * multiplies the coefficients with the values at the corners, in the same order.
 */
#include "femodel/resultpoints.h"

#include "femodel/meshelements.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/layouts.h"
#include "resultfile/records/reading.h"

#include <algorithm>
#include <cstddef>

namespace quav {
namespace {

/// The numbers in a grid of result points; 0 where it has none. Layers run fastest, then rows, then columns.
struct PointNumbers {
    // read_numbers fills these members by position, so their order matters.
    int nz = 0, ny = 0, nx = 0;
    std::vector<int> numbers;
    int behind = 0; ///< position in the record behind the grid

    // With 2 layers and 3 rows, layer 1, row 2, column 1 stands at 1 + 2 * (2 + 3 * 1) = 11.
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
    // The code holds layers, rows and columns in decimal places: 20203 means 2 layers, 2 rows and
    // 3 columns.
    PointNumbers grid{code / 10000, code % 10000 / 100, code % 100, {}, RDPOINTS::grid};
    if (grid.nz < 1 || grid.ny < 1 || grid.nx < 1) return std::nullopt;
    // Each place of the grid takes at least one value, so a grid with more places than the record
    // has values is damage. This is found out before memory is taken for it.
    if (std::int64_t{grid.nz} * grid.ny * grid.nx > record.size()) return std::nullopt;
    grid.numbers.resize(static_cast<std::size_t>(grid.nz * grid.ny * grid.nx));
    for (int layer = 0; layer < grid.nz; ++layer)
        for (int row = 0; row < grid.ny; ++row)
            for (int column = 0; column < grid.nx; ++column) {
                const std::optional<int> number = record.integer(grid.behind);
                if (!number) return std::nullopt;
                grid.numbers[grid.place(layer, row, column)] = *number;
                grid.behind += *number > 0 ? 1 + RDPOINTS::values_behind_number : 1;
            }
    return grid;
}

/// The numbers of the points in a layer's corners, in the order of the element's type.
std::vector<int> corner_numbers(int type, const PointNumbers& grid, int layer) {
    // CRNRPT gets a single layer in which rows run fastest, hence the loop over columns outside.
    std::vector<int> of_layer;
    of_layer.reserve(grid.numbers.size());
    for (int column = 0; column < grid.nx; ++column)
        for (int row = 0; row < grid.ny; ++row) of_layer.push_back(grid.numbers[grid.place(layer, row, column)]);
    if (of_layer.size() == 1) return of_layer;
    std::array<int, 8> corners{};
    int count = 0;
    CRNRPT(type, of_layer, grid.ny, 1, grid.nx, grid.ny, 1, corners, count);
    // The clamp keeps the count within the array. A count of 0 or less gives an empty list, which
    // read_points answers with grid_of_other_form.
    return {corners.begin(), corners.begin() + std::clamp(count, 0, 8)};
}

// Nine values, column by column. Axes that are not unit axes are refused like missing values, and
// either makes the whole set fail.
std::optional<Matrix3> read_axes(const ResultRecord& record, int first) {
    Matrix3 axes{};
    for (int i = 0; i < 9; ++i) {
        const std::optional<double> value = record.real(first + i);
        if (!value) return std::nullopt;
        axes[static_cast<std::size_t>(i)] = static_cast<float>(*value);
    }
    const std::span columns(axes);
    if (!are_unit_axes(columns.first(3), columns.subspan(3, 3), columns.last(3))) return std::nullopt;
    return axes;
}

/// The coordinates of layers, rows and columns.
bool read_coordinates(int reference, const PointNumbers& points, ResultGrid& grid) {
    const std::optional<ResultRecord> record = named_record("RDIELCOR", reference);
    if (!record) return false;
    bool complete = true;
    const auto value = [&](int k) {
        const std::optional<float> read = value_of(*record, k);
        // One missing value makes the answer false for good; the zeros put in its place only let
        // the reading go on.
        complete = complete && read;
        return read.value_or(0);
    };
    // The three runs of coordinates follow each other. With 2 layers, 3 rows and 3 columns they
    // begin 0, 2 and 5 values behind the first, and the middle column is at 5 + 3 / 2 = 6.
    const int layers = RDIELCOR::coordinates;
    const int rows = layers + points.nz;
    const int columns = rows + points.ny;
    grid.zeta = {value(layers), value(rows - 1)};
    grid.eta = {value(rows), value(columns - 1)};
    // Depends on grid.count, which read_points must have set: only three corners need the middle
    // column.
    grid.xi = {value(columns), grid.count == 3 ? value(columns + points.nx / 2) : 0, value(columns + points.nx - 1)};
    return complete;
}

/// Takes the points out of their record, which may be damaged.
ResultGridStatus read_points(const ResultRecord& record, ResultGrid& grid) {
    const std::optional<int> coordinates = record.integer(RDPOINTS::coordinates);
    const std::optional<int> type = record.integer(RDPOINTS::type);
    const std::optional<int> count = record.count(RDPOINTS::point_count);
    const std::optional<int> code = record.integer(RDPOINTS::grid_code);
    const std::optional<int> matrices = record.integer(RDPOINTS::matrices);
    if (!coordinates || !type || !count || *count < 1 || !code || !matrices) return grid_failed;
    // There may be no matrix, one for all points or one for each point.
    if (*matrices != 0 && *matrices != 1 && *matrices != *count) return grid_failed;
    const std::optional<PointNumbers> points = read_numbers(record, *code);
    if (!points) return grid_failed;

    grid.layers = points->nz;
    grid.points = points->in_a_layer();
    // Each grid place takes one value and each point three more: 2 layers of 2 by 3 with 6 points
    // take 12 + 18 = 30 values before the first matrix.
    const int first_matrix =
        RDPOINTS::grid + points->nz * points->ny * points->nx + RDPOINTS::values_behind_number * *count;
    // Without matrices the axes of the superelement hold. The variable outlives the loops so that
    // a single matrix, read at the first corner, serves the others as well.
    std::optional<Matrix3> axes = Matrix3{1, 0, 0, 0, 1, 0, 0, 0, 1};
    std::size_t place = 0;
    for (const int layer : {0, points->nz - 1}) {
        const std::vector<int> corners = corner_numbers(*type, *points, layer);
        if (corners.empty() || corners.size() > ResultGrid::most) return grid_of_other_form;
        for (const int corner : corners) {
            // Numbers run on through the layers: with 9 points in each of two, the last layer has
            // corners 10, 12, 16 and 18. So they are compared with the count of the whole record.
            // A corner without a point has 0 and fails.
            if (corner < 1 || corner > *count) return grid_failed;
            if (*matrices > 1) axes = read_axes(record, first_matrix + 9 * (corner - 1));
            if (*matrices == 1 && place == 0) axes = read_axes(record, first_matrix); // of all points
            if (!axes) return grid_failed;
            grid.axes[place++] = *axes;
        }
        if (layer == 0) {
            // Only the first layer's numbers are kept, as those count within a layer; the last
            // layer's serve to find its axes.
            grid.count = corners.size();
            std::ranges::copy(corners, grid.corners.begin());
        }
        // With one layer, first and last are the same, and its axes would be entered twice.
        if (points->nz == 1) break;
    }
    return read_coordinates(*coordinates, *points, grid) ? grid_read : grid_failed;
}

} // namespace

// The grid may be partly filled after a failure, so it counts only with grid_read. A missing
// record ends the count of sets and is no failure; only a damaged one is handed to
// incomplete_record, not one of another form.
void ELERPT(int element, int set, ResultGrid& grid, int& status) {
    grid = {};
    ResultRecord record;
    GRES73("RDPOINTS", {set, element}, record, status);
    if (status == record_outside || status == record_none) {
        status = grid_no_further_set;
    } else if (!has_record(status)) {
        status = grid_failed;
    } else {
        status = read_points(record, grid);
        if (status == grid_failed) incomplete_record(record);
    }
}

// The two coefficients add up to 1, and outside the points one of them is negative: for points at
// -0.5 and 0.7, the place 1 gives -0.25 and 1.25.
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
    // xi runs fastest: both points of the first row, then both of the last.
    return std::array{x1 * y1, x2 * y1, x1 * y2, x2 * y2};
}

std::optional<std::array<float, 3>> EXTRP3(const std::array<float, 3>& xi, const std::array<float, 2>& eta, float at_xi,
                                           float at_eta) {
    const auto across = EXTRP2(eta, at_eta);
    if (!across) return std::nullopt;
    // Only the third point lies in the last row, so eta alone settles its coefficient.
    const float third = (*across)[1];
    // What the third point leaves is shared by the two in the first row.
    const auto along = EXTRP2({xi[0], xi[2]}, at_xi + third * (xi[0] - xi[1]));
    if (!along) return std::nullopt;
    // At the third point itself, with xi of -0.5, 0 and 0.6, third is 1 and the shifted place is 0
    // + 1 * (-0.5 - 0) = -0.5. EXTRP2 gives 1 and 0 there, and the result is 0, 0, 1.
    return std::array{(*along)[0] - third, (*along)[1], third};
}

} // namespace quav
