/*
 * Gives the reading routines bounded integer reads, names as text, the links of record chains, and
 * the lines printed for errors and traces. Transfers report through the shared `library.IERR`, and
 * a negative value there stops them, so a caller that holds a `ReadingTransfers` starts with it
 * cleared. The `last_` functions supply the limit that `read_integers` checks before its first
 * transfer.
 */
#include "resultfile/records/access.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/lines.h"
#include "resultfile/pages/cdareas.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/values.h"
#include "resultfile/records/reading.h"
#include "services/text/editing.h"

#include <algorithm>
#include <bit>

namespace quav {
namespace {

int failures = 0;

} // namespace

std::int64_t last_word(int file) {
    const MdFile* part = md_file(file);
    if (part == nullptr) return 0;
    // An extension adds its `MRC` less `library.NWR`, but never less than nothing. With `NWR` 512,
    // a file of 2000 and an extension of 1512 end at word 3000.
    std::int64_t last = part->MRC;
    while (part->extension > 0 && (part = md_file(part->extension)) != nullptr)
        last += std::max<std::int64_t>(part->MRC - library.NWR, 0);
    return last;
}

std::int64_t last_item(int file) {
    return 2 * last_word(file);
}

std::int64_t last_integer(int file) {
    const MdFile* const md = md_file(file);
    return md != nullptr && md->precision == 1 ? last_item(file) : last_word(file);
}

bool read_integers(int file, std::int64_t address, std::span<std::int64_t> values) {
    constexpr std::size_t most_at_once = 1024;
    // For 10 values in a file that ends at 100, address 91 is the last one accepted.
    if (address < 1 || address > last_integer(file) - std::ssize(values) + 1) return false;
    while (!values.empty() && library.IERR >= 0) {
        // `MARI02` takes at most 1024 integers of 4 bytes, so longer runs go in pieces. It
        // advances `address` itself; 2500 values take 1024, 1024 and 452.
        const std::size_t n = std::min(values.size(), most_at_once);
        MARI02(file, address, static_cast<std::int64_t>(n), values.first(n));
        values = values.subspan(n);
    }
    return library.IERR >= 0;
}

bool read_slots(const DataGroup& group, std::int64_t address, std::span<std::int64_t> slots) {
    if (group.area <= 0) return read_integers(group.file, address, slots);
    NCDR01(group.area, address, std::ssize(slots), slots);
    return library.IERR >= 0;
}

NameItem decode_name(int file, std::span<const std::int64_t> values) {
    std::vector<std::int32_t> items(values.size());
    std::transform(values.begin(), values.end(), items.begin(),
                   [](std::int64_t value) { return static_cast<std::int32_t>(value); });
    if (const MdFile* const md = md_file(file); md != nullptr) TXRORD(md->INDX, items);
    NameItem name;
    std::int64_t characters;
    TXIT02(name.name, characters, items, name.items, 2);
    return name;
}

std::vector<std::int64_t> encode_name(int file, TextIn name) {
    std::array<std::int32_t, 3> items{};
    std::int64_t characters;
    std::int64_t n;
    TXIT02(Text<8>(name), characters, items, n, 1);
    std::vector<std::int64_t> values(items.begin(), items.end());
    if (MDIP02(file) != 2) return values;
    // The header at index 0 stays a plain number. The cast to unsigned matters: a negative item
    // would be sign-extended and spoil the blanks in the upper half.
    for (std::size_t i = 1; i < values.size(); ++i) // four blanks fill the word up
        values[i] = (std::int64_t{0x20202020} << 32) + static_cast<std::uint32_t>(items[i]);
    return values;
}

std::int64_t read_chain(const DataGroup& group, std::int64_t address) {
    // The link is an integer even where it is fetched as a real, so its bits are taken over and
    // not its value.
    if (group.wide()) {
        std::array<double, 1> word{};
        std::int64_t at = address - 1;
        MARD02(group.file, at, 1, word);
        return std::bit_cast<std::int64_t>(word[0]);
    }
    const std::int64_t items = MDIP02(group.file) == 2 ? 2 : 1;
    std::array<std::int32_t, 2> value{};
    // The link takes one item or two, directly in front of the record. A copy of the address is
    // used because the transfer advances it.
    std::int64_t at = address - items;
    MARS02(group.file, at, items, value);
    return items == 1 ? value[0] : std::bit_cast<std::int64_t>(value);
}

void failed_call(std::string_view routine, int status, TextIn IDGR) {
    // Counted before the message may be held back, so `failed_reads` includes the calls that print
    // nothing.
    ++failures;
    const DataGroup* const group = status == record_destroyed ? group_in_use(IDGR) : nullptr;
    if (group != nullptr && group->destroyed > most_destroyed_shown) return;
    library_line(" *** ERROR RETURN FROM " + std::string(routine) + ", ERROR FLAG =" + edit_integer(status, 6));
}

int failed_reads() {
    return failures;
}

void trace_call(std::string_view routine, TextIn IDGR, std::span<const int> references) {
    std::string line = "     " + std::string(routine) + ", IDGR: " + std::string(Text<8>(IDGR).view());
    for (const int reference : references) line += edit_integer(reference, 8);
    library_line(line);
}

void trace_values(TextIn IDGR, std::span<const double> values) {
    // With a routine name of six letters, 5 + 6 + 8 = 19 characters precede the group in
    // `trace_call`, so both lines show it in the same column.
    std::string line = std::string(19, ' ') + std::string(Text<8>(IDGR).view());
    for (const double value : values) line += edit_exponent(value, 16, 8);
    library_line(line);
}

std::string references_text(std::span<const std::int64_t> references) {
    std::string text;
    for (const std::int64_t reference : references) text += edit_integer(reference, 8);
    return text;
}

} // namespace quav
