#pragma once
#include "database/pool.h"

// The orders of the keys in memory.

namespace quav {

/// Writes the orders that have changed into their index blocks. Every save of a directory begins with it; it costs next
/// to nothing when no order has changed.
void store_key_orders(Directory& directory);

} // namespace quav
