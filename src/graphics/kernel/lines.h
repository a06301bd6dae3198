#pragma once
#include "graphics/kernel/state.h"

// The line core that lines, areas and texts share. Line code 0 moves, 1 to 255 draw.

namespace quav {

/// What a point is to the line core. The last two tell the device where a text that it draws itself lies.
enum class PointKind { absolute, relative, base_line_end, up_point };

/// Moves or draws to a point in user coordinates; a relative one is a vector (w = 0) from the current point.
void G1LINE(const Homogeneous& point, int code, PointKind kind);
/// Moves or draws by a vector in the plane; the user's current point stays.
void G1VECT(float dx, float dy, int code, PointKind kind);
/// The same, and the user's current point goes along.
void G1PLOT(float dx, float dy, int code, PointKind kind);

/// Tells the device the line code unless it has it.
void use_line_code(int code);

} // namespace quav
