/*
 * Plots on real unit files through the device, reads the records back and compares the steps.
 * `words` gives the whole stream with its zeros and trailers, while `draw` keeps just the pen's
 * movements and sets a window in which one unit is one centimetre. The file writer outlives each
 * device and therefore remembers the last unit between tests. For this reason the tests that
 * expect an opening step use units of their own, 17 and 18.
 */
#include "graphics/drivers/penplot/penplot.h"

#include "platform/testing.h"
#include "services/system/files.h"
#include "services/system/units.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <functional>

using namespace quav;

namespace {

struct Step {
    float x, y;
    int code;
    // Positions may differ by less than 1e-4, as the float arithmetic of mapping and dashes is not
    // exact; codes must be equal.
    bool operator==(const Step& o) const {
        return std::abs(x - o.x) < 1e-4F && std::abs(y - o.y) < 1e-4F && code == o.code;
    }
    // GoogleTest finds this by its name and uses it to print steps when a comparison fails.
    friend void PrintTo(const Step& s, std::ostream* out) { *out << "(" << s.x << " " << s.y << " " << s.code << ")"; }
};

// Each call of `words` makes its own device and closes the unit before reading, so several plots
// can follow one another in a single test.
class PenPlots : public ::testing::Test {
protected:
    /// The words of the plot file.
    std::vector<float> words(const std::function<void(Device&)>& drawing, int unit = 14) {
        int status = 0;
        FILOPN(unit, "", "plot", "", "NEW", "UNFORMATTED", status);
        OpenOptions options;
        options.integers[0] = unit;
        PenPlot device(options);
        device.clear(0);
        device.begin_picture(1);
        drawing(device);
        device.end_picture();
        device.finish();
        FILCLS(unit, status);
        EXPECT_EQ(status, 0);

        std::vector<float> all;
        std::vector<std::byte> record;
        FILOPN(unit, "", "plot", "", "OLD", "UNFORMATTED", status);
        while (read_record(unit, record) == 0) {
            EXPECT_EQ(record.size(), 800U);
            // The reals are stored as raw 32-bit patterns, so the bytes are copied into a word and
            // reinterpreted, not converted.
            for (std::size_t i = 0; i + 4 <= record.size(); i += 4) {
                std::array<std::byte, 4> word{};
                std::copy_n(record.begin() + static_cast<std::ptrdiff_t>(i), 4, word.begin());
                all.push_back(std::bit_cast<float>(word));
            }
        }
        FILCLS(unit, status);
        return all;
    }
    /// What is drawn with pen 1 on the first page, in centimetres.
    std::vector<Step> draw(const std::function<void(Device&)>& drawing) {
        const std::vector<float> stream = words([&](Device& d) {
            // An extent of 80 around the centre 40 covers 0 to 80, the same numbers as the plot's
            // side in centimetres.
            const Axis side = {80, 40};
            d.set_window({side, side, side});
            drawing(d);
        });
        std::vector<Step> steps;
        // Stops at the end step, before the zeros and trailers could be taken for steps. Opening,
        // pen and page steps have codes above 3 and are dropped.
        for (std::size_t i = 0; i + 2 < stream.size() && stream[i + 2] != PenPlotFile::end; i += 3)
            if (stream[i + 2] <= PenPlotFile::move) steps.push_back({stream[i], stream[i + 1], int(stream[i + 2])});
        return steps;
    }
    static void line(Device& d, Point from, Point to) {
        d.move(from);
        d.draw(to);
    }
    quav::testing::TemporaryFolder folder;
};

} // namespace

TEST_F(PenPlots, AreRecordsOfSteps) {
    const auto one_line = [](Device& d) { line(d, {0.25F, 0.5F}, {0.75F, 0.5F}); };
    const std::vector<float> first = words(one_line, 17);
    // By threes: the opening with its unit, a new page, pen 1, the move, the draw and the end,
    // then the first zeros. No window is set here, so 0.25 of the side is 20 cm.
    const std::vector<float> begin = {0, 17, 6, 0, 0, 16, 1, 0, 12, 20, 40, 3, 60, 40, 2, 0, 0, 999, 0, 0};
    ASSERT_EQ(first.size(), 600U); // the plot and two trailers
    EXPECT_TRUE(std::equal(begin.begin(), begin.end(), first.begin()));
    EXPECT_EQ(first[199], 0);
    // The two trailers are records 2 and 3, each counting from -1 to -200.
    EXPECT_EQ(first[200], -1);
    EXPECT_EQ(first[599], -200);
    // The next file of the run on the same unit goes on where the last one ended.
    const std::vector<float> second = words(one_line, 17);
    // Skipping three words leaves out the opening step, which is the one difference between the
    // two plots.
    EXPECT_TRUE(std::equal(begin.begin() + 3, begin.end(), second.begin()));
    // Steps run on from record to record; an end that fills its record is followed by the trailers alone.
    for (const int draws : {61, 62, 128}) {
        const std::vector<float> many = words(
            [&](Device& d) {
                d.move({0, 0});
                for (int i = 0; i < draws; ++i) d.draw({0.5F, 0.5F});
            },
            17);
        // Page, pen, move and end are the four steps besides the draws; the unit is still 17, so
        // there is no opening.
        const std::size_t used = 3 * (4 + static_cast<std::size_t>(draws));
        // Rounds up to whole records and adds the trailers: 61 draws use 195 words and give 600,
        // 128 use 396 and give 800.
        EXPECT_EQ(many.size(), (used + 199) / 200 * 200 + 400) << draws;
        EXPECT_EQ(many[used - 1], 999) << draws;
    }
}

TEST_F(PenPlots, DrawLinesWithinThePlot) {
    EXPECT_EQ(draw([](Device& d) {
                  // The start is held at the left edge and the end at 160 and 80, twice the side
                  // across and one side up.
                  line(d, {-3, 20}, {200, 90});
                  // The arc still shifts the current point to its end, so the next line starts at
                  // (5, 5).
                  d.arc({4, 4}, {5, 5}, 0); // is not drawn
                  d.draw({6, 6});
                  // With line code 2 just the end points appear, each as a move and a draw to the
                  // same place.
                  d.set_line_code(2);
                  line(d, {1, 1}, {2, 2});
                  d.draw({3, 3});
              }),
              (std::vector<Step>{
                  {0, 20, 3}, {160, 80, 2}, {5, 5, 3}, {6, 6, 2}, {2, 2, 3}, {2, 2, 2}, {3, 3, 3}, {3, 3, 2}}));
    EXPECT_EQ(
        draw([](Device& d) {
            // The viewport runs from 1 to 2 sides, which puts x = 0 at 80 cm. The line's end would
            // be at 380 and is held at 320.
            d.set_viewport({Axis{1, 1.5F}, Axis{}, Axis{}}); // beyond two sides, paper is used as far as it is needed
            line(d, {0, 0}, {300, 0});
        }),
        (std::vector<Step>{{80, 0, 3}, {320, 0, 2}}));
    // The pattern goes on at a corner and begins anew after a move.
    EXPECT_EQ(draw([](Device& d) {
                  d.set_line_code(4);
                  line(d, {10, 10}, {10.4F, 10});
                  d.draw({10.4F, 10.4F});
                  // A draw of no length adds no step and does not disturb the pattern.
                  d.draw({10.4F, 10.4F});
                  line(d, {20, 20}, {20.1F, 20});
                  d.set_line_code(5);
                  // The dash ends at 30.25 and the gap at 30.375, where the draw to the same place
                  // is the dot; the last gap is cut off at 30.45.
                  line(d, {30, 30}, {30.45F, 30});
                  // At scale 4 the dash is 1 cm instead of 0.25, so it ends at 41 and the rest of
                  // the line falls into the gap.
                  d.write_tool(913, {}, std::array{4.0F});
                  line(d, {40, 40}, {41.2F, 40});
              }),
              (std::vector<Step>{{10, 10, 3},
                                 {10.25F, 10, 2},
                                 {10.4F, 10, 3},
                                 {10.4F, 10.1F, 3},
                                 {10.4F, 10.35F, 2},
                                 {10.4F, 10.4F, 3},
                                 {20, 20, 3},
                                 {20.1F, 20, 2},
                                 {30, 30, 3},
                                 {30.25F, 30, 2},
                                 {30.375F, 30, 3},
                                 {30.375F, 30, 2},
                                 {30.45F, 30, 3},
                                 {40, 40, 3},
                                 {41, 40, 2},
                                 {41.2F, 40, 3}}));
}

TEST_F(PenPlots, DrawMarkersAndTextsAsStrokes) {
    EXPECT_EQ(draw([](Device& d) {
                  // Half the marker is 0.5 * 0.05 * 80 = 2 cm, hence corners from 8 to 12 around
                  // the point. The draw that follows first moves back to the centre.
                  d.set_marker_size(0.05F); // of the plot's side
                  d.move({10, 10});
                  d.marker(1);
                  d.draw({11, 10});
              }),
              (std::vector<Step>{{8, 8, 3}, {12, 8, 2}, {10, 12, 2}, {8, 8, 2}, {10, 10, 3}, {11, 10, 2}}));

    // An upright text of two cells, 2 wide and 4 high. The letters take 0.7 and 0.5 of them.
    const auto text = [&](const char* characters) {
        return draw([&](Device& d) {
            d.move({20, 20});
            // The text runs towards greater y and its letters point towards smaller x.
            d.set_up_point({16, 20});
            d.set_base_line_end({20, 24});
            d.text(characters);
            d.draw({30, 30});
        });
    };
    // The accented letter must come out as the plain one. The escape ends before the I, which is
    // no hexadecimal digit.
    const std::vector<Step> steps = text("\xC9I");
    EXPECT_EQ(steps, text("EI"));
    EXPECT_EQ(steps[steps.size() - 2], (Step{20, 24, 3}));
    float highest = 20;
    float lowest = 20;
    float last = 0;
    // The last two steps belong to the line drawn after the text and are left out of the
    // measuring.
    for (const Step& s : std::span(steps).first(steps.size() - 2)) {
        highest = std::min(highest, s.x);
        lowest = std::max(lowest, s.x);
        last = std::max(last, s.y);
    }
    // Half of the 4 cm height is 2, and the top lies towards smaller x: 20 - 2 = 18.
    EXPECT_FLOAT_EQ(highest, 18);
    EXPECT_FLOAT_EQ(lowest, 20);
    // The second cell starts at 22, and its letter may take up to 0.7 * 2 = 1.4 cm, which ends at
    // 23.4.
    EXPECT_GT(last, 22);
    EXPECT_LT(last, 23.4F);
    // What remains is the move to the base line's end and the draw to (30, 30).
    EXPECT_EQ(text("").size(), 2U);
}

TEST_F(PenPlots, ChangePensAndPagesWhenSomethingIsDrawn) {
    const std::vector<float> stream = words(
        [](Device& d) {
            d.set_colour(3);
            d.set_colour(5);
            line(d, {0, 0}, {1, 1});
            // Pen 9 does not exist and becomes 1. Pen 5 is chosen again before anything is drawn,
            // so the file shows neither pen 1 nor the second clear, but takes pen 5 once more.
            d.set_colour(9);
            d.clear(0);
            d.set_colour(5);
            d.clear(0);
            // No move comes before this draw, so the line goes on from the last point without a
            // step of code 3.
            d.draw({0, 0});
        },
        18);
    const std::vector<float> expected = {0, 18, 6, 0,  0, 16, 5,  0, 12, 0, 0, 3, 80, 80,
                                         2, 0,  0, 16, 5, 0,  12, 0, 0,  2, 0, 0, 999};
    EXPECT_EQ(std::vector(stream.begin(), stream.begin() + 27), expected);
}
