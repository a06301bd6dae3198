#pragma once
#include "services/text/text.h"

namespace quav {

/// Paints a text in letters seven lines high; `width` is the number of columns used.
void BLKLET(TextIn text, char drawing_character, TextsOut lines, int& width, int line_length);

} // namespace quav
