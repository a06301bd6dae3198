/*
 * Checks typed field access from the caller's side on a table that has a field of each kind. The
 * first tests store values, fetch them back and look at partial moves; the later ones make the run
 * stop by wrong arguments, damaged list headers, records older than their fields, and damaged
 * blocks. A stop is caught by stop_message, whose text is searched for a part of the expected
 * message. The check level given to the database matters: at 3 kinds may pass for one another, at
 * 5 they have to match exactly.
 */
#include "database/fields.h"

#include "database/keys.h"
#include "database/records.h"
#include "database/testing.h"

#include <array>
#include <functional>
#include <vector>

using namespace quav;
using quav::testing::TestDatabase;

namespace {

/// One table with a field of every kind.
struct AllKinds {
    // The parameter is not used; it makes the caller have a database open before the table is
    // defined.
    explicit AllKinds(TestDatabase& /*open*/) {
        DSTAB(table, "ALL", table_cleared, "");
        // The kinds are consecutive, 101 to 127, which is why the fields fit an array of 27 and a
        // kind gives its index.
        for (int k = kind::integer; k <= kind::text_key; ++k) {
            // These kinds get an array length of 4, the next group a text length of 6, and the
            // last one the numbers 0 and 10; the others get JNONE in those places.
            const bool array = k == 102 || k == 106 || k == 107 || k == 109 || k == 113 || k == 114 || k == 116 ||
                               k == 120 || k == 125;
            const bool text = k == 123 || k == 125 || k == 126 || k == 127;
            const bool indexed = (k >= 104 && k <= 107) || (k >= 111 && k <= 114) || k == 118 || k == 122 || k == 127;
            DSFLD(of(k), "ALL." + std::to_string(k), k, indexed ? 0 : JNONE, indexed ? 10 : JNONE, array ? 4 : JNONE,
                  text ? 6 : JNONE, "");
        }
        // A list gets its room with each record, not with its field. The two arrays run in
        // parallel: the string, 124, gets 11 characters, the list of texts, 126, room for 3.
        const int lists[] = {of(103), of(110), of(117), of(121), of(124), of(126)};
        const int sizes[] = {5, 5, 5, 5, 11, 3};
        int status = -1;
        DSRECV(table, 6, sizes, lists, record, status);
        EXPECT_EQ(status, 0);
    }
    // A reference, since DSFLD writes the field's number through it.
    int& of(int k) { return fields[static_cast<std::size_t>(k - kind::integer)]; }

    int table = 0, record = 0;
    std::array<int, 27> fields{};
};

} // namespace

// Runs at level 5, so it also shows that each entry point accepts the kinds of its row.
TEST(Fields, EveryKindKeepsItsValues) {
    TestDatabase database(5);
    AllKinds all(database);
    const auto [t, r] = std::pair(all.table, all.record);
    const std::vector<int> ints = {4, -3, 2, -1};
    const std::vector<float> reals = {0.5F, -1e30F, 3, 4};
    const std::vector<double> dbles = {0.1, -1e300, 3, 4};
    const std::array<Text<6>, 4> texts = {"ABCDEF", "", "c", "D E"};
    // Each field gets a value of its own, such as 1105 for kind 105, so a mix-up of fields would
    // show.
    for (const int k : {101, 105, 108, 112}) DSXI(JPUT, t, r, all.of(k), 1000 + k);
    for (const int k : {102, 103, 106, 107, 109, 110, 113, 114}) DSXIA(JPUT, t, r, all.of(k), ints, 4, 4);
    DSXR(JPUT, t, r, all.of(115), 1.25F);
    for (const int k : {116, 117}) DSXRA(JPUT, t, r, all.of(k), reals, 4, 4);
    DSXD(JPUT, t, r, all.of(119), 1.1);
    for (const int k : {120, 121}) DSXDA(JPUT, t, r, all.of(k), dbles, 4, 4);
    DSXC3(JPUT, t, r, all.of(123), "Text", 4, all.of(124), "Long text!!", 11, all.of(127), "Key", 3);
    DSXCA(JPUT, t, r, all.of(125), texts, 4, 4, 6);
    // Three texts, as the record has no room for the fourth.
    DSXCA(JPUT, t, r, all.of(126), texts, 3, 3, 6);

    // From here on the values are read from the reopened database.
    database.reopen();
    int value = 0, n = 0, length = 0;
    for (const int k : {101, 105, 108, 112}) {
        DSXI(JGET, t, r, all.of(k), value);
        EXPECT_EQ(value, 1000 + k);
    }
    for (const int k : {102, 103, 106, 107, 109, 110, 113, 114}) {
        std::vector<int> found(4);
        DSXIA(JGET, t, r, all.of(k), found, 4, n);
        EXPECT_EQ(found, ints) << k;
        EXPECT_EQ(n, 4) << k;
    }
    float real = 0;
    double dble = 0;
    DSXR(JGET, t, r, all.of(115), real);
    DSXD(JGET, t, r, all.of(119), dble);
    EXPECT_TRUE(real == 1.25F && dble == 1.1);
    for (const int k : {116, 117}) {
        std::vector<float> found(4);
        DSXRA(JGET, t, r, all.of(k), found, 4, n);
        EXPECT_EQ(found, reals) << k;
    }
    for (const int k : {120, 121}) {
        std::vector<double> found(4);
        DSXDA(JGET, t, r, all.of(k), found, 4, n);
        EXPECT_EQ(found, dbles) << k;
    }
    Text<11> a, b, c;
    DSXC3(JGET, t, r, all.of(123), a, n, all.of(124), b, value, all.of(127), c, length);
    EXPECT_EQ(a.str() + "/" + b.str() + "/" + c.str(), "Text/Long text!!/Key");
    // The fixed text and the key report their declared 6 characters, though 4 and 3 were stored;
    // the string reports the 11 it was given.
    EXPECT_TRUE(n == 6 && value == 11 && length == 6);
    for (const int k : {125, 126}) {
        // Longer than the stored texts, so a fetch also has to fill up the rest.
        std::array<Text<9>, 4> found;
        DSXCA(JGET, t, r, all.of(k), found, 4, n, length);
        EXPECT_EQ(n, k == 125 ? 4 : 3);
        EXPECT_EQ(length, 6);
        for (int i = 0; i < n; ++i)
            EXPECT_TRUE(found[static_cast<std::size_t>(i)] == texts[static_cast<std::size_t>(i)]);
    }
}

// Shows that the number of values moved and the length of a field are separate things.
TEST(Fields, PartsOfArraysAndTexts) {
    TestDatabase database(3);
    AllKinds all(database);
    const auto [t, r] = std::pair(all.table, all.record);
    int n = 0;
    std::array<int, 5> values{};
    DSXIA(JGET, t, r, all.of(103), values, 5, n);
    EXPECT_EQ(n, 5) << "a list that was never stored has all its room";

    // the list gets longer than the values given; the others stay
    DSXIA(JPUT, t, r, all.of(103), {1, 2, 3, 4, 5}, 5, 5);
    // Length 4, but only two values given: 9 and 8 replace 1 and 2, while 3 and 4 stay. The fifth
    // is beyond the length and is not fetched, so the caller's 0 remains.
    DSXIA(JPUT, t, r, all.of(103), {9, 8}, 2, 4);
    values = {};
    DSXIA(JGET, t, r, all.of(103), values, 5, n);
    EXPECT_EQ(values, (std::array{9, 8, 3, 4, 0}));
    EXPECT_EQ(n, 4);
    // Zero is allowed for a list; a fixed array needs at least one value.
    DSXIA(JPUT, t, r, all.of(103), {}, 0, 0);
    DSXIA(JGET, t, r, all.of(103), values, 5, n);
    EXPECT_EQ(n, 0);

    DSXIA(JPUT, t, r, all.of(102), {1, 2, 3, 4}, 4, 4);
    // A fixed array keeps its length of 4 whatever NVAL says, so 3 and 4 are still there; the
    // fetch below asks for three values.
    DSXIA(JPUT, t, r, all.of(102), {7, 7}, 2, 2);
    values = {};
    DSXIA(JGET, t, r, all.of(102), values, 3, n);
    EXPECT_EQ(values, (std::array{7, 7, 3, 0, 0}));
    EXPECT_EQ(n, 4);
    // With room for nothing a call still tells the length.
    DSXIA(JGET, t, r, all.of(102), values, 0, n);
    EXPECT_EQ(n, 4);

    DSXC(JPUT, t, r, all.of(123), "ABCDEF", 6);
    // Unlike an array, a text loses its old end: D, E and F become blanks.
    DSXC(JPUT, t, r, all.of(123), "XYZ", 3);
    Text<8> text = "--------";
    // Shorter than the field: the text is cut, while n still gives 6.
    Text<2> cut;
    DSXC(JGET, t, r, all.of(123), text, n);
    DSXC(JGET, t, r, all.of(123), cut, n);
    EXPECT_EQ(text.view(), "XYZ     ");
    EXPECT_EQ(cut.view(), "XY");
    EXPECT_EQ(n, 6);
    DSXC(JPUT, t, r, all.of(123), "\xC8", 1); // seven bits are kept: no accent
    DSXC(JGET, t, r, all.of(123), text, n);
    EXPECT_EQ(text.str(), "E");

    // The second place is left out by JNONE: 12 goes nowhere, and the variable keeps its 2.
    int first = 1, second = 2, third = 3;
    DSXI3(JPUT, t, r, all.of(101), 11, JNONE, 12, all.of(108), 13);
    DSXI3(JGET, t, r, all.of(101), first, JNONE, second, all.of(108), third);
    EXPECT_EQ((std::array{first, second, third}), (std::array{11, 2, 13}));
}

// The actions run at level 3, so these stops come from the tests that are made at any level.
TEST(Fields, WhatDoesNotFitStopsTheRun) {
    TestDatabase database(3);
    AllKinds all(database);
    const auto [t, r] = std::pair(all.table, all.record);
    int value = 0, n = 0;
    std::array<int, 2> two{};
    Text<8> text;
    // Lengths are tried one past the limit: 5 for an array of 4, 6 for a list with room for 5, 7
    // characters for a text of 6. The third case promises 4 elements where the array has 2.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] {
             DSXIA(JPUT, t, r, all.of(102), {1, 2, 3, 4, 5}, 5, 5);
         },
         "Input length =        5 is out of range 1 to        4"},
        {[&] { DSXIA(JPUT, t, r, all.of(103), {1}, 1, 6); }, "Input length =        6 is out of range 0 to        5"},
        {[&] { DSXIA(JGET, t, r, all.of(102), two, 4, n); }, "Illegal array length"},
        {[&] { DSXC(JPUT, t, r, all.of(123), "ABCDEFG", 7); }, "Input length =        7 is out of range 1 to        6"},
        {[&] { DSXCA(JPUT, t, r, all.of(125), text, 1, 1, 7); }, "Illegal character string length"},
        {[&] { DSXI(JGET, t, r, all.of(119), value); }, "Argument of entry point =    1 is of wrong kind"},
        {[&] { DSXIA(JGET, t, r, all.of(101), value, 1, n); }, "is of wrong kind"},
        {[&] { DSXI(JGET, t, r, 200, value); }, "IDFLD =      200 is undefined"},
        {[&] { DSXI(JGET, t, r + 8, all.of(101), value); }, "No RECORD with this address"},
        {[&] { DSXI(JGET, t, -1, all.of(101), value); }, "No RECORD with this address"},
    };
    for (const auto& [action, message] : cases)
        EXPECT_NE(database.stop_message(action).find(message), std::string::npos) << message;
    // Does not stop: at this level a real may be fetched as an integer, without conversion.
    DSXI(JGET, t, r, all.of(115), value); // a real's bits
}

TEST(Fields, TheHighestCheckLevelComparesKindsAndModes) {
    TestDatabase database(5);
    AllKinds all(database);
    const auto [t, r] = std::pair(all.table, all.record);
    int value = 0, n = 0;
    // The first two calls would go through at level 3. The last needs another table that is in
    // use, so that the table passes and the field is what fails; the table behind a key field
    // serves for that.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { DSXI(JGET, t, r, all.of(115), value); }, "is of wrong kind"},
        {[&] { DSXI(3, t, r, all.of(101), value); }, "Illegal value of JXXX"},
        {[&] { DSXI(JGET, directory().field(all.of(105)).key_table, r, all.of(101), value); },
         "does not belong to IDTAB"},
    };
    for (const auto& [action, message] : cases)
        EXPECT_NE(database.stop_message(action).find(message), std::string::npos) << message;
    std::array<int, 2> two{};
    // Entry 10 accepts mode 3 and fetches. The three places with JNONE share two and n with the
    // first and do not touch them, so n is the length of field 102.
    DSXIA4(3, t, r, all.of(102), two, 2, n, JNONE, two, 2, n, JNONE, two, 2, n, JNONE, two, 2, n);
    EXPECT_EQ(n, 4);
}

// Spoils one word of a list's header at a time: a room beyond the record, a length of 6 where
// there is room for 5, a place of 0, and numbers that no header can hold.
TEST(Fields, ADamagedListStopsTheRun) {
    TestDatabase database(3);
    AllKinds all(database);
    constexpr std::int32_t nan = 0x7ff80000; // as a real, and as the upper half of a double
    const struct {
        int kind, word; // of the list's header: its room, its length, the place of its data
        std::int32_t damage;
    } cases[] = {
        {103, 0, 1 << 30}, {103, 1, 6}, {103, 2, 0}, {117, 0, nan}, {117, 2, 0x7f000000}, {121, 5, nan},
    };
    for (const auto& c : cases) {
        const FieldDescriptor& field = directory().field(all.of(c.kind));
        // Offsets count in values of the field's kind. In the list of doubles each takes two
        // words, so word 5 is the upper half of the third header value, the place.
        const int first = field.offset * (c.kind == 121 ? 2 : 1);
        std::int32_t& word = directory().block(all.record)[static_cast<std::size_t>(first + c.word)];
        const std::int32_t before = std::exchange(word, c.damage);
        int value = 0, n = 0;
        const std::string told =
            database.stop_message([&] { DSFLDL(all.table, all.record, all.of(c.kind), value, n, n, n); });
        EXPECT_NE(told.find("Addressing error"), std::string::npos) << c.kind << " word " << c.word;
        // The cases share one record, so the word is put back before the next one.
        word = before;
    }
}

// The record is made while the table has one field; the two fields added later lie beyond its end.
TEST(Fields, ARecordThatEndsBeforeItsFieldsStopsTheRun) {
    TestDatabase database(3);
    int table = 0, number = 0, text = 0, name = 0, record = 0, status = 0;
    DSTAB(table, "T", table_cleared, "");
    DSFLD(number, "T.NUMBER", kind::integer_key, 0, 3, JNONE, JNONE, "");
    DSRECN(table, record, status);
    DSXI(JPUT, table, record, number, 5);
    DSFLD(text, "T.TEXT", kind::text, JNONE, JNONE, JNONE, 8, "");
    DSFLD(name, "T.NAME", kind::text_key, 0, 3, JNONE, 8, "");
    Text<8> word;
    int n = 0, value = 0;
    // The field that the record was made with still works.
    DSXI(JGET, table, record, number, value);
    EXPECT_EQ(value, 5);
    // When storing, n is 0, which is also too short; the place of the field is tested first, so
    // the message is about that.
    for (const int mode : {JPUT, JGET})
        EXPECT_NE(database.stop_message([&] { DSXC(mode, table, record, text, word, n); }).find("does not belong"),
                  std::string::npos);
    // A search by the new key has to read that record too, and must not look past its end.
    EXPECT_NE(database.stop_message([&] { DSFNDC(table, name, "B", n, value); }).find("FATAL"), std::string::npos);
}

// Damages the block of the record, once in its last word and once in the word that names its
// table.
TEST(Fields, ARecordWhoseBlockIsDamagedStopsTheRun) {
    for (const bool end : {false, true}) {
        // A new database for each round, since the damage goes into the file.
        TestDatabase database(3);
        int table = 0, number = 0, longer = 0, values = 0, record = 0, status = 0;
        DSTAB(table, "T", table_cleared, "");
        DSFLD(number, "T.NUMBER", kind::integer, JNONE, JNONE, JNONE, JNONE, "");
        // A table whose records are longer, with 20 integers, so that the block is too short for
        // what it claims to be.
        DSTAB(longer, "L", table_cleared, "");
        DSFLD(values, "L.VALUES", kind::integer_array, JNONE, JNONE, 20, JNONE, "");
        DSRECN(table, record, status);
        const std::span<std::int32_t> block = directory().block(record);
        if (end)
            block.back() += 2;
        else
            block[block_table] = longer;
        // Marks the damaged block as changed, so that it is written before the database is opened
        // again.
        directory().changed(record);
        database.reopen();
        EXPECT_NE(database.stop_message([&] { DSXI(JGET, table, record, number, status); }).find("FATAL"),
                  std::string::npos)
            << end;
    }
}
