#pragma once
#include "resultfile/records/record.h"
#include "services/text/text.h"

#include <initializer_list>
#include <span>

// Reading the records of the selected result set. Records stand in data groups ("GNODE", "GELMNT1") and are found by up
// to three reference values. Every call answers its own status: 0, a condition (positive) or an error (negative).

namespace quav {

enum RecordStatus {
    record_read = 0,
    record_file_end = 7301,   ///< sequential files: end of the result data
    record_set_end = 7302,    ///< sequential files: end of a superelement's results
    record_group_end = 7303,  ///< no further record; the next call begins again
    record_cut = 7304,        ///< longer than the array given
    record_outside = 7305,    ///< reference values that the group cannot have
    record_none = 7306,       ///< no record with these reference values
    record_no_group = 7309,   ///< the set has no such data group
    record_unfinished = 7321, ///< the group's table is temporary
    record_unknown_group = 7331,
    record_beyond = 7332,      ///< the part asked for lies behind the record
    record_more_follow = 7351, ///< a further record with the same reference values follows
    record_last_of_chain = 7352,
    record_wide_numbers = 7354,     ///< sequential files: numbers are of 24 columns from here on
    record_stream_end = -7301,      ///< sequential files: end of the file
    record_no_part = -7304,         ///< the array given is too short for any part of the record
    record_wrong_kind = -7301,      ///< no text record
    record_wrong_file = -7308,      ///< the current file is of another kind
    record_table_error = -7324,     ///< the group's table cannot be read
    record_error = -7325,           ///< the record cannot be read
    record_formatted_error = -7326, ///< a sequential file cannot be read
    record_unformatted_error = -7327,
    record_text_error = -7335, ///< a text runs past the record's end
    record_destroyed = -7356,
};
/// True when a record was delivered.
constexpr bool has_record(int status) {
    return status == record_read || status == record_cut || status == record_more_follow ||
           status == record_last_of_chain;
}

/// True when the selected result set has no such data group, whether or not the library knows the name.
constexpr bool lacks_group(int status) {
    return status == record_no_group || status == record_unknown_group;
}

/// How often something on the results files of this run could not be read. Who must not take that for something that
/// is not there compares the number before and after.
int failed_reads();
/// Tells and counts a record that was read, but lacks a value which it must have, or has no number in its place.
void incomplete_record(const ResultRecord& record);
/// The same for a record that another one names and that is not there.
void missing_record(TextIn IDGR, int reference);

/// Reads the record with these reference values.
void GRES73(TextIn IDGR, std::span<const int> IREF, ResultRecord& record, int& IERR);
inline void GRES73(TextIn IDGR, int reference, ResultRecord& record, int& IERR) {
    GRES73(IDGR, std::span<const int>(&reference, 1), record, IERR);
}
inline void GRES73(TextIn IDGR, std::initializer_list<int> references, ResultRecord& record, int& IERR) {
    GRES73(IDGR, std::span<const int>(references.begin(), references.size()), record, IERR);
}
/// The same into an array of NWMAX reals; NW is the number of values stored there.
void GRES73(TextIn IDGR, int& NW, std::span<const int> IREF, int NIREF, std::span<float> RDATA, int NWMAX, int& IERR);

/// Reads the next record of a data group, in the order of the reference values; `record_group_end` after the last one.
/// Of a sequential file it reads the next record, whatever it is, and answers its data group. A group that the files in
/// use do not have then gives `record_no_group` or `record_unknown_group` with the record.
void GREC73(TextByMode IDGR, ResultRecord& record, int& IERR);
void GREC73(TextByMode IDGR, int& NW, std::span<float> RDATA, ByMode<int> NWMAX, int& IERR);
/// Puts a data group back to its first record. Walk orders, for groups of two reference values: 1 the second one runs
/// fastest, 2 the first one; 0 keeps the order.
void RWND73(TextIn IDGR, int IORD, int& IERR);

/// Reads a record from value IPTR on, or of a sequential file the next part of a record that was cut; NWG is the number
/// of values, or the record's length where nothing was read.
void GREM73(TextIn IDGR, int& NWG, std::span<const int> IREF, int NREF, int IPTR, std::span<float> RDATA, int NWR,
            int& IERR);

/// Counts the records of a data group.
/// @param IREF  largest reference value in use, for each of the group's NREF reference values; walk to this number, not
///              to the count: references may be unused
void GNRC73(TextIn IDGR, int& NREC, std::span<int> IREF, int& NREF, int& IERR);

/// Reads a text record, as "TDSETNAM": an optional name (NNAM 0 or 1) and up to NLMAX lines.
void GTXT73(TextIn IDGR, std::span<const int> IREF, int NIREF, TextOut NAME, int& NNAM, int NLMAX, TextsOut TEXT,
            int& NLINE, int& IERR);

} // namespace quav
