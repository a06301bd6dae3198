/*
 * Opens, frames and closes the text files around a run. Names for the log and the command input
 * come from the settings, and a failure to open either shows its reason and ends the run, while
 * the print and journal routines hand an I/O status back. A journal gets a "%%" frame when opened,
 * may then take identification lines cut from the block that IDBLCK fills, and gets a second frame
 * when closed. The "%%" that ends it is also how a later append recognises that the earlier run
 * finished.
 */
#include "services/run/journals.h"

#include "platform/filenames.h"
#include "services/output/boxes.h"
#include "services/output/fatal.h"
#include "services/system/files.h"
#include "services/system/identity.h"
#include "services/system/settings.h"
#include "services/system/units.h"
#include "services/text/dates.h"
#include "services/text/helpers.h"
#include "services/text/iotext.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <fstream>
#include <string>

namespace quav {
namespace {

// The field table and the column positions in IDBLCK depend on these sizes, so they change
// together.
constexpr int block_lines = 4;
constexpr int block_columns = 72;

[[noreturn]] void stop_without(TextIn file, int iostat) {
    WINBOX(box_error, "Error opening " + file.str());
    Text<72> reason;
    IOSTXT(iostat, reason);
    WINBOX(box_error, reason);
    EXITST(1);
}

/// "%%", a line with date and time, "%%".
int write_frame(int unit, const std::string& event) {
    Text<11> date;
    Text<8> time;
    DATTXT(date);
    TIMTXT(time);
    for (const std::string& line :
         {std::string("%%"), "%% " + event + " DATE: " + date.str() + "  " + time.str(), std::string("%%")})
        if (const int status = write_line(unit, line)) return status;
    return 0;
}

/// What has to follow a journal to make its last line and command whole: a run that closed it ended with a "%%" line.
std::string missing_end(const std::string& file) {
    // With an error code the test does not throw, and a file that does not exist yet counts as not
    // regular, so it needs no ending.
    std::error_code ignored;
    if (!std::filesystem::is_regular_file(file, ignored)) return {}; // a device may never end
    std::ifstream journal(file);
    std::string last;
    std::string line_end;
    // A last line without a line break leaves the stream at end of file, so line_end ends up as a
    // line break just for a broken last line. A journal that stops in the middle of " CREATE"
    // yields "\n ..\n"; one that ends with a whole "%%" line yields nothing.
    for (std::string line; std::getline(journal, line); last = line) line_end = journal.eof() ? "\n" : "";
    return last.empty() || last.starts_with("%%") ? line_end : line_end + " ..\n";
}

std::string joined(TextIn first, TextIn second) {
    return first.str() + " " + second.str();
}

} // namespace

void LOGOPN(TextIn program_name, int unit) {
    FileName name;
    SETTNG("GET", "OUTNAME", name);
    if (name == "NOOPEN") return;
    // The default name skips the test for an open file, so a second LOGOPN with it still connects
    // its own unit.
    if (name.blank())
        FILNAM("", program_name, ".MLG", name);
    else if (file_is_open(name.trimmed()))
        return;
    // A log that another run writes is shared; that of another user, who alone may write it, makes room.
    set_aside(name);
    const int iostat = connect_unit(unit, name.view(), UnitAccess::log, UnitForm::text);
    if (iostat != 0) stop_without(name, iostat);
    show_unit(unit, true); // also beside a "Message" window
}

void INPOPN(TextIn, int unit) {
    FileName name;
    SETTNG("GET", "INPNAME", name);
    if (name.blank()) return;
    int iostat = 0;
    FILOPN(unit, "", name, "", "READ", "FORMATTED", iostat);
    if (iostat != 0) stop_without(name, iostat);
}

void PRTOPN(int unit, TextIn directory, TextIn name, TextIn extension, TextIn status, int& iostat) {
    FILOPN(unit, directory, name, extension, status == "NEW" ? TextIn("PRINT") : status, "FORMATTED", iostat);
}

void PRTCLS(int unit, int& iostat) {
    FILCLS(unit, iostat);
}

void JNLOPN(int unit, TextIn directory, TextIn name, TextIn extension, TextIn status, int& iostat) {
    // The old ending is examined before FILOPN connects the file and the new frame changes its
    // last line.
    const std::string end =
        status == "APPEND" ? missing_end(real_name(file_name(directory, name, extension))) : std::string();
    FILOPN(unit, directory, name, extension, status, "FORMATTED", iostat);
    if (iostat != 0 || (status != "NEW" && status != "APPEND")) return;
    // write_line adds the final line break itself, so the one in the text is dropped.
    if (!end.empty()) iostat = write_line(unit, end.substr(0, end.size() - 1));
    if (iostat == 0) iostat = write_frame(unit, "OPENED");
    // A journal whose frame could not be written is not left open: the caller gets the status and
    // a free unit.
    if (iostat != 0) close_unit(unit);
}

void JNLHDR(int unit, TextIn program_name, TextIn version, TextIn release_date, int& iostat) {
    std::array<Text<block_columns>, block_lines> lines;
    IDBLCK(program_name, version, release_date, block_lines, lines, block_columns);
    for (std::size_t i = 1; i < lines.size(); ++i) {
        const TextIn line = lines[i];
        // The block starts at column 9; the lower bound of 9 keeps the range valid for a blank
        // line.
        iostat = write_line(unit, "%% " + std::string(line.sub(9, std::max(TRIMLN(line), 9)).view()));
        if (iostat != 0) return;
    }
    iostat = write_line(unit, "%%");
}

void JNLCLS(int unit, int& flag) {
    // The flag is a request on entry and a status on return, so it must be set again before each
    // call.
    if (flag == -1) {
        write_frame(unit, "CLOSED");
        end_file(unit);
    }
    flag = close_unit(unit);
}

void IDBLCK(TextIn program_name, TextIn version, TextIn release_date, int line_count, TextsOut lines, int line_length) {
    line_count = std::min(line_count, static_cast<int>(lines.size()));
    for (int i = 0; i < line_count; ++i) lines[static_cast<std::size_t>(i)] = "";
    // The lines are blanked before this test, so a caller with too little room gets blanks and not
    // old text.
    if (line_count < block_lines || std::min(line_length, lines.length()) < block_columns) return;

    Text<16> installation;
    Text<16> processor;
    Text<16> system;
    bool capitals = false;
    SYSIDT(installation, processor, system, capitals);
    Text<20> user;
    bool batch = false;
    USRMOD(user, batch);
    Text<11> date;
    Text<8> time;
    DATTXT(date);
    TIMTXT(time);
    const std::array<std::array<std::string, 4>, block_lines> fields = {{
        {"DATE:", date.str(), "TIME:", time.str()},
        {"PROGRAM:", joined("MIRTO", program_name), "VERSION:", joined(version, release_date)},
        {"COMPUTER:", joined(processor, system), "INSTALLATION:", installation.str()},
        {"USER:", user.str(), "", ""},
    }};
    for (std::size_t i = 0; i < fields.size(); ++i) {
        const TextOut line = lines[i];
        // The four fields are 10, 20, 14 and 20 columns wide and longer text is cut: "MIRTO
        // A-VERY-LONG-PROGRAM" keeps "MIRTO A-VERY-LONG-PR".
        line.sub(9, 18) = fields[i][0];
        line.sub(19, 38) = fields[i][1];
        line.sub(39, 52) = fields[i][2];
        line.sub(53, 72) = fields[i][3];
        UPCASE(line);
    }
}

} // namespace quav
