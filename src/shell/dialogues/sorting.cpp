#include "command/alternatives.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

#include <vector>

namespace quav {

namespace {

enum Option { max_entries = 1, max_value, min_value, parameter, order, worst_resultcase };
const Text<20> options[] = {"MAX-ENTRIES", "MAX-VALUE", "MIN-VALUE", "PARAMETER", "ORDER", "WORST-RES"};
const Text<20> orders[] = {"INCREASING", "DECREASING"};
const Text<20> cases[] = {"ALL-RESULTS", "WORST-RES"};
constexpr std::size_t most_parameters = 250;

struct Defaults {
    int option = max_entries;
    Text<20> parameter = "UCMAX";
    int order = 1;
    int cases = 1;
};
Defaults last;

/// A setting's value: a word, or the word "VALUE" and a number.
struct Setting {
    Text<20> word;
    int integer = 0;
    float real = 0;
};

/// Reads a limit, or that there is none.
bool ask_limit(bool integer, TextIn prompt, Setting& setting) {
    static const Text<20> unlimited[] = {"UNLIMITED"};
    int choice = 1;
    if (integer) {
        ALTINT();
    } else {
        ALTREA();
    }
    if (!choose(choice, prompt, unlimited)) return false;
    setting.word = choice == 1 ? "UNLIMITED" : "VALUE";
    if (choice == 0 && integer) setting.integer = ALTGTI();
    if (choice == 0 && !integer) setting.real = ALTGTR();
    return true;
}

/// Reads one of the parameters that the current code's checks compute.
bool ask_parameter(Text<20>& name) {
    run_action("MIRT+DEF", {{"DEFOPT", "SORTING"}, {"DEFGET", "GET"}});
    std::vector<Text<20>> names(most_parameters);
    names.resize(static_cast<std::size_t>(take_answers("PARNAM", names)));
    if (names.empty()) return refuse("The current design code has no results that can be sorted.");
    int choice = MATALT(last.parameter, names, static_cast<int>(names.size()));
    if (!choose(choice, "Enter name of SORTING parameter", names)) return false;
    name = last.parameter = names[static_cast<std::size_t>(choice - 1)];
    return true;
}

bool ask_word(int& choice, TextIn prompt, TextsIn words, Text<20>& word) {
    if (!choose(choice, prompt, words)) return false;
    word = words[static_cast<std::size_t>(choice - 1)];
    return true;
}

bool ask_setting(Setting& setting) {
    switch (last.option) {
    case max_entries:
        return ask_limit(true, "Enter maximum number of entries in result print-table", setting);
    case max_value:
        return ask_limit(false, "Enter maximum value of SORTING parameter", setting);
    case min_value:
        return ask_limit(false, "Enter minimum value of SORTING parameter", setting);
    case parameter:
        return ask_parameter(setting.word);
    case order:
        return ask_word(last.order, "Enter SORTING order", orders, setting.word);
    case worst_resultcase:
        return ask_word(last.cases, "Enter RESULTCASE option", cases, setting.word);
    }
    return false;
}

} // namespace

void DEFSRT() {
    if (!choose(last.option, "Enter SORTING option", options)) return;
    Setting setting;
    if (!ask_setting(setting)) return;
    run_action("MIRT+DEF", {{"DEFOPT", "SORTING"},
                            {"DEFGET", "DEFINE"},
                            {"SRTOP", options[last.option - 1]},
                            {"CVASRT", setting.word},
                            {"IVASRT", setting.integer},
                            {"RVASRT", setting.real}});
}

} // namespace quav
