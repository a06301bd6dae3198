/*
 * Reads lines from the keyboard, the picture window or a command file and cuts them into items,
 * one for each GETPAR. GETPAR takes a new line only when the present one is used up or refused:
 * next_line prompts and gets it through GETLIN, start_line makes it current, and read_item
 * collects the item and its journal form. The position and the separator found before the next
 * item are kept in the shared state between calls. NEWTRY takes refused items back, once after
 * each read.
 */
#include "command/input.h"

#include "command/journal.h"
#include "command/state.h"
#include "graphics/picwin/picwin.h"
#include "platform/interrupts.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/system/registry.h"
#include "services/system/units.h"
#include "services/text/helpers.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <unistd.h>

namespace quav {

CommandLanguage& command_language() {
    // One object for the whole run, made on the first call. CMDINI assigns to it instead of
    // replacing it, so references to it stay valid.
    static CommandLanguage state;
    return state;
}

bool is_terminal(int unit) {
    // Unit 5 is standard input as long as no file was opened on it; with a file as keyboard this
    // is false even if the run was started from a terminal.
    return unit == 5 && unit_file(unit).empty() && isatty(STDIN_FILENO) == 1;
}

namespace {

std::size_t first_not_blank(const std::string& line) {
    // For a blank line the result is the line's length, so callers must compare before they index.
    return std::min(line.find_first_not_of(' '), line.size());
}

void run_system_command(const std::string& command) {
    CommandLanguage& s = command_language();
    if (TextIn(command).blank()) return;
    if (!INTRAC() && !s.file_trusted)
        return tell(1, {"Operating system command refused in this command file:", command});
    // Brings out what is still buffered, so that it appears before the output of the command.
    flush_unit(s.output_unit);
    SHLCMD(command);
}

/// The next line that holds items; comments and operating-system commands on the way are dealt with. ".." when the
/// input has ended.
std::string next_line(TextIn prompt) {
    CommandLanguage& s = command_language();
    s.end_of_input = false;
    bool prompted = false;
    // Only read errors count as tries. Comments and system commands may come in any number.
    for (int tries = 0; tries < s.max_tries;) {
        if (!prompted) ECHPRM(s.output_unit, prompt);
        prompted = false;
        const bool from_file = !INTRAC();
        std::string line;
        bool at_end = false;
        int iostat = 0;
        GETLIN(s.line_unit, line, at_end, iostat);
        // When the run was asked to end, the file is left first, so that the next test sees the
        // keyboard and gives up instead of going on to prompt.
        if (at_end && end_requested()) break_off_command_file();
        if (at_end && INTRAC()) {
            MSGLIN("* TERMINATED BY END-OF-FILE OR CONTROL-Z");
            break;
        }
        if (at_end) {
            MSGLIN("END OF COMMAND INPUT FILE");
            // A blank only asks for the setting. If it is on, the end of the file ends the run: at
            // the main prompt as an EXIT, within a command by aborting that command first.
            const bool leave = FRCEXT(" ");
            // Must precede CMFEND, which would hide that a file was being read and so keep its
            // failure from being recorded.
            if (leave && !s.main_prompt) break_off_command_file(); // the file ended within a command
            CMFEND();
            if (leave) {
                MSGLIN("PROGRAM EXIT REQUESTED FROM COMMAND LINE");
                return s.main_prompt ? "EXIT" : std::string(abort_command);
            }
            continue;
        }
        if (iostat != 0) {
            Text<72> text;
            IOSTXT(iostat, text);
            MSGLIN(text);
            break_off_command_file();
            ++tries;
            continue;
        }
        const std::size_t first = first_not_blank(line);
        const char kind = first < line.size() ? line[first] : ' ';
        if (kind == '!') {
            run_system_command(line.substr(first + 1));
        } else if (kind == '%') {
            const bool leaves_no_trace = line.compare(first, 2, "%%") == 0;
            // A "%%" line in a file is passed over silently, so the prompt still stands and is not
            // shown again.
            prompted = from_file && leaves_no_trace;
            if (leaves_no_trace) continue;
            log_beginning(0);
            if (s.journal >= 0) s.journal_lines.push_back(line.front() == ' ' ? line : " " + line);
            if (from_file) MSGLIN(line);
        } else {
            if (from_file) MSGLIN(line);
            // Only an abort_line character in front of the first quote drops the line. If there is
            // none, find gives npos, which is never smaller, and the line is kept.
            return line.find(abort_line) < line.find('\'') ? std::string(abort_command) : line;
        }
    }
    s.end_of_input = true;
    return std::string(abort_command);
}

/// Reads on to the next item and notes what stands in front of it.
void pass_separator() {
    CommandLanguage& s = command_language();
    const auto pass_blanks = [&s] {
        while (s.next < s.line.size() && s.line[s.next] == ' ') ++s.next;
    };
    pass_blanks();
    if (s.next == s.line.size()) {
        // 0 says that the line is used up, and GETPAR will read another one.
        s.before_next = 0;
    } else if (s.line[s.next] == ',') {
        ++s.next;
        pass_blanks();
        // A comma at the very end still promises an item: "5," gives "5" and then an empty item,
        // not a new line.
        s.before_next = ',';
    } else {
        // A semicolon is noted but not passed, so each later read finds it again.
        s.before_next = s.line[s.next] == ';' ? ';' : ' ';
    }
}

void start_line(std::string line) {
    CommandLanguage& s = command_language();
    // read_item uses one index for both texts, so they must have the same length. Lines made up by
    // the program, such as "EXIT", did not come through GETLIN and are copied here.
    if (StrUpperDup(s.line_as_typed) != StrUpperDup(line)) s.line_as_typed = line; // not one that was read
    s.line = std::move(line);
    s.next = 0;
    pass_separator();
    // An item left empty keeps its comma, so that the next one cannot take its place.
    const bool after_empty_item = !s.accepted.empty() && s.accepted.back().text.empty();
    s.separator = s.before_next != ' ' || after_empty_item ? ',' : ' ';
}

/// Collects the next item of the line.
void read_item(bool& help) {
    CommandLanguage& s = command_language();
    s.item.clear();
    s.item_as_typed.clear();
    s.item_begin = s.next;
    AcceptedItem accepted{s.separator, {}, false};
    if (s.before_next == ';') { // accepts all further defaults: it is never passed
        s.accepted.push_back(accepted);
        return;
    }
    bool quoted = false;
    bool needs_quotes = false;
    std::string& typed = accepted.text;
    const auto take = [&s](std::size_t place) {
        s.item += s.line[place];
        s.item_as_typed += s.line_as_typed[place];
    };
    while (true) {
        if (s.next == s.line.size()) {
            // The line ended inside a quoted text. The journal gets the missing quote, so that
            // 'abc is replayed as one item.
            if (quoted) typed += '\'';
            s.before_next = 0;
            break;
        }
        const char c = s.line[s.next];
        if (!quoted && (c == ' ' || c == ',' || c == ';')) {
            pass_separator();
            break;
        }
        ++s.next;
        typed += c;
        if (c != '\'') {
            take(s.next - 1);
            if (quoted) continue;
            // Holds only when the item begins with the abort command outside quotes. Nothing is
            // added to the accepted items then.
            if (typed == abort_command) {
                s.going_on = false;
                return;
            }
            // The question mark stays in the item, and the rest of the line is left unread.
            if (c == '?') {
                help = true;
                break;
            }
            needs_quotes |= c == abort_line || typed == "%" || typed == "!";
        } else if (quoted && s.next < s.line.size() && s.line[s.next] == '\'') {
            take(s.next++);
            typed += c;
        } else {
            quoted = !quoted;
        }
    }
    // These have another meaning where the journal may put them on a line.
    if (needs_quotes) typed = journal_form(s.item);
    s.accepted.push_back(accepted);
    // Kept for the next item on this line: anything but a plain blank is written as a comma.
    s.separator = s.before_next == ' ' ? ' ' : ',';
}

} // namespace

void GETPAR(TextIn prompt, bool& help) {
    CommandLanguage& s = command_language();
    // Each read must be preceded by TRMNAT or NXTCOM, so that an ended command is noticed before
    // more input is taken.
    if (!s.ready || !s.going_on) {
        MSGPUT(prompt);
        MSGPUT("NOT CALLED TRMNAT OR NXTCOM.");
        MSGSYS("GETPAR");
    }
    s.ready = false;
    s.may_take_back = true;
    help = false;
    const bool on_new_line = s.new_line || s.before_next == 0;
    if (on_new_line) start_line(next_line(prompt));
    read_item(help);
    // After an abort no item was added, and back() would reach an older one or none.
    if (!s.going_on) return;
    s.accepted.back().starts_line = on_new_line && s.line_kept_small_letters;
    keep_journal_lines_short();
}

TextIn ITEM() {
    const CommandLanguage& s = command_language();
    return s.item.empty() ? TextIn(" ") : TextIn(s.item);
}

void ECHPRM(int unit, TextIn text) {
    write_text(unit, " " + std::string(text.view()));
    // The prompt has to be visible before the program waits for the answer.
    flush_unit(unit);
}

void MSGLIN(TextIn text) {
    MSGOUT(-1, 2, text);
    MSGOUT(0, 2, " ");
}

// The sources are tried in order: a request to end, the picture window, then the unit itself. End
// of input is reported through at_end with iostat 0, so a nonzero iostat always means a failed
// read.
void GETLIN(int unit, std::string& line, bool& at_end, int& iostat) {
    CommandLanguage& s = command_language();
    at_end = end_requested();
    iostat = 0;
    if (at_end) return line.clear();
    int answer = 0;
    PICCOM(unit, line, answer);
    if (answer == -1) {
        line.clear();
        at_end = true;
        return;
    }
    if (answer != 0) {
        write_line(s.output_unit, line); // behind the prompt, as if it had been typed there
    } else if (is_terminal(unit) && !wait_for_terminal()) {
        // Waiting was broken off, so the command is aborted just as if ".." had been typed.
        write_line(s.output_unit, " ");
        line = abort_command;
    } else {
        iostat = read_line(unit, line);
        if (iostat == io_record_overflow) { // half a number may be another one
            iostat = 0;
            line = abort_command;
            MSGPUT("The terminal cuts lines of 4095 characters and more. This one is not used.");
            MSGPUT("Give it in several lines, or in a command file.");
            return MSGUSE(2);
        }
        at_end = iostat == io_end_of_file;
        if (at_end) iostat = 0;
        // What comes from a pipe is shown behind its prompt, as a terminal does it.
        if (unit == s.input_unit && (at_end || !is_terminal(unit))) write_line(s.output_unit, line);
        if (at_end || iostat != 0) {
            line.clear();
            return;
        }
        line_was_typed(unit, line);
    }
    const std::size_t first = first_not_blank(line);
    // System commands keep their tabs and small letters, which may matter to them.
    if (first < line.size() && line[first] == '!') return;
    std::replace(line.begin(), line.end(), '\t', ' ');
    line.resize(TextIn(line).trimmed().size());
    const std::string capitals = StrUpperDup(line);
    // Stored after trimming, so that each place in it agrees with the same place in the line in
    // capitals.
    s.line_as_typed = line;
    s.line_kept_small_letters = !s.upper_case && line != capitals;
    if (s.upper_case) line = capitals;
}

void tell_unused_input() {
    const CommandLanguage& s = command_language();
    // A line ended on purpose by an abort or a semicolon has no forgotten rest, nor has one that
    // is to be asked anew.
    if (!s.going_on || s.new_line || s.before_next == ';' || s.next >= s.line.size()) return;
    if (errors_told() > s.errors_before) return; // the command did not come to it
    const std::string rest = s.line.substr(s.next);
    if (rest.starts_with(abort_command)) return; // a command that ended early, in a replayed journal
    MSGPUT("Input not used: " + rest);
    MSGUSE(rest.starts_with('%') ? 1 : 2); // a remark was no part of the command
}

void leave_out_of_lesson() {
    const CommandLanguage& s = command_language();
    // Takes what stood before the refused item: for "SET X ZZ" with ZZ refused this is "SET X".
    std::string used = TextIn(s.line.substr(0, s.item_begin)).str();
    if (used.ends_with(',')) used.pop_back(); // separates it from the item
    if (INTRAC()) line_was_refused(used);
}

void NEWTRY(int n) {
    CommandLanguage& s = command_language();
    if (n < 1) {
        MSGPUT("ILLEGAL PARAMETER");
        MSGSYS("NEWTRY");
    }
    if (!s.may_take_back) {
        // GETPAR permits one call after each read; a second would remove items that had already
        // been accepted.
        MSGPUT("CALLED TWICE");
        MSGSYS("NEWTRY");
    }
    s.may_take_back = false;
    int taken_back = 0;
    while (taken_back < n && !s.accepted.empty()) {
        drop_item();
        ++taken_back;
    }
    // Asking again needs a person and all n items. This must be worked out before
    // give_up_command_file, which makes INTRAC true.
    s.new_line = INTRAC() && taken_back == n;
    // The next GETPAR finds the abort command in place of the rest of the line and so ends the
    // command.
    if (!s.new_line) start_line(std::string(abort_command)); // nobody is there to ask again
    give_up_command_file();
}

} // namespace quav
