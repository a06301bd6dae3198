#pragma once
#include "services/text/text.h"

#include <array>
#include <string>

// Texts in pictures.

namespace quav {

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
/// Moves the point where a text begins for the same reason. False when the picture does not show the point: then the
/// text is left out, since a part of it could be taken for another one.
bool move_into_picture(TextIn text, std::array<float, 3>& point);

} // namespace quav
