#pragma once

// The application's own tables. A new database receives their definitions once; every reader reaches a field by
// its name, table name, dot, field name, so these names never change.

namespace quav {

/// Characters of a setting's name that count: two settings that begin alike share a record.
inline constexpr int setting_name_length = 16;

/// Defines every application table of a new database.
void QVDTAB();

} // namespace quav
