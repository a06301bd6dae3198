/*
 * Checks the device lists, the defaults and the translation of names against a driver table cut
 * down to a few devices. list and one wrap DEVLST so that an answer can be compared as a whole.
 * The defaults last from one call to the next, so the order of the checks matters.
 */
#include "graphics/drivers/devicenames.h"

#include "graphics/drivers/drivers.h"
#include "graphics/kernel/testing.h"

#include <gtest/gtest.h>

using namespace quav;

namespace {

struct Answer {
    std::vector<std::string> names;
    std::vector<int> codes;
    int index;
    bool operator==(const Answer&) const = default;
    friend void PrintTo(const Answer& a, std::ostream* out) {
        *out << ::testing::PrintToString(a.names) << ::testing::PrintToString(a.codes) << a.index;
    }
};

Answer list(TextIn keyword, int capacity) {
    std::vector<Text<20>> names(10);
    std::vector<int> codes(10);
    int count = 0;
    Answer answer;
    DEVLST(keyword, names, codes, capacity, count, answer.index);
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        answer.names.push_back(names[i].str());
        answer.codes.push_back(codes[i]);
    }
    return answer;
}

Answer one(TextIn keyword, int code) {
    Text<20> name;
    int count = 0;
    Answer answer;
    // The code goes in and comes out through the same one-element span, so the answer shows
    // whether DEVLST changed it.
    DEVLST(keyword, name, std::span(&code, 1), 1, count, answer.index);
    answer.names = {name.str()};
    answer.codes = {code};
    return answer;
}

} // namespace

TEST(DeviceNames, AreThoseOfTheDriversThatExist) {
    enter_drivers();
    const auto before = drivers();
    for (Driver& device : drivers())
        if (device.code != 1 && device.code != 90) device.open = nullptr;
    EXPECT_EQ(list("DISPLAY-LIST", 10), (Answer{{"DUMMY"}, {1}, 1}));
    // Asking for the default also fixes it: DUMMY is still the default when WINDOWS joins the list
    // ahead of it, hence position 2 below.
    EXPECT_EQ(one("DISPLAY-DEFAULT", 0), (Answer{{"DUMMY"}, {1}, 0}));
    EXPECT_EQ(one("DEVICE-NAME", 72), (Answer{{"UNKNOWN"}, {72}, -3}));

    for (const int code : {72, 335, 6}) quav::testing::give_driver(code);
    EXPECT_EQ(list("DISPLAY-LIST", 10), (Answer{{"WINDOWS", "DUMMY"}, {72, 1}, 2}));
    EXPECT_EQ(list("DISPLAY-LIST", 1), (Answer{{"WINDOWS"}, {72}, -1}));
    // The order is that of the driver table, not the order in which the drivers were given above.
    EXPECT_EQ(list("HARDCOPY-LIST", 10), (Answer{{"POSTSCRIPT", "WINDOWS-PRINTER", "CGM-BINARY"}, {90, 6, 335}, 1}));
    EXPECT_EQ(one("HARDCOPY-DEFAULT", 335), (Answer{{"CGM-BINARY"}, {335}, 0}));
    EXPECT_EQ(list("HARDCOPY-LIST", 10).index, 3);
    // 80 opens nothing here and is not offered, yet it is stored as the default until the next
    // call sets 90.
    EXPECT_EQ(one("HARDCOPY-DEFAULT", 80), (Answer{{"UNKNOWN"}, {80}, -2}));
    EXPECT_EQ(one("HARDCOPY-DEFAULT", 90).index, 0);
    EXPECT_EQ(one("DEVICE-NAME", 1), (Answer{{"DUMMY"}, {1}, 1}));
    EXPECT_EQ(one("DEVICE-NAME", 6), (Answer{{"WINDOWS-PRINTER"}, {6}, 2}));
    EXPECT_EQ(one("DEVICE-NAME", 235).index, -3);

    int code = 0;
    int status = 0;
    DEVCOD(1, "CGM-BINARY", code, status);
    EXPECT_EQ(std::pair(code, status), std::pair(335, 0));
    // code still has 335 from the call before, as a failure changes nothing.
    DEVCOD(1, "CGM", code, status);
    EXPECT_EQ(std::pair(code, status), std::pair(335, -2));
    // POSTSCRIPT has 10 characters, one too many for this text; WINDOWS fits.
    Text<9> name;
    DEVCOD(2, name, 90, status);
    EXPECT_EQ(status, -1);
    DEVCOD(2, name, 72, status);
    EXPECT_EQ(std::pair(name.str(), status), std::pair(std::string("WINDOWS"), 0));
    // The table is shared by the whole program, so the tests that follow need their drivers back.
    drivers() = before;
}
