#pragma once
#include "resultfile/files/parameters.h"
#include "services/text/text.h"

#include <array>
#include <cstdint>

// The MD-files: the library's paged files of 8-byte words, known by numbers from 1 to `NMDF`.
//
// A word address w (from 1) names the file's bytes 8 (w - 1) to 8 w - 1. An item address p (from 1) names a 4-byte
// item: p odd the first half, p even the second half of word (p + 1) / 2.

namespace quav {

/// What is known of an MD-file while it is open.
struct MdFile {
    std::int64_t KMAX = 0;      ///< words that it may hold, negative when it is only read; 0: not open
    std::int64_t MRC = 0;       ///< last word in use
    std::int64_t NWS = 0;       ///< its sector length; negative when whole sectors go directly to and from the file
    std::int64_t INDX = 0;      ///< its index in the catalogue of files
    int precision = 1;          ///< 1: integers and addresses are 4-byte items, 2: 8-byte words
    std::int64_t factor = 1;    ///< words that an integer takes in an 8-byte file
    bool swapped = false;       ///< written by a machine of the other byte order
    bool cut_off = false;       ///< its directory says that it was longer
    std::int64_t IUNIT = 0;     ///< as an extension: the unit for it
    std::int64_t extension = 0; ///< the file in which it goes on; negative while that one is closed, 0: none

    bool is_open() const { return KMAX != 0; }
    bool read_only() const { return KMAX < 0; }
};

inline constexpr std::int64_t most_md_files = 25;
/// All MD-files by number from 1.
inline constinit std::array<MdFile, most_md_files> md_files;

/// The file's entry, open or not; nothing for a number outside 1 to `NMDF`.
inline MdFile* md_file(std::int64_t IFILE) {
    return IFILE >= 1 && IFILE <= library.NMDF ? &md_files[static_cast<std::size_t>(IFILE - 1)] : nullptr;
}

/// The file's precision: 1 or 2.
std::int64_t MDIP02(std::int64_t N);
/// The words that an integer takes in it.
std::int64_t MDPR02(std::int64_t N);
/// The sector length; 0 for a file that is not open, negative for one with direct transfers.
std::int64_t NWSI02(std::int64_t N);

/// Opens an MD-file. `STATUS` "NEW", "SCRATCH", "UNKNOWN" or "EMPTY" for one that begins anew, "OLD", "RESTART",
/// "EXTEND", "ANY" or "READ"; with any other word an existing file is only read. On return "RESULTS" for a results
/// file, "EMPTY" for a file without data, "ERROR", or unchanged. Reports through `IERR`. A file that is refused stays
/// open, but nothing can be written to it.
/// @param NWS    sector length wanted: 1 for a page, negative for direct transfers without a control directory
/// @param IUNIT  above 0: the file has an allocation account
/// @param NAME   becomes that of the last file when the file goes on in others
void MAOP02(std::int64_t IFILE, std::int64_t& NWS, std::int64_t IUNIT, TextOut NAME, TextOut STATUS);
/// Allows a file to go on in another one, for which it has a number and a unit. Without it, a file that says that it
/// goes on elsewhere cannot be opened.
void allow_extension(std::int64_t IFILE, std::int64_t extension, std::int64_t IUNIT);
/// Closes an MD-file and those in which it goes on, 0: all. `IERR` is 209 when the file was not open. An error that
/// stands does not keep what was written from its file; it stands afterwards too.
void MACL02(std::int64_t IFIL);
/// Writes all changed pages to their files.
void CLOS02();

} // namespace quav
