/*
 * Calls the drivers directly, without the kernel's drawing functions. The pen plots and SVG
 * documents go to hp2xx and rsvg-convert, which must be installed, and their results are compared
 * with the triangle that plot draws. The last test writes to /dev/full, where every write fails
 * for lack of space, and counts how often a device reports it.
 */
#include "graphics/drivers/drivers.h"
#include "graphics/kernel/device.h"
#include "platform/testing.h"
#include "services/output/messages.h"
#include "services/system/files.h"
#include "services/system/lowfiles.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <set>
#include <sstream>

// What all plot formats have in common; and other programs open the plots and see what was drawn.

using namespace quav;
using quav::testing::content;

namespace {

// The code must be in the table. Entering the drivers again adds only codes that are not there
// yet, so every test can call this.
const Driver& driver_of(int code) {
    enter_drivers();
    return *std::find_if(drivers().begin(), drivers().end(), [&](auto& d) { return d.code == code; });
}

/// Draws a triangle, a quarter of the paper's shorter side wide and an eighth high, or nothing.
void plot(int code, const char* file, bool empty = false) {
    OpenOptions options;
    options.integers[0] = FDOPEN(file, 20);
    options.integers[2] = code == 93 ? 0 : 1;
    const auto device = driver_of(code).open(options);
    device->begin_picture(1);
    if (!empty) {
        device->move({0, 0});
        for (const Point& corner : {Point{0.25F, 0}, Point{0.25F, 0.125F}, Point{0, 0}}) device->draw(corner);
    }
    device->end_picture();
    // finish may still write, so the file is closed after it.
    device->finish();
    FDCLOS(options.integers[0]);
}

} // namespace

TEST(OtherPrograms, DrawPenPlots) {
    quav::testing::TemporaryFolder folder;
    // The second number is the paper's shorter side in units of 0.025 mm. For 80 that is 271.75
    // mm, so the triangle is 68 mm wide and 34 high; for 93 it is 49 and 24.
    for (const auto& [code, side] : {std::pair(80, 10870), {93, 7800}}) {
        plot(code, "plot");
        ASSERT_EQ(std::system("hp2xx -q -t -m eps -f plot.eps -c 11111111 plot 2> messages"), 0) << content("messages");
        std::istringstream lines(content("plot.eps"));
        std::set<std::pair<int, int>> corners; // in mm
        for (std::string line; std::getline(lines, line);) {
            std::istringstream words(line);
            double x = 0;
            double y = 0;
            std::string instruction;
            // Only lines that begin with two numbers and M or D count; anything else ends the loop
            // for its line.
            while (words >> x >> y >> instruction && (instruction == "M" || instruction == "D"))
                corners.emplace(std::lround(x), std::lround(y));
        }
        const int width = static_cast<int>(std::lround(side * 0.025 / 4));
        const int height = static_cast<int>(std::lround(side * 0.025 / 8));
        // The set drops repeated points, so the closing stroke adds none, while a stroke to
        // anywhere else would show as another corner.
        EXPECT_EQ(corners, (std::set<std::pair<int, int>>{{0, 0}, {width, 0}, {width, height}})) << code;
    }
}

TEST(OtherPrograms, DrawSvgDocuments) {
    quav::testing::TemporaryFolder folder;
    for (const bool empty : {true, false}) {
        // Both plots have the same file name, one after the other; only the pictures made from
        // them are kept apart.
        plot(95, "plot.svg", empty);
        const std::string command =
            std::string("rsvg-convert -o ") + (empty ? "empty" : "drawn") + " plot.svg 2> messages";
        ASSERT_EQ(std::system(command.c_str()), 0) << content("messages");
    }
    EXPECT_FALSE(content("drawn").empty());
    EXPECT_NE(content("drawn"), content("empty"));
}

TEST(PlotFormats, TellOnceThatTheDiskIsFull) {
    constexpr int unit = 21;
    MESSAG(6, 5, 2);
    for (const int code : {13, 80, 93, 90, 235, 335, 435, 95, 8}) {
        const Driver& driver = driver_of(code);
        OpenOptions options;
        // 235, 335 and 435 share one open function and get the variants 2, 3 and 4.
        options.variant = code / 100;
        options.integers[2] = driver.type() == 80 ? 1 : 0;
        options.texts[0] = "/dev/full"; // the command file's
        int status = 0;
        // A driver with a form gets a numbered unit, the others what FDOPEN returns. The closing
        // below has to make the same choice.
        if (driver.form.empty())
            options.integers[0] = FDOPEN("/dev/full", 9);
        else
            FILOPN(options.integers[0] = unit, "", "/dev/full", "", "NEW", driver.form, status);
        const auto device = driver.open(options);
        // The failure may show at any of five looks: after opening, after each picture or after
        // finish. The sum must be 1, so that it is neither missed nor repeated.
        int told = device->status() == 352 ? 1 : 0;
        for (int picture = 1; picture <= 3; ++picture) {
            device->begin_picture(picture);
            device->move({0, 0});
            // x goes to and fro, so that no two successive points coincide. The many points make
            // output flow before finish: in the command file 4999 draws take 14997 words, more
            // than 53 records.
            for (int i = 1; i < 5000; ++i) device->draw({static_cast<float>(i % 2), 0.5F});
            device->end_picture();
            if (device->status() == 352) ++told;
        }
        device->finish();
        if (device->status() == 352) ++told;
        EXPECT_EQ(told, 1) << code;
        driver.form.empty() ? void(FDCLOS(options.integers[0])) : FILCLS(unit, status);
    }
}
