/*
 * Opens files for the library and keeps them by index, together with the byte order of each.
 * ICAT00 checks its arguments, opens the file as sequential or direct-access and enters it in the
 * catalogue once that has worked. SCRT00 reserves an index and goes the same way for scratch
 * files. For old direct-access files with a certain ending, the open also finds out whether their
 * words must be turned round, which TXRORD later consults for texts.
 */
#include "resultfile/files/catalogue.h"

#include "resultfile/files/lines.h"
#include "resultfile/files/messagelog.h"
#include "resultfile/files/parameters.h"
#include "services/output/pages.h"
#include "services/system/files.h"
#include "services/system/units.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <array>
#include <cctype>
#include <cerrno>
#include <cstring>
#include <map>

namespace quav {
namespace {

constexpr std::int64_t most_file_words = 137438952960;
constexpr std::int64_t to_be_found = -2;
constexpr std::int64_t found_swapped = 2;

// The byte orders stand apart from the files so that SWPOPT can set one for an index before a file
// is opened there.
struct Catalogue {
    std::map<std::int64_t, CatalogueFile> files;
    std::map<std::int64_t, std::int64_t> byte_order;
};
Catalogue catalogue;

// Hands the error back unchanged, so that a check can report and return in one statement.
std::int64_t refuse(std::int64_t error, const std::string& line) {
    library_line("  ** ERROR **, ICAT00 has detected an error ");
    report_error(line);
    return error;
}

// The message log gets the bare I/O status number, the library's print unit the text that belongs
// to it.
void tell_not_opened(std::string_view detail, std::string_view kind, int iostat) {
    Text<132> text;
    IOSTXT(iostat, text);
    CMSG00(std::string(detail) + edit_integer(iostat, 10));
    library_line(" *** ERROR ***, ICAT00 has detected " + std::string(kind));
    library_line("     " + text.str());
}

// One I/O status can mean different errors, depending on how the file was to be opened. A
// read-only failure is "locked" for an existing file but "read only" for one to be written, and an
// unlisted status blames the creation for new and scratch files, the name for others.
std::int64_t error_of(int iostat, int ISTAT) {
    switch (iostat) {
    case io_disk_full:
        return catalogue_no_space;
    case io_read_only:
        return ISTAT == status_read || ISTAT == status_old ? catalogue_locked : catalogue_read_only;
    case io_not_found:
        return catalogue_not_found;
    case io_exists:
        return catalogue_exists;
    case io_no_access:
        return catalogue_no_access;
    case io_system_errors + ENAMETOOLONG:
        return catalogue_name_too_long;
    default:
        return ISTAT == status_new || ISTAT == status_scratch ? catalogue_not_created : catalogue_bad_name;
    }
}

std::string name_of(TextIn CNAME, std::int64_t IU, int ISTAT) {
    if (!CNAME.blank()) return CNAME.str();
    return (ISTAT == status_scratch ? "SCR" : "DHS") + edit_integer(IU, 4, 4);
}

bool ends_in_vqn(std::string_view name) {
    // A shorter name would make the subtraction below wrap round, and substr would throw.
    if (name.size() < 4) return false;
    const std::string_view end = name.substr(name.size() - 4);
    // The name's characters are raised to upper case, so ".vqn" matches too. The cast is needed
    // because toupper is undefined for negative characters.
    return std::equal(end.begin(), end.end(), ".VQN",
                      [](char a, char b) { return std::toupper(static_cast<unsigned char>(a)) == b; });
}

/// Whether the file was written by a machine of the other byte order: it begins with a number that looks too large here
/// and the library's tag.
bool other_byte_order(const WordFile& file) {
    std::array<std::int64_t, 2> words;
    int error;
    if (CioRead(file, 0, words, error) != 2) return false;
    const char tag[] = {'K', 'E', 'L', 'D', ' ', ' ', ' ', ' '};
    // Characters keep their order on either machine, numbers do not: a 64-bit 1 written in
    // big-endian order reads as 72057594037927936 on a little-endian machine. Both tests must
    // hold, and a file of fewer than two words counts as native.
    return std::memcmp(&words[1], tag, sizeof tag) == 0 && words[0] > 65535;
}

void find_byte_order(std::int64_t INDU, CatalogueFile& file, int& ISTAT, bool to_write) {
    std::int64_t& order = catalogue.byte_order[INDU];
    // An order that was forced or declared native is taken as it stands, without looking into the
    // file.
    if (order == to_be_found && other_byte_order(file.words)) {
        order = found_swapped;
        if (to_write) {
            WRLINE(" File is swapped, only read access is allowed.");
            ISTAT = status_read;
        }
    }
    // Both the forced 1 and the found 2 turn the words round; an order still at -2 means native.
    file.words.swapped = order > 0;
    if (library.IPSWMD < 0) return;
    library_line(order == 1  ? " File is swapped (forced)"
                 : order > 0 ? " File is swapped (autodetect)"
                             : " File is native");
}

std::int64_t open_sequential(CatalogueFile& file, int& ISTAT) {
    const char* const status = ISTAT == status_new       ? "NEW"
                               : ISTAT == status_scratch ? "SCRATCH"
                               : ISTAT == status_unknown ? "UNKNOWN"
                               : ISTAT == status_read    ? "READ"
                                                         : "OLD";
    int iostat;
    FILOPN(static_cast<int>(file.unit), "", file.name, "", status, "UNFORMATTED", iostat);
    if (iostat != 0) {
        tell_not_opened("     Sequential OPEN failed, IOSTAT = ", "input/output error:", iostat);
        return error_of(iostat, ISTAT);
    }
    if (library.IPSWMD >= 0)
        library_line(" Sequential file opened (CNAME,IU,NWS,STATUS) : " + file.name + edit_integer(file.unit, 10) +
                     edit_integer(file.NWS, 10) + edit_integer(ISTAT, 5));
    return 0;
}

std::int64_t open_direct(std::int64_t INDU, CatalogueFile& file, int& ISTAT) {
    // ISTAT is overwritten with the answer below, while later steps still need what was asked for.
    const int wanted = ISTAT;
    // A forced order survives a new open, a detected one does not. The query also enters an
    // unknown index as still to be found; without that, find_byte_order would create it as 0 and
    // skip the detection.
    if (SWPOPT(0, INDU) == found_swapped) SWPOPT(to_be_found, INDU); // that was another file
    const int iostat = CioOpen(wanted, file.words, file.limit, file.name);
    if (iostat != 0) {
        tell_not_opened("     Direct access CIO OPEN failed, IOSTAT = ", "CIO I/O  error:", iostat);
        return error_of(iostat, wanted);
    }
    const bool old = wanted == status_old || wanted == status_read;
    if (file.limit > 0)
        ISTAT = status_unknown;
    else if (wanted != status_scratch)
        ISTAT = old ? status_without_data : status_empty;
    if (library.IPSWMD >= 0)
        library_line(" Direct file opened: " + file.name +
                     " (IUINP,NWS,IUIDNT,MXPHYS,STATUS) : " + edit_integer(file.unit, 10) + edit_integer(file.NWS, 10) +
                     edit_integer(INDU, 10) + edit_integer(most_file_words, 15) + edit_integer(ISTAT, 5));
    // This comes after ISTAT has been set, because a swapped file opened for writing changes the
    // answer to read-only.
    if (old && ends_in_vqn(file.name)) find_byte_order(INDU, file, ISTAT, wanted == status_old);
    return 0;
}

} // namespace

// The pointer stays good while other files are added, since a map does not move its entries, but
// not after the entry is removed or the catalogue cleared.
CatalogueFile* catalogue_file(std::int64_t INDX) {
    const auto found = catalogue.files.find(INDX);
    return found == catalogue.files.end() ? nullptr : &found->second;
}

// Counts on from the highest index: 1 in an empty catalogue, then 20, then 39. The empty entry
// made here keeps the next call from giving out the same index.
std::int64_t reserve_index() {
    const std::int64_t index = catalogue.files.empty() ? 1 : catalogue.files.rbegin()->first + index_step;
    catalogue.files.try_emplace(index);
    return index;
}

void clear_catalogue() {
    // Sequential files are known by their unit number alone and must be closed before the entries
    // go. The assignment below also forgets the byte orders that were set.
    for (auto& [index, file] : catalogue.files)
        if (file.sequential) close_unit(static_cast<int>(file.unit));
    catalogue = {};
}

std::int64_t ICAT00(std::int64_t INDU, std::int64_t NWS, std::int64_t& MXPHYS, std::int64_t IU, TextIn CNAME,
                    int& ISTAT, std::int64_t IORG) {
    // Set first, so that any failure leaves 0 here.
    MXPHYS = 0;
    if (INDU <= 0) return refuse(catalogue_bad_index, "     INDU less equal 0" + edit_integer(INDU, 10));
    if (NWS <= 0) return refuse(catalogue_bad_sector, "     NWS less equal 0" + edit_integer(NWS, 10));
    // 4 lies within the range but is not a status.
    if (ISTAT < status_new || ISTAT > status_read || ISTAT == 4)
        return refuse(catalogue_bad_status, "     Illegal ISTAT :" + edit_integer(ISTAT, 10));
    if (IU < 0) return refuse(catalogue_bad_status, "     Negative unit number :" + edit_integer(IU, 10));
    if (IORG != sequential_records && IORG != direct_access)
        return refuse(catalogue_bad_status, "     Illegal IORG : " + edit_integer(IORG, 10));

    // The file is built up outside the catalogue, so a failed open leaves an entry already at INDU
    // in place.
    CatalogueFile file;
    file.sequential = IORG == sequential_records;
    file.unit = IU;
    file.NWS = NWS;
    file.record_words = NWS;
    file.name = name_of(CNAME, IU, ISTAT);
    const std::int64_t result = file.sequential ? open_sequential(file, ISTAT) : open_direct(INDU, file, ISTAT);
    if (result != 0) return result;
    MXPHYS = most_file_words;
    catalogue.files.insert_or_assign(INDU, std::move(file));
    return 0;
}

// The sign of IU selects the organisation and its magnitude is the unit: -12 asks for a sequential
// file on unit 12. IU becomes the index on success and keeps its value on failure.
std::int64_t SCRT00(std::int64_t& IU, std::int64_t NWS, std::int64_t& MXPHYS) {
    const bool sequential = IU < 0;
    const std::int64_t unit = std::abs(IU);
    const std::int64_t index = reserve_index();
    int ISTAT = status_scratch;
    const std::int64_t result =
        ICAT00(index, NWS, MXPHYS, unit, "", ISTAT, sequential ? sequential_records : direct_access);
    if (result == 0) IU = index;
    return result;
}

std::int64_t SWPOPT(std::int64_t value, std::int64_t INDX) {
    // An index not seen before starts as to be found, even when the call merely asks.
    std::int64_t& order = catalogue.byte_order.try_emplace(INDX, to_be_found).first->second;
    if (value != 0) order = value;
    return order;
}

std::int64_t TXRORD(std::int64_t INDX, std::span<std::int32_t> item) {
    if (item.empty() || SWPOPT(0, INDX) <= 0) return 0;
    // The low byte of the first item holds the length in items, the first included: 2051 = 8 * 256
    // + 3 gives 3, so items 1 and 2 are turned. The first is a number and stays as it is. The loop
    // also stops at the end of the span, though the length returned is the one stated.
    const std::int64_t N = item[0] % 256;
    for (std::int64_t i = 1; i < std::min(N, std::ssize(item)); ++i)
        item[static_cast<std::size_t>(i)] =
            static_cast<std::int32_t>(__builtin_bswap32(static_cast<std::uint32_t>(item[static_cast<std::size_t>(i)])));
    return N;
}

} // namespace quav
