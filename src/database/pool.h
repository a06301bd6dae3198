#pragma once
#include "database/catalogue.h"
#include "platform/reservedmemory.h"
#include "services/text/text.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <vector>

// The current directory in memory: its catalogue, and the words in which its records lie.
//
// The words of a directory are numbered from 0 and stand in pages of 4096. The used ones are a row of blocks; a block
// is a record or free space. A block of up to 4096 words lies in one page, a longer one takes whole pages, so that a
// block begins at the start of every page but the inner ones of a long block.
//
//     1         2          3          4       5      6 ...          size
//     +---------+----------+----------+-------+------+-- - - - -----+---------+
//     | address | previous | next     | table | size | the record's | address |
//     |         | in chain | in chain |       |      | values       | again   |
//     +---------+----------+----------+-------+------+-- - - - -----+---------+
//
// The chain holds a table's records in the order in which they were made, or all free space; there both addresses are
// negated. An address (IAREC) is 8 times the number of the first word plus a generation from 1 to 7, which tells a
// record from the ones that had its place before.
//
// All words have their place in memory from the start, and are read from the file when first asked for. A pointer
// therefore stays good until `make_room` is called, and only public routines call that, before they do anything else.

namespace quav {

inline constexpr int generation_bits = 3;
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
class SavedState;
struct OwnTables;

class Directory {
public:
    /// What is known of it besides the catalogue.
    struct Identity {
        int unit = 0; ///< of its file, 0: it lies on no file
        int number = 0;
        Text<80> name;
        int work_unit = 0;
    };

    /// @param file        nullptr for a directory that lies on no file
    /// @param pool_pages  pages that may stay in memory
    Directory(Identity identity, Catalogue catalogue, DatabaseFile* file, int pool_pages);
    ~Directory();
    Directory(const Directory&) = delete;
    Directory& operator=(const Directory&) = delete;

    const Identity identity;
    /// False when the system has not enough memory for it.
    bool has_memory() const { return words_ != nullptr; }
    /// The catalogue. Changes are noticed by themselves and saved. A number out of range stops the run.
    DirectoryControl& control() { return catalogue_.control; }
    TableDescriptor& table(int IDTAB) {
        if (!in_range(IDTAB, control().max_tables)) stop(-36, IDTAB, control().max_tables);
        return catalogue_.tables[static_cast<std::size_t>(IDTAB - 1)];
    }
    TableState& state(int IDTAB) {
        if (!in_range(IDTAB, control().max_tables)) stop(-36, IDTAB, control().max_tables);
        return catalogue_.states[static_cast<std::size_t>(IDTAB - 1)];
    }
    FieldDescriptor& field(int IDFLD) {
        if (!in_range(IDFLD, control().max_fields)) stop(-41, IDFLD, control().max_fields);
        return catalogue_.fields[static_cast<std::size_t>(IDFLD - 1)];
    }

    /// Number of words that the directory may have (MSDIR).
    int size() const { return catalogue_.size(); }
    /// Whether an address leads to words that are in use.
    bool holds(int IAREC) const {
        return IAREC > 0 && word_of(IAREC) < static_cast<std::uint32_t>(catalogue_.control.next_word);
    }

    /// A word and those behind it in its block. Stops the run when it was never used or cannot be read.
    std::int32_t* word(std::uint32_t number) {
        const std::uint32_t page = number / page_words;
        if (page >= use_.size() || use_[page] != Use::lately) bring_in(page);
        return words_ + number;
    }
    /// All words of a block, a record or free space. Stops the run when none begins at this address.
    std::span<std::int32_t> block(int IAREC) {
        std::int32_t* const first = word(word_of(IAREC));
        if (first[own_address] != IAREC && first[own_address] != -IAREC) stop(-3, IAREC, first[own_address]);
        return {first, static_cast<std::size_t>(first[block_size])};
    }
    /// Notes that a block was changed, so that it is saved. Call it for every block written to, also for both parts of
    /// one that was cut.
    void changed(int IAREC) {
        const std::uint32_t page = word_of(IAREC) / page_words;
        if (page >= use_.size()) stop(-3, IAREC, 0);
        changed_[page] = true;
    }
    /// Brings `count` pages into use from page `first` on, which was never used; their words are 0. ISTAT -10 when they
    /// are more than the pool may have.
    void add_pages(int first, int count, int& ISTAT);

    /// Lets go of pages that were not used lately when there are more in memory than there may be.
    void make_room() {
        if (resident_ > limit_) replace_pages();
    }

    /// Saves what has changed since the last time, if anything has. Returns an I/O status; unless it is 0, the state
    /// saved last is still the one on the file.
    int save();
    /// Notes in the file that an existing directory was opened.
    int note_opening();
    /// Gives the pages back that were written since the last save: the directory is closed without saving.
    void abandon();
    /// Takes the directory off the file.
    int remove();

    /// Done by a save when all is written but does not count yet.
    std::function<void()> before_it_counts;

    /// How it was opened.
    int open_status = 0;        ///< 55 new, 56 old, 57 old with a closed catalogue
    int numbering = 0;          ///< 51 tables and fields are numbered by name, 52 by the caller
    int description_errors = 0; ///< found in the definitions of tables and fields
    bool full = false;          ///< a record has found no room since the last save

    /// No free block of up to a page is larger than this.
    int largest_free_in_page = page_words;

    /// The keys' orders while they are in use (keyorders.h).
    std::shared_ptr<KeyOrders> key_orders;
    /// The tables that the database keeps for itself (owntables.h).
    std::shared_ptr<OwnTables> own_tables;

    // For who only looks.
    const Catalogue& catalogue() const { return catalogue_; }
    bool in_memory(int page) const { return use_[static_cast<std::size_t>(page)] != Use::absent; }
    bool is_changed(int page) const { return changed_[static_cast<std::size_t>(page)]; }
    int pages_in_memory() const { return resident_; }
    /// First page of the file that holds the catalogue as it was saved, 0 for a directory on no file.
    int first_file_page() const;
    /// A word if it is in memory, otherwise nullptr.
    const std::int32_t* peek(std::uint32_t number) const {
        const std::uint32_t page = number / page_words;
        return page < use_.size() && use_[page] != Use::absent ? words_ + number : nullptr;
    }

private:
    enum class Use : std::uint8_t { absent, earlier, lately };

    static bool in_range(int number, int last) {
        return static_cast<unsigned>(number) - 1 < static_cast<unsigned>(last);
    }
    [[noreturn]] static void stop(int error, int a, int b);

    int block_pages(int page) const;
    void bring_in(std::uint32_t page);
    int read_block(int page);
    bool sound(int page) const;
    void replace_pages();
    int write_block(int page);
    void write_again();

    Catalogue catalogue_;
    DatabaseFile* file_;
    std::unique_ptr<SavedState> saved_; ///< none for a directory on no file
    ReservedMemory memory_;
    std::int32_t* words_;
    std::vector<Use> use_;
    std::vector<std::uint8_t> changed_; ///< for the page where a block begins
    std::vector<std::uint8_t> fresh_;   ///< the page of the file does not belong to the saved state
    int resident_ = 0;
    int limit_;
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
