#pragma once
#include "services/text/text.h"

#include <cstdint>
#include <span>

// Moving whole sectors between memory and the files of the catalogue, and closing these. Word positions count from 0
// and begin a sector.

namespace quav {

enum TransferError : std::int64_t {
    transfer_bad_argument = -1,
    transfer_end_of_data = -3,
    transfer_disk_full = -7, ///< also sets `IERR`
    transfer_rename_failed = -205,
};

/// Writes `NW` words at a position: the number of words written, or a `TransferError`. The last sector is filled up
/// with zeros. A negative `INDX` reads instead.
/// @param ISLOT  the file under which `ICHK00` finds the outcome
std::int64_t IOUT00(std::int64_t INDX, std::int64_t NW, std::span<std::int64_t> ARRAY, std::int64_t IPOS,
                    std::int64_t ISLOT);
/// Reads up to `NW` words from a position, fewer where the data end. A negative `INDX` writes instead.
std::int64_t IINP00(std::int64_t INDX, std::int64_t NW, std::span<std::int64_t> ARRAY, std::int64_t IPOS,
                    std::int64_t ISLOT);

/// The words moved since `IBEG00`, fetched once; 0 after `IWAT00`.
std::int64_t ICHK00(std::int64_t INDX, std::int64_t ISLOT);
std::int64_t IWAT00(std::int64_t INDX);
std::int64_t IBEG00(std::int64_t INDX);
/// Returns when everything written is on the disk.
std::int64_t IFLU00(std::int64_t INDX);
/// Closes the file and drops it from the catalogue; -1 when its last data may not have arrived.
/// @param LAST  the last word in use
std::int64_t ICLO00(std::int64_t INDX, std::int64_t LAST);
/// End of the file's data in words.
std::int64_t ILIM00(std::int64_t INDX);

/// Writes (`MODE` 1) or reads (2) a record of a unit opened for direct access: an I/O status, -3 at the end, -999 for
/// another mode.
std::int64_t IFDA00(int MODE, int UNIT, int IREC, std::span<std::int64_t> ARRAY, std::int64_t NW);
/// For a new file (`MODE` 1), gives an existing one of that name the name with ".bak" behind: 0 or
/// `transfer_rename_failed`.
std::int64_t DAOP00(TextIn NAME, int MODE);

} // namespace quav
