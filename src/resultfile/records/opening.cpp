/*
 * Opens and closes result files and keeps track of which one is read and which is written. Both
 * sides are pointers into one table of slots, where file number 0 marks a free slot. OPEN73 closes
 * the former file of the number, opens the new one, makes it a side through RFST73 and closes it
 * again when a step fails. Closing also drops the file's groups, so nothing held in memory
 * outlasts its slot.
 */
#include "resultfile/records/opening.h"

#include "resultfile/files/lines.h"
#include "resultfile/pages/directory.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/toolkit.h"
#include "resultfile/records/access.h"
#include "resultfile/records/groups.h"
#include "resultfile/records/slots.h"
#include "resultfile/records/tables.h"
#include "services/system/files.h"

#include <algorithm>
#include <cstdlib>

namespace quav {

ResultFiles result_files;

namespace {

void tell_side(bool input, TextIn kind, std::string_view what, int file) {
    library_line(std::string("     ") + (input ? "Input  " : "Output ") + "result file is " + kind.str() +
                 std::string(what) + edit_integer(file, 4));
}

/// Whether the file's directory names a result set.
bool has_results(int file) {
    DirectoryWalk walk(file);
    while (walk.next())
        if (walk.entry().name == "RESULTS") return true;
    return false;
}

void release(ResultFile& slot) {
    // The pointers are cleared as well, since a side left on the slot would show file 0 now and
    // another file once the slot is reused.
    if (result_files.input == &slot) result_files.input = nullptr;
    if (result_files.output == &slot) result_files.output = nullptr;
    slot = {};
}

/// Makes a file the one that is read or written, after entering it in the table of open files if need be.
void set_side(ResultFile*& side, ByMode<int>& number, TextIn kind, int& IERR) {
    const bool input = &side == &result_files.input;
    // Asks instead of sets: the caller's number receives the file of this side, 0 for none.
    if (kind == "CURRENT") return number.set(side != nullptr ? side->file : 0);
    const bool direct = kind == "KELDOR";
    // Other kinds, such as the "DEFAULT" that OPEN73 passes, leave the side as it is.
    if (!direct && kind != "FORMATTED" && kind != "UNFORMATTED") return;

    const int file = std::abs(number.get());
    auto& slots = result_files.slots;
    auto slot = std::find_if(slots.begin(), slots.end(),
                             [&](const ResultFile& open) { return open.file == file && open.kind == kind; });
    // A negative number takes the file out of the table, and off both sides if it stands there: -5
    // lets go of file 5 of this kind.
    if (number.get() < 0) {
        if (slot != slots.end()) release(*slot);
        return;
    }
    if (slot == slots.end()) {
        slot = std::find_if(slots.begin(), slots.end(), [](const ResultFile& open) { return open.file == 0; });
        if (slot == slots.end()) {
            IERR = file_no_slot;
            if (traced(1)) library_line("     MD-file:" + edit_integer(file, 4) + " is empty.");
            return;
        }
        // A file without results is reported, but it still gets its slot and becomes the side.
        if (direct && !has_results(file)) {
            IERR = file_no_results;
            if (traced(1)) library_line("     MD-file:" + edit_integer(file, 4) + " is empty.");
        } else if (direct && traced(1)) {
            library_line("     MD-file:" + edit_integer(file, 4) + " is direct access Results file.");
        }
        *slot = {};
        slot->file = file;
        slot->kind = kind;
        slot->direct = direct;
        if (traced(1)) tell_side(input, kind, direct ? " MD-file" : " Unit", file);
    }
    side = &*slot;
}

void tell_of_file(std::string_view what, TextIn name) {
    library_line(std::string(what));
    library_line(" File name: " + name.str());
}

/// Closes what was opened of a file that is not accepted.
void refuse(int IFIL, TextIn name, TextOut STATUS) {
    close_results_file(IFIL);
    tell_of_file(" Error from OPEN73: Could not open file.", name);
    STATUS = "ERROR";
}

/// Whether a file, or one in which it goes on, is shorter than it says.
bool is_cut_off(int file) {
    // Follows the extensions until a part is cut off or none is left.
    const MdFile* part = md_file(file);
    while (part != nullptr && !part->cut_off) part = md_file(part->extension);
    return part != nullptr;
}

bool any_free_slot() {
    return std::any_of(result_files.slots.begin(), result_files.slots.end(),
                       [](const ResultFile& open) { return open.file == 0; });
}

} // namespace

void RFST73(ByMode<int> IFIN, TextIn KINDIN, ByMode<int> IFOUT, TextIn KINDOUT, int IDEBUG, int& IERR) {
    IERR = 0;
    result_files.debug = IDEBUG;
    if (IDEBUG > 2) {
        library_line("     Print unit is " + edit_integer(library.IW, 4) + " Print switch is " +
                     edit_integer(library.IPSWMD, 4));
        tell_side(true, KINDIN, " Unit", IFIN.get());
        tell_side(false, KINDOUT, " Unit", IFOUT.get());
    }
    set_side(result_files.input, IFIN, KINDIN, IERR);
    set_side(result_files.output, IFOUT, KINDOUT, IERR);
    for (const int file : {result_files.input_file(), result_files.output_file()}) {
        const int completed = file != 0 ? complete_tables(file) : 0;
        // The first negative status is kept: it replaces 0 or a positive one, and a later failure
        // does not overwrite it.
        if (completed < 0 && IERR >= 0) IERR = completed;
    }
}

void OPEN73(int IFIL, TextIn PREFIX, TextIn NAME, TextIn EXT, TextOut STATUS) {
    Text<512> name;
    FILNAM(PREFIX, NAME, EXT, name);
    if (IFIL < 1 || IFIL > md_file_count()) {
        tell_of_file(" Error from OPEN73: Could not open file.", name);
        library_line(" Illegal MD-file number=" + edit_integer(IFIL, 8));
        STATUS = "ERROR";
        return;
    }
    close_results_file(IFIL);
    if (!any_free_slot()) return refuse(IFIL, name, STATUS); // before a new file takes the place of an old one

    // The request is copied because STATUS also carries the answer, which is tested below.
    const Text<7> asked = STATUS;
    std::int64_t sector = 1;
    MAOP02(IFIL, sector, md_file_unit(IFIL), name, STATUS); // nothing when the former file was not written
    if (library.IERR < 0) {
        library.IERR = 0;
        return refuse(IFIL, name, STATUS);
    }
    const bool existing = asked == "OLD" || asked == "READ";
    if (existing && STATUS == "EMPTY") tell_of_file(" Warning from OPEN73: Old file is empty.", name);
    if (is_cut_off(IFIL)) tell_of_file(" Warning from OPEN73: File was cut off, probably while it was copied.", name);
    int status;
    // An old file becomes the one that is read, any other the one that is written; the other side
    // stays as it was. The debug level of 0 passed here also replaces the one set before.
    if (existing)
        RFST73(IFIL, "KELDOR", 0, "DEFAULT", 0, status);
    else
        RFST73(0, "DEFAULT", IFIL, "KELDOR", 0, status);
    if (status < 0) return refuse(IFIL, name, STATUS);
    if (existing && status == 0) STATUS = "RESULTS";
}

int selected_result_set() {
    return result_files.input != nullptr ? result_files.input->selected : -1;
}

int current_results_file() {
    return result_files.input != nullptr ? result_files.input->file : 0;
}

void close_results_file(int IFIL) {
    release_record_room(IFIL);
    if (const MdFile* const file = md_file(IFIL); file != nullptr && file->is_open()) MACL02(IFIL);
    // Groups are found by name and file number, so any left behind would be taken for those of the
    // next file opened under this number.
    drop_groups(IFIL, true);
    // A formatted or unformatted unit entered under the same number is a separate entry and keeps
    // its slot.
    for (ResultFile& slot : result_files.slots)
        if (slot.file == IFIL && slot.kind == "KELDOR") release(slot);
}

} // namespace quav
