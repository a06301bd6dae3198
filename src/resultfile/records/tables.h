#pragma once
#include "resultfile/records/groups.h"
#include "services/text/text.h"

#include <cstdint>
#include <span>

// For other programs, which write results files; the commands of this one only read them.
//
// Making the pointer tables of data groups in the file that is written. A table whose size is not known yet is
// temporary: it is a list of record addresses in a CD area of its own, until it is completed. Its file is not closed
// before that, or the table is lost.
//
// A write that failed leaves its error in `IERR` (files/parameters.h). Until the caller sets that to 0, all further
// writing does nothing and answers a negative status: a program may look once, at the end.

namespace quav {

enum TableStatus {
    table_made = 0,
    table_record_known = 7307, ///< two records have the same reference values: the first one counts
    table_exists = 7310,
    table_kept = 7333,        ///< it would lose records by the size asked for
    table_wrong_file = -7308, ///< the current file is not one of the library's own
    table_no_slot = -7311,    ///< no room for a further temporary table
    table_failed = -7312,
    table_no_room = -7313,
    table_write_error = -7314,
    table_no_record_room = -7318,
    table_file_read_only = -7319,
    table_not_released = -7322,
    table_unreadable = -7324,
    table_too_many = -7334,
    table_too_large = -7335,
    table_destroyed = -7337,
    table_bad_header = -7399,
};

/// Makes the pointer table of a data group, or changes its size; every record keeps its reference values. In a
/// sequential file it is one record.
/// @param ITAB  largest reference value of each dimension; 0 leaves it open
/// @param IND   100 for 4-byte, 200 for 8-byte records + 10 x kind of record + number of reference values
void PTAB73(TextIn IDGR, std::span<const int> ITAB, int IND, int& IERR);
/// Completes a temporary table: it goes to the file, as large as its records need. Any other table stays as it is.
void PTCL73(TextIn IDGR, int& ISTAT);
/// Reads (`IOP` 0, 1) or writes (2) the header of a group's table. A new one gets its room in the file, and so does the
/// table.
void PHED73(TextIn IDGR, DataGroup& group, int IOP, int& ISTAT);

/// Finds a data group of the file that is written; nothing when it has no table there. `ISTAT` as for `FDGR73`.
DataGroup* DGRTYP(TextIn IDGR, int& NREF, int& IREC, int& ISTAT);
/// Hands out room for a record of `NW` 4-byte values in a file and gives its item address. Records of a class lie
/// together. `IFILE` 0 gives back what is left.
void CHNK73(TextIn IDGR, int ICLS, int NREF, int IFILE, std::int64_t& IP, std::int64_t NW, int& ISTAT);

/// Completes all temporary tables of a file; the status of the first one that failed.
int complete_tables(int file);
/// Forgets the room for records in a file that is going to be closed, and gives back what was not used.
void release_record_room(int file);

} // namespace quav
