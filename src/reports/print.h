#pragma once
#include "services/text/text.h"

#include <span>

namespace quav {

/// Action: prints what the option names ("SCOPE", "RESUL", "SUPER", "SECT", "MAT", "CM", "CMA", "CML", "CCR", "SLCT",
/// "NOMEN" or "DEFIN") and the parameter store selects. The table in print.cpp leads from the option to the report.
void UTPRNT(TextIn option);

/// A report that lists records of one database table, all in one printed table. False when the user wants no more or
/// something failed; then nothing further is printed.
using RecordReport = bool (*)(std::span<const int> records);

} // namespace quav
