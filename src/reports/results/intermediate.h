#pragma once
#include "reports/printer/report.h"
#include "reports/results/records.h"

namespace quav {

/// Prints every value of a result, below what is printed of it already.
void print_all_values(Report& report, const Result& result);

} // namespace quav
