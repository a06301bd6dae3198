#pragma once
#include <cstddef>
#include <string>

namespace quav {

/// A box around lines of two texts:
///
///     +--------------------------+
///     ! Left          ! Right    !
///     +--------------------------+
struct Box {
    std::size_t columns; ///< of the whole box
    std::size_t right;   ///< where the right text begins

    std::string border() const { return "+" + std::string(columns - 2, '-') + "+"; }
    std::string line(std::string left, const std::string& text) const {
        left.resize(right - 1, ' ');
        left += text;
        left.resize(columns - 1, ' ');
        return left + "!";
    }
};

} // namespace quav
