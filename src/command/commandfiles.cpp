/*
 * Switches the source of commands between the keyboard and a command file, and opens the files
 * named by the options at the start. The shared state carries the mode: a negative commands_left
 * means the keyboard, zero or more a file on line_unit. open_command_file only opens a file, and
 * CMFSTA must follow to read from it; CMFEND goes back to the keyboard, and break_off_command_file
 * does so after a failure, which it records for a file named at the start.
 */
#include "command/journal.h"
#include "command/state.h"
#include "graphics/picwin/picwin.h"
#include "platform/filenames.h"
#include "services/output/messages.h"
#include "services/run/journals.h"
#include "services/system/files.h"
#include "services/system/options.h"
#include "services/system/units.h"
#include "services/text/helpers.h"

#include <filesystem>

namespace quav {

namespace {

/// Main commands that a file named at the start may hold: no practical limit.
constexpr int whole_file = 100000000;

/// Lets a file stand for the keyboard for the whole run.
void read_as_keyboard(const std::string& file) {
    // The file is opened on the input unit itself, so INTRAC stays true and its lines count as
    // typed ones.
    CommandLanguage& s = command_language();
    int iostat = 0;
    FILOPN(s.input_unit, " ", file, " ", "READ", "FORMATTED", iostat);
    s.file_failed = iostat != 0;
    if (s.file_failed) return tell(2, {"INPUT FILE NOT FOUND:", file});
    tell(0, {"INPUT FILE FOUND:", file});
    // A command file that ends then hands control back to this input instead of ending the run.
    FRCEXT("OFF");
    PICWIN(2);
}

void read_from_start(int unit, const std::string& file) {
    CommandLanguage& s = command_language();
    int iostat = 0;
    s.file_failed = open_command_file(unit, " ", file, " ", true, iostat) != CommandFile::opened;
    if (s.file_failed) return tell(2, {"COMMAND INPUT FILE NOT FOUND:", file});
    CMFSTA(unit, whole_file);
    // Must follow CMFSTA, which clears this mark.
    s.file_from_start = true;
    tell(0, {"READING COMMAND INPUT FILE:", file});
}

/// Whether commands follow in the file that is read. Comments, "#" and EXIT are not missed when another one takes its
/// place.
bool further_commands(int unit) {
    // Reads the rest of the unit and so uses it up, which is acceptable only because another file
    // is about to take its place. The first word that counts decides: "% note", "#", "VIEW" gives
    // true, and EXIT gives false whatever follows it.
    for (std::string line; read_line(unit, line) == 0;) {
        const std::size_t first = line.find_first_not_of(" \t");
        // A line without a separator is taken to its end, since substr stops there.
        const std::string word =
            first == std::string::npos ? "" : line.substr(first, line.find_first_of(" \t,;", first) - first);
        if (word.empty() || word == ".." || word.front() == '%' || word.front() == '#') continue;
        return !StrEqualNoCase(word, "EXIT");
    }
    return false;
}

} // namespace

bool INTRAC() {
    return command_language().commands_left < 0;
}

void CMFSTA(int unit, int n) {
    CommandLanguage& s = command_language();
    s.line_unit = unit;
    // A negative count would mean the keyboard, so -3 becomes 0 and INTRAC is false in any case.
    s.commands_left = std::max(n, 0);
    s.file_from_start = false;
}

void CMFEND() {
    CommandLanguage& s = command_language();
    s.line_unit = s.input_unit;
    s.commands_left = -1;
}

void break_off_command_file() {
    CommandLanguage& s = command_language();
    // Has to come before CMFEND, after which INTRAC is true and the failure would go unrecorded.
    if (!INTRAC() && s.file_from_start) s.file_failed = true;
    CMFEND();
    drop_button_lines();
}

void give_up_command_file() {
    if (!INTRAC()) tell(0, "STOPPED READING FROM COMMAND INPUT FILE");
    break_off_command_file();
}

bool command_file_failed() {
    return command_language().file_failed;
}

bool person_answers() {
    return INTRAC() && (picture_window_on() || is_terminal(command_language().input_unit));
}

// The option is looked up on the first call only. A later ON or OFF overrides it, and any other
// value, such as a blank, just asks for the present setting.
bool FRCEXT(TextIn value) {
    std::optional<bool>& on = command_language().forced_exit;
    if (!on) {
        int status = 0;
        const auto option = option_text("FORCED-EXIT", status);
        on = option && StrEqualNoCase(*option, "ON");
    }
    if (StrEqualNoCase(value.trimmed(), "ON")) on = true;
    if (StrEqualNoCase(value.trimmed(), "OFF")) on = false;
    return *on;
}

CommandFile open_command_file(int unit, TextIn prefix, TextIn name, TextIn suffix, bool trusted, int& iostat) {
    CommandLanguage& s = command_language();
    iostat = 0;
    const std::string file = file_name(prefix, name, suffix);
    std::error_code missing;
    // Compares the files themselves, so the journal is recognised under another path as well. When
    // a file does not exist the comparison is false, and JNLOPN reports the error.
    if (s.journal >= 0 && std::filesystem::equivalent(real_name(file), unit_file(s.journal), missing)) {
        return CommandFile::own_journal;
    }
    // The name and the remaining commands must be looked at before JNLOPN puts the new file on the
    // unit.
    const std::string former = unit_file(unit);
    const bool leaves_out = !INTRAC() && s.line_unit == unit && further_commands(unit);
    JNLOPN(unit, prefix, name, suffix, "OLD", iostat);
    if (iostat != 0) {
        if (s.line_unit == unit) break_off_command_file(); // the file read so far is closed
        return CommandFile::not_opened;
    }
    if (leaves_out) {
        MSGPUT("The commands after this one are left out:");
        MSGPUT("   " + former);
        MSGUSE(2);
    }
    // Decides whether '!' lines of the file are run. A file opened from within another one gets
    // this right only if the outer one has it: true inside false gives false. It must be settled
    // before CMFSTA, while INTRAC still tells who opened the file.
    s.file_trusted = trusted && (INTRAC() || s.file_trusted);
    return CommandFile::opened;
}

std::optional<StartFile> start_file(TextIn suffix) {
    int status = 0;
    const auto name = option_text("COMMAND-FILE", status);
    if (!name) return {}; // INPUT alone is not looked at
    const auto input = option_text("INPUT", status);
    if (input && !TextIn(*input).blank()) return StartFile{*input, true};
    // The suffix is added to COMMAND-FILE only; INPUT is taken as it stands.
    return StartFile{command_file_name(*name, suffix), false};
}

void CMFOPN(int unit, TextIn suffix) {
    const auto file = start_file(suffix);
    if (!file) return;
    if (file->for_keyboard) {
        read_as_keyboard(file->name);
    } else {
        read_from_start(unit, file->name);
    }
}

std::string command_file_name(TextIn name, TextIn suffix) {
    const std::string file = name.str();
    const std::string end = suffix.str();
    // The size check keeps the subtraction from running below zero. With the suffix ".cmd",
    // "run.CMD" is kept and "run" becomes "run.cmd".
    const bool has_suffix = file.size() >= end.size() && StrEqualNoCase(file.substr(file.size() - end.size()), end);
    return has_suffix ? file : file + end;
}

} // namespace quav
