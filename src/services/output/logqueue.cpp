/*
 * Splits texts into lines and appends them to one queue in memory that the whole process shares;
 * log_entries gives a view of it that cannot be changed.
 */
#include "services/output/logqueue.h"

namespace quav {

namespace {
std::deque<LogEntry> entries;
constexpr int text_line = 11;
} // namespace

void TBLOGM(int indent, TextIn text) {
    if (text.length() > 0) TbLogLines(indent, text.view());
}

void TbLogLines(int indent, std::string_view text) {
    if (indent < 0) return;
    const std::string marker = indent == 0 ? "" : std::string(static_cast<std::size_t>(indent), '%') + " ";
    while (!text.empty()) {
        const std::size_t end = text.find('\n');
        TbLogEntry(text_line, marker + std::string(text.substr(0, end)), 0);
        // A newline at the end adds no entry: "a\n" gives one, "a\n\nb" three.
        text = end == std::string_view::npos ? "" : text.substr(end + 1);
    }
}

void TbLogEntry(int type, std::string_view text, int value) {
    entries.push_back({type, std::string(text), value});
}

const std::deque<LogEntry>& log_entries() {
    return entries;
}

} // namespace quav
