#pragma once
#include <array>
#include <cstddef>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

// The pages of all MD-files that are in memory. They share a fixed room.
//
// Eight pages that follow each other in a file are fetched together and make a block. A block's file and number say in
// which row of four places it stands; when all four are taken, the block used longest ago makes way. Changed pages are
// written to their file before that, and when the file is closed.

namespace quav {

class PagePool {
public:
    static constexpr std::int64_t pages_in_block = 8;
    static constexpr std::int64_t places_in_row = 4;

    /// Makes room for so many words in all, in pages of so many words; what was there is dropped. False when that is
    /// too little for a row of blocks.
    bool set_up(std::int64_t words, std::int64_t page_words);

    /// Copies bytes of the file at an index from and to a place that counts from 0. 0, or the `TransferError` of the
    /// transfer that failed; what lies behind the data of a file is read as zeros.
    std::int64_t read(std::int64_t INDX, std::int64_t offset, std::span<std::byte> bytes);
    std::int64_t write(std::int64_t INDX, std::int64_t offset, std::span<const std::byte> bytes);
    /// Where bytes of a file stand in memory when their block was used lately; nothing in any other case.
    const std::byte* recent(std::int64_t INDX, std::int64_t offset, std::int64_t n) const {
        if (block_shift_ < 0) return nullptr;
        const std::int64_t number = offset >> block_shift_;
        const std::int64_t inside = offset - (number << block_shift_);
        const Recent& block = recent_[static_cast<std::size_t>(number) % recent_.size()];
        const bool there = block.INDX == INDX && block.number == number && inside + n <= 8 * block_words_;
        return there ? block.bytes + inside : nullptr;
    }
    /// Writes the changed pages of a file, 0: of all files. The first failure is answered; its pages stay changed.
    std::int64_t flush(std::int64_t INDX);
    /// Drops a file's pages.
    void release(std::int64_t INDX);

    /// A block in memory.
    struct Buffer {
        std::int64_t place = 0; ///< from 0
        std::int64_t INDX = 0;
        std::int64_t address = 0; ///< of its first word in the file
        std::int64_t changed = 0; ///< pages that are
        std::int64_t row = 0;     ///< first place of the row where it belongs
    };
    struct Usage {
        std::int64_t places = 0;
        std::int64_t active = 0; ///< blocks in memory
        std::int64_t full_rows = 0;
        std::vector<Buffer> misplaced; ///< in a wrong row or twice: a fault of the program
    };
    Usage usage() const;
    std::vector<Buffer> buffers_of(std::int64_t INDX) const;
    /// The one that could not be written last.
    const Buffer& not_written() const { return not_written_; }
    std::int64_t pages() const { return std::ssize(blocks_) * pages_in_block; }

private:
    struct Block {
        std::int64_t INDX = 0; ///< 0: the place is free
        std::int64_t number = 0;
        std::uint64_t used = 0;
        std::uint32_t changed = 0; ///< a bit for each page
    };

    struct Recent {
        std::int64_t INDX = 0;
        std::int64_t number = 0;
        const std::byte* bytes = nullptr;
    };

    std::size_t row_of(std::int64_t INDX, std::int64_t number) const;
    /// The block's place, after fetching it if need be; nothing when that fails.
    Block* find(std::int64_t INDX, std::int64_t number);
    Block* fetch(std::int64_t INDX, std::int64_t number, std::size_t row);
    std::int64_t write_changed(Block& block);
    Buffer buffer(const Block& block) const;
    std::span<std::int64_t> words_of(const Block& block) const;
    std::byte* bytes_of(const Block& block) const {
        return reinterpret_cast<std::byte*>(words_.get() + (&block - blocks_.data()) * block_words_);
    }
    /// Calls a function for each block's share in a range of bytes of a file.
    template <typename Function>
    std::int64_t for_blocks(std::int64_t INDX, std::int64_t offset, std::size_t n, Function function);

    std::int64_t page_words_ = 0;
    std::int64_t block_words_ = 0;
    int block_shift_ = -1; ///< a block holds 2 to this power bytes; -1: another number
    std::uint64_t uses_ = 0;
    std::int64_t failure_ = 0;
    Buffer not_written_;
    std::array<Recent, 8> recent_{};
    std::vector<Block> blocks_;
    std::unique_ptr<std::int64_t[]> words_;
};

/// The pages of this run.
extern PagePool page_pool;

} // namespace quav
