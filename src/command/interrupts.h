#pragma once
#include <csignal>

// Ctrl-C. At a prompt it answers for the user; during work it is an abort request, which the end-of-command check
// reports. A second one that comes before the first was seen ends the program at once.

namespace quav {

/// Ctrl-C is handled from now on.
void catch_interrupts();

/// Waits until the terminal has a line; false when Ctrl-C was pressed instead.
bool wait_for_terminal();

/// True once after Ctrl-C was pressed during work.
bool take_abort_request();

/// While it lives, no signal ends the run: what was begun is done whole.
class Uninterrupted {
public:
    Uninterrupted();
    Uninterrupted(const Uninterrupted&) = delete;
    Uninterrupted& operator=(const Uninterrupted&) = delete;
    ~Uninterrupted();

private:
    sigset_t before_;
};

} // namespace quav
