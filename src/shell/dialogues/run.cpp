#include "command/alternatives.h"
#include "command/journal.h"
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"

namespace quav {

void MCRUN() {
    static const Text<20> words[] = {"CODE-CHECK-ANALYSIS"};
    int chosen = 1;
    NXTALT(chosen, 1, "Run", words, 1);
    if (!TRMNAT()) APMAIN("QUAV+RUN+CODECHECK");
}

} // namespace quav
