/*
 * Selects resultcases, capacity models or the design code. Each of the three routines reads its
 * answers and ends in the same action, with SELTYP telling it what is selected. Answers are kept
 * in shared defaults and offered again, but a typed name leaves the word blank, so after a name
 * nothing is offered.
 */
#include "model/designcodes.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

#include <array>

namespace quav {

namespace {

struct Defaults {
    Word type = "RESULTCASE";
    Word cases = "ALL";
    std::array<int, 3> range = {1, 2, 1}; ///< first, last and step of a group
    Word case_on = "ON";
    Word models = "ALL";
    Word model_on = "ON";
    Word code = "HKV";
};
Defaults last;

/// What "SELMOD" says of an answer: the word, or that a name was given.
TextIn mode(const Word& word) {
    // An answer of LC1 leaves the word blank and gives SINGLE, while ALL gives ALL.
    return word.blank() ? "SINGLE" : TextIn(word);
}

/// Reads the first and last number of a group and the step between them.
bool ask_range(std::array<int, 3>& range) {
    // Read apart from the range, so that a refused step such as 0 never replaces the old one,
    // which is offered again.
    int step = 0;
    const auto ask_step = [&] {
        step = range[2];
        return ask(step, "Step in Numbering: ");
    };
    if (!ask(range[0], "First Resultcase Number: ") || !ask(range[1], "Last Resultcase Number: ") ||
        !ask_until(ask_step, [&step] { return step > 0 || refuse("The step must be above 0."); }))
        return false;
    range[2] = step;
    return true;
}

void select_resultcases() {
    Text<70> answer;
    if (!choose_or_name(last.cases, answer, "Enter (wildcard) resultcase name, or alternative: ",
                        {"ALL", "ALL-COMBINATIONS", "GROUP"}, "RES.NAME"))
        return;
    const bool in_group = last.cases == "GROUP";
    if (in_group && !ask_range(last.range)) return;
    if (!choose(last.case_on, "ON or OFF ", {"ON", "OFF"})) return;
    std::vector<Argument> arguments = {
        {"SELTYP", "RESULTCASE"}, {"SELMOD", mode(last.cases)}, {"ON-OFF", last.case_on}};
    // A name accompanies only SINGLE. For GROUP the three numbers go along instead, and the other
    // words need neither.
    if (last.cases.blank()) arguments.push_back({"NAME", answer});
    if (in_group) arguments.push_back({"GROUP", std::span<const int>(last.range)});
    run_action("QUAV+SLCT", arguments);
}

void select_code() {
    std::vector<Word> names;
    for (const DesignCode& code : design_codes()) {
        names.emplace_back(code.name);
        // A code with a variant adds two words to the list, the variant right after the code.
        if (code.variant != nullptr) names.emplace_back(code.variant);
    }
    if (!choose(last.code, "Enter API, HkV, NPD or HkV wo UCSHR05", names)) return;
    run_action("QUAV+SLCT", {{"SELTYP", "CODE"}, {"CODE", last.code}});
}

void select_capacity_models() {
    Text<70> answer;
    if (!choose_or_name(last.models, answer, "(Wildcard) <CM-name>, ASSEMBLY  or choose alternative: ",
                        {"ASSEMBLY", "ALL-GIRDERS", "ALL-STIFFENERS", "ALL-PLATES", "ALL"}, "BCM.NAME"))
        return;
    // Holds the typed name, or the chosen word. For ASSEMBLY it is replaced by the assembly's
    // name, which ask_new reads without offering the word.
    Text<70> name = answer;
    const bool of_assembly = last.models == "ASSEMBLY";
    if (of_assembly && !ask_new(name, "Enter <CMA-name> ")) return;
    if (!choose(last.model_on, "ON or OFF", {"ON", "OFF"})) return;
    std::vector<Argument> arguments = {
        {"SELTYP", "CAPACITY-MODEL"}, {"SELMOD", mode(last.models)}, {"ON-OFF", last.model_on}};
    // ASSEMBLY sends its word as SELMOD and the name beside it; a directly typed name goes with
    // SINGLE.
    if (of_assembly || last.models.blank()) arguments.push_back({"NAME", name});
    run_action("QUAV+SLCT", arguments);
}

const Branch<void()> types[] = {
    {"RESULTCASE", select_resultcases}, {"CAPACITY-MODEL", select_capacity_models}, {"CODE", select_code}};

} // namespace

void MCSLCT() {
    follow_branch(last.type, "Select", types);
}

} // namespace quav
