#pragma once
#include "services/text/text.h"

#include <deque>
#include <string>
#include <string_view>

// The application log: the message lines of this run, in order. They are kept in memory until the run ends.

namespace quav {

struct LogEntry {
    int type; ///< 11: a line of text
    std::string text;
    int value;
};

/// Queue the text's lines, each behind `indent` percent signs and a blank; nothing for a negative indent.
void TBLOGM(int indent, TextIn text);
void TbLogLines(int indent, std::string_view text);
void TbLogEntry(int type, std::string_view text, int value);
const std::deque<LogEntry>& log_entries();

} // namespace quav
