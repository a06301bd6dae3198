#pragma once
#include "services/output/fatal.h"

#include <cstddef>
#include <span>

namespace quav {

/// The first n elements of an array whose length travels beside it. A count below 1 gives none; one that passes the
/// array's end is a programming error and stops the run.
template <typename T>
std::span<T> counted(std::span<T> array, std::ptrdiff_t n, const char* routine) {
    if (n < 1) return {};
    if (static_cast<std::size_t>(n) > array.size()) MSGSYS(routine);
    return array.first(static_cast<std::size_t>(n));
}

} // namespace quav
