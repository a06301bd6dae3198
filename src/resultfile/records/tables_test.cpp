/*
 * The tests declare tables with PTAB73, put records into them item by item through store(), and
 * then read them back through GRES73 and GREC73. The fixture makes MADE.VQN as file 2; read_back()
 * adds the directory by hand, closes the file and opens it as file 1 for reading. An error stays
 * in library.IERR until somebody clears it, so a test that provokes one must take it out with
 * std::exchange before it calls read_back(), which expects none. Later tests limit the file size,
 * set off errors, damage a header and extend files made by ResultsFileWriter.
 */
#include "resultfile/records/tables.h"

#include "resultfile/pages/accounts.h"
#include "resultfile/pages/cdareas.h"
#include "resultfile/pages/directory.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/values.h"
#include "resultfile/records/access.h"
#include "resultfile/records/reading.h"
#include "resultfile/records/testing.h"

#include <algorithm>
#include <csignal>
#include <optional>
#include <sys/resource.h>
#include <utility>

namespace quav {
namespace {

/// A results file that is being made, as an analysis program does it.
class Tables : public testing::ResultsFileTest {
protected:
    Tables() {
        Text<7> status = "NEW";
        OPEN73(2, "", "MADE", ".VQN", status);
        EXPECT_EQ(status, "EMPTY");
    }

    static int table(TextIn name, std::vector<int> sizes, int type) {
        int status;
        PTAB73(name, sizes, type, status);
        return status;
    }
    static DataGroup& group(TextIn name) {
        int NREF, IREC, status;
        return *DGRTYP(name, NREF, IREC, status);
    }

    /// Stores a record in its group's table, or in the list that a temporary table is.
    static void store(TextIn name, const std::vector<float>& values) {
        DataGroup& to = group(name);
        std::int64_t items = 0;
        int status;
        // Two items more than the record are asked for, since the record begins two items behind
        // the place that is returned: four values need six items.
        CHNK73(name, 1, to.NREF(), to.file, items, std::ssize(values) + 2, status);
        // The status and the lasting error must agree. A failing ASSERT leaves only this function,
        // not the test that called it.
        ASSERT_EQ(status < 0, library.IERR < 0);
        const std::int64_t record = items + 2; // behind the room of a chain
        // MAWS02 moves the address it is given, so it gets a copy; `record` is still needed for
        // the table.
        std::int64_t at = record;
        std::vector<std::int32_t> bits(values.size());
        // The floats travel as their bit patterns, because MAWS02 takes 4-byte integers.
        std::transform(values.begin(), values.end(), bits.begin(),
                       [](float v) { return std::bit_cast<std::int32_t>(v); });
        MAWS02(to.file, at, std::ssize(bits), bits);
        // A temporary table has no slots yet. The record's address is just appended to the list,
        // and the references are looked at when the table is completed.
        if (to.area > 0 && to.N[0] == -1) {
            at = IACD03(to.area, 1);
            NCDW01(to.area, at, 1, std::span(&record, 1));
            return;
        }
        // The first value is the record's length, so references begin at the second, or at the
        // third for kind 3: {4, 101, 1, 6} in GNODE belongs to reference 1, not 101.
        const std::array<std::int64_t, 3> references = {std::int64_t(values[to.IREC() == 3 ? 2 : 1]),
                                                        to.NREF() > 1 ? std::int64_t(values[2]) : 0,
                                                        to.NREF() > 2 ? std::int64_t(values[3]) : 0};
        for (std::size_t i = 0; i < 3; ++i) to.M[i] = std::max(to.M[i], references[i]);
        // The references must lie within the size given to table(), as the slot is used without
        // asking whether there is one.
        at = *to.slot(references);
        MAWI02(to.file, at, 1, std::span(&record, 1));
        // The header is written again, for the largest references in M may just have risen.
        PHED73(name, to, 2, status);
        ASSERT_EQ(status < 0, library.IERR < 0);
    }

    /// Enters the groups as result set 1 in the file's directory, closes it and opens it for reading.
    void read_back() {
        std::vector<std::int64_t> block = encode_name(2, "PTAB");
        block.insert(block.end(), {4, 0, 0, 0, 0});
        for (const DataGroup& made : held_groups()) block.push_back(made.header);
        // The name takes three words, so index 6 is the fourth number behind it: how many headers
        // are listed.
        block[6] = std::ssize(held_groups());
        std::int64_t file = 2;
        const std::int64_t place = IAMI03(file, std::ssize(block));
        std::int64_t at = place;
        MAWI02(2, at, std::ssize(block), block);

        DirectoryWalk walk(2);
        while (walk.next()) {
        }
        // An entry is three items of name and five of numbers. Stepping back by eight makes
        // RESULTS overwrite the old end mark; MAWS02 moves `at` on, so the new IEND follows
        // directly.
        at = walk.position() - 8; // of "IEND"
        for (const char* name : {"RESULTS", "IEND"}) {
            std::array<std::int32_t, 8> entry{};
            std::int64_t characters, items;
            TXIT02(Text<8>(name), characters, entry, items, 1);
            const std::array<std::int32_t, 5> body = {5, 1, static_cast<std::int32_t>(place), 0, 0};
            std::copy(body.begin(), body.end(), entry.begin() + 3);
            MAWS02(2, at, std::ssize(entry), entry);
        }
        // An error left by the test would show here, before closing and reopening could hide where
        // it came from.
        EXPECT_EQ(library.IERR, 0);
        close_results_file(2);
        ASSERT_EQ(open("MADE"), "RESULTS");
        ASSERT_EQ(select(1), 0);
    }
    // Gives the k-th value, counted from 1 with the length as the first. Without a record it gives
    // the negative status, so a test can compare with -record_none; -1 stands for a record that
    // has no such value.
    static float value(TextIn name, std::initializer_list<int> references, int k) {
        ResultRecord record;
        int status;
        GRES73(name, references, record, status);
        return has_record(status) ? static_cast<float>(record.real(k).value_or(-1)) : static_cast<float>(-status);
    }
};

TEST_F(Tables, keep_every_record_at_its_references) {
    EXPECT_EQ(table("GNODE", {5}, 31), table_made);
    EXPECT_EQ(table("RVSTRESS", {2, 3}, 122), table_made);
    EXPECT_EQ(table("RVLAYERS", {2, 2, 2}, 123), table_made);
    for (int n = 1; n <= 5; ++n) store("GNODE", {4, float(100 + n), float(n), 6});
    for (int a = 1; a <= 2; ++a)
        for (int b = 1; b <= 2; ++b) {
            store("RVSTRESS", {4, float(a), float(b), float(10 * a + b)});
            store("RVLAYERS", {5, float(a), float(b), 2, float(10 * a + b)});
        }
    EXPECT_EQ(table("GNODE", {5}, 31), table_exists);
    // Reference 5 is already in use, so a table for 4 is refused and the old one stays.
    EXPECT_EQ(table("GNODE", {4}, 31), table_kept);
    EXPECT_EQ(table("GNODE", {3000}, 31), table_exists);
    EXPECT_EQ(table("RVSTRESS", {30000, 4}, 122), table_exists); // its header no longer fits the short form
    // All three dimensions change, and with them the slot of nearly every record. With these
    // sizes, {2, 1, 2} moves from (1 * 2 + 0) * 2 + 2 = 6 to (1 * 3 + 0) * 5 + 2 = 17, so
    // addresses must be moved one by one and not as a block.
    EXPECT_EQ(table("RVLAYERS", {4, 3, 5}, 123), table_exists);
    // This would be 2,500,000,000 slots, more than a 32-bit integer can count.
    EXPECT_EQ(table("RVHUGE", {50000, 50000, 1}, 123), table_too_large);
    // The last digit of a type is its number of references, and there are at most three.
    EXPECT_EQ(table("RVFOUR", {2, 2, 2}, 124), table_failed);
    store("GNODE", {4, 3100, 3000, 6});

    read_back();
    EXPECT_EQ(value("GNODE", {4}, 2), 104);
    EXPECT_EQ(value("GNODE", {3000}, 2), 3100);
    // The slot exists since the table has grown, but nothing was stored there.
    EXPECT_EQ(value("GNODE", {6}, 2), -static_cast<float>(record_none));
    for (int a = 1; a <= 2; ++a)
        for (int b = 1; b <= 2; ++b) {
            EXPECT_EQ(value("RVSTRESS", {a, b}, 4), 10 * a + b);
            EXPECT_EQ(value("RVLAYERS", {a, b, 2}, 5), 10 * a + b);
        }
}

TEST_F(Tables, are_completed_with_as_much_room_as_their_records_need) {
    int error;
    RFST73(2, "KELDOR", 2, "KELDOR", 0, error); // it is read, too
    // Size 0 asks for a temporary table, whose size is found from its records on completion.
    EXPECT_EQ(table("GCOORD", {0}, 21), table_made);
    EXPECT_EQ(table("BNLOAD", {0, 0}, 52), table_made);
    // Both records of node 7 hold 70, so the test does not depend on which of them is kept.
    for (const float node : {7.0F, 3.0F, 7.0F}) store("GCOORD", {3, node, 10 * node});
    // Kind 5 has its references in the second and sixth value. Equal ones are no duplicates here:
    // the three records form one chain.
    for (const float x : {1.0F, 2.0F, 3.0F}) store("BNLOAD", {7, 1, 0, 0, 0, 4, x}); // loadcase 1, node 4
    ResultRecord record;
    int status;
    // Until it is completed, a temporary table cannot be read.
    GREC73("GCOORD", record, status);
    EXPECT_EQ(status, record_unfinished);
    PTCL73("GCOORD", status);
    EXPECT_EQ(status, table_record_known); // node 7 twice
    int none = 0;
    RFST73(none, "DEFAULT", 2, "KELDOR", 0, status); // completes what is left
    read_back();
    EXPECT_EQ(value("GCOORD", {3}, 3), 30);
    EXPECT_EQ(value("GCOORD", {7}, 3), 70);
    // GRES73 finds the first record of the chain and each GREC73 the next, in the order of
    // storing. Only the third one answers that it is the last.
    GRES73("BNLOAD", {1, 4}, record, status);
    for (const double x : {1.0, 2.0, 3.0}) {
        EXPECT_EQ(record.real(7), x);
        EXPECT_EQ(status, x < 3 ? record_more_follow : record_last_of_chain);
        GREC73("BNLOAD", record, status);
    }
}

TEST_F(Tables, are_not_made_in_a_file_that_is_only_read) {
    // Closing leaves the file on the disk, where it can then be opened under the same number for
    // reading only.
    close_results_file(2);
    Text<7> status = "READ";
    OPEN73(2, "", "MADE", ".VQN", status);
    int none = 0;
    int error;
    RFST73(none, "DEFAULT", 2, "KELDOR", 0, error);
    EXPECT_EQ(table("GNODE", {5}, 31), table_file_read_only);
}

/// While it lives, no file may grow beyond a length, as on a full disk.
class FullDisk {
public:
    explicit FullDisk(rlim_t bytes) {
        // By default this signal ends the process. When it is ignored, a write beyond the limit
        // fails like any other, and the library gets to see the error. It stays ignored after the
        // object is gone.
        std::signal(SIGXFSZ, SIG_IGN);
        getrlimit(RLIMIT_FSIZE, &before_);
        // Only the soft limit is lowered. The hard one must stay, or the destructor could not
        // raise the limit again without privileges.
        const rlimit full = {bytes, before_.rlim_max};
        setrlimit(RLIMIT_FSIZE, &full);
    }
    ~FullDisk() { setrlimit(RLIMIT_FSIZE, &before_); }

private:
    rlimit before_{};
};

TEST_F(Tables, tell_at_the_end_when_the_disk_was_full_for_a_time) {
    // A record of 6000 floats takes 24,000 bytes, so all 40 need 960,000, far beyond the limit of
    // 100,000 set below.
    constexpr int records = 40;
    library.LENGT = 32768; // pages for a part of the file
    start(2);
    library.LENGT = 1000000;
    // The disk is full during records 1 and 2, which still fit; during 21 and 22, which do not;
    // during the last record alone; and, with 41, not at all.
    for (const int full_at : {1, 21, records, records + 1}) {
        // The round before left the file open for reading as file 1.
        close_results_file(1);
        ASSERT_EQ(open("MADE", 2, "NEW"), "EMPTY") << screen();
        EXPECT_EQ(table("GCOORD", {records}, 21), table_made);
        std::vector<float> values(6000, 0.5F);
        for (int n = 1; n <= records; ++n) {
            std::optional<FullDisk> full;
            // The limit ends with each pass of the loop, so there is room again for later records
            // and for closing the file.
            if (n == full_at || n == full_at + 1) full.emplace(100000);
            values[0] = static_cast<float>(values.size());
            values[1] = static_cast<float>(n);
            store("GCOORD", values);
        }
        const bool told = std::exchange(library.IERR, 0) < 0;
        read_back();
        int kept = 0;
        // The last value is compared, so a record of which only the beginning reached the disk
        // does not count as kept.
        for (int n = 1; n <= records; ++n) kept += value("GCOORD", {n}, 6000) == 0.5F ? 1 : 0;
        // Records may be lost, but not silently: either an error was told or all 40 are there.
        EXPECT_TRUE(told || kept == records) << full_at << ": " << kept;
        EXPECT_EQ(told, full_at == 21 || full_at == records) << full_at;
    }
}

TEST_F(Tables, can_be_made_again_when_the_disk_was_full) {
    library.LENGT = 32768;
    start(2);
    library.LENGT = 1000000;
    ASSERT_EQ(open("MADE", 2, "NEW"), "EMPTY");
    {
        const FullDisk full(100000);
        // The table needs at least 400,000 bytes, even with 4-byte addresses.
        EXPECT_LT(table("GNODE", {100000}, 31), 0);
        EXPECT_LT(std::exchange(library.IERR, 0), 0);
    }
    // The answer is table_made and not table_exists: the failed attempt must leave no group
    // behind.
    EXPECT_EQ(table("GNODE", {100000}, 31), table_made);
    store("GNODE", {4, 101, 99999, 6});
    read_back();
    EXPECT_EQ(value("GNODE", {99999}, 2), 101);
    // A slot that was never filled has to read as empty, also after the first attempt broke off.
    EXPECT_EQ(value("GNODE", {1}, 2), -static_cast<float>(record_none));
}

TEST_F(Tables, are_written_no_further_after_an_error_until_it_is_cleared) {
    ASSERT_EQ(table("GNODE", {5}, 31), table_made);
    store("GNODE", {4, 101, 1, 6});
    testing::ResultsFileWriter file;
    file.result_set(1);
    file.group("GCOORD", 21);
    file.record({1, 0.5, 0, 0});
    file.save("SOUND.VQN");
    ASSERT_EQ(open("SOUND"), "RESULTS");

    std::array<std::int32_t, 1> item;
    // An address far behind the end of the small file, so that reading there fails and sets the
    // lasting error.
    std::int64_t behind = 1 << 30;
    MARS02(1, behind, 1, item);
    const std::int64_t error = library.IERR;
    ASSERT_LT(error, 0);
    // The refused calls below must print nothing more; the first error has been told already.
    const std::string before = screen();
    int status;
    std::int64_t at = 0;
    EXPECT_LT(table("GELTH", {5}, 21), 0);
    EXPECT_LT(table("GNODE", {9}, 31), 0);
    CHNK73("GNODE", 1, 1, 2, at, 10, status);
    EXPECT_LT(status, 0);
    PTCL73("GNODE", status);
    EXPECT_LT(status, 0);
    PHED73("GNODE", group("GNODE"), 2, status);
    EXPECT_LT(status, 0);
    EXPECT_EQ(screen(), before);

    ASSERT_EQ(select(1), 0); // reading has its own errors
    EXPECT_EQ(value("GCOORD", {1}, 3), 0.5F);
    EXPECT_EQ(library.IERR, error);
    MACL02(2); // what was written before is there
    EXPECT_EQ(std::exchange(library.IERR, 0), error);
    // Closing with the error still set must write the pages that were finished before it.
    EXPECT_GE(std::filesystem::file_size("MADE.VQN"), 3U * 8192);
}

TEST_F(Tables, are_not_given_up_for_another_file_without_a_word) {
    ASSERT_EQ(table("GNODE", {50000}, 31), table_made);
    std::filesystem::copy_file("MADE.VQN", "OTHER.VQN");
    {
        const FullDisk full(10000);
        // Giving up MADE means writing its large table first, which fails here. The call must then
        // refuse and leave OTHER as it is, without a backup made of it.
        EXPECT_EQ(open("OTHER", 2, "NEW"), "ERROR");
    }
    EXPECT_FALSE(std::filesystem::exists("OTHER.VQN.bak"));
    EXPECT_EQ(library.IERR, 0);
    // The same call succeeds once there is room, so the refusal has lost nothing.
    EXPECT_EQ(open("OTHER", 2, "NEW"), "EMPTY");
}

TEST_F(Tables, have_a_header_that_is_checked) {
    ASSERT_EQ(table("GNODE", {5}, 31), table_made);
    DataGroup& made = group("GNODE");
    int status;
    PHED73("GNODE", made, 0, status);
    EXPECT_EQ(status, table_made);
    std::int64_t at = made.header + 3; // behind the name: the length, by which its form is known
    // A header's length is 5 in the short form and 9 in the expanded one; 6 is neither.
    const std::array<std::int64_t, 1> wrong = {6};
    MAWI02(2, at, 1, wrong);
    PHED73("GNODE", made, 0, status);
    EXPECT_EQ(status, table_bad_header);
    EXPECT_EQ(printed("     Error in pointer table header on file.\n"), 1);
}

TEST_F(Tables, give_their_slots_back_with_their_file) {
    // Each round drops a file whose temporary table was never completed. Slots that were not given
    // back would run out after some rounds.
    for (int round = 0; round < 70; ++round) {
        ASSERT_EQ(open("MADE", 2, "NEW"), "EMPTY");
        ASSERT_EQ(table("GCOORD", {0}, 21), table_made) << round;
    }
    int status;
    PTCL73("GCOORD", status); // without records
    EXPECT_EQ(status, table_made);
    EXPECT_EQ(group("GCOORD").M[0], 0);
    EXPECT_EQ(printed("ERROR"), 0) << screen();
}

TEST_F(Tables, grow_in_a_users_file_and_leave_all_else_as_it_was) {
    // Short headers, expanded headers, 8-byte integers, and 8-byte integers with 8-byte reals:
    // growing must work in each form.
    for (const testing::ResultsFileForm& form : {testing::ResultsFileForm{},
                                                 {.expanded_headers = true},
                                                 {.precision = 2},
                                                 {.precision = 2, .wide_records = true}}) {
        close_results_file(2);
        testing::ResultsFileWriter file(form);
        file.result_set(1);
        file.group("GCOORD", 21);
        for (int node = 1; node <= 400; ++node) file.record({1.0 * node, 0.5 * node, 0, 0});
        file.group("RVSTRESS", 22);
        for (int a = 70; a <= 21000; a += 70) file.record({1.0 * a, 2, 0.5 * a}); // all over a large table
        file.group("RVLINE", 22);
        file.record({1, 2, 3});
        file.group("RVLAYERS", 23);
        file.record({1, 1, 1, 111});
        file.group("GELTH", 21);
        file.record({1, 0.012});
        file.save("USERS.VQN");

        int error;
        for (const int more : {0, 1}) { // the second time behind what the first one added
            Text<7> how = "OLD";
            OPEN73(2, "", "USERS", ".VQN", how);
            ASSERT_EQ(how, "RESULTS");
            ASSERT_EQ(select(1), 0);
            RFST73(2, "KELDOR", 2, "KELDOR", 0, error);
            // In the second pass 9001 is less than the 9500 left by the first, yet above the 400
            // nodes in use, so it is not refused.
            for (const int nodes : {9000, 9500}) EXPECT_EQ(table("GCOORD", {nodes + more}, 21), table_exists);
            // The second dimension grows from 4 to 5, which shifts the slots: {70, 2} goes from 69
            // * 4 + 2 = 278 to 69 * 5 + 2 = 347.
            EXPECT_EQ(table("RVSTRESS", {21100, 5}, 22), table_exists);
            EXPECT_EQ(table("RVLINE", {30000, 4}, 22), table_exists); // its header no longer fits in its place
            // References {2, 2, 2} and then {3, 2, 2} fit into the spare room that the writer
            // left, so this table need not grow.
            store("RVLAYERS", {5, 2.0F + static_cast<float>(more), 2, 2, 222});
            close_results_file(2);
        }

        ASSERT_EQ(open("USERS", 2), "RESULTS");
        ASSERT_EQ(select(1), 0);
        EXPECT_EQ(value("GELTH", {1}, 3), 0.012F);
        for (int node = 1; node <= 400; ++node) ASSERT_EQ(value("GCOORD", {node}, 3), 0.5F * static_cast<float>(node));
        for (int a = 70; a <= 21000; a += 70) ASSERT_EQ(value("RVSTRESS", {a, 2}, 4), 0.5F * static_cast<float>(a));
        EXPECT_EQ(value("RVLINE", {1, 2}, 4), 3);
        int NREF, IREC, records;
        EXPECT_EQ(FDGR73("RVLINE", NREF, IREC, error)->N[0], 30000);
        std::array<int, 3> largest{};
        GNRC73("RVLAYERS", records, largest, NREF, error);
        // One record from the writer and one from each pass.
        EXPECT_EQ(records, 3);
        EXPECT_EQ(largest, (std::array{3, 2, 2}));
    }
}

} // namespace
} // namespace quav
