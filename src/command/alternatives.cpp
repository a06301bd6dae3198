#include "command/alternatives.h"

#include "command/help.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/reading.h"
#include "command/state.h"
#include "command/values.h"
#include "graphics/picwin/picwin.h"
#include "services/output/fatal.h"
#include "services/output/messages.h"
#include "services/system/units.h"
#include "services/text/helpers.h"

#include <algorithm>

namespace quav {

namespace {

constexpr std::size_t max_commands = 50;

enum class Match { none, weak, strong, exact };

/// Compares a word with an alternative part by part; the parts stand between hyphens.
Match match(TextIn word, TextIn alternative) {
    const TextIn w = word.trimmed();
    const TextIn a = alternative.trimmed();
    bool shortened = false;
    int i = 1;
    int j = 1;
    while (true) {
        if (UPCHAR(w.at(i)) == UPCHAR(a.at(j))) {
            if (i >= w.length() || j >= a.length()) break;
            ++i;
            ++j;
        } else if (w.at(i) == '-') {
            while (a.at(j) != '-' && a.at(j) != ' ') ++j;
            if (a.at(j) != '-') return Match::none;
            shortened = true;
            ++i;
            ++j;
        } else {
            return Match::none;
        }
    }
    if (a.length() == w.length() && !shortened) return Match::exact;
    return a.length() < w.length() ? Match::weak : Match::strong;
}

/// The number of alternatives that a list really has.
int count_of(TextsIn alternatives, int n) {
    return std::clamp(n, 0, static_cast<int>(alternatives.size()));
}

/// Lists the alternatives that begin as the user typed; false when there is none.
bool list(TextsIn alternatives, int n, std::string_view beginning, int indent) {
    bool any = false;
    for (int i = 0; i < n; ++i) {
        const TextIn alternative = alternatives[static_cast<std::size_t>(i)];
        if (!beginning.empty() && !ABBCHK(beginning, alternative)) continue;
        MSGLIN(std::string(static_cast<std::size_t>(indent), ' ') + alternative.str());
        any = true;
    }
    return any;
}

/// Lets the user say, at the end of a counted part of a command file, whether the file goes on.
void ask_where_to_go_on(TextIn prompt) {
    CommandLanguage& s = command_language();
    static const Text<30> answers[] = {"INTERACTIVE-INPUT", "DO-NEXT-FROM-FILE"};
    STALIN(">", " ", " ");
    QSTALT(s.input_unit, answers, 2, " ", 2, false, true);
    Text<512> picked;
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
        const std::string_view line = picked.trimmed();
        const std::string_view word = line.substr(std::min(line.find_first_not_of(' '), line.size()));
        interactive = MATALT(word, answers, 2) == 1 || TextIn(word) == "$" || TextIn(word) == prompt.sub(1, 1);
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
        list(table.words, table.count(), std::string_view(word).substr(0, word.size() - 1), 5);
        NEWTRY(1);
        return 0;
    }
    int chosen = MATALT(word, table.words, table.count());
    if (chosen > 0 && table.is_exit(chosen) && !StrEqualNoCase(TextIn(word).trimmed(), "EXIT")) {
        MSGPUT("EXIT command may not be abbreviated");
        MSGUSE(1);
        chosen = 0;
    }
    if (chosen <= 0) {
        NEWTRY(1);
        MSGLIN(refused(word, chosen < 0 ? "NOT UNIQUE COMMAND" : "ILLEGAL COMMAND"));
        return 0;
    }
    FULLOG(table[chosen]);
    return chosen;
}

} // namespace

int MATALT(TextIn word, TextsIn alternatives, int n) {
    int candidates = 0;
    int strong = 0;
    int last = 0;
    int last_strong = 0;
    for (int i = 1; i <= count_of(alternatives, n); ++i) {
        const Match m = match(word, alternatives[static_cast<std::size_t>(i - 1)]);
        if (m == Match::exact) return i;
        if (m == Match::none) continue;
        ++candidates;
        last = i;
        if (m == Match::strong) {
            ++strong;
            last_strong = i;
        }
    }
    if (candidates == 1) return last;
    return strong == 1 ? last_strong : -candidates;
}

bool ABBCHK(TextIn word, TextIn alternative) {
    return match(word, alternative) != Match::none;
}

void PRMTXT(TextOut out, int& length, TextIn prompt, TextIn default_text, bool default_on) {
    const std::string text = prompt_text(prompt.view(), default_text.view(), default_on);
    out = text;
    length = std::min(static_cast<int>(text.size()), out.length());
}

void NXTCOM(int& icom, TextIn prompt, TextsIn commands, int n) {
    CommandLanguage& s = command_language();
    const CommandTable table(commands, n);
    icom = 0;
    while (true) {
        report_abort_request(); // pressed while the previous command worked
        tell_unused_input();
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
        if (icom != table.help_entry || icom == 0) return;
        icom = 0;
        run_help();
    }
}

void ALTINT() {
    TypedAnswer& typed = command_language().typed;
    typed.integer_allowed = true;
    typed.real_allowed = false;
}

void ALTREA() {
    TypedAnswer& typed = command_language().typed;
    typed.real_allowed = true;
    typed.integer_allowed = false;
}

void ALTTXT() {
    TypedAnswer& typed = command_language().typed;
    typed.text_allowed = true;
    typed.integer_allowed = false;
    typed.real_allowed = false;
}

int ALTGTI() {
    return command_language().typed.integer;
}

float ALTGTR() {
    return command_language().typed.real;
}

void ALTGTT(TextOut text, int& n) {
    TypedAnswer& typed = command_language().typed;
    text = typed.text;
    n = typed.text_length;
}

void ALTDFR(float value) {
    command_language().typed.real = value;
}

void NXTNDF() {
    command_language().default_on = false;
}

void NXTSDF() {
    command_language().default_on = true;
}

void NXTALT(int& ialt, int idef, TextIn prompt, TextsIn alternatives, int n) {
    CommandLanguage& s = command_language();
    const int count = count_of(alternatives, n);
    const int default_index = std::clamp(idef, 0, count);
    TypedAnswer& typed = s.typed;
    const bool value_allowed = typed.integer_allowed || typed.real_allowed || typed.text_allowed;
    std::string last_value;
    if (typed.integer_allowed) {
        last_value = std::to_string(typed.integer);
    } else if (typed.real_allowed) {
        Text<24> shown;
        REASHW(shown, typed.real);
        last_value = shown.str();
    } else if (typed.text_allowed) {
        last_value = typed.text;
    }

    std::string default_text = "?";
    if (s.default_on && default_index > 0) {
        default_text = alternatives[static_cast<std::size_t>(default_index - 1)].str();
    } else if (s.default_on) {
        if (!value_allowed) {
            MSGPUT("NUMERIC DEFAULT ILLEGAL");
            MSGSYS("NXTALT");
        }
        default_text = last_value;
    }
    STALIN(prompt, "?", accepted_text());
    QSTALT(s.input_unit, alternatives, count, last_value, s.default_on ? default_index : -1, value_allowed, true);

    Question question;
    question.prompt = prompt_text(prompt.view(), default_text, s.default_on);
    int answer = 0;
    if (s.default_on) {
        question.take_default = [&] {
            answer = default_index;
            if (default_index > 0) {
                FULLOG(default_text);
            } else if (typed.real_allowed) {
                log_full(journal_real(typed.real));
            } else {
                log_default(last_value);
            }
        };
    }
    question.explain = [&](const std::optional<std::string>& help) {
        MSGLIN("   GIVE");
        if (value_allowed) {
            MSGLIN(typed.integer_allowed ? "       <INTEGER>" : typed.real_allowed ? "       <REAL>" : "       <TEXT>");
        }
        if (!help || !list(alternatives, count, *help, 7)) MSGLIN("       <ALTERNATIVE>");
    };
    question.take = [&](const std::string& item) -> std::vector<std::string> {
        const int chosen = MATALT(item, alternatives, count);
        if (chosen > 0) {
            answer = chosen;
            FULLOG(alternatives[static_cast<std::size_t>(chosen - 1)]);
            return {};
        }
        answer = 0;
        std::vector<std::string> refusal = {
            refused(item, chosen < 0 ? "NOT UNIQUE ALTERNATIVE" : "ILLEGAL ALTERNATIVE")};
        const std::string below(item.size() + 7, ' ');
        int status = 0;
        if (typed.integer_allowed) {
            const int value = TXTIVL(item, status);
            if (status == 0) {
                typed.integer = value;
                typed.text_length = -1;
                return {};
            }
            refusal.push_back(below + (status == -1   ? "OR TOO LARGE <INTEGER>"
                                       : status == -2 ? "OR <REAL>, NOT <INTEGER>"
                                                      : "OR ILLEGAL <INTEGER>"));
        } else if (typed.real_allowed) {
            const float value = TXTRVL(item, status);
            if (status == 0) {
                typed.real = value;
                typed.text_length = -1;
                log_full(journal_real(value));
                return {};
            }
            refusal.push_back(below + "OR ILLEGAL <REAL>");
        }
        if (!typed.text_allowed) return refusal;
        typed.text = item;
        typed.text_length = static_cast<int>(item.size());
        return {};
    };
    const bool answered = ask(question);
    typed.integer_allowed = typed.real_allowed = typed.text_allowed = false;
    if (answered) ialt = answer;
}

} // namespace quav
