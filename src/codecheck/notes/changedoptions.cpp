/*
 * Compares the options in force with those of a default CheckOptions, the limit state factors with
 * their usual values and the phase angles with the usual step. Each difference becomes a line
 * written like the command that sets it, some with an explanation in brackets below. What the
 * surveyed code does not use is left out.
 */
#include "codecheck/notes/changedoptions.h"

#include "codecheck/checkoptions.h"
#include "model/settings/defaults.h"
#include "model/settings/settings.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <string>
#include <vector>

namespace quav {

namespace {

/// A limit state's factors when they are not the usual ones.
std::string changed_factors(const DesignCode& code, const CodeLimitState& state) {
    std::array<float, 10> factors{};
    int count = 0;
    int status = 0;
    LIMFAC(Access::fetch, code.name, state.name, count, factors, status);
    // LIMFAC sets the count, which must stay within the 10 places of the array.
    const auto held = std::span(factors).first(static_cast<std::size_t>(count));
    // Lists of different length are unequal too, so a missing or an additional factor counts as a
    // change.
    if (std::ranges::equal(held, state.factors, {}, {}, &CodeFactor::usual)) return {};
    std::string text;
    for (const float factor : held) text += " " + written(factor);
    return text;
}

/// The widest step from one phase angle to the next, all round the wave.
float widest_step(std::vector<float> angles) {
    constexpr float round = 360;
    if (angles.empty()) return round;
    // Brings each angle into one turn, so that -30 becomes 330 and 360 becomes 0.
    for (float& angle : angles) angle -= round * std::floor(angle / round);
    std::ranges::sort(angles);
    // Starts with the step from the last angle over 360 to the first. For 0, 90 and 350 this is
    // 10; the steps between them are 90 and 260, so 260 is returned. A single angle gives 360.
    float widest = angles.front() + round - angles.back();
    for (std::size_t i = 1; i < angles.size(); ++i) widest = std::max(widest, angles[i] - angles[i - 1]);
    return widest;
}

} // namespace

Note note_of_changed_options(const Survey& survey) {
    const DesignCode& code = survey.code;
    const CheckOptions options = CheckOptions::current(design_code());
    const CheckOptions usual;
    std::vector<std::string> changed;
    // This assigns the whole list, so it has to come before anything is appended.
    if (design_code() == HKV_without_half_shear)
        changed = {"   SELECT CODE " + design_code().str(), "      (leaves UCshr05 out of the verdict)"};
    for (const CheckOptionUse& use : check_option_uses()) {
        // An option counts only if the name of the code occurs in its checks.
        if (use.checks.find(code.name) == std::string_view::npos || use.value(options) == use.value(usual)) continue;
        changed.push_back("   " + std::string(use.name) + " " + use.value(options));
        if (*use.when_changed != 0) changed.push_back("      (" + std::string(use.when_changed) + ")");
    }
    for (const CodeLimitState& state : code.limit_states) {
        // The condition is the same for all states, so this leaves at the first one or not at all.
        if (!code.asks_limit_state) break;
        const std::string factors = changed_factors(code, state);
        if (!factors.empty()) changed.push_back("   LIMIT-STATE-FACTOR " + std::string(state.name) + factors);
    }
    constexpr float usual_step = 360.0F / usual_phase_angles;
    const bool waves =
        std::ranges::any_of(survey.resultcases, [](const SurveyedCase& r) { return r.selected && r.kind != 0; });
    // The margin of 0.1 % keeps rounding in the angles from counting as a change. Steps finer than
    // usual are not named.
    if (const float step = widest_step(options.angles); waves && step > 1.001F * usual_step) {
        const std::size_t n = options.angles.size();
        changed.push_back("   PHASE-ANGLE-STEPPING " + std::to_string(n) +
                          (n == 1 ? " angle" : " angles, up to " + written(step) + " degrees apart"));
    }
    return note_about("Options were changed:", changed);
}

} // namespace quav
