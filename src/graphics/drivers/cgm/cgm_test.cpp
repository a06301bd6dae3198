/*
 * Draws through the device into a real file and compares the bytes or words that arrive there. The
 * fixture's draw opens the file in the way its encoding needs, runs one test's drawing, closes the
 * file and cuts out the part inside the pictures; the entire file stays in a member for tests of
 * the header. Clear text is mostly compared as words, so that column widths do not matter, and the
 * other encodings as hexadecimal digits. Expected texts also prove what is left out: an attribute
 * the reader already has must not appear again.
 */
#include "graphics/drivers/cgm/cgm.h"

#include "platform/testing.h"
#include "services/system/files.h"
#include "services/system/lowfiles.h"

#include <gtest/gtest.h>

#include <functional>

using namespace quav;
using cgm::Encoding;
using quav::testing::content;

namespace {

class Metafiles : public ::testing::Test {
protected:
    /// What is drawn on a picture of 10 by 10 units, between the first picture's begin and its end.
    std::string draw(Encoding encoding, const std::function<void(Device&)>& drawing, bool metric = true) {
        const bool lines = encoding == Encoding::clear_text;
        int status = 0;
        // Clear text goes to a numbered unit and the other encodings to a file descriptor; the
        // device gets either as its first option.
        int channel = 20;
        if (lines)
            FILOPN(channel, "", "plot", "", "NEW", "FORMATTED", status);
        else
            channel = FDOPEN("plot", 4);
        OpenOptions options;
        // The third option below is 0, so this variant decides the encoding.
        options.variant = static_cast<int>(encoding);
        // Both forms mean a picture of 10 by 12, as 1000 hundredths are 10. There are 10 pixels
        // across and 20 up, and the last option makes the background white.
        options.integers = {channel, metric ? 1 : 0, 0, 10, 20, metric ? 10 : 1000, metric ? 12 : 1200, 1};
        Cgm device(options);
        constexpr Axis side = {10, 5};
        // The window's 10 units fill the picture's shorter side of 10, so coordinates appear in
        // the file as they were drawn.
        device.set_window({side, side, side});
        device.begin_picture(1);
        drawing(device);
        device.end_picture();
        device.finish();
        // The file must be closed before it is read back below. Both branches leave their result
        // in status.
        lines ? FILCLS(channel, status) : void(status = FDCLOS(channel));
        EXPECT_EQ(status, 0);
        file = content("plot");
        const std::string begin = lines ? " BegPicBody\n ;\n" : encoding == Encoding::binary ? "\x80" : "0#\n";
        // The binary end includes the two zero bytes that precede a short element's header, so a
        // picture without drawing gives an empty string.
        const std::string end = lines                          ? " EndPic\n"
                                : encoding == Encoding::binary ? std::string("\0\0\0\xA0", 4)
                                                               : "0$\n";
        // The search starts at the picture's name because the same bytes may occur in the header.
        // The end is sought from the back, so a drawing with several pages keeps what lies between
        // them.
        const std::size_t from = file.find(begin, file.find("PICTURE 001")) + begin.size();
        return file.substr(from, file.rfind(end) - from);
    }
    static std::string hex(std::string_view bytes) {
        std::string text;
        for (const char c : bytes) {
            constexpr std::string_view digits = "0123456789ABCDEF";
            // Without the step through unsigned char, bytes from 0x80 up could become negative and
            // index far outside the digits.
            const auto value = static_cast<std::size_t>(static_cast<unsigned char>(c));
            text += {digits[value / 16], digits[value % 16]};
        }
        return text;
    }
    /// The lines of clear text as words.
    static std::string words(std::string_view lines) {
        std::string text;
        for (const char c : lines) {
            const bool blank = c == ' ' || c == '\n';
            // A run of blanks and line ends becomes one blank, and those at the start vanish.
            if (!blank || (!text.empty() && text.back() != ' ')) text += blank ? ' ' : c;
        }
        // For a text without words the search gives npos, and npos + 1 is 0, which leaves an empty
        // string.
        return text.substr(0, text.find_last_not_of(' ') + 1);
    }
    // Needs at least one point, since the first is read without a check.
    static void polyline(Device& d, std::initializer_list<Point> points) {
        d.move(*points.begin());
        for (auto p = points.begin() + 1; p != points.end(); ++p) d.draw(*p);
    }
    quav::testing::TemporaryFolder folder;
    // The whole metafile of the latest draw, header included.
    std::string file;
};

} // namespace

TEST_F(Metafiles, HaveNumbersInEachEncoding) {
    const auto corner = [](Device& d) {
        // Colour 3 differs from the reader's initial 1, so a colour element comes ahead of the
        // line.
        d.set_colour(3);
        polyline(d, {{1, 1}, {2, 1}, {2, 3.5F}});
    };
    // The header 4038 holds class 4, element 1 and a length of 24 bytes: three points with two
    // reals of four bytes. The last real, 00038000, is 3.5.
    EXPECT_EQ(hex(draw(Encoding::binary, corner)), "0000508200030000"
                                                   "4038"
                                                   "0001000000010000"
                                                   "0002000000010000"
                                                   "0002000000038000");
    // Points after the first are differences from the one before: the second is (1, 0) and the
    // third (0, 2.5). A byte of 40 alone is 0.
    EXPECT_EQ(hex(draw(Encoding::characters, corner)), "3523430A"
                                                       "20"
                                                       "6260604062606040"
                                                       "6260604040"
                                                       "4065606040"
                                                       "0A");
    EXPECT_EQ(draw(Encoding::clear_text, corner), " LineColr\n"
                                                  "         3\n"
                                                  " ;\n"
                                                  " Line\n"
                                                  "    ( 1.0000    , 1.0000    )\n"
                                                  "    ( 2.0000    , 1.0000    )\n"
                                                  "    ( 2.0000    , 3.5000    )\n"
                                                  " ;\n");
    const auto orange = [](Device& d) { d.set_colours(9, std::array{Rgb{255, 127, 0}}); };
    // The length of 5 covers the index and three colour bytes. As that is odd, a zero byte fills
    // the element up.
    EXPECT_EQ(hex(draw(Encoding::binary, orange)), "0000"
                                                   "5445"
                                                   "0009"
                                                   "FF7F00"
                                                   "00");
    // A byte takes two bits of red, green and blue, highest first. For 255, 127, 0 the top bits
    // are 100 and 110, which gives 66; the remaining pairs are 110 110, or 76.
    EXPECT_EQ(hex(draw(Encoding::characters, orange)), "3630"
                                                       "49"
                                                       "66767676"
                                                       "0A");
}

TEST_F(Metafiles, BeginWithTheirDescription) {
    const auto nothing = [](Device&) {};
    EXPECT_EQ(draw(Encoding::characters, nothing), "");
    EXPECT_TRUE(file.starts_with("0 \x1B\\\x1BXCGM "));
    EXPECT_NE(file.find("\x1B\\\n1 A\n1!\x1BXVELK-F: CGM driver 1994-06\x1B\\\n"), std::string::npos);
    EXPECT_EQ(draw(Encoding::binary, nothing), "");
    // The length of 27 in 105B is one counting byte, 1A, and 26 characters; a zero byte evens it
    // out. The size 36 is given because the string contains zero bytes, at which a plain literal
    // would end.
    EXPECT_NE(file.find(std::string("\0\0\x10\x5B\x1AVELK-F: CGM driver 1994-06\0\0\0\x10\x62", 36)),
              std::string::npos);
    // Without metric sizes the picture has no ScaleMode, and its extent still comes to 10 by 12.
    EXPECT_EQ(draw(Encoding::clear_text, nothing, false), "");
    EXPECT_EQ(words(file.substr(file.find(" VDC_Type"))),
              "VDC_Type REAL ; INTEGER_Prec -32767 32767 ; REAL_Prec -32767. 32767. 5 ; INDEX_Prec -8191 8191 ; "
              "ColrPrec 255 ; ColrIndexPrec 32767 ; MaxColrIndex 32767 ; ColrValueExt 0, 0, 0 255,255,255 ; "
              "MF_ElemList \"DRAWINGPLUS\" ; CharSetList STD94 \"B\" STD94 \"`\" STD94 \"G\" STD94 \"K\" STD94 \"f\" "
              "STD94 \"A\" STD94 \"Y\" STD94 \"Z\" STD94 \"L\" STD94 \"`\" STD94 \"H\" ; "
              "BegMF_Defaults ; VDC_RealPrec -32767. 32767. 5 ; MarkerSizeMode ABSOLUTE ; "
              "VDC_Ext ( 0.0000 , 0.0000 ) ( 10.000 , 12.000 ) ; TextPrec STROKE ; CharSetIndex 2 ; "
              "ColrTable 0 255,255,255 0, 0, 0 255, 0, 0 0,255, 0 0, 0,255 0,255,255 255, 0,255 255,255, 0 ; "
              "EndMF_Defaults ; BegPic \"PICTURE 001\" ; BackColr 255,255,255 ; BegPicBody ; EndPic ; End_MF ;");
}

TEST_F(Metafiles, HaveLinesWithTheirAttributes) {
    EXPECT_EQ(words(draw(Encoding::clear_text,
                         [](Device& d) {
                             d.draw({1, 1});
                             d.draw({2, 2});
                             // An index above 255 turns into 1, which the reader has already, so
                             // no LineColr is expected.
                             d.set_colour(256);
                             d.set_line_code(4);
                             d.set_width_factor(20);
                             d.draw({3, 3});
                             d.set_line_code(2);
                             d.draw({4, 4});
                             d.set_line_code(9);
                             d.draw({5, 5});
                             d.set_marker_size(0);
                             // No MarkerType is expected here, as the reader begins with type 3;
                             // the next two markers do change it.
                             d.marker(8);
                             d.marker(9);
                             // The new width is written only with the next line, behind the marker
                             // that follows.
                             d.set_line_width(64);
                             d.marker(3);
                             d.draw({6, 6});
                         })),
              "Line ( 1.0000 , 1.0000 ) ( 2.0000 , 2.0000 ) ; LineWidth 2.0000 ; LineType 2 ; "
              "Line ( 2.0000 , 2.0000 ) ( 3.0000 , 3.0000 ) ; LineType 1 ; "
              "Line ( 4.0000 , 4.0000 ) ( 4.0000 , 4.0000 ) ; LineType -9 ; "
              "Line ( 4.0000 , 4.0000 ) ( 5.0000 , 5.0000 ) ; MarkerSize 0.30000 ; "
              "Marker ( 5.0000 , 5.0000 ) ; MarkerType 1 ; Marker ( 5.0000 , 5.0000 ) ; "
              "MarkerType 2 ; Marker ( 5.0000 , 5.0000 ) ; LineWidth 0.50000 ; Line ( 5.0000 , 5.0000 ) ( 6.0000 , "
              "6.0000 ) ;");
    const std::string long_line = draw(Encoding::binary, [](Device& d) {
        d.move({0, 0});
        for (int i = 0; i < 130; ++i) d.draw({1, 1});
    });
    // There are 131 points. The first line takes 128, and the second repeats the last of them to
    // stay connected and adds the other 3, so it has 4. Each line has four bytes of header and
    // eight for a point.
    EXPECT_EQ(long_line.size(), 4U + 128 * 8 + 4 + 4 * 8);
}

TEST_F(Metafiles, HaveAreas) {
    const auto triangle = [](Device& d, int style) {
        d.begin_area(style);
        polyline(d, {{1, 1}, {2, 1}, {2, 2}, {1, 1}});
        d.end_area();
    };
    // The start point is drawn twice but listed once, at the end.
    const std::string polygon = "Polygon ( 2.0000 , 1.0000 ) ( 2.0000 , 2.0000 ) ( 1.0000 , 1.0000 ) ;";
    EXPECT_EQ(words(draw(Encoding::clear_text,
                         [&](Device& d) {
                             triangle(d, 1);
                             d.set_fill_class(2, 0);
                             // The expected PatSize follows from the pixels: three cells of 0.5
                             // make 1.5 up, and three of 1 make 3 across.
                             d.define_pattern(4, 3, 3, std::array{0, 1, 0, 1, 1, 1, 0, 1, 0});
                             triangle(d, 4);
                             d.set_fill_class(1, 0);
                             triangle(d, 130);
                         })),
              "IntStyle SOLID ; " + polygon +
                  " PatTable 2 3 3 0 0 1 0 1 1 1 0 1 0 ; PatSize 0.0000 1.5000 3.0000 0.0000 ; PatIndex 2 ; "
                  "IntStyle PAT ; " +
                  polygon + " HatchIndex 3 ; IntStyle HATCH ; " + polygon);
    EXPECT_EQ(words(draw(Encoding::clear_text,
                         [](Device& d) { // cut at the window
                             d.begin_area(2);
                             polyline(d, {{1, 5}, {2, 2}, {3, 5}});
                             d.end_area();
                         })),
              "Polygon ( 2.0000 , 2.0000 ) ( 3.0000 , 5.0000 ) ( 1.0000 , 5.0000 ) ;");
    EXPECT_EQ(hex(draw(Encoding::binary,
                       [&](Device& d) {
                           // The length 0026 is 38 bytes: 24 for three corner points, 8 for four
                           // numbers and 6 for three colours. The corners (1, 1), (4, 0.5) and (4,
                           // 1) span three pixels of width 1 and one of height 0.5.
                           d.pixel_row(1, 2, std::array{7, 8, 9});
                       })),
              "413F0026"
              "000100000001000000040000000080000004000000010000"
              "0003000100000001"
              "000700080009");
    // Two colours in a pattern of the driver's own, which a reader is told once.
    const std::string generated = words(draw(Encoding::clear_text, [&](Device& d) {
        triangle(d, 152);
        triangle(d, 152);
    }));
    EXPECT_TRUE(generated.starts_with("PatTable 9 8 8 0 2 0 0 0 2 0 0 0 0 2 0 2 0 0 0 0 0 0 2 0 0 0 2 0")) << generated;
    EXPECT_TRUE(generated.ends_with("PatIndex 9 ; IntStyle PAT ; " + polygon + " " + polygon)) << generated;
    // Long elements go in parts.
    const std::string large = draw(Encoding::binary, [](Device& d) {
        d.begin_area(2);
        d.move({0, 0});
        for (int i = 1; i < 5000; ++i) d.draw({1, 1});
        d.draw({0, 0});
        d.end_area();
    });
    // The polygon has 5000 points, or 40000 bytes, sent as parts of 32766 and 7234. Besides these
    // there are the header and a length for each part, two bytes each.
    EXPECT_EQ(large.size(), 2U + 2 + 32766 + 2 + 40000 - 32766);
    // In the length FFFE the top bit says that another part follows, and the rest, 7FFE, is 32766.
    // The last part's 1C42 is 7234 with that bit clear.
    EXPECT_EQ(hex(large.substr(0, 4)), "40FFFFFE");
    EXPECT_EQ(hex(large.substr(4 + 32766, 2)), "1C42");
}

TEST_F(Metafiles, HaveTextsAndArcs) {
    const auto write = [](Device& d, std::string_view text, float height) {
        d.move({1, 1});
        d.set_up_point({1, 1 + height});
        // The base line grows by half a unit for each character, so texts of different lengths
        // keep the same proportions.
        d.set_base_line_end({1 + static_cast<float>(text.size()) / 2, 1});
        d.set_language(2);
        d.set_font(0);
        d.set_text_fractions(0.7F, 0.5F);
        d.text(text);
    };
    EXPECT_EQ(words(draw(Encoding::clear_text,
                         [&](Device& d) {
                             // Clear text doubles a quotation mark inside a string.
                             write(d, "5\" b\xF8y", 1);
                             // Nothing but the text is expected, because height and proportions
                             // are those already written.
                             write(d, "6", 1);
                             write(d, "", 1);
                             // A negative height turns the up direction down. The character height
                             // doubles from 0.5 to 1 while the width stays, so the expansion drops
                             // to 0.5.
                             write(d, "7", -2);
                             d.move({5, 5});
                             // The arc ends where the pen stands, which makes it a full circle.
                             d.arc({6, 5}, {5, 5}, 0);
                             // The element lists the directions from the centre to the end, (0,
                             // 1), and then to the start, (-1, 0), since its arcs run
                             // anticlockwise.
                             d.arc({6, 5}, {6, 6}, 1);
                         })),
              "CharHeight 0.50000 ; Text ( 1.0000 , 1.0000 ) FINAL \"5\"\" boy\" ; "
              "Text ( 1.0000 , 1.0000 ) FINAL \"6\" ; CharHeight 1.0000 ; CharExpan 0.50000 ; "
              "CharOri 0.0000 -1.0000 1.0000 0.0000 ; Text ( 1.0000 , 1.0000 ) FINAL \"7\" ; "
              "Circle ( 6.0000 , 5.0000 ) 1.0000 ; "
              "ArcCtr ( 6.0000 , 5.0000 ) ( 0.0000 , 1.0000 ) (-1.0000 , 0.0000 ) 1.0000 ;");
}

TEST_F(Metafiles, HaveAPictureForEachPage) {
    EXPECT_EQ(words(draw(Encoding::clear_text,
                         [](Device& d) {
                             // Only indices 254 and 255 exist here, so the third colour must be
                             // missing from the file.
                             d.set_colours(254, std::array{Rgb{1, 2, 3}, Rgb{4, 5, 6}, Rgb{7, 8, 9}});
                             // Colour 0 is also the background, which shows in the BackColr of the
                             // second picture.
                             d.set_colours(0, std::array{Rgb{9, 9, 9}});
                             polyline(d, {{1, 1}, {2, 2}});
                             // The line is still being collected at this point and must come out
                             // ahead of the first picture's end.
                             d.clear(0);
                         })),
              "ColrTable 254 1, 2, 3 4, 5, 6 ; ColrTable 0 9, 9, 9 ; Line ( 1.0000 , 1.0000 ) ( 2.0000 , 2.0000 ) ; "
              "EndPic ; BegPic \"PICTURE 002\" ; BackColr 9, 9, 9 ; ScaleMode METRIC 10.000 ; BegPicBody ;");
}
