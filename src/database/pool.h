#pragma once
#include "database/catalogue.h"

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

// The current directory in memory: its catalogue, and the words in which its records lie.
//
// The words of a directory are numbered from 0 and stand in pages of 4096. The used ones are a row of blocks; a block
// is a record or free space. A block of up to 4096 words lies in one page, a longer one takes whole pages, so that a
// block begins at the start of every page but the inner ones of a long block.
//
// A block begins with its own address, the links of its chain, its table and its size in words, and ends with its own
// address again; in free space both are negated. An address (IAREC) is 8 times the number of the first word plus a
// generation from 1 to 7, which tells a record from the ones that had its place before.
//
// All words have their place in memory from the start, and are read from the file when first asked for. A pointer
// therefore stays good until `make_room` is called, and only public routines call that, before they do anything else.

namespace quav {

inline constexpr int page_words = 4096;
inline constexpr int no_page = -2147483647;

constexpr std::uint32_t word_of(int IAREC) {
    return static_cast<std::uint32_t>(IAREC) >> 3;
}
constexpr int generation_of(int IAREC) {
    return IAREC & 7;
}
constexpr int address_of(std::uint32_t word, int generation) {
    return static_cast<int>(word * 8) + generation;
}

/// The words that begin a block.
enum BlockHeader : std::size_t { own_address, previous_block, next_block, block_table, block_size, header_words };

class DatabaseFile;
class KeyOrders;

class Directory {
public:
    Directory(int max_tables, int max_fields, int size);
    ~Directory();
    Directory(const Directory&) = delete;
    Directory& operator=(const Directory&) = delete;

    /// The catalogue. Changes are noticed by themselves and saved. A number out of range stops the run.
    DirectoryControl& control() { return *control_; }
    TableDescriptor& table(int IDTAB) {
        if (static_cast<unsigned>(IDTAB - 1) >= static_cast<unsigned>(control_->max_tables)) stop_at_table(IDTAB);
        return tables_[IDTAB - 1];
    }
    TableState& state(int IDTAB) {
        if (static_cast<unsigned>(IDTAB - 1) >= static_cast<unsigned>(control_->max_tables)) stop_at_table(IDTAB);
        return states_[IDTAB - 1];
    }
    FieldDescriptor& field(int IDFLD) {
        if (static_cast<unsigned>(IDFLD - 1) >= static_cast<unsigned>(control_->max_fields)) stop_at_field(IDFLD);
        return fields_[IDFLD - 1];
    }

    /// Number of words that the directory may have (MSDIR).
    int size() const { return size_; }
    /// Whether an address leads to words that are in use.
    bool holds(int IAREC) const {
        return IAREC > 0 && word_of(IAREC) < static_cast<std::uint32_t>(control_->next_word);
    }

    /// A word and those behind it in its block. Stops the run when it was never used or cannot be read.
    std::int32_t* word(std::uint32_t number) {
        const std::uint32_t page = number / page_words;
        if (page >= pages_ || use_[page] != Use::recent) bring_in(page);
        return words_ + number;
    }
    /// All words of a block, a record or free space. Stops the run when none begins at this address.
    std::span<std::int32_t> block(int IAREC) {
        std::int32_t* const first = word(word_of(IAREC));
        if (first[own_address] != IAREC && first[own_address] != -IAREC) stop_at_address(IAREC, first[own_address]);
        return {first, static_cast<std::size_t>(first[block_size])};
    }
    /// Notes that a block was changed, so that it is saved. Call it for every block written to, also for both parts of
    /// one that was cut.
    void changed(int IAREC) {
        changes_ += !changed_[word_of(IAREC) / page_words];
        changed_[word_of(IAREC) / page_words] = true;
    }
    /// Brings pages into use that never were: cleared, and changed. ISTAT -10 when they are more than the pool may
    /// have.
    void add_pages(int first, int count, int& ISTAT);

    /// Lets go of pages that were not used lately when the pool has more than it may have.
    void make_room() {
        if (resident_ > limit_) replace_pages();
    }

    /// How it was opened.
    int open_status = 0;        ///< 55 new, 56 old, 57 old with a closed catalogue
    int numbering = 0;          ///< 51 tables and fields are numbered by name, 52 by the caller
    int description_errors = 0; ///< found in the definitions of tables and fields

    /// No free block of up to a page is larger than this.
    int largest_free_in_page = page_words;

    /// The keys' orders while they are in use (keyorders.h).
    std::shared_ptr<KeyOrders> key_orders;

private:
    enum class Use : std::uint8_t { absent, earlier, recent };

    void bring_in(std::uint32_t page);
    void replace_pages();
    [[noreturn]] void stop_at_table(int IDTAB) const;
    [[noreturn]] void stop_at_field(int IDFLD) const;
    [[noreturn]] void stop_at_address(int IAREC, int found) const;

    DirectoryControl* control_ = nullptr;
    TableDescriptor* tables_ = nullptr;
    FieldDescriptor* fields_ = nullptr;
    TableState* states_ = nullptr;
    std::int32_t* words_ = nullptr;
    std::uint32_t pages_ = 0;
    std::vector<Use> use_;
    std::vector<std::uint8_t> changed_;
    int changes_ = 0;
    int resident_ = 0;
    int limit_ = 0;
    int size_ = 0;
};

namespace detail {
struct Current {
    Directory* directory = nullptr;
    int check_level = 3;
};
extern constinit Current current;
[[noreturn]] void stop_without_directory();
} // namespace detail

/// The directory that all table, field and record routines work on; nullptr when none is open.
inline Directory* current_directory() {
    return detail::current.directory;
}
/// The same for routines that need one: without it the run stops.
inline Directory& directory() {
    if (detail::current.directory == nullptr) detail::stop_without_directory();
    return *detail::current.directory;
}
/// How much of their arguments the database routines test, from 1 (nothing) to 5 (all).
inline int check_level() {
    return detail::current.check_level;
}

} // namespace quav
