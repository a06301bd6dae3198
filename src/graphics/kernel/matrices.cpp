/*
 * Multiplies 4 by 4 matrices, applies them to homogeneous points and inverts them in place. All
 * three routines reach elements through at(), which fixes the storage by columns. Points are
 * column vectors to the right of the matrix, so column 3 holds what is added in proportion to w.
 */
#include "graphics/kernel/transformations.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace quav {

namespace {

constexpr std::size_t at(int row, int column) { // both from 0
    // Row 0 of column 3 is element 12.
    return static_cast<std::size_t>(4 * column + row);
}

} // namespace

// Applying the product to a point has the effect of b first, then a.
Matrix G1MMUL(const Matrix& a, const Matrix& b) {
    Matrix product{};
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j)
            for (int k = 0; k < 4; ++k)
                if (a[at(i, k)] != 0) product[at(i, j)] += a[at(i, k)] * b[at(k, j)];
    return product;
}

Homogeneous G1PXFM(const Homogeneous& point, const Matrix& m) {
    const std::array<float, 4> v = {point.x, point.y, point.z, point.w};
    std::array<float, 4> image{};
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j)
            if (v[static_cast<std::size_t>(j)] != 0)
                image[static_cast<std::size_t>(i)] += m[at(i, j)] * v[static_cast<std::size_t>(j)];
    return {image[0], image[1], image[2], image[3]};
}

// Gauss-Jordan elimination with complete pivoting. Columns and rows are scaled first, so that the smallest pivot
// counts in relation to the matrix.
bool G1MINV(Matrix& m) {
    constexpr float smallest_pivot = 1e-6F;
    std::array<float, 4> column_scale{};
    std::array<float, 4> row_scale{};
    for (int j = 0; j < 4; ++j) {
        float largest = 0;
        for (int i = 0; i < 4; ++i) largest = std::max(largest, std::abs(m[at(i, j)]));
        // A column of zeros keeps scale 1 to avoid dividing by 0; the pivot search fails on it
        // later.
        column_scale[static_cast<std::size_t>(j)] = largest > 0 ? largest : 1;
        for (int i = 0; i < 4; ++i) m[at(i, j)] /= column_scale[static_cast<std::size_t>(j)];
    }
    for (int i = 0; i < 4; ++i) {
        float largest = 0;
        for (int j = 0; j < 4; ++j) largest = std::max(largest, std::abs(m[at(i, j)]));
        row_scale[static_cast<std::size_t>(i)] = largest > 0 && largest < 1 ? largest : 1;
        for (int j = 0; j < 4; ++j) m[at(i, j)] /= row_scale[static_cast<std::size_t>(i)];
    }

    const auto swap_rows = [&](int a, int b) {
        for (int j = 0; j < 4; ++j) std::swap(m[at(a, j)], m[at(b, j)]);
    };
    const auto swap_columns = [&](int a, int b) {
        for (int i = 0; i < 4; ++i) std::swap(m[at(i, a)], m[at(i, b)]);
    };
    // One array serves rows and columns, because each pivot is swapped onto the diagonal and uses
    // up both with the same index.
    std::array<bool, 4> used{};
    std::array<std::pair<int, int>, 4> pivots; // row and column in which each was found
    for (auto& [pivot_row, pivot_column] : pivots) {
        float largest = 0;
        for (int i = 0; i < 4; ++i)
            for (int j = 0; j < 4; ++j)
                if (!used[static_cast<std::size_t>(i)] && !used[static_cast<std::size_t>(j)] &&
                    std::abs(m[at(i, j)]) > largest) {
                    largest = std::abs(m[at(i, j)]);
                    pivot_row = i;
                    pivot_column = j;
                }
        // By now m has been scaled and perhaps partly reduced, so after false the caller must not
        // use it as the old matrix.
        if (!(largest > smallest_pivot)) return false;
        used[static_cast<std::size_t>(pivot_column)] = true;
        if (pivot_row != pivot_column) swap_rows(pivot_row, pivot_column);

        // The inverse grows in the place of the matrix: with 1 put in for a pivot of 4, the
        // division leaves 0.25 there.
        const float pivot = std::exchange(m[at(pivot_column, pivot_column)], 1.0F);
        for (int j = 0; j < 4; ++j) m[at(pivot_column, j)] /= pivot;
        for (int i = 0; i < 4; ++i) {
            if (i == pivot_column) continue;
            // The 0 put in here turns into -factor times the reciprocal of the pivot, the element
            // of the inverse.
            const float factor = std::exchange(m[at(i, pivot_column)], 0.0F);
            for (int j = 0; j < 4; ++j) m[at(i, j)] -= m[at(pivot_column, j)] * factor;
        }
    }
    // Row swaps of the matrix are column swaps of its inverse, undone last first.
    for (auto pivot = pivots.rbegin(); pivot != pivots.rend(); ++pivot)
        if (pivot->first != pivot->second) swap_columns(pivot->first, pivot->second);

    // Rows and columns change roles in the inverse, so column scales divide rows here. A diagonal
    // element 8 was scaled to 1, and its inverse 1 becomes 0.125.
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j)
            m[at(i, j)] /= column_scale[static_cast<std::size_t>(i)] * row_scale[static_cast<std::size_t>(j)];
    return true;
}

} // namespace quav
