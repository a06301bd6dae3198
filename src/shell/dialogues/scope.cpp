#include "command/journal.h"
#include "command/values.h"
#include "display/setsinpicture.h"
#include "femodel/import/import.h"
#include "graphics/picwin/picwin.h"
#include "resultfile/records/elementtypes.h"
#include "shell/dialogues/branches.h"
#include "shell/dialogues/dialogues.h"
#include "shell/dialogues/nodes.h"
#include "shell/dialogues/questions.h"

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
    int element_type = 0;
};
Defaults last;

using Arguments = std::vector<Argument>;

void select_superelement(Arguments arguments, bool only_a_group) {
    int type = 0;
    int index = 0;
    ASKSUP(type, index);
    if (TRMNAT()) return;
    arguments.insert(arguments.end(), {{"ITYPE", type}, {"INDEX", index}});
    if (only_a_group) {
        int first = 0;
        int end = 0;
        int step = 0;
        ASKELR(first, end, step);
        if (TRMNAT()) return;
        arguments.insert(arguments.end(), {{"IELF", first}, {"IELL", end}, {"IELS", step}});
    }
    run_action("QUAV+SCOPE+MODF", arguments);
}

void select_between_nodes(Arguments arguments, std::size_t corners) {
    std::array<std::array<int, 4>, 5> nodes;
    const auto part = [&](std::size_t i) { return std::span<int>(nodes[i]).first(corners); };
    GETNOD(static_cast<int>(corners), part(0), part(1), part(2), part(3), part(4));
    if (TRMNAT()) return;
    static constexpr const char* keys[] = {"IHREF", "ITYPE", "INDEX", "IINOD", "IENOD"};
    for (std::size_t i = 0; i < 5; ++i) arguments.push_back({keys[i], std::span<const int>(part(i))});
    run_action("QUAV+SCOPE+MODF", arguments);
}

struct ElementTypes {
    std::vector<Text<40>> names;
    std::vector<int> numbers;
};

ElementTypes named_element_types() {
    ElementTypes types;
    for (int type = 1; type <= 100; ++type) { // the last one stands for a family
        Text<40> name;
        int status = 0;
        ELTNAM(1, type, name, status);
        if (status != 0) continue;
        types.names.push_back(name);
        types.numbers.push_back(type);
    }
    return types;
}

void select_type(Arguments arguments) {
    static const ElementTypes types = named_element_types();
    if (!choose(last.element_type, "Enter element type", types.names)) return;
    arguments.push_back({"IELTYP", types.numbers[static_cast<std::size_t>(last.element_type - 1)]});
    run_action("QUAV+SCOPE+MODF", arguments);
}

void select_named(Arguments arguments, TextIn key, TextOut name, TextIn prompt) {
    if (!ask_new(name, prompt)) return;
    arguments.push_back({key, name});
    run_action("QUAV+SCOPE+MODF", arguments);
}

void change_scope(const Argument& operation) {
    if (!choose(last.selection, last.operation == include ? "Scope element include" : "Scope element exclude",
                selections))
        return;
    const auto with = [&operation](TextIn selection) { return Arguments{operation, {"APPREM", selection}}; };
    const TextIn selection = selections[last.selection - 1];
    Text<8> name;
    switch (last.selection) {
    case saved:
        return select_named(with(selection), "SETNAM", name, "Enter name of saved scope");
    case superelement:
    case group:
        return select_superelement(with(selection), last.selection == group);
    case plane:
        return select_between_nodes(with("NODE-PLANE"), 3);
    case trapezoid:
        return select_between_nodes(with("TRAPEZOID"), 4);
    case element_type:
        return select_type(with(selection));
    case element_set:
        if (picture_window_on()) offer_element_sets(); // also those of a run before
        STAFLD(element_set_field, true);
        offer_sets_in_picture();
        DRWOPT(0);
        select_named(with(selection), "ELMSET", name, "Enter name of element set");
        STAFLD(element_set_field, false);
    }
}

void save_scope(const Argument& operation) {
    Text<8> name;
    Text<80> text;
    if (!ask_new_name(name, "Specify name of new saved element SCOPE")) return;
    TXTCAS("INPUT");
    const bool given = ask_new(text, "Descriptive text");
    TXTCAS("UPPER");
    if (given) run_action("QUAV+SCOPE+SAVE", {operation, {"SETNAM", name}, {"SETTXT", text}});
}

} // namespace

void MCSCOP() {
    int scope = 1;
    int state = 1;
    if (!choose(scope, "Type of scope", scopes) || !choose(last.operation, "Select scope operation", operations))
        return;
    const Argument operation{"SCOPE", operations[last.operation - 1]};
    switch (last.operation) {
    case include:
    case exclude:
        return change_scope(operation);
    case clear:
        return run_action("QUAV+SCOPE+CONF", {operation});
    case confirm:
        if (choose(state, "Scope element confirm", states))
            run_action("QUAV+SCOPE+CONF", {operation, {"CONFIRM", states[state - 1]}});
        return;
    case save:
        return save_scope(operation);
    }
}

} // namespace quav
