/*
 * Reads and writes files directly through system descriptors, without buffers of its own. FDOPEN
 * locks a file before emptying it, FDWRIT and FDREAD work on the descriptor, and FDCLOS gives the
 * final verdict. They share a set of descriptors with a failed write. FDWRIT returns the full
 * count even after a failure, so a caller must ask write_failed or look at the result of FDCLOS.
 */
#include "services/system/lowfiles.h"

#include "platform/filenames.h"
#include "services/system/locks.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <fcntl.h>
#include <set>
#include <string>
#include <thread>
#include <unistd.h>

namespace quav {
namespace {

std::set<int> incomplete; // descriptors with a failed write

} // namespace

int FDOPEN(TextIn name, int n) {
    const std::string path = real_name(name.sub(1, n).view());
    // O_TRUNC is left out on purpose: emptying has to wait for the lock, or a refused open would
    // wipe a file that another run is writing.
    const int descriptor = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC | O_NOCTTY, 0644);
    // The system reuses descriptor numbers, so an old failure must not stick to the new file.
    incomplete.erase(descriptor);
    if (descriptor < 0) return -1;
    // A device has no length.
    if (lock_to_write(descriptor, path) && (ftruncate(descriptor, 0) == 0 || errno == EINVAL)) return descriptor;
    // Closing may change errno, and the caller needs the reason of the first failure.
    const int error = errno;
    close(descriptor);
    errno = error;
    return -1;
}

int FDWRIT(int descriptor, std::span<const std::int32_t> characters, int n) {
    n = std::min(n, static_cast<int>(characters.size()));
    std::string bytes;
    for (int i = 0; i < n; ++i) bytes += static_cast<char>(characters[static_cast<std::size_t>(i)] & 0xFF);
    return FDWRIT(descriptor, bytes);
}

int FDWRIT(int descriptor, std::string_view characters) {
    const int n = static_cast<int>(characters.size());
    if (descriptor == 0) {
        // Text still buffered in stdout must go out first, because write bypasses that buffer.
        std::fflush(stdout);
        descriptor = STDOUT_FILENO;
    }
    while (!characters.empty()) {
        const ssize_t written = write(descriptor, characters.data(), characters.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) {
            incomplete.insert(descriptor);
            break;
        }
        // The system may accept only part of the bytes; the loop goes on with the rest.
        characters.remove_prefix(static_cast<std::size_t>(written));
    }
    return n;
}

bool write_failed(int descriptor) {
    return incomplete.contains(descriptor == 0 ? STDOUT_FILENO : descriptor);
}

int FDREAD(int descriptor, std::span<std::int32_t> characters, int maximum) {
    if (descriptor == 1) descriptor = STDIN_FILENO;
    maximum = std::min(maximum, static_cast<int>(characters.size()));
    int stored = 0;
    char c;
    for (;;) {
        // One at a time: what follows the line feed belongs to the next call.
        const ssize_t n = read(descriptor, &c, 1);
        if (n < 0 && errno == EINTR) continue;
        // End of input and a read error end the line just as a line feed does, so 0 can also mean
        // an empty line.
        if (n <= 0 || c == '\n') return stored;
        // Characters beyond the maximum are read but dropped. Bytes above 127 become negative:
        // 0xE9 is stored as -23.
        if (stored < maximum) characters[static_cast<std::size_t>(stored++)] = static_cast<signed char>(c);
    }
}

int FDCLOS(int descriptor) {
    // The standard channels stay open for the rest of the program.
    const int real = descriptor == 0 ? STDOUT_FILENO : descriptor;
    // Erasing also clears the mark, so a standard channel, which stays open, starts afresh after
    // this report.
    const bool complete = incomplete.erase(real) == 0;
    const bool closed = (real >= 0 && real <= STDERR_FILENO) || close(real) == 0;
    return complete && closed ? 0 : -1;
}

void SLEEPM(int milliseconds) {
    if (milliseconds == 0) milliseconds = 1000;
    if (milliseconds < 0 || milliseconds > 10000) milliseconds = 10000;
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

} // namespace quav
