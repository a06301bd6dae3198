/*
 * Records messages in a log file or, while no log unit is set, on the library's print unit. CMSG00
 * and MSGA00 hand their line to append, which opens, writes and closes the log for each message,
 * so that no unit stays open between calls. A failure of the log is told on the print unit and not
 * passed on to the caller.
 */
#include "resultfile/files/messagelog.h"

#include "resultfile/files/lines.h"
#include "services/system/units.h"

#include <algorithm>
#include <ctime>
#include <string>

namespace quav {
namespace {

void warn(std::string_view routine, std::string_view what) {
    library_line();
    library_line();
    library_line(" *** WARNING ***  \"" + std::string(routine) + "\" WAS NOT ABLE TO " + std::string(what) +
                 " THE MESSAGE FILE \"KELDOR.MLG\".");
}

/// Adds a line at the end of the log.
void append(std::string_view routine, const std::string& line) {
    int status = connect_unit(message_log_unit, "KELDOR.MLG", UnitAccess::log, UnitForm::text);
    if (status != 0) return warn(routine, "OPEN");
    status = write_line(message_log_unit, line);
    // The unit is closed even when the write failed, and either failure is told as "CLOSE". The
    // line is repeated on the print unit only after both succeed.
    if (const int closed = close_unit(message_log_unit); status != 0 || closed != 0) return warn(routine, "CLOSE");
    library_line(line);
}

std::string date() {
    const std::time_t now = std::time(nullptr);
    std::tm t{};
    localtime_r(&now, &t);
    // tm counts months from 0 and years from 1900, hence the two additions.
    return " DATE" + edit_integer(t.tm_mday, 3) + "/" + edit_integer(t.tm_mon + 1, 2, 2) + "-" +
           edit_integer(t.tm_year + 1900, 4) + " TIME" + edit_integer(t.tm_hour, 3) + ":" +
           edit_integer(t.tm_min, 2, 2) + ":" + edit_integer(t.tm_sec, 2, 2);
}

} // namespace

void CMSG00(TextIn TEXT) {
    if (message_log_unit > 0) return append("CMSG00", " " + TEXT.str() + date());
    library_line(" ROUTINE CMSG00 CALLED:");
    library_line(" " + TEXT.str());
}

void CMSG00(std::span<const std::int64_t> TEXT, int NCH) {
    constexpr int most_characters = 60;
    std::string text;
    for (const std::int64_t word : TEXT) text.append(reinterpret_cast<const char*>(&word), 4);
    // At most 60 characters remain, the first halves of 15 words. A negative NCH gives an empty
    // text, and substr stops at the end of a shorter one.
    CMSG00(TextIn(std::string_view(text).substr(0, static_cast<std::size_t>(std::clamp(NCH, 0, most_characters)))));
}

void MSGA00(TextIn TEXT) {
    if (message_log_unit > 0) return append("MSGA00", " " + TEXT.str());
    library_line(" ROUTINE MSGA00 CALLED:");
    library_line(" " + TEXT.str());
}

void MSGW00() {
    library_line(" DUMMY ROUTINE MSGW00 CALLED:");
}

} // namespace quav
