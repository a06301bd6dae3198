/*
 * Turns stored settings into the options of a run and, the other way, options into text. Reading
 * goes setting by setting, then through the phase angles in pieces. A table row pairs a setting
 * with the names of checks and a function that writes the option's current value. Both directions
 * for limit states go through `limit_state_choices`, so a word added there is known to both.
 */
#include "codecheck/drivers.h"

#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "services/text/numbers.h"

#include <cmath>

namespace quav {

namespace {

/// What a setting has checked; without one of the words both limit states.
LimitStates limit_states(TextIn setting) {
    Text<24> word;
    int ignored = 0;
    // The status has no say: the word either matches a choice or it does not.
    MASCHR(Access::fetch, setting, word, ignored);
    for (const auto& choice : limit_state_choices)
        if (word == choice.word) return choice.checked;
    return {};
}

// The reverse of `limit_states`: both flags must match, so serviceability alone gives
// SLS-CHECK-ONLY. With neither flag set no choice matches and the text is empty.
std::string word_of(const LimitStates& checked) {
    for (const auto& [word, states] : limit_state_choices)
        if (states.serviceability == checked.serviceability && states.ultimate == checked.ultimate) return word;
    return {};
}

// clang-format off
constexpr CheckOptionUse uses[] = {
    {"MOMENT-CHECK-OPTION", "HKVSTF HKVGIR APISTF APIGIR NPDSTF NPDGIR",
     [](const CheckOptions& options) { return options.moments.str(); }},
    {"PLT-CAPACITY-MODEL", "APIPLT NPDPLT",
     [](const CheckOptions& options) { return word_of(options.plates); }},
    {"USP-CAPACITY-MODEL", "APIUSP",
     [](const CheckOptions& options) { return word_of(options.stiffened_panels); }},
    {"OSP-CAPACITY-MODEL", "APIOSP",
     [](const CheckOptions& options) { return word_of(options.gridded_panels); }},
    {"HKV-GIRDER-METHOD", "HKVPLT HKVSTF HKVGIR",
     [](const CheckOptions& options) -> std::string { return options.method2 ? "METHOD-2" : "METHOD-1"; },
     "leaves transverse stresses to the girders"},
    {"TENSION-FIELD", "HKVSTF",
     [](const CheckOptions& options) -> std::string { return options.tension_field ? "ON" : "OFF"; }},
    {"MATERIAL-COEFF", "HKVPLT HKVSTF HKVGIR",
     [](const CheckOptions& options) { return written(options.material_factor); }},
};
// clang-format on

} // namespace

CheckOptions CheckOptions::current(TextIn code) {
    CheckOptions out;
    Text<24> word;
    int status = 0;
    int integer = 0;
    float real = 0;
    MASOPS(Access::fetch, "MOMENT-CHECK-OPTION", out.moments, integer, real, status);
    MASCHR(Access::fetch, "CODE-CHECK-OPT-METHOD", word, status);
    out.method2 = word == "METHOD-2";
    MASCHR(Access::fetch, "CODE-CHECK-OPT-TENSION", word, status);
    // `word` is used again, but METHOD-2 left over from the fetch before could not pass for ON.
    out.tension_field = word == "ON";
    MASREA(Access::fetch, "CODE-CHECK-OPT-MATERIAL", real, status);
    // After a failed fetch the usual factor stays; without the test, whatever `real` holds from
    // the calls before could get in.
    if (status == 0) out.material_factor = real;
    out.plates = limit_states("CODE-CHECK-OPT-PLT");
    out.stiffened_panels = limit_states("CODE-CHECK-OPT-USP");
    out.gridded_panels = limit_states("CODE-CHECK-OPT-OSP");
    out.half_shear_counts = code != HKV_without_half_shear;

    constexpr int piece = 100;
    std::array<float, piece> angles{};
    for (int start = 1;; start += piece) {
        int done = 0;
        PHSSTP(ListAccess::fetch, start, piece, angles, done, status);
        if (status < 0) out.angles.clear(); // a part of them would hide the worst one
        // An empty piece ends the list, a short one does not.
        if (status < 0 || done <= 0) break;
        out.angles.insert(out.angles.end(), angles.begin(), angles.begin() + done);
    }
    return out;
}

std::optional<LimitState> LimitState::current(const DesignCode& code, TextIn name) {
    // Gives factors of 1 and the name NA, without a fetch.
    if (!code.asks_limit_state) return LimitState();
    LimitState found{.name = name};
    int count = 0;
    int status = 0;
    LIMFAC(Access::fetch, code.name, name, count, found.factors, status);
    return status == 0 ? std::optional(found) : std::nullopt;
}

std::string written(float value) {
    Text<16> text;
    int length = 0;
    // The 16 is the room in `text`; the two change together.
    REAFMT(value, "Left", "Pretty", 0, text, 16, length);
    return text.str();
}

std::span<const CheckOptionUse> check_option_uses() {
    return uses;
}

bool Finding::is_finite() const {
    return std::all_of(values.begin(), values.end(), [](float x) { return std::isfinite(x); });
}

} // namespace quav
