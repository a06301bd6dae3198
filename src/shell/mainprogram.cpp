#include "shell/mainprogram.h"

#include "command/alternatives.h"
#include "command/help.h"
#include "command/journal.h"
#include "database/directories.h"
#include "display/hardcopy.h"
#include "display/window.h"
#include "graphics/drivers/drivers.h"
#include "graphics/kernel/graphics.h"
#include "graphics/picwin/buttons.h"
#include "graphics/picwin/picwin.h"
#include "platform/filenames.h"
#include "platform/interrupts.h"
#include "reports/printer/printer.h"
#include "services/output/messages.h"
#include "services/run/journals.h"
#include "services/system/files.h"
#include "services/system/options.h"
#include "services/system/units.h"
#include "services/text/helpers.h"
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"
#include "shell/initialisation.h"

#include <filesystem>
#include <fstream>
#include <limits>
#include <string>

namespace quav {

namespace {

constexpr int input_unit = 5;
constexpr int output_unit = 6;
constexpr int graphics_error_unit = 67;
const TextIn database_suffix = ".MOD";
const TextIn journal_suffix = ".JNL";
constexpr int all_commands = 99999;

struct MainProgram {
    // Negative while the file is not open.
    int journal_unit = -80;
    int command_unit = -81;
    FileName prefix;
    FileName name = "QUAVERTON";
    Text<6> status = "OLD";
};

/// The journal is spelled as its database is on the disk: of another spelling it may be somebody else's.
std::string journal_file(const MainProgram& p) {
    const std::string database = real_name(file_name(p.prefix, p.name, database_suffix));
    const std::string base = database.substr(0, database.size() - static_cast<std::size_t>(database_suffix.length()));
    std::error_code ignored;
    const std::string small = base + ".jnl";
    return !std::filesystem::exists(base + ".JNL", ignored) && std::filesystem::exists(small, ignored) ? small
                                                                                                       : base + ".JNL";
}

/// A run that read its own journal would repeat itself without end. True when the start must fail.
bool reads_own_journal(const MainProgram& p) {
    const std::string journal = journal_file(p);
    const auto is_journal = [&](const std::string& file) {
        std::error_code missing;
        return std::filesystem::equivalent(real_name(file), journal, missing);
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

/// Whether a journal makes an assembly and deletes one behind it: nothing else can bring that back.
bool holds_deleted_assembly(const std::string& file) {
    std::error_code ignored;
    if (!std::filesystem::is_regular_file(file, ignored)) return false; // a device may never end
    std::ifstream journal(file);
    bool made = false;
    std::string before;
    for (std::string word; journal >> word;) {
        if (word.starts_with('%')) { // a comment, also between the words of a command
            journal.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
            continue;
        }
        if (word.starts_with("ASSEMBLY-OF-CAPACITY-MODELS")) {
            if (made && before.starts_with("DELETE")) return true;
            made = made || before.starts_with("CREATE");
        }
        before = word;
    }
    return false;
}

/// Puts an empty journal in the place of the former one, which becomes ".bak" as its database does, else ".old". That
/// of a replaced database goes with it, unless the run reads it, or it alone holds work. An I/O status.
int begin_journal(const std::string& file) {
    std::error_code ignored;
    int status = 0;
    if (former_database() == FormerFile::replaced && !std::filesystem::equivalent("/dev/stdin", file, ignored) &&
        !holds_deleted_assembly(file))
        std::filesystem::remove(file, ignored);
    else if (std::filesystem::exists(file, ignored)) // else another spelling would do
        status = set_aside(file, former_database() == FormerFile::set_aside ? ".bak" : ".old");
    if (status == 0) std::ofstream(file, std::ios::app); // opening it tells whether there is one
    return status;
}

void open_journal(MainProgram& p, TextIn name, TextIn version, TextIn release_date) {
    const std::string file = journal_file(p);
    std::error_code ignored;
    // Whatever else keeps an old journal from being continued: it is the work of many days, and stays.
    const bool begins = p.status == "NEW" || !std::filesystem::exists(file, ignored);
    const int unit = std::abs(p.journal_unit);
    int iostat = begins ? begin_journal(file) : 0;
    if (iostat == 0) JNLOPN(unit, " ", file, " ", "APPEND", iostat);
    if (iostat == 0) {
        p.journal_unit = unit;
        LOGCOM();
        JNLSET(unit);
        MSGPUT("$$$ journal file opened.");
        MSGFTX(begins ? "NEW" : "OLD");
        MSGUSE(0);
        JNLHDR(unit, name, version, release_date, iostat);
        if (iostat != 0) give_up_journal(iostat);
        return;
    }
    MSGPUT("ERROR opening $$$ journal file.");
    MSGFTX(begins ? "NEW" : "OLD");
    MSGOPR(iostat);
    MSGPUT("File name : ");
    MSGAPP(1, file);
    MSGPUT("WARNING: COMMANDS WILL NOT BE LOGGED");
    MSGUSE(2);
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
    Word kind = "VQN-DIRECT-ACCESS";
    if (!choose(kind, "READ ", {"VQN-DIRECT-ACCESS"})) return;
    FileName name = "R1";
    ASKFIL("VQN-file", p.prefix, name);
    if (!TRMNAT()) run_action("MIRT+OPEN+VQN", {{"VQNPRE", p.prefix}, {"VQNNAM", name}});
}

void read_commands_from_file(MainProgram& p) {
    if (p.command_unit < 0) return tell(2, "No command input file open");
    Word word = "ALL";
    ALTINT();
    if (!choose(word, "Number of MAIN commands", {"ALL"})) return;
    LOGCOM(); // the journal takes the commands of the file in place of this one
    LOGON();
    CMFSTA(p.command_unit, word == "ALL" ? all_commands : ALTGTI());
}

/// A command that works on the model of a results file.
void run_on_results(void (*dialogue)()) {
    if (results_file_there()) return dialogue();
    LOGOFF();
}

void plot_picture(MainProgram&) {
    APMAIN("QUAV+PLOT");
    bool ignored = false;
    PGSWAP("SWAP-TO-GRAPH", ignored);
}

const struct {
    const char* word;
    void (*run)(MainProgram&); ///< null ends the run
    bool in_journal = true;
} commands[] = {
    {"CHANGE", [](MainProgram&) { MCCHNG(); }},
    {"CREATE", [](MainProgram&) { MCCREA(); }},
    {"DEFINE", [](MainProgram&) { MCDEFI(); }},
    {"DELETE", [](MainProgram&) { MCDELE(); }},
    {"DISPLAY", [](MainProgram&) { MCDISP(); }},
    {"LABEL", [](MainProgram&) { run_on_results(MCLABL); }, false},
    {"PLOT", plot_picture, false},
    {"PRINT", [](MainProgram&) { MCPRNT(); }},
    {"READ", read_results_file},
    {"RUN", [](MainProgram&) { MCRUN(); }},
    {"SCOPE", [](MainProgram&) { run_on_results(MCSCOP); }},
    {"SELECT", [](MainProgram&) { MCSLCT(); }},
    {"SET", [](MainProgram& p) { MCSET(p.command_unit); }},
    {"VIEW", [](MainProgram&) { MCVIEW(); }, false},
    {"#", read_commands_from_file, false},
    {"EXIT", nullptr},
};

void read_commands(MainProgram& p) {
    const std::vector<Word> words = words_of(commands);
    while (true) {
        LOGON();
        bool ignored = false;
        PGSWAP("SWAP-TO-PICT", ignored);
        int command = 0;
        NXTCOM(command, "#", words, static_cast<int>(words.size()));
        if (command == -1) return;
        if (TRMNAT()) continue;
        const auto& [word, run, in_journal] = commands[command - 1];
        if (run == nullptr) return;
        if (!in_journal) LOGOFF();
        run(p);
        TRMNAT();
        // Whatever happens next, the work done so far is on file, and the journal tells how to do it again.
        const Uninterrupted saving;
        int status = 0;
        DSSAVE(status, log_whole_command);
        log_whole_command(); // when nothing was saved
    }
}

/// Makes ready what pictures and the window for them need.
void set_up_pictures(TextIn name, TextIn version) {
    constexpr int ascii = 1;
    constexpr int roman = 1;
    enter_drivers();
    PANPAR(name, version);
    SETFNU(0, graphics_error_unit);
    CLANG(ascii);
    CFONT(roman);
    BTNVEW();
    LRNBUT();
    BTNDSP();
    CLICTL(1);
}

void open_picture_window() {
    int ignored = 0;
    const auto interface = option_text("INTERFACE", ignored);
    bool opened = false;
    if (interface && StrEqualNoCase(*interface, "PICK")) PGSWAP("SET-PICT", opened);
}

/// False when the journal does not hold all commands of the run.
bool close_journal(const MainProgram& p) {
    if (p.journal_unit < 0) return false;
    LOGOFF();
    LOGCOM();
    LOGCLS();
    const bool told = write_failure(p.journal_unit) != 0;
    if (told) write_line(p.journal_unit, " % COMMANDS ARE MISSING HERE: THEY COULD NOT BE WRITTEN.");
    int flag = -1;
    JNLCLS(p.journal_unit, flag);
    if (flag != 0 && !told) give_up_journal(flag);
    return flag == 0;
}

} // namespace

int QVMAIN(TextIn name, TextIn version, TextIn release_date) {
    MainProgram p;
    CMDINI(3, std::numeric_limits<int>::max(), input_unit, output_unit);
    MESSAG(output_unit, 5, 2);
    MSGLOG(1, -1);

    set_up_pictures(name, version);

    bool given = false;
    int error = 0;
    DBFASK(" ", p.prefix, p.name, p.status, given, error);
    if (TRMNAT()) return 1;
    if (reads_own_journal(p)) return 1;

    open_picture_window();
    const std::string database = p.name.str() + database_suffix.str();
    run_action("QUAV+INIT", {{"PPPREF", p.prefix}, {"PPNAME", database}, {"PPSTAT", p.status}});
    APMAIN("QUAV+DISP+OFF");
    open_journal(p, name, version, release_date);
    open_command_input(p);
    LOGCOM();

    const int errors_before = errors_told();
    read_commands(p);
    const bool file_failed = command_file_failed() || errors_told() > errors_before;

    APMAIN("QUAV+EXIT");
    const bool journal_complete = close_journal(p);
    return database_closing_failed() || !journal_complete || plot_failed() || print_file_lost() ||
                   (FRCEXT(" ") && file_failed)
               ? 1
               : 0;
}

} // namespace quav
