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

} // namespace

void SETDLG(int unit) {
    window_state().dialogue = unit;
}

void STALIN(TextIn prompt, TextIn mark, TextIn line) {
    PictureWindow& w = window_state();
    w.prompt = (prompt.str() + std::string(mark.view())).substr(0, 50);
    w.prompt.resize(TextIn(w.prompt).trimmed().size());
    w.status_line = line.str();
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
