/*
 * Prints a report on the page pool and a trace of single transfers. The report works from one
 * snapshot of the pool and sets `IERR` only when that holds misplaced buffers. The trace counts a
 * transfer first, then decides by the switches in `library` whether to print it, and may add the
 * file's buffers from the pool. Its counts last from call to call.
 */
#include "resultfile/pages/diagnostics.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "resultfile/files/parameters.h"
#include "resultfile/pages/pagepool.h"

#include <algorithm>
#include <array>
#include <string>

namespace quav {
namespace {

constexpr std::int64_t page_misplaced = -255;
constexpr std::int64_t lines_below_heading = 25;

struct Counter {
    std::int64_t calls = 0;
    std::int64_t words = 0;
};
std::array<Counter, 10> counters;
// Trace lines printed so far, without the buffer lines below them; both forms of heading share
// this count.
std::int64_t lines = 0;

constexpr std::array<const char*, 9> names = {"IBWT", "IBRD", "IERR", "MAWT", "MARD", "FLSH", "IAWT", "IARD", "ICHK"};

} // namespace

void HCHK02() {
    const PagePool::Usage usage = page_pool.usage();
    const auto show = [](const char* what, std::int64_t value) {
        library_line("     " + std::string(what) + edit_integer(value, 6));
    };
    show("Hashing table size", usage.places);
    show("Active entries    ", usage.active);
    show("Previous collision", 0);
    show("Collision entries ", usage.full_rows);
    show("Unused entries    ", usage.places - usage.active);
    // An unused place counts as a whole block of pages.
    show("Free Buffers      ", (usage.places - usage.active) * PagePool::pages_in_block);
    if (usage.misplaced.empty()) return;
    for (const PagePool::Buffer& buffer : usage.misplaced) {
        library_line(" ERROR  HCHK02 Hash table entry is wrong.");
        library_line("        IC =" + edit_integer(buffer.row, 6) +
                     " is not equal to  IH =" + edit_integer(buffer.place, 6));
        library_line("        LAD=" + edit_integer(buffer.place, 8) + " NRBUF=" + edit_integer(buffer.address, 8) +
                     " IBUF=" + edit_integer(buffer.INDX, 12));
    }
    // Set after the loop, so that all misplaced buffers are listed before the one error is
    // reported.
    library.IERR = page_misplaced;
    error_return("HCHK02", library.IERR, 5);
}

void TRCE02(int KIND, const TransferTrace& transfer) {
    const std::int64_t level = std::max(std::abs(library.IPSWCD), std::abs(library.IPSWMD));
    const bool error = transfer.operation == Operation::IERR;
    // Relies on the order of `Operation`: `IAWT`, `IARD` and `ICHK` must stay the last ones.
    const bool asynchronous = transfer.operation >= Operation::IAWT;
    if (!error) {
        // A `KIND` outside 0 to 9 is counted at the nearer end, 12 under 9, but printed as it is.
        Counter& counter = counters[static_cast<std::size_t>(std::clamp(KIND, 0, 9))];
        ++counter.calls;
        if (!asynchronous && level >= 2) counter.words += transfer.NW;
        // The CD switch has no say in asynchronous transfers. The call is counted by now, printed
        // or not.
        if ((asynchronous ? std::abs(library.IPSWMD) : level) < 3) return;
    }
    if (lines++ % lines_below_heading == 0)
        library_line(asynchronous
                         ? " TEXT OP UNIT INDX    N      IP   IA    INDI    IST       MRC     INDE    IPF    IPB "
                           "    IPOS NWTR      NWSI"
                         : " TEXT OP UNIT INDX    N      IP   IA    LAD     IST       MRC     L       IRD    "
                           "ISKR    IBUF NBUF   IACCL LADASY");
    const CatalogueFile* const file = catalogue_file(transfer.INDX);
    library_line(" " + std::string(names[static_cast<std::size_t>(transfer.operation) - 1]) + edit_integer(KIND, 3) +
                 edit_integer(file == nullptr ? 0 : file->unit, 5) + edit_integer(transfer.INDX, 5) +
                 edit_integer(transfer.NW, 7) + edit_integer(transfer.IP, 10) + edit_integer(0, 4) +
                 edit_integer(0, 7) + edit_integer(transfer.IST, 8) + edit_integer(transfer.MRC, 12));
    // An error with `KIND` 0 lists the buffers at any level, other errors from level 3 on.
    if (asynchronous || !((error && KIND == 0) || level >= 3)) return;
    for (const PagePool::Buffer& buffer : page_pool.buffers_of(transfer.INDX))
        library_line("      LAD=" + edit_integer(buffer.place, 8) + " NRBUF=" + edit_integer(buffer.address, 12) +
                     " CHANGED=" + edit_integer(buffer.changed, 2));
}

void ERRH02() {}

} // namespace quav
