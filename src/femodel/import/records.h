#pragma once
#include "resultfile/records/reading.h"

#include <array>
#include <string>

// What all parts of the import share.

namespace quav {

/// A name of up to 8 characters that ends in an addition, for which its beginning is shortened.
std::string name_ending_in(const std::string& name, const std::string& addition);

/// Tells how many resultcases, materials or the like are new in the database.
void tell_transferred(int count, TextIn what);
/// Tells how many records of a data group were damaged and left out.
void tell_left_out(int count, TextIn what);

/// The reference that a material or section keeps while the file does not have it: no element leads to it, and it is
/// known when a file has it again.
constexpr std::array<int, 2> absent(const std::array<int, 2>& reference) {
    return {reference[0], -reference[1]};
}

/// Calls a function with each record of a data group of the selected superelement. Damaged ones, for which it answers
/// false, are left out; false when the group cannot be read.
template <typename Function>
bool for_each_record(TextIn group, Function function) {
    int status;
    RWND73(group, 0, status);
    if (status != record_read) return status > 0; // absent or empty
    ResultRecord record;
    int damaged = 0;
    for (;;) {
        GREC73(group, record, status);
        if (status < 0 && status != record_destroyed) return false;
        if (status != record_destroyed && !has_record(status)) break;
        if (status == record_destroyed || !function(record)) ++damaged;
    }
    tell_left_out(damaged, group);
    return true;
}

} // namespace quav
