/*
 * Sleeps in the system's poll calls until standard input or the desktop's connection has something
 * to tell.
 */
#include "platform/waiting.h"

#include "platform/desktop.h"

#include <array>
#include <poll.h>
#include <unistd.h>

namespace quav {

bool wait_for_line(const sigset_t& blocked) {
    while (true) {
        desktop().handle_events();
        desktop().input.clear();
        std::array<pollfd, 2> sources = {{{STDIN_FILENO, POLLIN, 0}, {desktop().connection(), POLLIN, 0}}};
        // The mask holds only during the wait and is swapped in together with its start, so a
        // signal cannot slip in between.
        if (ppoll(sources.data(), sources.size(), nullptr, &blocked) < 0) return false;
        if (sources[0].revents != 0) return true;
    }
}

bool wait_for_user() {
    pollfd windows{desktop().connection(), POLLIN, 0};
    // poll passes over negative descriptors, so without this it would wait forever.
    if (windows.fd < 0) return desktop().goes_on();
    poll(&windows, 1, -1);
    return true;
}

} // namespace quav
