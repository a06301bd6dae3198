#pragma once
#include "platform/image.h"
#include "platform/userinput.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

// The screen: windows with pictures, windows with text, boxes, and what the user does in them. Where nobody looks, a
// desktop in memory takes its place, so that everything above works in the same way.

namespace quav {

enum class Cursor {
    arrow,
    cross,
    up_arrow,
    text,
    busy,
    question,
    forbidden,
    diagonal_up,
    diagonal_down,
    move,
    height,
    width
};

struct WindowRequest {
    std::string title;
    int left = 0; // of the picture on the desktop, from the upper left corner
    int top = 0;
    Size size;
    bool shown = true;
    std::function<const Image&()> picture; // asked for when the window is painted
    std::function<void()> resized;         // by the user
    std::function<void()> closed;          // the user wants it closed; it stays until the program closes or hides it
};

struct TextWindowRequest {
    struct Button {
        std::string label;
        std::string explanation;
        std::function<void()> pressed;
    };
    std::string title;
    int columns = 80;
    int rows = 24;
    int place = 0;         // windows stand above each other at the left edge, place 0 lowest
    bool comes_up = false; // in front of others, with its first line
    std::vector<Button> buttons;
};

enum class BoxIcon { information, warning, error, question };

class Desktop {
public:
    virtual ~Desktop() = default;

    /// Whether somebody is there who can point and type.
    virtual bool attended() const = 0;
    virtual Size size() const = 0;
    virtual int dots_per_inch() const = 0;

    // Windows with a picture, numbered by the desktop. A number that is no window is ignored.
    virtual int open_window(WindowRequest request) = 0;
    virtual void close_window(int window) = 0;
    virtual void show_window(int window, bool shown) = 0;
    virtual void place_window(int window, int left, int top, Size size) = 0;
    virtual Size window_size(int window) const = 0;
    virtual void repaint_window(int window) = 0; // at the next chance
    virtual void set_cursor(int window, Cursor cursor) = 0;

    // Windows with text, read-only. They have numbers of their own.
    virtual int open_text_window(TextWindowRequest request) = 0;
    virtual void set_title(int text_window, const std::string& title) = 0;
    virtual void set_text(int text_window, const std::string& text) = 0; // UTF-8
    /// Adds a text at the end and shows the last line; a window that the user has closed comes back.
    virtual void add_text(int text_window, const std::string& text) = 0;
    virtual std::string selected_text(int text_window) const = 0;

    // Boxes; they return when the user has answered.
    virtual void show_box(BoxIcon icon, const std::string& caption, const std::string& text) = 0;
    virtual bool ask_yes_or_no(const std::string& caption, const std::string& question) = 0;
    virtual void beep() = 0;

    /// Takes in what has happened: paints, calls the functions of the requests, and adds to the input.
    virtual void handle_events() = 0;
    /// Forgets clicks that were made until now, for whoever asks a new question.
    virtual void drop_clicks() { input.drop_clicks(); }
    /// Whether anything can still happen.
    virtual bool goes_on() const { return true; }
    /// A descriptor that can be read when something has happened, -1 for none.
    virtual int connection() const { return -1; }

    InputQueue input;
    /// Shift+Esc was pressed.
    bool abort_key = false;
};

/// The desktop that everybody uses: one in memory until another is chosen.
Desktop& desktop();
/// Gives back the one used before.
std::unique_ptr<Desktop> use_desktop(std::unique_ptr<Desktop> chosen);

/// The desktop of the display that the environment names; none when it does not answer.
/// @param lost  called when the display has gone; it must end the program. By then a desktop in memory is in use.
std::unique_ptr<Desktop> open_display(void (*lost)());

} // namespace quav
