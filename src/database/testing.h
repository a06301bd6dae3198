#pragma once
#include "database/directories.h"
#include "database/file.h"
#include "database/names.h"
#include "database/pool.h"
#include "database/sets.h"
#include "database/tables.h"
#include "database/values.h"
#include "platform/testing.h"
#include "services/output/messages.h"
#include "services/system/files.h"
#include "services/system/units.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <cstdlib>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

namespace quav::testing {

/// A database in a folder of the test's own: the file "T.MOD" on unit 9, with one directory. Messages go to a file.
class TestDatabase {
public:
    /// @param pool_words  0 for the default
    explicit TestDatabase(int level = 5, int pool_words = 0, int MXTAB = 96, int MXFLD = 288, int MSDIR = 1 << 22)
        : level_(level), pool_words_(pool_words) {
        int ISTAT = -1;
        FILOPN(message_unit, "", "messages", ".txt", "NEW", "FORMATTED", ISTAT);
        MESSAG(message_unit, 5, 2);
        start();
        DSDBFO(9, new_file, "T.MOD", 1, ISTAT);
        EXPECT_EQ(ISTAT, 0);
        DSDIRO(9, 1, 55, 0, 51, "TEST", MXTAB, MXFLD, MSDIR, ISTAT);
        EXPECT_EQ(ISTAT, 0);
    }
    ~TestDatabase() {
        start();
        close_unit(message_unit);
    }

    /// Saves and closes the database.
    static void close() {
        int ISTAT = -1;
        DSDBFS(0, 0, ISTAT);
        EXPECT_EQ(ISTAT, 0);
    }
    /// Opens the file and its directory as the next run would; the first status that is not 0.
    int open() const {
        start();
        int ISTAT = -1;
        int directories = 0;
        DSDBFO(9, old_file, "T.MOD", directories, ISTAT);
        if (ISTAT == 0) DSDIRO(9, 1, 56, 0, 51, "", 0, 0, 0, ISTAT);
        return ISTAT;
    }
    void reopen() const {
        close();
        EXPECT_EQ(open(), 0);
    }

    /// All messages so far.
    static std::string messages() {
        flush_unit(message_unit);
        return content("messages.txt");
    }
    /// The messages since the last call.
    std::string told() {
        const std::string all = messages();
        return all.substr(std::exchange(told_, all.size()));
    }
    /// What is told when something stops the run.
    template <typename Action>
    std::string stop_message(Action action) {
        told();
        const auto run = [&] {
            on_exit([](int status, void*) { _exit(status); }, nullptr); // without a search for leaks, which takes long
            action();
        };
        EXPECT_EXIT(run(), ::testing::ExitedWithCode(1), "");
        return told();
    }

private:
    static constexpr int message_unit = 20;

    /// Lets go of whatever is open without saving it.
    void start() const { DSINIT(1, 4, 4, 8, level_, 7, 8, pool_words_); }

    TemporaryFolder folder_;
    int level_;
    int pool_words_;
    std::size_t told_ = 0;
};

/// A database as the application starts one, with a table of its own that has a key and lists.
class NamedDatabase : public TestDatabase {
public:
    explicit NamedDatabase(int level = 5) : TestDatabase(level) {
        int ISTAT = -1;
        DEDIDT(ISTAT);
        DEDYDT(ISTAT);
        DMDEFT("INIT");
        D1BDEF("INIT");
        DEDADM(ISTAT);
        int IDTAB = 0;
        DSTAB(IDTAB, "BCM", table_cleared, "Models");
        int IDFLD = 0;
        DSFLD(IDFLD, "BCM.NAME", kind::text_key, 0, 100, JNONE, 12, "Name");
        DSFLD(IDFLD = 0, "BCM.NUM", kind::integer, JNONE, JNONE, JNONE, JNONE, "Number");
        DEFDYN(IDFLD, "BCM.INTS", kind::integer_dynamic, "Integers");
        DEFDYN(IDFLD, "BCM.REALS", kind::real_dynamic, "Reals");
        DEFDYN(IDFLD, "BCM.TEXTS", kind::text_dynamic, "Texts");
        DSDIRU(9, 1, 0, "", ISTAT);
        EXPECT_EQ(ISTAT, 0);
        DEDCID(ISTAT);
        EXPECT_EQ(ISTAT, 0);
    }
    void restart() const {
        reopen();
        int ISTAT = -1;
        DEGIDT(ISTAT);
        EXPECT_EQ(ISTAT, 0);
        DMDEFT("RESTART");
        D1BDEF("RESTART");
    }
};

/// Walks through all words of a directory: every block must be what its header says, no two free ones may touch in a
/// page, and the counts of the tables and of the free space must agree with what is there.
inline void expect_sound_blocks(Directory& directory) {
    const DirectoryControl& control = directory.control();
    std::vector<int> records(static_cast<std::size_t>(control.max_tables) + 1, 0);
    std::vector<int> words = records;
    int free_blocks = 0;
    int free_words = 0;
    bool free_before = false;
    for (int i = 0; i < control.next_word;) {
        const std::int32_t* const block = directory.word(static_cast<std::uint32_t>(i));
        const int address = block[own_address];
        const int size = block[block_size];
        const bool is_free = address < 0;
        ASSERT_EQ(word_of(std::abs(address)), static_cast<std::uint32_t>(i));
        ASSERT_EQ(size % 2, 0);
        ASSERT_GE(size, 6);
        if (size > page_words)
            ASSERT_TRUE(i % page_words == 0 && size % page_words == 0);
        else
            ASSERT_LE(i % page_words + size, page_words);
        ASSERT_EQ(block[size - 1], address);
        ASSERT_FALSE(is_free && free_before && i % page_words != 0) << "free blocks touch at " << i;
        if (is_free) {
            ++free_blocks;
            free_words += size;
            ASSERT_EQ(directory.word(word_of(block[next_block]))[previous_block], -address);
        } else {
            const auto table = static_cast<std::size_t>(block[block_table]);
            ASSERT_LT(table, records.size());
            ++records[table];
            words[table] += size;
        }
        free_before = is_free && size <= page_words;
        i += size;
    }
    EXPECT_EQ(control.free_blocks, free_blocks);
    EXPECT_EQ(control.free_words, free_words);
    for (int i = 1; i <= control.max_tables; ++i) {
        EXPECT_EQ(directory.state(i).records, records[static_cast<std::size_t>(i)]) << "table " << i;
        EXPECT_EQ(directory.state(i).words, words[static_cast<std::size_t>(i)]) << "table " << i;
    }
}

/// Table, field and kind of a name.
inline std::tuple<int, int, int> numbers_of(TextIn name) {
    int IDTAB = 0, IDFLD = 0, IDDYN = 0, ISTAT = 0;
    DENMID(name, IDTAB, IDFLD, IDDYN, ISTAT);
    return ISTAT == 0 ? std::tuple(IDTAB, IDFLD, IDDYN) : std::tuple(-99, -99, -99);
}
inline int table(TextIn name) {
    return std::get<0>(numbers_of(name));
}
inline int field(TextIn name) {
    return std::get<1>(numbers_of(name));
}

} // namespace quav::testing
