/*
 * Moves whole records of the catalogue's sequential files and keeps each file's word position in
 * step with its unit. Each routine finds the catalogue entry, does the unit operation and changes
 * the entry only when this succeeded; otherwise failed prints the error and turns the status into
 * the negative answer.
 */
#include "resultfile/files/sequentialunits.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "services/system/units.h"

#include <algorithm>
#include <cstring>
#include <string>
#include <vector>

namespace quav {
namespace {

std::int64_t failed(std::string_view what, std::string_view marked, const CatalogueFile* file, int status) {
    library_line(marked);
    report_error("     Error " + std::string(what) + edit_integer(file == nullptr ? 0 : file->unit, 10) +
                 (what.starts_with("writing") ? ". Status is :" : ". Status is:") + edit_integer(status, 10));
    report_io_error(status);
    return -status;
}

int unit_of(const CatalogueFile& file) {
    return static_cast<int>(file.unit);
}

/// Words of a record, as far as the caller's array holds them.
std::size_t record_words(const CatalogueFile& file, std::size_t given) {
    // A negative record length counts as 0 words.
    return std::min(given, static_cast<std::size_t>(std::max<std::int64_t>(file.record_words, 0)));
}

} // namespace

std::int64_t ITPO00(std::int64_t IFILE, std::span<const std::int64_t> ARRAY) {
    CatalogueFile* const file = catalogue_file(std::abs(IFILE));
    // With this start an unknown file takes the same failure path as an I/O error.
    int status = io_not_open;
    std::int64_t NW = 0;
    if (file != nullptr) {
        const std::size_t n = record_words(*file, ARRAY.size());
        NW = static_cast<std::int64_t>(n);
        status = write_record(unit_of(*file), std::as_bytes(ARRAY.first(n)));
    }
    if (status != 0) return failed("writing on unit : ", " *** ERROR ***  Error detected in ITPO00", file, status);
    // Words are counted only while moved is not negative; the position advances in either case.
    if (file->moved >= 0) file->moved += NW;
    file->position += NW;
    return 0;
}

std::int64_t ITPI00(std::int64_t IFILE, std::span<std::int64_t> ARRAY) {
    CatalogueFile* const file = catalogue_file(std::abs(IFILE));
    int status = io_not_open;
    // Reading goes through a buffer of its own, so ARRAY stays as it was after a failure.
    std::vector<std::byte> record;
    std::size_t n = 0;
    if (file != nullptr) {
        n = record_words(*file, ARRAY.size());
        status = read_record(unit_of(*file), record);
        // A longer record is accepted and its rest ignored, but a shorter one would make the copy
        // below read past its end.
        if (status == 0 && record.size() < 8 * n) status = io_record_too_short;
    }
    if (status != 0) return failed("reading on unit:", " *** ERROR ***  Error detected in ITPI00", file, status);
    std::memcpy(ARRAY.data(), record.data(), 8 * n);
    const auto NW = static_cast<std::int64_t>(n);
    if (file->moved >= 0) file->moved += NW;
    file->position += NW;
    return 0;
}

std::int64_t ITPR00(std::int64_t IFILE) {
    CatalogueFile* const file = catalogue_file(IFILE);
    const int status = file == nullptr ? io_not_open : rewind_unit(unit_of(*file));
    if (status != 0) return failed("rewinding unit:", "  ** ERROR **   Error detected in ITPR00", file, status);
    // Positions count from 1, the first word.
    file->position = 1;
    return 0;
}

std::int64_t ITPB00(std::int64_t IFILE) {
    CatalogueFile* const file = catalogue_file(IFILE);
    const int status = file == nullptr ? io_not_open : backspace_unit(unit_of(*file));
    if (status != 0) return failed("backspaceing unit:", "  ** ERROR **  Error detected in ITPB00", file, status);
    // With records of 100 words, position 201 goes back to 101; at the first record it stays 1.
    file->position = std::max<std::int64_t>(file->position - std::max<std::int64_t>(file->record_words, 0), 1);
    return 0;
}

} // namespace quav
