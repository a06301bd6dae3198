/*
 * Opens and switches graphics devices against a desktop kept in memory, and checks the messages
 * that belong to given numbers. The fixture opens the screen before each of its tests, so one
 * device is already taken when they start, and releases it afterwards. REQDEV asks for a device,
 * INIDEV opens it, and IGDEV tells which one was asked for last. The message test uses no device
 * and reads its output back from a file.
 */
#include "graphics/picwin/deviceslots.h"

#include "graphics/drivers/drivers.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/picturemessages.h"
#include "platform/memorydesktop.h"
#include "platform/testing.h"
#include "services/output/messages.h"
#include "services/system/files.h"
#include "services/system/units.h"

#include <gtest/gtest.h>

using namespace quav;

namespace {

constexpr int null_device = 1;

class DeviceSlots : public ::testing::Test {
protected:
    void SetUp() override {
        VELK();
        // The memory desktop has to be in use before INIDEV, which opens the window in it.
        desk = &use_memory_desktop();
        enter_drivers();
        place_screen({10, 60, 20, 70});
        INIDEV();
    }
    void TearDown() override { RLSSCR(); }

    MemoryDesktop* desk;
};

} // namespace

TEST_F(DeviceSlots, OpenADeviceOnceAndComeBackToIt) {
    EXPECT_EQ(IGDEV(), screen_device);
    EXPECT_EQ(desk->windows.size(), 1U);
    std::array<float, 4> of_screen{};
    DEVREA(of_screen);
    REQDEV(picture_buffer_device);
    INIDEV();
    EXPECT_EQ(IGDEV(), picture_buffer_device);
    std::array<float, 4> of_buffer{};
    DEVREA(of_buffer);
    EXPECT_FLOAT_EQ(character_ratio(), of_buffer[3] / of_screen[3]);

    // Left, right, bottom and top in percent of 1023 pixels: 65 - 5 = 60 gives a size of 613, 90 -
    // 10 = 80 gives 818, and the left edge lies at 51.
    place_screen({5, 65, 10, 90});
    REQDEV(screen_device);
    INIDEV();
    EXPECT_EQ(character_ratio(), 1);
    // ASSERT ends the test here if there is no window, since the next line dereferences begin().
    ASSERT_EQ(desk->windows.size(), 1U);
    const WindowRequest& window = desk->windows.begin()->second.request;
    EXPECT_EQ(window.size, (Size{60 * 1023 / 100, 80 * 1023 / 100}));
    EXPECT_EQ(window.left, 5 * 1023 / 100);
    RLSSCR();
    EXPECT_TRUE(desk->windows.empty());
    INIDEV();
    EXPECT_EQ(desk->windows.size(), 1U);
}

TEST_F(DeviceSlots, RefuseWhatThereIsNoPlaceFor) {
    // With the screen from SetUp this makes three open devices, so one of the 4 places is left.
    for (const int device : {picture_buffer_device, null_device}) {
        REQDEV(device);
        INIDEV();
    }
    REQDEV(90); // never opened
    REQDEV(8);  // takes its place
    EXPECT_EQ(IGDEV(), 8);
    REQDEV(null_device);
    EXPECT_EQ(IGDEV(), null_device);
    REQDEV(null_device + 100);
    EXPECT_EQ(IGDEV(), null_device + 100);
}

TEST(PictureMessages, AreQueuedByTheirNumbers) {
    const quav::testing::TemporaryFolder folder;
    int iostat = 0;
    constexpr int unit = 40;
    FILOPN(unit, "", "messages", ".txt", "NEW", "FORMATTED", iostat);
    MESSAG(unit, 5, 2);
    MSGLOG(0, 0);
    for (const int number : {-1008, -1012, -2010, -3007, -3006}) PICMSG(number);
    MSGUSE(0);
    close_unit(unit);
    EXPECT_EQ(quav::testing::content("messages.txt"), "       MAXIMUM NUMBER OF ACTIVE DEVICES IS 4.\n"
                                                      "       RESTART PROGRAM RUN IF NEW DEVICE IS NECESSARY\n"
                                                      "       WRONG COLOUR INDICATOR:  $$$\n"
                                                      "       NOT CALLED SYMSTR OR SYMSIZ\n");
    // PICMSG ends the run for these numbers, so each call is made in a child process and the test
    // goes on.
    for (const int unknown : {0, 5, -1000, -1014, -2014, -3010, -4001})
        EXPECT_EXIT(PICMSG(unknown), ::testing::ExitedWithCode(1), "ROUTINE: PICMSG") << unknown;
}
