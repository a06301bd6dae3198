/*
 * Checks the driver by comparing the text of its documents with what is expected, character by
 * character for most drawings. The fixture's draw runs a picture on a device that writes to a
 * descriptor and returns what lies inside the picture's group, while the tests of pages and names
 * let the driver open its own files. Coordinates equal document units, so the expected numbers can
 * be worked out by hand: x stays, and y becomes 8191 - y. The files are made and read in the
 * current directory.
 */
#include "graphics/drivers/svg/svg.h"

#include "platform/testing.h"
#include "services/output/messages.h"
#include "services/system/lowfiles.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <functional>

using namespace quav;
using quav::testing::content;

namespace {

class SvgDocuments : public ::testing::Test {
protected:
    SvgDocuments() { MESSAG(6, 5, 2); }
    /// What is drawn in the document's own units, on 150 by 150 mm.
    std::string draw(const std::function<void(Device&)>& drawing) {
        OpenOptions options;
        // The descriptor keeps the driver from opening a file by name, and the negative colour
        // leaves out the background rectangle.
        options.integers = {FDOPEN("plot", 4), -1};
        Svg device(options);
        // The window is as wide as the paper in units and centred on it, which makes the mapping
        // one to one.
        constexpr Axis side = {8191, 4095.5F};
        device.set_window({side, side, side});
        device.begin_picture(1);
        drawing(device);
        device.end_picture();
        device.finish();
        // The device leaves a descriptor it was given open, so the test closes it before the file
        // is read.
        FDCLOS(options.integers[0]);
        const std::string file = content("plot");
        // The width is 0.2 mm at 8191 / 150 units a millimetre, 10.92, written with one decimal.
        // Other paper or another picture number would need another text here.
        const std::string begin = "<g id=\"1\" stroke-width=\"10.9\">\n";
        const std::size_t from = file.find(begin) + begin.size();
        return file.substr(from, file.rfind("</g>\n</svg>") - from);
    }
    // Needs at least one point, which becomes the move; a single one draws nothing.
    static void polyline(Device& d, std::initializer_list<Point> points) {
        d.move(*points.begin());
        for (auto p = points.begin() + 1; p != points.end(); ++p) d.draw(*p);
    }
    // Gives the text a box 100 units high whose base line has the stated advance for each byte, so
    // an empty text gets a base line of no length.
    static void write(Device& d, std::string_view text, float x, float advance = 100) {
        d.move({x, 2000});
        d.set_up_point({x, 2100});
        d.set_base_line_end({x + advance * static_cast<float>(text.size()), 2000});
        d.text(text);
    }
    quav::testing::TemporaryFolder folder;
};

} // namespace

TEST_F(SvgDocuments, AreOneFileAPage) {
    OpenOptions options;
    options.integers = {0, 0, 0, 0, 0, 210, 297};
    // The last character makes the second page "plotA", and the title holds the kinds of
    // characters that escaped replaces.
    options.texts = {"plot9", "Deck & \xF8l <3"};
    Svg device(options);
    for (const int picture : {1, 2}) {
        device.begin_picture(picture);
        // The second clear must not add a page, and the last ones must not start a third, since a
        // page begins with its first picture.
        device.end_picture();
        device.clear(0);
        device.clear(0);
    }
    device.finish();
    // The height is 297 * 8191 / 210 = 11584.4, rounded, and the group's width is 0.2 * 39.0 =
    // 7.8. Colour 0, the default background, is white.
    EXPECT_EQ(content("plot9.svg"), "<?xml version=\"1.0\" standalone=\"no\"?>\n"
                                    "<!DOCTYPE svg PUBLIC \"-//W3C//DTD SVG 1.1//EN\"\n"
                                    "  \"http://www.w3.org/Graphics/SVG/1.1/DTD/svg11.dtd\">\n"
                                    "<svg width=\"210mm\" height=\"297mm\" version=\"1.1\"\n"
                                    "     viewBox=\"0 0 8191 11584\" preserveAspectRatio=\"none\"\n"
                                    "     xmlns=\"http://www.w3.org/2000/svg\">\n"
                                    "<title>Deck &#38; &#248;l &#60;3</title>\n"
                                    "<rect x=\"0\" y=\"0\" width=\"8191\" height=\"11584\" fill=\"#ffffff\" />\n"
                                    "<g id=\"1\" stroke-width=\"7.8\">\n"
                                    "</g>\n"
                                    "</svg>\n");
    EXPECT_NE(content("plotA.svg").find("<g id=\"2\""), std::string::npos);
    EXPECT_FALSE(std::filesystem::exists("plotB.svg"));

    // The folder does not exist, so the constructor already fails to open the file. The failure is
    // reported once, and drawing on afterwards neither stops the program nor raises it again.
    options.texts[0] = "nowhere/plot";
    Svg lost(options);
    EXPECT_EQ(lost.status(), 352);
    lost.begin_picture(1);
    lost.end_picture();
    lost.finish();
    EXPECT_EQ(lost.status(), 0);
}

TEST_F(SvgDocuments, TakeThePlaceOfNoOther) {
    // Counts everything in the current directory, so the test relies on one that was empty before.
    const auto files = [] { return std::distance(std::filesystem::directory_iterator("."), {}); };
    for (const char* kept : {"plot1.svg", "plot3.svg"}) std::ofstream(kept) << "kept";
    const PictureSetup setup = svg_pictures({.plot_file = "plot.svg"});
    // "plot1" is taken, so the first free name is the second; the setup names the same file that
    // the device then opens.
    EXPECT_EQ(setup.file, "plot2.svg");
    Svg device(setup.options);
    constexpr int pictures = 70; // more than there are characters to count with
    for (int i = 1; i <= pictures; ++i) {
        device.begin_picture(i);
        device.end_picture();
        device.clear(0);
    }
    device.finish();
    // The 62 last characters leave 60 names beside the two kept files. After "plot0" the names go
    // on as "plot01", and the 70th picture is in "plot0A". The clear after it opens no file.
    EXPECT_EQ(files(), pictures + 2);
    for (const char* kept : {"plot1.svg", "plot3.svg"}) EXPECT_EQ(content(kept), "kept");
}

TEST_F(SvgDocuments, HaveLines) {
    EXPECT_EQ(draw([](Device& d) {
                  d.set_colour(2);
                  d.set_line_code(4);
                  d.set_width_factor(20);
                  polyline(d, {{1000, 1000}, {1500, 1000}, {1500, 1300}, {1700, 1400}});
                  // Has the same attributes as the line before, so it goes into the same path:
                  // from 1700 back to 800 is the relative move of -900, with y unchanged.
                  polyline(d, {{800, 1400}, {1100, 1400}});
              }),
              "<path fill=\"none\" stroke=\"#ff0000\" stroke-width=\"21.8\" stroke-dasharray=\"109,109\"\n"
              " d=\"M1000 7191h500v-300l200 -100m-900 0h300\" />\n");
    EXPECT_EQ(draw([](Device& d) {
                  // Two equal points become a line of the dot's length, 10, centred on x = 10.
                  polyline(d, {{10, 10}, {10, 10}});
                  d.set_line_code(2);
                  // The first point gets no dot. The others begin half a dot to the left, at 195,
                  // and after the first dot the pen is at 205, so the next one needs a step of
                  // -10.
                  polyline(d, {{100, 100}, {200, 100}, {200, 200}});
                  d.set_line_code(5);
                  // The cap is limited to 2, which is square, and shortens the dot in the pattern
                  // to 1 unit.
                  d.write_tool(931, std::array{5}, {});
                  d.write_tool(932, std::array{0}, std::array{2.5F});
                  polyline(d, {{100, 100}, {200, 100}});
              }),
              "<path fill=\"none\" stroke=\"#000000\" d=\"M5 8181h10\" />\n"
              "<path fill=\"none\" stroke=\"#000000\" d=\"M195 8091h10m-10 -100h10\" />\n"
              "<path fill=\"none\" stroke=\"#000000\" stroke-dasharray=\"109,54,1,53\"\n"
              " stroke-linecap=\"square\" stroke-miterlimit=\"2.5\" d=\"M100 8091h100\n"
              "\" />\n");
    EXPECT_EQ(draw([](Device& d) {
                  // The highest index gives 12 units whatever the paper.
                  d.set_line_width(255);
                  polyline(d, {{0, 0}, {9, 0}});
              }),
              "<path fill=\"none\" stroke=\"#000000\" stroke-width=\"12\" d=\"M0 8191h9\n\" />\n");
    const std::string path = draw([](Device& d) {
        d.move({0, 0});
        // More than 100 points wait twice on the way, so the line is written in three batches that
        // must join without a gap or a new start.
        for (int i = 1; i <= 249; ++i) d.draw({static_cast<float>(i), 0});
    });
    // One "h" for each of the 249 segments, and one in the word "path".
    EXPECT_EQ(std::count(path.begin(), path.end(), 'h'), 250);
    EXPECT_EQ(std::count(path.begin(), path.end(), 'M'), 1);
}

TEST_F(SvgDocuments, HaveMarkersAndArcs) {
    EXPECT_EQ(draw([](Device& d) {
                  d.move({1000, 1000});
                  // Types outside 1 to 8 become a filled circle with a radius of 1 mm, 54.6 units.
                  d.marker(9);
                  // A hundredth of 8191 units is 81.9, and a quarter of that is the scale of 20.5.
                  // The stroke width is 10.92 / 20.48, about 0.5.
                  d.set_marker_size(0.01F);
                  d.marker(5);
                  // A quarter circle from below the centre to its right; the flags are both 0, for
                  // the short way and turn 0.
                  d.arc({1000, 2000}, {2000, 2000}, 0);
                  // The end is where the pen already is, so this is a whole circle. It is written
                  // as a quarter to (1000, 1000) and the long way round for the rest.
                  d.arc({1000, 2000}, {2000, 2000}, 1);
                  // Continues the path from the arc's end. The line after it starts with a
                  // relative move, from 3000 to 5000.
                  d.draw({3000, 3000});
                  d.move({5000, 5000});
                  d.draw({6000, 6000});
              }),
              "<circle cx=\"1000\" cy=\"7191\" r=\"54.6\" stroke=\"none\" fill=\"#000000\" />\n"
              "<g transform=\"translate(1000,7191) scale(20.5)\" >\n"
              "<path fill=\"none\" stroke=\"#000000\" stroke-width=\"0.5\" d=\"m-2 -2h4v4h-4z\" />\n"
              "</g>\n"
              "<path fill=\"none\" stroke=\"#000000\" d=\"M1000 7191 A1000 1000 270 0 0 2000 6191\n"
              " A1000 1000 0 0 1 1000 7191A1000 1000 0 1 1 2000 6191l1000 -1000\n"
              "m2000 -2000l1000 -1000\" />\n");
}

TEST_F(SvgDocuments, HaveAreas) {
    const auto triangle = [](Device& d, int style) {
        d.begin_area(style);
        // The starting point is not taken as a corner, but the last draw returns to it, so the
        // outline still has three corners and begins at (500, 100).
        polyline(d, {{100, 100}, {500, 100}, {500, 400}, {100, 100}});
        d.end_area();
    };
    EXPECT_EQ(draw([&](Device& d) {
                  d.set_colour(3);
                  triangle(d, 1);
                  // Not a filled style, so the same calls give an ordinary line that starts at the
                  // point moved to.
                  triangle(d, 2);
                  // Number 15 is shape 3 in the pair of colour 2 on colour 0. The second call must
                  // refer to the pattern without defining it again.
                  triangle(d, 128 + 12 + 3);
                  triangle(d, 128 + 12 + 3);
                  d.set_fill_class(2, 24);
                  // The bank adds 24 * 128 = 3072 and makes this 3346. Its stops are colours 1, 2
                  // and 1.
                  triangle(d, 256 + 16 + 2); // black, red, black
              }),
              "<path fill=\"#00ff00\" stroke=\"#00ff00\" d=\"M500 8091v-300l-400 300\n"
              "\" />\n"
              "<path fill=\"none\" stroke=\"#00ff00\" d=\"M100 8091h400v-300l-400 300\n"
              "\" />\n"
              "<defs><pattern id=\"p143\" patternUnits=\"userSpaceOnUse\" stroke-width=\"1\"\n"
              "x=\"0\" y=\"0\" width=\"137\" height=\"137\" viewBox=\"0 0 8 8\" >\n"
              "<path fill=\"#ffffff\" d=\"M0 0h8v8h-8z\" />\n"
              "<path fill=\"#ff0000\" d=\"M1 1h5v5h-5z\" />\n"
              "</pattern></defs>\n"
              "<path fill=\"url(#p143)\" d=\"M500 8091v-300l-400 300\" />\n"
              "<path fill=\"url(#p143)\" d=\"M500 8091v-300l-400 300\" />\n"
              "<defs><linearGradient id=\"lg3346\" y2=\"100%\">\n"
              "<stop offset=\"5%\" stop-color=\"#000000\" />\n"
              "<stop offset=\"50%\" stop-color=\"#ff0000\" />\n"
              "<stop offset=\"95%\" stop-color=\"#000000\" />\n"
              "</linearGradient></defs>\n"
              "<path fill=\"url(#lg3346)\" d=\"M500 8091v-300l-400 300\" />\n");
}

TEST_F(SvgDocuments, HaveTexts) {
    EXPECT_EQ(draw([](Device& d) {
                  d.set_font(1);
                  d.set_text_fractions(0.7F, 1);
                  write(d, "a<[\xE9", 1000);
                  // The box begins at 1400, where the four characters before it end, with the same
                  // advance of 100. The text therefore joins the open element instead of starting
                  // one.
                  d.set_up_point({1400, 2100});
                  d.set_base_line_end({1600, 2000});
                  d.text("go");
                  // An empty text leaves no element behind.
                  write(d, "", 3000);
                  d.set_font(7);
                  // A character is 0.7 * 100 = 70 units wide, so the middle of the text is at
                  // 3035.
                  d.set_justification(0.5F, 0);
                  write(d, "B", 3000);
                  // The width grows to 80 while the font size stays at 140, hence the scale of 80
                  // / 70 = 1.143. The right end, where the text is now anchored, is at 3080.
                  d.set_text_fractions(0.8F, 1);
                  d.set_justification(1, 0);
                  write(d, "C", 3000);
              }),
              "<g transform=\"translate(1000,6191)\" >\n"
              "<text x=\"0\" y=\"0\" font-family=\"Arial, Helvetica\"\n"
              "font-size=\"140\"\n"
              "fill=\"#000000\" >\n"
              "a&#60;&#198;&#233;go\n"
              "</text>\n"
              "</g>\n"
              "<g transform=\"translate(3035,6191)\" >\n"
              "<text x=\"0\" y=\"0\" font-family=\"Arial, Helvetica\"\n"
              "font-size=\"140\" font-weight=\"bold\" text-anchor=\"middle\"\n"
              "fill=\"none\" stroke-width=\"10.9\" stroke=\"#000000\" >\n"
              "B\n"
              "</text>\n"
              "</g>\n"
              "<g transform=\"translate(3080,6191) scale(1.143,1)\" >\n"
              "<text x=\"0\" y=\"0\" font-family=\"Arial, Helvetica\"\n"
              "font-size=\"140\" font-weight=\"bold\" letter-spacing=\"-9.63\" text-anchor=\"end\"\n"
              "fill=\"#000000\" >\n"
              "C\n"
              "</text>\n"
              "</g>\n");
}
