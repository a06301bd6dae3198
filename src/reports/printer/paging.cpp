/*
 * Decides when a page or screen is full and what happens then. Writers first call make_room and go
 * on to write_page_line if it returns true; free lines may be held back by wait_at_page_end until
 * something follows them. On a full screen the user is asked, and the answer kept in printer()
 * silences later output. The active table's started flag, waiting lines and page_top carry the
 * position from call to call.
 */
#include "reports/printer/paging.h"

#include "command/alternatives.h"
#include "command/journal.h"
#include "platform/interrupts.h"
#include "reports/printer/state.h"
#include "services/output/pages.h"

#include <algorithm>
#include <array>
#include <utility>

namespace quav {

namespace {

// The numbers 1 and 2 are the positions in the list of alternatives below, because the chosen
// position is cast to this type.
enum class ScreenAnswer { skip = 0, go_on = 1, end = 2 };

ScreenAnswer ask_to_go_on() {
    // Without a person to answer, the output runs on instead of waiting.
    if (!person_answers()) return ScreenAnswer::go_on;
    LOGCOM();
    LOGOFF();
    static constexpr std::array<Text<8>, 2> alternatives{Text<8>("CONTINUE"), Text<8>("END")};
    int chosen = 1;
    NXTALT(chosen, 1, "CONTINUE or END", alternatives, 2);
    return TRMNAT() ? ScreenAnswer::end : static_cast<ScreenAnswer>(chosen);
}

/// The screen is full: lets the user read it.
void end_screen() {
    Answer& answer = printer().answer;
    switch (ask_to_go_on()) {
    case ScreenAnswer::go_on:
        answer = {};
        break;
    case ScreenAnswer::end:
        answer.ended = true;
        break;
    case ScreenAnswer::skip:
        // The interruption refuses further values until PTPEND, while the skip itself outlasts it.
        answer.skipped = answer.interrupted = true;
        break;
    }
}

/// 0 lines begin a page; heads of 2 are written on this one too.
void change_page(int lines, int heads) {
    if (active_device().on_screen())
        NEWSCR(lines, heads);
    else
        NEWPAG(lines, heads);
}

void begin_page(int heads) {
    change_page(0, heads);
    // Taken after the headings are written, so a page that holds nothing else still counts as
    // empty.
    printer().page_top = GETLNU();
}

bool has_room(int lines) {
    return GETLNU() + lines < GETPGL();
}

} // namespace

void write_page_line(TextIn line) {
    const TextIn text = line.sub(1, active_device().width);
    if (active_device().on_screen())
        WRSCR(text);
    else
        WRLINE(text);
}

bool make_room(int lines, int heads) {
    Printer& state = printer();
    if (state.answer.quiet()) return false;
    // The flag is set on a screen too, but only a file begins its first page here, whatever number
    // of lines is asked for.
    if (!std::exchange(state.active.started, true) && !active_device().on_screen()) {
        state.answer.ended = abort_requested();
        if (!state.answer.ended) begin_page(heads);
        return !state.answer.ended;
    }
    // The waiting lines are taken out before the call below, which therefore finds none and cannot
    // recurse again. With 0 lines they are dropped, as a new page begins anyway.
    const FreeLines waiting = std::exchange(state.active.waiting, {});
    if (waiting.count > 0 && lines > 0) {
        if (!make_room(waiting.count, heads == 2 ? 0 : std::max(heads, waiting.heads))) return false;
        for (int i = 0; i < waiting.count; ++i) write_page_line("");
        state.page_top = GETLNU();
    }
    // What is longer than a page begins on one that is still empty.
    const bool full = lines > 0 && !has_room(lines) && GETLNU() > state.page_top;
    if (full && active_device().on_screen()) end_screen();
    if (full || lines == 0) state.answer.ended |= abort_requested();
    if (state.answer.quiet()) return false;
    if (full || lines == 0)
        begin_page(heads);
    else if (heads == 2)
        change_page(1, heads);
    return true;
}

bool wait_at_page_end(int lines, int heads) {
    ActiveTable& active = printer().active;
    // Once lines are waiting, further free ones must join them, even where they would fit, to keep
    // the order.
    if (!active.started || (active.waiting.count == 0 && has_room(lines))) return false;
    active.waiting = {active.waiting.count + lines, std::max(active.waiting.heads, heads)};
    return true;
}

} // namespace quav
