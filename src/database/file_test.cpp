/*
 * Tests database files down to the words on the disk: their layout, which damaged files are
 * refused, how much a save writes, and what is left after a failure. Most tests fill a
 * TestDatabase through Numbers, then read or overwrite T.MOD with words_of_file and write_words
 * and open it again. Disk listens to the writes and syncs through watch_disk, can let one of them
 * fail, and rebuilds the files that a cut could leave. DatabaseSave opens each of these and
 * compares its content with the states it noted while saving.
 */
#include "database/file.h"

#include "database/fields.h"
#include "database/records.h"
#include "database/storage.h"
#include "database/tables.h"
#include "database/testing.h"
#include "services/system/iostatus.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <vector>

namespace quav {
namespace {

using testing::content;
using testing::TestDatabase;
using testing::write_file;

using FileWords = std::vector<std::int32_t>;

FileWords words_of_file() {
    const std::string bytes = content("T.MOD");
    // Bytes past the last full word are dropped by the division.
    FileWords words(bytes.size() / 4);
    std::memcpy(words.data(), bytes.data(), words.size() * 4);
    return words;
}

void write_words(const FileWords& words) {
    write_file("T.MOD", {reinterpret_cast<const char*>(words.data()), words.size() * 4});
}

// `first` counts from 1, as the word numbers in the tests do: part(words, 5, 2) gives words[4] and
// words[5]. The range is not checked.
FileWords part(const FileWords& words, int first, int count) {
    const auto begin = words.begin() + first - 1;
    return {begin, begin + count};
}

// The first character goes into the highest byte, so "TEST" becomes 0x54455354. The text must have
// at least four characters.
std::int32_t packed(const char* text) {
    return text[0] << 24 | text[1] << 16 | text[2] << 8 | text[3];
}

/// A table with a number in each record, and one whose records are lists of numbers.
struct Numbers {
    int NUM = 0;
    int VAL = 0;
    int LST = 0;
    int ALL = 0;

    // Needs an open directory. The numbers that DSTAB and DSFLD hand out are used again after the
    // database is reopened, so one object serves a whole test.
    Numbers() {
        DSTAB(NUM, "NUM", 21, "numbers");
        DSFLD(VAL, "NUM.VAL", 101, JNONE, JNONE, JNONE, JNONE, "value");
        DSTAB(LST, "LST", 21, "lists");
        DSFLD(ALL, "LST.ALL", 103, JNONE, JNONE, JNONE, JNONE, "values");
    }
    int add(int value) const {
        int IAREC = 0;
        int ISTAT = 0;
        DSRECN(NUM, IAREC, ISTAT);
        DSXI(JPUT, NUM, IAREC, VAL, value);
        return IAREC;
    }
    /// A list of two pages.
    void add_list(int value) const {
        // More than the 4096 words of a page, so that a list always runs over into a second one.
        constexpr int length = 4500;
        int IAREC = 0;
        int ISTAT = 0;
        DSRECV(LST, 1, std::vector{length}, std::vector{ALL}, IAREC, ISTAT);
        set_list(IAREC, length, value);
    }
    void set_list(int IAREC, int length, int value) const {
        std::vector<int> values(static_cast<std::size_t>(length), value);
        DSXIA(JPUT, LST, IAREC, ALL, values, length, length);
    }
    // -1 asks for the first record, and -1 comes back after the last one, which ends the loops
    // over a table.
    static int next(int IDTAB, int IAREC) {
        DSADAD(IDTAB, next_record, IAREC);
        return IAREC;
    }
    /// Everything that is stored.
    std::vector<int> all() const {
        // Puts the numbers first and then the values of each list, so that two states of the
        // database can be compared as plain vectors. One number and one full list give 1 + 4500
        // entries.
        std::vector<int> result;
        for (int IAREC = next(NUM, -1); IAREC != -1; IAREC = next(NUM, IAREC)) {
            // Makes room for the value, which DSXI then reads straight into the last element.
            result.push_back(0);
            DSXI(JGET, NUM, IAREC, VAL, result.back());
        }
        for (int IAREC = next(LST, -1); IAREC != -1; IAREC = next(LST, IAREC)) {
            std::vector<int> values(4500);
            int count = 0;
            DSXIA(JGET, LST, IAREC, ALL, values, 4500, count);
            result.insert(result.end(), values.begin(), values.begin() + count);
        }
        return result;
    }
};

TEST(DatabaseFile, HasItsFormatWordByWord) {
    const TestDatabase database(5, 0, 2, 3, 8192);
    FileWords words = words_of_file();
    // Two pages: the header region, and a catalogue of 39 * 2 + 31 * 3 + 30 words with the places of 2 pages.
    ASSERT_EQ(words.size(), 2 * 4096u);
    // Words 5 and 6 count openings and closings, here one and none. Words 11 to 16 are the six
    // numbers of the format that check_header compares.
    EXPECT_EQ(part(words, 1, 28), (FileWords{-13579, 941101, 28, 23, 1,  0,  4096, 0,  0,  0,  4, 4, 8, 2,
                                             3,      4096,   30, 16, 72, 29, 16,   72, 31, 10, 5, 1, 1, 2}));
    // Word 29 is the page of the catalogue, counted from 1, and word 30 its length without the
    // places of pages: 78 + 93 + 30 = 201.
    EXPECT_EQ(part(words, 29, 5), (FileWords{2, 201, 8192, packed("TEST"), packed("    ")}));
    EXPECT_EQ(part(words, 4097, 10), (FileWords{2, 3, 0, 0, 0, -1, 0, 0, 0, 0}));
    EXPECT_EQ(part(words, 4097 + 15, 15), FileWords(15, packed("    "))) << "stamps of what has not happened";
    // The places of the two pages follow the 201 words; neither page has been written yet.
    EXPECT_EQ(part(words, 4097 + 201, 2), FileWords(2, -2147483647));
    Text<18> created;
    TXUNPK(created, part(words, 4097 + 10, 5), 5);
    // Only the separators are compared, as the time itself differs from run to run.
    EXPECT_EQ(created.str().substr(2, 1) + created.str().substr(6, 1), "--") << created.str();
    EXPECT_EQ(created.str().substr(9, 1) + created.str().substr(12, 1), " :") << created.str();

    const Numbers numbers;
    const int first = numbers.add(77);
    const int second = numbers.add(78);
    int ISTAT = -1;
    DSDBFS(9, 1, ISTAT);
    EXPECT_EQ(ISTAT, 0);

    words = words_of_file();
    EXPECT_EQ(part(words, 5, 2), (FileWords{1, 1})) << "opened and closed";
    // Page numbers count from 1, so page 2 starts at word (2 - 1) * 4096 + 1 = 4097. The
    // catalogue's page is read from the header again because the save may have put it elsewhere.
    const int catalogue = (words[28] - 1) * 4096 + 1;
    const int records = (part(words, catalogue + 201, 1)[0] - 1) * 4096 + 1;
    // A record takes eight words here, with its number in the first and the last. The second and
    // third name the records before and after it, with -1 at either end of the chain, and the
    // sixth holds the value.
    EXPECT_EQ(part(words, records, 8), (FileWords{first, -1, second, 1, 8, 77, 0, first}));
    EXPECT_EQ(part(words, records + 8, 8), (FileWords{second, first, -1, 1, 8, 78, 0, second}));
}

TEST(DatabaseFile, HasAHeaderForAllItsDirectories) {
    const TestDatabase database;
    int DBUNI = 10;
    // The header has 28 words and 23 more for each directory: 176 directories take 4076 of the
    // 4096 words of a page, 177 take 4099 and need a second page.
    for (const auto& [directories, pages] : {std::pair(1, 1), {176, 1}, {177, 2}}) {
        int ISTAT = -1;
        DSDBFO(DBUNI++, new_file, "D.MOD", directories, ISTAT);
        EXPECT_EQ(ISTAT, 0);
        EXPECT_EQ(std::filesystem::file_size("D.MOD"), static_cast<std::uintmax_t>(pages) * 16384) << directories;
        // No directory is open in this file, and DSDBFS finds files only through their
        // directories, so the unit is closed directly.
        close_unit(DBUNI - 1);
    }
}

TEST(DatabaseFile, HasOneWriter) {
    const TestDatabase database;
    int ISTAT = 0;
    // The database still holds T.MOD, so both ways of opening it must fail.
    for (const int status : {old_file, new_file}) {
        DSDBFO(10, status, "T.MOD", 1, ISTAT);
        EXPECT_EQ(ISTAT, io_read_only);
        EXPECT_NE(TestDatabase::messages().find("Failed to OPEN DATABASE file"), std::string::npos);
    }
    // A refused new_file must leave the existing file where it is; only the successful one below
    // sets it aside.
    EXPECT_FALSE(std::filesystem::exists("T.MOD.bak"));
    database.reopen();
    TestDatabase::close();
    DSDBFO(10, new_file, "T.MOD", 1, ISTAT);
    EXPECT_EQ(ISTAT, 0);
    EXPECT_TRUE(std::filesystem::exists("T.MOD.bak"));
}

TEST(DatabaseFile, IsOpenedOnlyIfItCanBeRead) {
    const TestDatabase database(5, 0, 2, 3, 8192);
    const Numbers numbers;
    numbers.add(1);
    TestDatabase::close();
    const FileWords whole = words_of_file();
    // Counts from 0 here, so that catalogue + 1 is the first word of the catalogue in the
    // numbering of `word`.
    const int catalogue = (whole[28] - 1) * 4096;
    // Each case spoils one word. Version 870122 and 870123 lie on either side of the limit; words
    // 11 and 16 are the ends of the format and word 17 is the first one after it, which may
    // differ. For the catalogue's page in word 29, 1 is the header's own page and 1000 lies behind
    // the end of the file.
    struct {
        int word; ///< counted from 1
        std::int32_t value;
        int status;
    } const cases[] = {
        {1, 13579, -16},
        {2, 870122, -17},
        {2, 870123, 0},
        {11, 8, -18},
        {16, 2048, -18},
        {17, 99, 0},
        {27, 0, -13},
        {27, 10000000, -13},
        {29, 1, -13},
        {29, 1000, -13},
        {30, 202, -13},
        {31, 8191, -13},
        {31, 1 << 30, -13},
        {catalogue + 1, 3, -13},
        {catalogue + 5, 8193, -13},
        {catalogue + 202, whole[28], -13}, // a page used twice
        {catalogue + 203, 1, -13},         // a page of the header
        {catalogue + 33, -20, -13},        // length of a table's records
    };
    for (const auto& each : cases) {
        // Starts from the undamaged words each time, so that no case carries over into the next.
        FileWords words = whole;
        words[static_cast<std::size_t>(each.word - 1)] = each.value;
        write_words(words);
        EXPECT_EQ(database.open(), each.status) << "word " << each.word << " is " << each.value;
        const int count = static_cast<int>(words.size()) - 5; // all but the number of openings
        // From word 6 to the end, a refused file must be unchanged and an accepted one must not
        // be.
        EXPECT_EQ(part(words_of_file(), 6, count) == part(words, 6, count), each.status != 0) << each.word;
    }
    write_file("T.MOD", "");
    const std::string before = TestDatabase::messages();
    // An empty file has no header to judge; its status is -3 and no message is written.
    EXPECT_EQ(database.open(), -3);
    EXPECT_EQ(TestDatabase::messages(), before);
}

TEST(DatabaseFile, TellsOnceThatARunDidNotCloseIt) {
    const TestDatabase database;
    const std::string warning = "has previously NOT BEEN CLOSED properly";
    EXPECT_EQ(database.open(), 0); // without having closed it
    EXPECT_NE(TestDatabase::messages().find(warning), std::string::npos);
    // Two openings and no closing are on record, which is what the warning goes by.
    EXPECT_EQ(part(words_of_file(), 5, 2), (FileWords{2, 0}));
    TestDatabase::close();
    // Closing brings the second count level with the first instead of adding one, so the next
    // opening finds 2 and 2 and stays silent.
    EXPECT_EQ(part(words_of_file(), 5, 2), (FileWords{2, 2}));
    const std::size_t before = TestDatabase::messages().size();
    EXPECT_EQ(database.open(), 0);
    EXPECT_EQ(TestDatabase::messages().substr(before), "");
}

/// The writes and syncs of a database file, and what the disk may hold after a cut at any moment.
class Disk {
public:
    /// @param forgetful  after a sync that failed, what it was to save is gone; else a write that fails gets there all
    ///                   the same, with those before it
    explicit Disk(bool forgetful) : forgetful_(forgetful), start_(words_of_file()) {
        // An empty span stands for a sync. The index of an event in events_ is the number that
        // fail_at and each_cut use.
        watch_disk([this](std::int64_t word, std::span<const std::int32_t> words) {
            if (events_.size() == fail_at) {
                // Makes the failure happen once, and also shows the test that it has happened.
                fail_at = never;
                if (words.empty() && forgetful_) events_.push_back({lost, {}});
                if (!words.empty() && !forgetful_) {
                    events_.push_back({word, {words.begin(), words.end()}});
                    // A sync is noted right after the failed write, since that write and those
                    // before it are taken to have reached the disk.
                    events_.push_back({0, {}});
                }
                return io_disk_full;
            }
            events_.push_back({word, {words.begin(), words.end()}});
            return 0;
        });
    }
    // The callback holds `this`, so it must be removed before the object goes; for the same reason
    // a Disk cannot be copied.
    ~Disk() { watch_disk({}); }
    Disk(const Disk&) = delete;
    Disk& operator=(const Disk&) = delete;

    static constexpr std::size_t never = SIZE_MAX;
    std::size_t fail_at = never; ///< number of the event that fails, once

    std::size_t events() const { return events_.size(); }
    /// Calls `check` for the file as a cut after event `first` or a later one may leave it: the disk has all writes up
    /// to there, or of those since the last sync only the latest.
    template <typename Check>
    void each_cut(std::size_t first, Check check) const {
        // Stops the recording first, as `check` opens databases and their writes would otherwise
        // be added to events_ during the loop.
        watch_disk({});
        // `safe` is the file as of the last successful sync, and `waiting` holds the writes since
        // then, which may or may not have reached the disk.
        FileWords safe = start_;
        std::vector<const Event*> waiting;
        const auto with = [&](auto begin, auto end) {
            FileWords words = safe;
            for (; begin != end; ++begin) write(words, **begin);
            return words;
        };
        for (std::size_t i = 0; i < events_.size(); ++i) {
            if (events_[i].words.empty()) {
                // A sync makes the waiting writes part of `safe`; after a lost one they are
                // dropped and `safe` stays as it was.
                if (events_[i].word != lost) safe = with(waiting.begin(), waiting.end());
                waiting.clear();
                continue;
            }
            waiting.push_back(&events_[i]);
            // Earlier events are still gone through, because `safe` and `waiting` are built from
            // them.
            if (i < first) continue;
            check(i, with(waiting.begin(), waiting.end()));
            // Writes may reach the disk out of order: after A, B and C without a sync, the file is
            // checked with all three and with C alone. With a single write both would be the same.
            if (waiting.size() > 1) check(i, with(waiting.end() - 1, waiting.end()));
        }
    }

private:
    static constexpr std::int64_t lost = -1; ///< in place of the writes since the last sync

    struct Event {
        std::int64_t word;
        FileWords words;
    };
    static void write(FileWords& file, const Event& event) {
        const auto first = static_cast<std::size_t>(event.word);
        // Writing past the end lengthens the file, and a gap before the write is filled with
        // zeros.
        if (file.size() < first + event.words.size()) file.resize(first + event.words.size());
        std::ranges::copy(event.words, file.begin() + static_cast<std::ptrdiff_t>(first));
    }

    bool forgetful_;
    FileWords start_;
    std::vector<Event> events_;
};

/// Changes, deletes and makes records in single pages and in rows of pages.
void change(const Numbers& numbers, int value) {
    const int IAREC = Numbers::next(numbers.NUM, -1);
    DSXI(JPUT, numbers.NUM, IAREC, numbers.VAL, value);
    // Deletes the record behind the first one 20 times over, so the table needs at least 21. With
    // the 60 added next, each call leaves 40 more numbers.
    for (int i = 0; i < 20; ++i) DSRECD(numbers.NUM, Numbers::next(numbers.NUM, IAREC));
    for (int i = 0; i < 60; ++i) numbers.add(value);
    // One list is deleted, the new first one is overwritten and one is added, so the number of
    // lists stays the same. At least two must exist.
    DSRECD(numbers.LST, Numbers::next(numbers.LST, -1));
    numbers.set_list(Numbers::next(numbers.LST, -1), 4500, value);
    numbers.add_list(value);
}

TEST(DatabaseFile, IsWrittenOnlyWhereItChanged) {
    const TestDatabase database(3, 0, 96, 288, 1 << 28);
    int IDTAB = 0, KEY = 0, VALUE = 0, IAREC = 0, ISTAT = 0;
    DSTAB(IDTAB, "T", table_cleared, "");
    DSFLD(KEY, "T.KEY", kind::integer_key, 0, 100, JNONE, JNONE, "");
    DSFLD(VALUE, "T.VALUE", kind::integer_array, JNONE, JNONE, 20, JNONE, "");
    const auto add = [&](int key) {
        DSRECN(IDTAB, IAREC, ISTAT);
        DSXI(JPUT, IDTAB, IAREC, KEY, key);
    };
    for (int i = 0; i < 20000; ++i) {
        // Even keys leave gaps, so that 20001 can later be put into the middle of the index.
        add(2 * i);
        if (i % 5000 == 0) DSSAVE(ISTAT);
    }
    for (int i = 0; i < 3; ++i) { // until each place for the catalogue has been used
        add(50000 + i);
        DSSAVE(ISTAT);
    }
    std::size_t pages = 0;
    watch_disk([&](std::int64_t, std::span<const std::int32_t> words) {
        // Syncs come with no words and add nothing to the count.
        pages += words.size() / page_words;
        return 0;
    });
    const auto written = [&] {
        pages = 0;
        DSSAVE(ISTAT);
        return pages;
    };
    // Saving without a change must write nothing at all.
    EXPECT_EQ(written(), 0u);
    add(60000);
    EXPECT_LE(written(), 8u);
    add(20001); // half of the index is behind it
    EXPECT_LE(written(), 12u);
    watch_disk({});

    const auto size = std::filesystem::file_size("T.MOD");
    // Every round changes the same record and saves. If replaced pages were not used again, the
    // file would grow by more than the four pages allowed.
    for (int i = 0; i < 50; ++i) {
        DSXIA(JPUT, IDTAB, IAREC, VALUE, i, 1, 1);
        DSSAVE(ISTAT);
    }
    EXPECT_LE(std::filesystem::file_size("T.MOD"), size + 4 * 16384) << "pages are used again";
}

TEST(DatabaseFile, IsNoLargerThanItsContentWhenItIsClosed) {
    const TestDatabase database(3);
    int IDTAB = 0, VALUE = 0, ISTAT = 0;
    DSTAB(IDTAB, "T", table_cleared, "");
    DSFLD(VALUE, "T.VALUE", kind::integer_array, JNONE, JNONE, 100, JNONE, "");
    std::vector<int> records(5000);
    for (int& record : records) DSRECN(IDTAB, record, ISTAT);
    DSSAVE(ISTAT);
    const auto size = [] { return std::filesystem::file_size("T.MOD"); };
    // Size in bytes of the words that the directory has in use, the measure for the file sizes
    // below.
    const auto content = static_cast<std::uintmax_t>(directory().control().next_word) * 4;
    const auto change_and_save = [&] {
        // Touches every record, so that all their pages have to be written anew.
        for (const int record : records) DSXIA(JPUT, IDTAB, record, VALUE, record, 1, 1);
        DSSAVE(ISTAT);
    };
    change_and_save(); // to other pages
    // The pages of the former save and those of the new one are both in the file.
    EXPECT_GT(size(), 2 * content);
    change_and_save(); // to the front again
    database.reopen();
    // Allows 20 pages beyond the content. The loop after it makes sure that no record was lost
    // when the file became shorter.
    EXPECT_LT(size(), content + 20 * 16384);
    for (const int record : records) {
        std::array<int, 1> value{};
        int held = 0;
        DSXIA(JGET, IDTAB, record, VALUE, value, 1, held);
        ASSERT_EQ(value[0], record);
    }
}

TEST(DatabaseFile, IsClosedWithoutMovingWhatIsSaved) {
    const TestDatabase database(3);
    const Numbers numbers;
    int ISTAT = -1;
    for (int n = 1; n <= 30; ++n) {
        SCOPED_TRACE(n);
        numbers.add(n);
        numbers.add_list(n);
        // Rewrites all lists made so far, so that each save has more pages to place than the one
        // before.
        for (int IAREC = -1; (IAREC = Numbers::next(numbers.LST, IAREC)) != -1;) numbers.set_list(IAREC, 4500, n);
        DSSAVE(ISTAT);
        ASSERT_EQ(ISTAT, 0);
        const std::vector<int> saved = numbers.all();
        // Each round adds one number and one list of 4500.
        ASSERT_EQ(saved.size(), 4501u * static_cast<std::size_t>(n));
        database.reopen();
        // This time the database is closed while its pages have not been read into memory, which
        // must not harm them either.
        database.reopen(); // without having read anything
        ASSERT_TRUE(numbers.all() == saved);
    }
}

TEST(DatabaseFile, TellsWhetherAllIsSavedWhenItCannotBeClosed) {
    TestDatabase database;
    const Numbers numbers;
    // Closes everything while `fails` picks the writes that fail by their position and length, and
    // returns the status of DSDBFS.
    const auto close_when = [&](auto fails) {
        watch_disk([=](std::int64_t word, std::span<const std::int32_t> words) {
            return fails(word, words.size()) ? io_disk_full : 0;
        });
        int ISTAT = 0;
        DSDBFS(0, 0, ISTAT);
        watch_disk({});
        return ISTAT;
    };
    numbers.add(1);
    // Only the write of the 28 header words at the start of the file fails, after the records have
    // been saved. So the status is not_closed, and the number is found again.
    EXPECT_EQ(close_when([](std::int64_t word, std::size_t words) { return word == 0 && words == 28; }), not_closed);
    EXPECT_NE(database.told().find("Failed to CLOSE DATABASE file\n" + std::string(25, ' ') + "T.MOD"),
              std::string::npos);
    ASSERT_EQ(database.open(), 0);
    EXPECT_EQ(numbers.all(), std::vector{1});

    numbers.add(2);
    // Here the save itself fails: its own error is returned instead of not_closed, and the file
    // keeps the state before the 2 was added.
    EXPECT_EQ(close_when([](std::int64_t, std::size_t) { return true; }), io_disk_full);
    ASSERT_EQ(database.open(), 0);
    EXPECT_EQ(numbers.all(), std::vector{1});
}

struct SaveCase {
    const char* name;
    int pool_words; ///< 0: as many as it likes
    bool forgetful; ///< see Disk
};
class DatabaseSave : public ::testing::TestWithParam<SaveCase> {};

TEST_P(DatabaseSave, LeavesTheOldStateOrTheNewOneWhereverItIsCut) {
    const auto& [name, pool_words, forgetful] = GetParam();
    const TestDatabase database(3, pool_words, 8, 8, 1 << 20);
    const Numbers numbers;
    // Eight words a record make 8800 words, so the numbers alone spread over three pages.
    for (int i = 0; i < 1100; ++i) numbers.add(i);
    for (int i = 0; i < 3; ++i) numbers.add_list(i);
    int ISTAT = -1;
    DSSAVE(ISTAT);
    ASSERT_EQ(ISTAT, 0);

    // Whichever write or sync of the second save fails, the next one succeeds.
    bool failed = true;
    // Round n lets the n-th event after the first save fail. The loop ends with the first round in
    // which n is past the last event, so that nothing fails.
    for (std::size_t n = 0; failed; ++n) {
        SCOPED_TRACE(n);
        struct State {
            std::vector<int> content;
            // Once this many events have happened the state is surely on the disk. SIZE_MAX marks
            // one whose save has not succeeded.
            std::size_t certain_after; ///< number of events
        };
        std::vector<State> states{{numbers.all(), 0}};
        Disk disk(forgetful);
        const auto change_and_save = [&] {
            // states.size() is 1 to 4 at the calls, so 10 * n plus it gives a value that no other
            // call uses, and the states can be told apart.
            change(numbers, static_cast<int>(10 * n + states.size()));
            // Noted before the save, because a cut during the save may already leave the new
            // state.
            states.push_back({numbers.all(), SIZE_MAX});
            DSSAVE(ISTAT);
            if (ISTAT == 0) states.back().certain_after = disk.events();
        };
        change_and_save();
        const std::size_t failure = disk.events() + n;
        disk.fail_at = failure;
        change_and_save();
        // fail_at goes back to never only when the event to fail was reached.
        failed = disk.fail_at == Disk::never;
        // The failure to replace a page is made good by the save.
        EXPECT_TRUE(pool_words != 0 || ISTAT == (failed ? io_disk_full : 0)) << ISTAT;

        disk.fail_at = Disk::never;
        if (forgetful) DSSAVE(ISTAT); // tried again at once, or after more changes
        for (int i = 0; i < 2; ++i) {
            change_and_save();
            EXPECT_EQ(ISTAT, 0);
        }

        // The checks overwrite T.MOD with cut files; the real one is kept here and put back
        // afterwards as the start of the next round.
        const FileWords now = words_of_file();
        disk.each_cut(failure, [&](std::size_t event, const FileWords& cut) {
            write_words(cut);
            ASSERT_EQ(database.open(), 0);
            const auto found = std::ranges::find(states, numbers.all(), &State::content);
            ASSERT_NE(found, states.end());
            // A cut may show an older state only if no later one was certain by then. With
            // certain_after 40, the older state may still be found after event 39 but not after
            // event 40.
            for (auto later = found + 1; later != states.end(); ++later) ASSERT_GT(later->certain_after, event);
        });
        write_words(now);
        ASSERT_EQ(database.open(), 0);
        ASSERT_EQ(numbers.all(), states.back().content);
    }
    EXPECT_NE(TestDatabase::messages().find("Failed to WRITE to DATABASE file\n" + std::string(25, ' ') + "T.MOD"),
              std::string::npos);
}

// A small pool holds fewer pages than are changed, so that some are written before the save.
INSTANTIATE_TEST_SUITE_P(, DatabaseSave,
                         ::testing::Values(SaveCase{"LargePool", 0, false}, SaveCase{"ForgetfulDisk", 0, true},
                                           SaveCase{"SmallPool", 5 * 4096, false}),
                         [](const auto& its) { return its.param.name; });

} // namespace
} // namespace quav
