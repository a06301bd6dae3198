/*
 * Compares each typed load of a combination with the sum of its parts by checking both and setting
 * their usage side by side, not their components. Pairs that cannot be compared keep their mark
 * unset.
 */
#include "codecheck/notes/typedsums.h"

#include "capacity/transfer/combination.h"
#include "capacity/transfer/reduction.h"
#include "codecheck/notes/trials.h"
#include "model/modelload.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

namespace quav {
namespace {

/// What the check finds under a load; 0 where it finds nothing.
float usage(const std::optional<Finding>& finding) {
    return finding ? std::max(finding->UCmax(), std::abs(finding->UClat())) : 0;
}

} // namespace

void look_at_typed_sums(Survey& survey) {
    constexpr float clearly = 0.05F;
    const Trials trials(survey.code);
    const std::vector<ResultCase> resultcases = all_resultcases();
    for (SurveyedModel& model : survey.models) {
        std::optional<CheckedModel> checked;
        for (SurveyedPair& pair : model.pairs) {
            const SurveyedCase& resultcase = survey.resultcases[pair.resultcase];
            if (!pair.typed || !resultcase.combined || !resultcase.known || !model.checked) continue;
            // Prepared at most once for a model, and only when one of its pairs needs it.
            if (!checked) checked.emplace(trials.prepare(model));
            std::optional<ModelLoad> sum = CMLCBN(checked->model, resultcase, resultcases).sum;
            if (!sum) continue;
            CMLRED(*sum, model.type, ModelPlace::read(model.record).corners);
            const float of_sum = usage(trials.check(*checked, resultcase, *sum));
            // Below this a relative comparison says little.
            if (of_sum <= clearly) continue;
            const float of_typed = usage(trials.check(*checked, resultcase, ModelLoad::read_values(pair.load)));
            // With 0.80 under the sum the limit is 0.76: a typed load with 0.75 is marked, one
            // with 0.77 is not. A typed load without a finding counts as 0 and is marked.
            pair.less_than_sum = of_typed < (1 - clearly) * of_sum;
        }
    }
}

} // namespace quav
