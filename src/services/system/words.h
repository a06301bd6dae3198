#pragma once
#include <cstdint>
#include <cstring>
#include <span>
#include <vector>

namespace quav {

/// A word array whose positions count from 1: a view of somebody's 32-bit words, copied like a span. Reals take one
/// word, doubles two. A position outside the array is a fault of the program and stops the run, in every build.
class Words {
public:
    Words() = default;
    Words(std::span<std::int32_t> words) : words_(words) {}
    Words(std::vector<std::int32_t>& words) : words_(words) {}

    std::int64_t size() const { return static_cast<std::int64_t>(words_.size()); }

    std::int32_t& word(std::int64_t position) const { return *at(position, 1); }
    float real(std::int64_t position) const { return read<float>(position); }
    void set_real(std::int64_t position, float value) const { write(position, value); }
    double dble(std::int64_t position) const { return read<double>(position); }
    void set_dble(std::int64_t position, double value) const { write(position, value); }
    /// The `n` words from a position on.
    std::span<std::int32_t> block(std::int64_t position, std::int64_t n) const {
        return {at(position, n), static_cast<std::size_t>(n)};
    }

private:
    std::int32_t* at(std::int64_t position, std::int64_t n) const {
        if (position < 1 || n < 0 || n > size() || position - 1 > size() - n) outside();
        return words_.data() + (position - 1);
    }
    template <typename T>
    T read(std::int64_t position) const {
        T value;
        std::memcpy(&value, at(position, sizeof(T) / 4), sizeof(T));
        return value;
    }
    template <typename T>
    void write(std::int64_t position, T value) const {
        std::memcpy(at(position, sizeof(T) / 4), &value, sizeof(T));
    }
    [[noreturn]] static void outside();

    std::span<std::int32_t> words_;
};

} // namespace quav
