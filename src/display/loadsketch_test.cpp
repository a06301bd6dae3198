/*
 * Checks the load sketch by what reaches the recorded picture. Each test prepares a stiffener or a
 * small deck, shows a load and gets the picture back as lines of text, such as a move, a stroke, a
 * colour or a written text, in the order of drawing. extent, numbers and touches walk through
 * these lines; the first two carry along the last place, colour or line code, since a recorded
 * line tells only what it changes. Expected places are in the sketch's measure, where the panel's
 * longer side is 1.
 */
#include "display/testing.h"
#include "model/tables/loadkey.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <sstream>

using namespace quav;
using quav::testing::DisplayedPanel;

namespace {

struct Extent {
    // Starts inside out, so that the first stroke sets the bounds and a picture without a matching
    // stroke fails by its 1e9.
    float x_min = 1e9F, x_max = -1e9F, y_min = 1e9F, y_max = -1e9F;
};

/// What the lines of a line code and colour reach in the last picture.
Extent extent(const std::vector<std::string>& drawn, const std::string& attribute) {
    Extent e;
    std::string colour, line_code;
    std::array<float, 2> from{};
    for (const std::string& line : drawn) {
        // Colour and line code hold until the next change, so the last line of each kind is kept
        // whole and compared with the attribute.
        if (line.starts_with("colour")) colour = line;
        if (line.starts_with("line code")) line_code = line;
        std::istringstream words(line);
        std::string what;
        std::array<float, 2> to{};
        words >> what >> to[0] >> to[1];
        // Only strokes count, with both their ends; a move just tells where the next stroke
        // begins.
        if (what == "draw" && (line_code == attribute || colour == attribute))
            for (const auto& [x, y] : {from, to})
                e = {std::min(e.x_min, x), std::max(e.x_max, x), std::min(e.y_min, y), std::max(e.y_max, y)};
        if (what == "draw" || what == "move") from = to;
    }
    return e;
}

struct Written {
    std::string text;
    float x, y;
};

/// The numbers of the last picture, and where they begin.
std::vector<Written> numbers(const std::vector<std::string>& drawn) {
    std::vector<Written> found;
    std::array<float, 2> at{};
    for (const std::string& line : drawn) {
        std::istringstream words(line);
        std::string what, text;
        words >> what;
        if (what == "move") words >> at[0] >> at[1];
        // Only the first word is looked at. In the legend that is a name such as plat, so its
        // values are passed over, while the numbers at edges and moments stand alone.
        if (what == "text" && words >> text && text.find("E+0") != std::string::npos && !text.starts_with("="))
            found.push_back({text, at[0], at[1]});
    }
    return found;
}

/// Whether a line begins or ends at a place.
bool touches(const std::vector<std::string>& drawn, float x, float y) {
    return std::any_of(drawn.begin(), drawn.end(), [&](const std::string& line) {
        std::istringstream words(line);
        std::string what;
        std::array<float, 2> at{};
        words >> what >> at[0] >> at[1];
        return (what == "move" || what == "draw") && std::hypot(at[0] - x, at[1] - y) < 1e-4F;
    });
}

void expect_extent(const Extent& found, const Extent& expected) {
    EXPECT_NEAR(found.x_min, expected.x_min, 1e-4);
    EXPECT_NEAR(found.x_max, expected.x_max, 1e-4);
    EXPECT_NEAR(found.y_min, expected.y_min, 1e-4);
    EXPECT_NEAR(found.y_max, expected.y_max, 1e-4);
}

} // namespace

TEST(LoadSketch, ShowsStressesOutsideThePanelAndItsTextsWhole) {
    DisplayedPanel panel;
    quav::testing::load_stiffener();
    using quav::testing::display_load;
    display_load(1);
    const auto drawn = panel.drawn();
    // The strip is 0.21875 wide for a length of 1: -0.275 + 0.21875 = -0.05625.
    expect_extent(extent(drawn, "colour 3"), {-0.125F, 0.875F, -0.275F, -0.05625F});
    // The base lines stand 0.225 outside the panel, at x = -0.35 and 1.1. The largest stress is
    // negative and goes 0.25 further out, to -0.6 and 1.35; the stresses below and above reach a
    // tenth of that, from -0.5 to -0.525 and from 0.16875 to 0.19375.
    expect_extent(extent(drawn, "line code 4"), {-0.6F, 1.35F, -0.525F, 0.19375F});

    // Larger letters need more room, and still each text must arrive as one whole line.
    NamedField("MAS.REAL").put(NamedField("MAS.NAME").find("REL-FONT-SIZE"), 1.8F);
    display_load(2);
    const auto texts = panel.texts();
    for (const char* whole : {"Model (STF): PANELS1.1", "Component  : SHEAR", "and a simplified moment diagram",
                              "plat    =2.0E+04", "Maxbend =-1.235E+05"})
        EXPECT_NE(std::find(texts.begin(), texts.end(), whole), texts.end()) << whole;
    display_load(1, "PANELS1.9");
    EXPECT_NE(panel.database.messages().find("No such Capacity Model load"), std::string::npos);
}

TEST(LoadSketch, DrawsEveryValueAtItsPlace) {
    DisplayedPanel panel;
    quav::testing::load_stiffener();
    int record = -1;
    FNDPAR("CML", "PANELS1.1", "LC1", record);
    const auto put = [&](const char* field, const std::vector<float>& values) {
        NamedField(field).put(record, values);
    };
    // At 90 degrees only the imaginary parts act, with the other sign.
    NamedField("CML.CPX").put(record, 1);
    // Four edges with two points each, which makes the eight positions and stresses below.
    NamedField("CML.UNR.INT").put(record, std::array{4, 2, 2, 2, 2});
    NamedField("CML.AUX.FLG").put(record, std::vector<int>(10, 1));
    put("CML.UNR.PAR", {0, 1, 0, 1, 0, 1, 0, 1});
    // Far larger than the imaginary parts, so a share of the real ones at 90 degrees would upset
    // the scale and with it the places.
    put("CML.UNR.SIGR", std::vector<float>(8, 9e6F));
    put("CML.UNR.TAUR", std::vector<float>(8, 9e6F));
    put("CML.UNR.SIGI", {-1e5F, -2e5F, -3e5F, -4e5F, -5e5F, -6e5F, -7e5F, -8e5F});
    put("CML.UNR.TAUI", {-8e5F, 0, 0, 0, 0, 0, 0, -4e5F});
    put("CML.REDR", std::vector<float>(5));
    // With the sign turned, 1.1E+05 and 1.2E+05 belong to the right and left edges, 1.3E+05 and
    // 1.4E+05 to the lower and upper ones, and 1.5E+05 is the shear.
    put("CML.REDI", {-1.1e5F, -1.2e5F, -1.3e5F, -1.4e5F, -1.5e5F});
    put("CML.AUX.VALR", std::vector<float>(10));
    // The first four go to the legend and the next three are the moments. The last three are taken
    // from those to get the FE model's: 4, 6 and 8 less 1, 2 and 4 leave 3, 4 and 4 times 1E+05.
    put("CML.AUX.VALI", {-2.1e5F, -2.2e5F, -2.3e5F, -2.4e5F, -4e5F, -6e5F, -8e5F, -1e5F, -2e5F, -4e5F});
    const auto show = [](const char* component) {
        int status = 0;
        quav::testing::Arguments()
            .text("BCMNAM", "PANELS1.1")
            .text("RESNAM", "LC1")
            .integer("CMLCMP", *component == 'N' ? 1 : 2);
        XSPREA("CMLANG", 90, status);
        DSPMAI(Picture::load);
        return DisplayedPanel::drawn();
    };

    // The panel runs from (-0.125, -0.275) to (0.875, -0.05625). Edges, the moments and those of the FE model:
    const auto normal = show("NORMAL");
    // The largest stress, 8E+05, gets the height of 0.25, so the first one, 1E+05, ends 0.03125
    // above its base line at -0.5, which is -0.46875. The largest moment, 8E+05, gets 0.35 below
    // the base line at 0.79375, so 4E+05 ends at 0.61875.
    const std::vector<std::array<float, 2>> ends = {
        {-0.125F, -0.46875F}, {0.875F, -0.4375F},     {1.00625F, -0.275F}, {0.975F, -0.05625F}, {0.875F, 0.0125F},
        {-0.125F, -0.01875F}, {-0.13125F, -0.05625F}, {-0.1F, -0.275F},    {-0.125F, 0.61875F}, {0.375F, 0.53125F},
        {0.875F, 0.44375F},   {-0.125F, 0.6625F},     {0.375F, 0.61875F},  {0.875F, 0.61875F}};
    for (const auto& [x, y] : ends) EXPECT_TRUE(touches(normal, x, y)) << x << " " << y;

    // Each number gets its rough place in words. The order is that of drawing: start and end of
    // each edge, counterclockwise from the lower one, then the three moments.
    std::vector<std::string> found;
    for (const auto& [text, x, y] : numbers(normal))
        found.push_back(text +
                        (x < 0.2F   ? " left"
                         : x > 0.5F ? " right"
                                    : "") +
                        (y < -0.275F  ? " below"
                         : y > -0.05F ? " above"
                                      : ""));
    const std::vector<std::string> expected = {"1.3E+05 left below",  "1.4E+05 right below", "1.1E+05 right below",
                                               "1.2E+05 right above", "1.4E+05 right above", "1.3E+05 left above",
                                               "1.2E+05 left above",  "1.1E+05 left below",  "4.0E+05 left above",
                                               "6.0E+05 above",       "8.0E+05 right above"};
    EXPECT_EQ(found, expected);
    for (const char* text : {"text plat    =2.1E+05", "text Maxbend =2.2E+05", "text pdfl    =2.3E+05",
                             "text pbst    =2.4E+05", "text Phase angle: 90.0"})
        EXPECT_EQ(std::count(normal.begin(), normal.end(), text), 1) << text;

    const auto shear = show("SHEAR");
    // Only the first and the last shear stress are not 0: 8E+05 goes up by 0.25 from -0.5, and
    // 4E+05 goes 0.125 to the right from -0.35.
    EXPECT_TRUE(touches(shear, -0.125F, -0.25F));
    EXPECT_TRUE(touches(shear, -0.225F, -0.275F));
    EXPECT_EQ(std::count(shear.begin(), shear.end(), "text 1.5E+05"), 8);
    NamedField("CML.CPX").put(record, 2);
    const auto scan = show("NORMAL");
    EXPECT_EQ(std::count(scan.begin(), scan.end(), "text Phase angle: 90.0"), 1);
}

TEST(LoadSketch, ShowsTheMomentsOfAShortGirderBesideItAndNoNumberOnAnother) {
    DisplayedPanel panel;
    quav::testing::Panel deck;
    deck.name = "DECK";
    // The girder has (3.2 + 2.8) / 2 = 3 of the length to support. The stiffeners divide 2.1 as 1
    // : 2 : 1, into 0.525, 1.05 and 0.525.
    deck.lengths = {6, 2.1F};
    deck.girders = {3.2F, 2.8F};
    deck.stiffeners = {{1, 2, 1}, {1, 1}};
    int status = 0;
    CURCOD(Access::store, "API", status); // checks whole panels, too
    ASSERT_TRUE(deck.create());
    quav::testing::load_model("DECKG1", {"fx1", "fx2", "fy1", "Mbend1", "Mbmid", "Mbend2"},
                              {-6e5F, 5e5F, -1.2e6F, -8e4F, 1.2e5F, -1.2e5F});
    quav::testing::display_load(1, "DECKG1");
    const auto drawn = panel.drawn();
    // The girder's length is 0.7 of the width that it supports.
    const Extent moments = extent(drawn, "line code 5");
    EXPECT_NEAR(moments.y_min, 0, 1e-4);
    EXPECT_NEAR(moments.y_max, 0.7F, 1e-4);

    // It stands in the middle of the plating before it, a stiffener likewise.
    EXPECT_TRUE(touches(drawn, 1.6F / 3 - 0.175F, 0.7F));
    quav::testing::load_model("DECKS1.1", {"fx1"}, {-6e5F});
    quav::testing::display_load(1, "DECKS1.1");
    const auto stiffener = panel.drawn();
    EXPECT_TRUE(touches(stiffener, 0.875F, 0.525F / 2 / 3.2F - 0.275F));
    // The strip is (0.525 + 1.05) / 2 = 0.7875 wide and 3.2 long.
    expect_extent(extent(stiffener, "colour 3"), {-0.125F, 0.875F, -0.275F, 0.7875F / 3.2F - 0.275F});
    quav::testing::load_model("DECKO", {"fx1"}, {-6e5F});
    quav::testing::display_load(1, "DECKO");
    const Extent girders = extent(panel.drawn(), "colour 2");
    // A spacing of 3 in a length of 6 leaves one girder, in the middle; it is 2.1 / 6 = 0.35 long.
    EXPECT_NEAR(girders.x_min, 0.5F, 1e-4);
    EXPECT_NEAR(girders.x_max, 0.5F, 1e-4);
    EXPECT_NEAR(girders.y_max, 0.35F, 1e-4);

    // drawn still holds the girder's picture, with eight numbers at the edges and three at the
    // moments.
    const std::vector<Written> texts = numbers(drawn);
    EXPECT_EQ(texts.size(), 11U);
    constexpr float letter = 0.025F, line = 0.05F;
    for (std::size_t i = 0; i < texts.size(); ++i)
        for (std::size_t j = 0; j < i; ++j) {
            const Written& a = texts[i];
            const Written& b = texts[j];
            // A little less strict than write_number, which keeps 0.9 of a line and adds a tenth
            // to each width, so rounding does not decide the result.
            EXPECT_FALSE(std::abs(a.y - b.y) < 0.8F * line && a.x < b.x + letter * static_cast<float>(b.text.size()) &&
                         b.x < a.x + letter * static_cast<float>(a.text.size()))
                << a.text << " on " << b.text;
        }
}
