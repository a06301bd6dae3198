#include "shell/dialogues/assembly.h"

#include "command/input.h"
#include "command/journal.h"
#include "femodel/resultsfile.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

namespace quav {

namespace {

/// Whether a step of the creation was carried out; if not, the user knows why.
bool done(TextIn action, const std::vector<Argument>& arguments) {
    run_action(action, arguments);
    int status = -1;
    take_answer("IASTAT", status);
    return status == 0;
}

bool ask_members(Assembly& assembly) {
    static const Text<40> kinds[] = {"GIRDERS", "STIFFENERS", "PLATES", "MATERIALS"};
    constexpr const char* too_early[] = {"", "Please enter GIRDER first.", "Please enter STIFFENERS before PLATES",
                                         "Please enter PLATES before MATERIALS"};
    for (int next = 1; next <= 4;) {
        LOGCOM();
        int kind = next;
        if (!choose(kind, "Specify type of property to be defined ", kinds)) return false;
        if (kind < next) {
            refuse_answer("Already specified, cannot override");
            continue;
        }
        if (kind > next) {
            refuse_answer(too_early[kind - 1]);
            continue;
        }
        const bool defined = kind == 1   ? ASKP3G(assembly)
                             : kind == 2 ? ASKP3S(assembly)
                             : kind == 3 ? ASKP3P(assembly)
                                         : ASKP3M(assembly);
        if (!defined) return false;
        ++next;
    }
    return true;
}

} // namespace

void create_assembly() {
    Assembly assembly;
    if (!ask_new_name(assembly.name, "Enter Capacity Model Assembly name ")) return;
    LOGCOM();
    const Argument name{"CMANAM", assembly.name};
    if (!done("QUAV+CREA+CMA+PH1", {name, {"CMAREF", "NONE"}})) return;
    AssemblyPlace place;
    if (!ASKP2L(place)) return;
    const bool complete = done("QUAV+CREA+CMA+PH2", {name,
                                                     {"CMALOC", place.method},
                                                     {"P2CN", std::span<const int>(place.nodes)},
                                                     {"P2CXYZ", std::span<const float>(place.corners)},
                                                     {"P2LXY", std::span<const float>(place.lengths)}}) &&
                          ask_members(assembly) && done("QUAV+CREA+CMA+PH3", {name, {"CMAPRP", "CREBCM"}});
    // A field without all its members must not be left for the check.
    if (!complete) run_action("QUAV+DEL+CMA", {{"DELMOD", "SINGLE"}, name});
}

bool results_file_for_answer() {
    bool available = false;
    VALVQN("INQUIRE", available);
    if (available) return true;
    NOVQN();
    NEWTRY(1);
    return false;
}

} // namespace quav
