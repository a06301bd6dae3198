#pragma once
#include "services/system/iostatus.h"
#include "services/text/text.h"

#include <cstdint>
#include <optional>
#include <string>

// The one place where numbers become characters and characters numbers. Each result is right-justified in exactly
// `width` columns, or made of "*" when it does not fit; a width of 0 takes the columns that the number needs.
// Rounding is that of the exact value, halves away from zero. What rounds to zero has no sign.

namespace quav {

/// At least `digits` digits, with zeros in front.
std::string edit_integer(std::int64_t value, int width = 0, int digits = 1);
/// "12.50": `decimals` digits after the point; the zero of "0.50" is left out where the width has no room for it.
std::string edit_fixed(double value, int width, int decimals);
/// "1.250E+01" with scale 1, "0.125E+02" with scale 0. `scale` digits stand before the point; `decimals` after it
/// when scale is 0 or 1, one less for each further digit in front.
/// @param exponent_digits  0: two; an exponent of three digits then takes the place of the letter ("1.000-105")
std::string edit_exponent(double value, int width, int decimals, int scale = 0, int exponent_digits = 0);
/// `digits` significant digits and four blanks ("12.500    ") when the rounded magnitude is 0 or from 0.1 up to
/// below 10 to the power `digits`; else as `edit_exponent` with that many decimals.
std::string edit_general(double value, int width, int digits, int scale = 0, int exponent_digits = 0);
/// By a format such as "(F8.2)", "(1PE10.3)" or "(1P,G12.5)"; nothing when the format is none of that kind.
std::optional<std::string> edit_real(TextIn format, double value);

/// Reads a field that holds one number: sign, digits with or without a point, exponent with E, D or only a sign.
/// Blanks anywhere count as nothing and an all-blank field is 0. Returns 0, or `io_bad_number` with the value 0,
/// which is infinite for a number too large to keep.
int read_real(TextIn field, double& value);

} // namespace quav
