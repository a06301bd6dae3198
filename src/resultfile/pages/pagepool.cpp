/*
 * Keeps blocks of file pages in memory and moves bytes between them and the callers. read and
 * write cut a byte range into blocks through for_blocks; find looks each block up in its row, and
 * fetch loads a missing one after writing out the block it displaces. Writing only marks pages as
 * changed, so data reach the file when the place is needed or at a flush. set_up must have
 * succeeded before any transfer, and flush must precede release if changes are to be kept.
 */
#include "resultfile/pages/pagepool.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/transfers.h"
#include "resultfile/pages/diagnostics.h"

#include <algorithm>
#include <bit>
#include <cstring>

namespace quav {

bool PagePool::set_up(std::int64_t words, std::int64_t page_words) {
    *this = {};
    // With pages of 512 words a block has 4096 and a row 16384. Room for 50000 words then gives 3
    // rows, or 12 blocks, and the remainder is not used. When this fails the pool is left empty,
    // as the old one is already gone.
    const std::int64_t row_words = page_words * pages_in_block * places_in_row;
    if (page_words < 1 || words < row_words) return false;
    page_words_ = page_words;
    block_words_ = page_words * pages_in_block;
    const auto block_bytes = static_cast<std::uint64_t>(block_words_) * 8;
    if (std::has_single_bit(block_bytes)) block_shift_ = std::countr_zero(block_bytes);
    blocks_.resize(static_cast<std::size_t>(words / row_words * places_in_row));
    // The words need no initial value, because fetch fills a block completely before it is handed
    // out.
    words_ = std::make_unique_for_overwrite<std::int64_t[]>(blocks_.size() * static_cast<std::size_t>(block_words_));
    return true;
}

std::size_t PagePool::row_of(std::int64_t INDX, std::int64_t number) const {
    const std::size_t rows = blocks_.size() / places_in_row;
    // Blocks that follow each other in a file fall into neighbouring rows. With 3 rows, index 1
    // and block 7 give 8 % 3 = 2, so the row starts at place 8.
    return static_cast<std::uint64_t>(number + INDX) % rows * places_in_row;
}

std::span<std::int64_t> PagePool::words_of(const Block& block) const {
    // The place is worked out from the block's address, so the argument must be an element of
    // blocks_ and not a copy.
    return {words_.get() + (&block - blocks_.data()) * block_words_, static_cast<std::size_t>(block_words_)};
}

PagePool::Block* PagePool::find(std::int64_t INDX, std::int64_t number) {
    const std::size_t row = row_of(INDX, number);
    for (std::size_t i = row; i < row + places_in_row; ++i) {
        Block& block = blocks_[i];
        if (block.number != number || block.INDX != INDX) continue;
        // Only lookups made here renew the age of a block. Bytes reached through recent leave it
        // unchanged.
        block.used = ++uses_;
        recent_[static_cast<std::size_t>(number) % recent_.size()] = {INDX, number, bytes_of(block)};
        return &block;
    }
    return fetch(INDX, number, row);
}

PagePool::Block* PagePool::fetch(std::int64_t INDX, std::int64_t number, std::size_t row) {
    const auto begin = blocks_.begin() + static_cast<std::ptrdiff_t>(row);
    // A free place has used = 0 and is therefore taken before any block in use.
    Block& block =
        *std::min_element(begin, begin + places_in_row, [](const Block& a, const Block& b) { return a.used < b.used; });
    // The old block is written before its place is cleared. If that fails it stays in memory with
    // its changes, and the new one is not loaded.
    if ((failure_ = write_changed(block)) != 0) return nullptr;
    block = {};
    // An entry may point at the words about to be overwritten, so all of them are dropped.
    recent_ = {};

    const CatalogueFile* const file = catalogue_file(INDX);
    const std::int64_t position = number * block_words_;
    const std::span<std::int64_t> words = words_of(block);
    // With blocks of 4096 words and a limit of 10000, block 2 starts at 8192 and has 1808 words to
    // read; the other 2288 become zeros. Block 3 lies behind the limit and needs no transfer.
    // After a failed read the place stays free.
    const std::int64_t there = file == nullptr ? 0 : std::clamp<std::int64_t>(file->limit - position, 0, block_words_);
    if (there > 0 && (failure_ = IINP00(INDX, there, words, position, INDX)) != there) {
        failure_ = failure_ < 0 ? failure_ : transfer_end_of_data; // the file is shorter than it was
        return nullptr;
    }
    failure_ = 0;
    TRCE02(2, {Operation::IBRD, INDX, there, position + 1, there, file == nullptr ? 0 : file->limit});
    std::fill(words.begin() + there, words.end(), 0);
    block = {INDX, number, ++uses_, 0};
    return &block;
}

std::int64_t PagePool::write_changed(Block& block) {
    while (block.changed != 0) {
        const int first = std::countr_zero(block.changed);
        // Neighbouring changed pages go out in one transfer. The bits 00110110 give pages 1 and 2,
        // then pages 4 and 5. Bits are cleared only after their run is written, so a failure
        // leaves the rest marked.
        const int n = std::countr_one(block.changed >> first);
        const std::int64_t words = n * page_words_;
        const std::int64_t from = first * page_words_;
        const std::int64_t written = IOUT00(block.INDX, words, words_of(block).subspan(static_cast<std::size_t>(from)),
                                            block.number * block_words_ + from, block.INDX);
        TRCE02(3, {Operation::IBWT, block.INDX, words, block.number * block_words_ + from + 1, written});
        if (written != words) {
            not_written_ = buffer(block);
            return written < 0 ? written : -1;
        }
        block.changed &= ~(((1U << n) - 1) << first);
    }
    return 0;
}

template <typename Function>
std::int64_t PagePool::for_blocks(std::int64_t INDX, std::int64_t offset, std::size_t n, Function function) {
    const std::int64_t block_bytes = block_words_ * 8;
    while (n > 0) {
        const std::int64_t number = block_shift_ >= 0 ? offset >> block_shift_ : offset / block_bytes;
        const std::int64_t inside = offset - number * block_bytes;
        // With blocks of 32768 bytes, 30000 bytes from 40000 on become 25536 in block 1 and 4464
        // in block 2. A failure on the way leaves the earlier parts done.
        const std::size_t part = std::min(n, static_cast<std::size_t>(block_bytes - inside));
        Block* const block = find(INDX, number);
        if (block == nullptr) return failure_;
        function(*block, inside, part);
        offset += static_cast<std::int64_t>(part);
        n -= part;
    }
    return 0;
}

std::int64_t PagePool::read(std::int64_t INDX, std::int64_t offset, std::span<std::byte> bytes) {
    std::byte* to = bytes.data();
    return for_blocks(INDX, offset, bytes.size(), [&](const Block& block, std::int64_t inside, std::size_t part) {
        std::memcpy(to, bytes_of(block) + inside, part);
        to += part;
    });
}

std::int64_t PagePool::write(std::int64_t INDX, std::int64_t offset, std::span<const std::byte> bytes) {
    const std::byte* from = bytes.data();
    const std::int64_t page_bytes = page_words_ * 8;
    return for_blocks(INDX, offset, bytes.size(), [&](Block& block, std::int64_t inside, std::size_t part) {
        std::memcpy(bytes_of(block) + inside, from, part);
        from += part;
        // With pages of 4096 bytes, 200 bytes from 4000 on end at 4199 and so mark pages 0 and 1.
        const std::int64_t last = (inside + static_cast<std::int64_t>(part) - 1) / page_bytes;
        for (std::int64_t page = inside / page_bytes; page <= last; ++page) block.changed |= 1U << page;
    });
}

std::int64_t PagePool::flush(std::int64_t INDX) {
    std::int64_t failure = 0;
    for (Block& block : blocks_) {
        if (block.changed == 0 || (INDX != 0 && block.INDX != INDX)) continue;
        const std::int64_t status = write_changed(block);
        // The other blocks are still tried after a failure.
        if (failure == 0) failure = status;
    }
    return failure;
}

// Changed pages are dropped here without being written.
void PagePool::release(std::int64_t INDX) {
    recent_ = {};
    for (Block& block : blocks_)
        if (block.INDX == INDX) block = {};
}

PagePool::Buffer PagePool::buffer(const Block& block) const {
    // The address counts words from 1, while places and block numbers count from 0.
    return {&block - blocks_.data(), block.INDX, block.number * block_words_ + 1, std::popcount(block.changed),
            static_cast<std::int64_t>(row_of(block.INDX, block.number))};
}

std::vector<PagePool::Buffer> PagePool::buffers_of(std::int64_t INDX) const {
    std::vector<Buffer> buffers;
    for (const Block& block : blocks_)
        if (block.INDX == INDX) buffers.push_back(buffer(block));
    return buffers;
}

PagePool::Usage PagePool::usage() const {
    Usage usage;
    usage.places = std::ssize(blocks_);
    for (std::size_t row = 0; row < blocks_.size(); row += places_in_row) {
        int taken = 0;
        for (std::size_t i = row; i < row + places_in_row; ++i) {
            const Block& block = blocks_[i];
            if (block.INDX == 0) continue;
            ++taken;
            // Only later places are compared, so of two equal blocks the earlier one is listed as
            // the double.
            const bool twice = std::any_of(
                blocks_.begin() + static_cast<std::ptrdiff_t>(i) + 1, blocks_.end(),
                [&](const Block& other) { return other.INDX == block.INDX && other.number == block.number; });
            if (twice || row_of(block.INDX, block.number) != row) usage.misplaced.push_back(buffer(block));
        }
        usage.active += taken;
        if (taken == places_in_row) ++usage.full_rows;
    }
    return usage;
}

PagePool page_pool;

} // namespace quav
