/*
 * Turns I/O status numbers into messages, writes integers into columns of a line, and packs text
 * into integers and back. A status is looked up in a fixed table first; others get a general
 * message, followed by the system's own words when the number lies above io_system_errors. Packing
 * tries the plain case directly and repeats the work with replaced letters only when a character
 * with its high bit set was met. Unpacking reverses the byte order and fills what is left with
 * blanks.
 */
#include "services/text/iotext.h"

#include "services/system/iostatus.h"
#include "services/text/counted.h"
#include "services/text/editing.h"
#include "services/text/helpers.h"

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <utility>

namespace quav {

namespace {

// The view points into a string literal, so table entries own nothing and stay valid for the whole
// run.
struct StatusText {
    int number;
    std::string_view text;
};

// Users look these texts up as they are printed, so their spelling stays.
constexpr StatusText status_texts[] = {
    {21, "DUPLICATE FILE SPECIFICATIONS"},
    {22, "INPUT RECORD TOO LONG"},
    {23, "BACKSPACE ERROR"},
    {24, "END-OF-FILE DURING READ"},
    {25, "RECORD NUMBER OUTSIDE RANGE"},
    {26, "OPEN OR DEFINE FILE REQUIRED"},
    {27, "TOO MANY RECORDS IN I/O STATEMEMT"},
    {28, "CLOSE ERROR"},
    {29, "FILE NOT FOUND"},
    {30, "OPEN FAILURE"},
    {31, "MIXED FILE ACCESS MODE"},
    {32, "INVALID LOGICAL UNIT NUMBER"},
    {33, "ENDFILE ERROR"},
    {34, "UNIT ALREADY OPEN"},
    {35, "SEGMENTED RECORD FORMAT ERROR"},
    {36, "ATTEMPT TO ACCESS NON-EXISTENT RECORD"},
    {37, "INCONSISTENT RECORD LENGTH"},
    {38, "ERROR DURING WRITE"},
    {39, "ERROR DURING READ"},
    {40, "RECURSIVE I/O OPERATION"},
    {41, "INSUFFICIENT VIRTUAL MEMORY"},
    {42, "NO SUCH DEVICE"},
    {43, "FILE NAME SPECIFICATION ERROR"},
    {44, "INCONSISTENT RECORD TYPE"},
    {45, "KEYWORD VALUE ERROR IN OPEN STATEMENT"},
    {46, "INCONSISTENT OPEN/CLOSE PARAMETERS"},
    {47, "WRITE TO READONLY FILE"},
    {48, "INVALID ARGUMENT TO FORTRAN RUN-TIME LIBRARY"},
    {49, "INVALID KEY SPECIFICATION"},
    {50, "INCONSISTENT KEY CHANGE OR DUPLICATE KEY"},
    {51, "INCONSISTENT FILE ORGANIZATION"},
    {52, "SPECIFIED RECORD LOCKED"},
    {53, "NO CURRENT RECORD"},
    {54, "REWRITE ERROR"},
    {55, "DELETE ERROR"},
    {56, "UNLOCK ERROR"},
    {57, "FIND ERROR"},
    {59, "LIST-DIRECTED I/O SYNTAX ERROR"},
    {60, "INFINITE FORMAT LOOP"},
    {61, "FORMAT/VARIABLE-TYPE MISMATCH"},
    {62, "SYNTAX ERROR IN FORMAT"},
    {63, "OUTPUT CONVERSION ERROR"},
    {64, "INPUT CONVERSION ERROR"},
    {66, "OUTPUT STATEMENT OVERFLOWS RECORD"},
    {67, "INPUT STATEMENT REQUIRES TOO MUCH DATA"},
    {68, "VARIABLE FORMAT EXPRESSION VALUE ERROR"},
    {600, "ACCESS NOT ALLOWED"},
    {601, "FILE ALREADY EXISTS"},
    {602, "FILE NOT FOUND"},
    {603, "TOO MANY OPEN FILES"},
    {605, "ILLEGAL STRUCTURE FOR UNFORMATTED FILE"},
    {607, "FILE READ-ONLY OR LOCKED AGAINST WRITING"},
    {608, "NO SPACE LEFT ON DEVICE"},
    {612, "FILE NOT OPEN FOR READING OR FILE LOCKED"},
    {613, "END OF FILE ENCOUNTERED"},
    {616, "INVALID NUMBER IN INPUT"},
};

// The shifts and the four-character initialisers below rely on this being 4.
constexpr std::size_t word_characters = 4;

/// A text with accents as the 7 bits of a packed character can hold it. Typed names come in capitals but for letters
/// with accents, which so become capitals too.
std::string in_ascii(std::string_view text) {
    // Looks at a to z only, so an accented small letter does not count: GR\xF6N still passes as
    // capitals and becomes GRON, while gr\xF6n becomes gron. The decision is made once for the
    // whole text.
    const auto is_small = [](char c) { return c >= 'a' && c <= 'z'; };
    const bool capitals = std::ranges::none_of(text, is_small);
    std::string plain;
    for (const char c : text) {
        // Without the unsigned cast, a char above 127 could arrive as a negative code where char
        // is signed and miss the table.
        const char base = static_cast<char>(plain_code(static_cast<unsigned char>(c)));
        plain += capitals ? UPCHAR(base) : base;
    }
    return plain;
}

} // namespace

// A known number gives six columns, a colon and the table's words. For any other number the fixed
// words take columns 1 to 29 and the number 31 to 36; above io_system_errors, the difference is
// the errno whose message follows from column 37.
void IOSTXT(int iostat, TextOut text) {
    const std::string number = edit_integer(iostat, 6);
    const auto* const known = std::find_if(std::begin(status_texts), std::end(status_texts),
                                           [&](const StatusText& entry) { return entry.number == iostat; });
    if (known != std::end(status_texts)) {
        text = number + ":" + std::string(known->text);
    } else {
        text = "OPERATING SYSTEM MESSAGE NO.:";
        // A text shorter than 36 columns gets no number at all rather than the leading part of
        // one.
        if (text.length() >= 36) text.sub(31, 36) = number;
        // As much of the system's own words as there is room for.
        if (iostat > io_system_errors)
            text.sub(37, text.length()) = ":" + StrUpperDup(std::strerror(iostat - io_system_errors));
    }
}

// Leaves the text alone when last comes before first. Columns 7 to 9 of an eight-character text
// leave a field of 2 for a width of 3, so both remaining columns become asterisks.
void INTWPS(TextOut text, int first, int last, int value) {
    const int width = last - first + 1;
    if (width < 1) return;
    // Assigning to this field writes into the caller's text, and only into these columns.
    const TextOut field = text.sub(first, last);
    // A field that reaches beyond the text would lose digits.
    field = field.length() == width ? edit_integer(value, width) : std::string(field.field().size(), '*');
}

// Takes four characters per word and shifts them in from the right, so the first ends in the
// highest byte: "abc" with its padding blank gives 0x61626320, which is 1633837856. Seven bits per
// character keep the sign bit clear, so packed words are never negative.
void TXPACK(std::span<int> words, TextIn text, int n) {
    std::string_view left = text.view();
    unsigned char all_bits = 0;
    for (int& word : counted(words, n, "TXPACK")) {
        // The blanks are set anew for each word, as a short rest overwrites only the first of
        // them.
        char next[word_characters] = {' ', ' ', ' ', ' '};
        if (left.size() >= word_characters) { // a length that the compiler knows takes no loop
            std::memcpy(next, left.data(), word_characters);
            left.remove_prefix(word_characters);
        } else {
            // Emptying left makes all later words come out as four blanks.
            std::ranges::copy(std::exchange(left, {}), next);
        }
        std::uint32_t bits = 0;
        for (const char c : next) {
            bits = bits << 8 | (static_cast<unsigned char>(c) & 0x7fU);
            // Collects the high bits before they are lost to the mask; the check behind the loop
            // depends on them.
            all_bits |= static_cast<unsigned char>(c);
        }
        word = static_cast<int>(bits);
    }
    // Overwrites the words already stored. The repeated call cannot repeat again, because in_ascii
    // returns only codes below 128.
    if (all_bits >= 0x80) TXPACK(words, in_ascii(text.view()), n);
}

void TXUNPK(TextOut text, std::span<const int> words, int n) {
    std::span<char> left = text.field();
    // Rounds up so that a last, partly filled group gets its word: 6 characters need 2 words.
    const std::size_t room = (left.size() + word_characters - 1) / word_characters;
    // Words beyond the text's room are not asked for, so n may be larger than the text needs.
    for (const int word : counted(words, std::min(n, static_cast<int>(room)), "TXUNPK")) {
        // Unsigned bits make the shifts independent of the sign of the word.
        const auto bits = static_cast<std::uint32_t>(word);
        const char next[word_characters] = {static_cast<char>(bits >> 24), static_cast<char>(bits >> 16),
                                            static_cast<char>(bits >> 8), static_cast<char>(bits)};
        if (left.size() >= word_characters) {
            std::memcpy(left.data(), next, word_characters);
            left = left.subspan(word_characters);
        } else {
            // Only the last word can end here; for a text of 6 it supplies 2 of its 4 characters.
            std::copy_n(next, left.size(), left.data());
            left = {};
        }
    }
    std::ranges::fill(left, ' ');
}

} // namespace quav
