#pragma once
#include "codecheck/notes/survey.h"
#include "codecheck/pairs.h"
#include "model/settings/settings.h"

#include <optional>

namespace quav {

/// Checks loads as a run would do it now, for notes that compare. The survey's code must outlive it.
class Trials {
public:
    explicit Trials(const DesignCode& code) : code_(code), options_(CheckOptions::current(design_code())) {}

    const CheckOptions& options() const { return options_; }
    CheckedModel prepare(const CapacityModel& model) const { return {model, code_.name, options_}; }
    CheckedModel prepare(const SurveyedModel& model) const { return prepare(CapacityModel::read(model.record)); }
    /// None: the check refuses it, or has nothing to check.
    std::optional<Finding> check(const CheckedModel& model, const SurveyedCase& resultcase,
                                 const PhasedLoad& load) const {
        const auto limit_state = LimitState::current(code_, resultcase.limit_state);
        if (!limit_state) return {};
        return check_pair(model, {0, resultcase.name, resultcase.kind > 0, *limit_state}, load, options_).governing;
    }

private:
    const DesignCode& code_;
    const CheckOptions options_;
};

} // namespace quav
