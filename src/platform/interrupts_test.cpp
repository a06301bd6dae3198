#include "platform/interrupts.h"

#include <gtest/gtest.h>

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
        sigwait(&signals, &taken);
    }
}
