/*
 * Opens, saves and closes directories, which live in a fixed row of places in memory where a null
 * pointer marks a free one. Opening checks the arguments, finds a free place, fills it by creating
 * or reading a catalogue, and makes the directory current only when all of that has worked. Wrong
 * use ends in DSSTOP, while failures of memory or file come back as a status after a message.
 * Saving goes through one function, which tells the user about a failed write.
 */
#include "database/directories.h"

#include "database/errors.h"
#include "database/layout.h"
#include "database/system.h"
#include "services/system/units.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <memory>
#include <utility>

namespace quav {
namespace {

constexpr int create_directory = 55;
constexpr int open_directory = 56;
constexpr int open_closed_catalogue = 57;
constexpr int numbered_by_name = 51;
constexpr int numbered_by_caller = 52;

constexpr int default_tables = 48;
constexpr int default_fields = 144;
// 4096 pages of 4096 words.
constexpr int default_size = 16777216;

using Place = std::unique_ptr<Directory>;

bool is_directory(const Place& place, int DBUNI, int IDDIR) {
    return place != nullptr && place->identity.unit == DBUNI && place->identity.number == IDDIR;
}

Place& place_of(int DBUNI, int IDDIR) {
    for (Place& place : database_system().directories)
        if (is_directory(place, DBUNI, IDDIR)) return place;
    // There is nothing to return here, so this function relies on DSSTOP not coming back.
    DSSTOP(-67, "DSIDRL", {DBUNI, IDDIR});
}

void check_arguments(int DBUNI, int JSTAT, int IUNIT, int PARAM) {
    const bool existing = JSTAT == open_directory || JSTAT == open_closed_catalogue;
    if (DBUNI < 0) DSSTOP(-28, "DSDIRO", {DBUNI});
    // Without a file, which is what unit 0 means, there is nothing to open: a directory can only
    // be created there.
    if (JSTAT != create_directory && (!existing || DBUNI == 0)) DSSTOP(-27, "DSDIRO", {JSTAT});
    if (IUNIT < 0) DSSTOP(-28, "DSDIRO", {IUNIT});
    if (IUNIT > 0 && unit_is_open(IUNIT)) DSSTOP(-29, "DSDIRO", {IUNIT});
    if (PARAM != numbered_by_name && PARAM != numbered_by_caller) DSSTOP(-30, "DSDIRO", {PARAM});
}

/// The place in memory for a directory that is to be opened.
Place& free_place(int DBUNI, int IDDIR, int JSTAT, const DatabaseFile* file) {
    auto& places = database_system().directories;
    const auto place = std::ranges::find_if(places, [](const Place& each) { return each == nullptr; });
    if (place == places.end()) DSSTOP(-64, "DSIDRL", {DBUNI, IDDIR, static_cast<int>(places.size())});
    // All places are looked at, also those behind the free one, because the same directory may be
    // open in any of them.
    for (const Place& other : places)
        if (is_directory(other, DBUNI, IDDIR)) DSSTOP(-66, "DSIDRL", {DBUNI, IDDIR});
    // The remaining checks need the file's list of directories. In memory alone the number has no
    // upper limit.
    if (file == nullptr) return *place;

    const int last = file->directories();
    if (IDDIR < 1 || IDDIR > last) DSSTOP(-62, "DSIDRL", {DBUNI, IDDIR, IDDIR, last});
    const bool defined = file->entry(IDDIR).first_page > 0;
    if (!defined && JSTAT != create_directory) DSSTOP(-63, "DSIDRL", {DBUNI, IDDIR});
    if (defined && JSTAT == create_directory) DSSTOP(-61, "DSIDRL", {DBUNI, IDDIR});
    return *place;
}

int take_place(Place& place, const Directory::Identity& identity, Catalogue catalogue, DatabaseFile* file) {
    place = std::make_unique<Directory>(identity, std::move(catalogue), file, database_system().pool_pages);
    // On failure the directory still occupies its place; DSDIRO empties it when it sees the
    // status.
    if (place->has_memory()) return 0;
    DSERRO(-10, "DSIPAL", {place->size()});
    return -10;
}

/// @param MSDIR  what is below 1, here and in the other two, takes its default
int create(Place& place, const Directory::Identity& identity, int MXTAB, int MXFLD, int MSDIR, DatabaseFile* file) {
    // Tested before the rounding below, whose addition could overflow for a huge MSDIR. The limit
    // is itself a whole number of pages, so rounding cannot lead beyond it.
    if (MSDIR > largest_directory) DSSTOP(-39, "DSDIRO", {MSDIR, sizeof(int), generation_bits});
    // Rounds up to whole pages: 5000 words become 8192.
    const int words = MSDIR < 1 ? default_size : (MSDIR + page_words - 1) / page_words * page_words;
    Catalogue catalogue(MXTAB < 1 ? default_tables : MXTAB, MXFLD < 1 ? default_fields : MXFLD, words);
    catalogue.control.created = stamp_now();
    if (const int status = take_place(place, identity, std::move(catalogue), file); status != 0) return status;
    // Saved while still empty, so that it can be opened later even if it is closed without saving.
    return save_directory(*place);
}

int open(Place& place, Directory::Identity identity, DatabaseFile& file) {
    const DirectoryEntry& entry = file.entry(identity.number);
    TXUNPK(identity.name, entry.name, static_cast<int>(entry.name.size()));
    Catalogue catalogue;
    bool whole = false;
    int status = file.read_catalogue(entry, catalogue, whole);
    // Two things can go wrong: `status` tells of a failed read, `whole` of contents that make no
    // catalogue. The second has no status of its own, so it is reported as -1 and returned as -13.
    if (status == 0 && whole) {
        // What was current when the directory was saved does not carry over to this opening.
        catalogue.control.current_table = 0;
        catalogue.control.current_field = 0;
        if (const int memory = take_place(place, identity, std::move(catalogue), &file); memory != 0) return memory;
        // The check works on a directory, not on a bare catalogue, so it has to wait until the
        // place is filled.
        whole = catalogue_is_sound(*place);
    }
    if (status != 0 || !whole) {
        DSERRO(-13, "DSDIRO", {status != 0 ? status : -1}, file.name());
        return status != 0 ? status : -13;
    }
    status = place->note_opening();
    if (status != 0) DSERRO(-14, "DSDIRO", {status}, file.name());
    return status;
}

} // namespace

int save_directory(Directory& directory) {
    const int status = directory.save();
    if (status != 0) DSERRO(-14, "DSDIRS", {status}, database_file(directory.identity.unit)->name());
    return status;
}

void close_directory(std::unique_ptr<Directory>& directory) {
    directory->abandon();
    // Done before the object goes, or the current pointer would be left hanging. No other
    // directory takes over; with another one current, that one stays so.
    if (detail::current.directory == directory.get()) detail::current.directory = nullptr;
    directory.reset();
}

void DSDIRO(int DBUNI, int IDDIR, int JSTAT, int IUNIT, int PARAM, TextByMode NAME, ByMode<int> MXTAB,
            ByMode<int> MXFLD, ByMode<int> MSDIR, int& ISTAT) {
    check_arguments(DBUNI, JSTAT, IUNIT, PARAM);
    DatabaseFile* const file = database_file(DBUNI);
    if (DBUNI > 0 && file == nullptr) {
        ISTAT = io_not_open;
        return;
    }
    Place& place = free_place(DBUNI, IDDIR, JSTAT, file);
    const Directory::Identity identity{DBUNI, IDDIR, NAME.get(), IUNIT};
    // `file` is not null when opening: unit 0 was refused with the arguments, and a unit without a
    // file has returned above.
    ISTAT = JSTAT == create_directory ? create(place, identity, MXTAB.get(), MXFLD.get(), MSDIR.get(), file)
                                      : open(place, identity, *file);
    // The current directory is still the one from before the call, since it changes only after
    // success.
    if (ISTAT != 0) {
        place.reset();
        return;
    }
    place->open_status = JSTAT;
    place->numbering = PARAM;
    detail::current.directory = place.get();
    NAME.set(place->identity.name);
    MXTAB.set(place->control().max_tables);
    MXFLD.set(place->control().max_fields);
    MSDIR.set(place->size());
}

void DSDIRS(int DBUNI, int IDDIR, int JMODE, int& ISTAT) {
    if (JMODE < 0 || JMODE > 5 || JMODE == 4) DSSTOP(-27, "DSDIRS", {JMODE});
    // Modes 0 to 2 save and so need a file; 3 and 5 also work for a directory in memory.
    if (DBUNI < 0 || (DBUNI == 0 && JMODE < 3)) DSSTOP(-28, "DSDIRS", {DBUNI});
    Place& place = place_of(DBUNI, IDDIR);

    ISTAT = 0;
    if (JMODE <= 2) ISTAT = save_directory(*place);
    if (JMODE == 5 && DBUNI > 0) ISTAT = place->remove();
    // After a failed save or removal the directory stays open, with its contents still in memory.
    if (ISTAT == 0 && JMODE != 2) close_directory(place);
}

void DSDIRU(int DBUNI, int IDDIR, int JMODE, TextIn /*TITLE*/, int& ISTAT) {
    if (JMODE != 0) DSSTOP(-27, "DSDIRU", {JMODE});
    const int errors = place_of(DBUNI, IDDIR)->description_errors;
    ISTAT = 0;
    if (errors == 0) return;
    DSERRO(-60, "DSDIRU", {errors, DBUNI, IDDIR});
    DSDIRS(DBUNI, IDDIR, 3, ISTAT);
    // DSDIRS has set the status to its own result, so the error is put back.
    ISTAT = -60;
}

void DSSAVE(int& ISTAT, const std::function<void()>& before_it_counts) {
    ISTAT = 0;
    for (const Place& place : database_system().directories) {
        if (place == nullptr) continue;
        // Set for this one save and taken away again, so that a save by DSDIRS does not run it.
        place->before_it_counts = before_it_counts;
        const int status = save_directory(*place);
        place->before_it_counts = {};
        // A failure does not keep the other directories from being saved; the first one is what
        // the caller learns.
        if (ISTAT == 0) ISTAT = status;
    }
}

} // namespace quav
