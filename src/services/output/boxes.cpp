/*
 * Brings messages and printed lines to the user through boxes, a message window and a print
 * window. Opening the windows stores their handles in shared state, and a handle of 0 sends boxes
 * to the error stream and printed lines to show_line, while message lines are dropped. Text for
 * the two windows is kept in Latin-1 and turned into UTF-8 on its way to the desktop. Separately,
 * lines can be queued and later handed to WRMLIN as one text.
 */
#include "services/output/boxes.h"

#include "platform/characters.h"
#include "platform/desktop.h"
#include "platform/interrupts.h"
#include "platform/printing.h"
#include "services/output/messages.h"
#include "services/system/units.h"

#include <iostream>
#include <string>
#include <utility>

namespace quav {

namespace {

std::string queued_lines;

struct BoxLook {
    int kind;
    const char* caption;
    BoxIcon icon;
};
constexpr BoxLook looks[] = {{box_information, "Information", BoxIcon::information},
                             {box_warning, "Warning", BoxIcon::warning},
                             {box_error, "Error", BoxIcon::error},
                             {box_help, "Help", BoxIcon::question}};

BoxLook look(int kind) {
    for (const BoxLook& known : looks)
        if (known.kind == kind) return known;
    // The empty caption marks an unknown kind; MsgQueueOut tests for it.
    return {kind, "", BoxIcon::error};
}

/// A window with text, as the desktop shows it.
struct TextWindow {
    int window = 0;   // 0: there is none
    std::string text; // Latin-1
};
struct {
    TextWindow messages;
    TextWindow print;
} windows;

/// A long log loses its older half.
void add_message(std::string_view line) {
    constexpr std::size_t most = 30000;
    auto& [window, text] = windows.messages;
    const std::string added = std::string(line) + "\n";
    const bool too_long = text.size() + added.size() > most;
    // The cut falls after the first line end in the second half, so no partial line remains.
    // Without one, size - 1 + 1 erases everything; for an empty text the sum wraps to 0 and erases
    // nothing.
    if (too_long) text.erase(0, std::min(text.find('\n', text.size() / 2), text.size() - 1) + 1);
    text += added;
    // Appending cannot remove the lines just cut, so the window gets the whole text anew.
    if (too_long)
        desktop().set_text(window, to_utf8(text));
    else
        desktop().add_text(window, to_utf8(added));
}

void print_text(const std::string& text) {
    if (text.empty()) return;
    const Printout printout = print_pages("Print", pdf_of_text(text));
    if (printout.printed) return;
    const std::string told = printout.file.empty() ? "The text could not be printed."
                                                   : "The text could not be printed. It is in " + printout.file;
    desktop().show_box(BoxIcon::warning, "Warning", told);
}

// Stored text and window are emptied together, or Print All would still put out lines no longer
// seen.
void clear_print_window() {
    windows.print.text.clear();
    desktop().set_text(windows.print.window, "");
}

} // namespace

void open_text_windows(const std::string& caption) {
    constexpr int message_rows = 8;
    constexpr int print_rows = 24;
    windows.messages.window =
        desktop().open_text_window({.title = caption + "    Message", .rows = message_rows, .place = 0, .buttons = {}});
    // The button actions read the shared state when pressed, not when the window is opened.
    windows.print.window = desktop().open_text_window(
        {.title = caption + "    Print",
         .rows = print_rows,
         .place = 1,
         .comes_up = true,
         .buttons = {{" Clear ", "Remove all text from window", clear_print_window},
                     {" Stop ", "Stop adding text to window", stop_printing},
                     {" Print All ", "Hardcopy of all text", [] { print_text(windows.print.text); }},
                     {" Print Selected ", "Hardcopy of selected text",
                      [] { print_text(to_latin1(desktop().selected_text(windows.print.window))); }}}});
}

void close_text_windows() {
    windows = {};
}

void WINBOX(int kind, TextIn text) {
    const auto [known, caption, icon] = look(kind);
    if (windows.messages.window == 0 || end_requested()) { // nobody may be there to close it
        const std::string_view title = caption;
        std::cerr << title << (title.empty() ? "" : ": ") << to_utf8(text.trimmed()) << std::endl;
        return;
    }
    if (kind == box_error) desktop().beep();
    desktop().show_box(icon, caption, text.str());
}

void MSGWNQ(int& flag) {
    flag = windows.messages.window != 0 ? 1 : 0;
}

void MSGWNL(TextIn text) {
    if (windows.messages.window != 0) add_message(text.trimmed());
}

void PRTWNL(TextIn text, int n) {
    const TextIn line = text.sub(1, n).trimmed();
    if (windows.print.window == 0) return show_line(line);
    printing_on_screen();
    const std::string added = line.str() + "\n";
    // Unlike the message log this text is not shortened, so Print All has everything since the
    // last clearing.
    windows.print.text += added;
    desktop().add_text(windows.print.window, to_utf8(added));
}

// A negative mode does nothing.
void WINLIN(int mode, TextIn text) {
    if (mode == 0)
        MsgQueueAdd(text.trimmed());
    else if (mode > 0)
        MsgQueueOut(box_information);
}

void MsgQueueAdd(std::string_view text) {
    queued_lines += text;
    queued_lines += '\n';
}

void MsgQueueOut(int kind) {
    // Kinds 0 to 2 pass without a lookup; others need a caption. A refused kind leaves the queue
    // as it was.
    const bool known = (kind >= 0 && kind <= 2) || *look(kind).caption != 0;
    if (!known || queued_lines.empty()) return;
    // The queue is emptied before WRMLIN runs, so lines added during that call are kept for the
    // next output.
    WRMLIN(std::exchange(queued_lines, {}));
}

} // namespace quav
