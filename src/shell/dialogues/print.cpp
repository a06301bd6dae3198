/*
 * Asks which report to print and names its action. MCPRNT follows a row of the reports table,
 * whose routine asks for the remaining details. Most of these questions accept a word such as ALL
 * or a name, and what goes to the action is the answer, not the word. Some choices are remembered
 * in shared defaults, while others start afresh at each call.
 */
#include "command/alternatives.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

namespace quav {

namespace {

struct Defaults {
    Word report = "RESULTCASE";
    Word models = "ALL";
    // Kept apart from models, so that choosing ALL for the plain report does not change the
    // default for loads.
    Word models_with_loads = "CURRENT";
    Word cases = "CURRENT"; ///< also those of the loads
    Word level = "SUMMARY";
    Word selection_type = "RESULTCASE";
};
Defaults last;

const std::vector<Word> all_or_current = {"ALL", "CURRENT"};
constexpr const char* which_models = "Enter <CM-name>(wildcard), or choose alternative ";

/// Prints all objects of a kind, or those that the user names.
void print_all_or_named(TextIn action, TextIn key, TextIn prompt, const char* names) {
    // Local, so ALL is the default each time, whatever was named before.
    Word word = "ALL";
    Text<80> answer;
    if (choose_or_name(word, answer, prompt, {"ALL"}, names)) run_action(action, {{key, answer}});
}

/// Prints what a word says.
void print_chosen(TextIn action, TextIn key, Word& word, TextIn prompt, const std::vector<Word>& words) {
    // The caller owns the word: a member of last is remembered, a local one is not.
    if (choose(word, prompt, words)) run_action(action, {{key, word}});
}

void print_models() {
    Text<80> answer;
    if (choose_or_name(last.models, answer, which_models, all_or_current, "BCM.NAME"))
        run_action("QUAV+PRNT+CM", {{"CMNAM", answer}});
}

void print_scopes() {
    // ELEMENT is the only choice, but the word is still read before the scope name.
    Word type = "ELEMENT";
    if (choose(type, "Type of scope ", {"ELEMENT"}))
        print_all_or_named("QUAV+PRNT+SCOPE", "GRPNAM", "Enter <SCOPE name> or ALL ", "GRP.NAME");
}

void print_nomenclature() {
    Word type = "CAPACITY-MODEL";
    print_chosen("QUAV+PRNT+NOM", "NOMALT", type, "Enter type of nomenclature ",
                 {"CAPACITY-MODEL", "CODE-CHECK-RESULTS"});
}

void print_loads() {
    Text<80> model;
    Text<80> resultcase;
    // The case is asked for only after the model is answered, and the action needs both.
    if (choose_or_name(last.models_with_loads, model, which_models, all_or_current, "BCM.NAME") &&
        choose_or_name(last.cases, resultcase, "Enter Result name (wildcard) or choose alternative ", all_or_current,
                       "RES.NAME"))
        run_action("QUAV+PRNT+CML", {{"BCMNAM", model}, {"RESNAM", resultcase}});
}

void print_resultcases() {
    // A copy is used because a typed name leaves the word blank, and a blank must not replace the
    // remembered CURRENT or ALL.
    Word word = last.cases;
    Text<80> answer;
    if (!choose_or_name(word, answer, "Enter <resultcase name> , CURRENT or ALL ", all_or_current, "RES.NAME")) return;
    // This also changes the default case for the load report.
    if (!word.blank()) last.cases = word;
    run_action("QUAV+PRNT+RESUL", {{"RESNAM", answer}});
}

void print_superelements() {
    Word word = "ALL";
    int type = 0;
    int index = 0;
    // Allows a type number in place of ALL. Typing 3 2 leaves the word blank, gives type 3 and
    // then index 2; the action receives SINGLE.
    ALTINT();
    if (!choose(word, "Enter [<Type> <Index>] or ALL ", {"ALL"})) return;
    if (word.blank()) {
        type = ALTGTI();
        // Without an index there is no superelement to print, so an ended command stops here.
        if (!ask_new(index, "Enter <Index> ")) return;
    }
    // For ALL, type and index are passed as 0.
    run_action("QUAV+PRNT+SUPER", {{"SUPER", word.blank() ? "SINGLE" : "ALL"}, {"STYPE", type}, {"SINDX", index}});
}

// Each row pairs the word that the user chooses with a routine without arguments. Short reports
// are written in place, and those with more questions have a function above.
const Branch<void()> reports[] = {
    {"ASSEMBLY-OF-CAPACITY-MODELS",
     [] { print_all_or_named("QUAV+PRNT+CMA", "CMANAM", "Enter <CMA-name> or ALL ", "CMA.NAME"); }},
    {"CAPACITY-MODEL", print_models},
    {"CODE-CHECK-RESULTS",
     [] {
         print_chosen("QUAV+PRNT+CCR", "CCRMOD", last.level, "Specify level of results printout ",
                      {"SUMMARY", "BRIEF", "INTERMEDIATE", "MEDIUM", "FULL"});
     }},
    {"DEFINITION", [] { run_action("QUAV+PRNT+DEF"); }},
    {"SCOPE", print_scopes},
    {"LOAD-ON-CAPACITY-MODEL", print_loads},
    {"MATERIAL",
     [] { print_all_or_named("QUAV+PRNT+MAT", "MATNAM", "Enter <material name>(wildcard) or ALL ", "MAT.NAME"); }},
    {"NOMENCLATURE", print_nomenclature},
    {"RESULTCASE", print_resultcases},
    {"SECTION",
     [] { print_all_or_named("QUAV+PRNT+SECT", "SCTNAM", "Enter <section name>(wildcard) or ALL ", "SEC.NAME"); }},
    {"SELECTION",
     [] {
         print_chosen("QUAV+PRNT+SLCT", "SLCTYP", last.selection_type, "Enter type of selection ",
                      {"RESULTCASE", "CAPACITY-MODEL", "CODE"});
     }},
    {"SUPERELEMENT", print_superelements}};

} // namespace

void MCPRNT() {
    // The chosen word is kept in last.report and offered at the next PRINT; the first time it is
    // RESULTCASE.
    follow_branch(last.report, "Print ", reports);
}

} // namespace quav
