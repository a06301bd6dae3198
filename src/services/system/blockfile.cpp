/*
 * Reads and writes a file at byte offsets through a descriptor that the object owns. Opening
 * closes what was open before, opens or creates the file, locks it under its name and only then
 * stores the descriptor, so a refused open leaves the object closed. Failures of the system are
 * taken from errno and turned into an I/O status at once. A new file stays marked as new until a
 * sync has also reached its folder.
 */
#include "services/system/blockfile.h"

#include "platform/filenames.h"
#include "services/system/locks.h"

#include <cerrno>
#include <cstdio>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace quav {
namespace {

int last_error() {
    return io_status(errno);
}

/// A pipe, which would also wait for its other end, and a folder have no bytes at a place.
int refused_kind(const std::string& path) {
    struct stat status;
    if (stat(path.c_str(), &status) != 0) return 0; // opening it tells why
    return S_ISFIFO(status.st_mode) ? io_status(ESPIPE) : S_ISDIR(status.st_mode) ? io_status(EISDIR) : 0;
}

int sync_folder_of(const std::string& name) {
    // "data/base" gives the folder "data/". The slash is kept so that "/base" gives "/" and not an
    // empty name.
    const std::size_t slash = name.rfind('/');
    const std::string folder = slash == std::string::npos ? "." : name.substr(0, slash + 1);
    const int descriptor = ::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (descriptor < 0) return last_error();
    // Some file systems cannot sync a folder and say so with EINVAL; they have nothing to lose there.
    const int status = fsync(descriptor) == 0 || errno == EINVAL ? 0 : last_error();
    ::close(descriptor);
    return status;
}

} // namespace

BlockFile::BlockFile(BlockFile&& other) noexcept {
    *this = std::move(other);
}

BlockFile& BlockFile::operator=(BlockFile&& other) noexcept {
    if (this == &other) return *this;
    close();
    // The -1 left behind keeps the other object's destructor from closing the descriptor that has
    // moved here.
    descriptor_ = std::exchange(other.descriptor_, -1);
    new_ = other.new_;
    name_ = std::exchange(other.name_, {});
    return *this;
}

BlockFile::~BlockFile() {
    close();
}

int BlockFile::open(std::string_view name, Mode mode) {
    close();
    std::string path;
    int descriptor;
    if (mode == Mode::scratch) {
        descriptor = open_scratch_file();
    } else {
        path = real_name(name);
        // Asked before opening, since opening a pipe to read would wait for a writer. Creating
        // needs no such check: O_EXCL refuses any name that exists.
        if (const int status = mode == Mode::create ? 0 : refused_kind(path)) return status;
        const int flags = mode == Mode::create ? O_RDWR | O_CREAT | O_EXCL : mode == Mode::open ? O_RDWR : O_RDONLY;
        descriptor = ::open(path.c_str(), flags | O_CLOEXEC, 0666);
    }
    if (descriptor < 0) return last_error();
    if (mode != Mode::scratch && !lock_file(descriptor, path, mode != Mode::read_only)) {
        // Read before the descriptor is closed, which may set errno anew.
        const int status = last_error();
        ::close(descriptor);
        return status;
    }
    descriptor_ = descriptor;
    new_ = mode == Mode::create;
    name_ = std::move(path);
    return 0;
}

int BlockFile::read(std::int64_t offset, std::span<std::byte> bytes) const {
    while (!bytes.empty()) {
        const ssize_t n = pread(descriptor_, bytes.data(), bytes.size(), offset);
        // With 120 bytes in the file, 100 bytes from offset 50 bring 70 at first and then 0: the
        // end of the file, though 70 bytes are filled in.
        if (n == 0) return io_end_of_file;
        if (n < 0) {
            if (errno == EINTR) continue;
            return last_error();
        }
        offset += n;
        bytes = bytes.subspan(static_cast<std::size_t>(n));
    }
    return 0;
}

int BlockFile::write(std::int64_t offset, std::span<const std::byte> bytes) {
    while (!bytes.empty()) {
        const ssize_t n = pwrite(descriptor_, bytes.data(), bytes.size(), offset);
        if (n < 0) {
            if (errno == EINTR) continue;
            // A descriptor opened only for reading gives EBADF, just as a closed one does;
            // is_open() tells them apart.
            return errno == EBADF && is_open() ? io_read_only : last_error();
        }
        offset += n;
        bytes = bytes.subspan(static_cast<std::size_t>(n));
    }
    return 0;
}

int BlockFile::size(std::int64_t& bytes) const {
    struct stat status;
    bytes = 0;
    if (fstat(descriptor_, &status) != 0) return last_error();
    bytes = status.st_size;
    return 0;
}

int BlockFile::resize(std::int64_t bytes) {
    return ftruncate(descriptor_, bytes) == 0 ? 0 : last_error();
}

int BlockFile::sync() {
    if (fdatasync(descriptor_) != 0) return last_error(); // all but the times
    // The mark stays when the folder fails, so the next sync tries it again.
    if (new_) {
        if (const int status = sync_folder_of(name_)) return status;
        new_ = false;
    }
    return 0;
}

int BlockFile::close() {
    if (!is_open()) return 0;
    // The descriptor is given up whatever the result: its number may soon belong to another file,
    // so a failed close is not repeated.
    return ::close(std::exchange(descriptor_, -1)) == 0 ? 0 : last_error();
}

int BlockFile::rename(const std::string& name) {
    if (std::rename(name_.c_str(), name.c_str()) != 0) return last_error();
    name_ = name;
    return sync_folder_of(name_);
}

int BlockFile::remove() {
    // The name goes while the file is still open. The file is closed even when that fails, and the
    // earlier failure is the one reported.
    const int removed = name_.empty() || unlink(name_.c_str()) == 0 ? 0 : last_error();
    const int closed = close();
    return removed != 0 ? removed : closed;
}

} // namespace quav
