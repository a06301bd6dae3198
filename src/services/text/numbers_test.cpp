/*
 * Checks the number and text conversions through tables of input and expected output, most of them
 * run in a loop. Fields are compared with their trailing blanks where padding matters and trimmed
 * where only the characters count. Small helpers lend a string's own buffer as the field, so an
 * edited text keeps its length. Lengths and statuses are checked beside the text, because callers
 * get them through reference arguments.
 */
#include "services/text/numbers.h"

#include "services/text/copying.h"

#include <array>
#include <gtest/gtest.h>
#include <limits>

using namespace quav;

namespace {

// The text comes by value and is edited in its own buffer, so the result keeps the input's length
// and the expected texts must spell out the trailing blanks.
std::string converted(std::string text, TextIn mode) {
    TXTCNV(TextOut(text.data(), text.size()), mode);
    return text;
}

// N is both the field's size and the width handed over. Without `as_double` the value is narrowed
// to float first, so values beyond float's range need the double path.
template <std::size_t N = 24>
std::string pretty(double value, int digits = 0, bool as_double = false) {
    Text<N> text;
    int length = 0;
    if (as_double) {
        DBLFMT(value, "Left", "Pretty", digits, text, N, length);
    } else {
        REAFMT(static_cast<float>(value), "Left", "Pretty", digits, text, N, length);
    }
    // With Left the length must be that of the number itself, not N.
    EXPECT_EQ(length, static_cast<int>(text.trimmed().size()));
    return text.str();
}

std::string shortened(std::string text, int maximum) {
    SPLWRD(TextOut(text.data(), text.size()), maximum);
    return text;
}

} // namespace

TEST(TextEditing, ModeWords) {
    // Centre puts an odd blank on the right and Centrel on the left: "AB" in five characters has
    // three blanks, split 1 and 2 or 2 and 1. Initial leaves a text that already has small letters
    // alone, and gives no capital after a hyphen. The hyphen modes change only places between
    // characters, so blanks or hyphens at the ends stay.
    const struct {
        const char* text;
        const char* mode;
        const char* expected;
    } cases[] = {
        {"abc-Def", "Upper", "ABC-DEF"},
        {"ABC-Def", "Lower", "abc-def"},
        {"COMMAND-FILE NAME", "Initial", "Command-file Name"},
        {"Mixed CASE", "Initial", "Mixed CASE"},
        {" AB  ", "Left", "AB   "},
        {"AB   ", "Right", "   AB"},
        {"AB   ", "Centre", " AB  "},
        {"AB   ", "Centrel", "  AB "},
        {"     ", "Right", "     "},
        {" A B C ", "+Hyphen", " A-B-C "},
        {" -A-B- ", "-Hyphen", " -A B- "},
        {"\tA\tB", "-Tab", " A B"},
        {"A-B-C", "X:-", "ABC  "},
        {"A b", "Other", "A b"},
    };
    for (const auto& c : cases) EXPECT_EQ(converted(c.text, c.mode), c.expected) << c.mode;
}

TEST(NumberTexts, IntegersInAField) {
    const struct {
        int value;
        const char* mode;
        int width;
        const char* expected;
        // Left reports the digits needed even when they do not fit: 123456789 in width 8 gives
        // eight asterisks but length 9.
        int length;
    } cases[] = {
        {-12, "Zeros", 6, "-00012  ", 6},      {-12, "Right", 6, "   -12  ", 6},   {-12, "Left", 6, "-12     ", 3},
        {123, "Centre", 6, " 123    ", 6},     {12345, "Right", 4, "****    ", 4}, {12345, "Zeros", 4, "****    ", 4},
        {123456789, "Left", 8, "********", 9},
    };
    for (const auto& c : cases) {
        // The old content fills all eight characters, so anything left behind the width would
        // show.
        Text<8> text = "previous";
        int length = 0;
        INTFMT(c.value, c.mode, text, c.width, length);
        EXPECT_EQ(text.view(), c.expected);
        EXPECT_EQ(length, c.length);
    }
    Text<8> line = "N =";
    // The last character is at 3, one blank takes 4 and "-25" takes 5 to 7 of 8.
    APPINT(line, 1, -25);
    EXPECT_EQ(line.view(), "N = -25 ");
    // Now the blank would take position 8 and the 9 would fall behind the end, so the text stays
    // as it was.
    APPINT(line, 1, 9);
    EXPECT_EQ(line.view(), "N = -25 ");
}

TEST(NumberTexts, PrettyReals) {
    const struct {
        double value;
        // Fixed form needs the whole part to fit in these digits: 123456 fits in the default 6,
        // while 210000 with 4 turns to "2.1E+05". The point stays even without decimals, as in
        // "355.".
        int digits;
        const char* expected;
    } cases[] = {
        {12.5, 0, "12.5"},       {100, 0, "100.0"},         {0, 0, "0.0"},          {0.1, 0, "0.1"},
        {0.00001, 0, "1.0E-05"}, {-25e6, 0, "-2.5E+07"},    {123456, 0, "123456."}, {-123456, 0, "-123456."},
        {1e6, 0, "1.0E+06"},     {355.12345, 0, "355.123"}, {355.12345, 3, "355."}, {2.0 / 3, 2, "0.67"},
        {0.0123, 0, "1.23E-02"}, {210000, 4, "2.1E+05"},    {3.4e38, 0, "3.4E+38"}, {1.5, 99, "1.5"},
    };
    for (const auto& c : cases) EXPECT_EQ(pretty(c.value, c.digits), c.expected) << c.value;
    EXPECT_EQ(pretty<30>(1.0 / 3, 15, true), "0.333333333333333");
    // A three-digit exponent takes the place of the E.
    EXPECT_EQ(pretty<30>(1e-200, 0, true), "1.0-200");
    EXPECT_EQ(pretty(std::numeric_limits<float>::quiet_NaN()), "NaN");
}

TEST(NumberTexts, RealsAreNeverCut) {
    Text<10> text;
    int length = 0;
    REAFMT(12.5F, "Right", "Pretty", 0, text, 8, length);
    EXPECT_EQ(text.view(), "    12.5  ");
    EXPECT_EQ(length, 8);
    // The blank that F6.2 puts before "12.50" does not count: five characters in ten leave two
    // blanks in front and three behind.
    REAFMT(12.5F, "Centre", "(F6.2)", 0, text, 10, length);
    EXPECT_EQ(text.view(), "  12.50   ");
    // "1234.50" needs seven characters and the format has six.
    REAFMT(1234.5F, "Left", "(F6.2)", 0, text, 6, length);
    EXPECT_EQ(text.view(), "******    ");
    EXPECT_EQ(length, 6);
    // A format that cannot be read gives asterisks as well, not an error.
    REAFMT(1234.5F, "Left", "(wrong)", 0, text, 6, length);
    EXPECT_EQ(text.view(), "******    ");
    REAFMT(-12345.6F, "Right", "Pretty", 0, text, 4, length);
    EXPECT_EQ(text.view(), "****      ");
    Text<7> narrow;
    // "-12345.6" is eight characters, so the decimal is given up to fit seven.
    REAFMT(-12345.6F, "Left", "Pretty", 0, narrow, 7, length); // fewer digits, but rounded
    EXPECT_EQ(narrow.view(), "-12346.");
    // With one decimal the exponent form still needs eight characters, as in "-1.3E-07".
    REAFMT(-1.25e-7F, "Left", "Pretty", 0, narrow, 7, length);
    EXPECT_EQ(narrow.view(), "*******");

    // These calls pass no width; the text's own length is the limit.
    Text<3> three;
    INTTXT(12345, three);
    EXPECT_EQ(three.view(), "***");
    INTTXT(-7, three);
    EXPECT_EQ(three.view(), "-7 ");
    REATXT(1.5F, 0, three);
    EXPECT_EQ(three.view(), "1.5");
    // Four characters are needed for "12.5"; here the decimal is not given up to make it fit.
    REATXT(12.5F, 0, three);
    EXPECT_EQ(three.view(), "***");
}

TEST(NumberTexts, ReadingTellsWhatWasWrong) {
    const struct {
        const char* text;
        int expected;
        // Letters alone give the status for missing digits, while "12x" gives a positive reading
        // status and the value 0, not 12.
        int status;
    } cases[] = {
        {"12", 12, text_number_ok},
        {"12.5", 12, text_number_has_fraction},
        {"-12.5", -12, text_number_has_fraction},
        {"3E10", 2147483647, text_number_too_large},
        {"-3E10", -2147483647, text_number_too_large},
        {"ABC", 0, text_number_without_digits},
        {"", 0, text_number_ok},
        {"12x", 0, 616},
    };
    for (const auto& c : cases) {
        // Starting at 99 shows that the status is set on success too.
        int status = 99;
        EXPECT_EQ(TXTINT(c.text, status), c.expected) << c.text;
        EXPECT_EQ(status, c.status) << c.text;
    }
    int status = 99;
    // D is taken as an exponent letter, and trailing blanks do no harm.
    EXPECT_EQ(TXTDBL("1.5D3  ", status), 1500);
    EXPECT_EQ(status, 0);
}

TEST(WordLists, AbbreviationsWithHyphens) {
    // One word begins the other, so "PRI" is ambiguous (-2) while "print" matches the first
    // exactly and wins.
    const std::array<Text<16>, 2> printers = {"PRINT", "PRINTER"};
    // "com" finds COMMAND-FILE without its second part. "CODE-C" finds nothing, since CODE CHECK
    // has a blank where the hyphen would be.
    const std::array<Text<16>, 3> commands = {"COMMAND-FILE", "COLOUR", "CODE CHECK"};
    const struct {
        const char* word;
        // Refers to the arrays above without copying them, so they must outlive this table.
        TextsIn list;
        int expected;
    } cases[] = {
        {"PRI", printers, -2}, {"print", printers, 1}, {"X", printers, 0},
        {"", printers, 0},     {"C-F", commands, 1},   {"com", commands, 1},
        {"C-X", commands, 0},  {"CO", commands, -3},   {"CODE-C", commands, 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ABBMAT(c.word, c.list, static_cast<int>(c.list.size())), c.expected) << c.word;
}

TEST(TextEditing, QuotesAndShortenedNames) {
    // Trailing blanks do not call for quotes but a leading one does: blank and apostrophe become
    // five characters, the inner apostrophe doubled.
    const struct {
        const char* text;
        const char* expected;
    } quotes[] = {
        {"WORD", "WORD"}, {"it's here", "'it''s here'"}, {"'done so'   ", "'done so'"}, {"it's", "it's"},
        {" '", "' '''"},
    };
    for (const auto& c : quotes) {
        Text<20> quoted;
        QUOTXT(c.text, quoted);
        EXPECT_EQ(quoted.trimmed(), c.expected);
    }
    // Parts between hyphens count as words, so RESULTS is cut before CODE-CHECK. The limit of four
    // letters goes before the maximum: "ALPH BETA" keeps nine characters though 2 were asked. A
    // single word is not cut.
    const struct {
        const char* text;
        int maximum;
        const char* expected;
    } names[] = {
        {"CODE-CHECK RESULTS", 18, "CODE-CHECK RESULTS"},
        {"CODE-CHECK RESULTS", 16, "CODE-CHECK RESUL  "},
        {"ALPHABETICAL BETA", 10, "ALPHA BETA       "},
        {"ALPHABETICAL BETA", 2, "ALPH BETA        "},
        {"SINGLEWORD", 4, "SINGLEWORD"},
        {"ONE  TWO", 8, "ONE  TWO"},
    };
    for (const auto& c : names) EXPECT_EQ(shortened(c.text, c.maximum), c.expected);
}

TEST(TextEditing, IntegersAsFourCharacters) {
    Text<4> characters;
    INTCH4(0x41424344, characters);
    EXPECT_EQ(characters.view(), "ABCD");
    // Negative values set the top bit of a byte, which must survive the way through char; 0 gives
    // four NULs.
    for (const int value : {0, -1, 255, std::numeric_limits<int>::min()}) {
        INTCH4(value, characters);
        EXPECT_EQ(CH4INT(characters), value);
    }
}
