/*
 * Turns the stored result records of a design code into Result values that the reports can print.
 * ResultRecords holds the fields of the result table and of the models and resultcases; read finds
 * a record by its position in one of two orders, takes its values and texts, and looks up the
 * model and resultcase by name. The dictionary of each check is kept in checks_ after its first
 * use, and results point into it, so they must not outlive the ResultRecords.
 */
#include "reports/results/records.h"

#include "database/keys.h"
#include "database/records.h"
#include "model/tables/loadkey.h"

#include <cmath>

namespace quav {

bool is_usage_factor(TextIn name) {
    return name.view().starts_with("UC");
}

std::optional<float> Result::value(const CheckParameter& parameter) const {
    const std::optional<float> value = real_value(parameter, values);
    // NaN and infinity count as no value, so callers have a single case to handle.
    return value && std::isfinite(*value) ? value : std::nullopt;
}

ResultRecords::Check::Check(TextIn name) {
    for (const CheckParameter& parameter : check_parameters(name)) {
        // The size before the push is the index that the parameter gets: real, text, real gives 0,
        // -1, 1.
        positions.push_back(parameter.real ? static_cast<int>(result_check.reals.size()) : -1);
        if (!parameter.real) continue;
        result_check.reals.push_back(parameter);
        if (is_usage_factor(parameter.name)) result_check.usage_factors.push_back(parameter);
    }
}

const CheckParameter* ResultRecords::Check::real_at(int position) const {
    if (position < 1 || position > static_cast<int>(positions.size())) return nullptr;
    const int i = positions[static_cast<std::size_t>(position - 1)];
    return i < 0 ? nullptr : &result_check.reals[static_cast<std::size_t>(i)];
}

ResultRecords::ResultRecords(const std::string& table, TextIn code)
    : code_(code), reference_(table + ".REF"), model_(table + ".BCM"), check_(table + ".CCT"),
      by_value_(table + ".RSK"), by_model_(table + ".RCK"), parameter_(table + ".KID"), phase_(table + ".PHS"),
      reals_(table + ".REA"), texts_(table + ".CHR") {}

Result ResultRecords::read(int position, Order order) {
    const bool by_value = order == Order::by_value;
    NamedField& key = by_value ? by_value_ : by_model_;
    int record = -1;
    DSADIX(key.table(), key.number(), by_value ? JNONE : from_first, position, record);

    Result result;
    result.code = code_;
    const Text<8> check_name = check_.text<8>(record);
    // try_emplace builds a Check only for a new name, and map elements stay in place when others
    // are added, so the pointers in earlier results remain valid.
    const Check& check = checks_.try_emplace(check_name.str(), check_name).first->second;
    result.check = &check.result_check;
    result.phase = phase_.real(record);
    result.values = reals_.reals(record);
    const CheckParameter* parameter = check.real_at(parameter_.integer(record));
    if (parameter != nullptr && result.value(*parameter)) result.sort_parameter = parameter;
    std::vector<Text<8>> texts = texts_.texts<8>(record);
    // A record with fewer texts is filled up with default ones, so that the indexing below stays
    // in range.
    texts.resize(result_text::count);
    result.status = texts[result_text::verdict];
    result.limit_state = texts[result_text::limit_state];
    result.local_buckling = texts[result_text::local_buckling];

    // By their names: what stands in a file about records may be wrong.
    result.model = model_.text<16>(record);
    result.model_record = model_name_.find(result.model);
    if (result.model_record != -1) {
        result.type = model_type_.text<3>(result.model_record);
        result.model_selected = model_mark_.integer(result.model_record) == 1;
    }
    // Fills the resultcase from the reference, so it must come before the lookup by that name.
    CONCBR(2, result.model, result.resultcase, reference_.text<24>(record));
    if (const int resultcase = case_name_.find(result.resultcase); resultcase != -1) {
        result.complex = case_complex_.integer(resultcase) != 0;
        result.resultcase_selected = case_mark_.integer(resultcase) == 1;
    }
    return result;
}

} // namespace quav
