#pragma once
#include "model/designcodes.h"
#include "services/text/text.h"

#include <string_view>
#include <vector>

// Results stay when an option changes that their checks read: one table then holds both, and a run does not check them
// again. Whoever changes such an option tells the user.

namespace quav {

using DesignCodes = std::vector<const DesignCode*>;

/// The codes that have results of some of these checks: "HKVSTF HKVGIR".
DesignCodes codes_with_results(std::string_view checks);
/// The codes that have results of resultcases whose loads change with the phase angle.
DesignCodes codes_with_waves();
/// The code when it has results of a limit state and its checks look at that.
DesignCodes codes_with_limit_state(TextIn code, TextIn limit_state);
/// The codes that know a limit state and have results of a resultcase for another one.
DesignCodes codes_with_other_limit_state(TextIn resultcase, TextIn limit_state);

/// Tells that the results of these codes were made before a change, and how to delete them.
void warn_of_kept_results(const DesignCodes& codes);

} // namespace quav
