#pragma once

namespace quav {

/// Gives every result of the current code its sort keys, by the parameter and in the order that the user chose. A
/// walk through the keys then meets the results in this order, over all of them, per model or per resultcase.
/// @param status  -1 unknown code, -2 no results
void SRTPAR(int& status);

/// Stops the upkeep of the sort keys while a run adds results; SRTPAR takes it up again.
void stop_sort_keys(const char* result_table);

} // namespace quav
