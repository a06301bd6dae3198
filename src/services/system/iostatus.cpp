/*
 * Turns the system's error numbers into the program's I/O statuses with a single switch.
 */
#include "services/system/iostatus.h"

#include <cerrno>

namespace quav {

int io_status(int system_error) {
    switch (system_error) {
    case 0:
        return 0;
    case ENOENT:
        return io_not_found;
    case EACCES:
        return io_no_access;
    case EEXIST:
        return io_exists;
    case EMFILE:
        return io_too_many_open;
    case EROFS:
    case EWOULDBLOCK: // of a file that somebody else has locked
        return io_read_only;
    case ENOSPC:
        return io_disk_full;
    default:
        // Subtracting 1000 gives the system's number back: EPIPE, 32 on Linux, becomes 1032.
        return io_system_errors + system_error;
    }
}

} // namespace quav
