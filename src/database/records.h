#pragma once
#include <span>

// Records of a table: made, deleted, walked. A record is named by its address IAREC, -1 meaning none. The address of a
// deleted record is told apart from that of a record that later takes its place.

namespace quav {

/// The steps of a walk (JDIRCT): to the next record, in the order in which they were made, or to the one before.
inline constexpr int next_record = 11;
inline constexpr int previous_record = 12;

/// New record of a table without lists; its values are cleared, its addresses -1. IAREC is -1 on a failure.
void DSRECN(int IDTAB, int& IAREC, int& ISTAT);

/// New record of a table with lists.
/// @param NVFLD   number of lists: all that the table has
/// @param ASZFLD  length of each: values, or characters of a `string`
/// @param AIDFLD  their fields, in the order of ASZFLD
void DSRECV(int IDTAB, int NVFLD, std::span<const int> ASZFLD, std::span<const int> AIDFLD, int& IAREC, int& ISTAT);

/// Whether a record has found no room since the last save, also one for the values of a list of open length (values.h),
/// which fails in no other way. The first is told; who makes many records ends there.
bool database_full();

/// Deletes a record; its space is used again.
void DSRECD(int IDTAB, int IAREC);

/// The record after (JDIRCT 11) or before (12) IAREC. From -1 the walk starts, and at its end it gives -1.
void DSADAD(int IDTAB, int JDIRCT, int& IAREC);

/// The record at position IXKEY, counted from 1, in the order of a key. Outside 1 to the number of records the run
/// stops: callers test first.
/// @param JKSIGN  '#' or '$' for a two-way key, otherwise JNONE
void DSADIX(int IDTAB, int IDFLD, int JKSIGN, int IXKEY, int& IAREC);

} // namespace quav
