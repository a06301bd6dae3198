#pragma once
#include <cstdint>
#include <span>

// For other programs; the commands of this one read no sequential files.
//
// Moving whole records of a sequential file of the catalogue, whose place is kept in words so that it can be addressed
// like the others. All answer 0 or the negative I/O status; a failure is told and moves nothing.

namespace quav {

/// Write and read the next record, of the length that the file has for all.
std::int64_t ITPO00(std::int64_t IFILE, std::span<const std::int64_t> ARRAY);
std::int64_t ITPI00(std::int64_t IFILE, std::span<std::int64_t> ARRAY);
/// Go back to the first record, or by one record.
std::int64_t ITPR00(std::int64_t IFILE);
std::int64_t ITPB00(std::int64_t IFILE);

} // namespace quav
