#pragma once
#include "services/system/iostatus.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace quav {

/// A file read and written at byte offsets, unbuffered, for one writer at a time: while it is open for writing, no
/// other run (nor this one) can open it; while it is open for reading, nobody can open it for writing. Every routine
/// returns an I/O status, 0 on success.
class BlockFile {
public:
    enum class Mode {
        create,    ///< a new file; an existing one is refused with `io_exists`
        scratch,   ///< a new file without a name, gone when it is closed; the name given is not used
        open,      ///< an existing file, to read and write
        read_only, ///< an existing file, to read
    };

    BlockFile() = default;
    BlockFile(const BlockFile&) = delete;
    BlockFile& operator=(const BlockFile&) = delete;
    BlockFile(BlockFile&& other) noexcept;
    BlockFile& operator=(BlockFile&& other) noexcept;
    ~BlockFile();

    /// `io_read_only` when somebody else's open file forbids it, `io_no_access` when the file is write-protected. Pipes
    /// and folders are refused.
    int open(std::string_view name, Mode mode);
    bool is_open() const { return descriptor_ >= 0; }
    /// The number by which the system knows the open file; -1 when it is closed.
    int descriptor() const { return descriptor_; }
    /// The name as the system knows it; empty for a scratch file.
    const std::string& name() const { return name_; }

    /// Fills `bytes` from `offset`; `io_end_of_file` when the file ends before, and then nothing in `bytes` counts.
    int read(std::int64_t offset, std::span<std::byte> bytes) const;
    /// Writes all of `bytes` at `offset`; a file that is shorter grows.
    int write(std::int64_t offset, std::span<const std::byte> bytes);
    /// The file's length in bytes.
    int size(std::int64_t& bytes) const;
    /// Cuts the file to a length, or lets it grow with zeros.
    int resize(std::int64_t bytes);
    /// Returns when everything written is on the disk; for a new file, its name in the folder too. After a failure
    /// the system may have lost what was written since the last success, and say so only once: write it again.
    int sync();
    int close();
    /// Gives the file another name, in place of a file that has it, and returns when this is certain.
    int rename(const std::string& name);
    /// Closes the file and takes its name out of the folder.
    int remove();

private:
    int descriptor_ = -1;
    bool new_ = false;
    std::string name_;
};

} // namespace quav
