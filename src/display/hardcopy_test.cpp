/*
 * Runs the plot and display commands with arguments as a user would give them, then checks the
 * messages told and the files written. The usual path is to show a picture, store settings, plot,
 * and read the file once its hard copy is closed, by CLSPLO or by the first plot after a changed
 * setting. Reading the panel's messages empties them, so an expected text covers what was told
 * since the last reading. The driver table and the recorder outlive a test, so a test that changes
 * them puts them back.
 */
#include "display/hardcopy.h"

#include "display/plotfiles.h"
#include "display/testing.h"
#include "display/view.h"
#include "graphics/drivers/penplot/penplotfile.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <filesystem>

using namespace quav;
using Given = quav::testing::Arguments;
using quav::testing::content;
using quav::testing::Recorder;

namespace {

class Plots : public ::testing::Test {
protected:
    Plots() { set("FORMAT", "PLOFRM", "POSTSCRIPT"); }
    void display() {
        Given().text("BCMNAM", "ALL");
        DSPMAI(Picture::capacity_models);
    }
    std::string plot() {
        plot_last_picture();
        return panel.database.messages();
    }
    static void set(const char* setting, const char* key, const char* value) {
        Given().text("PLOALT", setting).text(key, value);
        SETPLO("PLOT");
    }
    static void choose(int display) {
        Given().text("DISPLAY", "DEVICE").integer("DEVICE-NUMBER", display);
        SETDSP();
    }
    static int pages(const char* file) {
        const std::string text = content(file);
        // PostScript lets the top of a file say `(atend)` and give the number in the trailer, so
        // the last mark counts. It is 9 characters long: `%%Pages: 2` gives 2.
        const std::size_t end = text.rfind("%%Pages: ");
        return end == std::string::npos ? 0 : std::stoi(text.substr(end + 9));
    }
    quav::testing::DisplayedPanel panel;
};

} // namespace

TEST_F(Plots, FollowEachOtherInAFileUntilASettingChanges) {
    display();
    DSPFLG(0);
    EXPECT_EQ(plot(), "     * Please use the DISPLAY command first.\n");
    EXPECT_FALSE(std::filesystem::exists("QUAVERTON.PS"));
    DSPFLG(1);
    // The last run was killed with an open plot file.
    int status = 0;
    // With no hard copy open, OLD must not keep the next plot from opening a file.
    CURPLO(Access::store, "PLOT-STATUS", "OLD", status);
    EXPECT_EQ(plot(), "       Opened new POSTSCRIPT      plotfile:\n       QUAVERTON.PS\n");
    display();
    EXPECT_EQ(plot(), "");
    set("COLOUR", "PLOCOL", "OFF");
    set("FILE", "PLONAM", "DECK");
    EXPECT_EQ(plot(), "       Opened new POSTSCRIPT      plotfile:\n       DECK.PS\n");
    set("COLOUR", "PLOCOL", "OFF");
    set("FORMAT", "PLOFRM", "POSTSCRIPT");
    // OFF and POSTSCRIPT were held already, so PLOT-STATUS stays OLD and DECK.PS gets its second
    // page.
    EXPECT_EQ(plot(), "");
    // This file was closed when DECK.PS was opened, so its page count is there before CLSPLO.
    EXPECT_EQ(pages("QUAVERTON.PS"), 2);
    EXPECT_NE(content("QUAVERTON.PS").find("%%BoundingBox: 25 222 548 745\n"), std::string::npos);
    CLSPLO();
    EXPECT_EQ(pages("DECK.PS"), 2);
    EXPECT_NE(content("QUAVERTON.PS").find(" RGB\n"), std::string::npos);
    EXPECT_EQ(content("DECK.PS").find("1 0 RGB"), std::string::npos);
}

TEST_F(Plots, OfARunAreAllKept) {
    display();
    const char* colours[] = {"OFF", "ON", "OFF", "ON"}; // each change begins the file anew
    for (const char* colour : colours) {
        set("COLOUR", "PLOCOL", colour);
        plot();
    }
    CLSPLO();
    // Four plots under one name must leave four files of one page; the earlier ones live on with
    // .bak added.
    for (const char* file : {"QUAVERTON.PS", "QUAVERTON.PS.bak", "QUAVERTON.PS.bak.bak", "QUAVERTON.PS.bak.bak.bak"})
        EXPECT_EQ(pages(file), 1) << file;
}

TEST_F(Plots, ThatFailAreToldByTheirFile) {
    display();
    Given().text("PLOALT", "FILE").text("PLOPFX", "nowhere/").text("PLONAM", "DECK");
    SETPLO("PLOT");
    EXPECT_EQ(plot(), "    **    602:FILE NOT FOUND\n"
                      "       Could not open POSTSCRIPT      plotfile:\n       nowhere/DECK.PS\n");
    // Linux opens /dev/full without complaint but refuses what is written to it, so the failure
    // shows after the drawing, when end_plot asks for it.
    std::filesystem::create_symlink("/dev/full", "FULL.PS");
    set("FILE", "PLONAM", "FULL");
    ::testing::internal::CaptureStdout();
    EXPECT_EQ(plot(), "       Opened new POSTSCRIPT      plotfile:\n       FULL.PS\n"
                      "    ** The plot file is not complete: FULL.PS\n");
    ::testing::internal::GetCapturedStdout(); // the graphics kernel tells its part
    EXPECT_TRUE(plot_failed());
    const std::string long_name(73, 'X');
    Given().text("PLOALT", "FILE").text("PLOPFX", "out/").text("PLONAM", long_name);
    SETPLO("PLOT");
    EXPECT_EQ(panel.database.messages(),
              "    ** Longer than the 72 characters that the database can keep:\n       " + long_name + "\n");
    Text<72> prefix;
    int status = 0;
    // The prefix given together with the refused name must not have been stored either: it is
    // still empty, not `out/`.
    CURPLO(Access::fetch, "PLOT-PREFIX", prefix, status);
    EXPECT_EQ(prefix, "");
    set("FILE", "PLONAM", "GOOD");
    EXPECT_EQ(plot(), "       Opened new POSTSCRIPT      plotfile:\n       GOOD.PS\n");
    set("FORMAT", "PLOFRM", "LN03-PLUS");
    EXPECT_EQ(plot(), "    ** Plot format LN03-PLUS       is not available, use SET PLOT FORMAT.\n");
}

// The frame lies 0.003 of the paper's 194.7 mm inside its edge. That is 0.584 mm, or 23 whole
// steps of 0.025 mm; the far side is at 0.997, 194.116 mm, or 7764 steps.
TEST_F(Plots, ShowTheSamePictureInEachFormat) {
    display();
    Given().text("PLOALT", "FILE").text("PLOPFX", "").text("PLONAM", "DECK");
    SETPLO("PLOT");
    // The frame's corners, near the origin and opposite, as each format writes them.
    const struct {
        const char* format;
        const char* file;
        // The CGM text begins with zero bytes, so it is built with its length of 16; a plain
        // character pointer would end at the first zero.
        std::string frame;
    } formats[] = {
        {"HPGL-2", "DECK.HPG2", "SP1LTPW.2PA23,23PE7YBn__YBnZBn__ZBn"}, // 23 to 7764, of 0.025 mm
        {"HPGL-7550", "DECK.HP70", "SP1PA22,22LTPDPR7555,0,0,7555,-7555,0,0,-7555"},
        {"CGM-BINARY", "DECK.CGM",
         std::string("\0\0\x0E\x97\0\0\x0E\x97\0\x12\xF1\x68\0\0\x0E\x97", 16)}, // 0.057 to 18.943 cm
    };
    for (const auto& expected : formats) {
        set("FORMAT", "PLOFRM", expected.format);
        plot();
        plot();
        CLSPLO();
        display();
        const std::string file = content(expected.file);
        const std::size_t first = file.find(expected.frame);
        EXPECT_NE(first, file.npos) << expected.format;
        EXPECT_NE(file.find(expected.frame, first + 1), file.npos) << "the second picture in " << expected.format;
    }
    set("FORMAT", "PLOFRM", "MIRTO-NEUTRAL");
    plot();
    CLSPLO();
    const std::string file = content("DECK.PLO");
    std::array<float, 15> steps{}; // opening, in the first file of a run alone; pen, corners
    // An ASSERT, since memcpy would read past the end of a shorter file: 4 bytes are skipped and
    // 15 floats of 4 bytes copied, 64 in all.
    ASSERT_GT(file.size(), 4 + sizeof steps);
    std::memcpy(steps.data(), file.data() + 4, sizeof steps);
    // Steps come in threes with their kind last. If the first is not the pen's, it is the opening,
    // and the rest lies 3 places further.
    const std::size_t pen = steps[2] == PenPlotFile::take_pen ? 0 : 3;
    // Counted from the pen, 3 and 4 are x and y of the first corner, 6 is x of the second and 10
    // is y of the third. 0.0584 is 0.003 * 19.47 cm, and 19.4116 is 0.997 * 19.47 cm.
    for (const auto& [place, centimetres] : {std::pair(3, 0.0584F), {4, 0.0584F}, {6, 19.4116F}, {10, 19.4116F}})
        EXPECT_NEAR(steps[pen + static_cast<std::size_t>(place)], centimetres, 0.0001);
}

TEST_F(Plots, TellOnceInEachFormatThatTheDiskIsFull) {
    display();
    set("FILE", "PLONAM", "FULL");
    for (const auto& [format, file] : {std::pair("MIRTO-NEUTRAL", "FULL.PLO"),
                                       {"HPGL-2", "FULL.HPG2"},
                                       {"HPGL-7550", "FULL.HP70"},
                                       {"CGM-BINARY", "FULL.CGM"}}) {
        std::filesystem::create_symlink("/dev/full", file);
        set("FORMAT", "PLOFRM", format);
        ::testing::internal::CaptureStdout();
        const std::string told = plot();
        const std::string reports = ::testing::internal::GetCapturedStdout();
        EXPECT_TRUE(told.ends_with("    ** The plot file is not complete: " + std::string(file) + "\n")) << told;
        // The first and the last find agree when there is at most one report; the next line rules
        // out none.
        EXPECT_EQ(reports.find("VELK ERROR"), reports.rfind("VELK ERROR"));
        EXPECT_NE(reports.find("VELK ERROR"), reports.npos) << format;
    }
}

TEST_F(Plots, GoOnBesideADisplayOfTheirKind) {
    for (const auto& [display_device, format, file] : {std::tuple(80, "HPGL-7550", "QUAVERTON.HP70"),
                                                       {90, "POSTSCRIPT", "QUAVERTON.PS"},
                                                       {93, "HPGL-2", "QUAVERTON.HPG2"}}) {
        set("FORMAT", "PLOFRM", format);
        std::vector<std::size_t> sizes;
        // Device 1 shows nothing, so its run gives the size to compare with. In the second run the
        // display is of the plot's kind, and neither may take the other's output.
        for (const int device : {1, display_device}) {
            choose(device);
            ::testing::internal::CaptureStdout();
            for (int i = 0; i < 2; ++i) {
                display();
                plot();
            }
            CLSPLO();
            EXPECT_EQ(::testing::internal::GetCapturedStdout().size() > 1000, device != 1);
            sizes.push_back(content(file).size());
        }
        EXPECT_EQ(sizes[0], sizes[1]) << file;
    }
}

TEST_F(Plots, AreWhatADisplayByItsNumberDraws) {
    int status = 0;
    choose(95);
    display();
    display();
    EXPECT_EQ(panel.database.messages(), "       Opened new display file: QUAVERTON1.svg\n");
    // Choosing another display completes the last file, whose end is read below.
    choose(1);
    for (const char* file : {"QUAVERTON1.svg", "QUAVERTON2.svg"}) {
        const std::string document = content(file);
        EXPECT_NE(document.find("width=\"297mm\" height=\"210mm\""), document.npos) << file;
        EXPECT_TRUE(document.ends_with("</svg>\n")) << file;
    }
    choose(95);
    display();
    EXPECT_EQ(panel.database.messages(), "       Opened new display file: QUAVERTON3.svg\n");
    Given().text("ROTAOPT", "TO");
    // Turned away from the first view, so that a reset by the new display file would show in the
    // transformation.
    for (const char* angle : {"RX", "RY", "RZ"}) XSPREA(angle, 30, status);
    VIEROT();
    std::array<float, 16> before{};
    std::array<float, 16> after{};
    SAVTRN(before);
    set("FILE", "PLONAM", "DECK");
    display();
    SAVTRN(after);
    EXPECT_EQ(panel.database.messages(), "       Opened new display file: DECK1.svg\n");
    EXPECT_EQ(after, before);
    Given().text("PLOALT", "FILE").text("PLOPFX", "nowhere/").text("PLONAM", "DECK");
    SETPLO("PLOT");
    for (const auto& [device, file] : {std::pair(8, "DECK.CMF"), {95, "DECK1.svg"}}) {
        choose(device);
        display();
        EXPECT_EQ(panel.database.messages(),
                  "    **    602:FILE NOT FOUND\n       Could not open display file:\n       nowhere/" +
                      std::string(file) + "\n");
    }
}

TEST_F(Plots, OfANewFormatNeedOnlyItsRow) {
    constexpr int svg = 95;
    const auto before = drivers();
    // The row has no open function, for which open_hard_copy would refuse it; give_driver lends it
    // the driver of device 95.
    drivers().push_back({50, nullptr, DeviceList::hard_copies, "SVG", ".svg"});
    quav::testing::give_driver(50, svg);
    set("FORMAT", "PLOFRM", "SVG");
    display();
    EXPECT_EQ(plot(), "       Opened new SVG             plotfile:\n       QUAVERTON.svg\n");
    CLSPLO();
    EXPECT_TRUE(content("QUAVERTON.svg").ends_with("</svg>\n"));
    // The checks above are EXPECTs, so the table is put back even when they fail.
    drivers() = before;
}

TEST_F(Plots, OfOtherFormatsGetFilesOfTheirKind) {
    const auto before = drivers();
    for (const int code : {13, 235, 335, 6}) quav::testing::give_driver(code, Recorder::type);
    // 0.2 m to the NDC unit gives the scale 0.1947 / 0.2 = 0.9735. The viewport is recorded as
    // size and middle, so 0.9735 and 0.48675 for x and y, 1 and 0.5 for the depth.
    Recorder::data_reals = {1, 1, 1, 0.2F}; // metres to the NDC unit
    const struct {
        const char* format;
        const char* message;
        // The hundreds of the device code: 335 is type 35 in variant 3.
        int variant;
        std::array<int, 2> options; // after the file's number
        const char* viewport;
    } formats[] = {{"MIRTO-NEUTRAL",
                    "       Opened new MIRTO-NEUTRAL   plotfile:\n       QUAVERTON.PLO\n",
                    0,
                    {0, 0},
                    "viewport 0.9735 0.48675 0.9735 0.48675 1 0.5"},
                   {"CGM-BINARY",
                    "       Opened new CGM-BINARY      plotfile:\n       QUAVERTON.CGM\n",
                    3,
                    {1, 0},
                    "viewport 0.9735 0.48675 0.9735 0.48675 1 0.5"},
                   {"WINDOWS-PRINTER",
                    "       Connecting WINDOWS-PRINTER for plot\n",
                    0,
                    {0, 0},
                    "viewport 0.9735 0.48675 0.9735 0.48675 1 0.5"}};
    display();
    for (const auto& expected : formats) {
        SCOPED_TRACE(expected.format);
        set("FORMAT", "PLOFRM", expected.format);
        // Empties the recorder, so that a viewport found below comes from this plot.
        Recorder::take();
        EXPECT_EQ(plot(), expected.message);
        const OpenOptions& options = Recorder::opened_with;
        EXPECT_EQ(options.variant, expected.variant);
        EXPECT_EQ((std::array{options.integers[1], options.integers[2]}), expected.options);
        const auto told = Recorder::take();
        EXPECT_NE(std::find(told.begin(), told.end(), expected.viewport), told.end());
        set("COLOUR", "PLOCOL", expected.variant == 3 ? "ON" : "OFF"); // the next one begins a file
    }
    close_hard_copy();
    Recorder::data_reals.clear();
    drivers() = before;
}
