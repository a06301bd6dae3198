#pragma once

namespace quav {

/// Waits until something has happened in a window. False when Ctrl-C was pressed instead.
bool wait_for_user();

} // namespace quav
