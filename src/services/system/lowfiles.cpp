#include "services/system/lowfiles.h"

#include "platform/filenames.h"
#include "services/output/fatal.h"

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <fcntl.h>
#include <map>
#include <new>
#include <set>
#include <string>
#include <thread>
#include <unistd.h>
#include <vector>

namespace quav {
namespace {

/// Words that an address stands for: a block of this module's own, or somebody's variable.
struct Block {
    std::vector<std::int32_t> own;
    std::span<std::int32_t> words;
};

struct LowState {
    std::set<int> incomplete; ///< descriptors with a failed write
    std::map<std::int32_t, Block> blocks;
    std::int32_t last_address = 0; ///< addresses are not used twice, so a released one is noticed
};
LowState state;

} // namespace

int FDOPEN(TextIn name, int n) {
    const std::string path = real_name(name.sub(1, n).view());
    const int descriptor = open(path.c_str(), O_RDWR | O_CREAT | O_TRUNC | O_CLOEXEC | O_NOCTTY, 0644);
    state.incomplete.erase(descriptor);
    return descriptor;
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
        std::fflush(stdout);
        descriptor = STDOUT_FILENO;
    }
    while (!characters.empty()) {
        const ssize_t written = write(descriptor, characters.data(), characters.size());
        if (written < 0 && errno == EINTR) continue;
        if (written < 0) {
            state.incomplete.insert(descriptor);
            break;
        }
        characters.remove_prefix(static_cast<std::size_t>(written));
    }
    return n;
}

bool write_failed(int descriptor) {
    return state.incomplete.contains(descriptor == 0 ? STDOUT_FILENO : descriptor);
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
        if (n <= 0 || c == '\n') return stored;
        if (stored < maximum) characters[static_cast<std::size_t>(stored++)] = static_cast<signed char>(c);
    }
}

int FDCLOS(int descriptor) {
    // The standard channels stay open for the rest of the program.
    const int real = descriptor == 0 ? STDOUT_FILENO : descriptor;
    const bool complete = state.incomplete.erase(real) == 0;
    const bool closed = (real >= 0 && real <= STDERR_FILENO) || close(real) == 0;
    return complete && closed ? 0 : -1;
}

void SLEEPM(int milliseconds) {
    if (milliseconds == 0) milliseconds = 1000;
    if (milliseconds < 0 || milliseconds > 10000) milliseconds = 10000;
    std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

std::int32_t LOCADR(std::span<std::int32_t> variable) {
    for (auto& [address, block] : state.blocks) {
        if (block.words.data() != variable.data()) continue;
        if (block.own.empty()) block.words = variable;
        return address;
    }
    state.blocks[++state.last_address].words = variable;
    return state.last_address;
}

void MEMGET(int n, std::int32_t& address) {
    address = 0;
    if (n < 1) return;
    try {
        Block block;
        block.own.resize((static_cast<std::size_t>(n) + 3) / 4);
        block.words = block.own;
        state.blocks.emplace(state.last_address + 1, std::move(block));
        address = ++state.last_address;
    } catch (const std::bad_alloc&) {
        address = 0;
    }
}

void MEMREL(std::int32_t address) {
    state.blocks.erase(address);
}

void WRDMOV(std::int32_t address, int word_index, std::span<std::int32_t> array, int n, int direction) {
    if (n < 1) return;
    const auto found = state.blocks.find(address);
    const auto count = static_cast<std::size_t>(n);
    if (found == state.blocks.end() || word_index < 1 || count > array.size()) MSGSYS("WRDMOV");
    const std::span<std::int32_t> words = found->second.words;
    const auto first = static_cast<std::size_t>(word_index - 1);
    if (first > words.size() || count > words.size() - first) MSGSYS("WRDMOV");
    if (direction != 0)
        std::copy_n(array.begin(), count, words.begin() + static_cast<std::ptrdiff_t>(first));
    else
        std::copy_n(words.begin() + static_cast<std::ptrdiff_t>(first), count, array.begin());
}

} // namespace quav
