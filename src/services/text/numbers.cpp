/*
 * Formats numbers into justified text fields, reads them back from text, and converts, matches,
 * quotes and shortens texts. Both real formatters go through write_real, which gets its characters
 * either from a caller's format or from an automatic choice of form and digits, and then places
 * them. TXTINT relies on TXTDBL for reading and adds the integer checks. Lengths and statuses go
 * back through reference arguments, and numbers that do not fit their field become asterisks.
 */
#include "services/text/numbers.h"

#include "services/text/editing.h"
#include "services/text/helpers.h"

#include <cmath>
#include <cstdint>
#include <limits>

namespace quav {

namespace {

constexpr int real_field = 24; // columns in which a number is written before it is placed
constexpr int double_field = 30;

/// Moves what the text holds to another first column; the rest becomes blank.
void place(TextOut text, int column) {
    // The content must be copied before the next line blanks the text it comes from.
    const std::string content(TextIn(text).sub(FSTNBL(text), TRIMLN(text)).view());
    text = "";
    text.sub(column, text.length()) = content;
}

// Blank text returns early, as it has no first and last character to measure. Three characters in
// 8 columns leave 5 free: centred they start in column 3, or in column 4 when the odd blank goes
// to the left side of the content.
void justify(TextOut text, char side, bool odd_to_the_right) {
    if (text.blank()) return;
    const int free_columns = text.length() - (TRIMLN(text) - FSTNBL(text) + 1);
    if (side == 'L') place(text, 1);
    if (side == 'R') place(text, free_columns + 1);
    if (side == 'C') place(text, free_columns / 2 + 1 + (odd_to_the_right ? free_columns % 2 : 0));
}

void replace_inside(TextOut text, int first, int last, char from, char to) {
    for (int i = first; i <= last; ++i)
        if (text.at(i) == from) text.put(i, to);
}

void remove_characters(TextOut text, std::string_view unwanted) {
    std::string kept(text.view());
    // Characters are compared exactly, so case matters. The kept ones close up, and the assignment
    // blanks the columns set free.
    std::erase_if(kept, [&](char c) { return unwanted.find(c) != std::string_view::npos; });
    text = kept;
}

/// Drops the zeros that say nothing: "  12.5000    " becomes "12.5", "1.000000E+00" becomes "1.0".
std::string compacted(const std::string& written) {
    const std::string number(TextIn(written).sub(FSTNBL(written), TRIMLN(written)).view());
    // Asterisks and whole numbers have no point and are returned unchanged.
    const std::size_t point = number.find('.');
    if (point == std::string::npos) return number;
    // The exponent starts at the first character behind the point that is no digit; that may be a
    // sign, as in 1.000-105, so looking for a letter would not do.
    const std::size_t exponent = std::min(number.find_first_not_of("0123456789", point + 1), number.size());
    // The limit point + 2 keeps one decimal, even when it is a zero.
    std::string result = number.substr(0, exponent);
    while (result.size() > point + 2 && result.back() == '0') result.pop_back();
    const std::string power = number.substr(exponent);
    return power == "E+00" || power == "D+00" ? result : result + power;
}

// Picks the fixed form for 0 and for magnitudes from 0.1 up to 10 to the power d, else the
// exponent form, and reduces the digits to what the field holds. With 12.5, no digits given and a
// length of 10, d is 6 and the width 14; the written 12.5000 is compacted to 12.5.
std::string pretty(double value, int digits, int length, int field) {
    const int sign = value < 0 ? 1 : 0;
    const double magnitude = std::abs(value);
    int d = digits == 0 ? 6 : std::min(digits, 35);
    int width = 0;
    bool fixed = value == 0 || (magnitude >= 0.1 && magnitude <= std::pow(10.0, d));
    if (fixed) {
        width = std::min(length, field - 4) + 4; // the general form puts four blanks behind a fixed number
        // The width has to hold four blanks, the point and perhaps a minus; the rest is left for
        // digits.
        d = std::min(d, width - 4 - 1 - sign);
        // Fewer digits can push the number out of the fixed range, so the choice is made again
        // before writing.
        fixed = magnitude <= std::pow(10.0, d);
    }
    if (!fixed) {
        width = std::min(length, field);
        // One leading digit, the point and four exponent columns make 6. For 1234567 in 12 columns
        // this leaves 6 decimals: 1.234567E+06.
        d = std::min(d, width - 6 - sign);
    }
    return compacted(edit_general(value, width, d, 1));
}

// A form that begins with a parenthesis is used as a format; anything else leaves the choice to
// pretty. The number is stripped of blanks and then placed anew, so the format's own width does
// not decide the column.
void write_real(double value, char side, TextIn form, int digits, TextOut text, int width, int& length, int field) {
    std::optional<std::string> number;
    if (form.at(1) == '(') {
        number = edit_real(form, value);
        // Dropping the number makes n zero below, which leads to asterisks just like a refused
        // format.
        if (number && static_cast<int>(number->size()) > field) number.reset();
        if (number) *number = TextIn(*number).sub(FSTNBL(*number), TRIMLN(*number)).view();
    } else {
        number = pretty(value, digits, text.length(), field);
    }
    text = "";
    const int n = number ? static_cast<int>(number->size()) : 0;
    // Centred and right-justified numbers must keep within width; a left-justified one may run
    // past it as long as the text has room, and then reports its own length.
    const int room = side == 'C' || side == 'R' ? std::min(width, text.length()) : text.length();
    length = width;
    if (n == 0 || n > room || number->front() == '*') {
        text.sub(1, width) = std::string(static_cast<std::size_t>(std::max(width, 0)), '*');
        return;
    }
    int column = 1;
    if (side == 'C') {
        // Five characters in a width of 10 start in column 3 when centred and in column 6 when
        // right-justified, ending in column 10.
        column = (width - n) / 2 + 1;
    } else if (side == 'R') {
        column = width - n + 1;
    } else {
        length = n;
    }
    text.sub(column, text.length()) = *number;
}

} // namespace

// Chooses the conversion by the first two characters of the mode, whatever their case; a mode that
// fits none leaves the text unchanged. L needs its second character, since LO means small letters
// and LE left justification. For centring, an L in column 7 moves an odd free column to the left
// of the content.
void TXTCNV(TextOut text, TextIn mode) {
    const char first = UPCHAR(mode.at(1));
    const char second = UPCHAR(mode.at(2));
    const int begin = FSTNBL(text);
    const int end = TRIMLN(text);
    if (first == 'U') {
        UPCASE(text);
    } else if (first == 'L' && second == 'O') {
        text = StrLowerDup(text.view());
    } else if (first == 'I') {
        MIXCAS(text);
    } else if (first == 'R' || first == 'C' || (first == 'L' && second == 'E')) {
        justify(text, first, UPCHAR(mode.at(7)) == 'L');
    } else if (first == '+' && second == 'H') {
        replace_inside(text, begin, end, ' ', '-');
    } else if (first == '-' && second == 'H') {
        // The first and last characters are left out, so a hyphen at either end stays.
        replace_inside(text, begin + 1, end - 1, '-', ' ');
    } else if (first == '-' && second == 'T') {
        replace_inside(text, 1, text.length(), '\t', ' ');
    } else if (first == 'X' && second == ':') {
        // All characters behind the colon are removed from the text, including blanks if the mode
        // holds some there.
        remove_characters(text, mode.view().substr(2));
    }
}

// The length becomes width except for left justification, where it is the number's own. Z asks for
// as many digits as the width holds beside the sign: -7 in 5 columns gives -0007.
void INTFMT(int value, TextIn mode, TextOut text, int width, int& length) {
    const char side = UPCHAR(mode.at(1));
    std::string number = std::to_string(value);
    const int n = static_cast<int>(number.size());
    length = width;
    if (side == 'Z') {
        number = edit_integer(value, width, width - (value < 0 ? 1 : 0));
    } else if (side == 'R') {
        number = edit_integer(value, width);
    } else if (side == 'C') {
        number = n > width ? edit_integer(value, width)
                           : std::string(static_cast<std::size_t>((width - n) / 2), ' ') + number;
    } else {
        length = n;
    }
    // A number longer than the text is replaced as a whole, so that no shortened number can pass
    // for a real one.
    text = static_cast<int>(number.size()) > text.length() ? std::string(number.size(), '*') : number;
}

void APPINT(TextOut text, int blanks, int value) {
    // A negative count of blanks acts as 0. ITEM with 1 blank and 12 becomes "ITEM 12".
    text.sub(TRIMLN(text) + std::max(blanks, 0) + 1, text.length()) = std::to_string(value);
}

// Widening to double is exact, so asking for more digits than a float holds shows its binary
// remainder: 0.1f is about 0.100000001490116.
void REAFMT(float value, TextIn justification, TextIn form, int digits, TextOut text, int width, int& length) {
    write_real(value, UPCHAR(justification.at(1)), form, digits, text, width, length, real_field);
}

void DBLFMT(double value, TextIn justification, TextIn form, int digits, TextOut text, int width, int& length) {
    write_real(value, UPCHAR(justification.at(1)), form, digits, text, width, length, double_field);
}

// Three outcomes still return a number: a whole value, a fraction cut towards zero with its own
// status (-2.7 gives -2), and an overflow held at plus or minus 2147483647. A text that cannot be
// read returns 0 with the status of TXTDBL.
int TXTINT(TextIn text, int& status) {
    constexpr int largest = std::numeric_limits<int>::max();
    const double value = TXTDBL(text, status);
    if (status != text_number_ok) return 0;
    // Must come before the cast, which is undefined outside the range of int. It also treats
    // -2147483648 as too large.
    if (std::abs(value) > largest) {
        status = text_number_too_large;
        return value < 0 ? -largest : largest;
    }
    if (value != std::trunc(value)) status = text_number_has_fraction;
    return static_cast<int>(value);
}

// A blank text is a valid 0. A text without digits gets a status of its own here, before read_real
// could report it as a bad number.
double TXTDBL(TextIn text, int& status) {
    status = text_number_ok;
    if (text.blank()) return 0;
    if (text.view().find_first_of("0123456789") == std::string_view::npos) {
        status = text_number_without_digits;
        return 0;
    }
    double value = 0;
    status = read_real(text, value);
    // read_real leaves an infinity on overflow; callers get 0 instead whenever the status is not
    // 0.
    return status == 0 ? value : 0;
}

namespace {

/// Whether the word and the item agree as far as both go. A hyphen of the word stands for the rest of a part.
bool selects(std::string_view word, std::string_view item) {
    // For C-F and COMMAND-FILE, the hyphen meets O, i moves to the hyphen at 7 and F agrees with
    // F. Unlike StrAbbrevMatch, this also accepts a word that runs on behind the item's end.
    std::size_t w = 0;
    std::size_t i = 0;
    for (; w < word.size() && i < item.size(); ++w, ++i) {
        if (UPCHAR(word[w]) == UPCHAR(item[i])) continue;
        if (word[w] != '-') return false;
        i = item.find_first_of("- ", i + 1);
        // A blank found before the next hyphen ends the part, so a shortened part cannot reach
        // across words.
        if (i == std::string_view::npos || item[i] == ' ') return false;
    }
    return w > 0;
}

} // namespace

// Returns a position from 1. An exact match ends the search even after several abbreviations;
// otherwise a single candidate is returned, 0 stands for none and -2 for two that fit.
int ABBMAT(TextIn word, TextsIn list, int n) {
    int matches = 0;
    int candidate = 0;
    for (int i = 1; i <= n; ++i) {
        const std::string_view item = list[static_cast<std::size_t>(i - 1)].trimmed();
        if (StrEqualNoCase(word.trimmed(), item)) return i;
        if (!selects(word.trimmed(), item)) continue;
        ++matches;
        candidate = i;
    }
    return matches == 1 ? candidate : -matches;
}

// Text without a blank, or already between quotes, is copied as it is. Otherwise inner quotes are
// doubled, so DON'T GO becomes 'DON''T GO'. Leading blanks count as content and are kept inside
// the quotes.
void QUOTXT(TextIn text, TextOut quoted) {
    const std::string_view content = text.trimmed();
    const int first = FSTNBL(text);
    const int last = static_cast<int>(content.size());
    // Requiring last > first keeps a lone quote from serving as both the opening and the closing
    // one.
    const bool is_quoted = last > first && text.at(first) == '\'' && text.at(last) == '\'';
    if (is_quoted || content.find(' ') == std::string_view::npos) {
        quoted = text;
        return;
    }
    std::string result = "'";
    for (const char c : content) result.append(c == '\'' ? 2 : 1, c);
    quoted = result + "'";
}

// Puts the highest byte first: the shift runs from 24 down to 0. All eight bits of each character
// are kept, unlike in TXPACK, and CH4INT restores the same value.
void INTCH4(int value, TextOut characters) {
    const auto bits = static_cast<std::uint32_t>(value);
    for (int i = 1; i <= 4; ++i) characters.put(i, static_cast<char>(bits >> (32 - 8 * i) & 0xffU));
}

int CH4INT(TextIn characters) {
    std::uint32_t bits = 0;
    // Without the unsigned cast, a character above 127 could be sign-extended and overwrite the
    // bits already collected.
    for (int i = 1; i <= 4; ++i) bits = bits << 8 | static_cast<unsigned char>(characters.at(i));
    return static_cast<int>(bits);
}

// Shortens words one letter at a time, always at the end of the longest one and the leftmost among
// equals. COMMAND-FILE NAME with a maximum of 14 has 3 letters too many; COMMAND loses all three
// and COMM-FILE NAME remains. Words are not cut below 4 letters, so the result can stay longer
// than the maximum.
void SPLWRD(TextOut text, int maximum) {
    constexpr std::size_t most_words = 10;
    constexpr std::size_t shortest = 4;
    constexpr std::string_view separators = " -";
    const std::string content = text.str();
    struct Word {
        std::size_t begin;
        std::size_t length;
    };
    std::vector<Word> words;
    for (std::size_t begin = content.find_first_not_of(separators); begin != std::string::npos;) {
        std::size_t end = std::min(content.find_first_of(separators, begin), content.size());
        // The tenth word takes the whole rest, separators included, so nothing is lost from a
        // longer text.
        if (words.size() + 1 == most_words) end = content.size();
        words.push_back({begin, end - begin});
        begin = content.find_first_not_of(separators, end);
    }
    int surplus = static_cast<int>(content.size()) - maximum;
    // A single word is left at full length, even when it exceeds the maximum.
    if (surplus <= 0 || words.size() < 2) return;

    for (; surplus > 0; --surplus) {
        const auto longest = std::max_element(words.begin(), words.end(),
                                              [](const Word& a, const Word& b) { return a.length < b.length; });
        if (longest->length <= shortest) break;
        --longest->length;
    }
    // Each word brings along the one character before it, which keeps its blank or hyphen; a run
    // of several separators shrinks to its last one.
    std::string result;
    for (const Word& word : words)
        result += content.substr(word.begin - (word.begin > 0 ? 1 : 0), word.length + (word.begin > 0 ? 1 : 0));
    text = result;
}

} // namespace quav
