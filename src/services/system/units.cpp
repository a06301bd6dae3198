/*
 * Carries out sequential input and output by unit number on top of C streams. Writes pass through
 * `prepare_to_write` and reads through `prepare_to_read`; both look at what was done last on the
 * unit, because a stream needs repositioning when it changes direction and an old tail must be cut
 * off before new text. Units 5 and 6 fall back to standard input and output while the table has no
 * entry for them. The first failed write stays with its unit until closing, so callers may ignore
 * single results and ask once at the end. Direct-access files share the table, but only their
 * names, closing and lookup are handled here.
 */
#include "services/system/units.h"

#include "platform/characters.h"
#include "platform/filenames.h"
#include "services/output/boxes.h"
#include "services/system/blockfile.h"
#include "services/system/streams.h"
#include "services/text/helpers.h"
#include "services/text/iotext.h"

#include <cerrno>
#include <climits>
#include <cstdio>
#include <map>
#include <optional>
#include <set>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace quav {
namespace {

constexpr int input_unit = 5;
constexpr int output_unit = 6;

// Holds either a C stream or a block file. With `blocks` set, `file` stays null, so a function
// must test `blocks` before it touches the stream.
struct Unit : Stream {
    std::string name;
    UnitForm form = UnitForm::text;
    int record_length = 0;
    // Decides whether a write must first cut the file and whether data may still wait in the
    // stream's buffer. Each operation that moves or uses the stream has to keep it current.
    enum class Last { positioned, read, written } last = Last::positioned;
    bool past_end = false;  ///< the end of the file was read: stepping back only takes that back
    bool line_open = false; ///< characters were written without ending their line
    // A byte offset, not a count of characters. After a failed write `put` cuts the file back to
    // it.
    off_t end = 0;          ///< of the text written last
    int failure = 0;

    std::optional<BlockFile> blocks;
    std::int64_t record_bytes = 0;
};

struct UnitTable {
    std::map<int, Unit> units;
    std::set<int> shown;
    bool line_open = false; ///< on standard output
    int failure = 0;        ///< on standard output
    int lost = 0;           ///< the first failure of a unit whose closing nobody asked about

    // Runs at a normal end of the program too, so units left open are still flushed and their
    // failures told.
    ~UnitTable() { close_units(); }
};
UnitTable table;

Unit* find(int unit) {
    const auto found = table.units.find(unit);
    return found == table.units.end() ? nullptr : &found->second;
}

// Keeps the first failure but returns the present one: after a full disk, a later
// `io_record_overflow` goes to the caller while `failure` still says disk full.
int note(int& failure, int status) {
    if (failure == 0) failure = status;
    return status;
}

/// Characters for standard output, seen at once and in order with what goes to standard error.
int show(std::string_view text, bool end_line) {
    const std::string shown = to_utf8(text);
    errno = 0;
    bool good = std::fwrite(shown.data(), 1, shown.size(), stdout) == shown.size();
    // `putc` stands before `good` so that the line end is tried even when the text failed; the
    // `fflush` below follows the same pattern.
    if (end_line) good = std::putc('\n', stdout) != EOF && good;
    good = std::fflush(stdout) == 0 && good;
    table.line_open = !end_line;
    return good ? 0 : note(table.failure, stream_error());
}

/// The unit, ready to be written at its position; what an old file held behind it is dropped.
int prepare_to_write(int number, UnitForm form, Unit*& unit) {
    // Looks the unit up again and refuses block files and the wrong form before anything is
    // changed. Those refusals are not remembered as failures, whereas a write to a read-only unit
    // is.
    unit = find(number);
    if (unit == nullptr) return io_not_open;
    if (unit->blocks || unit->form != form) return io_wrong_access;
    if (!unit->writable) return note(unit->failure, io_read_only);
    if (unit->appending) {
        fseeko(unit->file, 0, SEEK_END); // where other runs may have written, too
    } else if (unit->last != Unit::Last::written && is_plain(unit->file)) {
        // Only the first write after a read or a move cuts the file; later writes of the series
        // find `written` and skip this. The seek by 0 lets the stream turn from reading to writing
        // and drops what was read ahead, so that `ftello` and the descriptor agree on the place to
        // cut.
        if (fseeko(unit->file, 0, SEEK_CUR) != 0 || ftruncate(fileno(unit->file), ftello(unit->file)) != 0)
            return note(unit->failure, stream_error());
    }
    // Within a series `put` advances `end` itself. An appending unit asks anew each time, since
    // other runs may have made the file longer.
    if (unit->last != Unit::Last::written || unit->appending) unit->end = ftello(unit->file);
    unit->last = Unit::Last::written;
    unit->past_end = false;
    return 0;
}

/// Hands over what was written before the place in the file changes: stepping would lose a failure.
int settle(Unit& unit) {
    if (unit.last != Unit::Last::written || std::fflush(unit.file) == 0) return 0;
    return note(unit.failure, stream_error());
}

int prepare_to_read(int number, UnitForm form, Unit*& unit) {
    unit = find(number);
    if (unit == nullptr) return io_not_open;
    if (unit->blocks || unit->form != form) return io_wrong_access;
    if (const int status = settle(*unit)) return status;
    // The C library requires a seek between writing and reading. Pipes and terminals cannot seek
    // and answer `ESPIPE`, which is no failure here.
    if (unit->last == Unit::Last::written && fseeko(unit->file, 0, SEEK_CUR) != 0 && errno != ESPIPE)
        return stream_error();
    unit->last = Unit::Last::read;
    return 0;
}

int put(int number, std::string_view text, bool end_line) {
    if (number == output_unit && find(number) == nullptr) return show(text, end_line);
    Unit* unit;
    if (const int status = prepare_to_write(number, UnitForm::text, unit)) return status;
    // The limit counts Latin-1 characters, before the conversion: "Gjøvik" is 6 here although it
    // takes 7 bytes in the file.
    if (unit->record_length > 0 && text.size() > static_cast<std::size_t>(unit->record_length))
        return note(unit->failure, io_record_overflow);
    // The copy goes out before the file is written, so the line is seen even when the file fails.
    // A failure of standard output is kept in `table.failure` and does not change the result for
    // this unit.
    if (table.shown.contains(number)) show(text, end_line);
    errno = 0;
    std::string bytes = to_utf8(text);
    if (end_line) bytes += '\n';
    const bool written = std::fwrite(bytes.data(), 1, bytes.size(), unit->file) == bytes.size();
    // Line by line, so that a failure is reported where it happens and a broken run leaves all its lines.
    if (std::fflush(unit->file) == 0 && written) {
        unit->line_open = !end_line;
        unit->end += std::ssize(bytes);
        return 0;
    }
    // The status is taken before the file is cut, because those calls can overwrite `errno`.
    const int status = note(unit->failure, stream_error());
    // A full disk may have taken a part, which could be read as a whole: another number, or another name.
    if (is_plain(unit->file) && ftruncate(fileno(unit->file), unit->end) == 0) fseeko(unit->file, unit->end, SEEK_SET);
    return status;
}

int end_open_line(Unit& unit) {
    if (!unit.line_open) return 0;
    // Cleared before the attempt, so a failed line end is not tried again at closing.
    unit.line_open = false;
    if (std::putc('\n', unit.file) == EOF || std::fflush(unit.file) != 0) return note(unit.failure, stream_error());
    ++unit.end;
    return 0;
}

void tell_incomplete(const std::string& file, int status) {
    if (status == 0) return;
    note(table.lost, status);
    Text<72> reason;
    IOSTXT(status, reason);
    WINBOX(box_error, "Not completely written: " + file + ", " + reason.sub(FSTNBL(reason), 72).str());
}

/// Closes a unit for a caller that does not look at the status.
void close_and_tell(int unit) {
    // The name must be fetched first; `close_unit` erases the entry that holds it.
    const std::string file = unit_file(unit);
    tell_incomplete(file.empty() ? "a scratch file" : file, close_unit(unit));
}

// Leaves `file` dangling, so the caller must erase the entry at once. The stream is closed even if
// its last line end failed, and the result is the unit's first failure, however long ago it
// happened.
int close(Unit& unit) {
    if (unit.blocks) return note(unit.failure, unit.blocks->close());
    end_open_line(unit);
    if (std::fclose(unit.file) != 0) note(unit.failure, stream_error());
    return unit.failure;
}

} // namespace

int connect_unit(int unit, std::string_view file, UnitAccess access, UnitForm form, int record_length) {
    if (unit < 0) return io_bad_unit;
    // The old connection goes before the new name is looked at. If the name is bad or the file
    // cannot be opened, the unit is therefore left unconnected, as an entry is made only after
    // success.
    close_and_tell(unit);
    Unit made;
    if (access != UnitAccess::scratch) {
        made.name = real_name(file);
        if (made.name.empty()) return io_bad_name;
    }
    if (const int status = open_stream(made.name, access, made)) return status;
    if (made.appending) fseeko(made.file, 0, SEEK_END);
    made.form = form;
    made.record_length = record_length;
    table.units.emplace(unit, std::move(made));
    return 0;
}

int connect_blocks(int unit, BlockFile file, std::int64_t record_bytes) {
    if (unit < 0) return io_bad_unit;
    close_and_tell(unit);
    Unit made;
    // The name is copied before the move, after which `file` may no longer have it.
    made.name = file.name();
    made.blocks = std::move(file);
    made.record_bytes = record_bytes;
    table.units.emplace(unit, std::move(made));
    return 0;
}

int close_unit(int unit) {
    Unit* connected = find(unit);
    if (connected == nullptr) return 0;
    const int status = close(*connected);
    // The entry goes even when closing failed, so the unit number is free again in any case.
    table.units.erase(unit);
    return status;
}

int close_units() {
    while (!table.units.empty()) close_and_tell(table.units.begin()->first);
    if (table.line_open) show("", true);
    if (std::fflush(stdout) != 0) note(table.failure, stream_error());
    // `exchange` resets both failures, so that a second call, such as the one from the table's
    // destructor, does not tell them again.
    tell_incomplete("standard output", std::exchange(table.failure, 0));
    return std::exchange(table.lost, 0);
}

bool unit_is_open(int unit) {
    return unit == input_unit || unit == output_unit || find(unit) != nullptr;
}

bool file_is_open(std::string_view file) {
    struct stat wanted;
    const std::string path = real_name(file);
    if (path.empty() || stat(path.c_str(), &wanted) != 0) return false;
    for (const auto& [number, unit] : table.units) {
        struct stat status;
        // Device and inode identify the file, so a link or another spelling of the path is
        // recognised. Scratch files have no name and are passed over.
        if (!unit.name.empty() && stat(unit.name.c_str(), &status) == 0 && status.st_dev == wanted.st_dev &&
            status.st_ino == wanted.st_ino)
            return true;
    }
    return false;
}

std::string unit_file(int unit) {
    const Unit* connected = find(unit);
    return connected != nullptr ? connected->name : std::string();
}

int write_line(int unit, TextIn line) {
    return put(unit, line.view(), true);
}
int write_text(int unit, TextIn text) {
    return put(unit, text.view(), false);
}

int read_line(int number, std::string& line) {
    if (number == input_unit && find(number) == nullptr) {
        const bool typed = isatty(STDIN_FILENO) != 0;
        constexpr std::size_t most_typed = 4094; // of a longer line a terminal passes on 4095 bytes
        const int status = typed ? read_stream_line(stdin, line, most_typed) : read_stream_line(stdin, line);
        // At the end of input no line end was typed, so an open prompt stays open.
        if (typed && status != io_end_of_file) {
            // Whoever typed the line ended it on the screen; the answer behind a prompt of the log ends there too.
            table.line_open = false;
            for (const int shown : table.shown)
                if (Unit* log = find(shown)) end_open_line(*log);
        }
        return status;
    }
    line.clear();
    Unit* unit;
    if (const int status = prepare_to_read(number, UnitForm::text, unit)) return status;
    const int status = read_stream_line(unit->file, line);
    // Lets the next `backspace_unit` take back only the end, not the last line.
    unit->past_end = status == io_end_of_file;
    return status;
}

int read_lines(std::string_view name, std::vector<std::string>& lines) {
    lines.clear();
    Stream stream;
    if (const int status = open_stream(real_name(name), UnitAccess::read_only, stream)) return status;
    std::string line;
    int status;
    while ((status = read_stream_line(stream.file, line)) == 0) lines.push_back(line);
    std::fclose(stream.file);
    // Reaching the end is success. After any other status `lines` keeps what was read before it.
    return status == io_end_of_file ? 0 : status;
}

int write_record(int number, std::span<const std::byte> record) {
    Unit* unit;
    if (const int status = prepare_to_write(number, UnitForm::records, unit)) return status;
    // The margin of 8 leaves room for both length fields, so that the whole frame still fits an
    // `int`.
    if (record.size() > INT_MAX - 8 ||
        (unit->record_length > 0 && record.size() > static_cast<std::size_t>(unit->record_length)))
        return note(unit->failure, io_record_overflow);
    const auto length = static_cast<std::int32_t>(record.size());
    errno = 0;
    // An empty record is just two zero lengths, 8 bytes; its `data()` may be null and is not
    // passed on. Nothing is flushed here, so a full disk may show only at a later write, step,
    // flush or close.
    const bool good = std::fwrite(&length, 4, 1, unit->file) == 1 &&
                      (record.empty() || std::fwrite(record.data(), 1, record.size(), unit->file) == record.size()) &&
                      std::fwrite(&length, 4, 1, unit->file) == 1;
    return good ? 0 : note(unit->failure, stream_error());
}

int read_record(int number, std::vector<std::byte>& record) {
    record.clear();
    Unit* unit;
    if (const int status = prepare_to_read(number, UnitForm::records, unit)) return status;
    std::int32_t length = 0;
    const std::size_t head = std::fread(&length, 1, 4, unit->file);
    if (head == 0) {
        unit->past_end = true;
        return io_end_of_file;
    }
    // The length comes from outside: the record grows only as far as the file really has it.
    std::int32_t behind = -1;
    std::byte piece[65536];
    while (head == 4 && length >= 0 && record.size() < static_cast<std::size_t>(length)) {
        // A record of 100000 bytes comes in pieces of 65536 and 34464. One that claims 2147483647
        // bytes but has three costs only these three.
        const std::size_t wanted = std::min(sizeof piece, static_cast<std::size_t>(length) - record.size());
        const std::size_t n = std::fread(piece, 1, wanted, unit->file);
        record.insert(record.end(), piece, piece + n);
        if (n < wanted) break;
    }
    // The order matters: the length behind is read only once the whole body is there. `behind`
    // starts at -1, which no accepted length equals.
    if (head < 4 || length < 0 || record.size() < static_cast<std::size_t>(length) ||
        std::fread(&behind, 4, 1, unit->file) != 1 || behind != length) {
        record.clear();
        return io_bad_structure;
    }
    return 0;
}

int rewind_unit(int number) {
    Unit* unit = find(number);
    if (unit == nullptr) return unit_is_open(number) ? 0 : io_not_open;
    if (unit->blocks) return io_wrong_access;
    const int line = end_open_line(*unit);
    // A failure to end the open line takes precedence, but the unit is moved to its start all the
    // same.
    const int status = line != 0 ? line : settle(*unit);
    unit->past_end = false;
    unit->last = Unit::Last::positioned;
    if (fseeko(unit->file, 0, SEEK_SET) != 0 && errno != ESPIPE) return io_status(errno);
    return status;
}

int backspace_unit(int number) {
    Unit* unit = find(number);
    if (unit == nullptr) return io_not_open;
    if (unit->blocks) return io_wrong_access;
    if (const int status = end_open_line(*unit)) return status;
    if (const int status = settle(*unit)) return status;
    unit->last = Unit::Last::positioned;
    // The end counts as a step of its own. After reading "one", "two" and the end, the first call
    // only clears the flag and the second goes back before "two".
    if (unit->past_end) {
        unit->past_end = false;
        return 0;
    }
    const off_t position = ftello(unit->file);
    if (position < 0) return io_status(errno);
    if (position == 0) return 0;
    off_t begin = 0;
    const bool text = unit->form == UnitForm::text;
    if (const int status = (text ? line_begin : record_begin)(unit->file, position, begin)) {
        // The search has moved the file's position; a failed step must leave the unit where it
        // was.
        fseeko(unit->file, position, SEEK_SET);
        return status;
    }
    return fseeko(unit->file, begin, SEEK_SET) == 0 ? 0 : io_status(errno);
}

int end_file(int number) {
    Unit* unit = find(number);
    if (unit == nullptr) return io_not_open;
    // Passing the unit's own form makes the form check succeed, so only block files and read-only
    // units are refused. The cut itself happens in there, unless the last action was a write or
    // the unit appends.
    if (const int status = prepare_to_write(number, unit->form, unit)) return status;
    if (const int status = end_open_line(*unit)) return status;
    return std::fflush(unit->file) == 0 ? 0 : note(unit->failure, stream_error());
}

int flush_unit(int number) {
    Unit* unit = find(number);
    if (unit == nullptr) return number == output_unit ? table.failure : io_not_open;
    if (!unit->blocks) settle(*unit);
    // Returns the remembered failure, not that of this flush alone.
    return unit->failure;
}

int write_failure(int number) {
    const Unit* unit = find(number);
    return unit != nullptr ? unit->failure : number == output_unit ? table.failure : 0;
}

// The mark belongs to the number, not the connection: it may be set before the unit is opened and
// survives closing.
void show_unit(int unit, bool shown) {
    if (shown)
        table.shown.insert(unit);
    else
        table.shown.erase(unit);
}

void show_line(TextIn line) {
    show(line.view(), true);
}

BlockFile* unit_blocks(int unit) {
    Unit* connected = find(unit);
    // Points into the table, so it is valid only until the unit is closed or connected anew.
    return connected != nullptr && connected->blocks ? &*connected->blocks : nullptr;
}

int rename_blocks(int unit, const std::string& file) {
    BlockFile* const blocks = unit_blocks(unit);
    if (blocks == nullptr) return io_not_open;
    const int status = blocks->rename(file);
    // Taken from the block file whatever the status, so that `file_is_open` and messages use the
    // name it really has.
    find(unit)->name = blocks->name();
    return status;
}

std::int64_t unit_record_bytes(int unit) {
    const Unit* connected = find(unit);
    return connected != nullptr ? connected->record_bytes : 0;
}

} // namespace quav
