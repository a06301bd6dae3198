/*
 * Keeps one order of a key as a tree of blocks, with the block addresses of each level held in
 * levels_. read_blocks fills that list from the root down, fit makes or deletes blocks for a new
 * number of records, and write puts the addresses into them. fit writes no entries, so a write has
 * to follow it before the blocks are right. The forward and the reverse tree have a root each but
 * share one level count in the table's state.
 */
#include "database/indextree.h"

#include "database/errors.h"
#include "database/layout.h"
#include "database/space.h"

#include <algorithm>

namespace quav {

/// Blocks in each level for so many records, the lowest level first.
std::vector<std::size_t> IndexTree::blocks_for(int records) const {
    // Divides by the entries in a block, rounding up, until one block is left: with 10 entries,
    // 101 records need 11, 2 and 1 blocks. One record still gets a block; none gives no levels.
    const auto entries = static_cast<std::size_t>(field_.key_block);
    std::vector<std::size_t> levels;
    for (auto n = static_cast<std::size_t>(records); n > 0 && (levels.empty() || n > 1);) {
        n = (n + entries - 1) / entries;
        levels.push_back(n);
    }
    return levels;
}

std::int32_t& IndexTree::root() const {
    TableState& state = directory_.state(field_.key_table);
    return reverse_ ? state.reverse_root : state.forward_root;
}

std::span<std::int32_t> IndexTree::entries_of(int address) const {
    const std::span<std::int32_t> block = record_at(directory_, field_.key_table, address);
    const auto entries = static_cast<std::size_t>(field_.key_block);
    if (block[block_table] != field_.key_table || block.size() < header_words + entries + 1)
        DSSTOP(-3, "DSIFND", {address, block[block_table]});
    return block.subspan(header_words, entries);
}

/// Stops the run when an address leads nowhere, or where another one leads too.
void IndexTree::expect_each_once(std::span<const int> addresses) const {
    std::vector<bool> seen(static_cast<std::size_t>(directory_.control().next_word) / 2); // blocks are even
    for (const int address : addresses) {
        // holds is asked first because the address then serves as an index into seen.
        if (!directory_.holds(address) || seen[word_of(address) / 2]) DSSTOP(-3, "DSIFND", {address, 0});
        seen[word_of(address) / 2] = true;
    }
}

/// The first `count` entries of a level.
std::vector<int> IndexTree::entries_in(const std::vector<int>& blocks, std::size_t count) const {
    std::vector<int> addresses;
    for (const int block : blocks) {
        const std::span<const std::int32_t> entries = entries_of(block);
        // The last block may be part full: 25 entries in blocks of 10 are read as 10, 10 and 5.
        const std::size_t n = std::min(entries.size(), count - addresses.size());
        addresses.insert(addresses.end(), entries.begin(), entries.begin() + static_cast<std::ptrdiff_t>(n));
    }
    expect_each_once(addresses);
    return addresses;
}

void IndexTree::read_blocks(int records) {
    levels_.clear();
    std::vector<std::size_t> blocks = blocks_for(records);
    const TableState& state = directory_.state(field_.key_table);
    if (blocks.empty()) return;
    const auto stored = static_cast<std::size_t>(std::max(state.levels, 0));
    if (root() == -1 || stored < blocks.size()) DSSTOP(-3, "DSIFND", {field_.key_table, state.levels});
    // Stored levels above the needed ones count one block each: needed 5 and 1, stored 3, gives 5,
    // 1 and 1.
    blocks.resize(stored, 1);
    levels_.resize(stored);
    levels_.back() = {root()};
    for (std::size_t level = stored - 1; level > 0; --level)
        levels_[level - 1] = entries_in(levels_[level], blocks[level - 1]);
}

std::vector<int> IndexTree::read_entries(int records) const {
    return levels_.empty() ? std::vector<int>() : entries_in(levels_.front(), static_cast<std::size_t>(records));
}

/// Whether the tree is the one for so many records. Then nor do the levels above the lowest change.
bool IndexTree::fits(int records) const {
    // The sum is made in 64 bits so that it cannot overflow. No records give 0 and so false, which
    // lets fit delete the last blocks.
    const auto lowest = static_cast<std::size_t>((std::int64_t{records} + field_.key_block - 1) / field_.key_block);
    const std::size_t n = levels_.size();
    return lowest > 0 && n > 0 && levels_.front().size() == lowest && (n == 1 || levels_[n - 2].size() > 1);
}

void IndexTree::fit(int records, int& ISTAT) {
    ISTAT = 0;
    if (fits(records)) return;
    const std::vector<std::size_t> needed = blocks_for(records);
    // Surplus levels stay until the loop has deleted their blocks; cutting them off here would
    // lose the addresses.
    levels_.resize(std::max(levels_.size(), needed.size()));
    for (std::size_t level = 0; level < levels_.size(); ++level) {
        std::vector<int>& blocks = levels_[level];
        const std::size_t count = level < needed.size() ? needed[level] : 0;
        for (; blocks.size() > count; blocks.pop_back()) delete_block(directory_, field_.key_table, blocks.back());
        while (blocks.size() < count) {
            int address = -1;
            new_block(directory_, field_.key_table, std::int64_t{field_.key_block} + header_words + 1, address, ISTAT);
            // Blocks made so far stay in levels_, while root and level count are still the old
            // ones. A shrink to the former number of records deletes them again.
            if (ISTAT != 0) return;
            blocks.push_back(address);
        }
    }
    levels_.resize(needed.size());
    if (!needed.empty()) directory_.state(field_.key_table).levels = static_cast<int>(needed.size());
    root() = needed.empty() ? -1 : levels_.back().front();
}

void IndexTree::write(int start, std::span<const int> addresses) {
    if (levels_.empty()) return;
    const std::span lowest(levels_.front());
    // start must be a block's first position: with 10 entries, 20 means block 2. Behind the last
    // block, min makes the span empty.
    const auto first = static_cast<std::size_t>(start / field_.key_block);
    write_entries(lowest.subspan(std::min(first, lowest.size())), addresses);
    for (std::size_t level = 1; level < levels_.size(); ++level) write_entries(levels_[level], levels_[level - 1]);
}

void IndexTree::write_entries(std::span<const int> blocks, std::span<const int> addresses) const {
    for (const int block : blocks) {
        const std::span<std::int32_t> entries = entries_of(block);
        const std::size_t n = std::min(entries.size(), addresses.size());
        const auto rest = entries.subspan(n);
        // Comparing first keeps a block that is already right from being marked as changed. Once
        // the addresses run out, n is 0 and the whole block has to be zero.
        if (!std::ranges::equal(entries.first(n), addresses.first(n)) ||
            std::ranges::any_of(rest, [](int entry) { return entry != 0; })) {
            std::ranges::copy(addresses.first(n), entries.begin());
            std::ranges::fill(rest, 0);
            directory_.changed(block);
        }
        addresses = addresses.subspan(n);
    }
}

} // namespace quav
