/*
 * Checks the cube that CALWIN leaves in display_window() and when it resets the zoom or reports a
 * change. The tests write named records into a database, call CALWIN in one mode after another and
 * compare the outcome. The calls within a test build on each other: the window, the zoom and the
 * stored records carry over from step to step, so their order matters.
 */
#include "femodel/displaywindow.h"

#include "femodel/view.h"
#include "model/testing.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace quav;

namespace {

class Window : public ::testing::Test {
protected:
    Window() {
        // Both are shared state that outlives a test, so they are emptied before each one.
        display_window() = {};
        view() = {};
    }
    static int add(TextIn name, TextIn type, std::vector<float> corners) {
        int record = -1;
        int status = 0;
        DEFOCR("BCM.NAME", name, record, status);
        NamedField("BCM.TYP").put(record, type);
        NamedField("BCM.TAG").put(record, 1);
        // The filler of 1000 lies far from the models, so a window that counted unused corners of
        // a line would fail the comparison.
        corners.resize(12, 1000); // a line uses two corners
        NamedField("BCM.XYZ").put(record, corners);
        return record;
    }
    static void expect_window(std::array<float, 3> middle, float side) {
        for (std::size_t i = 0; i < 3; ++i) {
            // The box holds a low and a high bound for each axis in turn, at 2i and 2i + 1. The
            // side is the same for all three axes.
            EXPECT_FLOAT_EQ(display_window().centre[i], middle[i]) << i;
            EXPECT_FLOAT_EQ(display_window().box[2 * i], middle[i] - side / 2) << i;
            EXPECT_FLOAT_EQ(display_window().box[2 * i + 1], middle[i] + side / 2) << i;
        }
    }
    quav::testing::ModelDatabase database;
};

} // namespace

TEST_F(Window, HoldsTheSelectedModelsHoweverTheyAreTurned) {
    CALWIN(window_of_start, -1);
    // The side is the diagonal of the contents, which fits them at any turn: a cube of 100 gives
    // about 173.2, so each axis runs from -86.6 to 86.6.
    expect_window({0, 0, 0}, 100 * std::sqrt(3.0F));
    const int girder = add("G1", "GIR", {0, 0, 0, 3, 4, 0});
    CALWIN(window_of_models, 0);
    expect_window({1.5F, 2, 0}, 5);
    EXPECT_TRUE(view().reset);

    // The same models keep the zoom, others do not.
    display_window().zoom = 4;
    // Moving the end by 0.0005 still counts as the same models, while 3.002 below does not and
    // brings the zoom back to 1.
    NamedField("BCM.XYZ").put(girder, std::vector<float>{0, 0, 0, 3.0005F, 4, 0});
    CALWIN(window_of_models, 0);
    EXPECT_EQ(display_window().zoom, 4);
    NamedField("BCM.XYZ").put(girder, std::vector<float>{0, 0, 0, 3.002F, 4, 0});
    CALWIN(window_of_models, 0);
    EXPECT_EQ(display_window().zoom, 1);
    add("P1", "PLT", {0, 0, 12, 3, 0, 12, 3, 4, 12, 0, 4, 12});
    CALWIN(window_of_models, 0);
    expect_window({1.501F, 2, 6}, std::hypot(3.002F, 4.0F, 12.0F));

    // So does a mesh between two pictures of them.
    display_window().zoom = 4;
    CALWIN(window_of_mesh, -1);
    CALWIN(window_of_models, 0);
    EXPECT_EQ(display_window().zoom, 1);

    // With the state emptied, the window has to come from the records alone.
    database.reopen();
    display_window() = {};
    CALWIN(window_of_models, 0);
    expect_window({1.501F, 2, 6}, std::hypot(3.002F, 4.0F, 12.0F));
    for (const char* name : {"G1", "P1"}) NamedField("BCM.TAG").put(NamedField("BCM.NAME").find(name), 0);
    CALWIN(window_of_models, 0);
    expect_window({0, 0, 0}, 100 * std::sqrt(3.0F));
}

TEST_F(Window, OfTheDatabaseGrowsWithTheModelsAndMayBeDamaged) {
    CALWIN(window_of_start, -1);
    // Without models nothing is stored, so no window record may appear.
    CALWIN(window_grown_by_models, -1);
    EXPECT_EQ(NamedField("MAS.NAME").find("VELK-WINDOW"), -1);
    add("G1", "GIR", {0, 0, 0, 3, 4, 0});
    CALWIN(window_grown_by_models, -1);
    // The first model replaces the cube of 100 instead of widening it; otherwise the side would
    // stay near 173.
    expect_window({1.5F, 2, 0}, 5);
    add("G2", "GIR", {0, 0, 0, 3, 4, 12});
    // One NAN drops the whole model: its z of 50 must not count, so the depth stays 12 and the
    // side 13, from 3, 4 and 12.
    add("G3", "GIR", {0, 0, 0, 3, NAN, 50});
    CALWIN(window_grown_by_models, -1);
    expect_window({1.5F, 2, 6}, 13);
    // Only the stored window can tell here that the models add nothing new.
    display_window() = {};
    CALWIN(window_grown_by_models, -1);
    EXPECT_FALSE(display_window().changed);
    CALWIN(window_of_start, -1);
    expect_window({1.5F, 2, 6}, 13);

    // The corners of an assembly tell where its models are.
    int assembly = -1;
    int status = 0;
    DEFOCR("CMA.NAME", "A", assembly, status);
    for (const float x : {3.0F, 50.0F}) {
        // The corners at x = 3 lie within the stored window, those at 50 reach beyond it, so the
        // second pass alone reports a change.
        NamedField("CMA.LOC.XYZ").put(assembly, std::vector<float>{0, 0, 0, x, 0, 0, x, 4, 0, 0, 4, 0});
        add("AS1." + std::to_string(std::lround(x)), "STF", {0, 2, 0, x, 2, 0});
        display_window() = {};
        CALWIN(window_grown_by_models, -1);
        EXPECT_EQ(display_window().changed, x == 50);
    }

    // The last pair runs backwards, 5 before 4, which makes the stored window unusable and brings
    // back the cube of 100.
    NamedField("MAS.RARR").put(NamedField("MAS.NAME").find("VELK-WINDOW"), std::vector<float>{0, 1, 2, 3, 5, 4});
    CALWIN(window_of_start, -1);
    expect_window({0, 0, 0}, 100 * std::sqrt(3.0F));
}
