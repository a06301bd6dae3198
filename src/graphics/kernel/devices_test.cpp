/*
 * Checks how devices are opened, selected, cleared and released, and what is reported when
 * something goes wrong. A recorder stands in as the device and logs what reaches it, while the
 * kernel's messages go to the file \"errors\" in a temporary folder. Tests compare both with the
 * expected text. Where the run must stop, the call is made in a child process, which shows its
 * last steps through its error output.
 */
#include "graphics/kernel/errors.h"
#include "graphics/kernel/graphics.h"
#include "graphics/kernel/testing.h"
#include "platform/testing.h"
#include "services/output/fatal.h"
#include "services/system/units.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <iostream>

using namespace quav;
using quav::testing::content;
using quav::testing::Recorder;
using Log = std::vector<std::string>;

namespace {

constexpr int null_device = 1;

class Devices : public ::testing::Test {
protected:
    void SetUp() override {
        VELK();
        Recorder::enter();
        constexpr int unit = 20;
        connect_unit(unit, "errors", UnitAccess::create, UnitForm::text);
        // This is call no. 1 in the reports, so the first call of a test is no. 2. Adding a kernel
        // call here or early in a test shifts the expected call numbers.
        WLKUNI(1, 5, unit);
    }
    // The units are closed while the folder still exists, since the fixture's members are
    // destroyed only after TearDown().
    void TearDown() override { close_units(); }
    std::string errors() {
        // Closed before reading, so that the whole report is in the file. A test therefore asks
        // for its errors last.
        close_units();
        return content("errors");
    }
    quav::testing::TemporaryFolder folder;
};

std::string block(int number, int severity, int call, int routine, int argument, int value) {
    std::string text;
    for (const auto& [label, n] : {std::pair{"**VELK ERROR   ", number},
                                   {"* SEVERITY     ", severity},
                                   {"* CALL NO.     ", call},
                                   {"* ROUTINE NO.  ", routine},
                                   {"* ARGUMENT NO. ", argument},
                                   {"* VALUE        ", value},
                                   {"**VELK VERSION ", 9408}}) {
        // The number is set flush right in ten places, sign included: -9999 gets five blanks. It
        // must not take more than ten characters.
        const std::string digits = std::to_string(n);
        text += std::string(" ") + label + " " + std::string(10 - digits.size(), ' ') + digits + "\n";
    }
    return text;
}

} // namespace

TEST_F(Devices, AreOpenedWithTheirOptionsOnce) {
    NITOPT(std::array{7, 8, 9}, 3);
    // The count -14 sends 14 to index 13 alone. The next DEVOPT replaces just the first integer,
    // so 7 becomes 1 while 8 and 9 stay.
    DEVOPT(std::array{14}, -14, {}, 0, std::array{Text<9>("QUAVERTON"), Text<9>("PLOT")}, 2);
    DEVOPT(std::array{1}, 1, std::array{2.5F}, 1, {}, 0);
    NITDEV(300 + Recorder::type);
    EXPECT_EQ(Recorder::opened_with.variant, 3);
    EXPECT_EQ(std::vector(Recorder::opened_with.integers.begin(), Recorder::opened_with.integers.begin() + 14),
              (std::vector{1, 8, 9, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 14}));
    EXPECT_EQ(Recorder::opened_with.reals[0], 2.5F);
    EXPECT_EQ(Recorder::opened_with.texts[1], "PLOT");
    RLSDEV(Recorder::type);
    NITDEV(Recorder::type);
    // The first opening has used the options up, so the second one sees the defaults.
    EXPECT_EQ(Recorder::opened_with.integers, OpenOptions().integers);

    std::array<int, 4> integers{};
    std::array<float, 7> reals{};
    Recorder::data_reals = {1.4F, 1, 10000, 0.2F, 0.01F};
    // The recorder sets five reals. Index 5 keeps the preset 1, and index 6 takes over the pixel
    // width 0.01.
    DATDEV(integers, 4, reals, 7);
    EXPECT_EQ(integers, (std::array{11, 12, 13, 0}));
    EXPECT_EQ(reals, (std::array{1.4F, 1.F, 10000.F, 0.2F, 0.01F, 1.F, 0.01F})); // pixels are square
}

TEST_F(Devices, ComeBackWhenAnotherIsReleased) {
    int answer = 0;
    for (const auto& [type, expected] :
         {std::pair{null_device, 1}, {Recorder::type, 1}, {3, -1}, {17, -2}, {335, -2}}) {
        INQDRV(type, answer);
        EXPECT_EQ(answer, expected) << type;
    }
    NITDEV(Recorder::type);
    NITDEV(null_device);
    CLRDEV(Recorder::type, 0);
    BGNPIC(1);
    EXPECT_EQ(Recorder::take(), Log{"clear 0"}); // the null device has the picture
    SELDEV(Recorder::type);                      // closes it, with a warning
    // The recorder was selected before this call and stays current, so picture 2 goes to it.
    RLSDEV(null_device);
    BGNPIC(2);
    ENDPIC();
    RLSDEV(Recorder::type);
    EXPECT_EQ(Recorder::take(), (Log{"picture 2", "end picture", "finish"}));
    // WLKUNI, five INQDRV, two NITDEV, CLRDEV and BGNPIC make ten calls, so SELDEV is no. 11. The
    // value 1 is the number of the picture it closes.
    EXPECT_EQ(errors(), block(7, 2, 11, 3, 0, 1));
}

TEST_F(Devices, TakeNothingAfterTheirFinalClear) {
    NITDEV(Recorder::type);
    // The recorder is finished here and a null device takes its slot. RLSDEV still finds the type,
    // yet \"finish\" must appear only once.
    CLRDEV(Recorder::type, 255);
    BGNPIC(1);
    LINE(1, 1, 1);
    ENDPIC();
    RLSDEV(Recorder::type);
    EXPECT_EQ(Recorder::take(), Log{"finish"});
}

TEST_F(Devices, WarningsAreReportedAndTheRunGoesOn) {
    NITDEV(Recorder::type);
    LINE(1, 2, 1);
    LINE(1, 2, 1); // told once
    WINDW(std::array{0.F, 1.F, 5.F, 5.F});
    ENDTRN();
    BGNPIC(3);
    Recorder::take();
    CHARC("A*X");
    const std::vector<float> most(10000);
    POLY(most, most, 10000, 3); // comes back to its first corner, which a fill cannot hold any more
    // The last digit is the severity and the rest the error number: 352 is expected as error 35
    // with severity 2.
    Recorder::pending_status = 352;
    ENDPIC();
    BGNPIC(4);
    RETAIN(1); // closes it
    const Log log = Recorder::take();
    EXPECT_NE(std::find(log.begin(), log.end(), "flush"), log.end()); // the user sees what was drawn before
    EXPECT_EQ(errors(), block(8, 2, 3, 106, 0, 0) + block(15, 2, 5, 20, 0, 3) + block(16, 2, 6, 36, 0, 0) +
                            block(17, 2, 8, 145, 0, 0) + block(51, 2, 9, 134, 4, 10001) + block(35, 2, 10, 61, 0, 0) +
                            block(7, 2, 12, 166, 0, 4));
}

TEST_F(Devices, ErrorsStopTheRunAndCompleteWhatIsOpen) {
    NITDEV(Recorder::type);
    struct Case {
        // A plain function pointer suffices because the lambdas capture nothing.
        void (*call)();
        std::string report;
    };
    for (const auto& [call, report] : {
             // The call under test is no. 3, after WLKUNI and NITDEV, or no. 4 where the case
             // makes another call before it.
             Case{[] { CESCAP('\x1f'); }, block(11, 3, 3, 91, 1, 31)},
             {[] { MODTRN(5); }, block(11, 3, 3, 23, 2, 5)},
             // also where no picture is kept
             {[] { VISPIC(7, 2); }, block(11, 3, 3, 65, 2, 2)},
             {[] { HGHPIC(0, 1); }, block(11, 3, 3, 69, 1, 0)},
             {[] { NITDEV(Recorder::type); }, block(13, 3, 3, 1, 1, Recorder::type)},
             {[] { SELDEV(335); }, block(13, 3, 3, 3, 1, 335)},
             {[] { CLRDEV(335, 0); }, block(13, 3, 3, 4, 1, 35)},
             {[] { COTRGB(2, std::array{2.F}, std::array{0.F}, std::array{1.1F}, 1); }, block(11, 3, 3, 201, 4, -9999)},
             {[] { NITDEV(3); },
              " META-Driver not impl. or at least not loaded          0\n" + block(13, 3, 3, 1, 1, 3)},
             {[] {
                  SCAL(0, 0);
                  float x = 0;
                  WINUSR(1, 0, 0, 0, x, x, x);
              },
              block(50, 3, 4, 249, 1, 0)},
             {[] {
                  RLSDEV(Recorder::type);
                  BGNPIC(1);
              },
              block(4, 3, 4, 60, 0, 0)},
         }) {
        // The child's memory is lost to the parent, so each case starts again from the one open
        // recorder. Only the exit code, the error output and the file can be checked.
        EXPECT_EXIT(
            {
                connect_unit(20, "errors", UnitAccess::unknown, UnitForm::text);
                Recorder::finished = [] { std::cerr << "finished"; };
                call();
            },
            ::testing::ExitedWithCode(1), "finished");
        EXPECT_EQ(content("errors"), report);
    }
}

// Numbers without a text, such as 28, 108 and -1, give an empty string.
TEST(ErrorTexts, AreFoundByNumber) {
    for (const auto& [number, text] : {std::pair{1, "End of medium - buffer limit exceeded.\n"},
                                       {4, "No device.\nGraphical output generated but no device is \"current\".\n"},
                                       {28, ""},
                                       {66, "Pie chart not defined. PIEDEF must be called before using\n"},
                                       {107, "Referenced Device Window does not exist.\n"},
                                       {108, ""},
                                       {-1, ""}})
        EXPECT_EQ(error_text(number), text) << number;
}

TEST_F(Devices, AreCompletedWhenTheRunStopsForAnotherReason) {
    NITDEV(null_device);
    NITDEV(Recorder::type);
    BGNPIC(1);
    // \"finish\" is already the last entry when this runs, so the one before it shows whether the
    // open picture was ended first.
    Recorder::finished = [] { std::cerr << Recorder::log[Recorder::log.size() - 2] << ", finished"; };
    EXPECT_EXIT(MSGSYS("TEST"), ::testing::ExitedWithCode(1), "end picture, finished");
}
