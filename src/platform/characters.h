#pragma once
#include <string>
#include <string_view>

namespace quav {

// Inside the program a character is one byte, Latin-1; terminals, arguments and file names on Linux are UTF-8.

/// Latin-1 as UTF-8. What is valid UTF-8 already (plain ASCII too) comes back as it is.
std::string to_utf8(std::string_view text);
/// UTF-8 as Latin-1. A text that is not UTF-8, or has characters that Latin-1 lacks, comes back as it is.
std::string to_latin1(std::string_view text);

} // namespace quav
