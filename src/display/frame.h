#pragma once
#include "services/text/text.h"

#include <array>
#include <string>

namespace quav {

/// The place of the picture in NDC: x min, x max, y min, y max.
std::array<float, 4>& picture_box();

/// Begins a picture on the display or, for PLOT, on the hard copy: a clean page, the view of the model, and a segment
/// with frame, title and, with kind 3, the model's axes. The caller draws its own segment behind it.
void NEWPIC(int kind);

/// Writes a text at the current point, upright and in its own size however the model is turned. "*N" begins a line.
void PLTTXT(TextIn text);
/// A name or value as part of such a text, its asterisks included.
std::string as_written(TextIn text);

/// A place in parts of the picture's width and height.
struct PicturePlace {
    float x = 0;
    float y = 0;
    bool operator==(const PicturePlace&) const = default;
};
/// Where a text begins so that the picture's edges do not cut it: at the wanted place, or as near as it fits.
PicturePlace place_for_text(TextIn text, PicturePlace wanted);

/// Moves (code 0) or draws to a point given in NDC (mode 1) or in parts of the picture's width and height (mode 2).
void MOVPIC(int mode, float x, float y, int code);

} // namespace quav
