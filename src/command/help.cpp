/*
 * Sets up the command language, runs the HELP menu, asks for the database file and starts the
 * status-list tool. CMDINI resets the shared state and installs four items through HLPADD, which
 * registers each routine under a callback name made from the item. HLPMNU lets NXTALT choose among
 * these items and calls the chosen routine by that same name. CMDINI must therefore run before
 * other items are added, since the reset would drop them.
 */
#include "command/help.h"

#include "command/alternatives.h"
#include "command/journal.h"
#include "command/state.h"
#include "command/values.h"
#include "graphics/picwin/picwin.h"
#include "platform/interrupts.h"
#include "services/output/messages.h"
#include "services/run/journals.h"
#include "services/run/program.h"
#include "services/system/identity.h"
#include "services/system/options.h"
#include "services/text/helpers.h"
#include "services/text/numbers.h"

#include <array>

namespace quav {

namespace {

using Pieces = std::initializer_list<TextIn>;

// CMDINI uses four of these, which leaves 16 for the program.
constexpr std::size_t max_help_items = 20;

// HLPADD and HLPMNU must build the same name, or the routine would not be found. The prefix sets
// the menu's routines apart from others in the registry.
std::string callback_name(TextIn item) {
    return "HELP MENU " + item.str();
}

/// One message line made of pieces with a blank between them.
void put_line(Pieces pieces) {
    // The first piece starts a new message line with MSGPUT, and the later ones are joined to it
    // with MSGAPP. Nothing is issued here: the caller has to follow with MSGUSE.
    bool first = true;
    for (const TextIn piece : pieces) {
        if (first) {
            MSGPUT(piece);
        } else {
            MSGAPP(1, piece);
        }
        first = false;
    }
}

/// A paragraph of help: a blank line, then the line.
void show_paragraph(Pieces pieces) {
    MSGPUT(" ");
    put_line(pieces);
    MSGUSE(0);
}

void put_key(TextIn key, TextIn function) {
    // MSGFTX fills the two fields in order, so the key must come before its function. The first
    // field is two characters wide, enough for "..".
    MSGPUT("  $$     $$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$$");
    MSGFTX(key);
    MSGFTX(function);
}

void HLPSYN(TextOut item) {
    // HLPMNU passes the item's name, and the routine answers to its own name only.
    if (TextIn(item) != "GENERAL-SYNTAX") return;
    show_paragraph({"--------------------", "Selection between alternatives", "--------------------"});
    show_paragraph({"Matching is case insensitive and the alternative",
                    "can be abbreviated up to each hyphen (-) as long", "as the abbreviation is unique."});
    show_paragraph({"COMMAND-INPUT-FILE may eg. be abbreviated", "as C-I-F or COMM or co-i"});
    show_paragraph({"------------------------------", "Text input", "------------------------------"});
    MSGPUT(" ");
    put_line({"Text must be given in single quotes ('') if it", "contains blanks or special keys (", "$", "..", ";",
              ").", "To insert a quote in a text, type it twice."});
    if (command_language().upper_case)
        put_line({"In most or all cases, text input will be", "converted to upper case."});
    MSGUSE(0);
    MSGPUT(" ");
    put_line({"----------------------", "See also HELP SPECIAL-KEYS", "----------------------"});
    tell(0, " ");
}

void HLPKEY(TextOut item) {
    if (TextIn(item) != "SPECIAL-KEYS") return;
    tell_lines(0, {" ", "KEY(S)   Function", "------   ------------------------------------------"});
    put_key("?", "Give short help text");
    put_key("!", "Prefix operating system command");
    put_key(";", "Accept as many defaults as possible");
    // Issues the three keys collected so far; put_key itself only gathers lines.
    MSGUSE(0);
    put_key(",", "Accept one default");
    put_key("..", "Abort the command");
    put_key("$", "Abort input on command line");
    MSGUSE(0);
    tell(0, " ");
}

void HLPSTL(TextOut) {
    int ignored = 0;
    StatusListLaunch(ignored);
}

void HLPSUP(TextOut item) {
    if (TextIn(item) != "SUPPORT") return;
    std::array<Text<72>, 4> run;
    IDBLCK(program.name, program.version, program.release_date, 4, run, 72);
    MSGPUT(" ");
    MSGPUT("For support, contact your MIRTO representative. Please give these lines and, if");
    MSGPUT("you can, the journal of the run:");
    MSGPUT(" ");
    for (const Text<72>& line : run) MSGPUT(line);
    MSGPUT(" ");
    MSGUSE(0);
}

/// A value of the database file: from its option, or asked for.
struct DatabaseValue {
    TextIn what; ///< "Prefix", "Name", "Status"
    std::optional<std::string> option;
};

std::string question_label(TextIn label, TextIn what) {
    // A blank label gives "Database File Prefix", a label "Model" gives "Model Prefix".
    return (label.blank() ? "Database File" : label.str()) + " " + what.str();
}

} // namespace

bool help_menu_has_items() {
    return !command_language().help_items.empty();
}

void CMDINI(int max_tries, int max_int, int input_unit, int output_unit) {
    CommandLanguage& s = command_language();
    // Puts every field back to its initial value, the help items included, so the settings below
    // have to come after it.
    s = {};
    s.max_tries = max_tries;
    s.max_int = max_int;
    // Both units start out equal: lines come from the keyboard until CMFSTA points line_unit to a
    // command file.
    s.input_unit = s.line_unit = input_unit;
    s.output_unit = output_unit;
    SETDLG(input_unit);
    catch_interrupts();
    int status = 0;
    HLPADD("SUPPORT", HLPSUP, status);
    HLPADD("GENERAL-SYNTAX", HLPSYN, status);
    HLPADD("SPECIAL-KEYS", HLPKEY, status);
    HLPADD("STATUS-LIST", HLPSTL, status);
}

void HLPADD(TextIn name, TextRoutine routine, int& status) {
    std::vector<Text<60>>& items = command_language().help_items;
    // Looked at before the size, so a name that is already there gives status 1 even when the menu
    // is full.
    if (std::find(items.begin(), items.end(), Text<60>(name)) != items.end()) {
        status = 1;
        put_line({name, "command already exists in HELP menu"});
    } else if (items.size() >= max_help_items) {
        status = 2;
        put_line({"Too many commands in HELP menu. Max", std::to_string(max_help_items), "allowed"});
    } else {
        const std::string item = StrUpperDup(name.trimmed());
        // The item joins the menu only after its routine was registered, so that no item is
        // offered which cannot be run.
        CBREG(routine, callback_name(item), status);
        if (status == 0) {
            items.emplace_back(item);
            return;
        }
        // Replaces whatever the registry reported by the one value that callers are told to
        // expect.
        status = -1;
        put_line({"Cannot install command callback routine"});
    }
    put_line({"Cannot install", name, "in HELP menu"});
    MSGUSE(1);
}

void HLPMNU() {
    CommandLanguage& s = command_language();
    Text<20> version_text;
    int no_version_routine = 0;
    // The texts are thrown away. The call is made only so that CBSTAT can tell whether a version
    // routine exists, without which the status list cannot be started for this program.
    CBCTX6("VERSION_0", version_text, version_text, version_text, version_text, version_text, version_text);
    CBSTAT(1, no_version_routine);
    std::vector<Text<60>> offered;
    int default_item = 1;
    for (const Text<60>& item : s.help_items) {
        if (no_version_routine != 0 && item == "STATUS-LIST") continue;
        offered.push_back(item);
        // Counts within the offered items, not all installed ones, because a left-out STATUS-LIST
        // shifts those behind it. If the last item is not offered, the default stays 1.
        if (item == s.last_help_item) default_item = static_cast<int>(offered.size());
    }
    if (offered.empty()) return;
    int chosen = 0;
    NXTALT(chosen, default_item, "Help", offered, static_cast<int>(offered.size()));
    if (TRMNAT()) return;
    Text<60> item = offered[static_cast<std::size_t>(chosen - 1)];
    // Kept before the call, because the routine receives item as an output text and may change it.
    // The error message below uses this copy.
    s.last_help_item = item;
    CBCTXT(callback_name(item), item);
    int status = 0;
    CBSTAT(1, status);
    if (status == 0) return;
    put_line({"Cannot execute callback routine for HELP command:", s.last_help_item});
    MSGUSE(1);
}

// Works in two ways. If an option gave any of the three values, nothing is asked, and values
// without an option keep what the caller put in. Otherwise each value is asked for, and ending the
// command returns at once with the remaining ones unchanged.
void DBFASK(TextIn label, TextOut prefix, TextOut name, TextOut status, bool& given, int& error) {
    error = 0;
    const bool no_prompt = TextIn(status) == "NO-PROMPT";
    const auto option = [](std::string_view option_name) {
        int ignored = 0;
        return option_text(option_name, ignored);
    };
    const auto status_option = option("STATUS");
    const DatabaseValue values[] = {{"Prefix", option("PREFIX")}, {"Name", option("NAME")}};
    // NO-PROMPT makes this false even when options are present, so prefix and name are still
    // asked; their options are then already in the texts handed to NXTTXT.
    given = !no_prompt && (values[0].option || values[1].option || status_option);

    const TextOut targets[] = {prefix, name};
    for (std::size_t i = 0; i < 2; ++i) {
        // Tested before the option is copied, so a value that is left out keeps its mark even if
        // an option names it.
        if (TextIn(targets[i]) == "_NOT_ASK_") continue;
        if (values[i].option) targets[i] = *values[i].option;
        if (given) continue;
        int length = 0;
        NXTTXT(targets[i], length, targets[i], question_label(label, values[i].what));
        if (TRMNAT()) return;
    }

    if (no_prompt || TextIn(status) == "_NOT_ASK_") return;
    static const Text<3> words[] = {"OLD", "NEW"};
    // Anything but NEW counts as OLD. This is the default of the question, and also the answer
    // when options were given without a usable status.
    int chosen = TextIn(status) == "NEW" ? 2 : 1;
    if (given) {
        // An option that matches neither word, or both, gives no positive number and leaves the
        // caller's status in force.
        const int from_option = status_option ? ABBMAT(*status_option, words, 2) : 0;
        if (from_option > 0) chosen = from_option;
    } else {
        NXTALT(chosen, chosen, question_label(label, "Status"), words, 2);
        if (TRMNAT()) return;
    }
    status = words[chosen - 1];
}

void StatusListLaunch(int& status) {
    const std::string program_text = CbGetVersionText("VERSION_0", "PROGRAM").value_or("");
    std::string argument = "/program=" + program_text;
    if (!StrEqualNoCase(program_text, "MIRTO MANAGER")) {
        std::string version = CbGetVersionText("VERSION_0", "VERSION").value_or("");
        // Keeps the text up to the first blank. With no blank, find gives npos and the minimum
        // keeps the whole text. A leading V goes next, so "V1.9-00 TEST" becomes "1.9-00".
        version.resize(std::min(version.find(' '), version.size()));
        if (!version.empty() && version.front() == 'V') version.erase(0, 1);
        // Development and manager versions have no status list of their own.
        if (!version.empty() && version.front() != 'D' && version.front() != 'M') argument += "/version=" + version;
    }
    auto tool = FindProgram(true, "STATUS_MOTIF");
    // The second name is tried only when the first one finds nothing.
    if (!tool) tool = FindProgram(true, "status");
    status = tool ? 0 : 1;
    if (tool) RunProgram(program_text, *tool, argument, 0, 1);
}

} // namespace quav
