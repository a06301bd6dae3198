#pragma once
#include "platform/desktop.h"

#include <deque>
#include <map>

namespace quav {

/// A desktop that nobody sees, 1280 by 1024 pixels at 96 per inch. A script can play the user: each of its steps is
/// done when the program has dealt with the one before and waits again.
class MemoryDesktop final : public Desktop {
public:
    struct Window {
        WindowRequest request;
        Cursor cursor = Cursor::arrow;
    };
    struct TextWindow {
        TextWindowRequest request;
        std::string text;
        std::string selected;
    };
    std::map<int, Window> windows;
    std::map<int, TextWindow> text_windows;
    std::vector<std::string> boxes; // "caption: text", in the order in which they came
    bool answer = true;             // to every question in a box

    std::deque<std::function<void()>> script;
    // Steps for it; places count from the window's upper left corner.
    void click(int window, int x, int y, int button = 1);
    void move(int window, int x, int y);
    void type(int window, const std::string& characters); // \r is the return key
    void paste(int window, const std::string& text);
    void resize(int window, Size size);
    void close(int window);

    bool attended() const override { return scripted_ || !script.empty(); }
    Size size() const override { return {1280, 1024}; }
    int dots_per_inch() const override { return 96; }
    int open_window(WindowRequest request) override;
    void close_window(int window) override { windows.erase(window); }
    void show_window(int window, bool shown) override;
    void place_window(int window, int left, int top, Size size) override;
    Size window_size(int window) const override;
    void repaint_window(int) override {}
    void set_cursor(int window, Cursor cursor) override;
    int open_text_window(TextWindowRequest request) override;
    void set_title(int text_window, const std::string& title) override;
    void set_text(int text_window, const std::string& text) override;
    void add_text(int text_window, const std::string& text) override;
    std::string selected_text(int text_window) const override;
    void show_box(BoxIcon icon, const std::string& caption, const std::string& text) override;
    bool ask_yes_or_no(const std::string& caption, const std::string& question) override;
    void beep() override {}
    void handle_events() override;
    bool goes_on() const override { return !script.empty() || !input.empty(); }

private:
    int last_window_ = 0;
    int last_text_window_ = 0;
    bool scripted_ = false;
};

/// A fresh one takes the place of the desktop in use.
MemoryDesktop& use_memory_desktop();

} // namespace quav
