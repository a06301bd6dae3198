#pragma once
#include "database/pool.h"
#include "database/tables.h"

#include <cstdint>
#include <span>

// How the kinds of fields lie in a record.
//
//     +--------------+---------+---------+-----------------------+-- - - --+-------------+---------+
//     | block header | a field | another | a list's header:      |         | the list's  | address |
//     | 5 words      |         |         | room, used, distance  |         | values      | 1 word  |
//     +--------------+---------+---------+-----------------------+-- - - --+-------------+---------+
//                    fixed part, in the order of definition                behind it
//
// The fixed part of a record begins behind the block header. Fields lie in it in the order of their definition, each at
// a multiple of its unit, one word or two. A list has a header of three values there, all of the list's own type:
// values it has room for, values it holds (-1 before the first were stored), and how many values behind the header's
// first one its data begin. The data lie behind the fixed part. The last word of a record is its address again.

namespace quav {

enum class Shape : std::uint8_t { single, array, list, dynamic };

struct KindLayout {
    Shape shape;
    std::int8_t value; ///< 1 integer, 4 real, 7 double, 10 text; 1 more for several of them, 2 more for dynamic
    std::int8_t unit;  ///< words; a field's place is a multiple of it and is counted in it
    bool address = false;
    bool key = false;
    bool two_way = false;

    constexpr bool text() const { return value >= 10; }
};

// clang-format off
inline constexpr KindLayout kind_layouts[] = {
    {Shape::single, 1, 1},              // integer
    {Shape::array, 2, 1},
    {Shape::list, 2, 1},
    {Shape::dynamic, 3, 1},
    {Shape::single, 1, 1, false, true},
    {Shape::array, 2, 1, false, true},
    {Shape::array, 2, 1, false, true, true},
    {Shape::single, 1, 1, true},        // address
    {Shape::array, 2, 1, true},
    {Shape::list, 2, 1, true},
    {Shape::dynamic, 3, 1, true},
    {Shape::single, 1, 1, true, true},
    {Shape::array, 2, 1, true, true},
    {Shape::array, 2, 1, true, true, true},
    {Shape::single, 4, 1},              // real
    {Shape::array, 5, 1},
    {Shape::list, 5, 1},
    {Shape::dynamic, 6, 1},
    {Shape::single, 7, 2},              // double
    {Shape::array, 8, 2},
    {Shape::list, 8, 2},
    {Shape::dynamic, 9, 1},
    {Shape::single, 10, 1},             // text
    {Shape::list, 10, 1},
    {Shape::array, 11, 1},
    {Shape::list, 11, 1},
    {Shape::single, 10, 1, false, true},
};
// clang-format on

constexpr bool is_kind(int KDFLD) {
    return KDFLD >= kind::integer && KDFLD <= kind::text_key;
}
/// For the kinds that DSFLD takes.
constexpr const KindLayout& layout_of(int KDFLD) {
    return kind_layouts[KDFLD - kind::integer];
}
constexpr int words_of_text(int characters) {
    return (characters + 3) / 4;
}
/// Words that one value of a field takes; for a `string` one character takes a quarter.
constexpr int value_words(const FieldDescriptor& field) {
    if (field.kind != kind::string && layout_of(field.kind).text()) return words_of_text(field.text_length);
    return layout_of(field.kind).unit;
}
/// Words of a key.
constexpr int key_words(const FieldDescriptor& field) {
    return value_words(field) * (layout_of(field.kind).shape == Shape::array ? field.array_length : 1);
}
/// Place of a field in its record, in words.
constexpr int offset_words(const FieldDescriptor& field) {
    return field.offset * layout_of(field.kind).unit;
}
/// Words behind which a record's fixed part ends.
constexpr int fixed_words(const TableDescriptor& table) {
    return (table.record_bytes < 0 ? -table.record_bytes : table.record_bytes) / 4;
}
/// Words that the data of a list of `length` values take.
std::int64_t list_words(const FieldDescriptor& field, int length);

/// Gives a field its place behind the fields that a table has, and the table the longer record.
/// False when the record would be too long; nothing has changed then.
bool place_field(TableDescriptor& table, FieldDescriptor& field);

/// A list as its header in the record describes it.
struct List {
    int room = 0;  ///< values
    int used = 0;  ///< -1: none stored yet
    int first = 0; ///< place of the first value in the record, in words
};
/// Stops the run when the header leads out of the record.
List list_in(std::span<const std::int32_t> record, const FieldDescriptor& field);
/// Enters a new list.
void start_list(std::span<std::int32_t> record, const FieldDescriptor& field, int room, int first);
void set_list_used(std::span<std::int32_t> record, const FieldDescriptor& field, int used);

/// The words of a record. Stops the run when there is none at this address.
inline std::span<std::int32_t> record_at(Directory& directory, int IDTAB, int IAREC);
[[noreturn]] void stop_at_record(Directory& directory, int IDTAB, int IAREC);

/// Whether the tables and fields of a directory read from a file are as their definition would have made them: kinds,
/// lengths, places in the record, links, keys and their tables, counts and addresses of the records.
bool catalogue_is_sound(Directory& directory);

inline std::span<std::int32_t> record_at(Directory& directory, int IDTAB, int IAREC) {
    if (!directory.holds(IAREC)) stop_at_record(directory, IDTAB, IAREC);
    std::int32_t* const words = directory.word(word_of(IAREC));
    if (words[own_address] != IAREC) stop_at_record(directory, IDTAB, IAREC);
    return {words, static_cast<std::size_t>(words[block_size])};
}

} // namespace quav
