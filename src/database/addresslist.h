/*
 * Keeps a sequence of integers in chunks of about 512, so that putting one in or taking one out
 * moves the rest of a single chunk and adjusts the starts of the later ones. A second row holds
 * the position of each chunk's first address; it turns a position into a Place by binary search
 * and a Place back into a position by one addition. Both rows and the total size have to change
 * together. A Place is a pair of plain indices, so an insertion or removal can make it name
 * another address.
 */
#pragma once
#include <algorithm>
#include <cstddef>
#include <vector>

namespace quav {

/// A long list of record addresses into which one can be put anywhere at little cost. Positions count from 0.
class AddressList {
public:
    /// Where an address stands, or the end of the list.
    struct Place {
        std::size_t chunk = 0;
        std::size_t index = 0;
        bool operator==(const Place&) const = default;
    };

    AddressList() = default;
    explicit AddressList(const std::vector<int>& addresses) {
        // 1000 addresses become chunks of 512 and 488 that start at 0 and 512.
        for (std::size_t i = 0; i < addresses.size(); i += usual_length) {
            const std::size_t end = std::min(i + usual_length, addresses.size());
            starts_.push_back(static_cast<int>(i));
            chunks_.emplace_back(addresses.begin() + static_cast<std::ptrdiff_t>(i),
                                 addresses.begin() + static_cast<std::ptrdiff_t>(end));
        }
        size_ = static_cast<int>(addresses.size());
    }

    int size() const { return size_; }
    // The index has to be 0 here, because places are compared by both numbers.
    Place end() const { return {chunks_.size(), 0}; }
    int operator[](Place place) const { return chunks_[place.chunk][place.index]; }
    int position(Place place) const {
        return place.chunk == chunks_.size() ? size_ : starts_[place.chunk] + static_cast<int>(place.index);
    }
    Place at(int position) const {
        const auto after = std::ranges::upper_bound(starts_, position);
        // The chunk wanted is the one before the first that starts beyond the position. With
        // starts 0, 512 and 1024, position 600 gives chunk 1, index 88. The position must be from
        // 0 to size() - 1.
        const auto chunk = static_cast<std::size_t>(after - starts_.begin()) - 1;
        return {chunk, static_cast<std::size_t>(position - starts_[chunk])};
    }

    /// First address for which `before` is false; it must be true for all that stand before.
    template <typename Before>
    Place partition_point(Before before) const {
        // A chunk is passed over when `before` holds even for its last address, so one look at
        // each chunk tried is enough.
        const auto chunk =
            std::partition_point(chunks_.begin(), chunks_.end(), [&](const Chunk& c) { return before(c.back()); });
        if (chunk == chunks_.end()) return end();
        // The last address is left out of the search since `before` is known to be false for it;
        // it is the result when all others pass.
        const auto found = std::partition_point(chunk->begin(), chunk->end() - 1, before);
        return {static_cast<std::size_t>(chunk - chunks_.begin()), static_cast<std::size_t>(found - chunk->begin())};
    }

    /// The address between two places, `last` not included; `last` when it is not there.
    Place find(int address, Place first, Place last) const {
        for (Place place = first; place != last; place = {place.chunk + 1, 0}) {
            const Chunk& chunk = chunks_[place.chunk];
            const auto stop =
                place.chunk == last.chunk ? chunk.begin() + static_cast<std::ptrdiff_t>(last.index) : chunk.end();
            const auto found = std::find(chunk.begin() + static_cast<std::ptrdiff_t>(place.index), stop, address);
            if (found != stop) return {place.chunk, static_cast<std::size_t>(found - chunk.begin())};
            // When `last` lies inside a chunk, the step to index 0 of the next chunk would go past
            // it without ever being equal to it.
            if (place.chunk == last.chunk) break;
        }
        return last;
    }

    /// Puts an address in front of the one at `place`.
    void insert(Place place, int address) {
        if (place.chunk == chunks_.size()) {
            // Appending opens a new chunk once the last one has 512, so a list filled from its end
            // is never split. The new start is the size before the address is counted.
            if (chunks_.empty() || chunks_.back().size() >= usual_length) {
                chunks_.emplace_back().reserve(usual_length);
                starts_.push_back(size_);
            }
            chunks_.back().push_back(address);
            ++size_;
            return;
        }
        Chunk& chunk = chunks_[place.chunk];
        chunk.insert(chunk.begin() + static_cast<std::ptrdiff_t>(place.index), address);
        ++size_;
        move_starts(place.chunk + 1, 1);
        // This comes last because a split adds to the row of chunks, after which the reference
        // `chunk` may no longer hold.
        if (chunk.size() >= 2 * usual_length) split(place.chunk);
    }

    void erase(Place place) {
        Chunk& chunk = chunks_[place.chunk];
        chunk.erase(chunk.begin() + static_cast<std::ptrdiff_t>(place.index));
        --size_;
        move_starts(place.chunk + 1, -1);
        // An emptied chunk goes together with its start, as partition_point looks at the last
        // address of chunks without asking whether there is one.
        if (!chunk.empty()) return;
        chunks_.erase(chunks_.begin() + static_cast<std::ptrdiff_t>(place.chunk));
        starts_.erase(starts_.begin() + static_cast<std::ptrdiff_t>(place.chunk));
    }

    /// Copies all addresses in their order.
    template <typename Output>
    void copy_to(Output output) const {
        for (const Chunk& chunk : chunks_) output = std::copy(chunk.begin(), chunk.end(), output);
    }

private:
    using Chunk = std::vector<int>; // never empty
    static constexpr std::size_t usual_length = 512;

    void move_starts(std::size_t first, int by) {
        for (std::size_t i = first; i < starts_.size(); ++i) starts_[i] += by;
    }
    void split(std::size_t i) {
        // Called at 1024 addresses: 512 stay and 512 go to a new chunk, whose start is 512 further
        // on. No other start changes.
        const auto half = chunks_[i].begin() + static_cast<std::ptrdiff_t>(usual_length);
        Chunk rest(half, chunks_[i].end());
        chunks_[i].erase(half, chunks_[i].end());
        starts_.insert(starts_.begin() + static_cast<std::ptrdiff_t>(i) + 1,
                       starts_[i] + static_cast<int>(usual_length));
        chunks_.insert(chunks_.begin() + static_cast<std::ptrdiff_t>(i) + 1, std::move(rest));
    }

    std::vector<Chunk> chunks_;
    std::vector<int> starts_; ///< position of each chunk's first address
    int size_ = 0;
};

} // namespace quav
