#include "services/text/text.h"

namespace quav {

void fill_field(std::span<char> field, std::string_view value) {
    const std::size_t n = std::min(field.size(), value.size());
    std::copy_n(value.begin(), n, field.begin());
    std::fill(field.begin() + static_cast<std::ptrdiff_t>(n), field.end(), ' ');
}

} // namespace quav
