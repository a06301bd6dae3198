/*
 * Drives the PostScript device with small drawings and compares what it writes, number for number,
 * with the expected page text. Seven tests go through draw, which opens a low-level file, hands
 * its descriptor to the device, runs one picture and returns just the drawing part; the whole text
 * stays in a member for tests that look further. The other two call the plotting routines as a
 * program would, or write to a device that is full. The tests own the descriptors and close them
 * themselves.
 */
#include "graphics/drivers/postscript/postscript.h"

#include "graphics/drivers/drivers.h"
#include "graphics/kernel/graphics.h"
#include "platform/testing.h"
#include "services/system/lowfiles.h"

#include <gtest/gtest.h>

#include <functional>

using namespace quav;
using quav::testing::content;

namespace {

/// A plot file on landscape A4, drawn in its own units.
class Page : public ::testing::Test {
protected:
    std::string draw(const std::function<void(Device&)>& drawing, bool coloured = true) {
        OpenOptions options;
        options.integers[0] = FDOPEN("plot", 4);
        options.integers[2] = coloured ? 1 : 0;
        Postscript device(options);
        constexpr Axis side = {2312, 1156};
        // With this window a drawing's coordinates come out unchanged: the point 100, 200 is
        // written as "100 200".
        device.set_window({side, side, side});
        device.begin_picture(1);
        drawing(device);
        device.end_picture();
        device.finish();
        EXPECT_EQ(FDCLOS(options.integers[0]), 0);
        file = content("plot");
        const std::string start = "\n1.5 SlW\n"; // the last of a page's first attributes
        const std::size_t from = file.find(start) + start.size();
        // Runs from the first page's attributes to the last page's end, so a drawing that clears
        // the device also gets the page change in the result.
        return file.substr(from, file.find("PgEnd\n%%Trailer") - from);
    }
    static void polyline(Device& d, std::initializer_list<Point> points) {
        d.move(*points.begin());
        for (auto p = points.begin() + 1; p != points.end(); ++p) d.draw(*p);
    }
    /// A text along a line, its cells 20 high, with the letters as wide as the fonts have them.
    static void write(Device& d, std::string_view characters, float x, float y, float advance = 10, float height = 20) {
        // A negative x leaves the pen where it is, so that a text can continue the one before; its
        // amount then serves only to place the corner and the end of the base line. Six letters
        // from 100 end at 160, so -160 continues them.
        if (x > 0)
            d.move({x, y});
        else
            x = -x;
        d.set_up_point({x, y + height});
        d.set_base_line_end({x + advance * static_cast<float>(characters.size()), y});
        // A width fraction of 0.7 needs no extra letter spacing, and half of a cell 20 high gives
        // letters 10 high. Courier's factor 1.71526 makes that the 17.15 in the expected font
        // matrices.
        d.set_text_fractions(0.7F, 0.5F);
        d.text(characters);
    }
    quav::testing::TemporaryFolder folder;
    std::string file;
};

} // namespace

TEST_F(Page, HasLines) {
    EXPECT_EQ(draw([](Device& d) {
                  // The steps are written last first, each relative to the point before: 0 -10.3
                  // precedes 10 0.3, and the 2 counts them. In this test the number in front of
                  // VkV and VkR is 1 for the last run before an attribute changes and 0 where
                  // another run follows.
                  polyline(d, {{100, 200}, {110, 200.26F}, {110, 190}});
                  polyline(d, {{300, 300}, {310, 310}});
                  polyline(d, {{5, 5}, {5, 5}}); // a point is a line as long as it is wide
                  // Shorter than the line width of 1.5, so it is stretched to 1.5 about its
                  // middle, 50.25, and begins at 49.5. The line before ended at 5.8, hence the
                  // step of 43.7.
                  polyline(d, {{50, 50}, {50.5F, 50}});
                  d.set_colour(10);
                  d.set_line_code(6);
                  polyline(d, {{0, 0}, {9, 9}});
                  d.set_line_code(2);
                  polyline(d, {{1, 1}, {2, 3}, {5, 7}});
                  d.set_line_code(1);
                  d.set_width_factor(20);
                  d.set_marker_size(0);
                  // The marker has no place of its own: it is set at the pen, which the last
                  // polyline left at 5, 7.
                  d.marker(9);
              }),
              "100 200 VkS\n0 0 -10.3 10 0.3 2 VkV\n"
              "0 10 10 1 190 110 VkR\n"
              "0 1.5 0 1 -305.7 -305 VkR\n"
              "1 1.5 0 1 43.7 45 VkR\n"
              "1 0.5 0 RGB\n4 15 Ldef\n"
              "0 0 VkS\n1 9 9 1 VkV\n"
              "1 SlC\nLt1\n1 1 VkS\n3 4 1 2 2 Vk2\n"
              "0 SlC\n3 SlW\n0 14.7 5 7 Mark\n");
}

TEST_F(Page, KeepsLongLinesWhole) {
    const std::string page = draw([](Device& d) {
        d.move({0, 0});
        for (int i = 1; i <= 101; ++i) d.draw({static_cast<float>(i), 0});
    });
    // The 101 steps are split into runs of 99 and 2. The second run has no new starting point, so
    // the line and its dashes are not interrupted.
    EXPECT_TRUE(page.starts_with("0 0 VkS\n0 1 0 1 0 ")) << page;
    EXPECT_TRUE(page.ends_with("1 0 99 VkV\n1 1 0 1 0 2 VkV\n")) << page;
}

TEST_F(Page, HasAreas) {
    const auto triangle = [](Device& d, int style) {
        d.begin_area(style);
        // The corners end where they began. A filled area starts at the second corner and leaves
        // the edge from 10, 10 to 50, 10 to the closing of the path, so it has two steps; the
        // outline of style 2 has all three.
        polyline(d, {{10, 10}, {50, 10}, {50, 40}, {10, 10}});
        d.end_area();
    };
    EXPECT_EQ(draw([&](Device& d) {
                  triangle(d, 1);
                  triangle(d, 2);
                  // White pixels on red; two device pixels of 150 to the inch to the unit.
                  triangle(d, 128 + 24 + 5);
                  d.define_pattern(4, 2, 2, std::array{0, 1, 0, 1});
                  triangle(d, 4);
                  // The second use must not define the pattern again: UdP is expected once, Fudf
                  // twice.
                  triangle(d, 4);
              }),
              "50 10 VkS\n1 -40 -30 0 30 2 VkP\n"
              "10 10 VkS\n1 -40 -30 0 30 40 0 3 VkV\n"
              "50 10 VkS\n0 -40 -30 0 30 2 VkP\nClP 4 0 0 25 5 5 21 Fpdf\n"
              "1 <7f7f7f0000007f7f7f000000> 4 UdP\n"
              "50 10 VkS\n0 -40 -30 0 30 2 VkP\nClP 11 8 44 1 2 18 Fudf\n"
              "50 10 VkS\n0 -40 -30 0 30 2 VkP\nClP 11 8 44 1 2 18 Fudf\n");
}

TEST_F(Page, HasArcs) {
    EXPECT_EQ(draw([](Device& d) {
                  d.move({200, 100});
                  d.arc({100, 100}, {100, 200}, 0);
                  d.draw({100, 300});
                  // An arc that ends where it starts is a full circle, 0 to 360 degrees, not an
                  // empty one.
                  d.move({600, 500});
                  d.arc({500, 500}, {600, 500}, 0);
              }),
              "100 100 100 0 90 0 1 GcA\n1 0 100 1 VkV\n500 500 100 0 360 0 1 GcA\nVkE\n");
    // The page is turned, so y gives the box's horizontal edges at 72 / 300 = 0.24 points to the
    // unit. The left edge, 20 + 0.24 * 100 = 44, shows that only the quarter drawn of the first
    // circle counts; the whole circle would reach 20.
    EXPECT_NE(file.find("%%BoundingBox: 44 671 165 793 "), std::string::npos) << file.substr(file.size() - 60);
}

TEST_F(Page, HasTexts) {
    EXPECT_EQ(draw([](Device& d) {
                  write(d, "a(b)\xE9[", 100, 100);
                  write(d, "on", -160, 100);
                  d.set_font(7);
                  d.set_language(1);
                  write(d, "[\\", 300, 100);
                  write(d, "x", 300, 200, 10, 0.5F); // too small to be seen
                  // The pen is at 310, 200 although nothing was shown for the text before. The
                  // printer has no point there to continue from, so the position is written in
                  // full.
                  write(d, "y", -310, 200);
                  d.set_font(18);
                  d.set_justification(0.5F, 0);
                  write(d, "z", 300, 300);
                  // The line starts at the end of the base line, 310, wherever the justification
                  // put the letter.
                  d.draw({400, 300});
              }),
              "/Courier /GfA 0 Cfont\n[17.15 0 0 17.15 0 0] 0 Sfont\n"
              "(a\\(b\\)\\351\\306) 0 100 100 GtX\n(on) 0 0 Gtx2\n"
              "/Helvetica-Bold /GfE 4 Cfont /GfH 7 4 MfO\n[13.72 0 0 13.72 0 0] 7 Sfont\n"
              "([\\\\) 0 300 100 GtX\n(y) 0 310 200 GtX\n"
              "/Symbol findfont [14.86 0 0 14.86 0 0] makefont setfont\n"
              "(z) 0 0.5 303.5 300 GtxJ\n310 300 VkS\n1 90 0 1 VkV\n");
    const std::string page = draw([](Device& d) { write(d, std::string(80, 'x'), 100, 100); });
    EXPECT_NE(page.find("\n(" + std::string(70, 'x') + "\\\nxxxxxxxxxx) 0 100 100 GtX\n"), std::string::npos) << page;
}

TEST_F(Page, HasImages) {
    const std::vector<int> white(300, 0);
    EXPECT_EQ(draw(
                  [&](Device& d) {
                      // An image pixel is two units wide and high, so column 10, row 20 becomes 20
                      // 40.
                      d.pixel_row(10, 20, white);
                      d.pixel_row(10, 21, std::array{1, 0, 1});
                      d.begin_cells(5, 5, 2, 2, 10, 10);
                      // Two calls of one pixel each fill a row of two cells, and come out as one
                      // string.
                      d.pixel_row(0, 0, std::array{1});
                      d.pixel_row(0, 0, std::array{0});
                      d.pixel_row(0, 0, std::array{2, 2});
                      d.end_cells();
                  },
                  false),
              "PsS\n20 40 <7fffffad> 300 PxW\n20 42 <007f00> 3 PxW\nPxE\n"
              "40 20 10 30 2 PhS\n<007f> PhP\n<2681> PhP\nPxE\n");
    EXPECT_EQ(draw([](Device& d) {
                  d.pixel_row(0, 0, std::array{0, 0, 0, 2, 4});
              }),
              "PsS\n0 0 <7f7f7f838282000000817f> 5 PxW\nPxE\n");
}

// A page begins without a font, also when its first text is too small to be seen.
TEST_F(Page, SelectsItsFontsAnew) {
    const std::string pages = draw([](Device& d) {
        write(d, "a", 100, 100);
        d.clear(0);
        // Defines the font on the new page but selects no size, so the next text still has to
        // write the Sfont line.
        write(d, "b", 100, 100, 10, 0.5F);
        write(d, "c", 100, 100);
    });
    EXPECT_TRUE(pages.ends_with("SmL\n/Courier /GfA 0 Cfont\n[17.15 0 0 17.15 0 0] 0 Sfont\n(c) 0 100 100 GtX\n"))
        << pages;
}

// As the program plots: the file is opened, used for two pictures, completed and closed.
TEST_F(Page, IsOneOfSeveralInADocument) {
    enter_drivers();
    VELK();
    quav::testing::write_file("my plot.PS", "last week's");
    const int descriptor = G1OPNF(90, "my plot.PS");
    EXPECT_EQ(content("my plot.PS.bak"), "last week's");
    NITOPT(std::array{descriptor, 0, 1}, 3);
    NITDEV(90);
    std::array<float, 7> reals{};
    DATDEV({}, 0, reals, 7);
    EXPECT_FLOAT_EQ(reals[0], 791 / 555.F);
    EXPECT_FLOAT_EQ(reals[3], 2312 * 0.0254F / 300);
    BGNPIC(1);
    LINE(0, 0, 0);
    LINE(1, 0.5F, 1);
    ENDPIC();
    CLRDEV(90, 0);
    RLSDEV(90);
    EXPECT_EQ(FDCLOS(descriptor), 0);

    std::string text = content("my plot.PS");
    const std::string header = "%!PS-Adobe-2.0 EPSF-1.2\n%%Title: VELK-F PostScript file\n%%Creator: MIRTO(VELK-F)\n"
                               "%%CreationDate: ";
    ASSERT_TRUE(text.starts_with(header));
    // The 24 characters skipped are the creation date, which differs from run to run.
    EXPECT_EQ(text.substr(header.size() + 24, 114),
              "\n%%For: ?\n%%Pages: (atend)\n%%BoundingBox: 20 24 576 817\n%%EndComments\n"
              "save/Vk$Ps exch def/Vk$Sta{Vk$Dict begin}def");
    EXPECT_NE(text.find("\n/PgSta{/vkag save def 20 816 translate -90 rotate\n"), std::string::npos);
    EXPECT_NE(text.find("\n/PxR 300 150 div def\n"), std::string::npos);
    const std::string end = "%%EndProlog\n";
    const std::size_t prolog = text.find(end) + end.size();
    EXPECT_EQ(std::count(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(prolog), '\n'), 136);
    // The second page comes from CLRDEV and stays empty, so it has no colour, line type or width;
    // it is still counted in the trailer.
    EXPECT_EQ(text.substr(prolog), "%%Page: ? 1 \nPgSta\n0 SlC 0 SlJ 2.613 SmL\n0 0 0 RGB\nLt1\n1.5 SlW\n"
                                   "0 0 VkS\n1 2312 1156 1 VkV\nPgEnd\n"
                                   "%%Page: ? 2 \nPgSta\n0 SlC 0 SlJ 2.613 SmL\nPgEnd\n"
                                   "%%Trailer\nVk$End Vk$Ps restore\n%%BoundingBox: 20 261 298 817 \n%%Pages: 2 \n");
}

TEST_F(Page, TellsOnceThatItCouldNotBeWritten) {
    OpenOptions options;
    // On Linux this file can be opened, but writing to it fails for lack of space.
    options.integers[0] = FDOPEN("/dev/full", 9);
    ASSERT_GE(options.integers[0], 0);
    Postscript device(options);
    EXPECT_EQ(device.status(), 352);
    // Asking for the status also clears it, so one failure is reported once.
    EXPECT_EQ(device.status(), 0);
    EXPECT_EQ(FDCLOS(options.integers[0]), -1);
}
