/*
 * Checks the view actions by what becomes of the model's points and axes. The fixture displays a
 * panel so that there is a display window; its helpers put options and values into the parameter
 * store and run VIEROT or VIEZOM, as a command would. The tests then measure the current
 * transformation through `seen` and `step` instead of looking at pixels. They cover viewer
 * positions, relative turns, a change of window, and zooming, panning and framing.
 */
#include "display/view.h"

#include "display/testing.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace quav;
using Given = quav::testing::Arguments;
using Vector = std::array<float, 3>;

namespace {

class Views : public ::testing::Test {
protected:
    // The panel is a member and therefore exists before this body runs, although it is declared
    // last.
    Views() {
        Given().text("BCMNAM", "ALL");
        DSPMAI(Picture::capacity_models);
    }
    // The values must be in the store before the action runs, since the actions take no arguments.
    // What an earlier call stored under another key is not cleared here.
    static void act(void (*action)(), const char* key, const char* option,
                    std::initializer_list<std::pair<const char*, float>> values = {}) {
        int status = 0;
        Given().text(key, option);
        for (const auto& [name, value] : values) XSPREA(name, value, status);
        action();
    }
    static void rotate(const char* option, float angle) { act(VIEROT, "ROTAOPT", option, {{"ANGLE", angle}}); }
    static void look_from(float x, float y, float z) {
        act(VIEROT, "ROTAOPT", "POSITION", {{"XMODEL", x}, {"YMODEL", y}, {"ZMODEL", z}});
    }
    static void zoom(const char* option, float x1, float y1, float x2, float y2) {
        act(VIEZOM, "ZOOMOPT", option, {{"XNDC1", x1}, {"YNDC1", y1}, {"XNDC2", x2}, {"YNDC2", y2}});
    }
    /// Where the picture shows a point, as seen from its middle: to the right, upwards, towards the viewer.
    static Vector seen(Vector p) {
        USRWIN(p[0], p[1], p[2], p[0], p[1], p[2]);
        for (std::size_t i = 0; i < 3; ++i) p[i] -= display_window().middle[i];
        return p;
    }
    /// The same for the step from one point to another.
    static Vector step(Vector to) {
        const Vector from = seen({0, 0, 0});
        to = seen(to);
        for (std::size_t i = 0; i < 3; ++i) to[i] -= from[i];
        return to;
    }
    static void expect_near(const Vector& a, const Vector& b) {
        for (std::size_t i = 0; i < 3; ++i) EXPECT_NEAR(a[i], b[i], 2e-5F) << i;
    }
    quav::testing::DisplayedPanel panel;
};

// The middle of the panel's display window, which turning must leave where it is.
constexpr Vector middle = {1.6F, 1.4F, 0};

} // namespace

TEST_F(Views, FromAPositionHaveTheModelUpright) {
    look_from(0, -1, 0);
    expect_near(step({1, 0, 0}), {1, 0, 0});
    expect_near(step({0, 0, 1}), {0, 1, 0});
    look_from(5, 0, 0);
    expect_near(step({0, 1, 0}), {1, 0, 0});
    expect_near(step({0, 0, 1}), {0, 1, 0});
    look_from(0, 0, 3);
    expect_near(step({1, 0, 0}), {1, 0, 0});
    expect_near(step({0, 1, 0}), {0, 1, 0});
    expect_near(step({0, 0, 1}), {0, 0, 1});
    // The direction is about -66.8 degrees, which gives an azimuth of 383.2 and an elevation of
    // about -33.3. The way from the origin to the viewer then points straight out of the picture
    // at its full length, the root of 83.
    look_from(3, -7, 5);
    const float distance = std::hypot(3.0F, 7.0F, 5.0F);
    expect_near(step({3, -7, 5}), {0, 0, distance});
    expect_near(seen(middle), {0, 0, 0});
}

TEST_F(Views, AreTurnedByMovingTheViewer) {
    const struct {
        const char* option;
        Vector x, y; // what the picture shows of the model's axes
    } turns[] = {{"UP", {1, 0, 0}, {0, 0, 1}},      {"DOWN", {1, 0, 0}, {0, 0, -1}},  {"LEFT", {0, 0, -1}, {0, 1, 0}},
                 {"RIGHT", {0, 0, 1}, {0, 1, 0}},   {"CLOCK", {0, 1, 0}, {-1, 0, 0}}, {"X-AXIS", {1, 0, 0}, {0, 0, 1}},
                 {"Y-AXIS", {0, 0, -1}, {0, 1, 0}}, {"Z-AXIS", {0, 1, 0}, {-1, 0, 0}}};
    // Each turn starts again from above, or the turns would add up. From there the model's axes
    // fall on the screen's, so X-AXIS has the same result as UP, Y-AXIS as LEFT and Z-AXIS as
    // CLOCKWISE, here shortened to CLOCK.
    for (const auto& turn : turns) {
        SCOPED_TRACE(turn.option);
        look_from(0, 0, 1);
        rotate(turn.option, 90);
        expect_near(step({1, 0, 0}), turn.x);
        expect_near(step({0, 1, 0}), turn.y);
        expect_near(seen(middle), {0, 0, 0});
    }
    // The screen's axes stay, the model's turn with it.
    look_from(0, -1, 0);
    rotate("Z-AXIS", 90);
    expect_near(step({0, 0, 1}), {0, 1, 0});
    expect_near(step({0, 1, 0}), {-1, 0, 0});
}

TEST_F(Views, FollowANewWindowAndKeepTheUsersRotation) {
    look_from(0, 0, 1);
    rotate("CLOCKWISE", 90);
    panel.select({"PANELP1.4"});
    DSPMAI(Picture::none);
    expect_near(seen({1.6F, 2.45F, 0}), {0, 0, 0});
    expect_near(step({1, 0, 0}), {0, 1, 0});
    // After a new window, VIEW FRAME leads back to the viewer's position.
    act(VIEZOM, "ZOOMOPT", "FRAME");
    expect_near(step({1, 0, 0}), {1, 0, 0});
    // The first FRAME has cleared the reset flag, so this turn survives the next one.
    rotate("CLOCKWISE", 90);
    act(VIEZOM, "ZOOMOPT", "FRAME");
    expect_near(step({1, 0, 0}), {0, 1, 0});
    // And to an absolute rotation that was asked for.
    act(VIEROT, "ROTAOPT", "TO", {{"RX", 0.0F}, {"RY", 0.0F}, {"RZ", 90.0F}});
    rotate("X-AXIS", 30);
    panel.select({"PANELP1.1"});
    DSPMAI(Picture::none);
    act(VIEZOM, "ZOOMOPT", "FRAME");
    expect_near(step({1, 0, 0}), {0, -1, 0});
}

TEST_F(Views, AreZoomedAndMovedWithinTheWindow) {
    // The display shows the window between 0.25 and 1.25 across and 0 and 1 upwards.
    const float side = display_window().box[1] - display_window().box[0];
    look_from(0, 0, 1);
    // The frame is 0.5 wide, so the zoom is 2. Its middle is at 0.75 across, the window's own
    // middle, and at 0.375 upwards, which is 0.125 of the side below the middle.
    zoom("IN", 0.5F, 0.25F, 1, 0.5F);
    expect_near(step({1, 0, 0}), {2, 0, 0});
    expect_near(seen({1.6F, 1.4F - 0.125F * side, 0}), {0, 0, 0});
    rotate("CLOCKWISE", 90);
    expect_near(seen({1.6F, 1.4F - 0.125F * side, 0}), {0, 0, 0});
    rotate("CLOCKWISE", -90);
    // A quarter of the picture's width, whatever the zoom; in the model's own measure it is half
    // as much here.
    zoom("PAN", 0.75F, 0.5F, 1, 0.5F);
    expect_near(seen({1.6F, 1.4F - 0.125F * side, 0}), {0.25F * side, 0, 0});
    // A frame without extent must leave the view alone, as its side would be a divisor.
    for (const char* option : {"IN", "OUT"}) {
        zoom(option, 0.5F, 0.5F, 0.5F, 0.5F);
        expect_near(step({1, 0, 0}), {2, 0, 0});
    }
    // The side of 0.25 makes the zoom 2 * 0.25 = 0.5.
    zoom("OUT", 0.5F, 0.25F, 0.75F, 0.5F);
    expect_near(step({1, 0, 0}), {0.5F, 0, 0});
    EXPECT_FLOAT_EQ(display_window().zoom, 0.5F);
    view().reset = false;
    // Each frame asks for a factor of about 1000. The zoom goes from 0.5 to 500, then by the
    // remaining 200 to the limit of 1e5, and stays there, so that FRAME can still restore the
    // view.
    for (int i = 0; i < 12; ++i) zoom("IN", 0.4F, 0.25F, 0.401F, 0.251F); // by accident
    act(VIEZOM, "ZOOMOPT", "FRAME");
    expect_near(seen(middle), {0, 0, 0});
    expect_near(step({1, 0, 0}), {1, 0, 0});
    look_from(0, 0, 1); // shows the whole window again
    // With the flag off, FRAME has to undo the zoom and keep the rotation in force, without going
    // back to the stored position.
    view().reset = false;
    act(VIEZOM, "ZOOMOPT", "FRAME");
    expect_near(step({1, 0, 0}), {1, 0, 0});
    zoom("IN", 0.5F, 0.25F, 1, 0.5F);
    act(VIEZOM, "ZOOMOPT", "FRAME");
    expect_near(step({1, 0, 0}), {1, 0, 0});
    expect_near(seen(middle), {0, 0, 0});
}
