/*
 * Feeds an InputQueue by hand and compares what comes out as a string of letters. Times are passed
 * in, so that no test has to wait for a real clock.
 */
#include "platform/userinput.h"

#include <gtest/gtest.h>

#include <string>

using namespace quav;

namespace {

using enum UserInput::Kind;

void type(InputQueue& queue, const std::string& characters) {
    for (const char c : characters) queue.add({.kind = character, .value = c});
}

/// Characters, with L and R for presses and l and r for releases of the buttons.
std::string taken(InputQueue& queue) {
    std::string all;
    while (!queue.empty()) {
        const UserInput next = queue.take();
        all += next.kind == press     ? (next.value == 1 ? 'L' : 'R')
               : next.kind == release ? (next.value == 1 ? 'l' : 'r')
                                      : static_cast<char>(next.value);
    }
    return all;
}

} // namespace

TEST(InputQueue, KeepsWhatIsTypedBehindAPaste) {
    InputQueue queue;
    const InputQueue::Clock::time_point start{};
    type(queue, "a");
    queue.await_paste(start);
    type(queue, "\r");
    queue.add({.kind = press, .value = 1});
    // 900 ms are too short to end the wait, so the return key and the press stay behind.
    queue.end_late_paste(start + std::chrono::milliseconds(900));
    EXPECT_EQ(taken(queue), "a");
    queue.paste({}, "3\r\n2\n\n1\r4");
    // \r\n gives one return and each lone \n or \r one as well; the return and the press that
    // waited follow the text.
    EXPECT_EQ(taken(queue), "3\r2\r\r1\r4\rL");

    queue.await_paste(start);
    type(queue, "x");
    // Exactly one second is enough to end the wait, after which input goes straight to the queue
    // again.
    queue.end_late_paste(start + std::chrono::seconds(1)); // there is nothing to paste
    type(queue, "y");
    EXPECT_EQ(taken(queue), "xy");
}

TEST(InputQueue, ForgetsClicksAlsoWhileTheButtonIsHeld) {
    InputQueue queue;
    const auto button = [&](UserInput::Kind kind, int number) { queue.add({.kind = kind, .value = number}); };
    type(queue, "a");
    button(press, 1);
    button(release, 1);
    // Still held when clicks are dropped, so its later release vanishes too, while the left
    // button's new click and the right button's second one come through whole.
    button(press, 2);
    queue.drop_clicks();
    button(press, 1);
    button(release, 2); // pressed before
    button(release, 1);
    button(press, 2);
    button(release, 2);
    EXPECT_EQ(taken(queue), "aLlRr");
}
