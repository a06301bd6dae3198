/*
 * Leads CHANGE to the routine of the chosen subject. The results file and the material are asked
 * for here and handed to an action; the other subjects have dialogues of their own.
 */
#include "command/journal.h"
#include "services/system/files.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

namespace quav {

namespace {

void change_results_file() {
    FileName prefix;
    FileName name = "DFLOFF";
    ASKFIL("New VQN-file", prefix, name);
    // ASKFIL returns nothing that is used, so TRMNAT must be asked before the names are passed on.
    if (!TRMNAT()) run_action("MIRT+CHNG+VQN", {{"VQNPRE", prefix}, {"VQNNAM", name}});
}

void change_material() {
    Text<8> name;
    if (ask_material(name, "Give name of material to change")) run_action("QUAV+CHNG+MAT", {{"NAME", name}});
}

const Branch<void()> subjects[] = {{"CAPACITY-MODEL", change_model},
                                   {"LOAD-ON-CAPACITY-MODEL", [] { ASKCML("CHANGE"); }},
                                   {"RESULTCASE", change_resultcase},
                                   {"VQN-DIRECT-ACCESS", change_results_file},
                                   {"MATERIAL-DATA", change_material}};

} // namespace

void MCCHNG() {
    // Kept between calls as the subject offered next.
    static Word last = "CAPACITY-MODEL";
    follow_branch(last, "Change ", subjects);
}

} // namespace quav
