/*
 * Checks the descriptor files from opening to closing, including a device that refuses data, and
 * the numbers laid over an array of 32-bit words. The file test reads back through the descriptor
 * it wrote with, so it has to move the position first.
 */
#include "services/system/lowfiles.h"

#include "platform/testing.h"
#include "services/system/words.h"

#include <gtest/gtest.h>

#include <array>
#include <fcntl.h>
#include <unistd.h>

using namespace quav;
using quav::testing::content;
using quav::testing::TemporaryFolder;

TEST(LowFiles, PlotFilesAreWrittenWholeOrReported) {
    const TemporaryFolder folder;
    const std::string name(120, 'p');
    const int file = FDOPEN(name + "xyz", 120);
    ASSERT_GE(file, 0);
    std::vector<std::int32_t> words(200, 0x141); // only the low byte counts: "A"
    EXPECT_EQ(FDWRIT(file, words, 200), 200);
    EXPECT_EQ(FDWRIT(file, words, 0), 0);
    EXPECT_EQ(FDWRIT(file, "\nline 2\r\nrest"), 13);
    EXPECT_EQ(content(name), std::string(200, 'A') + "\nline 2\r\nrest");

    // Position 200 is the line feed behind the letters, so the first read finds an empty line.
    lseek(file, 200, SEEK_SET);
    std::array<std::int32_t, 8> read{};
    EXPECT_EQ(FDREAD(file, read, 8), 0);
    EXPECT_EQ(FDREAD(file, read, 4), 4); // the rest of the line is dropped, the next line is not
    EXPECT_EQ(read[0], 'l');
    EXPECT_EQ(FDREAD(file, read, 8), 4);
    EXPECT_EQ(read[3], 't');
    EXPECT_EQ(FDCLOS(file), 0);
    // The descriptor is already closed, so a second close must report failure.
    EXPECT_EQ(FDCLOS(file), -1);

    // This device accepts the open but fails each write for lack of space; only closing reveals
    // it.
    const int full = FDOPEN("/dev/full", 9);
    EXPECT_EQ(FDWRIT(full, "lost"), 4);
    EXPECT_EQ(FDCLOS(full), -1);
    EXPECT_EQ(FDOPEN("no/folder", 9), -1);
}

TEST(WordArray, NumbersAtTheirPositions) {
    std::vector<std::int32_t> memory(4);
    const Words words(memory);
    words.word(1) = -3;
    // A double fills two words, here 2 and 3, which leaves word 4 for the real.
    words.set_dble(2, 2.5);
    words.set_real(4, 0.5F);
    EXPECT_EQ(memory[0], -3);
    EXPECT_EQ(words.dble(2), 2.5);
    EXPECT_EQ(words.real(4), 0.5F);
    EXPECT_EQ(words.block(2, 3).size(), 3U);
    EXPECT_EQ(words.block(5, 0).size(), 0U);
    EXPECT_EXIT(words.word(0), ::testing::ExitedWithCode(1), "");
    EXPECT_EXIT(words.dble(4), ::testing::ExitedWithCode(1), "");
    // Adding this length to the position would overflow, yet the call must still end the program.
    EXPECT_EXIT(words.block(2, INT64_MAX), ::testing::ExitedWithCode(1), "");
}
