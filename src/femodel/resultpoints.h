#pragma once
#include <array>
#include <cstddef>
#include <optional>

// Results of an element are known at its result points, which stand in a grid of layers, rows (eta) and columns (xi).
// Those in the grid's corners tell the value at every other place of the element.

namespace quav {

using Matrix3 = std::array<float, 9>; // column by column

/// The corner points of one set of result points. Edges of the grid that are as wide as one point have one corner.
struct ResultGrid {
    static constexpr std::size_t most = 4;
    int layers = 0;
    int points = 0;                  ///< in each layer
    std::size_t count = 0;           ///< of corners
    std::array<int, most> corners{}; ///< numbers within a layer, from 1
    std::array<float, 2> zeta{};     ///< of the first and the last layer
    std::array<float, 2> eta{};      ///< of the first and the last row
    std::array<float, 3> xi{};       ///< of the first, the middle and the last column; the middle one for triangles
    std::array<Matrix3, 2 * most> axes{}; ///< of the first layer's corners, then of the last one's when there are more
                                          ///< layers: the axes of the results, in those of the superelement
    std::size_t axes_count() const { return layers > 1 ? 2 * count : count; }
};

enum ResultGridStatus {
    grid_read = 0,
    grid_no_further_set = 1,
    grid_failed = -1,
    grid_of_other_form = -2 ///< of an element whose corners are not known, or more than four
};
/// Reads a set of result points of an element in the selected superelement; sets count from 1.
void ELERPT(int element, int set, ResultGrid& grid, int& status);

/// The coefficients by which the values in a grid's corners count at a place: in a line of two points, in a
/// quadrilateral, and in a triangle with its third point in the last row. None when corners coincide.
std::optional<std::array<float, 2>> EXTRP2(const std::array<float, 2>& xi, float at_xi);
std::optional<std::array<float, 4>> EXTRP4(const std::array<float, 2>& xi, const std::array<float, 2>& eta, float at_xi,
                                           float at_eta);
std::optional<std::array<float, 3>> EXTRP3(const std::array<float, 3>& xi, const std::array<float, 2>& eta, float at_xi,
                                           float at_eta);

} // namespace quav
