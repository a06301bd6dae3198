/*
 * Checks the exact characters that the driver writes for small drawings. The fixture opens a plot
 * in a temporary folder, runs a drawing and cuts the file into the job's begin, the drawing and
 * the end by its length before and after. Coordinates in the tests are plotter units, so steps and
 * positions in the expected strings can be worked out by hand. One test asks for the paper's data
 * instead and uses the device directly.
 */
#include "graphics/drivers/hpgl2/hpgl2.h"

#include "platform/testing.h"
#include "services/system/lowfiles.h"

#include <gtest/gtest.h>

#include <functional>

using namespace quav;
using quav::testing::content;

namespace {

// Values of the open option for colours, the fifth.
constexpr int greys = 0;
constexpr int colours = 1;
constexpr int pens = 2;

// The file, start and end kept here belong to the latest call of draw, so they must be checked
// before the next one.
class Hpgl2Plots : public ::testing::Test {
protected:
    /// What is drawn in plotter units on A4, without the job's begin and end.
    std::string draw(const std::function<void(Device&)>& drawing, int colour_mode = greys, bool framed = false) {
        OpenOptions options;
        options.integers[0] = FDOPEN("plot", 4);
        // The option leaves the PCL job out, hence the reversed values.
        options.integers[2] = framed ? 0 : 1;
        options.integers[4] = colour_mode;
        Hpgl2 device(options);
        // As wide as the shorter side of A4, 7800 units, so that one unit of the window is one of
        // the plotter.
        constexpr Axis side = {7800, 3900};
        device.set_window({side, side, side});
        device.begin_picture(1);
        // The length can be read at this point because the constructor has flushed the job's
        // beginning; end_picture does the same for the drawing.
        const std::size_t begun = content("plot").size();
        drawing(device);
        device.end_picture();
        const std::size_t drawn = content("plot").size();
        device.finish();
        EXPECT_EQ(FDCLOS(options.integers[0]), 0);
        file = content("plot");
        start = file.substr(0, begun);
        end = file.substr(drawn);
        return file.substr(begun, drawn - begun);
    }
    // Needs at least one point, which becomes the move.
    static void polyline(Device& d, std::initializer_list<Point> points) {
        d.move(*points.begin());
        for (auto p = points.begin() + 1; p != points.end(); ++p) d.draw(*p);
    }
    quav::testing::TemporaryFolder folder;
    std::string file, start, end;
};

} // namespace

TEST_F(Hpgl2Plots, BeginAndEndAsJobs) {
    const auto nothing = [](Device&) {};
    draw(nothing, colours, true);
    // The frame is 7941 + 180 by 5530 + 180. Eight first colours follow, each as an instruction of
    // its own.
    EXPECT_EQ(start, "\x1B"
                     "E\x1B&l26a1o1h0E\x1B*p0x0Y\x1B*c8121x5710y0T\x1B%0BINNP256TR0AC;DT\aPC0,255,255,255PC1,0,0,0"
                     "PC2,255,0,0PC3,0,255,0PC4,0,0,255PC5,0,255,255PC6,255,0,255PC7,255,255,0");
    EXPECT_EQ(end, "\x1B%0A\x1B"
                   "E\r\n");
    // Greys have no PC instructions, since their table stays in the driver. With nothing drawn,
    // the way back to the origin is still an absolute position.
    draw(nothing);
    EXPECT_EQ(start, "INTR0AC;DT\a");
    EXPECT_EQ(end, "PA0,0;SPPG;\r\n");
    draw(nothing, pens);
    EXPECT_EQ(start, "INNP8;DT\a");
    // A new page within a PCL job leaves HP-GL/2, feeds the page and enters it again.
    EXPECT_EQ(draw([](Device& d) { d.clear(0); }, greys, true), "\x1B%0A\f\x1B%0B\r\n");
}

TEST_F(Hpgl2Plots, TellTheirPaper) {
    // Turning swaps the sides but not the metres. In the last row the given size wins over paper
    // 3, with 40 * 100 - 600 = 3400 and 3400 / 40000 = 0.085.
    const struct {
        int paper, width, height, turned;
        float x, y, metres;
    } papers[] = {{0, 0, 0, 0, 11200, 7800, 0.195F},
                  {3, 0, 0, 0, 16000, 11200, 0.28F},
                  {3, 0, 0, 1, 11200, 16000, 0.28F},
                  {3, 100, 215, 0, 3400, 8000, 0.085F}};
    for (const auto& expected : papers) {
        OpenOptions options;
        options.integers = {FDOPEN("plot", 4), 0, 0, expected.paper, greys, expected.width, expected.height,
                            expected.turned};
        const Hpgl2 device(options);
        std::array<float, 4> data{};
        // Asks for no integers and fewer reals than the device has.
        device.data({}, data);
        const float side = std::min(expected.x, expected.y);
        EXPECT_EQ(data, (std::array{expected.x / side, expected.y / side, 10000.0F, expected.metres}));
        FDCLOS(options.integers[0]);
    }
}

TEST_F(Hpgl2Plots, HaveLines) {
    // "cc" is the step (2, 2). "<YdAk__" goes with the pen up from (7, 7) to (100, 200), by 93 and
    // 193, and sets it down; the move to (9, 9) leaves no trace. The point given twice adds no
    // step.
    EXPECT_EQ(draw([](Device& d) {
                  polyline(d, {{5, 5}, {7, 7}}); // only the last of several moves counts
                  d.move({9, 9});
                  polyline(d, {{100, 200}, {200, 199}, {200, 199}, {200, 216}});
              }),
              "SP1LTPW.2PA5,5PE7cc<YdAk__Geb_A`;PU;");
    // Line types: dots, in percent of the page, fitted to the line, of an own length.
    const auto with_line_code = [&](int code) {
        return draw([&](Device& d) {
            d.set_line_code(code);
            polyline(d, {{0, 0}, {1, 0}});
            d.set_line_code(1);
            polyline(d, {{1, 0}, {2, 0}});
        });
    };
    // For points only the start (0, 0) is missing, and the pen is widened from 0.2 to 0.36 mm.
    EXPECT_EQ(with_line_code(12), "SP1LA1,4LTPW.36PA1,0LALTPW.2PE7a_;PU;");
    // One percent is halved for this pattern to .5.
    EXPECT_EQ(with_line_code(13), "SP1LA1,4LT1,.5,0PW.36PA0,0PE7a_;LALTPW.2PE7a_;PU;");
    EXPECT_EQ(with_line_code(28), "SP1LT6,4.0,0PW.2PA0,0PE7a_;LTPE7a_;PU;");
    EXPECT_EQ(with_line_code(105), "SP1LT-5,5.0,1PW.2PA0,0PE7a_;LTPE7a_;PU;");
    // There is no pen 8 here, so pen 1 is taken. Width factor 50 gives 1 mm, and dash scale 20
    // doubles the length of 5 mm to 10. Changing to pen 7 closes the list of steps, but the line
    // goes on without a new position.
    EXPECT_EQ(draw(
                  [](Device& d) {
                      d.set_colour(8);
                      d.set_width_factor(50);
                      d.set_dash_scale(20);
                      d.set_line_code(4);
                      polyline(d, {{0, 0}, {1, 0}});
                      d.set_colour(7);
                      d.draw({2, 0});
                  },
                  pens),
              "SP1LT2,10.0,1PW1.0PA0,0PE7a_;SP7PE7a_;PU;");
}

TEST_F(Hpgl2Plots, HaveAreasMarkersAndArcs) {
    const auto triangle = [](Device& d, int style) {
        d.begin_area(style);
        polyline(d, {{10, 10}, {50, 10}, {50, 40}, {10, 10}});
        d.end_area();
    };
    // Both colours use pen 1 and differ just in the shading, 100 - 30 for red and 100 - 59 for
    // green. The second area therefore repeats neither pen nor line type.
    EXPECT_EQ(draw([&](Device& d) {
                  for (const int colour : {2, 3}) {
                      d.set_colour(colour);
                      triangle(d, 1);
                  }
              }),
              "SP1LTPW.2FT10,70PA10,10PMPE7Oa__[`Pa\\`;PM2FPFT10,41PUPA10,10PMPE7Oa__[`Pa\\`;PM2FPPU;");
    const std::string coloured = draw(
        [&](Device& d) {
            // Style 4 is pattern 2, and pen 300 becomes 1.
            d.define_pattern(4, 2, 2, std::array{0, 1, 300, 1});
            triangle(d, 4);
            // Shadings 7 and 13 both take pen 2, with 2 and 90 percent, so SP2 is written once.
            // SP1 comes back only with the line after them.
            triangle(d, 128 + 7);
            triangle(d, 128 + 13);
            d.move({0, 0});
            d.draw({0, 1});
            // Index 255 is the last one, so the second colour must not appear.
            d.set_colours(255, std::array{Rgb{1, 2, 3}, Rgb{4, 5, 6}});
        },
        colours);
    for (const char* part : {"RF2,2,2,0,1,1,1;SP1LTPW.2FT11,2PA10,10PM", ";PM2FPSP2FT10,2PUPA10,10PM", "FT10,90PU",
                             ";PM2FPSP1PUPA0,0PE7_a;PC255,1,2,3PU;"})
        EXPECT_NE(coloured.find(part), std::string::npos) << part << " in " << coloured;
    // Size 0.001 is 7.8 units, which gives half 3 and steps of 1. The grid begins at 97, so the
    // cross has its middle at 99 instead of 100.
    EXPECT_EQ(draw([](Device& d) {
                  d.set_marker_size(0.001F);
                  d.move({100, 100});
                  d.marker(3);
              }),
              "SP1LTPW.2PA99,97PE7_g<dd__g_;PU;");
    // An arc that ends where it starts is a full circle. The second begins at the end of the first
    // without a new position and turns the other way by half a circle.
    EXPECT_EQ(draw([](Device& d) {
                  d.move({100, 100});
                  d.arc({200, 100}, {100, 100}, 0);
                  d.arc({200, 100}, {300, 100}, 1);
              }),
              "SP1LTPW.2PA100,100PDAA200,100,360.0,5.0;AA200,100,-180.0,5.0;PU;");
}

TEST_F(Hpgl2Plots, HaveTexts) {
    // Each character gets 40 units of the base line and the height is 100, so SI is 40 * 0.7 / 400
    // = .07 by 100 * 0.5 / 400 = .125.
    const auto write = [](Device& d, std::string_view text, float x) {
        d.move({x, 100});
        d.set_up_point({x, 200});
        d.set_base_line_end({x + 40 * static_cast<float>(text.size()), 100});
        d.set_text_fractions(0.7F, 0.5F);
        d.text(text);
    };
    // The accented letter comes out plain. The first base line, 160 long, is scaled to 127, while
    // the second keeps its 40. The size is the same for both and is written once. The empty text
    // writes nothing and leaves the move to 600 as the start of the line.
    EXPECT_EQ(draw([&](Device& d) {
                  write(d, "Tr\xE9s", 0);
                  d.set_font(4);
                  write(d, "B", 500);
                  write(d, "", 600);
                  d.draw({700, 100});
              }),
              "SP1LTPW.2PA0,100SD1,4,2,1,5,0,6,0,7,48SSSI.07,.125DI127.0,.0LBTres\a"
              "PA500,100SD1,4,2,1,5,0,6,3,7,52SSDI40.0,.0LBB\aPA600,100PE7Ge_;PU;");
}
