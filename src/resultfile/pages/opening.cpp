/*
 * Opens and closes MD-files and records the outcome in their table entries, in library.IERR and in
 * the caller's STATUS. MAOP02 turns the status word into a mode, has the catalogue open the file,
 * then writes a new directory or walks the old one, going on from file to file while a directory
 * names another. allow_extension must be called before such an open, since it tells which number
 * and unit the next file takes. MACL02 closes a file together with those it goes on in and saves
 * directory and changed pages first; CLOS02 writes changed pages and closes nothing.
 */
#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "resultfile/files/parameters.h"
#include "resultfile/files/transfers.h"
#include "resultfile/pages/accounts.h"
#include "resultfile/pages/directory.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/pagepool.h"
#include "resultfile/pages/values.h"
#include "services/output/messages.h"
#include "services/output/pages.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>
#include <utility>

namespace quav {
namespace {

// These go into library.IERR. The sign matters: MAOP02 and CLOS02 do nothing while IERR is
// negative, so the positive not_open does not stop the calls that follow.
enum OpenError : std::int64_t {
    no_extension_file = -7,
    not_closed = -2, ///< a page could not be written
    bad_close_number = -201,
    not_open = 209,
    bad_file_number = -202,
    bad_directory = -204,
    rename_failed = -205,
    no_sector = -206,
    already_open = -208,
};

/// A file number may carry more in its upper bits.
std::int64_t number_of(std::int64_t IFILE) {
    // For example 2^30 + 7 gives 7. The remainder keeps the sign, so a negative number stays
    // negative and is refused by close_files.
    return IFILE % (std::int64_t{1} << 30);
}

// Sets IERR and prints the report whatever the message switch says. It does not touch STATUS; a
// caller that wants "ERROR" there has to set it.
void fail_open(std::int64_t error, std::initializer_list<std::string> lines) {
    library.IERR = error;
    library_line();
    for (const std::string& line : lines) library_line(line);
    for (int i = 0; i < 3; ++i) library_line();
    library_line(" *** ERROR RETURN FROM MAOP02 ***");
    library_line("     ERROR FLAG =" + edit_integer(error, 8));
}

struct OpenMode {
    std::string_view keyword;
    int mode;
};
// Several words share a mode, so the mode alone does not tell what happens after the open: "ANY"
// and "UNKNOWN" open alike, but "UNKNOWN" gets a new directory and "ANY" gets none read or
// written. MAOP02 therefore goes on testing the word itself.
constexpr OpenMode open_modes[] = {
    {"NEW", status_new},         {"OLD", status_old},     {"RESTART", status_old},
    {"EXTEND", status_old},      {"ANY", status_unknown}, {"UNKNOWN", status_unknown},
    {"SCRATCH", status_scratch}, {"READ", status_read},   {"EMPTY", status_unknown},
};

/// Whether a file opened with this word begins anew, with a directory of its own.
bool begins_anew(TextIn STATUS) {
    return STATUS == "NEW" || STATUS == "SCRATCH" || STATUS == "UNKNOWN" || STATUS == "EMPTY";
}

// An error without a text of its own gives an empty view, and open_file then leaves the line out.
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

// With V = 3 the fourth item is not looked at and the precision is taken as 1.
int precision_of(const ControlEntry& head) {
    return head.V == 3 ? 1 : head.item(4);
}

/// The last word in use by a file's first entry; nothing when it does not tell.
std::optional<std::int64_t> last_word_of(const ControlEntry& head) {
    // In single precision the item counts half words, rounded up to whole ones: 101 gives 51, and
    // 102 gives 51 as well.
    if (precision_of(head) == 1) return (std::int64_t{head.item(2)} + 1) / 2;
    return precision_of(head) == 2 && head.V >= 5 ? std::optional(head.long_item(5)) : std::nullopt;
}

/// Takes the last address in use, the precision and the integer factor from the first entry; false when this library
/// cannot read such a file.
bool take_head(MdFile& file, const ControlEntry& entry, std::int64_t& MRC) {
    const int precision = precision_of(entry);
    // All tests come before the first assignment, so a refused head leaves the file's precision
    // and factor as open_file set them.
    if (entry.V < 3 || entry.V > 10 || precision < 1 || precision > 2) return false;
    if (precision == 2 && entry.item(3) != 1) return false;
    file.factor = entry.item(3);
    file.precision = precision;
    // A head that does not tell leaves the caller's value, which read_directory starts at
    // library.NWR.
    MRC = last_word_of(entry).value_or(MRC);
    return true;
}

/// What a file's directory says besides its last address.
struct DirectoryFacts {
    bool results = false;
    std::string goes_on_in; ///< name of the file in which this one goes on
};

/// The name in an "EXTEND" entry. Only its last part counts: the file is looked for beside the first one.
std::string extension_name(ControlEntry entry, std::int64_t INDX, TextIn first) {
    // The name begins at the sixth item. With V = 20 that leaves 15 items; the clamp keeps the
    // span inside the entry for a V below 5 or a very large one.
    const std::span<std::int32_t> item =
        std::span(entry.items).subspan(5, static_cast<std::size_t>(std::clamp(entry.V - 5, 0, 95)));
    // TXRORD gets a writable span, which is why the entry is taken by value: the walk's own copy
    // stays as it was read.
    TXRORD(INDX, item);
    Text<80> text;
    std::int64_t characters, n;
    TXIT02(text, characters, item, n, 2);
    const std::string name = text.str();
    const std::string beside = first.str();
    // Without a separator find_last_of gives npos, and adding 1 makes that 0, so the folder is
    // empty and the whole name counts. A first file "/data/a.res" and an entry "/old/b.res" give
    // "/data/b.res".
    const std::size_t folder = beside.find_last_of("/\\") + 1;
    return beside.substr(0, folder) + name.substr(name.find_last_of("/\\:") + 1);
}

bool read_directory(std::int64_t number, std::int64_t IUNIT, TextIn NAME, TextOut STATUS, DirectoryFacts& facts) {
    MdFile& file = *md_file(number);
    // Held before the walk, because STATUS is also an output here. A file opened as "EXTEND" is
    // not among these and so is not called empty for its short length.
    const bool existing = STATUS == "OLD" || STATUS == "READ";
    const std::int64_t length = ILIM00(file.INDX);
    std::int64_t MRC = library.NWR;
    bool empty = existing && length == 0;
    file.MRC = length; // the directory itself is there, whatever it says of the rest
    DirectoryWalk walk(number);
    while (walk.next()) {
        const ControlEntry& entry = walk.entry();
        if (entry.name == "KELDOR") {
            if (!take_head(file, entry, MRC)) {
                STATUS = "ERROR";
                fail_open(bad_directory, {});
                const std::string line = " *** Integer data type in file:" + edit_integer(number, 8) +
                                         " cannot be processed by this library version.";
                library_line(line);
                WRLINE(line);
                return false;
            }
            // A file whose data end within the first NWR words holds nothing beyond its start and
            // is reported as "EMPTY" at the end.
            empty = MRC <= library.NWR && (existing || STATUS == "RESTART");
        } else if (entry.name == "ALLOCATE" && IUNIT > 0) {
            // ALMD03 gets a positive length and the sign is put back afterwards, since a negative
            // KMAX is how the table marks a file as read only.
            std::int64_t KMAX = std::abs(file.KMAX);
            std::int64_t at = entry.address;
            ALMD03(number, library.NWR, IUNIT, KMAX, file.read_only() ? TextIn("READ") : STATUS, at);
            file.KMAX = file.read_only() ? -KMAX : KMAX;
            if (library.IERR < 0) return false;
        } else if (entry.name == "EXTEND" && STATUS != "RESTART") {
            if (entry.item(2) > 0) file.KMAX = file.read_only() ? -entry.item(2) : entry.item(2);
            // The name is only noted here. MAOP02 opens that file after this walk has ended.
            facts.goes_on_in = extension_name(entry, file.INDX, NAME);
        } else if (entry.name == "RESULTS" && STATUS != "RESTART") {
            if (library.IPSWMD > 0)
                library_line("     MD-FILE" + edit_integer(number, 5) + " Is Keldor direct access Results file.");
            facts.results = true;
        } else if (entry.name != "FILENAME" && entry.name != "ALLOCATE") {
            // The first entry of another kind ends the walk. In a restart "EXTEND" and "RESULTS"
            // entries end it too, so a restart neither goes on into another file nor reports
            // results.
            break;
        }
    }
    // The head may promise more than the file holds, so the last address is held to the real
    // length. With a length of 100, a head saying 101 is accepted as whole, while 102 marks the
    // file as cut off.
    file.MRC = std::clamp<std::int64_t>(MRC, 0, length);
    file.cut_off = length > 0 && MRC > length + 1; // the last word may be a part of one
    if (empty) STATUS = "EMPTY";
    return true;
}

/// Has the catalogue open the file and sets its entry up; false when that fails.
bool open_file(std::int64_t number, std::int64_t& NWS, std::int64_t IUNIT, TextIn NAME, TextOut STATUS, int mode) {
    MdFile& file = *md_file(number);
    // An NWS of 1 asks for the library's own sector length. A negative one gives the length by its
    // size, and its sign is kept in the table to mark a file without a directory.
    const std::int64_t sector = NWS == 1 ? library.NWR : std::abs(NWS);
    const std::int64_t INDX = index_of(number);
    const std::int64_t unit = std::abs(IUNIT);
    std::int64_t KMAX;
    const bool to_write = mode == status_old;
    const bool to_read = mode == status_read;
    const std::int64_t result = ICAT00(INDX, sector, KMAX, unit, NAME, mode, direct_access);
    if (result != 0) {
        library.IERR = result;
        // A switch of -1 silences this report only; IERR and STATUS are set all the same.
        if (library.IPSWMD != -1) {
            library_line(" *** MD-FILE" + edit_integer(number, 5) + " NOT OPENED. UNIT" + edit_integer(unit, 4) +
                         " INDEX" + edit_integer(INDX, 4) + " STATUS:" + edit_integer(result, 8));
            show_name(NAME, STATUS);
            if (const std::string_view reason = reason_of(result); !reason.empty()) library_line(reason);
        }
        STATUS = "ERROR";
        return false;
    }
    if (library.IPSWMD >= 0) {
        library_line("     MD-FILE" + edit_integer(number, 5) + " OPENED ON UNIT" + edit_integer(unit, 4) +
                     " WITH INDEX" + edit_integer(INDX, 4) + " MAX LENGTH=" + edit_integer(KMAX, 15) + " WORDS" +
                     " AND BLOCKSIZE=" + edit_integer(sector, 6));
        show_name(NAME, STATUS);
    }
    file.INDX = INDX;
    file.KMAX = to_read || mode == status_read ? -KMAX : KMAX;
    file.MRC = 0;
    file.cut_off = false;
    // read_directory replaces this and the factor when the file has a readable head. A file opened
    // without a directory keeps them.
    file.precision = 2; // unless its directory says otherwise
    file.factor = library.NIPRL;
    file.swapped = SWPOPT(0, INDX) > 0;
    if (STATUS != "RESTART") forget_account(number); // that was another file's
    file.NWS = NWS < 0 ? -sector : sector;
    // The caller's 1 is left standing, so the files in which this one goes on are opened with the
    // library's sector length too.
    if (NWS != 1) NWS = file.NWS;
    if (file.read_only() && to_write) tell(2, "Only Reading is allowed from existing file ");
    return true;
}

/// Opens the file in which another one goes on.
bool open_extension(std::int64_t number, std::int64_t& NWS, const std::string& name, TextOut NAME, TextOut STATUS,
                    DirectoryFacts& facts) {
    MdFile& first = *md_file(number);
    NAME = name;
    // A negative extension is a number that allow_extension has reserved but that is not open yet.
    // Zero or a positive one cannot be used, and the open fails with no_extension_file.
    MdFile* const file = first.extension < 0 ? md_file(-first.extension) : nullptr;
    if (file == nullptr) {
        fail_open(no_extension_file,
                  {"     Extension file control packet not defined.", "     Unable to open Extension file:" + name});
        return false;
    }
    if (file->is_open()) {
        fail_open(already_open, {" *** File is open, IFILE:" + edit_integer(-first.extension, 8)});
        return false;
    }
    const std::int64_t extension = -first.extension;
    STATUS = "EXTEND";
    // The unit is passed negated. open_file takes its absolute value, while read_directory handles
    // "ALLOCATE" entries only for a unit above 0. The further file is read only whenever the first
    // one is.
    if (!open_file(extension, NWS, -file->IUNIT, name, STATUS, first.read_only() ? status_read : status_old))
        return false;
    // The sign turns positive only after the open has succeeded. From here on refuse_to_write and
    // close_files follow the link, even if the directory then proves unreadable.
    first.extension = extension;
    return read_directory(extension, -file->IUNIT, name, STATUS, facts);
}

/// Closes a file that was opened but is not accepted to all writing, and those in which it goes on.
void refuse_to_write(std::int64_t number) {
    // The files stay open and must still be closed. A negative KMAX keeps save_directory from
    // writing to them.
    for (MdFile* file = md_file(number); file != nullptr; file = md_file(file->extension))
        file->KMAX = -std::abs(file->KMAX);
}

} // namespace

// Does nothing for a bad number, for a file named as its own extension, or while an extension is
// already open. The number is stored negated until open_extension has opened it; a later call
// before that replaces it.
void allow_extension(std::int64_t IFILE, std::int64_t extension, std::int64_t IUNIT) {
    MdFile* const first = md_file(IFILE);
    MdFile* const file = md_file(extension);
    if (first == nullptr || file == nullptr || first == file || first->extension > 0) return;
    first->extension = -extension;
    file->IUNIT = IUNIT;
}

void MAOP02(std::int64_t IFILE, std::int64_t& NWS, std::int64_t IUNIT, TextOut NAME, TextOut STATUS) {
    if (library.IERR < 0) return;
    const std::int64_t number = number_of(IFILE);
    const MdFile* const file = md_file(number);
    if (file == nullptr)
        return fail_open(bad_file_number, {" *** FILE NUMBER IS WRONG" + edit_integer(number, 8) + " MAXIMUM" +
                                           edit_integer(library.NMDF, 8)});
    if (file->is_open()) return fail_open(already_open, {" *** File is open, IFILE:" + edit_integer(number, 8)});
    if (NWS == 0)
        return fail_open(no_sector,
                         {"     *** NWS=0 I=" + edit_integer(number, 8) + " ILLEGAL FOR STANDARD VERSION ***"});

    const auto* const word = std::find_if(std::begin(open_modes), std::end(open_modes),
                                          [&](const OpenMode& mode) { return STATUS == mode.keyword; });
    // An unlisted word opens the file for reading only, and its directory is not read either.
    const int mode = word == std::end(open_modes) ? status_read : word->mode; // nobody knows what is to be done with it
    // This comes before the catalogue opens anything, so a failed rename leaves the table entry
    // untouched.
    if (const std::int64_t renamed = DAOP00(NAME, mode); renamed != 0) {
        WRLINE("     RENAME failed, IER = " + edit_integer(renamed, 10));
        return fail_open(rename_failed, {});
    }
    // On failure open_file has already set IERR and STATUS. A negative NWS ends the work here with
    // the file open, its directory neither read nor written.
    if (!open_file(number, NWS, IUNIT, NAME, STATUS, mode) || file->NWS < 0) return;
    if (begins_anew(STATUS)) return write_directory(number, IUNIT, NAME, STATUS);
    if (word == std::end(open_modes) || STATUS == "ANY") return;

    DirectoryFacts facts;
    bool good = read_directory(number, IUNIT, NAME, STATUS, facts);
    // Each round empties goes_on_in before the next directory is read, so the loop ends at the
    // first file that names no other. The step to the next number relies on open_extension having
    // made the link positive.
    for (std::int64_t last = number; good && !facts.goes_on_in.empty(); last = md_file(last)->extension)
        good = open_extension(last, NWS, std::exchange(facts.goes_on_in, {}), NAME, STATUS, facts);
    if (!good) refuse_to_write(number);
    // One "RESULTS" entry in any directory of the chain is enough, as the facts are gathered
    // across all of them.
    if (good && facts.results) STATUS = "RESULTS";
}

namespace {

/// Writes the last word in use into the head of the file's directory, and its account. A larger one stays: of a file
/// that was opened without its directory nobody knows how far its data reach.
void save_directory(std::int64_t number) {
    const MdFile& file = *md_file(number);
    const std::int64_t MRC = file.MRC;
    DirectoryWalk walk(number);
    if (file.NWS < 0 || file.read_only() || MRC <= 5 || !walk.next()) return;
    const ControlEntry& head = walk.entry();
    const std::optional<std::int64_t> saved = last_word_of(head);
    // The long number fills items 5 and 6, low half first, so V must be at least 6. An MRC of 2^32
    // + 3 is stored as 3 and 1.
    if (saved && *saved < MRC && head.V >= 6 && precision_of(head) == 2) {
        const std::array items{static_cast<std::int32_t>(MRC), static_cast<std::int32_t>(MRC >> 32)};
        std::int64_t at = head.body + 4;
        MAWS02(number, at, 2, items);
    } else if (saved && *saved < MRC && precision_of(head) == 1) {
        // Stored in half words, the inverse of last_word_of: 51 becomes 102, which reads back as
        // (102 + 1) / 2 = 51.
        const std::array item{static_cast<std::int32_t>(2 * MRC)};
        std::int64_t at = head.body + 1;
        MAWS02(number, at, 1, item);
    }
    save_account(number);
}

void fail_close(std::int64_t error, const std::string& line) {
    library.IERR = error;
    library_line(line);
    error_return("MACL02", error, 5);
}

/// Closes a file; false when not all of it could be written.
bool close_file(std::int64_t number) {
    MdFile& file = *md_file(number);
    // A file without a name is a scratch file. Its directory and changed pages are dropped, not
    // written.
    const bool scratch = catalogue_file(file.INDX)->words.blocks.name().empty();
    std::int64_t failure = 0;
    if (!scratch) {
        // The directory is saved before the flush, so that pages it changes are written with the
        // rest. The flush runs even when this failed, and the earlier negative error is the one
        // kept.
        save_directory(number);
        failure = std::exchange(library.IERR, 0);
        const std::int64_t pages = page_pool.flush(file.INDX);
        if (failure >= 0) failure = pages;
    }
    // The pages must go before the index is given back, or a later file at the same index could
    // find them.
    page_pool.release(file.INDX);
    // -1 stands for a file only read and 0 for one without a directory; otherwise the last word in
    // use is passed on.
    const std::int64_t last = file.read_only() ? -1 : file.NWS < 0 ? 0 : file.MRC;
    // An earlier failure is not overwritten, and for a file only read the catalogue's answer does
    // not count.
    if (ICLO00(file.INDX, last) != 0 && failure == 0 && !file.read_only()) failure = -1;
    file.KMAX = file.MRC = 0;
    if (failure != 0) fail_close(not_closed, " *** Error writing buffer to disk. IST:" + edit_integer(failure, 6));
    if (library.IPSWMD > 0) {
        library_line();
        library_line("     LEAVING MACL02 : NW=" + edit_integer(last, 8));
    }
    return failure == 0;
}

void close_files(std::int64_t IFIL) {
    const std::int64_t number = number_of(IFIL);
    if (library.IPSWMD > 2) {
        library_line();
        library_line("     ENTERING MACL02 : IFIL=" + edit_integer(number, 5));
    }
    if (number < 0 || number > library.NMDF)
        return fail_close(bad_close_number, " *** FILE NUMBER IS WRONG" + edit_integer(number, 8) + " MAXIMUM" +
                                                edit_integer(library.NMDF, 8));
    // Zero closes every open file. A failure does not stop the loop: IERR is taken out and cleared
    // so that the next file starts without it, and the last failure is put back at the end.
    if (number == 0) {
        std::int64_t failure = 0;
        for (std::int64_t n = 1; n <= library.NMDF; ++n) {
            MdFile& file = *md_file(n);
            if (file.is_open() && !close_file(n)) failure = std::exchange(library.IERR, 0);
            // Done for closed files too, so each link returns to the reserved state and can serve
            // another open.
            file.extension = -std::abs(file.extension);
        }
        library.IERR = failure;
        return;
    }
    const MdFile& first = *md_file(number);
    if (!first.is_open()) {
        // The detail line is printed unless the switch is negative. NIPREA joins two values:
        // precision 2 and factor 1 show as 2001.
        library.IERR = not_open;
        if (library.IPSWMD >= 0)
            library_line(" *** MD-FILE" + edit_integer(number, 5) + " IS NOT OPEN." + "     NIPREA" +
                         edit_integer(1000 * first.precision + first.factor, 4) + " MRC" + edit_integer(first.MRC, 12) +
                         " KMAX" + edit_integer(first.KMAX, 12));
        return;
    }
    std::int64_t failure = 0;
    for (std::int64_t n = number; n > 0;) {
        if (!close_file(n)) failure = std::exchange(library.IERR, 0);
        MdFile& file = *md_file(n);
        // Only a positive link leads on. It has to be read before its sign is turned, or the files
        // behind this one would stay open.
        n = std::max<std::int64_t>(file.extension, 0);
        file.extension = -std::abs(file.extension);
    }
    library.IERR = failure;
}

} // namespace

void MACL02(std::int64_t IFIL) {
    // An earlier error must not keep files from being closed, so it is set aside for the time of
    // the work. If it was negative it is put back and takes precedence over an error from closing.
    const std::int64_t before = std::exchange(library.IERR, 0);
    close_files(IFIL);
    if (before < 0) library.IERR = before;
}

void CLOS02() {
    if (library.IERR < 0) return;
    const bool traced = library.IPSWCD > 0 || library.IPSWMD > 0;
    if (traced) {
        library_line();
        library_line("     ENTERING CLOS02");
    }
    // Index 0 means the pages of all files. They stay in memory, and those that could not be
    // written stay marked as changed.
    if (const std::int64_t failure = page_pool.flush(0); failure != 0) {
        if (failure == transfer_disk_full) {
            library_line();
            library_line("     Unable to extend file when writing.");
            const PagePool::Buffer& buffer = page_pool.not_written();
            // Each file owns index_step indices in a row, beginning with 1, so this leads from an
            // index back to the file number.
            const MdFile* const file = md_file((buffer.INDX - 1) / index_step + 1);
            library_line("     Buffer index" + edit_integer(buffer.place, 8) + " File address" +
                         edit_integer(buffer.address, 12) + " MRC" + edit_integer(file == nullptr ? 0 : file->MRC, 12));
        }
        // A full disk keeps its own code; other transfer failures are all reported as -1.
        library.IERR = failure == transfer_disk_full ? failure : -1;
        library_line();
        library_line(" *** ERROR RETURN FROM CLOS02 ***");
        library_line("     ERROR FLAG =" + edit_integer(library.IERR, 3));
    }
    if (traced) {
        library_line();
        library_line("     LEAVING CLOS02");
    }
}

} // namespace quav
