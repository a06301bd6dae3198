/*
 * Builds the list of buttons in the shared window state, from which the picture window later takes
 * the lines of a clicked button. The public routines choose a kind and pass through add, which
 * appends, so the order of calls is the order in the list. Separators and toggles are dropped
 * silently while the list holds no button of kind misc.
 */
#include "graphics/picwin/buttons.h"

#include "graphics/picwin/state.h"

#include <algorithm>

namespace quav {

namespace {

/// Separators and pairs belong to the second panel; they come when the first one is complete.
bool first_panel_complete() {
    const auto& buttons = window_state().buttons;
    return std::any_of(buttons.begin(), buttons.end(), [](auto& b) { return b.kind == ButtonKind::misc; });
}

// Keeps at most eight characters of the name, and takes a negative n as no lines.
Button& add(ButtonKind kind, TextIn name, TextsIn lines, int n) {
    Button button{kind, name.sub(1, std::min(name.length(), 8)).str(), {}};
    for (std::size_t i = 0; i < static_cast<std::size_t>(std::max(n, 0)); ++i) button.lines.push_back(lines[i].str());
    return window_state().buttons.emplace_back(std::move(button));
}

} // namespace

void ADDBUT(TextIn name, TextsIn lines, int n) {
    add(ButtonKind::view, name, lines, n);
}

void ADDCMD(TextIn name, TextsIn lines, int n) {
    add(first_panel_complete() ? ButtonKind::command : ButtonKind::misc, name, lines, n);
}

void ADDSEP(TextIn name, int kind) {
    constexpr std::array kinds = {ButtonKind::line, ButtonKind::heading_below_line, ButtonKind::heading};
    if (first_panel_complete() && kind >= 1 && kind <= 3) add(kinds[static_cast<std::size_t>(kind - 1)], name, {}, 0);
}

void ADDTGL(TextIn first_name, TextsIn first_lines, int n1, TextIn second_name, TextsIn second_lines, int n2,
            bool second) {
    if (!first_panel_complete()) return;
    const std::size_t place = window_state().buttons.size();
    Button& first = add(ButtonKind::toggle, first_name, first_lines, n1);
    // Partners are positions in the list: with 7 buttons there, the pair gets 7 and 8, each
    // pointing to the other. Nothing may be inserted or removed before them. This reference is
    // finished with before the next add, which may move the buttons.
    first.partner = place + 1;
    first.shown = !second;
    Button& other = add(ButtonKind::toggle, second_name, second_lines, n2);
    other.partner = place;
    other.shown = second;
    // For a toggle this marks the second of the pair, and show_toggle compares it with its
    // argument.
    other.pressed = true;
}

void show_toggle(TextIn name, bool second) {
    for (Button& button : window_state().buttons)
        if (button.kind == ButtonKind::toggle && name == TextIn(button.name)) button.shown = button.pressed == second;
}

void LRNBUT() {
    add(ButtonKind::learn, "LEARN", {}, 0);
    for (const char* keys : {";", "..", "//"}) {
        // The button "//" gives a blank line, the other two give their own names.
        const Text<80> line[] = {TextIn(keys) == "//" ? TextIn(" ") : TextIn(keys)};
        add(ButtonKind::misc, keys, line, 1);
    }
}

} // namespace quav
