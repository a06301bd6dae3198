/*
 * Drives the picture window on a desktop in memory, where the tests type, click and read pixels.
 * The first test follows the model's picture from a window of its own into the picture window and
 * out again. The second checks what is left of a button's commands when the user breaks off
 * pointing at a place. Both go through PGSWAP, as the program does.
 */
#include "display/window.h"

#include "display/picking.h"
#include "display/plotfiles.h"
#include "display/testing.h"
#include "graphics/picwin/buttons.h"
#include "graphics/picwin/picwin.h"
#include "platform/memorydesktop.h"

#include <gtest/gtest.h>

using namespace quav;
using quav::testing::DisplayedPanel;

namespace {

constexpr Pixel black = {};

void display_models() {
    quav::testing::Arguments().text("BCMNAM", "ALL");
    DSPMAI(Picture::capacity_models);
}

bool swap_window(const char* command) {
    bool there = false;
    PGSWAP(command, there);
    return there;
}

/// Whether a part of the picture shows anything.
bool shows(const Image& picture, int left, int right, int top, int bottom) {
    for (int y = top; y < bottom; ++y)
        for (int x = left; x < right; ++x)
            if (picture.at(x, y) != black) return true;
    return false;
}

} // namespace

TEST(ModelInWindow, IsShownWhereverTheUserTurnsTheWindow) {
    MemoryDesktop& desk = use_memory_desktop();
    DisplayedPanel panel;
    panel.select({"PANELP1.1"});
    // A negative number stands for a device that is not open, as open_window leaves it.
    picture_devices().display = -device_type::screen;

    EXPECT_FALSE(swap_window("SET-PICT")); // nobody is there
    display_models();                      // in a window of its own
    ASSERT_EQ(desk.windows.size(), 1U);
    EXPECT_TRUE(shows(desk.windows.at(1).request.picture(), 100, 500, 100, 500));

    desk.type(1, "x"); // somebody is
    EXPECT_TRUE(swap_window("SET-PICT"));
    ASSERT_EQ(desk.windows.size(), 1U); // took the place of the other one
    // The first swap to the graph restores what the first swap to the panels saved; the second
    // round shows that the settings survive being saved and restored again.
    for (int i = 0; i < 2; ++i) {       // the second time in the open window
        swap_window("SWAP-TO-PICT");
        swap_window("SWAP-TO-GRAPH");
        display_models();
        EXPECT_TRUE(shows(desk.windows.at(2).request.picture(), 100, 600, 100, 600));
    }
    // Another selection is plotted: the user may point at it next, so the window shows it too.
    const Image before = desk.windows.at(2).request.picture();
    panel.select({"PANELS1.1"});
    plot_last_picture();
    const Image& after = desk.windows.at(2).request.picture();
    bool differs = false;
    for (int y = 100; y < 600; ++y)
        for (int x = 100; x < 600; ++x) differs = differs || after.at(x, y) != before.at(x, y);
    EXPECT_TRUE(differs);
    // Takes the messages so far, so that the loop sees those of SETDSP alone.
    panel.database.messages();
    for (const int device : {device_type::dummy, 95}) {
        quav::testing::Arguments().text("DISPLAY", "DEVICE").integer("DEVICE-NUMBER", device);
        SETDSP();
        EXPECT_EQ(panel.database.messages(), "     * Cannot reset display device in this mode\n");
    }
    // The panels' settings are in force when the window closes, so close_window has to bring back
    // the model's before it lets the window go.
    swap_window("SWAP-TO-PICT");
    EXPECT_FALSE(swap_window("CLOSE-PICT"));
    std::array<float, 4> letters{};
    DATCHR({}, 0, letters, 4);
    // 0.6 is the second size that draw_model gives to CSIZEL.
    EXPECT_EQ(letters[3], 0.6F); // not those of the panels
    EXPECT_TRUE(desk.windows.empty());
    display_models();
    EXPECT_TRUE(shows(desk.windows.at(3).request.picture(), 100, 500, 100, 500));
    desk.click(3, 300, 300);
    ::testing::internal::CaptureStdout();
    PCKPNT();
    EXPECT_EQ(::testing::internal::GetCapturedStdout(), "") << "errors of a window that is not there";
    float x = 0;
    int status = 0;
    XSGREA("XNDC", x, status);
    EXPECT_GT(x, 0);
    EXPECT_TRUE(swap_window("SET-PICT"));
    CLSPLO(); // the end of the run
    swap_window("CLOSE-PICT");
    EXPECT_TRUE(desk.windows.empty());
    use_memory_desktop();
}

TEST(ModelInWindow, EndsAButtonWhosePlaceIsBrokenOff) {
    MemoryDesktop& desk = use_memory_desktop();
    DisplayedPanel panel;
    panel.select({"PANELP1.1"});
    LRNBUT();
    // The first line waits for a point in the picture, and the second must wait until that is
    // done.
    const Text<80> lines[] = {"VIEW PAN", "DISPLAY MESH"};
    ADDCMD("TWO", lines, 2);
    desk.type(1, "x"); // somebody is there
    EXPECT_TRUE(swap_window("SET-PICT"));
    display_models();
    constexpr int unit = 5;
    SETDLG(unit);
    // Asks for a command as the program's prompt does: panels first, then the prompt, then the
    // answer, which may come from a button or from the keyboard.
    const auto next = [&] {
        swap_window("SWAP-TO-PICT");
        STALIN("#", " ", " ");
        std::string line;
        int answer = 0;
        PICCOM(unit, line, answer);
        return line;
    };
    for (const bool broken_off : {false, true}) {
        // One click on the button yields its first line; the second stays pending while PCKPNT
        // waits.
        desk.click(1, 880, 11);
        EXPECT_EQ(next(), "VIEW PAN");
        swap_window("SWAP-TO-GRAPH");
        if (broken_off)
            desk.type(1, "\x03");
        else
            desk.click(1, 300, 300);
        PCKPNT();
        // Typed in both rounds, but read only when the pending line has been dropped.
        desk.type(1, "typed\r");
        EXPECT_EQ(next(), broken_off ? "typed" : "DISPLAY MESH");
        // In the first round the typed line is still unread and would answer the next prompt.
        desk.script.clear();
        desk.input.clear();
    }
    swap_window("CLOSE-PICT");
    use_memory_desktop();
}
