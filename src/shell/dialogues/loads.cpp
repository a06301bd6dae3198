/*
 * Asks how loads on capacity models are to be defined. The automatic way only names an action, for
 * one assembly or for all. The manual way reads the present loads, lets the user edit them and
 * writes them back, with the parameter store carrying the values between the steps.
 */
#include "capacity/loads/editor.h"

#include "command/journal.h"
#include "model/modelload.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

#include <array>
#include <vector>

namespace quav {

namespace {

struct Defaults {
    Word models = "CURRENT";
    Text<8> assembly;
    Text<8> resultcase;
};
Defaults last;

void create_automatically() {
    Word which = "ALL";
    if (!choose(which, "Enter ASSEMBLY, or ALL", {"ASSEMBLY", "ALL"})) return;
    if (which == "ALL") return run_action("QUAV+CREA+CML", {{"METHOD", "ALL"}});
    if (ask(last.assembly, "Enter name of Capacity Model Assembly"))
        run_action("QUAV+CREA+CML", {{"METHOD", "SINGLE"}, {"CMANAM", last.assembly}});
}

void type_loads(TextIn mode) {
    Text<16> model;
    // The word and the name are kept apart: last.models remembers the choice, while model is what
    // the actions receive.
    if (!choose_or_name(last.models, model, "Capacity Model; (WILDCARD) name  or alternative: ", {"CURRENT", "ALL"},
                        "BCM.NAME"))
        return;
    if (!ask(last.resultcase, "Enter Resultcase name")) return;

    const Argument of_model{"BCMNAM", model};
    const Argument of_case{"RESNAM", last.resultcase};
    run_action("QUAV+READ+CML", {{"RMODE", mode}, of_model, of_case});
    int kind = 0;
    if (!take_answer("CMLCPX", kind)) return; // the action has said why
    std::vector<Text<8>> names(load_component_count);
    // Cut to the number of components received. The value and difference lists below take their
    // size from it, so that entry i means the same component in each.
    names.resize(static_cast<std::size_t>(take_answers("CMLCMP", names)));
    std::array<std::vector<float>, 3> values;
    values.fill(std::vector<float>(names.size()));
    take_answers("CMLSVA", values[0]);
    take_answers("CMLRVA", values[1]);
    take_answers("CMLIVA", values[2]);
    std::vector<int> differs(names.size());
    take_answers("CMLDIF", differs);
    const auto [factors, terms] = EDTCML(mode, kind, names, {values[0], values[1], values[2]}, differs);
    // Ending the command in the editor drops all changes, since nothing has been written yet.
    if (TRMNAT()) return;
    // Model and case are the same arguments as in the read, so the loads go back to where they
    // came from. Terms and factors are passed separately, three lists of each.
    run_action("QUAV+WRITE+CML", {{"WMODE", mode},
                                  of_model,
                                  of_case,
                                  {"CMLCPX", kind},
                                  {"CMLCMP", names},
                                  {"CMLSVA", terms[0]},
                                  {"CMLRVA", terms[1]},
                                  {"CMLIVA", terms[2]},
                                  {"CMLSFA", factors[0]},
                                  {"CMLRFA", factors[1]},
                                  {"CMLIFA", factors[2]}});
}

} // namespace

void ASKCML(TextIn mode) {
    Word method = "AUTOMATIC";
    if (!choose(method, "MANUAL or AUTOMATIC definition of CM load", {"MANUAL", "AUTOMATIC"})) return;
    if (method == "AUTOMATIC") {
        create_automatically();
    } else {
        type_loads(mode);
    }
}

} // namespace quav
