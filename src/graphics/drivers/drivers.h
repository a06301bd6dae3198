#pragma once

namespace quav {

/// Enters the program's output formats in the graphics kernel's table. A start of the program calls it once.
void enter_drivers();

} // namespace quav
