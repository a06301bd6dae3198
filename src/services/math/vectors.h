#pragma once
#include "services/text/counted.h"

#include <algorithm>
#include <span>

// Vectors and small dense matrices. A matrix of n rows stands column by column: element (i, j) is number
// (j - 1) * n + i. Inputs and outputs may be the same array only where it is said.

namespace quav {

/// v(1..n) = value, for integers and reals alike.
template <typename Array, typename T>
void VECFIL(int n, const T& value, Array&& v) {
    const auto elements = counted(std::span(v), n, "VECFIL");
    std::fill(elements.begin(), elements.end(), value);
}
template <typename Array, typename T>
void VECFL2(int n, const T& value, Array&& v) {
    VECFIL(n, value, v);
}

/// Ones on the diagonal of an n by m matrix, zeros elsewhere.
void MATIDN(std::span<float> a, int n, int m);
/// c = a b, for a of n by k and b of k by m.
void MATPRD(std::span<const float> a, std::span<const float> b, std::span<float> c, int n, int k, int m);
void DMATPR(std::span<const double> a, std::span<const double> b, std::span<double> c, int n, int k, int m);
void MATCPY(std::span<const float> a, std::span<float> b, int n, int m);
/// Transposes a square matrix in place.
void MATTRN(std::span<float> a, int n);

enum MatrixStatus { matrix_ok = 0, matrix_no_order = -1, matrix_singular = -2 };
/// LU decomposition in place with row pivoting; row ipiv(k) is the k-th pivot row.
void MATLUD(std::span<float> a, std::span<int> ipiv, int n, int& status);
/// Solves a x = b with the factors of `MATLUD`. Component d of the solution stands in x(ipiv(d)).
void MATLUS(std::span<const float> a, std::span<const int> ipiv, int n, std::span<float> x, std::span<const float> b,
            int& status);
/// ainv = inverse of a; left as it was when a is singular.
/// @param work  n by n + 2 reals
void MATINV(std::span<const float> a, int n, std::span<float> ainv, std::span<float> work, std::span<int> ipiv,
            int& status);

/// c = a x b; c may be a or b.
void VCROSS(std::span<const float> a, std::span<const float> b, std::span<float> c);
void DCROSS(std::span<const double> a, std::span<const double> b, std::span<double> c);
/// w = v divided by its length, or v when that is 0; w may be v.
void VNORM(std::span<const float> v, int n, std::span<float> w);
void DNORM(std::span<const double> v, int n, std::span<double> w);
void VDOT(std::span<const float> a, std::span<const float> b, int n, float& s);
void VDOTD(std::span<const double> a, std::span<const double> b, int n, double& s);
/// Distance of two points.
float VDIST(int n, std::span<const float> a, std::span<const float> b);

/// The line y = SLOPE x + CONST through two points; level at their mean when they stand above each other.
void LINFIT(float Y1, float Y2, float X1, float X2, float& SLOPE, float& CONST);
/// First position of a value in a list of N; 0: none.
int INTPOS(int IVAL, int N, std::span<const int> LIST);

/// Machine constants of single precision: 1 smallest magnitude, 2 largest, 3 smallest and 4 largest relative spacing,
/// 5 base-10 logarithm of 2.
float MACHCN(int index);
/// 1.0
float UNITYF();

} // namespace quav
