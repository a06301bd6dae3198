#pragma once
#include "services/text/text.h"

// A capacity model and a resultcase together own one load record (table CML) and one result record (CCA, CCH or
// CCN). Both are found by the key RESULTCASE;MODEL of 24 characters.

namespace quav {

/// Composes and splits the pair key.
/// @param mode  3 key out of both names, 1 model name out of key and resultcase, 2 resultcase name out of the key
void CONCBR(int mode, TextByMode model, TextByMode resultcase, TextByMode key);

/// Finds the record of a pair in table "CML", "CCA", "CCH" or "CCN"; -1 when there is none. The longest names share
/// a key, so never look a pair up by the key alone: here the record's own model name decides.
void FNDPAR(TextIn table, TextIn model, TextIn resultcase, int& record);
bool has_pair(TextIn table, TextIn model, TextIn resultcase);

/// The same, but makes the record when there is none: its key and model name are put, all else is empty.
/// @param reals, texts  lengths of a new result record's arrays; a load record has none
/// @param status        1 found, 0 created, -1 could not be created
void FOCPAR(TextIn table, TextIn model, TextIn resultcase, int reals, int texts, int& record, int& status);

/// Makes the record of a pair that has none yet, for callers that have just looked for it.
/// @param status  0 created, -1 could not be created
void add_pair(TextIn table, TextIn model, TextIn resultcase, int reals, int texts, int& record, int& status);

} // namespace quav
