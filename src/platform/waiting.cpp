#include "platform/waiting.h"

#include "platform/desktop.h"

#include <poll.h>

namespace quav {

bool wait_for_user() {
    pollfd windows{desktop().connection(), POLLIN, 0};
    if (windows.fd < 0) return false;
    poll(&windows, 1, -1);
    return true;
}

} // namespace quav
