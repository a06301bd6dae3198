#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <vector>

// What a directory knows of its tables, fields and pages. In the file it is a row of words:
//
//     +---------+------------+------------+------------+--------------------+
//     | control | a table,   | a field,   | a table's  | file page of       |
//     |         | MXTAB of   | MXFLD of   | state,     | a directory page,  |
//     |         | them       | them       | MXTAB too  | MSDIR / 4096 of it |
//     | 30      | 29 each    | 31 each    | 10 each    | 1 each             |
//     +---------+------------+------------+------------+--------------------+
//
// The structs below are these words, one behind the other. Names and texts are packed, 4 characters to a word with the
// first in the highest byte. Tables, fields and records that do not exist are 0 in the descriptors and -1 among the
// addresses.

namespace quav {

/// The moment of an event, 18 characters: "05-MAR-26 14:03:59".
using Stamp = std::array<std::int32_t, 5>;
Stamp stamp_now();
inline constexpr Stamp no_stamp{0x20202020, 0x20202020, 0x20202020, 0x20202020, 0x20202020};

struct DirectoryControl {
    std::int32_t max_tables = 0;
    std::int32_t max_fields = 0;
    std::int32_t current_table = 0;
    std::int32_t current_field = 0;
    std::int32_t next_word = 0;       ///< address of the first word never used
    std::int32_t free_list = -1;      ///< address of a free block; they form a ring
    std::int32_t free_words = 0;      ///< words in all free blocks
    std::int32_t free_blocks = 0;     ///< number of free blocks
    std::int32_t largest_free = 0;    ///< no free block is larger
    std::int32_t smallest_record = 0; ///< words of the smallest record that a table can have
    Stamp created{};
    Stamp reserved = no_stamp;
    Stamp saved = no_stamp;
    Stamp opened = no_stamp;
};

inline constexpr std::int32_t table_code = 22; ///< of the tables that DSTAB defines

struct TableDescriptor {
    std::int32_t inist;        ///< 21: new records are cleared; JNONE: a key's table of index blocks
    std::int32_t code;         ///< 0 unused, 22 a table, otherwise the kind of the key that the table belongs to
    std::int32_t record_bytes; ///< header and fixed part of a record; negative when the table has lists
    std::int32_t first_field;
    std::int32_t lists; ///< number of variable-length fields
    std::int32_t keys;  ///< number of KEY fields
    std::int32_t first_key;
    std::array<std::int32_t, 4> name;
    std::array<std::int32_t, 18> text;
};

struct FieldDescriptor {
    std::int32_t kind;   ///< 0 unused
    std::int32_t offset; ///< from the start of the record, in words, or in doubles for a field of them
    std::int32_t previous;
    std::int32_t next;
    std::int32_t table;
    std::int32_t array_length; ///< JNONE where there is none, as in the next three
    std::int32_t text_length;
    std::int32_t key_table;
    std::int32_t key_block; ///< entries in an index block
    std::array<std::int32_t, 4> name;
    std::array<std::int32_t, 18> text;
};

struct TableState {
    std::int32_t records;
    std::int32_t first; ///< in order of creation
    std::int32_t last;
    std::int32_t words;    ///< in all its records
    std::int32_t deleted;  ///< number of records deleted so far
    std::int32_t requests; ///< statistics of the higher check levels
    std::int32_t orders;   ///< of a key's table: bit 1 kept sorted forward, bit 2 in reverse; -1 for other tables
    std::int32_t levels;   ///< of the key's index
    std::int32_t forward_root;
    std::int32_t reverse_root;
};

static_assert(sizeof(DirectoryControl) == 30 * 4 && sizeof(TableDescriptor) == 29 * 4 &&
              sizeof(FieldDescriptor) == 31 * 4 && sizeof(TableState) == 10 * 4);

inline constexpr int page_words = 4096;
inline constexpr int largest_directory = 1 << 28; ///< in words, so that 8 times a word's number is an address
inline constexpr std::int32_t no_page = -2147483647;

/// The whole catalogue. On the file its parts follow each other in this order.
struct Catalogue {
    DirectoryControl control;
    std::vector<TableDescriptor> tables;
    std::vector<FieldDescriptor> fields;
    std::vector<TableState> states;
    std::vector<std::int32_t> pages; ///< where each page of the directory stands in the file, `no_page` when nowhere

    Catalogue() = default;
    /// An empty one, for so many words of records.
    Catalogue(int max_tables, int max_fields, int size);

    /// Words of a catalogue without its last part.
    static std::int64_t word_count(std::int64_t max_tables, std::int64_t max_fields) {
        return 39 * max_tables + 31 * max_fields + 30;
    }
    /// Pages of the directory that have been in use.
    int used_pages() const { return (control.next_word + page_words - 1) / page_words; }
    /// Its own words without the last part.
    int block_words() const { return static_cast<int>(word_count(control.max_tables, control.max_fields)); }
    /// Words that the directory may have (MSDIR).
    int size() const { return static_cast<int>(pages.size()) * page_words; }

    /// Writes it to a row of words as it stands on the file.
    void copy_to(std::span<std::int32_t> words) const;
    /// Whether a row of words begins with it.
    bool equals(std::span<const std::int32_t> words) const;
    /// Takes a catalogue read from a file; false when it cannot be one of this length.
    bool load(std::span<const std::int32_t> words, int size);
};

} // namespace quav
