/*
 * Turns a sequential results file into records, one for each call, and writes the heads that
 * declare pointer tables. `read_sequential` takes a head and either acts on it at once (tables,
 * number width, part size) or gathers the data behind it in a `Growing` and delivers that. What
 * must outlast a call lives in `file.stream`: the width in force, the part size, the cuts of the
 * last record and a head read too early. A record without a count ends only where the next named
 * head begins, so that head is kept in `ahead` and used before anything more is read. Writing
 * shares the same `wide` flag, so a table of 8-byte records changes the width of the heads written
 * after it.
 */
#include "resultfile/records/sequential.h"

#include "resultfile/files/lines.h"
#include "resultfile/pages/values.h"
#include "resultfile/records/access.h"
#include "resultfile/records/groups.h"
#include "resultfile/records/reading.h"
#include "resultfile/records/tables.h"
#include "services/math/integers.h"
#include "services/system/iostatus.h"
#include "services/system/units.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <string>

namespace quav {
namespace {

constexpr std::size_t name_length = 8;
constexpr std::size_t narrow_width = 16;
constexpr std::size_t wide_width = 24;
constexpr std::size_t text_line = 72;

/// Reads a sequential file piece by piece. After a failure nothing more is read, and all numbers are 0.
class Stream {
public:
    explicit Stream(ResultFile& file) : file_(file) {}

    int status() const { return status_; }
    bool good() const { return status_ == 0; }
    bool met_too_large_number() const { return too_large_; }
    bool formatted() const { return file_.kind == "FORMATTED"; }

    /// In a file of wide numbers some heads are narrow all the same: their length tells.
    RecordHead head(bool may_be_wide) {
        RecordHead head;
        next();
        head.name = TextIn(name());
        // A head counts as wide when more than four narrow fields would fit behind its name. A
        // wide line of 8 + 4 * 24 = 104 columns gives (104 + 15 - 8) / 16 = 6, a wide record of 40
        // bytes gives 32 / 4 = 8, but narrow heads give 4 in both forms.
        const bool wide = may_be_wide && numbers_there(name_length, false) > head.V.size();
        const std::size_t there = std::min(numbers_there(name_length, wide), head.V.size());
        // Heads that change the width may carry fewer than four numbers; `there` limits what is
        // taken from them, and the others keep their initial value. With another name a short head
        // is an error.
        if (head.name.sub(1, 6) != "FORMAT") expect(head.V.size(), name_length, wide);
        take_numbers(std::span(head.V).first(there), wide, name_length);
        return head;
    }

    /// Numbers that follow a head: four to a line, or all in one unformatted record. There may be fewer than the file
    /// promises: room is made for those that it has.
    std::vector<double> numbers(std::size_t n, bool wide) {
        std::vector<double> values;
        // Formatted lines leave the columns of a name empty in front of the numbers, while an
        // unformatted record starts with its first number.
        const std::size_t at = formatted() ? name_length : 0;
        while (values.size() < n && good()) {
            next();
            const std::size_t begin = values.size();
            const std::size_t part = formatted() ? std::min<std::size_t>(n - begin, 4) : n;
            // Checked before room is made, so a huge `n` in a damaged file fails here instead of
            // asking for that much memory.
            expect(part, at, wide);
            if (!good()) break;
            values.resize(begin + part);
            take_numbers(std::span(values).subspan(begin), wide, at);
        }
        return values;
    }

    /// A line of text; in text groups it stands behind the columns of a name.
    std::string text(std::size_t characters, std::size_t column) {
        next();
        if (!formatted()) column = 0;
        // Empty after a failure, so the caller gets a line of blanks and has to ask `good()`. A
        // line shorter than `column` also gives blanks, since the start is held within its length.
        const std::string_view all = content();
        std::string line(all.substr(std::min(column, all.size()), characters));
        line.resize(characters, ' ');
        return line;
    }

private:
    void next() {
        // Keeps the first failure: later calls neither read on nor overwrite the status that is
        // reported in the end.
        if (!good()) return;
        status_ = formatted() ? read_line(file_.file, line_) : read_record(file_.file, bytes_);
    }
    std::string_view content() const {
        if (!good()) return {};
        return formatted() ? std::string_view(line_)
                           : std::string_view(reinterpret_cast<const char*>(bytes_.data()), bytes_.size());
    }
    std::size_t width_of(bool wide) const { return formatted() ? (wide ? wide_width : narrow_width) : (wide ? 8 : 4); }
    std::string_view name() const { return content().substr(0, name_length); }

    /// How many numbers stand from a column on. The last one of a line may stand at the left of its field.
    std::size_t numbers_there(std::size_t at, bool wide) const {
        const std::size_t width = width_of(wide);
        // Trailing blanks are dropped and all but one column of a field added again, so a single
        // character is enough to count as a number. With "1.0" at the left of the fourth narrow
        // field the text ends at column 59, and (59 + 15 - 8) / 16 is still 4. Unformatted records
        // count whole fields only.
        const std::size_t length = formatted() ? TextIn(content()).trimmed().size() + width - 1 : content().size();
        return length > at ? (length - at) / width : 0;
    }
    void expect(std::size_t n, std::size_t at, bool wide) {
        // Must come before `take_numbers`, which cuts its fields out of the content without
        // looking at the length again.
        if (good() && numbers_there(at, wide) < n) status_ = io_record_too_short;
    }

    void take_numbers(std::span<double> values, bool wide, std::size_t at) {
        const std::size_t width = width_of(wide);
        for (double& value : values) {
            if (!good()) return;
            const std::string_view field = content().substr(at, width);
            if (formatted()) {
                status_ = read_real(field, value);
                // Belongs to the field read last. The loop stops at the first one that fails, so
                // after a failure it tells whether that field was too large or no number at all.
                too_large_ = std::isinf(value);
                if (too_large_) value = 0;
            } else if (wide) {
                std::memcpy(&value, field.data(), width);
            } else {
                float single;
                std::memcpy(&single, field.data(), width);
                // Narrow unformatted numbers are 4-byte floats and are widened here; wide ones are
                // copied as they stand.
                value = single;
            }
            at += width;
        }
    }

    ResultFile& file_;
    int status_ = 0;
    bool too_large_ = false;
    std::string line_;
    std::vector<std::byte> bytes_;
};

/// A record as it grows: nothing is reserved by a count that the file gives.
struct Growing {
    std::vector<double> values;
    // Offsets in the delivered record between which its parts lie. They are noted before each line
    // or unformatted record is read, so the last one may equal the length when nothing more
    // followed.
    std::vector<int> cuts;
    bool counted = false; ///< the file gives the record's length

    void cut_here() { cuts.push_back(static_cast<int>(values.size())); }
    void deliver(ResultRecord& record) {
        const std::span<double> target = record.doubles(static_cast<int>(values.size()));
        std::copy(values.begin(), values.end(), target.begin());
    }
    /// The same with texts behind the numbers.
    void deliver(ResultRecord& record, std::span<const std::int32_t> items) {
        // Text makes the whole record single precision: a packed item is an `int32_t` whose bits
        // are kept unchanged in a float, which a conversion of its value would destroy.
        const std::span<float> target = record.singles(static_cast<int>(values.size() + items.size()));
        std::transform(values.begin(), values.end(), target.begin(),
                       [](double value) { return static_cast<float>(value); });
        std::transform(items.begin(), items.end(), target.begin() + std::ssize(values),
                       [](std::int32_t item) { return std::bit_cast<float>(item); });
        // The first number becomes the total length, whatever the head held there. Four numbers
        // and two texts of two items each give 8.
        target[0] = static_cast<float>(target.size());
    }
};

constexpr int most_values = 1 << 28; ///< of one record; more is damage

/// A count that the file gives; nothing when it cannot be one.
std::optional<int> count_of(double value) {
    // Negative values, and those that `nearest_integer` gives nothing for, are no counts either.
    // Callers decide whether that means damage or 0.
    const auto count = nearest_integer(value);
    return count && *count >= 0 && *count <= most_values ? count : std::nullopt;
}

/// Reads lines of text into text items behind the head's numbers.
/// @param level  debug level from which they are shown
void read_lines_of(Stream& stream, std::span<const std::pair<int, int>> lines, std::size_t column, int level,
                   Growing& grown, ResultRecord& record) {
    // Kept apart from the numbers until the end, because the record holds them as bit patterns and
    // not as values.
    std::vector<std::int32_t> items;
    const std::size_t numbers = grown.values.size();
    grown.cut_here();
    for (const auto& [count, characters] : lines)
        for (int i = 0; i < count; ++i) {
            const std::string line = stream.text(static_cast<std::size_t>(characters), column);
            // Leaves without delivering; `read_sequential` sees the failed stream and reports the
            // error.
            if (!stream.good()) return;
            if (traced(level)) library_line("     " + line);
            std::array<std::int32_t, 21> item{};
            std::int64_t n;
            std::int64_t packed;
            TXIT02(line, n, item, packed, 1);
            // Only the first `packed` items are in use; the rest of the array is filler.
            items.insert(items.end(), item.begin(), item.begin() + packed);
            // The end of each line is a cut as well, counted from the start of the record, hence
            // the numbers in front.
            grown.cuts.push_back(static_cast<int>(numbers + items.size()));
        }
    grown.deliver(record, items);
}

/// The other values of a counted record.
void read_counted(Stream& stream, SequentialState& state, int length, Growing& grown) {
    // Reads until `length` values are there, the head's own included. With 6 values four come from
    // the head and two from what follows; a length up to 4 reads nothing. An end of file on the
    // way is an error here, since the count promised more.
    while (std::ssize(grown.values) < length && stream.good()) {
        const auto left = static_cast<std::size_t>(length) - grown.values.size();
        grown.cut_here();
        // Without a part size the other values of an unformatted record come as heads with a blank
        // name, four to each. The last one may hold filler: with two values left only its first
        // two are taken.
        if (!stream.formatted() && state.record_size == 0) {
            const RecordHead more = stream.head(state.wide);
            if (!more.name.blank()) {
                // A named head means that the record is shorter than its count. It already belongs
                // to the next record, so it is kept for the next call instead of being lost.
                state.ahead = more;
                return;
            }
            grown.values.insert(grown.values.end(), more.V.begin(),
                                more.V.begin() + static_cast<std::ptrdiff_t>(std::min<std::size_t>(left, 4)));
            continue;
        }
        // A formatted line never holds more than four values; an unformatted part holds as many as
        // the last IRECSIZE said.
        const std::size_t part = stream.formatted() ? 4 : static_cast<std::size_t>(state.record_size);
        const std::vector<double> values = stream.numbers(std::min(left, part), state.wide);
        if (!stream.formatted() && traced(3)) {
            std::string line = "     " + edit_integer(std::ssize(grown.values) + 1, 8);
            for (const double value : values) line += edit_exponent(value, 16, 8);
            library_line(line);
        }
        grown.values.insert(grown.values.end(), values.begin(), values.end());
    }
}

/// Further heads without a name belong to the record.
void read_uncounted(Stream& stream, SequentialState& state, Growing& grown) {
    for (;;) {
        grown.cut_here();
        const RecordHead more = stream.head(state.wide);
        if (stream.status() == io_end_of_file) {
            // Running out of file is the regular end of such a record. The made-up head lets this
            // record be delivered first and the end be reported by the next call; it also keeps
            // `read_sequential` from taking the stream's status for a failure.
            state.ahead = RecordHead{"ENDFILE", {}};
            return;
        }
        if (!stream.good()) return;
        if (!more.name.blank()) {
            state.ahead = more;
            return;
        }
        grown.values.insert(grown.values.end(), more.V.begin(), more.V.end());
    }
}

/// Hands a pointer table on to the file that is written.
int take_table(Stream& stream, const SequentialState& state, const RecordHead& head, int n) {
    std::array<int, 3> ITAB{};
    // Short form, with fewer than four numbers: no type is given and the sizes follow the count
    // directly. So -3, 7, 9 declares two sizes, 7 and 9, and gets type 2.
    int IND = n - 1;
    std::vector<double> values(head.V.begin(), head.V.end());
    if (n >= 4) {
        if (n > 16) return table_failed;
        // The first four numbers came with the head. The others are narrow whatever the width in
        // force, just as `write_rest` writes them.
        const std::vector<double> rest = stream.numbers(static_cast<std::size_t>(n) - 4, false);
        values.insert(values.end(), rest.begin(), rest.end());
        IND = nearest_integer(values[1]).value_or(0);
    }
    const std::size_t sizes = n >= 4 ? 2 : 1;
    // The last digit of the type tells how many sizes there are, at least one and at most three.
    // For 203 they are values 2 to 4, and the width would be value 5.
    const int references = std::clamp(IND % 10, 1, 3);
    for (std::size_t i = 0; i < static_cast<std::size_t>(references) && sizes + i < values.size(); ++i)
        ITAB[i] = nearest_integer(values[sizes + i]).value_or(0);
    const auto width_at = static_cast<std::size_t>(references + 2);
    const int width =
        n >= 4 && width_at < values.size() ? static_cast<int>(truncated_integer(values[width_at]).value_or(0)) : 0;
    // Types from 200 on stand for 8-byte records. A table that names no width takes the one in
    // force, so type 22 behind a FORMAT24 head becomes 222.
    if (width == 24 || (width == 0 && state.wide)) IND = IND % 100 + 200;
    // Numbers from a failed read must not declare a table; the caller checks the stream before it
    // looks at this status.
    if (!stream.good()) return 0;
    int status;
    PTAB73(head.name, ITAB, IND, status);
    return status;
}

/// Status of a head that changes the width of the numbers; nothing when it is another one.
std::optional<int> take_format(SequentialState& state, const RecordHead& head) {
    if (head.name.sub(1, 6) != "FORMAT") return std::nullopt;
    const bool named = head.name == "FORMAT16" || head.name == "FORMAT24";
    // The two full names settle the width by themselves. Another name that begins with FORMAT
    // gives it as its second number, where 24.16 is cut to 24.
    const int width = named ? (head.name == "FORMAT24" ? 24 : 16) : truncated_integer(head.V[1]).value_or(0);
    // Any other width above 16 leaves the head to be treated like the rest, and `state.wide` as it
    // was.
    if (width > 16 && width != 24) return std::nullopt;
    state.wide = width == 24 && (named || truncated_integer(head.V[0]).value_or(0) > 16);
    return width == 24 ? record_wide_numbers : 0;
}

int end_of_data() {
    library_line("     End of result file data.");
    return record_stream_end;
}

int read_failed(const ResultFile& file, const Stream& stream) {
    if (stream.formatted()) {
        library_line(stream.met_too_large_number()
                         ? "     Overflow or Underflow occurred when reading formatted results file."
                         : "     Error reading formatted results file.");
        library_line("     Status" + edit_integer(stream.status(), 6) + " Unit" + edit_integer(file.file, 4));
    } else {
        library_line("     Error reading unformatted results file.");
        library_line("     Status" + edit_integer(stream.status(), 8) + " Unit" + edit_integer(file.file, 4) +
                     " Record length" + edit_integer(file.stream.record_size, 8));
    }
    Text<132> text;
    IOSTXT(stream.status(), text);
    library_line("     " + text.str());
    return stream.formatted() ? record_formatted_error : record_unformatted_error;
}

/// Reads what follows a data record's head. The status is that of its data group.
int read_body(Stream& stream, SequentialState& state, const RecordHead& head, Growing& grown, ResultRecord& record) {
    int NREF;
    int IREC;
    int status;
    FDGR73(head.name, NREF, IREC, status);
    const auto& V = head.V;
    const bool nodes = head.name == "BNWALO";
    if (nodes || head.name == "BEWALO1") {
        const std::int64_t V3 = count_of(V[2]).value_or(0);
        const std::int64_t V4 = count_of(V[3]).value_or(0);
        // Worked out in 64 bits: two counts of up to 2^28 each multiply to about 2^58 at most,
        // which fits and can then be compared with the limit. With V3 = 3 and V4 = 2 the lengths
        // are 5 + 2 * 4 = 13 and 6 + 2 * 13 = 32.
        const std::int64_t length = nodes ? 5 + V4 * (V3 + 1) : 6 + V4 * (3 * V3 + 4);
        if (length > most_values) return record_destroyed;
        grown.counted = true;
        grown.values = {static_cast<double>(length), V[0], V[1], V[2], V[3]};
        // The length includes itself and the head's four numbers, so 13 leaves 8: two formatted
        // lines or a single unformatted record. These numbers are narrow even when the heads are
        // wide.
        for (std::int64_t left = length - 5; left > 0 && stream.good();) { // one transfer
            grown.cut_here();
            const std::vector<double> part = stream.numbers(
                static_cast<std::size_t>(stream.formatted() ? std::min<std::int64_t>(left, 4) : left), false);
            grown.values.insert(grown.values.end(), part.begin(), part.end());
            left -= std::ssize(part);
        }
        status = 0;
    } else if (IREC == 4) {
        const int first = count_of(V[2]).value_or(0);
        const int second = count_of(V[3]).value_or(0);
        grown.values.assign(V.begin(), V.end());
        // Each of the two numbers packs lines and characters: 104 is one line of four characters,
        // 0 is none.
        read_lines_of(stream, std::array{std::pair(first / 100, first % 100), std::pair(second / 100, second % 100)},
                      name_length, 3, grown, record);
        return status;
    } else if (IREC < 2) {
        const auto length = count_of(V[0]);
        if (!length) return record_destroyed;
        grown.counted = true;
        // The count is itself the first value, so one is kept even for a count of 0, and a count
        // of 2 takes just two of the head's four.
        grown.values.assign(V.begin(), V.begin() + std::clamp(*length, 1, 4));
        read_counted(stream, state, *length, grown);
    } else {
        // The first place is held free for the length, which is known only after the last nameless
        // head. One head and one more of these give 1 + 4 + 4 = 9.
        grown.values = {0, V[0], V[1], V[2], V[3]};
        read_uncounted(stream, state, grown);
        grown.values[0] = static_cast<double>(grown.values.size());
    }
    grown.deliver(record);
    return status;
}

} // namespace

int read_sequential(ResultFile& file, TextByMode IDGR, ResultRecord& record) {
    SequentialState& state = file.stream;
    state.cuts.clear();
    for (;;) {
        // A fresh stream for every head: its status starts at 0, and only `state` carries over.
        Stream stream(file);
        const RecordHead head = state.ahead ? *state.ahead : stream.head(state.wide);
        state.ahead.reset();
        if (stream.status() == io_end_of_file) return end_of_data();
        if (!stream.good()) return read_failed(file, stream);

        if (traced(2)) trace_call("GREC73", head.name);
        if (traced(3)) trace_values(head.name, head.V);

        // A first number that rounds below zero announces a table, whatever the name, so this
        // comes before the names are looked at. The caller's name stays untouched, as tables are
        // not reported as records.
        const int first = nearest_integer(head.V[0]).value_or(0);
        if (first < 0) {
            const int status = take_table(stream, state, head, -first);
            if (!stream.good()) return read_failed(file, stream);
            if (status < 0) return status;
            continue;
        }
        IDGR.set(head.name);
        // With another first number IEND is no end mark but is delivered further down as a record
        // of four values.
        if (head.name == "IEND" && (first == 0 || first == 1 || first == 2 || first == 4)) {
            if (traced(1))
                library_line(first == 1 ? "     End of superelement results." : "     End of result file data.");
            return first == 1 ? record_set_end : record_file_end;
        }
        if (head.name == "ENDFILE") return end_of_data();
        if (head.name == "IRECSIZE") {
            state.record_size = count_of(head.V[1]).value_or(0);
            continue;
        }
        if (const auto format = take_format(state, head)) {
            // A change that has a status of its own goes to the caller as a record without values;
            // going back to narrow numbers is silent.
            if (*format != 0) return *format;
            continue;
        }
        if (head.name.blank()) {
            library_line("     Unsupported data type ignored.");
            continue;
        }

        Growing grown;
        int status = 0;
        if (head.name == "TEXT" || head.name == "DATE") {
            grown.values = {5, head.V[0], head.V[1], head.V[2], head.V[3]};
            read_lines_of(stream, std::array{std::pair(count_of(head.V[2]).value_or(0), int{text_line})}, 0, 1, grown,
                          record);
        } else if (head.name == "IEND") {
            grown.values.assign(head.V.begin(), head.V.end());
            grown.deliver(record);
        } else {
            status = read_body(stream, state, head, grown, record);
        }
        // A failed stream with a head in `ahead` is an end of file that has been dealt with
        // already, not an error.
        if (!stream.good() && !state.ahead) return read_failed(file, stream);
        state.cuts = std::move(grown.cuts);
        state.counted = grown.counted;
        return status;
    }
}

namespace {

int write_numbers(const ResultFile& file, TextIn name, std::span<const double> values, bool wide) {
    // The name is always filled up to 8 characters, because the numbers are found by their column.
    std::string line(Text<8>(name).view());
    for (const double value : values) {
        const auto single = static_cast<float>(value);
        if (file.kind == "FORMATTED")
            line += wide ? edit_exponent(value, wide_width, 16, 1) : edit_exponent(value, narrow_width, 8, 1);
        else if (wide)
            line.append(reinterpret_cast<const char*>(&value), sizeof value);
        else
            line.append(reinterpret_cast<const char*>(&single), sizeof single);
    }
    return file.kind == "FORMATTED" ? write_line(file.file, line)
                                    : write_record(file.file, std::as_bytes(std::span(line)));
}

/// Numbers behind a head, which have no name in an unformatted file.
int write_rest(const ResultFile& file, std::span<const double> values) {
    if (values.empty()) return 0;
    // One line is enough: a table has at most 2 + 3 + 1 = 6 numbers, so no more than two are left
    // behind the head.
    if (file.kind == "FORMATTED") return write_numbers(file, "", values, false);
    const std::vector<float> singles(values.begin(), values.end());
    return write_record(file.file, std::as_bytes(std::span(singles)));
}

} // namespace

// Type 203 with sizes 3, 4, 5 gives -6, 203, 3, 4, 5, 24.16: four numbers in the head and two
// behind it. Type 122 with sizes 7, 9 gives -4, 22, 7, 9, as the hundreds are dropped below 200.
int write_table_record(ResultFile& file, TextIn IDGR, std::span<const std::int64_t, 3> ITAB, int IND) {
    constexpr double width_mark = 24.16;
    const bool wide = IND >= 200;
    if (IND < 0 || (!wide && predefined_type(IDGR))) return 0;
    std::vector<double> values = {0, static_cast<double>(IND % 100 + (wide ? 200 : 0))};
    for (int i = 0; i < std::clamp(IND % 10, 1, 3); ++i)
        values.push_back(static_cast<double>(ITAB[static_cast<std::size_t>(i)]));
    if (wide) values.push_back(width_mark);
    // Filled up with zeros to at least four, which also makes `take_table` read the long form,
    // where the second number is the type.
    values.resize(std::max<std::size_t>(values.size(), 4));
    values[0] = -static_cast<double>(values.size());

    const std::span<const double> all = values;
    int status = write_numbers(file, IDGR, all.first(4), file.stream.wide);
    if (status == 0) status = write_rest(file, all.subspan(4));
    if (status != 0 || !wide || file.stream.wide) return status;
    // The width is announced once, behind the first table of 8-byte records; from then on heads of
    // tables are written wide too, while `write_rest` stays narrow.
    file.stream.wide = true;
    if (file.kind != "FORMATTED") return write_numbers(file, "FORMAT24", std::array{2.0, width_mark, 0.0, 0.0}, false);
    return write_line(file.file, "FORMAT24" + edit_fixed(2, narrow_width, 2) + edit_fixed(width_mark, narrow_width, 2));
}

} // namespace quav
