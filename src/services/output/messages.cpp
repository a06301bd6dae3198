/*
 * Builds messages line by line in one fixed buffer, fills their "$"-fields and issues them to the
 * message unit, the application log, the "Message" window and message boxes. MSGUSE puts the stars
 * before the text and passes each line to MSGOUT, which spreads it to those places; a last MSGOUT
 * call with a kind of 0 or more ends the message. The functions share one state that MESSAG
 * replaces, so MESSAG must come first: MSGPUT and MSGAPP stop the run otherwise. Wrong calls are
 * reported on the program's output unit.
 */
#include "services/output/messages.h"

#include "services/output/boxes.h"
#include "services/output/fatal.h"
#include "services/output/logqueue.h"
#include "services/system/units.h"
#include "services/text/editing.h"
#include "services/text/iotext.h"
#include "services/text/numbers.h"

#include <algorithm>
#include <array>
#include <optional>
#include <string>

namespace quav {

namespace {

constexpr int line_length = 80;
constexpr int maximum_lines = 24;
constexpr int maximum_severity = 10;
constexpr int issued_length = 100; // room of an issued line, stars included
constexpr int default_severity = 0;

struct Messages {
    bool initialised = false;
    std::array<Text<line_length>, maximum_lines> lines;
    int line_count = 0;
    int field_position = 1; // where the next "$"-field is looked for: 80 a line, from 1
    int unit = 0;
    int log_switch = 0;
    int log_threshold = 0;
    // Kept at least as large as mstaru, so that MSGUSE can take a severity from it without going
    // below zero.
    int nstars = 0;
    int mstaru = 0;
    int iwar = 2;
    int ierr = 4;
    std::array<int, maximum_severity + 1> suppressed{};
    std::string headline; // of the message being issued, for its box
    int errors = 0;       // issued so far
};
Messages state;

struct Field {
    TextOut text;
    char type; // "I", "F", "E" or "G"
    int decimals;
};

/// Tells of a wrong call of this module on the program's output unit.
void report_misuse(TextIn routine, TextIn message, int value) {
    int output = 0;
    WLKUNI(2, 0, output);
    write_line(output, "***** ILLEGAL USE OF \"MESSAG\" MODULE *****");
    write_line(output, "      SUBROUTINE: " + routine.str());
    write_line(output, "      " + message.str() + " " + edit_integer(value, 8));
    if (state.line_count == 0) {
        write_line(output, "      MESSAGE BUFFER IS EMPTY.");
    } else {
        write_line(output, "      CONTENTS OF MESSAGE BUFFER:");
        for (int i = 0; i < state.line_count; ++i) {
            const TextIn line = state.lines[i];
            write_line(output, line.blank() ? " " : "      " + line.str());
        }
    }
    write_line(output, " ");
}

[[noreturn]] void stop_for_misuse(TextIn routine, TextIn message) {
    report_misuse(routine, message, 0);
    WINDUP();
    WALK();
    EXITST(1);
}

/// A new line at the end of the buffer; one too many empties it first.
TextOut new_line(TextIn routine) {
    if (state.line_count >= maximum_lines) {
        report_misuse(routine, "CLEARING BUFFER: TOO MANY LINES IN BUFFER:", state.line_count);
        MSGCLR();
    }
    // The slot still holds its old text, so the caller has to assign it.
    return state.lines[state.line_count++];
}

bool is_mark(char c) {
    return c == '.' || c == 'E' || c == 'F' || c == 'G';
}

/// Finds the next "$"-field and moves the field position past it.
std::optional<Field> next_field() {
    const int end = state.line_count * line_length;
    // A reference, so the position moves with the search. After a failed one it stands at the
    // first column of the next line to be added, whose fields can still be found.
    for (int& j = state.field_position; j <= end; ++j) {
        const TextOut line = state.lines[(j - 1) / line_length];
        const int first = (j - 1) % line_length + 1;
        const bool at_mark = is_mark(line.at(first)) && line.at(first + 1) == '$';
        if (line.at(first) != '$' && !at_mark) continue;

        // For "$$$.$$" the first loop stops at the point, the second finds 2 decimals, and the
        // field is all 6 characters. With the mark in front, as in ".$$", the first loop takes
        // nothing.
        int end_of_field = first;
        while (line.at(end_of_field) == '$') ++end_of_field;
        char type = 'I';
        int decimals = 0;
        if (const char mark = line.at(end_of_field); is_mark(mark)) {
            type = mark == '.' ? 'F' : mark;
            const int point = end_of_field++;
            while (line.at(end_of_field) == '$') ++end_of_field;
            decimals = end_of_field - point - 1;
        }
        // Done before the check below, so the next value does not meet a rejected text again.
        j += end_of_field - first;
        // A text that a user gave can hold something like "$.$E", which is no field.
        if (type != 'I' && is_mark(line.at(end_of_field))) {
            report_misuse("FINDLC", "$$ FIELD MAY NOT END WITH . E F G", 0);
            return {};
        }
        return Field{line.sub(first, end_of_field - 1), type, decimals};
    }
    report_misuse("FINDLC", "$$ FIELD NOT FOUND, J=", state.field_position);
    return {};
}

void fill(TextOut field, std::string_view value) {
    // A value that is too long shows as stars over the whole field, not as cut digits; a shorter
    // one is padded with blanks.
    if (static_cast<int>(value.size()) > field.length())
        std::fill(field.field().begin(), field.field().end(), '*');
    else
        field = value;
}

void fill_real(const Field& field, double value) {
    const int width = field.text.length();
    switch (field.type) {
    case 'E':
        return fill(field.text, edit_exponent(value, width, field.decimals, 1));
    case 'F':
        return fill(field.text, edit_fixed(value, width, field.decimals));
    case 'G':
        return fill(field.text, edit_general(value, width, field.decimals));
    default:
        return fill(field.text, std::string(static_cast<std::size_t>(width), '*'));
    }
}

int to_severity(int requested) {
    if (requested == severity_plain) return 0;
    if (requested < -1) {
        report_misuse("MSGUSE", "ILLEGAL VALUE OF ISEV=", requested);
        return default_severity;
    }
    // 99 is -1 plus severity_with_box; without this line it would be cut to the highest severity.
    if (requested == -1 || requested == 99) return default_severity;
    return std::min(requested >= severity_with_box ? requested - severity_with_box : requested, state.mstaru);
}

int message_class(int severity) {
    if (severity >= state.ierr) return 2;
    return severity >= state.iwar ? 1 : 0;
}

/// Where a line goes in the application log, as MSGOUT takes it.
int log_kind(int severity) {
    if (state.log_switch == 0) return -1;
    return state.log_threshold != -1 && severity < state.log_threshold ? -1 : 2;
}

} // namespace

void MESSAG(int unit, ByMode<int> NSTARS, ByMode<int> MSTARU) {
    if (MSTARU.get() > maximum_severity) {
        report_misuse("MESSAG", "MSTARU TOO LARGE. MAX VALUE USED:", maximum_severity);
        MSTARU.set(maximum_severity);
    }
    // Compared after MSTARU has been cut, so MSTARU 12 with NSTARS 8 ends as 10 and 10.
    if (NSTARS.get() < MSTARU.get()) {
        report_misuse("MESSAG", "NSTARS AND MSTARU INCOMPATIBLE. USING NSTARS:", MSTARU.get());
        NSTARS.set(MSTARU.get());
    }
    // Drops the buffered lines, log settings, suppressions and error count. The reports above
    // still show the old buffer.
    state = {};
    state.unit = unit;
    state.nstars = std::max(NSTARS.get(), 0);
    state.mstaru = std::max(MSTARU.get(), 0);
    MSGICK(0);
}

void MSGICK(int mode) {
    if (mode == 0)
        state.initialised = true;
    else if (!state.initialised)
        stop_for_misuse("MSGICK", "MESSAG HAS NOT BEEN INITIALISED");
}

void MSGLOG(int log_switch, int threshold) {
    state.log_switch = log_switch;
    state.log_threshold = threshold;
}

void MSGSEV(int IERR, int IWAR) {
    if (IWAR >= IERR) return report_misuse("MSGSEV", "CALL IGNORED: IWAR MUST BE < IERR. IERR:", IERR);
    state.ierr = IERR;
    state.iwar = IWAR;
}

void MSGLVL(TextIn option, int level) {
    // A level above 10 counts as 10, which keeps the index inside the array; a negative one leaves
    // "OFF" and "ON" without effect.
    const int last = std::min(level, maximum_severity);
    if (option == "RESET") {
        state.suppressed = {};
    } else if (option == "OFF") {
        for (int s = 0; s <= last; ++s) ++state.suppressed[s];
    } else if (option == "ON") {
        for (int s = 0; s <= last; ++s) {
            // Calls nest: two "OFF" need two "ON". A severity that is not off ends the loop with a
            // report, after those below it were counted down.
            if (state.suppressed[s] == 0) return report_misuse("MSGLVL", "ILLEGAL \"ON: CALL. LEVEL=", level);
            --state.suppressed[s];
        }
    } else {
        stop_for_misuse("MSGLVL", Text<79>("ILLEGAL VALUE OF OPTION = " + option.str()));
    }
}

void MSGPUT(TextIn text) {
    MSGICK(1);
    const int n = TextIn(text.trimmed()).length();
    if (n <= line_length) {
        new_line("MSGPUT") = text;
        return;
    }
    // A long text goes on in further lines, each break marked by "&" on both sides. Only the first line makes room
    // for itself: what then finds the buffer full is dropped.
    new_line("MSGPUT") = std::string(text.sub(1, 78).view()) + " &";
    // 200 characters go into lines as 1 to 78, 79 to 154 and 155 to 200. The last line has room
    // for 78 behind its "& ", so the loop runs only while more than that are left.
    int p = 79;
    for (; p + 77 < n && state.line_count < maximum_lines; p += 76)
        state.lines[state.line_count++] = "& " + std::string(text.sub(p, p + 75).view()) + " &";
    if (state.line_count < maximum_lines) state.lines[state.line_count++] = "& " + std::string(text.sub(p, n).view());
}

void MSGAPP(int blanks, TextIn text) {
    MSGICK(1);
    // An append to an empty buffer starts a line, so MSGAPP(2, "first") gives two blanks and the
    // text.
    if (state.line_count == 0) state.lines[state.line_count++] = "";
    const TextOut line = state.lines[state.line_count - 1];
    const TextIn piece = text.trimmed();
    if (piece.length() == 0) return;

    const int start = TextIn(line.trimmed()).length() + std::max(blanks, 0) + 1;
    // The limit is column 78 less NSTARS. With NSTARS 5 and 60 characters on the line, one blank
    // puts the start at 62 and leaves 12 columns.
    int kept = std::max(78 - state.nstars - start + 1, 0); // characters that stay on this line
    // Goes back to the last blank within the room: of "word another-long-word" 5 characters stay
    // and the rest starts a new line. Without a blank nothing stays.
    if (piece.length() > kept)
        while (kept > 0 && piece.at(kept) != ' ') --kept;
    if (kept > 0) line.sub(start, line_length) = piece.sub(1, kept);
    if (kept < piece.length()) MSGPUT(piece.sub(kept + 1, piece.length()));
}

void MSGAIN(int blanks, int value) {
    MSGAPP(blanks, std::to_string(value));
}

void MSGARE(int blanks, float value, TextIn form, int decimals) {
    Text<30> number;
    int length = 0;
    REAFMT(value, "Left", form, decimals, number, number.length(), length);
    MSGAPP(blanks, number);
}

void MSGADB(int blanks, double value, TextIn form, int decimals) {
    Text<30> number;
    int length = 0;
    DBLFMT(value, "Left", form, decimals, number, number.length(), length);
    MSGAPP(blanks, number);
}

void MSGOPR(int iostat) {
    const TextOut line = new_line("MSGOPR");
    IOSTXT(iostat, line);
}

void MSGFTX(TextIn text) {
    if (const auto field = next_field())
        fill(field->text, text.trimmed());
    else
        MSGAPP(1, text);
}

void MSGFIN(int value) {
    if (const auto field = next_field())
        fill(field->text, edit_integer(value, field->text.length()));
    else
        MSGAIN(1, value);
}

void MSGFRE(float value) {
    if (const auto field = next_field())
        fill_real(*field, value);
    else
        MSGARE(1, value, "Pretty", 0);
}

void MSGFDB(double value) {
    if (const auto field = next_field())
        fill_real(*field, value);
    else
        MSGADB(1, value, "Pretty", 0);
}

void MSGCLR() {
    state.line_count = 0;
    state.field_position = 1;
}

void MSGGET(TextOut text, int& length) {
    if (state.line_count == 0) {
        text = "";
        length = -1;
        return;
    }
    length = TextIn(state.lines[0].trimmed()).length();
    text = state.lines[0];
    std::copy(state.lines.begin() + 1, state.lines.begin() + state.line_count, state.lines.begin());
    --state.line_count;
    // The lines have moved up by one, and the position goes with them: 95 becomes 15. A position
    // in the line taken out becomes 1.
    state.field_position = std::max(state.field_position - line_length, 1);
}

void MSGUSE(int severity) {
    const int s = to_severity(severity);
    // Counted before the suppression test, so a message that MSGLVL hides still counts; an empty
    // buffer does not.
    if (s >= 2 && state.line_count > 0) ++state.errors;
    if (state.suppressed[s] > 0) return MSGCLR();
    const bool plain = severity == severity_plain;
    const int log = plain ? -1 : log_kind(s);
    if (state.line_count == 0) return;

    // NSTARS 5 and severity 2 give three blanks, two stars and a blank; further lines get six
    // blanks, so their texts begin in the same column.
    std::string lead = std::string(static_cast<std::size_t>(state.nstars - s), ' ') +
                       std::string(static_cast<std::size_t>(s), '*') + " ";
    for (int i = 0; i < state.line_count; ++i) {
        MSGOUT(-1, log, Text<issued_length>(lead + state.lines[i].str()));
        lead.assign(static_cast<std::size_t>(state.nstars + 1), ' ');
    }
    // Ends the message. MSGOUT shows a box for 102, which is class 2 with the box asked for; a
    // plain message passes 110 and shows none.
    MSGOUT(plain ? 110 : message_class(s) + (severity >= 99 ? severity_with_box : 0), log, " ");
    MSGCLR();
}

// The count starts again at 0 with each MESSAG.
int errors_told() {
    return state.errors;
}

void tell(int severity, TextIn line) {
    MSGPUT(line);
    MSGUSE(severity);
}

void tell(int severity, std::initializer_list<TextIn> parts) {
    MSGPUT(*parts.begin());
    for (const TextIn* part = parts.begin() + 1; part != parts.end(); ++part) MSGAPP(1, *part);
    MSGUSE(severity);
}

void tell_lines(int severity, std::initializer_list<TextIn> lines, TextIn value) {
    for (const TextIn line : lines) MSGPUT(line);
    if (value.length() > 0) MSGFTX(value);
    MSGUSE(severity);
}

void MSGOUT(int kind, int log_kind, TextIn text) {
    if (kind == -1) {
        // A blank line still yields one character, so it too can become the headline below; the
        // log and the window get at most 127.
        const TextIn line = text.sub(1, std::clamp(TextIn(text.trimmed()).length(), 1, 127));
        if (log_kind >= 0) TBLOGM(log_kind, line);
        int window = 0;
        MSGWNQ(window);
        if (window != 0) MSGWNL(line);
        if (state.headline.empty()) state.headline = line.view();
        WRMLIN(text);
    } else if (kind >= 0) {
        // The box shows the first line of the message, kept above; clearing it lets the next
        // message set its own.
        if (kind == 102) WINBOX(box_error, state.headline);
        state.headline.clear();
    }
}

void WRMLIN(TextIn text) {
    int unit = state.unit;
    if (!state.initialised) {
        // The banner, and whatever goes wrong before it, comes before this module is set up.
        WLKUNI(2, 0, unit);
    }
    if (unit <= 0 || !unit_is_open(unit)) return;
    std::string_view rest = text.trimmed();
    // An empty text still writes one blank record, while a newline at the end adds none.
    do {
        const std::size_t end = rest.find('\n');
        write_line(unit, " " + std::string(rest.substr(0, end)));
        rest = end == std::string_view::npos ? "" : rest.substr(end + 1);
    } while (!rest.empty());
}

void MsgPutText(std::string_view text) {
    if (!text.empty()) MSGPUT(text);
}

void MsgAppendText(int blanks, std::string_view text) {
    // MSGAPP with an empty text would still start a line in an empty buffer.
    if (!text.empty()) MSGAPP(blanks, text);
}

void MsgAppendInt(int blanks, int value) {
    MSGAIN(blanks, value);
}

MessageLayout message_layout() {
    return {state.nstars, log_kind(state.nstars), state.ierr, state.iwar};
}

} // namespace quav
