#pragma once
#include "services/text/text.h"

#include <span>

// Keys keep the records of a table in the order of a field's values: a record is found by its key, or by its position
// in that order (DSADIX). Equal keys stand in the order in which they were stored. Texts compare by their character
// codes, arrays value by value. A new record's key is cleared until it is stored.

namespace quav {

/// The orders of an array key (JKSIGN): from the first value, or from the last. Only a two-way key has both; every
/// other key takes JNONE and is ordered from the first.
inline constexpr int from_first = '#';
inline constexpr int from_last = '$';

/// First record whose key equals KEY. IAREC is -1 when there is none; IXKEY is then the position where it would stand.
void DSFNDC(int IDTAB, int IDFLD, TextIn KEY, int& IXKEY, int& IAREC);
void DSFNDI(int IDTAB, int IDFLD, int KEY, int& IXKEY, int& IAREC);
/// @param LENGTH  number of values in KEY, at least as many as the key has
void DSKIA1(int IDTAB, int IDFLD, int JKSIGN, std::span<const int> KEY, int LENGTH, int& IXKEY, int& IAREC);

/// What DSSORT does (JSORT): keep a key in order no longer, while many records are made; or sort it and keep it so.
inline constexpr int stop_sorting = 31;
inline constexpr int sort_and_keep = 32;
void DSSORT(int IDTAB, int IDFLD, int JKSIGN, int JSORT);

} // namespace quav
