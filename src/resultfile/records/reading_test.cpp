/*
 * Checks the reading of results files by writing small ones, opening them and comparing what comes
 * back. One sample content serves several tests, and a dump of all that can be read turns it into
 * text, so a single expected string holds for all forms of the file. Tests of damage first write a
 * sound file and then overwrite or cut off bytes at computed places. Messages are checked by
 * counting how often a text was printed.
 */
#include "resultfile/records/reading.h"

#include "resultfile/pages/mdfiles.h"
#include "resultfile/records/elementdata.h"
#include "resultfile/records/hierarchy.h"
#include "resultfile/records/tables.h"
#include "resultfile/records/testing.h"

#include <filesystem>
#include <fstream>
#include <iostream>
#include <limits>
#include <sstream>

namespace quav {
namespace {

using testing::ResultsFileForm;
using testing::ResultsFileWriter;

/// Two superelements below a third one without a model, with a group of each kind.
void fill_sample(ResultsFileWriter& file, int sets = 3) {
    // The sets are alike except for one coordinate and the hierarchy, so a value read from the
    // wrong set can be told.
    for (int set = 1; set <= sets; ++set) {
        file.result_set(set);
        // The hierarchy stands in the first set only. Reading it with another set selected shows
        // what is kept from one selection to the next.
        if (set == 1) {
            file.group("HIERARCH", 1);
            file.record({1, 9, 1, 0, 0, 0, 3, 3, 0, 2}); // children 3, none, 2
            file.record({2, 5, 1, 1, 0, 0, 0});
            file.record({3, 5, 2, 1, 0, 0, 0});
        }
        file.group("GNODE", 31);
        // Node 3 is left out, so the table has an empty slot between used ones: three records, but
        // 4 as the largest reference.
        for (const int node : {1, 2, 4}) file.record({1000.0 + node, 1.0 * node, 6, 123456});
        file.group("GCOORD", 21);
        // The third number is the set's own: 2.5 in set 2 and 3.5 in set 3.
        for (const int node : {1, 2, 4}) file.record({1.0 * node, 0.25 * node, set + 0.5, -node / 3.0});
        file.group("RVSTRESS", 22);
        // Cases 1 and 3 with elements 2 and 5 give four records among largest references of 3 and
        // 5. The fifth number names its record: case 3 and element 5 give 305.
        for (const int resultcase : {1, 3})
            for (const int element : {2, 5})
                file.record({1.0 * resultcase, 1.0 * element, 1, 1, 100.0 * resultcase + element, 0.1});
        file.group("AMDSTIFF", 3);
        // Three reference values, of which only the middle one changes. The walk must pass the
        // empty slots below first reference 2.
        for (const int k : {1, 2}) file.record({2, 1.0 * k, 3, 7.0 * k});
        file.group("BEUSLO", 52);
        // Three records share the same two references and so form a chain. The second reference,
        // the element, is the sixth value once the length stands in front.
        for (const int element : {4, 6})
            for (const int part : {1, 2, 3}) file.record({1, 1, 0, 1.0 * part, 1.0 * element, 0, 0, 0, 50.0 * part});
        file.text_group("TDSETNAM");
        // The first line has more characters than the 12 that read_all has room for, and number 2
        // is missing, so cutting and absence both show up.
        file.text_record(1, "deck", {"the deck above the engine", "second line"});
        file.text_record(3, "", {"x"});
        file.group("DATE", 40);
        file.lines_record({"2026-12-31", "by the analysis"});
    }
}

/// Everything that can be read in the selected set, as lines.
std::string read_all() {
    std::ostringstream all;
    ResultRecord record;
    int status;
    for (const char* group : {"GNODE", "GCOORD", "RVSTRESS", "AMDSTIFF", "BEUSLO", "NOTHING"}) {
        std::array<int, 3> largest{};
        int n, references;
        GNRC73(group, n, largest, references, status);
        all << group << " " << n << " of " << largest[0] << " " << largest[1] << " " << largest[2] << " (" << status
            << ")\n";
        // The loop ends at the first status without a record, and that status is written too. The
        // end of a group and a damaged record therefore both become visible and both stop it.
        for (;;) {
            GREC73(group, record, status);
            all << "  " << status << ":";
            // Files of either precision must print alike, so the values are brought to single
            // precision before they are written.
            for (int k = 1; k <= record.size(); ++k) all << " " << static_cast<float>(*record.real(k));
            all << "\n";
            if (!has_record(status)) break;
        }
    }
    for (const int set : {1, 2, 3}) {
        Text<8> name;
        std::array<Text<12>, 2> lines;
        int names, n;
        // The text array has room for two lines of 12 characters, which turns the first line of
        // set name 1 into "the deck abo".
        GTXT73("TDSETNAM", std::array{set}, 1, name, names, 2, lines, n, status);
        all << status << ": " << names << " " << name.str() << " " << n << " " << lines[0].str() << "/"
            << lines[1].str() << "\n";
    }
    return all.str();
}

class Reading : public testing::ResultsFileTest {};

TEST_F(Reading, gives_the_same_records_whatever_form_the_file_has) {
    // A record's line starts with the status and then the length, which counts itself: four
    // numbers written give a 5. The unknown group answers 7331 when it is counted but 7309 when it
    // is read. Chained records show 7351 until the last one, which shows 7352.
    const std::string expected = R"(GNODE 3 of 4 0 0 (0)
  0: 5 1001 1 6 123456
  0: 5 1002 2 6 123456
  0: 5 1004 4 6 123456
  7303:
GCOORD 3 of 4 0 0 (0)
  0: 5 1 0.25 2.5 -0.333333
  0: 5 2 0.5 2.5 -0.666667
  0: 5 4 1 2.5 -1.33333
  7303:
RVSTRESS 4 of 3 5 0 (0)
  0: 7 1 2 1 1 102 0.1
  0: 7 1 5 1 1 105 0.1
  0: 7 3 2 1 1 302 0.1
  0: 7 3 5 1 1 305 0.1
  7303:
AMDSTIFF 2 of 2 2 3 (0)
  0: 5 2 1 3 7
  0: 5 2 2 3 14
  7303:
BEUSLO 6 of 1 6 0 (0)
  7351: 10 1 1 0 1 4 0 0 0 50
  7351: 10 1 1 0 2 4 0 0 0 100
  7352: 10 1 1 0 3 4 0 0 0 150
  7351: 10 1 1 0 1 6 0 0 0 50
  7351: 10 1 1 0 2 6 0 0 0 100
  7352: 10 1 1 0 3 6 0 0 0 150
  7303:
NOTHING 0 of 0 0 0 (7331)
  7309:
0: 1 deck 2 the deck abo/second line
7306: 0  0 /
0: 0  1 x/
)";
    // Two precisions and three switches make 16 forms of the same content.
    for (const int precision : {1, 2})
        for (const bool wide : {false, true})
            for (const bool expanded : {false, true})
                for (const bool scattered : {false, true}) {
                    SCOPED_TRACE(::testing::Message() << "precision " << precision << ", wide " << wide << ", expanded "
                                                      << expanded << ", scattered " << scattered);
                    ResultsFileWriter file({precision, wide, expanded, scattered, 0});
                    fill_sample(file);
                    file.save("SAMPLE.VQN");
                    ASSERT_EQ(open("SAMPLE"), "RESULTS");
                    // Opening alone must not select a set.
                    EXPECT_EQ(selected_result_set(), -1);
                    // The middle set comes first, so neither the first nor the last one of the
                    // file can be mistaken for it.
                    ASSERT_EQ(select(2), 0);
                    EXPECT_EQ(read_all(), expected);
                    EXPECT_EQ(read_all(), expected); // a group that was read to its end begins again

                    ResultRecord record;
                    int status;
                    GRES73("GCOORD", 2, record, status);
                    // Value 4 is the third coordinate entry behind length, node and one number;
                    // 2.5 proves that set 2 was read.
                    EXPECT_EQ(record.real(4), 2.5);
                    GRES73("RVSTRESS", {3, 5}, record, status);
                    EXPECT_EQ(record.integer(6), 305);
                    GRES73("AMDSTIFF", {2, 2, 3}, record, status);
                    EXPECT_EQ(record.integer(5), 14);
                    GRES73("HIERARCH", 1, record, status); // is not lost with the first set
                    EXPECT_EQ(status, record_no_group);

                    ASSERT_EQ(select(1), 0);
                    // The children in the hierarchy record are 3, none and 2. The list leaves the
                    // gap out and keeps the order.
                    std::vector<int> list;
                    int n;
                    GESLST(1, list, n, status);
                    EXPECT_EQ(list, (std::vector{3, 2}));
                    // Set 3 has no hierarchy of its own. The one that was found while set 1 was
                    // selected still answers, whereas the coordinates must already be those of set
                    // 3.
                    ASSERT_EQ(select(3), 0);
                    GRES73("HIERARCH", 1, record, status);
                    EXPECT_EQ(status, 0);
                    GRES73("GCOORD", 2, record, status);
                    EXPECT_EQ(record.real(4), 3.5);
                }
}

TEST_F(Reading, answers_what_is_not_there) {
    ResultsFileWriter file;
    fill_sample(file);
    file.save("SAMPLE.VQN");
    EXPECT_EQ(open("ABSENT"), "ERROR");
    ASSERT_EQ(open("SAMPLE"), "RESULTS");
    EXPECT_EQ(select(7), set_not_found);
    // A reference of 0 takes the first set and must be replaced by that set's number.
    int first = 0;
    int status;
    CSEL73(first, status);
    EXPECT_EQ(first, 1);

    struct Case {
        const char* group;
        std::vector<int> references;
        int status;
    };
    ResultRecord record;
    // Node 3 lies within the table but is unused, while 5 and 0 lie outside it. One value too few
    // is refused as outside; one too many is still read.
    for (const Case& c : {Case{"GCOORD", {3}, record_none},
                          {"GCOORD", {5}, record_outside},
                          {"GCOORD", {0}, record_outside},
                          {"RVSTRESS", {3}, record_outside},
                          {"RVSTRESS", {1, 99}, record_outside},
                          {"GELTH", {1}, record_no_group},
                          {"BEUSLO", {1, 4}, record_more_follow},
                          {"GCOORD", {2, 1}, record_read}}) {
        GRES73(c.group, c.references, record, status);
        EXPECT_EQ(status, c.status) << c.group;
        // A record must be empty exactly when the status delivers none, so that callers may test
        // either.
        EXPECT_EQ(record.empty(), !has_record(c.status)) << c.group;
    }

    std::array<float, 3> cut{};
    int n;
    // The record has five values and the array takes three, so the front is delivered and the
    // status tells of the cut.
    GRES73("GCOORD", n, std::array{2}, 1, cut, 3, status);
    EXPECT_EQ(status, record_cut);
    EXPECT_EQ(n, 3);
    EXPECT_EQ(cut, (std::array{5.0F, 2.0F, 0.5F}));
    // Goes on from value 4, where the first call stopped. The two values left fit into the array,
    // so nothing is cut this time.
    GREM73("GCOORD", n, std::array{2}, 1, 4, cut, 3, status);
    EXPECT_EQ(status, record_read);
    EXPECT_EQ(n, 2);
    EXPECT_EQ(cut[0], 1.5F);

    // Records of a group without reference values have numbers all the same.
    std::array<float, 4> date{};
    GRES73("DATE", n, std::array{1}, 0, date, 4, status);
    EXPECT_EQ(date[3], 2);
    Text<12> name;
    std::array<Text<12>, 2> lines;
    int names;
    GTXT73("DATE", std::array{1}, 0, name, names, 2, lines, n, status);
    EXPECT_EQ(lines[0], "2026-12-31");
}

TEST_F(Reading, forgets_a_file_when_another_is_opened_under_its_number) {
    // The files differ in the size of their coordinate group, in the value stored and in the
    // hierarchy, which only the first one has.
    for (const double x : {1.0, 2.0}) {
        ResultsFileWriter file;
        file.result_set(1);
        if (x == 1.0) {
            file.group("HIERARCH", 1);
            file.record({1, 1, 1, 1, 0, 0, 0});
        }
        file.group("GCOORD", 21);
        // 2000 nodes in the first file and 4000 in the second, which gives the groups tables of
        // different sizes.
        for (int node = 1; node <= 2000 * x; ++node) file.record({1.0 * node, x, 0, 0});
        file.save(x == 1.0 ? "FIRST.VQN" : "SECOND.VQN");
    }
    ResultRecord record;
    int status;
    for (const double x : {1.0, 2.0}) {
        ASSERT_EQ(open(x == 1.0 ? "FIRST" : "SECOND"), "RESULTS");
        ASSERT_EQ(select(0), 0);
        // Node 1500 exists in both files, so only the value tells which file it came from.
        GRES73("GCOORD", 1500, record, status);
        EXPECT_EQ(record.real(3), x);
        // A hierarchy is kept when another set is selected, but it must not outlive its file.
        GRES73("HIERARCH", 1, record, status);
        EXPECT_EQ(status, x == 1.0 ? record_read : record_no_group);
    }
}

TEST_F(Reading, keeps_large_numbers_and_reads_far_behind_4_gigabytes) {
    ResultsFileWriter file({.precision = 2, .wide_records = true, .records_at = std::int64_t{1} << 30});
    file.result_set(1);
    file.group("GELMNT1", 31);
    // Neither 123456789 nor 16777217, which is 2 to the power 24 plus 1, can be held exactly in
    // single precision. They come back unchanged only if the whole way is in double precision.
    file.record({123456789, 1, 24, 0, 16777217, 2, 3, 4});
    file.save("FAR.VQN");
    ASSERT_EQ(open("FAR"), "RESULTS");
    ASSERT_EQ(select(0), 0);
    ResultRecord record;
    int status;
    GRES73("GELMNT1", 1, record, status);
    EXPECT_EQ(record.integer(2), 123456789);
    EXPECT_EQ(record.integer(6), 16777217);
    // Eight numbers and the length make nine values; asking for a tenth gives no value.
    EXPECT_EQ(record.integer(10), std::nullopt);
}

TEST_F(Reading, gives_the_numbers_of_an_element_for_each_node) {
    ResultsFileWriter file;
    file.result_set(1);
    file.group("GELMNT1", 31);
    file.record({1, 1, 24, 0, 1, 2, 3, 4});
    file.group("GELREF1", 21);
    // The three numbers of -1 refer to the lists behind them, with one entry for each of the four
    // nodes. The 5 after them is no such reference and holds for the whole element.
    file.record({1, 8, 0, 0, 0, 0, 0, 0, -1, -1, -1, 5, 11, 12, 13, 14, 21, 22, 23, 24, 31, 32, 33, 34});
    file.save("ELEMENT.VQN");
    ASSERT_EQ(open("ELEMENT"), "RESULTS");
    ASSERT_EQ(select(0), 0);
    std::array<int, 8> values{};
    int n, status;
    struct Case {
        const char* option;
        std::vector<int> values;
    };
    for (const Case& c : {Case{"MATNO", {8}},
                          {"ADDNO", {0}},
                          {"GEO", {11, 12, 13, 14}},
                          {"FIXNO", {21, 22, 23, 24}},
                          {"ECCNO", {31, 32, 33, 34}},
                          {"TRANSNO", {5}}}) {
        VQFGF1(c.option, 1, 8, n, values, status);
        EXPECT_EQ(status, 0);
        EXPECT_EQ(std::vector(values.begin(), values.begin() + n), c.values) << c.option;
    }
    // With room for three of the four numbers, three are delivered and status 1 tells that some
    // are missing.
    VQFGF1("ECCNO", 0, 3, n, values, status);
    EXPECT_EQ(n, 3);
    EXPECT_EQ(status, 1);
    // The file holds no element 2.
    VQFGF1("MATNO", 2, 8, n, values, status);
    EXPECT_EQ(status, -1);
}

TEST_F(Reading, leaves_files_alone_that_it_does_not_accept) {
    ResultsFileWriter file({.precision = 2});
    fill_sample(file);
    file.save("SAMPLE.VQN");
    const std::string sound = testing::content("SAMPLE.VQN");
    // These statuses are not among the known ones, the first because of its small letters. Each
    // comes back unchanged as the answer.
    for (const char* unknown : {"old", "APPEND", ""}) {
        EXPECT_EQ(open("SAMPLE", 1, unknown), unknown);
        int status;
        // Tries to write a record's place into the file, which must be refused.
        PTAB73("GNODE", std::array{9}, 31, status);
        EXPECT_LT(status, 0) << screen();
        // The refused write leaves its error in the shared state; it is cleared before the file is
        // closed and the next status is tried.
        library.IERR = 0;
        close_results_file(1);
        EXPECT_TRUE(testing::content("SAMPLE.VQN") == sound) << unknown;
        // A name that does not exist must give an error and must not create a file on the way.
        EXPECT_EQ(open("ABSENT", 1, unknown), "ERROR");
        EXPECT_FALSE(std::filesystem::exists("ABSENT.VQN"));
    }
    std::string foreign = sound + std::string(8192, '\0');
    foreign[20] = 2; // integers of two words
    testing::write_file("FOREIGN.VQN", foreign);
    // "OLD" is a known status, so here it is the content that is refused, and the bytes must stay
    // as they were.
    EXPECT_EQ(open("FOREIGN", 1, "OLD"), "ERROR");
    EXPECT_TRUE(testing::content("FOREIGN.VQN") == foreign);
}

TEST_F(Reading, refuses_one_file_too_many) {
    start(12);
    ResultsFileWriter file;
    fill_sample(file);
    file.save("SAMPLE.VQN");
    // One file may be open under several numbers, so a single sample fills all ten places.
    for (int number = 1; number <= 10; ++number) ASSERT_EQ(open("SAMPLE", number), "RESULTS");
    for (const char* how : {"READ", "NEW"}) {
        EXPECT_EQ(open("SAMPLE", 11, how), "ERROR");
        EXPECT_FALSE(md_file(11)->is_open());
    }
    // "NEW" must be refused before the existing file is set aside under another name.
    EXPECT_FALSE(std::filesystem::exists("SAMPLE.VQN.bak"));
    // One message for each of the two refused statuses.
    EXPECT_EQ(printed(" Error from OPEN73: Could not open file.\n File name: SAMPLE.VQN\n"), 2);
    // Closing one file frees a place, and number 11 can be opened then.
    close_results_file(4);
    EXPECT_EQ(open("SAMPLE", 11), "RESULTS");
    start(2);
}

TEST_F(Reading, tells_damage_and_shows_the_first_of_it) {
    ResultsFileWriter file;
    file.result_set(1);
    file.group("GCOORD", 21);
    for (int node = 1; node <= 30; ++node) file.record({1.0 * node, 0, 0, 0});
    file.group("GELTH", 21);
    file.record({1, 0.012});
    file.save("DAMAGED.VQN");
    std::string bytes = testing::content("DAMAGED.VQN");
    // Records of five values take 20 bytes each, beginning at byte 8192. A length of 0 makes every
    // one of the 30 count as destroyed.
    for (std::size_t record = 0; record < 30; ++record) bytes.replace(8192 + 20 * record, 4, 4, '\0'); // its length
    // The search starts behind the 30 records, which take 600 bytes, so it can only meet the
    // table's header.
    const std::size_t header = bytes.find("GELT", 8192 + 600);
    bytes[header + 5 * 4] = 100; // M1, largest reference in use, beyond the table's N1
    testing::write_file("DAMAGED.VQN", bytes);
    ASSERT_EQ(open("DAMAGED"), "RESULTS");
    ASSERT_EQ(select(1), 0);
    ResultRecord record;
    int status, n = 0;
    // Each call must pass on to the next slot after a damaged record. The loop ends when the
    // status changes, which should happen at the end of the group after 30 calls.
    for (GREC73("GCOORD", record, status); status == record_destroyed; GREC73("GCOORD", record, status)) ++n;
    EXPECT_EQ(n, 30);
    // All 30 are answered with an error, but only the first 10 are printed.
    EXPECT_EQ(printed("Record is empty or destroyed. IDGR:GCOORD"), 10);
    EXPECT_EQ(printed("ERROR RETURN FROM GREC73"), 10);
    GRES73("GELTH", 1, record, status);
    EXPECT_EQ(status, record_table_error); // it is there
    EXPECT_EQ(printed("Pointer table header is empty or destroyed"), 1);

    EXPECT_EQ(printed("cut off"), 0);
    // Taking off 17 bytes leaves an end that falls on no multiple of four or eight bytes.
    testing::write_file("CUT.VQN", bytes.substr(0, bytes.size() - 17));
    open("CUT");
    EXPECT_EQ(printed(" Warning from OPEN73: File was cut off, probably while it was copied.\n File name: CUT.VQN\n"),
              1);
}

TEST_F(Reading, takes_no_damaged_header_for_a_group_that_is_not_there) {
    ResultsFileWriter file({.precision = 2});
    file.result_set(1);
    file.group("BEUSLO", 52);
    file.record({1, 1, 0, 0, 7, 2E4});
    file.save("SOUND.VQN");
    const std::string sound = testing::content("SOUND.VQN");
    // The name begins 8 bytes into the header, so the places below are counted from the header's
    // first byte.
    const std::size_t header = sound.find("BEUS", 8192) - 8;
    const std::size_t address = sound.size() - 8; // of the header, the last word of all
    // Each case changes a few bytes of the sound file. The last two members are the answers
    // expected when the set is selected and when the record is then read.
    const struct {
        const char* what;
        std::size_t at;
        std::string bytes;
        int selected;
        int read;
    } cases[] = {
        {"sound", 0, sound.substr(0, 1), 0, record_last_of_chain},
        {"a name that is no text", header + 17, "\1", set_destroyed, record_no_group},
        {"a type that no group has", header + 8 * 4 + 4, "\5", 0, record_table_error},
        {"an address far below 0", address + 7, "\xFF", set_table_read_error, record_no_group},
        {"an empty place", address, "\xFE" + std::string(7, '\xFF'), 0, record_no_group},
        {"a reference that is no integer", 8192 + 8 + 4 * 5 + 2, "\xE1", 0, record_destroyed},
    };
    for (const auto& c : cases) {
        std::string bytes = sound;
        bytes.replace(c.at, c.bytes.size(), c.bytes);
        testing::write_file("DAMAGED.VQN", bytes);
        ASSERT_EQ(open("DAMAGED"), "RESULTS");
        EXPECT_EQ(select(1), c.selected) << c.what;
        ResultRecord record;
        int status;
        GRES73("BEUSLO", {1, 7}, record, status);
        EXPECT_EQ(status, c.read) << c.what;
    }
}

TEST_F(Reading, traces_its_calls_when_asked) {
    ResultsFileWriter file({.expanded_headers = true});
    file.result_set(1);
    file.group("BLDEP", 51);
    // Node 1 has two records, which are chained, and node 2 has one.
    for (const int node : {1, 1, 2}) file.record({1.0 * node, 7, 0, 0});
    file.text_group("TDSETNAM");
    file.text_record(1, "deck");
    file.save("SAMPLE.VQN");
    ASSERT_EQ(open("SAMPLE"), "RESULTS");
    ASSERT_EQ(select(1), 0);
    int status, n, references;
    ResultRecord record;
    std::array<int, 1> largest{};
    Text<12> name, line;
    const auto call_all = [&] {
        select(1);
        GNRC73("BLDEP", n, largest, references, status);
        EXPECT_EQ(n, 2); // references, not the records chained behind them
        GRES73("BLDEP", 1, record, status);
        // Follows the read of node 1 and so takes the second record of its chain.
        GREC73("BLDEP", record, status);
        GTXT73("TDSETNAM", std::array{1}, 1, name, n, 1, line, references, status);
    };
    // The first round runs without tracing and must print nothing at all.
    const std::string before = screen();
    call_all();
    EXPECT_EQ(screen(), before);
    // Level 4 is enough for all the traces looked for below, among them those of GREC73, which
    // appear at no lower level.
    RFST73(1, "KELDOR", 0, "DEFAULT", 4, status);
    call_all();
    for (const char* text :
         {"     CSEL73, Text: RESULTS  Record:", "     Expanded pointer table header BLDEP    read from file.",
          "     CSEL73, Data group restored, IDGR: BLDEP ", "     GNRC73, IDGR: BLDEP    NREC:       2 IREF:       2",
          "     Pointer table, IDGR: BLDEP     IND:   1  NREF: 1  IREC: 5\n", "     GRES73, IDGR: BLDEP          1\n",
          "     GREC73, IDGR: BLDEP   \n", "                   BLDEP     0.50000000E+01",
          "     GTXT73, IDGR: TDSETNAM       1\n", "     deck\n"})
        EXPECT_GE(printed(text), 1) << text;
    if (HasFailure()) std::cout << screen();
    // Tracing is switched off again so that it does not outlast this test.
    RFST73(1, "KELDOR", 0, "DEFAULT", 0, status);
}

// No particular result is expected of the damaged files. The test passes when all the reading
// comes to an end, even where lengths, addresses or chains make no sense.
TEST_F(Reading, ends_soon_on_any_damaged_file) {
    for (const ResultsFileForm& form : {ResultsFileForm{}, {.precision = 2, .wide_records = true, .scattered = true}}) {
        ResultsFileWriter file(form);
        fill_sample(file, 1);
        file.save("SOUND.VQN");
        std::ifstream in("SOUND.VQN", std::ios::binary);
        const std::string sound(std::istreambuf_iterator<char>(in), {});
        const auto read_whole = [&](const char* name) {
            // A file that is refused at opening or at selection has ended soon enough.
            if (open(name) != "RESULTS" || select(0) != 0) return;
            read_all();
            std::vector<int> list;
            int n, status;
            GESLST(1, list, n, status);
        };
        testing::write_file("DAMAGED.VQN", sound);
        std::fstream damaged("DAMAGED.VQN", std::ios::binary | std::ios::in | std::ios::out);
        for (const std::int64_t at : file.leading_items()) {
            const auto put = [&](const char* item) {
                damaged.seekp(at);
                // Flushed at once, because the library opens the file by itself and must find the
                // changed bytes there.
                damaged.write(item, 4).flush();
            };
            // Tries zero, a negative number, the largest integer, the bits of a float that is no
            // number, and the item's own place counted from 1: byte 8192 gives 2049. The last one
            // can make an address lead back to itself.
            for (const std::int32_t value : {0, -1, std::numeric_limits<std::int32_t>::max(), std::int32_t{0x7FC00000},
                                             static_cast<std::int32_t>(at / 4 + 1)}) {
                put(reinterpret_cast<const char*>(&value));
                read_whole("DAMAGED");
            }
            // Puts the sound bytes back, so that only one item is damaged at a time.
            put(sound.data() + at);
        }
        // Cuts the file at steps of 512 bytes, beginning with an empty one.
        for (std::size_t end = 0; end < sound.size(); end += 512) {
            testing::write_file("CUT.VQN", sound.substr(0, end));
            read_whole("CUT");
        }
    }
}

} // namespace
} // namespace quav
