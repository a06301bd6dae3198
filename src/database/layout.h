#pragma once
#include "database/pool.h"

// How the kinds of fields lie in a record.

namespace quav {

/// Whether the tables and fields of a directory read from a file are as their definition would have made them: kinds,
/// lengths, places in the record, links, keys and their tables, counts and addresses of the records.
bool catalogue_is_sound(Directory& directory);

} // namespace quav
