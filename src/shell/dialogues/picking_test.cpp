/*
 * Checks picking with a simple view in which the expected point can be worked out by hand.
 */
#include "shell/dialogues/picking.h"

#include "graphics/kernel/graphics.h"

#include <array>
#include <gtest/gtest.h>

using namespace quav;

TEST(PickedPoint, LiesInThePlaneBehindThePicture) {
    VELK();
    VPORT3(std::array{0.0F, 1.0F, 0.0F, 1.0F, 0.0F, 1.0F});
    WINDW3(std::array{0.0F, 10.0F, 0.0F, 10.0F, -5.0F, 5.0F});
    const auto pick = [](const std::array<float, 4>& plane) {
        std::array<float, 4> result{}; // the point and the status
        int status = 1;
        PCKELE(0.25F, 0.5F, plane, result[0], result[1], result[2], status);
        result[3] = static_cast<float>(status);
        return result;
    };
    // The window is 10 wide and high, so 0.25 and 0.5 give x 2.5 and y 5; the plane gives z 2.
    EXPECT_EQ(pick({0, 0, 1, 2}), (std::array{2.5F, 5.0F, 2.0F, 0.0F}));
    EXPECT_EQ(pick({1, 0, 0, 3}), (std::array{0.0F, 0.0F, 0.0F, -1.0F})); // seen from its edge
}
