#pragma once
#include "services/text/text.h"

#include <array>
#include <span>
#include <vector>

namespace quav {

/// How the values of the static, real and imaginary part of a load change: a new one is `factor` * old + `term`, for
/// each component that the user was asked for. So a change reaches every model of a selection, whatever its old value.
struct LoadChange {
    std::array<std::vector<float>, 3> factors;
    std::array<std::vector<float>, 3> terms;
};

/// Asks for new values of load components, one after the other, until END.
/// @param mode    "CREATE" asks for values only; any other mode also lets the user add to a value or multiply it
/// @param kind    0 static, 1 complex, 2 both: which parts the load has
/// @param values  the old values of each part, which are offered
/// @param differs  1 for a component that has other values in other models: to add 0 is offered in place of one of them
LoadChange EDTCML(TextIn mode, int kind, TextsIn names, const std::array<std::span<const float>, 3>& values,
                  std::span<const int> differs);

} // namespace quav
