#include "resultfile/pages/values.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "resultfile/files/parameters.h"
#include "resultfile/files/transfers.h"
#include "resultfile/pages/diagnostics.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/pagepool.h"

#include <algorithm>
#include <array>
#include <cstring>
#include <string>
#include <vector>

namespace quav {
namespace {

enum ValueError : std::int64_t {
    transfer_failed = -1,
    bad_argument = -2,
    outside_data = -3,
    outside_limit = -4,
    not_at_sector = -5,
    direct_failed = -6,
    disk_full = transfer_disk_full,
    bad_control_information = -8,
    too_many_integers = -9,
    file_not_open = -218,
    file_protected = -219,
};

constexpr std::int64_t word_bytes = 8;
constexpr std::int64_t most_short_integers = 1024;              ///< that one call converts
constexpr std::int64_t highest_address = std::int64_t{1} << 50; ///< no file reaches it, and no sum beyond it overflows

/// One call of a routine, as its lines show it.
struct Call {
    std::string_view routine;
    std::int64_t IFILE;
    std::int64_t& IPT;
    std::int64_t NW;
    std::int64_t item_bytes;
    int count_width = 8;
    int flag_width = 3;
    mutable std::int64_t status = 0; ///< what a direct transfer that failed answered

    std::int64_t offset() const { return (IPT - 1) * item_bytes; }
};

void show_entry(const Call& call) {
    library_line();
    library_line("     ENTERING " + std::string(call.routine) + " : IFILE=" + edit_integer(call.IFILE, 4) +
                 " IPT=" + edit_integer(call.IPT, 15) + " NW=" + edit_integer(call.NW, call.count_width));
}

void show_exit(const Call& call) {
    library_line();
    library_line("     LEAVING " + std::string(call.routine) + " : IPT=" + edit_integer(call.IPT, 15));
}

std::string text_of(std::int64_t error, const Call& call) {
    switch (error) {
    case bad_argument:
        return "Error in input argument.";
    case outside_data:
        return "Attempt to read outside written data.";
    case outside_limit:
        return "Attempt to write outside file limit.";
    case not_at_sector:
        return "Pointer is not a sector boundary on direct transfer.";
    case direct_failed:
        return "Error status from direct transfer routine." + edit_integer(call.status, 8);
    case file_not_open:
        return "File is not open. IFILE" + edit_integer(call.IFILE, 4);
    case file_protected:
        return "File is protected against writing. IFILE=" + edit_integer(call.IFILE, 4);
    default:
        return {};
    }
}

void finish(const Call& call, std::int64_t error) {
    if (error == 0) {
        if (library.IPSWMD > 0) show_exit(call);
        return;
    }
    library.IERR = error;
    if (const std::string text = text_of(error, call); !text.empty()) {
        library_line();
        library_line("     " + text);
    }
    error_return(call.routine, error, call.flag_width);
    show_entry(call);
    if (library.IPSWMD > 0) {
        const MdFile* const file = md_file(call.IFILE);
        const std::int64_t word = call.offset() / word_bytes + 1;
        TRCE02(0, {Operation::IERR, index_of(call.IFILE), call.NW, word, error, file == nullptr ? 0 : file->MRC});
        show_exit(call);
    }
    ERRH02();
}

/// Reads bytes at a place counted from 0, as far as the file's data reach and then from the file in which it goes on.
std::int64_t read_bytes(const MdFile* file, std::int64_t offset, std::span<std::byte> bytes) {
    for (;;) {
        const std::int64_t end = file->MRC * word_bytes;
        const std::int64_t part = std::clamp<std::int64_t>(end - offset, 0, std::ssize(bytes));
        if (part < std::ssize(bytes) && file->extension <= 0) return outside_data;
        const auto n = static_cast<std::size_t>(part);
        if (n > 0 && page_pool.read(file->INDX, offset, bytes.first(n)) != 0) return transfer_failed;
        bytes = bytes.subspan(n);
        if (bytes.empty()) return 0;
        offset += part - end + library.NWR * word_bytes;
        file = md_file(file->extension);
    }
}

/// Reads whole sectors straight from the file: the words that hold the bytes asked for. The address moves on to the
/// next sector.
std::int64_t read_sectors(MdFile& file, const Call& call, std::span<std::byte> bytes) {
    const std::int64_t first = call.offset() / word_bytes;
    const std::int64_t end = (call.offset() + std::ssize(bytes) + word_bytes - 1) / word_bytes;
    const std::int64_t sector = -file.NWS;
    if (first % sector != 0) return not_at_sector;
    std::vector<std::int64_t> words(static_cast<std::size_t>(end - first));
    for (std::int64_t at = first; at < end;) {
        const std::int64_t moved =
            IINP00(file.INDX, end - at, std::span(words).subspan(static_cast<std::size_t>(at - first)), at, file.INDX);
        TRCE02(1, {Operation::MARD, file.INDX, end - at, at + 1, moved, file.MRC});
        if (moved <= 0) {
            call.status = moved;
            return direct_failed;
        }
        at += moved;
        file.MRC = std::max(file.MRC, at);
    }
    const auto* const source = reinterpret_cast<const std::byte*>(words.data()) + call.offset() % word_bytes;
    std::copy_n(source, bytes.size(), bytes.begin());
    call.IPT = (end + sector - 1) / sector * sector * word_bytes / call.item_bytes + 1;
    return 0;
}

/// Reads a few values from pages used lately, as most calls do: nothing can go wrong then.
template <std::int64_t item_bytes>
bool read_recent(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, void* target, std::size_t room) {
    const MdFile* const file = md_file(IFILE);
    if (file == nullptr || library.IERR < 0 || library.IPSWMD > 0) return false;
    if (NW < 1 || NW > static_cast<std::int64_t>(room) || IPT < 1 || IPT > highest_address) return false;
    const std::int64_t offset = (IPT - 1) * item_bytes;
    const std::int64_t n = NW * item_bytes;
    if (offset + n > file->MRC * word_bytes) return false;
    const std::byte* const bytes = page_pool.recent(file->INDX, offset, n);
    if (bytes == nullptr) return false;
    std::memcpy(target, bytes, static_cast<std::size_t>(n));
    IPT += NW;
    return true;
}

void read_values(const Call& call, std::span<std::byte> target) {
    if (library.IERR < 0) return;
    if (library.IPSWMD > 0) show_entry(call);
    MdFile* const file = md_file(call.IFILE);
    if (file == nullptr || call.IPT < 1 || call.NW < 0 || call.NW > std::ssize(target) / call.item_bytes)
        return finish(call, bad_argument);
    if (call.IPT > highest_address) return finish(call, outside_data);
    const std::span<std::byte> bytes = target.first(static_cast<std::size_t>(call.NW * call.item_bytes));
    std::int64_t error = 0;
    if (call.NW > 0 && file->NWS < 0) {
        error = read_sectors(*file, call, bytes);
    } else if (call.NW > 0) {
        error = read_bytes(file, call.offset(), bytes);
        if (error == 0) call.IPT += call.NW;
    }
    finish(call, error);
}

/// Writes bytes like `read_bytes`, as far as the file has room.
std::int64_t write_bytes(MdFile* file, std::int64_t offset, std::span<const std::byte> bytes) {
    for (;;) {
        const std::int64_t end = file->KMAX * word_bytes;
        const std::int64_t part = std::clamp<std::int64_t>(end - offset, 0, std::ssize(bytes));
        if (part < std::ssize(bytes) && file->extension <= 0) return outside_limit;
        const auto n = static_cast<std::size_t>(part);
        if (n > 0) {
            const std::int64_t status = page_pool.write(file->INDX, offset, bytes.first(n));
            if (status != 0) return status == disk_full ? disk_full : transfer_failed;
            file->MRC = std::max(file->MRC, (offset + part + word_bytes - 1) / word_bytes);
        }
        bytes = bytes.subspan(n);
        if (bytes.empty()) return 0;
        offset += part - end + library.NWR * word_bytes;
        file = md_file(file->extension);
    }
}

/// Writes whole sectors straight to the file; what the last one has behind the bytes becomes 0.
std::int64_t write_sectors(MdFile& file, const Call& call, std::span<const std::byte> bytes) {
    const std::int64_t sector = -file.NWS;
    if (call.offset() % (sector * word_bytes) != 0) return not_at_sector;
    std::vector<std::int64_t> words((bytes.size() + word_bytes - 1) / word_bytes);
    std::memcpy(words.data(), bytes.data(), bytes.size());
    std::int64_t at = call.offset() / word_bytes;
    const std::int64_t end = at + std::ssize(words);
    if (end > file.KMAX) return outside_limit;
    for (std::span<std::int64_t> rest = words; !rest.empty();) {
        const std::int64_t moved = IOUT00(file.INDX, std::ssize(rest), rest, at, file.INDX);
        TRCE02(1, {Operation::MAWT, file.INDX, std::ssize(rest), at + 1, moved, file.MRC});
        if (moved <= 0) {
            call.status = moved;
            return moved == disk_full ? disk_full : direct_failed;
        }
        rest = rest.subspan(static_cast<std::size_t>(std::min(moved, std::ssize(rest))));
        at += moved;
    }
    file.MRC = std::max(file.MRC, end);
    call.IPT = (end + sector - 1) / sector * sector * word_bytes / call.item_bytes + 1;
    return 0;
}

std::int64_t write_run(MdFile& file, const Call& call, std::span<const std::byte> bytes) {
    if (call.IPT > highest_address) return outside_limit;
    if (file.NWS < 0) return write_sectors(file, call, bytes);
    const std::int64_t error = write_bytes(&file, call.offset(), bytes);
    if (error == 0) call.IPT += call.NW;
    return error;
}

// The lines of `MAWI02` have a form of their own.

void show_integer_exit(std::int64_t IPT) {
    library_line("     LEAVING MAWI02 : IPT=" + edit_integer(IPT, 12));
}

void fail_integers(const Call& call, std::int64_t error) {
    library.IERR = error;
    const MdFile* const file = md_file(call.IFILE);
    if (error == too_many_integers) {
        library_line();
        library_line("     Unable to convert integer data.");
    } else {
        library_line();
        library_line();
        library_line(" *** ERROR RETURN FROM MAWI02 ***");
        const std::string text =
            error == bad_control_information ? "Error in file control information." : text_of(error, call);
        if (!text.empty()) library_line("     " + text);
    }
    library_line("     ERROR FLAG =" + edit_integer(error, 3));
    if (error == disk_full && file != nullptr)
        library_line("     Unable to increase file size. IST=" + edit_integer(error, 8) +
                     " INDF=" + edit_integer(file->INDX, 5) + " MRC=" + edit_integer(file->MRC, 12) +
                     "KMAX=" + edit_integer(file->KMAX, 12));
    library_line("     Input arguments: IFILE=" + edit_integer(call.IFILE, 4) + "  IPT=" + edit_integer(call.IPT, 12) +
                 "  NW=" + edit_integer(call.NW, 10) + "  MRC=" + edit_integer(file == nullptr ? 0 : file->MRC, 12));
    show_integer_exit(call.IPT);
}

} // namespace

void MARS02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<std::int32_t> IARR) {
    if (read_recent<4>(IFILE, IPT, NW, IARR.data(), IARR.size())) return;
    read_values({"MARS02", IFILE, IPT, NW, 4}, std::as_writable_bytes(IARR));
}

void MARS02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<float> ARR) {
    if (read_recent<4>(IFILE, IPT, NW, ARR.data(), ARR.size())) return;
    read_values({"MARS02", IFILE, IPT, NW, 4}, std::as_writable_bytes(ARR));
}

void MARD02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<double> ARR) {
    if (read_recent<8>(IFILE, IPT, NW, ARR.data(), ARR.size())) return;
    read_values({"MARD02", IFILE, IPT, NW, 8}, std::as_writable_bytes(ARR));
}

void MARI02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<std::int64_t> IARR) {
    const MdFile* const file = md_file(IFILE);
    const Call call{"MARI02", IFILE, IPT, NW, 8};
    if (file == nullptr || file->precision != 1) {
        if (!read_recent<8>(IFILE, IPT, NW, IARR.data(), IARR.size())) read_values(call, std::as_writable_bytes(IARR));
        return;
    }
    if (std::int32_t item; NW == 1 && !IARR.empty() && read_recent<4>(IFILE, IPT, 1, &item, 1)) {
        IARR[0] = item;
        return;
    }
    if (library.IERR < 0) return;
    if (NW > most_short_integers) {
        library.IERR = too_many_integers;
        library_line();
        library_line("     Unable to convert integer data.");
        error_return("MARI02", library.IERR, 3);
        show_entry(call);
        return;
    }
    if (NW > std::ssize(IARR)) return finish(call, bad_argument);
    std::array<std::int32_t, most_short_integers> items;
    MARS02(IFILE, IPT, NW, items);
    if (library.IERR >= 0) std::copy_n(items.begin(), std::max<std::int64_t>(NW, 0), IARR.begin());
}

void MAWS02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<const std::int32_t> IARR) {
    if (library.IERR < 0) return;
    const Call call{"MAWS02", IFILE, IPT, NW, 4, 10, 5};
    if (library.IPSWMD > 0) show_entry(call);
    MdFile* const file = md_file(IFILE);
    if (file == nullptr || IPT < 1 || NW < 0 || NW > std::ssize(IARR)) return finish(call, bad_argument);
    if (NW > 0 && !file->is_open()) return finish(call, file_not_open);
    if (NW > 0 && file->read_only()) return finish(call, file_protected);
    finish(call, NW == 0 ? 0 : write_run(*file, call, std::as_bytes(IARR.first(static_cast<std::size_t>(NW)))));
}

void MAWI02(std::int64_t IFILE, std::int64_t& IPT, std::int64_t NW, std::span<const std::int64_t> IARR) {
    if (library.IERR < 0) return;
    const Call call{"MAWI02", IFILE, IPT, NW, 8};
    if (library.IPSWMD >= 2) {
        library_line();
        library_line("     ENTERING MAWI02: IFILE=" + edit_integer(IFILE, 4) + "  IPT=" + edit_integer(IPT, 12) +
                     "  NW=" + edit_integer(NW, 10));
    }
    if (library.IPSWMD >= 1 && NW >= 10000) {
        library_line();
        library_line("     Large MD transfer:  IFILE=" + edit_integer(IFILE, 4) + "  IPT=" + edit_integer(IPT, 12) +
                     "  NW=" + edit_integer(NW, 10));
    }
    MdFile* const file = md_file(IFILE);
    if (file == nullptr || NW < 0 || NW > std::ssize(IARR) || (NW > 0 && IPT < 1))
        return fail_integers(call, bad_argument);
    std::int64_t error = 0;
    if (NW > 0 && file->precision == 1) {
        if (NW > most_short_integers) return fail_integers(call, too_many_integers);
        std::array<std::int32_t, most_short_integers> items;
        std::transform(IARR.begin(), IARR.begin() + NW, items.begin(),
                       [](std::int64_t value) { return static_cast<std::int32_t>(value); });
        MAWS02(IFILE, IPT, NW, items);
        error = library.IERR < 0 ? library.IERR : 0;
    } else if (NW > 0) {
        error = file->factor != 1 ? bad_control_information
                                  : write_run(*file, call, std::as_bytes(IARR.first(static_cast<std::size_t>(NW))));
    }
    if (error != 0)
        fail_integers(call, error);
    else if (library.IPSWMD >= 2)
        show_integer_exit(IPT);
}

void MDCI02(std::int64_t IFILE, std::int64_t& IP, std::int64_t NW, std::int64_t I) {
    if (library.IERR < 0) return;
    const auto entering = [IFILE, first = IP, NW, I] {
        library_line();
        library_line("     ENTERING MDCI02 : IFILE=" + edit_integer(IFILE, 6) + " IP=" + edit_integer(first, 6) +
                     " NW=" + edit_integer(NW, 6) + " I =" + edit_integer(I, 10));
    };
    if (library.IPSWMD >= 3) entering();
    const std::int64_t sector = std::max<std::int64_t>(std::abs(NWSI02(IFILE)), 1);
    const std::int64_t piece = std::max<std::int64_t>(most_short_integers / sector, 1) * sector;
    const std::vector<std::int64_t> values(static_cast<std::size_t>(std::clamp<std::int64_t>(NW, 0, piece)), I);
    for (std::int64_t left = NW; left > 0 && library.IERR >= 0; left -= piece)
        MAWI02(IFILE, IP, std::min(left, piece), values);
    if (library.IERR < 0) {
        library.IERR = transfer_failed;
        error_return("MDCI02", library.IERR, 3);
        entering();
    }
    if (library.IPSWMD >= 3) {
        library_line();
        library_line("     LEAVING MDCI02 : IP=" + edit_integer(IP, 6));
    }
}

} // namespace quav
