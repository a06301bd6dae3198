/*
 * Keeps what the program asks in the shared window state, from which the window is drawn and
 * answered. STALIN sets the prompt, and QSTALT or QSTTXT replaces the question if the unit is the
 * one of SETDLG and the window is on. These only store; ask_for_place and place_asked_in_new_size
 * also draw at once.
 */
#include "graphics/picwin/picwin.h"
#include "graphics/picwin/state.h"

namespace quav {

namespace {

/// Whether a unit's questions are shown. Another one's question leaves no answers to click.
bool shows_questions_of(int unit) {
    PictureWindow& w = window_state();
    const bool shown = w.on && unit == w.dialogue;
    if (!shown && w.question.kind == WindowQuestion::Kind::alternatives) w.question = {};
    return shown;
}

void draw_request() {
    DRWPAN();
    draw_request_for_place();
    DRWQST();
}

} // namespace

void SETDLG(int unit) {
    window_state().dialogue = unit;
}

void STALIN(TextIn prompt, TextIn mark, TextIn line) {
    PictureWindow& w = window_state();
    w.asks_for_place = false;
    w.prompt = prompt.str() + std::string(mark.view());
    // A blank mark leaves no trace: "#" and " " give "#".
    w.prompt.resize(TextIn(w.prompt).trimmed().size());
    w.status_line = line.str();
}

void ask_for_place(TextIn what) {
    PictureWindow& w = window_state();
    if (!w.on) return;
    w.status_line = what.str();
    w.prompt.clear();
    w.question = {};
    w.asks_for_place = true;
    draw_request();
}

bool place_asked_in_new_size() {
    if (!window_state().on || !has_new_size()) return false;
    // The layout comes first, since the request is drawn into the windows it places.
    QVDSIZ();
    draw_request();
    return true;
}

void QSTALT(int unit, TextsIn alternatives, int n, TextIn default_text, int default_index, bool show_default,
            bool sort) {
    if (!shows_questions_of(unit)) return;
    PictureWindow& w = window_state();
    w.first_row = 0;
    w.question = {.kind = WindowQuestion::Kind::alternatives,
                  .default_text = default_text.str(),
                  .default_index = default_index,
                  .show_default = show_default,
                  .sorted = sort};
    // n must lie between 0 and the number of alternatives, as a negative one would turn into a
    // huge count.
    for (std::size_t i = 0; i < static_cast<std::size_t>(n); ++i)
        w.question.alternatives.push_back(alternatives[i].str());
}

void QSTTXT(int unit, TextIn default_value, int default_index, TextIn kind) {
    if (!shows_questions_of(unit)) return;
    window_state().question = {.kind = WindowQuestion::Kind::value,
                               .default_text = default_value.str(),
                               .value_kind = kind.str(),
                               .default_index = default_index};
}

} // namespace quav
