/*
 * Computes with vectors and small dense matrices that live in the caller's arrays, stored by
 * columns and indexed from 1. Most routines first pass their spans with the needed count and a
 * routine name to counted, and the float and double entry points share templates. Linear systems
 * are solved in steps: MATLUD factors a matrix in place and notes the pivot rows, MATLUS needs
 * both results for a right side, and MATINV runs them to build an inverse column by column.
 * Nothing is kept between calls; status values go out by reference.
 */
#include "services/math/vectors.h"

#include "services/output/fatal.h"
#include "services/text/counted.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>
#include <utility>

namespace quav {

namespace {

// A negative size counts as 0. The product is formed in ptrdiff_t, so where that has 64 bits 50000
// by 50000 gives 2500000000 instead of overflowing int.
constexpr std::ptrdiff_t size_of_matrix(int n, int m) {
    return static_cast<std::ptrdiff_t>(std::max(n, 0)) * std::max(m, 0);
}

/// A matrix of n rows in somebody's array, with rows and columns counted from 1.
template <typename T>
class Matrix {
public:
    // The extent is settled once, here; operator() tests no index, so loops must stay within 1..n
    // and 1..m.
    Matrix(std::span<T> array, int n, int m, const char* routine)
        : elements_(counted(array, size_of_matrix(n, m), routine)), rows_(n) {}
    // With 4 rows, element (2, 3) is at offset (3 - 1) * 4 + 1 = 9. The result can be written even
    // through a const Matrix, since only the view is const.
    T& operator()(int i, int j) const {
        return elements_[static_cast<std::size_t>(j - 1) * static_cast<std::size_t>(rows_) +
                         static_cast<std::size_t>(i - 1)];
    }

private:
    // Borrowed from the caller, so the array must outlive the matrix.
    std::span<T> elements_;
    int rows_;
};

/// A vector with elements counted from 1.
template <typename T>
class Vector {
public:
    Vector(std::span<T> array, int n, const char* routine) : elements_(counted(array, n, routine)) {}
    T& operator()(int i) const { return elements_[static_cast<std::size_t>(i - 1)]; }

private:
    std::span<T> elements_;
};

// The product must not share an array with a factor: c(1, 1) is stored before a(1, 1) is read
// again for c(1, 2). With k = 0 the sums stay 0 and the product is filled with zeros.
template <typename T>
void multiply(std::span<const T> left, std::span<const T> right, std::span<T> product, int n, int k, int m) {
    const Matrix a(left, n, k, "MATPRD");
    const Matrix b(right, k, m, "MATPRD");
    const Matrix c(product, n, m, "MATPRD");
    for (int i = 1; i <= n; ++i) {
        for (int j = 1; j <= m; ++j) {
            T sum = 0;
            for (int l = 1; l <= k; ++l) sum += a(i, l) * b(l, j);
            c(i, j) = sum;
        }
    }
}

template <typename T>
void cross(std::span<const T> left, std::span<const T> right, std::span<T> product) {
    const Vector a(left, 3, "VCROSS");
    const Vector b(right, 3, "VCROSS");
    const Vector c(product, 3, "VCROSS");
    // All three components are computed before one is stored, because the product may be a or b
    // and z still needs the old a(1) and a(2).
    const T x = a(2) * b(3) - a(3) * b(2);
    const T y = a(3) * b(1) - a(1) * b(3);
    const T z = a(1) * b(2) - a(2) * b(1);
    c(1) = x;
    c(2) = y;
    c(3) = z;
}

template <typename T>
T dot(std::span<const T> a, std::span<const T> b, int n) {
    const auto first = counted(a, n, "VDOT");
    return std::inner_product(first.begin(), first.end(), counted(b, n, "VDOT").begin(), T(0));
}

// The length is taken before w is written, which lets w be v. A float vector as short as (1e-30,
// 0, 0) comes back unchanged, since its square underflows to 0.
template <typename T>
void normalise(std::span<const T> v, int n, std::span<T> w) {
    const T length = std::sqrt(dot(v, v, n));
    const auto from = counted(v, n, "VNORM");
    std::transform(from.begin(), from.end(), counted(w, n, "VNORM").begin(),
                   [&](T element) { return length > 0 ? element / length : element; });
}

} // namespace

void MATIDN(std::span<float> a, int n, int m) {
    const Matrix unit(a, n, m, "MATIDN");
    for (int j = 1; j <= m; ++j)
        for (int i = 1; i <= n; ++i) unit(i, j) = i == j ? 1.0F : 0.0F;
}

void MATPRD(std::span<const float> a, std::span<const float> b, std::span<float> c, int n, int k, int m) {
    multiply(a, b, c, n, k, m);
}

void DMATPR(std::span<const double> a, std::span<const double> b, std::span<double> c, int n, int k, int m) {
    multiply(a, b, c, n, k, m);
}

void MATCPY(std::span<const float> a, std::span<float> b, int n, int m) {
    const auto from = counted(a, size_of_matrix(n, m), "MATCPY");
    std::copy(from.begin(), from.end(), counted(b, size_of_matrix(n, m), "MATCPY").begin());
}

void MATTRN(std::span<float> a, int n) {
    const Matrix square(a, n, n, "MATTRN");
    // Only pairs above the diagonal are visited; going over the whole square would swap each pair
    // back.
    for (int j = 2; j <= n; ++j)
        for (int i = 1; i < j; ++i) std::swap(square(i, j), square(j, i));
}

// Rows are never moved: ipiv gives their order and each access goes through it. Afterwards the
// pivots and the upper factor stand at columns i and beyond of row ipiv(i), the multipliers in the
// columns before.
void MATLUD(std::span<float> matrix, std::span<int> pivots, int n, int& status) {
    status = matrix_no_order;
    if (n < 1) return;
    const Matrix a(matrix, n, n, "MATLUD");
    const Vector ipiv(pivots, n, "MATLUD");
    for (int k = 1; k <= n; ++k) ipiv(k) = k;
    // Set in advance, so that the early return at a zero pivot reports it; the matrix is then left
    // partly factored.
    status = matrix_singular;
    for (int i = 1; i <= n; ++i) {
        int largest = i;
        // Taking the largest element keeps the multipliers at a magnitude of at most 1. The strict
        // comparison keeps the earlier row when two are equal.
        for (int k = i + 1; k <= n; ++k)
            if (std::abs(a(ipiv(k), i)) > std::abs(a(ipiv(largest), i))) largest = k;
        std::swap(ipiv(i), ipiv(largest));
        const float p = a(ipiv(i), i);
        if (p == 0) return;
        for (int k = i + 1; k <= n; ++k) {
            const int r = ipiv(k);
            const float t = a(r, i) / p;
            // The eliminated element would be 0, so its place keeps the multiplier, which MATLUS
            // needs for its forward pass.
            a(r, i) = t;
            for (int c = i + 1; c <= n; ++c) a(r, c) -= a(ipiv(i), c) * t;
        }
    }
    status = matrix_ok;
}

void MATLUS(std::span<const float> matrix, std::span<const int> pivots, int n, std::span<float> solution,
            std::span<const float> right_side, int& status) {
    status = matrix_no_order;
    if (n < 1) return;
    const Matrix a(matrix, n, n, "MATLUS");
    const Vector ipiv(pivots, n, "MATLUS");
    const Vector x(solution, n, "MATLUS");
    const Vector b(right_side, n, "MATLUS");
    // Forward pass with the multipliers. Their factor has ones on its diagonal, which is why
    // nothing is divided here.
    for (int i = 1; i <= n; ++i) {
        float sum = 0;
        for (int j = 1; j < i; ++j) sum += x(ipiv(j)) * a(ipiv(i), j);
        x(ipiv(i)) = b(ipiv(i)) - sum;
    }
    // Backward pass from the last unknown, as component d needs those after it. If a zero pivot
    // ends it, the solution holds intermediate values.
    for (int d = n; d >= 1; --d) {
        float sum = 0;
        for (int c = d + 1; c <= n; ++c) sum += x(ipiv(c)) * a(ipiv(d), c);
        status = matrix_singular;
        if (a(ipiv(d), d) == 0) return;
        x(ipiv(d)) = (x(ipiv(d)) - sum) / a(ipiv(d), d);
    }
    status = matrix_ok;
}

void MATINV(std::span<const float> a, int n, std::span<float> ainv, std::span<float> work, std::span<int> ipiv,
            int& status) {
    status = matrix_no_order;
    if (n < 1) return;
    const auto order = static_cast<std::size_t>(n);
    const auto area = counted(work, size_of_matrix(n, n + 2), "MATINV");
    // For n = 3 the 15 reals are split into 9 for the factors, 3 for a solution and 3 for a right
    // side.
    const auto factors = area.first(order * order);
    const auto solution = area.subspan(order * order, order);
    const auto right_side = area.last(order);
    const Matrix inverse(ainv, n, n, "MATINV");
    const Vector pivot(ipiv, n, "MATINV");
    MATCPY(a, factors, n, n);
    MATLUD(factors, ipiv, n, status);
    for (int e = 1; e <= n; ++e) {
        // In the first round this catches a failed factorisation before ainv is touched. Later
        // rounds find the same nonzero pivots.
        if (status != matrix_ok) return;
        std::fill(right_side.begin(), right_side.end(), 0.0F);
        right_side[static_cast<std::size_t>(e - 1)] = 1;
        MATLUS(factors, ipiv, n, solution, right_side, status);
        // Component i stands at pivot(i), so copying also restores the natural order.
        for (int i = 1; i <= n; ++i) inverse(i, e) = solution[static_cast<std::size_t>(pivot(i) - 1)];
    }
}

void VCROSS(std::span<const float> a, std::span<const float> b, std::span<float> c) {
    cross(a, b, c);
}

void DCROSS(std::span<const double> a, std::span<const double> b, std::span<double> c) {
    cross(a, b, c);
}

void VNORM(std::span<const float> v, int n, std::span<float> w) {
    normalise(v, n, w);
}

void DNORM(std::span<const double> v, int n, std::span<double> w) {
    normalise(v, n, w);
}

void VDOT(std::span<const float> a, std::span<const float> b, int n, float& s) {
    s = dot(a, b, n);
}

void VDOTD(std::span<const double> a, std::span<const double> b, int n, double& s) {
    s = dot(a, b, n);
}

float VDIST(int n, std::span<const float> a, std::span<const float> b) {
    const auto first = counted(a, n, "VDIST");
    const float squares = std::transform_reduce(first.begin(), first.end(), counted(b, n, "VDIST").begin(), 0.0F,
                                                std::plus<>(), [](float x, float y) { return (x - y) * (x - y); });
    return std::sqrt(squares);
}

// Points (2, 1) and (4, 5) give SLOPE = -4 / -2 = 2 and CONST = (5 * 2 - 1 * 4) / -2 = -3.
void LINFIT(float Y1, float Y2, float X1, float X2, float& SLOPE, float& CONST) {
    if (std::abs(X1 - X2) > 1e-25F) {
        SLOPE = (Y1 - Y2) / (X1 - X2);
        CONST = (Y2 * X1 - Y1 * X2) / (X1 - X2);
    } else {
        SLOPE = 0;
        CONST = (Y1 + Y2) / 2;
    }
}

int INTPOS(int IVAL, int N, std::span<const int> LIST) {
    // N is held between 0 and the size of the list, so a count that is too large searches just
    // what exists.
    const auto searched = LIST.first(std::min(LIST.size(), static_cast<std::size_t>(std::max(N, 0))));
    const auto found = std::find(searched.begin(), searched.end(), IVAL);
    return found == searched.end() ? 0 : static_cast<int>(found - searched.begin()) + 1;
}

float MACHCN(int index) {
    // The checks compare with exactly these values; some lie a step beside the true constant.
    constexpr float constants[] = {0x1.000002p-126F, 0x1p127F, 0x1p-24F, 0x1p-23F, 0.30102995F};
    // The lookup below relies on MSGSYS not returning.
    if (index < 1 || index > 5) MSGSYS("MACHCN");
    return constants[index - 1];
}

float UNITYF() {
    return 1;
}

} // namespace quav
