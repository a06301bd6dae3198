/*
 * Prints the limits of five number types, one inquiry to a line. NUMMOD runs write_model once for
 * each type, and the values follow from the type alone at compile time.
 */
#include "resultfile/files/numbermodel.h"

#include "services/system/units.h"
#include "services/text/editing.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>

namespace quav {
namespace {

template <typename Number>
void write_model(int unit, char kind) {
    using Limits = std::numeric_limits<Number>;
    constexpr bool real = std::is_floating_point_v<Number>;
    const auto tell = [&](std::string_view inquiry, auto value) {
        std::string line = std::string(inquiry) + "(" + kind + ")";
        // Padding to 16 characters lines up the colons.
        line.resize(16, ' ');
        line += ": ";
        if constexpr (std::is_floating_point_v<decltype(value)>)
            line += edit_exponent(value, 0, Limits::max_digits10 - 1, 1, 3);
        else
            line += edit_integer(value);
        write_line(unit, line);
    };
    tell("DIGITS", Limits::digits);
    if constexpr (real) tell("EPSILON", Limits::epsilon());
    tell("HUGE", Limits::max());
    if constexpr (real) {
        tell("TINY", Limits::min());
        tell("MAXEXPONENT", Limits::max_exponent);
        tell("MINEXPONENT", Limits::min_exponent);
        tell("PRECISION", Limits::digits10);
    }
    tell("RADIX", Limits::radix);
    // For reals the smaller side counts, so that both 10^n and 10^-n fit: float has 38 and -37,
    // which gives 37.
    tell("RANGE", real ? std::min(Limits::max_exponent10, -Limits::min_exponent10) : Limits::digits10);
    tell("KIND", static_cast<int>(sizeof(Number)));
    // Up to this value each whole number has an exact real: 2^24 = 16777216 for a float of 24
    // binary digits.
    if constexpr (real) tell("LARGEST WHOLE", std::int64_t{1} << Limits::digits);
}

} // namespace

void NUMMOD(int UNIT) {
    write_model<float>(UNIT, 'x');
    write_model<double>(UNIT, 'd');
    write_model<std::int16_t>(UNIT, 'i');
    write_model<std::int32_t>(UNIT, 'j');
    write_model<std::int64_t>(UNIT, 'k');
}

} // namespace quav
