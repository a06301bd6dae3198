/*
 * Drives the public routines against a Recorder and compares the lines it wrote down. The fixture
 * maps user coordinates 0 to 10 onto NDC 0 to 1, so a line at x = 2 is logged as "draw 0.2".
 * Reading the log empties it, which is why a bare drawn() stands before a step whose output alone
 * matters.
 */
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/testing.h"

#include <gtest/gtest.h>

#include <array>

using namespace quav;
using quav::testing::Recorder;
using Log = std::vector<std::string>;
using Names = std::vector<int>;

namespace {

/// A device with windows. What it is told of frames and attributes is left out.
class StoredPictures : public ::testing::Test {
protected:
    void SetUp() override {
        VELK();
        // Resets the recorder's presets, so the answers below have to follow it, and they have to
        // precede NITDEV, which opens the device.
        Recorder::enter();
        Recorder::answer = {Abilities::redraws, Abilities::highlights,
                            Abilities::colour_table | Abilities::pixels | Abilities::fills};
        Recorder::data_reals = {1, 1, 10000, 0.2F, 0.001F};
        NITDEV(Recorder::type);
        int buffer = 0;
        // Pictures that are retained need a buffer; without one BGNPIC reports an error.
        ALOBUF(500, 500, 10, buffer);
        WINDW(std::array{0.F, 10.F, 0.F, 10.F});
        VPORT(std::array{0.F, 1.F, 0.F, 1.F});
        Recorder::take();
    }
    void TearDown() override {
        Recorder::answer = {};
        Recorder::data_reals.clear();
        Recorder::places.clear();
    }
    static void line(float x0, float y0, float x1, float y1) {
        LINE(x0, y0, 0);
        LINE(x1, y1, 1);
    }
    static void picture(int identifier, int retained, float x) {
        RETAIN(retained);
        BGNPIC(identifier);
        line(x, 1, x, 2);
        ENDPIC();
        RETAIN(0);
    }
    /// The x of the lines drawn, and where.
    static Log drawn() {
        Log lines;
        for (const std::string& line : Recorder::take())
            for (const char* shown : {"draw", "clear", "select", "highlight"})
                if (line.starts_with(shown)) lines.push_back(line.substr(0, line.find(' ', line.find(' ') + 1)));
        return lines;
    }
    static Names hit(float x, float y) {
        Recorder::places = {{x, y, 0}};
        std::array<int, 10> names{};
        int tool = 3;
        int count = 0;
        SMPHIT(tool, 10, names, count);
        return {names.begin(), names.begin() + count};
    }
    static Names next_hit() {
        std::array<int, 10> names{};
        int count = 0;
        NXTHIT(10, names, count);
        // A negative count is returned as the only element, which tells "no further answer" from
        // an empty hit.
        if (count < 0) return {count};
        return {names.begin(), names.begin() + count};
    }
};

} // namespace

TEST_F(StoredPictures, AreDrawnAgainWhenAWindowChanges) {
    picture(1, 0, 1); // without RETAIN
    picture(2, 1, 2);
    picture(3, 1, 3);
    EXPECT_EQ(drawn(), (Log{"draw 0.1", "draw 0.2", "draw 0.3"}));
    VISPIC(2, 0);
    EXPECT_EQ(drawn(), (Log{"clear 1", "draw 0.1", "draw 0.3"}));
    DELPIC(2); // not seen, so nothing changes
    EXPECT_EQ(drawn(), Log{});
    // Changes no picture on the screen yet; the new order shows at the next redraw.
    PRIPIC(3, 5);
    picture(4, 1, 4);
    drawn();
    REDRAW();
    EXPECT_EQ(drawn(), (Log{"clear 0", "draw 0.1", "draw 0.4", "draw 0.3"}));
    HGHPIC(4, 2);
    EXPECT_EQ(drawn(), (Log{"clear 1", "draw 0.1", "highlight 1", "draw 0.4", "highlight 0", "draw 0.3"}));
    // Removing the old picture 4 redraws the window with 1 and 3. The new one is then drawn by its
    // own ENDPIC, hence last in spite of the higher priority of 3, and without the old highlight.
    picture(4, 1, 5); // takes the place of the old one
    EXPECT_EQ(drawn(), (Log{"clear 1", "draw 0.1", "draw 0.3", "draw 0.5"}));
    CLRDEV(Recorder::type, 0);
    drawn();
    REDRAW();
    EXPECT_EQ(drawn(), (Log{"clear 0"}));
}

TEST_F(StoredPictures, MayBeDeletedWhileTheyAreDrawn) {
    RETAIN(1);
    BGNPIC(1);
    line(1, 1, 1, 2);
    // From here the store has no open picture, so the second line is dropped and ENDPIC draws
    // nothing.
    DELPIC(1);
    line(2, 1, 2, 2);
    ENDPIC();
    drawn();
    REDRAW();
    EXPECT_EQ(drawn(), Log{"clear 0"});
}

TEST_F(StoredPictures, BelongToTheirWindow) {
    picture(1, 1, 1);
    // The new window becomes the selected one, so picture 2 belongs to it.
    NITDWI(2, 2, 1);
    picture(2, 1, 2);
    SELDWI(1);
    picture(3, 1, 3);
    drawn();
    RDRDWI(2);
    // The store goes to window 2 for the replay and then back to the application's window.
    EXPECT_EQ(drawn(), (Log{"clear 2", "select 2", "draw 0.2", "select 1"}));
    CLRDWI(1);
    drawn();
    REDRAW();
    EXPECT_EQ(drawn(), (Log{"clear 0", "select 2", "draw 0.2", "select 1"}));
    // The recorder ignores the selection while this is set, and the store, reading it, keeps
    // window 1.
    Recorder::pending_status = 1001; // no such window
    SELDWI(7);
    drawn();
    picture(4, 0, 4);
    EXPECT_EQ(drawn(), (Log{"draw 0.4"})); // still in window 1
}

TEST_F(StoredPictures, GiveTheNamesOfWhatWasPicked) {
    RETAIN(1);
    BGNPIC(7);
    line(1, 1, 9, 1); // outside all names
    BGNNAM(4093);
    BGNNAM(1);
    POLY(std::array{2.F, 4.F, 4.F, 2.F}, std::array{2.F, 2.F, 4.F, 4.F}, 4, 1);
    ENDNAM();
    BGNNAM(2);
    POLY(std::array{3.F, 6.F, 6.F, 3.F}, std::array{2.F, 2.F, 4.F, 4.F}, 4, 2); // only its edges
    ENDNAM();
    ENDNAM();
    ENDPIC();
    BGNPIC(8);
    BGNNAM(5);
    line(2, 5, 8, 5);
    ENDNAM();
    ENDPIC();

    EXPECT_EQ(hit(0.5F, 0.1F), Names{});
    // In NDC the filled square covers 0.2 to 0.4. The outline starts at x = 0.3, so it is not
    // touched here.
    EXPECT_EQ(hit(0.25F, 0.3F), (Names{7, 4093, 1}));
    EXPECT_EQ(next_hit(), Names{});
    EXPECT_EQ(next_hit(), Names{-1}); // there was none before
    // On the left edge of the outline and inside the square, so both answer, in drawing order.
    EXPECT_EQ(hit(0.3F, 0.3F), (Names{7, 4093, 1}));
    EXPECT_EQ(next_hit(), (Names{7, 4093, 2}));
    // Inside the outline but away from its edges.
    EXPECT_EQ(hit(0.5F, 0.3F), Names{});
    EXPECT_EQ(hit(0.5F, 0.5F), (Names{8, 5}));
    LPSPIC(8, 0);
    EXPECT_EQ(hit(0.5F, 0.5F), Names{});

    // A polygon around the place takes part in it for touched, and whole names for the lowest widths.
    HITPOL(std::array{-0.15F, 0.15F, 0.15F, -0.15F}, std::array{-0.15F, -0.15F, 0.15F, 0.15F}, 4);
    for (const auto& [width, names] :
         {std::pair{-10.5F, Names{7, 4093, 1}}, {-20.5F, {7, 4093, 1}}, {-30.5F, {7, 4093, 1}}}) {
        Recorder::aperture = width;
        EXPECT_EQ(hit(0.3F, 0.3F), names) << width;
    }
    Recorder::aperture = -20.5F;
    // Around 0.28 the polygon reaches from 0.13 to 0.43 in x and holds the whole square, but not
    // the outline, which goes on to 0.6.
    EXPECT_EQ(hit(0.28F, 0.3F), (Names{7, 4093, 1}));
    EXPECT_EQ(next_hit(), Names{}); // the second one reaches beyond the polygon
    Recorder::aperture = 0.01F;
}

TEST_F(StoredPictures, AreKeptWithoutADevice) {
    NITDEV(0);
    picture(1, 1, 1);
    std::array<int, 4> data{};
    DATBUF(data, 4);
    // The values are free words, free words again, the size asked for and the extensions in use.
    // One short picture fits into the 500 words, so there is no extension.
    EXPECT_EQ(data[2], 500);
    EXPECT_LT(data[0], 500);
    EXPECT_EQ(data[3], 0);
    DELPIC(1);
    DATBUF(data, 4);
    EXPECT_EQ(data[0], 500);
    EXPECT_EQ(drawn(), Log{});
}
