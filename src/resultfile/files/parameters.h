#pragma once
#include "services/text/text.h"

#include <array>
#include <cstdint>

// What steers the results file library: its error flag, its print unit, sizes and trace switches.

namespace quav {

/// The parameters by the names that `IDHS00` knows. A trace switch below 0 silences its routines, 0 to 2 gives their
/// control lines, more adds a line when a routine is entered and left.
struct LibraryParameters {
    std::int64_t IERR = 0; ///< negative after an error: every transfer then returns at once, until it is 0 again
    std::int64_t IW = 6;   ///< print unit of all the library's lines
    std::int64_t MAXSUB = 36;
    std::int64_t NWORK = 1000000;
    std::int64_t NIWORK = 1000000;
    std::array<std::int64_t, 9> IPSW{};
    std::int64_t IPSWCD = 0; ///< trace switch of the CD areas
    std::int64_t IPSWMD = 0; ///< trace switch of the MD-files and their pages
    std::int64_t IPSWAL = 0; ///< trace switch of the allocation accounts and of the set-up
    std::int64_t IPSWSA = 0;
    std::int64_t LENGT = 1000000; ///< words of memory for all pages together
    std::int64_t NWR = 1024;      ///< words of a page
    std::int64_t NWS = 64;
    std::int64_t NIPRL = 1; ///< integer-word factor of new files
    std::int64_t LENEXT = 0;
    std::int64_t NBYIN = 8;
    std::int64_t LMASY = 0;
    std::int64_t LASY = 0;
    std::int64_t LZERO = -1;
    std::int64_t IZERO = 0;
    std::int64_t DIRTRA = 16000;
    std::int64_t FSAVE = 0, MEMA = 0, MEMH = 0, MEMR = 0, MEMP = 0, MEMV = 0;
    std::int64_t NMDF = 0; ///< MD-files
    std::int64_t NSF = 0;
    std::int64_t NCDF = 0; ///< files of the CD areas
    std::int64_t NCDA = 0; ///< CD areas
};
inline constinit LibraryParameters library;

/// Sets (`IOP` 1) or inquires (2) a parameter by its name. The counts of files and areas can only be inquired.
void IDHS00(TextIn CPAR, std::int64_t& IPAR, std::int64_t IOP);

} // namespace quav
