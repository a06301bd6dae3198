/*
 * Checks the expression routines as an evaluator would use them, by name through the tables, and
 * reads the shared status after each call. One test walks a table of arguments, results and
 * statuses; the other checks that a seed repeats its sequence and that the numbers are spread
 * evenly.
 */
#include "services/math/functions.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <vector>

using namespace quav;

namespace {

// Searches both tables; an unknown name fails the test and gives 0, so the remaining cases still
// run.
double call(std::string_view name, const std::vector<double>& arguments) {
    for (const auto table : {expr_functions(), expr_procedures()})
        for (const ExprFunction& f : table)
            if (f.name == name) return f.routine(arguments);
    ADD_FAILURE() << name;
    return 0;
}

} // namespace

TEST(ExpressionFunctions, ValuesAndStatus) {
    const double inf = INFINITY;
    const struct {
        const char* name;
        std::vector<double> arguments;
        double expected;
        int status;
    } cases[] = {
        {"abs", {-2}, 2, expr_ok},
        {"abs", {1, 2}, inf, expr_wrong_count},
        {"acos", {1}, 0, expr_ok},
        {"acos", {2}, inf, expr_outside_domain},
        {"asin", {1}, std::asin(1), expr_ok},
        {"frac", {-1.25}, 0.75, expr_ok},
        {"int", {-1.25}, -1, expr_ok},
        {"gamma", {5}, 23.999952, expr_ok},
        {"gamma", {0.5}, std::sqrt(std::acos(-1)), expr_ok},
        {"gamma", {0}, inf, expr_infinite},
        {"gamma", {1e300}, inf, expr_infinite},
        {"gamma", {-1}, inf, expr_outside_domain},
        {"ingamma", {5, 0}, 23.999952, expr_ok},
        {"ingamma", {1, 2}, std::exp(-2), expr_ok},
        {"ingamma", {3, 4}, 26 * std::exp(-4), expr_ok},
        {"log", {0}, inf, expr_outside_domain},
        {"log10", {1000}, 3, expr_ok},
        {"max", {1, 3, 2}, 3, expr_ok},
        {"min", {}, inf, expr_wrong_count},
        {"mod", {7, -2}, 1, expr_ok},
        {"mod", {-7, 2}, -1, expr_ok},
        {"mod", {1, 0}, inf, expr_outside_domain},
        {"normaldens", {3, 3, 2}, 0.5 / std::sqrt(2 * std::acos(-1)), expr_ok},
        {"normaldist", {5, 3, 2}, 0.8413447, expr_ok},
        {"normaldist", {5, 3, 0}, inf, expr_outside_domain},
        {"normalinv", {0.5, 3, 2}, 3, expr_ok},
        {"normalinv", {1, 3, 2}, inf, expr_outside_domain},
        {"stdnormdist", {0}, 0.5, expr_ok},
        {"stdnormdist", {-1.96}, 0.0249979, expr_ok},
        {"stdnormdist", {100}, 1, expr_ok},
        {"stdnorminv", {0.975}, 1.9604, expr_ok},
        {"stdnorminv", {0.025}, -1.9604, expr_ok},
        {"sqrt", {-1}, inf, expr_outside_domain},
        {"irnd", {0.5}, -1, expr_ok},
        {"rand", {1}, inf, expr_wrong_count},
    };
    for (const auto& c : cases) {
        const double result = call(c.name, c.arguments);
        // Infinities are compared for equality because their difference is not a number.
        if (std::isinf(c.expected)) {
            EXPECT_EQ(result, c.expected) << c.name;
        } else {
            // Expected values follow the approximations, such as 23.999952 for gamma(5); the
            // fractiles are given to four decimals and get a wider margin.
            EXPECT_NEAR(result, c.expected, std::string_view(c.name) == "stdnorminv" ? 5e-4 : 2e-6) << c.name;
        }
        EXPECT_EQ(ExprStatus(), c.status) << c.name;
    }
    // Fixes the place of deg: an entry put before it in the table would break this.
    EXPECT_EQ(expr_constants()[2].name, "deg");
}

TEST(ExpressionFunctions, RandomNumbersRepeatAfterTheSameSeed) {
    // Seeds anew at each call, so both runs start from the same state.
    const auto sequence = [] {
        EXPECT_EQ(call("setseed", {4711}), 0);
        std::vector<double> numbers(20000);
        std::generate(numbers.begin(), numbers.end(), [] { return call("rand", {}); });
        return numbers;
    };
    const std::vector<double> first = sequence();
    EXPECT_EQ(first, sequence());
    double sum = 0;
    for (const double x : first) {
        ASSERT_TRUE(x >= 0 && x < 1);
        sum += x;
    }
    // The mean of 20000 even numbers strays by about 0.002, so 0.01 leaves ample room.
    EXPECT_NEAR(sum / 20000, 0.5, 0.01);
    std::vector<int> seen(4);
    // 3.9 counts as 3, so each of 1, 2 and 3 should come up about 333 times; at() throws for
    // anything larger.
    for (int i = 0; i < 1000; ++i) ++seen.at(static_cast<std::size_t>(call("irnd", {3.9})));
    EXPECT_EQ(seen[0], 0);
    EXPECT_GT(std::min({seen[1], seen[2], seen[3]}), 200);
    // Too large for an int, this must be held at the largest int and not end as -1.
    EXPECT_GE(call("irnd", {1e300}), 1);
}
