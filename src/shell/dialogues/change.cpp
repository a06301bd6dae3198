#include "command/journal.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

namespace quav {

namespace {

enum Subject { capacity_model = 1, load, resultcase, results_file, material };
const Text<30> subjects[] = {"CAPACITY-MODEL", "LOAD-ON-CAPACITY-MODEL", "RESULTCASE", "VQN-DIRECT-ACCESS",
                             "MATERIAL-DATA"};

void change_results_file() {
    Text<80> prefix;
    Text<80> name = "DFLOFF";
    ASKFIL("New VQN-file", prefix, name);
    if (!TRMNAT()) run_action("MIRT+CHNG+VQN", {{"VQNPRE", prefix}, {"VQNNAM", name}});
}

} // namespace

void MCCHNG() {
    static int last = capacity_model;
    if (!choose(last, "Change ", subjects)) return;
    Text<80> name;
    switch (last) {
    case capacity_model:
        return change_model();
    case load:
        return ASKCML("CHANGE");
    case resultcase:
        return change_resultcase();
    case results_file:
        return change_results_file();
    case material:
        if (ask_material(name, "Give name of material to change"))
            run_action("QUAV+CHNG+MAT", {{"NAME", Text<8>(name)}}); // cut as when it was created
        return;
    }
}

} // namespace quav
