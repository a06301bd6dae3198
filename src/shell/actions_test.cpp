/*
 * Runs action names straight through APMAIN and checks the screen: nothing appears for an
 * abbreviated, lower-case name that is found, while the other two names are repeated in a message.
 */
#include "shell/actions.h"

#include "command/testing.h"

using namespace quav;
using quav::testing::Session;
using quav::testing::shows;

TEST(Actions, AreFoundByNameOrToldToBeMissing) {
    Session session("");
    APMAIN("quav+disp+of"); // switches off what is not on: nothing to see
    EXPECT_EQ(session.screen(), "");
    APMAIN("QUAV+XYZ");
    EXPECT_TRUE(shows(session.screen(), "MIRTO-QUAVERTON; QUAV+XYZ    "));
    EXPECT_TRUE(shows(session.screen(), ", Feature is not impl"));
    APMAIN("QUAV+DISP");
    EXPECT_TRUE(shows(session.screen(), "Mirto-QUAVERTON; QUAV+DISP "));
    EXPECT_TRUE(shows(session.screen(), "Main callback routine APMAIN in error."));
}
