#include "codecheck/hiddenfailures.h"

#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "model/tables/dictionary.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <set>
#include <string>

namespace quav {
namespace {

/// The names of what is selected.
std::set<std::string> selected_names(const char* name_field, const char* mark_field) {
    NamedField name(name_field);
    NamedField mark(mark_field);
    std::set<std::string> names;
    for (const int record : mark.records())
        if (mark.integer(record) == 1) names.insert(name.text<16>(record).str());
    return names;
}

/// What fails in results that read "OK-".
class HiddenFailures {
public:
    explicit HiddenFailures(const std::string& table)
        : names_{table + ".CHR", table + ".CCT", table + ".REA"}, texts_(names_[0].c_str()), check_(names_[1].c_str()),
          reals_(names_[2].c_str()) {}

    /// The name of the value that says so; empty when nothing does.
    std::string in(int record) {
        std::vector<Text<8>> texts = texts_.texts<8>(record);
        texts.resize(3);
        if (!texts[0].view().starts_with("OK")) return {};
        if (texts[2].view().starts_with("**")) return "LBstat";
        const std::optional<CheckParameter>& pressure = pressure_on_plate(check_.text<8>(record));
        if (!pressure) return {};
        return std::abs(real_value(*pressure, reals_.reals(record)).value_or(0)) >= 1 ? "UClat" : "";
    }

private:
    const std::optional<CheckParameter>& pressure_on_plate(const Text<8>& check) {
        const auto [place, fresh] = pressures_.try_emplace(check.str());
        if (fresh) {
            const std::vector<CheckParameter> parameters = check_parameters(check);
            const auto found = std::ranges::find(parameters, Text<8>("UClat"), &CheckParameter::name);
            if (found != parameters.end()) place->second = *found;
        }
        return place->second;
    }

    std::array<std::string, 3> names_;
    NamedField texts_, check_, reals_;
    std::map<std::string, std::optional<CheckParameter>> pressures_; ///< by check
};

} // namespace

Note note_of_hidden_failures() {
    const std::string table = result_table(design_code()).str();
    if (table.empty() || records_in(table) == 0) return {};
    const std::string model_field = table + ".BCM";
    const std::string key_field = table + ".REF";
    NamedField model_name(model_field.c_str());
    NamedField key(key_field.c_str());
    const std::set<std::string> models = selected_names("BCM.NAME", "BCM.TAG");
    const std::set<std::string> resultcases = selected_names("RES.NAME", "RES.TAG");
    HiddenFailures failures(table);
    std::set<std::string> named;
    NamedCount hidden;
    for (const int record : key.records()) {
        const std::string failure = failures.in(record);
        if (failure.empty()) continue;
        const Text<16> model = model_name.text<16>(record);
        Text<8> resultcase;
        CONCBR(2, model, resultcase, key.text<24>(record));
        if (!models.contains(model.str()) || !resultcases.contains(resultcase.str())) continue;
        if (named.insert(model.str()).second) hidden.add(model.str() + " under " + resultcase.str() + ": " + failure);
    }
    return hidden.note("selected Capacity Model reads \"OK-\" beside a failure:",
                       "selected Capacity Models read \"OK-\" beside a failure:");
}

} // namespace quav
