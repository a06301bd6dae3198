/*
 * Prints the name by its length, since a string_view need not end in a zero byte, and exits with
 * status 1.
 */
#include "platform/not_built.h"

#include <cstdio>
#include <cstdlib>

namespace quav {

void not_built(std::string_view routine) {
    std::fprintf(stderr, "quaverton: %.*s is not built yet\n", static_cast<int>(routine.size()), routine.data());
    std::exit(1);
}

} // namespace quav
