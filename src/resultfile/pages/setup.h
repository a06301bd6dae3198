#pragma once
#include <cstdint>
#include <span>

namespace quav {

/// Sets up the files, the CD areas and the pages of the library, once a run. Returns `IERR`.
/// @param NCDA   CD areas, up to 200
/// @param NMDF   MD-files, up to 25
/// @param NSF    SAVE-files, up to 25; negative: the accounts of the files are kept
/// @param NWR    words of a page; 0 and 1 ask for the present number
/// @param MSFU   units of the SAVE-files, 0: no file
/// @param MNWS   sector lengths of the MD-files, 1: a page
/// @param MCDFU  units of the CD areas
/// @param MMDFU  units of the MD-files, 0: none yet
/// @param MNWSR  sector lengths of the SAVE-files
std::int64_t OPEN00(std::int64_t NCDA, std::int64_t NMDF, std::int64_t NSF, std::int64_t& NWR,
                    std::span<const std::int64_t> MSFU, std::span<const std::int64_t> MNWS,
                    std::span<const std::int64_t> MCDFU, std::span<const std::int64_t> MMDFU,
                    std::span<std::int64_t> MNWSR);

} // namespace quav
