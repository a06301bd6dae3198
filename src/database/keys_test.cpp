/*
 * Makes, changes and deletes records in a small test database and compares what the keys answer
 * with what is known from the way the records were made. The hand-written cases share Named, a
 * table with a text key and a two-way key; the long random case drives RandomWork, which repeats
 * each step in ordinary containers and then compares both sides. A TestDatabase must exist before
 * either of them defines its table. Several cases reopen the database halfway, so that the answers
 * also depend on what was stored. Others read or alter the key blocks directly through the
 * directory, after DSSAVE.
 */
#include "database/fields.h"
#include "database/keys.h"
#include "database/records.h"
#include "database/space.h"
#include "database/testing.h"

#include <gtest/gtest.h>

#include <array>
#include <map>
#include <random>
#include <string>

using namespace quav;
using quav::testing::expect_sound_blocks;
using quav::testing::TestDatabase;

namespace {

// What each record of the random test should hold.
struct Model {
    // A copy of each key value is needed here because finding a record's entry in the model orders
    // takes the old key.
    int number;
    std::string name;
    std::array<int, 2> pair;
    std::vector<int> list;
    std::string text;
};

// Runs random work on a table and on a plain model side by side. Call define once the database is
// open, then work and check in turn. The seed fixes the sequence of choices, so a failure can be
// repeated with the same standard library.
class RandomWork {
public:
    explicit RandomWork(unsigned seed) : random_(seed) {}

    void define() {
        // Start from 0 and let the DSTAB and DSFLD calls below fill in the numbers that later
        // calls pass back.
        table_ = number_ = name_ = pair_ = list_ = text_ = 0;
        DSTAB(table_, "WORK", table_cleared, "");
        DSFLD(number_, "WORK.NUMBER", kind::integer_key, 0, 7, JNONE, JNONE, "");
        DSFLD(name_, "WORK.NAME", kind::text_key, 0, 100, JNONE, 10, "");
        DSFLD(list_, "WORK.LIST", kind::integer_list, JNONE, JNONE, JNONE, JNONE, "");
        // The key has two values and is two-way, so it is checked once per direction, against
        // forward_ and reverse_.
        DSFLD(pair_, "WORK.PAIR", kind::integer_two_way_key, 0, 3, 2, JNONE, "");
        DSFLD(text_, "WORK.TEXT", kind::string, JNONE, JNONE, JNONE, JNONE, "");
    }

    // Below the limit about 55 steps in 100 create, 25 change and 20 delete. At or above it
    // nothing is created, and the share of changes grows to 80. A lower limit than before
    // therefore shrinks the table slowly: 4000 steps take away about 800 records.
    void work(int steps, int most_records) {
        for (int i = 0; i < steps; ++i) {
            const int what = pick(100);
            const bool full = static_cast<int>(records_.size()) >= most_records;
            // An empty table must create, since change and remove need a record to pick. The
            // remainder by 11 gives variants 0 to 10, of which create treats 0, 1 and 3 specially.
            if (records_.empty() || (what < 55 && !full))
                create(what % 11);
            else if (what < 80)
                change();
            else
                remove();
        }
    }

    // Compares the creation order both ways, the four key orders, the contents of each record and
    // finally searches by key. An ASSERT leaves just the function or lambda it stands in, so the
    // checks after a failed one still run; the caller asks HasFatalFailure.
    void check() {
        const auto walk = [&](int step, auto begin, auto end) {
            // Starting from -1 asks for the first record in the direction of the step. The extra
            // step after the loop must give -1 again, which shows that the chain has no records
            // beyond those of the model.
            int record = -1;
            for (auto i = begin; i != end; ++i) {
                DSADAD(table_, step, record);
                ASSERT_EQ(record, *i);
            }
            DSADAD(table_, step, record);
            ASSERT_EQ(record, -1);
        };
        walk(next_record, created_.begin(), created_.end());
        walk(previous_record, created_.rbegin(), created_.rend());
        expect_order(number_, JNONE, numbers_);
        expect_order(name_, JNONE, names_);
        expect_order(pair_, from_first, forward_);
        expect_order(pair_, from_last, reverse_);
        for (const auto& [record, model] : records_) {
            // The list is given exactly the room the model expects, and held is compared as well,
            // so a list of another length is noticed even if its first values agree.
            std::vector<int> list(model.list.size());
            Text<40> text;
            Text<10> name;
            std::array<int, 2> pair{};
            int number = 0, held = 0, n = 0;
            DSXI2IAC(JGET, table_, record, number_, number, JNONE, n, list_, list, static_cast<int>(list.size()), held,
                     text_, text, n);
            DSXIAC2(JGET, table_, record, pair_, pair, 2, n, name_, name, n, JNONE, text, n);
            ASSERT_EQ(number, model.number);
            ASSERT_EQ(held, static_cast<int>(model.list.size()));
            ASSERT_EQ(list, model.list);
            ASSERT_EQ(text.str(), model.text);
            ASSERT_EQ(name.str(), model.name);
            ASSERT_EQ(pair, model.pair);
        }
        expect_found();
    }

private:
    // A multimap puts a new entry behind those with an equal key, which is the same rule the keys
    // follow. Its iteration order can therefore be compared position by position.
    template <typename Key>
    using Order = std::multimap<Key, int>;

    // Gives 0 to n - 1; n must be at least 1, or the range of the distribution would be invalid.
    int pick(int n) { return std::uniform_int_distribution<int>(0, n - 1)(random_); }
    std::string word(int length) {
        std::string text(static_cast<std::size_t>(length), ' ');
        // With three letters, short words repeat often, so equal text keys are common.
        for (char& c : text) c = static_cast<char>('A' + pick(3));
        return text;
    }

    template <typename Key>
    void expect_order(int field, int sign, const Order<Key>& order) {
        int position = 0;
        for (const auto& [key, record] : order) {
            int found = 0;
            // Positions count from 1, hence the increment before the call.
            DSADIX(table_, field, sign, ++position, found);
            ASSERT_EQ(found, record) << "position " << position;
        }
    }

    void expect_found() {
        // Stored numbers lie between 0 and 49, so this range also tries keys before the first,
        // beyond the last and, now and then, missing in between.
        for (int key = -3; key < 60; ++key) {
            int position = 0, record = 0;
            DSFNDI(table_, number_, key, position, record);
            // lower_bound gives the first entry not below the key, which is both the first of
            // several equal ones and the place where a missing key would stand. With numbers 0, 4,
            // 4 the key 4 gives position 2, and the key 3 gives position 2 with record -1.
            const auto place = numbers_.lower_bound(key);
            ASSERT_EQ(position, std::distance(numbers_.begin(), place) + 1);
            ASSERT_EQ(record, place == numbers_.end() || place->first != key ? -1 : place->second);
            const std::array<int, 2> pair = {pick(8), pick(8)};
            DSKIA1(table_, pair_, from_last, pair, 2, position, record);
            // The database takes the pair as it is stored, together with from_last. The model has
            // no such direction and holds the two values swapped, so that its ordinary comparison
            // looks at the last value first.
            const auto there = reverse_.lower_bound({pair[1], pair[0]});
            ASSERT_EQ(position, std::distance(reverse_.begin(), there) + 1);
        }
    }

    template <typename Key>
    static void drop(Order<Key>& order, const Key& key, int record) {
        // Several records can share a key, so the entry is chosen by its record as well. Erasing
        // makes the iterator invalid, which is why the function returns at once.
        for (auto [i, end] = order.equal_range(key); i != end; ++i) {
            if (i->second != record) continue;
            order.erase(i);
            return;
        }
        FAIL() << "the model has lost a record";
    }

    template <typename Key>
    static void move(Order<Key>& order, const Key& from, const Key& to, int record) {
        if (from == to) return; // an equal key does not move a record
        // A changed key goes behind the equal ones already there, as if it had just been stored.
        // Dropping and adding anew gives this order.
        drop(order, from, record);
        order.emplace(to, record);
    }

    // Makes a record with random contents and enters it in the model. Variant 0 leaves the number
    // unstored, 1 stores a 0, 3 may make a list of up to 5999 values; the others differ in
    // nothing.
    void create(int variant) {
        // A cleared number is a number too, whether it was stored or not.
        Model model{variant < 2 ? 0 : pick(50), word(pick(9) + 1), {pick(8), pick(8)}, {}, word(pick(30) + 1)};
        model.list.resize(static_cast<std::size_t>(variant == 3 ? pick(6000) : pick(40)));
        for (int& value : model.list) value = pick(1000);
        // The sizes belong to the fields in lists by position: the list first, then the text. Both
        // vary from record to record.
        const int sizes[] = {static_cast<int>(model.list.size()), static_cast<int>(model.text.size())};
        const int lists[] = {list_, text_};
        int record = 0, status = 0;
        DSRECV(table_, 2, sizes, lists, record, status);
        ASSERT_EQ(status, 0);
        // An address may come back after a deletion, but it must not belong to a record that still
        // exists.
        ASSERT_FALSE(records_.contains(record));
        if (variant != 0) DSXI(JPUT, table_, record, number_, model.number);
        DSXIAC2(JPUT, table_, record, pair_, model.pair, 2, 2, name_, model.name, static_cast<int>(model.name.size()),
                text_, model.text, static_cast<int>(model.text.size()));
        DSXIA(JPUT, table_, record, list_, model.list, sizes[0], sizes[0]);
        numbers_.emplace(model.number, record);
        names_.emplace(model.name, record);
        forward_.emplace(model.pair, record);
        reverse_.emplace(std::array{model.pair[1], model.pair[0]}, record);
        created_.push_back(record);
        records_.emplace(record, std::move(model));
        // Another record follows directly after the one whose number was not stored, so the
        // cleared key has to find its place while further keys arrive. Variant 5 is an ordinary
        // one, which ends the recursion here.
        if (variant == 0) create(5);
    }

    // Needs at least one record; work sees to that by creating when there is none.
    int any_record() { return created_[static_cast<std::size_t>(pick(static_cast<int>(created_.size())))]; }

    void change() {
        const int record = any_record();
        Model& model = records_.at(record);
        const int number = pick(50);
        const std::string name = word(pick(9) + 1);
        const std::array<int, 2> pair = {pick(8), pick(8)};
        DSXI(JPUT, table_, record, number_, number);
        DSXIAC2(JPUT, table_, record, pair_, pair, 2, 2, name_, name, static_cast<int>(name.size()), JNONE, "", 0);
        // The model still holds the old values here, and each move needs them to find the entry.
        // They are overwritten after the last move.
        move(numbers_, model.number, number, record);
        move(names_, model.name, name, record);
        move(forward_, model.pair, pair, record);
        move(reverse_, {model.pair[1], model.pair[0]}, {pair[1], pair[0]}, record);
        model.number = number;
        model.name = name;
        model.pair = pair;
    }

    void remove() {
        const int record = any_record();
        // A reference into records_, so the record may leave that map only after its keys have
        // been dropped from the four orders.
        const Model& model = records_.at(record);
        DSRECD(table_, record);
        drop(numbers_, model.number, record);
        drop(names_, model.name, record);
        drop(forward_, model.pair, record);
        drop(reverse_, {model.pair[1], model.pair[0]}, record);
        std::erase(created_, record);
        records_.erase(record);
    }

    std::mt19937 random_;
    int table_ = 0, number_ = 0, name_ = 0, pair_ = 0, list_ = 0, text_ = 0;
    // In order of creation, which is the order that next_record and previous_record follow.
    std::vector<int> created_;
    std::map<int, Model> records_;
    Order<int> numbers_;
    Order<std::string> names_;
    Order<std::array<int, 2>> forward_;
    Order<std::array<int, 2>> reverse_;
};

} // namespace

namespace {

// A table with an 8-character text key and a two-way key of two integers. The parameter is the
// number of entries in a key block; a small one such as 3 makes trees with several levels from few
// records.
struct Named {
    explicit Named(int block = 100) {
        DSTAB(table, "NAMED", table_cleared, "");
        DSFLD(name, "NAMED.NAME", kind::text_key, 0, block, JNONE, 8, "");
        DSFLD(pair, "NAMED.PAIR", kind::integer_two_way_key, 0, block, 2, JNONE, "");
    }
    int make() const {
        int record = 0, status = -1;
        DSRECN(table, record, status);
        EXPECT_EQ(status, 0);
        return record;
    }
    // Stores both keys with one call. The keys are thus first cleared, as make() leaves them, and
    // then moved to their places.
    int make(const std::string& text, int a = 0, int b = 0) const {
        const int record = make();
        DSXIAC2(JPUT, table, record, pair, {a, b}, 2, 2, name, text, static_cast<int>(text.size()), JNONE, "", 0);
        return record;
    }
    // Returns position and record together, so that a case can compare both at once; the record is
    // -1 when the text is missing.
    std::pair<int, int> find(TextIn text) const {
        int position = 0, record = 0;
        DSFNDC(table, name, text, position, record);
        return {position, record};
    }
    int at(int position, int key, int sign = JNONE) const {
        int record = 0;
        DSADIX(table, key, sign, position, record);
        return record;
    }

    int table = 0, name = 0, pair = 0;
};

} // namespace

// The names B, D, D, F take positions 1 to 4. A search for D must give the earlier of the two, and
// C, which is missing, the position 2 where it would stand.
TEST(Keys, TextsAreFoundAndEqualOnesStandAsTheyCame) {
    TestDatabase database(3);
    const Named t;
    EXPECT_EQ(t.find("B"), std::pair(1, -1));
    t.make("B");
    const int second = t.make("D"), third = t.make("D"), last = t.make("F");
    EXPECT_EQ(t.find("D"), std::pair(2, second));
    EXPECT_EQ(t.find("D       and more"), std::pair(2, second)); // as many characters as the key has
    EXPECT_EQ(t.find("C"), std::pair(2, -1));
    EXPECT_EQ(t.find("G"), std::pair(5, -1));
    EXPECT_EQ(t.find("A"), std::pair(1, -1));
    EXPECT_EQ(t.find("b").second, -1);

    const int fifth = t.make();
    // The new record stands last for now, although its name is still cleared. Storing D moves it
    // behind the two older Ds to position 4, and F goes back to 5.
    EXPECT_EQ(t.at(5, t.name), fifth);
    DSXC(JPUT, t.table, fifth, t.name, "D", 1);
    EXPECT_EQ(t.at(3, t.name), third);
    EXPECT_EQ(t.at(4, t.name), fifth);
    EXPECT_EQ(t.at(5, t.name), last);
}

TEST(Keys, AClearedKeyStandsAmongItsNeighbours) {
    TestDatabase database(3);
    int table = 0, number = 0, status = 0;
    DSTAB(table, "T", table_cleared, "");
    DSFLD(number, "T.N", kind::integer_key, 0, 100, JNONE, JNONE, "");
    std::map<int, int> records;
    // The values are stored out of order, and the map then lists them sorted: -2, 0, 3, 5, 7 must
    // stand at positions 1 to 5.
    for (const int value : {5, -2, 7, 3, 0}) { // 0 is what a new record holds
        DSRECN(table, records[value], status);
        DSXI(JPUT, table, records[value], number, value);
    }
    int expected = 0;
    for (const auto& [value, record] : records) {
        int position = 0, found = 0;
        DSFNDI(table, number, value, position, found);
        EXPECT_EQ(position, ++expected);
        EXPECT_EQ(found, record);
    }
    // Also when nothing is ever stored there: behind the other 0.
    int bare = 0, found = 0;
    DSRECN(table, bare, status);
    database.reopen();
    // The stored 0 has position 2, so the cleared key, being equal and newer, comes third.
    DSADIX(table, number, JNONE, 3, found);
    EXPECT_EQ(found, bare);
}

// Stops two of the three orders after 20 records, adds 20 more and deletes one. The forward order
// of the pair goes on being kept, which the check at position 8 shows: without records[7],
// records[8] moves up by one.
TEST(Keys, SortingCanStopWhileRecordsAreMade) {
    TestDatabase database(3);
    const Named t(3);
    std::vector<int> records;
    for (int i = 0; i < 20; ++i) records.push_back(t.make("A", i, 40 - i));
    DSSORT(t.table, t.name, JNONE, stop_sorting);
    DSSORT(t.table, t.pair, from_last, stop_sorting);
    for (int i = 20; i < 40; ++i)
        records.push_back(t.make("A" + std::string(1, static_cast<char>('Z' - i % 20)), i, 40 - i));
    DSRECD(t.table, records[7]);
    EXPECT_EQ(t.at(8, t.pair, from_first), records[8]);
    EXPECT_NE(database.stop_message([&] { t.at(1, t.name); }).find("is not sorted"), std::string::npos);

    // One order is sorted before reopening and the other after it, so the first must survive as
    // sorted and the second as still to be sorted.
    DSSORT(t.table, t.name, JNONE, sort_and_keep);
    database.reopen();
    DSSORT(t.table, t.pair, from_last, sort_and_keep);
    EXPECT_EQ(t.at(1, t.name), records[0]);
    // Of the 39 records left, 19 are named A and come first. The names of the later ones run from
    // AZ for records[20] down to AG for records[39], so the newest is at position 20 and
    // records[20] at 39.
    EXPECT_EQ(t.at(20, t.name), records[39]);
    EXPECT_EQ(t.at(39, t.name), records[20]);
    // The last value is 40 - i, so this order is the reverse of creation: 1 for records[39] and 40
    // for records[0].
    EXPECT_EQ(t.at(1, t.pair, from_last), records[39]);
    EXPECT_EQ(t.at(39, t.pair, from_last), records[0]);
    EXPECT_EQ(t.find("AG"), std::pair(20, records[39]));
    expect_sound_blocks(directory());
}

// Another program reads the order of a key from its blocks, by arithmetic.
TEST(Keys, AreStoredAsTreesOfFullBlocks) {
    // Follows the stored blocks by arithmetic alone. This works because entries are packed without
    // gaps: at a given level each entry but the last covers the same number of records.
    TestDatabase database(3);
    constexpr int entries = 3;
    const Named t(entries);
    std::vector<int> records;
    // The counts lie on both sides of 3, 9 and 27, where a tree of three entries per block gains
    // or loses a level, once while growing and once while shrinking.
    for (const int count : {1, 3, 4, 9, 10, 28, 27, 9, 3, 1}) {
        while (static_cast<int>(records.size()) < count)
            records.push_back(t.make("X", 100 - static_cast<int>(records.size())));
        // The newest record has the lowest key, 101 minus its number, and stands first. Each
        // deletion thus takes position 1, and the remaining entries have to move up across blocks.
        for (; static_cast<int>(records.size()) > count; records.pop_back()) DSRECD(t.table, records.back());
        int status = -1;
        // The blocks are read directly below, so the state of the keys has to be written to them
        // first.
        DSSAVE(status);
        ASSERT_EQ(status, 0);
        const TableState& state = directory().state(directory().field(t.pair).key_table);
        int covered = 1;
        int levels = 0;
        // Finds the fewest levels whose tree can cover the count, but at least one. For 10 records
        // covered grows 3, 9, 27, which makes three levels.
        for (; levels == 0 || covered < count; covered *= entries) ++levels;
        EXPECT_EQ(state.levels, levels);
        for (int position = 1; position <= count; ++position) {
            int block = state.forward_root;
            int rest = position - 1;
            // At each level cover is the number of records below one entry. Position 10 of 10
            // starts with rest 9: cover 9 chooses entry 1 and leaves rest 0, then covers 3 and 1
            // choose entry 0, which is the record itself.
            for (int cover = covered / entries; cover >= 1; cover /= entries) {
                ASSERT_EQ(directory().block(block).size(), 10u);
                block = directory().block(block)[header_words + static_cast<std::size_t>(rest / cover)];
                rest %= cover;
            }
            ASSERT_EQ(block, records[static_cast<std::size_t>(count - position)]) << position << " of " << count;
        }
    }
}

// Fills a small database until DSRECN reports -9. The failed call must leave neither a counted
// record nor a key entry: the last successful record is still last forward and first from the last
// value.
TEST(Keys, ARecordWithoutRoomForItsKeysIsTakenBack) {
    const TestDatabase database(3, 0, 8, 8, 3 * page_words);
    const Named t(400);
    std::vector<int> records;
    int status = 0;
    for (int i = 0; status == 0; ++i) {
        int record = 0;
        DSRECN(t.table, record, status);
        if (status != 0) {
            EXPECT_EQ(record, -1);
            break;
        }
        records.push_back(record);
        DSXIA(JPUT, t.table, record, t.pair, {i, -i}, 2, 2);
    }
    EXPECT_EQ(status, -9);
    expect_sound_blocks(directory());
    const int count = static_cast<int>(records.size());
    EXPECT_EQ(directory().state(t.table).records, count);
    EXPECT_EQ(t.at(count, t.pair, from_first), records.back());
    EXPECT_EQ(t.at(1, t.pair, from_last), records.back());
    for (const int record : records) DSRECD(t.table, record);
    // With the records gone, the key blocks must have been given back too, so that the free words
    // add up to the whole used part.
    EXPECT_EQ(directory().control().free_words, directory().control().next_word);
}

// Fills the database with all three orders stopped and then sorts them, when there is no room left
// for another record. It is done once in a single session and once with reopening after 301
// records and again when full.
TEST(Keys, AFullDatabaseCanBeSortedAgain) {
    for (const bool reopened : {false, true}) {
        const TestDatabase database(3, 0, 8, 8, 6 * page_words);
        const Named t(20);
        DSSORT(t.table, t.name, JNONE, stop_sorting);
        DSSORT(t.table, t.pair, from_first, stop_sorting);
        DSSORT(t.table, t.pair, from_last, stop_sorting);
        int count = 0, record = 0, status = 0;
        // The comma makes the record first and then tests the status, so count grows just for
        // records that were really made.
        for (; DSRECN(t.table, record, status), status == 0; ++count) {
            DSXIAC2(JPUT, t.table, record, t.pair, {count, -count}, 2, 2, t.name, std::to_string(10000 - count), 5,
                    JNONE, "", 0);
            if (reopened && count == 300) database.reopen();
        }
        EXPECT_EQ(status, -9);
        if (reopened) database.reopen();
        DSSORT(t.table, t.name, JNONE, sort_and_keep);
        DSSORT(t.table, t.pair, from_first, sort_and_keep);
        DSSORT(t.table, t.pair, from_last, sort_and_keep);
        database.reopen();
        EXPECT_GT(count, 600);
        // Names count down from 10000, and as text 10000 comes before any that starts with 9. The
        // lowest of the others, which is the newest, is therefore second.
        EXPECT_EQ(t.find(std::to_string(10000 - count + 1)).first, 2); // behind "10000"
        EXPECT_EQ(t.at(1, t.pair, from_first), t.at(count, t.pair, from_last));
        expect_sound_blocks(directory());
    }
}

// Other versions keep a level that is no longer needed.
TEST(Keys, AnIndexMayHaveALevelTooMany) {
    // Puts a further block above each root by hand, with its first entry leading to the old root,
    // and expects searches and later growth to work as before.
    TestDatabase database(3);
    const Named t(3);
    for (int i = 0; i < 5; ++i) t.make(std::string(1, static_cast<char>('A' + i)), i, -i);
    Directory& directory = quav::directory();
    int status = -1;
    DSSAVE(status);
    for (const int field : {t.name, t.pair}) {
        const int index = directory.field(field).key_table;
        TableState& state = directory.state(index);
        // Both directions share the level count, so it is raised once for the index, while each
        // existing root gets its own block above. The text key has no reverse root and is skipped
        // there.
        ++state.levels;
        for (std::int32_t* const root : {&state.forward_root, &state.reverse_root}) {
            if (*root == -1) continue;
            int above = 0;
            const std::span<std::int32_t> block = new_block(directory, index, 9, above, status);
            std::ranges::fill(block.subspan(header_words, 3), 0);
            block[header_words] = *root;
            *root = above;
        }
    }
    // Drops the orders held in memory, so that what follows has to come from the altered blocks.
    directory.key_orders.reset();
    database.reopen();
    EXPECT_EQ(t.find("C").first, 3);
    EXPECT_EQ(t.at(1, t.pair, from_first), t.find("A").second);
    for (int i = 5; i < 12; ++i) t.make(std::string(1, static_cast<char>('A' + i)), i, -i);
    database.reopen();
    EXPECT_EQ(t.find("L").first, 12);
    EXPECT_EQ(t.at(1, t.pair, from_last), t.find("L").second);
    expect_sound_blocks(quav::directory());
}

TEST(Keys, ADamagedIndexStopsTheRun) {
    using Damage = void (*)(TableState&, std::span<std::int32_t> root_entries);
    // The lambdas capture nothing, so they convert to the plain function type, which also settles
    // their auto parameter. Each spoils one thing in the root block or the state of the index.
    const std::pair<const char*, Damage> cases[] = {
        {"far away", [](TableState&, auto entries) { entries[0] = 1 << 30; }},
        {"none", [](TableState&, auto entries) { entries[0] = -1; }},
        {"unused", [](TableState&, auto entries) { entries[0] = 8 * 4096 * 3 + 1; }},
        {"twice", [](TableState&, auto entries) { entries[1] = entries[0]; }},
        {"no levels", [](TableState& state, auto) { state.levels = 0; }},
        {"no root", [](TableState& state, auto) { state.forward_root = -1; }},
    };
    for (const auto& [name, damage] : cases) {
        TestDatabase database(3);
        const Named t(3);
        for (int i = 0; i < 10; ++i) t.make(std::string(1, static_cast<char>('A' + i)));
        int status = -1;
        DSSAVE(status);
        TableState& state = directory().state(directory().field(t.name).key_table);
        const int root = state.forward_root;
        // catalogue_is_sound accepts a level count of 0 and a root of -1, and it does not look
        // into the entries. These cases depend on the checks made when the index is read.
        damage(state, directory().block(root).subspan(header_words));
        directory().changed(root);
        database.reopen();
        EXPECT_NE(database.stop_message([&] { t.find("C"); }).find("FATAL"), std::string::npos) << name;
    }
}

TEST(Keys, RandomWorkAgreesWithAPlainModel) {
    TestDatabase database(3, 130 * page_words); // less than the work needs
    RandomWork work(20260305);
    work.define();
    // The limits let the table grow twice and then shrink, so that keys are both built up and
    // taken down. Checking before and after reopening tells a wrong order in memory from one that
    // was stored wrongly.
    for (const int most_records : {300, 2000, 40, 1}) {
        work.work(4000, most_records);
        work.check();
        expect_sound_blocks(directory());
        database.reopen();
        work.check();
        if (HasFatalFailure()) return;
    }
}
