/*
 * Selects one result set of the input file and enters its data groups into the held groups. CSEL73
 * hands over to select_set, which walks the directory to a fitting RESULTS entry; load_set then
 * reads that set's block of header addresses, and load_header turns the headers found there into
 * DataGroup entries. The shared state is the input file's selected set and table address, and the
 * list of held groups, from which the file's earlier groups are dropped first. A group with
 * impossible sizes is still entered, as destroyed, while an unreadable header or an impossible
 * name ends the loading with a status that is passed up to CSEL73.
 */
#include "resultfile/files/lines.h"
#include "resultfile/pages/directory.h"
#include "resultfile/records/access.h"
#include "resultfile/records/groups.h"
#include "resultfile/records/opening.h"
#include "resultfile/records/slots.h"
#include "services/text/editing.h"

#include <algorithm>
#include <vector>

// A result set's block lists its data groups. All values are integers of the file's own precision:
//
//     | PTAB, 3 | V | .. | .. | groups, modulo 8192 | ... | not used | header address | header address | ...
//               | body of V values                        |
//
// A group's header:
//
//     | name, 3 | L | type | BASE | M1 | N1 |                        L = 5; with two or three references M1 and N1
//                                                                    hold them all, as 100000 M1 + M2 or
//                                                                    1000000 M1 + 1000 M2 + M3
//     | name, 3 | L | type | BASE | M1 | N1 | M2 | N2 | M3 | N3 |    L > 5
//
// BASE, M and N are those of DataGroup.

namespace quav {
namespace {

// The most items a name takes. Positions behind a name are computed from the `items` that
// decode_name returns, as a name may take fewer.
constexpr std::int64_t name_items = 3;
constexpr std::size_t most_header_words = 9;

// Shows at most six values of the header. With an empty header the values are left out and just
// the address and the name are told.
void tell_destroyed(int file, std::int64_t address, TextIn name, std::span<const std::int64_t> header) {
    library_line(" *** Pointer table header is empty or destroyed.");
    library_line("     File:" + edit_integer(file, 4) + " Pointer:" + edit_integer(address, 15) +
                 " Text: " + std::string(name.view()));
    if (header.empty()) return;
    std::string line = "     Header:";
    for (const std::int64_t value : header.first(std::min<std::size_t>(header.size(), 6)))
        line += edit_integer(value, 13);
    library_line(line);
}

void tell_read_error(int file, std::int64_t address) {
    library_line("     Error reading pointer table.");
    library_line("     File:" + edit_integer(file, 4) + " Pointer:" + edit_integer(address, 15));
}

/// Takes the references in use and the room of the table out of the words L, type, BASE and so on.
void unpack_sizes(DataGroup& group, std::span<const std::int64_t> words, std::int64_t L) {
    // L decides the layout. In the short form one word holds several references: with two, M1 =
    // 300007 gives 3 and 7; with three, M1 = 2003004 gives 2, 3 and 4. In the long form M and N
    // alternate, so the further M are words 5 and 7. References not in use become 0 in the short
    // form.
    const std::int64_t M = words[3];
    const std::int64_t N = words[4];
    if (L > 5) {
        group.M = {M, words[5], words[7]};
        group.N = {N, words[6], words[8]};
    } else if (group.NREF() == 2) {
        group.M = {M / 100000, M % 100000, 0};
        group.N = {N / 100000, N % 100000, 0};
    } else if (group.NREF() == 3) {
        group.M = {M / 1000000, M / 1000 % 1000, M % 1000};
        group.N = {N / 1000000, N / 1000 % 1000, N % 1000};
    } else {
        group.M = {M, 0, 0};
        group.N = {N, 0, 0};
    }
    // Must come after the unpacking: in the short form with two references, -1 / 100000 is 0 and
    // -1 % 100000 is -1, so the mark would no longer stand in N[0], where table_in_file looks for
    // it.
    if (N == -1) group.N = {-1, -1, -1}; // a temporary table: it has no slots yet
}

/// True when the group's table lies in its file.
bool table_in_file(const DataGroup& group) {
    const std::int64_t end = last_integer(group.file);
    const int NREF = group.NREF();
    if (NREF > 3 || group.type < 0 || group.type > 999 || group.M[0] < 0) return false;
    if (group.N[0] == -1 && NREF > 1) return true;
    // With fewer than two references the table is as long as M says, and N is a limit only when
    // positive. With two or three, the product of all N counts, whatever part of it M uses.
    std::int64_t slots = group.M[0];
    if (NREF < 2 && group.N[0] > 0 && slots > group.N[0]) return false;
    if (NREF > 1) {
        slots = 1;
        for (std::size_t i = 0; i < static_cast<std::size_t>(NREF); ++i) {
            if (group.M[i] < 0 || group.M[i] > group.N[i]) return false;
            // Dividing before multiplying keeps the product within the file's length, so it can't
            // overflow. With end = 1000 and N = 20 and 60, 20 is more than 1000 / 60 = 16 and the
            // group is refused.
            if (group.N[i] > 0 && slots > end / group.N[i]) return false;
            slots *= group.N[i];
        }
    }
    // A table without slots needs no valid BASE. Otherwise BASE + slots may reach the last integer
    // but not pass it; the subtraction avoids a sum that could overflow with a damaged BASE.
    return slots == 0 || (group.BASE >= 0 && group.BASE <= end - slots);
}

void trace_loaded(const DataGroup& group, std::int64_t L) {
    const std::string name(group.name.view());
    if (L <= 5) library_line("     Pointer table header " + name + " expanded in memory.");
    if (!traced(3)) return;
    if (L > 5) library_line("     Expanded pointer table header " + name + " read from file.");
    library_line("     CSEL73, Data group restored, IDGR: " + name + edit_integer(header_index(group), 6) +
                 edit_integer(group.type, 6) + edit_integer(group.M[0], 12));
}

/// Whether a data group can have this name. Nobody knows which group a damaged name stands for.
bool is_group_name(TextIn name) {
    const std::string_view all = name.view();
    return !name.blank() && std::all_of(all.begin(), all.end(), [](char c) { return c >= ' ' && c <= '~'; });
}

// What became of one header. After `loaded`, which includes groups entered as destroyed, and
// `passed_over`, load_set goes on with the next address; the other three end it with an error.
enum class Header { loaded, passed_over, unnamed, unreadable, no_room };

Header load_header(int file, int set, std::int64_t address, std::int64_t place) {
    // Integers from the address to the end of the file, both included: address 95 of 100 leaves 6.
    // An address below 1 or behind the end leaves none and is answered as unreadable. Near the end
    // fewer words are read and the rest stay 0.
    const std::int64_t there = address < 1 ? 0 : last_integer(file) - address + 1;
    std::array<std::int64_t, name_items + most_header_words> words{};
    const auto n = static_cast<std::size_t>(std::clamp<std::int64_t>(there, 0, std::ssize(words)));
    const std::span<std::int64_t> header(words.data(), n);
    if (n == 0 || !read_integers(file, address, header)) return Header::unreadable;
    const NameItem name = decode_name(file, header);
    // Tested before the name, so that a header starting with 0 costs this one group and not the
    // whole set.
    if (header[0] == 0) {
        tell_destroyed(file, address, name.name, header);
        return Header::passed_over;
    }
    if (!is_group_name(name.name)) {
        tell_destroyed(file, address, name.name, {});
        return Header::unnamed;
    }
    const std::span<std::int64_t> body = std::span(words).subspan(static_cast<std::size_t>(name.items));
    const std::int64_t L = body[0];
    DataGroup group;
    group.name = name.name;
    group.file = file;
    group.set = set;
    group.header = address;
    group.header_room = name.items + L;
    group.place = place;
    group.order = default_walk_order();
    // L is compared with what the file has left, not with the words read, since a header may be
    // longer than the part used here. With 6 integers left and a name of 3 items, L = 5 exceeds
    // the remaining 3 and the group is destroyed.
    bool sound = L >= 5 && L <= there - name.items;
    if (sound) {
        std::array<std::int64_t, most_header_words> fields{};
        std::copy_n(body.begin(), std::min<std::size_t>({fields.size(), body.size(), static_cast<std::size_t>(L)}),
                    fields.begin());
        group.type = fields[1];
        group.BASE = fields[2];
        unpack_sizes(group, fields, L);
        sound = table_in_file(group);
    }
    if (!sound) {
        tell_destroyed(file, address, name.name, header);
        group.destroy();
    }
    // A file holds a name once: a later header of the same name overwrites the entry in its place
    // and needs no new room.
    const std::span<DataGroup> held = held_groups();
    const auto known = std::find_if(held.begin(), held.end(), [&](const DataGroup& other) {
        return other.file == file && other.name == group.name;
    });
    const DataGroup* const kept = known != held.end() ? &(*known = group) : add_group(group);
    if (kept == nullptr) return Header::no_room;
    if (sound && traced(1)) trace_loaded(*kept, L);
    return Header::loaded;
}

int load_set(int file, int set, std::int64_t table) {
    std::array<std::int64_t, name_items + 4> head{};
    if (!read_integers(file, table, head)) {
        tell_read_error(file, table);
        return set_table_read_error;
    }
    const NameItem name = decode_name(file, head);
    // A name of unexpected length sets V to 0, which the next test refuses. V must be at least 4
    // because four values of the body are read below.
    const std::int64_t V = name.items >= 2 && name.items <= name_items ? head[static_cast<std::size_t>(name.items)] : 0;
    if (name.name != "PTAB" || V < 4 || V > last_integer(file)) {
        tell_destroyed(file, table, name.name, {});
        return set_destroyed;
    }
    std::array<std::int64_t, 4> body{};
    if (!read_integers(file, table + name.items, body)) {
        tell_read_error(file, table);
        return set_table_read_error;
    }
    if (traced(4)) {
        std::string line = "     CSEL73, Text: " + std::string(name.name.view()) + " Record:";
        for (const std::int64_t value : body) line += edit_integer(value, 12);
        library_line(line);
    }
    // The remainder is brought into 0 to 8191 even for a negative value: 8197 gives 5, -1 gives
    // 8191. This also bounds the room taken for the addresses.
    const auto groups = static_cast<std::size_t>((body[3] % 8192 + 8192) % 8192);
    std::vector<std::int64_t> headers(groups + 1);
    if (!read_integers(file, table + name.items + V, headers)) {
        tell_read_error(file, table);
        return set_table_read_error;
    }
    for (std::size_t i = 1; i < headers.size(); ++i) {
        // Zero and negated addresses within the file are skipped. A negative value beyond that
        // range goes on to load_header, which finds it unreadable.
        if (headers[i] <= 0 && headers[i] >= -last_integer(file)) continue; // an empty place
        switch (load_header(file, set, headers[i], table + name.items + V + static_cast<std::int64_t>(i))) {
        case Header::loaded:
        case Header::passed_over:
            break;
        case Header::unnamed:
            return set_destroyed;
        case Header::unreadable:
            tell_read_error(file, headers[i]);
            return set_table_read_error;
        case Header::no_room:
            library_line("     Maximum number of Pointer tables exceeded.");
            return set_too_many_groups;
        }
    }
    return 0;
}

int select_set(int& IREF) {
    constexpr int most_other_entries = 999;
    ResultFile& open = *result_files.input;
    // Cleared before the search, so that after a failure no set counts as selected.
    open.selected = -1;
    drop_groups(open.file, false);

    int others = 0;
    DirectoryWalk walk(open.file);
    while (walk.next()) {
        const ControlEntry& entry = walk.entry();
        if (traced(2)) {
            std::string line = "     CSEL73, Text: " + std::string(entry.name.view());
            if (entry.name == "RESULTS" && traced(4)) {
                line += " Record:";
                for (int k = 1; k <= 5; ++k) line += edit_integer(entry.item(k), 12);
            }
            library_line(line);
        }
        if (entry.name == "RESULTS") {
            // IREF = 0 takes the first set in the directory. IREF receives the number found once
            // loading has succeeded; if it fails, the search does not go on to a later entry.
            if (IREF != 0 && IREF != entry.item(2)) continue;
            open.table = walk.address(3);
            const int status = load_set(open.file, entry.item(2), open.table);
            if (status == 0) open.selected = IREF = entry.item(2);
            return status;
        }
        if (entry.name == "KELDOR" || entry.name == "SCRATCH" || entry.name == "ALLOCATE") continue;
        // Sets with another reference and the three names above are not counted. The 1000th other
        // entry ends the search.
        if (++others > most_other_entries) {
            if (traced(1)) {
                library_line("     Superelement result data not found. IREF:" + edit_integer(IREF, 8));
                library_line("     CSEL73, Text: " + std::string(entry.name.view()));
            }
            return set_behind_other_entries;
        }
    }
    if (walk.failed()) {
        library_line("     Error reading addressable result file.");
        library_line("     File:" + edit_integer(open.file, 4) + " Pointer:" + edit_integer(walk.position(), 15));
        return set_read_error;
    }
    if (traced(1)) library_line("     Specified Reference not found. IREF:" + edit_integer(IREF, 8));
    return set_not_found;
}

} // namespace

// When the input is not read directly, nothing is selected here: IREF stays as it is and IERR is
// 0.
void CSEL73(int& IREF, int& IERR) {
    const ReadingTransfers transfers;
    IERR = result_files.reads_direct() ? select_set(IREF) : 0;
    if (IERR < 0) failed_call("CSEL73", IERR);
}

} // namespace quav
