#pragma once
#include <algorithm>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <span>
#include <utility>
#include <vector>

namespace quav {

/// The records of a table in the order of a key: a long list into which a record can be put anywhere at little cost.
/// Keys are kept beside the addresses, so that a search touches few records. They are read from the records, a part of
/// the list at a time, when a search first comes there.
///
/// A key is a number of many digits: `digits` unsigned words, the first one decides first.
/// Every search takes a routine `read(address, digits)` that reads the key of a record.
class SortedKeys {
public:
    using Digit = std::uint64_t;

    /// Where a record stands, or the end of the list.
    struct Place {
        std::size_t part = 0;
        std::size_t index = 0;
        auto operator<=>(const Place&) const = default;
    };

    explicit SortedKeys(int digits, std::span<const int> addresses = {}) : digits_(static_cast<std::size_t>(digits)) {
        for (; !addresses.empty(); addresses = addresses.subspan(parts_.back().addresses.size())) {
            const auto part = addresses.first(std::min(usual_length, addresses.size()));
            add_part(parts_.size(), size_, {{part.begin(), part.end()}, {}});
            size_ += static_cast<int>(part.size());
        }
    }

    int size() const { return size_; }
    Place end() const { return {parts_.size(), 0}; }
    int address(Place place) const { return parts_[place.part].addresses[place.index]; }
    /// Positions count from 0.
    int position(Place place) const {
        return place.part == parts_.size() ? size_ : starts_[place.part] + static_cast<int>(place.index);
    }
    /// The record at a position, or the end of the list.
    Place at(int position) const {
        if (position >= size_) return end();
        const std::size_t part =
            count_in_front(parts_.size(), [&](std::size_t i) { return starts_[i] <= position; }) - 1;
        return {part, static_cast<std::size_t>(position - starts_[part])};
    }
    /// The addresses from a position on.
    std::vector<int> addresses_from(int position) const {
        std::vector<int> result;
        result.reserve(static_cast<std::size_t>(std::max(size_ - position, 0)));
        for (Place place = at(position); place != end(); place = {place.part + 1, 0}) {
            const std::vector<int>& addresses = parts_[place.part].addresses;
            result.insert(result.end(), addresses.begin() + offset(place.index), addresses.end());
        }
        return result;
    }

    /// First record whose key is not less than `key`.
    template <typename Read>
    Place lower(const Digit* key, Read read) {
        return search(read, [&](const Digit* other) { return compare(other, key) < 0; });
    }
    /// First record whose key is greater.
    template <typename Read>
    Place upper(const Digit* key, Read read) {
        return search(read, [&](const Digit* other) { return compare(other, key) <= 0; });
    }
    /// Whether the record at a place that `lower` found has this very key.
    bool has_key(Place place, const Digit* key) const {
        return place != end() && compare(parts_[place.part].keys.data() + place.index * digits_, key) == 0;
    }

    /// A record among those with its key; `last` when it is not there. Records with the same key are often asked for
    /// one after the other, so the search begins where the one before ended.
    Place find(int address, Place first, Place last) {
        const bool counts = found_ > first && found_ < last && found_.index < parts_[found_.part].addresses.size();
        const Place begin = counts ? found_ : first;
        found_ = scan(address, begin, last);
        if (found_ == last && (found_ = scan(address, first, begin)) == begin) return last;
        return found_;
    }

    /// Puts a record in front of the one at a place that `upper` found for its key.
    void insert(Place place, const Digit* key, int address) {
        if (place == end()) {
            if (parts_.empty()) add_part(0, 0, {});
            place = {parts_.size() - 1, parts_.back().addresses.size()};
        }
        Part& part = parts_[place.part];
        part.addresses.insert(part.addresses.begin() + offset(place.index), address);
        part.keys.insert(part.keys.begin() + offset(place.index * digits_), key, key + digits_);
        ++size_;
        move_starts(place.part + 1, 1);
        if (part.addresses.size() >= 2 * usual_length) split(place.part);
    }

    void erase(Place place) {
        Part& part = parts_[place.part];
        part.addresses.erase(part.addresses.begin() + offset(place.index));
        if (!part.keys.empty()) {
            const auto key = part.keys.begin() + offset(place.index * digits_);
            part.keys.erase(key, key + offset(digits_));
        }
        --size_;
        move_starts(place.part + 1, -1);
        if (!part.addresses.empty()) return;
        parts_.erase(parts_.begin() + offset(place.part));
        starts_.erase(starts_.begin() + offset(place.part));
    }

private:
    static constexpr std::size_t usual_length = 64;

    struct Part {
        std::vector<int> addresses; ///< never empty
        std::vector<Digit> keys;    ///< empty until they are read
    };

    static std::ptrdiff_t offset(std::size_t n) { return static_cast<std::ptrdiff_t>(n); }
    std::strong_ordering compare(const Digit* a, const Digit* b) const {
        return std::lexicographical_compare_three_way(a, a + digits_, b, b + digits_);
    }

    /// How many of `n` things stand in front of a place.
    template <typename InFront>
    static std::size_t count_in_front(std::size_t n, InFront in_front) {
        std::size_t count = 0;
        while (count < n) {
            const std::size_t middle = count + (n - count) / 2;
            if (in_front(middle))
                count = middle + 1;
            else
                n = middle;
        }
        return count;
    }

    /// The first record behind those whose keys stand in front of a place.
    template <typename Read, typename InFront>
    Place search(Read read, InFront in_front) {
        const std::size_t i = count_in_front(parts_.size(), [&](std::size_t part) {
            const std::vector<Digit>& keys = keys_of(parts_[part], read);
            return in_front(keys.data() + keys.size() - digits_);
        });
        if (i == parts_.size()) return end();
        const Digit* const keys = parts_[i].keys.data();
        return {i, count_in_front(parts_[i].addresses.size(),
                                  [&](std::size_t index) { return in_front(keys + index * digits_); })};
    }
    template <typename Read>
    const std::vector<Digit>& keys_of(Part& part, Read read) {
        if (part.keys.empty()) {
            part.keys.resize(part.addresses.size() * digits_);
            for (std::size_t i = 0; i < part.addresses.size(); ++i)
                read(part.addresses[i], part.keys.data() + i * digits_);
        }
        return part.keys;
    }

    Place scan(int address, Place first, Place last) const {
        for (Place place = first; place < last; place = {place.part + 1, 0}) {
            const std::vector<int>& addresses = parts_[place.part].addresses;
            const std::size_t end = place.part == last.part ? last.index : addresses.size();
            const auto stop = addresses.begin() + offset(end);
            const auto found = std::find(addresses.begin() + offset(place.index), stop, address);
            if (found != stop) return {place.part, static_cast<std::size_t>(found - addresses.begin())};
        }
        return last;
    }

    void add_part(std::size_t i, int start, Part part) {
        parts_.insert(parts_.begin() + offset(i), std::move(part));
        starts_.insert(starts_.begin() + offset(i), start);
    }
    void move_starts(std::size_t first, int by) {
        for (std::size_t i = first; i < starts_.size(); ++i) starts_[i] += by;
    }
    void split(std::size_t i) {
        Part& part = parts_[i];
        const auto half = part.addresses.begin() + offset(usual_length);
        const auto half_keys = part.keys.begin() + offset(usual_length * digits_);
        Part rest{{half, part.addresses.end()}, {half_keys, part.keys.end()}};
        part.addresses.erase(half, part.addresses.end());
        part.keys.erase(half_keys, part.keys.end());
        add_part(i + 1, starts_[i] + static_cast<int>(usual_length), std::move(rest));
    }

    std::size_t digits_;
    std::vector<Part> parts_;
    std::vector<int> starts_; ///< position of each part's first record
    int size_ = 0;
    Place found_; ///< whatever stands there now, it is only a guess
};

} // namespace quav
