#pragma once
#include "services/text/text.h"

namespace quav {

/// The steps of a picture of capacity models.
enum ModelPicture { begin_picture = 1, draw_model = 2, end_picture = 3 };

/// Draws capacity models: begins the picture, draws a record if it is selected, or ends the picture.
/// @param value   a second line under the model's name; none when it has no characters
/// @param status  -1: another mode
void PLOBCM(int mode, int record, TextIn value, int& status);

} // namespace quav
