/*
 * Checks the "Message" and "Print" windows and the message boxes on a desktop kept in memory. The
 * fixture opens both windows before a test and closes them after it; the tests write lines and
 * boxes, then read back what the desktop stored. Keys and buttons are simulated there, and the
 * stop they ask for is read through the abort request functions.
 */
#include "services/output/boxes.h"

#include "platform/interrupts.h"
#include "platform/memorydesktop.h"

#include <gtest/gtest.h>

using namespace quav;

namespace {

class TextWindows : public ::testing::Test {
protected:
    void SetUp() override {
        desk = &use_memory_desktop();
        open_text_windows("QUAVERTON  1.9-00");
    }
    void TearDown() override { close_text_windows(); }
    // Window 2 is "Print": its button 0 empties the text, its button 1 asks for a stop.
    void press(std::size_t button) const { desk->text_windows.at(2).request.buttons.at(button).pressed(); }

    MemoryDesktop* desk;
};

} // namespace

TEST_F(TextWindows, ShowMessagesAndPrintedTables) {
    int there = 0;
    MSGWNQ(there);
    EXPECT_EQ(there, 1);
    EXPECT_EQ(desk->text_windows.at(1).request.title, "QUAVERTON  1.9-00    Message");
    const std::string line(79, 'x');
    // Stored as 79 characters and a newline, 500 lines make 40000 and pass the limit, so old ones
    // go.
    for (int i = 0; i < 500; ++i) MSGWNL(line + "    ");
    MSGWNL("the newest");
    const std::string& messages = desk->text_windows.at(1).text;
    EXPECT_LE(messages.size(), 30000U);
    EXPECT_GT(messages.size(), 14000U);
    EXPECT_TRUE(messages.starts_with(line + "\n"));
    EXPECT_TRUE(messages.ends_with("\nthe newest\n"));

    for (int i = 0; i < 500; ++i) PRTWNL(line, 79);
    EXPECT_EQ(desk->text_windows.at(2).text.size(), 40000U); // nothing is lost
    press(1);                                                // stops the report, as Ctrl-C does
    EXPECT_TRUE(abort_requested());
    EXPECT_TRUE(take_abort_request());
    press(1); // now there is none
    EXPECT_FALSE(abort_requested());
    PRTWNL("next report", 11);
    EXPECT_TRUE(desk->text_windows.at(2).text.ends_with("next report\n"));
    press(0);
    EXPECT_EQ(desk->text_windows.at(2).text, "");
}

TEST_F(TextWindows, StopWorkAsTheTerminalDoes) {
    desk->type(1, "EXIT\r\x03x");
    EXPECT_TRUE(take_abort_request()); // Ctrl-C drops what was typed before it
    EXPECT_EQ(desk->input.take().value, 'x');
    EXPECT_TRUE(desk->input.empty());
    EXPECT_FALSE(take_abort_request());
    // With the key pressed, the user's answer decides whether a request comes of it.
    desk->abort_key = true;
    desk->answer = false;
    EXPECT_FALSE(take_abort_request()); // the user goes on
    desk->abort_key = true;
    desk->answer = true;
    EXPECT_TRUE(take_abort_request());
}

TEST_F(TextWindows, ComeWithBoxes) {
    WINBOX(box_error, "Bad input   ");
    // 105 is no box kind, so nothing stands before the colon.
    WINBOX(105, "Anything");
    EXPECT_EQ(desk->boxes, (std::vector<std::string>{"Error: Bad input", ": Anything"}));
}
