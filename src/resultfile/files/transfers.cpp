/*
 * Moves sectors between memory and the direct-access files of the catalogue and keeps two values
 * there up to date: limit, the end of a file's data, and IST, a count of moved words. IOUT00 and
 * IINP00 share transfer, which checks the arguments, goes through CioWrite or CioRead and then
 * updates both. IBEG00 starts the count, ICHK00 fetches and clears it, and IWAT00 stops it. The
 * remaining routines flush, close, measure or rename files, or move single records of a unit.
 */
#include "resultfile/files/transfers.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "resultfile/files/parameters.h"
#include "services/system/files.h"
#include "services/system/units.h"

#include <algorithm>
#include <cstring>
#include <utility>
#include <vector>

namespace quav {
namespace {

std::string routine(bool writing) {
    return writing ? "IOUT00 " : "IOUT00( module IINP00)";
}

std::int64_t refuse(bool writing, const std::string& line) {
    library_line(" ** ERROR ** : Error detected in " + routine(writing));
    report_error(line);
    return transfer_bad_argument;
}

std::int64_t failed(bool writing, const WordFile& file, std::int64_t status, std::int64_t IPOS, std::int64_t NW,
                    int iostat) {
    library_line(" *** ERROR ***  Error detected in " + routine(writing));
    report_error("     Error status from direct access CIO " + std::string(writing ? "write:" : "read:") +
                 edit_integer(status, 5) + " File" + edit_integer(file.blocks.descriptor(), writing ? 10 : 5) +
                 " Pointer" + edit_integer(IPOS, 15) + " Length" + edit_integer(NW, 10) +
                 " Errno:" + edit_integer(iostat, 10));
    report_io_error(iostat);
    // A full disk gets its own answer in place of the status and is kept in IERR as well.
    if (iostat == io_disk_full) {
        library.IERR = transfer_disk_full;
        return transfer_disk_full;
    }
    return status;
}

/// The limit follows a transfer that goes beyond it: written data, or any when it is negative.
void move_limit(CatalogueFile& file, std::int64_t end, bool writing) {
    // A negative limit keeps the end as its magnitude: -100 and a transfer that ends at 150 give
    // -150.
    if (file.limit < 0)
        file.limit = std::min(file.limit, -end);
    else if (writing)
        file.limit = std::max(file.limit, end);
}

std::int64_t transfer(bool writing, std::int64_t INDX, std::int64_t NW, std::span<std::int64_t> ARRAY,
                      std::int64_t IPOS, std::int64_t ISLOT) {
    if (INDX == 0) return refuse(writing, "     INDU equal 0 " + edit_integer(INDX, 10));
    if (INDX < 0) {
        INDX = -INDX;
        // From here on writing, not the name of the routine called, tells what is done.
        writing = !writing;
    }
    CatalogueFile* const file = catalogue_file(INDX);
    // The file has to be there before its fields are read, so the order of the tests matters.
    // Positions are multiples of the sector length: 0, 64 and 128 with 64 words.
    if (file == nullptr || file->sequential || IPOS < 0 || IPOS % file->NWS != 0)
        return refuse(writing, "     Transfer address not at start of sector : " + edit_integer(IPOS, 10));
    NW = std::min(NW, std::ssize(ARRAY));
    if (NW <= 0) {
        refuse(writing, "     Warning: Called with zero words");
        return 0;
    }

    int iostat;
    std::int64_t moved;
    if (writing) {
        moved = CioWrite(file->words, IPOS, ARRAY.first(static_cast<std::size_t>(NW)), iostat);
        // With sectors of 64 words, 100 words leave 36 in the last one, so 28 zeros follow and 128
        // words are answered. After a write that moved less than NW no zeros are added, as the
        // caller goes on from there.
        if (const std::int64_t rest = moved == NW ? (file->NWS - NW % file->NWS) % file->NWS : 0; rest > 0) {
            const std::vector<std::int64_t> zeros(static_cast<std::size_t>(rest));
            moved = CioWrite(file->words, IPOS + NW, zeros, iostat) == rest ? NW + rest : -1;
        }
        if (moved <= 0) return failed(writing, file->words, moved == 0 ? -100 : moved, IPOS, NW, iostat);
    } else {
        // A limit of 100 lets a read at 64 have 36 words, while one at 128 finds the end of the
        // data. A negative limit does not bound reads.
        if (file->limit >= 0) NW = std::min(NW, file->limit - IPOS);
        if (NW <= 0) return transfer_end_of_data;
        moved = CioRead(file->words, IPOS, ARRAY.first(static_cast<std::size_t>(NW)), iostat);
        if (moved == 0) return transfer_end_of_data;
        if (moved < 0) return failed(writing, file->words, moved, IPOS, NW, iostat);
    }
    move_limit(*file, IPOS + moved, writing);
    // The words count for the file in ISLOT, which may be another than the one moved, and only
    // while its IST is not negative.
    if (CatalogueFile* const slot = ISLOT == INDX ? file : catalogue_file(ISLOT); slot != nullptr && slot->IST >= 0)
        slot->IST += moved;
    return moved;
}

} // namespace

std::int64_t IOUT00(std::int64_t INDX, std::int64_t NW, std::span<std::int64_t> ARRAY, std::int64_t IPOS,
                    std::int64_t ISLOT) {
    return transfer(true, INDX, NW, ARRAY, IPOS, ISLOT);
}

std::int64_t IINP00(std::int64_t INDX, std::int64_t NW, std::span<std::int64_t> ARRAY, std::int64_t IPOS,
                    std::int64_t ISLOT) {
    return transfer(false, INDX, NW, ARRAY, IPOS, ISLOT);
}

std::int64_t ICHK00(std::int64_t INDX, std::int64_t ISLOT) {
    const CatalogueFile* const file = catalogue_file(std::abs(INDX));
    CatalogueFile* const slot = catalogue_file(ISLOT);
    // IST of INDX decides whether there is a count, but the count itself comes from ISLOT.
    if (file == nullptr || slot == nullptr || file->IST < 0) return 0;
    return std::exchange(slot->IST, 0);
}

std::int64_t IWAT00(std::int64_t INDX) {
    if (CatalogueFile* const file = catalogue_file(INDX)) file->IST = -1;
    return 0;
}

std::int64_t IBEG00(std::int64_t INDX) {
    if (CatalogueFile* const file = catalogue_file(INDX)) file->IST = 0;
    return 0;
}

std::int64_t IFLU00(std::int64_t INDX) {
    CatalogueFile* const file = catalogue_file(INDX);
    if (file == nullptr || file->sequential) return 0;
    return -CioCommit(file->words);
}

std::int64_t ICLO00(std::int64_t INDX, std::int64_t /*LAST*/) {
    CatalogueFile* const file = catalogue_file(INDX);
    if (file == nullptr) return 0;
    // Has to come before the entry is emptied, as it needs the unit or the word file held there.
    const int iostat = file->sequential ? close_unit(static_cast<int>(file->unit)) : CioClose(file->words);
    *file = {}; // the index stays taken: it belongs to the MD-file
    return iostat == 0 ? 0 : -1;
}

std::int64_t ILIM00(std::int64_t INDX) {
    CatalogueFile* const file = catalogue_file(INDX);
    if (file == nullptr) return 0;
    // Asking for the limit also sets the count of moved words back to 0.
    file->IST = 0;
    return std::abs(file->limit);
}

std::int64_t IFDA00(int MODE, int UNIT, int IREC, std::span<std::int64_t> ARRAY, std::int64_t NW) {
    if (MODE != 1 && MODE != 2) return -999;
    const std::size_t words = static_cast<std::size_t>(std::clamp<std::int64_t>(NW, 0, std::ssize(ARRAY)));
    // DARDWR gets 4-byte values, two to a word. After a failed read ARRAY stays as it was.
    std::vector<std::int32_t> halves(2 * words);
    if (MODE == 1) std::memcpy(halves.data(), ARRAY.data(), 8 * words);
    int iostat;
    DARDWR(MODE == 1 ? "W" : "R", UNIT, IREC, halves, static_cast<int>(halves.size()), iostat);
    if (MODE == 2 && iostat == 0) std::memcpy(ARRAY.data(), halves.data(), 8 * words);
    return iostat;
}

std::int64_t DAOP00(TextIn NAME, int MODE) {
    if (MODE != status_new || NAME.blank()) return 0;
    const int iostat = set_aside(NAME);
    if (iostat == 0) return 0;
    report_error(" *** ERROR ***, DAOP00 has detected CIO Rename  error:");
    report_io_error(iostat);
    return transfer_rename_failed;
}

} // namespace quav
