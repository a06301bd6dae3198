#pragma once
#include "database/pool.h"

#include <cstdint>
#include <span>

// The space of a directory, handed out in blocks for the records of its tables. Blocks taken back join free neighbours
// in their page and form a ring.

namespace quav {

/// A new block at the end of a table's chain. Its header and trailer are set, what lies between is not.
/// @param words  header and trailer included; the block may get a few more
/// @param IAREC  its address, -1 on a failure
/// @param ISTAT  -9: the directory is full, -10: no memory
std::span<std::int32_t> new_block(Directory& directory, int IDTAB, std::int64_t words, int& IAREC, int& ISTAT);

/// Takes a block out of its table's chain and its space back.
void delete_block(Directory& directory, int IDTAB, int IAREC);

} // namespace quav
