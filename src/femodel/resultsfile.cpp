/*
 * Opens a results file, copies its model into the database and notices when the file on disk is no
 * longer the one that was read. OPNVQN does the opening and sets the state shared here: whether a
 * file has been read, what it looked like, and how many openings were tried. UTVQNF calls it for a
 * command and stores the file's name in the settings only after success; follow() calls it for the
 * file that the settings name, either at once or only when that file has changed.
 */
#include "femodel/resultsfile.h"

#include "database/records.h"
#include "femodel/displaywindow.h"
#include "femodel/import/import.h"
#include "femodel/mesh.h"
#include "femodel/tolerances.h"
#include "model/settings/settings.h"
#include "model/tables/fields.h"
#include "platform/filenames.h"
#include "resultfile/records/hierarchy.h"
#include "resultfile/records/opening.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/system/files.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <string>
#include <sys/stat.h>
#include <vector>

namespace quav {

namespace {

constexpr int results_file = 1;
constexpr const char* extension = ".VQN";
constexpr int longest_name = 80; ///< of a prefix or a name in the database

// False also for a file that could be opened but whose model could not be copied.
bool results_file_read = false;

/// What changes when a file is written or another one takes its place; nothing when there is none.
using FileState = std::array<std::int64_t, 4>;
// A file that cannot be found gives four zeros. Callers compare with FileState{} where two missing
// files would otherwise pass for the same one.
FileState state_of(TextIn prefix, TextIn name) {
    struct stat s;
    if (stat(real_name(file_name(prefix, name, extension)).c_str(), &s) != 0) return {};
    return {static_cast<std::int64_t>(s.st_ino), s.st_size, s.st_mtim.tv_sec, s.st_mtim.tv_nsec};
}
FileState opened_state;

// Counts failed openings, too; 0 tells follow() that there is nothing to follow yet.
int openings = 0;

/// Copies the model of the file that was just opened.
bool copy_model() {
    tell(0, "Commenced reading MIRTO results file");
    int status;
    SELSUP(0, status);
    if (status != 0) return false;
    std::vector<int> superelements;
    int listed;
    GESLST(1, superelements, listed, status);
    if (status != 0 || superelements.empty()) return false;

    // Asked before the import, as the warning below is about the scope that held until then.
    const bool scoped = scope_state() != -1;
    const ImportedStructure structure = import_structure(superelements);
    if (structure.status != 0) return false;
    // The database has the new structure from here on, so a mesh kept from the former one must go
    // before window and tolerances are set.
    forget_current_mesh();
    CALWIN(window_of_scope, -1);
    MODTOL();
    // The first import with a negative status ends the copying, as does a full database; a
    // positive status does not.
    for (const auto import : {QVCRES, QVCSEC, QVCMAT, QVCSET}) {
        import(superelements, status);
        if (status < 0 || database_full()) return false;
    }
    if (structure.changed) {
        MSGPUT("WARNING: The finite-element model is not the one that the database had.");
        if (scoped) MSGPUT("The confirmed scope is given up: all members and loads count again.");
        if (records_in("GRP") > 0) MSGPUT("Saved scopes keep the element numbers that they have.");
        MSGUSE(1);
    }
    if (structure.layered) {
        tell(0, " ");
        tell_lines(1, {"WARNING!:", "Layered elements were detected in this MIRTO results file.",
                       "This type of elements is not implemented in QUAVERTON",
                       "and may introduce errors when using AUTOMATIC creation", "of CAPACITY MODELS and LOADS.", " "});
    }
    SELSUP(0, status);
    return true;
}

std::string shown_name(TextIn prefix, TextIn name) {
    return file_name(prefix, name, extension);
}

void tell_not_read(TextIn prefix, TextIn name, int status, int severity = 2) {
    MSGPUT("ERROR occurred during read of VQN-file");
    MSGAPP(0, ", IERR =" + std::to_string(status));
    MSGPUT("File name = " + shown_name(prefix, name));
    MSGPUT("Please check protections etc.");
    MSGUSE(severity);
}

enum class Reopen { always, when_changed };
/// Opens the file that the database names; false when it cannot be read.
bool follow(Reopen reopen, int severity) {
    if (reopen == Reopen::when_changed && openings == 0) return true;
    Text<longest_name> prefix;
    Text<longest_name> name;
    int state;
    QVCVQN(Access::fetch, prefix, name, state);
    // A database that names no file has nothing to open, which is no failure.
    if (state != 1) return true;
    if (reopen == Reopen::when_changed) {
        const FileState now = state_of(prefix, name);
        // An unchanged file is not tried again, even when its last opening failed; the answer is
        // then how that opening ended.
        if (now == opened_state || now == FileState{}) return results_file_read; // a deleted one can still be read
        if (results_file_read)
            tell(1, "The results file has changed since it was opened.");
        else
            tell(0, "The results file is opened again.");
    }
    // A copy, because the opening sets the model's tolerances anew through MODTOL. Angle and
    // parameter are put back in any case, the whole set only when it came from the user. This
    // happens after a failed opening as well.
    const ModelTolerances tolerances = model_tolerances();
    int status;
    OPNVQN(prefix, name, status);
    model_tolerances().angle = tolerances.angle;
    model_tolerances().parameter = tolerances.parameter;
    if (tolerances.source == ModelTolerances::Source::user) model_tolerances() = tolerances;
    if (status != 0) tell_not_read(prefix, name, status, severity);
    return status == 0;
}

} // namespace

// The flag is an answer for INQUIRE and an input for SET.
void VALVQN(TextIn mode, bool& available) {
    if (mode == "INQUIRE") {
        available = results_file_read;
    } else if (mode == "SET") {
        results_file_read = available;
    } else {
        tell_lines(2, {"Programming error detected by VALVQN", "Unrecognised option: $$$$$$$$$$$$$$$$$$$$$$$$"}, mode);
    }
}

bool results_file_open() {
    return results_file_read;
}

void NOVQN() {
    tell_lines(2, {"Command is interrupted because the VQN-file is not available.",
                   openings > 0 && has_setting("EXISTS") ? "Use CHANGE VQN-DIRECT-ACCESS when it stands elsewhere now."
                                                         : "Have you remembered to use READ VQN-DIRECT-ACCESS ??"});
}

void SELSUP(int reference, int& status) {
    status = 0;
    // Spares a selection that already holds, with status 0. Reference 0 goes to CSEL73 each time.
    if (reference != 0 && reference == selected_result_set()) return;
    int selected = reference;
    CSEL73(selected, status);
}

// The state tells what was there before the call: 1 or 0 when fetching, 3 or 2 when storing, the
// higher one for an existing reference. That is why the setting is looked up before it is written.
void QVCVQN(Access access, TextByMode prefix, TextByMode name, int& state) {
    const bool exists = has_setting("EXISTS");
    if (access == Access::fetch) {
        prefix.set(exists ? text_setting("VQNFILPRE") : "");
        name.set(exists ? text_setting("VQNFILNAM") : "");
        state = exists ? 1 : 0;
    } else {
        put_setting("EXISTS", "");
        put_setting("VQNFILPRE", prefix.get());
        put_setting("VQNFILNAM", name.get());
        state = exists ? 3 : 2;
    }
}

void OPNVQN(TextIn prefix, TextIn name, int& status) {
    Text<7> answer = "READ";
    ++openings;
    forget_current_mesh();
    // Taken before the file is opened: if it is written during the reading, its state differs
    // afterwards and follow() reads it again.
    opened_state = state_of(prefix, name);
    OPEN73(results_file, prefix, name, extension, answer);
    // The answer goes in as READ and must come back as RESULTS, whose 7 letters just fit.
    const bool opened = answer == "RESULTS";
    bool read = opened && copy_model();
    VALVQN("SET", read);
    status = read ? 0 : -1;
    if (read) return tell(0, "Completed reading MIRTO results file");
    // Reached when the file did not open and when its model could not be copied. The mesh is
    // forgotten once more, since copy_model may have stopped halfway.
    close_results_file(results_file);
    forget_current_mesh();
    if (!opened) CALWIN(window_of_start, -1);
}

void UTVQNF(TextIn mode) {
    const FileName prefix = stored_text<FileName::length()>("VQNPRE");
    const FileName name = stored_text<FileName::length()>("VQNNAM");
    // Checked in the longer FileName, before the names go anywhere that holds only 80 characters.
    if (std::max(prefix.trimmed().size(), name.trimmed().size()) > longest_name) {
        MSGPUT("Prefix and name of a results file may have up to 80 characters each.");
        MSGUSE(2);
        return;
    }
    Text<longest_name> former_prefix;
    Text<longest_name> former_name;
    int state;
    QVCVQN(Access::fetch, former_prefix, former_name, state);
    const bool exists = state == 1;
    // With a reference in the database, OPEN never opens a file. It only tells of the reference,
    // with the lower severity when the same file is meant, be it under another name.
    if (mode == "OPEN" && exists) {
        // Command files are run again on the same database.
        const FileState named = state_of(prefix, name);
        const bool same = shown_name(prefix, name) == shown_name(former_prefix, former_name) ||
                          (named != FileState{} && named == state_of(former_prefix, former_name));
        tell_lines(same ? 1 : 2,
                   {"A VQN-file reference already exist:", "File name = " + shown_name(former_prefix, former_name),
                    "Use CHANGE VQN-DIRECT-ACCESS to modify."});
        return;
    }
    if (mode != "OPEN" && !exists) {
        tell_lines(2, {"No VQN-file reference exist", "Use READ VQN-DIRECT-ACCESS to create."});
        return;
    }
    // The same name is not enough: a file that was written since its opening, or was not read, is
    // opened again.
    if (exists && results_file_read && prefix == former_prefix && name == former_name &&
        state_of(prefix, name) == opened_state)
        return tell(1, "No change specified.");
    int status;
    OPNVQN(prefix, name, status);
    if (status != 0) return tell_not_read(prefix, name, status);
    // Stored only now, so that after a failed opening the database still names the former file.
    QVCVQN(Access::store, prefix, name, state);
}

// Opens the file even if none was opened before or nothing changed. The result can be dropped,
// because follow() itself tells of a failure.
void reopen_results_file() {
    follow(Reopen::always, 2);
}

// A failure counts as an error only when the caller needs the file; otherwise it is told with
// severity 1.
bool follow_results_file(bool needed) {
    return follow(Reopen::when_changed, needed ? 2 : 1);
}

int results_file_openings() {
    return openings;
}

} // namespace quav
