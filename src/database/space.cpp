#include "database/space.h"

#include "database/errors.h"
#include "database/layout.h"

#include <algorithm>
#include <utility>

namespace quav {
namespace {

constexpr int smallest_block = header_words + 1;

/// The word that an address leads to, free or not.
constexpr std::uint32_t word_at(std::int32_t address) {
    return static_cast<std::uint32_t>(address < 0 ? -std::int64_t{address} : std::int64_t{address}) >> 3;
}
constexpr std::uint32_t place_in_page(std::uint32_t word) {
    return word % page_words;
}

[[noreturn]] void stop_at_block(int address, int found) {
    DSSTOP(-3, "DSIDAL", {address, found});
}

/// The words of a free block. What the file says of it is not trusted.
std::int32_t* free_block(Directory& directory, int address) {
    if (!directory.holds(address)) stop_at_block(address, 0);
    std::int32_t* const block = directory.word(word_of(address));
    const std::int32_t size = block[block_size];
    const std::uint32_t place = place_in_page(word_of(address));
    const bool fits = size > page_words ? place == 0 && size % page_words == 0 &&
                                              word_of(address) + static_cast<std::uint32_t>(size) <=
                                                  static_cast<std::uint32_t>(directory.control().next_word)
                                        : size >= smallest_block && size % 2 == 0 &&
                                              place + static_cast<std::uint32_t>(size) <= page_words;
    if (block[own_address] != -address || !fits) stop_at_block(address, block[own_address]);
    return block;
}

/// Writes what makes a block free, but for its links.
void mark_free(Directory& directory, int address, int size) {
    std::int32_t* const block = directory.word(word_of(address));
    block[own_address] = -address;
    block[block_table] = 0;
    block[block_size] = size;
    block[size - 1] = -address;
    directory.changed(address);
}

void leave_ring(Directory& directory, int address) {
    DirectoryControl& control = directory.control();
    const std::int32_t* const block = free_block(directory, address);
    const int before = block[previous_block];
    const int after = block[next_block];
    --control.free_blocks;
    control.free_words -= block[block_size];
    if (after == address) {
        control.free_list = -1;
        control.free_words = control.free_blocks = control.largest_free = 0;
        return;
    }
    free_block(directory, before)[next_block] = after;
    free_block(directory, after)[previous_block] = before;
    directory.changed(before);
    directory.changed(after);
    if (control.free_list == address) control.free_list = after;
}

/// Whether a table is the index of a key, with so many blocks that they should change few pages.
bool is_large_index(const TableState& state) {
    return state.orders >= 0 && state.records >= 8;
}

/// The free space beside the last block of a large index is kept for the next ones.
bool is_kept_for_index(const Directory& directory, int address) {
    return std::ranges::any_of(directory.catalogue().states, [&](const TableState& state) {
        return is_large_index(state) && word_of(state.last) / page_words == word_of(address) / page_words;
    });
}

/// Puts a free block behind the first one of the ring and makes it the first.
void enter_ring(Directory& directory, int address) {
    DirectoryControl& control = directory.control();
    std::int32_t* const block = directory.word(word_of(address));
    const int before = control.free_list == -1 ? address : control.free_list;
    const int after = control.free_list == -1 ? address : free_block(directory, before)[next_block];
    block[previous_block] = before;
    block[next_block] = after;
    directory.word(word_of(before))[next_block] = address;
    directory.word(word_of(after))[previous_block] = address;
    directory.changed(address);
    directory.changed(before);
    directory.changed(after);
    control.free_list = address;
    ++control.free_blocks;
    control.free_words += block[block_size];
    control.largest_free = std::max(control.largest_free, block[block_size]);
    if (block[block_size] <= page_words && !is_kept_for_index(directory, address))
        directory.largest_free_in_page = std::max(directory.largest_free_in_page, block[block_size]);
}

/// The address that a new record gets: another generation than whatever had its place before.
int next_address(std::uint32_t word, int last_generation, std::int32_t left_there) {
    const int address = address_of(word, last_generation % 7 + 1);
    if (left_there != -address) return address;
    return address_of(word, generation_of(address) % 7 + 1);
}

/// Takes `words` from a free block, or all of it when the rest would be of little use.
void take_from(Directory& directory, int address, int words, int& size, int& IAREC) {
    DirectoryControl& control = directory.control();
    const std::int32_t* const block = free_block(directory, address);
    const int rest = block[block_size] - words;
    if (rest < control.smallest_record || rest < words) {
        size = block[block_size];
        leave_ring(directory, address);
        IAREC = next_address(word_of(address), generation_of(address), 0);
        return;
    }
    size = words;
    IAREC = next_address(word_of(address) + static_cast<std::uint32_t>(rest), generation_of(address), block[rest]);
    mark_free(directory, address, rest);
    control.free_list = address;
    control.free_words -= words;
}

/// Takes `words` from the free blocks. False when none is large enough.
bool take_free(Directory& directory, int words, int& size, int& IAREC) {
    DirectoryControl& control = directory.control();
    const bool one_page = words <= page_words;
    if (control.free_list == -1 || control.largest_free < words) return false;
    if (one_page && directory.largest_free_in_page < words) return false;
    int address = control.free_list;
    int largest = 0;
    int largest_in_page = 0;
    for (int i = 0; i < control.free_blocks; ++i) {
        const std::int32_t* const block = free_block(directory, address);
        const int room = block[block_size];
        const bool in_page = room <= page_words;
        if (room >= words && in_page == one_page && !(in_page && is_kept_for_index(directory, address))) {
            take_from(directory, address, words, size, IAREC);
            return true;
        }
        largest = std::max(largest, room);
        if (in_page && room < words) largest_in_page = std::max(largest_in_page, room);
        address = block[next_block];
    }
    if (address != control.free_list) stop_at_block(address, control.free_list);
    control.largest_free = largest;
    directory.largest_free_in_page = largest_in_page;
    return false;
}

/// Turns words that no record uses into a free block, joined with free neighbours in its page.
void free_words(Directory& directory, int address, int size) {
    std::uint32_t word = word_of(address);
    directory.word(word)[own_address] = -address; // also when it ends up inside a larger free block
    if (size <= page_words) {
        const std::uint32_t page_start = word - place_in_page(word);
        std::uint32_t end = word + static_cast<std::uint32_t>(size);
        if (word != page_start) {
            const int before = directory.word(word)[-1];
            const std::uint32_t first = word_at(before);
            if (first < page_start || first >= word || directory.word(first)[own_address] != before)
                stop_at_block(address, before);
            if (before < 0) {
                leave_ring(directory, -before);
                address = -before;
                word = first;
            }
        }
        if (place_in_page(end) != 0 && end < static_cast<std::uint32_t>(directory.control().next_word)) {
            const int after = directory.word(end)[own_address];
            if (word_at(after) != end) stop_at_block(address, after);
            if (after < 0) {
                const int joined = free_block(directory, -after)[block_size];
                leave_ring(directory, -after);
                end += static_cast<std::uint32_t>(joined);
            }
        }
        size = static_cast<int>(end - word);
    }
    mark_free(directory, address, size);
    enter_ring(directory, address);
}

/// Tells that there is no room, once from save to save: whoever makes many records ends at the first.
void refuse(Directory& directory, std::int64_t words, int& ISTAT) {
    ISTAT = -9;
    if (!std::exchange(directory.full, true))
        DSERRO(ISTAT, "DSIDAL", {static_cast<int>(std::min<std::int64_t>(words, INT32_MAX)), directory.size()});
}

/// Space for a block of so many words, which may get a few words more.
void allocate(Directory& directory, std::int64_t words, int& size, int& IAREC, int& ISTAT) {
    DirectoryControl& control = directory.control();
    ISTAT = 0;
    IAREC = -1;
    const int unit = words > page_words ? page_words : 2;
    words = (words + unit - 1) / unit * unit;
    if (words > directory.size()) return refuse(directory, words, ISTAT);
    const int n = static_cast<int>(words);
    if (take_free(directory, n, size, IAREC)) return;

    const int next = control.next_word;
    const int used_in_page = next % page_words;
    if (used_in_page != 0) directory.word(static_cast<std::uint32_t>(next) - 1); // read while its blocks still fill it
    int first = next;
    if (used_in_page == 0 || used_in_page + n > page_words) {
        first = (next + page_words - 1) / page_words * page_words;
        const int pages = (n + page_words - 1) / page_words;
        if (std::int64_t{first} + std::int64_t{pages} * page_words > directory.size())
            return refuse(directory, words, ISTAT);
        directory.add_pages(first / page_words, pages, ISTAT);
        if (ISTAT != 0) {
            directory.full = true;
            return;
        }
        if (used_in_page != 0) {
            const int rest = page_words - used_in_page;
            control.next_word = first;
            free_words(directory, address_of(static_cast<std::uint32_t>(next), 1), rest);
        }
    }
    size = n;
    if (n <= page_words) {
        // no rest may stay in the page that is too short to be a free block
        const int rest = page_words - first % page_words - n;
        if (rest < std::max(control.smallest_record, smallest_block) || rest < n) size += rest;
    }
    control.next_word = first + size;
    IAREC = address_of(static_cast<std::uint32_t>(first), 1);
}

/// Whether a block of so many words goes into a page with nothing but blocks of its table.
bool has_pages_of_its_own(Directory& directory, int IDTAB, std::int64_t words) {
    const bool page_left = directory.control().next_word <= directory.size() - 2 * page_words;
    return is_large_index(directory.state(IDTAB)) && words <= page_words / 2 && page_left;
}

/// Space for the next block of a large index, in the page of the last one. False when there is none.
bool take_beside(Directory& directory, int last, int words, int& size, int& IAREC) {
    const std::uint32_t page = word_of(last) / page_words * page_words;
    const std::uint32_t end = std::min<std::uint32_t>(page + page_words, directory.control().next_word);
    for (std::uint32_t at = page; at < end;) {
        const std::int32_t* const block = directory.word(at);
        if (block[own_address] < 0 && block[block_size] >= words) {
            take_from(directory, -block[own_address], words, size, IAREC);
            return true;
        }
        at += static_cast<std::uint32_t>(block[block_size]);
    }
    return false;
}

} // namespace

std::span<std::int32_t> new_block(Directory& directory, int IDTAB, std::int64_t words, int& IAREC, int& ISTAT) {
    words += words % 2;
    ISTAT = 0;
    int size = 0;
    int rest = 0; // of a page that is begun for the index
    if (!has_pages_of_its_own(directory, IDTAB, words)) {
        allocate(directory, words, size, IAREC, ISTAT);
    } else if (!take_beside(directory, directory.state(IDTAB).last, static_cast<int>(words), size, IAREC)) {
        allocate(directory, page_words, size, IAREC, ISTAT);
        rest = page_words - static_cast<int>(words);
        size -= rest;
    }
    if (ISTAT != 0) return {};
    std::int32_t* const block = directory.word(word_of(IAREC));
    TableState& state = directory.state(IDTAB);
    block[own_address] = IAREC;
    block[previous_block] = state.last;
    block[next_block] = -1;
    block[block_table] = IDTAB;
    block[block_size] = size;
    block[size - 1] = IAREC;
    directory.changed(IAREC);
    if (state.last == -1) {
        state.first = IAREC;
    } else {
        record_at(directory, IDTAB, state.last)[next_block] = IAREC;
        directory.changed(state.last);
    }
    state.last = IAREC;
    ++state.records;
    state.words += size;
    if (rest > 0) {
        const std::uint32_t behind = word_of(IAREC) + static_cast<std::uint32_t>(size);
        free_words(directory, next_address(behind, generation_of(IAREC), block[size]), rest);
    }
    return {block, static_cast<std::size_t>(size)};
}

void delete_block(Directory& directory, int IDTAB, int IAREC) {
    const std::span<std::int32_t> block = record_at(directory, IDTAB, IAREC);
    TableState& state = directory.state(IDTAB);
    const int before = block[previous_block];
    const int after = block[next_block];
    (before == -1 ? state.first : record_at(directory, IDTAB, before)[next_block]) = after;
    (after == -1 ? state.last : record_at(directory, IDTAB, after)[previous_block]) = before;
    if (before != -1) directory.changed(before);
    if (after != -1) directory.changed(after);
    --state.records;
    state.words -= block[block_size];
    ++state.deleted;
    free_words(directory, IAREC, block[block_size]);
}

} // namespace quav
