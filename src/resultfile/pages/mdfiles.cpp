/*
 * Answers inquiries about single MD-files from their entries; a wrong number sets `IERR` to -1 and
 * gives 0.
 */
#include "resultfile/pages/mdfiles.h"

#include "resultfile/files/lines.h"

namespace quav {

namespace {

/// The file's entry for an inquiry; a wrong number is an error.
const MdFile* asked_file(std::string_view routine, std::int64_t N) {
    // Under a standing error the inquiry gives 0 and leaves `IERR` alone.
    if (library.IERR < 0) return nullptr;
    const MdFile* const file = md_file(N);
    if (file != nullptr) return file;
    library.IERR = -1;
    error_return(routine, library.IERR, 3);
    return nullptr;
}

} // namespace

std::int64_t MDIP02(std::int64_t N) {
    const MdFile* const file = asked_file("MDIP02", N);
    return file == nullptr ? 0 : file->precision;
}

std::int64_t MDPR02(std::int64_t N) {
    const MdFile* const file = asked_file("MDPR02", N);
    return file == nullptr ? 0 : file->factor;
}

std::int64_t NWSI02(std::int64_t N) {
    const MdFile* const file = asked_file("NWSI02", N);
    if (file == nullptr) {
        if (library.IERR == -1) library_line(" IFILE=" + edit_integer(N));
        return 0;
    }
    if (!file->is_open()) return 0;
    // The sector length is told in integers of the file. Less than one still counts as 1, as 0
    // means not open: `NWS` 1 with factor 2 gives 1.
    const std::int64_t length = file->factor == 0 ? 0 : file->NWS / file->factor;
    return length == 0 ? 1 : length;
}

} // namespace quav
