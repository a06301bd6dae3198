/*
 * Lets callers search and sort by a table's keys, named by table and field number. Each routine
 * gets the descriptor through key_field and leaves the work to the key orders; the three that
 * search also test the kind of the key and hand on the value as words. Searches return a position
 * counted from 1 and a record address. Wrong arguments stop the run, but part of the tests is made
 * only at check level 5.
 */
#include "database/keys.h"

#include "database/errors.h"
#include "database/keyorders.h"
#include "database/layout.h"
#include "database/records.h"
#include "database/tables.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <array>

namespace quav {
namespace {

/// Which order of a key is meant by JKSIGN.
bool is_reverse(const FieldDescriptor& field, int JKSIGN, TextIn routine) {
    const bool signed_key = layout_of(field.kind).two_way;
    // A two-way key asks for from_first or from_last, any other for JNONE. At other check levels
    // than 5 an unknown value is not reported and means the forward order.
    const bool known = signed_key ? JKSIGN == from_first || JKSIGN == from_last : JKSIGN == JNONE;
    if (check_level() == 5 && !known) DSSTOP(-90, routine, {JKSIGN});
    return JKSIGN == from_last;
}

/// The field of a key. Its kind is tested always, the rest as the check level asks (DSICKY).
const FieldDescriptor& key_field(Directory& directory, int IDTAB, int IDFLD, int JTYPE, int LENGTH = 0,
                                 bool LSORT = true) {
    directory.make_room();
    int status = 0;
    if (check_level() == 5) DSICKY(IDTAB, IDFLD, JTYPE, LSORT, LENGTH, status);
    const FieldDescriptor& field = directory.field(IDFLD);
    // is_kind comes first because layout_of is asked about the kind right after it. The callers
    // then use the layout without this test.
    if (!is_kind(field.kind) || !layout_of(field.kind).key) DSSTOP(-92, "DSICKY", {IDFLD});
    return field;
}

} // namespace

void DSFNDC(int IDTAB, int IDFLD, TextIn KEY, int& IXKEY, int& IAREC) {
    Directory& directory = quav::directory();
    const FieldDescriptor& field = key_field(directory, IDTAB, IDFLD, 2, KEY.length());
    if (field.kind != kind::text_key) DSSTOP(-94, "DSFNDC", {IDFLD});
    std::array<std::int32_t, words_of_text(longest_text_key)> words;
    // Only the words that the field's text length needs are compared; the array has room for the
    // longest key.
    const int n = words_of_text(field.text_length);
    TXPACK(words, KEY.sub(1, field.text_length), n);
    const KeyPlace place = find_key(directory, IDFLD, false, std::span(words).first(static_cast<std::size_t>(n)));
    IXKEY = place.position;
    IAREC = place.address;
}

void DSFNDI(int IDTAB, int IDFLD, int KEY, int& IXKEY, int& IAREC) {
    Directory& directory = quav::directory();
    const FieldDescriptor& field = key_field(directory, IDTAB, IDFLD, 1, 1);
    if (field.kind != kind::integer_key && field.kind != kind::address_key) DSSTOP(-93, "DSFNDI", {IDFLD});
    // An integer is a key of one word, so the parameter itself serves as the value.
    const KeyPlace place = find_key(directory, IDFLD, false, std::span(&KEY, 1));
    IXKEY = place.position;
    IAREC = place.address;
}

void DSKIA1(int IDTAB, int IDFLD, int JKSIGN, std::span<const int> KEY, int LENGTH, int& IXKEY, int& IAREC) {
    Directory& directory = quav::directory();
    const FieldDescriptor& field = key_field(directory, IDTAB, IDFLD, 3, LENGTH);
    if (layout_of(field.kind).shape != Shape::array) DSSTOP(-95, "DSKIA1", {IDFLD});
    // The smaller of the stated and the real length counts: LENGTH 5 with 4 elements gives 4,
    // enough for a key of 3, whose search uses the first 3.
    const int given = std::min(LENGTH, static_cast<int>(KEY.size()));
    if (given < field.array_length) DSSTOP(-97, "DSKIA1", {given, field.array_length, IDTAB, IDFLD});
    const KeyPlace place = find_key(directory, IDFLD, is_reverse(field, JKSIGN, "DSKIA1"),
                                    KEY.first(static_cast<std::size_t>(field.array_length)));
    IXKEY = place.position;
    IAREC = place.address;
}

void DSSORT(int IDTAB, int IDFLD, int JKSIGN, int JSORT) {
    Directory& directory = quav::directory();
    const bool reverse = is_reverse(key_field(directory, IDTAB, IDFLD, 0, 0, false), JKSIGN, "DSSORT");
    // Stopping an order that is not kept, or starting one that is, changes nothing.
    if (JSORT == stop_sorting)
        stop_order(directory, IDFLD, reverse);
    else if (JSORT == sort_and_keep)
        start_order(directory, IDFLD, reverse);
    else
        DSSTOP(-38, "DSSORT", {JSORT});
}

void DSADIX(int IDTAB, int IDFLD, int JKSIGN, int IXKEY, int& IAREC) {
    Directory& directory = quav::directory();
    const FieldDescriptor& field = key_field(directory, IDTAB, IDFLD, 0);
    const int records = directory.state(field.table).records;
    // record_at_position relies on this range. In an empty table no position passes.
    if (IXKEY < 1 || IXKEY > records) DSSTOP(-91, "DSADIX", {IXKEY, records, IDTAB});
    IAREC = record_at_position(directory, IDFLD, is_reverse(field, JKSIGN, "DSADIX"), IXKEY);
}

} // namespace quav
