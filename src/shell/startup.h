#pragma once
#include <span>

namespace quav {

/// Runs the program with the arguments behind its name. Ends the process.
[[noreturn]] void run_program(std::span<char* const> arguments);

} // namespace quav
