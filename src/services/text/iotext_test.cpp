/*
 * Checks status messages, integers placed in columns, packed text and copying between texts of
 * different lengths. The same line is written several times in the first test, so each expectation
 * builds on the calls before it.
 */
#include "services/text/iotext.h"

#include "services/system/iostatus.h"
#include "services/text/copying.h"

#include <array>
#include <cerrno>
#include <gtest/gtest.h>

using namespace quav;

TEST(IoTexts, StatusNumbers) {
    Text<72> text;
    IOSTXT(29, text);
    EXPECT_EQ(text.trimmed(), "    29:FILE NOT FOUND");
    IOSTXT(608, text);
    EXPECT_EQ(text.trimmed(), "   608:NO SPACE LEFT ON DEVICE");
    // 58 is a gap in the table and no system error, so only the general words and the number
    // appear.
    IOSTXT(58, text);
    EXPECT_EQ(text.trimmed(), "OPERATING SYSTEM MESSAGE NO.:     58");
    // This expectation depends on the platform, both for the errno value behind 1036 and for the
    // wording of strerror.
    IOSTXT(io_status(ENAMETOOLONG), text);
    EXPECT_EQ(text.trimmed(), "OPERATING SYSTEM MESSAGE NO.:   1036:FILE NAME TOO LONG");

    Text<8> line = "abcdefgh";
    INTWPS(line, 2, 4, -12);
    EXPECT_EQ(line.view(), "a-12efgh");
    INTWPS(line, 2, 4, 1234);
    EXPECT_EQ(line.view(), "a***efgh");
    // Columns 7 to 9 reach one past the end, so the two that exist show asterisks instead of 12.
    INTWPS(line, 7, 9, 123);
    EXPECT_EQ(line.view(), "a***ef**");
    INTWPS(line, 3, 2, 1);
    EXPECT_EQ(line.view(), "a***ef**");
}

TEST(IoTexts, PackedFourToAWord) {
    std::array<int, 3> words{};
    TXPACK(words, "abc", 1);
    EXPECT_EQ(words[0], 1633837856);
    // Eleven characters fill three words with one blank to spare.
    TXPACK(words, "PLATE-FIELD", 3);
    Text<12> text;
    TXUNPK(text, words, 3);
    EXPECT_EQ(text.view(), "PLATE-FIELD ");
    Text<6> shorter;
    TXUNPK(shorter, words, 3);
    EXPECT_EQ(shorter.view(), "PLATE-");
    // One word supplies four characters, and the old content behind them must be blanked.
    TXUNPK(text, words, 1);
    EXPECT_EQ(text.view(), "PLAT        ");
    // The second pair has a small accented letter among capitals and must come out in capitals;
    // the third has other small letters and keeps its case.
    for (const auto& [typed, packed] :
         {std::pair("GR\xD6N", "GRON"), {"GR\xF6N", "GRON"}, {"gr\xF6n \xC5", "gron A"}}) {
        TXPACK(words, typed, 3);
        TXUNPK(text, words, 3);
        EXPECT_EQ(text.str(), packed);
    }
    // Asking for four words of an array of three ends the program with exit code 1.
    EXPECT_EXIT(TXPACK(words, "X", 4), ::testing::ExitedWithCode(1), "");
}

TEST(IoTexts, CopiesBetweenLengths) {
    const std::array<Text<6>, 2> from = {"LONGER", ""};
    std::array<Text<4>, 2> to = {"old", "old"};
    CPYCHR(from, 2, to);
    EXPECT_EQ(to[0].view(), "LONG");
    EXPECT_TRUE(to[1].blank());
    // A negative count has to return without ending the program.
    CPYCHR(from, -1, to);
    const std::array numbers = {1, 2, 3};
    std::array<int, 3> copy{};
    CPYINT(numbers, 2, copy);
    EXPECT_EQ(copy, (std::array{1, 2, 0}));
}
