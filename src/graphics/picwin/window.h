#pragma once

// Drawing services of the picture window.

namespace quav {

enum BoxStyle : int { raised_frame = 1, sunken_frame, raised_box, sunken_box, flat_box };

/// Draws a box with edges that make it stand out or sink in.
void DRWBOX(float left, float right, float top, float bottom, int style);
/// Sets the letters of the window's texts, in mm.
void TXTSIZ(float size);

} // namespace quav
