/*
 * Tests the paged files, the memory areas, the diagnostics, the parameters and the slots through
 * their public calls. Most file tests build a file item by item or let the library write one, open
 * it by number, and compare what is read with values worked out from the addresses. The library's
 * state is global: the fixture sets it up before each test and closes all files after it. A test
 * that provokes an error clears `IERR` before it goes on with further calls that should succeed.
 */
#include "platform/testing.h"
#include "resultfile/files/catalogue.h"
#include "resultfile/files/parameters.h"
#include "resultfile/pages/accounts.h"
#include "resultfile/pages/cdareas.h"
#include "resultfile/pages/diagnostics.h"
#include "resultfile/pages/directory.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/toolkit.h"
#include "resultfile/pages/values.h"
#include "services/output/pages.h"
#include "services/system/units.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <gtest/gtest.h>
#include <numeric>
#include <vector>

namespace quav {
namespace {

/// A file of 4-byte items, made item by item.
class Items {
public:
    // Adds the header item and the characters, four to an item: "KELDOR  " takes 3 items, so its
    // body begins at item 4.
    void text(const std::string& value) {
        std::array<std::int32_t, 21> items{};
        std::int64_t characters, n;
        TXIT02(value, characters, items, n, 1);
        all.insert(all.end(), items.begin(), items.begin() + n);
    }
    void add(std::initializer_list<std::int32_t> values) { all.insert(all.end(), values); }
    // The items go out in this machine's byte order, 4 bytes each.
    void write(const std::string& name) const {
        testing::write_file(name, std::string(reinterpret_cast<const char*>(all.data()), 4 * all.size()));
    }

    std::vector<std::int32_t> all;
};

class MdFiles : public ::testing::Test {
protected:
    MdFiles() {
        connect_unit(6, "screen", UnitAccess::unknown, UnitForm::text);
        INIPRT();
        start();
    }
    // Sets up three MD-files. It stands apart from the constructor, so that a test can run it
    // again after changing `LENGT`.
    static void start() {
        SETRIN(true);
        int slots = 99, error;
        VQFTOL(6, -1, slots, std::array{11, 12}, 3, std::array{10, 13, 14}, error);
        EXPECT_EQ(error, 0);
    }
    // Runs before `folder_` is destroyed, so the files are closed while their folder is still
    // there. `IERR` is cleared before closing, to drop what the test left, and after it, to drop
    // what closing reports.
    ~MdFiles() override {
        library.LENGT = 1000000;
        library.IERR = 0;
        MACL02(0);
        library.IERR = 0;
    }

    // Closes whatever has the number first, so a second `open` also brings the earlier file's
    // changed pages to disk. `IERR` is cleared in between; afterwards it tells of the opening
    // alone. The result is the status word that `MAOP02` leaves.
    std::string open(std::int64_t file, const std::string& file_name, const std::string& how) {
        MACL02(file); // the scratch file that it is at first
        library.IERR = 0;
        std::int64_t sector = 1;
        Text<512> name = file_name;
        Text<7> status = how;
        MAOP02(file, sector, 10, name, status);
        return status.str();
    }

    testing::TemporaryFolder folder_;
};

/// A file of 20 pages whose items behind the directory hold their own address.
Items numbered_file(int precision) {
    // 20 pages of 1024 words, thus 40960 items.
    constexpr int words = 20 * 1024;
    Items items;
    items.text("KELDOR  ");
    // The older form gives the last item address in body item 2, the longer one the last word in
    // items 5 and 6.
    if (precision == 1)
        items.add({3, 2 * words, 1});
    else
        items.add({7, 0, 1, 2, words, 0, 0});
    items.text("FILENAME");
    items.add({2, 0});
    // Serves both precisions: item 3 alone is 5001, and with item 4 as its upper half it is 5001
    // too.
    items.text("IEXT    ");
    items.add({4, 0, 5001, 0});
    while (items.all.size() < 2 * words) items.add({static_cast<std::int32_t>(items.all.size() + 1)});
    Items further;
    further.text("RESULTS ");
    further.add({4, 7, 9000, 0});
    further.text("IEND    ");
    further.add({5, 0, 0, 0, 0});
    // Index 5000 is item address 5001, to which "IEXT" leads. "RESULTS" takes 7 items there, so
    // "IEND" stands at 5008.
    std::copy(further.all.begin(), further.all.end(), items.all.begin() + 5000);
    return items;
}

TEST_F(MdFiles, ReadsItemsWordsAndIntegersAtTheirAddresses) {
    for (const int precision : {1, 2}) {
        numbered_file(precision).write("numbers.VQN");
        ASSERT_EQ(open(1, "numbers.VQN", "READ"), "RESULTS");
        EXPECT_EQ(MDIP02(1), precision);

        // A run over more than one fetch of pages, from the middle of a word.
        std::vector<std::int32_t> run(20000);
        // Even, thus the second half of word 5001.
        std::int64_t at = 10002;
        MARS02(1, at, 20000, run);
        EXPECT_EQ(at, 30002);
        for (std::size_t i = 0; i < run.size(); ++i) ASSERT_EQ(run[i], 10002 + static_cast<int>(i));

        std::array<double, 2> reals;
        // The last two words of the file. Their bytes are compared, as the items mean nothing as
        // reals; bytes 12 to 15 are item 40960.
        at = 20 * 1024 - 1;
        MARD02(1, at, 2, reals);
        std::int32_t last;
        std::memcpy(&last, reinterpret_cast<const std::byte*>(reals.data()) + 12, 4);
        EXPECT_EQ(last, 40960);

        std::array<std::int64_t, 2> integers;
        // The address counts integers of the file's own size. With precision 2 the second one is
        // word 6002, which is items 12003 and 12004, the later one being the upper half.
        at = 6001;
        MARI02(1, at, 2, integers);
        EXPECT_EQ(integers[1], precision == 1 ? 6002 : (std::int64_t{12004} << 32) + 12003);
        EXPECT_EQ(library.IERR, 0);

        // One item is left but two are wanted: the read fails as a whole and the address stays.
        at = 40960;
        MARS02(1, at, 2, run);
        EXPECT_EQ(library.IERR, -3);
        EXPECT_EQ(at, 40960);
        library.IERR = 0;
        MACL02(1);
    }
}

TEST_F(MdFiles, WalksTheDirectoryOverItsJumpsAndNeverInACircle) {
    Items items = numbered_file(1);
    const auto entries = [&] {
        items.write("walk.VQN");
        open(1, "walk.VQN", "READ");
        std::string names;
        for (DirectoryWalk walk(1); walk.next();) names += walk.entry().name.str() + " ";
        EXPECT_EQ(library.IERR, 0);
        MACL02(1);
        return names;
    };
    // "IEXT" is followed but not handed to the caller, so it is not among the names.
    EXPECT_EQ(entries(), "KELDOR FILENAME RESULTS ");
    Items back;
    back.text("IEXT    ");
    back.add({4, 0, 7, 0});
    // Replaces "IEND" at 5008 by a jump to 7, where "FILENAME" stands. The first run reaches from
    // 1 to the "IEXT" at 12, so 7 has been met and the walk ends there with the same names.
    std::copy(back.all.begin(), back.all.end(), items.all.begin() + 5007);
    EXPECT_EQ(entries(), "KELDOR FILENAME RESULTS ");
}

TEST_F(MdFiles, KeepsWhatIsWrittenWithItsAccount) {
    EXPECT_EQ(open(1, "new.VQN", "NEW"), "EMPTY");
    std::int64_t file = 1;
    const std::int64_t first = IAMI03(file, 3000);
    const std::int64_t second = IAMS03(file, 10);
    EXPECT_EQ(first, 1025); // behind the first page
    // 3000 words take three whole pages, so the next area begins at word 4097. `IAMS03` gives an
    // item address: 2 * 4097 - 1 = 8193.
    EXPECT_EQ(second, 2 * (1025 + 3 * 1024) - 1);

    std::vector<std::int64_t> words(3000);
    // Values from 2 to the 40th on fill both halves of a word, so a lost upper half would show.
    std::iota(words.begin(), words.end(), std::int64_t{1} << 40);
    std::int64_t at = first;
    MAWI02(1, at, 3000, words);
    EXPECT_EQ(at, first + 3000);
    at = second + 1; // the second half of a word
    MAWS02(1, at, 2, std::array{7, 8});
    at = first + 10;
    // Overwrites the words with index 10 to 1509; the checks below look at both edges.
    MDCI02(1, at, 1500, -5);
    MACL02(1);
    ASSERT_EQ(library.IERR, 0);

    // "READ" comes first, because "OLD" takes room and writes.
    for (const char* status : {"READ", "OLD"}) {
        EXPECT_EQ(open(1, "new.VQN", status), status);
        std::vector<std::int64_t> read(3000);
        at = first;
        MARI02(1, at, 3000, read);
        EXPECT_EQ(read[9], words[9]);
        EXPECT_EQ(read[10], -5);
        EXPECT_EQ(read[1509], -5);
        EXPECT_EQ(read[1510], words[1510]);
        std::array<std::int32_t, 4> items;
        at = second;
        MARS02(1, at, 4, items);
        // 7 and 8 went to items 8194 and 8195, across a word boundary; the outer halves of both
        // words must stay 0.
        EXPECT_EQ(items, (std::array{0, 7, 8, 0}));
        EXPECT_EQ(library.IERR, 0);

        // The account goes on behind what was handed out before; a file that is only read takes nothing.
        const bool only_read = std::string(status) == "READ";
        // The area of 10 items took a page of its own after the three, so the next one begins at
        // 1025 + 4 * 1024 = 5121.
        EXPECT_EQ(IAMI03(file, 1), only_read ? 0 : 1025 + 4 * 1024);
        EXPECT_EQ(library.IERR, only_read ? -319 : 0);
        library.IERR = 0;
        at = first;
        MAWI02(1, at, 1, words);
        EXPECT_EQ(library.IERR, only_read ? -4 : 0);
        library.IERR = 0;
        MACL02(1);
    }
    // Opening the name as "NEW" again must not destroy the old file: it can still be read with
    // ".bak" added.
    EXPECT_EQ(open(1, "new.VQN", "NEW"), "EMPTY");
    EXPECT_EQ(open(2, "new.VQN.bak", "READ"), "READ");
}

// The number 1 passes from a file with an account to one without. The first one's account must not
// serve the second, where its room would lie over existing data.
TEST_F(MdFiles, HandsOutNoRoomByTheAccountOfAnotherFile) {
    open(1, "new.VQN", "NEW");
    std::int64_t file = 1;
    EXPECT_EQ(IAMI03(file, 10), 1025);
    numbered_file(2).write("numbers.VQN"); // without an account
    ASSERT_EQ(open(1, "numbers.VQN", "OLD"), "RESULTS");
    EXPECT_EQ(IAMI03(file, 10), 0);
    EXPECT_EQ(library.IERR, -3);
}

TEST_F(MdFiles, KeepsTheEndOfAFileOpenedWithoutItsDirectory) {
    numbered_file(2).write("numbers.VQN");
    // "ANY" leaves the directory unread, so the end must not be taken from what is written here:
    // item 40000, far behind item 2001, has to survive the closing.
    ASSERT_EQ(open(1, "numbers.VQN", "ANY"), "ANY");
    std::int64_t at = 2001;
    MAWS02(1, at, 1, std::array{7});
    ASSERT_EQ(open(1, "numbers.VQN", "READ"), "RESULTS");
    std::array<std::int32_t, 2> items;
    at = 40000;
    MARS02(1, at, 1, items);
    EXPECT_EQ(items[0], 40000);
    at = 2001;
    MARS02(1, at, 2, items);
    // Only one half of the word was written; the other keeps its own address as value.
    EXPECT_EQ(items, (std::array{7, 2002}));
}

TEST_F(MdFiles, FindsWhatLiesFarBehind4Gigabytes) {
    open(1, "far.VQN", "NEW");
    // Word 5368709120 does not fit in 32 bits, and its byte address is near 40 GiB.
    constexpr std::int64_t far = std::int64_t{5} << 30; // words
    std::int64_t at = far;
    MAWI02(1, at, 1, std::array<std::int64_t, 1>{7});
    open(1, "far.VQN", "OLD");
    // The last word in use must come back from the file in full length.
    EXPECT_EQ(md_file(1)->MRC, far);
    std::array<std::int64_t, 1> word{};
    at = far;
    MARI02(1, at, 1, word);
    EXPECT_EQ(word[0], 7);
}

TEST_F(MdFiles, NeedsLittleMemoryForLargeFiles) {
    library.LENGT = 4 * 8 * 1024; // four blocks of pages, for a file of fifteen
    // The new `LENGT` takes effect only when the library is set up again.
    start();
    open(1, "new.VQN", "NEW");
    constexpr std::int64_t words = 120 * 1024;
    // 7919 has no common factor with 121856, so the 5000 addresses are all different and no value
    // overwrites another. They lie between 1025 and 122880, the end of page 120, and jump about so
    // that pages must leave memory and come back.
    const auto scattered = [](std::int64_t n) { return 1025 + n * 7919 % (words - 1024); };
    for (std::int64_t n = 0; n < 5000; ++n) {
        std::int64_t at = scattered(n);
        MAWI02(1, at, 1, std::array{n});
    }
    open(1, "new.VQN", "READ");
    for (std::int64_t n = 0; n < 5000; ++n) {
        std::int64_t at = scattered(n);
        std::array<std::int64_t, 1> word{};
        MARI02(1, at, 1, word);
        ASSERT_EQ(word[0], n);
    }
}

TEST_F(MdFiles, JoinsAreasGivenBack) {
    open(1, "new.VQN", "NEW");
    std::int64_t file = 1;
    // 1000 words take a whole page, so area n begins n pages behind word 1025.
    const auto area = [](int n) { return 1025 + std::int64_t{1024} * n; };
    for (int n = 0; n < 6; ++n) ASSERT_EQ(IAMI03(file, 1000), area(n));
    // 1 and 3 are apart until 2 fills the gap; then the three must be one free area.
    for (const int n : {1, 3, 2}) {
        REMI03(1, area(n), 1000);
        ASSERT_EQ(library.IERR, 0);
    }
    REMI03(1, area(2), 1000);
    EXPECT_EQ(library.IERR, 1); // it is free already
    // No area begins at this address.
    REMI03(1, area(2) + 1, 1000);
    EXPECT_EQ(library.IERR, -2);
    library.IERR = 0;
    // Fits only if the three pages were joined; the next request must then go behind all six.
    EXPECT_EQ(IAMI03(file, 3 * 1024), area(1));
    EXPECT_EQ(IAMI03(file, 1), area(6));
    // A size of 1 word gives back the whole page, as sizes are rounded up to pages.
    for (const int n : {6, 5, 0}) REMI03(1, area(n), 1);
    // 1025 words need two pages. Area 0 is a single free page, while 5 and 6 have been joined.
    EXPECT_EQ(IAMI03(file, 1025), area(5)); // area 0 is too small
    EXPECT_EQ(IAMI03(file, 1024), area(0));
}

TEST_F(MdFiles, GoesOnInAnotherFileBesideIt) {
    // The first file holds items 1 to 20480; what follows lies in the second one, behind its first page.
    Items first = numbered_file(1);
    first.all.resize(20480);
    // Body item 2 of "KELDOR": the last item address is now 20480.
    first.all[4] = 20480;
    Items extend;
    extend.text("EXTEND  ");
    // V is 11: these 5 items and 6 for the name, a header and 19 characters. The room of 10240
    // words is the 20480 items that the first file keeps.
    extend.add({11, 10240, 0, 0, 0});
    extend.text("/elsewhere/more.VQN");
    extend.text("IEND    ");
    extend.add({1});
    // Index 6 is item 7, right behind "KELDOR" with its 3 + 3 items, so "EXTEND" takes the place
    // of "FILENAME".
    std::copy(extend.all.begin(), extend.all.end(), first.all.begin() + 6);
    first.write("first.VQN");
    numbered_file(1).write("more.VQN");

    // Number 2 must be free for the extension.
    MACL02(2);
    EXPECT_EQ(open(1, "first.VQN", "READ"), "READ");
    EXPECT_EQ(library.IERR, -7); // nobody has allowed it
    library.IERR = 0;
    allow_extension(1, 2, 11);
    EXPECT_EQ(open(1, "first.VQN", "READ"), "RESULTS");
    std::array<std::int32_t, 4> run;
    std::int64_t at = 20479;
    MARS02(1, at, 4, run);
    // Item 20481 is the first one behind the second file's first page of 2048 items, hence 2049
    // there.
    EXPECT_EQ(run, (std::array{20479, 20480, 2049, 2050}));
    MACL02(1);
    EXPECT_FALSE(md_file(2)->is_open());
}

TEST_F(MdFiles, MovesWholeSectorsOfFilesWithoutADirectory) {
    MACL02(2);
    // Negative, for direct transfers in sectors of 64 words without a directory.
    std::int64_t sector = -64;
    Text<512> name = "sectors";
    Text<7> status = "UNKNOWN";
    MAOP02(2, sector, 0, name, status);
    EXPECT_EQ(sector, -64);
    std::vector<std::int64_t> words(100);
    std::iota(words.begin(), words.end(), 1);
    std::int64_t at = 1;
    MAWI02(2, at, 100, words);
    // 100 words take two sectors, so the address moves on by 128.
    EXPECT_EQ(at, 129);
    std::vector<std::int64_t> read(36);
    at = 65;
    MARI02(2, at, 36, read);
    EXPECT_EQ(read.back(), 100);
    EXPECT_EQ(at, 129);
    // Direct transfers must begin at a sector; word 2 does not.
    at = 2;
    MARI02(2, at, 1, read);
    EXPECT_EQ(library.IERR, -5);
}

TEST_F(MdFiles, TellsWhatIsWrongWithADirectory) {
    struct Case {
        std::vector<std::int32_t> head; ///< body of "KELDOR"
        std::string status;
        std::int64_t error;
    };
    // Each body begins with its V. A last item of 2048 lies at the end of the first page, so that
    // file counts as "EMPTY". A last address far behind the 4096 items present is no error: the
    // file opens as "READ".
    const Case cases[] = {{{11, 0, 1, 2, 40960, 0, 0, 0, 0, 0, 0}, "ERROR", -204},
                          {{2, 40960}, "ERROR", -204},
                          {{7, 0, 1, 3, 40960, 0, 0}, "ERROR", -204},
                          {{7, 0, 2, 2, 40960, 0, 0}, "ERROR", -204}, // integers of two words
                          {{3, 2048, 1}, "EMPTY", 0},
                          {{3, 2147483647, 1}, "READ", 0}};
    for (const Case& c : cases) {
        Items items;
        items.text("KELDOR  ");
        items.all.insert(items.all.end(), c.head.begin(), c.head.end());
        items.text("IEND    ");
        items.add({1});
        items.all.resize(4096);
        items.write("head.VQN");
        EXPECT_EQ(open(1, "head.VQN", "READ"), c.status);
        EXPECT_EQ(library.IERR, c.error);
        library.IERR = 0;
    }
    // A file without a single byte is "EMPTY" too, not an error.
    testing::write_file("nothing.VQN", "");
    EXPECT_EQ(open(1, "nothing.VQN", "READ"), "EMPTY");
    EXPECT_EQ(library.IERR, 0);
}

TEST_F(MdFiles, NeverWritesADiskFullAway) {
    open(1, "full.VQN", "NEW");
    ASSERT_EQ(library.IERR, 0);
    std::int64_t file = 1;
    std::int64_t at = IAMI03(file, 1000);
    MDCI02(1, at, 1000, 7);
    // Closes the file behind the library's back, so that bringing the pages to it fails at
    // `MACL02`, which must report this with -2.
    catalogue_file(md_file(1)->INDX)->words.blocks.close(); // as if the disk had gone
    MACL02(1);
    EXPECT_EQ(library.IERR, -2);
}

TEST_F(MdFiles, KeepsWordsAndHalfWordsInAreasOfMemory) {
    EXPECT_EQ(IACD03(1, 5), 1);
    EXPECT_EQ(IACD03(1, 7), 6);
    RECD03(1, 6, 7);
    EXPECT_EQ(IACD03(1, 0), 6);
    // Words 1 and 2 are not the last ones handed out, so the next position stays 6.
    RECD03(1, 1, 2); // in front of others: they stay
    EXPECT_EQ(IACD03(1, 0), 6);

    std::int64_t at = 1;
    CDAC01(1, at, 2, (std::int64_t{8} << 32) + 7);
    int half = 2;
    NCDW73(1, half, 4, std::array{1, 2, 3, 4}); // from the second half of word 1 into a new word 3
    EXPECT_EQ(half, 6);
    // The lower half of word 1 keeps its 7, and the upper one, half 2, becomes 1. Halves 3 and 4
    // fill word 2, and half 5 is the lower half of word 3.
    EXPECT_EQ(ICDR00(1, 1), (std::int64_t{1} << 32) + 7);
    EXPECT_EQ(ICDR00(1, 3), 4);
    std::array<std::int32_t, 3> halves;
    half = 3;
    NCDR73(1, half, 3, halves);
    EXPECT_EQ(halves, (std::array{2, 3, 4}));

    half = 1;
    NCDW73(2, half, 5, std::array{300, 5, 300, 17, 0});
    half = 1;
    NCDW73(3, half, 5, std::array{1, 2, 3, 4, 5});
    int error;
    RDXSRT(2, 3, 4, 5, 5, error);
    std::array<std::int32_t, 5> sorted;
    half = 1;
    NCDR73(3, half, 5, sorted);
    // Values by rising key: 0 has 5, 5 has 2, 17 has 4. The two keys 300 keep their order, 1
    // before 3.
    EXPECT_EQ(sorted, (std::array{5, 2, 4, 1, 3}));
    EXPECT_EQ(error, 0);

    EXPECT_EQ(ICDR00(1, 4), 0); // nothing was written there
    EXPECT_EQ(library.IERR, -3);
}

TEST_F(MdFiles, ShowsItsWorkWhenAsked) {
    numbered_file(1).write("numbers.VQN");
    open(1, "numbers.VQN", "READ");
    // Switched on after the opening, so that the trace begins with this read, and off again before
    // the screen is looked at.
    library.IPSWMD = 3;
    std::int64_t at = 20001;
    std::array<std::int32_t, 2> items;
    MARS02(1, at, 2, items);
    HCHK02();
    library.IPSWMD = -1;
    // Without this, lines could still be waiting in the unit and be missing from the file.
    flush_unit(6);
    const std::string screen = testing::content("screen");
    for (const char* line :
         {"\n     ENTERING MARS02 : IFILE=   1 IPT=          20001 NW=       2\n", "\n IBRD  2   10    1",
          "\n     LEAVING MARS02 : IPT=          20003\n", "\n     Active entries         4\n"})
        EXPECT_NE(screen.find(line), std::string::npos) << line << " is not in\n" << screen;
}

TEST_F(MdFiles, SetsAndTellsTheLibrarysParametersByName) {
    std::int64_t value = 0;
    // 2 as the last argument asks for a value, 1 sets it.
    IDHS00("NWR", value, 2);
    EXPECT_EQ(value, 1024);
    IDHS00("LZERO", value, 2);
    EXPECT_EQ(value, 1);
    value = 2;
    IDHS00("LASY", value, 1); // neither true nor false
    IDHS00("LASY", value, 2);
    EXPECT_EQ(value, 0);
    value = 7;
    // `NMDF` must refuse the 7 and say so, while "IPSW10" takes it without a line on the screen.
    for (const char* name : {"IPSW03", "MAXSUB", "NMDF", "IPSW10"}) IDHS00(name, value, 1);
    EXPECT_EQ(library.IPSW[2], 7);
    EXPECT_EQ(library.MAXSUB, 7);
    EXPECT_EQ(library.NMDF, 3);
    IDHS00("IPSW10", value, 2);
    EXPECT_EQ(value, 7);
    flush_unit(6);
    const std::string screen = testing::content("screen");
    EXPECT_NE(screen.find("     Submatrix size:    MAXSUB =     7\n"), std::string::npos);
    EXPECT_NE(screen.find("Not allowed to change parameter: NMDF\n"), std::string::npos);
    EXPECT_EQ(screen.find("IPSW10"), std::string::npos);
    library.MAXSUB = 36;
}

TEST_F(MdFiles, RegistersWhatOthersHoldInFreeSlots) {
    int slot = 0;
    int error;
    for (const int expected : {1, 2, 3, 4, 5, 6, 7, 8, 9, 51}) { // 10 to 50 are the library's
        VQFSLT("TABLE", "POINTER TABLE " + std::to_string(expected), slot, error);
        EXPECT_EQ(slot, expected);
    }
    // The text is matched as a beginning, so "POINTER TABLE 5" finds slots 5 and 51. Text and slot
    // are inputs as well as results and must be set anew each time; the third call comes round to
    // 5 again.
    Text<50> text = "POINTER TABLE 5";
    slot = 0;
    for (const int expected : {5, 51, 5}) { // each further call finds the next one
        text = "POINTER TABLE 5";
        slot = 0;
        VQFFND("TABLE", text, slot, error);
        EXPECT_EQ(slot, expected);
        EXPECT_EQ(text, "POINTER TABLE " + std::to_string(expected));
    }
    // Slot 5 is released, then found free already with 1; 10 belongs to the library and 100 is
    // refused. -1 releases all that is left.
    for (const auto& [released, status] : {std::pair(5, 0), {5, 1}, {10, -2}, {100, -1}, {-1, 0}}) {
        VQFREL(released, error);
        EXPECT_EQ(error, status) << released;
    }
    slot = 0;
    // Slot 51 would still match this text, so error 1 shows that -1 released it.
    VQFFND("TABLE", text, slot, error);
    EXPECT_EQ(error, 1);
}

} // namespace
} // namespace quav
