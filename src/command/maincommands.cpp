/*
 * Reads one main command. NXTCOM puts the command words into a table in capitals, settles what the
 * previous command left behind, reads an item with GETPAR and has choose_command turn it into a
 * 1-based entry. HELP is served inside the loop, so the caller gets an entry, 0 when nothing was
 * chosen, or -1 when the input ended. The steps share the CommandLanguage state, where going_on
 * tells later readers whether the command is still alive.
 */
#include "command/alternatives.h"
#include "command/help.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/reading.h"
#include "command/state.h"
#include "graphics/picwin/picwin.h"
#include "services/output/messages.h"
#include "services/text/helpers.h"

namespace quav {

namespace {

constexpr std::size_t max_commands = 50;

/// Lets the user say, at the end of a counted part of a command file, whether the file goes on.
void ask_where_to_go_on(TextIn prompt) {
    CommandLanguage& s = command_language();
    static const Text<30> answers[] = {"INTERACTIVE-INPUT", "DO-NEXT-FROM-FILE"};
    STALIN(">", " ", " ");
    QSTALT(s.input_unit, answers, 2, " ", 2, false, true);
    std::string picked;
    int answer = 0;
    PICCOM(s.input_unit, picked, answer);
    bool interactive = false;
    if (answer == 0) {
        ECHPRM(s.output_unit, ">");
        std::string line;
        bool at_end = false;
        int iostat = 0;
        GETLIN(s.input_unit, line, at_end, iostat);
        const TextIn given(line);
        const char first = given.at(FSTNBL(given));
        interactive =
            at_end || iostat != 0 || first == prompt.at(1) || line.find('$') != std::string::npos || line == "..";
    } else if (answer > 0) {
        // MATALT accepts abbreviations: INT gives 1 and means the keyboard, DO gives 2 and lets
        // the file go on.
        const std::string_view word = without_leading_blanks(TextIn(picked).trimmed());
        interactive =
            !word.empty() && (MATALT(word, answers, 2) == 1 || TextIn(word) == "$" || TextIn(word) == prompt.sub(1, 1));
    } else {
        interactive = true;
    }
    if (interactive) CMFEND();
}

/// Runs the HELP menu; neither HELP nor what is answered there reaches the journal.
void run_help() {
    CommandLanguage& s = command_language();
    const bool logging = s.logging;
    LOGOFF();
    s.new_line = false;
    s.default_on = true;
    if (!TRMNAT()) HLPMNU();
    // Runs before the saved flag returns; in the other order the HELP input could reach the
    // journal.
    LOGCOM();
    s.logging = logging;
}

/// The main commands in capitals, with HELP behind them when the menu has items.
struct CommandTable {
    std::vector<Text<60>> words;
    int help_entry = 0;

    CommandTable(TextsIn commands, int n) {
        for (int i = 0; i < count_of(commands, n) && words.size() < max_commands; ++i) {
            words.emplace_back(StrUpperDup(commands[static_cast<std::size_t>(i)].view()));
            if (words.back() == "HELP") help_entry = count();
        }
        // A HELP among the caller's own commands becomes the help entry even when the menu is
        // empty. A table that already has 50 words takes no further one, and help_entry then stays
        // 0.
        if (help_entry > 0 || words.size() >= max_commands || !help_menu_has_items()) return;
        words.emplace_back("HELP");
        help_entry = count();
    }
    int count() const { return static_cast<int>(words.size()); }
    const Text<60>& operator[](int entry) const { return words[static_cast<std::size_t>(entry - 1)]; }
    bool is_exit(int entry) const { return (*this)[entry].sub(1, 4) == "EXIT"; }
    /// 0 when there is none.
    int exit_entry() const {
        int entry = count();
        while (entry > 0 && !is_exit(entry)) --entry;
        return entry;
    }
};

/// The command that the item read last selects; 0 when it is none, which the user has been told.
int choose_command(const CommandTable& table, bool help) {
    const std::string word(ITEM().view());
    if (TextIn(word).blank()) {
        drop_item();
        return 0;
    }
    if (help) {
        leave_out_of_lesson();
        // The item still ends in its question mark, which is cut off: "DE?" lists DEFINE and
        // DELETE, and "?" alone lists the whole table.
        list_words(table.words, table.count(), std::string_view(word).substr(0, word.size() - 1), 5);
        NEWTRY(1);
        return 0;
    }
    int chosen = MATALT(word, table.words, table.count());
    // MATALT would take "EX" for EXIT, but leaving needs the whole word; "exit" in small letters
    // passes. The 0 leads on to the refusal below.
    if (chosen > 0 && table.is_exit(chosen) && !StrEqualNoCase(TextIn(word).trimmed(), "EXIT")) {
        tell(1, "EXIT command may not be abbreviated");
        chosen = 0;
    }
    if (chosen <= 0) {
        leave_out_of_lesson();
        MSGLIN(refused(word, chosen < 0 ? "NOT UNIQUE COMMAND" : "ILLEGAL COMMAND"));
        NEWTRY(1);
        return 0;
    }
    FULLOG(table[chosen]);
    return chosen;
}

} // namespace

void NXTCOM(int& icom, TextIn prompt, TextsIn commands, int n) {
    CommandLanguage& s = command_language();
    const CommandTable table(commands, n);
    icom = 0;
    while (true) {
        report_abort_request(); // pressed while the previous command worked
        // Has to look at the rest of the line before new_line is set below, because that drops it.
        tell_unused_input();
        s.errors_before = errors_told();
        if (s.commands_left == 0) {
            ask_where_to_go_on(prompt);
        } else if (s.commands_left > 0) {
            --s.commands_left;
        }
        STALIN("#", " ", " ");
        QSTALT(s.input_unit, table.words, table.count(), " ", -1, false, true);
        log_whole_command();
        s.going_on = true;
        s.ready = true;
        if (INTRAC() && FRCEXT(" ") && table.exit_entry() > 0) {
            icom = table.exit_entry();
            MSGLIN("     PROGRAM EXIT REQUESTED FROM COMMAND LINE");
            return;
        }

        s.new_line = true;
        s.main_prompt = true;
        bool help = false;
        GETPAR(prompt, help);
        s.main_prompt = false;
        s.new_line = false;
        s.default_on = true;
        if (s.going_on) {
            icom = choose_command(table, help);
            s.going_on = icom > 0;
        } else if (s.end_of_input) {
            icom = -1;
            s.going_on = true;
            MSGLIN("     * FORCED EXIT FROM PROGRAM");
        }
        // The test for 0 is needed because help_entry is also 0 in a table without HELP; an
        // aborted read would otherwise open the menu.
        if (icom != table.help_entry || icom == 0) return;
        icom = 0;
        run_help();
    }
}

} // namespace quav
