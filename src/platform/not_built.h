#pragma once
#include <string_view>

namespace quav {

/// Stands for a routine's body until it is written: names the routine on standard error and ends the program.
[[noreturn]] void not_built(std::string_view routine);

} // namespace quav
