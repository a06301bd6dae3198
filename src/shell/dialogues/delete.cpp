#include "command/input.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

namespace quav {

namespace {

/// Reads a name or ALL; an answer that is cut to the length of a name.
bool ask_all_or_name(TextOut answer, bool& everything, TextIn prompt, const char* names) {
    Word word = "ALL";
    if (!choose_or_name(word, answer, prompt, {"ALL"}, names)) return false;
    everything = word == "ALL" && (ITEM().blank() || ITEM() == "ALL");
    if (word.blank() || everything) return true;
    // What is cut short may be a wrong name, and everything is a lot to lose.
    answer = ITEM();
    FULLOG(ITEM());
    return true;
}

} // namespace

void MCDELE() {
    // Nothing is remembered: what was deleted last time is no good offer.
    Word subject = "ASSEMBLY-OF-CAPACITY-MODELS";
    bool everything = false;
    Text<16> model;
    Text<8> name;
    if (!choose(subject, "Delete", {"ASSEMBLY-OF-CAPACITY-MODELS", "CODE-CHECK-RESULTS"})) return;
    if (subject == "ASSEMBLY-OF-CAPACITY-MODELS") {
        if (!ask_all_or_name(name, everything, "Enter Capacity Model Assembly name, or ALL", "CMA.NAME")) return;
        run_action("QUAV+DEL+CMA",
                   {{"DELMOD", everything ? "ALL" : "SINGLE"}, {"CMANAM", everything ? TextIn(" ") : TextIn(name)}});
    } else if (ask_all_or_name(model, everything, "Enter Basic Capacity Model name, or ALL", "BCM.NAME") &&
               ask_all_or_name(name, everything, "Enter Resultcase name, or ALL", "RES.NAME")) {
        run_action("QUAV+DEL+CCR", {{"BCMNAM", model}, {"RESNAM", name}});
    }
}

} // namespace quav
