/*
 * Tests the definitions of tables and fields against a scratch database: the layout they produce,
 * how they are found again after reopening, what wrong ones report, and how a damaged catalogue is
 * noticed. Most tests begin with define(), which declares one table with a text key, plain values,
 * an array, a list and an array behind the list. They then read the descriptors directly or
 * compare the messages that TestDatabase has collected through told().
 */
#include "database/tables.h"

#include "database/fields.h"
#include "database/layout.h"
#include "database/records.h"
#include "database/testing.h"
#include "services/text/iotext.h"

using namespace quav;
using quav::testing::TestDatabase;

namespace {

// The counterpart of the packing in DSTAB and DSFLD: N words give back 4 * N characters.
template <std::size_t N>
std::string unpacked(const std::array<std::int32_t, N>& words) {
    Text<4 * N> text;
    TXUNPK(text, words, static_cast<int>(N));
    return text.str();
}

// The numbers start at 0 because that asks DSTAB and DSFLD to assign or find them by name.
struct Numbers {
    int table = 0, name = 0, number = 0, reals = 0, dble = 0, list = 0, after = 0;
};
// The same calls define the fields in a new directory and declare them again in a reopened one;
// the text goes to the table and all its fields, so a test can see which of them take a new one.
Numbers define(TextIn text = "Things") {
    Numbers n;
    DSTAB(n.table, "THING", table_cleared, text);
    DSFLD(n.name, "THING.NAME", kind::text_key, 0, 100, JNONE, 16, text);
    DSFLD(n.number, "THING.NUMBER", kind::integer, JNONE, JNONE, JNONE, JNONE, text);
    DSFLD(n.reals, "THING.REALS", kind::real_array, JNONE, JNONE, 3, JNONE, text);
    DSFLD(n.dble, "THING.DBLE", kind::dble, JNONE, JNONE, JNONE, JNONE, text);
    DSFLD(n.list, "THING.LIST", kind::integer_list, JNONE, JNONE, JNONE, JNONE, text);
    DSFLD(n.after, "THING.AFTER", kind::integer_array, JNONE, JNONE, 2, JNONE, text);
    return n;
}

} // namespace

TEST(Tables, FieldsLieBehindEachOtherAtTheirAlignment) {
    TestDatabase database(5);
    const Numbers n = define();
    const auto offset = [](int field) { return directory().field(field).offset; };
    // The name takes the 4 words 5 to 8, as 16 characters need, so the number follows at 9 and the
    // reals fill 10 to 12.
    EXPECT_EQ(offset(n.name), 5);
    EXPECT_EQ(offset(n.number), 9);
    EXPECT_EQ(offset(n.reals), 10);
    // Word 13 is skipped to align the double: unit 7 of 8 bytes is words 14 and 15.
    EXPECT_EQ(offset(n.dble), 7); // in units of 8 bytes
    EXPECT_EQ(offset(n.list), 16);
    EXPECT_EQ(offset(n.after), 19); // behind the header of the list
    // The last array covers words 19 and 20, so the fixed part has 21 words or 84 bytes. The
    // length is negative in this table, which has a list.
    EXPECT_EQ(directory().table(n.table).record_bytes, -84);
    EXPECT_EQ(directory().table(n.table).lists, 1);
    EXPECT_EQ(directory().table(n.table).first_key, n.name);
    int length = 0, status = 0;
    DSKLEN(n.name, length, status);
    EXPECT_EQ(length, 16);
    EXPECT_EQ(status, 0);
    // The field is no text key, so just the status counts; `length` still holds 16.
    DSKLEN(n.number, length, status);
    EXPECT_EQ(status, -1);
    EXPECT_EQ(database.told(), "");
}

TEST(Tables, AreFoundAgainByTheirNames) {
    TestDatabase database(5);
    const Numbers before = define("old text");
    database.reopen();
    const Numbers after = define("new text");
    EXPECT_EQ(after.table, before.table);
    EXPECT_EQ(after.name, before.name);
    EXPECT_EQ(after.after, before.after);
    EXPECT_EQ(unpacked(directory().table(after.table).text), "new text");
    // DSTAB replaces the text of a stored table, while DSFLD leaves a stored field wholly as it
    // was.
    EXPECT_EQ(unpacked(directory().field(after.name).text), "old text");
    EXPECT_EQ(directory().description_errors, 0);

    int number = 0;
    // The stored array has 3 values and 4 are given: the field is found by name, the difference is
    // counted, and the descriptor keeps 3.
    DSFLD(number, "THING.REALS", kind::real_array, JNONE, JNONE, 4, JNONE, "");
    EXPECT_EQ(number, before.reals);
    EXPECT_EQ(directory().field(number).array_length, 3);
    EXPECT_EQ(directory().description_errors, 1);
    EXPECT_NE(database.told().find("Illegal value of LAFLD"), std::string::npos);
    int status = 0;
    // One counted error is enough for DSDIRU to refuse the directory, and none is current
    // afterwards.
    DSDIRU(9, 1, 0, "", status);
    EXPECT_EQ(status, -60);
    EXPECT_EQ(current_directory(), nullptr);
}

TEST(Tables, WrongDefinitionsAreToldAndDefineNothing) {
    TestDatabase database(5);
    int field = 0;
    // No table is current yet, so the field has nowhere to go.
    DSFLD(field, "F", kind::integer, JNONE, JNONE, JNONE, JNONE, "");
    EXPECT_NE(database.told().find("\"CALL DSTAB\" before"), std::string::npos);

    const Numbers n = define();
    const int bytes = directory().table(n.table).record_bytes;
    // Each row breaks one rule, so one message and one more error are expected. Kind 128 is
    // text_dynamic, counted up from 101, which is in the enumeration but cannot be declared with
    // DSFLD.
    const struct {
        int kind, key_table, block, array, text;
        const char* message;
    } cases[] = {
        {128, JNONE, JNONE, JNONE, 8, "Illegal value of KDFLD =      128"},
        {kind::integer, 0, JNONE, JNONE, JNONE, "Illegal value of IKTAB"},
        {kind::integer, JNONE, 100, JNONE, JNONE, "Illegal value of LBLCK =      100 =/ JNONE"},
        {kind::integer_key, 0, 1, JNONE, JNONE, "Illegal value of LBLCK =        1 < 2"},
        {kind::integer_array, JNONE, JNONE, 0, JNONE, "Illegal value of LAFLD =        0 < 1"},
        {kind::integer, JNONE, JNONE, 3, JNONE, "Illegal value of LAFLD =        3 =/ JNONE"},
        {kind::text_key, 0, 100, JNONE, 81, "LSFLD =       81 is out of range 1 to       80"},
        {kind::text, JNONE, JNONE, JNONE, 0, "Illegal value of LSFLD =        0 < 1"},
        {kind::integer, JNONE, JNONE, JNONE, 4, "Illegal value of LSFLD =        4 =/ JNONE"},
        {kind::text_array, JNONE, JNONE, 1 << 30, 400, "Illegal value of LAFLD"},
        {kind::integer_key, n.table, 100, JNONE, JNONE, "has already been defined"},
    };
    // Not 0 at this point: the field declared before any table has been counted already.
    int errors = directory().description_errors;
    for (const auto& c : cases) {
        // Rows that fail late, such as the oversized text array, have been given a number by then;
        // without the reset, the next row would pass it on instead of asking by name.
        field = 0;
        DSFLD(field, "THING.WRONG", c.kind, c.key_table, c.block, c.array, c.text, "");
        EXPECT_NE(database.told().find(c.message), std::string::npos) << c.message;
        EXPECT_EQ(directory().description_errors, ++errors) << c.message;
    }
    // The refused fields, including the one that failed while being placed, have not lengthened
    // the record.
    EXPECT_EQ(directory().table(n.table).record_bytes, bytes);
    int table = 0;
    // At check level 5 a wrong INIST is refused before the lookup, which is why the number is
    // still 0 below.
    DSTAB(table, "OTHER", 7, "");
    EXPECT_NE(database.told().find("Illegal value of INIST"), std::string::npos);
    EXPECT_EQ(table, 0);
}

TEST(Tables, ADynamicFieldIsADescriptorWithAKind) {
    TestDatabase database(3);
    // The noted kinds outlast a database, so those from earlier tests have to go first.
    clear_dynamic_kinds();
    int table = 0, field = 0;
    DSTAB(table, "T", table_cleared, "");
    DEFDYN(field, "T.D", kind::real_dynamic, "");
    EXPECT_EQ(directory().field(field).kind, kind::integer_array);
    EXPECT_EQ(directory().field(field).array_length, 6);
    EXPECT_EQ(dynamic_kind(field), kind::real_dynamic);
    EXPECT_EQ(dynamic_kind(field + 1), -1);
    // Far above max_dynamic_fields, this must give -1 without reaching into the array.
    EXPECT_EQ(dynamic_kind(100000), -1);
}

TEST(Tables, LengthsAndPlacesOfFields) {
    TestDatabase database(3);
    const Numbers n = define();
    int record = 0, status = 0;
    // The list gets room for 5 values and 3 are put in, so room and use differ in the results.
    const int size = 5;
    DSRECV(n.table, 1, std::span(&size, 1), std::span(&n.list, 1), record, status);
    DSXIA(JPUT, n.table, record, n.list, {1, 2, 3}, 3, 3);
    // The lengths are in the order of DSFLDL: array room and use, then text room and use. The
    // words are those of DSFLDA, which for the list cover its room of 5 and not the 3 in use.
    const struct {
        int field, lengths[4];
        std::size_t words;
    } cases[] = {
        {n.number, {JNONE, JNONE, JNONE, JNONE}, 1}, {n.name, {JNONE, JNONE, 16, 16}, 4},
        {n.reals, {3, 3, JNONE, JNONE}, 3},          {n.dble, {JNONE, JNONE, JNONE, JNONE}, 2},
        {n.list, {5, 3, JNONE, JNONE}, 5},
    };
    for (const auto& c : cases) {
        int lengths[4] = {};
        DSFLDL(n.table, record, c.field, lengths[0], lengths[1], lengths[2], lengths[3]);
        EXPECT_TRUE(std::ranges::equal(lengths, c.lengths)) << c.field;
        EXPECT_EQ(DSFLDA(n.table, record, c.field).size(), c.words) << c.field;
    }
    EXPECT_EQ(DSFLDA(n.table, record, n.list)[2], 3);
}

TEST(Tables, ADamagedCatalogueIsNoticed) {
    TestDatabase database(3);
    const Numbers n = define();
    int record = 0, status = 0;
    const int size = 5;
    DSRECV(n.table, 1, std::span(&size, 1), std::span(&n.list, 1), record, status);
    // Without a sound catalogue to start from, the refusals below would prove nothing.
    ASSERT_TRUE(catalogue_is_sound(directory()));
    // Both helpers return references, so the table of damages below refers to the live words of
    // the catalogue.
    const auto field = [](int i) -> FieldDescriptor& { return directory().field(i); };
    const auto table = [](int i) -> TableDescriptor& { return directory().table(i); };
    const int index = field(n.name).key_table;
    // Some values are wrong just in context: offset 8 is a valid word but the last one of the
    // name, which covers 5 to 8, and -80 bytes is one word short of the 84 that the fields need.
    const std::pair<std::int32_t&, int> damages[] = {
        {field(n.number).kind, 99},
        {field(n.number).kind, kind::dble},
        {field(n.number).offset, 8},
        {field(n.number).table, 5},
        {field(n.number).next, n.name}, // a circle
        {field(n.number).next, 100000},
        {field(n.number).previous, n.reals},
        {field(n.reals).array_length, 1 << 30},
        {field(n.reals).array_length, -3},
        {field(n.name).text_length, 0},
        {field(n.name).key_block, 0},
        {field(n.name).key_table, n.table},
        {field(n.after).kind, 0},
        {table(n.table).record_bytes, -80},
        {table(n.table).lists, 0},
        {table(n.table).first_field, -1},
        {table(n.table).first_key, n.number},
        {table(index).code, 22},
        {directory().state(n.table).first, -1},
        {directory().state(n.table).last, 1 << 30},
        {directory().state(n.table).records, 1 << 30},
        {directory().state(index).levels, 40},
        {directory().state(index).forward_root, 1 << 30},
        {directory().control().free_list, 1 << 30},
        {directory().control().next_word, -2},
    };
    for (const auto& [word, damage] : damages) {
        // The old value goes back before the next round, so every verdict is about a single
        // damaged word.
        const int before = std::exchange(word, damage);
        EXPECT_FALSE(catalogue_is_sound(directory())) << &word - damages[0].first << " = " << damage;
        word = before;
    }
    // Shows that the words were restored and that checking has changed nothing.
    EXPECT_TRUE(catalogue_is_sound(directory()));
}
