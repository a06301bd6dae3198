/*
 * Drives the screen device through the calls of the library, against a desktop kept in memory, and
 * looks at the pixels, windows and events that result. The fixture opens a window of 400 by 200
 * pixels, so one unit of NDC is 199 pixels. NDC count from the lower edge and picture rows from
 * the upper one, which is why many rows are written as 199 less a height. Input is given to the
 * desktop first, and the call that waits for it comes after.
 */
#include "graphics/drivers/drivers.h"
#include "graphics/drivers/screen/screen.h"
#include "graphics/kernel/graphics.h"
#include "platform/memorydesktop.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <set>
#include <vector>

using namespace quav;

namespace {

constexpr int screen = 72;
constexpr Pixel black = {0, 0, 0};
constexpr Pixel white = {255, 255, 255};
constexpr Pixel red = {255, 0, 0};

class ScreenDevice : public ::testing::Test {
protected:
    void SetUp() override {
        VELK();
        desk = &use_memory_desktop();
        enter_drivers();
        // 400 by 200 pixels with the lower left corner at (100, 50)
        DEVOPT(std::array{0, 0, 100, 500, 50, 250, 1}, 7, {}, 0, std::array{Text<9>("PLATES")}, 1);
        // The options above are those that window 1 opens with, so they must be set first. Their
        // seventh integer is 1, which makes the edges pixels: 500 - 100 by 250 - 50.
        NITDEV(screen);
        // Window and viewport are both the unit square, so coordinates in the tests are NDC as
        // they stand.
        WINDW(std::array{0.F, 1.F, 0.F, 1.F});
        VPORT(std::array{0.F, 1.F, 0.F, 1.F});
    }
    void TearDown() override { VELK(); }

    /// Two lines and a red square in NDC, which is the square at the window's left.
    static void draw_picture() {
        BGNPIC(1);
        LINE(0.5F, 0, 0);
        LINE(0.5F, 1, 1);
        COTIND(2);
        POLY(std::array{0.1F, 0.3F, 0.3F, 0.1F}, std::array{0.1F, 0.1F, 0.3F, 0.3F}, 4, 1);
        ENDPIC();
    }
    // Calls the function that open_window gave to the desktop, so windows lying inside are already
    // painted in. The number is the desktop's, not that of a device window.
    const Image& picture(int window = 1) const { return desk->windows.at(window).request.picture(); }

    MemoryDesktop* desk;
};

} // namespace

TEST_F(ScreenDevice, ShowsPicturesInAWindowAndDrawsThemAgain) {
    const WindowRequest& request = desk->windows.at(1).request;
    EXPECT_EQ(request.title, "PLATES");
    EXPECT_EQ(request.size, (Size{400, 200}));
    EXPECT_EQ(std::pair(request.left, request.top), std::pair(100, 1023 - 250));
    draw_picture();
    // The unit is 199 pixels; rows count from the top.
    EXPECT_EQ(picture().at(100, 50), white);
    // 0.5 * 199 is 99.5, which rounds to column 100; the black neighbours show that the line is
    // one pixel wide.
    EXPECT_EQ(picture().at(99, 50), black);
    EXPECT_EQ(picture().at(101, 50), black);
    // 40 / 199 is about 0.2, the middle of the square, which reaches from 0.1 to 0.3.
    EXPECT_EQ(picture().at(40, 199 - 40), red);
    EXPECT_EQ(picture().at(40, 40), black);
    EXPECT_EQ(picture().at(300, 100), black);

    // A new size starts with an empty picture, so the line and the square can be there only if
    // they were drawn again. The unit is now 299 pixels, which puts the line at column 150.
    desk->resize(1, {300, 401});
    desk->handle_events();
    EXPECT_EQ(picture().size(), (Size{300, 401}));
    EXPECT_EQ(picture().at(150, 401 - 200), white);
    EXPECT_EQ(picture().at(60, 400 - 60), red);
    std::array<float, 4> data{};
    DATDEV({}, 0, data, 4);
    EXPECT_FLOAT_EQ(data[1], 400.F / 299);
    // The smaller side in metres: 299 pixels at 96 to the inch.
    EXPECT_FLOAT_EQ(data[3], 299 * 0.0254F / 96);

    desk->close(1); // puts it away until the next picture
    desk->handle_events();
    EXPECT_FALSE(request.shown);
    CLRDEV(screen, 0);
    EXPECT_TRUE(request.shown);
    // Clearing does both: it brings the window back and leaves nothing of the old picture.
    EXPECT_EQ(picture().at(60, 400 - 60), black);
    RLSDEV(screen);
    EXPECT_TRUE(desk->windows.empty());
}

TEST_F(ScreenDevice, HasWindowsWithinAWindow) {
    // The second integer is the background, so the inner window is red all over and its edges can
    // be found without drawing.
    DEVOPT(std::array{0, 2}, 2, {}, 0, {}, 0);
    NITDWI(2, 2, 1);
    RSZDWI(2, 100, 60, 1);
    MOVDWI(2, 20, 10, 1, 1); // from the lower left corner
    // The window covers columns 20 to 119 and rows 130 to 189; the four places lie just inside and
    // just outside its corners.
    EXPECT_EQ(picture().at(20, 199 - 10), red);
    EXPECT_EQ(picture().at(119, 199 - 69), red);
    EXPECT_EQ(picture().at(120, 199 - 69), black);
    EXPECT_EQ(picture().at(119, 199 - 70), black);
    MOVDWI(2, 10, 10, 0, 2); // per cent, from the right
    // 10 per cent of 199 is 19 in whole pixels, so the last column is 400 - 19 - 1 = 380 and the
    // last row 180.
    EXPECT_EQ(picture().at(400 - 19 - 1, 199 - 19), red);
    EXPECT_EQ(picture().at(400 - 19, 199 - 19), black);
    VISDWI(2, 0);
    EXPECT_EQ(picture().at(400 - 19 - 1, 199 - 19), black);
}

TEST_F(ScreenDevice, DrawsNoArcs) {
    // A second device beside that of the fixture, so its window is number 2 of the desktop.
    const auto device = open_screen({});
    device->begin_picture(1);
    device->move({0.1F, 0.5F});
    device->arc({0.5F, 0.5F}, {0.9F, 0.5F}, 0);
    // Starts where the arc ended, at 0.9, and goes up by 0.4 of the side. The arc leaves no pixels
    // but still moves the pen.
    device->draw({0.9F, 0.9F});
    device->end_picture();
    const Image& drawn = picture(2);
    const int side = std::min(drawn.size().width, drawn.size().height) - 1;
    int above_left = 0;
    int at_end = 0;
    for (int y = 0; y < drawn.size().height; ++y)
        for (int x = 0; x < drawn.size().width; ++x)
            if (drawn.at(x, y) == white) ++(x < side * 8 / 10 ? above_left : at_end);
    EXPECT_EQ(above_left, 0);
    EXPECT_NEAR(at_end, 0.4 * side, 2);
}

TEST_F(ScreenDevice, HasLettersOfItsOwn) {
    SOFCHA(0);
    CSIZES(0.2F, 0.4F);
    std::set<std::vector<int>> looks; // how much ink there is in each column
    for (int face = 0; face < 16; ++face) {
        CLRDEV(screen, 0);
        BGNPIC(1);
        CFONT(face);
        LINE(0.1F, 0.3F, 0);
        CHARC("nI");
        ENDPIC();
        // The red parts are added up by column; two faces count as the same only when all 400 sums
        // agree.
        std::vector<int> ink(400);
        for (int y = 0; y < 200; ++y)
            for (int x = 0; x < 400; ++x) ink[static_cast<std::size_t>(x)] += picture().at(x, y).red;
        looks.insert(ink);
    }
    EXPECT_EQ(looks.size(), 12U); // two of four are the same, with serifs
}

TEST_F(ScreenDevice, GivesThePlaceThatWasClicked) {
    EXPECT_FALSE(has_locator()); // nobody is there
    NITDWI(2, 2, 1);
    RSZDWI(2, 101, 51, 1);
    MOVDWI(2, 200, 0, 1, 4);
    // Opening window 2 made it the current one, so window 1 has to be selected again.
    SELDWI(1);
    desk->click(1, 210, 10); // in the other window
    desk->type(1, "x");
    desk->click(1, 99, 149);
    EXPECT_TRUE(has_locator());
    float x = 0;
    float y = 0;
    EXPECT_TRUE(REQLOC(201, x, y));
    EXPECT_FLOAT_EQ(x, 99.F / 199);
    // Row 149 lies 199 - 149 = 50 pixels above the lowest row.
    EXPECT_FLOAT_EQ(y, 50.F / 199);
    SELDWI(2);
    desk->click(1, 225, 25);
    EXPECT_TRUE(REQLOC(201, x, y));
    // The place is relative to window 2, whose corner is at (200, 0) and whose unit is 50 pixels:
    // 25 / 50 both ways.
    EXPECT_EQ(std::pair(x, y), std::pair(0.5F, 0.5F));
    desk->close(1);
    desk->click(1, 225, 25);
    EXPECT_FALSE(REQLOC(201, x, y)) << "nobody can point at a closed window";
    CLRDEV(screen, 0);
    // No further click is given; it is enough that the window is shown again.
    EXPECT_TRUE(REQLOC(201, x, y));
    desk->type(1, "\x03");
    EXPECT_FALSE(REQLOC(201, x, y));
    EXPECT_FALSE(REQLOC(201, x, y)); // the user has left
}

TEST_F(ScreenDevice, PicksAtAFixedPlace) {
    int buffer = 0;
    ALOBUF(500, 500, 10, buffer);
    RETAIN(1);
    BGNPIC(7);
    BGNNAM(3);
    LINE(0.5F, 0, 0);
    LINE(0.5F, 1, 1);
    ENDNAM();
    ENDPIC();
    const auto hits = [] {
        std::array<int, 4> names{};
        int tool = 3;
        int count = 0;
        SMPHIT(tool, 4, names, count);
        // A count below 0 gives an empty list instead of a range that ends before it begins.
        return std::vector<int>(names.begin(), names.begin() + std::max(count, 0));
    };
    EXPECT_EQ(hits(), std::vector<int>()); // the pointer is in no window
    const auto fix = [](std::vector<int> setting, float x) {
        ECHTOL(3, setting, static_cast<int>(setting.size()), std::array{x, 0.5F}, 2);
    };
    fix({31, 1, 1}, 0.5F);
    // The line at 0.5 goes through the fixed place, and the hit names picture 7 and then name 3.
    // At 0.7 there is nothing to hit.
    EXPECT_EQ(hits(), (std::vector{7, 3}));
    fix({31, 1, 1}, 0.7F);
    EXPECT_EQ(hits(), std::vector<int>());
    fix({31, 1, 0}, 0.5F);
    // With a third value of 0 the place is no longer fixed, and picking goes back to the pointer,
    // which is in no window. The short setting {31, 0} further down does the same.
    EXPECT_EQ(hits(), std::vector<int>());
    fix({31, 1, 1}, 0.5F);
    fix({31, 0}, 0.5F);
    EXPECT_EQ(hits(), std::vector<int>());
}

TEST_F(ScreenDevice, TellsOfWindowsThatItDoesNotHave) {
    // 100 and 105 are the first digits of the statuses 1001 and 1051 that Screen::window sets for
    // a window that is not open and for a number out of range.
    for (const auto& [window, error] : {std::pair(1, ""), {2, "100"}, {31, "105"}, {-1, "105"}}) {
        ::testing::internal::CaptureStdout();
        ECHTOL(901, std::array{window, 1}, 2, {}, 0); // its cursor
        ECHTOL(901, std::array{window}, 1, {}, 0);    // says nothing
        const std::string report = ::testing::internal::GetCapturedStdout();
        EXPECT_EQ(report.empty(), *error == 0) << report;
        EXPECT_NE(report.find(error), report.npos) << report;
    }
}

TEST_F(ScreenDevice, DrawsABandWhileAButtonIsHeld) {
    ECHTOL(211, std::array{8}, 1, {}, 0); // a box
    const auto step = [this](UserInput::Kind kind, int x, int y) {
        desk->script.push_back([=, this] {
            // Looks at what the step before has left. Only after the move does the left side of
            // the box, column 50 from row 20 to 120, pass through row 60 and turn it from black to
            // white.
            EXPECT_EQ(picture().at(50, 60) == white, kind == UserInput::Kind::release);
            desk->input.add({.kind = kind, .window = 1, .x = x, .y = y, .value = 1});
        });
    };
    step(UserInput::Kind::press, 50, 20);
    step(UserInput::Kind::move, 150, 120);
    // Far below the window; the place is held at the lowest row, so its height comes out as 0.
    step(UserInput::Kind::release, 149, 1000);
    std::array<int, 4> event{};
    std::array<float, 4> places{};
    EXPECT_EQ(INWAIT(-1, std::array{211, -1}, event, 4, places, 4), 1);
    EXPECT_EQ(event, (std::array{1, 1, 0, 0}));
    EXPECT_EQ(places, (std::array{149.F / 199, 0.F, 50.F / 199, 179.F / 199}));
    EXPECT_EQ(picture().at(50, 60), black);

    std::array<int, 4> edges{};
    WRITOL(801, std::array{1}, 1, {}, 0);
    REATOL(812, edges, 4, {}, 0);
    // The edges are pixels that belong to the window: the right one is 100 + 400 - 1, and the
    // lower one is 51 because 200 rows end at 250.
    EXPECT_EQ(edges, (std::array{100, 499, 51, 250}));
    WRITOL(802, std::array{0, 0}, 2, {}, 0); // no window takes input
    // With no window to take input the wait ends the program with code 1. The check runs it in a
    // child process, so the test itself goes on.
    EXPECT_EXIT(INWAIT(-1, std::array{211, -1}, event, 4, places, 4), ::testing::ExitedWithCode(1), "");
}
