#include "shell/mainprogram.h"

#include "command/alternatives.h"
#include "command/help.h"
#include "command/journal.h"
#include "database/directories.h"
#include "display/hardcopy.h"
#include "display/window.h"
#include "graphics/picwin/buttons.h"
#include "graphics/picwin/picwin.h"
#include "platform/filenames.h"
#include "platform/interrupts.h"
#include "reports/printer/printer.h"
#include "services/output/messages.h"
#include "services/run/journals.h"
#include "services/system/files.h"
#include "services/system/options.h"
#include "services/text/helpers.h"
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"
#include "shell/initialisation.h"

#include <filesystem>
#include <string>

namespace quav {

namespace {

constexpr int input_unit = 5;
constexpr int output_unit = 6;
constexpr int most_journal_tries = 3;
const TextIn journal_suffix = ".JNL";
constexpr int all_commands = 99999;

enum Command {
    change = 1,
    create,
    define,
    delete_,
    display,
    label,
    plot,
    print,
    read,
    run,
    scope,
    select,
    set,
    view,
    from_file,
    exit_
};
const Text<40> commands[] = {"CHANGE", "CREATE", "DEFINE", "DELETE", "DISPLAY", "LABEL", "PLOT", "PRINT",
                             "READ",   "RUN",    "SCOPE",  "SELECT", "SET",     "VIEW",  "#",    "EXIT"};

struct MainProgram {
    // Negative while the file is not open.
    int journal_unit = -80;
    int command_unit = -81;
    FileName prefix;
    FileName name = "QUAVERTON";
    Text<6> status = "OLD";
};

/// A run that read its own journal would repeat itself without end. True when the start must fail.
bool reads_own_journal(const MainProgram& p) {
    const std::string journal = file_name(p.prefix, p.name, journal_suffix);
    const auto is_journal = [path = real_name(journal)](const std::string& file) {
        std::error_code missing;
        return std::filesystem::equivalent(real_name(file), path, missing);
    };
    const auto named = start_file(journal_suffix);
    // A new journal takes the place of the old one, which can then still be read from a pipe.
    const bool piped = p.status != "NEW" && is_journal("/dev/stdin");
    if (!piped && !(named && is_journal(named->name))) return false;
    MSGPUT("COMMAND INPUT FILE NOT FOUND:");
    MSGAPP(1, piped ? journal : named->name);
    MSGPUT("This run writes its own journal there.");
    MSGUSE(2);
    return true;
}

void open_journal(MainProgram& p, TextIn name, TextIn version, TextIn release_date) {
    Text<6> database = p.status;
    for (int tries = 1; tries <= most_journal_tries; ++tries) {
        const int unit = std::abs(p.journal_unit);
        int iostat = 0;
        JNLOPN(unit, p.prefix, p.name, journal_suffix, database == "OLD" ? "APPEND" : TextIn(database), iostat);
        if (iostat == 0) {
            p.journal_unit = unit;
            LOGCOM();
            JNLSET(unit);
            MSGPUT("$$$ journal file opened.");
            MSGFTX(database);
            MSGUSE(0);
            JNLHDR(unit, name, version, release_date, iostat);
            return;
        }
        MSGPUT("ERROR opening $$$ journal file.");
        MSGFTX(database);
        MSGOPR(iostat);
        MSGPUT("File name : ");
        MSGAPP(1, file_name(p.prefix, p.name, journal_suffix));
        if (tries == most_journal_tries) MSGPUT("WARNING: COMMANDS WILL NOT BE LOGGED");
        MSGUSE(2);
        database = database == "OLD" ? "NEW" : "OLD";
    }
}

/// Lines come first from the file that the options name, else from the start-up file of the current folder.
void open_command_input(const MainProgram& p) {
    LOGOFF();
    const int unit = std::abs(p.command_unit);
    if (start_file(journal_suffix)) return CMFOPN(unit, journal_suffix);
    int iostat = 0;
    // Somebody else may have left it there.
    const bool trusted = false;
    if (open_command_file(unit, " ", "QUAVERTON_STARTUP", " ", trusted, iostat) == CommandFile::opened)
        CMFSTA(unit, all_commands);
}

void read_results_file(MainProgram& p) {
    static const Text<80> kinds[] = {"VQN-DIRECT-ACCESS"};
    int choice = 1;
    if (!choose(choice, "READ ", kinds)) return;
    FileName name = "R1";
    ASKFIL("VQN-file", p.prefix, name);
    if (!TRMNAT()) run_action("MIRT+OPEN+VQN", {{"VQNPRE", p.prefix}, {"VQNNAM", name}});
}

void read_commands_from_file(const MainProgram& p) {
    LOGOFF();
    if (p.command_unit < 0) return tell(2, "No command input file open");
    static const Text<80> words[] = {"ALL"};
    int choice = 1;
    ALTINT();
    if (!choose(choice, "Number of MAIN commands", words)) return;
    LOGCOM();
    LOGON();
    CMFSTA(p.command_unit, choice == 1 ? all_commands : ALTGTI());
}

/// A command that works on the model of a results file.
void run_on_results(void (*dialogue)()) {
    if (results_file_there()) return dialogue();
    LOGOFF();
}

/// Carries out a command; the journal holds it unless logging is off at the end.
void run_command(MainProgram& p, int command) {
    bool ignored = false;
    switch (command) {
    case change:
        return MCCHNG();
    case create:
        return MCCREA();
    case define:
        return MCDEFI();
    case delete_:
        return MCDELE();
    case display:
        return MCDISP();
    case label:
        LOGOFF();
        return run_on_results(MCLABL);
    case plot:
        LOGOFF();
        APMAIN("QUAV+PLOT");
        return PGSWAP("SWAP-TO-GRAPH", ignored);
    case print:
        return MCPRNT();
    case read:
        return read_results_file(p);
    case run:
        return MCRUN();
    case scope:
        return run_on_results(MCSCOP);
    case select:
        return MCSLCT();
    case set:
        return MCSET(p.command_unit);
    case view:
        LOGOFF();
        return MCVIEW();
    case from_file:
        return read_commands_from_file(p);
    }
}

void read_commands(MainProgram& p) {
    while (true) {
        LOGON();
        bool ignored = false;
        PGSWAP("SWAP-TO-PICT", ignored);
        int command = 0;
        NXTCOM(command, "#", commands, exit_);
        if (command == -1) return;
        if (TRMNAT()) continue;
        if (command == exit_) return;
        run_command(p, command);
        TRMNAT();
        // Whatever happens next, the work done so far is on file, and the journal tells how to do it again.
        const Uninterrupted saving;
        int status = 0;
        DSSAVE(status);
        log_whole_command();
    }
}

void open_picture_window() {
    int ignored = 0;
    const auto interface = option_text("INTERFACE", ignored);
    bool opened = false;
    if (interface && StrEqualNoCase(*interface, "PICK")) PGSWAP("SET-PICT", opened);
}

void close_journal(int unit) {
    LOGOFF();
    LOGCOM();
    LOGCLS();
    int flag = -1;
    JNLCLS(unit, flag);
}

} // namespace

int QVMAIN(TextIn name, TextIn version, TextIn release_date) {
    MainProgram p;
    CMDINI(3, 999999, input_unit, output_unit);
    MESSAG(output_unit, 5, 2);
    MSGLOG(1, -1);

    PANPAR(name, version);
    BTNVEW();
    LRNBUT();
    BTNDSP();

    bool given = false;
    int error = 0;
    DBFASK(" ", p.prefix, p.name, p.status, given, error);
    if (TRMNAT()) return 1;
    if (reads_own_journal(p)) return 1;

    const std::string database = p.name.str() + ".MOD";
    run_action("QUAV+INIT", {{"PPPREF", p.prefix}, {"PPNAME", database}, {"PPSTAT", p.status}});
    APMAIN("QUAV+DISP+OFF");
    open_picture_window();
    open_journal(p, name, version, release_date);
    open_command_input(p);
    LOGCOM();

    read_commands(p);

    APMAIN("QUAV+EXIT");
    if (p.journal_unit > 0) close_journal(p.journal_unit);
    return database_not_saved() || plot_failed() || print_file_lost() || (FRCEXT(" ") && command_file_failed()) ? 1 : 0;
}

} // namespace quav
