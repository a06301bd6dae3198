#pragma once
#include "model/tables/dictionary.h"

#include <span>

namespace quav {

/// All that a database may hold; its file grows as it is used.
inline constexpr int most_words = 268435456;

/// The version of the tables that this program creates; it opens no others. A database keeps the lengths of its arrays
/// and its parameter dictionary: what is added to these would be lost in older ones.
inline constexpr int model_database_version = 7;
/// The one directory of a database file: it holds the model.
inline constexpr int model_directory = 1;

/// Gives a new database file, open on a unit, its directory with all tables, the parameter dictionary and the default
/// settings.
/// @param checks  whose results the dictionary describes
/// @param status  0, or that of the routine that failed, whose name is the result
const char* fill_new_database(int unit, std::span<const CheckResults> checks, int& status, int room = most_words);

} // namespace quav
