#pragma once
#include "codecheck/checkoptions.h"
#include "model/designcodes.h"

#include <array>
#include <map>
#include <string>

// Results stay when options change. Each keeps numbers made of the options that its check has read, and tells by them
// whether a run of now would make it with others.

namespace quav {

/// The options of now as such numbers.
class OptionNumbers {
public:
    OptionNumbers(const DesignCode& code, const CheckOptions& options);

    /// The numbers that a result keeps: one for the check's options and its limit state's factors, one for the phase
    /// angles, which is 0 without a wave.
    std::array<int, 2> read_by(const Text<8>& check, const Text<8>& limit_state, bool wave);

private:
    int number_of_options(const Text<8>& check, const Text<8>& limit_state) const;

    const DesignCode& code_;
    const CheckOptions options_;
    const int angles_;
    std::map<std::array<std::string, 2>, int> by_check_; ///< and limit state
};

} // namespace quav
