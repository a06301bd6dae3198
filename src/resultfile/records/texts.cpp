#include "resultfile/files/lines.h"
#include "resultfile/records/access.h"
#include "resultfile/records/groups.h"
#include "resultfile/records/reading.h"
#include "resultfile/records/slots.h"
#include "services/text/editing.h"

#include <algorithm>

// Text records:
//
//     "DATE", "TEXT"   | length | .. | .. | lines | characters of a line | line | line | ...
//     with a reference | length | reference | 100 * names + characters | 100 * lines + characters | name | line | ...
//
// Names and lines are text items.

namespace quav {
namespace {

/// How many names and lines a record holds, and where they begin.
struct Contents {
    int names = 0;
    int lines = 0;
    int first = 0;
};

Contents contents_of(const ResultRecord& record, int NREF) {
    if (NREF == 0) return {0, std::max(record.integer(4).value_or(0), 0), 6};
    return {std::max(record.integer(3).value_or(0) / 100, 0), std::max(record.integer(4).value_or(0) / 100, 0), 5};
}

} // namespace

void GTXT73(TextIn IDGR, std::span<const int> IREF, int NIREF, TextOut NAME, int& NNAM, int NLMAX, TextsOut TEXT,
            int& NLINE, int& IERR) {
    NNAM = 0;
    NLINE = 0;
    ResultRecord record;
    GRES73(IDGR, IREF.first(std::min(IREF.size(), static_cast<std::size_t>(std::max(NIREF, 0)))), record, IERR);
    if (!has_record(IERR)) {
        if (IERR < 0) failed_call("GTXT73", IERR);
        return;
    }
    int NREF;
    int IREC;
    int status;
    FDGR73(IDGR, NREF, IREC, status);
    if (IREC != 4) {
        library_line("     Impossible data group type.");
        IERR = record_wrong_kind;
        return failed_call("GTXT73", IERR);
    }
    const Contents contents = contents_of(record, NREF);
    const int room = std::clamp(NLMAX, 0, static_cast<int>(TEXT.size()));
    if ((contents.names > 1 || contents.lines > room) && result_files.debug >= 2)
        library_line("     Data group longer than buffer.");
    if (contents.lines == 0 && room > 0) TEXT[0] = "";
    int at = contents.first;
    const auto take = [&](TextOut target) {
        target = "";
        const auto text = record.text(at);
        if (text) target = *text;
        return text.has_value();
    };
    bool sound = true;
    if (contents.names > 0 && (sound = take(NAME))) NNAM = 1;
    while (sound && NLINE < std::min(contents.lines, room))
        if ((sound = take(TEXT[static_cast<std::size_t>(NLINE)]))) ++NLINE;
    if (sound) return;
    library_line("     Error decoding Text record, IDGR:" + IDGR.str());
    library_line("     IPB" + edit_integer(at, 8) + " NWR" + edit_integer(record.size(), 8) + " TNAME " + NAME.str());
    library_line("     ILINE" + edit_integer(NLINE + 1, 4));
    IERR = record_text_error;
    failed_call("GTXT73", IERR);
}

} // namespace quav
