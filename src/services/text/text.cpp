/*
 * Gives texts their run-time copying and padding.
 */
#include "services/text/text.h"

#include <cstring>

namespace quav {

void fill_field(std::span<char> field, std::string_view value) {
    const std::size_t n = std::min(field.size(), value.size());
    // Field and value may overlap, which memcpy would not allow.
    if (n > 0) std::memmove(field.data(), value.data(), n);
    std::fill(field.begin() + static_cast<std::ptrdiff_t>(n), field.end(), ' ');
}

} // namespace quav
