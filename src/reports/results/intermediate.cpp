/*
 * Prints a result as a box followed by a table with the values of its check. CCRMED hands print to
 * print_results, to be called for one result at a time in model order; form_for builds the table
 * form from the check of that result, so the names change with the check. print_all_values uses
 * the same form but leaves out the box, for a result that has been printed in part already.
 */
#include "reports/results/intermediate.h"

#include "reports/results/common.h"
#include "reports/results/results.h"
#include "reports/results/walk.h"

namespace quav {

namespace {

TableForm form_for(const Result& result) {
    FormBlock block{.title = " ", .type = "E"};
    // The names go in the order of the check's reals, and block(1, result.values) pairs them with
    // the values by position, so the two orders must agree.
    for (const CheckParameter& parameter : result.check->reals) block.names.push_back(parameter.name.str());
    return {.routine = "CCRTBI",
            .name = "MEDIUM",
            .mode = 1,
            .headers = {result_heading(result), "Intermediate Table"},
            .nomenclature = {"Parameter   Name of code check parameter", "Value       Value of parameter"},
            .blocks = {block}};
}

void print(Report& report, const Result& result, bool begins_report) {
    report.open(form_for(result));
    // The nomenclature and the sorting header go only with the result that begins the report.
    if (begins_report) {
        report.nomenclature(false, true);
        SRTHDR(report);
        report.keep_section(7);
    } else {
        report.keep_with_blocks(8);
    }
    report.line();
    print_result_box(report, result, result.complex, true);
    report.heads();
    report.block(1, result.values);
}

} // namespace

void print_all_values(Report& report, const Result& result) {
    report.open(form_for(result));
    report.keep_with_blocks(4);
    report.line();
    report.line("INTERMEDIATE CODE CHECK RESULTS:");
    report.line();
    report.heads();
    report.block(1, result.values);
}

void CCRMED() {
    print_results({
        .order = ResultRecords::Order::by_model,
        .unit = ResultListing::Unit::result,
        .print = print,
        .note = {"", "NOTE!!  Maximum UCshr05 =", "UCshr05 > 1.0 indicates that the structure is too shear stiff.",
                 "This means that the interaction equations (HKV-RP-K407 Sec 7.7)",
                 "forming UCint are strictly not valid. The stiffener's effective",
                 "shear area need to be reduced to account for interaction of the",
                 "shear with the moment and axial force in the stiffener. This",
                 "may be achieved by e.g. reducing the stiffener's web height.", ""},
    });
}

} // namespace quav
