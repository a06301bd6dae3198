/*
 * Runs the fatal stop in child processes, since it ends the process, and checks the exit status,
 * standard error and the log file left behind. The first test follows a whole stop from buffered
 * lines to the work done at the end. The second uses the message module before MESSAG has set it
 * up.
 */
#include "services/output/fatal.h"

#include "platform/testing.h"
#include "services/output/messages.h"
#include "services/system/units.h"

#include <gtest/gtest.h>

using namespace quav;
using quav::testing::content;

namespace {

void finish_database() {
    write_line(21, "database released");
    // Enters EXITST again from inside its loop. This entry is already off the list, so only the
    // plot is left to do, and the earlier status 1 stays.
    EXITST(9); // it may fail itself; the rest is still done
}

void finish_plot() {
    write_line(21, "plot completed");
}

void forgotten() {
    write_line(21, "never");
}

} // namespace

TEST(FatalStop, TellsWhatHappenedAndFinishesTheWork) {
    const quav::testing::TemporaryFolder folder;
    const auto stop = [] {
        connect_unit(21, "log", UnitAccess::create, UnitForm::text);
        WLKUNI(1, 5, 21);
        MESSAG(21, 5, 2);
        finish_at_stop(finish_plot);
        finish_at_stop(forgotten);
        finish_at_stop(finish_database);
        // Entered twice it is still one entry, the last, so it runs once and before the plot.
        finish_at_stop(finish_database);
        forget_at_stop(forgotten);
        MSGPUT("Table BCM");
        MSGPUT("Record 12");
        MSGSYS("DSERRO");
    };
    EXPECT_EXIT(stop(), ::testing::ExitedWithCode(1), "Error: \\*\\*\\*\\*\\* SYSTEM ERROR IN ROUTINE: DSERRO");
    EXPECT_EQ(content("log"), " ***** SYSTEM ERROR IN ROUTINE: DSERRO *****\n"
                              "       Table BCM\n"
                              "       Record 12\n"
                              " \n"
                              " ***** WINDUP DUMMY ROUTINE CALLED\n"
                              "        \n"
                              "        \n"
                              " %PROGRAM WALKBACK BY AUXLIB:WALK:\n"
                              " _________________________________\n"
                              "        \n"
                              " %NOT IMPLEMENTED\n"
                              "database released\n"
                              "plot completed\n");
}

TEST(FatalStop, MessagesMustBeSetUpFirst) {
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // a fresh process: other tests have set the module up in this one
    const auto use = [] {
        // The misuse report goes to the output unit, so that unit is tied to standard error, where
        // the pattern is looked for.
        connect_unit(22, "/dev/stderr", UnitAccess::unknown, UnitForm::text);
        WLKUNI(1, 5, 22);
        MSGPUT("Too early");
    };
    EXPECT_EXIT(use(), ::testing::ExitedWithCode(1), "MESSAG HAS NOT BEEN INITIALISED");
}
