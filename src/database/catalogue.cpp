/*
 * Turns a catalogue into the row of words that stands on the file and back, and compares the two.
 * One helper walks through the parts in file order, and copying, comparing and loading all go
 * through it, so they cannot disagree about the layout. Loading checks the lengths before it
 * copies and the contents afterwards. The time stamps for the control part are made here too.
 */
#include "database/catalogue.h"

#include "services/text/dates.h"
#include "services/text/iotext.h"

#include <cstring>

namespace quav {
namespace {

template <typename C, typename Copy>
void each_part(C& catalogue, Copy copy) {
    copy(std::span(&catalogue.control, 1));
    copy(std::span(catalogue.tables));
    copy(std::span(catalogue.fields));
    copy(std::span(catalogue.states));
    copy(std::span(catalogue.pages));
}

} // namespace

Stamp stamp_now() {
    Text<11> date; // 05-MAR-2026
    Text<18> text;
    DATTXT(date);
    // Characters 1 to 7 and the last two digits of the year give "05-MAR-26"; the time starts at
    // 11, which leaves 10 as the gap.
    text = date.sub(1, 7);
    text.sub(8, 9) = date.sub(10, 11);
    TIMTXT(text.sub(11, 18));
    Stamp stamp;
    TXPACK(stamp, text, static_cast<int>(stamp.size()));
    return stamp;
}

Catalogue::Catalogue(int max_tables, int max_fields, int size)
    : tables(static_cast<std::size_t>(max_tables)), fields(static_cast<std::size_t>(max_fields)),
      states(static_cast<std::size_t>(max_tables)), pages(static_cast<std::size_t>(size / page_words), no_page) {
    control.max_tables = max_tables;
    control.max_fields = max_fields;
}

void Catalogue::copy_to(std::span<std::int32_t> words) const {
    std::int32_t* to = words.data();
    each_part(*this, [&](auto part) {
        std::memcpy(to, part.data(), part.size_bytes());
        to += part.size_bytes() / 4;
    });
}

bool Catalogue::equals(std::span<const std::int32_t> words) const {
    // A longer row is accepted, since it need only begin with the catalogue.
    if (words.size() < static_cast<std::size_t>(block_words()) + pages.size()) return false;
    bool equal = true;
    each_part(*this, [&, at = words.data()](auto part) mutable {
        equal = equal && std::memcmp(at, part.data(), part.size_bytes()) == 0;
        at += part.size_bytes() / 4;
    });
    return equal;
}

bool Catalogue::load(std::span<const std::int32_t> words, int size) {
    const std::size_t map = static_cast<std::size_t>(size / page_words);
    if (words.size() < map + sizeof(DirectoryControl) / 4) return false;
    const int max_tables = words[0];
    const int max_fields = words[1];
    // The length must fit exactly, and is worked out in 64 bits so that huge counts cannot
    // overflow. 48 tables and 144 fields need 1872 + 4464 + 30 = 6366 words besides the page map.
    if (max_tables < 1 || max_fields < 1 ||
        word_count(max_tables, max_fields) != static_cast<std::int64_t>(words.size() - map))
        return false;

    *this = Catalogue(max_tables, max_fields, size);
    const std::int32_t* from = words.data();
    each_part(*this, [&](auto part) {
        std::memcpy(static_cast<void*>(part.data()), from, part.size_bytes());
        from += part.size_bytes() / 4;
    });
    // The catalogue has been overwritten by now, so after a false from here on its contents must
    // not be used.
    if (control.next_word < 0 || control.next_word > size || control.next_word % 2 != 0) return false;
    // The inner pages of a long block may go without a place of their own.
    for (std::size_t page = 0; page < static_cast<std::size_t>(used_pages()); ++page) {
        if (pages[page] != no_page) continue;
        // The first page has nothing to count on from, and one more than INT32_MAX would overflow.
        // Otherwise a gap continues the page before it, which may itself have just been filled in:
        // 7, none, none becomes 7, 8, 9.
        if (page == 0 || pages[page - 1] == INT32_MAX) return false;
        pages[page] = pages[page - 1] + 1;
    }
    return true;
}

} // namespace quav
