/*
 * Moves a directory from one catalogue to the next by rotating three copies of it. prepare()
 * writes the next catalogue into the spare copy and syncs, step() points the directory's entry
 * there, and settle() returns once that entry is on the disk. on_disk_ remembers between the calls
 * how far the entry got, which decides when pages of the state before may be given back.
 */
#include "database/savedstate.h"

#include "services/text/iotext.h"

#include <algorithm>
#include <utility>

namespace quav {

SavedState::SavedState(DatabaseFile& file, int IDDIR, TextIn name, const Catalogue& catalogue)
    : file_(file), number_(IDDIR), entry_{0, catalogue.block_words(), catalogue.size(), {}} {
    TXPACK(entry_.name, name, static_cast<int>(entry_.name.size()));
    next_.resize(static_cast<std::size_t>(page_count()) * page_words);
    if (!exists()) return;
    saved_ = {place().first_page, next_};
    // Empty words mean that the content is not known, so note_opening() then writes without
    // updating a copy in memory.
    if (file_.read(saved_.first_page, saved_.words) != 0) saved_.words.clear();
}

int SavedState::note_opening(const DirectoryControl& control) {
    const std::span<const std::int32_t> words = words_of(control);
    if (!saved_.words.empty()) std::ranges::copy(words, saved_.words.begin());
    return file_.write(saved_.first_page, words);
}

/// Writes the next catalogue over what a copy holds, as far as they differ.
int SavedState::write_changes(Copy& copy) {
    if (copy.first_page == 0) copy.first_page = file_.take_pages(page_count());
    if (copy.words.empty()) {
        if (const int status = file_.write(copy.first_page, next_); status != 0) return status;
        copy.words = next_;
        return 0;
    }
    const std::span<const std::int32_t> words = next_;
    const auto differs = [&](std::size_t first) {
        return first < words.size() && !std::equal(words.begin() + static_cast<std::ptrdiff_t>(first),
                                                   words.begin() + static_cast<std::ptrdiff_t>(first + page_words),
                                                   copy.words.begin() + static_cast<std::ptrdiff_t>(first));
    };
    for (std::size_t begin = 0; begin < words.size(); begin += page_words) {
        std::size_t end = begin;
        while (differs(end)) end += page_words;
        if (end == begin) continue;
        const int page = copy.first_page + static_cast<int>(begin / page_words);
        if (const int status = file_.write(page, words.subspan(begin, end - begin)); status != 0) return status;
        // The page at `end` was just found equal or lies past the last one, so the loop may step
        // over it. If pages 1 and 2 of four differ, one write covers both and `begin` goes on from
        // 3 to 4.
        begin = end;
    }
    copy.words.swap(next_);
    return 0;
}

int SavedState::prepare(const Catalogue& catalogue) {
    catalogue.copy_to(next_);
    int status = write_changes(spare_);
    if (status == 0) status = sync();
    if (status != 0) free(spare_); // nobody knows what stands there
    return status;
}

int SavedState::step() {
    entry_.first_page = spare_.first_page;
    const int status = file_.write_entry(number_, entry_);
    if (status != 0) {
        on_disk_ = OnDisk::unknown;
        // The entry on the disk may already name the prepared copy, so the next prepare() must not
        // write there. It gets the old previous copy instead.
        std::swap(previous_, spare_);
        return status;
    }
    on_disk_ = OnDisk::soon;
    std::swap(previous_, saved_);
    // After both swaps the prepared copy is the saved one, the old saved one is the previous, and
    // the old previous one is spare.
    std::swap(saved_, spare_);
    previous_pages_ = std::exchange(given_up_, {});
    return 0;
}

int SavedState::settle() {
    return on_disk_ == OnDisk::certain ? 0 : sync();
}

int SavedState::sync() {
    // A sync that failed may have lost the entry.
    int status = on_disk_ == OnDisk::unknown ? file_.write_entry(number_, place()) : 0;
    if (status == 0) status = file_.sync();
    on_disk_ = status == 0 ? OnDisk::certain : OnDisk::unknown;
    if (status == 0) free(previous_pages_);
    return status;
}

void SavedState::free(Copy& copy) {
    if (copy.first_page > 0) file_.free_pages(copy.first_page, page_count());
    copy = {};
}

void SavedState::free(std::vector<int>& pages) {
    for (const int page : pages) file_.free_pages(page, 1);
    pages.clear();
}

void SavedState::close() {
    free(spare_);
    // Until the entry is certain, a cut may bring back the state before, which still needs this
    // copy.
    if (on_disk_ == OnDisk::certain) free(previous_);
}

int SavedState::remove() {
    int status = file_.write_entry(number_, {});
    on_disk_ = status == 0 ? OnDisk::soon : OnDisk::unknown;
    if (status == 0) status = sync();
    if (status != 0) return status;
    // Pages go back only after the empty entry has been synced; on an earlier failure the disk may
    // still name them.
    for (Copy* const copy : {&saved_, &previous_, &spare_}) free(*copy);
    free(previous_pages_);
    free(given_up_);
    return 0;
}

} // namespace quav
