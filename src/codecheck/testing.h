#pragma once
#include "codecheck/drivers.h"
#include "model/testing.h"

namespace quav::testing {

/// A model database as the program makes it: its dictionary describes the results of all checks.
struct CheckDatabase : ModelDatabase {
    explicit CheckDatabase(int room = most_words) : ModelDatabase(check_results(), room) {}
};

} // namespace quav::testing
