/*
 * Checks the text helpers by small examples, from trimming and string conversion to keyword
 * lookup, wildcards and numbers in words. Tables hold the cases that differ in one detail, such as
 * a hyphen in first place or a star that matches nothing. Several checks look at what a call
 * leaves in its output arguments, including after a refusal.
 */
#include "services/text/helpers.h"

#include <array>
#include <gtest/gtest.h>

using namespace quav;
using namespace std::string_view_literals;

// The sv suffix keeps the NUL and what follows it in the view; a plain literal would end there.
TEST(TextHelpers, LengthsAndPositions) {
    EXPECT_EQ(TRIMLN("AB\0  "sv), 2);
    EXPECT_EQ(TRIMLN(" \0 "sv), 0);
    EXPECT_EQ(TRIMLN(""), 0);
    EXPECT_EQ(FSTNBL("  AB"), 3);
    EXPECT_EQ(FSTNBL("   "), 4);
    EXPECT_EQ(NBLPOS("   "), -1);

    Text<12> line = "ABC old text";
    int position = 3;
    // The old text behind column 3 must vanish: one blank and three letters bring the position to
    // 3 + 1 + 3 = 7.
    APPTXT(line, position, 1, "DEF", 3);
    EXPECT_EQ(line.view(), "ABC DEF     ");
    EXPECT_EQ(position, 7);
    // GHIJKL would end in column 15 of 12, so only GHI is kept while the position still reports
    // 15.
    APPTXT(line, position, 2, "GHIJKL", 6);
    EXPECT_EQ(line.view(), "ABC DEF  GHI");
    EXPECT_EQ(position, 15);
}

TEST(TextHelpers, StringsFromTexts) {
    EXPECT_EQ(CF77StrFromF77("AB  "), "AB");
    EXPECT_EQ(CF77StrFromF77("     "), " ");
    EXPECT_EQ(CF77StrFromF77(""), "");
    EXPECT_EQ(CF77StrFromF77("AB\0CD"sv), "AB");
    std::array<Text<4>, 2> texts;
    const std::array<std::string, 2> strings = {"ABCDEF", "G"};
    // Only ABCDEF is longer than four characters, so one cut is counted; G is padded, and reading
    // it back drops the padding.
    EXPECT_EQ(CF77StrVecToF77(2, strings, texts), 1);
    EXPECT_EQ(CF77StrVecFromF77(2, texts), (std::vector<std::string>{"ABCD", "G"}));
}

// An expected -1 is an exact match, 0 a refusal and 12 the length of COMMAND-FILE. C-F-X fails
// because the keyword has no second hyphen to jump to.
TEST(WordMatching, AbbreviationsOfKeywords) {
    const struct {
        const char* keyword;
        const char* word;
        int expected;
    } cases[] = {
        {"EXIT", "EX", 0},
        {"EXIT", "exit", -1},
        {"COMMAND-FILE", "com-f", 12},
        {"COMMAND-FILE", "C-F", 12},
        {"COMMAND-FILE", "-F", 0},
        {"COMMAND FILE", "C-F", 0},
        {"COMMAND-FILE", "C-F-X", 0},
        {"PRINT", "PRINTS", 0},
        {"PRINT", "", 0},
        {"", "P", 0},
    };
    for (const auto& c : cases) EXPECT_EQ(StrAbbrevMatch(c.keyword, c.word), c.expected) << c.keyword << ' ' << c.word;

    // The same list is used with different counts: the first three entries hold one exact PRINT,
    // while the fourth adds a second one in small letters and makes the word ambiguous. With two
    // entries PRI fits both and PRIV only the second.
    const std::array list = {"PRINTER"sv, "PRIVATE"sv, "PRINT"sv, "print"sv};
    EXPECT_EQ(StrListResolve(list, 3, "print"), 2); // exact before any abbreviation
    EXPECT_EQ(StrListResolve(list, 4, "print"), -1);
    EXPECT_EQ(StrListResolve(list, 2, "PRI"), -1);
    EXPECT_EQ(StrListResolve(list, 2, "PRIV"), 1);
    EXPECT_EQ(StrListResolve(list, 2, "X"), -2);
    EXPECT_EQ(StrListIndex("private", list, 4), 1);
    EXPECT_EQ(StrListIndex("PRI", list, 4), -1);
    // Five characters are more than either text has, so the lengths decide: equal texts agree, and
    // a longer one does not.
    EXPECT_TRUE(StrNEqualNoCase("ab", "AB", 5));
    EXPECT_FALSE(StrNEqualNoCase("ab", "ABC", 5));
    EXPECT_TRUE(StrNEqualNoCase("abX", "ABY", 2));
}

TEST(WordMatching, Wildcards) {
    const struct {
        const char* pattern;
        const char* text;
        bool expected;
    } cases[] = {
        {"*", "", true},          {"", "", true},        {"", "A", false},     {"A&C", "ABC", true},
        {"A&C", "AC", false},     {"*B", "AAB", true},   {"*AB", "AAB", true}, {"A*B*C", "AxxBBxC", true},
        {"A*B*C", "AxxC", false}, {"*&", "ABC", true},   {"*&", "", false},    {"ABC*", "ABC", true},
        {"&", "", false},         {"ABC", "abc", false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(StrWildMatch(c.pattern, c.text, true), c.expected) << c.pattern << ' ' << c.text;
    EXPECT_TRUE(StrWildMatch("ABC", "abc", false));
    // With length 6 the blanks behind GIRDER are left out; with 9 they are compared, and the final
    // R of the pattern cannot match a blank.
    EXPECT_TRUE(WLDMAT("GIRDER   ", 6, "G*R      ", 3));
    EXPECT_FALSE(WLDMAT("GIRDER   ", 9, "G*R      ", 3));
    // Many stars against a long name must not take for ever.
    EXPECT_FALSE(StrWildMatch("*a*a*a*a*a*a*a*a*a*a*b", std::string(2000, 'a'), true));
}

TEST(WordMatching, NumbersInWords) {
    const struct {
        const char* text;
        bool valid;
        double expected;
    } reals[] = {
        {"1.5D3", true, 1500}, {"-.5", true, -0.5}, {"7 ", true, 7},     {"1e-5\t", true, 1e-5}, {" 7", false, 0},
        {"7x", false, 0},      {"", false, 0},      {"1e999", false, 0}, {"1 2", false, 0},      {"5-3", false, 0},
        {"0x1D", false, 0},    {"+", false, 0},     {"-", false, 0},
    };
    for (const auto& c : reals) {
        // The refused rows expect 0, the value set here, which shows that a failure stores
        // nothing.
        double value = 0;
        EXPECT_EQ(StrToReal(c.text, value), c.valid) << c.text;
        EXPECT_EQ(value, c.expected) << c.text;
    }
    int value = 5;
    // Both numbers fit an int but lie just outside the accepted range. The 5 must survive all four
    // refusals.
    for (const char* wrong : {"2147483647", "-2147483647", "1.5", "x"}) EXPECT_FALSE(StrToInt(wrong, value)) << wrong;
    EXPECT_EQ(value, 5);
    EXPECT_TRUE(StrToInt("-2147483646", value));
    EXPECT_EQ(value, -2147483646);
    EXPECT_TRUE(StrToInt("3e2", value));
    EXPECT_EQ(value, 300);
}
