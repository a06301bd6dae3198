#pragma once
#include "services/text/text.h"

#include <array>
#include <cstdint>
#include <map>

// The control directory at the start of an MD-file, in 4-byte items from item address 1:
//
//     +------------------+-----+------------------------+------------------+-----+-- - -
//     | name             | V   | V - 1 items            | next entry's     | V   |
//     | header, 1-4 items|     |                        | name             |     |
//     +------------------+-----+------------------------+------------------+-----+-- - -
//                        body, V items
//
//     KELDOR    2-: last address in use, integer-word factor, precision (if V > 3), last word in use as two items
//     SCRATCH   as KELDOR
//     FILENAME  2-: the file's name as a text item
//     ALLOCATE  2-: the allocation account (accounts.h), V = 21
//     EXTEND    2: room in words, 6-: name of the file in which this one goes on
//     IEXT      3: address at which the directory goes on
//     RESULTS   2: reference of a result set, 3: address of its "PTAB" block
//     IEND      the end
//
// Addresses take one item in a file of 4-byte integers and two in one of 8-byte integers.

namespace quav {

struct ControlEntry {
    Text<8> name;
    std::int64_t address = 0; ///< item address of the name
    std::int64_t body = 0;    ///< item address of the body
    std::int32_t V = 0;       ///< items of the body

    /// Body item k, from 1; 0 beyond the body or its 100th item.
    std::int32_t item(int k) const { return k >= 1 && k <= V && k <= 100 ? items[static_cast<std::size_t>(k - 1)] : 0; }
    /// Items k and k + 1 as one 8-byte integer.
    std::int64_t long_item(int k) const;

    std::array<std::int32_t, 100> items{};
};

/// Walks over a file's control directory, "IEXT" included. A damaged entry and one met before end it like "IEND".
class DirectoryWalk {
public:
    explicit DirectoryWalk(std::int64_t IFILE) : file_(IFILE) {}

    /// Goes to the next entry; false at the end. `IERR` stays as it was.
    bool next();
    const ControlEntry& entry() const { return entry_; }
    /// True when it ended because the file could not be read.
    bool failed() const { return failed_; }
    /// The precision that the "KELDOR" or "SCRATCH" entry gives; 1 before it.
    int precision() const { return precision_; }
    /// The address in body item k, by the file's precision.
    std::int64_t address(int k) const { return precision_ == 2 ? entry_.long_item(k) : entry_.item(k); }
    /// Item address at which the next entry stands.
    std::int64_t position() const { return position_; }

private:
    bool read_entry();
    bool met_before(std::int64_t position) const;

    std::int64_t file_;
    std::int64_t position_ = 1;
    std::int64_t run_begin_ = 1;
    std::map<std::int64_t, std::int64_t>
        runs_; ///< entries seen before a jump: the first one's address to the last one's
    int precision_ = 1;
    bool failed_ = false;
    ControlEntry entry_;
};

/// Writes the control directory of a new file by the status word with which it is opened, which becomes "EMPTY".
void write_directory(std::int64_t number, std::int64_t IUNIT, TextIn NAME, TextOut STATUS);

} // namespace quav
