#pragma once
#include "database/fields.h"
#include "services/text/text.h"

// Dynamic fields: lists of open length that belong to a record (DEFDYN defines them, DENREC and DEDREC make and delete
// them with their record).
//
// Modes: JPUT (1) stores over existing values, or fills an empty list; JGET (2) fetches; 5 replaces the whole list;
// 6 appends. IPOS counts from 1. For JGET IPOS 0 and N 0 mean all values, and N returns how many there were.
// What goes wrong is told in a message.

namespace quav {

inline constexpr int JREPL = 5;
inline constexpr int JAPPND = 6;

void DEDYIA(int MODE, int IDTAB, int IAREC, int IDFLD, int IPOS, ByMode<int> N, ArrayByMode<int> IVALS);
void DEDYAR(int MODE, int IDTAB, int IAREC, int IDFLD, int IPOS, ByMode<int> N, ArrayByMode<float> RVALS);
/// All texts of a list that is stored in one call have the length of the caller's texts.
void DEDYAC(int MODE, int IDTAB, int IAREC, int IDFLD, int IPOS, ByMode<int> N, TextsByMode TEXTS);

/// Number of values in a list.
void DEDYNV(int IDTAB, int IAREC, int IDFLD, int& NVAL);
/// Empties a list.
void DEDYRL(int IDTAB, int IAREC, int IDFLD);

/// Makes the dynamic field of a new record an empty list of a kind.
void DEDYIF(int IDTAB, int IDFLD, int IAREC, int KIND);
/// Defines the table that holds the values; before every table with dynamic fields.
void DEDYDT(int& ISTAT);

} // namespace quav
