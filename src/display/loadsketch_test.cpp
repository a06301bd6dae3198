#include "display/testing.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <sstream>

using namespace quav;
using quav::testing::DisplayedPanel;

namespace {

struct Extent {
    float x_min = 1e9F, x_max = -1e9F, y_min = 1e9F, y_max = -1e9F;
};

/// What the lines of a line code and colour reach in the last picture.
Extent extent(const std::vector<std::string>& drawn, const std::string& attribute) {
    Extent e;
    std::string colour, line_code;
    std::array<float, 2> from{};
    for (const std::string& line : drawn) {
        if (line.starts_with("colour")) colour = line;
        if (line.starts_with("line code")) line_code = line;
        std::istringstream words(line);
        std::string what;
        std::array<float, 2> to{};
        words >> what >> to[0] >> to[1];
        if (what == "draw" && (line_code == attribute || colour == attribute))
            for (const auto& [x, y] : {from, to})
                e = {std::min(e.x_min, x), std::max(e.x_max, x), std::min(e.y_min, y), std::max(e.y_max, y)};
        if (what == "draw" || what == "move") from = to;
    }
    return e;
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
    expect_extent(extent(drawn, "colour 3"), {-0.125F, 0.875F, -0.275F, -0.05625F});
    expect_extent(extent(drawn, "line code 4"), {-0.6F, 1.35F, -0.525F, 0.19375F});

    NamedField("MAS.REAL").put(NamedField("MAS.NAME").find("REL-FONT-SIZE"), 1.8F);
    display_load(2);
    const auto texts = panel.texts();
    for (const char* whole : {"Model (STF): PANELS1.1", "Component  : SHEAR", "and a simplified moment diagram",
                              "plat    =2.0E+04", "Maxbend =-1.235E+05"})
        EXPECT_NE(std::find(texts.begin(), texts.end(), whole), texts.end()) << whole;
    display_load(1, "PANELS1.9");
    EXPECT_NE(panel.database.messages().find("No such Capacity Model load"), std::string::npos);
}
