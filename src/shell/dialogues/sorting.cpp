#include "command/alternatives.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

#include <vector>

namespace quav {

namespace {

const Text<20> orders[] = {"INCREASING", "DECREASING"};
const Text<20> cases[] = {"ALL-RESULTS", "WORST-RES"};
constexpr std::size_t most_parameters = 250;

struct Defaults {
    int option = 1;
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
bool ask_parameter(Setting& setting) {
    run_action("MIRT+DEF", {{"DEFOPT", "SORTING"}, {"DEFGET", "GET"}});
    std::vector<Text<20>> names(most_parameters);
    names.resize(static_cast<std::size_t>(take_answers("PARNAM", names)));
    if (names.empty()) return refuse("The current design code has no results that can be sorted.");
    int choice = MATALT(last.parameter, names, static_cast<int>(names.size()));
    if (!choose(choice, "Enter name of SORTING parameter", names)) return false;
    setting.word = last.parameter = names[static_cast<std::size_t>(choice - 1)];
    return true;
}

bool ask_word(int& choice, TextIn prompt, TextsIn words, Setting& setting) {
    if (!choose(choice, prompt, words)) return false;
    setting.word = words[static_cast<std::size_t>(choice - 1)];
    return true;
}

const Branch<bool(Setting&)> options[] = {
    {"MAX-ENTRIES",
     [](Setting& s) { return ask_limit(true, "Enter maximum number of entries in result print-table", s); }},
    {"MAX-VALUE", [](Setting& s) { return ask_limit(false, "Enter maximum value of SORTING parameter", s); }},
    {"MIN-VALUE", [](Setting& s) { return ask_limit(false, "Enter minimum value of SORTING parameter", s); }},
    {"PARAMETER", ask_parameter},
    {"ORDER", [](Setting& s) { return ask_word(last.order, "Enter SORTING order", orders, s); }},
    {"WORST-RES", [](Setting& s) { return ask_word(last.cases, "Enter RESULTCASE option", cases, s); }}};

} // namespace

void DEFSRT() {
    const auto ask_setting = choose_branch(last.option, "Enter SORTING option", options);
    Setting setting;
    if (ask_setting == nullptr || !ask_setting(setting)) return;
    run_action("MIRT+DEF", {{"DEFOPT", "SORTING"},
                            {"DEFGET", "DEFINE"},
                            {"SRTOP", options[last.option - 1].word},
                            {"CVASRT", setting.word},
                            {"IVASRT", setting.integer},
                            {"RVASRT", setting.real}});
}

} // namespace quav
