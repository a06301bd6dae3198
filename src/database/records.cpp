/*
 * Makes, deletes and walks the records of a table in the current directory. Both ways of making
 * one work out the size, take a block from `new_block`, set its values and pass it to `finish`,
 * which enters it into the keys or gives it back. A walk follows the links in the block headers,
 * starting from the ends kept in the table's state. IAREC is set to -1 before a new record is
 * attempted, so that a failure leaves no address behind.
 */
#include "database/records.h"

#include "database/errors.h"
#include "database/keyorders.h"
#include "database/layout.h"
#include "database/space.h"
#include "database/tables.h"

#include <algorithm>
#include <vector>

namespace quav {
namespace {

/// Sets the addresses in a new record to "none".
void clear_addresses(Directory& directory, int IDTAB, std::span<std::int32_t> record) {
    // The chain of fields ends at 0, which is no field number.
    for (int i = directory.table(IDTAB).first_field; i != 0; i = directory.field(i).next) {
        const FieldDescriptor& field = directory.field(i);
        const KindLayout& layout = layout_of(field.kind);
        // Fields passed over here keep what the record holds, which is 0 in a cleared table.
        if (!layout.address || layout.key || layout.shape == Shape::dynamic) continue;
        std::size_t first = static_cast<std::size_t>(offset_words(field));
        std::size_t count = layout.shape == Shape::array ? static_cast<std::size_t>(field.array_length) : 1;
        if (layout.shape == Shape::list) {
            // Place and room come from the list's header in the record, so `start_list` must have
            // run before.
            const List list = list_in(record, field);
            first = static_cast<std::size_t>(list.first);
            count = static_cast<std::size_t>(list.room);
        }
        std::ranges::fill(record.subspan(first, count), -1);
    }
}

/// Enters a new record into the table's keys, or takes it back.
void finish(Directory& directory, int IDTAB, int& IAREC, int& ISTAT) {
    // Without keys, ISTAT stays 0 as `new_block` left it.
    if (directory.table(IDTAB).keys == 0) return;
    enter_into_keys(directory, IDTAB, IAREC, ISTAT);
    if (ISTAT == 0) return;
    // A record that could not be entered must not stay in the table's chain. ISTAT keeps the
    // reason.
    delete_block(directory, IDTAB, IAREC);
    IAREC = -1;
}

// A float holds every whole number up to 16777216 exactly, but 16777217 would be rounded to it.
constexpr int most_in_a_real = 1 << 24; // the header of a list of reals counts in reals

// A list's place is fixed before the block exists. It has 64 bits because several long lists can
// add up to more than an int holds.
struct PlannedList {
    const FieldDescriptor* field;
    int length;
    std::int64_t first; // word in the record
};

} // namespace

void DSRECN(int IDTAB, int& IAREC, int& ISTAT) {
    Directory& directory = quav::directory();
    directory.make_room();
    IAREC = -1;
    if (check_level() == 5) {
        DSICTB(Expect::in_use, IDTAB, ISTAT);
        if (directory.table(IDTAB).record_bytes < 0) DSSTOP(-81, "DSRECN", {IDTAB});
    }
    const TableDescriptor& table = directory.table(IDTAB);
    if (table.code == 0) DSSTOP(-37, "DSRECN", {IDTAB});
    const std::span<std::int32_t> record = new_block(directory, IDTAB, fixed_words(table) + 1, IAREC, ISTAT);
    if (ISTAT != 0) return;
    if (table.inist == table_cleared) {
        // Spares the five header words and the address repeated in the last word: of a block of 12
        // words, words 5 to 10 become 0. The block's own size counts, as `new_block` may give more
        // than was asked for.
        std::ranges::fill(record.subspan(header_words, record.size() - header_words - 1), 0);
        clear_addresses(directory, IDTAB, record);
    }
    finish(directory, IDTAB, IAREC, ISTAT);
}

void DSRECV(int IDTAB, int NVFLD, std::span<const int> ASZFLD, std::span<const int> AIDFLD, int& IAREC, int& ISTAT) {
    Directory& directory = quav::directory();
    directory.make_room();
    IAREC = -1;
    const TableDescriptor& table = directory.table(IDTAB);
    if (check_level() == 5 && table.record_bytes > 0) DSSTOP(-82, "DSRECV", {IDTAB});
    if (table.code == 0) DSSTOP(-37, "DSRECV", {IDTAB});
    const int given = static_cast<int>(std::min({ASZFLD.size(), AIDFLD.size(), std::size_t{INT32_MAX}}));
    // The limit by the shorter span holds at every check level, since the loop below indexes both.
    // The comparison with the table's number of lists is made at level 5 only.
    if (NVFLD < 0 || NVFLD > given || (check_level() == 5 && NVFLD != table.lists))
        DSSTOP(-86, "DSRECV", {NVFLD, table.lists});

    std::vector<PlannedList> lists;
    std::int64_t end = fixed_words(table);
    for (int i = 0; i < NVFLD; ++i) {
        const int IDFLD = AIDFLD[static_cast<std::size_t>(i)];
        const int length = ASZFLD[static_cast<std::size_t>(i)];
        const FieldDescriptor& field = directory.field(IDFLD);
        if (!is_kind(field.kind)) DSSTOP(-42, "DSRECV", {IDFLD});
        if (layout_of(field.kind).shape != Shape::list) DSSTOP(-83, "DSRECV", {IDFLD});
        if (field.table != IDTAB) DSSTOP(-84, "DSRECV", {IDFLD, IDTAB});
        // The words planned so far are tested along with the length, so a short list that starts
        // too far back is refused too.
        const bool too_long = field.kind == kind::real_list && std::max<std::int64_t>(length, end) > most_in_a_real;
        if (length < 0 || too_long) DSSTOP(-85, "DSRECV", {i + 1, length, IDFLD});
        for (int k = 0; k < i; ++k)
            if (lists[static_cast<std::size_t>(k)].field == &field) DSSTOP(-87, "DSRECV", {IDFLD, k + 1, i + 1});
        // Lists with a unit of two words start at an even word of the record: an end of 17 becomes
        // 18, while 18 stays.
        if (layout_of(field.kind).unit == 2) end += end % 2;
        lists.push_back({&field, length, end});
        end += list_words(field, length);
    }

    const std::span<std::int32_t> record = new_block(directory, IDTAB, end + 1, IAREC, ISTAT);
    if (ISTAT != 0) return;
    // The order matters: zeros first, as they would wipe out the list headers, then the headers,
    // then the addresses, whose lists are found through those headers.
    if (table.inist == table_cleared)
        std::ranges::fill(record.subspan(header_words, record.size() - header_words - 1), 0);
    for (const PlannedList& list : lists) start_list(record, *list.field, list.length, static_cast<int>(list.first));
    if (table.inist == table_cleared) clear_addresses(directory, IDTAB, record);
    finish(directory, IDTAB, IAREC, ISTAT);
}

bool database_full() {
    return directory().full;
}

void DSRECD(int IDTAB, int IAREC) {
    Directory& directory = quav::directory();
    directory.make_room();
    int status = 0;
    if (check_level() == 5) DSICTB(Expect::in_use, IDTAB, status);
    const int owner = record_at(directory, IDTAB, IAREC)[block_table];
    if (owner != IDTAB) DSSTOP(-76, "DSRECD", {IDTAB, IAREC, owner});
    // The keys come first, while the address still leads to a record; `delete_block` turns the
    // block into free space.
    if (directory.table(IDTAB).keys > 0) remove_from_keys(directory, IDTAB, IAREC);
    delete_block(directory, IDTAB, IAREC);
}

void DSADAD(int IDTAB, int JDIRCT, int& IAREC) {
    Directory& directory = quav::directory();
    directory.make_room();
    if (JDIRCT != next_record && JDIRCT != previous_record) DSSTOP(-89, "DSADAD", {JDIRCT});
    const bool forward = JDIRCT == next_record;
    const TableState& state = directory.state(IDTAB);
    const int from = IAREC;
    // An empty table has -1 at both ends, so its walk is over at once. Otherwise the record
    // stepped from is looked up again, so whoever deletes during a walk must take the next address
    // first.
    if (from == -1)
        IAREC = forward ? state.first : state.last;
    else
        IAREC = record_at(directory, IDTAB, from)[forward ? next_block : previous_block];
    // a step that does not lead back would let a damaged chain run in a circle
    if (IAREC != -1 && record_at(directory, IDTAB, IAREC)[forward ? previous_block : next_block] != from)
        DSSTOP(-3, "DSADAD", {from, IAREC});
}

} // namespace quav
