/*
 * Checks plots by letting hp2xx and rsvg-convert read them, so both programs must be installed. A
 * helper finds a driver by its code, draws one triangle through the device interface and closes
 * the file before the other program opens it.
 */
#include "graphics/drivers/drivers.h"
#include "graphics/kernel/device.h"
#include "platform/testing.h"
#include "services/system/lowfiles.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <set>
#include <sstream>

// Other programs open the plots and see what was drawn.

using namespace quav;
using quav::testing::content;

namespace {

/// Draws a triangle, a quarter of the paper's shorter side wide and an eighth high, or nothing.
void plot(int code, const char* file, bool empty = false) {
    enter_drivers();
    const auto driver = std::find_if(drivers().begin(), drivers().end(), [&](auto& d) { return d.code == code; });
    OpenOptions options;
    options.integers[0] = FDOPEN(file, 20);
    options.integers[2] = code == 93 ? 0 : 1;
    const auto device = driver->open(options);
    device->begin_picture(1);
    if (!empty) {
        device->move({0, 0});
        for (const Point& corner : {Point{0.25F, 0}, Point{0.25F, 0.125F}, Point{0, 0}}) device->draw(corner);
    }
    device->end_picture();
    device->finish();
    FDCLOS(options.integers[0]);
}

} // namespace

TEST(OtherPrograms, DrawPenPlots) {
    quav::testing::TemporaryFolder folder;
    // The second number is the paper's shorter side in plotter units of 0.025 mm.
    for (const auto& [code, side] : {std::pair(80, 10870), {93, 7800}}) {
        plot(code, "plot");
        ASSERT_EQ(std::system("hp2xx -q -t -m eps -f plot.eps -c 11111111 plot 2> messages"), 0) << content("messages");
        std::istringstream lines(content("plot.eps"));
        // A set, because the triangle returns to its first corner and only the places matter, not
        // their order.
        std::set<std::pair<int, int>> corners; // in mm
        for (std::string line; std::getline(lines, line);) {
            std::istringstream words(line);
            double x = 0;
            double y = 0;
            std::string instruction;
            // Reads groups of x, y and M or D; any other line ends the loop without adding a
            // corner.
            while (words >> x >> y >> instruction && (instruction == "M" || instruction == "D"))
                corners.emplace(std::lround(x), std::lround(y));
        }
        // For 10870 units this is 271.75 / 4, rounded to 68 mm, and the height 34 mm; for 7800
        // units they are 49 and 24.
        const int width = static_cast<int>(std::lround(side * 0.025 / 4));
        const int height = static_cast<int>(std::lround(side * 0.025 / 8));
        EXPECT_EQ(corners, (std::set<std::pair<int, int>>{{0, 0}, {width, 0}, {width, height}})) << code;
    }
}

TEST(OtherPrograms, DrawSvgDocuments) {
    quav::testing::TemporaryFolder folder;
    for (const bool empty : {true, false}) {
        plot(95, "plot.svg", empty);
        const std::string command =
            std::string("rsvg-convert -o ") + (empty ? "empty" : "drawn") + " plot.svg 2> messages";
        ASSERT_EQ(std::system(command.c_str()), 0) << content("messages");
    }
    EXPECT_FALSE(content("drawn").empty());
    // A valid but blank image would pass the checks before; differing from the empty plot shows
    // that the triangle is visible.
    EXPECT_NE(content("drawn"), content("empty"));
}
