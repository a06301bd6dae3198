/*
 * Opens, creates, names and closes database files, each kept as an entry of the static `state` and
 * found by its unit. DSINIT checks the limits and empties the system, DSDBFO adds a file,
 * name_database can rename it, and DSDBFS saves the open directories and takes their files out
 * again. A file that cannot be opened or created is removed from the list at once, so its
 * DatabaseFile object is gone when the caller sees the status. Wrong arguments go to DSSTOP, while
 * failures of a file come back in ISTAT.
 */
#include "database/file.h"

#include "database/errors.h"
#include "database/system.h"
#include "platform/filenames.h"
#include "services/output/fatal.h"
#include "services/system/files.h"
#include "services/system/units.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <string>

namespace quav {
namespace {

DatabaseSystem state;

constexpr int default_words = 2097152;
constexpr int smallest_pool = 512;
// check_header compares with <=, so 870122 itself is refused and 870123 is the first version that
// passes.
constexpr int oldest_version = 870122;
constexpr int file_too_short = -3;

void check_size(int error, int given, int required) {
    if (given != required) DSSTOP(error, "DSINIT", {given, required});
}

// Pads the number to three places: 7 gets two blanks before it, 1234 stays whole. The size is
// tested before the subtraction because the unsigned difference would wrap.
std::string unit_text(int unit) {
    const std::string number = std::to_string(unit);
    return "FORTRAN UNIT " + std::string(number.size() < 3 ? 3 - number.size() : 0, ' ') + number;
}

/// Takes a file out of the system and closes its unit.
void close_file(DatabaseFile& file, int& ISTAT) {
    // Erasing the entry destroys `file`, so the unit is read first and the reference must not be
    // used after it.
    const int unit = file.unit();
    std::erase_if(state.files, [&](const auto& open) { return open.get() == &file; });
    int status = 0;
    DACLOS(unit, status);
    if (status == 0) return;
    DSERRO(-15, "DSIFCL", {-1}, unit_text(unit));
    // An error that the caller already holds is kept; not_closed only takes the place of 0.
    if (ISTAT == 0) ISTAT = not_closed;
}

// Removes the file while its unit is still open, since unit_blocks needs the unit. A failed
// removal is told, but the entry and the unit are given up all the same.
void delete_file(DatabaseFile& file, int& ISTAT) {
    const int status = unit_blocks(file.unit())->remove();
    if (status != 0) {
        DSERRO(-15, "DSIFCL", {-1}, unit_text(file.unit()));
        if (ISTAT == 0) ISTAT = not_closed;
    }
    const int unit = file.unit();
    std::erase_if(state.files, [&](const auto& open) { return open.get() == &file; });
    close_unit(unit);
}

void create_file(DatabaseFile& file, int MXDIR, int& ISTAT) {
    ISTAT = file.create(MXDIR);
    if (ISTAT == 0) return;
    DSERRO(-12, "DSDBFO", {ISTAT}, unit_text(file.unit()));
    int ignored = 0;
    // The caller gets the status of the creation, not that of clearing up after it.
    delete_file(file, ignored);
}

/// Whether the header is that of a database that this program can read; the error's number if not, which is told.
int check_header(const DatabaseFile& file) {
    const FileHeader& header = file.header();
    // A header made by default holds this program's own values, against which the file's are
    // compared. The code word comes first, because in a foreign file the version and format mean
    // nothing.
    const FileHeader own;
    if (header.code_word != own.code_word) {
        DSERRO(-16, "DSDBFO", {}, file.name());
        return -16;
    }
    if (header.version <= oldest_version) {
        DSERRO(-17, "DSDBFO", {header.version, own.version}, file.name());
        return -17;
    }
    if (header.format != own.format) {
        const auto& a = header.format;
        const auto& b = own.format;
        DSERRO(-18, "DSDBFO", {a[0], a[1], a[2], a[3], a[4], a[5], b[0], b[1], b[2], b[3], b[4], b[5]}, file.name());
        return -18;
    }
    return 0;
}

// Each step runs only while ISTAT is 0, and any failure ends in close_file, which frees the unit
// and destroys `file`.
void open_file(DatabaseFile& file, int& ISTAT) {
    ISTAT = file.read_header();
    if (ISTAT == io_end_of_file) ISTAT = file_too_short;
    if (ISTAT == 0) ISTAT = check_header(file);
    if (ISTAT == 0) {
        const FileHeader& header = file.header();
        // Unequal counts only give a warning; the opening goes on.
        if (header.opened != header.closed) DSERRO(-19, "DSDBFO", {header.opened, header.closed}, file.name());
        bool whole = false;
        ISTAT = file.read_entries(whole);
        // Entries may be read without an error and still not be whole. The message then shows -1
        // and the status becomes -13, while a read error keeps its own status.
        if (ISTAT != 0 || !whole) {
            DSERRO(-13, "DSDBFO", {ISTAT != 0 ? ISTAT : -1}, file.name());
            if (ISTAT == 0) ISTAT = -13;
        }
    }
    // Comes after all checks, so that a file they refuse is not counted as opened.
    if (ISTAT == 0) ISTAT = file.count_opening();
    if (ISTAT == 0) return;
    int ignored = 0;
    close_file(file, ignored);
}

/// Whether the first directory of a closed database has records of a table, as far as anybody can tell.
bool may_hold(BlockFile& blocks, TextIn table) {
    // This object is never put into `state`. Every doubt below returns true, which makes
    // name_database set the file aside instead of replacing it.
    DatabaseFile file(0, blocks.name(), blocks);
    const FileHeader own;
    bool whole = false;
    if (file.read_header() != 0 || file.header().code_word != own.code_word || file.header().format != own.format ||
        file.read_entries(whole) != 0 || !whole)
        return true;
    Catalogue catalogue;
    if (file.read_catalogue(file.entry(1), catalogue, whole) != 0 || !whole) return true;
    for (std::size_t i = 0; i < catalogue.tables.size(); ++i) {
        Text<16> name;
        TXUNPK(name, catalogue.tables[i].name, static_cast<int>(catalogue.tables[i].name.size()));
        // tables[i] and states[i] describe the same entry. A table that is not found falls through
        // to true.
        if (table == name && catalogue.tables[i].code == table_code) return catalogue.states[i].records > 0;
    }
    return true;
}

} // namespace

DatabaseSystem& database_system() {
    return state;
}

DatabaseFile* database_file(int unit) {
    const auto file = std::ranges::find(state.files, unit, [](const auto& open) { return open->unit(); });
    return file != state.files.end() ? file->get() : nullptr;
}

// Each close_file takes one entry off the list even if the closing fails, so the loop ends. The
// pointer to the current directory is cleared because its object has just been destroyed.
void release_databases() {
    for (auto& directory : state.directories) directory.reset();
    detail::current.directory = nullptr;
    for (int ignored = 0; !state.files.empty();) close_file(*state.files.back(), ignored);
}

void DSPARQ(int& JDSVNO, int& JNBYIN, int& JNBYRE, int& JNBYDP, int& JMXCKY, int& NPAGES, int& JLNPAG) {
    JDSVNO = FileHeader().version;
    JNBYIN = sizeof(int);
    JNBYRE = sizeof(float);
    JNBYDP = sizeof(double);
    JMXCKY = 80;
    NPAGES = std::max(state.pool_pages, smallest_pool);
    JLNPAG = page_words;
}

void DSINIT(int MCDIR, int NBYIN, int NBYRE, int NBYDP, int LEVEL, int IUNIT1, int IUNIT2, int NWORDS) {
    check_size(-21, NBYIN, sizeof(int));
    check_size(-22, NBYRE, sizeof(float));
    check_size(-23, NBYDP, sizeof(double));
    if (MCDIR < 1) DSSTOP(-24, "DSINIT", {MCDIR});
    const int words = NWORDS < 1 ? default_words : NWORDS;
    const int pool_pages = words / page_words;
    // Computed in 64 bits because 31 * MCDIR can exceed an int. With MCDIR 1 and NWORDS below 4096
    // the pool has 0 pages and 31 + 0 + 154 = 185 words are the least that pass.
    const std::int64_t table_words = std::int64_t{31} * MCDIR + 4 * pool_pages + 154;
    if (table_words > words) DSSTOP(-25, "DSINIT", {MCDIR, static_cast<int>(table_words), words});

    release_databases();
    state.pool_pages = pool_pages;
    state.work_unit = IUNIT1;
    state.dump_unit = IUNIT2;
    // All slots were emptied by release_databases, so shrinking the list drops no open directory.
    state.directories.resize(static_cast<std::size_t>(MCDIR));
    detail::current.check_level = std::clamp(LEVEL, 1, 5);
    finish_at_stop(release_databases);
}

void DSDBFO(int DBUNI, int JSTAT, TextIn FILNAM, ByMode<int> MXDIR, int& ISTAT) {
    if (DBUNI < 1) DSSTOP(-28, "DSDBFO", {DBUNI});
    if (unit_is_open(DBUNI)) DSSTOP(-29, "DSDBFO", {DBUNI});
    if (JSTAT != new_file && JSTAT != old_file && JSTAT != scratch_file) DSSTOP(-27, "DSDBFO", {JSTAT});
    if (JSTAT == new_file && MXDIR.get() < 1) DSSTOP(-26, "DSDBFO", {MXDIR.get()});

    const char* const status = JSTAT == new_file ? "NEW" : JSTAT == old_file ? "OLD" : "SCRATCH";
    // MXDIR is read before it is set to 0 for an old file, which therefore reports 0 directories
    // if opening fails. A scratch file given less than 1 gets one directory.
    const int directories = std::max(MXDIR.get(), 1);
    if (JSTAT == old_file) MXDIR.set(0);
    DAOPEN(DBUNI, "", FILNAM, "", status, page_words, "UNFORMATTED", ISTAT);
    if (ISTAT != 0) {
        DSERRO(-11, "DSIFOP", {ISTAT}, FILNAM);
        return;
    }
    // The entry must be in the list before open_file or create_file runs, as both take it out
    // again on failure.
    DatabaseFile& file = *state.files.emplace_back(
        std::make_unique<DatabaseFile>(DBUNI, std::string(FILNAM.trimmed()), *unit_blocks(DBUNI)));
    if (JSTAT == old_file) {
        open_file(file, ISTAT);
        // After a failure `file` no longer exists, so it is asked only when ISTAT is 0.
        if (ISTAT == 0) MXDIR.set(file.directories());
    } else {
        create_file(file, directories, ISTAT);
    }
}

void name_database(int DBUNI, TextIn FILNAM, TextIn valued, FormerFile& former, int& ISTAT) {
    DatabaseFile* const file = database_file(DBUNI);
    if (file == nullptr) DSSTOP(-65, "DSDBFS", {DBUNI});
    const std::string name = real_name(FILNAM.view());
    BlockFile blocks; // which nobody else can open until they are replaced
    ISTAT = blocks.open(name, BlockFile::Mode::open);
    // Stays -1 when the file could not be opened, so that this is not taken for an empty file.
    std::int64_t length = -1;
    if (ISTAT == 0) blocks.size(length);
    // A missing or empty file counts as none. Only one that was opened and shown to hold no
    // records of the table is replaced; one that cannot be opened is set aside.
    former = ISTAT == io_not_found || length == 0      ? FormerFile::none
             : ISTAT == 0 && !may_hold(blocks, valued) ? FormerFile::replaced
                                                       : FormerFile::set_aside;
    if (former == FormerFile::set_aside) {
        blocks.close();
        ISTAT = set_aside(name);
    }
    // With `none`, ISTAT may still be io_not_found from the attempt to open, which must not
    // prevent the renaming. A failure to set the old file aside does prevent it.
    if (ISTAT == 0 || former == FormerFile::none) ISTAT = rename_blocks(DBUNI, name);
    if (ISTAT == 0)
        file->set_name(FILNAM.str());
    else
        DSERRO(-11, "DSIFOP", {ISTAT}, FILNAM);
}

void DSDBFS(int DBUNI, int JMODE, int& ISTAT) {
    ISTAT = 0;
    if (JMODE < 0 || JMODE > 5 || JMODE == 4) DSSTOP(-27, "DSDBFS", {JMODE});
    if (DBUNI < 0 || (DBUNI == 0 && JMODE != 0)) DSSTOP(-28, "DSDBFS", {DBUNI});

    std::vector<int> units;
    for (auto& directory : state.directories) {
        if (directory == nullptr || (JMODE != 0 && directory->identity.unit != DBUNI)) continue;
        // Units are noted before the directory is closed, once each, because several directories
        // can lie in one file.
        if (!std::ranges::count(units, directory->identity.unit)) units.push_back(directory->identity.unit);
        if (JMODE <= 2) {
            // The first error is kept, but the remaining directories are still saved.
            const int status = save_directory(*directory);
            if (ISTAT == 0) ISTAT = status;
        }
        if (JMODE != 2) close_directory(directory);
    }
    if (JMODE != 0 && units.empty()) DSSTOP(-65, "DSDBFS", {DBUNI});
    if (JMODE == 2) return;

    for (const int unit : units) {
        DatabaseFile* const file = database_file(unit);
        if (file == nullptr) continue;
        if (JMODE == 5) {
            delete_file(*file, ISTAT);
            // delete_file has destroyed the entry, so close_file must not be reached.
            continue;
        }
        // A file whose last changes were not saved counts as not closed, which the next run tells.
        if (ISTAT == 0) {
            const int status = file->count_closing();
            if (status != 0) {
                DSERRO(-15, "DSDBFS", {status}, file->name());
                ISTAT = not_closed;
            }
        }
        close_file(*file, ISTAT);
    }
}

} // namespace quav
