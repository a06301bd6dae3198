/*
 * Leads the creation of an assembly through its phases: PH1 receives the name, PH2 the place, PH3
 * each kind of member and at last the closing step. A phase is carried out as soon as its
 * questions are answered, and its outcome decides whether the next questions are asked. Once PH1
 * has succeeded, a failed step or an ended command leads to the delete action for the same name.
 */
#include "shell/dialogues/assembly.h"

#include "command/journal.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/questions.h"

namespace quav {

namespace {

/// Whether a step of the creation was carried out; if not, the user knows why.
bool done(TextIn action, const std::vector<Argument>& arguments) {
    run_action(action, arguments);
    int status = 0;
    // The value of IASTAT is not looked at: that there is one to take already means failure.
    return !take_answer("IASTAT", status);
}

bool ask_members(NewAssembly& assembly) {
    struct Kind {
        const char* word;
        bool (*ask_members)(NewAssembly&);
        const char* too_early;
    };
    static constexpr Kind kinds[] = {{"GIRDERS", ASKP3G, ""},
                                     {"STIFFENERS", ASKP3S, "Please enter GIRDER first."},
                                     {"PLATES", ASKP3P, "Please enter STIFFENERS before PLATES"},
                                     {"MATERIALS", ASKP3M, "Please enter PLATES before MATERIALS"}};
    for (const Kind& next : kinds) {
        const Kind* kind = nullptr;
        const auto ask = [&] {
            LOGCOM();
            // Set anew for each attempt, so that a refused kind is not offered again.
            Word word = next.word;
            return (kind = choose_row(word, "Specify type of property to be defined ", kinds)) != nullptr;
        };
        const auto is_next = [&] {
            // Rows are compared by their place in the table. With STIFFENERS next, GIRDERS lies
            // before it and counts as already specified, while PLATES lies after it and is refused
            // with its own text.
            return kind == &next || refuse(kind < &next ? "Already specified, cannot override" : kind->too_early);
        };
        if (!ask_until(ask, is_next) || !next.ask_members(assembly)) return false;
    }
    return true;
}

} // namespace

void create_assembly() {
    NewAssembly assembly;
    if (!ask_new_name(assembly.name, "Enter Capacity Model Assembly name ")) return;
    LOGCOM();
    const Argument name{"CMANAM", assembly.name};
    if (!done("QUAV+CREA+CMA+PH1", {name, {"CMAREF", "NONE"}})) return;
    AssemblyPlace place;
    const bool complete = ASKP2L(place) &&
                          done("QUAV+CREA+CMA+PH2", {name,
                                                     {"CMALOC", place.method},
                                                     {"P2CN", std::span<const int>(place.nodes)},
                                                     {"P2CXYZ", std::span<const float>(place.corners)},
                                                     {"P2LXY", std::span<const float>(place.lengths)}}) &&
                          ask_members(assembly) && done("QUAV+CREA+CMA+PH3", {name, {"CMAPRP", "CREBCM"}});
    // A field without its place or a member must not be left: the next CREATE would find it, no report shows it.
    if (!complete) run_action("QUAV+DEL+CMA", {{"DELMOD", "SINGLE"}, name});
}

} // namespace quav
