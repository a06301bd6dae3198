/*
 * Converts text between Latin-1 and UTF-8; what cannot be converted, or needs no conversion, is
 * returned unchanged. Both directions let plain ASCII through first and then rely on
 * next_code_point, to_utf8 to recognise UTF-8 and to_latin1 to decode it.
 */
#include "platform/characters.h"

#include <algorithm>
#include <optional>

namespace quav {
namespace {

bool ascii(std::string_view text) {
    return std::all_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) < 0x80; });
}

/// The code point at `i`, which moves behind it; none where the bytes are not UTF-8.
std::optional<unsigned> next_code_point(std::string_view text, std::size_t& i) {
    // Behind the end it gives 0, which fails the continuation test below, so a sequence that is
    // cut short is refused.
    const auto byte = [&](std::size_t k) { return k < text.size() ? static_cast<unsigned char>(text[k]) : 0U; };
    const unsigned first = byte(i++);
    if (first < 0x80) return first;
    const int following = first >= 0xF0 ? 3 : first >= 0xE0 ? 2 : 1;
    if (first < 0xC2 || first > 0xF4) return std::nullopt;
    unsigned code = first & (0x3FU >> following);
    for (int k = 0; k < following; ++k, ++i) {
        if ((byte(i) & 0xC0) != 0x80) return std::nullopt;
        code = code << 6 | (byte(i) & 0x3F);
    }
    // The smallest code that needs this many bytes. E0 80 80 decodes to 0, below 0x800, and is
    // refused as longer than necessary.
    const unsigned least = following == 3 ? 0x10000 : following == 2 ? 0x800 : 0x80;
    if (code < least || code > 0x10FFFF || (code >= 0xD800 && code < 0xE000)) return std::nullopt;
    return code;
}

bool utf8(std::string_view text) {
    for (std::size_t i = 0; i < text.size();)
        if (!next_code_point(text, i)) return false;
    return true;
}

} // namespace

std::string to_utf8(std::string_view text) {
    if (ascii(text) || utf8(text)) return std::string(text);
    std::string result;
    for (const char c : text) {
        const auto byte = static_cast<unsigned char>(c);
        // The top two bits go into the first byte and the low six into the second: E9 becomes C3
        // A9.
        if (byte >= 0x80) result += static_cast<char>(0xC0 | byte >> 6);
        result += byte >= 0x80 ? static_cast<char>(0x80 | (byte & 0x3F)) : c;
    }
    return result;
}

std::string to_latin1(std::string_view text) {
    if (ascii(text)) return std::string(text);
    std::string result;
    for (std::size_t i = 0; i < text.size();) {
        const std::optional<unsigned> code = next_code_point(text, i);
        // One code above 0xFF gives up the whole text, so the result is never half converted.
        if (!code || *code > 0xFF) return std::string(text);
        result += static_cast<char>(*code);
    }
    return result;
}

} // namespace quav
