#include "resultfile/pages/setup.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "resultfile/files/parameters.h"
#include "resultfile/pages/accounts.h"
#include "resultfile/pages/cdtable.h"
#include "resultfile/pages/directory.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/pagepool.h"
#include "services/system/settings.h"
#include "services/text/text.h"

#include <algorithm>
#include <string>

namespace quav {
namespace {

enum SetUpError : std::int64_t {
    not_established = -1,
    bad_areas = -2,
    bad_files = -3,
    bad_save_files = -4,
    bad_page = -5,
    no_sector = -6,
};

constexpr std::int64_t most_areas = 200;
constexpr std::int64_t most_save_files = 25;
constexpr std::int64_t accounts_begin = 11; ///< behind the fixed words of the CD area of the accounts

const std::string indent(5, ' ');

std::int64_t value(std::span<const std::int64_t> values, std::int64_t i, std::int64_t otherwise) {
    return i < std::ssize(values) ? values[static_cast<std::size_t>(i)] : otherwise;
}

void show_banner() {
    library_line("1    CONTROL INFORMATION FROM KELDOR DATA HANDLING SYSTEM.");
    library_line(indent + std::string(53, '*'));
    library_line();
    library_line(indent + "Subroutine library version : KELDORD 8.4-02/DP");
}

/// A scratch file for each MD-file that has a unit.
void MDOP00(std::span<const std::int64_t> MNWS, std::span<const std::int64_t> MMDFU) {
    md_files = {};
    for (std::int64_t i = 0; i < library.NMDF; ++i) {
        std::int64_t sector = value(MNWS, i, 1);
        const std::int64_t unit = value(MMDFU, i, 0);
        const std::string file = indent + "MD-FILE" + edit_integer(i + 1, 3);
        if (unit == 0) {
            const std::int64_t index = reserve_index();
            if (library.IPSWMD >= 0) library_line(file + " RESERVED IO PACKET WITH INDEX" + edit_integer(index, 4));
            continue;
        }
        if (sector == 0) {
            library_line(indent + "*** MNWS(I)=0 I=" + edit_integer(i + 1, 4) + " ILLEGAL FOR STANDARD VERSION ***");
            library.IERR = no_sector;
            return;
        }
        if (sector == 1) sector = library.NWR;
        if (sector != library.NWR && i > 0) {
            library_line(indent + "**** ERROR **** BLOCKSIZE DIFFER FROM ONE MD-FILE TO ANOTHER");
            library.IERR = bad_page;
            return;
        }
        if (sector != library.NWR && library.IPSWMD >= 0)
            library_line(indent + "BLOCKSIZE CHANGED FROM" + edit_integer(library.NWR, 6) + " TO" +
                         edit_integer(sector, 6));
        library.NWR = sector;

        MdFile& entry = md_files[static_cast<std::size_t>(i)];
        std::int64_t index = std::abs(unit);
        const std::int64_t status = SCRT00(index, sector, entry.KMAX);
        if (status != 0) {
            library_line(indent + "*** FILE NOT ESTABLISHED. STATUS:" + edit_integer(status, 8));
            library.IERR = not_established;
            return;
        }
        entry.INDX = index;
        entry.NWS = sector;
        entry.precision = 2;
        entry.factor = library.NIPRL;
        if (library.IPSWMD >= 0)
            library_line(file + " OPENED ON UNIT" + edit_integer(unit, 4) + " WITH INDEX" + edit_integer(index, 4) +
                         " MAX LENGTH=" + edit_integer(entry.KMAX, 15) +
                         " WORDS AND BLOCKSIZE=" + edit_integer(sector, 6));
    }
}

void SAOP00(std::span<const std::int64_t> MSFU, std::span<std::int64_t> MNWSR) {
    for (std::int64_t i = 0; i < library.NSF; ++i) {
        const std::int64_t unit = value(MSFU, i, 0);
        const std::int64_t sector = std::max<std::int64_t>(value(MNWSR, i, library.NWS), 1);
        const std::string file = indent + "SAVE-FILE" + edit_integer(i + 1, 3);
        if (unit == 0) {
            const std::int64_t index = reserve_index();
            if (library.IPSWSA >= 0) library_line(file + " RESERVED IO PACKET WITH INDEX" + edit_integer(index, 4));
            continue;
        }
        std::int64_t index = -unit;
        std::int64_t length;
        if (SCRT00(index, sector, length) != 0) {
            library.IERR = not_established;
            error_return("SAOP00", library.IERR, 3);
            return;
        }
        if (library.IPSWSA >= 0)
            library_line(file + " OPENED ON UNIT" + edit_integer(unit, 4) + " WITH INDEX" + edit_integer(index, 4) +
                         " MAX LENGTH=" + edit_integer(length, 10) + " WORDS AND BLOCKSIZE=" + edit_integer(sector, 6));
    }
}

void CDOP00(std::span<const std::int64_t> MCDFU) {
    cd_areas.assign(static_cast<std::size_t>(library.NCDA), {});
    const bool on_files = value(MCDFU, 0, 0) != 0 && value(MCDFU, 1, 0) != 0;
    library.NCDF = on_files ? 2 : 0;
    if (library.IPSWCD < 0) return;
    const std::string areas = " FOR" + edit_integer(library.NCDA, 4) + " CD-ARRAYS";
    if (on_files)
        library_line(indent + "MASTER-FILE AND CD-FILE OPENED ON UNITS" + edit_integer(MCDFU[0], 4) + " AND" +
                     edit_integer(MCDFU[1], 4) + areas + " WITH BLOCKSIZE " + edit_integer(library.NWR, 6));
    else
        library_line(indent + "CD-STORAGE OPENED IN VIRTUAL MEMORY" + areas);
}

void BUOP01() {
    int configured;
    MEMSIZ("DHSBUF", configured);
    library.LENEXT = std::max(library.LENEXT, configured / library.NBYIN);
    const std::int64_t further = library.LENEXT > library.NWR ? library.LENEXT : 0;
    const std::int64_t area = library.LENGT + further;
    const bool good = page_pool.set_up(area, library.NWR);
    if (!good) {
        library.IERR = bad_page;
        for (int i = 0; i < 3; ++i) library_line();
        library_line(" *** ERROR RETURN FROM BUOP01 *** ERROR FLAG =" + edit_integer(library.IERR, 3));
        library_line();
        library_line(indent + "Insufficient buffer area: LENGTH=" + edit_integer(library.LENGT, 6) +
                     " LNGTBF=" + edit_integer(library.NWR, 5));
    }
    if (!good || library.IPSWAL >= 0)
        library_line("     BUFFER AREA=" + edit_integer(area, 8) + " BUFFER SIZE=" + edit_integer(library.NWR, 6) +
                     " NUMBER OF BUFFERS=" + edit_integer(good ? page_pool.pages() : area / library.NWR, 5));
}

/// The accounts of the scratch files live as long as these. Their room in the CD area lies behind its fixed words.
void ALOP03() {
    clear_accounts(library.NMDF);
    if (library.NCDA < std::int64_t{accounts_cd_area}) return;
    const std::int64_t block = library.NWR - 3;
    const std::int64_t table = 10 * library.NMDF + accounts_begin;
    cd_areas[accounts_cd_area - 1].next = block * ((table + library.NCDA - 2) / block + 1) + 1;
}

/// Writes the directories of the scratch files.
void MDHD00() {
    for (std::int64_t n = 1; n <= library.NMDF && library.IERR == 0; ++n) {
        Text<8> status = "SCRATCH";
        if (md_file(n)->is_open()) write_directory(n, 1, "", status);
    }
}

} // namespace

std::int64_t OPEN00(std::int64_t NCDA, std::int64_t NMDF, std::int64_t NSF, std::int64_t& NWR,
                    std::span<const std::int64_t> MSFU, std::span<const std::int64_t> MNWS,
                    std::span<const std::int64_t> MCDFU, std::span<const std::int64_t> MMDFU,
                    std::span<std::int64_t> MNWSR) {
    library.IERR = 0;
    if (library.IPSWAL >= 0) show_banner();
    if (NWR != 0 && NWR != 1) library.NWR = NWR;
    NWR = library.NWR;
    library.NCDA = NCDA;
    library.NMDF = NMDF;
    library.NSF = std::abs(NSF);
    if (NCDA < 0 || NCDA > most_areas)
        library.IERR = bad_areas;
    else if (NMDF < 0 || NMDF > most_md_files)
        library.IERR = bad_files;
    else if (library.NSF > most_save_files)
        library.IERR = bad_save_files;
    else if (NWR <= 0 || NWR >= library.LENGT)
        library.IERR = bad_page;
    if (library.IERR != 0) {
        library.NCDA = library.NMDF = library.NSF = 0;
        return library.IERR;
    }

    clear_catalogue();
    MDOP00(MNWS, MMDFU);
    if (library.IERR == 0) SAOP00(MSFU, MNWSR);
    if (library.IERR == 0) CDOP00(MCDFU);
    if (library.IERR == 0) BUOP01();
    if (library.IERR == 0 && NSF >= 0) {
        ALOP03();
        MDHD00();
    }
    NWR = library.NWR;
    if (library.IERR < 0) {
        library.IERR = not_established;
        if (library.IPSWAL >= 0) error_return("OPEN00", library.IERR, 3);
    }
    return library.IERR;
}

} // namespace quav
