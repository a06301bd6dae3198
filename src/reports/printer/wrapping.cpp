#include "reports/printer/wrapping.h"

#include "services/text/helpers.h"

#include <algorithm>
#include <sstream>

namespace quav {

namespace {

/// How much of a text goes on a line: all, or up to the last blank or hyphen that has room; 0 when its first word has
/// none.
std::size_t fitting(std::string_view text, std::size_t room) {
    if (text.size() <= room) return text.size();
    std::size_t end = room + 1; // a blank may stand behind the line
    while (end > 0 && text[end - 1] != ' ' && !(end <= room && text[end - 1] == '-')) --end;
    return end;
}

/// The text with its markers as line ends.
std::string with_line_ends(std::string_view text) {
    std::string result;
    for (std::size_t i = 0; i < text.size(); ++i) {
        std::string marker(text.substr(i, 4));
        for (char& c : marker) c = static_cast<char>(c | 0x20); // points stay as they are
        const bool ends_line = marker == ".br.";
        if (!ends_line && marker != ".sp.") {
            result += text[i];
            continue;
        }
        result += ends_line ? "\n" : "\n\n";
        i += 3;
    }
    return result;
}

} // namespace

std::vector<std::string> wrapped(std::string_view text, int width) {
    const auto room = static_cast<std::size_t>(std::max(width, 1));
    std::vector<std::string> lines;
    do {
        std::size_t n = fitting(text, room);
        if (n == 0) n = std::min(room, text.size());
        lines.push_back(TextIn(text.substr(0, n)).str());
        text = without_leading_blanks(text.substr(n));
    } while (!text.empty());
    return lines;
}

bool wrap_text(std::string_view lead, std::string_view body, int width, int body_column,
               std::vector<std::string>& lines) {
    const auto columns = static_cast<std::size_t>(std::max(width, 1));
    const auto indent = static_cast<std::size_t>(std::max(body_column, 1) - 1);
    std::string line(lead);
    std::size_t begin = lead.empty() ? indent : std::max(lead.size() + 1, indent);
    const auto finish = [&] {
        lines.push_back(TextIn(line).str());
        line.clear();
        begin = indent;
    };
    std::istringstream paragraphs(with_line_ends(body));
    for (std::string paragraph; std::getline(paragraphs, paragraph);) {
        std::string_view rest = without_leading_blanks(paragraph);
        do {
            const std::size_t n = fitting(rest, columns - std::min(begin, columns));
            if (n == 0 && !rest.empty()) {
                if (line.empty()) return false;
                finish(); // the lead left too little room
                continue;
            }
            line.resize(begin, ' ');
            line += rest.substr(0, n);
            finish();
            rest = without_leading_blanks(rest.substr(n));
        } while (!rest.empty());
    }
    if (!line.empty()) finish();
    return true;
}

} // namespace quav
