/*
 * Opens files as C streams with the access and lock that a unit asks for, reads text lines, and
 * finds where the preceding line or record begins. open_stream gets a descriptor from open_named
 * or a scratch file, locks it and only then wraps it in a stream, whose direction follows the
 * flags that really succeeded. Failures are passed on through errno and turned into a status, so
 * errno must be read before another call can change it. The two functions at the end move the
 * file's position while they search.
 */
#include "services/system/streams.h"

#include "platform/characters.h"
#include "platform/filenames.h"
#include "services/system/locks.h"
#include "services/system/lowfiles.h"

#include <algorithm>
#include <cerrno>
#include <cstdint>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace quav {
namespace {

// Keeps the descriptor out of programs started with exec, and keeps a terminal opened here from
// becoming the controlling one.
constexpr int for_this_program_alone = O_CLOEXEC | O_NOCTTY;

/// The descriptor, or -1 with `errno`; `flags` become those it was opened with.
int open_named(const char* path, UnitAccess access, int& flags) {
    struct stat status;
    const bool there = stat(path, &status) == 0;
    // Refused here because the system would let a directory be opened for reading.
    if (there && S_ISDIR(status.st_mode)) {
        errno = EISDIR;
        return -1;
    }
    // A pipe opened for both directions would never end: the program itself could still write to it.
    const bool pipe = there && S_ISFIFO(status.st_mode);
    // Includes pipes; directories have already been turned away.
    const bool device = there && !S_ISREG(status.st_mode);
    switch (access) {
    case UnitAccess::read_only:
        flags = O_RDONLY;
        break;
    case UnitAccess::append:
        flags = pipe ? O_WRONLY : O_RDWR | O_APPEND;
        break;
    case UnitAccess::log:
        flags = pipe ? O_WRONLY : O_RDWR | O_APPEND | O_CREAT;
        break;
    case UnitAccess::create:
        // O_EXCL makes an existing regular file an error. A device or pipe is there beforehand, so
        // it is opened without being created.
        flags = pipe ? O_WRONLY : device ? O_RDWR : O_RDWR | O_CREAT | O_EXCL;
        break;
    case UnitAccess::unknown:
        flags = pipe ? O_RDONLY : O_RDWR | O_CREAT;
        break;
    default:
        flags = pipe ? O_RDONLY : O_RDWR;
        break;
    }
    const int descriptor = open(path, flags | for_this_program_alone, 0666);
    if (descriptor >= 0) return descriptor;
    // A file that may not be written is still opened for reading, and a device that may not be
    // read for writing. The flags change with it, so open_stream reports the right direction.
    if ((access == UnitAccess::old || access == UnitAccess::unknown) && (errno == EACCES || errno == EROFS))
        flags = O_RDONLY;
    else if (access == UnitAccess::create && device && errno == EACCES)
        flags = O_WRONLY;
    else
        return -1;
    return open(path, flags | for_this_program_alone);
}

bool lock(int descriptor, const std::string& path, UnitAccess access) {
    // Accesses not named here take no lock and succeed. On failure, open_stream expects the reason
    // in errno.
    if (access == UnitAccess::log) return lock_file(descriptor, path, false);
    if (access == UnitAccess::create || access == UnitAccess::append) return lock_to_write(descriptor, path);
    return true;
}

} // namespace

int open_stream(const std::string& path, UnitAccess access, Stream& stream) {
    // The value that holds for a scratch file, as only open_named changes it.
    int flags = O_RDWR;
    int descriptor;
    // Another start may just be setting the log aside: that takes a moment.
    for (int tries = access == UnitAccess::log ? 200 : 1;; SLEEPM(10)) {
        // Opened anew in each round, since the path may lead to a different file once the log has
        // been set aside. Only a refused lock is tried again; a failure to open returns at once.
        descriptor = access == UnitAccess::scratch ? open_scratch_file() : open_named(path.c_str(), access, flags);
        if (descriptor < 0) return io_status(errno);
        if (lock(descriptor, path, access)) break;
        // Taken before close, which may change errno.
        const int status = io_status(errno);
        close(descriptor);
        if (--tries == 0) return status;
    }
    const int direction = flags & O_ACCMODE;
    stream.writable = direction != O_RDONLY;
    stream.appending = (flags & O_APPEND) != 0;
    // With fdopen, "w" does not empty the file. From here on the stream owns the descriptor, and
    // it is closed by hand only when fdopen fails.
    stream.file = fdopen(descriptor, direction == O_RDONLY ? "r" : direction == O_WRONLY ? "w" : "r+");
    if (stream.file != nullptr) return 0;
    const int status = io_status(errno);
    close(descriptor);
    return status;
}

bool is_plain(std::FILE* file) {
    struct stat status;
    return fstat(fileno(file), &status) == 0 && S_ISREG(status.st_mode);
}

int stream_error() {
    // Writing to a stream opened for reading sets EBADF, which is why it becomes the read-only
    // status.
    return errno == EBADF ? io_read_only : io_status(errno);
}

int read_stream_line(std::FILE* file, std::string& line, std::size_t most) {
    line.clear();
    int c;
    while ((c = getc_unlocked(file)) != EOF && c != '\n') line += static_cast<char>(c);
    // A last line without a line feed is still returned as a line; the end is reported by the next
    // call. Clearing the stream's state lets later reads try again, and a read error discards the
    // part already read.
    if (c == EOF) {
        const bool failed = std::ferror(file) != 0;
        const int status = failed ? io_status(errno) : io_end_of_file;
        std::clearerr(file);
        if (failed || line.empty()) return status;
    }
    // Counts bytes as they stand in the file, before the carriage return and the mark are removed
    // and before UTF-8 letters shrink to one byte each.
    if (line.size() > most) return io_record_overflow;
    if (!line.empty() && line.back() == '\r') line.pop_back();
    constexpr std::string_view mark = "\xEF\xBB\xBF"; // with which programs on Windows begin a file in UTF-8
    if (line.starts_with(mark)) line.erase(0, mark.size());
    if (std::any_of(line.begin(), line.end(), [](char ch) { return (ch & 0x80) != 0; })) line = to_latin1(line);
    return 0;
}

int line_begin(std::FILE* file, off_t position, off_t& begin) {
    char piece[4096];
    // Starts one byte back to leave out the line feed that ends the wanted line. For "ab\ncd\n"
    // and position 6, the piece is "ab\ncd", its last line feed is at 2, and begin becomes 3.
    // Without a line feed the search goes on in the piece before, down to the file's start.
    for (off_t end = position - 1; end > 0; end = begin) {
        begin = std::max<off_t>(0, end - static_cast<off_t>(sizeof piece));
        const auto n = static_cast<std::size_t>(end - begin);
        if (fseeko(file, begin, SEEK_SET) != 0 || std::fread(piece, 1, n, file) != n) return stream_error();
        const std::size_t line_feed = std::string_view(piece, n).rfind('\n');
        if (line_feed == std::string_view::npos) continue;
        begin += static_cast<off_t>(line_feed) + 1;
        return 0;
    }
    begin = 0;
    return 0;
}

int record_begin(std::FILE* file, off_t position, off_t& begin) {
    std::int32_t behind = 0;
    std::int32_t before = 0;
    // A record stands between two lengths of 4 bytes each, hence the 8. The bound on the length
    // keeps begin from becoming negative.
    if (position < 8 || fseeko(file, position - 4, SEEK_SET) != 0 || std::fread(&behind, 4, 1, file) != 1 ||
        behind < 0 || behind > position - 8)
        return io_bad_structure;
    // A record of 100 bytes that ends at position 108 begins at 108 - 8 - 100 = 0, where its first
    // length stands. begin is already overwritten when the comparison below fails.
    begin = position - 8 - behind;
    // The length behind a record must be the one before it.
    if (fseeko(file, begin, SEEK_SET) != 0 || std::fread(&before, 4, 1, file) != 1 || before != behind)
        return io_bad_structure;
    return 0;
}

} // namespace quav
