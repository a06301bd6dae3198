/*
 * Finds records of the selected result set by reference values or by walking a data group, hands
 * them out whole or in parts, and counts them. In a file of direct access the reference values
 * give a slot of the group's pointer table, the slot gives an address, and the address gives the
 * record, whose first value is its own length. The group keeps the state between calls: the
 * references last used, the address of the next chained record and the usual record length. A read
 * by reference values therefore also moves the walk that GREC73 continues. Sequential files go
 * another way: the stream keeps the record read last, and GREM73 delivers what is left of it.
 */
#include "resultfile/records/reading.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/values.h"
#include "resultfile/records/access.h"
#include "resultfile/records/groups.h"
#include "resultfile/records/sequential.h"
#include "resultfile/records/slots.h"
#include "services/text/editing.h"

#include <algorithm>
#include <array>
#include <bit>
#include <unordered_set>

namespace quav {
namespace {

using References = std::array<std::int64_t, 3>;

// Narrows the references to those that messages show. A group without reference values still shows
// one, because NREF is held between 1 and 3.
std::span<const std::int64_t> used(const References& references, int NREF) {
    return std::span(references).first(static_cast<std::size_t>(std::clamp(NREF, 1, 3)));
}

/// In a file of the other byte order the characters of text items must be turned back.
void restore_texts(const DataGroup& group, ResultRecord& record) {
    const MdFile* const file = md_file(group.file);
    if (group.wide() || file == nullptr || !file->swapped) return;
    const bool lines = group.name == "DATE" || group.name == "TEXT";
    if (!lines && predefined_type(group.name).value_or(0) != 41) return;
    // The view lies on the record's own values, so the texts are turned back in place.
    const std::span<float> values = record.singles(record.size());
    for (std::size_t at = lines ? 5 : 4; at < values.size();) {
        // At most 256 values are handed over as one item. They travel as integers with the same
        // bits and are written back in the same way, so no value is converted.
        std::vector<std::int32_t> item(std::min<std::size_t>(values.size() - at, 256));
        for (std::size_t i = 0; i < item.size(); ++i) item[i] = std::bit_cast<std::int32_t>(values[at + i]);
        const std::int64_t length = TXRORD(file->INDX, item);
        for (std::size_t i = 0; i < item.size(); ++i) values[at + i] = std::bit_cast<float>(item[i]);
        // A length of 0 or less would keep the loop at the same place, so it moves on by at least
        // one value.
        at += static_cast<std::size_t>(std::max<std::int64_t>(length, 1));
    }
}

/// Reads n values from an address on; false when the transfer fails.
bool read_values(const DataGroup& group, std::int64_t address, int n, ResultRecord& record) {
    if (group.wide()) {
        MARD02(group.file, address, n, record.doubles(n));
    } else {
        MARS02(group.file, address, n, record.singles(n));
    }
    // The transfers answer nothing themselves; their failure shows only as a negative
    // library.IERR.
    return library.IERR >= 0;
}

/// Reads a record's values. Its length is taken from its first value, which must fit into the file. As many values as
/// the group's last record had are read at once; only a record of another length is read again.
int read_record(DataGroup& group, std::int64_t address, ResultRecord& record) {
    // Number of values from the address to the file's end, both included: with the last item at
    // 1000, address 990 leaves 11. An address behind the end leaves none, and nothing is read
    // then.
    const std::int64_t there = (group.wide() ? last_word(group.file) : last_item(group.file)) - address + 1;
    if (there < 1) {
        record.clear();
        return record_destroyed;
    }
    // The guess is capped by what is there, or a short last record would make the transfer run
    // past the end of the file.
    const int guess = static_cast<int>(std::min<std::int64_t>(group.usual_length, there));
    bool done = read_values(group, address, guess, record);
    const auto n = done ? record.integer(1) : std::nullopt;
    // A first value that is no whole number, is not positive or reaches past the file's end cannot
    // be a length. The record is emptied, so callers get no half-read values.
    if (done && (!n || *n <= 0 || *n > there)) {
        record.clear();
        return record_destroyed;
    }
    // With a usual length of 5 and a first value of 7, all 7 values are read again. A shorter
    // record is read again as well, which leaves it without the values behind its end.
    if (done && *n != guess) done = read_values(group, address, *n, record);
    if (!done) {
        record.clear();
        return record_error;
    }
    // Noted only after a successful read, so a damaged length never becomes the guess for the next
    // record.
    group.usual_length = *n;
    if (!group.wide()) restore_texts(group, record);
    return record_read;
}

/// True when the record says itself that it has these reference values.
bool has_references(const ResultRecord& record, const DataGroup& group, const References& references) {
    const int NREF = group.NREF();
    const int IREC = group.IREC();
    if (NREF == 0) return true;
    // The first reference is value 3 where IREC is 3 and value 2 otherwise, as value 1 is the
    // length. A value that is no integer compares unequal to whatever was asked for.
    if (NREF == 1) return record.integer(IREC == 3 ? 3 : 2) == references[0];
    if (record.integer(2) != references[0]) return false;
    // Where IREC is 5 the second reference stands in value 6: in 10 1 1 0 2 4 the references are 1
    // and 4.
    if (NREF == 2) return record.integer(IREC == 5 ? 6 : 3) == references[1];
    return record.integer(3) == references[1] && record.integer(4) == references[2];
}

/// Counts a destroyed record of a group; false when no more of them are shown.
bool shows_destroyed(DataGroup& group) {
    // The equality lets this notice appear once, at the first record above the limit, while the
    // count goes on.
    if (++group.destroyed == most_destroyed_shown + 1)
        library_line("     Further destroyed records are not shown. IDGR:" + std::string(group.name.view()));
    return group.destroyed <= most_destroyed_shown;
}

// Shows up to six values from the front, the length among them. An emptied record gives no line.
void show_front(const ResultRecord& record) {
    if (record.empty()) return;
    std::string line = "     RECORD:";
    for (int k = 1; k <= std::min(record.size(), 6); ++k) line += edit_exponent(*record.real(k), 16, 8);
    library_line(line);
}

// Tells where the record was looked for and what was found. The record may have been emptied
// already, and then the message says NWG 0 and shows no values; one with wrong references still
// shows its front.
void tell_destroyed(DataGroup& group, std::int64_t address, const ResultRecord& record, const References& references) {
    if (!shows_destroyed(group)) return;
    library_line("     Record is empty or destroyed. IDGR:" + std::string(group.name.view()));
    library_line("     POINTER:" + edit_integer(address, 12) + " NWG:" + edit_integer(record.size(), 8));
    library_line("     NREF:" + edit_integer(group.NREF(), 4) +
                 " IREF:" + references_text(used(references, group.NREF())));
    show_front(record);
}

/// Follows a chain by one record: notes the address of the next one and answers whether there is any. A record met
/// again is damage.
int follow_chain(DataGroup& group, std::int64_t address) {
    // chain_read is kept sorted, which the binary search needs. Without this check a damaged chain
    // that leads back to one of its own records would be followed without end.
    const auto place = std::lower_bound(group.chain_read.begin(), group.chain_read.end(), address);
    if (place != group.chain_read.end() && *place == address) return record_destroyed;
    group.chain_read.insert(place, address);
    group.chain = read_chain(group, address);
    if (library.IERR < 0) return record_error;
    // Only a positive address continues the chain, 0 marks its last record, and a negative one
    // counts as no chain.
    return group.chain > 0 ? record_more_follow : group.chain == 0 ? record_last_of_chain : record_read;
}

/// Reads the record at an address, which may be one of a chain.
int read_at(DataGroup& group, std::int64_t address, ResultRecord& record) {
    // Only groups with IREC 5 are chained. The next address is noted before the record itself is
    // read, so group.chain may already point onwards when the record turns out to be damaged.
    int chain = record_read;
    if (group.IREC() == 5 && (chain = follow_chain(group, address)) < 0) {
        record.clear();
        return chain;
    }
    const int status = read_record(group, address, record);
    // A failure of the record goes before what the chain says; otherwise the caller learns whether
    // more records follow.
    return status < 0 ? status : chain;
}

// Traces up to four values from the front of a record, the length first.
void trace_record(TextIn IDGR, const ResultRecord& record) {
    std::vector<double> front;
    for (int k = 1; k <= std::min(record.size(), 4); ++k) front.push_back(*record.real(k));
    trace_values(IDGR, front);
}

void tell_group(std::string_view text, TextIn IDGR) {
    if (traced(1)) library_line(std::string(text) + IDGR.str());
}

// Tells a condition together with the references asked for, but only when tracing is on: a record
// that is not there is no error.
void tell_references(std::string_view text, TextIn IDGR, const DataGroup& group, const References& references) {
    if (traced(1))
        library_line(std::string(text) + " IDGR:" + IDGR.str() + " NREF:" + edit_integer(group.NREF(), 4) +
                     " IREF:" + references_text(used(references, group.NREF())));
}

/// Whether a group's table can be read at all; it is told when not.
bool has_table(const DataGroup& group) {
    if (group.unreadable) library_line("     Error reading pointer table. IDGR:" + std::string(group.name.view()));
    return !group.unreadable;
}

// Goes from the reference values over the slot to the record, and answers a status at the first
// step that fails. GRES73 and GREM73 both read through it.
int read_by_references(TextIn IDGR, std::span<const int> IREF, ResultRecord& record) {
    int NREF;
    int IREC;
    int status;
    DataGroup* const group = FDGR73(IDGR, NREF, IREC, status);
    if (group == nullptr) {
        tell_group("     Pointer table does not exist, IDGR:", IDGR);
        return record_no_group;
    }
    if (!has_table(*group)) return record_table_error;
    // A wrong number of values is told but not refused here. The slot decides: with one value too
    // many the record may still be found, with one too few it is outside.
    if (NREF > 0 && std::ssize(IREF) != NREF)
        library_line("     Wrong number of Reference values. IDGR:" + IDGR.str() +
                     " NIREF:" + edit_integer(std::ssize(IREF), 4) + " NREF:" + edit_integer(NREF, 4));
    References references{};
    const std::size_t given = std::min(IREF.size(), references.size());
    for (std::size_t i = 0; i < given; ++i) references[i] = IREF[i];
    // Only the values that were given take part, three at most, so a missing one is not taken for
    // a reference of 0.
    const auto slot = group->slot(std::span(references).first(given));
    if (!slot) {
        tell_references("     Reference outside pointer table.", IDGR, *group, references);
        return record_outside;
    }
    // The walk is put back first and then set to these references; the other order would lose
    // them. It is done before the slot is read, so a reference with an empty slot moves the walk
    // too.
    group->rewind();
    group->last = references;

    std::int64_t address;
    if (!read_slots(*group, *slot, std::span(&address, 1))) {
        library_line("     Error reading from pointer table.");
        return record_table_error;
    }
    if (address <= 0) {
        tell_references("     Record does not exist.", IDGR, *group, references);
        return record_none;
    }
    status = read_at(*group, address, record);
    if (status == record_error) {
        library_line("     Error reading from results file.");
    } else if (status == record_destroyed || !has_references(record, *group, references)) {
        // An address can lead to a sound record that belongs to other references. The check of the
        // references is reached only with a record that was read.
        tell_destroyed(*group, address, record, references);
        // GREC73 begins with the noted chain, so it must not go on from a record that was refused.
        group->chain = 0;
        record.clear();
        return record_destroyed;
    }
    return status;
}

/// Moves a group's reading state to the next slot, which it answers; nothing behind the last one, and the group then
/// begins again.
std::optional<std::int64_t> next_slot(DataGroup& group) {
    const int NREF = group.NREF();
    if (NREF <= 1) {
        // With at most one reference value the slots lie directly behind BASE: after a rewind the
        // first one is BASE + 1. The walk ends at M, the largest reference in use.
        if (group.last[0] < group.M[0]) return group.BASE + ++group.last[0];
        group.rewind();
        return std::nullopt;
    }
    // The references from the one that runs fastest to the slowest
    static constexpr std::array<std::array<std::size_t, 3>, 2> of_two = {{{1, 0}, {0, 1}}};
    // Orders for three references, as indices: 1 runs the third fastest, then the second; 2 the
    // third, then the first; 3 the first, then the second. Other numbers are clamped to the
    // nearest order.
    static constexpr std::array<std::array<std::size_t, 3>, 3> of_three = {{{2, 1, 0}, {2, 0, 1}, {0, 1, 2}}};
    const auto& order = NREF == 2 ? of_two[static_cast<std::size_t>(std::clamp(group.order, 1, 2) - 1)]
                                  : of_three[static_cast<std::size_t>(std::clamp(group.order, 1, 3) - 1)];
    const std::span<const std::size_t> fastest_first(order.data(), static_cast<std::size_t>(NREF));
    // A first reference of 0 means that the walk has not begun. It starts at 1, 1, 1 and moves on
    // from there only if that has no slot.
    if (group.last[0] == 0) {
        group.last = {1, 1, 1};
        if (const auto first = group.slot(group.last)) return first;
    }
    // Works like a counter with carry. With N of 3 and 5 in order 1, the references 1, 5 find the
    // second at its end, set it back to 1 and raise the first, which gives 2, 1.
    for (const std::size_t i : fastest_first) {
        if (group.last[i] < group.N[i]) {
            ++group.last[i];
            return group.slot(group.last);
        }
        group.last[i] = 1;
    }
    // All references were at their ends, so the walk is over and the next call starts it anew.
    group.rewind();
    return std::nullopt;
}

// Takes the next record of an unfinished chain, or else the first one of the next slot in use. The
// references of the walk stay in group->last, where the messages find them.
int read_next(TextIn IDGR, ResultRecord& record) {
    int NREF;
    int IREC;
    int status;
    DataGroup* const group = FDGR73(IDGR, NREF, IREC, status);
    if (group == nullptr) {
        tell_group("     Pointer table does not exist. IDGR: ", IDGR);
        return record_no_group;
    }
    if (!has_table(*group)) return record_table_error;
    // A chain still open goes before the next slot, so records with the same references come one
    // after another.
    std::int64_t address = group->chain;
    if (address <= 0) {
        if (group->is_temporary() || (NREF > 1 && group->N[0] <= 0)) {
            if (traced(1)) library_line("     Pointer table is temporary and not completed.");
            return record_unfinished;
        }
        // A new slot begins a new chain; addresses met in the previous one must not count as a
        // repetition.
        group->chain_read.clear();
        // Slots without a record hold an address of 0 or less and are passed over, however many
        // follow each other.
        while (address <= 0) {
            const auto slot = next_slot(*group);
            if (!slot) {
                tell_group("     End of data group type.", IDGR);
                return record_group_end;
            }
            if (!read_slots(*group, *slot, std::span(&address, 1))) {
                library_line("     Error reading pointer table.");
                return record_table_error;
            }
        }
    }
    status = read_at(*group, address, record);
    // Leaves a damaged chain, so the next call goes on with the following slot instead of failing
    // at the same record again.
    if (status < 0) group->chain = 0;
    if (status == record_destroyed) {
        tell_destroyed(*group, address, record, group->last);
    } else if (status == record_error) {
        library_line("     Error reading addressable results file. IDGR:" + IDGR.str() +
                     " NREF:" + edit_integer(NREF, 4) + " IREC:" + edit_integer(IREC, 4) +
                     " IREF:" + references_text(used(group->last, NREF)));
    }
    return status;
}

/// Counts the records of a chain from the one at an address on. A record that was met before ends it.
int count_chain(const DataGroup& group, std::int64_t address, std::unordered_set<std::int64_t>& met) {
    int n = 0;
    const std::int64_t last = group.wide() ? last_word(group.file) : last_item(group.file);
    // The set of met addresses serves the whole count, not just one chain. No address is counted
    // twice, which bounds the work even where damaged chains run into each other.
    while (address > 0 && address <= last && met.insert(address).second) {
        ++n;
        address = read_chain(group, address);
        if (library.IERR < 0) break;
    }
    return n;
}

/// Counts the records in the slots that follow an address. Those chained behind them count in groups of two reference
/// values.
bool count_slots(const DataGroup& group, std::int64_t address, std::int64_t slots, int& NREC,
                 std::unordered_set<std::int64_t>& met) {
    // Addresses are fetched in runs of up to 1024 to save transfers: 2500 slots take runs of 1024,
    // 1024 and 452.
    std::array<std::int64_t, 1024> run;
    while (slots > 0) {
        const std::int64_t n = std::min<std::int64_t>(slots, std::ssize(run));
        const std::span<std::int64_t> part(run.data(), static_cast<std::size_t>(n));
        if (!read_slots(group, address, part)) return false;
        for (const std::int64_t record : part)
            if (record > 0) NREC += group.IREC() == 5 && group.NREF() == 2 ? count_chain(group, record, met) : 1;
        // count_chain gives only a number, so a failure while it followed a chain is seen here in
        // library.IERR.
        if (library.IERR < 0) return false;
        address += n;
        slots -= n;
    }
    return true;
}

bool count_records(const DataGroup& group, int& NREC) {
    std::unordered_set<std::int64_t> met;
    const auto& [M1, M2, M3] = group.M;
    // Without reference values the records are simply numbered, and M1 is their count; the table
    // need not be read.
    if (group.NREF() == 0) {
        NREC = static_cast<int>(M1);
        return true;
    }
    if (group.NREF() == 1) return count_slots(group, group.BASE + 1, M1, NREC, met);
    // A group without a usable table or without references in use has no records, which is a valid
    // answer and no failure.
    if (group.N[0] <= 0 || M2 <= 0 || (group.NREF() == 3 && M3 <= 0)) return true;
    for (std::int64_t r1 = 1; r1 <= M1; ++r1) {
        if (group.NREF() == 2) {
            // The slots of the last reference lie side by side in the table, so one run covers all
            // of them for a fixed first reference, or for a fixed first pair below.
            if (!count_slots(group, *group.slot(References{r1, 1}), M2, NREC, met)) return false;
            continue;
        }
        for (std::int64_t r2 = 1; r2 <= M2; ++r2)
            if (!count_slots(group, *group.slot(References{r1, r2, 1}), M3, NREC, met)) return false;
    }
    return true;
}

/// Copies a record into a caller's array and cuts it there.
void deliver(const ResultRecord& record, int& NW, std::span<float> RDATA, int NWMAX, int& IERR) {
    // The smaller of the stated and the real size of the array counts. The bound of 2 to the power
    // 30 keeps the conversion to int within range.
    const int room = std::min<int>(NWMAX, static_cast<int>(std::min<std::size_t>(RDATA.size(), 1u << 30)));
    NW = std::min(record.size(), std::max(room, 0));
    record.copy_to(RDATA.first(static_cast<std::size_t>(NW)));
    // Being cut also replaces the conditions of a chain, such as record_more_follow, but never an
    // error.
    if (NW < record.size() && IERR >= 0) IERR = record_cut;
}

// Refuses calls that need direct access and names the kind of the current file, or nothing when no
// file is read.
bool wrong_file() {
    if (result_files.reads_direct()) return false;
    library_line("     Impossible file type for operation. " +
                 (result_files.input != nullptr ? result_files.input->kind.str() : std::string()));
    return true;
}

} // namespace

// The details share the group's limit with destroyed records. The failed call is reported in
// either case, so the failure itself is not lost when the details are no longer shown.
void incomplete_record(const ResultRecord& record) {
    if (DataGroup* const group = group_in_use(record.group); group != nullptr && shows_destroyed(*group)) {
        library_line("     Record lacks a value or has no number there. IDGR:" + std::string(record.group.view()));
        show_front(record);
    }
    failed_call("GRES73", record_destroyed, record.group);
}

void missing_record(TextIn IDGR, int reference) {
    DataGroup* const group = group_in_use(IDGR);
    // With no such group there is nothing to count on, and the message is shown without a limit.
    if (group == nullptr || shows_destroyed(*group))
        library_line("     Record does not exist, but another one names it. IDGR:" + std::string(Text<8>(IDGR).view()) +
                     " IREF:" + edit_integer(reference, 8));
    failed_call("GRES73", record_destroyed, IDGR);
}

void GRES73(TextIn IDGR, std::span<const int> IREF, ResultRecord& record, int& IERR) {
    const ReadingTransfers transfers;
    record.group = IDGR;
    if (wrong_file()) {
        record.clear();
        IERR = record_wrong_file;
        return failed_call("GRES73", IERR);
    }
    if (traced(3)) trace_call("GRES73", IDGR, IREF);
    IERR = read_by_references(IDGR, IREF, record);
    // Conditions such as record_none also leave the record empty, so a caller never meets the
    // values of an earlier call.
    if (!has_record(IERR))
        record.clear();
    else if (traced(2))
        trace_record(IDGR, record);
    if (IERR < 0) failed_call("GRES73", IERR, IDGR);
}

void GRES73(TextIn IDGR, int& NW, std::span<const int> IREF, int NIREF, std::span<float> RDATA, int NWMAX, int& IERR) {
    ResultRecord record;
    GRES73(IDGR, given_references(IREF, NIREF), record, IERR);
    deliver(record, NW, RDATA, NWMAX, IERR);
}

void GREC73(TextByMode IDGR, ResultRecord& record, int& IERR) {
    if (result_files.reads_sequential()) {
        record.clear();
        // What is left of the previous record is dropped before reading, so that GREM73 cannot
        // deliver it after this call.
        result_files.input->stream.delivered = 0;
        result_files.input->stream.last.clear();
        IERR = read_sequential(*result_files.input, IDGR, record);
        if (IERR < 0) record.clear();
        // The end of the stream has a negative status but is the normal end of reading, so it is
        // not reported as a failed call.
        if (IERR < 0 && IERR != record_stream_end) failed_call("GREC73", IERR);
        return;
    }
    const ReadingTransfers transfers;
    record.group = IDGR.get();
    if (wrong_file()) {
        record.clear();
        IERR = record_wrong_file;
        return failed_call("GREC73", IERR);
    }
    if (traced(4)) trace_call("GREC73", IDGR.get());
    IERR = read_next(IDGR.get(), record);
    if (!has_record(IERR))
        record.clear();
    else if (traced(4))
        trace_record(IDGR.get(), record);
    if (IERR < 0) failed_call("GREC73", IERR, IDGR.get());
}

namespace {

/// Copies the next part of a sequential file's record, cut where a line or a part of it ends.
void deliver_part(SequentialState& stream, int& NW, std::span<float> RDATA, int room, int& IERR) {
    const int begin = stream.delivered;
    const int left = stream.last.size() - begin;
    room = std::clamp<int>(room, 0, static_cast<int>(std::min<std::size_t>(RDATA.size(), 1U << 30)));
    NW = left;
    if (left > room) {
        NW = 0;
        // Takes the last cut that still fits. With 8 values delivered, room for 7 and cuts at 8,
        // 14 and 20, the limit is 15 and the cut at 14 gives 6 values. If none fits, NW stays 0.
        for (const int cut : stream.cuts)
            if (cut <= begin + room) NW = std::max(NW, cut - begin);
        IERR = record_cut;
    }
    std::vector<float> values(static_cast<std::size_t>(stream.last.size()));
    stream.last.copy_to(values);
    std::copy_n(values.begin() + begin, NW, RDATA.begin());
    stream.delivered += NW;
    // The first value is the length of the whole record. In a first part that is cut it becomes
    // the length of the part, unless stream.counted is set.
    if (begin == 0 && NW > 0 && NW < left && !stream.counted) RDATA[0] = static_cast<float>(NW);
}

} // namespace

void GREC73(TextByMode IDGR, int& NW, std::span<float> RDATA, ByMode<int> NWMAX, int& IERR) {
    ResultRecord record;
    GREC73(IDGR, record, IERR);
    if (!result_files.reads_sequential() || record.empty()) return deliver(record, NW, RDATA, NWMAX.get(), IERR);
    SequentialState& stream = result_files.input->stream;
    // The stream takes the record over, because GREM73 delivers the following parts from there.
    // The call above has already set the delivered count to 0.
    stream.last = std::move(record);
    deliver_part(stream, NW, RDATA, NWMAX.get(), IERR);
    if (IERR == record_cut && !(stream.counted && result_files.input->kind == "FORMATTED")) NWMAX.set(NW);
}

void RWND73(TextIn IDGR, int IORD, int& IERR) {
    IERR = record_read;
    if (!result_files.reads_direct()) return;
    // The order becomes the default even when the named group turns out not to exist.
    if (IORD != 0) default_walk_order() = IORD;
    int NREF;
    int IREC;
    int status;
    DataGroup* const group = FDGR73(IDGR, NREF, IREC, status);
    if (group == nullptr) {
        tell_group("     Pointer table does not exist, IDGR:", IDGR);
        IERR = record_no_group;
        return;
    }
    if (!has_table(*group)) {
        IERR = record_table_error;
        return failed_call("RWND73", IERR);
    }
    if (IORD != 0) group->order = IORD;
    // Nothing is in use in this group, so there is no first record to go back to.
    if (group->M[0] == 0) {
        tell_group("     End of data group type.", IDGR);
        IERR = record_group_end;
        return;
    }
    group->rewind();
}

void GREM73(TextIn IDGR, int& NWG, std::span<const int> IREF, int NREF, int IPTR, std::span<float> RDATA, int NWR,
            int& IERR) {
    const std::span<const int> references = given_references(IREF, NREF);
    if (traced(4)) trace_call("GREM73", IDGR, references);
    NWG = 0;
    if (result_files.reads_sequential()) {
        SequentialState& stream = result_files.input->stream;
        // In a sequential file the references and IPTR play no part: delivery goes on where the
        // last part ended.
        IERR = stream.delivered < stream.last.size() ? record_read : record_beyond;
        if (IERR == record_read) deliver_part(stream, NWG, RDATA, NWR, IERR);
        // A part that was delivered, cut or not, is a success. Only a cut without a single value
        // is an error, as repeating the call with the same array would never get further.
        if (IERR != record_cut || NWG > 0) return;
        IERR = record_no_part;
        if (traced(1)) {
            library_line("     Record is too long to fit in record array.");
            library_line("     IDGR: " + IDGR.str() + " NWR: " + edit_integer(NWR, 8) +
                         " LENREC: " + edit_integer(stream.last.size(), 8));
        }
        return failed_call("GREM73", IERR);
    }
    const ReadingTransfers transfers;
    ResultRecord record;
    IERR = wrong_file() ? static_cast<int>(record_wrong_file) : read_by_references(IDGR, references, record);
    if (IERR < 0) failed_call("GREM73", IERR, IDGR);
    if (!has_record(IERR)) return;
    NWG = record.size();
    // Chain conditions are dropped here; the caller learns only whether the part was read, cut or
    // beyond the record.
    IERR = record_read;
    // IPTR counts from 1, the length being value 1. When it lies outside, NWG keeps the record's
    // length, from which the caller can correct it.
    if (IPTR < 1 || record.size() < IPTR) {
        IERR = record_beyond;
        if (traced(1))
            library_line("     Pointer is outside record size. " + std::string(Text<8>(IDGR).view()) +
                         edit_integer(references.empty() ? 0 : references[0], 8) + edit_integer(IPTR, 8));
        return;
    }
    std::vector<float> values(static_cast<std::size_t>(record.size()));
    record.copy_to(values);
    const auto part = std::span(values).subspan(static_cast<std::size_t>(IPTR - 1));
    const auto room = std::min(RDATA.size(), static_cast<std::size_t>(std::max(NWR, 0)));
    if (part.size() > room) IERR = record_cut;
    NWG = static_cast<int>(std::min(part.size(), room));
    std::copy_n(part.begin(), NWG, RDATA.begin());
}

void GNRC73(TextIn IDGR, int& NREC, std::span<int> IREF, int& NREF, int& IERR) {
    const ReadingTransfers transfers;
    NREC = 0;
    NREF = 0;
    std::fill(IREF.begin(), IREF.end(), 0);
    int IREC;
    const DataGroup* group = nullptr;
    if (wrong_file()) {
        IERR = record_wrong_file;
    } else if ((group = FDGR73(IDGR, NREF, IREC, IERR)) == nullptr) {
        if (IERR == record_unknown_group) tell_group(" Unknown data group type ", IDGR);
        return;
    } else {
        // At least one entry is filled, so a group without reference values answers its number of
        // records there. Values too large for an int are held at the largest int.
        for (std::size_t i = 0; i < std::min<std::size_t>(IREF.size(), static_cast<std::size_t>(std::max(NREF, 1)));
             ++i)
            IREF[i] = static_cast<int>(std::min<std::int64_t>(group->M[i], 2147483647));
        IERR = !group->unreadable && count_records(*group, NREC) ? record_read : record_table_error;
        if (IERR < 0) library_line("     Error reading pointer table.");
        if (traced(3)) {
            std::string line =
                "     GNRC73, IDGR: " + std::string(group->name.view()) + " NREC:" + edit_integer(NREC, 8) + " IREF:";
            for (const int largest : IREF) line += edit_integer(largest, 8);
            library_line(line);
        }
    }
    if (IERR < 0) library_line(" *** ERROR GNRC73, FLAG=" + edit_integer(IERR, 6));
}

} // namespace quav
