/*
 * Checks reading and writing of sequential results files, mostly by making a small stream, reading
 * it back through `GREC73` and comparing all records as text. `StreamWriter` builds the stream
 * without the code under test, so a mistake in the layout cannot cancel itself out; only the test
 * of written tables lets `PTAB73` make the file. Most cases run for both the formatted and the
 * unformatted form. Writer and reader use the same unit, so the writer must be gone before `use`
 * opens the file, and `release` has to come before the next round.
 */
#include "resultfile/records/sequential.h"

#include "resultfile/records/groups.h"
#include "resultfile/records/reading.h"
#include "resultfile/records/tables.h"
#include "resultfile/records/testing.h"
#include "services/system/files.h"
#include "services/text/editing.h"

#include <sstream>

namespace quav {
namespace {

constexpr int unit = 30;

class SequentialFiles : public testing::ResultsFileTest {
protected:
    // Also frees the unit when a test stops early at a failed assertion, so that the next one can
    // open it.
    ~SequentialFiles() override { release(); }

    static void use(const char* kind, const char* form, const char* name, const char* status = "OLD") {
        int error;
        FILOPN(unit, "", name, "", status, form, error);
        ASSERT_EQ(error, 0);
        int none = 0;
        RFST73(unit, kind, none, "DEFAULT", 0, error);
    }
    static void release() {
        int none = 0;
        int error;
        // Both kinds are given back because it is not recorded here which one `use` connected.
        for (const char* kind : {"FORMATTED", "UNFORMATTED"}) RFST73(-unit, kind, none, "DEFAULT", 0, error);
        close_unit(unit);
    }

    /// All records up to the end, a line each: name, status, values.
    static std::string read_all() {
        std::ostringstream all;
        all.precision(10);
        ResultRecord record;
        int status = 0;
        for (int n = 0; n < 50 && status >= 0; ++n) {
            Text<8> name;
            GREC73(name, record, status);
            all << name.str() << " " << status;
            for (int k = 1; k <= record.size(); ++k) {
                int at = k;
                // Texts are looked for only behind the fourth value. `text` moves `at` to the
                // place behind the text, and the loop adds one itself, hence `at - 1` below.
                const auto text = k > 4 ? record.text(at) : std::nullopt;
                if (text && !text->empty())
                    all << " '" << TextIn(*text).str() << "'";
                else
                    all << " " << record.real(k).value();
                k = text && !text->empty() ? at - 1 : k;
            }
            all << "\n";
        }
        return all.str();
    }
};

/// Writes a stream in either form.
class StreamWriter {
public:
    explicit StreamWriter(bool formatted) : formatted_(formatted) {
        int error;
        FILOPN(unit, "", "stream", "", "UNKNOWN", formatted ? "FORMATTED" : "UNFORMATTED", error);
    }
    ~StreamWriter() { close_unit(unit); }

    // Writes as many numbers as it is given, without filling up to four, so that short heads can
    // be made on purpose.
    void head(const std::string& name, const std::vector<double>& values) {
        std::string line(Text<8>(name).view());
        for (const double value : values) {
            const auto single = static_cast<float>(value);
            if (formatted_)
                line += edit_exponent(value, wide ? 24 : 16, wide ? 16 : 8, 1);
            else if (wide)
                line.append(reinterpret_cast<const char*>(&value), 8);
            else
                line.append(reinterpret_cast<const char*>(&single), 4);
        }
        put(line);
    }
    // In a formatted file the text stands behind the eight columns of a name; an unformatted
    // record starts with it.
    void text(const std::string& line) { put(formatted_ ? std::string(8, ' ') + line : line); }

    // Width of the heads that follow. It is set by hand, so a test can put narrow heads among wide
    // ones.
    bool wide = false;

private:
    void put(const std::string& line) {
        if (formatted_)
            write_line(unit, line);
        else
            write_record(unit, std::as_bytes(std::span(line)));
    }
    bool formatted_;
};

TEST_F(SequentialFiles, are_read_record_by_record) {
    for (const bool formatted : {true, false}) {
        {
            StreamWriter file(formatted);
            // 16777216 is 2^24, up to which a float holds every integer, so it survives the narrow
            // form. The 16777217 further down would not, and shows that wide numbers are read in
            // full.
            file.head("GNODE", {1, 16777216, 6, 7});
            file.head("HIERARCH", {6, 1, 2, 3}); // six values, two of them on a further line
            file.head("", {4, 5, 0, 0});
            // 104 is one line of four characters. Each text takes two items, so the length becomes
            // 4 + 2 + 2 = 8, in place of the 0 given here.
            file.head("TDSETNAM", {0, 3, 104, 104}); // a name and a line, of four characters each
            file.text("deck");
            file.text("main");
            file.head("", {1, 2, 3, 4}); // nobody's
            file.head("FORMAT24", {2, 24.16, 0, 0});
            file.wide = true;
            file.head("RDRESREF", {4, 1, 0.1, 16777217});
            file.head("FORMAT16", {0, 0, 0, 0});
            file.wide = false;
            file.head("GCOORD", {1, 2, 3, 4});
            file.head("", {5, 6, 7, 8});
            file.head("IEND", {1, 0, 0, 0});
            file.head("IEND", {0, 0, 0, 0});
        }
        use(formatted ? "FORMATTED" : "UNFORMATTED", formatted ? "FORMATTED" : "UNFORMATTED", "stream");
        // The nameless head behind the texts and the FORMAT16 head leave no line, while FORMAT24
        // does. GCOORD has no count: its length 9 is made up of itself and two times four values.
        EXPECT_EQ(read_all(), "GNODE 7309 5 1 16777216 6 7\n"
                              "HIERARCH 7309 6 1 2 3 4 5\n"
                              "TDSETNAM 7309 8 3 104 104 'deck' 'main'\n"
                              "FORMAT24 7354\n"
                              "RDRESREF 7331 4 1 0.1 16777217\n"
                              "GCOORD 7309 9 1 2 3 4 5 6 7 8\n"
                              "IEND 7302\n"
                              "IEND 7301\n"
                              " -7301\n");
        release();
    }
}

TEST_F(SequentialFiles, have_narrow_heads_among_wide_ones) {
    for (const bool formatted : {true, false}) {
        const char* const form = formatted ? "FORMATTED" : "UNFORMATTED";
        {
            StreamWriter file(formatted);
            // Two numbers are enough here, whereas the GCOORD head with three at the end of this
            // test must fail.
            file.head("FORMAT24", {2, 24.16});
            file.head("RVSTRESS", {-4, 22, 7, 9}); // a table
            file.wide = true;
            // A number beyond 10^9 and, below, a third to ten digits would both come out changed
            // if they passed through a float anywhere.
            for (const double node : {1.0, 2.0}) file.head("GNODE", {1000000007 + node, node, 6, 123456});
            file.wide = false;
            // Narrow although FORMAT24 is in force: its length alone tells, and its four values
            // must join the second GNODE record.
            file.head("", {8, 9, 0, 0}); // more of the second one
            file.wide = true;
            for (const double node : {1.0, 2.0}) file.head("GCOORD", {node, 0.333, 1 / 3.0, -2});
            file.head("IEND", {0, 0, 0, 0});
        }
        // The table in the stream needs a results file to go to; `held_groups` shows below that it
        // arrived there.
        ASSERT_EQ(open("MADE", 2, "NEW"), "EMPTY");
        use(form, form, "stream");
        int error;
        RFST73(unit, form, 2, "KELDOR", 0, error);
        EXPECT_EQ(read_all(), "FORMAT24 7354\n"
                              "GNODE 7309 5 1000000008 1 6 123456\n"
                              "GNODE 7309 9 1000000009 2 6 123456 8 9 0 0\n"
                              "GCOORD 7309 5 1 0.333 0.3333333333 -2\n"
                              "GCOORD 7309 5 2 0.333 0.3333333333 -2\n"
                              "IEND 7301\n"
                              " -7301\n");
        ASSERT_EQ(held_groups().size(), 1U);
        EXPECT_EQ(held_groups()[0].N, (std::array<std::int64_t, 3>{7, 9, 0}));
        release();
        {
            StreamWriter file(formatted);
            file.head("GCOORD", {1, 2, 3}); // only "FORMAT" heads may be short
        }
        use(form, form, "stream");
        EXPECT_EQ(read_all(), formatted ? " -7326\n" : " -7327\n");
        release();
    }
}

TEST_F(SequentialFiles, tell_a_number_too_large_from_what_is_none) {
    // The first value is a proper number beyond the range of a double, the second is no number.
    // Both end with the same status, so only the printed message tells them apart.
    for (const auto& [value, line] : {std::pair{"1.0E+999", "     Overflow or Underflow occurred when reading"},
                                      {"1.0X", "     Error reading formatted results file.\n     Status   616"}}) {
        std::string head = "GCOORD  ";
        for (const char* number : {value, "1.0", "2.0", "3.0"}) head += Text<16>(number).view();
        testing::write_file("stream", head + "\n");
        use("FORMATTED", "FORMATTED", "stream");
        EXPECT_EQ(read_all(), " -7326\n");
        EXPECT_EQ(printed(line), 1) << screen();
        release();
    }
}

TEST_F(SequentialFiles, are_cut_to_the_callers_array_and_delivered_in_parts) {
    {
        StreamWriter file(true);
        file.head("HIERARCH", {10, 2, 3, 4});
        file.head("", {5, 6, 7, 8});
        file.head("", {9, 10});
        file.head("GCOORD", {1, 2, 3, 4});
    }
    use("FORMATTED", "FORMATTED", "stream");
    // Room for seven values, but the record of ten is cut at 4 and 8. Only whole parts are handed
    // out, so the first call gives four, not seven.
    std::array<float, 7> values{};
    int n, status;
    Text<8> name;
    GREC73(name, n, values, 7, status);
    EXPECT_EQ(n, 4);
    EXPECT_EQ(status, record_cut);
    EXPECT_EQ(values[0], 10);
    // The next part has four values and does not fit into three. The failed call uses nothing up:
    // the one after it still gets all six that are left.
    GREM73(name, n, {}, 0, 0, values, 3, status);
    EXPECT_EQ(status, record_no_part);
    GREM73(name, n, {}, 0, 0, values, 7, status);
    EXPECT_EQ(n, 6);
    EXPECT_EQ(status, record_read);
    EXPECT_EQ(values[5], 10);
    GREC73(name, n, values, 7, status);
    EXPECT_EQ(name, "GCOORD");
    EXPECT_EQ(n, 5);
    GREC73(name, n, values, 7, status);
    EXPECT_EQ(status, record_stream_end);
    GREM73(name, n, {}, 0, 0, values, 7, status);
    EXPECT_EQ(status, record_beyond); // not the record before the end
}

TEST_F(SequentialFiles, carry_tables_to_the_file_that_is_written) {
    for (const char* form : {"FORMATTED", "UNFORMATTED"}) {
        int error, status;
        int none = 0;
        FILOPN(unit, "", "tables", "", "UNKNOWN", form, error);
        RFST73(none, "DEFAULT", unit, form, 0, error);
        // Written as 22, since the hundreds count only from 200 on; the line compared below shows
        // it.
        PTAB73("RVSTRESS", std::array{7, 9, 0}, 122, status);
        PTAB73("RVWIDE", std::array{3, 4, 5}, 203, status);
        // Comes behind the FORMAT24 head that the table before it caused, so its own head is wide.
        // Last digit 0 still means one size.
        PTAB73("RVPLAIN", std::array{6, 0, 0}, 200, status);
        PTAB73("GNODE", std::array{7, 0, 0}, 31, status); // everybody knows it
        release();
        if (std::string(form) == "FORMATTED") {
            std::istringstream text(testing::content("tables"));
            std::string line;
            std::getline(text, line);
            EXPECT_EQ(line, "RVSTRESS -4.00000000E+00  2.20000000E+01  7.00000000E+00  9.00000000E+00");
        }

        Text<7> made = "NEW";
        OPEN73(2, "", "MADE", ".VQN", made);
        use(form, form, "tables");
        RFST73(unit, form, 2, "KELDOR", 0, error);
        // The tables themselves are no records: of the whole file only the change of width and the
        // end are seen.
        EXPECT_EQ(read_all(), "FORMAT24 7354\n -7301\n");
        ASSERT_EQ(held_groups().size(), 3U);
        EXPECT_EQ(held_groups()[0].type, 122);
        EXPECT_EQ(held_groups()[0].N, (std::array<std::int64_t, 3>{7, 9, 0}));
        EXPECT_EQ(held_groups()[1].type, 203);
        EXPECT_EQ(held_groups()[1].N, (std::array<std::int64_t, 3>{3, 4, 5}));
        EXPECT_EQ(held_groups()[2].type, 200);
        EXPECT_EQ(held_groups()[2].N[0], 6);
        release();
        close_results_file(2);
    }
}

TEST_F(SequentialFiles, end_with_an_error_where_they_are_damaged) {
    for (const bool formatted : {true, false}) {
        // In turn: more values promised than the file has, two counts beyond the limit, a negative
        // number that announces a table instead of a count, and a second head with only two of its
        // four values.
        const std::pair<double, std::vector<double>> cases[] = {
            {1000, {5, 6, 7, 8}}, {2e9, {5, 6, 7, 8}}, {1e30, {5, 6, 7, 8}}, {-7, {5, 6, 7, 8}}, {8, {5, 6}}};
        for (const auto& [length, more] : cases) {
            {
                StreamWriter file(formatted);
                file.head("HIERARCH", {length, 2, 3, 4});
                file.head("", more);
            }
            use(formatted ? "FORMATTED" : "UNFORMATTED", formatted ? "FORMATTED" : "UNFORMATTED", "stream");
            ResultRecord record;
            int status;
            Text<8> name;
            GREC73(name, record, status);
            EXPECT_LT(status, 0) << length;
            // A caller must not find part of a damaged record, even where its first values could
            // be read.
            EXPECT_TRUE(record.empty());
            release();
        }
    }
}

} // namespace
} // namespace quav
