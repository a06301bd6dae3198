#pragma once
#include "database/pool.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

// An order of a key as the file has it: a tree of index blocks, records of the key's own table.
//
//     +--------------+------------------------------+---------+
//     | block header | entries: LBLCK addresses,    | address |
//     | 5 words      | 0 behind the last one        | 1 word  |
//     +--------------+------------------------------+---------+
//
// In the lowest level the entries are records in the order of their keys, above it the blocks one level down. All
// blocks but the last of a level are full, so that a position tells its block. The top level has one block; other
// versions may leave further ones above it, each with one entry.

namespace quav {

class IndexTree {
public:
    IndexTree(Directory& directory, int IDFLD, bool reverse)
        : directory_(directory), field_(directory.field(IDFLD)), reverse_(reverse) {}

    /// Finds the blocks of a tree of so many records. Stops the run when they cannot be one.
    void read_blocks(int records);
    /// The addresses of all records in their order. Stops the run when it finds others.
    std::vector<int> read_entries(int records) const;
    /// Makes or deletes blocks so that there is room for so many records and no more.
    void fit(int records, int& ISTAT);
    /// The same for fewer records, which does not fail.
    void shrink(int records) {
        int ignored = 0;
        fit(records, ignored);
    }
    /// First position, counted from 0, in the block that has a position.
    int block_start(int position) const { return position / field_.key_block * field_.key_block; }
    /// Writes the order from a block's start on. A block that has its entries already does not change.
    void write(int start, std::span<const int> addresses);

private:
    std::vector<std::size_t> blocks_for(int records) const;
    bool fits(int records) const;
    std::vector<int> entries_in(const std::vector<int>& blocks, std::size_t count) const;
    std::span<std::int32_t> entries_of(int block) const;
    void expect_each_once(std::span<const int> addresses) const;
    void write_entries(std::span<const int> blocks, std::span<const int> addresses) const;
    std::int32_t& root() const;

    Directory& directory_;
    const FieldDescriptor& field_;
    bool reverse_;
    std::vector<std::vector<int>> levels_; ///< the blocks of each level, the lowest first
};

} // namespace quav
