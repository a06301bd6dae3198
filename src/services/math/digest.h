#pragma once
#include <bit>
#include <cstdint>
#include <span>
#include <string_view>

namespace quav {

/// Makes one number of many values. Databases keep such numbers to tell later whether the values have changed: the same
/// values give the same number on every machine and in every version of the program.
class Digest {
public:
    void add(std::uint64_t value) {
        state_ = (state_ ^ value) * 0x9E3779B97F4A7C15U;
        state_ ^= state_ >> 32;
    }
    void add(int value) { add(static_cast<std::uint64_t>(static_cast<std::uint32_t>(value))); }
    void add(float value) { add(std::uint64_t{std::bit_cast<std::uint32_t>(value + 0.0F)}); } // -0 is 0
    void add(std::span<const float> values) {
        add(static_cast<int>(values.size()));
        for (const float value : values) add(value);
    }
    void add(std::string_view text) {
        add(static_cast<int>(text.size()));
        for (const char c : text) add(static_cast<int>(static_cast<unsigned char>(c)));
    }
    /// The upper bits depend on all values; who has room for fewer takes these.
    std::uint64_t value() const { return state_; }

private:
    std::uint64_t state_ = 14695981039346656037U;
};

} // namespace quav
