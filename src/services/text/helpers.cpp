/*
 * Provides the small text operations that other text code builds on: trimming, letter case,
 * conversion between blank-padded texts and strings, keyword lookup, wildcards and strict number
 * parsing. Letter case goes through one pair of ASCII-only functions, so results do not depend on
 * the locale. Keyword lists are resolved by scoring each entry with StrAbbrevMatch, and the
 * pattern functions end in StrWildMatch. Numbers are first screened here and then handed to
 * read_real, which accepts more than a typed word may contain. The functions share no state.
 */
#include "services/text/helpers.h"

#include "services/text/counted.h"
#include "services/text/editing.h"

#include <cmath>
#include <limits>

namespace quav {

namespace {

constexpr char upper(char c) {
    return c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
}
constexpr char lower(char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
}
// The range from tab to carriage return is codes 9 to 13, so line feed, vertical tab and form feed
// count as well.
constexpr bool is_white(char c) {
    return c == ' ' || (c >= '\t' && c <= '\r');
}

// A negative n must become 0 before the cast, or it would turn into a huge count and select the
// whole text. A count beyond the end is cut by substr.
std::string_view first_characters(TextIn text, int n) {
    return text.view().substr(0, static_cast<std::size_t>(std::max(n, 0)));
}

} // namespace

int TRIMLN(TextIn text) {
    return static_cast<int>(text.trimmed().size());
}

int LENTRM(TextIn text) {
    return TRIMLN(text);
}

void UPCASE(TextOut text) {
    for (char& c : text.field()) c = upper(c);
}

char UPCHAR(char c) {
    return upper(c);
}

// Only a blank starts a new word, so the letter after a hyphen becomes small. The test for small
// letters has to come first, as the loop creates some itself.
void MIXCAS(TextOut text) {
    const std::span<char> field = text.field();
    if (std::any_of(field.begin(), field.end(), [](char c) { return c != upper(c); })) return;
    for (std::size_t i = 1; i < field.size(); ++i)
        if (field[i - 1] != ' ') field[i] = lower(field[i]);
}

// Codes from 160 to 255 index the table by code - 160, so 214 reads entry 54. Codes 128 to 159
// move down by 32 to 96 to 127, which keeps results for all codes from 0 to 255 below 128. A code
// above 255 would read past the table.
int plain_code(int code) {
    constexpr std::string_view plain = " !cLoY|S\"ca<--R-o+23'uP.,1o>///?"
                                       "AAAAAAACEEEEIIIIDNOOOOOxOUUUUYPs"
                                       "aaaaaaaceeeeiiiidnooooo/ouuuuypy";
    // A character lost from or added to one row would shift the replacement of each later code.
    static_assert(plain.size() == 96);
    if (code >= 160) return static_cast<unsigned char>(plain[static_cast<std::size_t>(code - 160)]);
    return code >= 128 ? code - 32 : code;
}

std::string_view without_leading_blanks(std::string_view text) {
    // For a text of blanks only, find gives npos; the minimum turns that into the size, where
    // substr returns an empty view instead of throwing.
    return text.substr(std::min(text.find_first_not_of(' '), text.size()));
}

int FSTNBL(TextIn text) {
    // The explicit length 2 is needed because the NUL would otherwise end the set after the blank.
    const std::size_t found = text.view().find_first_not_of(std::string_view(" \0", 2));
    return found == std::string_view::npos ? text.length() + 1 : static_cast<int>(found) + 1;
}

int NBLPOS(TextIn text) {
    const int found = FSTNBL(text);
    return found > text.length() ? -1 : found;
}

// Clears the rest of the line before writing, then copies the piece at its full length, trailing
// blanks included; that is why the used length comes separately in advance. With position 7, 2
// blanks and an advance of 6 the new position is 15, even on a line of 12 columns, so callers can
// tell that the line overflowed.
void APPTXT(TextOut line, int& position, int blanks, TextIn piece, int advance) {
    line.sub(position + 1, line.length()) = "";
    for (int i = 1; i <= piece.length(); ++i) line.put(position + blanks + i, piece.at(i));
    position += blanks + advance;
}

bool WLDMAT(TextIn text, int length, TextIn pattern, int pattern_length) {
    // The pattern comes first in StrWildMatch but second here. Both are cut to their given
    // lengths, as blanks beyond them would have to match too.
    return StrWildMatch(first_characters(pattern, pattern_length), first_characters(text, length), true);
}

bool is_pattern(TextIn name) {
    return name.trimmed().find_first_of("*&") != std::string_view::npos;
}

bool matches(TextIn name, TextIn pattern) {
    return StrWildMatch(pattern.trimmed(), name.trimmed(), true);
}

int INTMIN() {
    // One above the smallest int, so its negation still fits an int.
    return -std::numeric_limits<int>::max();
}

std::string CF77StrFromF77(TextIn text) {
    std::string_view s = text.view();
    while (s.size() > 1 && s.back() == ' ') s.remove_suffix(1);
    return std::string(s.substr(0, s.find('\0')));
}

int CF77StrToF77(std::string_view string, TextOut text) {
    text = string;
    // Compares full sizes, so a string that loses nothing but blanks also counts as cut.
    return string.size() > text.view().size() ? 1 : 0;
}

std::vector<std::string> CF77StrVecFromF77(int n, TextsIn texts) {
    std::vector<std::string> strings;
    for (int i = 0; i < n; ++i) strings.push_back(CF77StrFromF77(texts[static_cast<std::size_t>(i)]));
    return strings;
}

int CF77StrVecToF77(int n, std::span<const std::string> strings, TextsOut texts) {
    int cut = 0;
    std::size_t i = 0;
    // The index i walks texts in step with the strings, so texts needs at least n entries.
    for (const std::string& s : counted(strings, n, "CF77StrVecToF77")) cut += CF77StrToF77(s, texts[i++]);
    return cut;
}

bool StrIsBlank(std::string_view s) {
    return std::all_of(s.begin(), s.end(), is_white);
}

std::string StrUpperDup(std::string_view s) {
    std::string copy(s);
    for (char& c : copy) c = upper(c);
    return copy;
}

std::string StrLowerDup(std::string_view s) {
    std::string copy(s);
    for (char& c : copy) c = lower(c);
    return copy;
}

bool StrEqualNoCase(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return upper(x) == upper(y); });
}

bool StrNEqualNoCase(std::string_view a, std::string_view b, int n) {
    return StrEqualNoCase(first_characters(a, n), first_characters(b, n));
}

// Walks both words together; at a mismatch, a hyphen in the word jumps to the keyword's next
// hyphen. For C-F against COMMAND-FILE, C agrees, the hyphen meets O and k jumps from 1 to 7, then
// F agrees with position 8 and the result is 12.
int StrAbbrevMatch(std::string_view keyword, std::string_view word) {
    // Without this an empty word would pass the loop and abbreviate every keyword except EXIT.
    if (word.empty()) return 0;
    std::size_t k = 0;
    std::size_t w = 0;
    for (; k < keyword.size() && w < word.size(); ++k, ++w) {
        if (upper(keyword[k]) == upper(word[w])) continue;
        // A word may not begin with the shortening hyphen, and keywords holding a blank allow no
        // skipped parts.
        if (word[w] != '-' || w == 0 || keyword.find(' ') != std::string_view::npos) return 0;
        k = keyword.find('-', k);
        if (k == std::string_view::npos) return 0;
    }
    if (w < word.size()) return 0;
    // A skip puts k ahead of w, so with equal lengths the whole word can only be used up when
    // nothing was skipped.
    if (word.size() == keyword.size()) return -1;
    return StrEqualNoCase(keyword, "EXIT") ? 0 : static_cast<int>(keyword.size());
}

// Two exact matches are ambiguous at once, but any number of abbreviations is overruled by a
// single exact match. The whole list must therefore be read before abbreviations are judged.
int StrListResolve(std::span<const std::string_view> list, int n, std::string_view word) {
    int exact = -1;
    int abbreviated = -1;
    int matches = 0;
    int i = 0;
    for (const std::string_view keyword : counted(list, n, "StrListResolve")) {
        const int match = StrAbbrevMatch(keyword, word);
        if (match < 0) {
            if (exact >= 0) return -1;
            exact = i;
        } else if (match > 0) {
            abbreviated = i;
            ++matches;
        }
        ++i;
    }
    if (exact >= 0) return exact;
    if (matches == 0) return -2;
    return matches == 1 ? abbreviated : -1;
}

int StrListIndex(std::string_view word, std::span<const std::string_view> list, int n) {
    const auto entries = counted(list, n, "StrListIndex");
    const auto found = std::find_if(entries.begin(), entries.end(),
                                    [&](std::string_view entry) { return StrEqualNoCase(entry, word); });
    return found == entries.end() ? -1 : static_cast<int>(found - entries.begin());
}

// Extends only the latest star when a later character fails; earlier stars never need another try,
// which bounds the work by pattern length times text length. For *AB on AAB, the star first takes
// nothing, A agrees and B fails on the second A; the star then takes one character and AB fits the
// rest.
bool StrWildMatch(std::string_view pattern, std::string_view s, bool exact_case) {
    constexpr std::size_t none = std::string_view::npos;
    std::size_t p = 0;
    std::size_t i = 0;
    std::size_t star = none; // the last "*" seen, and where its run of characters ends at present
    std::size_t run_end = 0;
    while (i < s.size()) {
        const bool left = p < pattern.size();
        if (left && pattern[p] == '*') {
            star = p++;
            run_end = i;
        } else if (left &&
                   (pattern[p] == '&' || pattern[p] == s[i] || (!exact_case && upper(pattern[p]) == upper(s[i])))) {
            ++p;
            ++i;
        } else if (star != none) {
            p = star + 1;
            i = ++run_end;
        } else {
            return false;
        }
    }
    // The text is used up, so what remains of the pattern may only be stars, which match nothing
    // as well.
    return pattern.find_first_not_of('*', p) == none;
}

bool StrToReal(std::string_view s, double& value) {
    constexpr std::string_view exponent_letters = "eEdD";
    // Refusing a blank first character also guarantees that the trimming loop stops before s is
    // empty.
    if (s.empty() || std::string_view("0123456789.+-").find(s.front()) == std::string_view::npos) return false;
    while (is_white(s.back())) s.remove_suffix(1);
    // read_real skips blanks and takes a bare sign as an exponent, so "1 2" would read as 12 and
    // "5-3" as 0.005. Both are refused here.
    for (std::size_t i = 1; i < s.size(); ++i) {
        const bool sign = s[i] == '+' || s[i] == '-';
        if (s[i] == ' ' || (sign && exponent_letters.find(s[i - 1]) == std::string_view::npos)) return false;
    }
    double number = 0;
    if (s.find_first_of("0123456789") == std::string_view::npos || read_real(s, number) != 0) return false;
    // Rejects infinities and also the largest finite double itself.
    if (std::abs(number) >= std::numeric_limits<double>::max()) return false;
    value = number;
    return true;
}

bool StrToInt(std::string_view s, int& value) {
    double number = 0;
    // The bound is checked before the cast, which would be undefined for a value outside int. It
    // excludes 2147483647 with either sign.
    if (!StrToReal(s, number) || number != std::ceil(number) || std::abs(number) >= 2147483647.0) return false;
    value = static_cast<int>(number);
    return true;
}

} // namespace quav
