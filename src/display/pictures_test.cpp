/*
 * Drives the drawing actions against a recording device and compares what reaches it, line by
 * line. A test puts arguments into the parameter store with Given() or XSPREA, calls the action,
 * and then reads the record through drawn(), texts() or Recorder::take(). Reading also empties the
 * record, so a bare call before an action throws away what earlier steps drew. Most pictures are
 * built by display_models() and then repeated with Picture::none, which must give the same content
 * from the current view and settings.
 */
#include "display/polygons.h"
#include "display/testing.h"
#include "display/view.h"

#include <gtest/gtest.h>

using namespace quav;
using Given = quav::testing::Arguments;
using quav::testing::DisplayedPanel;
using quav::testing::Recorder;
using Lines = std::vector<std::string>;

namespace {

void display_models(const char* name = "ALL") {
    Given().text("BCMNAM", name);
    DSPMAI(Picture::capacity_models);
}

// Gives all three angles, so that no RX or RY of an earlier command in the store tilts the view.
void turn_in_plane(float angle) {
    int status = 0;
    Given().text("ROTAOPT", "TO");
    XSPREA("RX", 0, status);
    XSPREA("RY", 0, status);
    XSPREA("RZ", angle, status);
    VIEROT();
}

} // namespace

TEST(Pictures, ShowSelectedModelsInTheirPlaces) {
    DisplayedPanel panel;
    panel.select({"PANELP1.1", "PANELS1.2"});
    display_models();
    turn_in_plane(0);
    panel.drawn();
    DSPMAI(Picture::none);
    // The names start at fixed shares of the outlines: the stiffener's at 0.45 x 3.2 = 1.44, the
    // panel's at 0.16 + 0.35 x 2.88 = 1.168 and 0.035 + 0.55 x 0.63 = 0.3815.
    EXPECT_EQ(panel.drawn(), (Lines{"colour 5", "move 0 1.4 0", "line code 4", "draw 3.2 1.4 0", "move 1.44 1.4 0",
                                    "line code 1", "text PANELS1.2", "colour 3", "area 2", "move 0.16 0.035 0",
                                    "draw 3.04 0.035 0", "draw 3.04 0.665 0", "draw 0.16 0.665 0", "draw 0.16 0.035 0",
                                    "move 1.168 0.3815 0", "text PANELP1.1"}));

    display_models("PANELP1.1");
    EXPECT_EQ(panel.texts().back(), "PANELP1.1");
    Given().text("BCMNAM", "PANELS1.2"); // for another command
    // The repeat must use the name that the last picture was made with, not the one that the store
    // holds by now.
    DSPMAI(Picture::none);
    EXPECT_EQ(panel.texts().back(), "PANELP1.1");
    display_models("PANELP9");
    // An unknown name is remembered like any other, so the repeat fails as well and the message
    // comes twice.
    DSPMAI(Picture::none);
    EXPECT_EQ(panel.texts(), Lines());
    EXPECT_EQ(panel.database.messages(), "     * No such Capacity Model\n     * No such Capacity Model\n");
    DSPFLG(0);
    display_models();
    EXPECT_EQ(Recorder::take(), Lines());
}

TEST(Pictures, HaveTitleAxesAndNamesOfTheWantedSize) {
    DisplayedPanel panel;
    panel.select({"PANELP1.1"});
    display_models();
    const Lines texts = panel.texts();
    ASSERT_EQ(texts.size(), 5U);
    EXPECT_TRUE(texts[0].starts_with("MIRTO QUAVERTON 1.9-00 ")) << texts[0];
    EXPECT_EQ(Lines(texts.begin() + 1, texts.end()), (Lines{"X", "Y", "Z", "PANELP1.1"}));

    const auto line_height = [](float factor) {
        // The factor is put into the settings record and the picture repeated, because the new
        // size shows only once a picture has been drawn with it.
        NamedField("MAS.REAL").put(NamedField("MAS.NAME").find("REL-FONT-SIZE"), factor);
        DSPMAI(Picture::none);
        std::array<float, 2> sizes{};
        DATCHR({}, 0, sizes, 2);
        return sizes[1];
    };
    const float usual = line_height(1);
    // Factors are held between 0.1 and 10, so 25 acts as 10 and 0.05 as 0.1; a negative one counts
    // as 1.
    for (const auto& [wanted, factor] : {std::pair{25.0F, 10.0F}, {1.5F, 1.5F}, {0.05F, 0.1F}, {-1.0F, 1.0F}})
        EXPECT_FLOAT_EQ(line_height(wanted), factor * usual) << wanted;
}

TEST(Pictures, ShowNamesWhole) {
    DisplayedPanel panel;
    panel.select({});
    // Sixteen characters fill a Text<16>, and the star is the character that begins controls such
    // as *N in texts, so the name is a hard case in both respects.
    const std::string name = "TWEEN*DECKU12345";
    int record = -1;
    int status = 0;
    DEFOCR("BCM.NAME", name, record, status);
    NamedField("BCM.TAG").put(record, 1);
    NamedField("BCM.TYP").put(record, "USP");
    // Four corners of x, y, z: a strip 40 long and 2 high, which puts the name close to the edge
    // of the picture.
    NamedField("BCM.XYZ").put(record, std::vector<float>{0, 0, 0, 40, 0, 0, 40, 2, 0, 0, 2, 0});
    display_models();
    for (const float angle : {0.F, 90.F, 180.F, 270.F}) { // the corner with the name lies at each edge in turn
        turn_in_plane(angle);
        Recorder::take();
        DSPMAI(Picture::none);
        EXPECT_EQ(panel.texts().back(), name) << angle; // characters that the window cuts are not sent
    }
    for (int i = 0; i < 20; ++i) { // or not at all, when the picture does not show their place
        const float left = 0.45F + 0.02F * static_cast<float>(i);
        // FRAME takes back the zoom of the previous round; otherwise each window would be cut out
        // of the last one.
        Given().text("ZOOMOPT", "FRAME");
        VIEZOM();
        Given().text("ZOOMOPT", "IN");
        // The window is 0.3 wide and moves right by 0.02 a round, from 0.45 to 0.83 at its left
        // side, so its right side ends beyond 1.
        for (const auto& [key, value] :
             {std::pair("XNDC1", left), {"YNDC1", 0.1F}, {"XNDC2", left + 0.3F}, {"YNDC2", 0.4F}})
            XSPREA(key, value, status);
        VIEZOM();
        Recorder::take();
        DSPMAI(Picture::none);
        const std::string last = panel.texts().back();
        // Z is the last text of the frame; finding it last means that the name was left out
        // altogether.
        EXPECT_TRUE(last == name || last == "Z") << last;
    }
}

TEST(Pictures, HideWhatLiesBehind) {
    VELK();
    Recorder::enter();
    NITDEV(Recorder::type);
    WINDW3(std::array{0.F, 10.F, 0.F, 10.F, 0.F, 10.F});
    const auto draw = [](float z, int colour) {
        // The fourth point belongs to no corner and must not turn up in the output; the -1
        // suppresses the edge from the second corner to the third.
        const std::array points = {1.F, 1.F, z, 2.F, 1.F, z, 2.F, 2.F, z, 9.F, 9.F, 9.F};
        PLTPOL(3, std::array{1, 2, 3}, std::array{colour, -1, colour}, points, 7, 1);
    };
    HIDFLG(1);
    BGNPIC(1);
    HIDBEG();
    // The polygon at z = 5 is handed over first but must come out last, since it is nearer than
    // the one at z = 2.
    draw(5, 3);
    draw(2, 4);
    Recorder::take();
    HIDDRW();
    const auto covering = [](const std::string& z, const std::string& edge_colour) {
        return Lines{"colour 7",      "area 1",        "move 1 1 " + z, "draw 2 1 " + z, "draw 2 2 " + z,
                     "draw 1 1 " + z, edge_colour,     "move 1 1 " + z, "draw 2 1 " + z, // the second edge is not drawn
                     edge_colour,     "move 2 2 " + z, "draw 1 1 " + z};
    };
    Lines expected = covering("2", "colour 4");
    for (const std::string& line : covering("5", "colour 3")) expected.push_back(line);
    EXPECT_EQ(DisplayedPanel::drawn(), expected);
    HIDFLG(0);
    // With hidden lines off the area colour 7 is not used: the outline takes the edge colour 3 and
    // is drawn without HIDDRW.
    draw(5, 3);
    EXPECT_EQ(DisplayedPanel::drawn(),
              (Lines{"colour 3", "area 2", "move 1 1 5", "draw 2 1 5", "draw 2 2 5", "draw 1 1 5"}));
    ENDPIC();
}

TEST(Pictures, GoToADisplayOfTheList) {
    DisplayedPanel panel;
    // The driver list is shared by the whole program, so it is kept here and put back at the end
    // for the tests that follow.
    const auto before = drivers();
    for (Driver& driver : drivers())
        if (driver.code == device_type::screen) driver.open = nullptr;
    NamedField setting("MAS.CHARACTER");
    const int record = NamedField("MAS.NAME").find("DEVICE-NAME");
    setting.put(record, "WINDOWS");
    int status = 0;
    QVCMON(14, status);
    EXPECT_EQ(panel.database.messages(),
              "       Default graphics device : DUMMY\n       Default design code     : HKV\n");
    display_models();
    EXPECT_EQ(picture_devices().display, 1);

    const auto choose = [&](int device) {
        Given().text("DISPLAY", "DEVICE").integer("DEVICE-NUMBER", device);
        SETDSP();
        return panel.database.messages();
    };
    for (const int no_display : {0, 5, 13, 87, 190, 335, 495}) {
        // A refused number must change neither the stored name nor the device in use.
        EXPECT_EQ(choose(no_display), "     * There is no display device " + std::to_string(no_display) + "\n");
        EXPECT_EQ(setting.text<72>(record), "WINDOWS");
        EXPECT_EQ(picture_devices().display, 1);
    }
    quav::testing::give_driver(72);
    // A number without a name holds for this run.
    for (const auto& [device, name] : {std::pair(4, "WINDOWS"),
                                       {9, "WINDOWS"},
                                       {18, "WINDOWS"},
                                       {83, "WINDOWS"},
                                       {95, "WINDOWS"},
                                       {6, "WINDOWS-PRINTER"},
                                       {80, "HPGL-7550"},
                                       {90, "POSTSCRIPT"},
                                       {93, "HPGL-2"}}) {
        EXPECT_EQ(choose(device), "");
        EXPECT_EQ(setting.text<72>(record), name);
    }
    EXPECT_EQ(choose(8), "");
    display_models();
    EXPECT_EQ(panel.database.messages(), "       Opened new display file: QUAVERTON.CMF\n");
    EXPECT_EQ(choose(72), "");
    // A negative number is a device that is chosen but not yet open; the next picture opens it and
    // turns the number positive.
    EXPECT_EQ(picture_devices().display, -72);
    display_models();
    // The running program keeps device 72, yet the name of the refused device is stored.
    EXPECT_EQ(choose(1), "     * Cannot reset display device in this mode\n");
    EXPECT_EQ(setting.text<72>(record), "DUMMY"); // for the next run
    EXPECT_EQ(picture_devices().display, 72);
    drivers() = before;
}
