#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "resultfile/files/parameters.h"
#include "resultfile/files/transfers.h"
#include "resultfile/pages/directory.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/pagepool.h"
#include "resultfile/pages/values.h"
#include "services/output/messages.h"
#include "services/output/pages.h"

#include <algorithm>
#include <string>

namespace quav {
namespace {

enum OpenError : std::int64_t {
    no_extension_file = -7,
    bad_file_number = -202,
    bad_directory = -204,
    rename_failed = -205,
    no_sector = -206,
    already_open = -208,
};

/// A file number may carry more in its upper bits.
std::int64_t number_of(std::int64_t IFILE) {
    return IFILE % (std::int64_t{1} << 30);
}

void fail_open(std::int64_t error, const std::string& line) {
    library.IERR = error;
    library_line();
    if (!line.empty()) library_line(line);
    for (int i = 0; i < 3; ++i) library_line();
    library_line(" *** ERROR RETURN FROM MAOP02 ***");
    library_line("     ERROR FLAG =" + edit_integer(error, 8));
}

struct OpenMode {
    std::string_view keyword;
    int mode;
};
constexpr OpenMode open_modes[] = {
    {"NEW", status_new},     {"OLD", status_old},         {"RESTART", status_old},     {"EXTEND", status_old},
    {"ANY", status_unknown}, {"UNKNOWN", status_unknown}, {"SCRATCH", status_scratch}, {"READ", status_read},
};

std::string_view reason_of(std::int64_t error) {
    switch (error) {
    case catalogue_no_space:
        return "     File space not available.";
    case catalogue_locked:
        return "     File locked by another user.";
    case catalogue_not_found:
        return "     File not found.";
    case catalogue_exists:
        return "     File already exist.";
    case catalogue_not_created:
        return "     File could not be created.";
    case catalogue_bad_name:
        return "     File specification in error.";
    case catalogue_no_access:
        return "     File protection violation.";
    case catalogue_rename_failed:
        return "     File rename failed.";
    case catalogue_name_too_long:
        return "     File name too long.";
    case catalogue_read_only:
        return "     File is protected or read only.";
    default:
        return {};
    }
}

void show_name(TextIn NAME, TextIn STATUS) {
    library_line(std::string(17, ' ') + " NAME   " + NAME.str());
    library_line(std::string(17, ' ') + " STATUS " + STATUS.str());
}

/// Takes the last address in use, the precision and the integer factor from the first entry; false when this library
/// cannot read such a file.
bool take_head(MdFile& file, const DirectoryEntry& entry, std::int64_t& MRC) {
    if (entry.V < 3 || entry.V > 10) return false;
    const std::int32_t flag = entry.V == 3 ? 1 : entry.item(4);
    file.factor = entry.item(3);
    if (flag == 1) {
        file.precision = 1;
        MRC = (std::int64_t{entry.item(2)} + 1) / 2;
    } else if (flag == 2 && file.factor == 1) {
        file.precision = 2;
        if (entry.V >= 5) MRC = entry.long_item(5);
    } else {
        return false;
    }
    return true;
}

void read_directory(std::int64_t number, MdFile& file, TextOut STATUS) {
    const bool existing = STATUS == "OLD" || STATUS == "READ";
    const std::int64_t length = ILIM00(file.INDX);
    std::int64_t MRC = library.NWR;
    bool results = false;
    file.MRC = length; // the directory itself is there, whatever it says of the rest
    DirectoryWalk walk(number);
    while (walk.next()) {
        const DirectoryEntry& entry = walk.entry();
        if (entry.name == "KELDOR") {
            if (!take_head(file, entry, MRC)) {
                STATUS = "ERROR";
                fail_open(bad_directory, "");
                const std::string line = " *** Integer data type in file:" + edit_integer(number, 8) +
                                         " cannot be processed by this library version.";
                library_line(line);
                WRLINE(line);
                return;
            }
            if (existing && MRC <= library.NWR) STATUS = "EMPTY";
        } else if (entry.name == "RESULTS") {
            if (library.IPSWMD > 0)
                library_line("     MD-FILE" + edit_integer(number, 5) + " Is Keldor direct access Results file.");
            results = true;
        } else if (entry.name != "FILENAME" && entry.name != "ALLOCATE") {
            break;
        }
    }
    file.MRC = std::clamp<std::int64_t>(MRC, 0, length);
    if (length == 0 && existing) STATUS = "EMPTY";
    if (results) STATUS = "RESULTS";
}

} // namespace

void MAOP02(std::int64_t IFILE, std::int64_t& NWS, std::int64_t IUNIT, TextOut NAME, TextOut STATUS) {
    if (library.IERR < 0) return;
    const std::int64_t number = number_of(IFILE);
    MdFile* const file = md_file(number);
    if (file == nullptr)
        return fail_open(bad_file_number, " *** FILE NUMBER IS WRONG" + edit_integer(number, 8) + " MAXIMUM" +
                                              edit_integer(library.NMDF, 8));
    if (file->is_open()) return fail_open(already_open, " *** File is open, IFILE:" + edit_integer(number, 8));
    if (NWS == 0)
        return fail_open(no_sector,
                         "     *** NWS=0 I=" + edit_integer(number, 8) + " ILLEGAL FOR STANDARD VERSION ***");
    const std::int64_t sector = NWS == 1 ? library.NWR : std::abs(NWS);

    const auto* const word = std::find_if(std::begin(open_modes), std::end(open_modes),
                                          [&](const OpenMode& mode) { return STATUS == mode.keyword; });
    int mode = word == std::end(open_modes) ? status_unknown : word->mode;
    if (NWS > 0 && mode != status_read && mode != status_old)
        return fail_open(catalogue_not_created, "     Making results files is not built yet.");
    if (const std::int64_t renamed = DAOP00(NAME, mode); renamed != 0) {
        const std::string line = "     RENAME failed, IER = " + edit_integer(renamed, 10);
        WRLINE(line);
        return fail_open(rename_failed, "");
    }
    std::int64_t KMAX;
    const std::int64_t INDX = index_of(number);
    const std::int64_t result = ICAT00(INDX, sector, KMAX, std::abs(IUNIT), NAME, mode, direct_access);
    if (result != 0) {
        library.IERR = result;
        if (library.IPSWMD != -1) {
            library_line(" *** MD-FILE" + edit_integer(number, 5) + " NOT OPENED. UNIT" +
                         edit_integer(std::abs(IUNIT), 4) + " INDEX" + edit_integer(INDX, 4) +
                         " STATUS:" + edit_integer(result, 8));
            show_name(NAME, STATUS);
            if (const std::string_view reason = reason_of(result); !reason.empty()) library_line(reason);
        }
        STATUS = "ERROR";
        *file = {};
        return;
    }
    if (library.IPSWMD >= 0) {
        library_line("     MD-FILE" + edit_integer(number, 5) + " OPENED ON UNIT" + edit_integer(std::abs(IUNIT), 4) +
                     " WITH INDEX" + edit_integer(INDX, 4) + " MAX LENGTH=" + edit_integer(KMAX, 15) + " WORDS" +
                     " AND BLOCKSIZE=" + edit_integer(sector, 6));
        show_name(NAME, STATUS);
    }
    const int extension = file->extension;
    *file = {};
    file->extension = extension;
    file->INDX = INDX;
    file->KMAX = KMAX;
    file->factor = library.NIPRL;
    file->NWS = NWS < 0 ? -sector : sector;
    if (NWS != 1) NWS = file->NWS;
    if (STATUS == "READ" || mode == status_read) {
        file->KMAX = -KMAX;
        if (STATUS != "READ") tell(2, "Only Reading is allowed from existing file ");
    }
    if (file->NWS < 0) return;
    read_directory(number, *file, STATUS);
}

void MACL02(std::int64_t IFIL) {
    if (library.IERR < 0) return;
    const std::int64_t number = number_of(IFIL);
    if (number == 0) {
        for (std::int64_t n = 1; n <= library.NMDF; ++n)
            if (md_file(n)->is_open()) MACL02(n);
        return;
    }
    MdFile* const file = md_file(number);
    if (file == nullptr) {
        library.IERR = -201;
        return;
    }
    if (!file->is_open()) {
        library.IERR = 209;
        return;
    }
    page_pool().flush(file->INDX);
    page_pool().release(file->INDX);
    ICLO00(file->INDX, file->MRC);
    const int extension = file->extension;
    *file = {};
    file->extension = extension;
}

void CLOS02() {
    if (library.IERR < 0) return;
    page_pool().flush(0);
}

} // namespace quav
