/*
 * A desktop without a screen, which keeps windows, texts and boxes in maps and lists where a test
 * can read them. User actions are queued as steps in `script`, and `handle_events` carries them
 * out one at a time, either adding to `input` or calling a window's callbacks. The rest of the
 * program reaches whichever desktop is chosen through `desktop()`.
 */
#include "platform/memorydesktop.h"

#include <utility>

namespace quav {

namespace {

/// Never destroyed: whoever ends last may still close a window.
std::unique_ptr<Desktop>& chosen_desktop() {
    static auto& chosen = *new std::unique_ptr<Desktop>(std::make_unique<MemoryDesktop>());
    return chosen;
}

/// The element of a number, or nullptr.
template <typename Map>
auto* find(Map& map, int number) {
    // Deduces a pointer to const for a const map, so the const methods can use it too.
    const auto found = map.find(number);
    return found == map.end() ? nullptr : &found->second;
}

} // namespace

Desktop& desktop() {
    return *chosen_desktop();
}

std::unique_ptr<Desktop> use_desktop(std::unique_ptr<Desktop> chosen) {
    // The former desktop goes to the caller; if the result is dropped, it is destroyed and
    // references to it end.
    return std::exchange(chosen_desktop(), std::move(chosen));
}

MemoryDesktop& use_memory_desktop() {
    auto fresh = std::make_unique<MemoryDesktop>();
    // Taken before the move, the reference stays good until another desktop is chosen.
    MemoryDesktop& desktop = *fresh;
    use_desktop(std::move(fresh));
    return desktop;
}

void MemoryDesktop::click(int window, int x, int y, int button) {
    script.push_back([=, this] {
        using enum UserInput::Kind;
        // Both events come in one step, so the button is never left held down between two calls of
        // `handle_events`.
        for (const auto kind : {press, release})
            input.add({.kind = kind, .window = window, .x = x, .y = y, .value = button});
    });
}

void MemoryDesktop::move(int window, int x, int y) {
    script.push_back([=, this] { input.add({.window = window, .x = x, .y = y}); });
}

void MemoryDesktop::type(int window, const std::string& characters) {
    script.push_back([=, this] {
        // Through `unsigned char` a byte such as 0xE5 arrives as 229, not as a negative number
        // where `char` is signed.
        for (const char c : characters)
            input.add({.kind = UserInput::Kind::character, .window = window, .value = static_cast<unsigned char>(c)});
    });
}

void MemoryDesktop::paste(int window, const std::string& text) {
    script.push_back([=, this] { input.paste({.window = window}, text); });
}

void MemoryDesktop::resize(int window, Size size) {
    script.push_back([=, this] {
        // Looked up when the step runs, not when it is queued, as the window may be gone by then.
        Window* w = find(windows, window);
        if (w == nullptr) return;
        // Stored before the callback, which may ask `window_size` and must get the new size.
        w->request.size = size;
        if (w->request.resized) w->request.resized();
    });
}

void MemoryDesktop::close(int window) {
    script.push_back([=, this] {
        const Window* w = find(windows, window);
        // The window stays in the map here; what closing means is left to the callback.
        if (w != nullptr && w->request.closed) w->request.closed();
    });
}

int MemoryDesktop::open_window(WindowRequest request) {
    // Counting up before use means that a number isn't given out again, so an old one can't reach
    // a newer window.
    windows[++last_window_] = {std::move(request), Cursor::arrow};
    return last_window_;
}

void MemoryDesktop::show_window(int window, bool shown) {
    if (Window* w = find(windows, window)) w->request.shown = shown;
}

void MemoryDesktop::place_window(int window, int left, int top, Size size) {
    Window* w = find(windows, window);
    if (w == nullptr) return;
    w->request.left = left;
    w->request.top = top;
    w->request.size = size;
}

Size MemoryDesktop::window_size(int window) const {
    const Window* w = find(windows, window);
    return w == nullptr ? Size{} : w->request.size;
}

void MemoryDesktop::set_cursor(int window, Cursor cursor) {
    if (Window* w = find(windows, window)) w->cursor = cursor;
}

int MemoryDesktop::open_text_window(TextWindowRequest request) {
    text_windows[++last_text_window_] = {std::move(request), {}, {}};
    return last_text_window_;
}

void MemoryDesktop::set_title(int text_window, const std::string& title) {
    if (TextWindow* w = find(text_windows, text_window)) w->request.title = title;
}

void MemoryDesktop::set_text(int text_window, const std::string& text) {
    if (TextWindow* w = find(text_windows, text_window)) w->text = text;
}

void MemoryDesktop::add_text(int text_window, const std::string& text) {
    if (TextWindow* w = find(text_windows, text_window)) w->text += text;
}

std::string MemoryDesktop::selected_text(int text_window) const {
    const TextWindow* w = find(text_windows, text_window);
    return w == nullptr ? std::string() : w->selected;
}

void MemoryDesktop::show_box(BoxIcon, const std::string& caption, const std::string& text) {
    boxes.push_back(caption + ": " + text);
}

bool MemoryDesktop::ask_yes_or_no(const std::string& caption, const std::string& question) {
    boxes.push_back(caption + ": " + question);
    // Returned at once without waiting; the question is kept in `boxes` for the test to check.
    return answer;
}

void MemoryDesktop::handle_events() {
    // The next step waits until the input of the one before has been used up, so actions reach the
    // program in order.
    if (!input.empty() || script.empty()) return;
    scripted_ = true;
    // Moved out and removed before it runs, so a step that queues others or handles events itself
    // isn't run twice.
    const auto step = std::move(script.front());
    script.pop_front();
    step();
}

} // namespace quav
