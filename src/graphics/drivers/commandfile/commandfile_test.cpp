/*
 * Draws through the kernel or straight to the device, then compares the words in the file with
 * words worked out by hand. commands undoes the framing, so that an expected stream reads on
 * across records. The files are read after the device is released or finished, since the last
 * record is written only then.
 */
#include "graphics/drivers/commandfile/commandfile.h"

#include "graphics/drivers/drivers.h"
#include "graphics/kernel/graphics.h"
#include "platform/testing.h"

#include <gtest/gtest.h>

#include <bit>
#include <cstring>

using namespace quav;
using quav::testing::content;

namespace {

/// The words of a command file, without the records' lengths and tags.
std::vector<int> commands(const char* file) {
    const std::string bytes = content(file);
    std::vector<int> words(bytes.size() / 4);
    std::memcpy(words.data(), bytes.data(), words.size() * 4);
    std::vector<int> stream;
    EXPECT_EQ(words.size() % 282, 0U);
    // A record is 280 words, or 1120 bytes, between two words that hold this length. Without the
    // lengths and the tag 279 words are left.
    for (std::size_t record = 0; record + 282 <= words.size(); record += 282) {
        EXPECT_EQ(words[record], 1120);
        EXPECT_EQ(bytes.substr(4 * record + 4, 4), "MVLK");
        EXPECT_EQ(words[record + 281], 1120);
        stream.insert(stream.end(), words.begin() + static_cast<std::ptrdiff_t>(record) + 2,
                      words.begin() + static_cast<std::ptrdiff_t>(record) + 281);
    }
    return stream;
}

int real(float value) {
    return std::bit_cast<int>(value);
}

} // namespace

TEST(CommandFiles, HoldWhatTheKernelTellsADevice) {
    quav::testing::TemporaryFolder folder;
    enter_drivers();
    VELK();
    const Text<8> name[] = {"commands"};
    DEVOPT({}, 0, {}, 0, name, 1);
    NITDEV(8);
    VPORT(std::array{0.F, 1.F, 0.F, 0.5F});
    BGNPIC(7);
    COTIND(3);
    LINE(0.25F, 0.5F, 0);
    LINE(0.75F, 0.5F, 4);
    SOFCHA(0);
    CHARC("aB\xE9");
    ENDPIC();
    RLSDEV(8);
    const std::vector<int> stream = commands("commands");
    ASSERT_EQ(stream.size(), 279U);
    // 1684 is 4 + 16 * 9 + 256 * 6, a viewport of six reals: 1 wide about 0.5, 0.5 high about
    // 0.25, then the third axis.
    const std::vector<int> begin = {1684, real(1), real(0.5F), real(0.5F), real(0.25F)};
    EXPECT_TRUE(std::equal(begin.begin(), begin.end(), stream.begin()));
    // 122 begins picture 7, 267 sets the colour with one data word, and 1048 sets line code 4
    // between the move, 1045, and the draw, 1077.
    const std::vector<int> line = {7 * 16 + 10,      267,  3,           1045,      real(0.25F), real(0.5F),
                                   8 + 16 + 4 * 256, 1077, real(0.75F), real(0.5F)};
    EXPECT_NE(std::search(stream.begin(), stream.end(), line.begin(), line.end()), stream.end());
    const std::vector<int> end = {7 + 16 + 3 * 256, 'a' * 256 + 'B', 0xE9 * 256, 10, 65352, 0, 0};
    EXPECT_NE(std::search(stream.begin(), stream.end(), end.begin(), end.end()), stream.end());
}

TEST(CommandFiles, RunOnFromRecordToRecord) {
    quav::testing::TemporaryFolder folder;
    OpenOptions options;
    options.texts[0] = "commands";
    options.integers[2] = 1;
    PictureCommandFile device(options);
    for (int i = 0; i < 93; ++i) device.define_hatch(3, i); // 279 words, then the record is full
    device.draw({1, 2, 3});
    device.arc({4, 5, 0}, {6, 7, 0}, 1);
    device.set_fill_class(2, 3);
    device.finish();
    const std::vector<int> stream = commands("commands");
    ASSERT_EQ(stream.size(), 2U * 279);
    // With three coordinates the point commands lack the 1024: a draw is 5 + 16 * 3 = 53. Fill
    // class 2 in bank 3 is 12 + 16 + 256 * (2 + 4 * 3) = 3612.
    const std::vector<int> end = {53, real(1), real(2), real(3), 149, real(4), real(5), 0,
                                  85, real(6), real(7), 0,       392, 3612,    65352,   0};
    EXPECT_TRUE(std::equal(end.begin(), end.end(), stream.begin() + 3 * 93));
}

TEST(CommandFiles, TellThatTheyCannotBeOpened) {
    quav::testing::TemporaryFolder folder;
    OpenOptions options;
    options.texts[0] = "nowhere/commands";
    PictureCommandFile none(options);
    EXPECT_EQ(none.status(), 133);
    EXPECT_EQ(none.status(), 0);
    // Finishing a device that never opened must raise no new error.
    none.finish();
    EXPECT_EQ(none.status(), 0);
}
