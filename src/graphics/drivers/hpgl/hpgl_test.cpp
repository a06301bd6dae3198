/*
 * Compares what Hpgl writes with literal HP-GL text, so that a change in the order or spelling of
 * instructions shows. PlotterFiles plots to a file with questions switched off and looks
 * separately at the text before, during and after the pictures. Plotter plays the far end of a
 * socket pair, where a thread gives prepared answers, so that waits for sheets, pens and points
 * run without a device. A test that makes a Plotter has to call told() before it ends, since that
 * closes the line and joins the thread.
 */
#include "graphics/drivers/hpgl/hpgl.h"

#include "platform/testing.h"
#include "services/system/lowfiles.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <csignal>
#include <fcntl.h>
#include <functional>
#include <map>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using namespace quav;
using quav::testing::content;

namespace {

constexpr int hp7475 = 4;
constexpr int hp7470 = 9;
constexpr int hp7580 = 18;
constexpr int hp7550 = 80;
constexpr int hp7440 = 83;

// Takes at least one point, as the first is read before the end is looked at.
void polyline(Device& d, std::initializer_list<Point> points) {
    d.move(*points.begin());
    for (auto p = points.begin() + 1; p != points.end(); ++p) d.draw(*p);
}

/// Plots to a file, drawn in plotter units from the sheet's corner.
class PlotterFiles : public ::testing::Test {
protected:
    // The constructor and end_picture flush the output, so the file's length after each of them
    // cuts the text into start, the result and end.
    std::string draw(int type, const std::function<void(Device&)>& drawing, int paper = 4, int model = 0) {
        OpenOptions options;
        options.integers = {FDOPEN("plot", 4), 0, 1, paper, model};
        Hpgl device(type, options);
        const std::size_t begun = content("plot").size();
        device.data({}, data);
        // A window as large as the sheet's shorter side makes one drawn unit one plotter unit. The
        // 7470 gets its number outright, because its sheet_[4] of 0.0001307 would give 7651 and
        // not 7649.
        const float units = type == hp7470 ? 7649 : std::round(1 / data[4]);
        const Axis side = {units, units / 2};
        device.set_window({side, side, side});
        device.begin_picture(1);
        drawing(device);
        device.end_picture();
        const std::size_t drawn = content("plot").size();
        device.finish();
        EXPECT_EQ(FDCLOS(options.integers[0]), 0);
        const std::string file = content("plot");
        start = file.substr(0, begun);
        end = file.substr(drawn);
        return file.substr(begun, drawn - begun);
    }
    quav::testing::TemporaryFolder folder;
    std::array<float, 6> data{};
    std::string start, end;
};

/// A plotter at the other end of a line. It answers questions and writes down what it is told.
class Plotter {
public:
    explicit Plotter(std::map<std::string, std::vector<std::string>> replies) : replies_(std::move(replies)) {
        // Writing to a line that was hung up raises SIGPIPE, which would end the test program;
        // ignored, it leaves the driver with a failed write. pass_time is static, so it stays
        // replaced for later tests too.
        std::signal(SIGPIPE, SIG_IGN);
        Hpgl::pass_time = [](int) {};
        std::array<int, 2> ends{};
        EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends.data()), 0);
        line = ends[0];
        thread_ = std::thread([this, own = ends[1]] { run(own); });
    }
    // With the driver's end closed, read no longer gets a character and run returns. told_ is read
    // after the join, when the thread cannot write it any more. A second call would join a thread
    // that is already gone.
    std::string told() {
        close(line);
        thread_.join();
        return told_;
    }
    int line;

private:
    void run(int own) {
        // Characters are read singly, so a question is noticed at its last character, before
        // anything behind it.
        for (char c; read(own, &c, 1) == 1;) {
            told_ += c;
            for (auto& [question, answers] : replies_) {
                if (!told_.ends_with(question)) continue;
                if (answers.empty()) { // it hangs up
                    close(own);
                    return;
                }
                const std::string answer = answers.front() + "\n";
                if (write(own, answer.data(), answer.size()) < 0) break;
                // The last answer stays: 16 and 8 give 16 once and then 8 each time.
                if (answers.size() > 1) answers.erase(answers.begin());
            }
        }
        close(own);
    }
    std::map<std::string, std::vector<std::string>> replies_;
    std::string told_;
    std::thread thread_;
};

} // namespace

TEST_F(PlotterFiles, BeginAndEndByModel) {
    const auto nothing = [](Device&) {};
    // Paper 0 without a model and -2 with one both become 1, which is twice 15720 by twice 11360.
    // 4030 stands for halves of 40 and 30 times 200 units, so 16000 by 12000.
    const struct {
        int type, paper, model;
        std::string start, page, end;
        float width, height, metres;
    } cases[] = {
        {hp7550, 4, 0, "DFAP7CA5DT\aVS;CV0;", "PU;PG1;SP1PU;", "SPPG;\x1B.)", 10870, 7600, 2.5e-5F},
        {hp7475, 3, 0, "DFDT\aVS;", "PU;PA0,0SP1PU;", "SPPR0,0;\x1B.)", 16158, 11040, 2.4875622e-5F},
        {hp7580, 0, 0, "DFAP7CA5DT\aVS;", "PU;NR;SP1PU;", "SPNR;\x1B.)", 31440, 22720, 2.5e-5F},
        {hp7580, 4030, 7586, "DFAP7CA5DT\aVS;", "PU;PG;SP1PU;", "SPPG;\x1B.)", 16000, 12000, 2.5e-5F},
        {hp7580, -2, 9001, "DFAP7CA5DT\aVS;", "PU;AH;SP1PU;", "SPAH;\x1B.)", 31440, 22720, 2.5e-5F},
    };
    for (const auto& expected : cases) {
        SCOPED_TRACE(expected.end);
        const std::string page = draw(
            expected.type,
            [](Device& d) {
                // The picture begun by the fixture ends before anything is drawn, so the text
                // shows what a cleared sheet and the first pen cost. The 7475 has no sheet
                // instruction there, since nobody answers.
                d.end_picture();
                d.clear(0);
                d.begin_picture(2);
                d.move({0, 0});
            },
            expected.paper, expected.model);
        EXPECT_EQ(start, "\x1B.(\x1B.I30;;17:\x1B.N;19:\x1B.M;0;10:" + expected.start);
        EXPECT_EQ(end, expected.end);
        const float side = std::min(expected.width, expected.height);
        EXPECT_FLOAT_EQ(data[0], expected.width / side);
        EXPECT_FLOAT_EQ(data[1], expected.height / side);
        EXPECT_FLOAT_EQ(data[3], side * expected.metres);
        EXPECT_EQ(page, expected.page);
    }
    // The 7440 is not switched on or off, so both codes are absent. With nothing drawn, the way
    // back to the origin is the first step and therefore absolute.
    draw(hp7440, nothing);
    EXPECT_EQ(start, "\x1B.I30;;17:\x1B.N;19:\x1B.M;0;10:DFDT\aVS;");
    EXPECT_EQ(end, "SPPA0,0;");
}

TEST_F(PlotterFiles, HaveLines) {
    EXPECT_EQ(draw(hp7550,
                   [](Device& d) {
                       // Leaves no trace in the text, because the next move replaces it.
                       d.move({9, 9});
                       polyline(d, {{10, 20}, {30, 20}, {30, 25}});
                       polyline(d, {{40, 40}, {41, 41}});
                       // The 7550 has eight pens, so 9 becomes 1, which it holds already: the pen
                       // is lifted and PR begun anew, without an SP.
                       d.set_colour(9);
                       d.draw({42, 42});
                       d.set_colour(8);
                       d.set_line_code(2);
                       polyline(d, {{50, 50}, {60, 60}});
                       // Each code has to cause an LT of its own. The last, 12, has a final digit
                       // below 3 and gives a bare one.
                       for (const int code : {43, 113, 5, 12}) {
                           d.set_line_code(code);
                           d.draw({60, 61});
                       }
                   }),
              "SP1PA10,20LTPDPR20,0,0,5PU,10,15PD,1,1PUPDPR1,1PUSP8PR18,18PD,0,0LT1,4.0PR0,1LT-1,1.0PR0,0"
              "LT5,3.246PR0,0LTPR0,0PU;");
    EXPECT_EQ(draw(hp7580,
                   [](Device& d) {
                       // The sheet's corner is -3300,-5430, hence PA-3290,-5410. Less 3 cm each
                       // way it measures 13.5 by 24.15 cm, with a diagonal of 27.67; 50 / 27.67 is
                       // 1.807, and a scale of 20 tenths doubles it to 3.614.
                       d.set_line_code(4);
                       d.set_dash_scale(20);
                       polyline(d, {{10, 20}, {30, 20}});
                       d.set_dash_scale(0);
                       polyline(d, {{10, 20}, {30, 20}});
                   }),
              "SP1PA-3290,-5410LT2,3.614PDPR20,0PU,-20,0LT2,1.807PDPR20,0PU;");
}

TEST_F(PlotterFiles, HaveMarkersAndArcs) {
    const auto drawing = [](Device& d) {
        d.set_line_code(4);
        // On the 7550 this is 0.002 of 19 cm, or 0.038 cm; being below 0.1 it becomes the .3 in
        // SI.
        d.set_marker_size(0.002F);
        d.move({1000, 1000});
        d.marker(3);
        d.draw({1000, 2000});
        d.arc({2000, 2000}, {2000, 3000}, 1);
        // This arc starts at its own end, where the first one stopped, and so is a full circle of
        // 360 degrees. The 7470 draws neither and just goes to 2000,3000 with the pen up.
        d.arc({2000, 2000}, {2000, 3000}, 1);
        d.draw({2000, 2000});
    };
    EXPECT_EQ(draw(hp7550, drawing), "SP1PA1000,1000SASI.3,.4DI20.0,.0LBD\aPA1000,1000LT2,1.623PDPR0,1000"
                                     "AA2000,2000,-90.0,5.0AA2000,2000,360.0,5.0PA2000,2000PU;");
    const std::string large = draw(hp7550, [](Device& d) {
        d.set_marker_size(0.05F); // of the sheet's shorter side, 19 cm
        d.marker(1);
    });
    EXPECT_NE(large.find("SI.95,1.267DI20.0,.0LBC\a"), large.npos) << large;
    EXPECT_EQ(draw(hp7475, drawing), "PA0,0SP1LTPR999,993PD,0,12PU,-6,-6PD,12,0PU,-5,1LT2,1.623PDPR0,1000"
                                     "AA2000,2000,-90.0,5.0AA2000,2000,360.0,5.0PA2000,2000PU;");
    EXPECT_EQ(draw(hp7470, drawing), "PA0,3820SP1LTPR999,-2827PD,0,12PU,-6,-6PD,12,0PU,-5,1LT2,1.623PDPR0,1000"
                                     "PU,1000,1000PD,0,-1000PU;");
}

TEST_F(PlotterFiles, HaveTexts) {
    const auto write = [](Device& d, std::string_view text, float x, float slant = 0) {
        d.move({x, 100});
        // The upward point is 300 above the start, so a slant of 100 gives 100 / 300, the .333
        // behind SL.
        d.set_up_point({x + slant, 400});
        d.set_base_line_end({x + 400 * static_cast<float>(text.size()), 100});
        d.text(text);
    };
    const auto drawing = [&](Device& d) {
        d.set_text_fractions(0.7F, 1);
        d.set_language(4);
        write(d, "[\xE9_", 0);
        // An empty text leaves nothing in the output.
        write(d, "", 100);
        write(d, "B", 2000);
        write(d, "C", 2400, 100);
        d.set_marker_size(0);
        // The 7475 and 7470 have no strokes for types above 8, so a bare LT is all they write. The
        // 7550 puts its symbol at 2800, 400 behind the start of C.
        d.marker(20);
        write(d, "D", 2400);
    };
    EXPECT_EQ(draw(hp7550, drawing), "SP1CS33PA0,100SI.7,.75DI127.0,.0ES-.048,-.5LB[e_\aPA2000,100LBB\a"
                                     "PA2400,100SL.333LBC\aPA2800,100SASI.3,.4SLLBO\aPA2400,100SSSI.7,.75LBD\aPU;");
    EXPECT_EQ(draw(hp7475, drawing), "PA0,0SP1CS33PR0,100SI.67,.75DI127.0,.0LB[e_\aPA2000,100LBB\a"
                                     "PA2400,100SL.333LBC\aLTPA2400,100SLLBD\aPU;");
    EXPECT_EQ(draw(hp7470, drawing), "PA0,3820SP1CS2PR0,-3720SI.67,.75DI127.0,.0LBA{e _\aPA2000,100LBB\a"
                                     "PA2400,100SL.333LBC\aLTPA2400,100SLLBD\aPU;");
}

TEST(Plotters, AreAskedForTheirSheets) {
    // The first sheet status, 16, counts as busy and is asked again; 8 is ready. In the same way
    // 16 keeps digitise asking, until 20 brings the bit 4 of an entered point.
    Plotter plotter({{"\x1B.L", {"1024"}},
                     {"\x1B.O", {"16", "8"}},
                     {"OH;", {"0,0,10870,7600", "0,0,15970,10870"}},
                     {"OS;", {"16", "20"}},
                     {"OD;", {"5435,1087,1"}}});
    OpenOptions options;
    options.integers[0] = plotter.line;
    Hpgl device(hp7550, options);
    device.begin_picture(1);
    polyline(device, {{0, 0}, {1, 1}});
    device.end_picture();
    device.clear(0);
    std::array<float, 6> data{};
    // Fetches the cleared sheet at once, so the second answer to OH; is in force and the shorter
    // side is 10870.
    device.prepare_data();
    device.data({}, data);
    EXPECT_FLOAT_EQ(data[3], 10870 * 2.5e-5F);
    device.begin_picture(2);
    polyline(device, {{0, 0}, {1, 1}});
    EXPECT_EQ(device.wait(std::array{5, 201}, 0), 2);
    int pen = 0;
    int window = 0;
    std::array<float, 2> point{};
    device.read_tool(201, std::span(&pen, 1), point, window);
    EXPECT_EQ(pen, 1);
    EXPECT_FLOAT_EQ(point[0], 0.5F);
    EXPECT_FLOAT_EQ(point[1], 0.1F);
    device.end_picture();
    device.finish();
    EXPECT_EQ(plotter.told(), "\x1B.(\x1B.I30;;17:\x1B.N;19:\x1B.M;0;10:\x1B.T;;;;1000:\x1B.L"
                              "DFAP7CA5DT\aVS;CV0;\x1B.L\x1B.O\x1B.OOH;SP1PA0,0LTPDPR7600,7600PU;"
                              "PG1;\x1B.L\x1B.OOH;PA0,0LTPDPR10870,10870PUDP;OS;OS;OD;PU;SPPG;\x1B.)");
}

TEST(Plotters, WaitForPensThatTheirUsersHold) {
    Plotter plotter({{"OS;", {"4"}}, {"OD;", {"0,0,0"}}});
    OpenOptions options;
    options.integers[0] = plotter.line;
    Hpgl device(hp7470, options);
    device.begin_picture(1);
    // Pen 5 is beyond the two that the 7470 holds, so SP empties the holder and DP; waits until
    // the user has put the pen in.
    device.set_colour(5);
    polyline(device, {{0, 0}, {1, 1}});
    // First waits for the user to take pen 5 out, then fetches pen 1. This also leaves the static
    // by_hand_ false, without which finish would write nothing and later tests would start with a
    // pen in the holder.
    device.set_colour(1);
    device.draw({0, 1});
    device.end_picture();
    device.finish();
    EXPECT_EQ(plotter.told(), "\x1B.(\x1B.I30;;17:\x1B.N;19:\x1B.M;0;10:DFDT\aVS;"
                              "PA0,0DP;OS;OD;PA0,3820SPDP;OS;OD;PA0,0LTPDPR7649,7649"
                              "PU,-7649,-3829DP;OS;OD;SP1PA7649,7649PDPR-7649,0PU;SPPR0,-7649;\x1B.)");
}

TEST(Plotters, MayHangUpWhileAPointIsWaitedFor) {
    Plotter plotter({{"OS;", {"16"}}, {"DP;", {}}});
    OpenOptions options;
    options.integers[0] = plotter.line;
    Hpgl device(hp7470, options);
    // The sheet that is due already sends DP;, where the plotter hangs up. The next read finds the
    // line closed and sets alone_, so the loops end and the result is 0 although 201 was offered.
    EXPECT_EQ(device.wait(std::array{201}, 0), 0);
    device.finish();
    plotter.told();
}

TEST(Plotters, LeaveCommandsFromAFileAlone) {
    const quav::testing::TemporaryFolder folder;
    quav::testing::write_file("commands", "DISPLAY\n");
    const int terminal = dup(STDIN_FILENO);
    const int commands = open("commands", O_RDONLY);
    dup2(commands, STDIN_FILENO);
    ::testing::internal::CaptureStdout();
    for (const int type : {hp7475, hp7470, hp7580, hp7550, hp7440}) {
        // Default options mean descriptor 1, the terminal's line; as standard input is now a file,
        // the device asks nothing from the start.
        Hpgl device(type, {});
        device.begin_picture(1);
        polyline(device, {{0, 0}, {1, 1}});
        device.end_picture();
        device.finish();
    }
    EXPECT_NE(::testing::internal::GetCapturedStdout().find("PD"), std::string::npos);
    // Both descriptors share one file position, and it is still 0: no command was taken for an
    // answer.
    EXPECT_EQ(lseek(STDIN_FILENO, 0, SEEK_CUR), 0);
    dup2(terminal, STDIN_FILENO);
    close(terminal);
    close(commands);
}

TEST(Plotters, MayHangUp) {
    Plotter plotter({{"\x1B.L", {"1024"}}, {"\x1B.O", {"8"}}, {"OH;", {"0,0,10870,7600"}}, {"PD", {}}});
    OpenOptions options;
    options.integers[0] = plotter.line;
    Hpgl device(hp7550, options);
    // The line is cut at the first PD. The sheet change before the second picture asks and gets no
    // answer, which sets alone_, so that neither this picture nor the wait below goes on waiting.
    for (int picture = 1; picture <= 2; ++picture) {
        device.begin_picture(picture);
        polyline(device, {{0, 0}, {1, 1}});
        device.end_picture();
        device.clear(0);
    }
    EXPECT_EQ(device.wait(std::array{201}, 0), 0);
    device.finish();
    EXPECT_EQ(device.status(), 352);
    plotter.told();
}
