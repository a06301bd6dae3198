/*
 * Tests making, deleting and walking records through the public routines, then looks at blocks and
 * addresses to see how space is used. A test opens a `TestDatabase` first and then builds
 * `Tables`, whose constructor defines one table with fixed fields and one with lists in the
 * directory that is current at that time. Wrong calls go through `stop_message`, which yields the
 * text of the stop for comparison. `expect_sound_blocks` checks the directory after deletions,
 * long records and a failed allocation.
 */
#include "database/records.h"

#include "database/fields.h"
#include "database/testing.h"

#include <functional>
#include <vector>

using namespace quav;
using quav::testing::expect_sound_blocks;
using quav::testing::TestDatabase;

namespace {

// PLAIN has five words of values: one integer, one address and an array of three addresses. LISTS
// has only lists, so its record size is chosen by each call of `make`.
struct Tables {
    Tables() {
        DSTAB(plain, "PLAIN", table_cleared, "");
        DSFLD(number, "PLAIN.NUMBER", kind::integer, JNONE, JNONE, JNONE, JNONE, "");
        DSFLD(link, "PLAIN.LINK", kind::address, JNONE, JNONE, JNONE, JNONE, "");
        DSFLD(links, "PLAIN.LINKS", kind::address_array, JNONE, JNONE, 3, JNONE, "");
        DSTAB(lists, "LISTS", table_cleared, "");
        DSFLD(addresses, "LISTS.A", kind::address_list, JNONE, JNONE, JNONE, JNONE, "");
        DSFLD(string, "LISTS.S", kind::string, JNONE, JNONE, JNONE, JNONE, "");
        DSFLD(dbles, "LISTS.D", kind::dble_list, JNONE, JNONE, JNONE, JNONE, "");
    }
    // The status starts at -1, so that 0 shows it was really set.
    int make() const {
        int record = 0, status = -1;
        DSRECN(plain, record, status);
        EXPECT_EQ(status, 0);
        return record;
    }
    // Takes the number of addresses, of characters and of dbles. Lengths and fields are matched by
    // position, so both arrays must keep the same order.
    int make(int a, int s, int d) const {
        const int sizes[] = {a, s, d};
        const int fields[] = {addresses, string, dbles};
        int record = 0, status = -1;
        DSRECV(lists, 3, sizes, fields, record, status);
        EXPECT_EQ(status, 0);
        return record;
    }

    int plain = 0, number = 0, link = 0, links = 0;
    int lists = 0, addresses = 0, string = 0, dbles = 0;
};

std::vector<int> walk(int table, int step) {
    std::vector<int> found;
    // -1 both starts the walk and ends it, so the test for the end has to follow the step.
    for (int record = -1;;) {
        DSADAD(table, step, record);
        if (record == -1) return found;
        found.push_back(record);
    }
}

} // namespace

TEST(Records, AreWalkedInTheOrderTheyWereMade) {
    TestDatabase database(3);
    const Tables t;
    EXPECT_TRUE(walk(t.plain, next_record).empty());
    EXPECT_TRUE(walk(t.plain, previous_record).empty());
    const int a = t.make(), b = t.make(), c = t.make(), d = t.make();
    EXPECT_EQ(walk(t.plain, next_record), (std::vector{a, b, c, d}));
    EXPECT_EQ(walk(t.plain, previous_record), (std::vector{d, c, b, a}));
    // The deletions reach an inner record, the last, the first and finally the only one, so each
    // way of mending the chain is used.
    DSRECD(t.plain, b);
    DSRECD(t.plain, d);
    EXPECT_EQ(walk(t.plain, next_record), (std::vector{a, c}));
    DSRECD(t.plain, a);
    DSRECD(t.plain, c);
    EXPECT_TRUE(walk(t.plain, previous_record).empty());
}

TEST(Records, ANewRecordIsClearedAndItsAddressesAreNone) {
    TestDatabase database(3);
    const Tables t;
    const int first = t.make(4, 10, 3);
    // Leaves sevens in the block, which would show up in the next record if its space were reused
    // without clearing.
    DSXIA(JPUT, t.lists, first, t.addresses, {7, 7, 7, 7}, 4, 4);
    DSRECD(t.lists, first);
    const int record = t.make(4, 10, 3);
    // The start values differ from the expected ones, so a read that stored nothing would be
    // noticed.
    int values[4] = {}, n = 0;
    double dbles[3] = {1, 1, 1};
    Text<12> text = "filled";
    DSXIA(JGET, t.lists, record, t.addresses, values, 4, n);
    EXPECT_TRUE(n == 4 && std::ranges::count(values, -1) == 4);
    DSXDA(JGET, t.lists, record, t.dbles, dbles, 3, n);
    EXPECT_TRUE(n == 3 && std::ranges::count(dbles, 0.0) == 3);
    // The ten characters were never written, yet they replace "filled" with blanks.
    DSXC(JGET, t.lists, record, t.string, text, n);
    EXPECT_TRUE(n == 10 && text.blank());
    const int plain = t.make();
    DSXI2(JGET, t.plain, plain, t.number, values[0], t.link, values[1]);
    EXPECT_EQ(values[0], 0);
    EXPECT_EQ(values[1], -1);
}

TEST(Records, SpaceIsUsedAgainUnderAnotherAddress) {
    TestDatabase database(3);
    const Tables t;
    const int a = t.make(), b = t.make(), c = t.make();
    // This fourth record is kept, so the table is not empty when the other three are gone.
    t.make();
    DSRECD(t.plain, b);
    const int again = t.make();
    EXPECT_EQ(word_of(again), word_of(b));
    // Only the generation tells the two apart: a block at word 12 would go from address 12 * 8 + 1
    // = 97 to 98.
    EXPECT_EQ(generation_of(again), generation_of(b) + 1);
    int value = 0;
    EXPECT_NE(
        database.stop_message([&] { DSXI(JGET, t.plain, b, t.number, value); }).find("No RECORD with this address"),
        std::string::npos);

    // With nothing in its place yet, the block still holds this address negated, so the message
    // speaks of a deleted record and not of an unknown one.
    DSRECD(t.plain, again);
    EXPECT_NE(database.stop_message([&] { DSXI(JGET, t.plain, again, t.number, value); })
                  .find("Attempt to access deleted RECORD"),
              std::string::npos);
    // The middle block is free already, so c joins free space before it and a joins free space
    // behind it.
    DSRECD(t.plain, c);
    DSRECD(t.plain, a); // three neighbours make one free block
    EXPECT_EQ(directory().control().free_blocks, 1);
    // c now lies inside the joined block, and its old address must still be recognised as deleted.
    EXPECT_NE(database.stop_message([&] { DSRECD(t.plain, c); }).find("deleted RECORD"), std::string::npos);
    expect_sound_blocks(directory());
}

TEST(Records, LongOnesTakeWholePages) {
    TestDatabase database(3);
    const Tables t;
    const int half = t.make(3000, 0, 0);
    EXPECT_EQ(directory().block(half).size(), std::size_t{page_words}) << "a rest smaller than the record joins it";
    // The first page is full, so this record opens the second one, and the long record has to
    // start at the third.
    const int small = t.make();
    const int large = t.make(5000, 0, 0);
    const int next = t.make();
    EXPECT_EQ(word_of(large), 2u * page_words);
    EXPECT_EQ(directory().block(large).size(), 2u * page_words);
    EXPECT_LT(word_of(next), word_of(large)) << "the rest of the page before is used";
    DSRECD(t.lists, large);
    // 6000 values also need two pages, so the pair just given back fits exactly.
    EXPECT_EQ(word_of(t.make(6000, 0, 0)), word_of(large));
    DSRECD(t.plain, small);
    expect_sound_blocks(directory());
    database.reopen();
    expect_sound_blocks(directory());
}

TEST(Records, AFullDirectoryIsToldAndStaysSound) {
    TestDatabase database(3);
    int status = 0;
    DSDBFS(9, 3, status);
    // Makes a directory of only four pages, which becomes the current one, so that `Tables` below
    // is defined in it.
    DSDIRO(0, 1, 55, 0, 51, "SMALL", 8, 20, 4 * page_words, status);
    ASSERT_EQ(status, 0);
    const Tables t;
    int record = 0, made = 0;
    // The bound only keeps the loop finite if the directory never reports that it is full.
    for (; made < 10000; ++made) {
        DSRECN(t.plain, record, status);
        if (status != 0) break;
    }
    EXPECT_EQ(status, -9);
    EXPECT_EQ(record, -1);
    // A record takes 12 words: five of header, five of values and the closing address make 11, and
    // one more is used up. No record crosses a page, so 4096 / 12 = 341 fit in each and four words
    // stay over, 1364 records in all. Dividing the 16384 words at once would give 1365.
    EXPECT_EQ(made, 4 * (page_words / 12));
    EXPECT_NE(database.told().find("Failed to ALLOCATE space"), std::string::npos);
    expect_sound_blocks(directory());
    // One deletion must make room for exactly such a record again, although the directory was
    // full.
    DSRECD(t.plain, directory().state(t.plain).first);
    t.make();
    DSDIRS(0, 1, 3, status);
}

TEST(Records, WrongArgumentsStopTheRun) {
    // Several of these stops, such as the one for a wrong NVFLD, come only at check level 5.
    TestDatabase database(5);
    const Tables t;
    const int record = t.make();
    const int sizes[] = {1, 1, -1};
    const int fields[] = {t.addresses, t.string, t.dbles};
    // The case with the repeated field passes `fields` as the lengths: field numbers are positive,
    // whereas the -1 in `sizes` would stop the run before the repetition is looked for.
    const int twice[] = {t.addresses, t.string, t.string};
    int found = 0, status = 0;
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { DSRECN(t.lists, found, status); }, "Use \"CALL DSRECV\""},
        {[&] { DSRECV(t.plain, 0, sizes, fields, found, status); }, "Use \"CALL DSRECN\""},
        {[&] { DSRECV(t.lists, 2, sizes, fields, found, status); }, "is incorrect value of NVFLD"},
        {[&] { DSRECV(t.lists, 3, sizes, fields, found, status); }, "Illegal value of ASZFLD( 3) ="},
        {[&] { DSRECV(t.lists, 3, fields, twice, found, status); }, "is repeated"},
        {[&] {
             DSRECV(t.lists, 3, sizes, std::array{t.number, t.link, t.links}, found, status);
         },
         "is not \"variable length\" kind"},
        {[&] { DSRECD(t.lists, record); }, "RECORD at given address has IDTAB"},
        {[&] { DSADAD(t.plain, 13, found); }, "Illegal value of JDIRCT"},
        {[&] { DSRECN(97, found, status); }, "is out of range 1 to"},
        {[&] { DSRECN(90, found, status); }, "is undefined"},
    };
    // A case is found by part of its message, so numbers printed elsewhere in the text do not
    // matter.
    for (const auto& [action, message] : cases)
        EXPECT_NE(database.stop_message(action).find(message), std::string::npos) << message;
}
