#pragma once
#include "model/tables/dictionary.h"
#include "reports/printer/report.h"
#include "services/text/text.h"

#include <cmath>
#include <optional>
#include <string>
#include <vector>

// What the tables of code-check results have in common: the walk over the results, the choice of those that are
// printed, and the lines that tell what was left out. What a table has of its own it says in a `ResultTable`.

namespace quav {

/// One of the checks, with the meaning of its values.
struct ResultCheck {
    std::vector<CheckParameter> reals;         ///< in result order
    std::vector<CheckParameter> usage_factors; ///< those whose names begin with "UC"
};

/// A result and what it belongs to.
struct Result {
    Text<14> code;
    const ResultCheck* check = nullptr;
    const CheckParameter* sort_parameter = nullptr; ///< none when the result has no value of it
    int model_record = -1;
    Text<16> model;
    Text<3> type;
    Text<8> resultcase;
    bool complex = false; ///< the resultcase
    float phase = 0;      ///< of the governing loads, in degrees
    Text<8> status;
    Text<6> limit_state;
    Text<6> local_buckling;
    std::vector<float> values;

    /// Nothing when the record does not hold a number there: that must never look like a small usage factor.
    std::optional<float> value(const CheckParameter& parameter) const {
        const std::optional<float> value = real_value(parameter, values);
        return value && std::isfinite(*value) ? value : std::nullopt;
    }
};

/// Why a result is left out.
enum class Left { no_parameter, above_maximum, below_minimum, inactive_model, inactive_case, not_worst };

/// What is said of stiffeners and girders whose UCshr05 is above 1; the line that ends with "=" gets the largest one.
extern const std::vector<std::string> shear_note;

struct ResultTable {
    enum class Order { by_value, by_model };
    /// What is printed as one table. MAX-ENTRIES is a number of lines in a model's table, else one of results.
    enum class Unit { report, model, result };

    Order order;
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
void print_results(const ResultTable& table);

/// Prints a box with the choices of DEFINE SORTING.
void SRTHDR(Report& report);

/// Prints a box that says what a result is of.
/// @param complex  shows the phase angle
void print_result_box(Report& report, const Result& result, bool complex, bool with_limit_state);

/// "HKV Code Check Results"
std::string result_heading(const Result& result);
/// Usage factors are shown with two decimals, other values with an exponent.
bool is_usage_factor(TextIn name);
void put_value(Report& report, int field, const CheckParameter& parameter, const Result& result);
void put_phase(Report& report, int field, const Result& result);

} // namespace quav
