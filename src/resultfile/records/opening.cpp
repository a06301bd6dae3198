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
    if (result_files.input == &slot) result_files.input = nullptr;
    if (result_files.output == &slot) result_files.output = nullptr;
    slot = {};
}

/// Makes a file the one that is read or written, after entering it in the table of open files if need be.
void set_side(ResultFile*& side, ByMode<int>& number, TextIn kind, int& IERR) {
    const bool input = &side == &result_files.input;
    if (kind == "CURRENT") return number.set(side != nullptr ? side->file : 0);
    const bool direct = kind == "KELDOR";
    if (!direct && kind != "FORMATTED" && kind != "UNFORMATTED") return;

    const int file = std::abs(number.get());
    auto& slots = result_files.slots;
    auto slot = std::find_if(slots.begin(), slots.end(),
                             [&](const ResultFile& open) { return open.file == file && open.kind == kind; });
    if (number.get() < 0) {
        if (slot != slots.end()) release(*slot);
        return;
    }
    if (slot == slots.end()) {
        slot = std::find_if(slots.begin(), slots.end(), [](const ResultFile& open) { return open.file == 0; });
        if (slot == slots.end()) {
            IERR = file_no_slot;
            if (result_files.debug > 0) library_line("     MD-file:" + edit_integer(file, 4) + " is empty.");
            return;
        }
        if (direct && !has_results(file)) {
            IERR = file_no_results;
            if (result_files.debug > 0) library_line("     MD-file:" + edit_integer(file, 4) + " is empty.");
        } else if (direct && result_files.debug > 0) {
            library_line("     MD-file:" + edit_integer(file, 4) + " is direct access Results file.");
        }
        *slot = {};
        slot->file = file;
        slot->kind = kind;
        slot->direct = direct;
        if (result_files.debug > 0) tell_side(input, kind, direct ? " MD-file" : " Unit", file);
    }
    side = &*slot;
}

void not_opened(TextIn name) {
    library_line(" Error from OPEN73: Could not open file.");
    library_line(" File name: " + name.str());
}

} // namespace

void RFST73(ByMode<int> IFIN, TextIn KINDIN, ByMode<int> IFOUT, TextIn KINDOUT, int IDEBUG, int& IERR) {
    const Transfers transfers;
    IERR = 0;
    result_files.debug = IDEBUG;
    set_side(result_files.input, IFIN, KINDIN, IERR);
    set_side(result_files.output, IFOUT, KINDOUT, IERR);
    for (const int file : {result_files.input_file(), result_files.output_file()})
        if (file != 0) complete_tables(file);
}

void OPEN73(int IFIL, TextIn PREFIX, TextIn NAME, TextIn EXT, TextOut STATUS) {
    const Transfers transfers;
    Text<512> name;
    FILNAM(PREFIX, NAME, EXT, name);
    if (IFIL < 1 || IFIL > md_file_count()) {
        not_opened(name);
        library_line(" Illegal MD-file number=" + edit_integer(IFIL, 8));
        STATUS = "ERROR";
        return;
    }
    close_results_file(IFIL);

    const Text<7> asked = STATUS;
    std::int64_t sector = 1;
    MAOP02(IFIL, sector, md_file_unit(IFIL), name, STATUS);
    if (transfers.failed()) {
        library.IERR = 0;
        MACL02(IFIL);
        STATUS = "ERROR";
        not_opened(name);
        return;
    }
    int status;
    if (asked == "OLD" || asked == "READ") {
        if (STATUS == "EMPTY") {
            library_line(" Warning from OPEN73: Old file is empty.");
            library_line(" File name: " + name.str());
        }
        RFST73(IFIL, "KELDOR", 0, "DEFAULT", 0, status);
        if (status == 0) STATUS = "RESULTS";
    } else {
        RFST73(0, "DEFAULT", IFIL, "KELDOR", 0, status);
    }
}

int selected_result_set() {
    return result_files.input != nullptr ? result_files.input->selected : -1;
}

int current_results_file() {
    return result_files.input != nullptr ? result_files.input->file : 0;
}

void close_results_file(int IFIL) {
    const Transfers transfers;
    if (const MdFile* const file = md_file(IFIL); file != nullptr && file->is_open()) MACL02(IFIL);
    drop_groups(IFIL, true);
    for (ResultFile& slot : result_files.slots)
        if (slot.file == IFIL && slot.kind == "KELDOR") release(slot);
}

} // namespace quav
