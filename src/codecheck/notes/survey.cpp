/*
 * Builds a survey: the lists of models and resultcases first, then a pair for each load or result
 * whose model and resultcase are both listed. The pass over the loads comes before the looks at
 * missing sums, typed forces, unloaded plates and typed sums, and the pass over the results then
 * adds verdicts to the same pairs. Pairs refer to resultcases by position, so that list must keep
 * its order from the first pass on. Each model holds its pairs sorted by that position, which its
 * binary searches rely on.
 */
#include "codecheck/notes/survey.h"

#include "codecheck/drivers.h"
#include "codecheck/notes/membertrials.h"
#include "codecheck/notes/partsbeside.h"
#include "codecheck/notes/trials.h"
#include "codecheck/notes/typedforces.h"
#include "codecheck/notes/typedsums.h"
#include "codecheck/notes/unloadedplates.h"
#include "codecheck/optionnumbers.h"
#include "model/modelload.h"
#include "model/settings/settings.h"
#include "model/tables/dictionary.h"
#include "model/tables/fields.h"
#include "model/tables/loadkey.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <span>
#include <unordered_map>
#include <utility>

namespace quav {
namespace {

using Positions = std::unordered_map<std::string, std::size_t>;

// Of equal names the first keeps its position, since emplace leaves an existing entry alone.
template <typename Named>
Positions positions_of(const std::vector<Named>& all, auto name) {
    Positions positions;
    for (std::size_t i = 0; i < all.size(); ++i) positions.emplace(name(all[i]), i);
    return positions;
}

/// The records of a table that belongs to pairs, with the pairs.
class Pairs {
public:
    // The positions are taken once, here: both lists of the survey must be filled before, and keep
    // their order while this is in use.
    Pairs(const std::string& table, Survey& survey)
        : key_(table + ".REF"), model_(table + ".BCM"), survey_(survey),
          models_(positions_of(survey.models, [](const SurveyedModel& m) { return m.name; })),
          resultcases_(positions_of(survey.resultcases, [](const SurveyedCase& r) { return r.name.str(); })) {}

    /// Calls `visit(record, model, pair)` for each record whose model and resultcase there are.
    void for_each(auto visit) {
        for (const int record : key_.records()) {
            const Text<16> name = model_.text<16>(record);
            const auto model = models_.find(name.str());
            if (model == models_.end()) continue;
            Text<8> of_case;
            // The key names both model and resultcase. The model was already found by its own
            // field, so only the resultcase is needed from the split.
            CONCBR(2, name, of_case, key_.text<24>(record));
            const auto resultcase = resultcases_.find(of_case.str());
            if (resultcase == resultcases_.end()) continue;
            SurveyedModel& of = survey_.models[model->second];
            // A result without a load gets its pair here too. The reference holds only until the
            // model gets another pair, so a visitor must not keep it.
            visit(record, of, of.under(resultcase->second));
        }
    }

private:
    NamedField key_, model_;
    Survey& survey_;
    Positions models_, resultcases_;
};

/// Reads what speaks against the results of a design code.
class ResultReader {
public:
    explicit ResultReader(const DesignCode& code)
        : code_(code), texts_(std::string(code.results) + ".CHR"), check_(std::string(code.results) + ".CCT"),
          reals_(std::string(code.results) + ".REA"), made_with_(std::string(code.results) + ".INT"), trials_(code),
          members_(code, trials_), now_(code, trials_.options()),
          half_shear_counts_(design_code() != HKV_without_half_shear) {}

    void read(int record, const SurveyedModel& model, const SurveyedCase& resultcase, SurveyedPair& pair) {
        std::vector<Text<8>> texts = texts_.texts<8>(record);
        // A record may hold fewer texts than the positions read here; without the padding those
        // would lie outside the vector.
        texts.resize(result_text::count);
        const Text<8>& limit_state = texts[result_text::limit_state];
        const Text<8> check = check_.text<8>(record);
        pair.has_result = true;
        pair.fails = !texts[result_text::verdict].view().starts_with("OK");
        // Only a verdict that starts with "OK" can hide a failure. Local buckling goes first; the
        // stored values are looked at only when it does not fail.
        if (!pair.fails)
            pair.hidden_failure =
                texts[result_text::local_buckling].view().starts_with("**") ? "LBstat" : failure_beside(check, record);
        pair.other_limit_state = code_.asks_limit_state && resultcase.known && limit_state != resultcase.limit_state;
        const std::vector<int> made_with = made_with_.integers(record);
        // Only a record of exactly two integers is compared with the options of now. With any
        // other count other_options stays false, so the result counts as made with the right ones.
        if (made_with.size() == 2)
            pair.other_options = !std::ranges::equal(
                made_with, now_.read_by(check, code_.asks_limit_state ? limit_state : Text<8>(), made_with[1] != 0));
        // With other options or another limit state a new check could differ for that reason
        // alone, so the trial, which costs a whole check, is left out.
        pair.changes_anew =
            !pair.other_options && !pair.other_limit_state && changes_anew(record, model, resultcase, pair);
        if (!pair.fails) members_.look_at(model, resultcase, pair);
    }

private:
    /// Results of earlier versions stay. What a typed Mbend or pressure does beside other moments was another thing for
    /// some of them: those loads are checked once more.
    bool changes_anew(int record, const SurveyedModel& model, const SurveyedCase& resultcase,
                      const SurveyedPair& pair) {
        // A pair becomes typed only in the pass that also sets its load, so whatever gets past
        // this line has a record to read.
        if (!pair.typed || !is_member(model.type)) return false;
        const PhasedLoad load = ModelLoad::read_values(pair.load);
        // Both are needed: moments among the given values, and a moment or pressure among the
        // unplaced ones. Other loads keep their result without a trial.
        const bool may_change = has_moments(load.given) && std::ranges::any_of(load.unplaced, [](const Unplaced& one) {
                                    return one.is_moment() || one.is_pressure();
                                });
        if (!may_change || !resultcase.known) return false;
        const std::optional<Finding> now = trials_.check(trials_.prepare(model), resultcase, load);
        const std::array<float, 1> UCmax = reals_.first_reals<1>(record);
        constexpr float rounding = 1e-3F;
        // The tolerance is relative to the stored factor. With 0.800 stored, a difference of
        // 0.0005 is below 0.0008 and the result stands, while 0.802 marks it. A trial that finds
        // nothing marks it as well.
        return !now || std::abs(now->UCmax() - UCmax[0]) > rounding * UCmax[0];
    }

    /// The pressure on a plate, and half the shear resistance in results of the variant of HKV that leaves it out: they
    /// stay when HKV itself is selected.
    const char* failure_beside(const Text<8>& check, int record) {
        // The parameter is looked up once for each check and kept, also when there is none: a new
        // entry starts with a null name, which then means that nothing can fail beside the
        // verdict.
        const auto [place, fresh] = values_.try_emplace(check.str());
        if (fresh)
            for (const CheckParameter& parameter : check_parameters(check)) {
                if (parameter.name == "UClat") place->second = {parameter, "UClat"};
                if (half_shear_counts_ && parameter.name == "UCshr05") place->second = {parameter, "UCshr05"};
            }
        const auto& [parameter, name] = place->second;
        if (name == nullptr) return nullptr;
        // The sign does not matter: -1.2 fails like 1.2, and exactly 1 fails too. A value that is
        // not there counts as 0.
        return std::abs(real_value(parameter, reals_.reals(record)).value_or(0)) >= 1 ? name : nullptr;
    }

    const DesignCode& code_;
    NamedField texts_, check_, reals_, made_with_;
    // Must stand before members_ and now_, which are built from it: members are initialised in the
    // order of their declaration.
    const Trials trials_;
    MemberTrials members_;
    OptionNumbers now_;
    bool half_shear_counts_;
    std::map<std::string, std::pair<CheckParameter, const char*>> values_; ///< by check
};

// Works in two passes: forwards to link combinations to their parts and pass on what is given up,
// then backwards to pass on what is in use.
std::vector<SurveyedCase> resultcases_for(const DesignCode& code) {
    NamedField name("RES.NAME"), limit_state("RES.LIM");
    std::vector<SurveyedCase> all;
    Positions positions;
    for (ResultCase& resultcase : all_resultcases()) {
        SurveyedCase& next = all.emplace_back();
        static_cast<ResultCase&>(next) = std::move(resultcase);
        next.limit_state = limit_state.text<6>(name.find(next.name));
        next.known = LimitState::current(code, next.limit_state).has_value();
        // Only parts that stand earlier in the list are found, so the positions in `summed` are
        // smaller than the combination's own. A part with factor 0 adds nothing and is left out.
        for (const ResultCase::Part& part : next.parts)
            if (const auto found = positions.find(part.name.str()); part.factor != 0 && found != positions.end())
                next.summed.push_back(found->second);
        // The parts have their final value by now, so this reaches through nested combinations: if
        // 1 is given up, so are 3, which adds up 1, and 5, which adds up 3.
        next.given_up =
            next.is_former() || std::ranges::any_of(next.summed, [&](std::size_t part) { return all[part].given_up; });
        positions.emplace(next.name.str(), all.size() - 1);
    }
    // Backwards, so that a combination is settled before its parts. If 5 is selected and adds up
    // 3, which adds up 1, all three end in use, even where 3 and 1 are not selected.
    for (std::size_t i = all.size(); i-- > 0;) {
        all[i].in_use = all[i].in_use || (all[i].selected && all[i].known);
        if (all[i].in_use)
            for (const std::size_t part : all[i].summed) all[part].in_use = true;
    }
    return all;
}

std::vector<SurveyedModel> models_for(const DesignCode& code) {
    NamedField name("BCM.NAME"), assembly("BCM.CMA");
    std::vector<SurveyedModel> all;
    for (const int record : name.records()) {
        const ModelType type = type_of_model(record);
        // The values go in by position and must follow the order of the fields in SurveyedModel.
        // The pairs start empty.
        all.push_back({record,
                       name.text<16>(record).str(),
                       assembly.text<8>(record).str(),
                       type,
                       is_selected_model(record),
                       code.checks(type),
                       {}});
    }
    return all;
}

// A combination without a load is marked when at least one of its parts has one, or is itself
// marked. If 7 adds up 4 and 5 and only 4 is loaded, 7 lacks its sum, and so does an unloaded 9
// that adds up 7.
void look_for_missing_sums(Survey& survey) {
    for (SurveyedModel& model : survey.models)
        for (std::size_t r = 0; r < survey.resultcases.size(); ++r) { // parts stand before what contains them
            const auto adds = [&](std::size_t part) {
                const SurveyedPair* pair = model.find(part);
                return pair != nullptr && (pair->has_load() || pair->lacks_sum);
            };
            const SurveyedCase& resultcase = survey.resultcases[r];
            if (resultcase.combined && !model.has_load(r) && std::ranges::any_of(resultcase.summed, adds))
                model.under(r).lacks_sum = true;
        }
}

} // namespace

// Forces and moments are the components before plat and those from Mbend on, so this depends on
// the order of load_components. One of them outweighs a pressure in the same load.
Acting what_acts(const SurveyedPair& pair) {
    const ModelLoad load = ModelLoad::read_values(pair.load);
    const auto acts = [&](const LoadComponentRow& row) { return load.acts(row.component); };
    const std::span components(load_components);
    if (std::ranges::any_of(components.first(plat), acts) || std::ranges::any_of(components.subspan(Mbend), acts))
        return Acting::force;
    return load.acts(plat) ? Acting::pressure : Acting::nothing;
}

const SurveyedPair* SurveyedModel::find(std::size_t resultcase) const {
    const auto place = std::ranges::lower_bound(pairs, resultcase, {}, &SurveyedPair::resultcase);
    return place != pairs.end() && place->resultcase == resultcase ? &*place : nullptr;
}

// Inserts at the sorted place, which keeps `find` working. The insertion moves other pairs, so
// references and pointers to pairs of this model do not outlast it.
SurveyedPair& SurveyedModel::under(std::size_t resultcase) {
    const auto place = std::ranges::lower_bound(pairs, resultcase, {}, &SurveyedPair::resultcase);
    if (place != pairs.end() && place->resultcase == resultcase) return *place;
    return *pairs.insert(place, {.resultcase = resultcase});
}

Survey::Survey(const DesignCode& current)
    : code(current), models(models_for(current)), resultcases(resultcases_for(current)) {
    NamedField updates("CML.UPD");
    Pairs("CML", *this).for_each([&](int record, const SurveyedModel&, SurveyedPair& pair) {
        pair.load = record;
        const std::vector<int> held = updates.integers(record);
        pair.typed = !held.empty() && held.front() > 0;
        resultcases[pair.resultcase].loaded = true;
    });
    // Needs all loads to be read, and must run before the typed forces, which do not mark a force
    // as lacking where the sum already is.
    look_for_missing_sums(*this);
    look_at_typed_forces(*this);
    look_at_unloaded_plates(*this);
    look_at_typed_sums(*this);
    // Comes after the loads because `read` uses `typed` and `load` of the pair to decide on a new
    // trial.
    ResultReader results(code);
    Pairs(code.results, *this).for_each([&](int record, const SurveyedModel& model, SurveyedPair& pair) {
        results.read(record, model, resultcases[pair.resultcase], pair);
    });
    look_at_parts_beside(*this);
}

} // namespace quav
