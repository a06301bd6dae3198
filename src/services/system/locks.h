#pragma once
#include <string>

// Who writes a file has its name for himself: no other run, nor this one, may write it, rename it or take its place.

namespace quav {

/// Locks a file that was just opened by its real name, without waiting: for one alone, or for several who share it.
/// False, with `errno`, when others forbid it, or when the name is another file's by now. Devices, and file systems
/// without locks, have no say.
bool lock_file(int descriptor, const std::string& path, bool alone);

/// The same for a new file, or one that is continued, by the only one who writes it.
bool lock_to_write(int descriptor, const std::string& path);
/// Whether this run wrote the file.
bool written_by_this_run(const std::string& path);

} // namespace quav
