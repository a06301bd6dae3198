/*
 * Pins down how numbers are written into fields and read back, mostly as tables of a value, a
 * field description and the exact characters that must come out. The fixed, exponent and general
 * forms have hand-worked rows, then 20000 random values are compared with the C library's output
 * and read back without loss. The last tests cover format strings and the fields that reading
 * accepts or refuses. Blanks are compared too, so a change of padding or justification fails here.
 */
#include "services/text/editing.h"

#include <cmath>
#include <cstdio>
#include <gtest/gtest.h>
#include <limits>
#include <random>

using namespace quav;

// Asterisks fill the width when the number cannot be held, also for negative decimals, while width
// 0 takes the columns that 1e22 needs. The sign is settled after rounding: -0.004 at two decimals
// becomes 0.00 without a minus, but -0.005001 becomes -0.01.
TEST(NumberEditing, FixedForm) {
    const struct {
        double value;
        int width;
        int decimals;
        const char* expected;
    } cases[] = {
        {2.5, 6, 2, "  2.50"},
        {-2.5, 6, 2, " -2.50"},
        {0.5, 4, 2, "0.50"},
        {0.5, 3, 2, ".50"}, // the zero goes before the number does
        {-0.5, 4, 2, "-.50"},
        {0.5, 2, 2, "**"},
        {12.0, 4, 0, " 12."},
        {0.0, 1, 0, "*"},
        {999.996, 6, 2, "******"}, // one column too many only once it is rounded
        {99.996, 6, 2, "100.00"},
        {-0.004, 6, 2, "  0.00"},
        {-0.005001, 6, 2, " -0.01"},
        {0.125, 5, 2, " 0.13"}, // halves go away from zero
        {0.375, 5, 2, " 0.38"},
        {-0.125, 5, 2, "-0.13"},
        {2.5, 3, 0, " 3."},
        {0.145, 5, 2, " 0.14"}, // stored as a little less than 0.145
        {1.005, 5, 2, " 1.00"},
        {1e22, 0, 1, "10000000000000000000000.0"},
        {std::nan(""), 6, 2, "   NaN"},
        {std::numeric_limits<double>::infinity(), 9, 2, " Infinity"},
        {-std::numeric_limits<double>::infinity(), 6, 2, "  -Inf"},
        {std::numeric_limits<double>::infinity(), 2, 1, "**"},
        {1.0, 5, -1, "*****"},
    };
    for (const auto& c : cases) EXPECT_EQ(edit_fixed(c.value, c.width, c.decimals), c.expected) << c.value;
}

// The scale moves the point against the exponent: 12.5 with three decimals is 1.250E+01 at scale
// 1, 0.125E+02 at 0, 12.50E+00 at 2 and 0.013E+03 at -1. Exponent digits of 0 give two places;
// with one place asked for, 1e9 still fits and 1e10 does not.
TEST(NumberEditing, ExponentForm) {
    const struct {
        double value;
        int width;
        int decimals;
        int scale;
        int exponent_digits;
        const char* expected;
    } cases[] = {
        {12.5, 10, 3, 1, 0, " 1.250E+01"},    {1234.0, 10, 3, 1, 0, " 1.234E+03"}, {-0.5, 10, 3, 1, 0, "-5.000E-01"},
        {0.0, 10, 3, 1, 0, " 0.000E+00"},     {9.9996, 10, 3, 1, 0, " 1.000E+01"}, // rounding up changes the exponent
        {12.5, 10, 3, 0, 0, " 0.125E+02"},    {-12.5, 9, 3, 0, 0, "-.125E+02"},    {12.5, 8, 3, 0, 0, ".125E+02"},
        {12.5, 7, 3, 0, 0, "*******"},        {12.5, 10, 3, 2, 0, " 12.50E+00"},   {12.5, 10, 3, -1, 0, " 0.013E+03"},
        {1e-105, 10, 3, 1, 0, " 1.000-105"}, // three digits take the letter's place
        {1e-105, 11, 3, 1, 3, " 1.000E-105"}, {1e10, 9, 3, 1, 1, "*********"},     {1e9, 9, 3, 1, 1, " 1.000E+9"},
        {1.25, 9, 1, 1, 0, "  1.3E+00"},      {12.5, 10, 0, 0, 0, "**********"}, // no digit at all
    };
    for (const auto& c : cases)
        EXPECT_EQ(edit_exponent(c.value, c.width, c.decimals, c.scale, c.exponent_digits), c.expected) << c.value;
}

// The digits count on both sides of the point: 125.4 with 4 digits keeps one decimal, and four
// blanks stand where an exponent would. Because rounding comes first, 0.0999999 becomes 0.10000 in
// the fixed form, whereas 99999.5 grows to six digits and takes the exponent form.
TEST(NumberEditing, GeneralFormChoosesByTheRoundedNumber) {
    const struct {
        double value;
        int digits;
        const char* expected;
    } cases[] = {
        {125.4, 2, "       0.13E+03"},    {125.4, 4, "      125.4    "},    {0.0, 5, "     0.0000    "},
        {0.1, 5, "    0.10000    "},      {0.099999, 5, "    0.99999E-01"}, {0.0999999, 5, "    0.10000    "},
        {99999.4, 5, "     99999.    "},  {99999.5, 5, "    0.10000E+06"},  {27.0, 5, "     27.000    "},
        {-12.3456, 5, "    -12.346    "},
    };
    for (const auto& c : cases) EXPECT_EQ(edit_general(c.value, 15, c.digits), c.expected) << c.value;
    // -1234.5 needs 7 columns, and four blanks make it 11 against a width of 9.
    EXPECT_EQ(edit_general(-1234.5, 9, 5), "*********"); // the number fits, its blanks do not
}

TEST(NumberEditing, AgreesWithTheLibraryWhereNothingIsHalfWay) {
    std::mt19937_64 random(4711);
    std::uniform_real_distribution<double> mantissa(-10, 10);
    std::uniform_int_distribution<int> power(-12, 3);
    std::uniform_int_distribution<int> decimals(0, 17);
    char expected[100];
    for (int i = 0; i < 20000; ++i) {
        const double value = mantissa(random) * std::pow(10.0, power(random));
        const int d = decimals(random);
        // The # flag keeps the point when d is 0, as edit_fixed does in "12.".
        std::snprintf(expected, sizeof expected, "%#40.*f", d, value);
        // Values that round to zero are skipped, since printf keeps their minus sign and
        // edit_fixed drops it.
        if (std::abs(value) > 0.51 * std::pow(10.0, -d)) {
            ASSERT_EQ(edit_fixed(value, 40, d), expected) << d;
        }
        std::snprintf(expected, sizeof expected, "%#40.*E", d, value);
        ASSERT_EQ(edit_exponent(value, 40, d, 1), expected) << d;
        double back = 0;
        // One digit before the point and 16 behind it; with sign, point and a two-digit exponent
        // that makes 23 of the 24 columns.
        ASSERT_EQ(read_real(edit_exponent(value, 24, 16, 1), back), 0);
        ASSERT_EQ(back, value); // 17 digits bring every number back
    }
}

TEST(NumberEditing, IntegersAndFormats) {
    EXPECT_EQ(edit_integer(-12, 5), "  -12");
    EXPECT_EQ(edit_integer(12345, 4), "****");
    EXPECT_EQ(edit_integer(-7, 5, 3), " -007");
    // The magnitude of this value does not fit std::int64_t, so a plain negation would overflow.
    EXPECT_EQ(edit_integer(std::numeric_limits<std::int64_t>::min()), "-9223372036854775808");

    EXPECT_EQ(edit_real("(F8.2)", 2.5), "    2.50");
    EXPECT_EQ(edit_real("(1PE10.3)", 0.5), " 5.000E-01");
    EXPECT_EQ(edit_real("( 1P, e10.3 )", 0.5), " 5.000E-01");
    EXPECT_EQ(edit_real("(1PD10.3)", 0.5), " 5.000D-01");
    EXPECT_EQ(edit_real("(G12.5E3)", 1e-7), "0.10000E-006");
    // A usable format with too narrow a field still returns asterisks; nullopt is kept for formats
    // that are refused.
    EXPECT_EQ(edit_real("(F3.1)", 100), "***");
    for (const char* wrong : {"", "()", "(F8)", "(F8.2", "F8.2", "(F0.2)", "(A8)", "(F8.2,F8.2)", "(1P)", "(F99999.2)"})
        EXPECT_EQ(edit_real(wrong, 1), std::nullopt) << wrong;
}

TEST(NumberReading, AcceptsWhatANumberFieldMayHold) {
    const struct {
        const char* text;
        double expected;
    } numbers[] = {
        {"12", 12},        {"  -12.5 ", -12.5}, {"+.5", 0.5},      {"5.", 5},           {"1 234.5", 1234.5},
        {"1.5D3", 1500},   {"1.5d-3", 1.5e-3},  {"1.5E+03", 1500}, {"1.5+3", 1500},     {"1.000-105", 1e-105},
        {"", 0},           {"    ", 0},         {"1E-400", 0},     {"-0.0001E-330", 0}, {"0E999", 0},
        {"1.0 E 02", 100},
    };
    for (const auto& c : numbers) {
        // Starting at -1 shows that a blank field really stores 0.
        double value = -1;
        EXPECT_EQ(read_real(c.text, value), 0) << c.text;
        EXPECT_EQ(value, c.expected) << c.text;
    }
    for (const char* wrong : {"ABC", ".", "-", "+-5", "--5", "1.2.3", "12,5", "5x", "E5", "1E", "1E+", "1E5.0", "0x10",
                              "INF", "NaN", "1-2-3"}) {
        double value = -1;
        EXPECT_EQ(read_real(wrong, value), io_bad_number) << wrong;
        EXPECT_EQ(value, 0) << wrong;
    }
    // Overflow shares the status of bad syntax but leaves an infinity, while the underflow of
    // 1E-400 above counts as a valid 0.
    for (const char* large : {"1E999", "-1E999"}) {
        double value = 0;
        EXPECT_EQ(read_real(large, value), io_bad_number) << large;
        EXPECT_TRUE(std::isinf(value)) << large;
    }
}
