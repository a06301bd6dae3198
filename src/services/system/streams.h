#pragma once
#include "services/system/units.h"

#include <cstdio>
#include <string>
#include <sys/types.h>

// The files behind the unit table: how each kind of access opens one, and how lines and records are found in it. All
// `int` results are I/O statuses.

namespace quav {

struct Stream {
    std::FILE* file = nullptr;
    bool writable = true;
    bool appending = false; ///< the system puts every write at the end of the file
};

/// Opens a file by its real name; a scratch file has none.
int open_stream(const std::string& path, UnitAccess access, Stream& stream);
/// Whether it is a file on a disk, not a device or a pipe.
bool is_plain(std::FILE* file);
/// The status of a stream's last failure.
int stream_error();

/// Reads a line as `read_line` does. One that is longer in the file than `most` bytes is `io_record_overflow`.
int read_stream_line(std::FILE* file, std::string& line, std::size_t most = std::string::npos);
/// Where the line or record begins that ends at `position`. Moves the file's position.
int line_begin(std::FILE* file, off_t position, off_t& begin);
int record_begin(std::FILE* file, off_t position, off_t& begin);

} // namespace quav
