#pragma once
#include "services/text/text.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>

// The options of the command line, "/NAME=VALUE". Names may be abbreviated, each part between hyphens on its own.

namespace quav {

// Answers of the queries and of the parser.
inline constexpr int option_found = 0;
inline constexpr int option_missing = 1;   ///< not given, or given without a value
inline constexpr int option_ambiguous = 2; ///< the name abbreviates several options
inline constexpr int option_no_number = -1;
inline constexpr int option_cut = -4; ///< the value was longer than the caller's text

/// The text of an option: one of the statuses above; blank unless found.
void OPTTXT(TextIn name, TextOut value, int& status);
/// The whole text, however long; none unless found.
std::optional<std::string> option_text(std::string_view name, int& status);
/// The value of an option as an integer; 0 unless found.
void OPTINT(TextIn name, int& value, int& status);
/// Stores an integer under a name, for other parts of the program.
void store_option(std::string_view name, int value);

/// Reads the options of a run: the first value is the program's name, the others are option texts, later ones
/// replacing earlier ones; then the options of the file that ARGFILE names, for what is not given yet. Returns the
/// number of errors.
int ArgParse(std::string_view section, std::span<const std::string> values);
/// Reads one text of options; the number of errors, -1 for an empty text.
int ArgParseOne(std::string_view text);
/// Checks and stores an option of the table of known options: 0, or -1 for an error.
int SetKnownArg(int row, bool negated, std::optional<std::string_view> value);

/// Empties the store: a test's fresh start.
void forget_options();

/// An argument as the system's shell hands it over, made readable for `ArgParse`: the value of "/NAME=VALUE" in
/// quotes, so that it may hold blanks and slashes.
std::string quoted_argument(std::string_view argument);

} // namespace quav
