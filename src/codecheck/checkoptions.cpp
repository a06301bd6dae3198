/*
 * Fills the options of a run from the database, driven by one table in which each row couples a
 * setting with the place its value takes. A row keeps either a function that takes a word or a
 * pointer to a number in `CheckOptions`, and the reading loop picks the fetch to match. Phase
 * angles follow in pieces, since their number is not known beforehand. The limit state and its
 * factors are read apart from these, for one code and one name at a time.
 */
#include "codecheck/checkoptions.h"

#include "model/designcodes.h"
#include "model/settings/settings.h"
#include "model/tables/tables.h"

#include <array>

namespace quav {

namespace {

/// What a word has checked; without one of the words both limit states.
LimitStates limit_states(TextIn word) {
    for (const auto& choice : limit_state_choices)
        if (word == choice.word) return choice.checked;
    return {};
}

// clang-format off
constexpr CheckOptionUse uses[] = {
    {"MOMENT-CHECK-OPTION", [](CheckOptions& options, TextIn word) { options.moments = word; }},
    {"CODE-CHECK-OPT-PLT", [](CheckOptions& options, TextIn word) { options.plates = limit_states(word); }},
    {"CODE-CHECK-OPT-USP", [](CheckOptions& options, TextIn word) { options.stiffened_panels = limit_states(word); }},
    {"CODE-CHECK-OPT-OSP", [](CheckOptions& options, TextIn word) { options.gridded_panels = limit_states(word); }},
    {"CODE-CHECK-OPT-ALPHA", [](CheckOptions&, TextIn) {}}, // kept, but no check reads it
    {"CODE-CHECK-OPT-METHOD", [](CheckOptions& options, TextIn word) { options.method2 = word == "METHOD-2"; }},
    {"CODE-CHECK-OPT-TENSION", [](CheckOptions& options, TextIn word) { options.tension_field = word == "ON"; }},
    {"CODE-CHECK-OPT-MATERIAL", &CheckOptions::material_factor},
};
// clang-format on

/// Settings whose names begin alike share a record, which has room for one word and one number.
constexpr bool each_has_its_place() {
    // Only two of a kind can collide: CODE-CHECK-OPT-METHOD and CODE-CHECK-OPT-MATERIAL share
    // their first 16 characters, CODE-CHECK-OPT-M, and pass because one is a word and the other a
    // number.
    const auto shares_place = [](const CheckOptionUse& one, const CheckOptionUse& other) {
        return one.kept_as.index() == other.kept_as.index() &&
               one.setting.substr(0, setting_name_length) == other.setting.substr(0, setting_name_length);
    };
    for (std::size_t i = 1; i < std::size(uses); ++i)
        for (std::size_t j = 0; j < i; ++j)
            if (shares_place(uses[i], uses[j])) return false;
    return true;
}
static_assert(each_has_its_place(),
              "Two settings that are both words, or both numbers, begin with the same 16 characters.");

} // namespace

CheckOptions CheckOptions::current(TextIn code) {
    CheckOptions out;
    int status = 0;
    for (const CheckOptionUse& use : uses) {
        if (use.is_number()) {
            const float value = real_setting(use.setting);
            if (value != 0) out.*std::get<CheckOptionUse::Number>(use.kept_as) = value; // else the record is for a word
        } else {
            Text<24> word;
            MASCHR(Access::fetch, use.setting, word, status);
            // After a failed fetch the function is not called and the option keeps its initial
            // value.
            if (status == 0) std::get<CheckOptionUse::TakeWord>(use.kept_as)(out, word);
        }
    }
    out.half_shear_counts = code != HKV_without_half_shear;

    constexpr int piece = 100;
    std::array<float, piece> angles{};
    for (int start = 1;; start += piece) {
        int done = 0;
        PHSSTP(ListAccess::fetch, start, piece, angles, done, status);
        if (status < 0) out.angles.clear(); // a part of them would hide the worst one
        // A piece shorter than 100 does not end the loop; only an empty one or a negative status
        // does, while a positive status passes.
        if (status < 0 || done <= 0) break;
        out.angles.insert(out.angles.end(), angles.begin(), angles.begin() + done);
    }
    return out;
}

std::optional<LimitState> LimitState::current(const DesignCode& code, TextIn name) {
    // Such a code gets the name NA and factors of 1, whatever name was asked for, and no fetch.
    if (!code.asks_limit_state) return LimitState();
    LimitState found{.name = name};
    int count = 0;
    int status = 0;
    LIMFAC(Access::fetch, code.name, name, count, found.factors, status);
    return status == 0 ? std::optional(found) : std::nullopt;
}

std::span<const CheckOptionUse> check_option_uses() {
    return uses;
}

} // namespace quav
