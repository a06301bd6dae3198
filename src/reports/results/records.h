#pragma once
#include "model/tables/dictionary.h"
#include "model/tables/fields.h"
#include "services/text/text.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// The result records of a design code, with the capacity models and resultcases that they belong to.

namespace quav {

/// Usage factors are shown with two decimals, other values with an exponent.
bool is_usage_factor(TextIn name);

/// One of the checks, with the meaning of its values.
struct ResultCheck {
    std::vector<CheckParameter> reals; ///< in result order
    std::vector<CheckParameter> usage_factors;
};

/// A result and what it belongs to.
struct Result {
    Text<14> code;
    const ResultCheck* check = nullptr;
    const CheckParameter* sort_parameter = nullptr; ///< none when the result has no value of it
    int model_record = -1;
    Text<16> model;
    Text<3> type;
    bool model_selected = false;
    Text<8> resultcase;
    bool resultcase_selected = false;
    bool complex = false; ///< the resultcase
    float phase = 0;      ///< of the governing loads, in degrees
    Text<8> status;
    Text<6> limit_state;
    Text<8> local_buckling;
    std::vector<float> values;

    /// Nothing when the record does not hold a number there: that must never look like a small usage factor.
    std::optional<float> value(const CheckParameter& parameter) const;
};

class ResultRecords {
public:
    /// @param table  of the code's results, "CCH"
    ResultRecords(const std::string& table, TextIn code);

    enum class Order { by_value, by_model };
    /// The result at a position of the order, from 1.
    Result read(int position, Order order);

private:
    /// A check's dictionary, read once.
    struct Check {
        explicit Check(TextIn name);
        /// The real parameter at a position of the dictionary, from 1.
        const CheckParameter* real_at(int position) const;
        ResultCheck result_check;
        std::vector<int> positions; ///< among the reals, -1 for a text
    };

    Text<14> code_;
    std::map<std::string, Check> checks_;
    NamedField reference_, model_, check_, by_value_, by_model_, parameter_, phase_, reals_, texts_;
    NamedField model_name_{"BCM.NAME"}, model_type_{"BCM.TYP"}, model_mark_{"BCM.TAG"};
    NamedField case_name_{"RES.NAME"}, case_complex_{"RES.CPLX"}, case_mark_{"RES.TAG"};
};

} // namespace quav
