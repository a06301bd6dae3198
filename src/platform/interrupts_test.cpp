/*
 * Checks how requests to stop or end the run are noticed: while signals are blocked, from a second
 * thread, and during the handling of window events. The requests are state of the whole process,
 * so a test takes back what it raised.
 */
#include "platform/interrupts.h"

#include "platform/memorydesktop.h"

#include <gtest/gtest.h>

#include <thread>

using namespace quav;

TEST(EndRequest, IsSeenWhileItIsHeldBack) { // a box may wait for an answer then
    for (const int signal : {SIGTERM, SIGHUP}) {
        const Uninterrupted saving;
        EXPECT_FALSE(end_requested());
        raise(signal);
        EXPECT_TRUE(end_requested());
        sigset_t signals;
        sigemptyset(&signals);
        sigaddset(&signals, signal);
        int taken = 0;
        // Takes the pending signal away before `saving` unblocks it; delivered then, its default
        // action would end the test program.
        sigwait(&signals, &taken);
    }
}

TEST(AbortRequest, IsSeenByAllThreadsButOnlyTheMainOneAsksTheUser) {
    MemoryDesktop& desk = use_memory_desktop();
    const auto seen_by_a_thread = [] {
        bool seen = false;
        std::thread([&seen] { seen = abort_requested(); }).join();
        return seen;
    };
    desk.abort_key = true;
    EXPECT_FALSE(seen_by_a_thread());
    EXPECT_TRUE(desk.abort_key && desk.boxes.empty()) << "left to the main thread";
    EXPECT_TRUE(abort_requested());
    EXPECT_EQ(desk.boxes.size(), 1U);
    EXPECT_TRUE(seen_by_a_thread());
    EXPECT_TRUE(take_abort_request());
    EXPECT_FALSE(seen_by_a_thread());
}

TEST(AbortRequest, CountsWhenItComesWhileTheWindowsAreLookedAfter) {
    // Without the handler, the SIGINT raised below would end the process.
    catch_interrupts();
    MemoryDesktop& desk = use_memory_desktop();
    for (void (*press)() : {+[] { raise(SIGINT); }, &stop_printing}) {
        printing_on_screen();
        desk.script.emplace_back(press);
        EXPECT_TRUE(take_abort_request());
        EXPECT_FALSE(take_abort_request());
    }
}
