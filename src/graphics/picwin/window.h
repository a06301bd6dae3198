#pragma once
#include <string>
#include <string_view>

// Drawing services of the picture window.

namespace quav {

enum BoxStyle : int { raised_frame = 1, sunken_frame, raised_box, sunken_box, flat_box };

/// Draws a box with edges that make it stand out or sink in.
void DRWBOX(float left, float right, float top, float bottom, int style);
/// Sets the letters of the window's texts, in mm.
void TXTSIZ(float size);
/// A text in which the escape character is drawn as it stands.
std::string plain(std::string_view text);
/// Writes such a text at the current point.
void write_plain(std::string_view text);

} // namespace quav
