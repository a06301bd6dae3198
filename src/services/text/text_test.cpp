/*
 * Checks that fixed-length texts cut, pad and compare as fields, and that references to them write
 * through to the owner.
 */
#include "services/text/text.h"

#include <gtest/gtest.h>

using namespace quav;

TEST(FixedText, KeepsItsLengthAndComparesPadded) {
    Text<4> name = "ABCDEF";
    EXPECT_EQ(name.view(), "ABCD");
    name = "A";
    EXPECT_EQ(name.view(), "A   ");
    EXPECT_TRUE(TextIn(name) == "A");
    EXPECT_TRUE(TextIn("OFF") == "OFF   ");
    EXPECT_FALSE(TextIn("OFF") == "OFFA");
    EXPECT_FALSE(TextIn("off") == "OFF");

    TextOut out = name;
    // The range is clipped to 3 to 4, so only "xy" is taken.
    out.sub(3, 9) = "xyz";
    EXPECT_EQ(name.view(), "A xy");
    out.put(5, '!');
    Text<6> moved = "ABCDEF";
    // Source and target overlap; a plain forward copy would give "ABABAB".
    moved.sub(3, 6) = moved.sub(1, 4);
    EXPECT_EQ(moved.view(), "ABABCD");
    Text<6> other = name;
    const TextOut target = other;
    target = out; // copies the characters, not the reference
    EXPECT_EQ(other.view(), "A xy  ");
    EXPECT_EQ(TextIn(std::string_view("AB\0 ", 4)).trimmed(), "AB");
}

TEST(FixedText, ListsOfTextsAndModeArguments) {
    std::vector<Text<3>> list(2);
    const TextsOut texts(list);
    texts[0] = "ONE";
    texts[1] = "THREE";
    texts[2] = "BEYOND";
    EXPECT_EQ(TextsIn(texts)[1].view(), "THR");
    EXPECT_EQ(texts[2].length(), 0);

    const auto twice = [](ByMode<int> value, TextByMode text) {
        value.set(2 * value.get());
        text.set("SET");
    };
    int n = 4;
    Text<5> word = "WORD";
    twice(n, word);
    EXPECT_EQ(n, 8);
    EXPECT_EQ(word.trimmed(), "SET");
    // Constants are accepted: the doubled number stays in the argument's own copy and the text
    // goes to an empty field.
    twice(4, "CONSTANT");
}
