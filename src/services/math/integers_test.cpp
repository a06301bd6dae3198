/*
 * Pins the conversion of reals to integers at its edges: halves, both ends of the int range,
 * infinities, NaN and values too far from a whole number.
 */
#include "services/math/integers.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace quav;

TEST(Integers, FromRealsThatAnybodyWrote) {
    EXPECT_EQ(nearest_integer(2.5), 3);
    EXPECT_EQ(nearest_integer(-2.5), -3);
    // Adding 0.5 and cutting off would give 1, because that sum rounds to 1.0.
    EXPECT_EQ(nearest_integer(0.49999999999999994), 0);
    EXPECT_EQ(nearest_integer(-2147483648.4), -2147483647 - 1);
    EXPECT_EQ(truncated_integer(-2.9), -2);
    EXPECT_EQ(truncated_integer(2147483647.9), 2147483647);
    EXPECT_EQ(truncated_integer(-2147483648.0), -2147483647 - 1);
    for (const double wrong : {2147483647.5, 1e30, -1e30, double(INFINITY), std::nan("")})
        EXPECT_EQ(nearest_integer(wrong), std::nullopt) << wrong;
    EXPECT_EQ(stored_integer(2.9999), 3);
    for (const double wrong : {1.5078125, -7.02, 1e30, std::nan("")})
        EXPECT_EQ(stored_integer(wrong), std::nullopt) << wrong;
}
