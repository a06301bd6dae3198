#pragma once
#include "services/text/text.h"

// The library's message log, KELDOR.MLG in the current folder. It is kept only when a unit is set for it, which this
// program does not do; its lines then go to the library's print unit.

namespace quav {

/// Unit on which the log is written; 0: there is none.
inline int message_log_unit = 0;

/// Records an error text of the file routines, dated.
void CMSG00(TextIn TEXT);
/// Records a text without a date.
void MSGA00(TextIn TEXT);

} // namespace quav
