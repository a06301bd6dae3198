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
            add_part(parts_.size(), size_, {{addresses.begin(), addresses.begin() + offset(n)}, {}, false});
            size_ += static_cast<int>(n);
            addresses = addresses.subspan(n);
        }
        unread_ = parts_.size();
    }

    int size() const { return size_; }
    Place end() const { return {parts_.size(), 0}; }
    int address(Place place) const { return parts_[place.part].addresses[place.index]; }
    /// Positions count from 0.
    int position(Place place) const {
        return place.part == parts_.size() ? size_ : starts_[place.part] + static_cast<int>(place.index);
    }
    /// The record at a position, or the end of the list.
    Place at(int position) {
        if (position >= size_) return end();
        const auto is_in = [&](std::size_t i) {
            return i < parts_.size() && position >= starts_[i] &&
                   position - starts_[i] < static_cast<int>(parts_[i].addresses.size());
        };
        if (!is_in(walked_)) // records are mostly asked for one after the other
            walked_ = static_cast<std::size_t>(std::ranges::upper_bound(starts_, position) - starts_.begin()) - 1;
        return {walked_, static_cast<std::size_t>(position - starts_[walked_])};
    }
    /// The addresses from a position on.
    std::vector<int> addresses_from(int position) {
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
        return search<false>(key, read);
    }
    /// First record whose key is greater.
    template <typename Read>
    Place upper(const Digit* key, Read read) {
        if (!parts_.empty()) { // most records are made in the order of their keys
            const std::size_t last = parts_.size() - 1;
            read_last_key(last, read);
            read_keys(parts_[last], read);
            if (!std::lexicographical_compare(key, key + digits_, last_key(last), last_key(last) + digits_))
                return end();
        }
        return search<true>(key, read);
    }
    /// Whether the record at a place that `lower` found has this very key.
    bool has_key(Place place, const Digit* key) const {
        if (place == end()) return false;
        const Digit* const there = parts_[place.part].keys.data() + place.index * digits_;
        for (std::size_t i = 0; i < digits_; ++i)
            if (there[i] != key[i]) return false;
        return true;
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
            if (parts_.empty() || parts_.back().addresses.size() >= usual_length) add_part(parts_.size(), size_, {});
            place = {parts_.size() - 1, parts_.back().addresses.size()};
        }
        Part& part = parts_[place.part];
        part.make_room(digits_);
        part.addresses.insert(part.addresses.begin() + offset(place.index), address);
        part.keys.insert(part.keys.begin() + offset(place.index * digits_), key, key + digits_);
        ++size_;
        move_starts(place.part + 1, 1);
        if (part.addresses.size() >= 2 * usual_length)
            split(place.part);
        else
            note_last_key(place.part);
    }

    void erase(Place place) {
        Part& part = parts_[place.part];
        part.addresses.erase(part.addresses.begin() + offset(place.index));
        if (!part.keys.empty()) {
            const auto key = part.keys.begin() + offset(place.index * digits_);
            part.keys.erase(key, key + offset(digits_));
            if (!part.keys.empty()) note_last_key(place.part);
        }
        --size_;
        move_starts(place.part + 1, -1);
        if (!part.addresses.empty()) return;
        unread_ -= !part.last_key_read;
        const auto i = offset(place.part);
        const auto last = last_keys_.begin() + offset(place.part * digits_);
        last_keys_.erase(last, last + offset(digits_));
        parts_.erase(parts_.begin() + i);
        starts_.erase(starts_.begin() + i);
    }

private:
    static constexpr std::size_t usual_length = 64;

    struct Part {
        std::vector<int> addresses; ///< never empty
        std::vector<Digit> keys;    ///< empty until they are read
        bool last_key_read = true;

        /// A part grows to twice its usual length before it is split.
        void make_room(std::size_t digits) {
            addresses.reserve(2 * usual_length);
            keys.reserve(2 * usual_length * digits);
        }
    };

    static std::ptrdiff_t offset(std::size_t n) { return static_cast<std::ptrdiff_t>(n); }

    void add_part(std::size_t i, int start, Part part) {
        parts_.insert(parts_.begin() + offset(i), std::move(part));
        starts_.insert(starts_.begin() + offset(i), start);
        last_keys_.insert(last_keys_.begin() + offset(i * digits_), digits_, 0);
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

    const Digit* last_key(std::size_t part) const { return last_keys_.data() + part * digits_; }
    void note_last_key(std::size_t part) {
        std::copy(parts_[part].keys.end() - offset(digits_), parts_[part].keys.end(),
                  last_keys_.begin() + offset(part * digits_));
    }
    void move_starts(std::size_t first, int by) {
        for (std::size_t i = first; i < starts_.size(); ++i) starts_[i] += by;
    }

    template <typename Read>
    void read_last_key(std::size_t i, Read read) {
        if (parts_[i].last_key_read) return;
        parts_[i].last_key_read = true;
        --unread_;
        read(parts_[i].addresses.back(), last_keys_.data() + i * digits_);
    }
    template <typename Read>
    void read_keys(Part& part, Read read) {
        if (!part.keys.empty()) return;
        part.make_room(digits_);
        part.keys.resize(part.addresses.size() * digits_);
        for (std::size_t k = 0; k < part.addresses.size(); ++k) read(part.addresses[k], part.keys.data() + k * digits_);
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
        if (++last_.index; last_.part < parts_.size() && last_.index * step < parts_[last_.part].keys.size()) {
            const Digit* const next = parts_[last_.part].keys.data() + last_.index * step;
            if (!before<digits, after_equals>(next, key, step) && before<digits, after_equals>(next - step, key, step))
                return last_;
        }
        const auto count_parts = [&](auto visit) {
            return count_before<digits, after_equals>(last_keys_.data(), parts_.size(), key, visit);
        };
        const auto nothing = [](std::size_t) {};
        const std::size_t i =
            unread_ == 0 ? count_parts(nothing) : count_parts([&](std::size_t k) { read_last_key(k, read); });
        if (i == parts_.size()) return end();
        Part& part = parts_[i];
        read_keys(part, read);
        for (std::size_t k = 0; k < part.addresses.size(); k += 16) __builtin_prefetch(part.addresses.data() + k);
        last_ = {i, count_before<digits, after_equals>(part.keys.data(), part.addresses.size(), key, nothing)};
        return last_;
    }

    /// How many of `n` sorted keys stand before the place for `key`. Several are compared at a time, so that none waits
    /// for the one before, and without a branch on the result: half of them would go the way that the processor did not
    /// expect.
    template <std::size_t digits, bool after_equals, typename Visit>
    std::size_t count_before(const Digit* keys, std::size_t n, const Digit* key, Visit visit) const {
        const std::size_t step = digits != 0 ? digits : digits_;
        const auto is_before = [&](std::size_t i) {
            visit(i);
            return std::size_t{before<digits, after_equals>(keys + i * step, key, step)};
        };
        constexpr std::size_t at_a_time = 8;
        std::size_t count = 0;
        for (std::size_t left = n; left > at_a_time;) {
            const std::size_t stride = left / at_a_time;
            std::size_t strides = 0;
            for (std::size_t i = 1; i < at_a_time; ++i) strides += is_before(count + i * stride - 1);
            count += strides * stride;
            left = strides == at_a_time - 1 ? left - strides * stride : stride;
        }
        // The last ones are always as many: those around what is left do not change the result.
        const std::size_t last = std::min(n, at_a_time);
        const std::size_t first = std::min(count, n - last);
        count = first;
        for (std::size_t i = 0; i < last; ++i) count += is_before(first + i);
        return count;
    }

    void split(std::size_t i) {
        const auto half = offset(usual_length);
        const auto half_keys = offset(usual_length * digits_);
        Part rest;
        rest.make_room(digits_);
        Part& part = parts_[i];
        rest.addresses.assign(part.addresses.begin() + half, part.addresses.end());
        rest.keys.assign(part.keys.begin() + half_keys, part.keys.end());
        part.addresses.resize(usual_length);
        part.keys.resize(usual_length * digits_);
        add_part(i + 1, starts_[i] + static_cast<int>(usual_length), std::move(rest));
        note_last_key(i);
        note_last_key(i + 1);
    }

    std::size_t digits_;
    std::vector<Part> parts_;
    std::vector<int> starts_;      ///< position of each part's first record
    std::vector<Digit> last_keys_; ///< of each part, once they are read
    std::size_t unread_ = 0;       ///< last keys that are not
    int size_ = 0;
    Place found_;
    Place last_;             ///< that was searched for; whatever it holds, it is only a guess
    std::size_t walked_ = 0; ///< part where a record was last asked for by its position; a guess too
};

} // namespace quav
