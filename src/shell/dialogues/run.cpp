/*
 * Runs the code-check action after a question whose single word is offered.
 */
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

namespace quav {

void MCRUN() {
    Word analysis = "CODE-CHECK-ANALYSIS";
    if (choose(analysis, "Run", {"CODE-CHECK-ANALYSIS"})) run_action("QUAV+RUN+CODECHECK");
}

} // namespace quav
