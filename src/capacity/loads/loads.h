#pragma once
#include "services/text/text.h"

#include <span>

namespace quav {

/// Action on capacity-model loads: "CREATE" makes them from the FE stresses, "READ" and "WRITE" serve the dialogue for
/// loads typed by hand. Arguments and results pass through the parameter store.
void CRECML(TextIn action);

/// Asks for new values of load components, one after the other, until END.
/// @param mode  "CREATE" asks for values only; any other mode also lets the user add to a value or multiply it
/// @param kind  0 static, 1 complex, 2 both: which of the three lists count
void EDTCML(TextIn mode, int kind, int count, TextsIn names, std::span<float> static_values,
            std::span<float> real_values, std::span<float> imaginary_values);

} // namespace quav
