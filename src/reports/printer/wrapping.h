#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace quav {

/// Breaks a text into lines at blanks and hyphens; a word that is longer than a line is divided. At least one line.
std::vector<std::string> wrapped(std::string_view text, int width);

/// Breaks a line of a nomenclature in the same way and adds it to the lines. ".BR." in it ends a line, ".SP." also
/// leaves one empty.
/// @param lead         stands in front of the first line
/// @param body_column  where the text begins on every line; behind the lead when that is longer
/// @return false when a word is too long for a line
bool wrap_text(std::string_view lead, std::string_view body, int width, int body_column,
               std::vector<std::string>& lines);

} // namespace quav
