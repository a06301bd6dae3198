#pragma once
#include "codecheck/notes/trials.h"

#include <array>
#include <optional>
#include <unordered_map>
#include <utility>

namespace quav {

/// Checks members once more whose "OK" leaves something out: with the bending of their pressure, at their supports, or
/// with a smaller stiffener beside them. Marks the pairs where it does not hold then.
class MemberTrials {
public:
    MemberTrials(const DesignCode& code, const Trials& trials) : code_(code), trials_(trials) {}

    /// @param pair  with its load and a result that does not fail
    void look_at(const SurveyedModel& model, const SurveyedCase& resultcase, SurveyedPair& pair);

private:
    /// A girder with the smallest stiffener beside it.
    struct Girder {
        CheckedModel model;
        std::array<float, 2> factors; ///< with which the forces across it make the same stresses as beside it
    };
    std::optional<Girder> with_smaller_stiffener(CapacityModel girder) const;
    const CheckedModel& prepared(const SurveyedModel& model);
    bool fails(const CheckedModel& model, const SurveyedCase& resultcase, const ModelLoad& load) const;
    bool fails_when_bent(const SurveyedModel& model, const SurveyedCase& resultcase, ModelLoad load);
    bool fails_at_supports(const SurveyedModel& model, const SurveyedCase& resultcase, ModelLoad load);
    bool fails_with_smaller_stiffener(const SurveyedModel& model, const SurveyedCase& resultcase, ModelLoad load);

    const DesignCode& code_;
    const Trials& trials_;
    std::optional<std::pair<int, CheckedModel>> last_;       ///< with its record
    std::unordered_map<int, std::optional<Girder>> girders_; ///< by their records; none where no stiffener is smaller
};

} // namespace quav
