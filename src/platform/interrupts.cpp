#include "platform/interrupts.h"

#include "platform/desktop.h"

#include <array>
#include <atomic>
#include <cerrno>
#include <chrono>
#include <fcntl.h>
#include <optional>
#include <poll.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace quav {

namespace {

// Signals set them, on whichever thread, and all threads read them.
std::atomic<bool> waiting = false;
std::atomic<bool> pressed_at_prompt = false;
std::atomic<bool> requested = false;
std::atomic<bool> ending = false;
static_assert(std::atomic<bool>::is_always_lock_free);
bool printing = false;
const std::thread::id main_thread = std::this_thread::get_id();

void on_interrupt(int) {
    if (waiting) {
        pressed_at_prompt = true;
        return;
    }
    // The database file holds the state after the last command, so nothing has to be finished.
    if (requested.exchange(true)) _exit(1);
}

/// Standard input ends here, also for a read that waits for it and is then taken up again.
void on_end_request(int) {
    const int error = errno;
    ending = true;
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
    pthread_sigmask(SIG_BLOCK, &signals, &before);
    // Pressed after the last check for an abort request, it was meant for this prompt.
    pressed_at_prompt = requested.exchange(false);
    waiting = true;
    std::optional<Woken> woken;
    while (!woken) {
        if (stopped_in_window()) pressed_at_prompt = true;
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
    waiting = false;
    pthread_sigmask(SIG_SETMASK, &before, nullptr);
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
    sigset_t signals;
    sigemptyset(&signals);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP, SIGQUIT}) sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, &before_);
}

Uninterrupted::~Uninterrupted() {
    pthread_sigmask(SIG_SETMASK, &before_, nullptr);
}

void printing_on_screen() {
    printing = true;
}

void stop_printing() {
    if (std::exchange(printing, false)) (waiting ? pressed_at_prompt : requested) = true;
}

bool take_abort_request() {
    // The windows first: both signals and the "Stop" button may make the request while they are looked after.
    const bool in_window = stopped_in_window() || desktop().input.take_interrupt();
    printing = false;
    return requested.exchange(false) || in_window;
}

bool abort_requested() {
    if (std::this_thread::get_id() == main_thread && stopped_in_window_now()) requested = true;
    return requested || ending;
}

bool end_requested() {
    sigset_t held_back;
    sigemptyset(&held_back);
    sigpending(&held_back);
    return ending || sigismember(&held_back, SIGTERM) == 1 || sigismember(&held_back, SIGHUP) == 1;
}

} // namespace quav
