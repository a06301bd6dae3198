/*
 * Asks what to display or label and names the actions that do it. MCDISP finds a row of the
 * pictures table and calls its routine, which asks its own questions before it switches the
 * display on. Answers are kept in one shared set of defaults, so a model or resultcase named for
 * one picture is offered again. Loads and code check results are read through an action first,
 * because the later questions depend on what it gives.
 */
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

#include <algorithm>

namespace quav {

namespace {

// The most parameter names that are fetched for the code check question.
constexpr std::size_t most_parameters = 250;

struct Defaults {
    Word picture = "MESH";
    Word component = "NORMAL";
    // A position in the list of parameters, counted from 1, not a name.
    int parameter = 1;
    float phase_angle = 0;
    Text<16> model;
    Text<8> resultcase;
};
Defaults last;

void display_mesh() {
    APMAIN("QUAV+DISP+ON");
    APMAIN("QUAV+HIDD+OFF");
    APMAIN("QUAV+DISP+MESH");
}

void display_models() {
    APMAIN("QUAV+DISP+ON");
    APMAIN("QUAV+HIDD+OFF");
    run_action("QUAV+DISP+CMA", {{"BCMNAM", "ALL"}});
}

void display_loads() {
    if (!ask(last.model, "Enter Basic Capacity Model name") || !ask(last.resultcase, "Enter Resultcase name") ||
        !choose(last.component, "Display NORMAL or SHEAR load", {"NORMAL", "SHEAR"}))
        return;
    const Argument of_model{"BCMNAM", last.model};
    const Argument of_case{"RESNAM", last.resultcase};
    run_action("QUAV+READ+CML", {{"RMODE", "READ"}, of_model, of_case});
    int is_complex = 0;
    // The angle is asked for only when this is not 0; otherwise the last one is passed on unasked.
    if (!take_answer("CMLCPX", is_complex)) return; // the action has said why
    if (is_complex != 0 && !ask(last.phase_angle, "The load is complex, enter phase angle")) return;
    APMAIN("QUAV+DISP+ON");
    run_action("QUAV+DISP+CML",
               {of_model, of_case, {"CMLCMP", last.component == "NORMAL" ? 1 : 2}, {"CMLANG", last.phase_angle}});
}

void display_check_results() {
    if (!ask(last.resultcase, "Enter Resultcase name  or ALL")) return;
    run_action("MIRT+DEF", {{"DEFOPT", "SORTING"}, {"DEFGET", "GET"}});
    // The list is made at full size to receive the names, then cut to the number that arrived.
    std::vector<Text<10>> parameters(most_parameters);
    parameters.resize(static_cast<std::size_t>(take_answers("PARNAM", parameters)));
    if (parameters.empty()) return;
    // The list may be shorter than last time: position 4 with three names becomes 3, so the
    // default stays within it.
    last.parameter = std::min(last.parameter, static_cast<int>(parameters.size()));
    if (!choose(last.parameter, "Select Code Check parameter", parameters)) return;
    APMAIN("QUAV+DISP+ON");
    run_action("QUAV+DISP+CCR",
               {{"RESNAM", last.resultcase}, {"PARNAM", parameters[static_cast<std::size_t>(last.parameter - 1)]}});
}

const Branch<void()> pictures[] = {{"MESH", display_mesh},
                                   {"CAPACITY-MODELS", display_models},
                                   {"LOAD-ON-CAPACITY-MODEL", display_loads},
                                   {"CODE-CHECK-RESULT", display_check_results},
                                   {"OFF", [] { APMAIN("QUAV+DISP+OFF"); }}};

} // namespace

void MCDISP() {
    const Branch<void()>* picture = nullptr;
    // The check runs after each choice. MESH without a results file brings the question back,
    // while an ended command leaves picture null and calls nothing.
    if (ask_until([&] { return (picture = choose_row(last.picture, "Display", pictures)) != nullptr; },
                  [] { return last.picture != "MESH" || results_file_there(); }))
        picture->routine();
}

void MCLABL() {
    Word label = "ELEMENT-NUMBER";
    Word state = "ON";
    if (choose(label, "Label ", {"ELEMENT-NUMBER", "ELEMENT-TYPE", "NODE-NUMBER"}) &&
        choose(state, "ON or OFF", {"ON", "OFF"}))
        run_action("QUAV+LABL", {{"LBLTYP", label}, {"LBLFLG", state}});
}

} // namespace quav
