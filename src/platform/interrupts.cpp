#include "platform/interrupts.h"

#include "platform/desktop.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <initializer_list>
#include <optional>
#include <poll.h>
#include <unistd.h>
#include <utility>

namespace quav {

namespace {

volatile std::sig_atomic_t waiting = 0;
volatile std::sig_atomic_t pressed_at_prompt = 0;
volatile std::sig_atomic_t requested = 0;
volatile std::sig_atomic_t ending = 0;
bool printing = false;

void on_interrupt(int) {
    if (waiting) {
        pressed_at_prompt = 1;
        return;
    }
    // The database file holds the state after the last command, so nothing has to be finished.
    if (requested) _exit(1);
    requested = 1;
}

/// Standard input ends here, also for a read that waits for it and is then taken up again.
void on_end_request(int) {
    const int error = errno;
    ending = 1;
    const int nothing = open("/dev/null", O_RDONLY | O_CLOEXEC);
    dup2(nothing, STDIN_FILENO);
    close(nothing);
    errno = error;
}

/// Takes in what happened in the windows. True when the user pressed Shift+Esc there and means it.
bool stopped_in_window() {
    desktop().handle_events();
    return std::exchange(desktop().abort_key, false) &&
           desktop().ask_yes_or_no("Abort command", "Enter YES to abort command, NO to continue");
}

/// That, or Ctrl-C in a window, during work, which asks often.
bool stopped_in_window_now() {
    using namespace std::chrono;
    constexpr milliseconds pause(50);
    static steady_clock::time_point last;
    const auto now = steady_clock::now();
    if (now - last < pause) return false;
    last = now;
    return stopped_in_window() || desktop().input.take_interrupt();
}

bool terminal_is_ours() {
    return isatty(STDIN_FILENO) == 1 && tcgetpgrp(STDIN_FILENO) == getpgrp();
}

Woken wait(int terminal, bool windows_count) {
    // The signals are let in only while waiting, so that none slips through between the test and the wait.
    sigset_t signals;
    sigset_t before;
    sigemptyset(&signals);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&signals, signal);
    sigprocmask(SIG_BLOCK, &signals, &before);
    // Pressed after the last check for an abort request, it was meant for this prompt.
    pressed_at_prompt = requested;
    requested = 0;
    waiting = 1;
    std::optional<Woken> woken;
    while (!woken) {
        if (stopped_in_window()) pressed_at_prompt = 1;
        if (!windows_count) desktop().input.clear(); // what was typed and clicked there is for nobody
        const int windows = desktop().connection();
        if (ending)
            woken = Woken::by_line; // the last one
        else if (pressed_at_prompt)
            woken = Woken::by_interrupt;
        else if (windows_count && !desktop().input.empty())
            woken = Woken::by_window;
        else if (windows_count && windows < 0)
            woken = desktop().goes_on() ? Woken::by_window : Woken::by_interrupt;
        if (woken) break;
        std::array<pollfd, 2> sources = {{{terminal, POLLIN, 0}, {windows, POLLIN, 0}}};
        // The library of the windows has clocks of its own, for a button that is held down.
        constexpr timespec tick = {0, 100'000'000};
        if (ppoll(sources.data(), sources.size(), windows < 0 ? nullptr : &tick, &before) <= 0) continue;
        if (sources[0].revents != 0)
            woken = Woken::by_line;
        else if (windows_count)
            woken = Woken::by_window;
    }
    waiting = 0;
    sigprocmask(SIG_SETMASK, &before, nullptr);
    return *woken;
}

} // namespace

void catch_interrupts() {
    struct sigaction action {};
    action.sa_handler = on_interrupt;
    action.sa_flags = SA_RESTART;
    sigemptyset(&action.sa_mask);
    sigaction(SIGINT, &action, nullptr);
    action.sa_handler = on_end_request;
    sigaction(SIGTERM, &action, nullptr);
    struct sigaction former {};
    sigaction(SIGHUP, nullptr, &former);
    if (former.sa_handler != SIG_IGN)
        sigaction(SIGHUP, &action, nullptr); // else it was started to outlive its terminal
}

bool wait_for_terminal() {
    return wait(STDIN_FILENO, false) == Woken::by_line;
}

Woken wait_for_user(bool lines) {
    return wait(lines && terminal_is_ours() ? STDIN_FILENO : -1, true);
}

Uninterrupted::Uninterrupted() {
    sigset_t ending;
    sigemptyset(&ending);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP, SIGQUIT}) sigaddset(&ending, signal);
    sigprocmask(SIG_BLOCK, &ending, &before_);
}

Uninterrupted::~Uninterrupted() {
    sigprocmask(SIG_SETMASK, &before_, nullptr);
}

void printing_on_screen() {
    printing = true;
}

void stop_printing() {
    if (std::exchange(printing, false)) (waiting ? pressed_at_prompt : requested) = 1;
}

bool take_abort_request() {
    printing = false;
    const bool was_requested = requested != 0 || stopped_in_window() || desktop().input.take_interrupt();
    requested = 0;
    return was_requested;
}

bool abort_requested() {
    if (stopped_in_window_now()) requested = 1;
    return requested != 0 || ending != 0;
}

bool end_requested() {
    sigset_t held_back;
    sigemptyset(&held_back);
    sigpending(&held_back);
    return ending != 0 || sigismember(&held_back, SIGTERM) == 1 || sigismember(&held_back, SIGHUP) == 1;
}

} // namespace quav
