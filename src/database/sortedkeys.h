#pragma once
#include <algorithm>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace quav {

/// The records of a table in the order of a key: a long list into which a record can be put anywhere at little cost.
/// Keys are kept beside the addresses, so that a search touches no record. They are read from the records, a part of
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
        while (!addresses.empty()) {
            const std::size_t n = std::min(usual_length, addresses.size());
            starts_.push_back(size_);
            known_.push_back(false);
            parts_.push_back({{addresses.begin(), addresses.begin() + static_cast<std::ptrdiff_t>(n)}, {}});
            last_keys_.resize(last_keys_.size() + digits_);
            size_ += static_cast<int>(n);
            addresses = addresses.subspan(n);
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
        const auto part = static_cast<std::size_t>(std::ranges::upper_bound(starts_, position) - starts_.begin()) - 1;
        return {part, static_cast<std::size_t>(position - starts_[part])};
    }
    /// The addresses from a position on.
    std::vector<int> addresses_from(int position) const {
        std::vector<int> addresses;
        addresses.reserve(static_cast<std::size_t>(std::max(size_ - position, 0)));
        for (Place place = at(position); place != end(); place = {place.part + 1, 0}) {
            const std::vector<int>& all = parts_[place.part].addresses;
            addresses.insert(addresses.end(), all.begin() + static_cast<std::ptrdiff_t>(place.index), all.end());
        }
        return addresses;
    }

    /// First record whose key is not less than `key`.
    template <typename Read>
    Place lower(const Digit* key, Read read) {
        return search<false>(key, read);
    }
    /// First record whose key is greater.
    template <typename Read>
    Place upper(const Digit* key, Read read) {
        if (!parts_.empty()) { // most records are made in the order of their keys
            know(parts_.size() - 1, read);
            if (!std::lexicographical_compare(key, key + digits_, last_key(parts_.size() - 1),
                                              last_key(parts_.size() - 1) + digits_))
                return end();
        }
        return search<true>(key, read);
    }
    /// Whether the record at a place that `lower` found has this very key.
    bool has_key(Place place, const Digit* key) const {
        return place != end() && std::equal(key, key + digits_, parts_[place.part].keys.data() + place.index * digits_);
    }

    /// A record among those with its key; `last` when it is not there. Records with the same key are often asked for
    /// one after the other, so the search begins where the one before ended.
    Place find(int address, Place first, Place last) {
        const Place begin = found_ > first && found_ < last ? found_ : first;
        found_ = scan(address, begin, last);
        if (found_ == last && (found_ = scan(address, first, begin)) == begin) return last;
        return found_;
    }

    /// Puts a record in front of the one at a place that `upper` found for its key.
    void insert(Place place, const Digit* key, int address) {
        if (place.part == parts_.size()) {
            if (parts_.empty() || parts_.back().addresses.size() >= usual_length) {
                parts_.emplace_back();
                known_.push_back(true);
                starts_.push_back(size_);
                last_keys_.resize(last_keys_.size() + digits_);
            }
            place = {parts_.size() - 1, parts_.back().addresses.size()};
        }
        Part& part = parts_[place.part];
        part.addresses.insert(part.addresses.begin() + static_cast<std::ptrdiff_t>(place.index), address);
        part.keys.insert(part.keys.begin() + static_cast<std::ptrdiff_t>(place.index * digits_), key, key + digits_);
        ++size_;
        move_starts(place.part + 1, 1);
        if (part.addresses.size() >= 2 * usual_length)
            split(place.part);
        else
            note_last_key(place.part);
    }

    void erase(Place place) {
        Part& part = parts_[place.part];
        part.addresses.erase(part.addresses.begin() + static_cast<std::ptrdiff_t>(place.index));
        if (!part.keys.empty()) {
            const auto key = part.keys.begin() + static_cast<std::ptrdiff_t>(place.index * digits_);
            part.keys.erase(key, key + static_cast<std::ptrdiff_t>(digits_));
            if (!part.keys.empty()) note_last_key(place.part);
        }
        --size_;
        move_starts(place.part + 1, -1);
        if (!part.addresses.empty()) return;
        const auto i = static_cast<std::ptrdiff_t>(place.part);
        const auto last = last_keys_.begin() + i * static_cast<std::ptrdiff_t>(digits_);
        last_keys_.erase(last, last + static_cast<std::ptrdiff_t>(digits_));
        parts_.erase(parts_.begin() + i);
        starts_.erase(starts_.begin() + i);
        known_.erase(known_.begin() + i);
    }

private:
    static constexpr std::size_t usual_length = 64;

    struct Part {
        std::vector<int> addresses; ///< never empty
        std::vector<Digit> keys;    ///< empty until they are read
    };

    Place scan(int address, Place first, Place last) const {
        for (Place place = first; place < last; place = {place.part + 1, 0}) {
            const std::vector<int>& addresses = parts_[place.part].addresses;
            const std::size_t end = place.part == last.part ? last.index : addresses.size();
            const auto stop = addresses.begin() + static_cast<std::ptrdiff_t>(end);
            const auto found = std::find(addresses.begin() + static_cast<std::ptrdiff_t>(place.index), stop, address);
            if (found != stop) return {place.part, static_cast<std::size_t>(found - addresses.begin())};
        }
        return last;
    }

    const Digit* last_key(std::size_t part) const { return last_keys_.data() + part * digits_; }
    void note_last_key(std::size_t part) {
        std::copy(parts_[part].keys.end() - static_cast<std::ptrdiff_t>(digits_), parts_[part].keys.end(),
                  last_keys_.begin() + static_cast<std::ptrdiff_t>(part * digits_));
    }
    void move_starts(std::size_t first, int by) {
        for (std::size_t i = first; i < starts_.size(); ++i) starts_[i] += by;
    }

    template <typename Read>
    void know(std::size_t i, Read read) {
        if (known_[i]) return;
        Part& part = parts_[i];
        known_[i] = true;
        part.keys.resize(part.addresses.size() * digits_);
        for (std::size_t k = 0; k < part.addresses.size(); ++k) read(part.addresses[k], part.keys.data() + k * digits_);
        note_last_key(i);
    }

    /// Whether a record with key `a` stands before the place that is searched for `b`.
    template <std::size_t digits, bool after_equals>
    static bool before(const Digit* a, const Digit* b, std::size_t count) {
        if constexpr (digits == 1) return after_equals ? a[0] <= b[0] : a[0] < b[0];
        if constexpr (digits == 2) {
            const auto both = [](const Digit* d) { return static_cast<unsigned __int128>(d[0]) << 64 | d[1]; };
            return after_equals ? both(a) <= both(b) : both(a) < both(b);
        }
        for (std::size_t i = 0; i < count; ++i)
            if (a[i] != b[i]) return a[i] < b[i];
        return after_equals;
    }

    template <bool after_equals, typename Read>
    Place search(const Digit* key, Read read) {
        if (digits_ == 1) return search<after_equals, 1>(key, read);
        if (digits_ == 2) return search<after_equals, 2>(key, read);
        return search<after_equals, 0>(key, read);
    }
    template <bool after_equals, std::size_t digits, typename Read>
    Place search(const Digit* key, Read read) {
        if (parts_.empty()) return end();
        const std::size_t step = digits != 0 ? digits : digits_;
        // Records are often looked up in the order of their keys.
        if (++last_.index;
            last_.part < parts_.size() && last_.index < parts_[last_.part].addresses.size() && known_[last_.part]) {
            const Digit* const next = parts_[last_.part].keys.data() + last_.index * step;
            if (!before<digits, after_equals>(next, key, step) && before<digits, after_equals>(next - step, key, step))
                return last_;
        }
        const std::size_t part =
            count_before<digits, after_equals>(last_keys_.data(), parts_.size(), key, [&](std::size_t i) {
                if (!known_[i]) know(i, read);
            });
        if (part == parts_.size()) return end();
        const Part& there = parts_[part];
        const Digit* const keys = there.keys.data();
        for (std::size_t i = 0; i < there.addresses.size() * step; i += 8) __builtin_prefetch(keys + i);
        last_ = {part, count_before<digits, after_equals>(keys, there.addresses.size(), key, [](std::size_t) {})};
        return last_;
    }

    /// How many of `n` sorted keys stand before the place for `key`. There is no branch on the comparison: half of them
    /// would go the way that the processor did not expect.
    template <std::size_t digits, bool after_equals, typename Visit>
    std::size_t count_before(const Digit* keys, std::size_t n, const Digit* key, Visit visit) const {
        const std::size_t step = digits != 0 ? digits : digits_;
        const auto is_before = [&](std::size_t i) {
            visit(i);
            return before<digits, after_equals>(keys + i * step, key, step);
        };
        std::size_t count = 0;
        for (; n > 1; n -= n / 2) count += n / 2 & -std::size_t{is_before(count + n / 2 - 1)};
        return count + is_before(count);
    }

    void split(std::size_t i) {
        const auto place = static_cast<std::ptrdiff_t>(i) + 1;
        const auto half = static_cast<std::ptrdiff_t>(usual_length);
        const auto half_keys = half * static_cast<std::ptrdiff_t>(digits_);
        Part& part = parts_[i];
        Part rest{{part.addresses.begin() + half, part.addresses.end()},
                  {part.keys.begin() + half_keys, part.keys.end()}};
        part.addresses.resize(usual_length);
        part.keys.resize(usual_length * digits_);
        parts_.insert(parts_.begin() + place, std::move(rest));
        known_.insert(known_.begin() + place, true);
        starts_.insert(starts_.begin() + place, starts_[i] + static_cast<int>(usual_length));
        last_keys_.insert(last_keys_.begin() + place * static_cast<std::ptrdiff_t>(digits_), digits_, 0);
        note_last_key(i);
        note_last_key(i + 1);
    }

    std::size_t digits_;
    std::vector<Part> parts_;
    std::vector<char> known_;      ///< whether the keys of a part have been read
    std::vector<int> starts_;      ///< position of each part's first record
    std::vector<Digit> last_keys_; ///< of each part, once its keys are read
    int size_ = 0;
    Place found_;
    Place last_; ///< that was searched for; whatever it holds, it is only a guess
};

} // namespace quav
