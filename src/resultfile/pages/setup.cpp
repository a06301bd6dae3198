#include "resultfile/pages/setup.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/parameters.h"
#include "resultfile/pages/cdtable.h"
#include "resultfile/pages/mdtable.h"
#include "resultfile/pages/pagepool.h"

namespace quav {

std::int64_t OPEN00(std::int64_t NCDA, std::int64_t NMDF, std::int64_t NSF, std::int64_t& NWR,
                    std::span<const std::int64_t> /*MSFU*/, std::span<const std::int64_t> /*MNWS*/,
                    std::span<const std::int64_t> /*MCDFU*/, std::span<const std::int64_t> /*MMDFU*/,
                    std::span<std::int64_t> /*MNWSR*/) {
    library.IERR = 0;
    library.NCDA = NCDA;
    library.NMDF = NMDF;
    library.NSF = std::abs(NSF);
    if (NWR == 0 || NWR == 1) NWR = library.NWR;
    library.NWR = NWR;
    if (NCDA < 0 || NCDA > 200) return library.IERR = -2;
    if (NMDF < 0 || NMDF > 25) return library.IERR = -3;
    if (library.NSF > 25) return library.IERR = -4;
    if (NWR <= 0 || NWR >= library.LENGT) return library.IERR = -5;

    clear_catalogue();
    md_files.assign(static_cast<std::size_t>(NMDF), {});
    for (std::int64_t i = 0; i < NMDF; ++i) reserve_index();
    cd_areas.assign(static_cast<std::size_t>(NCDA), {});
    library.NCDF = 2;
    if (!page_pool().set_up(library.LENGT, NWR)) return library.IERR = -5;
    return 0;
}

} // namespace quav
