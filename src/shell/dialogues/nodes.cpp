#include "shell/dialogues/nodes.h"

#include "command/alternatives.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/values.h"
#include "femodel/resultsfile.h"
#include "services/output/messages.h"
#include "services/store/parameters.h"
#include "services/text/numbers.h"
#include "shell/actions.h"

#include <algorithm>
#include <string>

namespace quav {

namespace {

/// Reads an integer; false when the command was ended.
bool ask(int& value, TextIn prompt, bool default_on) {
    if (!default_on) NXTNDF();
    NXTINT(value, value, prompt);
    return !TRMNAT();
}

void pick_nodes(int n, std::span<int> IHREF, std::span<int> ITYPE, std::span<int> INDEX, std::span<int> IINOD,
                std::span<int> IENOD) {
    for (int i = 1; i <= n; ++i) {
        MSGPUT(n == 1 ? "PICK the node." : "PICK node $ of $.");
        if (n > 1) {
            MSGFIN(i);
            MSGFIN(n);
        }
        MSGUSE(0);
        TBRSET();
        APMAIN("QUAV+PICK+NOD");
        const auto k = static_cast<std::size_t>(i - 1);
        const std::pair<const char*, int*> answers[] = {{"IHREF", &IHREF[k]},
                                                        {"ITYPE", &ITYPE[k]},
                                                        {"INDEX", &INDEX[k]},
                                                        {"IINOD", &IINOD[k]},
                                                        {"IENOD", &IENOD[k]}};
        for (const auto& [key, value] : answers) {
            int status = 0;
            XSGINT(key, *value, status);
            if (status != 0) *value = -1;
        }
        PUTINT(ITYPE[k]);
        PUTINT(INDEX[k]);
        PUTINT(IENOD[k]);
        LOGCOM();
    }
}

} // namespace

void GETNOD(int n, std::span<int> IHREF, std::span<int> ITYPE, std::span<int> INDEX, std::span<int> IINOD,
            std::span<int> IENOD) {
    static const Text<10> words[] = {"PICK"};
    for (const std::span<int> answers : {IHREF, ITYPE, INDEX, IINOD, IENOD})
        std::fill(answers.begin(), answers.end(), -1);
    bool results_file = false;
    VALVQN("INQUIRE", results_file);
    while (true) {
        int chosen = 0;
        ALTINT();
        NXTNDF();
        NXTALT(chosen, 1, "Enter [<Type> <Index> <Node>] or PICK", words, 1);
        if (TRMNAT()) return;
        if (chosen == 0) break;
        NEWTRY(1);
        if (results_file) return pick_nodes(n, IHREF, ITYPE, INDEX, IINOD, IENOD);
        NOVQN();
    }

    int type = ALTGTI();
    int index = 0;
    for (int i = 0; i < n; ++i) {
        const bool first = i == 0;
        int node = 0;
        if (!first && !ask(type, "Enter [<Type> <Index> <Node>] ", true)) return;
        if (!ask(index, first ? "Enter <Index> " : "Enter [<Index> <Node>] ", !first)) return;
        if (!ask(node, "Enter <Node> ", false)) return;
        const auto k = static_cast<std::size_t>(i);
        ITYPE[k] = type;
        INDEX[k] = index;
        IENOD[k] = node;
        LOGCOM();
        int status = 0;
        TBRSET();
        XSPINT("ITYPE", type, status);
        XSPINT("INDEX", index, status);
        XSPINT("IENOD", node, status);
        APMAIN("QUAV+NOD+EXT+INT");
        XSGINT("IHREF", IHREF[k], status);
        if (status != 0) IHREF[k] = -1;
        XSGINT("IINOD", IINOD[k], status);
        if (status != 0) IINOD[k] = -1;
    }
}

void ASKSUP(int& type, int& index) {
    NXTINT(type, 1, "Superelement Type");
    if (!TRMNAT()) NXTINT(index, 1, "Superelement Index");
}

void ASKELR(int& first, int& last, int& step) {
    NXTNDF();
    NXTINT(first, 0, "First element number");
    if (TRMNAT()) return;
    NXTINT(last, first, "Last element number");
    if (TRMNAT()) return;
    NXTINT(step, last == first ? 0 : 1, "Step in element number");
}

void SHWREA(float value) {
    Text<24> text;
    int length = 0;
    REAFMT(value, "Left", "Pretty", 9, text, 24, length);
    PUTTXT(text);
}

void PUTINT(int value) {
    PUTTXT(std::to_string(value));
}

} // namespace quav
