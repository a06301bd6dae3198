/*
 * Decides where each field stands in a record, reads and writes the headers of lists, and checks
 * that a catalogue describes a layout this code could have made. place_field is the centre: it
 * appends a field to a table, and the check runs it again over the fields of each table and
 * compares the results. Offsets are kept in units of the field's kind, so they are multiplied by
 * the unit to get words. A list header has three values in the type of the list: room, values
 * used, and distance to the first value.
 */
#include "database/layout.h"

#include "database/errors.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <vector>

namespace quav {
namespace {

constexpr int first_field_byte = static_cast<int>(header_words) * 4;
// Keeps sizes in bytes within an int as well: four times any smaller number of words is below
// 2^30.
constexpr std::int64_t longest_record = std::int64_t{1} << 28; // words, as many as a directory can have

template <typename T>
double header_value(const std::int32_t* header, int i) {
    T value;
    // Copied byte by byte because the words need not be aligned for a double. With T = double the
    // third value, i = 2, starts at word 4 of the header.
    std::memcpy(&value, header + i * (sizeof(T) / 4), sizeof(T));
    return static_cast<double>(value);
}
template <typename T>
void set_header_value(std::int32_t* header, int i, int number) {
    const T value = static_cast<T>(number);
    std::memcpy(header + i * (sizeof(T) / 4), &value, sizeof(T));
}

// A double holds any 32-bit integer and any float exactly, so one return type serves the three
// forms of header.
double read_header(const std::int32_t* header, int kind, int i) {
    if (kind == kind::real_list) return header_value<float>(header, i);
    if (kind == kind::dble_list) return header_value<double>(header, i);
    return header[i];
}
void write_header(std::int32_t* header, int kind, int i, int number) {
    if (kind == kind::real_list)
        set_header_value<float>(header, i, number);
    else if (kind == kind::dble_list)
        set_header_value<double>(header, i, number);
    else
        header[i] = number;
}

/// Words in the fixed part; the lengths may be anything.
std::int64_t fixed_words(const FieldDescriptor& field) {
    const KindLayout& layout = layout_of(field.kind);
    if (layout.shape == Shape::dynamic) return 2;
    if (layout.shape == Shape::list) return 3 * layout.unit;
    const std::int64_t words = layout.text() ? (std::int64_t{field.text_length} + 3) / 4 : layout.unit;
    return words * (layout.shape == Shape::array ? field.array_length : 1);
}

// A string is excused from the text length, as its length is kept in its list header. A key block
// needs at least 2 entries: with 1, another level would not cover more records.
bool lengths_are_sound(const FieldDescriptor& field) {
    const KindLayout& layout = layout_of(field.kind);
    if (layout.shape == Shape::array && field.array_length < 1) return false;
    if (layout.text() && field.kind != kind::string && field.text_length < 1) return false;
    if (field.kind == kind::text_key && field.text_length > longest_text_key) return false;
    return !(layout.key || layout.shape == Shape::dynamic) || field.key_block >= 2;
}

bool leads_nowhere_or_to_a_record(Directory& directory, int address) {
    return address == -1 || directory.holds(address);
}

/// Follows a table's fields and places them anew. `seen` counts how often each field was met.
bool table_is_sound(Directory& directory, int IDTAB, std::vector<int>& seen) {
    const DirectoryControl& control = directory.control();
    const TableDescriptor& table = directory.table(IDTAB);
    std::vector<int> fields;
    int keys = 0;
    int previous = 0;
    for (int i = table.first_field; i != 0; i = directory.field(i).next) {
        // The range is tested before the number is used as an index, and the count goes up in the
        // same step. A circle thus ends at its second visit.
        if (i < 0 || i > control.max_fields || seen[static_cast<std::size_t>(i)]++ != 0) return false;
        const FieldDescriptor& field = directory.field(i);
        // is_kind comes first because the later tests look up the layout of that kind.
        if (!is_kind(field.kind) || field.table != IDTAB || field.previous != previous || !lengths_are_sound(field))
            return false;
        keys += layout_of(field.kind).key;
        fields.push_back(i);
        previous = i;
    }
    // a field that was added later stands last in the record, wherever it is in the chain
    std::ranges::stable_sort(fields, {}, [&](int i) {
        return std::int64_t{directory.field(i).offset} * layout_of(directory.field(i).kind).unit;
    });
    // Builds the table again from nothing, in the order of the offsets. Any gap, overlap or wrong
    // offset shows up as a difference. The field is a copy, so the directory stays as it is.
    TableDescriptor again{};
    again.record_bytes = first_field_byte;
    for (const int i : fields) {
        FieldDescriptor field = directory.field(i);
        if (!place_field(again, field) || field.offset != directory.field(i).offset) return false;
    }
    // The totals must agree as well. The first key is looked at just when there are keys, and it
    // must be a key field of this same table.
    return again.record_bytes == table.record_bytes && again.lists == table.lists && keys == table.keys &&
           (keys == 0 ||
            (table.first_key >= 1 && table.first_key <= control.max_fields &&
             directory.field(table.first_key).table == IDTAB && layout_of(directory.field(table.first_key).kind).key));
}

} // namespace

// Words taken by the values of a list. Strings, real lists and double lists take at least 1 word
// even when empty; other lists of length 0 take none.
std::int64_t list_words(const FieldDescriptor& field, int length) {
    if (field.kind == kind::string) return std::max<std::int64_t>(words_of_text(length), 1);
    const std::int64_t words = std::int64_t{length} * value_words(field);
    const bool never_empty = field.kind == kind::real_list || field.kind == kind::dble_list;
    return never_empty ? std::max<std::int64_t>(words, 1) : words;
}

// Appends the field at the next multiple of its unit. After 7 words a field of unit 2 starts at (7
// + 1) / 2 * 2 = 8 and gets offset 4. On false neither table nor field has been changed.
bool place_field(TableDescriptor& table, FieldDescriptor& field) {
    const KindLayout& layout = layout_of(field.kind);
    const bool list = layout.shape == Shape::list;
    const std::int64_t start = (fixed_words(table) + layout.unit - 1) / layout.unit * std::int64_t{layout.unit};
    const std::int64_t end = start + fixed_words(field);
    if (end >= longest_record) return false;
    field.offset = static_cast<int>(start / layout.unit);
    table.lists += list;
    // A negative size marks a table with lists, and once negative it stays so for later fields.
    table.record_bytes = static_cast<int>(table.record_bytes < 0 || list ? -4 * end : 4 * end);
    return true;
}

// Reads a list header and returns room, use and the word where the values start, or stops the run
// when the header cannot be right. The last word of the record is not available to lists, hence
// the end one short of the size.
List list_in(std::span<const std::int32_t> record, const FieldDescriptor& field) {
    const int unit = layout_of(field.kind).unit;
    const std::int64_t offset = offset_words(field);
    const std::int64_t end = static_cast<std::int64_t>(record.size()) - 1;
    if (offset + 3 * unit <= end) {
        const std::int32_t* const header = record.data() + offset;
        const double room = std::round(read_header(header, field.kind, 0));
        const double used = std::round(read_header(header, field.kind, 1));
        const double distance = std::round(read_header(header, field.kind, 2));
        // A list without room has no values to point at, so its distance is not examined and the
        // header itself is given as the start.
        if (room == 0 && used <= 0 && used >= -1) return {0, static_cast<int>(used), static_cast<int>(offset)};
        // Limits are tested as doubles before anything becomes an int, and a value that is not a
        // number fails them. Four per word is the most room there can be, for characters. A
        // distance below 3 would lie inside the header, and -1 used is what start_list writes.
        if (room > 0 && room <= 4.0 * static_cast<double>(end) && used >= -1 && used <= room && distance >= 3 &&
            distance <= static_cast<double>(end)) {
            const List list{static_cast<int>(room), static_cast<int>(used),
                            static_cast<int>(offset + static_cast<std::int64_t>(distance) * unit)};
            // The room, not just the part in use, must end within the record, as later values may
            // fill it.
            if (list.first + list_words(field, list.room) <= end) return list;
        }
    }
    DSSTOP(-3, "DSXXXX", {record.empty() ? 0 : record[own_address], field.offset});
}

// The distance is the reverse of what list_in computes. With offset 4, unit 2 and first 14 it is
// 14 / 2 - 4 = 3, and list_in gets 8 + 3 * 2 = 14 again. first must be a multiple of the unit, or
// the division would lose the rest.
void start_list(std::span<std::int32_t> record, const FieldDescriptor& field, int room, int first) {
    std::int32_t* const header = record.data() + offset_words(field);
    write_header(header, field.kind, 0, room);
    write_header(header, field.kind, 1, -1);
    write_header(header, field.kind, 2, first / layout_of(field.kind).unit - field.offset);
}

void set_list_used(std::span<std::int32_t> record, const FieldDescriptor& field, int used) {
    write_header(record.data() + offset_words(field), field.kind, 1, used);
}

void stop_at_record(Directory& directory, int IDTAB, int IAREC) {
    // A deleted record is known by its own address with the sign turned. holds is asked first, so
    // that the word is read only at an address the directory has.
    const bool deleted = directory.holds(IAREC) && directory.word(word_of(IAREC))[own_address] == -IAREC;
    DSSTOP(deleted ? -74 : -75, "DSICAD", {IDTAB, IAREC});
}

// Checks the control values first, because they bound the loops and indexes that follow, then
// tables with their fields, then keys, then the state of each table. The first contradiction
// returns false.
bool catalogue_is_sound(Directory& directory) {
    const DirectoryControl& control = directory.control();
    const auto within = [](int value, int last) { return value >= 0 && value <= last; };
    if (!within(control.current_table, control.max_tables) || !within(control.current_field, control.max_fields) ||
        !within(control.next_word, directory.size()) || control.next_word % 2 != 0 ||
        !leads_nowhere_or_to_a_record(directory, control.free_list) || !within(control.free_words, control.next_word) ||
        !within(control.free_blocks, control.next_word) || (control.free_list == -1) != (control.free_blocks == 0) ||
        control.largest_free < 0 || control.smallest_record < 0)
        return false;

    std::vector<int> seen(static_cast<std::size_t>(control.max_fields) + 1, 0);
    std::vector<int> key_of(static_cast<std::size_t>(control.max_tables) + 1, 0);
    for (int i = 1; i <= control.max_tables; ++i) {
        const int code = directory.table(i).code;
        if (code == table_code && !table_is_sound(directory, i, seen)) return false;
    }
    for (int i = 1; i <= control.max_fields; ++i) {
        const FieldDescriptor& field = directory.field(i);
        // A field in use must have been met in exactly one chain, and a free one in none. It also
        // means that a field passing here has a known kind, so layout_of may be asked next.
        if ((field.kind != 0) != (seen[static_cast<std::size_t>(i)] == 1)) return false;
        if (field.kind == 0 || (!layout_of(field.kind).key && layout_of(field.kind).shape != Shape::dynamic)) continue;
        // Key field and key table must point at each other, and the count in key_of refuses two
        // fields that claim the same key table.
        if (field.key_table < 1 || field.key_table > control.max_tables ||
            directory.table(field.key_table).code != field.kind || directory.table(field.key_table).first_field != i ||
            key_of[static_cast<std::size_t>(field.key_table)]++ != 0)
            return false;
    }
    for (int i = 1; i <= control.max_tables; ++i) {
        const TableDescriptor& table = directory.table(i);
        if (table.code == 0) continue;
        // A table that is neither free nor an ordinary one must belong to a key, so one without an
        // owner is refused.
        if (table.code != table_code && key_of[static_cast<std::size_t>(i)] != 1) return false;
        const TableState& state = directory.state(i);
        if (!within(state.records, control.next_word / 6) || !within(state.words, control.next_word) ||
            (state.records == 0) != (state.first == -1) || (state.records == 0) != (state.last == -1) ||
            !leads_nowhere_or_to_a_record(directory, state.first) ||
            !leads_nowhere_or_to_a_record(directory, state.last) ||
            (table.code != table_code && (!within(state.orders, 3) || !within(state.levels, 31) ||
                                          !leads_nowhere_or_to_a_record(directory, state.forward_root) ||
                                          !leads_nowhere_or_to_a_record(directory, state.reverse_root))))
            return false;
    }
    return true;
}

} // namespace quav
