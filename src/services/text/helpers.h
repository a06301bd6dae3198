#pragma once
#include "services/text/text.h"

#include <string>
#include <string_view>
#include <vector>

// Small routines on texts and on words of text. Upper and lower case are the letters a to z and A to Z only.

namespace quav {

/// Length without trailing blanks and NULs.
int TRIMLN(TextIn text);
/// The same as `TRIMLN`.
int LENTRM(TextIn text);
/// Turns a to z into A to Z in place.
void UPCASE(TextOut text);
char UPCHAR(char c);
/// Gives a text in capitals initial capitals ("Command-file Name"); one with a lower-case letter stays as it is.
void MIXCAS(TextOut text);
/// The ASCII character that stands for an ISO-Latin-1 code where there are only 128: a letter without its accent.
int plain_code(int code);
/// The text from its first character on that is no blank.
std::string_view without_leading_blanks(std::string_view text);

/// Position of the first character that is neither blank nor NUL; length + 1 when there is none.
int FSTNBL(TextIn text);
/// The same position; -1 when there is none.
int NBLPOS(TextIn text);
/// Appends a piece to a line being built; what stood behind `position` is blanked.
/// @param position  last column in use; moves on by `blanks` + `advance`, also past the line's end
/// @param advance   the piece's trimmed length
void APPTXT(TextOut line, int& position, int blanks, TextIn piece, int advance);
/// True when the first `length` characters match the pattern's first ones by `StrWildMatch`, with exact case.
bool WLDMAT(TextIn text, int length, TextIn pattern, int pattern_length);
/// Whether a name that a user typed is a pattern for several: it holds "*" or "&".
bool is_pattern(TextIn name);
/// Whether a name matches a pattern, both without their trailing blanks.
bool matches(TextIn name, TextIn pattern);
/// The lowest key value of the keyed record store, -2147483647.
int INTMIN();

/// The text as a string without trailing blanks; an all-blank text keeps one blank, a NUL ends the string.
std::string CF77StrFromF77(TextIn text);
/// Fills the text with the string; 1 when the string was longer and has been cut, else 0.
int CF77StrToF77(std::string_view string, TextOut text);
/// The first n texts as strings, each made as by `CF77StrFromF77`.
std::vector<std::string> CF77StrVecFromF77(int n, TextsIn texts);
/// Fills the first n texts; the result is how many strings were cut.
int CF77StrVecToF77(int n, std::span<const std::string> strings, TextsOut texts);

/// True when there is nothing but white space, also for an empty string.
bool StrIsBlank(std::string_view s);
std::string StrUpperDup(std::string_view s);
std::string StrLowerDup(std::string_view s);
bool StrEqualNoCase(std::string_view a, std::string_view b);
/// Equal in the first n characters, or as far as both go when they end at the same place.
bool StrNEqualNoCase(std::string_view a, std::string_view b, int n);
/// -1 when the word is the keyword, the keyword's length when it abbreviates it (each part between hyphens may be
/// shortened: C-F for COMMAND-FILE), else 0. Case does not matter; EXIT cannot be abbreviated.
int StrAbbrevMatch(std::string_view keyword, std::string_view word);
/// Index from 0 of the keyword that the word selects, an exact match before any abbreviation; -1 ambiguous, -2 none.
int StrListResolve(std::span<const std::string_view> list, int n, std::string_view word);
/// Index from 0 of the first entry equal to the word, whatever its case; -1 when there is none.
int StrListIndex(std::string_view word, std::span<const std::string_view> list, int n);
/// True when the whole of s matches: "*" stands for any run of characters, also none, "&" for exactly one.
bool StrWildMatch(std::string_view pattern, std::string_view s, bool exact_case);
/// Reads a finite decimal number that starts at the first character (exponent letter E or D); blanks may follow it.
bool StrToReal(std::string_view s, double& value);
/// Reads a whole number between -2147483646 and 2147483646, also written as 3e2; the value is set on success only.
bool StrToInt(std::string_view s, int& value);

} // namespace quav
