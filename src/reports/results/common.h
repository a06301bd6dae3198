#pragma once
#include "reports/printer/report.h"
#include "reports/results/records.h"

// What the tables of results print alike.

namespace quav {

/// Prints a box with the choices of DEFINE SORTING.
void SRTHDR(Report& report);

/// Prints a box that says what a result is of.
/// @param complex  shows the phase angle
void print_result_box(Report& report, const Result& result, bool complex, bool with_limit_state);

/// "HKV Code Check Results"
std::string result_heading(const Result& result);
void put_value(Report& report, int field, const CheckParameter& parameter, const Result& result);
void put_phase(Report& report, int field, const Result& result);

} // namespace quav
