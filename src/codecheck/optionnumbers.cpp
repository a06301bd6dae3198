/*
 * Boils the options that a check reads down to one number and the phase angles down to another, so
 * that a stored result can be compared with the options of now. read_by works out the number of a
 * check and limit state at the first request and takes it from by_check_ afterwards.
 */
#include "codecheck/optionnumbers.h"

#include "services/math/digest.h"

#include <algorithm>

namespace quav {
namespace {

int number_of(const Digest& digest) {
    // The upper 31 of 64 bits fit an int and are never negative.
    return static_cast<int>(digest.value() >> 33);
}

int number_of_angles(const CheckOptions& options) {
    Digest digest;
    digest.add(std::span(options.angles));
    // At least 1, as read_by gives 0 for a result without a wave.
    return std::max(number_of(digest), 1);
}

ModelType type_of(const Text<8>& check) {
    return model_type(check.sub(4, 6));
}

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
    const CheckOptions usual;
    Digest digest;
    for (const CheckOptionUse& use : check_option_uses()) {
        const std::string value = use.value(options_);
        if (use.checks.find(check.trimmed()) == std::string_view::npos || value == use.value(usual)) continue;
        // The name goes in with the value, so that equal values of two options still differ.
        digest.add(std::string_view(use.name));
        digest.add(std::string_view(value));
    }
    if (!options_.half_shear_counts && is_member(type_of(check))) digest.add(1);
    if (const auto state = LimitState::current(code_, limit_state)) digest.add(std::span<const float>(state->factors));
    return number_of(digest);
}

} // namespace quav
