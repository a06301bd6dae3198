#pragma once
#include "graphics/kernel/state.h"

// Matrices and the modelling transformation, as lines, areas and texts use them.

namespace quav {

Matrix G1MMUL(const Matrix& a, const Matrix& b);
Homogeneous G1PXFM(const Homogeneous& point, const Matrix& matrix);
/// Inverts a matrix in place; false when it is singular.
bool G1MINV(Matrix& matrix);

/// The image of a point under the modelling transformation, not divided by w.
Homogeneous transform(const Homogeneous& point);
/// Window coordinates of a point.
Point divide(const Homogeneous& point);

/// Where a window point lies: 1 left, 2 right, 4 below, 8 above, 16 in front of and 32 behind the window.
int G1OUTC(Point point);
/// The same for a point in user coordinates; 63 when it lies behind the eye.
int G1TPNT(Point point);

} // namespace quav
