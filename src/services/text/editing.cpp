/*
 * Turns numbers into right-justified text and text back into doubles. A finite real goes through
 * `std::to_chars` with one digit more than asked for; `round_off` then removes that digit and
 * settles the rounding from the exact value, so fixed and exponent forms round alike. The pieces
 * are joined as strings and end in `justified`, which pads them or puts stars in their place.
 * `edit_real` parses a format and picks one of the forms. `read_real` goes the other way and keeps
 * its own count of the magnitude to tell overflow from underflow. No state is kept between calls.
 */
#include "services/text/editing.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <cstdlib>
#include <limits>

namespace quav {

namespace {

constexpr int most_decimals = 1074; // every double has an exact decimal form with at most so many

std::string stars(int width) {
    // A width of 0 sets no field to fill, so a single star reports the failure.
    return std::string(static_cast<std::size_t>(std::max(width, 1)), '*');
}

/// Right-justified in the width, or stars.
std::string justified(std::string number, int width) {
    if (width <= 0) return number;
    const auto columns = static_cast<std::size_t>(width);
    if (number.size() > columns) return stars(width);
    return number.insert(0, columns - number.size(), ' ');
}

std::string without_number(double value, int width) {
    if (std::isnan(value)) return justified("NaN", width);
    const std::string sign = value < 0 ? "-" : "";
    const std::string infinity = sign + "Infinity";
    // "-Infinity" needs nine columns; in a width of 8 it becomes "-Inf", and below 4 `justified`
    // gives stars.
    return justified(width > 0 && static_cast<int>(infinity.size()) > width ? sign + "Inf" : infinity, width);
}

std::string all_digits(double magnitude, std::chars_format form, int decimals) {
    // The longest text is the largest double in fixed form: 309 digits, the point and
    // `most_decimals` more make 1384 characters.
    std::array<char, 1500> buffer{};
    const auto end = std::to_chars(buffer.data(), buffer.data() + buffer.size(), magnitude, form, decimals).ptr;
    return {buffer.data(), end};
}

/// Adds one to the last digit of a number that may hold a point.
void count_up(std::string& number) {
    for (std::size_t i = number.size(); i-- > 0;) {
        if (number[i] == '.') continue;
        if (number[i] != '9') {
            ++number[i];
            return;
        }
        number[i] = '0';
    }
    // Reached when every digit was a 9: "9.99" is "0.00" by now and becomes "10.00", one character
    // longer, which `significant_digits` has to correct.
    number.insert(0, 1, '1');
}

/// Drops the last digit, which tells how to round. A 5 may stand for a little less: then all digits are looked at.
void round_off(std::string& number, double magnitude, std::chars_format form) {
    bool up = number.back() > '5';
    // With one decimal asked for, 0.35 arrives as "0.35" but is stored as 0.34999..., so the exact
    // digit is 4 and the result 0.3. With two, 0.125 is stored exactly and goes up to 0.13.
    if (number.back() == '5') up = all_digits(magnitude, form, most_decimals)[number.size() - 1] >= '5';
    number.pop_back();
    if (up) count_up(number);
}

/// Digits with a point, "0.50" or "12."
std::string fixed_magnitude(double magnitude, int decimals) {
    std::string number = all_digits(magnitude, std::chars_format::fixed, decimals + 1);
    round_off(number, magnitude, std::chars_format::fixed);
    return number;
}

/// A number 0.DIGITS times 10 to the power `exponent`.
struct Scientific {
    std::string digits;
    int exponent = 0;
};

Scientific significant_digits(double magnitude, int n) {
    const auto size = static_cast<std::size_t>(n);
    if (magnitude == 0) return {std::string(size, '0'), 0};
    std::string number = all_digits(magnitude, std::chars_format::scientific, n);
    const std::size_t letter = number.find('e');
    // The library writes D.DDD, this type 0.DIGITS, hence one more: 12.5 is 1.25e+01 there and
    // 0.125 with exponent 2 here.
    int exponent = std::atoi(number.c_str() + letter + 1) + 1;
    // The exponent has to go before rounding, because `round_off` takes the last character for the
    // surplus digit.
    number.resize(letter);
    round_off(number, magnitude, std::chars_format::scientific);
    std::erase(number, '.');
    // Rounding carried into a new digit. 99.96 with three digits turns from "9.996" into "10.00",
    // then "1000"; dropping a zero and raising the exponent from 2 to 3 gives 0.100 times 10 to
    // the power 3.
    if (number.size() > size) {
        number.pop_back();
        ++exponent;
    }
    return {number, exponent};
}

bool is_zero(std::string_view number) {
    return number.find_first_of("123456789") == std::string_view::npos;
}

/// The exponent part with its letter and sign; empty when the exponent needs more digits.
std::string exponent_part(char letter, int exponent, int digits) {
    const std::string number = edit_integer(std::abs(exponent), 0, digits > 0 ? digits : 2);
    const char sign = exponent < 0 ? '-' : '+';
    // "-105" is as wide as "E-05", so the column count stays the same without the letter.
    if (digits == 0 && number.size() == 3) return sign + number;
    if (static_cast<int>(number.size()) > (digits > 0 ? digits : 2)) return {};
    return std::string{letter, sign} + number;
}

std::string edit_with_letter(char letter, double value, int width, int decimals, int scale, int exponent_digits) {
    if (!std::isfinite(value)) return without_number(value, width);
    // A positive scale puts `scale` digits before the point and decimals + 1 - scale behind it;
    // otherwise -scale zeros behind the point use up some of the decimals.
    const int digits = scale > 0 ? decimals + 1 : decimals + scale;
    // With fewer digits than `scale` the point would have to go in past the end of the mantissa.
    if (digits < 1 || digits < scale || digits > most_decimals) return stars(width);
    const Scientific number = significant_digits(std::abs(value), digits);
    std::string mantissa = number.digits;
    if (scale > 0) {
        mantissa.insert(static_cast<std::size_t>(scale), 1, '.');
    } else {
        mantissa.insert(0, static_cast<std::size_t>(-scale), '0');
        mantissa.insert(0, "0.");
    }
    // Moving the point by `scale` digits is made good in the exponent: 12.5 is 0.125E+02 or
    // 1.25E+01. Zero keeps exponent 0 at any scale.
    const std::string exponent = exponent_part(letter, value == 0 ? 0 : number.exponent - scale, exponent_digits);
    if (exponent.empty()) return stars(width);
    if (value < 0) mantissa.insert(0, 1, '-');
    std::string result = mantissa + exponent;
    // Without a positive scale the text begins with "0." or "-0.", so the first zero found is the
    // one that may be left out.
    if (scale <= 0 && width > 0 && static_cast<int>(result.size()) > width) result.erase(result.find('0'), 1);
    return justified(std::move(result), width);
}

/// Reads the parts of a format from left to right.
class FormatReader {
public:
    // Blanks go and letters become capitals, so "( 1p, g12.5 )" reads as "(1P,G12.5)". The reading
    // methods remove what they accept and leave the rest as it is on a mismatch, which lets the
    // caller try something else.
    explicit FormatReader(std::string_view format) {
        for (const char c : format)
            if (c != ' ') rest_ += c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    }
    bool take(char c) {
        if (rest_.empty() || rest_.front() != c) return false;
        rest_.erase(0, 1);
        return true;
    }
    char letter(std::string_view allowed) {
        if (rest_.empty() || allowed.find(rest_.front()) == std::string_view::npos) return '\0';
        const char c = rest_.front();
        rest_.erase(0, 1);
        return c;
    }
    std::optional<int> number() {
        int value = 0;
        // `std::from_chars` takes a minus, as a scale may have, but no plus.
        const auto [end, error] = std::from_chars(rest_.data(), rest_.data() + rest_.size(), value);
        if (error != std::errc() || std::abs(value) > 999) return std::nullopt;
        rest_.erase(0, static_cast<std::size_t>(end - rest_.data()));
        return value;
    }
    bool at_end() const { return rest_.empty(); }

private:
    std::string rest_;
};

bool is_digit(char c) {
    return c >= '0' && c <= '9';
}

} // namespace

std::string edit_integer(std::int64_t value, int width, int digits) {
    std::string number = std::to_string(value);
    const std::size_t sign = value < 0 ? 1 : 0;
    // The sign comes on top of the digits: -5 with two digits is "-05".
    const std::size_t least = static_cast<std::size_t>(std::max(digits, 1)) + sign;
    if (number.size() < least) number.insert(sign, least - number.size(), '0');
    return justified(std::move(number), width);
}

std::string edit_fixed(double value, int width, int decimals) {
    if (!std::isfinite(value)) return without_number(value, width);
    // One decimal more is asked of the library for rounding, so the limit itself is already too
    // many.
    if (decimals < 0 || decimals >= most_decimals) return stars(width);
    std::string number = fixed_magnitude(std::abs(value), decimals);
    // The sign is judged after rounding: -0.004 with two decimals is "0.00".
    const bool negative = value < 0 && !is_zero(number);
    const int length = static_cast<int>(number.size()) + (negative ? 1 : 0);
    // The minus counts in the length but goes in afterwards, so that the zero is still in front
    // here. -0.5 in width 3 becomes ".5", then "-.5".
    if (width > 0 && length > width && decimals > 0 && number.front() == '0') number.erase(0, 1);
    if (negative) number.insert(0, 1, '-');
    return justified(std::move(number), width);
}

std::string edit_exponent(double value, int width, int decimals, int scale, int exponent_digits) {
    return edit_with_letter('E', value, width, decimals, scale, exponent_digits);
}

std::string edit_general(double value, int width, int digits, int scale, int exponent_digits) {
    if (!std::isfinite(value)) return without_number(value, width);
    if (digits < 1 || digits > most_decimals) return stars(width);
    // The exponent is taken after rounding: with three digits 99.96 counts as 100 and stays fixed,
    // while 999.6 becomes 1000 and needs the exponent form. Zero is treated like a number with one
    // digit before the point.
    const int exponent = value == 0 ? 1 : significant_digits(std::abs(value), digits).exponent;
    if (exponent < 0 || exponent > digits) return edit_exponent(value, width, digits, scale, exponent_digits);
    // The blanks take the columns of an exponent part, so that both forms line up.
    const int blanks = exponent_digits > 0 ? exponent_digits + 2 : 4;
    // A difference of 0 or less must not reach `edit_fixed`, which would read it as a width
    // without limit.
    if (width > 0 && width <= blanks) return stars(width);
    const std::string number = edit_fixed(value, width > 0 ? width - blanks : 0, digits - exponent);
    // Stars from `edit_fixed` cover the narrower field, so they are made anew for the full width.
    if (number.front() == '*') return stars(width);
    return number + std::string(static_cast<std::size_t>(blanks), ' ');
}

std::optional<std::string> edit_real(TextIn format, double value) {
    FormatReader reader(format.trimmed());
    if (!reader.take('(')) return std::nullopt;
    int scale = 0;
    char letter = reader.letter("FEDG");
    // No letter yet means that a scale factor has to come first, as in "1P"; the comma behind it
    // may be missing.
    if (letter == '\0') {
        const std::optional<int> factor = reader.number();
        if (!factor || !reader.take('P')) return std::nullopt;
        scale = *factor;
        reader.take(',');
        letter = reader.letter("FEDG");
    }
    const std::optional<int> width = reader.number();
    if (letter == '\0' || !width || *width < 1 || !reader.take('.')) return std::nullopt;
    const std::optional<int> decimals = reader.number();
    if (!decimals || *decimals < 0) return std::nullopt;
    int exponent_digits = 0;
    if ((letter == 'E' || letter == 'G') && reader.take('E')) {
        const std::optional<int> digits = reader.number();
        if (!digits || *digits < 1) return std::nullopt;
        exponent_digits = *digits;
    }
    // Anything behind the closing parenthesis makes the format invalid.
    if (!reader.take(')') || !reader.at_end()) return std::nullopt;
    // In F the scale changes the number shown: 0.5 with 2P appears as 50. In the exponent forms
    // the exponent makes up for it.
    if (letter == 'F') return edit_fixed(value * std::pow(10.0, scale), *width, *decimals);
    if (letter == 'G') return edit_general(value, *width, *decimals, scale, exponent_digits);
    return edit_with_letter(letter, value, *width, *decimals, scale, exponent_digits);
}

int read_real(TextIn field, double& value) {
    // Set first, so that the error returns below leave 0 behind.
    value = 0;
    std::string s; // without blanks, in the spelling that the library reads
    for (const char c : field.trimmed())
        if (c != ' ') s += c == 'D' || c == 'd' || c == 'E' ? 'e' : c;
    if (s.empty()) return 0;
    std::size_t i = 0;
    // `std::from_chars` refuses a leading plus but reads a minus, which therefore stays in the
    // text and is just stepped over.
    if (s.front() == '+') {
        s.erase(0, 1);
    } else if (s.front() == '-') {
        i = 1;
    }

    // The magnitude tells an overflow from a number too small to keep, which is 0.
    int digits = 0;
    int magnitude = 0;
    bool point = false;
    bool significant = false;
    for (; i < s.size() && (is_digit(s[i]) || (s[i] == '.' && !point)); ++i) {
        if (s[i] == '.') {
            point = true;
            continue;
        }
        ++digits;
        significant = significant || s[i] != '0';
        // Counts the digits before the point from the first significant one, or below zero the
        // zeros right after the point: "123.4" gives 3, "0.001" gives -2.
        if (significant && !point) ++magnitude;
        if (!significant && point) --magnitude;
    }
    if (digits == 0) return io_bad_number;
    if (i < s.size()) {
        // An exponent given by its sign alone gets its letter: "1.5-3" becomes "1.5e-3".
        if (s[i] == '+' || s[i] == '-') s.insert(i, 1, 'e');
        if (s[i] != 'e') return io_bad_number;
        std::size_t first = i + 1;
        if (first < s.size() && (s[first] == '+' || s[first] == '-')) ++first;
        if (first == s.size() || !std::all_of(s.begin() + static_cast<std::ptrdiff_t>(first), s.end(), is_digit))
            return io_bad_number;
        const bool small = s[first - 1] == '-';
        int exponent = 0;
        // The cap keeps a long row of exponent digits from overflowing the integer.
        for (; first < s.size(); ++first) exponent = std::min(exponent * 10 + (s[first] - '0'), 1000000);
        magnitude += small ? -exponent : exponent;
    }
    double number = 0;
    const auto [end, error] = std::from_chars(s.data(), s.data() + s.size(), number);
    // The library reports too large and too small alike. "1e400" has magnitude 1 + 400 and becomes
    // infinite with an error; "1e-400" has 1 - 400 and becomes 0 without one.
    if (error == std::errc::result_out_of_range) {
        if (magnitude > 0) {
            value = std::numeric_limits<double>::infinity();
            return io_bad_number;
        }
        number = 0;
    } else if (error != std::errc() || end != s.data() + s.size()) {
        return io_bad_number;
    }
    value = number;
    return 0;
}

} // namespace quav
