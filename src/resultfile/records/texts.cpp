/*
 * Reads one text record into the caller's buffers. GRES73 finds the record, FDGR73 tells whether
 * its group holds texts at all, and contents_of() works out where names and lines lie; then the
 * items are decoded one after the other. What does not fit is left out without an error, while an
 * item that cannot be decoded ends the call with record_text_error.
 */
#include "resultfile/files/lines.h"
#include "resultfile/records/access.h"
#include "resultfile/records/groups.h"
#include "resultfile/records/reading.h"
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

/// How many names and lines a record holds, of how many characters, and where they begin.
struct Contents {
    int names = 0;
    int name_length = 0;
    int lines = 0;
    int line_length = 0;
    int first = 0;
};

Contents contents_of(const ResultRecord& record, int NREF) {
    // A missing or negative value counts as 0, so a damaged record yields no negative counts.
    const auto value = [&](int k) { return std::max(record.integer(k).value_or(0), 0); };
    if (NREF == 0) return {0, 0, value(4), value(5), 6};
    // Count and length share one value, with two digits for the length: 312 means 3 lines of up to
    // 12 characters.
    return {value(3) / 100, value(3) % 100, value(4) / 100, value(4) % 100, 5};
}

} // namespace

void GTXT73(TextIn IDGR, std::span<const int> IREF, int NIREF, TextOut NAME, int& NNAM, int NLMAX, TextsOut TEXT,
            int& NLINE, int& IERR) {
    NNAM = 0;
    NLINE = 0;
    ResultRecord record;
    const std::span<const int> references = given_references(IREF, NIREF);
    if (traced(3)) trace_call("GTXT73", IDGR, references);
    GRES73(IDGR, references, record, IERR);
    // A status that is not negative only says that there is no such record. That is left to the
    // caller and not reported as a failure.
    if (!has_record(IERR)) {
        if (IERR < 0) failed_call("GTXT73", IERR, IDGR);
        return;
    }
    int NREF;
    int IREC;
    int status;
    // A status of its own, so that IERR keeps the answer of GRES73.
    FDGR73(IDGR, NREF, IREC, status);
    if (IREC != 4) {
        library_line("     Impossible data group type.");
        IERR = record_wrong_kind;
        return failed_call("GTXT73", IERR);
    }
    const Contents contents = contents_of(record, NREF);
    // A negative NLMAX gives no room, and one beyond the buffer is cut to its size.
    const int room = std::clamp(NLMAX, 0, static_cast<int>(TEXT.size()));
    const bool cut = contents.names > 1 || contents.name_length > std::ssize(NAME.view()) || contents.lines > room ||
                     (TEXT.size() > 0 && contents.line_length > std::ssize(TEXT[0].view()));
    if (cut && traced(2)) library_line("     Data group longer than buffer.");
    // Clears what the caller's first line held before, as no line will overwrite it.
    if (contents.lines == 0 && room > 0) TEXT[0] = "";
    int at = contents.first;
    // Decodes the item at `at`, which moves on to the next one. The target is blanked first, so a
    // failure leaves no old text in it.
    const auto take = [&](TextOut target) {
        target = "";
        const auto text = record.text(at);
        if (text) target = *text;
        if (text && traced(2)) library_line("     " + target.str());
        return text.has_value();
    };
    bool sound = true;
    if (contents.names > 0 && (sound = take(NAME))) NNAM = 1;
    // NLINE rises only after a line was decoded. On a failure it counts the good lines, and NLINE
    // + 1 is the bad one named in the message.
    while (sound && NLINE < std::min(contents.lines, room))
        if ((sound = take(TEXT[static_cast<std::size_t>(NLINE)]))) ++NLINE;
    if (sound) return;
    library_line("     Error decoding Text record, IDGR:" + IDGR.str());
    library_line("     IPB" + edit_integer(at, 8) + " NWR" + edit_integer(record.size(), 8) + " TNAME " + NAME.str());
    library_line("     ILINE" + edit_integer(NLINE + 1, 4) + " " + record.rest_of_text(at));
    IERR = record_text_error;
    failed_call("GTXT73", IERR);
}

} // namespace quav
