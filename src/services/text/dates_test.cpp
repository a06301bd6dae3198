/*
 * Checks the conversions and the calculator against fixed tables. The clock routines have no fixed
 * answer, so their results are compared with one another instead.
 */
#include "services/text/dates.h"

#include <array>
#include <gtest/gtest.h>

using namespace quav;

TEST(Dates, ConvertsBetweenForms) {
    const struct {
        const char* from;
        const char* expected;
    } cases[] = {
        {"170105", "05-JAN-17  ..."},    {"20170105", "05-JAN-2017..."},    {" 5-JAN-2017", "20170105   ..."},
        {"05-JAN-17", "170105     ..."}, {"05-Jan-2017", "20170005   ..."}, {"20171231 and more", "31-DEC-2017..."},
        {"2017", "           ..."},      {"20171331", "           ..."},
    };
    for (const auto& c : cases) {
        // The dots behind the blanks show that characters past the new form stay untouched.
        // "05-Jan-2017" yields month 00 because `DATCNV` compares the month in capitals, while
        // `DATCAL` raises the letters first.
        Text<14> to = "           ...";
        DATCNV(c.from, to);
        EXPECT_EQ(to.view(), c.expected) << c.from;
    }
    // The long form of "170105" needs nine characters, one more than there are here.
    Text<8> too_short = "as it is";
    DATCNV("170105", too_short);
    EXPECT_EQ(too_short.view(), "as it is");
}

TEST(Dates, Calculator) {
    // 30 February 2016 and 1 March 2016 share the number 2457449, since any day up to 31 is
    // accepted and simply counted on.
    const struct {
        const char* mode;
        const char* date1;
        const char* date2;
        int expected;
    } cases[] = {
        {"JULIAN", "20000101", "", 2451545},     {"julian", "01-JAN-2000", "", 2451545},
        {"JULIAN", "01-MAR-2017", "", 2457814},  {"JULIAN", "20160230", "", 2457449},
        {"JULIAN", "20160301", "", 2457449},     {"JULIAN", "20161301", "", -1},
        {"JULIAN", "2016x101", "", -1},          {"DIF", "01-MAR-2016", "01-FEB-2016", 29},
        {"DIF", "01-feb-2016", "20160301", -29}, {"DIF", "01-MAR-2016", "", -1},
        {"FORMAT", "01-MAR-2016", "", 2},        {"FORMAT", "20160301", "", 1},
        {"FORMAT", "2016030", "", -1},           {"WEEKDAY", "20160301", "", -1},
    };
    for (const auto& c : cases) {
        // 99 is no expected result, so a call that left the variable alone would show.
        int result = 99;
        DATCAL(c.mode, c.date1, c.date2, result);
        EXPECT_EQ(result, c.expected) << c.mode << ' ' << c.date1;
    }

    int result = 99;
    Text<11> date = "20160301";
    DATCAL("LONG", date, date, result); // in place
    EXPECT_EQ(date.view(), "01-MAR-2016");
    EXPECT_EQ(result, 0);
    DATCAL("SHORT", date, date, result);
    EXPECT_EQ(date.view(), "20160301   ");
    // Ten characters are one too few for the long form: the old content is blanked and the result
    // is -1.
    Text<10> too_short = "previous";
    DATCAL("LONG", date, too_short, result);
    EXPECT_TRUE(too_short.blank());
    EXPECT_EQ(result, -1);
}

TEST(Dates, TheClockInAllForms) {
    Text<8> today;
    Text<8> afterwards;
    Text<11> long_form;
    std::array<int, 24> codes{};
    int count = 0;
    // Equal dates before and after mean that the calls in between fell on the same day and can be
    // compared.
    do { // again when midnight passes in between
        DATTIM(today);
        DATTXT(long_form);
        CTMTXT(5, codes, count);
        DATTM2(afterwards);
    } while (today.view() != afterwards.view());
    ASSERT_EQ(count, 24);
    const std::string both(codes.begin(), codes.end()); // "Sat Aug  5 14:05:09 2017"
    Text<11> converted;
    DATCNV(today, converted);
    EXPECT_EQ(converted.view(), long_form.view());
    EXPECT_EQ(both.substr(20), long_form.str().substr(7));
    // The day below 10 has a blank in front in one form and a zero in the other. `at` counts from
    // 1, the string from 0.
    EXPECT_EQ(both[8] == ' ' ? '0' : both[8], long_form.at(1));

    Text<10> time;
    TIMTXT(time);
    // The time fills eight of ten characters, so positions 3 and 6 hold colons and 9 is padding.
    EXPECT_EQ(std::string({time.at(3), time.at(6), time.at(9)}), ":: ");
    EXPECT_EQ(std::string({both[13], both[16], both[19]}), ":: ");
    CTMTXT(3, codes, count);
    EXPECT_EQ(count, 15);
    // The year ends mode 3 at 11 to 14, where mode 5 has it from 20 on.
    EXPECT_EQ(std::string(codes.begin() + 11, codes.begin() + 15), both.substr(20));
    CTMTXT(4, codes, count);
    EXPECT_EQ(count, 8);
    CTMTXT(6, codes, count);
    EXPECT_EQ(count, 0);
    Text<10> narrow = "previous";
    DATTXT(narrow);
    EXPECT_TRUE(narrow.blank());
}
