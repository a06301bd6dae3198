#include "model/designcodes.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

#include <array>

namespace quav {

namespace {

enum { group = 3 };
const Text<20> case_choices[] = {"ALL", "ALL-COMBINATIONS", "GROUP"};
enum { assembly = 1 };
const Text<20> model_choices[] = {"ASSEMBLY", "ALL-GIRDERS", "ALL-STIFFENERS", "ALL-PLATES", "ALL"};
const Text<20> on_off[] = {"ON", "OFF"};

struct Defaults {
    int type = 1;
    int case_choice = 1;
    std::array<int, 3> range = {1, 2, 1}; ///< first, last and step of a group
    int case_on = 1;
    int model_choice = 5;
    int model_on = 1;
    int code = 2;
};
Defaults last;

/// What "SELMOD" says of an answer: the word, or that a name was given.
TextIn mode(int choice, TextIn answer) {
    return choice == 0 ? "SINGLE" : answer;
}

/// Reads the first and last number of a group and the step between them.
bool ask_range(std::array<int, 3>& range) {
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
    if (!choose_or_name(last.case_choice, answer, "Enter (wildcard) resultcase name, or alternative: ", case_choices,
                        "RES.NAME"))
        return;
    const bool in_group = last.case_choice == group;
    if (in_group && !ask_range(last.range)) return;
    if (!choose(last.case_on, "ON or OFF ", on_off)) return;
    std::vector<Argument> arguments = {
        {"SELTYP", "RESULTCASE"}, {"SELMOD", mode(last.case_choice, answer)}, {"ON-OFF", on_off[last.case_on - 1]}};
    if (last.case_choice == 0) arguments.push_back({"NAME", answer});
    if (in_group) arguments.push_back({"GROUP", std::span<const int>(last.range)});
    run_action("QUAV+SLCT", arguments);
}

void select_code() {
    std::vector<Text<20>> names;
    for (const DesignCode& code : design_codes()) {
        names.emplace_back(code.name);
        if (code.variant != nullptr) names.emplace_back(code.variant);
    }
    if (!choose(last.code, "Enter API, HkV, NPD or HkV wo UCSHR05", names)) return;
    run_action("QUAV+SLCT", {{"SELTYP", "CODE"}, {"CODE", names[static_cast<std::size_t>(last.code - 1)]}});
}

void select_capacity_models() {
    Text<70> answer;
    if (!choose_or_name(last.model_choice, answer,
                        "(Wildcard) <CM-name>, ASSEMBLY  or choose alternative: ", model_choices, "BCM.NAME"))
        return;
    Text<70> name = answer;
    if (last.model_choice == assembly && !ask_new(name, "Enter <CMA-name> ")) return;
    if (!choose(last.model_on, "ON or OFF", on_off)) return;
    std::vector<Argument> arguments = {{"SELTYP", "CAPACITY-MODEL"},
                                       {"SELMOD", mode(last.model_choice, answer)},
                                       {"ON-OFF", on_off[last.model_on - 1]}};
    if (last.model_choice <= assembly) arguments.push_back({"NAME", name});
    run_action("QUAV+SLCT", arguments);
}

const Branch<void()> types[] = {
    {"RESULTCASE", select_resultcases}, {"CAPACITY-MODEL", select_capacity_models}, {"CODE", select_code}};

} // namespace

void MCSLCT() {
    follow_branch(last.type, "Select", types);
}

} // namespace quav
