#include "command/interrupts.h"

#include "platform/waiting.h"

#include <cerrno>
#include <fcntl.h>
#include <initializer_list>
#include <unistd.h>

namespace quav {

namespace {

volatile std::sig_atomic_t waiting = 0;
volatile std::sig_atomic_t pressed_at_prompt = 0;
volatile std::sig_atomic_t requested = 0;
volatile std::sig_atomic_t ending = 0;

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
    if (former.sa_handler != SIG_IGN) sigaction(SIGHUP, &action, nullptr); // else it was started to outlive its terminal
}

bool wait_for_terminal() {
    // The signal is let in only while waiting, so that none slips through between the test and the wait.
    sigset_t interrupt;
    sigset_t before;
    sigemptyset(&interrupt);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) sigaddset(&interrupt, signal);
    sigprocmask(SIG_BLOCK, &interrupt, &before);
    // Pressed after the last check for an abort request, it was meant for this prompt.
    pressed_at_prompt = requested;
    requested = 0;
    waiting = 1;
    while (!pressed_at_prompt && !ending && !wait_for_line(before)) {
    }
    waiting = 0;
    sigprocmask(SIG_SETMASK, &before, nullptr);
    return !pressed_at_prompt;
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

bool take_abort_request() {
    const bool was_requested = requested != 0;
    requested = 0;
    return was_requested;
}

bool abort_requested() {
    return requested != 0 || ending != 0;
}

bool end_requested() {
    return ending != 0;
}

} // namespace quav
