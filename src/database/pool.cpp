/*
 * Holds the pages of a directory in memory and moves them between there and the database file.
 * bring_in reads a block when it is needed and lets it in only after checks; replace_pages gives
 * memory back, writing changed blocks first. Between saves, changed blocks go to file pages that
 * the saved state does not use, and save then has SavedState make the new catalogue count. use_,
 * changed_ and fresh_ are all indexed by page, but a block of several pages is marked as changed
 * at its first page only.
 */
#include "database/pool.h"

#include "database/errors.h"
#include "database/keyorders.h"
#include "database/layout.h"
#include "database/savedstate.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace quav {
namespace {

constexpr std::size_t page_bytes = 4 * page_words;
constexpr int damaged = -1; ///< in place of an I/O status: what was read cannot be true

} // namespace

constinit detail::Current detail::current;

void detail::stop_without_directory() {
    DSSTOP(-71, "DSIADR");
}

void Directory::stop(int error, int a, int b) {
    DSSTOP(error, "DSIADR", {a, b});
}

Directory::Directory(Identity who, Catalogue catalogue, DatabaseFile* file, int pool_pages)
    : identity(std::move(who)), catalogue_(std::move(catalogue)), file_(file),
      saved_(file != nullptr ? std::make_unique<SavedState>(*file, identity.number, identity.name, catalogue_)
                             : nullptr),
      memory_(catalogue_.pages.size() * page_bytes), words_(static_cast<std::int32_t*>(memory_.data())),
      use_(catalogue_.pages.size()), changed_(use_.size()), fresh_(use_.size()), limit_(pool_pages) {}

Directory::~Directory() = default;

int Directory::first_file_page() const {
    return file_ != nullptr ? file_->entry(identity.number).first_page : 0;
}

/// Pages of the block that begins a page; 1 when it is not in memory.
int Directory::block_pages(int page) const {
    if (!in_memory(page)) return 1;
    // Rounds up: a size of page_words gives 1 page, one word more gives 2.
    return (words_[static_cast<std::ptrdiff_t>(page) * page_words + block_size] - 1) / page_words + 1;
}

void Directory::bring_in(std::uint32_t number) {
    const int page = static_cast<int>(number);
    // A number too large for an int turns negative and is refused here too.
    if (page < 0 || page >= catalogue_.used_pages())
        stop(-3, address_of(number * page_words, 0), catalogue_.control.next_word);
    if (!in_memory(page)) {
        if (const int status = read_block(page); status != 0) {
            DSERRO(-13, "DSIADR", {status}, file_ != nullptr ? file_->name() : identity.name.str());
            stop(-3, address_of(number * page_words, 0), catalogue_.pages[number]);
        }
    }
    // Set at each call, also for a page already in memory, so that replace_pages takes it later
    // than others.
    use_[number] = Use::lately;
}

int Directory::read_block(int page) {
    const std::size_t index = static_cast<std::size_t>(page);
    const std::vector<std::int32_t>& places = catalogue_.pages;
    if (file_ == nullptr || places[index] == no_page) return damaged;
    std::int32_t* const first = words_ + index * page_words;
    // Only the first page is read at first, because the size of the block stands in its header.
    if (const int status = file_->read(places[index], {first, page_words}); status != 0) return status;

    int count = 1;
    if (const int size = first[block_size]; size > page_words) {
        count = size / page_words;
        // Tested before the rest is read, so a wrong size cannot lead behind the pages in use:
        // with 12 pages used, a block of 3 at page 10 is refused.
        if (size % page_words != 0 || count > catalogue_.used_pages() - page) return damaged;
        // The rest is read in one piece, so its pages must follow each other in the file.
        for (std::size_t i = 1; i < static_cast<std::size_t>(count); ++i)
            if (places[index + i] != places[index] + static_cast<int>(i)) return damaged;
        const std::size_t rest = static_cast<std::size_t>(count - 1) * page_words;
        if (const int status = file_->read(places[index] + 1, {first + page_words, rest}); status != 0) return status;
    }
    if (!sound(page)) return damaged;
    // Only now do the pages count as in memory; after a failure above they stay absent.
    std::fill_n(use_.begin() + page, count, Use::earlier);
    resident_ += count;
    return 0;
}

/// Whether a page just read is a row of blocks, so that no length in it leads astray. The length of a block that takes
/// whole pages has been tested before.
bool Directory::sound(int page) const {
    const std::int64_t begin = std::int64_t{page} * page_words;
    // The last page in use is filled only up to next_word.
    const std::int64_t end = std::min<std::int64_t>(begin + page_words, catalogue_.control.next_word);
    for (std::int64_t at = begin; at < end;) {
        if (end - at <= static_cast<int>(header_words)) return false;
        const std::int32_t* const block = words_ + at;
        const std::int32_t size = block[block_size];
        // Only a block that begins the page may be longer than what is left of it.
        const bool whole_pages = at == begin && size > page_words;
        if (size <= static_cast<int>(header_words) || size % 2 != 0 || (size > end - at && !whole_pages)) return false;

        const std::int32_t own = block[own_address];
        // INT32_MIN is excluded first, because std::abs cannot represent its positive value. The
        // address has to lead back to the very place where the block lies.
        if (own == INT32_MIN || generation_of(std::abs(own)) == 0 || word_of(std::abs(own)) != at) return false;
        if (block[size - 1] != own) return false;
        // A block with a negative address belongs to no table that could be tested.
        if (own > 0) {
            const std::int32_t IDTAB = block[block_table];
            if (!in_range(IDTAB, catalogue_.control.max_tables)) return false;
            const TableDescriptor& table = catalogue_.tables[static_cast<std::size_t>(IDTAB - 1)];
            // The fixed part and the address word behind it must both fit.
            if (table.code == 0 || size <= fixed_words(table)) return false;
        }
        at += size;
    }
    return true;
}

void Directory::add_pages(int first, int count, int& ISTAT) {
    ISTAT = 0;
    // Refused before anything is marked, so the caller finds the state unchanged.
    if (count > limit_) {
        ISTAT = -10;
        DSERRO(ISTAT, "DSIPAL", {count * page_words});
        return;
    }
    std::fill_n(use_.begin() + first, count, Use::lately);
    changed_[static_cast<std::size_t>(first)] = true;
    resident_ += count;
}

void Directory::replace_pages() {
    // Goes down to three quarters, so that not every new page starts another round: a limit of 100
    // leaves 75.
    const int target = limit_ - limit_ / 4;
    // Pages not used since the last round go first; those used lately only if that was not enough.
    for (const Use victim : {Use::earlier, Use::lately}) {
        for (int page = 0; page < catalogue_.used_pages() && resident_ > target;) {
            // Asked before the memory is given back, since the length stands in the block itself.
            const int count = block_pages(page);
            if (use_[static_cast<std::size_t>(page)] == victim) {
                if (is_changed(page) && (file_ == nullptr || write_block(page) != 0)) {
                    // With 100 pages in memory the limit becomes 125.
                    limit_ = resident_ + resident_ / 4; // memory has to hold what the disk does not take
                    return;
                }
                std::fill_n(use_.begin() + page, count, Use::absent);
                memory_.give_back(static_cast<std::size_t>(page) * page_bytes,
                                  static_cast<std::size_t>(count) * page_bytes);
                resident_ -= count;
            }
            page += count;
        }
    }
    // What stays has to be used again before the next round to count as lately used.
    std::ranges::replace(use_, Use::lately, Use::earlier);
}

/// Writes a block to pages that the saved state does not use.
int Directory::write_block(int page) {
    const std::size_t index = static_cast<std::size_t>(page);
    const int count = block_pages(page);
    const bool in_place = fresh_[index] != 0; // then all pages of the block are
    const int place = in_place ? catalogue_.pages[index] : file_->take_pages(count);
    const std::span words(words_ + index * page_words, static_cast<std::size_t>(count) * page_words);
    if (const int status = file_->write(place, words); status != 0) {
        // The block stays marked as changed and keeps its old place, so a later attempt can repeat
        // the write.
        if (!in_place) file_->free_pages(place, count);
        return status;
    }
    for (std::size_t i = index; !in_place && i < index + static_cast<std::size_t>(count); ++i) {
        // The old page goes to saved_ and not straight back to the file, because the saved state
        // may still need it.
        if (catalogue_.pages[i] != no_page) saved_->give_up(catalogue_.pages[i]);
        catalogue_.pages[i] = place + static_cast<int>(i - index);
        fresh_[i] = true;
    }
    changed_[index] = false;
    return 0;
}

int Directory::save() {
    full = false;
    if (file_ == nullptr) return 0;
    // Comes before the search for changed pages, so that whatever it changes is written as well.
    store_key_orders(*this);
    for (auto page = std::ranges::find(changed_, 1); page != changed_.end(); page = std::find(page, changed_.end(), 1))
        if (const int status = write_block(static_cast<int>(page - changed_.begin())); status != 0) return status;
    // When the catalogue is the one already saved, only settle is left to do.
    if (!saved_->has(catalogue_)) {
        if (saved_->exists()) catalogue_.control.saved = stamp_now();
        if (const int status = saved_->prepare(catalogue_); status != 0) {
            write_again();
            return status;
        }
        // The pages now belong to the state being saved; the next change of a block must go to
        // other pages.
        std::ranges::fill(fresh_, 0);
        if (before_it_counts) before_it_counts();
        if (const int status = saved_->step(); status != 0) return status;
    }
    return saved_->settle();
}

int Directory::note_opening() {
    catalogue_.control.opened = stamp_now();
    return saved_->note_opening(catalogue_.control);
}

/// Has all pages written since the last save written anew by the next one: when the disk did not take them, the system
/// may have lost them.
void Directory::write_again() {
    for (int page = 0; page < catalogue_.used_pages(); page += block_pages(page)) {
        if (!fresh_[static_cast<std::size_t>(page)]) continue;
        // Brings the block into memory, from where write_block takes it. This also lets
        // block_pages see its full length for the next step.
        word(static_cast<std::uint32_t>(page) * page_words);
        changed_[static_cast<std::size_t>(page)] = true;
    }
}

void Directory::abandon() {
    if (file_ == nullptr) return;
    // Only fresh pages are freed; the others belong to the saved state, which stays as it is.
    for (std::size_t page = 0; page < fresh_.size(); ++page)
        if (fresh_[page]) file_->free_pages(catalogue_.pages[page], 1);
    saved_->close();
}

int Directory::remove() {
    if (const int status = saved_->remove(); status != 0) return status;
    for (const int page : catalogue_.pages)
        if (page != no_page) file_->free_pages(page, 1);
    // The pages are free already; a later abandon must not free them a second time.
    std::ranges::fill(fresh_, 0);
    return 0;
}

} // namespace quav
