/*
 * Prints code check results with one line each, grouped by capacity model. print_results walks
 * through the records and calls open for the heads and print for the lines. The value columns are
 * not fixed: both functions take them from shown_values, so heads and lines agree as long as the
 * results below one head share their check and sort parameter.
 */
#include "reports/results/results.h"

#include "reports/results/common.h"
#include "reports/results/walk.h"

namespace quav {

namespace {

// The numbers follow the order of the fields in open, counted from 1, so the values begin at 4.
enum Field { status = 1, resultcase, phase, first_value };

/// The parameter by which results are sorted, then the usage factors.
std::vector<CheckParameter> shown_values(const Result& result) {
    // The sort parameter is counted too, which leaves room for 14 further factors.
    constexpr std::size_t most = 15;
    std::vector<CheckParameter> shown{*result.sort_parameter};
    // A sort parameter that is itself a usage factor already stands in front and would otherwise
    // get a second column.
    for (const CheckParameter& factor : result.check->usage_factors)
        if (factor.index != shown.front().index && shown.size() < most) shown.push_back(factor);
    return shown;
}

void open(Report& report, const Result& first, bool begins_report) {
    const CheckParameter& sorted = *first.sort_parameter;
    TableForm form{.routine = "CCRTBB",
                   .name = "BRIEF",
                   .headers = {result_heading(first), "Brief Table"},
                   .fields = {{"Status", "Check status", "A", 8},
                              {"Res-Name", "Resultcase name", "A", 8},
                              {"Phas", "Phase angle", "I", 4}},
                   .nomenclature = {"Status      Check status"}};
    for (const CheckParameter& value : shown_values(first)) {
        const bool factor = is_usage_factor(value.name);
        const char* text = value.index == sorted.index ? "Sort Parameter" : "Unity Criterion Factor";
        // The six characters of a usage factor are the width that put_value fits its text into.
        form.fields.push_back({value.name.str(), text, factor ? "F" : "E", factor ? 6 : 9, 2});
    }
    // The "UC*" line below covers the usage factors; another sort parameter needs a line of its
    // own.
    if (!is_usage_factor(sorted.name)) {
        Text<12> name = sorted.name;
        form.nomenclature.push_back(std::string(name.view()) + sorted.text.str());
    }
    for (const char* line :
         {"UC*         Unity Criterion Factors", "Res-Name    Resultcase name", "Phas        Phase angle"})
        form.nomenclature.emplace_back(line);
    report.open(form);
    // The nomenclature and the sorting box belong to the whole report, the heads to each opening.
    if (begins_report) {
        report.nomenclature(false, true);
        SRTHDR(report);
    }
    // The five lines of the loop below: two empty ones, the model, the type and an empty one.
    // Number and list must change together.
    report.keep_section(5);
    for (const std::string& line : {std::string(), std::string(), "Capacity Model: " + first.model.str(),
                                    "Type          : " + first.type.str(), std::string()})
        report.line(line);
    report.heads();
}

void print(Report& report, const Result& result, bool) {
    report.put(status, result.status);
    report.put(resultcase, result.resultcase);
    put_phase(report, phase, result);
    int field = first_value;
    for (const CheckParameter& value : shown_values(result)) put_value(report, field++, value, result);
    report.row();
}

} // namespace

void CCRBRF() {
    // Results are also left out for an inactive model or a missing parameter, but these two
    // reasons are not in the told list.
    print_results({
        .order = ResultRecords::Order::by_model,
        .unit = ResultListing::Unit::model,
        .open = open,
        .print = print,
        .tests = {Left::inactive_model, Left::not_worst, Left::no_parameter, Left::inactive_case, Left::above_maximum,
                  Left::below_minimum},
        .told = {Left::above_maximum, Left::below_minimum, Left::inactive_case, Left::not_worst},
    });
}

} // namespace quav
