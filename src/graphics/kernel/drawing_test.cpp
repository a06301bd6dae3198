/*
 * Checks what the drawing calls send to a device: lines, areas, colours and texts, each under its
 * own suite name but with the same fixture. A recorder is opened with chosen abilities, and the
 * test compares its log, entry by entry and in order, with the expected commands. Taking the log
 * also empties it, so tests take it after their preparations to leave only what the next calls
 * cause. A change in the order or number of commands therefore fails here even if the picture
 * would look the same.
 */
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/testing.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>

using namespace quav;
using quav::testing::Recorder;
using Log = std::vector<std::string>;

namespace {

constexpr Abilities plotter = {0, 0, 0};                     // neither colours nor areas
constexpr Abilities printer = {0, 0, 1 + 8 + 32 + (5 << 7)}; // fills, up to style 7 with its own patterns

/// A recorder is open, a picture begun, and the log empty.
class Drawing : public ::testing::Test {
protected:
    void SetUp() override { open({}); }
    // May be called again within a test to change the device: VELK() starts the kernel afresh, so
    // sizes, fonts and windows have to be set anew. The abilities must be in place before NITDEV,
    // which asks for them.
    void open(Abilities answer) {
        VELK();
        Recorder::enter();
        Recorder::answer = answer;
        Recorder::data_reals.clear();
        NITDEV(Recorder::type);
        begin();
    }
    void begin() {
        BGNPIC(1);
        Recorder::take();
    }
};

using Lines = Drawing;
using Areas = Drawing;
using Colours = Drawing;
using Texts = Drawing;

} // namespace

TEST_F(Lines, EveryPictureStartsAfreshAndAMoveIsSentWithTheNextDraw) {
    ENDPIC();
    // Each axis is sent as its extent and its middle, so 0 to 10 becomes \"10 5\" and 0 to 20
    // becomes \"20 10\".
    WINDW(std::array{0.F, 10.F, 0.F, 20.F});
    VPORT(std::array{0.F, 1.F, 0.F, 0.5F});
    Recorder::take();
    BGNPIC(7);
    LINE(1, 2, 0);
    LINE(3, 4, 1);
    LINE(5, 6, 4);
    LINE(7, 8, 0);
    // Line code 4 is still in force and is not sent again. Picture 8 has to send it anew, together
    // with the viewport, the window and a pen position of 0 0 0.
    LINE3(9, 8, 1, 4);
    WINDW(std::array{0.F, 5.F, 0.F, 20.F});
    ENDPIC();
    BGNPIC(8);
    LINE(1, 1, 4);
    EXPECT_EQ(Recorder::take(),
              (Log{"viewport 1 0.5 0.5 0.25 1 0.5", "window 10 5 20 10 1 0.5", "picture 7", "move 1 2 0", "draw 3 4 0",
                   "line code 4", "draw 5 6 0", "move 7 8 0", "draw 9 8 1", "window 5 2.5 20 10 1 0.5", "end picture",
                   "viewport 1 0.5 0.5 0.25 1 0.5", "window 5 2.5 20 10 1 0.5", "picture 8", "move 0 0 0",
                   "line code 4", "draw 1 1 0"}));
}

TEST_F(Lines, AreCutAtTheWindow) {
    CLICTL(1);
    WINDW(std::array{0.F, 1.F, 0.F, 1.F});
    Recorder::take();
    LINE(0.5F, 0.5F, 0);
    // Leaves the window at x = 1. The next line runs wholly outside and sends nothing, and the one
    // after it comes back in at the corner 1 1.
    LINE(2, 0.5F, 1);
    LINE(2, 2, 1);
    LINE(0.5F, 0.5F, 1);
    MARKER(3);
    EXPECT_EQ(Recorder::take(),
              (Log{"move 0.5 0.5 0", "draw 1 0.5 0", "move 1 1 0", "draw 0.5 0.5 0", "marker size 0", "marker 3"}));
    struct Case {
        std::array<float, 4> line;
        Log sent;
    };
    // The first line keeps x + y = 0.75, so it enters at 0 0.75 and leaves at 0.75 0. The two that
    // pass a corner cross the lines of the window's edges but never the window itself.
    for (const auto& [line, sent] : {Case{{-1, 1.75F, 1.75F, -1}, {"move 0 0.75 0", "draw 0.75 0 0"}},
                                     {{-1, 2, -1, -1}, {}},
                                     {{-3, 0.5F, 0.5F, 3}, {}},  // passes the corner
                                     {{-0.5F, 3, 3, -0.2F}, {}}, // passes the opposite one
                                     {{0.5F, 4, 0.5F, -4}, {"move 0.5 1 0", "draw 0.5 0 0"}}}) {
        LINE3(line[0], line[1], 100, 0);
        LINE(line[2], line[3], 1);
        Log cut = Recorder::take();
        // Replaces the last field, the z value; the four characters are enough for \" 100\".
        for (std::string& entry : cut) entry.replace(entry.rfind(' '), 4, " 0"); // a 2-D window ignores z
        EXPECT_EQ(cut, sent) << line[0] << ' ' << line[1];
    }
    LINE(5, 5, 0);
    MARKER(3);
    EXPECT_TRUE(Recorder::take().empty());
}

// A perspective view: what lies behind the eye must not come back mirrored.
TEST_F(Lines, EndBeforeTheEye) {
    CLICTL(1);
    WINDW3(std::array{-10.F, 10.F, -10.F, 10.F, -10.F, 1.F});
    COMP(std::array{1.F, 0.F, 0.F, 0.F, 0.F, 1.F, 0.F, 0.F, 0.F, 0.F, 1.F, -1.F, 0.F, 0.F, 0.F, 1.F}); // w = 1 - z
    Recorder::take();
    LINE3(1, 0, 0, 0);
    // At z = 3, w is -2, and dividing would give x = -0.5 and z = -1.5. Both lie within the
    // window, so a check of the divided values alone would let the mirrored point through.
    LINE3(1, 0, 3, 1);
    // Both ends are behind the eye, so nothing is sent.
    LINE3(1, 0, 5, 1);
    LINE3(1, 0, 0, 1);
    // z = z max * w at z = 0.5, where w = 0.5
    EXPECT_EQ(Recorder::take(), (Log{"move 1 0 0", "draw 2 0 1", "move 2 0 1", "draw 1 0 0"}));
}

TEST_F(Areas, AreDrawnByTheDeviceAndCutAsAWhole) {
    const std::array x = {0.F, 2.F, 2.F, 0.F};
    const std::array y = {0.F, 0.F, 1.F, 1.F};
    POLY(x, y, 3, 1);
    EXPECT_EQ(Recorder::take(), (Log{"area 1", "move 0 0 0", "draw 2 0 0", "draw 2 1 0", "draw 0 0 0", "end area"}));
    // The first corner lies outside, so the drawn area begins at the window's edge and must come back there.
    CLICTL(1);
    // The bottom edge now enters at 1 0 and the top edge leaves at 1 1. The closing draw back to 1
    // 0 runs along the window's edge.
    WINDW(std::array{1.F, 5.F, 0.F, 5.F});
    Recorder::take();
    POLY(x, y, 4, 1);
    EXPECT_EQ(Recorder::take(),
              (Log{"area 1", "move 1 0 0", "draw 2 0 0", "draw 2 1 0", "draw 1 1 0", "draw 1 0 0", "end area"}));
    LINE(2, 2, 1); // the device's pen is elsewhere
    EXPECT_EQ(Recorder::take().front().substr(0, 4), "move");
    WINDW(std::array{3.F, 5.F, 0.F, 5.F});
    Recorder::take();
    // Nothing of the area is left, so not even its opening and closing commands may appear.
    POLY(x, y, 4, 2);
    EXPECT_EQ(Recorder::take(), Log{});
}

TEST_F(Areas, AreHatchedByTheKernelForAPlotter) {
    open(plotter);
    SCAL(0.01F, 0);
    const std::array x = {0.F, 4.F, 4.F, 0.F};
    const std::array y = {0.5F, 0.5F, 2.5F, 2.5F};
    // Scaled by 0.01, the area reaches from y = 0.005 to 0.025, which leaves room for the lines at
    // 0.02 and 0.01. The second is drawn backwards, from the side where the pen already is.
    POLY(x, y, 4, 6);
    EXPECT_EQ(Recorder::take(),
              (Log{"fill class 1", "move 0 0.02 0", "draw 0.04 0.02 0", "move 0.04 0.01 0", "draw 0 0.01 0"}));
    POLY(x, y, 4, 40); // the style of index 8, at 112.5 degrees
    const Log lines = Recorder::take();
    // Stops the test if too little was drawn, because entries 1 and 2 are read below. They hold
    // the first stroke, and its slope should be about -2.414.
    ASSERT_GE(lines.size(), 3U);
    float x1 = 0;
    float y1 = 0;
    float x2 = 0;
    float y2 = 0;
    ASSERT_EQ(std::sscanf(lines[1].c_str(), "move %f %f", &x1, &y1), 2);
    ASSERT_EQ(std::sscanf(lines[2].c_str(), "draw %f %f", &x2, &y2), 2);
    EXPECT_NEAR((y2 - y1) / (x2 - x1), std::tan(112.5 / 180 * 3.14159265), 1e-3);
}

TEST_F(Areas, ArePatternedByTheDeviceAsFarAsItCan) {
    open(printer);
    const std::array x = {0.F, 0.5F, 0.5F, 0.F};
    const std::array y = {0.F, 0.F, 0.2F, 0.2F};
    const Log area = {"fill class 2", "define pattern 4 2 2 0101",
                      "area 4",       "move 0 0 0",
                      "draw 0.5 0 0", "draw 0.5 0.2 0",
                      "draw 0 0.2 0", "draw 0 0 0",
                      "draw 0 0 0",   "end area"};
    POLY(x, y, 4, 4);
    EXPECT_EQ(Recorder::take(), area);
    POLY(x, y, 4, 4);
    EXPECT_EQ(Recorder::take().size(), area.size() - 1); // the device knows the pattern now
    Recorder::data_reals = {1, 1, 1, 1, 0.0999F, 1, 1};  // ten pixels to the unit
    // Style 8 is beyond the device's own patterns, so it is sent as pixels: 0.5 / 0.0999 is just
    // over 5 and 0.2 / 0.0999 just over 2, which gives two rows of five.
    POLY(x, y, 4, 8);
    EXPECT_EQ(Recorder::take(), (Log{"fill class 2", "pixels", "row 0 2 00100", "row 0 1 11111", "end pixels"}));
}

TEST_F(Colours, GoToTheTableOrToThePens) {
    COTIND(9);
    const std::vector<float> ones(100, 1);
    // Sent in pieces of at most 39 colours, starting at 10, 49 and 88; the last holds the
    // remaining 22. The log shows only the first colour of each piece.
    COTRGB(10, ones, ones, ones, 100);
    COTHLS(2, std::array{0.F, 240.F}, std::array{0.5F, 0.25F}, std::array{1.F, 0.F}, 2);
    EXPECT_EQ(Recorder::take(), (Log{"colour 9", "colours 10 39 255 255 255", "colours 49 39 255 255 255",
                                     "colours 88 22 255 255 255", "colours 2 2 255 0 0"}));
    open(plotter);
    COTIND(2);
    // Sends nothing by itself here. The new colour shows when index 2 is chosen again and leads to
    // pen 50 instead of 60.
    COTRGB(2, std::array{1.F}, std::array{0.6F}, std::array{0.F}, 1);
    COTIND(2);
    COTIND(9);
    EXPECT_EQ(Recorder::take(), (Log{"pen 60", "pen 50", "pen 0"}));
}

TEST_F(Texts, AreStrokedOnTheirCells) {
    CSIZES(1, 2);
    // In font 1 the strokes of the H stand at 4/21 and 18/21 of the cell, which gives 10.19 and
    // 10.857.
    CFONT(1);
    LINE(10, 10, 0);
    CHARC("H");
    LINE(10, 10, 0);
    CFONT(0);
    CHARC("H");
    // Capitals are half the line pitch high; in the wider grid of font 1 an H begins 4 of 21 units to the right.
    EXPECT_EQ(Recorder::take(), (Log{"move 10.19 11 0", "draw 10.19 10 0", "move 10.857 11 0", "draw 10.857 10 0",
                                     "move 10.19 10.524 0", "draw 10.857 10.524 0", //
                                     "move 10 11 0", "draw 10 10 0", "move 10.7 11 0", "draw 10.7 10 0",
                                     "move 10 10.524 0", "draw 10.7 10.524 0"}));
    // A text is a set of strokes like any other: it turns with the transformation.
    ROTAD(90, 3);
    // The dash lies 9/21 above the base line, at y = 10.429. The quarter turn makes this x =
    // -10.429 for both ends.
    LINE(10, 10, 0);
    CHARC("-");
    const Log dash = Recorder::take();
    ASSERT_EQ(dash.size(), 2U);
    EXPECT_EQ(dash[0].substr(0, 12), "move -10.429");
    EXPECT_EQ(dash[1].substr(0, 12), "draw -10.429");
}

TEST_F(Texts, FollowTheirEscapeSequences) {
    SOFCHA(0);
    CSIZES(1, 2);
    struct Case {
        const char* text;
        Log pieces; // with the start of each
    };
    // *N goes down one line pitch of 2, *C returns to the start of the line, ** gives an asterisk
    // and *. ends the text. *L and *U change the case, and *S adds 128 to the code, so A (0x41)
    // becomes 0xC1. A tab becomes one blank, and blanks at the end are kept.
    for (const auto& [text, pieces] : {Case{"AB*NCD", {"AB 10 10", "CD 10 8"}},
                                       {"A*CB", {"A 10 10", "B 10 10"}},
                                       {"A**B", {"A*B 10 10"}},
                                       {"*LAB*UC", {"abC 10 10"}},
                                       {"*SA", {"\xC1 10 10"}},
                                       {"A\tB  ", {"A B   10 10"}},
                                       {"AB*.CD", {"AB 10 10"}},
                                       {"AB*NCD*NE", {"AB 10 10", "CD 10 8", "E 10 6"}}}) {
        LINE(10, 10, 0);
        CHARC(text);
        Log drawn;
        std::string start;
        for (const std::string& entry : Recorder::take()) {
            // Keeps x and y with the blank before them and drops z: \"move 10 10 0\" leaves \" 10
            // 10\".
            if (entry.starts_with("move ")) start = entry.substr(4, entry.rfind(' ') - 4);
            if (entry.starts_with("text ")) drawn.push_back(entry.substr(5) + start);
        }
        EXPECT_EQ(drawn, pieces) << text;
    }
}

TEST_F(Texts, AreDrawnByTheDeviceAsFarAsTheWindowShowsThem) {
    SOFCHA(0);
    CSIZES(1, 2);
    CFONT(9);
    CSHEA(0.25F);
    CLICTL(1);
    WINDW(std::array{0.F, 10.F, 0.F, 10.F});
    Recorder::take();
    LINE(-1.5F, 1, 0);
    // The shear moves the upward point by 0.25 * 2 = 0.5, from 0.5 to 1. The base line ends at
    // 9.5, nine cells after the start of C.
    CHARC("ABCDEFGHIJKLMNOP"); // C begins at 0.5, K at 8.5 and ends at 9.45 with its slant, L would leave
    EXPECT_EQ(Recorder::take(), (Log{"language 2", "font 9", "move 0.5 1 0", "up 1 3", "base line 9.5 1",
                                     "fractions 0.7 0.5", "justify 0 0", "text CDEFGHIJK"}));
    CHARC("Q"); // behind P, out of sight
    LINE(1, 5, 0);
    // The font and the language are unchanged since the last text and are not sent again.
    CHARC("R");
    EXPECT_EQ(Recorder::take(), (Log{"move 1 5 0", "up 1.5 7", "base line 2 5", "text R"}));
    // Longer texts come in pieces, each going on where the last one ended.
    CLICTL(0);
    LINE(0, 0, 0);
    // Pieces hold at most 80 characters. The second needs no move, since it starts at 80, where
    // the first one's base line ended.
    CHARC(std::string(85, 'X'));
    EXPECT_EQ(Recorder::take(), (Log{"move 0 0 0", "up 0.5 2", "base line 80 0", "text " + std::string(80, 'X'),
                                     "up 80.5 2", "base line 85 0", "text XXXXX"}));
}

TEST_F(Texts, AreMeasured) {
    float width = 0;
    int lines = 0;
    CSIZES(1, 2);
    // The longest line counts: DEFGH takes four full cells and a last letter of 0.7.
    DATCXC("ABC*NDEFGH", width, lines);
    EXPECT_FLOAT_EQ(width, 4.7F);
    EXPECT_EQ(lines, 2);
    CFONT(1);
    DATCXC("HiH", width, lines);
    EXPECT_FLOAT_EQ(width, (22 + 8 + 22) / 21.F);
    open({0, Abilities::measures_text, 1});
    CSIZES(1, 2);
    SOFCHA(0);
    XLAT(3, 3);
    SCAL(2, 0);
    // The device measures here; counted by cells the result would be 3.7.
    DATCXC("ABCD", width, lines);
    EXPECT_FLOAT_EQ(width, 5);

    std::array<float, 4> x{};
    std::array<float, 4> y{};
    float xe = 0;
    float ye = 0;
    // Two lines with a pitch of 2: the box reaches from 1, the height of the capitals, down to
    // 0.25 below the second base line at -2. The next character would follow at 10.3, after the
    // gap of 0.3 in the cell.
    DATCBX(0, 0, 10, 2, xe, ye, x, y);
    EXPECT_EQ(x, (std::array{0.F, 10.F, 10.F, 0.F}));
    EXPECT_EQ(y, (std::array{-2.25F, -2.25F, 1.F, 1.F}));
    EXPECT_FLOAT_EQ(xe, 10.3F);
    EXPECT_FLOAT_EQ(ye, -2);
}
