/*
 * Translates the names of tables and fields into numbers through a dictionary table in the
 * database itself, and builds searching, making, walking and deleting of records by name on it.
 * DEDIDT defines the dictionary, DEDCID fills it from the catalogue, and DEGIDT finds its numbers
 * again in a database that already has one. DENMID looks a name up there, and the routines with a
 * text key reach it through TextKey. DENREC, DEDREC and DEIDFT use a summary by table in
 * own_tables(), read when first needed and cleared by DEDCID.
 */
#include "database/names.h"

#include "database/keys.h"
#include "database/owntables.h"
#include "database/records.h"
#include "database/tables.h"
#include "database/values.h"
#include "services/text/helpers.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <array>

// The dictionary has a record for each name, behind its block header:
//
//     +-----------------------+-------+--------------+---------------------------------------+
//     | name, 16 characters,  | table | field,       | kind of a dynamic field, -1 for other |
//     | 4 to a word: the key  |       | -1: a table  | fields, 0 for a table                 |
//     +-----------------------+-------+--------------+---------------------------------------+

namespace quav {
namespace {

constexpr int name_length = 16;
// Size of the buffers through which TextKey and DEFOCR pass a key.
constexpr int longest_key = 80;
constexpr int index_block = 100;

/// What the dictionary holds of a name.
struct Numbers {
    int table = 0;
    int field = -1;
    int dynamic_kind = 0; ///< -1 for a field that is not dynamic
};

// Reads the three words in the order in which enter_name stores them: field 9 of table 4, not
// dynamic, comes back as {4, 9, -1}.
Numbers numbers_in(int IAREC) {
    const OwnTables& own = own_tables();
    std::array<int, 3> words{};
    int count = 0;
    DSXIA(JGET, own.names.table, IAREC, own.names.numbers, words, 3, count);
    return {words[0], words[1], words[2]};
}

Text<name_length> name_of(const std::array<std::int32_t, 4>& packed) {
    Text<name_length> name;
    TXUNPK(name, packed, 4);
    return name;
}

/// The dictionary's record of a name, -1 if there is none.
int find_name(const Text<name_length>& name) {
    const OwnTables& own = own_tables();
    // Table number 0 means that no dictionary has been defined or found; every name is then
    // unknown, and no search is made in a table 0.
    if (own.names.table == 0) return -1;
    int IXKEY = 0;
    int IAREC = -1;
    DSFNDC(own.names.table, own.names.key, name, IXKEY, IAREC);
    return IAREC;
}

// ISTAT is input as well: after one failure the remaining calls in DEDCID's loops do nothing, and
// the first error survives. A name already present is left as it is, so DEDCID can run again
// without making duplicates.
void enter_name(const Text<name_length>& name, const Numbers& numbers, int& ISTAT) {
    if (ISTAT != 0 || find_name(name) != -1) return;
    const OwnTables& own = own_tables();
    int IAREC = -1;
    DSRECN(own.names.table, IAREC, ISTAT);
    if (ISTAT != 0) {
        ISTAT = -1;
        return;
    }
    DSXC(JPUT, own.names.table, IAREC, own.names.key, name, name_length);
    DSXIA(JPUT, own.names.table, IAREC, own.names.numbers, {numbers.table, numbers.field, numbers.dynamic_kind}, 3, 3);
}

/// Reads from the dictionary what belongs to each table.
const std::vector<OwnTables::TableFields>& fields_by_table() {
    OwnTables& own = own_tables();
    // Empty means not read yet. Once read, the vector has an entry for each possible table, so it
    // is not empty even when no field is dynamic.
    if (!own.fields.empty()) return own.fields;
    // Table numbers count from 1. Entry 0 stays blank, and dynamic_fields returns it for a number
    // out of range.
    own.fields.resize(static_cast<std::size_t>(directory().control().max_tables) + 1);
    int IAREC = -1;
    for (DSADAD(own.names.table, next_record, IAREC); IAREC != -1; DSADAD(own.names.table, next_record, IAREC)) {
        const Numbers numbers = numbers_in(IAREC);
        // Field -1 marks the name of a table, which adds nothing here.
        if (numbers.field < 0 || numbers.table < 1 || numbers.table >= static_cast<int>(own.fields.size())) continue;
        OwnTables::TableFields& table = own.fields[static_cast<std::size_t>(numbers.table)];
        // DEDCID enters fields by rising number and the walk follows creation, so the first record
        // met is that of the table's first field.
        if (table.first == -1) table.first = IAREC;
        if (numbers.dynamic_kind > 0) table.dynamic.push_back({numbers.field, numbers.dynamic_kind});
    }
    return own.fields;
}

const std::vector<OwnTables::DynamicField>& dynamic_fields(int IDTAB) {
    const auto& fields = fields_by_table();
    return fields[IDTAB > 0 && IDTAB < static_cast<int>(fields.size()) ? static_cast<std::size_t>(IDTAB) : 0].dynamic;
}

/// A text key by the name of its field.
struct TextKey {
    int table = 0;
    int field = 0;
    int length = 0; ///< 0: there is no such name, or it is no text key

    explicit TextKey(TextIn name) {
        int kind = 0;
        int status = 0;
        // An unknown name leaves table and field at 0. The name of a table gives field -1, so
        // DSKLEN is not asked and length stays 0.
        DENMID(name, table, field, kind, status);
        if (status == 0 && field > 0) DSKLEN(field, length, status);
        // Callers test length alone, so a failure of either call has to show in it.
        if (status != 0) length = 0;
    }
    // Searches with exactly `length` characters: a longer key is cut, a shorter one filled up in
    // the buffer. Needs a length above 0.
    void find(TextIn key, int& IXKEY, int& IAREC) const {
        const Text<longest_key> padded(key.sub(1, length));
        DSFNDC(table, field, padded.sub(1, length), IXKEY, IAREC);
    }
    // Compares with the same cut that find makes, so both agree on what counts as an equal key.
    bool equals(TextIn key, int IAREC) const {
        Text<longest_key> stored;
        int count = 0;
        DSXC(JGET, table, IAREC, field, stored, count);
        return stored == key.sub(1, length);
    }
};

} // namespace

void DENMID(TextIn NAME, int& IDTAB, int& IDFLD, int& IDDYN, int& ISTAT) {
    // The conversion to a text of 16 characters cuts off the rest, so a longer name is found by
    // its first 16.
    const int IAREC = find_name(NAME);
    ISTAT = IAREC == -1 ? -1 : 0;
    if (IAREC == -1) return;
    const Numbers numbers = numbers_in(IAREC);
    IDTAB = numbers.table;
    IDFLD = numbers.field;
    IDDYN = numbers.dynamic_kind;
}

void DSNREC(int IDTAB, int& NREC) {
    int ISTAT = 0;
    if (check_level() == 5) DSICTB(Expect::in_use, IDTAB, ISTAT);
    // The count is kept in the table's state; no record is read for it.
    NREC = directory().state(IDTAB).records;
}

void DSDSTP(int& DBUNI, int& IDDIR) {
    const Directory* const current = current_directory();
    DBUNI = current != nullptr ? current->identity.unit : 0;
    IDDIR = current != nullptr ? current->identity.number : 0;
}

void DEFNDK(TextIn KEYNAM, TextIn KEY, int& IDTAB, int& IAREC, int& ISTAT) {
    const TextKey field(KEYNAM);
    ISTAT = IAREC = -1;
    if (field.length == 0) return;
    int IXKEY = 0;
    // Set before the search, so the caller learns the table even when no record has the key.
    IDTAB = field.table;
    field.find(KEY, IXKEY, IAREC);
    if (IAREC != -1) ISTAT = 0;
}

// INDEX is a position in the order of the key. The first call searches and replaces it by the
// position found; later calls read the record at INDEX and compare its key. With keys A, A, B a
// walk for A returns positions 1 and 2, then meets B at 3 and reports -1.
void DENXTK(TextIn KEYNAM, TextIn KEY, int& IDTAB, int& INDEX, int& IAREC) {
    const TextKey field(KEYNAM);
    IAREC = -1;
    if (field.length == 0) return;
    IDTAB = field.table;
    int count = 0;
    DSNREC(IDTAB, count);
    // After the last record of the table INDEX is count + 1, and the walk ends here without asking
    // for a position that does not exist.
    if (INDEX < 1 || INDEX > count) return;
    if (INDEX == 1) {
        field.find(KEY, INDEX, IAREC);
    } else {
        DSADIX(IDTAB, field.field, JNONE, INDEX, IAREC);
        if (!field.equals(KEY, IAREC)) IAREC = -1;
    }
    ++INDEX;
}

void DEFOCR(TextIn KEYNAM, TextIn KEY, int& IAREC, int& ISTAT) {
    const TextKey field(KEYNAM);
    ISTAT = -1;
    if (field.length == 0) return;
    int IXKEY = 0;
    field.find(KEY, IXKEY, IAREC);
    // Holds for a record that was found; otherwise DENREC overwrites it with its own status.
    ISTAT = 1;
    if (IAREC != -1) return;
    DENREC(field.table, IAREC, ISTAT);
    if (ISTAT != 0) {
        ISTAT = -1;
        return;
    }
    const Text<longest_key> padded(KEY.sub(1, field.length));
    // The new record gets its key only here; without this the next call with the same key would
    // not find it and would make another.
    DSXC(JPUT, field.table, IAREC, field.field, padded, field.length);
}

int DEFNDR(TextIn KEYNAM, int MODE, std::span<const int> IKEY, TextIn CKEY, int& ISTAT) {
    int IDTAB = 0;
    int IDFLD = 0;
    int kind = 0;
    DENMID(KEYNAM, IDTAB, IDFLD, kind, ISTAT);
    if (ISTAT != 0) {
        ISTAT = 2;
        return -1;
    }
    int IXKEY = 0;
    int IAREC = -1;
    if (MODE < 1) {
        const TextKey field(KEYNAM);
        // A name that exists but is no text key leaves IAREC at -1 and so ends as not found,
        // status 1, not as an unknown name.
        if (field.length > 0) field.find(CKEY, IXKEY, IAREC);
    } else if (MODE == 1) {
        if (!IKEY.empty()) DSFNDI(IDTAB, IDFLD, IKEY[0], IXKEY, IAREC);
    } else {
        const int order = CKEY == "FORWARD" ? from_first : CKEY == "REVERSE" ? from_last : JNONE;
        DSKIA1(IDTAB, IDFLD, order, IKEY, MODE, IXKEY, IAREC);
    }
    ISTAT = IAREC == -1 ? 1 : 0;
    return IAREC;
}

int DEFNDR(TextIn KEYNAM, int MODE, int IKEY, TextIn CKEY, int& ISTAT) {
    // The span refers to the parameter itself, which lives until the inner call has returned.
    return DEFNDR(KEYNAM, MODE, std::span<const int>(&IKEY, 1), CKEY, ISTAT);
}

void DEITER(int IDTAB, int IDFLD, int IPOSKY, int IORDER, const RecordRoutine& ROUTIN, int& ISTAT) {
    constexpr int before = 1;
    constexpr int record = 2;
    constexpr int after = 3;
    constexpr int stop = -1;

    int IAREC = -1;
    int result = 0;
    ROUTIN(before, IDTAB, IAREC, result);
    // Calls the routine for IAREC, which it may change; false ends the walk.
    const auto goes_on = [&] {
        result = 0;
        ROUTIN(record, IDTAB, IAREC, result);
        return result != stop;
    };
    if (result != stop && IDFLD == JNONE) {
        // The routine may have changed IAREC in the first phase; the walk has to begin from -1.
        IAREC = -1;
        // DSADAD steps on from IAREC as the routine left it, which is why -1 after a deletion
        // starts again at the end where the walk began.
        do DSADAD(IDTAB, IORDER, IAREC);
        while (IAREC != -1 && goes_on());
    } else if (result != stop) {
        int count = 0;
        DSNREC(IDTAB, count);
        for (int i = 1; i <= count; ++i) {
            int left = 0;
            // The routine may have deleted records since the last step, so the number is asked for
            // anew and positions beyond it are passed over.
            DSNREC(IDTAB, left);
            // With three records, previous_record gives positions 3, 2, 1.
            const int position = IORDER == previous_record ? count + 1 - i : i;
            if (position > left) continue;
            DSADIX(IDTAB, IDFLD, IPOSKY, position, IAREC);
            if (!goes_on()) break;
        }
    }
    ISTAT = result == stop ? stop : 0;
    IAREC = -1;
    // The last phase runs even after a stop and sees -1 then. It gets a copy, so what it stores
    // there does not reach the caller.
    int last = ISTAT;
    ROUTIN(after, IDTAB, IAREC, last);
}

void DESETI(int IDTAB, int IDFLD, int IVALUE) {
    int IAREC = -1;
    for (DSADAD(IDTAB, next_record, IAREC); IAREC != -1; DSADAD(IDTAB, next_record, IAREC))
        DSXI(JPUT, IDTAB, IAREC, IDFLD, IVALUE);
}

void DENREC(int IDTAB, int& IAREC, int& ISTAT) {
    DSRECN(IDTAB, IAREC, ISTAT);
    if (ISTAT != 0) return;
    // Runs only for a record that was made; each dynamic field is then prepared with the kind
    // noted in the dictionary.
    for (const auto& [field, kind] : dynamic_fields(IDTAB)) DEDYIF(IDTAB, field, IAREC, kind);
}

void DEDREC(int IDTAB, int IAREC) {
    // The values go first, since DEDYRL reaches them through the record that DSRECD deletes.
    for (const auto& [field, kind] : dynamic_fields(IDTAB)) DEDYRL(IDTAB, IAREC, field);
    DSRECD(IDTAB, IAREC);
}

void DEIDFT(int IDTAB, int& IAREC) {
    const auto& fields = fields_by_table();
    const bool known = IDTAB > 0 && IDTAB < static_cast<int>(fields.size());
    // A table without fields also gives -1, the default of its entry.
    IAREC = known ? fields[static_cast<std::size_t>(IDTAB)].first : -1;
}

void DEDIDT(int& ISTAT) {
    auto& names = own_tables().names;
    names = {};
    DSTAB(names.table, "ID", table_cleared, "");
    // Key length and the three integers below must match name_length and the words that numbers_in
    // reads.
    DSFLD(names.key, "ID.KEY", kind::text_key, 0, index_block, JNONE, name_length, "");
    DSFLD(names.numbers, "ID.TBL", kind::integer_array, JNONE, JNONE, 3, JNONE, "");
    ISTAT = 0;
}

void DEGIDT(int& ISTAT) {
    auto& names = own_tables().names;
    names = {};
    const Catalogue& catalogue = directory().catalogue();
    int number = 0;
    // The dictionary cannot be searched before its own numbers are known, so they are found by
    // going through the catalogue. A number is the place in the catalogue counted from 1, so
    // entries that do not match are counted too.
    for (const TableDescriptor& table : catalogue.tables) {
        ++number;
        if (table.code == table_code && name_of(table.name) == "ID") names.table = number;
    }
    number = 0;
    for (const FieldDescriptor& field : catalogue.fields) {
        ++number;
        if (field.kind == kind::text_key && name_of(field.name) == "ID.KEY") names.key = number;
        if (field.kind == kind::integer_array && name_of(field.name) == "ID.TBL") names.numbers = number;
    }
    ISTAT = names.table != 0 && names.key != 0 && names.numbers != 0 ? 0 : -1;
    // A partial find is dropped, so find_name treats the database as one without a dictionary.
    if (ISTAT != 0) names = {};
}

void DEDCID(int& ISTAT) {
    ISTAT = 0;
    const Catalogue& catalogue = directory().catalogue();
    int number = 0;
    for (const TableDescriptor& table : catalogue.tables) {
        ++number;
        if (table.code == table_code) enter_name(name_of(table.name), {number, -1, 0}, ISTAT);
    }
    number = 0;
    for (const FieldDescriptor& field : catalogue.fields) {
        ++number;
        if (field.kind > 0) enter_name(name_of(field.name), {field.table, number, dynamic_kind(number)}, ISTAT);
    }
    // The summary may have been read before these names were entered; emptying it has it read
    // again.
    own_tables().fields.clear();
}

void DEDADM(int& ISTAT) {
    // Only the text key gets an index block. The field's number is dropped, because DECADM asks
    // for it by name.
    const auto field = [](TextIn name, int kind, int count, int length, TextIn text) {
        int IDFLD = 0;
        const bool key = kind == kind::text_key;
        DSFLD(IDFLD, name, kind, key ? 0 : JNONE, key ? index_block : JNONE, count, length, text);
    };
    int IDTAB = 0;
    DSTAB(IDTAB, "ADM", table_cleared, "Data Base Administration");
    field("ADM.APN", kind::text_key, JNONE, 16, "Application name");
    field("ADM.DBV", kind::integer, JNONE, JNONE, "Application data structure version");
    field("ADM.APV", kind::text, JNONE, 16, "Application version identification");
    field("ADM.DSV", kind::text, JNONE, 16, "Version id of file handling system (DS)");
    field("ADM.USR", kind::text_array, 2, 72, "User names");
    field("ADM.DTE", kind::text_array, 2, 24, "Database dates");
    field("ADM.TTL", kind::text, JNONE, 72, "Database title");
    field("ADM.GRD", kind::text_array, 3, 16, "Default graphics device");
    ISTAT = 0;
}

void DECADM(int MODE, TextByMode APN, TextByMode APV, ByMode<int> IDBV, TextByMode TTL, int& ISTAT) {
    constexpr int create = 21;
    constexpr int read = 2;
    std::array<int, 4> fields{};
    int IDTAB = 0;
    ISTAT = 0;
    // Ends at the first name that is missing, with the -1 of DENMID as the result.
    for (std::size_t i = 0; i < fields.size() && ISTAT == 0; ++i) {
        constexpr std::array<const char*, 4> names{"ADM.APN", "ADM.APV", "ADM.TTL", "ADM.DBV"};
        int kind = 0;
        DENMID(names[i], IDTAB, fields[i], kind, ISTAT);
    }
    if (ISTAT != 0) return;

    int count = 0;
    DSNREC(IDTAB, count);
    int IAREC = -1;
    if (MODE == create) {
        ISTAT = -2;
        if (count > 0) return;
        DENREC(IDTAB, IAREC, ISTAT);
        if (ISTAT != 0) return;
        // An empty text still gives length 1, so at least one character is stored.
        const auto length = [](TextIn text) { return std::max(TRIMLN(text), 1); };
        DSXC3(JPUT, IDTAB, IAREC, fields[0], APN.get(), length(APN.get()), fields[1], APV.get(), length(APV.get()),
              fields[2], TTL.get(), length(TTL.get()));
        DSXI(JPUT, IDTAB, IAREC, fields[3], IDBV.get());
    } else if (MODE == read) {
        ISTAT = -3;
        if (count < 1) return;
        ISTAT = 0;
        DSADAD(IDTAB, next_record, IAREC);
        // The lengths are not needed, so count, already tested, takes all three.
        DSXC3(JGET, IDTAB, IAREC, fields[0], APN.out(), count, fields[1], APV.out(), count, fields[2], TTL.out(),
              count);
        DSXI(JGET, IDTAB, IAREC, fields[3], IDBV.ref());
    } else {
        ISTAT = -4;
    }
}

} // namespace quav
