#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/questions.h"

namespace quav {

void MCRUN() {
    static const Text<20> words[] = {"CODE-CHECK-ANALYSIS"};
    int choice = 1;
    if (choose(choice, "Run", words)) run_action("QUAV+RUN+CODECHECK");
}

} // namespace quav
