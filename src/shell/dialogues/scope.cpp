/*
 * Changes, confirms, clears and saves the scope of elements. MCSCOP reads the operation, and
 * INCLUDE and EXCLUDE go on to a shared table of selections. Each selection reads which elements
 * are meant and hands them to change_scope, which adds the operation and the kind of selection
 * from the shared defaults. The words must therefore be stored there before a selection routine
 * runs, which follow_branch sees to.
 */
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

struct Defaults {
    Word operation = "INCLUDE";
    Word selection = "SAVED";
    // Position in the list of named types, not the type number; 0 offers none at first.
    int element_type = 0;
};
Defaults last;

/// Includes or excludes elements.
void change_scope(std::vector<Argument> elements) {
    elements.push_back({"SCOPE", last.operation});
    // The store gets the selection under its own word, such as GROUP, except that PLANE becomes
    // NODE-PLANE.
    elements.push_back({"APPREM", last.selection == "PLANE" ? "NODE-PLANE" : TextIn(last.selection)});
    run_action("QUAV+SCOPE+MODF", elements);
}

void select_superelement() {
    int type = 0;
    int index = 0;
    ASKSUP(type, index);
    if (!TRMNAT()) change_scope({{"ITYPE", type}, {"INDEX", index}});
}

void select_group() {
    int type = 0;
    int index = 0;
    int first = 0;
    int end = 0;
    int step = 0;
    ASKSUP(type, index);
    // The element range is asked only if the superelement question did not end the command.
    if (!TRMNAT()) ASKELR(first, end, step);
    if (!TRMNAT()) change_scope({{"ITYPE", type}, {"INDEX", index}, {"IELF", first}, {"IELL", end}, {"IELS", step}});
}

// Reads 3 corners for a plane or 4 for a trapezoid. More than 4 would not fit the rows below.
void select_between_nodes(std::size_t corners) {
    // One row for each of the five keys below, in the same order, with one column per corner.
    std::array<std::array<int, 4>, 5> nodes;
    const auto part = [&](std::size_t i) { return std::span<int>(nodes[i]).first(corners); };
    GETNOD(static_cast<int>(corners), part(0), part(1), part(2), part(3), part(4));
    if (TRMNAT()) return;
    static constexpr const char* keys[] = {"IHREF", "ITYPE", "INDEX", "IINOD", "IENOD"};
    std::vector<Argument> arguments;
    // The spans only point into nodes, which therefore has to outlive the action run by
    // change_scope.
    for (std::size_t i = 0; i < 5; ++i) arguments.push_back({keys[i], std::span<const int>(part(i))});
    change_scope(arguments);
}

// Parallel lists: the name at a position belongs to the number at the same position.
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
        // Skipped types make position and number differ: if type 1 has no name and type 2 has one,
        // position 1 stands for type 2.
        if (status != 0) continue;
        types.names.push_back(name);
        types.numbers.push_back(type);
    }
    return types;
}

void select_type() {
    // Built at the first call and kept, so the remembered position goes on meaning the same type.
    static const ElementTypes types = named_element_types();
    if (choose(last.element_type, "Enter element type", types.names))
        change_scope({{"IELTYP", types.numbers[static_cast<std::size_t>(last.element_type - 1)]}});
}

void select_named(TextIn key, TextIn prompt) {
    Text<8> name;
    if (ask_new(name, prompt)) change_scope({{key, name}});
}

void select_set() {
    if (picture_window_on()) offer_element_sets(); // also those of a run before
    // Switched on for the question and off again below. select_named returns here even when the
    // command is ended, so the field does not stay on.
    STAFLD(element_set_field, true);
    offer_sets_in_picture();
    DRWOPT(0);
    select_named("ELMSET", "Enter name of element set");
    STAFLD(element_set_field, false);
}

const Branch<void()> selections[] = {{"SAVED", [] { select_named("SETNAM", "Enter name of saved scope"); }},
                                     {"SUPERELEMENT", select_superelement},
                                     {"GROUP", select_group},
                                     {"PLANE", [] { select_between_nodes(3); }},
                                     {"TRAPEZOID", [] { select_between_nodes(4); }},
                                     {"TYPE", select_type},
                                     {"SET", select_set}};

void confirm_scope() {
    // Not remembered: DEFINED is offered each time.
    Word state = "DEFINED";
    if (choose(state, "Scope element confirm", {"DEFINED", "COMPLEMENT", "OFF"}))
        run_action("QUAV+SCOPE+CONF", {{"SCOPE", "CONFIRM"}, {"CONFIRM", state}});
}

void save_scope() {
    Text<8> name;
    Text<80> text;
    if (!ask_new_name(name, "Specify name of new saved element SCOPE")) return;
    // The description keeps its letters as typed. Upper case is restored before the answer is
    // looked at, so that it also comes back when the command was ended.
    TXTCAS("INPUT");
    const bool given = ask_new(text, "Descriptive text");
    TXTCAS("UPPER");
    if (given) run_action("QUAV+SCOPE+SAVE", {{"SCOPE", "SAVE"}, {"SETNAM", name}, {"SETTXT", text}});
}

// INCLUDE and EXCLUDE differ here only in their prompt; change_scope reads from the defaults which
// of them applies.
const Branch<void()> operations[] = {
    {"INCLUDE", [] { follow_branch(last.selection, "Scope element include", selections); }},
    {"EXCLUDE", [] { follow_branch(last.selection, "Scope element exclude", selections); }},
    {"CLEAR",
     [] {
         run_action("QUAV+SCOPE+CONF", {{"SCOPE", "CLEAR"}});
     }},
    {"CONFIRM", confirm_scope},
    {"SAVE", save_scope}};

} // namespace

void MCSCOP() {
    Word scope = "ELEMENT";
    if (choose(scope, "Type of scope", {"ELEMENT"}))
        follow_branch(last.operation, "Select scope operation", operations);
}

} // namespace quav
