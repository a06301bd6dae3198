/*
 * Asks the user how results are to be sorted and passes the answer on as one action. DEFSRT lets
 * the user pick a row of the options table; that row's routine asks its own question and fills a
 * Setting, which goes out in full with the name of the option. The answers kept in "last" are
 * offered again the next time.
 */
#include "command/alternatives.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

#include <vector>

namespace quav {

namespace {

constexpr std::size_t most_parameters = 250;

struct Defaults {
    Word option = "MAX-ENTRIES";
    Text<20> parameter = "UCMAX";
    Word order = "INCREASING";
    Word cases = "ALL-RESULTS";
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
    // Blank after the question means that a number was typed instead of the word. Typing 50 gives
    // "VALUE" with 50, while UNLIMITED leaves both numbers at 0.
    Word word = "UNLIMITED";
    if (integer) {
        ALTINT();
    } else {
        ALTREA();
    }
    if (!choose(word, prompt, {"UNLIMITED"})) return false;
    setting.word = word.blank() ? "VALUE" : "UNLIMITED";
    if (word.blank() && integer) setting.integer = ALTGTI();
    if (word.blank() && !integer) setting.real = ALTGTR();
    return true;
}

/// Reads one of the parameters that the current code's checks compute.
bool ask_parameter(Setting& setting) {
    // The action must run first: it leaves the names under "PARNAM", where take_answers fetches
    // them.
    run_action("MIRT+DEF", {{"DEFOPT", "SORTING"}, {"DEFGET", "GET"}});
    std::vector<Text<20>> names(most_parameters);
    // Cut to the number of names received, so that no blank choices are offered.
    names.resize(static_cast<std::size_t>(take_answers("PARNAM", names)));
    if (names.empty()) return refuse("The current design code has no results that can be sorted.");
    int choice = MATALT(last.parameter, names, static_cast<int>(names.size()));
    if (!choose(choice, "Enter name of SORTING parameter", names)) return false;
    // The choice counts from 1, the vector from 0.
    setting.word = last.parameter = names[static_cast<std::size_t>(choice - 1)];
    return true;
}

bool ask_word(Word& word, TextIn prompt, const std::vector<Word>& words, Setting& setting) {
    if (!choose(word, prompt, words)) return false;
    setting.word = word;
    return true;
}

const Branch<bool(Setting&)> options[] = {
    {"MAX-ENTRIES",
     [](Setting& s) { return ask_limit(true, "Enter maximum number of entries in result print-table", s); }},
    {"MAX-VALUE", [](Setting& s) { return ask_limit(false, "Enter maximum value of SORTING parameter", s); }},
    {"MIN-VALUE", [](Setting& s) { return ask_limit(false, "Enter minimum value of SORTING parameter", s); }},
    {"PARAMETER", ask_parameter},
    {"ORDER",
     [](Setting& s) {
         // Passing the field of "last" itself makes the answer the next default.
         return ask_word(last.order, "Enter SORTING order", {"INCREASING", "DECREASING"}, s);
     }},
    {"WORST-RES", [](Setting& s) {
         return ask_word(last.cases, "Enter RESULTCASE option", {"ALL-RESULTS", "WORST-RES"}, s);
     }}};

} // namespace

void DEFSRT() {
    const auto* option = choose_row(last.option, "Enter SORTING option", options);
    Setting setting;
    if (option == nullptr || !option->routine(setting)) return;
    // All three values are sent whatever the option; those that its routine did not set are still
    // 0.
    run_action("MIRT+DEF", {{"DEFOPT", "SORTING"},
                            {"DEFGET", "DEFINE"},
                            {"SRTOP", last.option},
                            {"CVASRT", setting.word},
                            {"IVASRT", setting.integer},
                            {"RVASRT", setting.real}});
}

} // namespace quav
