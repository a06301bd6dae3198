#pragma once
#include <array>

namespace quav {

/// The place of the picture in NDC: x min, x max, y min, y max.
std::array<float, 4>& picture_box();

enum class PictureKind { sketch, model };

/// Begins a picture on the display or, for PLOT, on the hard copy: a clean page, the view of the model, and a segment
/// with frame, title and, for the model, its axes. The caller draws its own segment behind it.
void NEWPIC(PictureKind kind);

/// Whether the display is open and its last picture was one of the model.
bool display_shows_model();

/// How much larger than usual the user wants the texts.
float font_factor();

/// Moves (code 0) or draws to a point given in NDC (mode 1) or in parts of the picture's width and height (mode 2).
void MOVPIC(int mode, float x, float y, int code);

} // namespace quav
