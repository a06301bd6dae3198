#include "graphics/drivers/drivers.h"
#include "graphics/kernel/graphics.h"
#include "platform/memorydesktop.h"

#include <gtest/gtest.h>

#include <array>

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
        NITDEV(screen);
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
    EXPECT_EQ(picture().at(99, 50), black);
    EXPECT_EQ(picture().at(101, 50), black);
    EXPECT_EQ(picture().at(40, 199 - 40), red);
    EXPECT_EQ(picture().at(40, 40), black);
    EXPECT_EQ(picture().at(300, 100), black);

    desk->resize(1, {300, 401});
    desk->handle_events();
    EXPECT_EQ(picture().size(), (Size{300, 401}));
    EXPECT_EQ(picture().at(150, 401 - 200), white);
    EXPECT_EQ(picture().at(60, 400 - 60), red);
    std::array<float, 4> data{};
    DATDEV({}, 0, data, 4);
    EXPECT_FLOAT_EQ(data[1], 400.F / 299);
    EXPECT_FLOAT_EQ(data[3], 299 * 0.0254F / 96);

    desk->close(1); // puts it away until the next picture
    desk->handle_events();
    EXPECT_FALSE(request.shown);
    CLRDEV(screen, 0);
    EXPECT_TRUE(request.shown);
    EXPECT_EQ(picture().at(60, 400 - 60), black);
    RLSDEV(screen);
    EXPECT_TRUE(desk->windows.empty());
}

TEST_F(ScreenDevice, HasWindowsWithinAWindow) {
    DEVOPT(std::array{0, 2}, 2, {}, 0, {}, 0);
    NITDWI(2, 2, 1);
    RSZDWI(2, 100, 60, 1);
    MOVDWI(2, 20, 10, 1, 1); // from the lower left corner
    EXPECT_EQ(picture().at(20, 199 - 10), red);
    EXPECT_EQ(picture().at(119, 199 - 69), red);
    EXPECT_EQ(picture().at(120, 199 - 69), black);
    EXPECT_EQ(picture().at(119, 199 - 70), black);
    MOVDWI(2, 10, 10, 0, 2); // per cent, from the right
    EXPECT_EQ(picture().at(400 - 19 - 1, 199 - 19), red);
    EXPECT_EQ(picture().at(400 - 19, 199 - 19), black);
    VISDWI(2, 0);
    EXPECT_EQ(picture().at(400 - 19 - 1, 199 - 19), black);
}

TEST_F(ScreenDevice, GivesThePlaceThatWasClicked) {
    EXPECT_FALSE(has_locator()); // nobody is there
    NITDWI(2, 2, 1);
    RSZDWI(2, 101, 51, 1);
    MOVDWI(2, 200, 0, 1, 4);
    SELDWI(1);
    desk->click(1, 210, 10); // in the other window
    desk->type(1, "x");
    desk->click(1, 99, 149);
    EXPECT_TRUE(has_locator());
    float x = 0;
    float y = 0;
    EXPECT_TRUE(REQLOC(201, x, y));
    EXPECT_FLOAT_EQ(x, 99.F / 199);
    EXPECT_FLOAT_EQ(y, 50.F / 199);
    SELDWI(2);
    desk->click(1, 225, 25);
    EXPECT_TRUE(REQLOC(201, x, y));
    EXPECT_EQ(std::pair(x, y), std::pair(0.5F, 0.5F));
    desk->close(1);
    desk->click(1, 225, 25);
    EXPECT_FALSE(REQLOC(201, x, y)) << "nobody can point at a closed window";
    CLRDEV(screen, 0);
    EXPECT_TRUE(REQLOC(201, x, y));
    desk->type(1, "\x03");
    EXPECT_FALSE(REQLOC(201, x, y));
    EXPECT_FALSE(REQLOC(201, x, y)); // the user has left
}

TEST_F(ScreenDevice, DrawsABandWhileAButtonIsHeld) {
    ECHTOL(211, std::array{8}, 1, {}, 0); // a box
    const auto step = [this](UserInput::Kind kind, int x, int y) {
        desk->script.push_back([=, this] {
            EXPECT_EQ(picture().at(50, 60) == white, kind == UserInput::Kind::release);
            desk->input.add({.kind = kind, .window = 1, .x = x, .y = y, .value = 1});
        });
    };
    step(UserInput::Kind::press, 50, 20);
    step(UserInput::Kind::move, 150, 120);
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
    EXPECT_EQ(edges, (std::array{100, 499, 51, 250}));
    WRITOL(802, std::array{0, 0}, 2, {}, 0); // no window takes input
    EXPECT_EXIT(INWAIT(-1, std::array{211, -1}, event, 4, places, 4), ::testing::ExitedWithCode(1), "");
}
