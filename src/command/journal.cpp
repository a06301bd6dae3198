#include "command/journal.h"

#include "command/input.h"
#include "command/state.h"
#include "platform/interrupts.h"
#include "services/output/messages.h"
#include "services/system/units.h"
#include "services/text/iotext.h"

#include <utility>

namespace quav {

namespace {

void write_journal() {
    CommandLanguage& s = command_language();
    const std::vector<std::string> lines = std::exchange(s.journal_lines, {});
    if (lines.empty()) return;
    // In one write: a run that is killed leaves all of a command or nothing.
    std::string text;
    for (const std::string& line : lines) text += line + "\n";
    text.pop_back();
    if (const int iostat = write_line(s.journal, text); iostat != 0) give_up_journal(iostat);
}

std::string joined(std::span<const AcceptedItem> items) {
    std::string text;
    for (const AcceptedItem& item : items) {
        if (&item != items.data()) text += item.separator == ',' ? ", " : " ";
        text += item.text;
    }
    // A comma in front of the first item stands for nothing, so an empty one needs its own.
    if (!items.empty() && items.front().text.empty()) text.insert(0, ",");
    return text;
}

/// Gives the first n accepted items to the journal.
void log_items(std::size_t n, bool command_ended_early) {
    CommandLanguage& s = command_language();
    const std::span<const AcceptedItem> items(s.accepted.data(), n);
    if (n > 0 && INTRAC()) MSGLIN(joined(items));
    if (s.journal >= 0 && s.logging && (n > 0 || (command_ended_early && s.command_continues))) {
        std::size_t begin = 0;
        for (std::size_t i = 1; i < n; ++i) {
            // A line is read in capitals or as it stands, as its first question wants it.
            if (!items[i].starts_line) continue;
            s.journal_lines.push_back(" " + joined(items.subspan(begin, i - begin)));
            begin = i;
        }
        std::string last = joined(items.subspan(begin));
        if (command_ended_early) last += last.empty() ? ".." : " ..";
        s.journal_lines.push_back(" " + last);
        s.command_continues = !command_ended_early;
    }
    s.accepted.erase(s.accepted.begin(), s.accepted.begin() + static_cast<std::ptrdiff_t>(n));
}

} // namespace

std::string accepted_text() {
    return joined(command_language().accepted);
}

void log_beginning(std::size_t keep) {
    const std::size_t n = command_language().accepted.size();
    if (n > keep) log_items(n - keep, false);
}

void JNLSET(int unit) {
    command_language().journal = unit;
    LOGOFF();
}

void LOGON() {
    command_language().logging = true;
}

void LOGOFF() {
    command_language().logging = false;
}

void leave_out_of_journal() {
    CommandLanguage& s = command_language();
    if (s.logging && s.command_continues) s.journal_lines.push_back(" " + std::string(abort_command));
    s.command_continues = false;
    LOGOFF();
}

void give_up_journal(int iostat) {
    Text<72> reason;
    IOSTXT(iostat, reason);
    MSGLIN("     FAILED TO WRITE ON LOG FILE");
    MSGLIN("     " + reason.str());
    command_language().journal_lines.clear();
    JNLSET(-1);
}

void LOGCLS() {
    write_journal();
    JNLSET(-1);
}

void LOGCOM() {
    CommandLanguage& s = command_language();
    log_items(s.accepted.size(), !s.going_on);
}

void log_whole_command() {
    LOGCOM();
    write_journal();
    command_language().command_continues = false;
}

bool report_abort_request() {
    if (!take_abort_request()) return false;
    tell(1, "TERMINATED BY CONTROL-C OR <SHIFT><ESC>");
    give_up_command_file();
    return true;
}

void end_command() {
    command_language().going_on = false;
}

bool TRMNAT() {
    CommandLanguage& s = command_language();
    if (report_abort_request()) {
        // The item read last has not been acted on, and a replay must not do so either.
        if (s.going_on && !s.ready) drop_item();
        s.going_on = false;
    }
    s.ready = true;
    return !s.going_on;
}

} // namespace quav
