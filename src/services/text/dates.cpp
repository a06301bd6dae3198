/*
 * Gives the current local time as text, and converts or compares dates in their numeric and
 * month-name forms. `DATCAL` parses its input into a `Date` and uses the fields once `valid` has
 * passed, whereas `DATCNV` rearranges the characters directly and so can keep a two-digit year.
 * The clock routines read the time anew on every call, so two calls in a row may fall on different
 * sides of midnight.
 */
#include "services/text/dates.h"

#include "services/text/counted.h"
#include "services/text/editing.h"
#include "services/text/helpers.h"

#include <ctime>

namespace quav {

namespace {

constexpr std::string_view months = "JANFEBMARAPRMAYJUNJULAUGSEPOCTNOVDEC";

std::tm now() {
    const std::time_t clock = std::time(nullptr);
    std::tm local{};
    localtime_r(&clock, &local);
    return local;
}

std::string two_digits(int number) {
    return edit_integer(number, 2, 2);
}

/// 0 when the letters are no month.
int month_number(std::string_view letters) {
    const std::size_t found = letters.size() == 3 ? months.find(letters) : std::string_view::npos;
    // Each month takes three letters, so "FEB", found at 3, gives (3 + 3) / 3 = 2.
    return found == std::string_view::npos ? 0 : static_cast<int>(found + 3) / 3;
}

std::string_view month_letters(int month) {
    return month < 1 || month > 12 ? std::string_view() : months.substr(static_cast<std::size_t>(3 * (month - 1)), 3);
}

/// The number that the digits make; -1 when something else stands there.
int digits(std::string_view s) {
    // The callers pass at most four characters, so the number cannot overflow.
    int number = 0;
    for (const char c : s) {
        if (c < '0' || c > '9') return -1;
        number = 10 * number + (c - '0');
    }
    return number;
}

struct Date {
    int day = 0;
    int month = 0;
    int year = 0;
    bool long_form = false;

    // The -1 of `digits`, the 0 of `month_number` and a default `Date` all fail here, so parsing
    // needs no error path of its own. The length of the month is not looked at: 30 February
    // passes.
    bool valid() const { return day >= 1 && day <= 31 && month >= 1 && month <= 12 && year >= 0; }
    /// Every fourth year counts as a leap year, which holds from 1901 to 2099.
    int day_number() const {
        // The divisions must stay integer divisions. (month + 9) / 12 is 0 in January and February
        // and 1 from March on, which brings in the leap day. For 1 January 2000 the sum is 1 + 30
        // + 734000 - 3500 + 1721014 = 2451545.
        return day + (275 * month) / 9 + 367 * year - (7 * (year + (month + 9) / 12)) / 4 + 1721014;
    }
    std::string written(bool long_text) const {
        const std::string century_year = edit_integer(year, 4, 4);
        if (long_text) return two_digits(day) + "-" + std::string(month_letters(month)) + "-" + century_year;
        return century_year + two_digits(month) + two_digits(day);
    }
};

Date read_date(TextIn text) {
    std::string s = StrUpperDup(text.trimmed());
    // The search starts behind the first characters because " 5-JAN-2017" may begin with a blank
    // that belongs to the day.
    const std::size_t end = s.find(' ', 2);
    if (end != std::string::npos) s.resize(end);
    const std::string_view v = s;
    if (s.size() == 8) return {digits(v.substr(6)), digits(v.substr(4, 2)), digits(v.substr(0, 4)), false};
    if (s.size() != 11) return {};
    const std::string_view day = v.front() == ' ' ? v.substr(1, 1) : v.substr(0, 2);
    return {digits(day), month_number(v.substr(3, 3)), digits(v.substr(7)), true};
}

} // namespace

void DATTIM(TextOut date) {
    const std::tm t = now();
    // `tm_mon` counts from 0 and `tm_year` from 1900.
    date = Date{t.tm_mday, t.tm_mon + 1, t.tm_year + 1900}.written(false);
}

void DATTM2(TextOut date) {
    DATTIM(date);
}

void DATTXT(TextOut date) {
    const std::tm t = now();
    const std::string today = Date{t.tm_mday, t.tm_mon + 1, t.tm_year + 1900}.written(true);
    date = date.length() >= 11 ? today : "";
}

void TIMTXT(TextOut time) {
    const std::tm t = now();
    time = two_digits(t.tm_hour) + ":" + two_digits(t.tm_min) + ":" + two_digits(t.tm_sec);
}

void DATCNV(TextIn from, TextOut to) {
    std::string source(from.trimmed());
    const std::size_t end = source.find(' ', 1);
    if (end != std::string::npos) source.resize(end);
    const std::string_view s = source;
    std::string result;
    if (s.size() == 6 || s.size() == 8) {
        // The year takes what month and day leave over: two characters of "170105", four of
        // "20170105".
        const std::size_t year = s.size() - 4;
        const std::string_view month = month_letters(digits(s.substr(year, 2)));
        if (month.empty()) return;
        result.append(s.substr(year + 2)).append("-").append(month).append("-").append(s.substr(0, year));
    } else if (s.size() == 9 || s.size() == 11) {
        result.append(s.substr(7)).append(two_digits(month_number(s.substr(3, 3)))).append(s.substr(0, 2));
        // The day was copied last, so its blank is the last character but one: " 5" becomes "05".
        if (s.front() == ' ') result[result.size() - 2] = '0';
    }
    // Assigning to the leading part leaves the rest of `to` as it was. An input of any other
    // length arrives here with an empty result and changes nothing.
    if (to.length() >= static_cast<int>(result.size())) to.sub(1, static_cast<int>(result.size())) = result;
}

void DATCAL(TextIn mode, TextIn date1, TextByMode date2, int& result) {
    // Failure is set first, so an early return or an unknown mode needs no further step.
    result = -1;
    const std::string action = StrUpperDup(mode.trimmed());
    // date1 is parsed into numbers before date2 is written, so both may be the same text.
    const Date date = read_date(date1);
    if (!date.valid()) return;
    if (action == "JULIAN") {
        result = date.day_number();
    } else if (action == "DIF") {
        const Date earlier = read_date(date2.get());
        if (earlier.valid()) result = date.day_number() - earlier.day_number();
    } else if (action == "FORMAT") {
        result = date.long_form ? 2 : 1;
    } else if (action == "LONG") {
        const bool fits = date2.get().length() >= 11;
        date2.set(fits ? date.written(true) : "");
        if (fits) result = 0;
    } else if (action == "SHORT") {
        date2.set(date.written(false));
        if (date2.get().length() >= 8) result = 0;
    }
}

void CTMTXT(int mode, std::span<int> codes, int& count) {
    const std::tm t = now();
    char text[32] = {};
    asctime_r(&t, text); // "Sat Aug  5 14:05:09 2017" and a line feed
    const std::string_view all(text, 24);
    std::string chosen;
    // Characters 0 to 10 hold weekday, month and day with a closing blank, 11 to 18 the time, 20
    // to 23 the year. Mode 3 thus joins 11 and 4 characters into 15.
    if (mode == 3) chosen = std::string(all.substr(0, 11)) + std::string(all.substr(20));
    if (mode == 4) chosen = all.substr(11, 8);
    if (mode == 5) chosen = all;
    count = static_cast<int>(chosen.size());
    const std::span<int> target = counted(codes, count, "CTMTXT");
    std::copy(chosen.begin(), chosen.end(), target.begin());
}

} // namespace quav
