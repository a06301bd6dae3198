/*
 * Makes, resizes and completes the pointer tables that lead from a data group's reference values
 * to the addresses of its records, and hands out room for those records. In a direct file `PTAB73`
 * looks the group up with `DGRTYP`, then resizes its table or creates one; in a sequential file it
 * writes one record. A table of open size is a list in memory until `PTCL73` reads the reference
 * values from the records themselves and builds the table in the file. The steps share
 * `library.IERR`: once it is negative, later steps stop and answer with a failure status. Room for
 * records is kept in `room`, for one file at a time.
 */
#include "resultfile/records/tables.h"

#include "resultfile/files/lines.h"
#include "resultfile/files/transfers.h"
#include "resultfile/pages/accounts.h"
#include "resultfile/pages/cdareas.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/toolkit.h"
#include "resultfile/pages/values.h"
#include "resultfile/records/access.h"
#include "resultfile/records/sequential.h"
#include "resultfile/records/slots.h"
#include "services/math/integers.h"
#include "services/system/iostatus.h"

#include <algorithm>
#include <map>
#include <optional>
#include <string>
#include <utility>

namespace quav {
namespace {

// Stands in every `N` of a table whose size is still open; `make_temporary` puts it there.
constexpr std::int64_t temporary = -1;
constexpr std::int64_t most_slots = 2147300000;
constexpr std::int64_t memory_tables_area = 45; ///< CD area of the tables that never go to the file
constexpr std::int64_t name_integers = 3;
// The longest header: the name, then nine integers for three reference values (length, type,
// `BASE` and three pairs of `M` and `N`).
constexpr std::int64_t header_integers = name_integers + 9;

// The two values of `IERR` that `write_status` takes as "this file cannot be written".
constexpr std::int64_t no_file_room = -319;
constexpr std::int64_t write_protected = -219;

using References = std::array<std::int64_t, 3>;

/// The reference values that count: a group without any is numbered by its first one.
std::size_t dimensions(int NREF) {
    // Also the guard for the arrays of three: an `NREF` of 0 or of more than 3 still gives a valid
    // count.
    return static_cast<std::size_t>(std::clamp(NREF, 1, 3));
}

/// Whether a table of these sizes can be made; it is told when not.
bool possible_size(TextIn IDGR, std::span<const std::int64_t, 3> sizes, int NREF) {
    std::int64_t slots = 1;
    for (const std::int64_t size : sizes.first(dimensions(NREF))) {
        // Dividing before multiplying keeps the product within the limit. For sizes 50000 x 50000,
        // `slots` is 50000 at the second step and 2147300000 / 50000 is 42946, so the table is
        // refused. A size of 0 is open and counts as 1.
        if (size > 0 && slots > most_slots / size) {
            library_line(" *** ERROR PTAB73, ERROR FLAG=" + edit_integer(table_too_large, 6));
            library_line("     Maximum reference value exceeded. IDGR: " + IDGR.str() +
                         " ITAB:" + references_text(sizes));
            return false;
        }
        slots *= std::max<std::int64_t>(size, 1);
    }
    return true;
}

/// The status of a write that failed; the file system's own error goes with it.
int write_status(int otherwise) {
    const bool read_only = library.IERR == no_file_room || library.IERR == write_protected;
    // A file that is read-only is no lasting error: `IERR` is cleared, and the status alone tells
    // the caller. Other errors stay in `IERR` and stop the writing that follows.
    if (read_only) library.IERR = 0;
    return read_only ? static_cast<int>(table_file_read_only) : otherwise;
}

/// @param begin  the line up to the status, as "PTAB73, FLAG="
void tell_failure(std::string_view begin, int status, const DataGroup& group) {
    // `possible_size` has already written its lines when the status is `table_too_large`, so that
    // one passes silently. For `table_no_room`, `IERR` has to be unchanged since the failure, as
    // it is printed here.
    if (status == table_file_read_only) return library_line("     Writing is not allowed on this file.");
    if (status == table_too_large) return; // told already
    std::string line = " *** ERROR " + std::string(begin) + edit_integer(status, 6);
    if (status == table_no_slot) return library_line(line + " Scratch array not available.");
    if (status == table_no_room) line += " DHS ERROR FLAG=" + edit_integer(library.IERR, 6);
    library_line(line);
    if (status == table_no_room)
        library_line("     Error in allocation of pointer table." + edit_integer(header_index(group), 8) +
                     edit_integer(group.area, 8) + edit_integer(group.BASE, 8) + edit_integer(group.M[0], 8));
    else if (status == table_write_error)
        library_line("     Error writing to pointer table.");
    else if (status == table_unreadable)
        library_line("     Error reading from pointer table.");
    else if (status == table_not_released)
        library_line("     Error releasing pointer table.");
}

// A group's header in the file. What its words are is drawn in selection.cpp.

bool fits_packed(const DataGroup& group) {
    // With these limits two reference values go into one integer below 2147483647: 100000 * 21472
    // + 99998 is 2147299998. The second one stays below 100000, so that it cannot run into the
    // first. Both `M` and `N` have to fit, as both are packed.
    constexpr std::int64_t most_first = 21472;
    constexpr std::int64_t most_second = 99998;
    return group.NREF() < 2 || (group.NREF() == 2 && std::max(group.M[0], group.N[0]) <= most_first &&
                                std::max(group.M[1], group.N[1]) <= most_second);
}

// The integer after the name is the length of what follows, itself included: 5, or 3 + 2 * `NREF`
// in the expanded form. Packed, `M` = {12, 345} becomes 1200345. Expanded with three reference
// values, the length is 9: five integers up to `N[0]`, then two pairs. `check_header` accepts just
// these lengths.
std::vector<std::int64_t> header_of(const DataGroup& group) {
    std::vector<std::int64_t> header = encode_name(group.file, group.name);
    const auto& [M, N] = std::pair(group.M, group.N);
    if (group.NREF() == 2 && fits_packed(group))
        header.insert(header.end(), {5, group.type, group.BASE, 100000 * M[0] + M[1], 100000 * N[0] + N[1]});
    else
        header.insert(header.end(), {5, group.type, group.BASE, M[0], N[0]});
    if (!fits_packed(group)) {
        header[name_integers] = 3 + 2 * group.NREF();
        for (std::size_t i = 1; i < static_cast<std::size_t>(group.NREF()); ++i)
            header.insert(header.end(), {M[i], N[i]});
    }
    return header;
}

// Takes whatever room is lacking, then writes. `BASE` stands in the header, so the table's room
// has to be taken before the header is built for writing; the first call of `header_of` serves for
// its length, which does not depend on `BASE`. A group that has both places is written where it
// is.
int write_header(DataGroup& group) {
    std::int64_t file = group.file;
    // A resized table can change from the packed to the expanded form and outgrow its old header
    // room. New room is taken for the longest header, so a later change of form fits without
    // another move.
    if (group.header == 0 || std::ssize(header_of(group)) > group.header_room) {
        group.header = IAMI03(file, header_integers);
        group.header_room = header_integers;
    }
    if (group.BASE == 0 && library.IERR >= 0) {
        group.BASE = IAMI03(file, group.slots() + 1);
        group.room_taken_here = true;
    }
    if (library.IERR < 0) return write_status(table_no_room);
    const std::vector<std::int64_t> header = header_of(group);
    std::int64_t at = group.header;
    MAWI02(file, at, std::ssize(header), header);
    if (library.IERR < 0) return write_status(table_write_error);
    if (traced(1))
        library_line("     Pointer table for " + std::string(group.name.view()) +
                     (fits_packed(group) ? " in compatible form on file." : " in expanded format on file."));
    return table_made;
}

/// Tells the result set's block where the header is.
int enter_header(const DataGroup& group) {
    // A group named "PTAB", or one without a place in the block, has nothing to enter, which
    // counts as success.
    if (group.name == "PTAB" || group.place <= 0) return table_made;
    std::int64_t at = group.place;
    MAWI02(group.file, at, 1, std::span(&group.header, 1));
    return library.IERR < 0 ? write_status(table_write_error) : table_made;
}

// Writes to the CD area when the group has one, otherwise to the file, in pieces of up to 1024
// slots. The loop moves on `slots` but not `address`: it relies on the transfer calls to advance
// the variable they are given.
bool write_slots(const DataGroup& group, std::int64_t address, std::span<const std::int64_t> slots) {
    constexpr std::size_t most_at_once = 1024;
    while (!slots.empty() && library.IERR >= 0) {
        const std::size_t n = std::min(slots.size(), most_at_once);
        if (group.area > 0)
            NCDW01(group.area, address, std::ssize(slots.first(n)), slots.first(n));
        else
            MAWI02(group.file, address, std::ssize(slots.first(n)), slots.first(n));
        slots = slots.subspan(n);
    }
    return library.IERR >= 0;
}

/// Gives a table its room, empty, in the file or in memory, and writes its header.
int allocate_table(DataGroup& group, bool in_memory) {
    // One integer more than there are slots: the slots begin at `BASE` + 1, as `copy_slots` counts
    // them. `N` has to be set before this call, since the size comes from it.
    const std::int64_t words = group.slots() + 1;
    group.area = in_memory ? memory_tables_area : 0;
    group.BASE = in_memory ? IACD03(group.area, words) : 0;
    if (in_memory) {
        std::int64_t at = group.BASE;
        CDAC01(group.area, at, words, 0);
        return library.IERR < 0 ? table_no_room : table_made;
    }
    // `BASE` was set to 0 above, which makes `write_header` take fresh room instead of pointing to
    // the old table. A table in memory gets no header.
    if (const int status = write_header(group); status != table_made) return status;
    std::int64_t at = group.BASE;
    MDCI02(group.file, at, words, 0);
    return library.IERR < 0 ? write_status(table_no_room) : table_made;
}

/// Copies the slots of a table to another one of the same group, each to its own reference values.
int copy_slots(const DataGroup& from, const DataGroup& to) {
    // The last reference value runs fastest, so one run along it is contiguous in both tables and
    // is copied in one go; the other dimensions are stepped through. Only the part common to both
    // tables is copied, and the new slots beyond it keep the 0 of `allocate_table`.
    const std::size_t last = static_cast<std::size_t>(std::clamp(from.NREF(), 1, 3)) - 1;
    const std::int64_t rows1 = last > 0 ? std::min(from.N[0], to.N[0]) : 1;
    const std::int64_t rows2 = last > 1 ? std::min(from.N[1], to.N[1]) : 1;
    std::vector<std::int64_t> run(
        static_cast<std::size_t>(std::max<std::int64_t>(std::min(from.N[last], to.N[last]), 0)));
    const auto begin = [&](const DataGroup& table, std::int64_t r1, std::int64_t r2) {
        // With two reference values, from N = {3, 4} to {5, 6}, three runs of 4 slots are copied.
        // Row 1 begins at `BASE` + 5 in the old table and at `BASE` + 7 in the new one. With one
        // reference value there is a single run from `BASE` + 1.
        const std::int64_t row = last > 1 ? r1 * table.N[1] + r2 : r1;
        return table.BASE + row * (last > 0 ? table.N[last] : 0) + 1;
    };
    for (std::int64_t r1 = 0; r1 < rows1; ++r1)
        for (std::int64_t r2 = 0; r2 < rows2; ++r2) {
            if (!read_slots(from, begin(from, r1, r2), run)) return table_unreadable;
            if (!write_slots(to, begin(to, r1, r2), run)) return write_status(table_write_error);
        }
    return table_made;
}

/// Gives a table's room back. In a file that others made it may share its sectors with their data: there it stays
/// taken.
int release_table(const DataGroup& group) {
    if (group.area > 0)
        RECD03(group.area, group.BASE, group.slots() + 1);
    else if (group.room_taken_here)
        REMI03(group.file, group.BASE, group.slots() + 1);
    return library.IERR < 0 ? table_not_released : table_made;
}

// The new table is made, filled and entered in the result set's block before the old one is
// released, so a failure on the way leaves a table to go back to. Both need room for that time.
int change_size(DataGroup& group, std::span<const std::int64_t, 3> sizes) {
    const DataGroup old = group;
    std::copy(sizes.begin(), sizes.end(), group.N.begin());
    int status = allocate_table(group, old.area > 0);
    if (status == table_made) status = copy_slots(old, group);
    if (status == table_made) status = enter_header(group);
    if (status != table_made) {
        group = old; // its table is still there
        // With an error pending, `write_header` would give up at once. `IERR` is therefore set
        // aside while the old header is written again, over what `allocate_table` may have put in
        // its place, and then restored for the caller.
        const std::int64_t error = std::exchange(library.IERR, 0);
        if (old.area == 0) write_header(group);
        library.IERR = error;
        return status;
    }
    return release_table(old);
}

// The group's name goes in from column 15. `make_temporary` reads it back from columns 15 to 22 to
// know which table to complete.
Text<50> slot_text(TextIn IDGR) {
    Text<50> text = "POINTER TABLE";
    text.sub(15, 50) = IDGR;
    return text;
}

/// Registers a temporary table with a CD area of its own. When none is free, another temporary table is completed.
int make_temporary(DataGroup& group) {
    int slot = 0;
    int error;
    VQFSLT("PTAB73", slot_text(group.name), slot, error);
    if (error != 0) {
        Text<50> registered = "POINTER TABLE";
        int found = 0;
        VQFFND("PTAB73", registered, found, error);
        if (error == 0) {
            int status;
            // Completing that table is meant to free its area. The status is not looked at,
            // because the second `VQFSLT` shows whether a slot is to be had now.
            PTCL73(registered.sub(15, 22), status);
            VQFSLT("PTAB73", slot_text(group.name), slot, error);
        }
    }
    if (error != 0) return table_no_slot;
    group.area = slot;
    // Asking for 0 words takes none and gives the address where the next would go.
    // `complete_table` asks again in the same way; the difference from `BASE` is the length of the
    // list.
    group.BASE = IACD03(slot, 0);
    group.N = {temporary, temporary, temporary};
    return table_made;
}

/// Makes the table of a new group, or of an existing one that has no place yet.
int make_table(DataGroup& group, std::span<const std::int64_t, 3> sizes) {
    const std::size_t references = static_cast<std::size_t>(std::clamp(group.NREF(), 1, 3));
    const bool open = std::any_of(sizes.begin(), sizes.begin() + static_cast<std::ptrdiff_t>(references),
                                  [](std::int64_t size) { return size <= 0; });
    // Three cases for a group with two reference values: sizes {100, 20} make a table in the file;
    // {100, 0} with `IREC` 1 make one in the shared memory area, and with another `IREC` a
    // temporary list. With one reference value, the 0 in {100, 0} does not count and the table
    // goes to the file.
    const bool in_memory = open && group.NREF() >= 2 && group.IREC() == 1;
    if (open && !in_memory) return make_temporary(group);
    std::copy(sizes.begin(), sizes.end(), group.N.begin());
    return allocate_table(group, in_memory);
}

/// Gives an existing table the sizes that are asked for. It never gets smaller than its references.
int resize_table(DataGroup& group, std::span<const std::int64_t, 3> sizes) {
    const std::string name = group.name.str();
    if (traced(1)) library_line(" Pointer table already exists. IDGR: " + name);
    References wanted = group.N;
    for (std::size_t i = 0; i < dimensions(group.NREF()); ++i) {
        // A size of 0 leaves its dimension as it is. With N = {10, 4} and M = {8, 4}, asking for
        // {0, 6} gives {10, 6}. Asking for {7, 6} changes nothing, not even the second dimension,
        // because 7 is below a reference value in use.
        if (sizes[i] <= 0) continue;
        if (sizes[i] < group.M[i]) {
            library_line("     WARNING PTAB73, IDGR: " + name);
            library_line("     Attempt to reduce pointer table size is ignored.");
            return table_kept;
        }
        wanted[i] = sizes[i];
    }
    if (wanted == group.N) {
        if (traced(1)) library_line("     Pointer table already has requested size.");
        return table_exists;
    }
    const int status = change_size(group, wanted);
    if (status < 0) tell_failure("PTAB73, FLAG=", status, group);
    // A table that was enlarged answers `table_exists` too, so this status does not tell whether
    // the size has changed.
    return status < 0 ? status : static_cast<int>(table_exists);
}

/// Gives a group its first table.
int create_table(DataGroup& group, std::span<const std::int64_t, 3> sizes, int IND) {
    const std::string name(group.name.view());
    if (traced(2))
        library_line("     Pointer table to be created. IDGR: " + name + edit_integer(header_index(group), 6) +
                     edit_integer(IND, 6) + edit_integer(group.NREF(), 4) + edit_integer(group.IREC(), 4) +
                     references_text(sizes));
    int status = make_table(group, sizes);
    if (status < 0) {
        tell_failure("PTAB73, FLAG=", status, group);
        // With neither place nor area the group counts as one without a table, so the next
        // `PTAB73` for it comes here again instead of resizing.
        group.BASE = group.area = 0;
        group.N = {};
        return status;
    }
    if (group.IREC() == 0 && !group.wide()) {
        // A length of 0 hands out no record but makes `CHNK73` set aside a piece for this class
        // and those below it. The class is the group's position in `held_groups()` counted from 1,
        // so `group` has to be an element of that list and not a copy.
        std::int64_t none = 0;
        CHNK73(group.name, static_cast<int>(&group - held_groups().data()) + 1, group.NREF(), group.file, none, 0,
               status);
        if (status < 0) return status;
    }
    status = enter_header(group);
    if (status < 0) tell_failure("PTAB73, FLAG=", status, group);
    if (status == table_made && traced(2))
        library_line("     Pointer table created. IDGR: " + name + edit_integer(header_index(group), 6) +
                     edit_integer(group.NREF(), 4) + references_text(sizes));
    return status;
}

// An existing table is resized, a missing one created. `DGRTYP` settles the kind of group first;
// the digits of `IND` give it just for a name that is unknown everywhere. `IND` 231 then means one
// reference value and kind 3.
int declare_table(TextIn IDGR, std::span<const std::int64_t, 3> sizes, int IND) {
    int NREF;
    int IREC;
    int found;
    DataGroup* group = DGRTYP(IDGR, NREF, IREC, found);
    if (found != group_found) {
        if (found == group_undefined) {
            NREF = std::abs(IND) % 10;
            IREC = std::abs(IND) / 10 % 10;
        }
    } else if (group->is_temporary()) {
        int status;
        // The list has no sizes to compare with those asked for. Once completed, it has real `M`
        // and `N` and can be resized like any other table.
        PTCL73(IDGR, status);
        if (status < 0) return status;
    }
    if (group != nullptr && group->unreadable) {
        library_line("     Pointer table is empty or corrupted, IDGR:" + IDGR.str());
        return table_destroyed;
    }
    if (NREF > 3) {
        library_line(" *** ERROR PTAB73, ERROR FLAG=" + edit_integer(table_failed, 6));
        library_line("     Failure to create pointer table. IDGR: " + IDGR.str() + edit_integer(IND, 8) +
                     references_text(sizes));
        return table_failed;
    }
    if (!possible_size(IDGR, sizes, NREF)) return table_too_large;
    // One that could not be made has neither a place nor an area.
    if (group != nullptr && (group->BASE != 0 || group->area != 0)) return resize_table(*group, sizes);

    // Used when `DGRTYP` found no group. One that was found without a table keeps its own type and
    // order and is just given its table.
    DataGroup created;
    created.name = IDGR;
    created.file = result_files.output_file();
    // Kind 4 stays with 4-byte records whatever `IND` says: 241 gives type 141, while 231 gives
    // 231.
    created.type = (std::abs(IND) >= 200 && IREC != 4 ? 200 : 100) + 10 * IREC + NREF;
    created.order = default_walk_order();
    if (group == nullptr && (group = add_group(created)) == nullptr) {
        library_line(" *** ERROR PTAB73, ERROR FLAG=" + edit_integer(table_too_many, 6) +
                     " NGROUP:" + edit_integer(std::ssize(held_groups()), 6));
        library_line("     Too many pointer tables. IDGR: " + IDGR.str());
        return table_too_many;
    }
    return create_table(*group, sizes, IND);
}

/// Values from the front of a record.
bool read_front(const DataGroup& group, std::int64_t address, std::span<double> values) {
    // Both widths end up as `double`, so `references_of` need not tell them apart.
    if (group.wide()) {
        MARD02(group.file, address, std::ssize(values), values);
    } else {
        std::vector<float> singles(values.size());
        MARS02(group.file, address, std::ssize(singles), singles);
        std::copy(singles.begin(), singles.end(), values.begin());
    }
    return library.IERR >= 0;
}

/// Where a record's value before its first one tells of the next record with its reference values.
void write_chain(const DataGroup& group, std::int64_t record, std::int64_t next) {
    const bool items = !group.wide() && MDIP02(group.file) == 1;
    const std::array<std::int32_t, 2> halves = {static_cast<std::int32_t>(next), static_cast<std::int32_t>(next >> 32)};
    // The address is in 4-byte items, while `record` counts 8-byte words in a wide group. Word 10
    // begins at item 19, so the value before it is at item 17: 2 * 9 - 1. Otherwise `record` is an
    // item address already, and the chain takes the one or two items before it, the low half
    // first.
    std::int64_t at = group.wide() ? 2 * (record - 1) - 1 : record - (items ? 1 : 2);
    MAWS02(group.file, at, items ? 1 : 2, halves);
}

/// A record's reference values, as it says itself.
std::optional<References> references_of(const DataGroup& group, std::int64_t record) {
    // Reads just as many values as the kind of record needs. With `NREF` 2 and `IREC` 5 these are
    // six, and the reference values are at 1 and 5; with `NREF` 1 and `IREC` 3 the one reference
    // value is at 2.
    std::array<double, 7> front{};
    const int last = std::max(group.NREF(), group.IREC()) + 1;
    if (!read_front(group, record, std::span(front).first(static_cast<std::size_t>(std::clamp(last, 1, 7)))))
        return std::nullopt;
    const std::array<std::size_t, 3> places = {group.NREF() == 1 && group.IREC() == 3 ? 2U : 1U,
                                               group.IREC() == 5 ? 5U : 2U, 3U};
    References references = {1, 1, 1};
    // A value that gives no integer becomes 0. Dimensions that the group does not use keep 1, so
    // they do not enlarge the table.
    for (std::size_t i = 0; i < static_cast<std::size_t>(group.NREF()); ++i)
        references[i] = nearest_integer(front[places[i]]).value_or(0);
    return references;
}

/// Enters records in a table by their reference values, which follow the order of the records.
int fill_table(const DataGroup& group, std::span<const std::int64_t> records, std::span<const References> references) {
    // The first record with given reference values gets the slot. For kind 5 the others are
    // chained: records 100, 200 and 300 with the same values leave 100 in the slot, 100 telling of
    // 200 and 200 of 300. For other kinds a later one is left out and the status becomes
    // `table_record_known`, which is not a failure.
    int status = table_made;
    std::map<References, std::int64_t> last; // of each chain
    for (std::size_t k = 0; k < records.size() && library.IERR >= 0; ++k) {
        const auto slot = group.slot(references[k]);
        if (!slot) {
            library_line("     Record is empty or destroyed. IDGR:" + std::string(group.name.view()));
            library_line("     POINTER:" + edit_integer(records[k], 12) + " IREF:" + references_text(references[k]));
            // One bad record does not stop the others from being entered.
            continue;
        }
        const auto [before, first] = last.try_emplace(references[k], records[k]);
        if (first) {
            write_slots(group, *slot, records.subspan(k, 1));
        } else if (group.IREC() == 5) {
            write_chain(group, before->second, records[k]);
            before->second = records[k];
        } else {
            status = table_record_known;
            if (traced(1))
                library_line("     Record is already established. IDGR:" + std::string(group.name.view()) +
                             references_text(references[k]));
        }
    }
    return library.IERR < 0 ? write_status(table_write_error) : status;
}

/// Puts the records of a temporary table into one on the file. What is in memory stays until all of that is done.
int complete_table(DataGroup& group) {
    // Keeps the area and `BASE` of the list, which `allocate_table` overwrites in `group`;
    // `release_memory` needs them at the end.
    const DataGroup before = group;
    std::vector<std::int64_t> records(
        static_cast<std::size_t>(std::max<std::int64_t>(IACD03(before.area, 0) - before.BASE, 0)));
    std::int64_t at = before.BASE;
    if (!records.empty()) NCDR01(before.area, at, std::ssize(records), records);
    // Empty entries go before the counting, so that a group without reference values is numbered
    // 1, 2, 3 without gaps.
    std::erase(records, 0);
    std::vector<References> references(records.size());
    References largest{};
    for (std::size_t k = 0; k < records.size(); ++k) {
        const auto found = references_of(group, records[k]);
        if (!found) return table_unreadable;
        references[k] = *found;
        if (group.NREF() == 0) references[k][0] = static_cast<std::int64_t>(k) + 1;
        for (std::size_t i = 0; i < largest.size(); ++i) largest[i] = std::max(largest[i], references[k][i]);
    }
    if (!possible_size(group.name, largest, group.NREF())) return table_too_large;
    group.M = group.N = largest;
    // A list without records still gives a table of one empty slot; its `M` stays 0.
    for (std::int64_t& size : group.N) size = std::max<std::int64_t>(size, 1);
    int status = allocate_table(group, false);
    if (status == table_made) status = fill_table(group, records, references);
    if (status < 0) return status;
    if (const int entered = enter_header(group); entered < 0) return entered;
    release_memory(before);
    return status;
}

} // namespace

// The name is looked for in all files, but a group of the output file is the answer. Its type
// decides, then the predefined one, then that of the same name in another file. Type 231 gives 31,
// thus `NREF` 1 and `IREC` 3. `ISTAT` tells a group that is present from one whose kind alone is
// known and from an unknown one.
DataGroup* DGRTYP(TextIn IDGR, int& NREF, int& IREC, int& ISTAT) {
    const int file = result_files.output_file();
    std::optional<int> type = predefined_type(IDGR);
    DataGroup* answer = nullptr;
    const DataGroup* elsewhere = nullptr;
    for (DataGroup& group : held_groups()) {
        if (group.name != IDGR) continue;
        if (group.file == file)
            answer = &group;
        else
            elsewhere = &group;
    }
    if (IDGR.blank()) {
        library_line("     Data group name is blank, IDGR: ");
        type.reset();
    } else if (answer != nullptr) {
        type = static_cast<int>(answer->type % 100);
    } else if (!type && elsewhere != nullptr) {
        type = static_cast<int>(elsewhere->type % 100);
    }
    NREF = type.value_or(0) % 10;
    IREC = type.value_or(0) / 10;
    ISTAT = answer != nullptr ? group_found : type ? group_absent : group_undefined;
    if (traced(4)) trace_group(IDGR, answer, NREF, IREC, ISTAT);
    return answer;
}

// Without an output file this does nothing and answers `table_made`.
void PTAB73(TextIn IDGR, std::span<const int> ITAB, int IND, int& IERR) {
    IERR = table_made;
    if (result_files.output == nullptr) return;
    if (library.IERR < 0) {
        IERR = table_write_error;
        return;
    }
    References sizes{};
    // Missing sizes count as 0, that is open; more than three are ignored.
    std::copy_n(ITAB.begin(), std::min(ITAB.size(), sizes.size()), sizes.begin());
    if (result_files.output->direct) {
        IERR = declare_table(IDGR, sizes, IND);
    } else if (const int status = write_table_record(*result_files.output, IDGR, sizes, IND); status != 0) {
        // A sequential write does not set `IERR` itself here. Setting it makes the calls that
        // follow stop as they do after an error in a direct file.
        library.IERR = status == io_disk_full ? std::int64_t{transfer_disk_full} : -1;
        IERR = table_write_error;
        library_line(" *** ERROR PTAB73, FLAG=" + edit_integer(IERR, 6) + "     Error writing to pointer table.");
    } else if (traced(2)) {
        library_line("     Pointer table information stored. IDGR: " + IDGR.str() + edit_integer(IND, 6) +
                     references_text(sizes));
    }
}

// Without a direct output file `ISTAT` keeps what the caller put in it, so it has to be set before
// the call. For a group that is not temporary it holds the finding of `DGRTYP`.
void PTCL73(TextIn IDGR, int& ISTAT) {
    if (result_files.output == nullptr || !result_files.output->direct) return;
    if (library.IERR < 0) {
        ISTAT = table_write_error;
        return;
    }
    int NREF;
    int IREC;
    DataGroup* const group = DGRTYP(IDGR, NREF, IREC, ISTAT);
    if (group == nullptr || !group->is_temporary()) return;
    // `complete_table` changes the group as it goes. After a failure this copy makes it temporary
    // again, with its list still in memory.
    const DataGroup before = *group;
    ISTAT = complete_table(*group);
    if (ISTAT < 0) {
        tell_failure("FROM PTCL73, ERROR FLAG=", ISTAT, *group);
        *group = before;
    } else if (traced(2)) {
        library_line("     Pointer table completed. IDGR: " + std::string(group->name.view()) +
                     edit_integer(group->M[0], 8));
    }
}

namespace {

/// Whether the header that a file has of a group is that group's.
int check_header(const DataGroup& group, TextIn IDGR) {
    // A group without a header has nothing that could disagree.
    if (group.header <= 0) return table_made;
    const ReadingTransfers transfers;
    std::array<std::int64_t, name_integers + 1> front{};
    if (!read_integers(group.file, group.header, front)) {
        library_line("     Error reading from to pointer table.");
        return table_unreadable;
    }
    if (decode_name(group.file, std::span(front).first(name_integers)).name == IDGR) {
        const std::int64_t length = front.back();
        if (length == 5 || length == 3 + 2 * group.NREF()) return table_made;
        library_line("     Error in pointer table header on file.");
        return table_bad_header;
    }
    library_line("     Pointer table is empty or corrupted, IDGR:" + IDGR.str());
    const std::pair<std::string_view, std::int64_t> words[] = {
        {"IATAB", group.area},    {"IPTAB", group.BASE}, {"NWTAB", group.M[0]}, {"NWALL", group.N[0]},
        {"IDSEQ", group.last[0]}, {"IFTAB", group.file}, {"NRTAB", group.type}, {"IPSEQ", group.chain}};
    // These are the values held in memory for the group, not those read from the file.
    for (const auto& [word, value] : words)
        library_line(std::string(9, ' ') + std::string(word) + edit_integer(value, 10));
    return table_destroyed;
}

} // namespace

void PHED73(TextIn IDGR, DataGroup& group, int IOP, int& ISTAT) {
    if (result_files.output == nullptr || !result_files.output->direct) {
        library_line("     Impossible file type.");
        ISTAT = table_wrong_file;
    } else if (IOP != 2) {
        ISTAT = check_header(group, IDGR);
    } else if (library.IERR < 0) {
        ISTAT = table_write_error;
        // An error from an earlier call is answered but not passed to `failed_call` as one of this
        // call.
        return;
    } else {
        ISTAT = write_header(group);
        if (ISTAT == table_made) ISTAT = enter_header(group); // it may stand elsewhere now
        if (ISTAT < 0) tell_failure("PHED73, FLAG=", ISTAT, group);
    }
    if (ISTAT < 0) failed_call("PHED73", ISTAT);
}

// Goes on after a failure but keeps the first status: with `IERR` still set, the later tables
// would merely answer `table_write_error`. `PTCL73` looks names up in the output file, so `file`
// has to be that one.
int complete_tables(int file) {
    int failure = table_made;
    for (std::size_t i = 0; i < held_groups().size(); ++i) {
        const DataGroup& group = held_groups()[i];
        int status = table_made;
        if (group.file == file && group.is_temporary()) PTCL73(group.name, status);
        if (status < 0 && failure == table_made) failure = status;
    }
    return failure;
}

namespace {

/// The room for records that is taken but not yet used, a piece for each class.
struct RecordRoom {
    // `next` is the item address of the next record and `left` the number of items free from there
    // on. Both are 0 for a class that has no piece yet.
    struct Piece {
        std::int64_t next = 0;
        std::int64_t left = 0;
    };
    int file = 0;
    std::array<Piece, 50> pieces{};
    int classes = 0; ///< highest class asked for
};
// Serves one file at a time; `file` 0 means that none has it.
RecordRoom room;

std::int64_t piece_items() {
    // Two 4-byte items to a word: with `NWR` 512 a piece has 1024 items.
    return 2 * library.NWR;
}

// Replaces the piece, so what was left of the old one is not handed out any more. After a failure
// the piece stays as it was.
void take_piece(RecordRoom::Piece& piece) {
    std::int64_t file = room.file;
    const std::int64_t begin = IAMS03(file, piece_items());
    if (library.IERR >= 0) piece = {begin, piece_items()};
}

/// Gives back the whole sectors that nothing was taken from.
void give_back_room() {
    // A piece that is partly used holds records and stays taken. The account is cleared even if
    // the file is closed or read-only, so that the next file can have the room.
    if (const MdFile* const file = md_file(room.file); file != nullptr && file->is_open() && !file->read_only())
        for (const RecordRoom::Piece& piece : room.pieces)
            if (piece.left == piece_items() && library.IERR >= 0) REMS03(room.file, piece.next, piece.left);
    room = {};
}

} // namespace

void release_record_room(int file) {
    // Has to come while the file is still open, or nothing can be given back to it.
    if (room.file == file) give_back_room();
}

// `IP` is set when a record is handed out; with `NW` 0, or after a failure, it keeps its value. An
// error that was pending answers `table_no_record_room` without a line of output.
void CHNK73(TextIn IDGR, int ICLS, int /*NREF*/, int IFILE, std::int64_t& IP, std::int64_t NW, int& ISTAT) {
    ISTAT = library.IERR < 0 ? table_no_record_room : table_made;
    if (ISTAT < 0) return;
    if (IFILE == 0) give_back_room();
    if (IFILE > 0) {
        if (room.file == 0) room.file = IFILE;
        std::int64_t file = IFILE;
        // Records as large as a piece, and those of a file that does not have the room, are
        // allocated one by one.
        if (NW >= piece_items() || (IFILE != room.file && NW > 0)) {
            IP = IAMS03(file, NW);
        } else if (IFILE == room.file) {
            const int most = static_cast<int>(room.pieces.size());
            ICLS = std::max(ICLS, 1);
            // Pieces are taken for the classes in between as well: after class 2, asking for class
            // 5 takes those of 3, 4 and 5.
            for (int i = room.classes; i < std::min(ICLS, most) && library.IERR >= 0; ++i)
                take_piece(room.pieces[static_cast<std::size_t>(i)]);
            room.classes = std::max(room.classes, ICLS);
            if (NW > 0) {
                // With more classes than the 50 pieces, neighbours share one. Of 100 classes, 1
                // and 2 use piece 1, class 3 uses piece 2 and class 100 piece 50. `room.classes`
                // is at least `ICLS` by now, so the result stays within the array.
                const int used = room.classes <= most ? ICLS : (most * ICLS - most) / room.classes + 1;
                RecordRoom::Piece& piece = room.pieces[static_cast<std::size_t>(used - 1)];
                // 7 values take 8 items, so the next record begins on a whole word again.
                const std::int64_t items = (NW + 1) / 2 * 2; // whole words
                if (piece.left < items) take_piece(piece);
                if (library.IERR >= 0) {
                    IP = std::exchange(piece.next, piece.next + items);
                    piece.left -= items;
                }
            }
        }
    }
    if (library.IERR >= 0) return;
    // For a file that cannot be written, `write_status` clears `IERR` here too, so the status is
    // all that remains of the failure.
    if ((ISTAT = write_status(table_no_record_room)) == table_file_read_only)
        return library_line("     Writing is not allowed on this file.");
    library_line(" *** ERROR CHNK73, FLAG=" + edit_integer(ISTAT, 6) +
                 " DHS ERROR FLAG=" + edit_integer(library.IERR, 6));
    library_line("     Error in allocation of result file record. IDGR:" + IDGR.str() + edit_integer(IFILE, 8) +
                 edit_integer(NW, 8));
}

} // namespace quav
