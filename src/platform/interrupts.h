#pragma once
#include <csignal>

// Ctrl-C at the terminal or in a window of the program, where Shift+Esc does the same after a question. At a prompt it
// answers for the user; during work it is an abort request, which the end-of-command check reports. A second Ctrl-C
// that comes before the first was seen ends the program at once.
//
// A request to end the run (SIGTERM), or the loss of its terminal (SIGHUP), is the end of the input: what works stops
// as after Ctrl-C, and the run then finishes its files.

namespace quav {

/// Ctrl-C and requests to end the run are handled from now on.
void catch_interrupts();

/// Waits until the terminal has a line, and looks after the windows meanwhile; false when Ctrl-C was pressed instead.
bool wait_for_terminal();

enum class Woken { by_window, by_line, by_interrupt };
/// Waits until something has happened in a window or, with `lines` and the run in the foreground of its terminal, a
/// line was typed there. An interrupt is also the answer where nobody is.
Woken wait_for_user(bool lines);

/// Something is being printed on the screen; `stop_printing` ends it as Ctrl-C would, until the end-of-command check.
void printing_on_screen();
void stop_printing();
/// True once after Ctrl-C was pressed during work.
bool take_abort_request();
/// Whether long work should stop where its results so far are whole: Ctrl-C was pressed, or the run is to end. The
/// request stays, for the end of the command to report it. Every thread may ask; the main one alone looks after the
/// windows meanwhile.
bool abort_requested();
/// Whether the run was asked to end: no more input comes.
bool end_requested();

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
