#include "resultfile/records/record.h"

#include <algorithm>
#include <bit>
#include <cstring>

// A text item among the values of a record:
//
//     | 256 * characters + values | four characters | four characters | ...
//
// The first value is an integer, not a real, and counts itself. The last four characters are filled up with blanks.

namespace quav {

std::optional<std::string> ResultRecord::text(int& k) const {
    if (wide_ || k < 1 || k > size()) return std::nullopt;
    const auto first = static_cast<std::size_t>(k - 1);
    const auto head = std::bit_cast<std::int32_t>(singles_[first]);
    const int values = head & 255;
    const int characters = head >> 8;
    if (values > size() - k + 1) return std::nullopt;
    k += std::max(values, 1);
    if (values < 2 || characters < values - 1 || characters > 4 * (values - 1)) return std::string();
    std::string text(static_cast<std::size_t>(characters), ' ');
    std::memcpy(text.data(), singles_.data() + first + 1, text.size());
    return text;
}

std::string ResultRecord::rest_of_text(int k) const {
    if (wide_ || k < 1 || k >= size()) return {};
    std::string text(4 * static_cast<std::size_t>(size() - k), ' ');
    std::memcpy(text.data(), singles_.data() + k, text.size());
    return text;
}

void ResultRecord::copy_to(std::span<float> target) const {
    const std::size_t n = std::min(target.size(), static_cast<std::size_t>(size()));
    if (!wide_) {
        std::copy_n(singles_.begin(), n, target.begin());
        return;
    }
    std::transform(doubles_.begin(), doubles_.begin() + static_cast<std::ptrdiff_t>(n), target.begin(),
                   [](double value) { return static_cast<float>(value); });
}

namespace {

/// The first n values, after making room for them.
template <typename T>
std::span<T> first_values(std::vector<T>& values, int n) {
    const auto count = static_cast<std::size_t>(n);
    if (values.size() < count) values.resize(count);
    return std::span(values).first(count);
}

} // namespace

std::span<float> ResultRecord::singles(int n) {
    wide_ = false;
    size_ = std::max(n, 0);
    return first_values(singles_, size_);
}

std::span<double> ResultRecord::doubles(int n) {
    wide_ = true;
    size_ = std::max(n, 0);
    return first_values(doubles_, size_);
}

} // namespace quav
