/*
 * Keeps the catalogue of the current directory: a definition call finds its number, checks its
 * arguments and either stores a new descriptor or compares them with the stored one. DSTAB makes a
 * table current and DSFLD then adds fields to that table, so a table has to be declared before its
 * fields. Errors in definitions are reported and counted in the directory, and the calls go on so
 * that one run can tell several. The query routines lead from table, record and field numbers
 * through the descriptor to words in the record; the check routines test such numbers for both
 * groups.
 */
#include "database/tables.h"

#include "database/errors.h"
#include "database/layout.h"
#include "database/pool.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <array>
#include <vector>

namespace quav {
namespace {

// This value is compared with Directory::numbering, the next two with Directory::open_status.
// Under any other numbering, a number of 0 asks for a lookup by name.
constexpr int numbered_by_caller = 52;
constexpr int new_directory = 55;
constexpr int old_directory = 56;

struct {
    // Indexed by field number; entry 0 stays unused because numbers start at 1. The kinds live in
    // the process and not in the directory, whose catalogue knows a dynamic field just as an
    // integer array of length 6.
    std::array<int, max_dynamic_fields + 1> dynamic_kinds = [] {
        std::array<int, max_dynamic_fields + 1> none;
        none.fill(-1);
        return none;
    }();
} module;

template <std::size_t N>
std::array<std::int32_t, N> packed(TextIn text) {
    // The array starts uninitialized, so TXPACK has to fill all N words: names are later compared
    // as whole arrays. At 4 characters to a word, packed<4> holds a name of 16.
    std::array<std::int32_t, N> words;
    TXPACK(words, text, static_cast<int>(N));
    return words;
}

/// Reports an error in a definition and counts it; DSDIRU refuses a directory that has any.
void describe(Directory& directory, int error, TextIn routine, std::initializer_list<int> numbers, TextIn text = {}) {
    ++directory.description_errors;
    DSERRO(error, routine, numbers, text);
}

// For numbers chosen by the caller: in a new directory a number must still be unused, in an old
// one it may be either, and under any other status it must be defined already.
Expect expected_of_numbers(const Directory& directory) {
    if (directory.open_status == new_directory) return Expect::undeclared;
    return directory.open_status == old_directory ? Expect::in_range : Expect::declared;
}

constexpr bool is_defined(const TableDescriptor& table) {
    return table.code != 0;
}
constexpr bool is_defined(const FieldDescriptor& field) {
    return field.kind != 0;
}

/// The number that a name has and the first unused one, 0 where there is none.
struct Found {
    int named = 0;
    int unused = 0;
};
template <typename Descriptor>
Found find_name(const std::vector<Descriptor>& descriptors, const std::array<std::int32_t, 4>& name) {
    Found found;
    // Running downwards leaves the lowest unused number in the result: with 2 and 4 free out of 5,
    // unused is 4 first and 2 at the end. Number i lies at index i - 1.
    for (int i = static_cast<int>(descriptors.size()); i >= 1; --i) {
        const Descriptor& descriptor = descriptors[static_cast<std::size_t>(i - 1)];
        if (!is_defined(descriptor))
            found.unused = i;
        else if (descriptor.name == name)
            found.named = i;
    }
    return found;
}

// DSTAB passes -1 for orders and DSFLD passes 1 or 3 for the index of a key. DSICKY takes a value
// above 0 as the sign that an index is kept sorted.
constexpr TableState state_of_new_table(int orders) {
    return {0, -1, -1, 0, 0, 0, orders, 0, -1, -1};
}

/// Notes how small a free block may be to hold a record of some table.
void note_smallest_record(Directory& directory) {
    DirectoryControl& control = directory.control();
    if (control.current_table == 0) {
        // With no table current yet, header_words + 1 is stored as a mark that nothing has been
        // measured; the test for `first` below looks for it.
        control.smallest_record = header_words + 1;
        return;
    }
    // One word is added to the fixed words and the sum is rounded up to an even number: 21 fixed
    // words give 22, and 22 give 24.
    const int words = (fixed_words(directory.table(control.current_table)) + 1 + 1) / 2 * 2;
    const bool first = control.smallest_record == header_words + 1;
    control.smallest_record = first ? words : std::min(words, control.smallest_record);
}

/// What the caller may have got wrong in a field, tested in full at check level 5. What the kind cannot do without is
/// tested always: a field is never laid out with it.
bool field_is_sound(Directory& directory, int IDFLD, const FieldDescriptor& field) {
    const int KDFLD = field.kind;
    if (!is_kind(KDFLD)) {
        describe(directory, -45, "DSFLD", {KDFLD, IDFLD});
        return false;
    }
    const KindLayout& layout = layout_of(KDFLD);
    // Keys and dynamic kinds have an index of their own, so they alone need a table and a block
    // length.
    const bool indexed = layout.key || layout.shape == Shape::dynamic;
    const bool array = layout.shape == Shape::array;
    // A string has its length in the record and not in the descriptor, so LSFLD counts as absent
    // for it.
    const bool text = layout.text() && KDFLD != kind::string;
    const bool strict = check_level() == 5;
    // Findings are not returned one by one: the count is compared at the end, so a field with
    // several wrong arguments gets a message for each before it is refused.
    const int errors = directory.description_errors;
    if (strict && !indexed && field.key_table != JNONE) describe(directory, -47, "DSFLD", {field.key_table, IDFLD});
    if (strict && !indexed && field.key_block != JNONE) describe(directory, -48, "DSFLD", {field.key_block, IDFLD});
    if (indexed && field.key_block < 2) describe(directory, -46, "DSFLD", {field.key_block, IDFLD});
    if (array && field.array_length < 1) describe(directory, -49, "DSFLD", {field.array_length, IDFLD});
    if (strict && !array && field.array_length != JNONE) describe(directory, -50, "DSFLD", {field.array_length, IDFLD});
    if (KDFLD == kind::text_key && (field.text_length < 1 || field.text_length > longest_text_key))
        describe(directory, -51, "DSFLD", {field.text_length, longest_text_key, IDFLD});
    else if (text && field.text_length < 1)
        describe(directory, -52, "DSFLD", {field.text_length, IDFLD});
    if (strict && !text && field.text_length != JNONE) describe(directory, -53, "DSFLD", {field.text_length, IDFLD});
    return directory.description_errors == errors;
}

/// A stored field is declared again: whatever differs is an error, and nothing changes.
void compare_field(Directory& directory, int IDFLD, const FieldDescriptor& given, ByMode<int>& IKTAB) {
    const FieldDescriptor& stored = directory.field(IDFLD);
    const auto compare = [&](int now, int before, TextIn name) {
        if (now != before) describe(directory, -54, "DSFLD", {now, before, IDFLD}, name);
    };
    compare(given.kind, stored.kind, "KDFLD");
    compare(given.table, stored.table, "IDTBC");
    compare(given.array_length, stored.array_length, "LAFLD");
    compare(given.text_length, stored.text_length, "LSFLD");
    const KindLayout& layout = layout_of(stored.kind);
    if (!layout.key && layout.shape != Shape::dynamic) return;
    // A 0 asked for the number, so the caller gets the stored one and the comparison below finds
    // no difference.
    if (directory.numbering != numbered_by_caller && IKTAB.get() == 0) IKTAB.set(stored.key_table);
    compare(IKTAB.get(), stored.key_table, "IKTAB");
    // The table of an index bears the name of its key. Comparing with 0 serves just to report the
    // mismatch, since the number of a defined table is at least 1.
    if (IKTAB.get() == stored.key_table && directory.table(stored.key_table).name != stored.name)
        compare(IKTAB.get(), 0, "NMTAB of IKTAB");
    compare(given.key_block, stored.key_block, "LBLCK");
}

/// The table for the index of a new key, 0 when there can be none.
int new_key_table(Directory& directory, int IDFLD, const std::array<std::int32_t, 4>& name, int IKTAB) {
    if (directory.numbering == numbered_by_caller || IKTAB != 0) {
        int status = 0;
        DSICTB(Expect::undeclared, IKTAB, status);
        // DSICTB reports but does not count, so the error is added here; otherwise DSDIRU would
        // not learn of it.
        directory.description_errors += status != 0;
        return status == 0 ? IKTAB : 0;
    }
    const Found found = find_name(directory.catalogue().tables, name);
    const int last = directory.control().max_tables;
    // The index table takes the name of the field, so a table that already has this name blocks
    // the key.
    if (found.named != 0) {
        describe(directory, -54, "DSFLD", {IKTAB, found.named, IDFLD}, "NMTAB of IKTAB");
        return 0;
    }
    if (found.unused == 0) describe(directory, -31, "DSFLD", {last + 1, last});
    return found.unused;
}

/// The field behind which a new one stands in the current table: the one defined before it, or the table's last.
int field_before(Directory& directory) {
    const DirectoryControl& control = directory.control();
    // A stored field that was just declared again is current too, so a new field that follows it
    // is put behind it and not at the end. The table is compared because the current field may
    // belong to another one.
    int before = control.current_field;
    if (before != 0 && directory.field(before).table == control.current_table) return before;
    before = directory.table(control.current_table).first_field;
    while (before != 0 && directory.field(before).next != 0) before = directory.field(before).next;
    return before;
}

/// Stores a new field and links it into the chain of its table's fields.
void enter_into_table(Directory& directory, int IDFLD, FieldDescriptor field) {
    // The neighbor has to be found before current_field moves to the new field.
    field.previous = field_before(directory);
    if (field.previous == 0) {
        directory.table(field.table).first_field = IDFLD;
    } else {
        // Links the field in between two others: with 3 -> 7 and 3 current, a new field 9 gives 3
        // -> 9 -> 7, and 7 then has 9 as its previous.
        field.next = directory.field(field.previous).next;
        directory.field(field.previous).next = IDFLD;
        if (field.next != 0) directory.field(field.next).previous = IDFLD;
    }
    directory.field(IDFLD) = field;
    directory.control().current_field = IDFLD;
}

// Neither member owns anything: the span lies in the record and the reference in the catalogue, so
// the pair is for use within one call.
struct FieldInRecord {
    std::span<std::int32_t> record;
    const FieldDescriptor& field;
};
/// For a question about one field; a dynamic one keeps its values elsewhere.
FieldInRecord field_in_record(int IDTAB, int IAREC, int IDFLD, TextIn routine) {
    Directory& directory = quav::directory();
    directory.make_room();
    int status = 0;
    if (check_level() == 5) {
        DSICTB(Expect::in_use, IDTAB, status);
        DSICFL(Expect::in_use, IDFLD, status);
    }
    const std::span<std::int32_t> record = record_at(directory, IDTAB, IAREC);
    const FieldDescriptor& field = directory.field(IDFLD);
    // layout_of is asked only after the kind has proved to be one. An unused field has kind 0 and
    // ends here, also at check levels that skip DSICFL.
    if (!is_kind(field.kind)) DSSTOP(-42, routine, {IDFLD});
    const KindLayout& layout = layout_of(field.kind);
    if (layout.shape == Shape::dynamic) DSSTOP(-110, routine, {layout.value, IDFLD});
    return {record, field};
}

} // namespace

void DSTAB(int& IDTAB, TextIn NMTAB, int INIST, TextIn TEXT) {
    Directory& directory = quav::directory();
    DirectoryControl& control = directory.control();
    // These checks come before any change, so a refused call leaves IDTAB and the current table as
    // they were.
    if (check_level() == 5) {
        int status = 0;
        if (directory.numbering == numbered_by_caller) DSICTB(expected_of_numbers(directory), IDTAB, status);
        directory.description_errors += status != 0;
        if (status == 0 && INIST != table_cleared && INIST != JNONE) {
            status = -34;
            describe(directory, status, "DSTAB", {INIST, IDTAB});
        }
        if (status != 0) return;
    }

    const auto name = packed<4>(NMTAB);
    if (directory.numbering != numbered_by_caller && IDTAB == 0) {
        const Found found = find_name(directory.catalogue().tables, name);
        if (found.named == 0 && found.unused == 0) {
            describe(directory, -31, "DSTAB", {control.max_tables + 1, control.max_tables});
            return;
        }
        // The number of a stored table wins over a free one; this is how a program finds its
        // tables again after reopening a directory.
        IDTAB = found.named != 0 ? found.named : found.unused;
    }
    TableDescriptor& table = directory.table(IDTAB);
    // The number is in use under another name. The message also gets the number that the name
    // really has, 0 if it has none.
    if (table.code != 0 && table.name != name) {
        describe(directory, -54, "DSTAB", {IDTAB, find_name(directory.catalogue().tables, name).named, 0},
                 "NMTAB of IKTAB");
        return;
    }

    // This measures the table that was current until now, whose fields have been placed, and so
    // has to come before current_table changes.
    note_smallest_record(directory);
    control.current_table = IDTAB;
    if (table.code == 0) {
        control.current_field = 0;
        // A record starts out as its header alone; place_field lengthens it with the fields that
        // follow.
        table = {INIST, table_code, static_cast<int>(header_words) * 4, 0, 0, 0, 0, name, {}};
        directory.state(IDTAB) = state_of_new_table(-1);
    } else if (table.inist != INIST) {
        describe(directory, -34, "DSTAB", {INIST, IDTAB});
        return;
    } else if (table.code != table_code) {
        // The table of an index has its key's kind as code and JNONE as INIST, so declaring it
        // with JNONE passes the test above and is refused here.
        describe(directory, -35, "DSTAB", {table_code, table.code, IDTAB}, "ICODE");
        return;
    }
    // New and stored tables both come here; the text is the one thing that a repeated declaration
    // replaces.
    table.text = packed<18>(TEXT);
}

void DSFLD(int& IDFLD, TextIn NMFLD, int KDFLD, ByMode<int> IKTAB, int LBLCK, int LAFLD, int LSFLD, TextIn TEXT) {
    Directory& directory = quav::directory();
    DirectoryControl& control = directory.control();
    const auto name = packed<4>(NMFLD);
    FieldDescriptor field{KDFLD, 0,           0,     0,    control.current_table, LAFLD,
                          LSFLD, IKTAB.get(), LBLCK, name, packed<18>(TEXT)};

    if (check_level() == 5 && directory.numbering == numbered_by_caller) {
        int status = 0;
        DSICFL(expected_of_numbers(directory), IDFLD, status);
        directory.description_errors += status != 0;
        if (status != 0) return;
    }
    // Unsound arguments are refused before a number is handed out, and this holds for a field that
    // is stored already as well.
    if (!field_is_sound(directory, IDFLD, field)) return;
    if (control.current_table == 0) {
        describe(directory, -44, "DSFLD", {});
        return;
    }

    if (directory.numbering != numbered_by_caller && IDFLD == 0) {
        const Found found = find_name(directory.catalogue().fields, name);
        if (found.named == 0 && found.unused == 0) DSSTOP(-42, "DSFLD", {control.max_fields + 1});
        IDFLD = found.named != 0 ? found.named : found.unused;
    }
    if (directory.field(IDFLD).kind != 0) {
        if (directory.field(IDFLD).name != name) {
            describe(directory, -54, "DSFLD", {IDFLD, find_name(directory.catalogue().fields, name).named, IDFLD},
                     "NMFLD of IDFLD");
            return;
        }
        // Made current before the comparison, so the place for a following new field is right even
        // if something differs.
        control.current_field = IDFLD;
        compare_field(directory, IDFLD, field, IKTAB);
        return;
    }

    const KindLayout& layout = layout_of(KDFLD);
    const bool indexed = layout.key || layout.shape == Shape::dynamic;
    if (indexed) {
        // This merely picks a number. The index table is entered at the end, so it stays undefined
        // if the field is refused below.
        field.key_table = new_key_table(directory, IDFLD, name, IKTAB.get());
        if (field.key_table == 0) return;
        IKTAB.set(field.key_table);
    }
    TableDescriptor& table = directory.table(control.current_table);
    // The last step that can refuse the field, and therefore ahead of linking it. An array of 1 <<
    // 30 texts of 400 characters passes field_is_sound and fails here.
    if (!place_field(table, field)) {
        if (layout.shape == Shape::array)
            describe(directory, -49, "DSFLD", {LAFLD, IDFLD});
        else
            describe(directory, -52, "DSFLD", {LSFLD, IDFLD});
        return;
    }
    // The count goes up for keys only, as && skips it for other fields; a dynamic field has an
    // index but is no key of the table. The first key is noted when the count was 0.
    if (layout.key && table.keys++ == 0) table.first_key = IDFLD;
    enter_into_table(directory, IDFLD, field);
    if (indexed) {
        // The entry leads back from index to key: its code is the key's kind, and it holds the
        // field's number and name.
        directory.table(field.key_table) = {JNONE, KDFLD, static_cast<int>(header_words) * 4, IDFLD, 0, 0, 0, name, {}};
        directory.state(field.key_table) = state_of_new_table(layout.two_way ? 3 : 1);
    }
}

void DEFDYN(int& IDFLD, TextIn NMFLD, int VKIND, TextIn TEXT) {
    // The number is looked up by name whatever the caller's variable held.
    IDFLD = 0;
    DSFLD(IDFLD, NMFLD, kind::integer_array, JNONE, JNONE, 6, JNONE, TEXT);
    // The array has entries up to max_dynamic_fields; a field with a higher number goes unnoted,
    // and dynamic_kind answers -1 for it.
    if (IDFLD >= 1 && IDFLD <= max_dynamic_fields) module.dynamic_kinds[static_cast<std::size_t>(IDFLD)] = VKIND;
}

int dynamic_kind(int IDFLD) {
    if (IDFLD < 1 || IDFLD > max_dynamic_fields) return -1;
    return module.dynamic_kinds[static_cast<std::size_t>(IDFLD)];
}

void clear_dynamic_kinds() {
    // The empty braces run the member's own initializer again, so the entries become -1 and not 0.
    module = {};
}

void DSFLDL(int IDTAB, int IAREC, int IDFLD, int& array_room, int& array_used, int& text_room, int& text_used) {
    array_room = array_used = text_room = text_used = JNONE;
    const auto [record, field] = field_in_record(IDTAB, IAREC, IDFLD, "DSFLDL");
    const KindLayout& layout = layout_of(field.kind);
    // A string is left out because its room and use come from the list in the record, which is
    // read below.
    if (layout.text() && field.kind != kind::string) text_room = text_used = field.text_length;
    if (layout.shape == Shape::array) array_room = array_used = field.array_length;
    if (layout.shape != Shape::list) return;
    // A string counts characters, so its list lengths go to the text results; other lists fill the
    // array results, and a list of texts has both pairs.
    const List list = list_in(record, field);
    (field.kind == kind::string ? text_room : array_room) = list.room;
    (field.kind == kind::string ? text_used : array_used) = list.used;
}

std::span<std::int32_t> DSFLDA(int IDTAB, int IAREC, int IDFLD) {
    const auto [record, field] = field_in_record(IDTAB, IAREC, IDFLD, "DSFLDA");
    if (check_level() >= 4) ++directory().state(IDTAB).requests;
    const KindLayout& layout = layout_of(field.kind);
    // Offsets of 8-byte kinds count in units of 8 bytes, and offset_words turns them into words: 7
    // becomes 14. The wide type keeps the product with a long array from overflowing.
    std::int64_t first = offset_words(field);
    std::int64_t words = value_words(field);
    if (layout.shape == Shape::array) words *= field.array_length;
    if (layout.shape == Shape::list) {
        const List list = list_in(record, field);
        first = list.first;
        words = list.room == 0 ? 0 : list_words(field, list.room);
    }
    // The last word of a record belongs to no field, hence >= and not >. In a record of 22 words,
    // a field at 19 with 2 words reaches 21 and passes; 3 words would stop the run.
    if (first + words >= static_cast<std::int64_t>(record.size())) DSSTOP(-84, "DSFLDA", {IDFLD, IDTAB});
    return record.subspan(static_cast<std::size_t>(first), static_cast<std::size_t>(words));
}

void DSKLEN(int IDFLD, int& LSFLD, int& ISTAT) {
    const FieldDescriptor& field = directory().field(IDFLD);
    ISTAT = field.kind == kind::text_key ? 0 : -1;
    // For any other kind, LSFLD keeps what the caller had in it.
    if (ISTAT == 0) LSFLD = field.text_length;
}

// `in_use` and `declared` both want a defined table and differ in the error number they give;
// `in_range` tests the limits alone. Nothing is counted as a definition error here: callers that
// define something add it themselves.
void DSICTB(Expect mode, int IDTAB, int& ISTAT) {
    Directory& directory = quav::directory();
    const int last = directory.control().max_tables;
    const bool in_use = mode == Expect::in_use;
    ISTAT = 0;
    if (IDTAB < 1 || IDTAB > last) {
        ISTAT = in_use ? -36 : -31;
        DSERRO(ISTAT, "DSICTB", {IDTAB, last});
        return;
    }
    const bool defined = directory.table(IDTAB).code != 0;
    if (mode == Expect::undeclared && defined) ISTAT = -32;
    if (mode == Expect::declared && !defined) ISTAT = -33;
    if (in_use && !defined) ISTAT = -37;
    if (ISTAT != 0) DSERRO(ISTAT, "DSICTB", {IDTAB});
}

void DSICFL(Expect mode, int IDFLD, int& ISTAT) {
    Directory& directory = quav::directory();
    const int last = directory.control().max_fields;
    const bool in_use = mode == Expect::in_use;
    ISTAT = 0;
    if (IDFLD < 1 || IDFLD > last) {
        ISTAT = in_use ? -41 : -55;
        DSERRO(ISTAT, "DSICFL", {IDFLD, last});
        return;
    }
    const bool defined = directory.field(IDFLD).kind != 0;
    // A number that may become a new field needs a current table to go into. A field that is
    // already defined under `undeclared` is reported as such first.
    const bool before_tables = directory.control().current_table == 0;
    if (mode == Expect::undeclared && defined)
        ISTAT = -56;
    else if ((mode == Expect::undeclared || mode == Expect::in_range) && before_tables)
        ISTAT = -44;
    if (mode == Expect::declared && !defined) ISTAT = -57;
    if (in_use && !defined) ISTAT = -42;
    if (ISTAT != 0) DSERRO(ISTAT, "DSICFL", {IDFLD});
}

void DSICAD(int IDTAB, int IAREC, int& ISTAT) {
    // ISTAT stays 0 here; finding a wrong address is left to record_at, whose result is not used.
    ISTAT = 0;
    record_at(directory(), IDTAB, IAREC);
}

void DSICKY(int IDTAB, int IDFLD, int JTYPE, bool LSORT, int LENGTH, int& ISTAT) {
    Directory& directory = quav::directory();
    DSICTB(Expect::in_use, IDTAB, ISTAT);
    DSICFL(Expect::in_use, IDFLD, ISTAT);
    const FieldDescriptor& field = directory.field(IDFLD);
    const KindLayout& layout = layout_of(field.kind);
    if (field.table != IDTAB) DSSTOP(-84, "DSICKY", {IDFLD, IDTAB});
    const bool text = field.kind == kind::text_key;
    const bool array = layout.shape == Shape::array;
    // Type 1 accepts a key that is neither text nor array, without looking at what its values are.
    const bool fits = JTYPE == 0 || (JTYPE == 1 && !text && !array) || (JTYPE == 2 && text) || (JTYPE == 3 && array);
    // The error number follows from the type asked for: -92 for any key, -93, -94 and -95 for
    // types 1, 2 and 3.
    if (!layout.key || !fits) DSSTOP(-92 - JTYPE, "DSICKY", {IDFLD});
    if (JTYPE == 2 && LENGTH < field.text_length) DSSTOP(-96, "DSICKY", {LENGTH, field.text_length, IDTAB, IDFLD});
    if (JTYPE == 3 && LENGTH < field.array_length) DSSTOP(-97, "DSICKY", {LENGTH, field.array_length, IDTAB, IDFLD});
    if (LSORT && directory.state(field.key_table).orders <= 0) DSSTOP(-98, "DSICKY", {IDFLD});
}

} // namespace quav
