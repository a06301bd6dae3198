#pragma once
#include "resultfile/records/record.h"
#include "resultfile/records/slots.h"
#include "services/text/text.h"

#include <cstdint>
#include <span>

// For other programs, which read and write such files; the commands of this one do not.
//
// The sequential form of results files: the same data groups as a stream of records, as text ("FORMATTED") or as
// unformatted records ("UNFORMATTED"). Each record begins with a head, a name and four numbers:
//
//     GCOORD              5.00000000E+00   1.70000000E+01   0.00000000E+00   1.25000000E+01
//                         3.20000000E+00
//     | 8 characters | 4 fields of 16 columns, of 24 after "FORMAT24" |
//
// Behind "FORMAT24" heads that declare a table or have no name, and "FORMAT24" itself, still have fields of 16 columns.
//
//     name           first numbers                      what follows
//     IEND           0, 2, 4: end of the data; 1: of a superelement's
//     ENDFILE        end of the file
//     IRECSIZE       -, values of an unformatted part of a counted record
//     FORMAT16/24    width of the numbers
//     TEXT, DATE     -, -, lines                        lines of 72 characters
//     any, first -n  -n, size, ...                      a pointer table: see `write_table_record`
//     text group     -, -, 100 lines + characters, same again   lines
//     counted group  values, value 2, 3, 4              the other values
//     other group    value 2, 3, 4, 5                   heads without a name, four more values each
//
// Which layout a data group has tells the kind of its records (groups.h): 4 text, 0 and 1 counted.

namespace quav {

/// Reads the next record of a sequential file and its data group's name.
int read_sequential(ResultFile& file, TextByMode IDGR, ResultRecord& record);

/// Writes the record that declares a data group's pointer table. Its n numbers are -n, IND, the sizes, and for 8-byte
/// records the width 24.16, at least four in all. Groups that every reader knows need none. An I/O status.
int write_table_record(ResultFile& file, TextIn IDGR, std::span<const std::int64_t, 3> ITAB, int IND);

} // namespace quav
