#pragma once
#include "services/text/text.h"

// The results files that are open, and the result set (the superelement) that is selected in each. All reading concerns
// the current file and its selected set.

namespace quav {

/// Opens a results file on a file number and makes it current. No result set is selected yet.
/// @param STATUS  in "READ", "OLD" and the other statuses of `MAOP02`; out "RESULTS" for a file with results, "ERROR"
///                after a failure, also to write all of the file that was open under this number, else what `MAOP02`
///                answers ("EMPTY")
void OPEN73(int IFIL, TextIn PREFIX, TextIn NAME, TextIn EXT, TextOut STATUS);

enum OpenFileStatus {
    file_no_results = 7341, ///< the directory names no result set
    file_no_slot = 7399,    ///< too many files are open
};
/// Makes an open file the current one for reading and another one for writing; a negative number releases a file.
/// Kinds: "KELDOR", "FORMATTED", "UNFORMATTED", "DEFAULT" (none on this side), "CURRENT" (answers the current file's
/// number).
void RFST73(ByMode<int> IFIN, TextIn KINDIN, ByMode<int> IFOUT, TextIn KINDOUT, int IDEBUG, int& IERR);

enum SelectionStatus {
    set_not_found = 7345,
    set_read_error = -7325,       ///< in the control directory
    set_table_read_error = -7324, ///< in the set's list of data groups
    set_too_many_groups = -7334,
    set_destroyed = -7337,
    set_behind_other_entries = -7346,
};
/// Selects the result set of a superelement in the current file; 0 takes the first one and answers its reference. A
/// damaged data group is left out with a message.
void CSEL73(int& IREF, int& IERR);

/// Reference of the set that is selected in the current file; -1: none.
int selected_result_set();
/// Number of the file that is read; 0: none.
int current_results_file();
/// Closes a results file and forgets all that was known of it. `IERR` tells when not all of it could be written.
void close_results_file(int IFIL);

} // namespace quav
