/*
 * Maps pages and directory entries onto a block file and keeps track of which pages are free.
 * Transfers go through read_at and write_at, which count words from 0, while pages count from 1.
 * An existing file needs read_header before read_entries, which rebuilds the free rows and the
 * last page from the catalogues; take_pages and free_pages then change that state in memory alone.
 * write_entry and count_closing carry the last page into the header on disk.
 */
#include "database/storage.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace quav {
namespace {

constexpr std::int64_t page_bytes = 4 * page_words;
constexpr std::int64_t header_words_of_file = sizeof(FileHeader) / 4;
constexpr std::int64_t most_pages = 1 << 30;
constexpr std::int64_t entry_words = sizeof(DirectoryEntry) / 4;

// Rounds up to whole pages: 176 entries need 28 + 23 * 176 = 4076 words and fit one page, 177 need
// 4099 and take two.
std::int64_t header_pages(std::int64_t directories) {
    return (header_words_of_file + entry_words * directories - 1) / page_words + 1;
}

DiskWatch disk_watch;

} // namespace

void watch_disk(DiskWatch watch) {
    disk_watch = std::move(watch);
}

int DatabaseFile::read_at(std::int64_t word, std::span<std::int32_t> words) const {
    return file_.read(4 * word, std::as_writable_bytes(words));
}

int DatabaseFile::write_at(std::int64_t word, std::span<const std::int32_t> words) {
    // A status from the watch ends the call before the file is touched.
    if (const int status = disk_watch ? disk_watch(word, words) : 0; status != 0) return status;
    return file_.write(4 * word, std::as_bytes(words));
}

int DatabaseFile::sync() {
    if (const int status = disk_watch ? disk_watch(0, {}) : 0; status != 0) return status;
    return file_.sync();
}

int DatabaseFile::read(int page, std::span<std::int32_t> words) const {
    return read_at(std::int64_t{page - 1} * page_words, words);
}

int DatabaseFile::write(int page, std::span<const std::int32_t> words) {
    return write_at(std::int64_t{page - 1} * page_words, words);
}

int DatabaseFile::create(int directories) {
    const int pages = static_cast<int>(header_pages(directories));
    header_.directories = directories;
    header_.last_page = last_page_ = pages;
    entries_.resize(static_cast<std::size_t>(directories));

    std::vector<std::int32_t> region(static_cast<std::size_t>(pages) * page_words);
    std::ranges::copy(words_of(header_), region.begin());
    return write(1, region);
}

int DatabaseFile::read_header() {
    return read_at(0, words_of(header_));
}

int DatabaseFile::count_opening() {
    // Starts again at 1 instead of overflowing. The count then differs from closed until
    // count_closing makes them equal.
    header_.opened = header_.opened < INT32_MAX ? header_.opened + 1 : 1;
    return write_at(0, words_of(header_));
}

int DatabaseFile::count_closing() {
    // Rows never touch, so only the last one can reach the end: with 10 pages, a row of 3 from
    // page 8 leaves 7.
    if (!free_rows_.empty() && free_rows_.rbegin()->first + free_rows_.rbegin()->second > last_page_) {
        last_page_ = free_rows_.rbegin()->first - 1;
        free_rows_.erase(std::prev(free_rows_.end()));
    }
    header_.last_page = last_page_;
    header_.closed = header_.opened;
    // The header goes first, so a failed write leaves the file at its full length.
    const int status = write_at(0, words_of(header_));
    return status == 0 ? file_.resize(page_bytes * last_page_) : status;
}

int DatabaseFile::read_entries(bool& whole) {
    whole = false;
    std::int64_t bytes = 0;
    if (const int status = file_.size(bytes); status != 0) return status;
    // The length of the file decides, not the header's last page; an incomplete page at the end
    // does not count.
    const std::int64_t pages = std::min(bytes / page_bytes, most_pages);
    if (header_.directories < 1 || header_pages(header_.directories) > pages) return 0;

    entries_.resize(static_cast<std::size_t>(header_.directories));
    for (std::size_t i = 0; i < entries_.size(); ++i) {
        const std::int64_t word = header_words_of_file + entry_words * static_cast<std::int64_t>(i);
        if (const int status = read_at(word, words_of(entries_[i])); status != 0) return status;
    }

    // Nothing but the pages tells which of them are used, so a page must not be named twice.
    header_.last_page = last_page_ = static_cast<int>(pages);
    std::vector<bool> used(static_cast<std::size_t>(pages) + 1);
    // Index 0 is no page, hence one more than the header's pages.
    std::fill_n(used.begin(), header_pages(header_.directories) + 1, true);
    const auto claim = [&](int page) {
        if (page < 1 || page > last_page_ || used[static_cast<std::size_t>(page)]) return false;
        used[static_cast<std::size_t>(page)] = true;
        return true;
    };
    for (const DirectoryEntry& entry : entries_) {
        if (entry.first_page < 1) continue;
        Catalogue catalogue;
        if (const int status = read_catalogue(entry, catalogue, whole); status != 0 || !whole) return status;
        // Set back so that a failed claim below returns with whole false and status 0: a
        // contradiction, not an I/O error.
        whole = false;
        for (int page = 0; page < catalogue_pages(entry); ++page)
            if (!claim(entry.first_page + page)) return 0;
        for (const int page : catalogue.pages)
            if (page != no_page && !claim(page)) return 0;
    }
    // Turns each gap into a row: if 1, 2 and 5 of 6 pages are used, the rows are 3 to 4 and 6.
    for (auto page = std::ranges::find(used, false); page != used.end();) {
        const auto end = std::find(page, used.end(), true);
        free_pages(static_cast<int>(page - used.begin()), static_cast<int>(end - page));
        page = std::find(end, used.end(), false);
    }
    whole = true;
    return 0;
}

// The catalogue's words are followed by one word for each page of the address space: 4000 words
// and 100 pages make 4100, so two pages.
int DatabaseFile::catalogue_pages(const DirectoryEntry& entry) {
    return (entry.block_words + entry.size / page_words - 1) / page_words + 1;
}

int DatabaseFile::read_catalogue(const DirectoryEntry& entry, Catalogue& catalogue, bool& whole) const {
    whole = false;
    // The sizes are checked before they are used to reserve memory, and the last page must already
    // be known. A bad entry gives whole false with status 0.
    if (entry.first_page < 1 || entry.size < page_words || entry.size > largest_directory ||
        entry.size % page_words != 0 || entry.block_words < Catalogue::word_count(1, 1) ||
        entry.block_words > largest_directory ||
        entry.first_page + std::int64_t{catalogue_pages(entry)} - 1 > header_.last_page)
        return 0;

    std::vector<std::int32_t> words(static_cast<std::size_t>(entry.block_words + entry.size / page_words));
    if (const int status = read(entry.first_page, words); status != 0) return status;
    whole = catalogue.load(words, entry.size);
    return 0;
}

// Does not sync, so the caller must see to it that the pages the entry leads to reach the disk
// first. If the write fails, header and entry in memory go back to what they were.
int DatabaseFile::write_entry(int IDDIR, const DirectoryEntry& entry) {
    const FileHeader old_header = header_;
    DirectoryEntry& place = entries_[static_cast<std::size_t>(IDDIR - 1)];
    const DirectoryEntry old_entry = std::exchange(place, entry);
    header_.last_page = last_page_;

    // One write from the page count, the header's last word, to the end of the entry.
    std::vector<std::int32_t> words{header_.last_page};
    // Earlier entries are written again unchanged to keep it a single write: entry 2 takes 1 + 2 *
    // 23 = 47 words.
    for (int i = 1; i <= IDDIR; ++i) {
        const auto entry_as_words = words_of(std::as_const(entries_[static_cast<std::size_t>(i - 1)]));
        words.insert(words.end(), entry_as_words.begin(), entry_as_words.end());
    }
    const int status = write_at(header_words_of_file - 1, words);
    if (status != 0) {
        header_ = old_header;
        place = old_entry;
    }
    return status;
}

// Takes the first row that is long enough, from the lowest page up. longest_row_ may be too high
// but never too low; only a search in vain corrects it, which spares the next ones.
int DatabaseFile::take_pages(int count) {
    if (count <= longest_row_) {
        int longest = 0;
        for (auto row = free_rows_.begin(); row != free_rows_.end(); ++row) {
            const auto [first, length] = *row;
            longest = std::max(longest, length);
            if (length < count) continue;
            // Taking 2 pages from a row of 5 at page 10 returns 10 and leaves 3 at page 12.
            if (length > count) free_rows_.emplace_hint(std::next(row), first + count, length - count);
            free_rows_.erase(row);
            return first;
        }
        longest_row_ = longest;
    }
    last_page_ += count;
    return last_page_ - count + 1;
}

// Joins the pages with the rows on both sides, so that rows never touch: pages 5 to 7 between rows
// 3 to 4 and 8 make one row of 6 from page 3. They can be handed out again at once, so the entry
// on disk must no longer lead to them.
void DatabaseFile::free_pages(int first, int count) {
    const auto after = free_rows_.lower_bound(first);
    if (after != free_rows_.begin()) {
        const auto before = std::prev(after);
        if (before->first + before->second == first) {
            first = before->first;
            count += before->second;
            free_rows_.erase(before);
        }
    }
    if (after != free_rows_.end() && after->first == first + count) {
        count += after->second;
        free_rows_.erase(after);
    }
    free_rows_.emplace(first, count);
    longest_row_ = std::max(longest_row_, count);
}

} // namespace quav
