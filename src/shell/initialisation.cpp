/*
 * Brings the program from its start parameters to an open database with printing and results files
 * ready, and later saves and closes that database. QVINIT reads the file name and status from the
 * parameter store, then creates or opens the database, and only then sets up what builds on it.
 * Start carries the one fact that a failing step needs: whether the directory is open and the file
 * must be closed before the run ends. Two variables outlive the calls, for those who ask later
 * what became of the former database and whether closing failed.
 */
#include "shell/initialisation.h"

#include "capacity/transfer/outdated.h"
#include "codecheck/drivers.h"
#include "database/directories.h"
#include "database/names.h"
#include "database/sets.h"
#include "display/devices.h"
#include "display/hardcopy.h"
#include "femodel/displaywindow.h"
#include "femodel/resultsfile.h"
#include "model/newdatabase.h"
#include "model/settings/defaults.h"
#include "model/tables/fields.h"
#include "platform/filenames.h"
#include "reports/printfile.h"
#include "resultfile/pages/toolkit.h"
#include "services/output/boxes.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/run/program.h"
#include "services/store/parameters.h"
#include "services/system/blockfile.h"
#include "services/system/files.h"
#include "services/system/options.h"
#include "services/system/units.h"

#include <array>
#include <filesystem>
#include <string>

namespace quav {

namespace {

constexpr int database_unit = 9;
constexpr int database_work_unit = 7;
constexpr int database_dump_unit = 8;
constexpr int plot_unit = 14;
constexpr int records_in_memory = 268435456; // all that a directory may have: pages come in as they are used

bool closing_failed = false;
// Set by name_database when a new database takes its name; it stays "none" when an existing one is
// opened.
FormerFile former = FormerFile::none;

[[noreturn]] void stop(bool directory_open) {
    // What was changed so far belongs to no finished state. A file without its directory is closed with the run.
    int ignored = 0;
    if (directory_open) DSDBFS(database_unit, 3, ignored);
    WINBOX(box_error, "EXECUTION STOPS, SEE MESSAGE WINDOW");
    EXITST(1);
}

/// The steps of the start: the first one that fails ends the run.
struct Start {
    bool directory_open = false;

    // Returns only for status 0, so the code after a check may rely on the step having worked.
    // Otherwise the message names the routine and its status, and stop ends the run.
    void check(TextIn routine, int status) const {
        if (status == 0) return;
        MSGPUT("Error occurred during initialisation:");
        MSGPUT("Routine QVINIT, call to $$$$$$, IERR = $$$$$");
        MSGFTX(routine);
        MSGFIN(status);
        MSGPUT("Please check disk quotas, file protection etc.");
        MSGPUT("If in doubt, contact your MIRTO representative.");
        MSGUSE(2);
        stop(directory_open);
    }
};

void create_database(Start& start, const std::string& file) {
    // The database is filled under this name and gets its real one last, so a run that breaks off
    // does not leave a half-filled file in the place of a good one.
    const std::string unfinished = file + ".new";
    // What a run left that broke off here; not the work of one that is at it.
    if (BlockFile left; left.open(unfinished, BlockFile::Mode::open) == 0) left.remove();
    int status = 0;
    DSDBFO(database_unit, new_file, unfinished, 1, status);
    start.check("DSDBFO", status);
    // From here "routine" names the step that set "status", so that a single check at the end can
    // report whichever failed. Each later step runs only while the status is 0.
    const char* routine = fill_new_database(database_unit, check_results(), status);
    if (status == 0) {
        routine = "DSSAVE";
        DSSAVE(status);
    }
    if (status == 0) {
        routine = "DSDBFO";
        name_database(database_unit, file, "CMA", former, status);
    }
    std::error_code ignored;
    // Must come before the check, which does not return after a failure and would leave the
    // unfinished file behind.
    if (status != 0) std::filesystem::remove(unit_file(database_unit), ignored);
    start.check(routine, status);
    start.directory_open = true;
    if (former == FormerFile::set_aside) tell(1, {"The former database is now", file + ".bak"});
}

void refuse_database(TextIn program_name, TextIn version, int data_version, TextIn title) {
    tell(0, " ");
    MSGPUT("WARNING: Cannot use this database.");
    MSGPUT("Database was created by : $$$$$$$$$$$$$$$$$");
    MSGFTX(program_name);
    MSGPUT("Program version         : $$$$$$$$$$$$$$$$$");
    MSGFTX(version);
    MSGPUT("Database version        : $$$");
    MSGFIN(data_version);
    MSGUSE(2);
    MSGPUT("Database title:");
    MSGPUT(title);
    MSGPUT(" ");
    MSGUSE(0);
    MSGPUT("NOTE: This version of QUAVERTON requires");
    MSGPUT("QUAVERTON database version: $$$");
    MSGFIN(model_database_version);
    MSGUSE(1);
    tell(0, " ");
    // Ends the run, so open_database goes no further with a database that it refused.
    stop(true);
}

void open_database(Start& start, const std::string& file) {
    constexpr int no_memory = -10;
    std::error_code ignored;
    // This only explains the failure to come; it is the check after DSDBFO that ends the run.
    if (!std::filesystem::exists(real_name(file), ignored))
        tell(2, {"There is no database", file + " here. The option /STATUS=NEW begins one."});
    int status = 0;
    int directories = 1;
    const auto check_file = [&](TextIn routine) {
        // A status of -3 would give this message and then the general one; -10 means too little
        // memory and says nothing about the file, so it gives the general one alone.
        if (status < 0 && status != no_memory) tell(2, {"This file is no database, or it is damaged:", file});
        start.check(routine, status);
    };
    DSDBFO(database_unit, old_file, file, directories, status);
    check_file("DSDBFO");
    Text<80> directory_name = program.name;
    int max_tables = 0;
    int max_fields = 0;
    int max_words = 0;
    DSDIRO(database_unit, model_directory, 56, 0, 51, directory_name, max_tables, max_fields, max_words, status);
    check_file("DSDIRO");
    // From here on a failing check also closes the database file.
    start.directory_open = true;
    DEGIDT(status);
    start.check("DEGIDT", status);
    Text<16> program_name;
    Text<16> version;
    Text<72> title;
    int data_version = 0;
    DECADM(2, program_name, version, data_version, title, status);
    start.check("DECADM", status);
    DMDEFT("RESTART");
    D1BDEF("RESTART");
    // Both the program name and the data version must match; an older or a newer version is
    // refused alike.
    if (program_name != program.name || data_version != model_database_version)
        refuse_database(program_name, version, data_version, title);
    RSTTAG(status);
}

/// What the library tells goes to the printing pages, which must be there before.
void set_up_results_files(const Start& start) {
    int slots = 99;
    int status = 0;
    take_default_room();
    VQFTOL(6, -1, slots, std::array{11, 12}, 1, std::array{10}, status);
    start.check("VQFTOL", status);
}

/// An option of the command line replaces the database's plot setting.
void take_plot_option(TextIn name) {
    Text<16> value;
    int status = 0;
    OPTTXT(name, value, status);
    // Without the option, the setting that the database holds stays in force.
    if (status == option_found) CURPLO(Access::store, name, value, status);
}

void tell_stage(TextIn text) {
    tell_lines(0, {" ", text, " "});
}

} // namespace

void QVINIT() {
    tell_stage("Commencing QUAVERTON initialization.");
    Start start;
    // Both are reset so that a second start does not report what happened in the first.
    closing_failed = false;
    former = FormerFile::none;
    FileName prefix;
    FileName name;
    Text<80> status_word;
    int status = 0;
    XSGTXT("PPPREF", prefix, status);
    start.check("XSGTXT", status);
    XSGTXT("PPNAME", name, status);
    start.check("XSGTXT", status);
    XSGTXT("PPSTAT", status_word, status);
    start.check("XSGTXT", status);

    int version = 0;
    int integer_bytes = 0;
    int real_bytes = 0;
    int double_bytes = 0;
    int longest_key = 0;
    int pages = 0;
    int page_length = 0;
    DSPARQ(version, integer_bytes, real_bytes, double_bytes, longest_key, pages, page_length);
    DSINIT(1, integer_bytes, real_bytes, double_bytes, 3, database_work_unit, database_dump_unit, records_in_memory);

    const std::string file = file_name(prefix, name, " ");
    // Any status other than "NEW" opens an existing file.
    if (status_word == "NEW") {
        create_database(start, file);
    } else {
        open_database(start, file);
    }
    CALWIN(window_of_start, -1);
    QVCMON(plot_unit, status);
    set_up_printing(prefix, program.name);
    set_up_results_files(start);
    reopen_results_file();
    if (results_file_open()) warn(note_of_outdated_loads());
    // These come after the database is open, since they replace settings that it brought along.
    take_plot_option("PLOT-FORMAT");
    take_plot_option("PLOT-COLOUR");
    tell_stage("Completed QUAVERTON initialization.");
}

void DBCLOS() {
    int status = 0;
    DSDBFS(0, 0, status);
    // True also when everything was saved and only the closing failed; the two messages below tell
    // the cases apart.
    closing_failed = status != 0;
    if (status == not_closed)
        tell(2, "All changes are saved, but the database file could not be closed.");
    else if (status != 0)
        tell(2, "ERROR: The last changes are not saved in the database.");
}

FormerFile former_database() {
    return former;
}

bool database_closing_failed() {
    return closing_failed;
}

} // namespace quav
