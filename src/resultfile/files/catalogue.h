#pragma once
#include "resultfile/files/wordfile.h"
#include "services/text/text.h"

#include <cstdint>
#include <span>
#include <string>

// The files that the library has open, by an index that they keep while they are open.

namespace quav {

struct CatalogueFile {
    WordFile words; ///< behind a direct-access file
    bool sequential = false;
    std::int64_t unit = 0;
    std::string name;
    std::int64_t NWS = 1;   ///< sector length
    std::int64_t limit = 0; ///< end of the data in words; while negative, its magnitude moves with every transfer
    std::int64_t IST = 0;   ///< words moved since it was last fetched; negative: not counted
    // Sequential files
    std::int64_t position = 1;
    std::int64_t record_words = 0; ///< words of each record
    std::int64_t moved = 0;        ///< words moved in all; negative: not counted
};
/// The file at an index; nothing when there is none.
CatalogueFile* catalogue_file(std::int64_t INDX);
/// An index behind all that are taken, which it reserves. They are `index_step` apart.
std::int64_t reserve_index();
inline constexpr std::int64_t index_step = 19;
/// The index at which MD-file N is opened.
constexpr std::int64_t index_of(std::int64_t N) {
    return index_step * (N - 1) + 1;
}
/// Closes all files.
void clear_catalogue();

enum Organisation : std::int64_t { sequential_records = 1, direct_access = 2 };

/// What a failed open answers. The names of most stand in `MAOP02`, which tells the user.
enum CatalogueError : std::int64_t {
    catalogue_bad_index = -1,
    catalogue_bad_sector = -2,
    catalogue_bad_status = -3,
    catalogue_no_space = -7,
    catalogue_locked = -10,
    catalogue_not_found = -11,
    catalogue_exists = -12,
    catalogue_not_created = -13,
    catalogue_bad_name = -14,
    catalogue_no_access = -15,
    catalogue_rename_failed = -16,
    catalogue_name_too_long = -17,
    catalogue_read_only = -18,
};

/// Opens a file at an index: 0, or a `CatalogueError`.
/// @param MXPHYS  words that it may hold
/// @param ISTAT   a `FileStatus`; on return `status_unknown` for a file with data, `status_empty`,
///                `status_without_data` for an old file that holds none, `status_read` when it may only be read
std::int64_t ICAT00(std::int64_t INDU, std::int64_t NWS, std::int64_t& MXPHYS, std::int64_t IU, TextIn CNAME,
                    int& ISTAT, std::int64_t IORG);
/// Opens a scratch file; its index comes back in `IU`. A negative unit is that of a sequential file.
std::int64_t SCRT00(std::int64_t& IU, std::int64_t NWS, std::int64_t& MXPHYS);

/// The byte order of the file at an index: -2 to be found when it is opened, other negative numbers native, 1 forced to
/// be turned round, 2 found to be of the other order. A value other than 0 is set first.
std::int64_t SWPOPT(std::int64_t value, std::int64_t INDX);
/// In a file of the other byte order, puts the characters of the text item that begins here in order. The item's length
/// in items; 0 for any other file.
std::int64_t TXRORD(std::int64_t INDX, std::span<std::int32_t> item);

} // namespace quav
