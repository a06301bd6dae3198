/*
 * Tests opening, transfers, byte order, sequential records and messages of the library's files
 * against real files in a temporary folder. The fixture sends unit 6 to a file named "screen", so
 * that tests can read back what was printed, and clears the catalogue and the library's settings
 * after each test. Most tests open their file at index 1 and then work through that index.
 */
#include "platform/testing.h"
#include "resultfile/files/catalogue.h"
#include "resultfile/files/messagelog.h"
#include "resultfile/files/numbermodel.h"
#include "resultfile/files/parameters.h"
#include "resultfile/files/sequentialunits.h"
#include "resultfile/files/transfers.h"
#include "services/output/pages.h"
#include "services/system/units.h"

#include <array>
#include <gtest/gtest.h>
#include <numeric>
#include <sys/stat.h>

namespace quav {
namespace {

class LibraryFiles : public ::testing::Test {
protected:
    LibraryFiles() {
        connect_unit(6, "screen", UnitAccess::unknown, UnitForm::text);
        INIPRT();
        // A negative value silences the lines about opened files, which would otherwise mix with
        // the output under test.
        library.IPSWMD = -1;
    }
    ~LibraryFiles() override {
        clear_catalogue();
        library = {};
    }
    static std::string screen() {
        // Without the flush, lines still in the buffer would be missing from the content.
        flush_unit(6);
        return testing::content("screen");
    }
    static std::int64_t open(std::int64_t INDX, const char* name, int& status, std::int64_t sector = 1) {
        std::int64_t room;
        return ICAT00(INDX, sector, room, 10, name, status, direct_access);
    }

    // As a member it is made before the constructor's body opens the screen file, and goes after
    // the destructor's body has closed the library's files.
    testing::TemporaryFolder folder_;
};

TEST_F(LibraryFiles, tell_why_they_do_not_open) {
    // Eight characters make one 64-bit word, enough for the file to count as holding data.
    testing::write_file("there", "12345678");
    testing::write_file("protected", "12345678");
    chmod("protected", 0444);
    testing::write_file("empty", "");
    struct Case {
        const char* name;
        int status;
        std::int64_t result;
        int answer;
    };
    // A refused open leaves the status as it was given; a successful one replaces it, except for
    // scratch files.
    const Case cases[] = {{"missing", status_old, catalogue_not_found, status_old},
                          {"missing", status_read, catalogue_not_found, status_read},
                          {"there", status_new, catalogue_exists, status_new},
                          {"no/folder", status_new, catalogue_not_found, status_new},
                          {"there", 4, catalogue_bad_status, 4},
                          {"there", status_read, 0, status_unknown},
                          {"empty", status_old, 0, status_without_data},
                          {"fresh", status_unknown, 0, status_empty},
                          {"", status_scratch, 0, status_scratch}};
    for (const Case& c : cases) {
        int status = c.status;
        EXPECT_EQ(open(1, c.name, status), c.result) << c.name;
        EXPECT_EQ(status, c.answer) << c.name;
        // The cases share index 1, so each one closes it for the next.
        ICLO00(1, 0);
    }
    int status = status_old;
    if (access("protected", W_OK) != 0) { // not so for the system's own user
        EXPECT_EQ(open(1, "protected", status), catalogue_no_access);
    }
}

TEST_F(LibraryFiles, move_whole_sectors_up_to_the_end_of_their_data) {
    int status = status_new;
    ASSERT_EQ(open(1, "words", status, 64), 0);
    std::array<std::int64_t, 200> words{};
    std::iota(words.begin(), words.end(), 1);
    // 100 words are rounded up to two sectors of 64, hence 128, which is also where the data now
    // ends.
    EXPECT_EQ(IOUT00(1, 100, words, 0, 1), 128);
    EXPECT_EQ(ILIM00(1), 128);
    std::array<std::int64_t, 200> read{};
    // 200 words are wanted from word 64 on, but 128 - 64 = 64 are left.
    EXPECT_EQ(IINP00(1, 200, read, 64, 1), 64);
    // Word 64 + 35 = 99 holds the hundredth value; the next one is already padding.
    EXPECT_EQ(read[35], 100);
    EXPECT_EQ(read[36], 0); // and not what lies behind the array's hundredth word
    // The first call gives the words of the last read, and fetching them sets the count back to 0.
    EXPECT_EQ(ICHK00(1, 1), 64);
    EXPECT_EQ(ICHK00(1, 1), 0);
    // Word 128 is the end of the data. The two calls after this fail for other reasons: an offset
    // of 1 is no multiple of the sector, and 0 is no index.
    EXPECT_EQ(IINP00(1, 64, read, 128, 1), transfer_end_of_data);
    EXPECT_EQ(IINP00(1, 64, read, 1, 1), transfer_bad_argument);
    EXPECT_EQ(IOUT00(0, 64, words, 0, 1), transfer_bad_argument);
}

TEST_F(LibraryFiles, are_turned_round_when_a_machine_of_the_other_byte_order_wrote_them) {
    // A big-endian 1, the library's tag, and then 7 and 9 as 32-bit numbers.
    const std::string tagged =
        std::string(4, '\0') + std::string("\0\0\0\1", 4) + "KELD    " + std::string("\0\0\0\7\0\0\0\x9", 8);
    // The same bytes go under two names, as the ending decides whether the byte order is looked
    // for at all.
    for (const char* name : {"OTHER.vqn", "OTHER.dat"}) {
        testing::write_file(name, tagged);
        int status = status_old;
        ASSERT_EQ(open(1, name, status), 0);
        const bool swapped = std::string(name) == "OTHER.vqn";
        EXPECT_EQ(status, swapped ? status_read : status_unknown);
        std::array<std::int64_t, 1> word;
        ASSERT_EQ(IINP00(1, 1, word, 2, 1), 1);
        // The low half of the word is its first four bytes. Getting 7 shows that each half is
        // turned by itself; turning all eight bytes together would put 9 here.
        EXPECT_EQ(static_cast<std::int32_t>(word[0]), swapped ? 7 : 7 << 24);
        std::array<std::int32_t, 3> text = {256 * 8 + 3, 0x4E4F4445, 0x20202020};
        EXPECT_EQ(TXRORD(1, text), swapped ? 3 : 0);
        EXPECT_EQ(text[1], swapped ? 0x45444F4E : 0x4E4F4445);
        ICLO00(1, 0);
    }
}

TEST_F(LibraryFiles, step_through_records_of_one_length) {
    int status = status_new;
    std::int64_t room;
    ASSERT_EQ(ICAT00(1, 3, room, 20, "records", status, sequential_records), 0);
    for (const std::int64_t n : {1, 2, 3}) EXPECT_EQ(ITPO00(1, std::array{n, n, n}), 0);
    std::array<std::int64_t, 3> record{};
    EXPECT_EQ(ITPB00(1), 0);
    // Three records of three words lead from position 1 to 10, and stepping back over one gives 7.
    EXPECT_EQ(catalogue_file(1)->position, 7);
    EXPECT_EQ(ITPI00(1, record), 0);
    EXPECT_EQ(record[2], 3);
    // The third record was the last, so this read fails; the message expected below comes from it.
    EXPECT_LT(ITPI00(1, record), 0);
    EXPECT_EQ(ITPR00(1), 0);
    EXPECT_EQ(ITPI00(1, record), 0);
    EXPECT_EQ(record[0], 1);
    EXPECT_EQ(catalogue_file(1)->position, 4);
    EXPECT_NE(screen().find(" *** Error reading on unit:        20. Status is:"), std::string::npos);
}

TEST_F(LibraryFiles, come_with_what_numbers_the_machine_holds) {
    NUMMOD(6);
    const std::string lines = screen();
    // Looks for single lines and not the whole output. The last one is 2 to the power 24, matching
    // the 24 binary digits of a float.
    for (const char* line :
         {"DIGITS(x)       : 24\n", "HUGE(d)         : 1.7976931348623157E+308\n", "RANGE(d)        : 307\n",
          "KIND(i)         : 2\n", "HUGE(k)         : 9223372036854775807\n", "LARGEST WHOLE(x): 16777216\n"})
        EXPECT_NE(lines.find(line), std::string::npos) << line << " is not in\n" << lines;
}

TEST_F(LibraryFiles, log_their_errors_with_the_date_when_there_is_a_log) {
    CMSG00("first");
    // Each 64-bit word carries four characters in its low half, lowest byte first, so six
    // characters take "abcd" from the first word and "ef" from the second.
    CMSG00(std::array{std::int64_t{0x64636261}, std::int64_t{0x68676665}}, 6);
    MSGW00();
    EXPECT_EQ(screen(), " ROUTINE CMSG00 CALLED:\n first\n ROUTINE CMSG00 CALLED:\n abcdef\n"
                        " DUMMY ROUTINE MSGW00 CALLED:\n");
    message_log_unit = 21;
    for (const char* text : {"second", "third"}) CMSG00(text);
    // The fixture does not reset this variable, so later tests would go on writing to the log.
    message_log_unit = 0;
    const std::string log = testing::content("KELDOR.MLG");
    // The date that follows changes, so the comparison ends before it.
    EXPECT_EQ(log.substr(0, 13), " second DATE ");
    EXPECT_NE(log.find("\n third DATE "), std::string::npos);
}

} // namespace
} // namespace quav
