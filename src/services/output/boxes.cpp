#include "services/output/boxes.h"

#include "platform/characters.h"
#include "services/output/messages.h"
#include "services/system/units.h"

#include <iostream>
#include <string>
#include <utility>

namespace quav {

namespace {

std::string queued_lines;

std::string_view caption(int kind) {
    switch (kind) {
    case box_information:
        return "Information";
    case box_warning:
        return "Warning";
    case box_error:
        return "Error";
    case box_help:
        return "Help";
    default:
        return "";
    }
}

} // namespace

void WINBOX(int kind, TextIn text) {
    const std::string_view title = caption(kind);
    std::cerr << title << (title.empty() ? "" : ": ") << to_utf8(text.trimmed()) << std::endl;
}

void MSGWNQ(int& flag) {
    flag = 0;
}

void MSGWNL(TextIn) {}

void PRTWNL(TextIn text, int n) {
    show_line(text.sub(1, n).trimmed());
}

void WINLIN(int mode, TextIn text) {
    if (mode == 0)
        MsgQueueAdd(text.trimmed());
    else if (mode > 0)
        MsgQueueOut(box_information);
}

void MsgQueueAdd(std::string_view text) {
    queued_lines += text;
    queued_lines += '\n';
}

void MsgQueueOut(int kind) {
    const bool known = (kind >= 0 && kind <= 2) || !caption(kind).empty();
    if (!known || queued_lines.empty()) return;
    WRMLIN(std::exchange(queued_lines, {}));
}

} // namespace quav
