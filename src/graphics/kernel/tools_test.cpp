/*
 * Checks the input routines against Recorder, a device that hands out prepared places and logs
 * each request it gets. The fixture opens it afresh and empties the log, so each test compares
 * exactly the requests it caused.
 */
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/testing.h"

#include <gtest/gtest.h>

#include <array>

using namespace quav;
using quav::testing::Recorder;
using Log = std::vector<std::string>;

namespace {

class Tools : public ::testing::Test {
protected:
    void SetUp() override {
        VELK();
        Recorder::enter();
        Recorder::locator = true;
        NITDEV(Recorder::type);
        // Throws away what opening the device has logged.
        Recorder::take();
    }
    void TearDown() override {
        // These members are static and would otherwise carry over into other tests.
        Recorder::locator = false;
        Recorder::places.clear();
    }
};

} // namespace

TEST_F(Tools, GiveThePlaceThatTheUserPointsAt) {
    EXPECT_TRUE(has_locator());
    Recorder::places = {{0.25F, 0.5F, 0}};
    float x = 0;
    float y = 0;
    int window = -1;
    READWI(window);
    EXPECT_EQ(window, 0); // nothing read yet
    EXPECT_TRUE(REQLOC(201, x, y));
    EXPECT_EQ(std::pair(x, y), std::pair(0.25F, 0.5F));
    READWI(window);
    EXPECT_EQ(window, 3);
    // The only place has been used up, so this wait ends without a read and leaves x and y alone.
    EXPECT_FALSE(REQLOC(201, x, y)); // broken off
    EXPECT_EQ(std::pair(x, y), std::pair(0.25F, 0.5F));
    EXPECT_EQ(Recorder::take(), (Log{"wait 201", "read tool 201", "wait 201"}));

    Recorder::places = {{0.75F, 0.1F, 0}};
    int tool = 211;
    SMPLOC(tool, x, y);
    EXPECT_EQ(std::pair(x, y), std::pair(0.75F, 0.1F));
    ECHTOL(901, std::array{3, 1}, 2, {}, 0);
    INPDWI(5, 1);
    EXPECT_EQ(Recorder::take(), (Log{"tool 211 -2 0", "read tool 211", "tool 901 3 1 0", "tool 802 5 1 0"}));

    NITDEV(1);
    EXPECT_FALSE(has_locator());
}

TEST_F(Tools, AreFoundOnTheDeviceThatOwnsThem) {
    NITDEV(1); // now current
    Recorder::places = {{0.1F, 0.2F, 0}};
    std::array<int, 2> integers{};
    std::array<float, 2> reals{};
    // The device number goes above the tool number, so the tool is found although another device
    // is current.
    const int elsewhere = 201 + 1024 * Recorder::type;
    EXPECT_EQ(INWAIT(-1, std::array{elsewhere, 401, -1}, integers, 2, reals, 2), 1);
    EXPECT_EQ(integers, (std::array{21, 22}));
    EXPECT_EQ(reals, (std::array{0.1F, 0.2F}));
    EXPECT_FALSE(has_locator()); // the null device is current again
    EXPECT_EQ(INWAIT(-1, std::array{elsewhere, -1}, integers, 2, reals, 2), 0);
    // The log joins the tool numbers without a gap: 201401 is 201 and 401, with the device part
    // already removed.
    EXPECT_EQ(Recorder::take(), (Log{"wait 201401", "read tool 201", "wait 201"}));
}

TEST_F(Tools, StopTheRunWhenNothingCanCome) {
    std::array<int, 1> none{};
    // The exit happens in a child process, so the test itself goes on.
    EXPECT_EXIT(INWAIT(-1, std::array{-1}, none, 0, {}, 0), ::testing::ExitedWithCode(1), "");
    float x = 0;
    float y = 0;
    EXPECT_EXIT(REQLOC(150, x, y), ::testing::ExitedWithCode(1), "");
}
