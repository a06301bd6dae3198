#include "command/alternatives.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

namespace quav {

namespace {

const Text<40> all[] = {"ALL"};
const Text<40> all_or_current[] = {"ALL", "CURRENT"};
const Text<40> levels[] = {"SUMMARY", "BRIEF", "INTERMEDIATE", "MEDIUM", "FULL"};
const Text<40> scope_types[] = {"ELEMENT"};
const Text<40> nomenclature_types[] = {"CAPACITY-MODEL", "CODE-CHECK-RESULTS"};
const Text<40> selection_types[] = {"RESULTCASE", "CAPACITY-MODEL", "CODE"};

struct Defaults {
    int report = 9; ///< resultcases
    int models = 1;
    int models_with_loads = 2;
    int cases = 2; ///< also those of the loads
    int level = 1;
    int selection_type = 1;
};
Defaults last;

constexpr const char* which_models = "Enter <CM-name>(wildcard), or choose alternative ";

/// Prints all objects of a kind, or those that the user names.
void print_all_or_named(TextIn action, TextIn key, TextIn prompt, const char* names) {
    int choice = 1;
    Text<80> answer;
    if (choose_or_name(choice, answer, prompt, all, names)) run_action(action, {{key, answer}});
}

/// Prints what a word says.
void print_chosen(TextIn action, TextIn key, int& choice, TextIn prompt, TextsIn words) {
    if (choose(choice, prompt, words)) run_action(action, {{key, words[static_cast<std::size_t>(choice - 1)]}});
}

void print_models() {
    Text<80> answer;
    if (choose_or_name(last.models, answer, which_models, all_or_current, "BCM.NAME"))
        run_action("QUAV+PRNT+CM", {{"CMNAM", answer}});
}

void print_scopes() {
    int type = 1;
    if (choose(type, "Type of scope ", scope_types))
        print_all_or_named("QUAV+PRNT+SCOPE", "GRPNAM", "Enter <SCOPE name> or ALL ", "GRP.NAME");
}

void print_nomenclature() {
    int type = 1;
    print_chosen("QUAV+PRNT+NOM", "NOMALT", type, "Enter type of nomenclature ", nomenclature_types);
}

void print_loads() {
    Text<80> model;
    Text<80> resultcase;
    if (choose_or_name(last.models_with_loads, model, which_models, all_or_current, "BCM.NAME") &&
        choose_or_name(last.cases, resultcase, "Enter Result name (wildcard) or choose alternative ", all_or_current,
                       "RES.NAME"))
        run_action("QUAV+PRNT+CML", {{"BCMNAM", model}, {"RESNAM", resultcase}});
}

void print_resultcases() {
    int choice = last.cases;
    Text<80> answer;
    if (!choose_or_name(choice, answer, "Enter <resultcase name> , CURRENT or ALL ", all_or_current, "RES.NAME"))
        return;
    if (choice > 0) last.cases = choice;
    run_action("QUAV+PRNT+RESUL", {{"RESNAM", answer}});
}

void print_superelements() {
    int choice = 1;
    int type = 0;
    int index = 0;
    ALTINT();
    if (!choose(choice, "Enter [<Type> <Index>] or ALL ", all)) return;
    if (choice == 0) {
        type = ALTGTI();
        if (!ask_new(index, "Enter <Index> ")) return;
    }
    run_action("QUAV+PRNT+SUPER", {{"SUPER", choice == 0 ? "SINGLE" : "ALL"}, {"STYPE", type}, {"SINDX", index}});
}

const Branch<void()> reports[] = {
    {"ASSEMBLY-OF-CAPACITY-MODELS",
     [] { print_all_or_named("QUAV+PRNT+CMA", "CMANAM", "Enter <CMA-name> or ALL ", "CMA.NAME"); }},
    {"CAPACITY-MODEL", print_models},
    {"CODE-CHECK-RESULTS",
     [] { print_chosen("QUAV+PRNT+CCR", "CCRMOD", last.level, "Specify level of results printout ", levels); }},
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
         print_chosen("QUAV+PRNT+SLCT", "SLCTYP", last.selection_type, "Enter type of selection ", selection_types);
     }},
    {"SUPERELEMENT", print_superelements}};

} // namespace

void MCPRNT() {
    follow_branch(last.report, "Print ", reports);
}

} // namespace quav
