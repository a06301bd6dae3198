#pragma once
#include "codecheck/resultlist.h"

#include <cmath>
#include <cstddef>
#include <gtest/gtest.h>

// Holds all values of a check against those of a second program.

namespace quav::testing {

/// One value of the results, for each case.
template <std::size_t cases>
struct Row {
    const char* name;
    double expected[cases];
};

/// @param precision  relative; formulas in single precision lose some digits
template <std::size_t cases, std::size_t n, typename Results>
void expect_values(const Row<cases> (&rows)[n], std::size_t which, const Results& results, double precision = 2e-5) {
    ASSERT_EQ(Results::list().size(), n);
    for (std::size_t i = 0; i < n; ++i) {
        const auto& [name, value] = Results::list()[i];
        const double expected = rows[i].expected[which];
        EXPECT_STREQ(name, rows[i].name);
        EXPECT_NEAR(results.*value, expected, precision * std::abs(expected) + 1e-4) << name << ", case " << which + 1;
    }
}

} // namespace quav::testing
