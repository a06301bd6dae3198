/*
 * Checks the decimal forms of plain_real() and plotter_real() against exact texts, including
 * rounding, signs and a value that is not a number.
 */
#include "graphics/drivers/shared/numbers.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace quav;

TEST(PlotNumbers, AreWrittenShort) {
    struct Case {
        float value;
        int decimals;
        const char* plain;
    };
    // Half of the last decimal is added before cutting: 9.96 + 0.05 gives 10.01 and so "-10". The
    // last case gets the upper limit.
    for (const auto& [value, decimals, plain] : {Case{2.613F, 3, "2.613"},
                                                 {1.5F, 2, "1.5"},
                                                 {0.004F, 2, "0"},
                                                 {-0.004F, 2, "-0"},
                                                 {0.25F, 1, "0.3"},
                                                 {0.125F, 2, "0.12"}, // single precision
                                                 {-9.96F, 1, "-10"},
                                                 {1234567, 1, "1234567"},
                                                 {std::nanf(""), 1, "1000000000"}})
        EXPECT_EQ(plain_real(value, decimals), plain);
    // The first decimal is written even when zero; 0.0448 + 0.0005 gives 45 thousandths, hence
    // ".045".
    for (const auto& [value, plotter] :
         {std::pair{0.2F, ".2"}, {5.F, "5.0"}, {-90.F, "-90.0"}, {0.0448F, ".045"}, {1.05F, "1.05"}, {0.F, ".0"}})
        EXPECT_EQ(plotter_real(value), plotter);
}
