#pragma once
#include "database/pool.h"

#include <cstdint>
#include <span>

// The orders of the keys. In memory an order is a list, read from its index tree when it is first used. The tree gets
// and loses blocks as the table grows and shrinks; their entries are written when the directory is saved.

namespace quav {

/// Writes the orders that have changed into their index blocks. Every save of a directory begins with it; it costs next
/// to nothing when no order has changed.
void store_key_orders(Directory& directory);

/// Enters a new record at the end of all orders of its table's keys. There it stays until its key is stored, or until
/// the next record comes: then it takes the place of a cleared key.
void enter_into_keys(Directory& directory, int IDTAB, int IAREC, int& ISTAT);
/// Takes a record out of them, before it is deleted.
void remove_from_keys(Directory& directory, int IDTAB, int IAREC);
/// Stores the value of a key into a record and moves the record to its place, behind those with the same value.
void store_key(Directory& directory, int IAREC, std::span<std::int32_t> record, int IDFLD,
               std::span<const std::int32_t> value);

struct KeyPlace {
    int position; ///< counted from 1
    int address;  ///< -1 when no record has the key
};
/// First record with a key, or the place where it would stand. The order must be kept.
KeyPlace find_key(Directory& directory, int IDFLD, bool reverse, std::span<const std::int32_t> value);
/// The record at a position from 1 to the number of records.
int record_at_position(Directory& directory, int IDFLD, bool reverse, int position);

/// Sorts an order and keeps it from now on.
void start_order(Directory& directory, int IDFLD, bool reverse);
/// Keeps an order no longer. Its blocks stay and grow with the table.
void stop_order(Directory& directory, int IDFLD, bool reverse);

} // namespace quav
