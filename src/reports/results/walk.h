#pragma once
#include "reports/printer/report.h"
#include "reports/results/records.h"

#include <string>
#include <vector>

// The walk over the results of the current design code: it chooses those that are printed, and tells what was left out.
// What a table has of its own it says in a `ResultListing`.

namespace quav {

/// Why a result is left out.
enum class Left { no_parameter, above_maximum, below_minimum, inactive_model, inactive_case, not_worst };

/// What is said of stiffeners and girders whose UCshr05 is above 1; the line that ends with "=" gets the largest one.
extern const std::vector<std::string> shear_note;

struct ResultListing {
    /// What is printed as one table. MAX-ENTRIES is a number of lines in a model's table, else one of results.
    enum class Unit { report, model, result };

    ResultRecords::Order order;
    Unit unit;
    /// Opens a table that has lines for several results.
    /// @param begins_report  nothing was printed before
    void (*open)(Report& report, const Result& first, bool begins_report) = nullptr;
    void (*print)(Report& report, const Result& result, bool begins_report);
    /// In this order: a result is counted under the first that it fails.
    std::vector<Left> tests = {Left::inactive_model, Left::not_worst,     Left::inactive_case,
                               Left::no_parameter,   Left::above_maximum, Left::below_minimum};
    /// The counts that are printed, in this order.
    std::vector<Left> told = {Left::no_parameter,   Left::above_maximum, Left::below_minimum,
                              Left::inactive_model, Left::inactive_case, Left::not_worst};
    std::vector<std::string> note = shear_note;
    bool note_in_variant = false;               ///< also when the code leaves UCshr05 out of the largest usage factor
    std::vector<std::string> variant_note = {}; ///< always printed for that code
};

/// Prints the results of the current design code.
void print_results(const ResultListing& table);

} // namespace quav
