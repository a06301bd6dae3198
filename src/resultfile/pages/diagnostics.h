#pragma once
#include <cstdint>

// What the library tells of its pages and transfers when they are looked into.

namespace quav {

/// Prints how full the pages in memory are, and any that is not where it belongs; `IERR` is then -255.
void HCHK02();

/// What a transfer does.
enum class Operation : std::uint8_t { IBWT = 1, IBRD, IERR, MAWT, MARD, FLSH, IAWT, IARD, ICHK };

struct TransferTrace {
    Operation operation;
    std::int64_t INDX = 0; ///< the file's index
    std::int64_t NW = 0;   ///< words
    std::int64_t IP = 0;   ///< word address
    std::int64_t IST = 0;  ///< status, or words moved
    std::int64_t MRC = 0;  ///< last word in use
};
/// Counts a transfer by the place in the program, 0 to 9, from which it comes. It prints a line for it when the trace
/// switch of the MD-files or the CD areas is 3 or more either way, and always for an error; the file's pages in memory
/// follow.
void TRCE02(int KIND, const TransferTrace& transfer);

/// Where every error of the paged files ends: a place for a breakpoint.
void ERRH02();

} // namespace quav
