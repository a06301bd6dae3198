#pragma once
#include "services/text/text.h"

#include <cstdint>

// Who may write where in an MD-file: each file that is written has an allocation account of the areas that are handed
// out and of the free ones between and behind them. Areas are whole sectors. All report through `IERR`.
//
// The file keeps the account in its directory's "ALLOCATE" entry, V = 21: ten 8-byte integers, or in a file of 4-byte
// integers ten of these, whose addresses count items, and ten unused items.

namespace quav {

/// The CD area in which the accounts take their room.
inline constexpr std::size_t accounts_cd_area = 10;

/// Hands out room for `NW` 4-byte values or for `NW` words and returns its item or word address. A negative `IFILE`
/// allows another file of the same kind when this one is four fifths full; `IFILE` is then the file taken. `IERR` -3:
/// no room, -319: the file is only read.
std::int64_t IAMS03(std::int64_t& IFILE, std::int64_t NW);
std::int64_t IAMI03(std::int64_t& IFILE, std::int64_t NW);
/// Take an area back. `IERR` 1 when it was not handed out.
void REMS03(std::int64_t IFILE, std::int64_t IP, std::int64_t NW);
void REMI03(std::int64_t IFILE, std::int64_t IP, std::int64_t NW);
/// Prints a file's account.
void ALDM03(std::int64_t IFILE);

/// Sets up a file's account when the file is opened, by the status word of `MAOP02`.
/// @param IALLOC   0: the file gets no account
/// @param MAXSIZE  words that the file may hold
/// @param IPOS     item address of the "ALLOCATE" entry, which is written or read there
void ALMD03(std::int64_t IFILE, std::int64_t NWR, std::int64_t IALLOC, std::int64_t& MAXSIZE, TextIn STATUS,
            std::int64_t& IPOS);

/// Writes the account back into its file's directory, when it is kept there.
void save_account(std::int64_t IFILE);
/// Drops the account of a file that was closed: the next one under its number need not have any.
void forget_account(std::int64_t IFILE);
/// Starts with no accounts, for so many files.
void clear_accounts(std::int64_t files);

} // namespace quav
