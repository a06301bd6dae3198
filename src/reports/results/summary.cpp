/*
 * Prints one table with a line for each result that passes the selection, headed by the value that
 * the results are sorted on. `CCRSUM` hands the two callbacks and its order of tests to
 * `print_results`, which calls `open` at most once for the headings and then `print` for each
 * result that is kept. Both callbacks count fields from 1 in the order of the list given to
 * `report.open`, so that list and the enumerators must change together.
 */
#include "reports/results/results.h"

#include "reports/results/common.h"
#include "reports/results/walk.h"

namespace quav {

namespace {

enum Field { status = 1, sort_value, local_buckling, resultcase, limit_state, phase, model, type };

void open(Report& report, const Result& first, bool) {
    const CheckParameter unknown{.name = "Unknown", .text = "", .real = true};
    // `first` has no sort parameter when the walk opens the table although no result has one;
    // `unknown` then supplies the heading.
    const CheckParameter& sorted = first.sort_parameter != nullptr ? *first.sort_parameter : unknown;
    const bool factor = is_usage_factor(sorted.name);
    // Fields after the sort value move 4 columns right when it is not a usage factor: "LBstat"
    // starts at 20 or at 24.
    const int shift = factor ? 0 : 4;
    report.open({.routine = "CCRTBS",
                 .name = "SUMMRY",
                 .mode = 1,
                 .headers = {result_heading(first), "Summary Table"},
                 .fields = {{"Status", "Check status", "A", 8, 0, 1},
                            {sorted.name.str(), sorted.text.str(), factor ? "F" : "E", factor ? 6 : 0, 2, 10},
                            {"LBstat", "Local Buckling status", "A", 7, 0, 20 + shift},
                            {"Res-Name", "Resultcase name", "A", 8, 0, 28 + shift},
                            {"L-stat", "Resultcase Limit-state", "A", 6, 0, 37 + shift},
                            {"Phas", "Phase angle", "I", 4, 0, 44 + shift},
                            {"Capacity-Model", "Basic Capacity Model name", "A", 16, 0, 53 + shift},
                            {"Type", "Basic Capacity Model type", "A", 4, 0, 70 + shift}}});
    report.nomenclature();
    SRTHDR(report);
    report.heads();
}

void print(Report& report, const Result& result, bool) {
    report.put(status, result.status);
    // The pointer is not null here, because `no_parameter` is among the tests and such results
    // never get this far.
    put_value(report, sort_value, *result.sort_parameter, result);
    report.put(local_buckling, result.local_buckling);
    report.put(resultcase, result.resultcase);
    report.put(limit_state, result.limit_state);
    put_phase(report, phase, result);
    report.put(model, result.model);
    report.put(type, result.type);
    report.row();
}

} // namespace

void CCRSUM() {
    const std::vector<Left> tests{Left::no_parameter,   Left::above_maximum, Left::below_minimum,
                                  Left::inactive_model, Left::not_worst,     Left::inactive_case};
    print_results({
        .order = ResultRecords::Order::by_value,
        .unit = ResultListing::Unit::report,
        .open = open,
        .print = print,
        .tests = tests,
        .told = tests,
        .note_in_variant = true,
    });
}

} // namespace quav
