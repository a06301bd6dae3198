/*
 * Reads nodes, superelements and element ranges from the user and records found numbers in the
 * journal. GETNOD takes either typed numbers or PICK, and in both cases an action supplies the
 * parts that the user did not give. Results go into five parallel lists, where entry k belongs to
 * node k + 1. A command that ends early leaves the remaining entries at -1.
 */
#include "shell/dialogues/nodes.h"

#include "command/alternatives.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/values.h"
#include "graphics/picwin/picwin.h"
#include "services/output/messages.h"
#include "services/text/numbers.h"
#include "shell/dialogues/questions.h"

#include <algorithm>
#include <string>

namespace quav {

namespace {

// The spans must hold at least n entries.
void pick_nodes(int n, std::span<int> IHREF, std::span<int> ITYPE, std::span<int> INDEX, std::span<int> IINOD,
                std::span<int> IENOD) {
    for (int i = 1; i <= n; ++i) {
        MSGPUT(n == 1 ? "PICK the node." : "PICK node $ of $.");
        if (n > 1) {
            MSGFIN(i);
            MSGFIN(n);
        }
        MSGUSE(0);
        ask_for_place(n == 1 ? "PICK the node" : "PICK node " + std::to_string(i) + " of " + std::to_string(n));
        run_action("QUAV+PICK+NOD");
        const auto k = static_cast<std::size_t>(i - 1);
        take_answer("IHREF", IHREF[k]);
        take_answer("ITYPE", ITYPE[k]);
        take_answer("INDEX", INDEX[k]);
        take_answer("IINOD", IINOD[k]);
        take_answer("IENOD", IENOD[k]);
        // This comes before the journal lines, so a node that was not found is not recorded.
        if (IENOD[k] < 1) return end_command(); // the user broke it off, or cannot point
        // Type, index and user number are written in the order in which they would be typed.
        PUTINT(ITYPE[k]);
        PUTINT(INDEX[k]);
        PUTINT(IENOD[k]);
        LOGCOM();
    }
}

} // namespace

void GETNOD(int n, std::span<int> IHREF, std::span<int> ITYPE, std::span<int> INDEX, std::span<int> IINOD,
            std::span<int> IENOD) {
    for (const std::span<int> answers : {IHREF, ITYPE, INDEX, IINOD, IENOD})
        std::fill(answers.begin(), answers.end(), -1);
    Word word;
    const auto ask_first = [&] {
        // Cleared for every attempt, so that a refused PICK is not offered as the default.
        word = "";
        // Lets a number be typed where a word is expected. The word then stays blank and ALTGTI
        // fetches the number as the type.
        ALTINT();
        return choose(word, "Enter [<Type> <Index> <Node>] or PICK", {"PICK"});
    };
    // Only PICK needs the results file; typed numbers pass this check without it.
    if (!ask_until(ask_first, [&] { return word.blank() || results_file_there(); })) return;
    if (word == "PICK") {
        NEWTRY(1); // the journal receives the numbers instead
        return pick_nodes(n, IHREF, ITYPE, INDEX, IINOD, IENOD);
    }

    int type = ALTGTI();
    int index = 0;
    for (int i = 0; i < n; ++i) {
        const bool first = i == 0;
        int node = 0;
        // The type of the previous node is the default. With 3 1 11 first, two empty lines and 12
        // give node 12 of type 3 and index 1.
        if (!first && !ask(type, "Enter [<Type> <Index> <Node>] ")) return;
        if (!ask(index, first ? "Enter <Index> " : "Enter [<Index> <Node>] ", !first)) return;
        if (!ask_new(node, "Enter <Node> ")) return;
        const auto k = static_cast<std::size_t>(i);
        ITYPE[k] = type;
        INDEX[k] = index;
        IENOD[k] = node;
        LOGCOM();
        // Turns the user's number into the superelement reference and the internal number.
        run_action("QUAV+NOD+EXT+INT", {{"ITYPE", type}, {"INDEX", index}, {"IENOD", node}});
        take_answer("IHREF", IHREF[k]);
        take_answer("IINOD", IINOD[k]);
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
    // A single element, such as 5 to 5, is offered step 0, and a range such as 5 to 9 is offered
    // step 1.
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
