/*
 * Looks for selected models whose verdict is OK although a value outside that verdict fails. A
 * first pass over the result records keeps for each model the first failure under a marked
 * resultcase; a second pass over the models joins them to it by name and drops those not marked.
 * `HiddenFailures` judges one record at a time and remembers for each check which value to read.
 * The note then names the models one by one or, when they are many, by topic.
 */
#include "codecheck/hiddenfailures.h"

#include "model/capacitymodel.h"
#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "model/tables/dictionary.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <string>
#include <vector>

namespace quav {
namespace {

/// What fails in results that read "OK-".
class HiddenFailures {
public:
    HiddenFailures(const std::string& table, TextIn code)
        : names_{table + ".CHR", table + ".CCT", table + ".REA"}, texts_(names_[0].c_str()), check_(names_[1].c_str()),
          reals_(names_[2].c_str()), half_shear_counts_(code != HKV_without_half_shear) {}

    /// The name of the value that says so; empty when nothing does.
    std::string in(int record) {
        std::vector<Text<8>> texts = texts_.texts<8>(record);
        // A record with fewer than three texts is filled up, so that the indexes 0 and 2 below
        // exist.
        texts.resize(3);
        if (!texts[0].view().starts_with("OK")) return {};
        if (texts[2].view().starts_with("**")) return "LBstat";
        const std::optional<CheckParameter>& value = value_beside_verdict(check_.text<8>(record));
        if (!value) return {};
        // The sign does not matter: -1.2 fails as 1.2 does, 0.99 does not, and a value that is
        // absent counts as 0.
        return std::abs(real_value(*value, reals_.reals(record)).value_or(0)) >= 1 ? value->name.str() : "";
    }

private:
    /// The pressure on a plate, and half the shear resistance in results of the variant of HKV that leaves it out: they
    /// stay when HKV itself is selected.
    const std::optional<CheckParameter>& value_beside_verdict(const Text<8>& check) {
        // A check without such a value is remembered too, so its parameters are searched only
        // once. References into a map stay valid when entries are added.
        const auto [place, fresh] = values_.try_emplace(check.str());
        if (fresh)
            for (const CheckParameter& parameter : check_parameters(check))
                if (parameter.name == "UClat" || (half_shear_counts_ && parameter.name == "UCshr05"))
                    place->second = parameter;
        return place->second;
    }

    // Declared before the fields because members are initialised in this order and the fields take
    // pointers to these strings.
    std::array<std::string, 3> names_;
    NamedField texts_, check_, reals_;
    bool half_shear_counts_;
    std::map<std::string, std::optional<CheckParameter>> values_; ///< by check
};

} // namespace

Note note_of_hidden_failures() {
    const Text<14> code = design_code();
    const std::string table = result_table(code).str();
    if (table.empty() || records_in(table) == 0) return {};
    const std::string model_field = table + ".BCM";
    const std::string key_field = table + ".REF";
    NamedField model_of_result(model_field.c_str());
    NamedField key(key_field.c_str());
    NamedField case_name("RES.NAME"), case_mark("RES.TAG");
    HiddenFailures failures(table, code);
    struct Failure {
        std::string value; ///< that says so; empty: there is none
        std::string resultcase;
    };
    std::map<std::string, Failure> found; // by model
    for (const int record : key.records()) {
        const Text<16> model = model_of_result.text<16>(record);
        // The entry is made before the resultcase is looked at, so a model with results but no
        // failure is still found in the second pass.
        Failure& failure = found[model.str()];
        if (!failure.value.empty()) continue;
        Text<8> resultcase;
        CONCBR(2, model, resultcase, key.text<24>(record));
        const int resultcase_record = case_name.find(resultcase);
        if (resultcase_record == -1 || case_mark.integer(resultcase_record) != 1) continue;
        failure = {failures.in(record), resultcase.str()};
    }
    constexpr int few = 10;
    const char* value_of_members = code == "HKV" ? "UCshr05" : "LBstat";
    NamedField name("BCM.NAME"), type("BCM.TYP"), mark("BCM.TAG"), assembly("BCM.CMA");
    ModelsByTopic hidden;
    std::vector<std::string> lines; // of a few
    for (const int record : mark.records()) {
        const std::string model = name.text<16>(record).str();
        const auto result = found.find(model);
        if (mark.integer(record) != 1 || result == found.end()) continue;
        const Failure& failure = result->second;
        const bool fails = !failure.value.empty();
        const char* value_of_type = is_member(model_type(type.text<3>(record))) ? value_of_members : "UClat";
        // Models without a failure are handed over too, under a value chosen by their type.
        hidden.look_at(fails ? failure.value : value_of_type, model, assembly.text<8>(record).str(), fails);
        // Ten failures are named one by one; the eleventh adds no line, and the note takes the
        // lines by topic instead.
        if (fails && hidden.count() <= few)
            lines.push_back("   " + model + " under " + failure.resultcase + ": " + failure.value);
    }
    return note_about(counted(hidden.count(), "selected Capacity Model reads \"OK-\" beside a failure:",
                              "selected Capacity Models read \"OK-\" beside a failure:"),
                      hidden.count() <= few ? lines : hidden.lines());
}

} // namespace quav
