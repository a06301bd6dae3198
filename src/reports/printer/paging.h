#pragma once
#include "services/text/text.h"

// How the table printer fills pages and screens.

namespace quav {

/// Makes room for lines; in a print file, the first ones after an activation begin a page. 0 lines always begin one.
/// @param heads  column heads: 0: none, 1: on a new page, 2: here in any case
/// @return false when nothing is to be written
bool make_room(int lines, int heads);
/// Free lines that have no room begin the next page, but only together with what follows them: no page holds headings
/// and nothing else.
/// @return true when they wait for that
bool wait_at_page_end(int lines, int heads);
/// Writes a line on the current page or screen.
void write_page_line(TextIn line);

} // namespace quav
