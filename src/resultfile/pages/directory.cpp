/*
 * Writes the first entries of a new file and walks over the entries of an existing one. Both rest
 * on one layout: a name as a text item, then a body whose first item is its length, so each entry
 * tells where the next begins. The walk checks an entry against the file's end and against the
 * runs already seen before it reads the body, and it learns the precision from the first entry,
 * which later addresses need.
 */
#include "resultfile/pages/directory.h"

#include "resultfile/files/catalogue.h"
#include "resultfile/files/parameters.h"
#include "resultfile/pages/accounts.h"
#include "resultfile/pages/mdfiles.h"
#include "resultfile/pages/values.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace quav {
namespace {

constexpr std::int64_t least_name_items = 2;
constexpr std::int64_t most_name_items = 5;

/// Writes an entry: its name, and a body that begins with its own length.
void write_entry(std::int64_t number, std::int64_t& at, TextIn name, std::vector<std::int32_t> body) {
    std::array<std::int32_t, 6> items{};
    std::int64_t characters, n;
    TXIT02(Text<8>(name), characters, items, n, 1);
    // The length must be taken before the name goes in front, as it counts the body alone.
    body[0] = static_cast<std::int32_t>(body.size());
    body.insert(body.begin(), items.begin(), items.begin() + n);
    MAWS02(number, at, std::ssize(body), body);
}

} // namespace

// The lower half goes through an unsigned type, so that its top bit is not taken for a sign: items
// -1 and 0 give 4294967295, not -1.
std::int64_t ControlEntry::long_item(int k) const {
    return static_cast<std::int64_t>(item(k + 1)) * (std::int64_t{1} << 32) + static_cast<std::uint32_t>(item(k));
}

bool DirectoryWalk::met_before(std::int64_t position) const {
    // Only the last run that begins at or before the position can hold it.
    const auto behind = runs_.upper_bound(position);
    return behind != runs_.begin() && position <= std::prev(behind)->second;
}

bool DirectoryWalk::read_entry() {
    const MdFile* const file = md_file(file_);
    if (file == nullptr || position_ < 1 || met_before(position_)) return false;
    // Items from here to the file's end, this one included: with `MRC` 1024 and position 2047
    // there are 2.
    const std::int64_t there = 2 * file->MRC - position_ + 1;
    std::array<std::int32_t, most_name_items + 1> head{};
    std::int64_t at = position_;
    MARS02(file_, at, std::clamp<std::int64_t>(there, 0, std::ssize(head)), head);
    TXRORD(file->INDX, head);
    const std::int64_t name_items = head[0] % 256;
    // With `name_items` equal to `there` no item would be left for V.
    if (name_items < least_name_items || name_items > most_name_items || name_items >= there) return false;

    std::int64_t characters;
    std::int64_t items;
    TXIT02(entry_.name, characters, head, items, 2);
    entry_.V = head[static_cast<std::size_t>(name_items)];
    if (entry_.V < 1 || entry_.V > there - name_items) return false;
    entry_.address = position_;
    entry_.body = position_ + name_items;
    // A body shorter than the one before must not show that one's items.
    entry_.items = {};
    at = entry_.body;
    MARS02(file_, at, std::min<std::int64_t>(entry_.V, std::ssize(entry_.items)), entry_.items);
    position_ = entry_.body + entry_.V;
    return library.IERR == 0;
}

bool DirectoryWalk::next() {
    // A standing error is put aside, so that `read_entry` judges its own reads only; it comes back
    // below.
    const std::int64_t status = std::exchange(library.IERR, 0);
    bool found;
    while ((found = read_entry())) {
        if (entry_.name == "KELDOR" || entry_.name == "SCRATCH")
            precision_ = entry_.V > 3 && entry_.item(4) == 2 ? 2 : 1;
        const bool holds_address = entry_.name == "RESULTS" || entry_.name == "IEXT";
        // An address begins at item 3 and takes `precision_` items, so V must be at least 3 or 4.
        if (entry_.name == "IEND" || (holds_address && entry_.V < 2 + precision_)) found = false;
        if (!found || entry_.name != "IEXT") break;
        // The run is noted before the jump, so that a jump back into it is found.
        runs_[run_begin_] = entry_.address;
        run_begin_ = position_ = address(3);
    }
    failed_ = library.IERR < 0;
    library.IERR = status;
    return found;
}

void write_directory(std::int64_t number, std::int64_t IUNIT, TextIn NAME, TextOut STATUS) {
    MdFile& file = *md_file(number);
    // Asked first, because `STATUS` is overwritten at the end.
    const bool named = STATUS == "NEW";
    file.precision = 2;
    std::int64_t at = 1;
    write_entry(number, at, named ? TextIn("KELDOR") : STATUS,
                {0, 0, static_cast<std::int32_t>(file.factor), 2, 0, 0, 0});
    if (named) {
        std::vector<std::int32_t> body(22);
        std::int64_t characters, n;
        TXIT02(NAME.trimmed(), characters, std::span(body).subspan(1), n, 1);
        body.resize(static_cast<std::size_t>(n) + 1);
        write_entry(number, at, "FILENAME", body);
    }
    if (IUNIT > 0) ALMD03(number, library.NWR, IUNIT, file.KMAX, STATUS, at);
    write_entry(number, at, "IEND", {0, 0, 0, 0, 0});
    STATUS = "EMPTY";
}

} // namespace quav
