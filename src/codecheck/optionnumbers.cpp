#include "codecheck/optionnumbers.h"

#include "model/keptresults.h"
#include "model/settings/momentoptions.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"
#include "services/math/digest.h"

#include <algorithm>
#include <set>
#include <vector>

namespace quav {
namespace {

int number_of(const Digest& digest) {
    return static_cast<int>(digest.value() >> 33);
}

int number_of_angles(const CheckOptions& options) {
    Digest digest;
    digest.add(std::span(options.angles));
    return std::max(number_of(digest), 1);
}

ModelType type_of(const Text<8>& check) {
    return model_type(check.sub(4, 6));
}

/// Tells which results of a code were made with other options.
class MadeWithOthers {
public:
    explicit MadeWithOthers(const DesignCode& code)
        : code_(code), names_{std::string(code.results) + ".INT", std::string(code.results) + ".CCT",
                              std::string(code.results) + ".CHR"},
          made_with_(names_[0].c_str()), check_(names_[1].c_str()), texts_(names_[2].c_str()),
          now_(code, CheckOptions::current(design_code())) {}

    std::vector<int> records() {
        std::vector<int> all = check_.records();
        std::erase_if(all, [this](int record) { return !holds_for(record); });
        return all;
    }
    Text<8> check(int record) { return check_.text<8>(record); }

private:
    bool holds_for(int record) {
        const std::vector<int> made_with = made_with_.integers(record);
        if (made_with.size() != 2) return false;
        Text<8> limit_state;
        if (code_.asks_limit_state) {
            const std::vector<Text<8>> texts = texts_.texts<8>(record);
            if (texts.size() > 1) limit_state = texts[1];
        }
        const std::array<int, 2> now = now_.read_by(check(record), limit_state, made_with[1] != 0);
        return !std::ranges::equal(made_with, now);
    }

    const DesignCode& code_;
    std::array<std::string, 3> names_;
    NamedField made_with_, check_, texts_;
    OptionNumbers now_;
};

} // namespace

OptionNumbers::OptionNumbers(const DesignCode& code, const CheckOptions& options)
    : code_(code), options_(options), angles_(number_of_angles(options)) {}

std::array<int, 2> OptionNumbers::read_by(const Text<8>& check, const Text<8>& limit_state, bool wave) {
    const auto [place, fresh] = by_check_.try_emplace({check.str(), limit_state.str()});
    if (fresh) place->second = number_of_options(check, limit_state);
    return {place->second, wave ? angles_ : 0};
}

int OptionNumbers::number_of_options(const Text<8>& check, const Text<8>& limit_state) const {
    // Those of a new database stay out: results keep their number when the program gets another option.
    CheckOptions usual;
    usual.moments = all_moments;
    Digest digest;
    for (const CheckOptionUse& use : check_option_uses()) {
        const std::string value = use.value(options_);
        if (use.checks.find(check.trimmed()) == std::string_view::npos || value == use.value(usual)) continue;
        digest.add(std::string_view(use.name));
        digest.add(std::string_view(value));
    }
    if (!options_.half_shear_counts && is_member(type_of(check))) digest.add(1);
    if (const auto state = LimitState::current(code_, limit_state)) digest.add(std::span<const float>(state->factors));
    return number_of(digest);
}

Note note_of_other_options(const DesignCode& code) {
    if (records_in(code.results) == 0) return {};
    MadeWithOthers made_with_others(code);
    const std::vector<int> others = made_with_others.records();
    if (others.empty()) return {};

    const std::string model_field = std::string(code.results) + ".BCM", key_field = std::string(code.results) + ".REF";
    NamedField model_of_result(model_field.c_str()), key(key_field.c_str());
    NamedField case_name("RES.NAME"), case_mark("RES.TAG");
    std::set<std::string> models;
    std::set<ModelType> types;
    for (const int record : others) {
        const Text<16> model = model_of_result.text<16>(record);
        Text<8> resultcase;
        CONCBR(2, model, resultcase, key.text<24>(record));
        const int found = case_name.find(resultcase);
        if (found == -1 || case_mark.integer(found) != 1) continue;
        models.insert(model.str());
        types.insert(type_of(made_with_others.check(record)));
    }

    NamedField name("BCM.NAME"), type("BCM.TYP"), mark("BCM.TAG"), assembly("BCM.CMA");
    NamedModels named; // an assembly's name stands for those of its models whose checks read the options
    for (const int record : mark.records()) {
        const Text<16> model = name.text<16>(record);
        if (mark.integer(record) != 1 || !types.contains(model_type(type.text<3>(record)))) continue;
        const bool meant = models.contains(model.str());
        if (meant || model_of_result.find(model) != -1)
            named.look_at(model.str(), assembly.text<8>(record).str(), meant);
    }
    return note_about(counted(named.count(), "selected Capacity Model was checked with other options than now:",
                              "selected Capacity Models were checked with other options than now:"),
                      lines_of_names(named.names()), {to_make_results_anew});
}

} // namespace quav
