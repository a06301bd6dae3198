#pragma once
#include "services/math/integers.h"
#include "services/text/text.h"

#include <cstddef>
#include <optional>
#include <span>
#include <string>
#include <vector>

// One record of a results file, held whole. Its values are counted from 1; value 1 is the record's length. Counts and
// references inside a record are reals that somebody else wrote: what the record does not have, or what no integer can
// hold, is answered with nothing.

namespace quav {

class ResultRecord {
public:
    Text<8> group; ///< the data group that it was read from

    /// Number of values, value 1 included.
    int size() const { return size_; }
    bool empty() const { return size() == 0; }

    /// Value k; nothing beyond the record's length. Values of 8 bytes keep their precision.
    std::optional<double> real(int k) const {
        if (k < 1 || k > size()) return std::nullopt;
        const auto i = static_cast<std::size_t>(k - 1);
        return wide_ ? doubles_[i] : static_cast<double>(singles_[i]);
    }
    /// Value k as an integer; nothing when it is none.
    std::optional<int> integer(int k) const {
        const auto value = real(k);
        return value ? stored_integer(*value) : std::nullopt;
    }
    /// Value k as a count of things that follow it in the record: at least 0, at most the values behind k divided by
    /// `values_each`. A larger number is damage and answered with nothing.
    std::optional<int> count(int k, int values_each = 1) const {
        const auto n = integer(k);
        if (!n || *n < 0 || values_each < 1 || *n > (size() - k) / values_each) return std::nullopt;
        return n;
    }

    /// The text item that begins at value k. The position moves on behind it, also when it holds no valid text, which
    /// is answered with an empty one; nothing when it does not lie inside the record.
    std::optional<std::string> text(int& k) const;
    /// The characters that the record has of an item which `text` finds to go beyond its end.
    std::string rest_of_text(int k) const;
    /// The record as single precision, as far as the target has room; texts are copied bit for bit.
    void copy_to(std::span<float> target) const;

    /// Make room for n values of 4 or 8 bytes, for whoever reads the record from a file.
    std::span<float> singles(int n);
    std::span<double> doubles(int n);
    void clear() { size_ = 0; }

private:
    int size_ = 0;
    bool wide_ = false;
    // Room that stays from one record to the next; only the first `size_` values count.
    std::vector<float> singles_;
    std::vector<double> doubles_;
};

} // namespace quav
