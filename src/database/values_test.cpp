/*
 * These tests run the list routines on one BCM record in a new database for each test. The fixture
 * makes the record and wraps the integer calls; the tests then compare the values fetched, the
 * number of VAR records left and the last message. Lists of 12000 values are used so that they
 * span three blocks.
 */
#include "database/values.h"

#include "database/records.h"
#include "database/testing.h"

#include <array>
#include <numeric>
#include <string>
#include <vector>

namespace quav {
namespace {

using testing::field;
using testing::NamedDatabase;
using testing::table;

class Values : public ::testing::Test {
protected:
    // The members below are initialized before this body runs, so the database is open and the
    // table number known.
    Values() {
        int ISTAT = 0;
        DENREC(BCM, IAREC, ISTAT);
        EXPECT_EQ(ISTAT, 0);
    }

    std::vector<int> fetch(int IPOS, int N) const {
        // Room for more than any list here; -7 would show up if the returned count went beyond the
        // values written.
        std::vector<int> values(20000, -7);
        DEDYIA(JGET, BCM, IAREC, INTS, IPOS, N, values);
        // JGET has replaced N by the number of values found, so the unused rest is cut off.
        values.resize(static_cast<std::size_t>(std::max(N, 0)));
        return values;
    }
    void store(int MODE, int IPOS, const std::vector<int>& values) const {
        DEDYIA(MODE, BCM, IAREC, INTS, IPOS, static_cast<int>(values.size()), values);
    }
    // Counts the records of VAR for the whole database, which are those of one list as long as no
    // other list is filled.
    static int blocks() {
        int count = 0;
        DSNREC(table("VAR"), count);
        return count;
    }
    /// The last message line, without what stands before its text.
    std::string last_message() const {
        const std::string all = database.messages();
        const std::size_t end = all.find_last_not_of("\n ") + 1;
        // Without an earlier line break rfind gives npos, and adding 1 wraps it to 0, the start of
        // the text.
        const std::size_t begin = all.rfind('\n', end - 1) + 1;
        return all.substr(all.find_first_not_of(" *", begin), end - all.find_first_not_of(" *", begin));
    }

    // Must stay before the two numbers below, which are looked up in it when they are initialized.
    const NamedDatabase database;
    const int BCM = table("BCM");
    const int INTS = field("BCM.INTS");
    int IAREC = 0;
};

TEST_F(Values, AreStoredFetchedAndReplacedAcrossBlocks) {
    EXPECT_EQ(fetch(0, 0), std::vector<int>());
    std::vector<int> all(12000);
    std::iota(all.begin(), all.end(), 1);
    store(JPUT, 1, all);
    EXPECT_EQ(blocks(), 3);
    EXPECT_EQ(fetch(0, 0), all);
    EXPECT_EQ(fetch(1, 15000), all);
    // Takes two values from the end of the first block and one from the second.
    EXPECT_EQ(fetch(4999, 3), (std::vector{4999, 5000, 5001}));
    EXPECT_EQ(fetch(11999, 0), (std::vector{11999, 12000}));
    EXPECT_EQ(fetch(12001, 0), std::vector<int>());

    store(JPUT, 4999, {-1, -2, -3});
    std::copy_n(std::array{-1, -2, -3}.begin(), 3, all.begin() + 4998);
    // Appending pays no heed to IPOS, so 0 will do.
    store(JAPPND, 0, {5});
    all.push_back(5);
    EXPECT_EQ(fetch(0, 0), all);
    int count = 0;
    DEDYNV(BCM, IAREC, INTS, count);
    EXPECT_EQ(count, 12001);

    EXPECT_EQ(database.messages(), "");
    // Position 12000 of 12001 leaves two values, fewer than the five asked for, which is told.
    EXPECT_EQ(fetch(12000, 5), (std::vector{12000, 5})) << "no more than there are";
    EXPECT_EQ(last_message(), "ERROR: REQUESTED LENGTH OF DATA IS TOO BIG");
    store(JPUT, 12001, {8, 9});
    EXPECT_EQ(last_message(), "ERROR: JPUT, Storing beyond the allocated area");
    EXPECT_EQ(fetch(0, 0), all);

    store(JREPL, 0, {1, 2, 3, 4});
    EXPECT_EQ(fetch(0, 0), (std::vector{1, 2, 3, 4}));
    EXPECT_EQ(blocks(), 1);
    // The list's record in VAR must go with its owner.
    DEDREC(BCM, IAREC);
    EXPECT_EQ(blocks(), 0);
}

TEST_F(Values, OfAnotherKindAreRefusedAndStay) {
    const int REALS = field("BCM.REALS");
    std::vector<float> reals{1.5f, -2.5f};
    DEDYAR(JPUT, BCM, IAREC, REALS, 1, 2, reals);
    // A replacement is the hardest case: if the kind were checked too late, the reals would be
    // deleted already.
    DEDYIA(JREPL, BCM, IAREC, REALS, 1, 1, 7);
    EXPECT_EQ(last_message(), "ERROR: DEDYIA can only access integer fields");
    std::vector<float> found(5);
    int N = 0;
    DEDYAR(JGET, BCM, IAREC, REALS, 0, N, found);
    found.resize(static_cast<std::size_t>(N));
    EXPECT_EQ(found, reals);
    // The integer list is still empty, so the rule for the first position applies, not the one for
    // the end.
    store(JPUT, 2, {1});
    EXPECT_EQ(last_message(), "ERROR: JPUT, Creating a new record with wrong IPOS");
}

TEST_F(Values, TextsKeepTheLengthTheyWereStoredWith) {
    const int TEXTS = field("BCM.TEXTS");
    const std::array<Text<8>, 3> stored{"one", "two", "three"};
    DEDYAC(JPUT, BCM, IAREC, TEXTS, 1, 3, stored);
    // A shorter text is allowed, and blanks must replace the rest of the old one.
    DEDYAC(JPUT, BCM, IAREC, TEXTS, 2, 1, std::array<Text<4>, 1>{"2"});

    // The dashes show which characters and texts a fetch leaves alone.
    std::array<Text<10>, 3> texts{"----------", "----------", "----------"};
    int N = 0;
    DEDYAC(JGET, BCM, IAREC, TEXTS, 2, N, texts);
    EXPECT_EQ(N, 2);
    EXPECT_EQ(texts[0].view(), "2       --");
    EXPECT_EQ(texts[1].view(), "three   --");
    EXPECT_EQ(texts[2].view(), "----------");
    EXPECT_EQ(database.messages(), "");

    std::array<Text<4>, 3> narrow;
    const auto get = [&] { DEDYAC(JGET, BCM, IAREC, TEXTS, 1, 3, narrow); };
    const auto put_wide = [&] { DEDYAC(JPUT, BCM, IAREC, TEXTS, 1, 3, texts); };
    // Three texts from position 2 would need four in the list.
    const auto put_beyond = [&] { DEDYAC(JPUT, BCM, IAREC, TEXTS, 2, 3, stored); };
    const auto put_none = [&] { DEDYAC(JPUT, BCM, IAREC, TEXTS, 1, 0, stored); };
    get();
    EXPECT_EQ(last_message(), "ERROR: JGET, An entry in the array is too short");
    put_wide();
    EXPECT_EQ(last_message(), "ERROR: JPUT, An entry in the array has wrong length");
    put_beyond();
    EXPECT_EQ(last_message(), "ERROR: JPUT, Storing beyond the allocated area");
    put_none();
    EXPECT_EQ(last_message(), "ERROR: JPUT, N is ZERO");
}

TEST_F(Values, OfADamagedListEndTheList) {
    store(JPUT, 1, std::vector<int>(12000, 3));
    // The second block leads back to the first.
    const int VAR = table("VAR");
    int first = -1;
    // Starting from -1 this gives the first record of VAR, and the next call the one after it.
    DSADAD(VAR, next_record, first);
    int second = first;
    DSADAD(VAR, next_record, second);
    DSXI(JPUT, VAR, second, field("VAR.POINT"), first);
    // The walk goes first, second, first again, and stops when it has its 12000 values.
    EXPECT_EQ(fetch(0, 0).size(), 12000u);
    // This is not the start of a record, so the list ends after two blocks of 5000.
    DSXI(JPUT, VAR, second, field("VAR.POINT"), second + 8);
    EXPECT_EQ(fetch(0, 0).size(), 10000u);
    EXPECT_EQ(last_message(), "ERROR: REQUESTED LENGTH OF DATA IS TOO BIG");
    DEDYRL(BCM, IAREC, INTS);
    // The third block can no longer be reached through the chain, so it outlives the list.
    EXPECT_EQ(blocks(), 1) << "the lost one";
    EXPECT_EQ(fetch(0, 0), std::vector<int>());
}

} // namespace
} // namespace quav
