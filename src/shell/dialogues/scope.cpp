#include "command/alternatives.h"
#include "command/input.h"
#include "command/journal.h"
#include "command/values.h"
#include "services/store/parameters.h"
#include "shell/actions.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/nodes.h"

#include <array>

namespace quav {

namespace {

const Text<40> scopes[] = {"ELEMENT"};
enum Operation { include = 1, exclude, clear, confirm, save };
const Text<40> operations[] = {"INCLUDE", "EXCLUDE", "CLEAR", "CONFIRM", "SAVE"};
const Text<40> states[] = {"DEFINED", "COMPLEMENT", "OFF"};
enum Selection { saved = 1, superelement, group, plane, trapezoid, element_type, element_set };
const Text<40> selections[] = {"SAVED", "SUPERELEMENT", "GROUP", "PLANE", "TRAPEZOID", "TYPE", "SET"};

struct Defaults {
    int operation = include;
    int selection = saved;
};
Defaults last;

void put(TextIn key, TextIn value) {
    int ignored = 0;
    XSPTXT(key, value, ignored);
}

void put(TextIn key, int value) {
    int ignored = 0;
    XSPINT(key, value, ignored);
}

/// Reads a name without default; false when the command was ended.
bool ask_name(TextOut name, TextIn prompt) {
    int length = 0;
    NXTNDF();
    NXTTXT(name, length, " ", prompt);
    return !TRMNAT();
}

bool ask_corners(TextIn operation, int n, TextIn selection) {
    std::array<std::array<int, 4>, 5> nodes;
    const auto corners = static_cast<std::size_t>(n);
    const auto part = [&](std::size_t i) { return std::span<int>(nodes[i]).first(corners); };
    GETNOD(n, part(0), part(1), part(2), part(3), part(4));
    if (TRMNAT()) return false;
    TBRSET();
    put("SCOPE", operation);
    put("APPREM", selection);
    static const TextIn keys[] = {"IHREF", "ITYPE", "INDEX", "IINOD", "IENOD"};
    for (std::size_t i = 0; i < 5; ++i) {
        int stored = 0;
        int ignored = 0;
        XSPIVC(keys[i], part(i), n, stored, ignored);
    }
    return true;
}

/// Asks for elements and puts them into the store; false when the command was ended.
bool ask_elements(TextIn operation, TextIn prompt) {
    NXTALT(last.selection, last.selection, prompt, selections, 7);
    if (TRMNAT()) return false;
    put("APPREM", selections[last.selection - 1]);
    int type = 0;
    int index = 0;
    int range[3] = {};
    Text<40> name;
    switch (last.selection) {
    case saved:
        if (!ask_name(name, "Enter name of saved scope")) return false;
        put("SETNAM", name);
        return true;
    case superelement:
    case group:
        ASKSUP(type, index);
        if (TRMNAT()) return false;
        put("ITYPE", type);
        put("INDEX", index);
        if (last.selection == superelement) return true;
        ASKELR(range[0], range[1], range[2]);
        if (TRMNAT()) return false;
        put("IELF", range[0]);
        put("IELL", range[1]);
        put("IELS", range[2]);
        return true;
    case plane:
        return ask_corners(operation, 3, "NODE-PLANE");
    case trapezoid:
        return ask_corners(operation, 4, "TRAPEZOID");
    case element_set:
        if (!ask_name(name.sub(1, 8), "Enter name of element set")) return false;
        put("ELMSET", name);
        return true;
    case element_type:
        tell_not_implemented("SCOPE ELEMENT TYPE");
        return false;
    }
    return false;
}

void save_scope() {
    Text<40> name;
    int status = -1;
    while (true) {
        if (!ask_name(name, "Specify name of new saved element SCOPE")) return;
        NAMCHK(name, status);
        if (status == 0) break;
        NEWTRY(1);
    }
    Text<80> text;
    TXTCAS("INPUT");
    const bool given = ask_name(text, "Descriptive text");
    TXTCAS("UPPER");
    if (!given) return;
    put("SETNAM", name);
    put("SETTXT", text);
    APMAIN("QUAV+SCOPE+SAVE");
}

} // namespace

void MCSCOP() {
    int scope = 1;
    NXTALT(scope, 1, "Type of scope", scopes, 1);
    if (TRMNAT()) return;
    NXTALT(last.operation, last.operation, "Select scope operation", operations, 5);
    if (TRMNAT()) return;
    const TextIn operation = operations[last.operation - 1];
    TBRSET();
    put("SCOPE", operation);
    int state = 1;
    switch (last.operation) {
    case include:
    case exclude:
        if (ask_elements(operation, last.operation == include ? "Scope element include" : "Scope element exclude"))
            APMAIN("QUAV+SCOPE+MODF");
        break;
    case clear:
        APMAIN("QUAV+SCOPE+CONF");
        break;
    case confirm:
        NXTALT(state, 1, "Scope element confirm", states, 3);
        if (TRMNAT()) return;
        put("CONFIRM", states[state - 1]);
        APMAIN("QUAV+SCOPE+CONF");
        break;
    case save:
        save_scope();
        break;
    }
}

} // namespace quav
