#pragma once
#include <csignal>

namespace quav {

/// Waits until standard input has a line; meanwhile windows are looked after, but take no input. False when a signal
/// came instead, of those that `blocked` leaves out.
bool wait_for_line(const sigset_t& blocked);

/// Waits until something has happened in a window. False when Ctrl-C was pressed instead, or when nobody is there.
bool wait_for_user();

} // namespace quav
